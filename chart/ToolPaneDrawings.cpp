// What the customer has drawn on a chart.
#include "chart/ToolPaneBase.h"

#include "chart/tools/Handles.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyCommon/ErrorState.h"
#include "model/Page.h"
#include "pages/ChildFrame.h"
#include "pages/Doc.h"
#include "pages/View.h"
#include "panes/PaneWnd.h"
#include "panes/ToolMgr.h"
#include "program/FrameMgr.h"
#include "ui/DC.h"

namespace
{
// Each layer is drawn by its own method: Shapes by DrawToolDataFor, Lines by UpdateToolData,
// Across by DrawToolData. An item belongs to exactly one layer, so it is not drawn twice.
enum class Layer { Shapes, Lines, Across };

Layer GetLayer(const ToolDataItem& item)
{
    // This comes first: a shape that spans all sub-charts still belongs to Across.
    if (item.allSubCharts) return Layer::Across;
    return GetToolTraits(item.kind).isShape ? Layer::Shapes : Layer::Lines;
}

void DrawLayer(CToolPaneBase& chart, CDC& dc, int subChart, Layer layer)
{
    CToolMgr* const tools = chart.GetToolMgr();
    const auto info = chart.GetSubChartInfo(subChart);
    if (!tools || !info) return;
    // The titles follow the inspector, which must not cost a drawing each.
    const CRect reach{info->plot.left, info->plot.top, chart.GetClientRect().right, info->plot.bottom};
    // Across is exempt, because its drawings can reach beyond the one sub-chart that is measured
    // here.
    if (layer != Layer::Across && !dc.RectVisible(reach)) return;
    for (const ToolDataItem& item : chart.GetDrawings()) {
        if (GetLayer(item) == layer && chart.ShowsDrawing(subChart, item))
            tools->DrawItem(item.kind, chart, dc, &item, subChart);
    }
}

// Null: the page has other places and tabs there by now.
CPaneDescriptor* FindSameTab(const PageModel& shown, const CPaneDescriptor& tab, const PageModel& other)
{
    // Null for a place beyond the end, since the other copy of the page may have fewer pages,
    // panes or tabs.
    const auto at = [](const auto& list, std::size_t place) {
        return place < list.size() ? list[place].get() : nullptr;
    };
    for (std::size_t page = 0; page < shown.pages.size(); ++page) {
        const PageData* const others = at(other.pages, page);
        for (std::size_t pane = 0; others && pane < shown.pages[page]->panes.size(); ++pane) {
            const auto& tabs = shown.pages[page]->panes[pane]->tabs;
            // The tab is found by its address, and its position is then looked up in the other
            // model: the second tab of the first pane on page three leads to pages[2], panes[0],
            // tabs[1] there. A tab of another mode at that position does not count.
            const auto found = std::ranges::find(tabs, &tab, [](const auto& each) { return each.get(); });
            if (found == tabs.end()) continue;
            const PagePane* const place = at(others->panes, pane);
            CPaneDescriptor* const same = place ? at(place->tabs, found - tabs.begin()) : nullptr;
            return same && same->mode == tab.mode ? same : nullptr;
        }
    }
    return nullptr;
}

// Another workspace may show the same page, perhaps on another monitor. Whichever is stored last must have all.
void ShareDrawings(const CkyDoc& page, const CPaneDescriptor& tab)
{
    // The frames end at the first index that gives null.
    for (int index = 0; const CMainFrame* const frame = GetFrameMgr()->GetMainFrame(index); ++index) {
        for (int slot = 0; slot < kWorkspaceCount; ++slot) {
            const CkyDoc* const other = frame->GetWorkspaces().GetDocument(slot);
            if (!other || other == &page || !other->GetPageModel() || !other->GetView()) continue;
            // A new page is not shared. Otherwise two documents show the same page when their link
            // paths agree, whatever the letter case.
            if (page.IsNewPage() || CompareNoCase(other->GetLinkPath(), page.GetLinkPath()) != 0) continue;
            CPaneDescriptor* const same = FindSameTab(*page.GetPageModel(), tab, *other->GetPageModel());
            if (!same) continue;
            // Copied before the data is replaced. The other workspace may have a different symbol
            // in this tab, and must keep it.
            const CString symbol = same->toolData.GetSymbol();
            same->toolData = CToolData(tab.toolData.GetText());
            same->toolData.SetSymbol(symbol);
            // No sender is named, so no chart there takes the message for its own and skips it.
            SendMessageToDescendants(other->GetView()->GetSafeHwnd(), WM_TOOLDATACHANGED(symbol, {}));
        }
    }
}
} // namespace

// A drawing that was begun belongs to the former symbol, and is given up.
void CToolPaneBase::SetToolDataSymbol(const CString& symbol)
{
    CPaneDescriptor* const tab = GetPaneDescriptor();
    if (!tab || tab->toolData.GetSymbol() == symbol) return;
    // Must come before the change, while the tab still has the symbol to which the begun drawing
    // belongs.
    StopTool();
    tab->toolData.SetSymbol(symbol);
    Invalidate();
}

