/*
 * Runs two account windows, each with one list whose rows can be turned into orders. A row's
 * record becomes an order in the functions at the top, which settle stock, side and credit first
 * and the volume after them. An order reaches a window as WM_ORDERWISH and goes through
 * OnOrderWish to TakeOrder, where each window decides on the form that gets it: the mini order
 * window for quotas, its own bar for positions. The window of positions also keeps that bar in
 * step with the marked row, through FollowRow, and takes digits and function keys typed over the
 * list.
 */
#include "trade/accounts/AccountWindows.h"

#include "kyTradeView/TradeViewParser.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/texts/Accounts.h"
#include "resources/texts/Deal.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/mini/MiniTradeDlg.h"
#include "trade/views/ViewTrade.h"

namespace
{
using enum FieldKind;
const RuntimeClass<CBruxQuotaTradeDlg> recordOfQuotas;
const RuntimeClass<CBruxSPStockDlg> recordOfPositions;

// --- Orders from their rows

bool SetStock(const CXmlNode& record, const char* field, COrder& order, Lm_BS side, Lm_OT credit)
{
    // Without a usable symbol the side and credit stay as they were, and the callers report that
    // there is no order.
    if (!order.SetSymbol(CTradeViewParser::GetZelkID(record.GetAttribute(field)))) return false;
    order.BS = side;
    order.OT = credit;
    return true;
}

// "0": open.
bool BuyOnMargin(const CXmlNode& record, COrder& order)
{
    // The state is tested before anything is written, so a stock that is not open leaves the order
    // untouched.
    return record.GetAttribute("CRStas") == "0" && SetStock(record, "StockID", order, Lm_BS::Buy, Lm_OT::Margin);
}
// Reads the state of the short side, which is apart from that of margin: a stock may be open for
// the one and shut for the other.
bool SellShort(const CXmlNode& record, COrder& order)
{
    return record.GetAttribute("DBStas") == "0" && SetStock(record, "StockID", order, Lm_BS::Sell, Lm_OT::Short);
}

// Less than a lot.
void SetShares(COrder& order, int shares)
{
    // The trade type is read here, so it must be settled before. With 300 shares an emerging stock
    // keeps its type and gets ETT set; any other one becomes an odd lot with ETT off.
    order.Vol = shares;
    order.ETT = order.TT == Lm_TT::Emerging;
    if (!order.ETT) order.TT = Lm_TT::OddLot;
}

// What was sold first is bought, as a short sale is. Odd lots beside whole ones are closed after them.
bool Close(const CXmlNode& record, COrder& order)
{
    constexpr int kUsualLot = 1000;
    const std::optional<Lm_OT> kind = ReadCredit(record.GetAttribute("OTYPE"));
    // A kind of credit that cannot be read gives no order, as the side to close with would be
    // unknown.
    if (!kind) return false;
    const bool isOwed = IsShort(*kind) || kind == Lm_OT::SellFirst;
    // What is neither margin nor short closes as cash. A stock sold first is thus bought with
    // cash, though it is owed like a short one.
    const Lm_OT credit = IsMargin(*kind) ? Lm_OT::Margin : IsShort(*kind) ? Lm_OT::Short : Lm_OT::Cash;
    if (!SetStock(record, "STOCK", order, isOwed ? Lm_BS::Buy : Lm_BS::Sell, credit)) return false;
    // A negative quantity counts as none, and a missing or zero unit as the usual lot, which also
    // keeps the remainder below from dividing by zero.
    const int quantity = std::max(ToInt(record.GetAttribute("AORDQTY")), 0), unit = ToInt(record.GetAttribute("QUNIT"));
    const int lot = unit > 0 ? unit : kUsualLot;
    // With lots of 1000, a quantity of 2300 gives an order for 2000. Once 300 are left they go
    // through SetShares. Zero goes there too and makes the result false; the order has its stock
    // and side by then, so it must not be used.
    if (quantity >= lot) order.Vol = quantity - quantity % lot;
    else SetShares(order, quantity);
    return order.Vol > 0;
}

// clang-format off
constexpr RecordColumn kQuotaColumns[] = {
    {text::AccountStockID, "StockID"}, {text::AccountStockName, "StockName"},
    {text::QuotaMayDayTrade, "DayTrade", YesNo}, {text::QuotaMaySellShort, "MarkShortSell", YesNo},
    {text::AccountQuotaState, "CRDisp", Text, text::MarginOrder}, {text::QuotaLots, "Qty1", Count, text::MarginOrder},
    {text::QuotaRatio, "Marge1", Share, text::MarginOrder}, {text::QuotaBuy, "", Button, text::MarginOrder, BuyOnMargin},
    {text::AccountQuotaState, "DBDisp", Text, text::ShortOrder}, {text::QuotaLots, "Qty2", Count, text::ShortOrder},
    {text::QuotaRatio, "Marge2", Share, text::ShortOrder}, {text::QuotaSell, "", Button, text::ShortOrder, SellShort}};
// A column may name two fields, as the percentage does with gain and cost. The button names none,
// since its function gets the whole record.
constexpr RecordColumn kPositionColumns[] = {
    {text::AccountStockID, "STOCK"}, {text::AccountStockName, "SNAME"}, {text::AccountPositionKind, "OTYPE", Credit},
    {text::AccountHeld, "RQTY", Count}, {text::AccountClosable, "AORDQTY", Count},
    {text::AccountTotalCost, "COST", Money}, {text::AccountGain, "SF_PNL", Money},
    {text::AccountGainPercent, "SF_PNL COST", Ratio}, {text::AccountGainOfDay, "SF_PNLByTradeDate", Money},
    {text::AccountOffset, "", Button, {0}, Close}};
// clang-format on

constexpr RecordViewInfo kQuotas{.className = "",
                                 .market = AccountKind::Securities,
                                 .command = {},
                                 .columns = kQuotaColumns,
                                 .endpoint = "eQuotaTradition"};
// Close stands here as well as in the button's column, so both places make the order by one rule.
constexpr RecordViewInfo kPositions{.className = "",
                                    .market = AccountKind::Securities,
                                    .command = {},
                                    .columns = kPositionColumns,
                                    .endpoint = "eStockPosition",
                                    .hasTotals = true,
                                    .makeOrder = Close};
} // namespace

