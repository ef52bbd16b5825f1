/*
 * Holds the state of the table: its symbol's loaded data, the buttons that choose what is shown of
 * a market, and the scroll bar. A new symbol is subscribed to by type, then LoadData copies what
 * there is, and LayoutControls places the buttons and has the scroll bar fitted to the lines. The
 * chosen class and the treatment of limit orders live in the pane's mode data, so without that the
 * defaults hold and a choice is ignored. Later news repeats the loading and fitting without moving
 * the buttons.
 */
#include "tick/orders/TickBATableWnd.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/Notify.h"
#include "draw/ColorSet.h"
#include "draw/Scrolling.h"
#include "kyStock/StockKey.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/DealTypes.h"
#include "resources/texts/Dayviews.h"
#include "tick/orders/TextGrid.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/DetailFields.h"
#include "tick/views/QuoteLayouts.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
const RuntimeClass<CTickBATableWnd> record;

constexpr int kButtonGap = 4;
constexpr int kSmaller = -2;

// The order must follow MarketClass, which starts at 1: index 3 is Warrants, number 4. The buttons
// and their handlers rely on the same shift.
constexpr TextId kClassNames[CTickBATableWnd::kClasses] = {text::WholeMarketClass,
                                                           text::StocksClass,
                                                           text::FundsClass,
                                                           text::WarrantsClass,
                                                           text::CounterBoardClass,
                                                           text::ListedBoardClass};

// Only the exchange's own index has its board.
bool IsOffered(MarketClass of, const CStockKey& key)
{
    if (of == MarketClass::ListedBoard) return key.GetSubExchange() == "T";
    return of != MarketClass::CounterBoard || key.GetSubExchange() == "O";
}
} // namespace

CTickBATableWnd::CTickBATableWnd()
{
    using Me = CTickBATableWnd;
    On(kScrollBar, WM_VSCROLL, &Me::OnVScroll);
    On(WM_VSCROLL, &Me::OnVScroll);
    On(kWithoutLimits, [this] { SetLimits(true); });
    On(kWithLimits, [this] { SetLimits(false); });
    // The index is captured by value, as the handler runs long after the loop has ended.
    for (int index = 0; index < kClasses; ++index)
        On(ControlId<CKYTwoStateTextBtn>{kFirstClass + index}, [this, index] { SetClass(MarketClass{index + 1}); });
}

// The first control that cannot be created ends it with false. Colors come last, because they are
// handed to controls that must exist by then.
bool CTickBATableWnd::OnCreate()
{
    if (!CTickFieldWnd::OnCreate() || !scrollBar_.Create(*this, kScrollBar.value, GetColorSet().GetKind()) ||
        !withoutLimits_.Create(*this, kWithoutLimits.value) || !withLimits_.Create(*this, kWithLimits.value))
        return false;
    withoutLimits_.SetWindowText(text::WithoutLimitOrders);
    withLimits_.SetWindowText(text::WithLimitOrders);
    for (int index = 0; index < kClasses; ++index) {
        if (!classes_[index].Create(*this, kFirstClass + index)) return false;
        classes_[index].SetWindowText(kClassNames[index]);
    }
    OnColorSetChanged();
    return true;
}

void CTickBATableWnd::OnColorSetChanged()
{
    const int kind = GetColorSet().GetKind();
    scrollBar_.ColorSetChange(kind);
    withoutLimits_.ColorSetChange(kind);
    withLimits_.ColorSetChange(kind);
    for (CKYTwoStateTextBtn& button : classes_)
        button.ColorSetChange(kind);
    Invalidate();
}

// A stock's detail comes with accounts that may trade abroad.
bool CTickBATableWnd::IsViewAvailable() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return false;
    // A symbol that does not tell its number of levels counts as having the usual ones. With 0 or
    // 1 there is no view.
    const int levels = GetExtAttrInt(*key, attribute::BookLevels).value_or(kBookLevels);
    const bool isAllowed =
        key->GetSymbolType() != kTypeStock || (DealMgr()->GetAccountSupportTrade() & support::Overseas);
    return levels != 0 && levels != 1 && isAllowed;
}

// --- What it shows of a market

bool CTickBATableWnd::HasClasses() const
{
    return GetCurrentStockAttr() && GetCurrentStockAttr()->GetSymbolType() == kTypeMarketIndex;
}

// One that this exchange lacks is its other board.
MarketClass CTickBATableWnd::GetClass() const
{
    // Needs a current symbol, which callers check first. The stored choice outlives a change of
    // symbol, so a counter board kept from one index becomes the listed board on an index of "T".
    // Where neither board is offered, the whole market is shown.
    const MarketClass chosen = GetPaneModeData() ? MarketClass{GetPaneModeData()->baMarket} : MarketClass::Whole;
    if (IsOffered(chosen, *GetCurrentStockAttr())) return chosen;
    for (const MarketClass board : {MarketClass::ListedBoard, MarketClass::CounterBoard})
        if (IsOffered(board, *GetCurrentStockAttr())) return board;
    return MarketClass::Whole;
}

