// Where a chart lies, and its input.
#include "chart/ToolPaneBase.h"

#include "chart/ToolYValueWnd.h"
#include "chart/tools/ModifyTool.h"
#include "chart/tools/StyleDialogs.h"
#include "frame/MainFrame.h"
#include "model/PaneDescriptor.h"
#include "panes/PaneWnd.h"
#include "panes/ToolMgr.h"
#include "resources/commands/Drawings.h"
#include "resources/commands/Tools.h"
#include "ui/Around.h"
#include "ui/Object.h"

namespace
{
const RuntimeClass<CToolPaneBase> record;

// The returned message only points at the arguments inside the call, so the call must outlive the
// dispatch. That is why it is taken as a non-const reference and why each caller keeps it in a
// local.
template <class... A>
Msg Wrap(message::Call<void, A...>& call)
{
    return {call.number, message::SignatureOf<void(A...)>(), &call.arguments, nullptr};
}

// A tool may open a dialog, under which the chart ends.
bool ApplyToolResult(const WndPtr<CToolPaneBase>& chart, ToolAnswer answer)
{
    // A chart that is gone counts as having taken the input. The handlers touch the object again
    // only on false, so true keeps them from calling the base class on a destroyed window.
    if (!chart || !chart->GetSafeHwnd()) return true;
    // Both drag answers also count as taken, since only NotTaken yields false below.
    if (answer == ToolAnswer::BeginsDrag) chart->SetToolDragging(true);
    if (answer == ToolAnswer::EndsDrag) chart->SetToolDragging(false);
    return answer != ToolAnswer::NotTaken;
}

// These would confirm or begin something behind a tool's back.
bool IsKeptFromPane(const Msg& msg)
{
    // One press can arrive as WM_KEYDOWN and again as WM_CHAR, so both must be stopped. Backspace,
    // Enter and Space have the same number as virtual key and as character (8, 13, 32), hence the
    // single comparison. Any other message, such as a key going up, leaves the code at 0 and is
    // not kept.
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    const auto* const typed = msg.Get(WM_CHAR);
    const int code = pressed ? std::get<Key>(*pressed).code : typed ? std::get<CString>(*typed).c_str()[0] : 0;
    return code == VK_BACK || code == VK_RETURN || code == VK_SPACE;
}

// Does nothing unless the active tool is the one that can restyle a selection, which the cast
// finds out.
void Restyle(CToolPaneBase& chart, CModifyTool::StyleEditor edit)
{
    const CToolMgr* const tools = chart.GetToolMgr();
    auto* const pointer = tools ? dynamic_cast<CModifyTool*>(tools->GetActiveTool()) : nullptr;
    if (pointer) pointer->RestyleSelected(chart, edit);
}
} // namespace

CToolPaneBase::CToolPaneBase()
    : valueLabel_(std::make_unique<CToolYValueWnd>()), dateLabel_(std::make_unique<CToolYValueWnd>())
{
    On(WM_CHECKTOOL, &CToolPaneBase::OnCheckTool);
    On(WM_TOOLDATACHANGED, &CToolPaneBase::OnToolDataChanged);
    On(cmd::DrawingColor, [this] { Restyle(*this, EditDrawingColors); });
    On(cmd::DrawingLineStyle, [this] { Restyle(*this, EditLineStyle); });
    // The condition uses the same list that DeleteDrawings asks about, so drawings on other
    // periods or hidden indicators do not count.
    On(cmd::DeleteDrawings, &CToolPaneBase::DeleteDrawings).When([this] { return !ListShownDrawings().empty(); });
}

// Defined here because the header only forward-declares the label class, and the unique pointers
// need the complete type to delete it.
CToolPaneBase::~CToolPaneBase() = default;

void CToolPaneBase::OnDestroy() { CancelToolAction(); }

CPaneWnd* CToolPaneBase::GetParentWnd() const { return FindAround<CPaneWnd>(GetParent()); }

CPaneDescriptor* CToolPaneBase::GetPaneDescriptor() const
{
    const CPaneWnd* const pane = GetParentWnd();
    return pane ? pane->GetPaneDescriptor() : nullptr;
}

bool CToolPaneBase::IsActivePane() const
{
    const CPaneWnd* const pane = GetParentWnd();
    return pane && pane->IsActivePane();
}

