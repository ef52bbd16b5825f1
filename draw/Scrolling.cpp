#include "draw/Scrolling.h"

#include <algorithm>

void PlaceScrollColumn(const CRect& client, CWnd& scrollBar, CWnd* button)
{
    const int left = client.right - kScrollColumn;
    const int end = button ? std::max(client.bottom - kScrollColumn, client.top) : client.bottom;
    scrollBar.MoveWindow({left, client.top, client.right, end});
    if (button) button->MoveWindow({left, end, client.right, client.bottom});
}

int GetScrolledPosition(const SCROLLINFO& bar, ScrollCode code, int dragged)
{
    const int page = std::max(bar.page - 1, 1);
    const auto getWanted = [&] {
        switch (code) {
        case SB_LINEUP: return bar.position - 1;
        case SB_LINEDOWN: return bar.position + 1;
        case SB_PAGEUP: return bar.position - page;
        case SB_PAGEDOWN: return bar.position + page;
        case SB_TOP: return bar.least;
        case SB_BOTTOM: return bar.most;
        default: return dragged;
        }
    };
    return std::clamp(getWanted(), bar.least, std::max(bar.most - bar.page + 1, bar.least));
}

std::optional<ScrollCode> GetScrollCode(const Key& key)
{
    switch (key.code) {
    case VK_UP: return SB_LINEUP;
    case VK_DOWN: return SB_LINEDOWN;
    case VK_PRIOR: return SB_PAGEUP;
    case VK_NEXT: return SB_PAGEDOWN;
    case VK_HOME: return SB_TOP;
    case VK_END: return SB_BOTTOM;
    default: return {};
    }
}

int GetSteppedRow(int row, ScrollCode code, int page, int count)
{
    const int rows = std::max(page, 1), last = count - 1;
    const auto getWanted = [&] {
        switch (code) {
        case SB_LINEUP: return row - 1;
        case SB_LINEDOWN: return row + 1;
        case SB_PAGEUP: return row - rows;
        case SB_PAGEDOWN: return row + rows;
        default: return code == SB_TOP ? 0 : last;
        }
    };
    return std::min(std::max(getWanted(), 0), last);
}
