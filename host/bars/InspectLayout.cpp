/*
 * Works out how rows of labels and values are spread over columns, and where the finished bar
 * stands. LayOutInspectRows measures one arrangement with a given font; FindInspectLayouts tries
 * it with growing numbers of columns and keeps those that fit. PlaceInspectBar needs only the
 * resulting size. Nothing is kept between calls.
 */
#include "bars/InspectLayout.h"

#include "ui/Font.h"

bool InspectLayout::Holds(const InspectLayout& needed) const
{
    const auto isWideEnough = [](const Column& own, const Column& other) {
        return own.label >= other.label && own.value >= other.value;
    };
    return rowsPerColumn == needed.rowsPerColumn && std::ranges::equal(columns, needed.columns, isWideEnough);
}

InspectLayout LayOutInspectRows(std::span<const InspectRow> rows, const CFont& font, int columns)
{
    const int count = static_cast<int>(rows.size());
    // Rounded up, so 7 rows in 3 columns give (7 + 2) / 3 = 3 per column, filled 3, 3 and 1. The
    // number of columns must be at least 1. Without rows this is 0, but the loop that divides by
    // it does not run then.
    InspectLayout layout{.rowsPerColumn = (count + columns - 1) / columns, .lineHeight = GetTextMetrics(font).height};
    const int markWidth = GetTextExtent(font, "U").cx;
    for (int index = 0; const InspectRow& row : rows) {
        if (index++ % layout.rowsPerColumn == 0) layout.columns.emplace_back();
        auto& [label, value] = layout.columns.back();
        const int mark = row.mark == InspectRow::Mark::None ? 0 : markWidth;
        label = std::max(label, GetTextExtent(font, row.label).cx);
        value = std::max(value, GetTextExtent(font, row.value).cx + mark + kInspectMargin);
    }
    layout.size = {3 * kInspectMargin,
                   layout.rowsPerColumn * (layout.lineHeight + kInspectMargin) + 4 * kInspectMargin};
    for (const auto& [label, value] : layout.columns)
        layout.size.cx += label + layout.lineHeight + value + 2 * kInspectMargin;
    return layout;
}

std::vector<InspectLayout> FindInspectLayouts(std::span<const InspectRow> rows, const CFont& font, CSize room)
{
    const int count = static_cast<int>(rows.size());
    std::vector<InspectLayout> fitting;
    for (int columns = 1, former = 0; columns <= count; ++columns) {
        const int rowsPerColumn = (count + columns - 1) / columns;
        // Different numbers of columns can give the same arrangement. With 5 rows, 3 and 4 columns
        // both mean 2 rows each, so 4 is passed over.
        if (std::exchange(former, rowsPerColumn) == rowsPerColumn) continue;
        InspectLayout layout = LayOutInspectRows(rows, font, columns);
        if (layout.size.cx <= room.cx && layout.size.cy <= room.cy) fitting.push_back(std::move(layout));
    }
    return fitting;
}

bool IsNearInspectBar(const CRect& bar, int x)
{
    constexpr int kNear = 8;
    return x >= bar.left - kNear && x < bar.right + kNear;
}

CPoint PlaceInspectBar(CSize size, const InspectSurroundings& around)
{
    const auto [width, height] = size;
    const auto corners = [size](const CRect& of) {
        const CPoint last{of.right - size.cx, of.bottom - size.cy};
        return std::array<CPoint, 4>{{of.TopLeft(), {of.left, last.y}, {last.x, of.top}, last}};
    };
    const CRect& owner = around.owner;
    const std::array<CPoint, 4> beside{{{owner.left - width, owner.top},
                                        {owner.left - width, owner.bottom - height},
                                        {owner.right, owner.top},
                                        {owner.right, owner.bottom - height}}};
    const std::array<CPoint, 4> over{{{owner.left, owner.top - height},
                                      {owner.right - width, owner.top - height},
                                      {owner.left, owner.bottom},
                                      {owner.right - width, owner.bottom}}};
    // A tall bar tries the sides of the owner first, a wide one the space above and below.
    const bool isUpright = width < height;
    for (const auto& group :
         {isUpright ? beside : over, isUpright ? over : beside, corners(around.area), corners(around.frame)}) {
        for (const CPoint at : group) {
            const CRect bar = CRect{0, 0, width, height}.Offset(at);
            // The cursor counts only where the bar would cover the owner, and only by its x.
            const bool isInTheWay = !Intersect(bar, owner).IsEmpty() && IsNearInspectBar(bar, around.cursorX);
            if (Intersect(bar, around.workArea) == bar && !isInTheWay) return at;
        }
    }
    // Reached when each place leaves the work area or is in the way.
    return around.frame.TopLeft();
}
