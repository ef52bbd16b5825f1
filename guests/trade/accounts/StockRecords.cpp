// The accounts of Taiwan's stocks: payments, gains, loans, quotas and new issues.
#include "kyTradeView/TradeViewParser.h"
#include "resources/texts/Accounts.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "trade/accounts/RecordView.h"

namespace
{
using enum AccountKind;
using enum FieldKind;
using enum RecordViewInfo::Span;

// Fills an order from one new issue, using the attributes that kIssues shows. That table hands
// this function over in its Subscription column, so whoever changes the price, volume or id
// attribute there has to change it here too.
bool ReadIssue(const CXmlNode& record, COrder& order)
{
    // F0 is the id, the second attribute of the product column "F1 F0". If the order does not take
    // the symbol, the function returns before price and volume are set, so after false the order
    // carries neither from this record.
    if (!order.SetSymbol(CTradeViewParser::GetZelkID(record.GetAttribute("F0")))) return false;
    order.Price = ToDouble(record.GetAttribute("F10"));
    // F13 is what the table shows as AccountIssueEach; F12, shown as AccountIssueShares, is a
    // different number and must not end up in the order.
    order.Vol = ToInt(record.GetAttribute("F13"));
    return true;
}

// clang-format off
constexpr RecordColumn kPayments[] = {
    {text::QueryDay, "F0", Day}, {text::AccountPayDay, "F1", Day}, {text::AccountNetPay, "F2", Money}};
// An F number has a meaning only within the reply to one command: F6 is the quantity here, the
// side in kTodaysTrades and the credit kind in kGains. Never carry a number over from one table to
// another without checking the command.
constexpr RecordColumn kStatement[] = {
    {text::QueryDay, "F0", Day}, {text::ConfirmProduct, "F18 F2", Product}, {text::ConfirmSide, "F4", Side},
    {text::ConfirmKind, "F5", Credit}, {text::AccountQuantity, "F6", Count}, {text::AccountTradePrice, "F7", Price},
    {text::QueryAmount, "F10", Money}, {text::DetailFee, "F8", Money}, {text::DetailTax, "F9", Money},
    {text::AccountLoan, "F20", Money}, {text::AccountGuarantee, "F15", Money}, {text::AccountNet, "F11", Money},
    {text::AccountPayDay, "F21", Day}};
// Reads the same reply as kTodaysTrades and uses the same attributes for the columns they share,
// but leaves out moment, product, kind, quantity, price and order number, which belong to a single
// trade.
constexpr RecordColumn kTodaysMoney[] = {
    {text::ConfirmSide, "F6", Side}, {text::QueryAmount, "F10", Money}, {text::DetailFee, "F11", Money},
    {text::DetailTax, "F12", Money}, {text::AccountLoan, "F13", Money}, {text::AccountGuarantee, "F14", Money},
    {text::AccountNet, "F9", Money}};
constexpr RecordColumn kTodaysTrades[] = {
    {text::QueryMoment, "F26", Clock}, {text::ConfirmProduct, "F3 F2", Product}, {text::ConfirmSide, "F6", Side},
    {text::ConfirmKind, "F4", Credit}, {text::AccountQuantity, "F8", Count}, {text::AccountTradePrice, "F7", Price},
    {text::QueryAmount, "F10", Money}, {text::DetailFee, "F11", Money}, {text::DetailTax, "F12", Money},
    {text::AccountLoan, "F13", Money}, {text::AccountGuarantee, "F14", Money}, {text::AccountNet, "F9", Money},
    {text::ConfirmOrderNo, "F24"}};
// Cost is split by side here, F12 for the purchase and F13 for the sale, while the tables of open
// gains have one cost column.
constexpr RecordColumn kGains[] = {
    {text::QueryDay, "F0", Day}, {text::ConfirmProduct, "F3 F2", Product}, {text::ConfirmSide, "F7", Side},
    {text::ConfirmKind, "F6", Credit}, {text::AccountQuantity, "F8", Count}, {text::AccountTradePrice, "F9", Price},
    {text::AccountBuyCost, "F12", Money}, {text::AccountSellCost, "F13", Money}, {text::DetailFee, "F10", Money},
    {text::DetailTax, "F11", Money}, {text::AccountGain, "F14", Money}, {text::ConfirmOrderNo, "F4"}};
constexpr RecordColumn kBanks[] = {
    {text::AccountBankNumber, "F3"}, {text::AccountBalance, "F2", Money}, {text::AccountNote, "F1"}};
// The same reply as for kOpenGains, one row for each trade, hence the two columns that the other
// table lacks: the day F0 and the trade price F9.
constexpr RecordColumn kOpenGainsByTrade[] = {
    {text::QueryDay, "F0", Day}, {text::ConfirmProduct, "F2 F1", Product}, {text::ConfirmSide, "F5", Side},
    {text::ConfirmKind, "F4", Credit}, {text::AccountQuantity, "F7", Count}, {text::AccountTradePrice, "F9", Price},
    {text::AccountLastPrice, "F29", Price}, {text::AccountCost, "F26 F15", Money}, {text::AccountWorth, "F28", Money},
    {text::DetailFee, "F13", Money}, {text::DetailTax, "F14", Money}, {text::AccountGain, "F10", Money}};
constexpr RecordColumn kOpenGains[] = {
    {text::ConfirmProduct, "F2 F1", Product}, {text::ConfirmSide, "F5", Side}, {text::ConfirmKind, "F4", Credit},
    {text::AccountQuantity, "F7", Count}, {text::AccountLastPrice, "F29", Price},
    {text::AccountCost, "F26 F15", Money}, {text::AccountWorth, "F28", Money}, {text::DetailFee, "F13", Money},
    {text::DetailTax, "F14", Money}, {text::AccountGain, "F10", Money}};
// The last member groups columns under a common heading, so the same four titles can occur twice,
// once for margin and once for short. The states F10 and F11 lie apart from the other numbers of
// their groups, F2 to F4 and F5 to F7.
constexpr RecordColumn kQuotas[] = {
    {text::ConfirmProduct, "F1 F0", Product},
    {text::AccountQuota, "F2", Count, text::MarginOrder}, {text::AccountQuotaLeft, "F3", Count, text::MarginOrder},
    {text::AccountQuotaPercent, "F4", Share, text::MarginOrder}, {text::AccountQuotaState, "F10", Stopped, text::MarginOrder},
    {text::AccountQuota, "F5", Count, text::ShortOrder}, {text::AccountQuotaLeft, "F6", Count, text::ShortOrder},
    {text::AccountQuotaPercent, "F7", Share, text::ShortOrder}, {text::AccountQuotaState, "F11", Stopped, text::ShortOrder},
    {text::AccountDayTrade, "F12", YesNo}, {text::AccountReason, "F15"}};
// The attributes of this reply and of kWarnings have names instead of F numbers.
constexpr RecordColumn kLimits[] = {
    {text::AccountBalance, "Balance", Money}, {text::AccountUsed, "Used", Money},
    {text::AccountAvailable, "Available", Money}};
constexpr RecordColumn kWarnings[] = {
    {text::ConfirmProduct, "StockName StockID", Product}, {text::AccountReason, "Reason"}};
// The {0} in the last column only fills the place where kQuotas has its group, so that ReadIssue
// reaches the member after it.
constexpr RecordColumn kIssues[] = {
    {text::ConfirmProduct, "F1 F0", Product}, {text::AccountIssueKind, "F2"}, {text::AccountQuotaState, "F6", State},
    {text::AccountIssuePrice, "F10", Price}, {text::AccountIssueShares, "F12", Count},
    {text::AccountIssueEach, "F13", Count}, {text::AccountFirstDay, "F15", Day}, {text::AccountLastDay, "F16", Day},
    {text::AccountDrawDay, "F17", Day}, {text::AccountLeader, "F22"},
    {text::AccountSubscribe, "F8 F9", Subscription, {0}, ReadIssue}};
// clang-format on

constexpr TSCommandID kTransactions{2, 5}, kTodaysPayments{2, 40}, kLots{2, 24}, kBankBalances{2, 41},
    kCreditQuotas{2, 52}, kWarned{2, 21};

// Ties the name of a view to its command and its columns. Views with the same command may differ
// in columns: kLots serves both tables of open gains. Two names differ only in the case of one or
// two letters and have a row each. Members go by position, so the two rows with a final string
// must spell out Now before it. Those strings repeat attributes of the columns: F6 is the side,
// and F1 F4 F5 are the product's id, credit kind and side.
constexpr RecordViewInfo kViews[] = {
    {"CBruxViewStockThreeDay", Securities, {2, 45}, kPayments},
    {"CViewBruxStockQueryTrans", Securities, kTransactions, kStatement, Past},
    {"CViewStockQueryTrans", Securities, kTransactions, kStatement, Past},
    {"CBruxViewStockRTtrans", Securities, kTodaysPayments, kTodaysMoney, Now, "F6"},
    {"CBruxViewStockRTtransDetail", Securities, kTodaysPayments, kTodaysTrades},
    {"CBruxViewStockRtTransDetail", Securities, kTodaysPayments, kTodaysTrades},
    {"CViewStockBusinessTran", Securities, kTodaysPayments, kTodaysTrades},
    {"CViewBruxStockRealizedGainLoss", Securities, {2, 26}, kGains, Past},
    {"CViewBruxBankBalance", Securities, kBankBalances, kBanks},
    {"CViewStockBankAcct", Securities, kBankBalances, kBanks},
    {"CViewBruxStockHoldingDetail", Securities, kLots, kOpenGainsByTrade},
    {"CBruxViewUnrealizedProfit", Securities, kLots, kOpenGains, Now, "F1 F4 F5"},
    {"CViewBruxQueryQuota", Securities, kCreditQuotas, kQuotas},
    {"CViewBruxQueryQuotaEx", Securities, kCreditQuotas, kQuotas},
    {"CViewStockQuota2", Securities, kCreditQuotas, kQuotas},
    {"CBruxViewAmtQuery", Securities, {2, 20}, kLimits},
    {"CViewStockQueryWarnStock", Securities, kWarned, kWarnings},
    {"CViewBruxStockPauseExtend", Securities, kWarned, kWarnings},
    {"CViewBruxStockPurchase", Securities, {3, 1}, kIssues},
};
} // namespace

// The span points into a constant array that lasts as long as the program, so callers may keep it.
std::span<const RecordViewInfo> GetStockRecords() { return kViews; }
