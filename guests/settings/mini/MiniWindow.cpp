/*
 * Keeps one page as large as the window's content, passes changes of colour and visibility on to
 * it, and looks for the reload key before the dialog handles a message. Orders from the page end
 * in TakeOrder, which fills the order window in front.
 */
#include "settings/mini/MiniWindow.h"

#include "panes/PaneMessages.h"
#include "trade/mini/MiniTradeDlg.h"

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
    // A size can arrive before OnInitDialog has created the page.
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
    return ReloadByKey(*this, msg) || COwnerDrawCaptionDlg::PreTranslateMessage(msg);
}

bool CMiniWindow::TakeOrder(COrder order) { return CMiniTradeDlg::FillInFront(*this, order); }
