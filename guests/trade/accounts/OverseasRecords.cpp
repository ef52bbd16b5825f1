// The accounts of overseas stocks: history, balances and transfers.
#include "resources/texts/Accounts.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "trade/accounts/RecordView.h"

namespace
{
using enum FieldKind;
using enum RecordViewInfo::Span;
constexpr AccountKind kMarket = AccountKind::HongKong;

// clang-format off
constexpr RecordColumn kPastOrders[] = {
    {text::QueryDay, "F0", Day}, {text::QueryMoment, "F13 F0 F12", Moment}, {text::DetailState, "F20", State},
    {text::ConfirmProduct, "F2 F2", Product}, {text::ConfirmSide, "F3", Side}, {text::QueryPrice, "F6 F5", OrderPrice},
    {text::QueryOrdered, "F7", Count}, {text::QueryFilled, "F9", Count}, {text::QueryCancelled, "F10", Count},
    {text::AccountCurrency, "F19"}, {text::ConfirmOrderNo, "F8"}};
constexpr RecordColumn kPastFills[] = {
    {text::QueryDay, "F0", Day}, {text::QueryMoment, "F8", Clock}, {text::ConfirmProduct, "F2 F2", Product},
    {text::ConfirmSide, "F3", Side}, {text::QueryFillPrice, "F5", Price}, {text::QueryFilled, "F6", Count},
    {text::QueryAmount, "F7", Money}, {text::AccountCurrency, "F10"}};
constexpr RecordColumn kStatement[] = {
    {text::QueryDay, "F3", Day}, {text::ConfirmProduct, "F23 F5", Product}, {text::ConfirmSide, "F6", Side},
    {text::AccountQuantity, "F7", Count}, {text::AccountTradePrice, "F9", Price}, {text::QueryAmount, "F8", Money},
    {text::DetailFee, "F22", Money}, {text::AccountNet, "F13", Money}, {text::AccountCurrency, "F10"},
    {text::AccountPayDay, "F4", Day}};
constexpr RecordColumn kBalances[] = {
    {text::AccountCurrency, "F1"}, {text::AccountBalance, "F2", Money}, {text::AccountBuyingPower, "F3", Money},
    {text::AccountHeldBack, "F9", Money}, {text::AccountUnsettled, "F10", Money},
    {text::AccountInTaiwanDollars, "F7", Money}};
constexpr RecordColumn kPayments[] = {
    {text::AccountPayDay, "F0", Day}, {text::AccountNetPay, "F1", Money}, {text::AccountCurrency, "F2"}};
constexpr RecordColumn kBanks[] = {
    {text::AccountBank, "F4"}, {text::AccountYours, "F5"}, {text::AccountBrokers, "F2"}};
constexpr RecordColumn kTransfers[] = {
    {text::QueryDay, "F6", Day}, {text::AccountTransfer, "F14"}, {text::AccountAmount, "F8", Money},
    {text::AccountCurrency, "F7"}, {text::AccountBank, "F13"}, {text::AccountQuotaState, "F2", State}};
// clang-format on

constexpr const char* kLongLasting = "F5=5";

constexpr RecordViewInfo kViews[] = {
    {"CViewBruxHKHisGTD", kMarket, {5, 8}, kPastOrders, Past, "", kLongLasting},
    {"CViewBruxHKHisOrder", kMarket, {5, 8}, kPastOrders, Past},
    {"CViewBruxHKHisMatch", kMarket, {5, 9}, kPastFills, Past},
    {"CViewBruxHKBSReport", kMarket, {5, 6}, kStatement, Past},
    {"CViewBruxHKAccount", kMarket, {5, 28}, kBalances},
    {"CViewBruxHKRTtrans", kMarket, {5, 27}, kPayments},
    {"CViewBruxHKPanApply", kMarket, {5, 14}, kBanks},
    {"CViewBruxHKQueryWithdraw", kMarket, {5, 17}, kTransfers, Past},
};
} // namespace

std::span<const RecordViewInfo> GetOverseasRecords() { return kViews; }