void CTickBATableWnd::SetClass(MarketClass of)
{
    if (!GetPaneModeData()) return;
    GetPaneModeData()->baMarket = static_cast<int>(of);
    SetOwnerModified();
    // Laying out again moves the check mark, refits the scroll bar to the new number of rows and
    // repaints. The rows are read afresh when drawn, so nothing has to be loaded.
    LayoutControls();
}

bool CTickBATableWnd::LeavesLimitsOut() const { return GetPaneModeData() && GetPaneModeData()->noUpDown; }

void CTickBATableWnd::SetLimits(bool leaveOut)
{
    if (!GetPaneModeData()) return;
    GetPaneModeData()->noUpDown = leaveOut;
    SetOwnerModified();
    LayoutControls();
}

// --- What it is told

void CTickBATableWnd::OnSymbolChanged()
{
    volumes_.ResetMinuteInOut();
    // The position goes back to the top before the new symbol's lines are counted, or its list
    // would open where the last one was left.
    scrollBar_.SetScrollInfo({});
    if (CStockKey* const key = GetCurrentStockAttr()) {
        switch (key->GetSymbolType()) {
        case kTypeStock: key->UpdateTick(tick::OrdersByPrice); break;
        case kTypeMarketIndex: UpdateMarketSeries(*key); break;
        case kTypeEmergingStock:
        case kTypeBond:
        case kTypeOtherStock: key->UpdateTick(tick::Brokers); break;
        default: key->UpdateTick(tick::Orders);
        }
    }
    // The data has to be there before the layout, which counts its lines for the scroll bar.
    LoadData();
    LayoutControls();
}

// Sunrise starts the symbol over, with its subscriptions and scroll position. A changed tick list
// makes the volumes by minute start again, and InfoDataChange matters whichever symbol it
// concerns.
void CTickBATableWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    if (concernsSymbol && notify.code == RvCode::Sunrise) return OnSymbolChanged();
    if (concernsSymbol && notify.code == RvCode::SymbolTickListChange) volumes_.ResetMinuteInOut();
    if (concernsSymbol || notify.code == RvCode::InfoDataChange) InvalidateSoon();
}

void CTickBATableWnd::ShowNews()
{
    // The scroll bar is fitted after loading, since the news may have changed the number of lines.
    LoadData();
    UpdateScroll();
    Invalidate();
}

void CTickBATableWnd::OnSettingsChanged()
{
    CTickFieldWnd::OnSettingsChanged();
    LayoutControls();
}

void CTickBATableWnd::LoadData()
{
    // Both are emptied first, so that nothing of the last symbol stays when the new one has no
    // such data or there is none.
    detail_ = {};
    queues_ = {};
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    if (key->GetSymbolType() == kTypeStock) detail_ = LoadStockDetail(*key);
    const int type = key->GetSymbolType();
    if (type == kTypeEmergingStock || type == kTypeBond || type == kTypeOtherStock)
        queues_ = ListOrderQueues(*this, *key);
}

CTickBATableWnd::StockDetail CTickBATableWnd::LoadStockDetail(const CStockKey& key)
{
    StockDetail detail;
    for (int entry = 0; entry < key.GetTickCurrentIndex(tick::OrdersByPrice); ++entry) {
        const auto get = [&](int field) { return key.GetTickField(tick::OrdersByPrice, entry, field); };
        const int side = get(field::QueueSide);
        // An entry without a price or volume, or with another side than the characters '0' and
        // '1', is left out.
        if (get(field::Price) == kNoInt || get(field::Volume) == kNoInt || (side != '0' && side != '1')) continue;
        (side == '0' ? detail.bids : detail.asks).push_back({get(field::Price), get(field::Volume)});
    }
    // The best price of each side comes first: the highest bid and the lowest ask. Entries at one
    // price stay separate and keep the order of the series.
    std::ranges::stable_sort(detail.bids, std::ranges::greater(), &PriceVolume::price);
    std::ranges::stable_sort(detail.asks, std::ranges::less(), &PriceVolume::price);
    return detail;
}

// --- Places

