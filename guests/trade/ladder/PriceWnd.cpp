/*
 * Runs the window around the price grid: it creates the buttons and the price field, places them,
 * and turns presses, keys and typed prices into calls to trader_, which deals with the host.
 * SetOwner gives the window and its trader the same host; SetSymbol and ApplySettings then reset
 * what depends on the product or the settings, refresh the rows and centre them. keepsCentre_ says
 * whether the last price is to stay in the middle, and mustCentre_ remembers a centring that could
 * not be done yet. Order buttons pass through OnCommandButton, and those for the bid or the ask
 * first bring the rows up to date.
 */
#include "trade/ladder/PriceWnd.h"

#include "kyStock/CurrentQuote.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "resources/texts/Deal.h"
#include "resources/texts/QuickTrade.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"
#include "ui/Seen.h"

namespace
{
// Counted in rings of one pixel, which OnPaint draws one by one. Grid and buttons lie inside them,
// so positions taken from the grid need this offset before they hold in the window.
constexpr int kFrame = 4;

// Two lines below the rows. The first one's buttons stand under the columns that they concern.
struct ButtonInfo {
    int command;
    TextId caption;
    // OnCreate makes a button only if the layout has a column with this cell. The price buttons
    // keep the default, so they depend on a price column, and PlaceButtons counts on their being
    // there.
    LadderCell cell = LadderCell::Price;
    Lm_BS side = Lm_BS::None;
};
using enum LadderCell;
using enum Lm_BS;
using Me = CQTPriceWnd;
// The order here does not decide where a button stands: PlaceButtons takes that from the titles of
// the columns with the same cell and side.
constexpr ButtonInfo kColumnButtons[] = {
    {Me::CancelTouchedBuys, text::LadderCancelTouchedBuys, Touched, Buy},
    {Me::CancelBuys, text::LadderCancelAllBuys, Own, Buy},
    {Me::BuyAtMarket, text::LadderBuyAtMarket, Depth, Buy},
    {Me::KeepCentre, text::LadderKeepCentre, Price, None},
    {Me::SellAtMarket, text::LadderSellAtMarket, Depth, Sell},
    {Me::CancelSells, text::LadderCancelAllSells, Own, Sell},
    {Me::CancelTouchedSells, text::LadderCancelTouchedSells, Touched, Sell},
};
// Here the order is the one on the screen, from left to right, with the price field put in before
// the entry at kEditPlace.
constexpr ButtonInfo kPriceButtons[] = {
    {Me::BuyAtBid, text::LadderBuyAtBid},
    {Me::BuyAtAsk, text::LadderBuyAtAsk},
    {Me::BuyAtPrice, text::LadderBuy},
    {Me::SellAtPrice, text::LadderSell},
    {Me::SellAtAsk, text::LadderSellAtAsk},
    {Me::SellAtBid, text::LadderSellAtBid},
};
constexpr int kEditPlace = 3; // among the buttons of the second line

// The button of a column's neighbour stands above it too.
LadderCell GetGroup(LadderCell cell)
{
    return cell == CancelTouched ? Touched : cell == Cancel || cell == ChangeVolume ? Own : cell;
}
} // namespace

// With a decimal base of 100, 2350 becomes 23.5. A base below 1 counts as 1, so there is no
// division by zero.
double ToOrderPrice(const CString& symbol, int price)
{
    return static_cast<double>(price) / std::max(CStockMgr2::GetDecimalBase(symbol), 1);
}

bool IsWithinLimits(const CStockKey& key, int price)
{
    // The higher limit comes first in the pair. If either one is zero or less, the day's limits
    // count as unknown and every price passes, even one beyond the limit that is known.
    const auto [highest, lowest] = GetOrderLimits(key);
    return highest <= 0 || lowest <= 0 || (price >= lowest && price <= highest);
}

std::optional<int> ReadLadderPrice(const CString& text, const CString& symbol)
{
    const CString typed = Trim(text);
    // Only digits and at most one point: signs, exponents and separators for thousands are turned
    // down before the conversion.
    const bool isPlain = typed.find_first_not_of("0123456789.") == CString::npos && std::ranges::count(typed, '.') < 2;
    const double price = ToDouble(typed) * CStockMgr2::GetDecimalBase(symbol);
    // kAtMarket is the value that marks orders at the market, so a typed number must stay below
    // it.
    if (typed.empty() || !isPlain || price <= 0 || price >= kAtMarket) return std::nullopt;
    // More decimals than the market has are no price either.
    return std::abs(price - std::round(price)) < 1e-6 ? std::optional(COrderUtil::Double2Long(price)) : std::nullopt;
}

