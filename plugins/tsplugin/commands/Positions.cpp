// What the customer holds and owes: positions, credit, settlement, bank balances; and the state of the trading day.
#include "commands/Commands.h"

#include "commands/Shared.h"
#include "protocol/Converters.h"
#include "protocol/RowReader.h"

namespace
{
constexpr FieldTable kOverseasFields{
    "Symbol F0  CostQty F2  QtyInfo0 F3  QtyInfo2 F4  QtyInfo1 F5  QtyInfo3 F6  Currency F7  TT F9  StopQty F10  "
    "SettleCurrency F11  CostAmount F12  Qty F13  LossProfit F14  Remnneration F15  MarketPriceAmount F16  "
    "UnitCost F17  IsBloombergCA F18  SymbolName H0"};
constexpr MemberTable kOverseasMembers{"5..21 F0  22 F18"};

constexpr FieldTable kCreditPositionFields{
    "Type F0  TDate F1  StockID F2  StockName F3  Price F4  Qty F5  UnQty F6  Rent F7  UnRent F8  fee1 F9  fee2 F10  "
    "unfee1 F11  unfee2 F12  Retio F13  refPrice F14  ExpectTax F15  FuturePoint F16  OrderNo F17  SeqNo F18  "
    "PayDate F19  ExpireDate F20  MargincallDate F21  MaturityDate F22  DifferAmt F23  ExpectInt F24  MarginInt F25  "
    "AssureInt F26  DepositValue F27"};
constexpr FieldTable kPositionFields{
    "TDate F0  AID F1  Type F2  StockID F3  StockName F4  MatchQty F5  Price F6  Ratio F7  TotalRatio F8  "
    "CRAmount F9  DBAmount F10  DBGuarantee F11  Qty F12  CRQty F13  DBQty F14"};
constexpr FieldTable kCreditFields{"Info0 F0  Info1 F1  Info2 F2  Info3 F3  Info4 F4"};
constexpr FieldTable kSettlementFields{"TDate F0  PayDate F1  NetPay F2"};
constexpr FieldTable kTradingDayFields{
    "TT F0  LastTDate F5  TDate F6  State F7  NextState F8  NextTDate F11  Type F12  TradeTime H0  HaltTime H1  "
    "NextChangTime H2"};
constexpr FieldTable kBankFields{
    "AID F0  TDate F1  Withdraw F4  Deposit F5  Note F6  Amount F7  Remark F8  CreateTime H0"};
constexpr FieldTable kBankAccountFields{"AID F0  Note F1  Amount F2  BankAccount F3"};

bool FinishOverseas(DUDRow& row, DUDCall& call)
{
    row.Set(8, row.H(0));
    if (CPositionRecord* const record = call.AddRecord<CPositionRecord>()) Fill(*record, kOverseasMembers, row);
    row.Set(8, XmlEscape(row.H(0))); // the name travels escaped inside the result
    return true;
}

// Both halves of a text around its first separator; a text without one is no answer.
bool SplitInto(DUDRow& row, std::string_view text, char separator, int field)
{
    const auto place = text.find(separator);
    if (!text.empty() && place == CString::npos) return false;
    row.Set(field, text.substr(0, place));
    row.Set(field + 1, text.empty() ? "" : text.substr(place + 1));
    return true;
}

bool FinishTradingDay(DUDRow& row, DUDCall&)
{
    return SplitInto(row, row.H(0), '-', 1) && SplitInto(row, row.H(1), '-', 3) && SplitInto(row, row.H(2), ' ', 9);
}

bool FinishBank(DUDRow& row, DUDCall&)
{
    SetSecondOrEmpty(row, row.H(0), 2);
    return true;
}

bool ReadSummary(const DUDCommand& command, const CXmlNode& result, DUDCall& call)
{
    call.result.SetSummary(DUDRowReader(command, call).ReadSummary(result.SelectSingleNode("Data")));
    return true;
}

constexpr DUDCommand eOTSPosition{.name = "eOTSPosition",
                                  .traits = DUDCommand::LogsReply,
                                  .fields = &kOverseasFields,
                                  .finishRow = FinishOverseas,
                                  .order = RowOrder::Ascending,
                                  .sortKey = StockOrder};
constexpr DUDCommand ePositionlist{.name = "ePositionlist", .fields = &kCreditPositionFields};
constexpr DUDCommand ePositionList{.name = "ePositionList", .fields = &kPositionFields}; // another endpoint
constexpr DUDCommand eCredit{.name = "eCredit", .fields = &kCreditFields, .parse = ReadSummary};
constexpr DUDCommand ePayMoney{.name = "ePayMoney", .fields = &kSettlementFields};
constexpr DUDCommand etdate{.name = "etdate", .fields = &kTradingDayFields, .finishRow = FinishTradingDay};
constexpr DUDCommand eBankBalance{.name = "eBankBalance", .fields = &kBankFields, .finishRow = FinishBank};
constexpr DUDCommand eBankAccounts{.name = "eBankBalance", .fields = &kBankAccountFields};

constexpr DUDCommandEntry kEntries[] = {
    {2, 7, &eCredit},
    {2, 7, &ePositionlist},
    {2, 19, &eBankBalance},
    {2, 37, &eCredit},
    {2, 37, &ePositionlist},
    {2, 38, &ePositionlist},
    {2, 39, &ePositionlist},
    {2, 41, &eBankAccounts},
    {2, 43, &ePositionList},
    {2, 45, &ePayMoney},
    {2, 61, &etdate},
    {5, 7, &eOTSPosition},
    {5, 25, &eOTSPosition},
};
} // namespace

CommandEntries GetPositionCommands() { return kEntries; }
