// What the customer does with the signal pane.
#include "alerts/signals/SignalPaneWnd.h"

#include "panes/Turning.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Signals.h"

// Called once from the constructor, before the list and the ticker exist. It merely connects
// notifications and commands with their handlers.
void CSignalPaneWnd::HandleCommands()
{
    using Me = CSignalPaneWnd;
    using Page = CListGridWnd::Page;
    On(CSignalTabCtrl::kId, KTN_SELCHANGE, &Me::OnTab);
    On(CSignalTabCtrl::kId, KTN_ROTATE, &Me::OnRotate);
    On(CTableSides::kScrollBar, WM_VSCROLL, &Me::OnVScroll);
    On(CSignalListWnd::kId, LGN_COLUMNRESIZED, &Me::OnColumnResized);
    On(CSignalListWnd::kId, LGN_BORDERDBLCLK, &Me::FitColumn);
    // The speed belongs to the ticker, so the command is off while the list is shown; fitting
    // columns is the reverse case.
    On(cmd::SetSignalSpeed, &Me::SetSpeed)
        .When([this] { return !GetSignalModeData().ShowsList(); })
        .Checked(&Me::HasSpeed);
    On(cmd::ShowNewestSignal, [this] { ScrollTo(0); });
    On(cmd::FitColumns, &Me::FitColumns).When([this] { return GetSignalModeData().ShowsList(); });
    On(cmd::SignalSettings, [this] { ExecuteCommand(cmd::PaneSettings); }).When(&Me::CanEditSettings);
    On(cmd::ShiftColumnsLeft, [this] { ScrollColumns(Page::Left); });
    On(cmd::ShiftColumnsRight, [this] { ScrollColumns(Page::Right); });
}

// --- Tabs

void CSignalPaneWnd::OnTab(int tab)
{
    // The tab comes first, since the columns and their widths are kept for the selected one.
    // Layout comes last because the header, and with it the room for the list, depends on the tab.
    signals_.SelectTab(tab);
    list_->SetColumns();
    list_->ScrollTo(0);
    ShowSignals();
    Layout();
}

void CSignalPaneWnd::OnRotate(bool rotates)
{
    GetSignalModeData().rotate = rotates;
    SetPageModified(PageChange::Content);
    StartRotation();
}

void CSignalPaneWnd::StartRotation()
{
    // A ticker has no tabs to turn, so the timer runs for the list alone. The setting is in
    // seconds and the timer takes milliseconds: 5 becomes 5000.
    const CSignalModeData& settings = GetSignalModeData();
    if (settings.ShowsList() && settings.rotate) rotation_.Start(settings.cycleTime * 1000);
    else rotation_.Stop();
}

// The conditions one by one; the tab for all of them is left out.
void CSignalPaneWnd::ShowNextTab()
{
    if (!IsShown() || !MayChangeByItself(*this) || tabs_.GetTabCount() < 2) return;
    // Tab 0 shows all conditions together, so the larger of the result and 1 is taken. With four
    // tabs, 3 leads to (3 + 1) % 4 = 0 and thus to 1. The notification lets OnTab do the rest, as
    // after a click.
    tabs_.SetCurSel(std::max((tabs_.GetCurSel() + 1) % tabs_.GetTabCount(), 1), CKYTabCtrl::Notify::Yes);
}

// --- Rows

void CSignalPaneWnd::ScrollTo(int row)
{
    list_->ScrollTo(row);
    // The top row is read back from the list instead of using the one asked for, so the scroll bar
    // follows where the list really stands.
    sides_.ShowPosition(*list_, list_->GetSignalCount(), list_->GetTopRow());
}

bool CSignalPaneWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    // One turn moves by the visible rows, whatever the number of steps; just their sign counts.
    ScrollTo(list_->GetTopRow() + (steps > 0 ? -1 : 1) * list_->GetVisibleRowCount());
    return true;
}

bool CSignalPaneWnd::WantsKeyMessage(const Msg& msg) const
{
    // Other messages than WM_CHAR give null here and an empty letter, which matches neither key
    // below.
    const auto* const typed = msg.Get(WM_CHAR);
    const CString letter = typed ? std::get<CString>(*typed) : CString();
    return letter == " " || letter == "\b" || CNowPaneWnd::WantsKeyMessage(msg);
}

void CSignalPaneWnd::OnKeyDown(Key key)
{
    const int tabs = tabs_.GetTabCount();
    const auto turn = [&](int step) {
        // Adding the count keeps the remainder from being negative: from tab 0 of 4, a step of -1
        // gives (0 - 1 + 4) % 4 = 3. Unlike the rotation, the keys also stop at tab 0.
        if (tabs > 1) tabs_.SetCurSel((tabs_.GetCurSel() + step + tabs) % tabs, CKYTabCtrl::Notify::Yes);
    };
    // Keys that name a row are taken first; the switch sees what is left.
    if (const std::optional<int> row = sides_.GetRowByKey(key)) return ScrollTo(*row);
    switch (key.code) {
    case VK_BACK: return turn(-1);
    case VK_SPACE: return turn(1);
    case VK_LEFT: return ScrollColumns(CListGridWnd::Page::Left);
    case VK_RIGHT: return ScrollColumns(CListGridWnd::Page::Right);
    default: return CNowPaneWnd::OnKeyDown(key);
    }
}

// --- Columns. Each tab has its own.

void CSignalPaneWnd::ScrollColumns(CListGridWnd::Page page)
{
    // If the columns did not move there is nothing to keep, and the page isn't marked as changed.
    if (!list_->ScrollColumns(page)) return;
    GetSignalModeData().SetStartColumn(signals_.GetTab(), list_->GetFirstScrollColumn());
    SetPageModified(PageChange::View);
}

void CSignalPaneWnd::OnColumnResized(int column, int width)
{
    // The list takes the new width first, so that reading back all its columns yields a complete
    // set for this tab. FollowColumns then sets the columns again.
    list_->SetColumnWidth(column, width);
    std::vector<int> widths;
    for (int each = 0; each < list_->GetColumnCount(); ++each)
        widths.push_back(list_->GetColumn(each).width);
    GetSignalModeData().SetColumnWidths(signals_.GetTab(), std::move(widths));
    FollowColumns();
}

void CSignalPaneWnd::FitColumn(int column)
{
    list_->FitColumn(column);
    // Takes the same way as a resize by hand, so the fitted width is stored too.
    OnColumnResized(column, list_->GetColumn(column).width);
}

void CSignalPaneWnd::FitColumns()
{
    // Empty widths drop what was stored for this tab; other tabs keep theirs.
    GetSignalModeData().SetColumnWidths(signals_.GetTab(), {});
    FollowColumns();
}

void CSignalPaneWnd::FollowColumns()
{
    list_->SetColumns();
    SetPageModified(PageChange::Content);
    Layout();
}

void CSignalPaneWnd::SetSpeed(int place)
{
    // Choosing the present speed again must not mark the page as changed.
    if (HasSpeed(place)) return;
    GetSignalModeData().speed = CSignalModeData::kFast + place;
    ticker_->ApplySpeed();
    SetPageModified(PageChange::Content);
}