CQTPriceWnd::CQTPriceWnd(const LadderLayout& layout) : layout_(layout), colors_(CQTModeData::GetDefaultColors())
{
    // The callback holds this window; since trader_ is its member, both end together.
    trader_.showRow = [this](int row) { return ShowRow(row); };
    On(kGrid, LGN_GESTURE, &Me::OnGesture);
    On(kGrid, LGN_POINTED, &Me::OnPointed);
    On(kGrid, LGN_KEY, &Me::OnKey);
    On(kGrid, LGN_FREE, &Me::RefreshLadder);
    On(kGrid, RN_SCROLLED, &Me::OnScrolled);
    On(CommandRange{CancelBuys, SellInRange}, &Me::OnCommandButton);
    // Either warning asks for the orders anew without naming a side, and then gives the focus back
    // to the grid.
    On(CommandRange{UpdateBuys, UpdateSells}, [this] {
        if (host_) host_->RequeryOrders();
        FocusGrid();
    });
}

CQTPriceWnd::~CQTPriceWnd() = default;

bool CQTPriceWnd::Create(CWnd& parent, int id)
{
    return CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | WS_VISIBLE});
}

bool CQTPriceWnd::OnCreate()
{
    if (!grid_->Create(*this, kGrid.value)) return false;
    const auto add = [this](const ButtonInfo& info) {
        const bool hasColumn =
            std::ranges::any_of(layout_.columns, [&](const LadderColumn& column) { return column.cell == info.cell; });
        // A layout without this column is no failure: the button is left out, and PlaceButtons
        // skips it when GetDlgItem finds none.
        if (!hasColumn) return true;
        // Each button has its own allocation, so its address stays the same when the vector grows.
        Button& button = *buttons_.emplace_back(std::make_unique<Button>());
        button.command = info.command;
        const CString caption = info.caption;
        return button.control.Create(
            *this, {ControlKind::Button, info.command, {0, 0, 40, kButtonHeight}, caption, {.noTabStop = true}});
    };
    // The first warning gets UpdateBuys and the second UpdateSells. ShowOrderState and
    // PlaceButtons rely on the same order, buys at 0 and sells at 1.
    for (int command = UpdateBuys; CCustomButton5 & warning : warnings_) {
        if (!warning.Create(*this, command++)) return false;
        warning.ShowWindow(false);
    }
    const ControlTemplate price{ControlKind::Figures, kPrice.value, {0, 0, 40, kButtonHeight}, "", {.right = true}};
    return std::ranges::all_of(kColumnButtons, add) && std::ranges::all_of(kPriceButtons, add) &&
           price_.Create(*this, price);
}

// With no host, ApplySettings, UpdateRows and the wheel return at once if something still calls
// them.
void CQTPriceWnd::OnDestroy() { host_ = nullptr; }

void CQTPriceWnd::SetOwner(IQuickTradeHost* host)
{
    host_ = host;
    trader_.SetHost(host);
}

const CStockKey* CQTPriceWnd::GetKey() const
{
    // Null without a symbol or a stock manager. It is looked up at each use instead of being kept,
    // and callers have to expect null.
    return symbol_.empty() || !StockMgr() ? nullptr : StockMgr()->GetPoolStockKey(symbol_);
}

void CQTPriceWnd::SetSymbol(const CString& symbol, Lm_DEAL deal)
{
    if (symbol != symbol_) TellOfChange(*this); // its buttons and keys mean another product
    symbol_ = symbol;
    // Volumes are divided by this before they are shown: with a unit of 1000, 3000 shares appear
    // as 3. Anything but stock is shown as it is.
    unit_ = deal == Lm_DEAL::Stock && !symbol.empty() ? COrderUtil::GetVolUnit(deal, Lm_TT::Regular, symbol) : 1;
    trader_.ResetCursors();
    grid_->Forget();
    rows_.Clear();
    // Set before the refresh, so UpdateRows sees no change if the quote is current already; it
    // calls OnPricesShown only when prices arrive later.
    isCurrent_ = HasCurrentQuote(symbol_);
    ForgetPrice(); // that of one product never stands for another
    RefreshNow();
    CenterLastPrice();
}

