// A row of controls above a report: they keep their order, take the width that there is within their bounds, and stand
// at the left, in the middle or at the right.
#pragma once

#include "core/Geometry.h"

#include <deque>
#include <optional>
#include <vector>

class CWnd;

struct CDlgLayoutItem {
    enum class Align { Left, Centre, Right }; // the first one at the right stands outermost
    int id = 0;
    Align align = Align::Left;
    bool isVisible = true;       // others take no room
    std::optional<int> minWidth; // none: as wide as the control was made
    std::optional<int> maxWidth;
    std::optional<bool> isEnabled; // none: the dialog sees to that
};

class CDlgLayoutRow
{
public:
    CDlgLayoutRow(CWnd& dialog, std::vector<CDlgLayoutItem> items);

    CDlgLayoutItem* FindItem(int id); // null when there is none
    int GetVisibleCount() const;
    CSize Measure() const; // the widths of the visible controls as they are, without gaps, and the row's height
    // Answers with its height. Where the controls do not fit, they stay as they are.
    int Arrange(const CRect& room);

private:
    CWnd& dialog_;
    std::vector<CDlgLayoutItem> items_;
};

// Rows below each other.
class CDlgLayout
{
public:
    CDlgLayoutRow& AddRow(CWnd& dialog, std::vector<CDlgLayoutItem> items);

    CDlgLayoutItem* FindItem(int id);            // the first one; null when there is none
    void UpdateItem(const CDlgLayoutItem& item); // in every row that has its control
    int Arrange(const CRect& room);              // answers with the height of all rows

private:
    std::deque<CDlgLayoutRow> rows_;
};