CAccountWindow::CAccountWindow(DialogId dialog, const RecordViewInfo& info, CNamedStocksView::Stocks stocks)
    : CPinnedDlg(dialog), list_(info, stocks)
{
    // This points to a virtual method, so an override in a derived window gets the message
    // although the base class binds it.
    On(WM_ORDERWISH, &CAccountWindow::OnOrderWish);
    On(WM_OPENINGTRADEWINDOW, &CAccountWindow::OnOpening);
}

CAccountWindow::~CAccountWindow() { DestroyWindow(); }

bool CAccountWindow::CreateContent()
{
    if (!list_.Create(*this, {})) return false;
    list_.ShowWindow(true);
    return true;
}

CRect CAccountWindow::GetContentPlace() const
{
    CRect rest = GetContentRect();
    // The bar's height comes off the bottom. Content from 100 to 400 with a bar of 80 leaves the
    // list 100 to 320; if the bar is higher than the content, the list is empty and not upside
    // down.
    rest.bottom = std::max(rest.bottom - GetBarHeight(rest.Width()), rest.top);
    return rest;
}

// A stock that he has named before would hide the others. Nothing holds the window back.
bool CAccountWindow::OnOpening(int)
{
    // In a window that is already in sight, the stock he named stays.
    if (!IsWindowVisible()) list_.NameNone();
    return false;
}

void CAccountWindow::OnShowWindow(bool show)
{
    // This can be called before CreateContent has made the list, and then there is nothing to
    // start or reset.
    if (!list_.GetSafeHwnd()) return;
    if (show) list_.OnInitialUpdate();
    else list_.ResetQuest();
}

bool CAccountWindow::OnOrderWish(OrderWish wish, COrder order)
{
    // Other wishes are declined here. The sender sees false and may look for another taker, as
    // HandOverOrder does.
    return wish == OrderWish::FillIn && TakeOrder(std::move(order));
}

// --- Quotas

CBruxQuotaTradeDlg::CBruxQuotaTradeDlg() : CAccountWindow(dialog::Quotas::Id, kQuotas, CNamedStocksView::Stocks::OfList)
{
}

bool CBruxQuotaTradeDlg::TakeOrder(COrder order) { return CMiniTradeDlg::FillInFront(*this, order); }

// --- Positions

CBruxSPStockDlg::CBruxSPStockDlg()
    : CAccountWindow(dialog::StockPositions::Id, kPositions, CNamedStocksView::Stocks::Named)
{
    On(WM_ROWMARKED, &CBruxSPStockDlg::FollowRow);
}

// The bar belongs to this class and would be gone when the base destructor runs, so the window has
// to go first.
CBruxSPStockDlg::~CBruxSPStockDlg() { DestroyWindow(); }

