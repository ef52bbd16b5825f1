#include "panes/PaneSplitWnd.h"

#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "ui/DC.h"

CPaneSplitWnd::CPaneSplitWnd() { On(WM_COLORSCHANGED, &CPaneSplitWnd::OnColorsChanged); }

CPaneSplitWnd::~CPaneSplitWnd() { DestroyWindow(); }

bool CPaneSplitWnd::CreatePanes(const CArea& area, const std::vector<std::string_view>& classes)
{
    if (std::ssize(classes) != area.GetCount()) return false;
    std::vector<CWnd*> cells;
    for (int id = 1; const std::string_view name : classes) {
        std::unique_ptr<CWnd> cell = CreateObject<CWnd>(name);
        if (!cell || !cell->Create({.parent = this, .id = id++, .style = WS_CHILD | WS_VISIBLE})) {
            std::ranges::for_each(cells, &CWnd::DestroyWindow);
            return false;
        }
        cells.push_back(&GiveToWindow(std::move(cell)));
    }
    const std::vector<CWnd*> former = GetCells();
    SetCells(area, std::move(cells));
    std::ranges::for_each(former, &CWnd::DestroyWindow);
    return true;
}

COLORREF CPaneSplitWnd::GetTrackerColor() const { return GetOwnerColorSet(*this).GetColor(color::ActiveBorder); }

void CPaneSplitWnd::OnEraseBkgnd(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::InactiveBorder));
}
