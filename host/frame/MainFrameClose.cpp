// The end of a main window.
#include "frame/MainFrame.h"
#include "frame/StartPages.h"
#include "menus/RecentPageList.h"
#include "pages/View.h"
#include "printing/ViewPrinting.h"
#include "program/FrameMgr.h"
#include "program/NoticeDialogs.h"
#include "program/TradingWnd.h"
#include "resources/dialogs/Program.h"
#include "resources/texts/Frame.h"
#include "services/KywMgr.h"
#include "ui/MessageBox.h"
#include "ui/Screen.h"

namespace
{
constexpr const char* kLastMonitor = "LastMonitor";
constexpr const char* kLastPlace = "LastPlace";

// With several main windows: this one, or all?
class CCloseChoiceDlg : public CDialog
{
    using Item = dialog::CloseChoice;

public:
    explicit CCloseChoiceDlg(CWnd* owner) : CDialog(Item::Id, owner) {}
    bool ClosesAll() const { return choice_ == 1; }

protected:
    void DoDataExchange(CDataExchange& dx) override { dx(Item::ThisProgram, choice_); }

private:
    int choice_ = 0;
};

// The brokerage's message asks the same, but has no room for what he would lose. Who has chosen the end in a dialog is
// asked again only about that.
bool ConfirmEnd(CMainFrame& frame, bool hasChosen)
{
    const HtmlTextMessage message = DealMgr()->GetHtmlTextMessage("ExitMessage");
    const bool isAsked = !DescribeLosses().empty() || (message.IsEmpty() && !hasChosen);
    if (isAsked && !ConfirmLeaving(&frame, text::ConfirmExitOf, MB_YESNO | MB_ICONQUESTION)) return false;
    if (message.IsEmpty()) return true;
    CExitMessageDlg dialog(&frame, message);
    return GetFrameMgr()->DoModalDialog(dialog) == DialogResult::Ok;
}
} // namespace

void CMainFrame::OnClose()
{
    if (manager_.IsClosingAll()) return DestroyWindow();
    if (GetPrintPreview()) return GetActivePageView()->GetPrinting().EndPreview();
    const Leaving leaving = ConfirmExit();
    if (leaving == Leaving::ThisWindow && SaveAllModified()) DestroyWindow();
    if (leaving == Leaving::Program && manager_.SaveAllModified()) manager_.CloseAllMainFrames();
}

CMainFrame::Leaving CMainFrame::ConfirmExit()
{
    if (manager_.GetMainFrameCount() == 1) return ConfirmEnd(*this, false) ? Leaving::Program : Leaving::Not;
    if (manager_.ShowWaitingDialog()) return Leaving::Not;
    CCloseChoiceDlg dialog(this);
    if (manager_.DoModalDialog(dialog) != DialogResult::Ok) return Leaving::Not;
    if (!dialog.ClosesAll()) return Leaving::ThisWindow;
    const bool isBusy = manager_.ShowWaitingDialog(); // with one that he has opened meanwhile
    return !isBusy && ConfirmEnd(*this, true) ? Leaving::Program : Leaving::Not;
}

void CMainFrame::OnDestroy()
{
    GetServices()->GetStocks().RemoveNotifyWnd(GetSafeHwnd());
    if (hasSession_) EndSession();
    else startPages_->SaveLastPages();
    for (const auto& part : guestParts_)
        part->OnFrameDestroy();
    SavePlace();
    CMDIFrameWnd::OnDestroy();
    manager_.RemoveMainFrame(*this);
}

// The window is there before anybody logs in, so its place is the same for all customers.
std::optional<CRect> CMainFrame::GetLastMonitorRect() const
{
    const std::vector<Monitor> monitors = GetMonitors();
    const int last = GetSettingsOf({}).GetInt(kLastMonitor, -1);
    return last >= 0 && last < std::ssize(monitors) ? std::optional(monitors[last].workArea) : std::nullopt;
}

// Where he can still take hold of its caption.
std::optional<CRect> CMainFrame::GetLastPlace() const
{
    const std::vector<CString> stored = Split(GetSettingsOf({}).GetText(kLastPlace), " ");
    if (stored.size() != 4) return {};
    const CRect place{ToInt(stored[0]), ToInt(stored[1]), ToInt(stored[2]), ToInt(stored[3])};
    const CPoint caption{place.CenterPoint().x, place.top};
    return MonitorFromRect(place).workArea.Contains(caption) ? std::optional(place) : std::nullopt;
}

// What is on a monitor that is missing today is remembered for the day when that is back. Minimised or over the whole
// screen, it comes back to where it was before.
void CMainFrame::SavePlace() const
{
    const auto [state, place] = GetWindowPlacement();
    CSettingsKey settings = GetSettingsOf({});
    if (state == ShowState::Normal)
        settings.Set(kLastPlace, Format("%d %d %d %d", place.left, place.top, place.right, place.bottom));
    else if (state == ShowState::Maximized && GetLastPlace()) settings.DeleteValue(kLastPlace);
    const std::vector<Monitor> monitors = GetMonitors();
    if (monitors.size() < 2) return;
    const auto found = std::ranges::find(monitors, MonitorFromRect(GetWindowRect()).rect, &Monitor::rect);
    settings.Set(kLastMonitor, static_cast<int>(found - monitors.begin()));
}
