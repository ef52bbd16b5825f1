// Keys, typed codes, the wheel and the drawing tools of a symbol's page.
#include "tick/pane/TickPaneWnd.h"

#include "base/Placeholders.h"
#include "base/SysParam.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "kyStock/SymbolKinds.h"
#include "menus/MenuConfig.h"
#include "pages/FreqCodeMap.h"
#include "panes/ToolMgr.h"
#include "program/FrameMgr.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"
#include "resources/texts/Tick.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/TickChildWnd.h"
#include "ui/MessageBox.h"
#include "ui/ScrollBar.h"

#include <algorithm>

namespace
{
// What typed codes mean beside the kinds of views.
constexpr int kPointerCode = 71;
constexpr int kInspectorCode = 79;
constexpr int kCompanyCode = 99;
constexpr int kHongKongCode = 999;

// Appended to the symbol's text in the links of both OpenCompanyPage and OpenHongKongPage.
constexpr const char* kTakesSymbol = ";SetSymbolToDoc";

// OnHotKey treats a view of any other kind, when it stands alone, as a list that handles its own
// paging.
bool IsChartKind(int kind)
{
    using namespace tickview;
    constexpr int kCharts[] = {Chart, PriceVolumeChart, Candles, BidAskChart, OpeningBidAsk, Benchmark, HongKong};
    return std::ranges::count(kCharts, kind) > 0;
}
} // namespace

void CTickPaneWnd::HandleInput() { On(WM_TOOLKIND, &CTickPaneWnd::OnToolState); }

// --- Keys

bool CTickPaneWnd::WantsKeyMessage(const Msg& msg) const
{
    const auto* const typed = msg.Get(WM_CHAR);
    // The key that steps the views depends on the keyboard style: "*" with slash keys, a blank
    // without. The test of typed comes first because other messages leave it null.
    const bool switchesView = typed && std::get<CString>(*typed) == (GetSysParam().hasSlashKeys ? "*" : " ");
    return switchesView || CPaneWnd::WantsKeyMessage(msg);
}

void CTickPaneWnd::OnKeyDown(Key key)
{
    if (!IsReady()) return;
    CTickChildWnd* const chart = GetActiveChild();
    // A drawing tool in use sees the key first, and may consume even those that would switch
    // views.
    if (chart && chart->OnToolKeyDown(key)) return;
    if (key.held.control && key.code == VK_UP) return ToggleSingleView();
    if (key.code == VK_SPACE || key.code == VK_BACK) {
        if (chart) chart->CancelToolAction();
        // Space steps forward and Backspace back. With slash keys both merely cancel the drawing
        // action, and OnHotKey steps the views by the multiply key instead.
        if (!GetSysParam().hasSlashKeys) StepView(key.code == VK_SPACE ? 1 : -1);
        return;
    }
    const WndPtr<CTickPaneWnd> self(this);
    for (const CTickChildWnd* const view : GetInputViews()) {
        // The view with the focus is left out of the forwarding. Handling a key may end the pane
        // and its views with it, so self is tested before a view is touched.
        if (self && !view->HasFocus()) SendMessage(view->GetSafeHwnd(), WM_KEYDOWN(key));
    }
}

void CTickPaneWnd::OnKeyUp(Key key)
{
    const CTickChildWnd* const chart = GetActiveChild();
    if (chart && !chart->HasFocus()) SendMessage(chart->GetSafeHwnd(), WM_KEYUP(key));
}

void CTickPaneWnd::ToggleSingleView()
{
    CTickModeData& settings = GetSettings();
    // A stored single layout has nothing to toggle.
    if (settings.layout == ticklayout::Single) return;
    // Zero means no override. The first call sets it to Single, the next one back to 0, and the
    // stored layout returns unchanged.
    settings.layoutOverride = settings.layoutOverride == 0 ? ticklayout::Single : 0;
    ShowChildViews();
}

// Of the keyboard style in which the number pad does everything.
CPaneWnd::HotKey CTickPaneWnd::OnHotKey(int key)
{
    if (!IsReady()) return HotKey::PassOn;
    const bool isAlone = shown_.size() == 1;
    // The short circuit matters: front() would be invalid while no view is shown.
    const bool isList = isAlone && !IsChartKind(shown_.front()->GetViewKind());
    const CommandId step = key == VK_PRIOR || key == VK_UP ? cmd::PreviousSymbol : cmd::NextSymbol;
    switch (key) {
    case VK_PRIOR:
    case VK_NEXT:
        // The paging and arrow keys complement each other. A lone list gets the paging keys for
        // itself and steps symbols by the arrows; in all other cases the paging keys step symbols.
        if (isList) return HotKey::PassOn;
        ExecuteCommand(step);
        break;
    case VK_UP:
    case VK_DOWN:
        // With several views the arrows are passed on. A lone chart takes them without stepping.
        if (!isAlone) return HotKey::PassOn;
        if (isList) ExecuteCommand(step);
        break;
    // The result is not used: the key counts as taken even if the code leads nowhere.
    case VK_END: HandleShortcut("/98"); break;
    case VK_HOME: HandleShortcut("/99"); break;
    // Posted, so the command runs after this handler has returned.
    case VK_INSERT: PostMessage(GetSafeHwnd(), WM_COMMAND(cmd::ShowInMyAnalysisPage)); break;
    case VK_MULTIPLY: StepView(1); break;
    case VK_ADD:
    case VK_SUBTRACT: return HotKey::Refused;
    default: return HotKey::PassOn;
    }
    return HotKey::Taken;
}

