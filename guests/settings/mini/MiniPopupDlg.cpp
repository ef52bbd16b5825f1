/*
 * Shows one symbol in a floating window beside the window that asked for it, and fades while the
 * mouse is elsewhere. Show creates the window when needed, hands the symbol to the page and the
 * caption, and places it until the customer has moved it. The timer runs while the window is shown
 * and drives Fade. A click on the caption, told from a drag by the window's place, leaves the mini
 * mode and opens the symbol's page.
 */
#include "settings/mini/MiniPopupDlg.h"

#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "panes/PaneMessages.h"
#include "panes/PaneWnd.h"
#include "program/FrameMgr.h"
#include "program/MiniMode.h"
#include "resources/dialogs/Settings.h"
#include "symbols/SymbolResolution.h"
#include "ui/Screen.h"
#include "ui/Topmost.h"

namespace
{
constexpr int kStep = 50;   // milliseconds
constexpr int kMargin = 16; // to the edges of the monitor

CString GetCaption(const CString& symbol)
{
    // "2317.TW" gives "2317"; without a dot rfind gives npos and the code is the whole symbol.
    const CString name = GetSymbolName(symbol), code = symbol.substr(0, symbol.rfind('.'));
    return Format("%s(%s)", name.empty() ? symbol : name, code);
}
} // namespace

CMiniPopupDlg::CMiniPopupDlg() : CMiniWindow(dialog::MiniPopup::Id, "MINICHART", "CMiniZelkChartWnd")
{
    On(WM_SETSYMBOL, &CMiniPopupDlg::OnSetSymbol);
}

void CMiniPopupDlg::OnMove(CPoint at)
{
    // A place other than the one PlaceBeside chose means that the window was moved, and Show then
    // leaves it where it is.
    if (place_ && at != *place_) place_.reset();
}

void CMiniPopupDlg::Show(CWnd& beside, const CString& symbol, const CString& list)
{
    const bool isNew = !GetSafeHwnd();
    SetOwner(beside.GetParent());
    if (isNew && !CreateModeless()) return;
    beside_ = &beside;
    // Settled before OnSetSymbol and ShowWindow below, which change both things it asks about.
    const bool isNews = symbol != symbol_ || !IsWindowVisible(); // else it would cover the order of this symbol
    GetPage().ShowSymbol(symbol);
    OnSetSymbol(symbol);
    list_ = list;
    if (isNew || place_) PlaceBeside(beside.GetWindowRect());
    ShowWindow(true);
    if (isNews) BringWindowToTop();
}

// To its right or, where there is no room, to its left; never over it.
void CMiniPopupDlg::PlaceBeside(const CRect& window)
{
    const CRect room = MonitorFromRect(window).workArea.Inflate(-kMargin, -kMargin);
    const CSize size = GetWindowRect().Size();
    // With room to 1904, a window from 1400 to 1700 and a width of 300, the right side would end
    // at 2000, so it goes left, to 1100.
    const bool fitsRight = window.right + size.cx <= room.right;
    const int left = fitsRight ? window.right : std::max(window.left - size.cx, room.left);
    const int top = std::max(std::min(window.top, room.bottom - size.cy), room.top);
    // Set before the move, so that OnMove finds the same point and does not take it for the
    // customer's doing.
    place_ = CPoint{left, top};
    MoveWindow({left, top, left + size.cx, top + size.cy});
}

void CMiniPopupDlg::OnShowWindow(bool show)
{
    CMiniWindow::OnShowWindow(show);
    if (show) clock_.Start(kStep);
    else clock_.Stop();
}

void CMiniPopupDlg::SetFadeLevel(int maximum) { fade_.SetMaximum(maximum); }

void CMiniPopupDlg::Fade()
{
    const CPoint mouse = GetCursorPos();
    const bool isOverOwner = beside_ && beside_->IsWindowVisible() && beside_->GetWindowRect().Contains(mouse);
    const CFade::Mouse place = GetWindowRect().Contains(mouse) ? CFade::Mouse::Inside
                               : isOverOwner                   ? CFade::Mouse::OverOwner
                                                               : CFade::Mouse::Outside;
    // The window's opacity is set when the level has changed, not on each of the 20 ticks a
    // second.
    if (fade_.Step(place)) SetOpacity(*this, fade_.GetOpacity());
}

// Also when he has entered another one here.
bool CMiniPopupDlg::OnSetSymbol(const CString& symbol)
{
    symbol_ = symbol;
    SetWindowText(GetCaption(symbol));
    return true;
}

// --- Its caption

void CMiniPopupDlg::OnLButtonDown(Keys keys, CPoint at)
{
    pressed_ = GetWindowRect();
    CMiniWindow::OnLButtonDown(keys, at);
}

// Unless he has moved it.
void CMiniPopupDlg::OnLButtonUp(Keys keys, CPoint at)
{
    // Asked before the base class handles the release, which may end the capture. A drag leaves
    // the mouse on the caption too, so the window's place decides.
    const bool isClick = HasCapture() && GetCaptionRect().Contains(at) && GetWindowRect() == pressed_;
    CMiniWindow::OnLButtonUp(keys, at);
    if (isClick) OpenPage();
}

void CMiniPopupDlg::OpenPage() const
{
    const CString link = CPaneWnd::JoinSymbolText(symbol_, list_);
    // The main windows have to be back before one is asked for and brought forward.
    GetFrameMgr()->FindPart<CMiniMode>()->SetMiniModeState(MiniState::Normal);
    CMainFrame* const frame = GetFrameMgr()->GetActiveFrame();
    if (!frame) return;
    BringForward(*frame); // he may have left another window of it
    frame->GetLinks().OpenTypedLink(linktype::MyTrendPage, link);
}
