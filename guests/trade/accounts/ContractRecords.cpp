// The accounts of futures and options: positions by contract, history, closed positions and transfers.
#include "resources/texts/Accounts.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "trade/accounts/RecordView.h"

namespace
{
using enum FieldKind;
using enum RecordViewInfo::Span;
// Shared by every entry of the table at the end.
constexpr AccountKind kMarket = AccountKind::Futures;

// clang-format off
constexpr RecordColumn kSums[] = {
    {text::ConfirmProduct, "F2 F1", Product}, {text::AccountYesterdayBuys, "F4", Count},
    {text::AccountYesterdaySells, "F5", Count}, {text::AccountBuysFilled, "F8", Count},
    {text::AccountSellsFilled, "F9", Count}, {text::AccountOpenBuys, "F11", Count},
    {text::AccountOpenSells, "F12", Count}, {text::AccountAverage, "F13", Price},
    {text::AccountLastPrice, "F23", Price}, {text::AccountGain, "F16", Money}, {text::AccountCurrency, "F24"}};
// The fields stand in the order in which the column's kind reads them, not by number: the moment
// takes F18, then F0, then F17. The numbers hold for this query alone. A product is F3 F2 F11 F10
// here but F3 F2 F8 F7 among the fills, so a column cannot be copied from one table to another
// unchanged.
constexpr RecordColumn kPastOrders[] = {
    {text::QueryDay, "F0", Day}, {text::QueryMoment, "F18 F0 F17", Moment}, {text::DetailState, "F20", State},
    {text::ConfirmProduct, "F3 F2 F11 F10", Product}, {text::ConfirmSide, "F4 F12", Side},
    {text::ConfirmKind, "F1", ProductType}, {text::QueryPrice, "F6 F5", OrderPrice}, {text::QueryOrdered, "F7", Count},
    {text::QueryFilled, "F14", Count}, {text::QueryCancelled, "F15", Count}, {text::DetailAverage, "F21", Price},
    {text::ConfirmOrderNo, "F13"}};
// One kind can take different numbers of fields: the moment has two here and three among the
// orders, and the price of a fill has two where an average has one.
constexpr RecordColumn kPastFills[] = {
    {text::QueryDay, "F0", Day}, {text::QueryMoment, "F13 F0", Moment}, {text::ConfirmProduct, "F3 F2 F8 F7", Product},
    {text::ConfirmSide, "F4 F9", Side}, {text::ConfirmKind, "F1", ProductType}, {text::QueryFillPrice, "F5 F10", Price},
    {text::QueryFilled, "F6", Count}, {text::DetailFee, "F14", Money}, {text::DetailTax, "F15", Money},
    {text::AccountCurrency, "F16"}, {text::ConfirmOrderNo, "F12"}};
// The side comes from one field here, while past orders and fills give two.
constexpr RecordColumn kClosed[] = {
    {text::QueryDay, "F16", Day}, {text::ConfirmProduct, "F13 F3 F20 F19", Product}, {text::ConfirmSide, "F4", Side},
    {text::AccountQuantity, "F5", Count}, {text::AccountTradePrice, "F6", Price}, {text::DetailFee, "F9", Money},
    {text::DetailTax, "F10", Money}, {text::AccountGain, "F11", Money}, {text::AccountCurrency, "F7"},
    {text::ConfirmOrderNo, "F14"}};
// The day is F0 again and not F16 as among the closed positions, though both tables show much the
// same columns.
constexpr RecordColumn kReport[] = {
    {text::QueryDay, "F0", Day}, {text::ConfirmProduct, "F2 F1", Product}, {text::ConfirmSide, "F3", Side},
    {text::AccountQuantity, "F4", Count}, {text::AccountTradePrice, "F5", Price}, {text::DetailFee, "F6", Money},
    {text::DetailTax, "F7", Money}, {text::AccountNet, "F8", Money}, {text::AccountCurrency, "F9"},
    {text::ConfirmOrderNo, "F11"}};
// Three views share these columns through two commands, {4, 28} and {4, 9}. A change here shows in
// all three, and it has to suit the answers to both.
constexpr RecordColumn kTransfers[] = {
    {text::QueryDay, "F1", Day}, {text::AccountTransfer, "F5"}, {text::AccountAmount, "F6", Money},
    {text::AccountCurrency, "F7"}, {text::AccountBankNumber, "F9"}, {text::AccountQuotaState, "F10", State}};
// A column without a kind, such as the currency, gets the default of RecordColumn.
constexpr RecordColumn kWithdrawable[] = {
    {text::AccountWithdrawable, "F1", Money}, {text::AccountCurrency, "F2"}};
// The name of the bank is shown before its number, although its field comes later in the record.
constexpr RecordColumn kBanks[] = {
    {text::AccountBank, "F3"}, {text::AccountBankNumber, "F1"}, {text::AccountWithdrawable, "F5", Money},
    {text::AccountCurrency, "F2"}};
// clang-format on

constexpr RecordViewInfo kViews[] = {
    {"CViewBruxTfxPositionSum", kMarket, {4, 51}, kSums},
    {"CViewBruxTFXHisOrder", kMarket, {4, 36}, kPastOrders, Past},
    {"CViewBruxTFXHisMatch", kMarket, {4, 6}, kPastFills, Past},
    {"CViewBruxFutOptClosePL", kMarket, {4, 20}, kClosed, Past},
    {"CViewBruxTFXBuySellReport", kMarket, {4, 27}, kReport, Past},
    {"CBruxFutOptTFXQueryWithdraw", kMarket, {4, 28}, kTransfers, Past},
    {"CViewBruxTFXQueryWithdraw", kMarket, {4, 28}, kTransfers, Past},
    {"CViewBruxTFXQueryWithdrawCancel", kMarket, {4, 9}, kTransfers},
    {"CViewBruxPanApply", kMarket, {4, 25}, kWithdrawable},
    {"CViewBruxWithdrawAccount", kMarket, {4, 29}, kBanks},
};
} // namespace

// The span refers to a static table, so it and its entries stay valid after the call.
// MakeAccountView searches it by class name from the top.
std::span<const RecordViewInfo> GetContractRecords() { return kViews; }
