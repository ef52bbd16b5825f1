// What trades in Taiwan stocks cost and brought, and subscriptions to new issues.
#include "commands/Commands.h"

#include "protocol/Converters.h"
#include "protocol/RowReader.h"

namespace
{
constexpr FieldTable kTransactionFields{
    "TDate F0  StockID F2  TT F3  OT F5  Qty F6  Price F7  F2 F8  F3 F9  F1 F10  Net F11  F8 F12  F6 F13  F5 F15  "
    "F10 F16  F13 F17  StockName F18  ChargeNo F19  F4 F20  PayDate F21  PayDate2 F22  CID F23  EraseDate F24  "
    "EraseSeqNo F25  SID F26  OrgTDate F27  TakeDate F28  DayTradeGain F29  InAmt F30  OutAmt F31  Source F32  "
    "Cost F33  Benefit F34  BS H1  F7 H2  F9 H3  F11 H4"};
constexpr FieldTable kTotalFields{"T F0  BAcc F1  BFee F2  BNet F3  SAcc F4  SFee F5  STax F6  SNet F7"};
constexpr FieldTable kByDateFields{
    "TDate F0  PayDate F1  TakeDate F2  BAcc F3  BFee F4  BNet F5  SAcc F6  SFee F7  STax F8  SNet F9  Gains F10  "
    "T F11  Net F12"};
constexpr FieldTable kByTradeFields{
    "TDate F0  StockID F1  StockName F2  OT F3  TT F4  OrderNo F6  Qty F7  Price F8  Fee F9  BuyAMT F10  "
    "SellAMT F11  Tax F12  Interest F13  DBGuarantee F14  CRDBAmount F15  DBFee F16  Net F17  DayTradeAmount F18  "
    "BS H0"};
constexpr FieldTable kOpenGainFields{
    "TDate F0  StockID F1  StockName F2  TT F3  OT F4  InfoQty F6  Qty F7  WQty F8  avgCost F9  Benefit F10  "
    "CustName F11  MachAcc F12  Fee F13  Tax F14  SCost F15  ModifyTime F16  ModifyDate F17  ModifyTime2 F18  "
    "ModifyCost F19  Cramt F20  Crrate F21  Dnamt F22  Gtamt F23  Dnint F24  Gtint F25  Bcost F26  Mrate F27  "
    "Amt F28  Price F29  CmioAmt F30  CRSelfAmt F31  BS H0"};
constexpr FieldTable kSubscriptionFields{
    "StockID F0  StockName F1  StockType F2  TDate F3  OID F4  Status F5  Msg F6  Memo F7  CanOrder F8  "
    "CanCancel F9  Price F10  Price2 F11  Qty1 F12  Qty2 F13  Qty3 F14  Date1 F15  Date2 F16  Date3 F17  Date4 F18  "
    "Date5 F19  Date6 F20  Date7 F21  Broker F22  CancelQty F23"};
constexpr FieldTable kIssueFields{
    "StockID F0  StockName F1  StockType F2  Price F3  Price2 F4  Qty1 F5  Qty2 F6  Qty3 F7  Date1 F8  Date2 F9  "
    "Date3 F10  Date4 F11  Date5 F12  Date6 F13  Broker F14  CancelQty F15"};

bool FinishTransaction(DUDRow& row, DUDCall&)
{
    row.Set(1, {});
    row.Set(4, SideToCode(row.H(1)));
    row.Set(14, Sum(Sum(row.H(2), row.H(3)), row.H(4)));
    return true;
}

bool SetSide(DUDRow& row, DUDCall&)
{
    row.Set(5, SideToCode(row.H(0)));
    return true;
}

constexpr DUDCommand eTrans{.name = "eTrans", .fields = &kTransactionFields, .finishRow = FinishTransaction};
constexpr DUDCommand eTransMoney{.name = "eTransMoney", .fields = &kTotalFields};
constexpr DUDCommand eTransMoneyByDate{.name = "eTransMoney", .fields = &kByDateFields};
constexpr DUDCommand eTransMoneyByTrade{.name = "eTransMoney", .fields = &kByTradeFields, .finishRow = SetSide};
constexpr DUDCommand eUnGains{.name = "eUnGains", .fields = &kOpenGainFields, .finishRow = SetSide};
constexpr DUDCommand eGainlist{.name = "eGainlist", .parse = ReadData};

constexpr DUDCommand eQueryUnderwriting{
    .name = "eQueryUnderwriting", .traits = DUDCommand::LogsReply, .fields = &kSubscriptionFields};
constexpr DUDCommand eListUnderwriting{
    .name = "eListUnderwriting", .traits = DUDCommand::LogsReply, .fields = &kIssueFields};
constexpr DUDCommand eOrderUnderwriting{.name = "eOrderUnderwriting", .traits = DUDCommand::Order, .parse = ReadPage};
constexpr DUDCommand eCancelUnderwriting{.name = "eCancelUnderwriting", .traits = DUDCommand::Order, .parse = ReadPage};

constexpr DUDCommandEntry kEntries[] = {
    {2, 5, &eTrans},
    {2, 13, &eTransMoney},
    {2, 24, &eUnGains},
    {2, 25, &eGainlist},
    {2, 36, &eTransMoneyByDate},
    {2, 44, &eTransMoneyByTrade},
    {3, 1, &eQueryUnderwriting},
    {3, 2, &eCancelUnderwriting},
    {3, 3, &eOrderUnderwriting},
    {3, 4, &eListUnderwriting},
};
} // namespace

CommandEntries GetSettlementCommands() { return kEntries; }
