#include "settings/mini/MiniWindow.h"

#include "RvProxy/Reload.h"
#include "panes/PaneMessages.h"
#include "trade/mini/MiniTradeDlg.h"
#include "ui/Input.h"

CMiniWindow::CMiniWindow(DialogId id, const char* systemPage, const char* quoteClass)
    : COwnerDrawCaptionDlg(id), page_(systemPage, quoteClass)
{
    On(WM_QUICKORDER, &CMiniWindow::OnQuickOrder);
}

bool CMiniWindow::OnInitDialog()
{
    COwnerDrawCaptionDlg::OnInitDialog();
    if (page_.Create(*this, 1)) page_.MoveWindow(GetContentRect());
    return true;
}

void CMiniWindow::OnSize(CSize size)
{
    COwnerDrawCaptionDlg::OnSize(size);
    if (page_.GetSafeHwnd()) page_.MoveWindow(GetContentRect());
}

// The main window may have other colors by now.
void CMiniWindow::OnShowWindow(bool show)
{
    if (show) SendMessageToDescendants(GetSafeHwnd(), WM_COLORSCHANGED());
    page_.SetShown(show);
}

bool CMiniWindow::PreTranslateMessage(const Msg& msg)
{
    constexpr int kF5 = VK_F1 + 4;
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed || std::get<0>(*pressed).code != kF5) return COwnerDrawCaptionDlg::PreTranslateMessage(msg);
    SendMessageToDescendants(GetSafeHwnd(), WM_RELOAD());
    RvReloadQuotes();
    return true;
}

bool CMiniWindow::TakeOrder(COrder order) { return CMiniTradeDlg::FillInFront(*this, order); }
