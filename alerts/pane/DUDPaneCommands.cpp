// What the customer can do with the pane for what happens now, and its menus.
#include "alerts/pane/DUDPaneWnd.h"

#include "alerts/touch/AppServices.h"
#include "frame/MainFrame.h"
#include "kyStock/StockAttr.h"
#include "kyUtil/DialogGuard.h"
#include "menus/SymbolMenu.h"
#include "resources/commands/Alerts.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/menus/Realtime.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"

namespace
{
// The place of a speed command, 0 to 2, is an index into this array, so the commands must keep the
// same order and number.
constexpr int kSpeeds[] = {CMarqueeData::kFast, CMarqueeData::kMedium, CMarqueeData::kSlow};

// Nothing moves under an open menu.
class CFreezer
{
public:
    // SetFrozen hands back the earlier state, which is kept so that a view already frozen stays
    // frozen afterwards. A missing view counts as not frozen.
    explicit CFreezer(ITSPaneView* view, CWnd& pane) : view_(view), pane_(&pane), before_(view && view->SetFrozen(true))
    {
    }
    ~CFreezer()
    {
        // The pane can go while the menu is open. It owns the view, so it is asked for first,
        // before the bare view pointer is used.
        if (pane_ && pane_->GetSafeHwnd() && view_) view_->SetFrozen(before_);
    }
    CFreezer(const CFreezer&) = delete;
    CFreezer& operator=(const CFreezer&) = delete;

private:
    ITSPaneView* const view_;
    const WndPtr<CWnd> pane_;
    const bool before_;
};
} // namespace

void DUDPaneWnd::HandleCommands()
{
    using Me = DUDPaneWnd;
    On(cmd::ShowPaneTitle, &Me::ToggleTitle).Checked([this] { return GetTSModeData().showTitle; });
    On(cmd::SetNowColumns, &Me::SetColumns)
        .When([this] { return GetTSModeData().ShowsTable(); })
        .Checked(&Me::HasColumns);
    On(cmd::SetNowSpeed, &Me::SetSpeed)
        .When([this] { return GetTSModeData().ShowsTicker(); })
        .Checked(&Me::HasSpeed);
    On(cmd::AddMenuSymbolToList, &Me::AddSymbolToList);
    // AddAllToList uses the view without a test of its own and relies on this condition.
    On(cmd::AddNowToList, &Me::AddAllToList).When([this] { return view_ && !view_->GetSymbols().empty(); });
}

void DUDPaneWnd::ToggleTitle()
{
    bool& shown = GetTSModeData().showTitle;
    shown = !shown;
    SetPageModified(PageChange::Content);
    Layout();
}

void DUDPaneWnd::SetColumns(int place)
{
    // Places count from 0 and columns from 1: place 1 is stored as 2. Choosing the present number
    // again neither marks the page as changed nor rebuilds the view.
    if (GetTSModeData().column == place + 1) return;
    GetTSModeData().column = place + 1;
    SetPageModified(PageChange::Content);
    Rebuild();
}

void DUDPaneWnd::SetSpeed(int place)
{
    GetTSModeData().SetSpeed(kSpeeds[place]);
    // The running ticker is told directly, so it needs no Rebuild.
    view_->SetSpeed(kSpeeds[place]);
    SetPageModified(PageChange::Content);
}

bool DUDPaneWnd::HasSpeed(int place) const { return GetTSModeData().GetSpeed() == kSpeeds[place]; }

void DUDPaneWnd::AddSymbolToList()
{
    // The guard lives to the end of the method and so covers the whole time that the dialog is up.
    CSingleDBChecker guard;
    if (!menuSymbol_.empty() && guard.Check(this))
        GetStockMgr()->GetSymbolListMgr()->DoSymbolAddUI(this, menuSymbol_, GetTSModeData().listID.GetID());
}

void DUDPaneWnd::AddAllToList()
{
    CAlertAppServices::Get().AddSymbol(*this, Join(view_->GetSymbols(), ","));
}

void DUDPaneWnd::ShowPaneMenu(CPoint onScreen)
{
    if (!IsReady()) return;
    const CFreezer freezer(view_.get(), *this);
    ShowContextMenu(CMenu(menu::NowPane), onScreen);
}

// The pages about the symbol are the main window's, and so are their commands.
void DUDPaneWnd::ShowSymbolMenu(const CString& symbol, CPoint onScreen)
{
    CMainFrame* const frame = GetOwnerFrame(*this);
    if (!frame || symbol.empty() || !IsReady()) return;
    // Activating the frame and selecting the symbol can run other code that closes the pane, so
    // self is asked again before any member is used.
    const WndPtr<DUDPaneWnd> self(this);
    ActivateFrame();
    menuSymbol_ = symbol;
    if (GetTSModeData().ShowsAlerts()) frame->SetMenuSymbol(symbol);
    else SelectSymbol(symbol, GetTSModeData().GetListID());
    if (!self || !IsReady()) return;
    CMenu menu = frame->GetSymbolMenu().CreateSymbolMenuForStock(CStaticKey(symbol));
    menu.AppendSeparator();
    menu.Append(text::AddToList, cmd::AddMenuSymbolToList);
    AppendAlertMenu(menu);

    std::optional<CommandId> chosen;
    {
        // The inner block ends the freeze before the chosen command runs.
        const CFreezer freezer(view_.get(), *this);
        chosen = menu.ChooseFromPopupMenu(onScreen, *frame);
    }
    if (!chosen || !self || !IsReady()) return;
    // Adding to the list is the pane's own command. Whatever else the menu offers goes to the main
    // window.
    if (chosen->value == cmd::AddMenuSymbolToList.value) AddSymbolToList();
    else frame->ExecuteCommand(*chosen);
}
