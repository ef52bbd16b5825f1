#include "tick/pane/TickLayout.h"

#include "tick/pane/TickModeData.h"

namespace
{
struct Division {
    int first = 0; // what the parts need
    int second = 0;
    int gap = 0;
    bool firstGetsNoMore = false; // than it needs, where it could have the half
};

// Where the first part ends and the second one begins.
std::pair<int, int> Divide(int length, const Division& needs)
{
    const auto byFirst = [&](int end) { return std::pair(end, end + needs.gap); };
    const auto bySecond = [&] { return std::pair(length - needs.second - needs.gap, length - needs.second); };
    const int half = length / 2;
    const int both = needs.first + needs.second;
    if (both <= length) {
        if (needs.first > half) return byFirst(needs.first);
        return needs.second > half ? bySecond() : byFirst(needs.firstGetsNoMore ? needs.first : half);
    }
    if (needs.first > half && needs.second > half) return byFirst(length * needs.first / both);
    return needs.first > half ? bySecond() : byFirst(needs.first);
}

std::pair<CRect, CRect> SplitRows(const CRect& area, const Division& needs)
{
    const auto [end, start] = Divide(area.Height(), needs);
    return {{area.left, area.top, area.right, area.top + end}, {area.left, area.top + start, area.right, area.bottom}};
}

std::pair<CRect, CRect> SplitColumns(const CRect& area, const Division& needs)
{
    const auto [end, start] = Divide(area.Width(), needs);
    return {{area.left, area.top, area.left + end, area.bottom},
            {area.left + start, area.top, area.right, area.bottom}};
}

CRect TakeTop(CRect& area, int height)
{
    const int top = std::exchange(area.top, std::min(area.top + height, area.bottom));
    return {area.left, top, area.right, area.top};
}
} // namespace

TickPlaces ArrangeTickPane(CSize size, int layout, const TickNeeds& needs)
{
    constexpr int kStackGap = 10;
    const CRect client{0, 0, size.cx, size.cy};
    const bool hasSide = layout == ticklayout::SideBySide || layout == ticklayout::Column;
    const int sideWidth = layout == ticklayout::Column ? std::max(needs.quoteWidth, needs.listWidth) : needs.quoteWidth;
    auto [main, side] = hasSide ? SplitColumns(client, {size.cx / 2, sideWidth}) : std::pair(client, CRect());

    const int listHeight = needs.listHeight + needs.tabs;
    TickPlaces places;
    places.title = TakeTop(main, needs.title);
    places.groups = TakeTop(main, needs.groups);
    switch (layout) {
    case ticklayout::Stacked: {
        const auto [chart, chosen] = SplitRows(main, {main.Height() / 2, needs.quoteHeight, kStackGap});
        places.views = {chart, chosen};
        break;
    }
    case ticklayout::SideBySide: places.views = {main, side}; break;
    case ticklayout::Column: {
        const auto [quote, chosen] =
            SplitRows(side, {needs.quoteHeight, listHeight, needs.lineHeight * 2 / 3 + 1, true});
        places.views = {main, quote, chosen};
        break;
    }
    case ticklayout::Row: {
        const auto [chart, row] = SplitRows(main, {main.Height() / 2, std::max(needs.quoteHeight, listHeight)});
        const auto [quote, chosen] = SplitColumns(row, {needs.quoteWidth, needs.listWidth});
        places.views = {chart, quote, chosen};
        break;
    }
    default: places.views = {main};
    }

    if (CRect& chosen = places.views.back(); needs.tabs > 0 && chosen.Height() >= needs.tabs) {
        if (needs.areTabsAtTop) {
            places.tabs = TakeTop(chosen, needs.tabs);
        } else {
            places.tabs = {chosen.left, chosen.bottom - needs.tabs, chosen.right, chosen.bottom};
            chosen.bottom = places.tabs.top;
        }
    }
    for (CRect& view : places.views)
        view = Intersect(view, client);
    return places;
}
