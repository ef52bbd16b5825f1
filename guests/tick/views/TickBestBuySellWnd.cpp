/*
 * Shows the bids and asks of a symbol, either side by side through the inherited DrawBook or
 * stacked by DrawStacked. In the scrolling class, PrepareScroll runs whenever symbol, size,
 * settings or arrangement change: it derives the number of rows from GetLevelCount and sets range,
 * page and position of the scroll bar. DrawAll then turns that position into an upward shift of
 * the rows and draws against a clip that stays in place. The chosen arrangement is not held in the
 * window but read from the settings of the pane each time.
 */
#include "tick/views/TickBestBuySellWnd.h"

#include "draw/ColorSet.h"
#include "draw/Scrolling.h"
#include "kyStock/StockKey.h"
#include "resources/pictures/Tick.h"
#include "resources/texts/Tick.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "tick/views/QuoteLayouts.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CTickBestBuySellWnd> plainRecord;
const RuntimeClass<CTickBestBuySellExWnd2> record;

constexpr int kStacked = 3; // as the settings store them
constexpr int kSideBySide = 4;
} // namespace

int CTickBestBuySellWnd::GetLevelCount(const CStockKey& key) const
{
    switch (key.GetSymbolType()) {
    case kTypeStock:
    case kTypeFuture:
    case kTypeOption: return kBookLevels;
    // A market that gives a single level counts as having no book here, so nothing is drawn for
    // it.
    case kTypeOtherStock: return GetBookLevels(key) > 1 ? GetBookLevels(key) : 0;
    default: return 0;
    }
}

void CTickBestBuySellWnd::DrawAll(CDC& dc, const CRect& area, CStockKey& key)
{
    // The area is also the clip: this class does not scroll, and rows that do not fit below are
    // left out.
    if (const int levels = GetLevelCount(key); levels > 0)
        DrawBook(dc, area, area, levels, {.gap = 5, .barSpace = 15, .barPrices = 3, .leastBar = 50});
}

// --- With two arrangements

CTickBestBuySellExWnd2::CTickBestBuySellExWnd2()
{
    using Me = CTickBestBuySellExWnd2;
    On(kArrangement, &Me::ToggleArrangement);
    On(kScrollBar, WM_VSCROLL, &Me::OnVScroll);
    // The message is handled both from the scroll bar and when it is sent to the view itself, as
    // the owner does for the wheel.
    On(WM_VSCROLL, &Me::OnVScroll);
}

bool CTickBestBuySellExWnd2::OnCreate()
{
    if (!CTickBestBuySellWnd::OnCreate() || !scrollBar_.Create(*this, kScrollBar.value, GetColorSet().GetKind()) ||
        !arrangement_.Create(*this, kArrangement.value))
        return false;
    arrangement_.InitBitmap(bitmap::BookArrangements, {kScrollColumn, kScrollColumn}, 0);
    // Runs last because it colours both controls, which must exist by then.
    OnColorSetChanged();
    return true;
}

void CTickBestBuySellExWnd2::OnSettingsChanged()
{
    CTickBestBuySellWnd::OnSettingsChanged();
    // Other fonts change the row height, and with it how many rows make a page. The base has
    // already dropped its measured width.
    PrepareScroll();
}

void CTickBestBuySellExWnd2::OnColorSetChanged()
{
    scrollBar_.ColorSetChange(GetColorSet().GetKind());
    arrangement_.ColorSetChange(GetColorSet().GetKind());
    Invalidate();
}

int CTickBestBuySellExWnd2::GetLevelCount(const CStockKey& key) const
{
    const bool hasBook = key.GetSymbolType() == kTypeEmergingStock || key.GetSymbolType() == kTypeOtherStock;
    // Whatever the type, the result is either 0 or kBookLevels. DrawStacked counts on this when it
    // uses kBookLevels directly.
    return hasBook ? kBookLevels : CTickBestBuySellWnd::GetLevelCount(key);
}

bool CTickBestBuySellExWnd2::IsStacked() const
{
    // Stacked is the default: it holds without settings and for any stored value but kSideBySide.
    return !GetPaneModeData() || GetPaneModeData()->bestBuySellQdtType != kSideBySide;
}

void CTickBestBuySellExWnd2::ToggleArrangement()
{
    GetPaneModeData()->bestBuySellQdtType = IsStacked() ? kSideBySide : kStacked;
    SetOwnerModified();
    // The two arrangements differ in their number of rows, so the old scroll position means
    // nothing in the new one.
    PrepareScroll();
}

