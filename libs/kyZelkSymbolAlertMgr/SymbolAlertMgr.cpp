/*
 * Paints a bell beside symbols that have alerts and remembers, by window handle, the places
 * offered for one, so that later alerts can invalidate them and clicks can find them. Draw fills
 * this record, Forget and RedrawAll trim it, HitTest reads it, and OnClick hands the hit to the
 * window's inspector. Counts are asked of the alert data anew at each drawing and each hit, not
 * kept here. The single manager lives from Init to Fini and is a sink of the alert data meanwhile.
 */
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"

#include "ui/DC.h"
#include "ui/Wnd.h"

namespace
{
std::unique_ptr<IZelkSymbolAlertMgr> manager;

constexpr int kMostSize = 16;
constexpr COLORREF kLong = RGB(214, 48, 48), kShort = RGB(24, 140, 60), kBoth = RGB(224, 140, 0);

CRect GetMark(const CRect& rect)
{
    // Two pixels less than the smallest of width, height and 16. A cell of 40 by 20 at the origin
    // gives 14, so the mark reaches from (13, 3) to (27, 17).
    const int size = std::min({rect.Width(), rect.Height(), kMostSize}) - 2;
    const CPoint corner{(rect.left + rect.right - size) / 2, (rect.top + rect.bottom - size) / 2};
    return {corner.x, corner.y, corner.x + size, corner.y + size};
}

// A bell of the side that all of the alerts have.
void DrawBell(CDC& dc, const CRect& mark, COLORREF color)
{
    const int width = mark.Width(), height = mark.Height(), middle = (mark.left + mark.right) / 2;
    const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, color});
    const CDCBrushSelector brush(dc, CBrush{color});
    // A fifth of the height, at least 2 pixels, stays free below the rim for the clapper: 2 of 14.
    const int rim = mark.bottom - std::max(height / 5, 2);
    dc.Polygon({{middle, mark.top},
                {middle + width / 4, mark.top + height / 4},
                {middle + width / 3, rim - 1},
                {mark.right - 1, rim},
                {mark.left, rim},
                {middle - width / 3, rim - 1},
                {middle - width / 4, mark.top + height / 4}});
    dc.FillSolidRect({middle - 1, rim + 1, middle + 2, mark.bottom}, color);
}
} // namespace

void InitZelkSymbolAlertMgr(IZelkSymbolAlertMgr::FindInspector find)
{
    // A second call keeps the first manager together with its find function.
    if (!manager) manager = std::make_unique<IZelkSymbolAlertMgr>(find);
}
void FiniZelkSymbolAlertMgr() { manager.reset(); }
IZelkSymbolAlertMgr* GetIZelkSymbolAlertMgr() { return manager.get(); }

IZelkSymbolAlertMgr::IZelkSymbolAlertMgr(FindInspector find) : findInspector_(find)
{
    if (IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) data->AddSink(*this);
}

IZelkSymbolAlertMgr::~IZelkSymbolAlertMgr()
{
    // Asked for again, as the data may have ended before the manager. If it is still there, it
    // must not keep a sink that is gone.
    if (IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData()) data->RemoveSink(*this);
}

bool IZelkSymbolAlertMgr::Draw(CWnd& window, CDC& dc, const SymbolAlertDrawItem& item)
{
    const IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData();
    if (!data || item.rect.IsEmpty()) return false;
    std::vector<SymbolAlertDrawItem>& drawn = drawn_[window.GetSafeHwnd().value];
    // What overlaps the new place was drawn earlier and is now painted over, so no two items of a
    // window overlap and a point hits one at the most.
    std::erase_if(drawn, [&item](const auto& other) { return !Intersect(other.rect, item.rect).IsEmpty(); });
    // Recorded before the count is looked at: a symbol without alerts needs its place known too,
    // or RedrawAll could not show its first one.
    drawn.push_back(item);
    if (data->GetCount(item.symbol, item.side) == 0) return false;

    const bool isLong = data->GetCount(item.symbol, AlertSide::Long) > 0;
    const bool isShort = data->GetCount(item.symbol, AlertSide::Short) > 0;
    // A side that was asked for decides the color. For None, 2 long and 0 short alerts give the
    // long color, 2 and 1 the one for both.
    const AlertSide side = item.side != AlertSide::None ? item.side
                           : isLong == isShort          ? AlertSide::None
                           : isLong                     ? AlertSide::Long
                                                        : AlertSide::Short;
    DrawBell(dc, GetMark(item.rect), side == AlertSide::Long ? kLong : side == AlertSide::Short ? kShort : kBoth);
    return true;
}

void IZelkSymbolAlertMgr::Forget(HWND window, const CDC& dc)
{
    // Just the places that touch the clipping region go, because the others are not painted now
    // and would not be recorded again.
    if (const auto known = drawn_.find(window.value); known != drawn_.end())
        std::erase_if(known->second, [&dc](const SymbolAlertDrawItem& item) { return dc.RectVisible(item.rect); });
}

void IZelkSymbolAlertMgr::OnAlertArrived(const SymbolAlert& item) { RedrawAll(item->Symbol); }

// With what stands behind them in their rows: a title's texts move aside for a mark.
void IZelkSymbolAlertMgr::RedrawAll(const CString& symbol)
{
    // Must come first: the loop dereferences what FromHandle returns, which is null for a window
    // that has ended.
    std::erase_if(drawn_, [](const auto& entry) { return !FromHandle({entry.first}); });
    for (const auto& [handle, items] : drawn_) {
        CWnd& window = *FromHandle({handle});
        for (const auto& [owner, rect, side] : items) {
            if (!symbol.empty() && owner != symbol) continue;
            // A place from y 40 to 60 is widened by 10 on both sides and invalidated from 30 to
            // 70, up to the window's right edge.
            const int above = rect.Height() / 2;
            window.InvalidateRect({rect.left, rect.top - above, window.GetClientRect().right, rect.bottom + above});
        }
    }
}

const SymbolAlertDrawItem* IZelkSymbolAlertMgr::HitTest(HWND window, CPoint at) const
{
    const auto known = drawn_.find(window.value);
    if (known == drawn_.end()) return nullptr;
    const auto item =
        std::ranges::find_if(known->second, [at](const auto& each) { return GetMark(each.rect).Contains(at); });
    const IZelkSymbolAlertData* const data = GetIZelkSymbolAlertData();
    // Places without alerts are recorded as well, so the count decides whether a bell is there to
    // be hit.
    const bool hasMark = data && item != known->second.end() && data->GetCount(item->symbol, item->side) > 0;
    return hasMark ? &*item : nullptr;
}

bool IZelkSymbolAlertMgr::OnClick(CWnd& window, CPoint at)
{
    const SymbolAlertDrawItem* const found = HitTest(window.GetSafeHwnd(), at);
    IAlertInspector* const inspector = found ? findInspector_(window) : nullptr;
    if (!inspector) return false;
    // The pointer leads into drawn_, which a Draw or Forget during Show could change, so the item
    // is copied first.
    const SymbolAlertDrawItem item = *found;
    inspector->Show(item.symbol, item.side, window.ClientToScreen({item.rect.right, item.rect.bottom}), window);
    return true;
}

void IZelkSymbolAlertMgr::CloseInspector(CWnd& window)
{
    if (IAlertInspector* const inspector = findInspector_(window)) inspector->Hide();
}