// A view of the tab's items, not a copy. Whoever wants to change them copies them first, as
// EraseDrawings does, and hands the result to SetDrawings.
std::span<const ToolDataItem> CToolPaneBase::GetDrawings() const
{
    const CPaneDescriptor* const tab = GetPaneDescriptor();
    return tab ? tab->toolData.GetItems() : std::span<const ToolDataItem>();
}

// Like all that he makes by hand it is stored at once, where his page is stored without a question anyway.
void CToolPaneBase::SetDrawings(std::vector<ToolDataItem> drawings)
{
    CPaneDescriptor* const tab = GetPaneDescriptor();
    // An unchanged list ends here, so the page is neither marked as modified nor saved.
    if (!tab || drawings == tab->toolData.GetItems()) return;
    tab->toolData.SetItems(std::move(drawings));
    if (CPaneWnd* const pane = GetParentWnd()) {
        pane->SetPageModified(PageChange::Content);
        SendMessageToDescendants(pane->GetSafeHwnd(), WM_TOOLDATACHANGED(tab->toolData.GetSymbol(), GetSafeHwnd()));
    }
    // Called directly, because OnToolDataChanged ignores a message that this chart has sent
    // itself.
    OnDrawingsChanged();
    const CChildFrame* const workspace = CChildFrame::Of(*this);
    if (!workspace || !workspace->GetDocument().GetPageModel()) return;
    ShareDrawings(workspace->GetDocument(), *tab);
    if (!workspace->GetDocument().SaveSilently()) kyResetErrCode(); // he is told when he leaves the page
}

// The charts of a pane share its tab, so there is nothing to read again.
void CToolPaneBase::OnToolDataChanged(const CString& symbol, HWND sender)
{
    const CPaneDescriptor* const tab = GetPaneDescriptor();
    // The sender has already reacted in SetDrawings. Charts with another symbol are not concerned.
    if (tab && sender != GetSafeHwnd() && CompareNoCase(tab->toolData.GetSymbol(), symbol) == 0) OnDrawingsChanged();
}

bool CToolPaneBase::ShowsDrawing(int subChart, const ToolDataItem& item) const
{
    // A drawing for all sub-charts skips the comparison of names, but must still match the
    // frequency below. One made at another frequency is kept and merely not shown.
    if (!item.allSubCharts && CompareNoCase(TrimSubChartName(GetSubChartName(subChart)), item.subChart) != 0)
        return false;
    const auto info = GetSubChartInfo(subChart);
    return info && info->frequency == item.frequency;
}

// Erases every drawing under the point, not just the topmost. Only those shown in the sub-chart
// that was hit are tested. The work is done on a copy, so false means that nothing was changed or
// stored.
bool CToolPaneBase::EraseDrawings(CPoint at)
{
    const CToolMgr* const tools = GetToolMgr();
    const int subChart = HitSubChart(at);
    if (!tools || subChart == kNoSubChart) return false;
    std::vector<ToolDataItem> kept(GetDrawings().begin(), GetDrawings().end());
    const auto isHit = [&](const ToolDataItem& item) {
        CTool* const tool = tools->GetTool(item.kind);
        return tool && ShowsDrawing(subChart, item) && tool->HitTestItem(*this, at, item, subChart);
    };
    if (std::erase_if(kept, isHit) == 0) return false;
    std::erase_if(kept, [&](const ToolDataItem& item) { return !tools->GetTool(item.kind); });
    SetDrawings(std::move(kept));
    return true;
}

void CToolPaneBase::DrawToolDataFor(CDC& dc, int subChart) { DrawLayer(*this, dc, subChart, Layer::Shapes); }

void CToolPaneBase::UpdateToolData(CDC& dc, int subChart)
{
    // The order decides what covers what: finished lines first, then the comment and the pointer
    // over them. Null in place of an item means that the tool draws from its own state.
    DrawLayer(*this, dc, subChart, Layer::Lines);
    CToolMgr* const tools = GetToolMgr();
    if (!tools) return;
    tools->DrawItem(kCommentTool, *this, dc, nullptr, subChart); // the one that is being written
    tools->DrawItem(kPointerTool, *this, dc, nullptr, subChart);
}

// Runs once for the whole chart. The default sub-chart stands for all, so its frequency decides
// which drawings appear.
void CToolPaneBase::DrawToolData(CDC& dc) { DrawLayer(*this, dc, GetDefaultSubChart(), Layer::Across); }

void CToolPaneBase::DrawActiveTool(CDC& dc)
{
    CToolMgr* const tools = GetToolMgr();
    // The active tool belongs to one pane at a time, and other panes must not draw it too.
    if (tools && tools->GetPane() == this) tools->DrawActiveTool(*this, dc);
}