void CQTPriceWnd::ApplySettings()
{
    if (!host_) return;
    const CQTModeData& settings = host_->GetModeData();
    colors_ = settings.GetLadderColors();
    // The exchange stores the new setting and compares it with the old one, so cursors he has
    // chosen survive when other settings are applied.
    if (std::exchange(hadHotKeys_, settings.hotKeys) != settings.hotKeys) trader_.ResetCursors();
    dynamic_cast<CButton&>(*GetDlgItem(KeepCentre)).SetCheck(settings.fiveCenter);
    // The ends are pinned or released only when the setting has really changed.
    if (std::exchange(keepsCentre_, settings.fiveCenter) != settings.fiveCenter) grid_->PinEnds(keepsCentre_);
    ShowColumns();
    RefreshNow();
    CenterLastPrice();
    Invalidate();
}

void CQTPriceWnd::ShowColumns()
{
    if (!host_) return;
    grid_->ShowColumns(*host_);
    PlaceButtons();
}

void CQTPriceWnd::ApplyFont(const CFont& font)
{
    constexpr int kMargins = 10;
    // A negative font height is the height of the characters, so subtracting it adds it: -20 gives
    // 10 + 20 = 30, while -12 gives 22 and the minimum of 24 holds.
    buttonHeight_ = std::max(kButtonHeight, kMargins - font.GetLogFont().height);
    SetFont(font);
    grid_->GetPaintManager().SetTextFont(font);
    // The window keeps its size, but the height of the buttons may have changed, so the layout is
    // run by hand.
    OnSize(GetClientRect().Size());
}

void CQTPriceWnd::ShowOrderState(Lm_BS side, OrderState state)
{
    using enum OrderState;
    // The sign lies over the titles of the side's own orders, where PlaceButtons puts it, and is
    // hidden again as soon as the orders are known.
    CCustomButton5& sign = warnings_[side == Buy ? 0 : 1];
    sign.ShowWindow(state != Known);
    if (state == Known) return;
    const TextId awaited = state == OnItsWay ? text::OrderOnItsWay : text::OrderCancelling;
    sign.SetCaption(state == Stale ? text::LadderOldOrders : awaited, true);
    sign.SetToolTip(state == Stale ? text::LadderOldOrdersTip : text::LadderAwaitsAnswer);
}

// --- Where things stand

void CQTPriceWnd::OnSize(CSize size)
{
    const CRect inner = CRect{0, 0, size.cx, size.cy}.Inflate(-kFrame, -kFrame);
    // The two lines of buttons come off the bottom. In a window 40 high with buttons of 24, the
    // bottom would be 36 - 48 = -12; it is held at the top edge, 4, so the grid gets no negative
    // height.
    grid_->MoveWindow({inner.left, inner.top, inner.right, std::max(inner.bottom - 2 * buttonHeight_, inner.top)});
    PlaceButtons();
    RefreshNow();
    CenterLastPrice();
}

CRect CQTPriceWnd::GetTitles(LadderCell cell, Lm_BS side) const
{
    CRect titles;
    for (const auto& column : grid_->GetColumns().GetVisible()) {
        const LadderColumn& place = layout_.columns[column->itemIndex];
        // Columns of buttons count with the neighbour they belong to, so the result spans both.
        // Hidden columns add nothing, and if all of them are hidden the rectangle stays empty.
        if (GetGroup(place.cell) == cell && place.side == side)
            titles = Unite(titles, grid_->GetColumnRect(column->itemIndex));
    }
    return titles.IsEmpty() ? titles : titles.Offset({kFrame, kFrame});
}

