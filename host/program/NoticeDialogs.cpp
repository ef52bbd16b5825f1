/*
 * Builds three dialogs: one that asks before leaving, one that shows a message at the start and
 * one that lists remarks on exchanges. The first two share the helpers above them, which put an
 * HTML body over the buttons, fill it and give the window the size the message asks for. The list
 * gathers its rows in the constructor, so HasRows can be asked before there is a window.
 */
#include "program/NoticeDialogs.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "resources/dialogs/Program.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Login.h"
#include "ui/Font.h"
#include "ui/Lists.h"

namespace
{
constexpr int kBody = 235;

// Above a row of buttons.
bool CreateBody(CDialog& dialog, CHtmlMessageWnd& body, const CWnd& button)
{
    // The body ends 7 above the button, whose screen position is first turned into client
    // coordinates: a button at y 200 gives a bottom of 193. The button must therefore be in its
    // final place when this runs.
    constexpr int kMargin = 7;
    const CPoint corner = button.GetWindowRect().TopLeft();
    const int bottom = dialog.ScreenToClient(corner).y - kMargin;
    return body.Create(dialog, kBody, {kMargin, kMargin, dialog.GetClientRect().right - kMargin, bottom});
}

void ShowInBody(CHtmlMessageWnd& body, const HtmlTextMessage& message)
{
    // Text that came with the message wins; its address is used only when there is none.
    if (message.html.empty()) body.SetHtmlUrl(message.url);
    else body.SetHtmlText(message.html);
}

void Resize(CDialog& dialog, CPoint corner, CSize size)
{
    const CRect place = dialog.GetWindowRect();
    // A size with a side of zero or less counts as none: the window keeps its own and only moves.
    if (size.cx <= 0 || size.cy <= 0) size = {place.Width(), place.Height()};
    dialog.MoveWindow({corner.x, corner.y, corner.x + size.cx, corner.y + size.cy});
}
} // namespace

CExitMessageDlg::CExitMessageDlg(CWnd* owner, HtmlTextMessage message)
    : CXTResizeDialog(dialog::ExitMessage::Id, owner), message_(std::move(message))
{
}

bool CExitMessageDlg::OnInitDialog()
{
    using Control = dialog::ExitMessage;
    SetWindowText(text::ApplicationTitle);
    if (!CreateBody(*this, body_, *GetDlgItem(Control::Yes))) return true;
    GetDlgItem(Control::Question)->SetFont(CFont({.height = -15}));
    // The controls are registered at the template's size, before the window takes the message's
    // size, so that they follow that change.
    SetResize(kWhole, {kBody});
    SetResize(kBottomRight, {Control::Question.value, Control::Yes.value, Control::No.value});
    if (const CSize size = message_.size; size.cx > 0 && size.cy > 0) {
        // The middle of the window stays where it was: with the center at x 500 and a width of
        // 400, the left edge goes to 300.
        const CPoint center = GetWindowRect().CenterPoint();
        Resize(*this, {center.x - size.cx / 2, center.y - size.cy / 2}, size);
    }
    ShowInBody(body_, message_);
    GetDlgItem(Control::Yes)->SetFocus();
    // False tells the dialog manager to leave the focus on Yes, where it was just set.
    return false;
}

CStartMessageDlg::CStartMessageDlg(CWnd* owner, HtmlTextMessage message, const CString& title)
    : CXTResizeDialog(dialog::StartMessage::Id, owner), message_(std::move(message)), title_(title)
{
}

bool CStartMessageDlg::OnInitDialog()
{
    using Control = dialog::StartMessage;
    if (!title_.empty()) SetWindowText(title_);
    if (!CreateBody(*this, body_, *GetDlgItem(Control::Close))) return true;
    SetResize(kWhole, {kBody});
    SetResize(kBottomRight, {Control::Close.value});
    // Opens at the parent's upper left corner, or at that of the screen without a parent.
    Resize(*this, GetParent() ? GetParent()->GetWindowRect().TopLeft() : CPoint(), message_.size);
    ShowInBody(body_, message_);
    return true;
}

CExchQuoteInfoDlg::CExchQuoteInfoDlg(CWnd* owner) : CXTResizeDialog(dialog::ExchangeInfo::Id, owner)
{
    constexpr int kDelayed = 99;
    const std::vector<RightsRecord> rights = KYSGetLoginInfoAuth(RightsKind::Exchanges);
    for (const auto& exchange : RvGetExch()) {
        // An exchange gets a row only if a right with its id carries a title, which becomes the
        // remark.
        const auto found = std::ranges::find_if(rights, [&exchange](const RightsRecord& right) {
            return ToInt(right.id) == exchange.id && !right.exchangeTitle.empty();
        });
        if (found == rights.end()) continue;
        rows_.emplace_back(exchange.id == kExchSZ ? CString(text::ShenzhenStocks) : CString(exchange.name),
                           found->exchangeTitle);
    }
    const auto isDelayed = [](const RightsRecord& right) {
        return ToInt(right.id) == kExchSZ && ToInt(right.substitute) == kDelayed;
    };
    // However many rights match, this adds a single row.
    if (std::ranges::any_of(rights, isDelayed)) rows_.emplace_back(text::ShenzhenStocks, text::ShenzhenDelayed);
}

bool CExchQuoteInfoDlg::OnInitDialog()
{
    using Control = dialog::ExchangeInfo;
    SetResize(kWhole, {Control::Exchanges.value});
    SetResize(kBottomRight, {Control::Ok.value});
    GetDlgItem(Control::Explanation)
        ->SetWindowText(CString(text::DelayedQuotes1) + "\n" + CString(text::DelayedQuotes2));
    CListCtrl& list = *GetDlgItem(Control::Exchanges);
    list.InsertColumn(0, text::Exchange, 170);
    list.InsertColumn(1, text::Remark, 200);
    // InsertItem returns the index of the new row, which the remark in column 1 needs.
    for (const auto& [exchange, remark] : rows_)
        list.SetItemText(list.InsertItem(list.GetItemCount(), exchange), 1, remark);
    return true;
}
