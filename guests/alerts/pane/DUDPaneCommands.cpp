// What the customer can do with the pane for what happens now, and its menus.
#include "alerts/pane/DUDPaneWnd.h"

#include "alerts/touch/AppServices.h"
#include "draw/ListGridWnd.h"
#include "frame/MainFrame.h"
#include "resources/commands/Alerts.h"
#include "resources/commands/Panes.h"

namespace
{
// Indexed by a command's place in its range, in SetSpeed and HasSpeed alike, so the order has to
// match that of the menu's commands.
constexpr int kSpeeds[] = {CMarqueeData::kFast, CMarqueeData::kMedium, CMarqueeData::kSlow};
} // namespace

void DUDPaneWnd::HandleCommands()
{
    using Me = DUDPaneWnd;
    On(cmd::ShowPaneTitle, &Me::ToggleTitle).Checked([this] { return GetTSModeData().showTitle; });
    On(cmd::SetNowColumns, &Me::SetColumns)
        .When([this] { return GetTSModeData().ShowsTable(); })
        .Checked(&Me::HasColumns);
    On(cmd::SetNowSpeed, &Me::SetSpeed).When([this] { return GetTSModeData().ShowsTicker(); }).Checked(&Me::HasSpeed);
    // The condition also guards AddAllToList, which uses view_ without a test of its own.
    On(cmd::AddNowToList, &Me::AddAllToList).When([this] { return view_ && !view_->GetSymbols().empty(); });
}

// The view's table knows its columns.
std::vector<CCmdTarget*> DUDPaneWnd::GetSubTargets()
{
    // A cast of null gives null, so a pane without a view has no subtargets.
    if (auto* const view = dynamic_cast<CWnd*>(view_.get())) return {view};
    return {};
}

void DUDPaneWnd::OnKeyDown(Key key)
{
    // The first that takes the key ends the search: columns, then the view's scrolling, then the
    // base class.
    const bool isTaken = ShiftColumnsByKey(*this, key) || (view_ && view_->ScrollByKey(key));
    if (!isTaken) CNowPaneWnd::OnKeyDown(key);
}

void DUDPaneWnd::KeepFirstColumn(int column)
{
    GetTSModeData().firstCol = column;
    SetPageModified(PageChange::View);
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
    // Places count from 0, so place 2 means three tables. The raw value is compared, not the
    // clamped one: with a stored 9 the menu ticks five tables, and picking five still stores 5.
    if (GetTSModeData().column == place + 1) return;
    GetTSModeData().column = place + 1;
    SetPageModified(PageChange::Content);
    Rebuild();
}

void DUDPaneWnd::SetSpeed(int place)
{
    GetTSModeData().SetSpeed(kSpeeds[place]);
    // The running ticker takes the new speed at once, without the Rebuild that SetColumns needs.
    view_->SetSpeed(kSpeeds[place]);
    SetPageModified(PageChange::Content);
}

bool DUDPaneWnd::HasSpeed(int place) const { return GetTSModeData().GetSpeed() == kSpeeds[place]; }

void DUDPaneWnd::AddAllToList() { CAlertAppServices::Get().AddSymbol(*this, Join(view_->GetSymbols(), ",")); }

// What he lists here are alerts, so the page's symbol stays.
void DUDPaneWnd::PickMenuSymbol(const CString& symbol)
{
    if (GetTSModeData().ShowsAlerts()) GetOwnerFrame(*this)->SetMenuSymbol(symbol);
    else CNowPaneWnd::PickMenuSymbol(symbol);
}
