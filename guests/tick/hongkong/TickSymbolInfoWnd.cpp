/*
 * Reads the stock's numbered text pages, takes two short lines from the start of each and fits
 * them into the window. The attributes of the stock tell which pages there are. Showing, a new
 * symbol, a reload or a changed page all lead to OnSymbolChanged, which reads lines_ afresh;
 * painting then looks for a layout and a letter size.
 */
#include "tick/hongkong/TickSymbolInfoWnd.h"

#include "RvProxy/Attributes.h"
#include "RvProxy/Notify.h"
#include "RvProxy/Reload.h"
#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "tick/views/Cells.h"

#include <algorithm>

namespace
{
const RuntimeClass<CTickSymbolInfoWnd> record;

constexpr int kColumn = 19; // letters of a line; a Chinese character counts as two
constexpr int kLinesOfPage = 2;

std::vector<int> ListPages(const CStockKey& key)
{
    std::vector<int> pages;
    for (int number = attribute::FirstPage; number <= attribute::LastPage; ++number) {
        // The attributes are numbered without gaps, so the first one missing ends the list.
        if (CString text; !key.GetExtendAttr(number, text)) break;
        pages.push_back(key.GetExtAttrIntField(number, "V1"));
    }
    return pages;
}

std::vector<CString> ReadLines(const CStockKey& key)
{
    std::vector<CString> lines;
    for (const int page : ListPages(key)) {
        CString text = key.GetFixPage(page)->text;
        // Two lines take 2 * 19 = 38 letters, and a page must hold more than that. One page that
        // is empty or too short leaves the whole list empty, so no partial set is shown.
        if (MbLength(text) <= kLinesOfPage * kColumn) return {};
        for (int line = 0; line < kLinesOfPage; ++line) {
            // The uncut column is kept for its size: erasing by the trimmed length would leave
            // part of this line at the start of the next.
            const CString column = MbCut(text, kColumn);
            lines.push_back(Trim(column));
            text.erase(0, column.size());
        }
    }
    return lines;
}
} // namespace

void CTickSymbolInfoWnd::OnShowView(bool shown)
{
    if (shown) OnSymbolChanged();
}

void CTickSymbolInfoWnd::OnSymbolChanged()
{
    const CStockKey* const key = GetCurrentStockAttr();
    lines_ = key ? ReadLines(*key) : std::vector<CString>();
    Invalidate();
}

void CTickSymbolInfoWnd::OnDataReload()
{
    // Asks for the pages again, then shows what is at hand; each page that arrives later comes in
    // through OnRvDataNotify.
    if (const CStockKey* const key = GetCurrentStockAttr())
        for (const int page : ListPages(*key))
            RvReloadFixPage(key->GetID(), page);
    OnSymbolChanged();
}

void CTickSymbolInfoWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    const CStockKey* const key = GetCurrentStockAttr();
    const bool hasPage = notify.code == RvCode::SymbolFixPageChange && key && key->IsMyID(notify.GetSymbol());
    if (hasPage || (concernsSymbol && notify.code == RvCode::Sunrise)) OnSymbolChanged();
}

// Where they have no room below one another, they stand side by side, in the largest letters that show all of them.
void CTickSymbolInfoWnd::OnPaintDraw(CDC& dc)
{
    constexpr int kMostSteps = 4;
    const CRect area = GetClientRect().Inflate(-4, -3);
    const int count = static_cast<int>(lines_.size());
    const auto countColumns = [&](int steps) {
        // At least one row, even in a window lower than a line, as the next line divides by it.
        // Six lines with room for two rows need (6 + 1) / 2 = 3 columns.
        const int rows = std::max(area.Height() / GetFontHeight(FontKind::Text, steps), 1);
        return (count + rows - 1) / rows;
    };
    const auto isCut = [&](int steps) {
        const int room = area.Width() / std::max(countColumns(steps), 1);
        const auto isTooLong = [&](const CString& line) { return GetTextWidth(FontKind::Text, line, steps) > room; };
        return std::ranges::any_of(lines_, isTooLong);
    };
    int steps = 0;
    // After four steps down the lines are drawn even if they are still cut.
    while (steps > -kMostSteps && isCut(steps))
        --steps;

    // Without lines there are 0 columns, but the divisions by it stand inside the loop, which then
    // doesn't run.
    const int height = GetFontHeight(FontKind::Text, steps), columns = countColumns(steps);
    for (int line = 0; line < count; ++line) {
        const int width = area.Width() / columns, column = line * columns / count;
        const int row = line - (column * count + columns - 1) / columns;
        const CRect rect = CRect{0, 0, width, height}.Offset({area.left + column * width, area.top + row * height});
        DrawCellText(dc, GetModeFont(FontKind::Text, steps), lines_[line], rect, GetColor(color::Text));
    }
}
