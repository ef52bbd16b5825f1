#include "kyUI/HtmlMessage.h"

#include "browser/WebEngine.h"
#include "resources/dialogs/Program.h"

void CHtmlMessageWnd::CText::OnLink(const CString& address) { GetWebTrust().openOutside(address); }

bool CHtmlMessageWnd::Create(CWnd& parent, int id, const CRect& rect)
{
    return CWnd::Create({.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE});
}

bool CHtmlMessageWnd::OnCreate()
{
    if (!text_.Create({.parent = this, .id = 1, .style = WS_CHILD}) || !page_.Create(*this, 2)) return false;
    SetHtmlText({});
    OnSize({});
    return true;
}

void CHtmlMessageWnd::OnSize(CSize)
{
    text_.MoveWindow(GetClientRect());
    page_.MoveWindow(GetClientRect());
}

void CHtmlMessageWnd::SetHtmlText(const CString& html)
{
    page_.Navigate("about:blank");
    page_.ShowWindow(false);
    text_.SetHtml(html);
    text_.ShowWindow(true);
}

void CHtmlMessageWnd::SetHtmlUrl(const CString& address)
{
    text_.SetHtml({});
    text_.ShowWindow(false);
    page_.ShowWindow(true);
    page_.Navigate(address);
}

void CHtmlMessageWnd::SetScroll(bool show)
{
    text_.ShowScrollBars(show);
    page_.SetScroll(show);
}

CHtmlMsgDlg::CHtmlMsgDlg(CWnd* owner, Content message)
    : CXTResizeDialog(dialog::HtmlMessage::Id, owner), message_(std::move(message))
{
}

bool CHtmlMsgDlg::OnInitDialog()
{
    constexpr int kBodyId = 235;
    body_.Create(*this, kBodyId);
    if (!message_.title.empty()) SetWindowText(message_.title);
    if (message_.closeText) {
        GetDlgItem(dialog::HtmlMessage::Yes)->SetWindowText(*message_.closeText);
        GetDlgItem(dialog::HtmlMessage::No)->ShowWindow(false);
    }
    if (const auto [width, height] = message_.size; width > 0 && height > 0)
        MoveWindow(CRect{0, 0, width, height}.Offset(GetWindowRect().CenterPoint() - CPoint{width / 2, height / 2}));
    OnSize(GetClientRect().Size());
    if (!message_.html.empty() || message_.address.empty()) body_.SetHtmlText(message_.html);
    else body_.SetHtmlUrl(message_.address);
    if (message_.bringsToTop) BringWindowToTop();
    return true;
}

void CHtmlMsgDlg::OnSize(CSize size)
{
    constexpr int kMargin = 6, kBelowButtons = 8, kFromMiddle = 12, kFromRight = 18;
    if (!body_.GetSafeHwnd()) return;
    CButton& yes = *GetDlgItem(dialog::HtmlMessage::Yes);
    const CRect button = yes.GetClientRect().Offset({0, size.cy - yes.GetClientRect().Height() - kBelowButtons});
    const int yesRight = message_.closeText ? size.cx - kFromRight : size.cx / 2 - kFromMiddle;
    yes.MoveWindow(button.Offset({yesRight - button.Width(), 0}));
    GetDlgItem(dialog::HtmlMessage::No)->MoveWindow(button.Offset({size.cx / 2 + kFromMiddle, 0}));
    body_.MoveWindow({kMargin, kMargin, size.cx - kMargin, button.top - kMargin});
}