// --- The active tool

bool CToolPaneBase::IsToolUsable(int kind) const
{
    constexpr int kFamily = 0xFF;
    const CToolMgr* const tools = GetToolMgr();
    const CTool* const tool = tools ? tools->GetTool(kind) : nullptr;
    if (!tool || !IsActivePane() || (kind == kTimeSectionTool && !AllowsTimeSection())) return false;
    // Whatever family bit the pane has and the tool lacks rules the tool out; the bits above the
    // low byte are ignored. A tool that knows only 0x02 fits TechnicalChart (0x3002), but on
    // OXChart (0x1006) the bit 0x04 is left over.
    return (static_cast<int>(GetPaneMask()) & ~tool->GetPaneMask() & kFamily) == 0;
}

bool CToolPaneBase::IsToolUsable() const
{
    const CToolMgr* const tools = GetToolMgr();
    return tools && IsToolUsable(tools->GetActiveToolKind());
}

// The order matters: the manager is used without a null check, relying on IsDrawingOn to have been
// asked first. The next methods do the same.
bool CToolPaneBase::IsInspecting() { return IsDrawingOn() && GetToolMgr()->GetActiveToolKind() == kInspectorTool; }

int CToolPaneBase::GetToolSubChart() const
{
    const CToolMgr* const tools = GetToolMgr();
    if (!tools) return kNoSubChart;
    if (const int own = tools->GetToolSubChart(*this); own != kNoSubChart) return own;
    for (int subChart = 0; subChart < GetSubChartCount(); ++subChart) {
        if (GetSubChartInfo(subChart)) return subChart;
    }
    return kNoSubChart;
}

void CToolPaneBase::NotifyToolValue(const ChartToolRef& at)
{
    // Nothing is passed on during a drag, or the chart would move the tool while the customer is
    // moving it.
    if (IsDrawingOn() && !IsToolDragging()) GetToolMgr()->GetActiveTool()->NotifyValue(*this, at);
}

std::optional<ChartToolRef> CToolPaneBase::QueryToolPoint()
{
    return IsDrawingOn() ? GetToolMgr()->GetActiveTool()->QueryPoint(*this) : std::nullopt;
}

void CToolPaneBase::RefreshInspector()
{
    if (IsDrawingOn()) GetToolMgr()->GetActiveTool()->OnPaneRefresh(*this);
}

void CToolPaneBase::InspectNewestBar()
{
    // With no sub-chart to name, -1 becomes 0, the prices.
    const int subChart = std::max(GetToolSubChart(), 0);
    if (const auto newest = AnchorOfBar(subChart, GetBarCount() - 1))
        NotifyToolValue({.date = newest->date, .time = newest->time, .price = newest->price, .bar = newest->bar});
    // Set even if no bar was found or the tool was not told.
    SetAtLatest(true);
}

void CToolPaneBase::SwitchInspector()
{
    if (CMainFrame* const main = GetOwnerFrame(*this)) main->ExecuteCommand(cmd::Inspector);
}

void CToolPaneBase::StopTool()
{
    // Without a drag there is nothing to give up, so calling this again is harmless.
    if (!IsToolDragging()) return;
    if (CToolMgr* const tools = GetToolMgr()) tools->StopTool(*this);
    SetToolDragging(false);
}

void CToolPaneBase::OnCheckTool(HWND pane)
{
    CPaneWnd* const own = GetParentWnd();
    // Three things must hold: the message names the pane around this chart, this chart is that
    // pane's tool window, and the active tool does not fit here. Other charts that get the message
    // leave the pane's mode alone.
    if (own && own->GetSafeHwnd() == pane && own->GetToolWindow() == this && !IsToolUsable()) own->CancelToolMode();
}

// --- The mouse

bool CToolPaneBase::DispatchToolMouse(MouseMessage message, Keys keys, CPoint at)
{
    // A drag in progress keeps getting the mouse even when the tool would no longer be usable, for
    // example because the pane is not the active one any more. Otherwise the tool would miss the
    // button going up.
    if (!IsToolDragging() && !IsToolUsable()) return false;
    // Taken before the dispatch, since the tool may destroy the chart and only this pointer can
    // tell afterwards.
    const WndPtr<CToolPaneBase> self(this);
    auto call = message(keys, at);
    return ApplyToolResult(self, GetToolMgr()->DispatchMouse(*this, Wrap(call)));
}