void CQTPriceWnd::PlaceButtons()
{
    const CRect inner = GetClientRect().Inflate(-kFrame, -kFrame);
    const int first = inner.bottom - 2 * buttonHeight_, second = inner.bottom - buttonHeight_;
    for (const ButtonInfo& info : kColumnButtons) {
        CWnd* const button = GetDlgItem(info.command);
        if (!button) continue;
        const CRect titles = GetTitles(info.cell, info.side);
        // When the settings hide a column, its button goes with it.
        button->ShowWindow(!titles.IsEmpty());
        button->MoveWindow({titles.left, first, titles.right, second});
    }
    for (int place = 0; CCustomButton5 & warning : warnings_)
        warning.MoveWindow(GetTitles(Own, place++ == 0 ? Buy : Sell));
    constexpr int kPlaces = static_cast<int>(std::size(kPriceButtons)) + 1;
    // Each edge is computed from the whole width, so rounding leaves no gap: a width of 100 in 7
    // places gives 0, 14, 28, 42, 57, 71, 85 and 100.
    const auto edge = [&](int place) { return inner.left + inner.Width() * place / kPlaces; };
    for (int place = 0; place < kPlaces; ++place) {
        const CRect rect{edge(place), second, edge(place + 1), inner.bottom};
        // Place 3 is the field; places after it are one ahead of the table, so place 4 takes entry
        // 3, SellAtPrice.
        if (place == kEditPlace) price_.MoveWindow(rect);
        else GetDlgItem(kPriceButtons[place - (place > kEditPlace ? 1 : 0)].command)->MoveWindow(rect);
    }
}

// A frame tells that keys trade here.
void CQTPriceWnd::OnPaint()
{
    constexpr COLORREF kKeyFrame = RGB(241, 102, 112), kInnerFrame = RGB(192, 192, 192);
    CPaintDC dc(*this);
    const bool takesKeys = trader_.HasHotKeys() && grid_->HasFocus();
    const COLORREF ground = GetColor(ColorIndexVaz::BuySellNullBase);
    dc.FillSolidRect(GetClientRect(), ground);
    for (int ring = 0; ring < kFrame; ++ring) {
        // Rings 0 and 1 keep the ground's color. Rings 2 and 3 take the key color while keys
        // trade; otherwise only ring 3 is drawn, in grey.
        const bool isInner = ring >= kFrame / 2;
        const COLORREF color = takesKeys && isInner ? kKeyFrame : ring == kFrame - 1 ? kInnerFrame : ground;
        dc.FrameRect(GetClientRect().Inflate(-ring, -ring), CBrush{color});
    }
}

// No other price comes under the mouse just before he clicks. A last price from an earlier look may be far from the
// market, which comes into the middle with its first quote.
void CQTPriceWnd::CenterLastPrice()
{
    // The wish is kept in mustCentre_, and RefreshNow tries again at each refresh until the mouse
    // lets it through.
    if (grid_->IsHeld() || grid_->IsAimedAt()) {
        mustCentre_ = true;
        return UpdateRows();
    }
    // Without a current quote this centring is provisional, and the next refresh repeats it.
    mustCentre_ = !isCurrent_;
    grid_->SetTopRow(FindCentredTop());
    UpdateRows();
}

void CQTPriceWnd::ToggleCentring()
{
    if (!host_) return;
    // Only the setting is written. keepsCentre_ must keep its old value until ApplySettings
    // compares the two, or the change would go unnoticed.
    host_->GetModeData().fiveCenter = !keepsCentre_;
    ApplySettings();
}

// Who scrolls wants to see other prices, and not the last one.
void CQTPriceWnd::OnScrolled()
{
    if (keepsCentre_ && !grid_->IsHeld()) {
        // ApplySettings centres the last price again, so the row he scrolled to is remembered and
        // put back afterwards.
        const int top = grid_->GetTopRow();
        host_->GetModeData().fiveCenter = false;
        ApplySettings();
        grid_->SetTopRow(top);
    }
    // Once centring is off, a pending one is dropped too; otherwise the next refresh would pull
    // him back from where he scrolled.
    mustCentre_ &= keepsCentre_;
    UpdateRows();
}

// --- Orders

void CQTPriceWnd::OnPointed(int price)
{
    const CStockKey* const key = GetKey();
    // Rows without a price of their own, such as those at the market, empty the field.
    price_.SetWindowText(key && price > 0 && price != kAtMarket ? key->GetPriceString(price) : CString());
}

void CQTPriceWnd::OnKey(Key key)
{
    // Handling a key may end with the window gone, so it is checked before the rows are touched
    // again.
    const WndPtr<CQTPriceWnd> self(this);
    const bool isForPrice = (key.code == VK_LEFT || key.code == VK_RIGHT) && !key.isOnPad && !key.held.shift;
    // HasPrices refreshes the rows first. Without a current quote these keys do not reach the
    // trader, and the field says why.
    if (isForPrice && trader_.HasHotKeys() && !HasPrices()) return price_.SetWindowText(text::LadderNoPrice);
    if (!trader_.DoKey(key) && key.code == VK_HOME) CenterLastPrice();
    if (self && GetSafeHwnd()) UpdateRows();
}

