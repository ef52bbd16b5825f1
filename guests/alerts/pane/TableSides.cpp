/*
 * Arranges a table with a scroll bar, two buttons for its columns and an optional button to the
 * top, in one strip at the right. Arrange works out from the rows and the column widths which of
 * them are needed. ShowPosition then tells the bar its range, and GetRowByKey answers from that
 * range, so keys are right only after ShowPosition has run.
 */
#include "alerts/pane/TableSides.h"

#include "draw/ColorSet.h"
#include "draw/ListGridWnd.h"
#include "resources/commands/Panes.h"
#include "resources/texts/Quotes.h"

namespace
{
constexpr int kWidth = 16;

void Place(CWnd& window, const CRect& rect, bool isShown)
{
    window.MoveWindow(rect);
    window.ShowWindow(isShown);
}
} // namespace

CTableSides::CTableSides() = default;

bool CTableSides::Create(CWnd& parent, const CColorSet& colors)
{
    left_.SetToolTip(text::PreviousColumn);
    right_.SetToolTip(text::NextColumn);
    return bar_.Create(parent, kScrollBar.value, colors.GetKind()) &&
           left_.Create(parent, cmd::ShiftColumnsLeft.value) && right_.Create(parent, cmd::ShiftColumnsRight.value);
}

bool CTableSides::AddTopButton(CWnd& parent, CommandId command, const CString& tip)
{
    top_.SetToolTip(tip);
    return top_.Create(parent, command.value);
}

void CTableSides::ApplyColors(const CColorSet& colors)
{
    bar_.ColorSetChange(colors.GetKind());
    left_.ColorSetChange(colors.GetKind());
    right_.ColorSetChange(colors.GetKind());
    if (top_.GetSafeHwnd()) top_.ColorSetChange(colors.GetKind());
}

void CTableSides::Arrange(CListGridWnd& table, const CRect& room, int rows)
{
    // The table takes the whole room first, because the number of visible rows asked for below
    // depends on its size.
    table.MoveWindow(room);
    int width = 0;
    for (int column = 0; column < table.GetColumnCount(); ++column)
        if (table.GetColumn(column).isShown) width += table.GetColumn(column).width;
    const bool scrollsRows = rows > table.GetVisibleRowCount();
    // The bar takes its width from the columns. In a room of 1000, columns of 990 fit while no
    // rows scroll, but not in the 984 left beside the bar.
    const bool scrollsColumns = width > room.Width() - (scrollsRows ? kWidth : 0);
    if (!scrollsColumns) table.SetFirstScrollColumn(0); // no button would bring back what was shifted away
    const int right = scrollsRows || scrollsColumns ? room.right - kWidth : room.right;
    // The two buttons share the height of the header: of 25 the upper one gets 12 and the lower
    // one 13. Without them the height is 0 and the bar begins at the top.
    const int buttons = scrollsColumns ? table.GetHeaderHeight() : 0, end = right + kWidth;
    table.MoveWindow({room.left, room.top, right, room.bottom});
    Place(left_, {right, room.top, end, room.top + buttons / 2}, scrollsColumns);
    Place(right_, {right, room.top + buttons / 2, end, room.top + buttons}, scrollsColumns);
    const int bar = room.top + buttons + (top_.GetSafeHwnd() ? kWidth : 0);
    if (top_.GetSafeHwnd()) Place(top_, {right, room.top + buttons, end, bar}, scrollsRows);
    Place(bar_, {right, bar, end, room.bottom}, scrollsRows);
}

void CTableSides::ShowPosition(const CListGridWnd& table, int rows, int topRow)
{
    // The range ends at the last row's index, not at the count, and stays at 0 for an empty table.
    bar_.SetScrollInfo({.most = std::max(rows - 1, 0), .page = table.GetVisibleRowCount(), .position = topRow});
}

std::optional<int> CTableSides::GetRowByKey(const Key& key) const
{
    const SCROLLINFO& bar = bar_.GetScrollInfo();
    switch (key.code) {
    // No limit is applied here: at position 0 this answers -1.
    case VK_UP: return bar.position - 1;
    case VK_DOWN: return bar.position + 1;
    case VK_PRIOR: return bar.position - bar.page;
    case VK_NEXT: return bar.position + bar.page;
    case VK_HOME: return 0;
    case VK_END: return bar.most;
    default: return {};
    }
}

void CTableSides::Hide()
{
    for (CWnd* const window : std::initializer_list<CWnd*>{&bar_, &left_, &right_, &top_})
        if (window->GetSafeHwnd()) window->ShowWindow(false);
}