void CToolPaneBase::OnMouseMove(Keys keys, CPoint at)
{
    if (!HandleMouseMove(keys, at)) CWnd::OnMouseMove(keys, at);
}

void CToolPaneBase::OnLButtonDown(Keys keys, CPoint at)
{
    // Only a left press or left double click binds the tool, and it must happen before the tool
    // sees the message. Moves and the right button reach it without binding.
    if (IsToolUsable()) BindTool();
    if (!DispatchToolMouse(WM_LBUTTONDOWN, keys, at)) CWnd::OnLButtonDown(keys, at);
}

void CToolPaneBase::OnLButtonUp(Keys keys, CPoint at)
{
    if (!DispatchToolMouse(WM_LBUTTONUP, keys, at)) CWnd::OnLButtonUp(keys, at);
}

void CToolPaneBase::OnLButtonDblClk(Keys keys, CPoint at)
{
    if (IsToolUsable()) BindTool();
    if (!DispatchToolMouse(WM_LBUTTONDBLCLK, keys, at)) CWnd::OnLButtonDblClk(keys, at);
}

void CToolPaneBase::OnRButtonDown(Keys keys, CPoint at)
{
    if (!DispatchToolMouse(WM_RBUTTONDOWN, keys, at)) CWnd::OnRButtonDown(keys, at);
}

void CToolPaneBase::OnRButtonUp(Keys keys, CPoint at)
{
    // Windows makes the context menu message out of the default handling of this one, so it is
    // held back while a drag goes on, even if the tool did not want it.
    if (!DispatchToolMouse(WM_RBUTTONUP, keys, at) && !IsToolDragging()) CWnd::OnRButtonUp(keys, at);
}

void CToolPaneBase::OnRButtonDblClk(Keys keys, CPoint at)
{
    if (!DispatchToolMouse(WM_RBUTTONDBLCLK, keys, at)) CWnd::OnRButtonDblClk(keys, at);
}

void CToolPaneBase::OnContextMenu(CPoint onScreen)
{
    // Asked again here because the menu can also be called up from the keyboard.
    if (!IsToolDragging()) CWnd::OnContextMenu(onScreen);
}

bool CToolPaneBase::OnSetCursor(CPoint) { return IsToolUsable() && GetToolMgr()->SetToolCursor(*this); }

void CToolPaneBase::OnCancelMode()
{
    if (IsDrawingOn()) GetToolMgr()->CancelAction(*this);
    // Cleared in any case, also when drawing is off and no tool was told.
    SetToolDragging(false);
}

// Also reached when a drag has ended properly; StopTool then finds no drag and returns.
void CToolPaneBase::OnCaptureLost() { StopTool(); }

// --- Keys

bool CToolPaneBase::OnToolMessage(const Msg& key)
{
    if (!IsDrawingOn()) return false;
    CToolMgr& tools = *GetToolMgr();
    const WndPtr<CToolPaneBase> self(this);
    // The tool is offered the key first, under the same condition as the mouse. If its dialog
    // outlived the chart, the answer is true and the next line, which uses the object, is not
    // reached.
    if ((IsToolDragging() || IsToolUsable()) && ApplyToolResult(self, tools.DispatchKey(*this, key))) return true;
    // What the tool refused is still swallowed during a drag, whatever the key. Otherwise only the
    // three kept keys are, and only while a tool other than the pointer is active, even if that
    // tool is not usable on this chart.
    return IsToolDragging() || (tools.GetActiveToolKind() != kPointerTool && IsKeptFromPane(key));
}

bool CToolPaneBase::OnToolKeyDown(Key key)
{
    auto call = WM_KEYDOWN(key);
    return OnToolMessage(Wrap(call));
}

void CToolPaneBase::OnKeyDown(Key key)
{
    if (!OnToolKeyDown(key)) CWnd::OnKeyDown(key);
}

void CToolPaneBase::OnKeyUp(Key key)
{
    auto call = WM_KEYUP(key);
    if (!OnToolMessage(Wrap(call))) CWnd::OnKeyUp(key);
}

void CToolPaneBase::OnChar(const CString& text)
{
    auto call = WM_CHAR(text);
    if (!OnToolMessage(Wrap(call))) CWnd::OnChar(text);
}