bool CQTPriceWnd::ShowRow(int row)
{
    // True only if the row was in sight before the call. A row that has to be brought into sight
    // gives false, so the trader can tell that he had not seen it.
    const std::vector<int> seen = grid_->GetVisibleRows();
    if (std::ranges::find(seen, row) != seen.end()) return true;
    if (keepsCentre_) CenterLastPrice();
    else grid_->EnsureVisible(row);
    return false;
}

void CQTPriceWnd::OnCommandButton(int place)
{
    // The handler gets the offset within the range: 10 means 25110, BuyAtBid.
    const int command = CancelBuys + place;
    FocusGrid(); // and not after it: by then he may be typing elsewhere
    // The second press of a double one must not order or cancel twice. KeepCentre only switches a
    // setting, so each press counts there.
    if (press_.IsSecond(command) && command != KeepCentre) return;
    switch (command) {
    case CancelBuys: trader_.CancelAll(Buy); break;
    case CancelSells: trader_.CancelAll(Sell); break;
    case BuyAtMarket: trader_.TradeAtMarket(Buy); break;
    case SellAtMarket: trader_.TradeAtMarket(Sell); break;
    case BuyInRange: trader_.TradeAtMarket(Buy, Lm_PT::MarketRange); break;
    case SellInRange: trader_.TradeAtMarket(Sell, Lm_PT::MarketRange); break;
    case CancelTouchedBuys: trader_.CancelTouched(Buy); break;
    case CancelTouchedSells: trader_.CancelTouched(Sell); break;
    case KeepCentre: ToggleCentring(); break;
    case BuyAtPrice: OrderAtTyped(Buy); break;
    case SellAtPrice: OrderAtTyped(Sell); break;
    case BuyAtBid: OrderAtQuote(Buy, field::BestBid, text::LadderNoBid); break;
    case BuyAtAsk: OrderAtQuote(Buy, field::BestAsk, text::LadderNoAsk); break;
    case SellAtBid: OrderAtQuote(Sell, field::BestBid, text::LadderNoBid); break;
    case SellAtAsk: OrderAtQuote(Sell, field::BestAsk, text::LadderNoAsk); break;
    default: break;
    }
}

void CQTPriceWnd::OrderAtTyped(Lm_BS side)
{
    if (const std::optional<int> price = ReadLadderPrice(price_.GetWindowText(), symbol_))
        trader_.TradeAt(side, *price);
    else ShowMessage(this, text::LadderWrongPrice, MB_ICONEXCLAMATION);
}

// While the line is down the ladder shows none, and nothing is ordered at the last ones.
bool CQTPriceWnd::HasPrices()
{
    UpdateRows(); // with what has come since
    return isCurrent_;
}

void CQTPriceWnd::OrderAtQuote(Lm_BS side, int field, TextId missing)
{
    const CStockKey* const key = GetKey();
    // HasPrices stands first so that the rows are refreshed before the field is read. Without a
    // current quote the price is 0 and ends in the message.
    const int price = HasPrices() && key ? key->GetField(field) : 0;
    // The message goes into the price field, where it does not read as a price; UpdateRows clears
    // it when the quote becomes current.
    if (!IsValidPositive(price) || price == kAtMarket) price_.SetWindowText(missing);
    else if (trader_.HasSeenPrices() || trader_.RefuseEarly() || IgnorePress()) trader_.TradeAt(side, price);
}

// The wheel steps the price that is being typed.
bool CQTPriceWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    const CStockKey* const key = GetKey();
    std::optional<int> price = price_.HasFocus() ? ReadLadderPrice(price_.GetWindowText(), symbol_) : std::nullopt;
    // False leaves the wheel unhandled here, so it changes the price only while the field has the
    // focus and holds a valid one.
    if (!key || !price || !host_) return false;
    // Two wheel steps with a spread step of 5 make ten single moves, each starting from the price
    // that the last one found.
    for (int step = 0; step < std::abs(steps) * host_->GetModeData().GetSpreadStep(); ++step)
        price = steps > 0 ? key->FindUpperPrice(*price) : key->FindLowerPrice(*price);
    price_.SetWindowText(key->GetPriceString(*price));
    return true;
}
