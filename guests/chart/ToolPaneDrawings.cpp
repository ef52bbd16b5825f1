// What the customer has drawn on a chart.
#include "chart/ToolPaneBase.h"

#include "chart/tools/Handles.h"
#include "frame/Workspaces.h"
#include "kyCommon/ErrorState.h"
#include "model/Page.h"
#include "pages/ChildFrame.h"
#include "pages/Doc.h"
#include "pages/View.h"
#include "panes/PaneWnd.h"
#include "panes/ToolMgr.h"
#include "resources/texts/Drawings.h"
#include "symbols/SymbolResolution.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"

#include <ranges>

namespace
{
enum class Layer { Shapes, Lines, Across };

Layer GetLayer(const ToolDataItem& item)
{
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
    if (layer != Layer::Across && !dc.RectVisible(reach)) return;
    for (const ToolDataItem& item : chart.GetDrawings()) {
        if (GetLayer(item) == layer && chart.ShowsDrawing(subChart, item))
            tools->DrawItem(item.kind, chart, dc, &item, subChart);
    }
}
} // namespace

// A drawing that was begun belongs to the former symbol, and is given up.
void CToolPaneBase::SetToolDataSymbol(const CString& symbol)
{
    CPaneDescriptor* const tab = GetPaneDescriptor();
    if (!tab || tab->toolData.GetSymbol() == symbol) return;
    StopTool();
    tab->toolData.SetSymbol(symbol);
    Invalidate();
}

std::span<const ToolDataItem> CToolPaneBase::GetDrawings() const
{
    const CPaneDescriptor* const tab = GetPaneDescriptor();
    return tab ? tab->toolData.GetItems() : std::span<const ToolDataItem>();
}

// Like all that he makes by hand it is stored at once, where his page is stored without a question anyway.
void CToolPaneBase::SetDrawings(std::vector<ToolDataItem> drawings)
{
    CPaneDescriptor* const tab = GetPaneDescriptor();
    if (!tab || drawings == tab->toolData.GetItems()) return;
    const CChildFrame* const workspace = CChildFrame::Of(*this);
    CkyDoc* const page = workspace && workspace->GetDocument().GetPageModel() ? &workspace->GetDocument() : nullptr;
    const PageDrawings before = page ? ::GetDrawings(*page->GetPageModel()) : PageDrawings();
    tab->toolData.SetItems(std::move(drawings));
    const bool isStored = page && page->SaveDrawings();
    if (CPaneWnd* const pane = GetParentWnd()) {
        if (!isStored) pane->SetPageModified(PageChange::Content);
        SendMessageToDescendants(pane->GetSafeHwnd(), WM_TOOLDATACHANGED(tab->toolData.GetSymbol(), GetSafeHwnd()));
    }
    OnDrawingsChanged();
    if (!page) return;
    if (!isStored && !page->SaveSilently()) kyResetErrCode(); // he is told when he leaves the page
    if (page->IsNewPage()) return;
    for (CkyDoc* const other : FindOthersWithPage(*page)) {
        other->TakeOthersDrawings();
        other->TakeDrawings(before, ::GetDrawings(*page->GetPageModel())); // also what is not stored
    }
}

// The charts of a pane share its tab, so there is nothing to read again.
void CToolPaneBase::OnToolDataChanged(const CString& symbol, HWND sender)
{
    const CPaneDescriptor* const tab = GetPaneDescriptor();
    if (tab && sender != GetSafeHwnd() && CompareNoCase(tab->toolData.GetSymbol(), symbol) == 0) OnDrawingsChanged();
}

bool CToolPaneBase::ShowsDrawing(int subChart, const ToolDataItem& item) const
{
    if (!item.allSubCharts && CompareNoCase(TrimSubChartName(GetSubChartName(subChart)), item.subChart) != 0)
        return false;
    const auto info = GetSubChartInfo(subChart);
    return info && info->frequency == item.frequency;
}

// Without what stands on other periods, or on an indicator that is not shown.
std::vector<ToolDataItem> CToolPaneBase::ListShownDrawings() const
{
    std::vector<ToolDataItem> shown;
    std::ranges::copy_if(GetDrawings(), std::back_inserter(shown), [this](const ToolDataItem& item) {
        const auto shows = [&](int subChart) { return ShowsDrawing(subChart, item); };
        return std::ranges::any_of(std::views::iota(0, GetSubChartCount()), shows);
    });
    return shown;
}

// Nobody can give them back to him. Only those go that he was asked about: the chart may have turned meanwhile.
void CToolPaneBase::DeleteDrawings()
{
    const std::vector<ToolDataItem> shown = ListShownDrawings();
    const CString symbol = ConvertSymbolID(GetPaneDescriptor()->toolData.GetSymbol(), SymbolNaming::NameAndCode);
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2;
    const WndPtr<CToolPaneBase> self(this);
    const DialogResult answer = ShowMessage(this, Format(text::ConfirmDeleteDrawings, symbol, shown.size()), kQuestion);
    if (answer != DialogResult::Yes || !self) return;
    std::vector<ToolDataItem> kept(GetDrawings().begin(), GetDrawings().end());
    std::erase_if(kept, [&](const ToolDataItem& item) { return std::ranges::count(shown, item) > 0; });
    SetDrawings(std::move(kept));
}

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
    DrawLayer(*this, dc, subChart, Layer::Lines);
    CToolMgr* const tools = GetToolMgr();
    if (!tools) return;
    tools->DrawItem(kCommentTool, *this, dc, nullptr, subChart); // the one that is being written
    tools->DrawItem(kPointerTool, *this, dc, nullptr, subChart);
}

void CToolPaneBase::DrawToolData(CDC& dc) { DrawLayer(*this, dc, GetDefaultSubChart(), Layer::Across); }

void CToolPaneBase::DrawActiveTool(CDC& dc)
{
    CToolMgr* const tools = GetToolMgr();
    if (tools && tools->GetPane() == this) tools->DrawActiveTool(*this, dc);
}