bool CBruxSPStockDlg::OnInitDialog()
{
    // The bar is set up and made before the base class builds the content, because GetContentPlace
    // asks it for its height. If it cannot be made, the dialog does not go on.
    bar_.SetSupportTrade(support::Securities | support::Emerging);
    bar_.SetOwnerWnd(GetSafeHwnd());
    return bar_.TradeBarCreate(*this) && CAccountWindow::OnInitDialog();
}

void CBruxSPStockDlg::OnShowWindow(bool show)
{
    CAccountWindow::OnShowWindow(show);
    if (show) FollowRow(); // he has put away what he had begun there
}

void CBruxSPStockDlg::OnSize(CSize size)
{
    CAccountWindow::OnSize(size);
    CRect place = GetContentRect();
    // This is the counterpart of GetContentPlace: both use the same height and the same limit, so
    // the bar begins where the list ends.
    place.top = std::max(place.bottom - GetBarHeight(place.Width()), place.top);
    bar_.MoveWindow(place);
}

bool CBruxSPStockDlg::TakeOrder(COrder order) { return FillIn(bar_, order); }

bool CBruxSPStockDlg::OnOrderWish(OrderWish wish, COrder order)
{
    // Filling in stays within this window. Sending and all other wishes need the trading frame,
    // and without one they are declined.
    if (wish == OrderWish::FillIn) return TakeOrder(std::move(order));
    CFrameTrading* const trading = CFrameTrading::Of(*this);
    if (wish == OrderWish::Send) return trading && trading->SendOrder(order, *this);
    return trading && trading->OnTradeMessage(wish, std::move(order));
}

// The form never shows another position than the marked one: he would close that. The keyboard stays in the list, as
// his next key may be one for the row.
void CBruxSPStockDlg::FollowRow()
{
    const std::optional<COrder> order = GetList().GetRowOrder();
    // This empties the form that is active so far, before SetOrder can bring up another one.
    // Otherwise an order of a different deal type would leave the old one standing there.
    if (!order || order->DealType != bar_.GetTrade()) bar_.GetActiveTradeDlg()->Empty();
    if (order) bar_.SetOrder(*order);
}

// What he types over the row that stands in the form is how many of these he closes.
bool CBruxSPStockDlg::TypeVolume(const Msg& msg)
{
    CMiniTradeBase& form = *bar_.GetActiveTradeDlg();
    const auto* const typed = msg.Get(WM_CHAR);
    const std::optional<COrder> row = typed ? GetList().GetRowOrder() : std::nullopt;
    // The order of the tests matters: a row is set only if a character was typed, so the message
    // is not read through a null pointer. The digit counts only while the form holds the row's own
    // product and the list has the focus. The cast is needed because isdigit is undefined for
    // negative values.
    const bool isVolume = row && row->ProdID == form.GetOrder().ProdID && GetList().GetReport().HasFocus() &&
                          std::isdigit(static_cast<unsigned char>(std::get<CString>(*typed).front()));
    if (isVolume) form.Type(CMiniTradeBase::Volume, std::get<CString>(*typed));
    return isVolume;
}

// F1 to F3 buy back what is owed, F5 to F7 sell what is held, F4 takes the side back: of the row that has the focus.
bool CBruxSPStockDlg::PreTranslateMessage(const Msg& msg)
{
    if (TypeVolume(msg)) return true;
    // These are F4 and F7, counted from F1.
    constexpr int kNoSide = VK_F1 + 3, kLast = VK_F1 + 6;
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    const Keys held = pressed ? std::get<Key>(*pressed).held : Keys();
    // With Ctrl or Alt held the key becomes 0, which is below F1, so the base class gets it. Shift
    // makes no difference.
    const int key = pressed && !held.control && !held.alt ? std::get<Key>(*pressed).code : 0;
    if (!GetList().GetReport().HasFocus() || key < VK_F1 || key > kLast)
        return CAccountWindow::PreTranslateMessage(msg);
    const std::optional<COrder> order = GetList().GetRowOrder();
    const bool buys = key < kNoSide;
    const bool sells = key > kNoSide;
    // A key for the wrong side, such as F2 on a row that is to be sold, is swallowed without
    // effect, so that it cannot mean something else further on.
    if (!order || (buys && order->BS != Lm_BS::Buy) || (sells && order->BS != Lm_BS::Sell)) return true;
    // Only credit of its own kind closes a row, whatever the key stands for elsewhere.
    if (!buys && !sells) bar_.TakeKey({.code = key});
    else TakeOrder(*order);
    return true;
}
