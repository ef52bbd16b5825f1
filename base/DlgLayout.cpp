#include "base/DlgLayout.h"

#include "ui/Wnd.h"

namespace
{
constexpr int kGap = 5;
constexpr int kMargin = 1;
using Align = CDlgLayoutItem::Align;

struct Placed {
    const CDlgLayoutItem* item;
    CWnd* control;
    CSize size;
};

// The first ones give and take first. Answers with what none of them could.
int ShareOut(std::vector<Placed>& row, int spare)
{
    for (Placed& each : row) {
        const int width = std::min(std::max(each.size.cx + spare, *each.item->minWidth), *each.item->maxWidth);
        spare -= width - std::exchange(each.size.cx, width);
    }
    return spare;
}

int GetWidth(const std::vector<Placed>& row, Align align, int gap)
{
    int width = 0;
    for (const Placed& each : row)
        if (each.item->align == align) width += gap + each.size.cx;
    return width;
}
} // namespace

CDlgLayoutRow::CDlgLayoutRow(CWnd& dialog, std::vector<CDlgLayoutItem> items)
    : dialog_(dialog), items_(std::move(items))
{
    for (CDlgLayoutItem& item : items_) {
        const CWnd* const control = dialog_.GetDlgItem(item.id);
        const int width = control ? control->GetWindowRect().Width() : 0;
        item.minWidth = item.minWidth.value_or(width);
        item.maxWidth = item.maxWidth.value_or(width);
    }
}

CDlgLayoutItem* CDlgLayoutRow::FindItem(int id)
{
    const auto found = std::ranges::find(items_, id, &CDlgLayoutItem::id);
    return found != items_.end() ? &*found : nullptr;
}

int CDlgLayoutRow::GetVisibleCount() const
{
    return static_cast<int>(std::ranges::count_if(items_, &CDlgLayoutItem::isVisible));
}

CSize CDlgLayoutRow::Measure() const
{
    CSize all{0, 2 * kMargin};
    for (const CDlgLayoutItem& item : items_) {
        const CWnd* const control = dialog_.GetDlgItem(item.id);
        if (!control || !item.isVisible) continue;
        const CRect rect = control->GetWindowRect();
        all = {all.cx + rect.Width(), std::max(all.cy, rect.Height() + 2 * kMargin)};
    }
    return all;
}

int CDlgLayoutRow::Arrange(const CRect& room)
{
    const CSize all = Measure();
    std::vector<Placed> row;
    for (const CDlgLayoutItem& item : items_) {
        CWnd* const control = dialog_.GetDlgItem(item.id);
        if (!control || !item.isVisible) continue;
        const CRect rect = control->GetWindowRect();
        row.push_back({&item, control, {rect.Width(), rect.Height()}});
        if (item.isEnabled) control->EnableWindow(*item.isEnabled);
    }
    const int gaps = static_cast<int>(row.size()) + 1;
    const int gap = std::clamp((room.Width() - all.cx) / gaps, 0, kGap);
    if (ShareOut(row, room.Width() - all.cx - gap * gaps) < 0) return all.cy;

    const int middleWidth = GetWidth(row, Align::Centre, gap) + gap;
    int left = room.left, right = room.right;
    int middle = std::max(room.left + (room.Width() - middleWidth) / 2, left + GetWidth(row, Align::Left, gap));
    middle = std::min(middle, right - GetWidth(row, Align::Right, gap) - middleWidth);
    for (const auto& [item, control, size] : row) {
        const int step = gap + size.cx;
        int& cursor = item->align == Align::Centre ? middle : left;
        const int x = item->align == Align::Right ? right -= step : std::exchange(cursor, cursor + step) + gap;
        const int y = room.top + (all.cy - size.cy) / 2;
        control->MoveWindow({x, y, x + size.cx, y + size.cy});
    }
    return all.cy;
}

CDlgLayoutRow& CDlgLayout::AddRow(CWnd& dialog, std::vector<CDlgLayoutItem> items)
{
    return rows_.emplace_back(dialog, std::move(items));
}

CDlgLayoutItem* CDlgLayout::FindItem(int id)
{
    for (CDlgLayoutRow& row : rows_)
        if (CDlgLayoutItem* const item = row.FindItem(id)) return item;
    return nullptr;
}

// A bound that the item leaves open stays as it was.
void CDlgLayout::UpdateItem(const CDlgLayoutItem& item)
{
    for (CDlgLayoutRow& row : rows_) {
        CDlgLayoutItem* const own = row.FindItem(item.id);
        if (!own) continue;
        const CDlgLayoutItem former = std::exchange(*own, item);
        if (!own->minWidth) own->minWidth = former.minWidth;
        if (!own->maxWidth) own->maxWidth = former.maxWidth;
    }
}

int CDlgLayout::Arrange(const CRect& room)
{
    int top = room.top;
    for (CDlgLayoutRow& row : rows_)
        if (row.GetVisibleCount() > 0) top += row.Arrange({room.left, top, room.right, room.bottom});
    return top - room.top;
}