bool CTickPaneWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    for (const CTickChildWnd* const view : GetInputViews())
        SendMessage(view->GetSafeHwnd(), WM_VSCROLL(steps > 0 ? SB_PAGEUP : SB_PAGEDOWN, 0));
    return true;
}

// --- Typed codes

bool CTickPaneWnd::HandleShortcut(const CString& code)
{
    const std::optional<int> number = CFreqCodeMap(CodeFamily::Tick).Lookup(code);
    CMainFrame* const main = GetOwnerFrame(*this);
    // False means that the code was not recognised or the pane cannot act on it yet. Once it is
    // recognised the answer is true, even if a message has to say that the view is lacking.
    if (!number || !main || !IsReady()) return false;
    switch (*number) {
    case kPointerCode: main->ExecuteCommand(cmd::NoTool); break;
    case kInspectorCode: main->ExecuteCommand(cmd::Inspector); break;
    case kCompanyCode: OpenCompanyPage(); break;
    case kHongKongCode: OpenHongKongPage(); break;
    default:
        // A kind that the layout shows anyway needs no choosing and no message. Its test stands
        // first because ChooseView refuses kinds without a tab.
        if (!IsFixedKind(*number) && !ChooseView(*number)) ShowMessage(this, text::NoSuchView, MB_ICONINFORMATION);
    }
    return true;
}

void CTickPaneWnd::OpenCompanyPage()
{
    constexpr int kSymbolInformation = 8; // among the configuration's links
    if (!key_ || !key_->IsQuoteValid()) return;
    CMainFrame& main = *GetOwnerFrame(*this);
    CString pattern = main.GetFrameManager().GetMenuConfig().GetMenuUrlByType(kSymbolInformation);
    // All three values are passed as text, so number placeholders in the configured pattern become
    // text placeholders. The values fill them in order: symbol, type, subtype.
    pattern = Replace(pattern, "%d", "%s");
    const CString link = ExpandPlaceholders(FillLink(pattern,
                                                     {GetSymbolLinkText() + kTakesSymbol,
                                                      std::to_string(key_->GetSymbolType()),
                                                      std::to_string(key_->GetSubType())}));
    if (main.GetLinks().CanOpenLink(link)) main.GetLinks().PostLink(link);
    else ShowMessage(this, text::NoSuchView, MB_ICONINFORMATION);
}

void CTickPaneWnd::OpenHongKongPage()
{
    constexpr int kModule = 16;
    if (!key_ || !key_->IsQuoteValid()) return;
    CLinkOpener& links = GetOwnerFrame(*this)->GetLinks();
    const CString link = Format("module://%d?%s%s", kModule, GetSymbolLinkText(), kTakesSymbol);
    // The symbol must be a Hong Kong one and the link one that can be opened; if either fails, the
    // same message appears.
    if (IsHKStockType(key_->GetSymbolType(), key_->GetSubType()) && links.CanOpenLink(link)) links.PostLink(link);
    else ShowMessage(this, text::NoHongKongView, MB_ICONINFORMATION);
}

// --- Drawing tools

std::vector<CTickChildWnd*> CTickPaneWnd::GetCharts() const
{
    std::vector<CTickChildWnd*> charts;
    for (CTickChildWnd* const view : shown_) {
        // A view may name another window as its drawing surface, or none. The result holds those
        // surfaces, which need not be the entries of shown_.
        if (CTickChildWnd* const chart = view->GetToolView()) charts.push_back(chart);
    }
    return charts;
}

CTickChildWnd* CTickPaneWnd::GetActiveChild() const
{
    const std::vector<CTickChildWnd*> charts = GetCharts();
    // activeChild_ counts only while its chart is among those shown.
    if (std::ranges::count(charts, activeChild_.get()) > 0) return activeChild_.get();
    const auto target = std::ranges::find_if(charts, &CTickChildWnd::IsToolTarget);
    // Next comes the first chart that is a tool target, then the last one shown. With charts A, B
    // and C, of which B is a target, B is returned; without a target, C. Null means no charts.
    return target != charts.end() ? *target : charts.empty() ? nullptr : charts.back();
}

CToolWnd* CTickPaneWnd::GetToolWindow() const { return GetActiveChild(); }

void CTickPaneWnd::SetActiveChild(CTickChildWnd& view)
{
    // Nothing to do for the active chart if its drawing is on; if it is off, the code below
    // switches it on again.
    if (&view == activeChild_.get() && view.IsDrawingOn()) return;
    if (activeChild_ && activeChild_.get() != &view) {
        // The former chart gives up a running mouse action before its tools are switched off, so
        // that two charts do not draw at once.
        SendMessage(activeChild_->GetSafeHwnd(), WM_CANCELMODE());
        activeChild_->ActivateToolPane(false);
    }
    activeChild_ = &view;
    view.ActivateToolPane(true);
}

void CTickPaneWnd::OnToolState(int, bool on)
{
    if (!on) {
        if (activeChild_) activeChild_->OnInspectMode(false);
        return;
    }
    const std::vector<CTickChildWnd*> charts = GetCharts();
    // Without this test front() below would read an empty vector.
    if (charts.empty()) return;
    const bool isShown = std::ranges::count(charts, activeChild_.get()) > 0;
    // A shown active chart stays active, else the first one takes over. SetActiveChild has set
    // activeChild_ by the time the next line uses it.
    SetActiveChild(isShown ? *activeChild_ : *charts.front());
    activeChild_->OnInspectMode(true);
}
