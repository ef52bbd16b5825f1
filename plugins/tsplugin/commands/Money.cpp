// Money in futures accounts and with the sub-brokerage: equity, deposits, withdrawals, banks and currencies.
#include "commands/Commands.h"

#include "commands/Shared.h"
#include "protocol/Converters.h"
#include "protocol/RowReader.h"

namespace
{
constexpr FieldTable kEquityFields{
    "Date F0  Currency F1  F1 F2  F2 F3  F3 F4  F4 F5  F5 F6  F6 F7  F7 F8  F8 F9  F9 F10  F10 F11  F11 F12"};
constexpr FieldTable kPressFields{
    "AID F0  TDate F1  F1 F2  F2 F3  F3 F4  F4 F5  F5 F6  F6 F7  F7 F8  Amount F9  Currency F10"};
constexpr FieldTable kDepositFields{
    "ClearDate F0  BrokerID F1  IB F2  ForeignNo F3  ForeignAgent F4  StockID F5  StockName F6  DepositAMT1 F7  "
    "DepositAMT2 F8  MarketValue F9  RefPrice F10"};
constexpr FieldTable kPayBankFields{"BankNo F0  BankAccount F1  Currency F2  BankName F3  Amount F4"};
constexpr FieldTable kTransactionFields{
    "TDate F0  F1 F1  F2 F2  F4 F4  F5 F5  F6 F6  F7 F7  F8 F8  Currency F9  BillPrice F10  OrderNo F11  F3 H0"};
constexpr FieldTable kAmountFields{"AID F0  Amount F1  Currency F2"};
constexpr FieldTable kWithdrawBankFields{"BankNo F0  BankAccount F1  Currency F2  BankName F3  AID F4  Amount F5"};
constexpr FieldTable kAnswerFields{"Code F0  Msg F1"};
constexpr std::string_view kWithdrawColumns =
    "AID F0  TDate F1  OID F4  WD F5  Amount F6  Currency F7  BankNo F8  BankAccount F9  Status F10  Type F11  "
    "TTime F12  CreateTime H0  CanModify H1  State H2";
constexpr FieldTable kWithdrawFields{"CID F14  Source F15  Action F16  Code F18  CodeMsg F19", kWithdrawColumns};
constexpr FieldTable kWithdrawHistoryFields{"BankName F14  Action F15  CID F16  Source F17  Code F19  CodeMsg F20",
                                            kWithdrawColumns};

constexpr FieldTable kBankIdFields{
    "BrokerBankID F0  BrokerBankName F1  BrokerBankAcc F2  InvestBankID F3  InvestBankName F4  InvestBankAcc F5"};
constexpr FieldTable kCashFields{
    "rtn_code F0  err_code F1  msg F2  branch_name F3  customer_id F4  customer_name F5  apply_date F6  currency F7  "
    "amount F8  channel F9  today_drow F10  today_deposit F11  Trans F12  bank F13  action_type F14"};
constexpr FieldTable kRateFields{
    "Currency F0  CurrencyName F1  TEXRATE F2  CEXRATE F3  FIXPART F4  RATE F5  MDATE F6  MTIME F7"};
constexpr FieldTable kPayFields{"TDate F0  NetPay F1  Currency F2"};
constexpr FieldTable kBalanceFields{
    "AID F0  Currency F1  Balance F2  BuyingPower F3  TWD1 F4  TWD2 F5  TWD3 F6  BalanceTWD F7  "
    "OtherTradeBalance F8  TradeBalance F9  Payment F10"};
constexpr MemberTable kBalanceMembers{"5..15 F0"};
constexpr FieldTable kAccountFields{"customer_id F0  currency F1  balance_twd F2  bank_acc_twd F3"};
constexpr FieldTable kReleaseFields{
    "err_code F0  err_msg F1  branch_name F2  customer_id F3  apply_date F4  currency F5  amount F6  msg F7"};

bool FinishTransaction(DUDRow& row, DUDCall&)
{
    row.Set(3, SideToCode(row.H(0)));
    return true;
}

template <int stateField>
bool FinishWithdraw(DUDRow& row, DUDCall&)
{
    constexpr int kWaiting = 4;
    SetSecondOrEmpty(row, row.H(0), 2);
    row.Set(13, IsYes(row.H(1)) ? "1" : "0");
    row.Set(stateField, ToInt(row.H(2)) == kWaiting ? "0" : "1");
    return true;
}

bool FinishBalance(DUDRow& row, DUDCall& call)
{
    if (auto* const record = call.AddRecord<CTSHKBalanceItem>()) Fill(*record, kBalanceMembers, row);
    return true;
}

constexpr unsigned kSignedWithdraw = DUDCommand::Signed | DUDCommand::Password;
constexpr unsigned kCashOrder = DUDCommand::TradeServer | DUDCommand::Signed;

constexpr DUDCommand efEquity{.name = "efEquity", .parse = ReadPage};
constexpr DUDCommand efmergeTrans{.name = "efmergeTrans", .parse = ReadPage};
constexpr DUDCommand efTrans{.name = "efTrans", .parse = ReadPage};
constexpr DUDCommand efTransList{.name = "efTrans", .fields = &kTransactionFields, .finishRow = FinishTransaction};
constexpr DUDCommand efHisEquity{.name = "efHisEquity", .fields = &kEquityFields};
constexpr DUDCommand efMarginpress{.name = "efMarginpress", .fields = &kPressFields};
constexpr DUDCommand efDeposit{.name = "efDeposit", .fields = &kDepositFields};
constexpr DUDCommand efPayBankAccount{.name = "efPayBankAccount", .fields = &kPayBankFields};
constexpr DUDCommand efWithdrawAmount{.name = "efWithdrawAmount", .fields = &kAmountFields};
constexpr DUDCommand efWithdrawBankAccount{.name = "efWithdrawBankAccount", .fields = &kWithdrawBankFields};
constexpr DUDCommand efWithdrawApply{.name = "efWithdrawApply", .traits = kSignedWithdraw, .fields = &kAnswerFields};
constexpr DUDCommand efWithdrawCancel{.name = "efWithdrawCancel", .traits = kSignedWithdraw, .fields = &kAnswerFields};
constexpr DUDCommand efQueryWithdraw{
    .name = "efQueryWithdraw", .fields = &kWithdrawFields, .finishRow = FinishWithdraw<17>};
constexpr DUDCommand efQueryHisWithdraw{
    .name = "efQueryHisWithdraw", .fields = &kWithdrawHistoryFields, .finishRow = FinishWithdraw<18>};

constexpr DUDCommand eHKBankID{.name = "eHKBankID", .fields = &kBankIdFields};
constexpr DUDCommand eHKIOCashAction{.name = "eHKIOCashAction", .traits = kCashOrder, .fields = &kCashFields};
constexpr DUDCommand eHKIOCashQueryHisDetail{
    .name = "eHKIOCashQueryHisDetail", .traits = DUDCommand::TradeServer, .fields = &kCashFields};
constexpr DUDCommand eHKIOCashQuery{
    .name = "eHKIOCashQuery", .traits = DUDCommand::TradeServer, .fields = &kCashFields};
constexpr DUDCommand eHKCurrencyRate{.name = "eHKCurrencyRate", .fields = &kRateFields};
constexpr DUDCommand eHKPayMoney{.name = "eHKPayMoney", .fields = &kPayFields};
constexpr DUDCommand eHKBankBalance{.name = "eHKBankBalance",
                                    .traits = DUDCommand::ManyAccounts | DUDCommand::LogsReply,
                                    .fields = &kBalanceFields,
                                    .finishRow = FinishBalance};
constexpr DUDCommand eHKQueryPPAccount{
    .name = "eHKQueryPPAccount", .traits = DUDCommand::LogsReply, .fields = &kAccountFields};
constexpr DUDCommand eHKUNHoldAmount{.name = "eHKUNHoldAmount", .traits = kCashOrder, .fields = &kReleaseFields};

constexpr DUDCommandEntry kEntries[] = {
    {4, 8, &efEquity},
    {4, 9, &efQueryWithdraw},
    {4, 12, &efmergeTrans},
    {4, 13, &efWithdrawApply},
    {4, 14, &efWithdrawCancel},
    {4, 22, &efHisEquity},
    {4, 23, &efMarginpress},
    {4, 25, &efWithdrawAmount},
    {4, 27, &efTransList},
    {4, 28, &efQueryHisWithdraw},
    {4, 29, &efWithdrawBankAccount},
    {4, 35, &efPayBankAccount},
    {4, 42, &efTrans},
    {4, 50, &efDeposit},
    {5, 14, &eHKBankID},
    {5, 15, &eHKIOCashAction},
    {5, 16, &eHKIOCashAction},
    {5, 17, &eHKIOCashQueryHisDetail},
    {5, 18, &eHKIOCashQuery},
    {5, 26, &eHKCurrencyRate},
    {5, 27, &eHKPayMoney},
    {5, 28, &eHKBankBalance},
    {5, 29, &eHKQueryPPAccount},
    {5, 30, &eHKUNHoldAmount},
};
} // namespace

CommandEntries GetMoneyCommands() { return kEntries; }