// Where not all rows have room, it begins with the best prices in sight.
void CTickBestBuySellExWnd2::PrepareScroll()
{
    const CStockKey* const key = GetCurrentStockAttr();
    const int levels = key ? GetLevelCount(*key) : 0;
    // Each side has one more row for its sum or title: five levels make 12 rows stacked and 6 side
    // by side.
    const int rows = IsStacked() ? 2 * (levels + 1) : levels + 1;
    const int page = std::max((GetClientRect().Height() - 1) / GetRowHeight(), 1);
    // The best prices meet in the middle of the stack, so the rows without room are split between
    // both ends: 12 rows on a page of 6 start at row 3. Side by side the best prices are on top,
    // and it starts at 0.
    const int first = IsStacked() ? std::max(rows - page, 0) / 2 : 0;
    PlaceScrollColumn(GetClientRect(), scrollBar_, &arrangement_);
    scrollBar_.SetScrollInfo({.most = rows - 1, .page = page, .position = first});
    scrollBar_.ShowWindow(levels > 0 && page < rows && !GetColorSet().IsMainFrameStyle2());
    arrangement_.SetCheck(IsStacked());
    arrangement_.SetToolTip(IsStacked() ? text::ToSideBySide : text::ToStacked);
    arrangement_.ShowWindow(levels > 0);
    Invalidate();
}

void CTickBestBuySellExWnd2::OnVScroll(ScrollCode code, int position)
{
    scrollBar_.SetScrollPos(GetScrolledPosition(scrollBar_.GetScrollInfo(), code, position));
    Invalidate();
}

// --- Painting

COLORREF CTickBestBuySellExWnd2::GetFieldColor(int field, int value) const
{
    // The levels of a figure have consecutive field numbers, beginning with the best.
    const auto isOf = [field](IntField best) { return field >= best && field < best + kBookLevels; };
    if (isOf(field::BidVolume) || isOf(field::AskVolume)) return GetColor(color::QuoteLabel);
    return CTickBestBuySellWnd::GetFieldColor(field, value);
}

void CTickBestBuySellExWnd2::DrawAll(CDC& dc, const CRect& area, CStockKey& key)
{
    if (GetLevelCount(key) == 0) return;
    const CRect clip{area.left, area.top, area.right - kScrollColumn, area.bottom};
    // Only the rows move up with the scroll position. The clip stays, so that rows above it can be
    // recognised and skipped.
    const CRect rows = clip.Offset({0, -scrollBar_.GetScrollPos() * GetRowHeight()});
    if (IsStacked()) DrawStacked(dc, rows, clip);
    else DrawBook(dc, rows, clip, GetLevelCount(key), kTightBook);
}

// The prices stand in the middle, the bids' volumes at their left and the asks' at their right.
void CTickBestBuySellExWnd2::DrawStacked(CDC& dc, const CRect& area, const CRect& clip)
{
    const BookWidths widths = MeasureBook(kBookLevels);
    const int priceLeft = area.CenterPoint().x - widths.price / 2, priceRight = priceLeft + widths.price;
    const int volume = std::min(widths.volume, priceLeft - area.left);
    // What lies between the volume and the price, less a space at both ends. With 120 pixels left
    // of the price, a volume of 50 and a barSpace of 5, the bar gets 60.
    const int barLength = priceLeft - area.left - volume - 2 * kTightBook.barSpace;
    const bool hasBars = barLength >= kTightBook.leastBar && widths.mostVolume > 0;

    for (int row = 0; row < 2 * (kBookLevels + 1); ++row) {
        const int top = area.top + row * GetRowHeight(), bottom = top + GetRowHeight();
        // One pixel may hang over, since a row height includes a pixel of spacing.
        if (top < clip.top || bottom > clip.bottom + 1) continue;
        const bool isAsk = row <= kBookLevels;
        // With five levels, row 0 gives level 5, the sum of the asks; rows 1 to 5 give asks 4 down
        // to 0, rows 6 to 10 bids 0 up to 4, and row 11 the sum of the bids.
        const int level = isAsk ? kBookLevels - row : row - kBookLevels - 1;
        const CRect price{priceLeft, top, priceRight, bottom};
        const CRect amount = CRect{0, top, volume, bottom}.Offset({isAsk ? area.right - volume : area.left, 0});
        if (level == kBookLevels) {
            DrawFieldValue(dc, amount, isAsk ? field::TotalAskVolume : field::TotalBidVolume);
            if (isAsk)
                DrawCellText(dc,
                             GetModeFont(FontKind::Text),
                             CString(text::PriceLabel),
                             price,
                             GetColor(color::QuoteLabel),
                             DT_CENTER);
            continue;
        }
        DrawFieldValue(dc, price, Level(isAsk ? field::AskPrice : field::BidPrice, level));
        DrawLevelVolume(dc, amount, Level(isAsk ? field::AskVolume : field::BidVolume, level));
        // The asks' bar follows the price and the bids' bar follows the volume, so both end up
        // between a volume and the price column.
        const int barLeft = (isAsk ? price.right : amount.right) + kTightBook.barSpace;
        if (hasBars)
            DrawLevelBar(dc,
                         {barLeft, top, barLeft + barLength, bottom},
                         isAsk ? Side::Ask : Side::Bid,
                         Level(isAsk ? field::AskVolume : field::BidVolume, level),
                         widths.mostVolume);
    }
}