void CTickBATableWnd::LayoutControls()
{
    // Lays the buttons out from left to right and starts a new row where one does not fit. Hidden
    // buttons take no place.
    const CStockKey* const key = GetCurrentStockAttr();
    const bool hasClasses = key && HasClasses();
    const int height = GetRowHeight(), end = GetClientRect().right;
    CRect place{0, 2, 0, 2 + height};
    const auto put = [&](CKYTwoStateTextBtn& button, bool isShown, bool isChecked) {
        button.ShowWindow(isShown);
        if (!isShown) return;
        const int width = GetTextWidth(FontKind::Text, button.GetWindowText(), kSmaller) + 3 * kButtonGap;
        // With an end at 200, a button of 60 after one that ends at 150 would reach 214, so it
        // starts the next row. The first button of a row stays there even if it is too wide, as a
        // new row would give it no more room.
        if (place.right + kButtonGap + width > end && place.right > 0)
            place = {0, place.bottom + 2, 0, place.bottom + 2 + height};
        place.left = place.right + kButtonGap;
        place.right = place.left + width;
        button.SetFont(GetModeFont(FontKind::Text, kSmaller).GetFont());
        button.MoveWindow(place);
        button.SetCheck(isChecked);
    };
    for (int index = 0; index < kClasses; ++index) {
        const MarketClass of{index + 1};
        // Without classes neither IsOffered nor GetClass is called, as both need a symbol.
        put(classes_[index], hasClasses && IsOffered(of, *key), hasClasses && of == GetClass());
    }
    put(withoutLimits_, hasClasses, LeavesLimitsOut());
    put(withLimits_, hasClasses, !LeavesLimitsOut());
    // Set before UpdateScroll, which places the list below this line.
    controlsEnd_ = hasClasses ? place.bottom : 0;
    UpdateScroll();
    Invalidate();
}

bool CTickBATableWnd::HidesBestPrices() const
{
    return GetPaneModeData() && GetPaneModeData()->GetCurrentLayout() >= ticklayout::Column;
}

// Bids and asks share their lines, so the longer side counts. The type of the symbol fills one of
// the three sources at most, and the largest is therefore the one on show.
int CTickBATableWnd::CountLines() const
{
    const int detail = static_cast<int>(std::max(detail_.bids.size(), detail_.asks.size()));
    const CStockKey* const key = GetCurrentStockAttr();
    const int statistics = key ? static_cast<int>(ListStatistics(*key).size()) : 0;
    return std::max({detail, queues_.CountLines(), statistics});
}

// The rows skipped at the top must match what DrawStock and DrawQueues put there, such as three
// for an emerging stock with its volumes and two without. The scroll bar's column is kept free
// even while the bar is hidden.
CRect CTickBATableWnd::GetListRect() const
{
    CRect list = GetClientRect().Inflate(-3, -1);
    list.right -= kScrollColumn;
    const CStockKey* const key = GetCurrentStockAttr();
    const int type = key ? key->GetSymbolType() : 0;
    if (type == kTypeMarketIndex) list.top = controlsEnd_ + 2;
    if (type == kTypeStock) list.top += (HidesBestPrices() ? 1 : kBookLevels + 2) * GetRowHeight();
    if (type == kTypeOtherStock || type == kTypeBond) list.top += 2 * GetRowHeight();
    if (type == kTypeEmergingStock) list.top += (HidesBestPrices() ? 2 : 3) * GetRowHeight();
    return list;
}

void CTickBATableWnd::UpdateScroll()
{
    const CRect list = GetListRect(), client = GetClientRect();
    const int lines = CountLines(), page = std::max(list.Height() / GetRowHeight(), 1);
    // The position is held to the last full page: with 20 lines and a page of 8 it is at most 12,
    // so a list that shrinks leaves no empty space below.
    const int first = std::clamp(scrollBar_.GetScrollPos(), 0, std::max(lines - page, 0));
    // When all lines fit, the info stays blank. Its page of 0 is what DrawStatistics and OnVScroll
    // take as nothing to scroll.
    const SCROLLINFO info =
        page < lines ? SCROLLINFO{.most = lines - 1, .page = page, .position = first} : SCROLLINFO{};
    if (info != scrollBar_.GetScrollInfo()) scrollBar_.SetScrollInfo(info);
    // In a window too low for the list the bar gets a height of 0 and not a negative one.
    scrollBar_.MoveWindow({client.right - kScrollColumn, list.top, client.right, std::max(client.bottom, list.top)});
    scrollBar_.ShowWindow(info.page > 0 && !GetColorSet().IsMainFrameStyle2());
}

void CTickBATableWnd::OnVScroll(ScrollCode code, int position)
{
    const SCROLLINFO& info = scrollBar_.GetScrollInfo();
    if (info.page == 0) return;
    scrollBar_.SetScrollPos(GetScrolledPosition(info, code, position));
    Invalidate();
}

void CTickBATableWnd::OnKeyDown(Key key)
{
    // Keys take the same way as the scroll bar, and those without a scroll code do nothing here.
    if (const std::optional<ScrollCode> code = GetScrollCode(key)) OnVScroll(*code, 0);
}
