/*
 * Turns events of the program into popups and handles the clicks on them. Each Show decides
 * whether the customer should see the event, builds a popup and keeps it in a slot, so that a
 * newer one of its kind replaces it or takes in its text. The text goes into an edit, which needs
 * the popup's window and is therefore added after CPopup::Show. OnPopupNotify gets the clicks back
 * and finds the link of a popup in addresses_.
 */
#include "program/Notices.h"

#include "KYSProxy/KYSProxy.h"
#include "bars/MainStatusBar.h"
#include "base/LoginInfo.h"
#include "base/SysParam.h"
#include "base/WebSettings.h"
#include "frame/MainFrame.h"
#include "kyUI/SmallEdits.h"
#include "program/Browser.h"
#include "program/FrameMgr.h"
#include "program/NoticeFrame.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Notices.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Login.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "ui/DC.h"
#include "ui/Topmost.h"

namespace
{
constexpr COLORREF kTitle = RGB(0, 61, 178);
constexpr COLORREF kKind = RGB(178, 61, 0);
constexpr COLORREF kAlarm = RGB(255, 0, 0);
constexpr COLORREF kRim = RGB(192, 225, 255);
constexpr COLORREF kPanel = RGB(225, 232, 255);
constexpr COLORREF kNoticeText = RGB(250, 250, 190);
constexpr COLORREF kWarningPanel = RGB(255, 255, 211);
constexpr COLORREF kPanelBorder = RGB(64, 64, 64);
constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS;

constexpr int kNoticeDuration = 15'000;

// A link to the product's page, where there is one.
PopupItem MakeTitle(const CRect& rect)
{
    // Without a page the title has the id 0, which OnPopupNotify does not take for a command.
    const bool isLink = !GetWebSetting(WebSetting::ProductPage).empty();
    return {.rect = rect,
            .text = text::ApplicationTitle,
            .id = isLink ? cmd::OpenProductPage.value : 0,
            .isLink = isLink,
            .bold = true,
            .color = kTitle};
}

PopupItem MakeCloseButton(CPoint at)
{
    constexpr int kSize = 16;
    return {.rect = {at.x, at.y, at.x + kSize, at.y + kSize},
            .picture = CBitmap(icon::CloseNotice),
            .id = cmd::CloseNotice.value};
}

// A panel below a line for the heading.
std::unique_ptr<CPopup> MakeFramedPopup(CSize size, COLORREF panel)
{
    auto popup = std::make_unique<CPopup>(size);
    popup->Add({.rect = {0, 0, size.cx, size.cy}, .background = kRim, .border = COLORREF()});
    popup->Add({.rect = {5, 25, size.cx - 5, size.cy - 5}, .background = panel, .border = kPanelBorder});
    popup->Add(MakeCloseButton({size.cx - 20, 5}));
    return popup;
}

std::unique_ptr<CPopup> MakeMessagePopup(const PushedMessage& message, const CString& when)
{
    // The panel stays free from y 70 down to 232, where ShowMessage puts the text.
    std::unique_ptr<CPopup> popup = MakeFramedPopup({320, 240}, kPanel);
    const CString heading = Format("%s [%s] %s", CString(text::SystemNotice), message.source, when);
    popup->Add({.rect = {8, 1, 296, 25}, .text = heading, .bold = true, .color = kAlarm, .align = kLine});
    popup->Add(MakeTitle({12, 28, 130, 46}));
    popup->Add({.rect = {12, 48, 308, 68}, .text = message.title, .bold = true, .align = kLine});
    if (!message.address.empty()) {
        popup->Add({.rect = {220, 28, 308, 46},
                    .text = text::More,
                    .id = cmd::OpenNoticeAddress.value,
                    .isLink = true,
                    .color = kTitle,
                    .align = DT_RIGHT});
    }
    return popup;
}

CFont GetTextFont() { return CFont({.height = -16}); } // to be read from afar

// In the edit, whose lines lie further apart than drawn ones.
int MeasureText(const CString& text, int width)
{
    constexpr int kMargin = 8, kEditLine = 24;
    CMemDC dc({1, 1});
    const CDCFontSelector font(dc, GetTextFont());
    const CRect room{0, 0, width - 2 * kMargin, 0};
    // Measures the drawn height and scales it to the line height of the edit, then adds both
    // margins. If a drawn line is 20 high, three lines give 60 * 24 / 20 = 72, and 88 with the
    // margins. Multiplying first keeps the integer division from losing much. DT_CALCRECT draws
    // nothing, so a bitmap of one pixel will do.
    const int height = dc.DrawText(text, room, DT_WORDBREAK | DT_NOPREFIX | DT_CALCRECT).Height();
    return height * kEditLine / GetTextMetrics(GetTextFont()).height + 2 * kMargin;
}

// Long texts can be scrolled.
void AddText(CPopup& shown, const CRect& rect, const CString& text, COLORREF ground = RGB(255, 255, 255))
{
    auto edit = std::make_unique<CPopupEdit>();
    // If the edit can't be made, the popup stays without its text.
    if (!edit->Create(shown, 1, rect)) return;
    edit->SetFont(GetTextFont());
    edit->SetBkColor(ground);
    edit->SetWindowText(text);
    GiveToWindow(std::move(edit)).ShowWindow(true);
}

CString WithTime(const CString& text) { return CTime::GetCurrentTime().Format("%H:%M:%S ") + text; }

CMainFrame* FindFrameInSight(const CFrameMgr& frames)
{
    for (int index = 0; CMainFrame* const frame = frames.GetMainFrame(index); ++index) {
        // A minimized window still counts as visible for Windows, so its state is asked
        // separately.
        const bool isMinimized = frame->GetWindowPlacement().state == ShowState::Minimized;
        if (frame->IsWindowVisible() && frame->IsWindowEnabled() && !isMinimized) return frame;
    }
    return nullptr;
}
} // namespace

bool CNotices::IsSuppressed() const
{
    // One frame in full screen without a toolbar is enough to hold notices back. The index runs
    // until GetMainFrame returns null.
    for (int index = 0; CMainFrame* const frame = owner_.GetMainFrame(index); ++index)
        if (frame->IsFullScreenNoToolbar()) return true;
    return false;
}

void CNotices::Show(const LogoutNotice& notice)
{
    if (!GetLoginInfo().showNotices || IsSuppressed()) return;
    ShowNotice(notices_[text::SystemLogout.value],
               {text::SystemLogout, notice.reason, text::LoginHere, cmd::LoginFromNotice});
}

void CNotices::Show(const PlainNotice& notice)
{
    // An answer comes even if he has turned notices off or works in full screen; other plain
    // notices respect both. The text id of the kind is the key, so a new notice replaces the one
    // of its own kind only.
    if (notice.isAnswer || (GetLoginInfo().showNotices && !IsSuppressed()))
        ShowNotice(notices_[notice.kind.value], {notice.kind, notice.text, {0}, {0}, kNoticeDuration});
}

void CNotices::Withdraw(TextId kind)
{
    if (const WndPtr<CPopup>& shown = notices_[kind.value]) shown->DestroyWindow();
}

void CNotices::Show(const SystemNotice& notice)
{
    if (!GetLoginInfo().showNotices || IsSuppressed()) return;
    ShowNotice(
        messages_,
        {text::SystemNotice, notice.text, notice.address.empty() ? TextId{0} : text::MoreHere, cmd::OpenNoticeAddress});
    // Both values belong to the new popup, and messages_ points to it only after ShowNotice.
    // OnPopupNotify uses newestMessage_ to confirm and the address to open the link.
    newestMessage_ = notice.newest;
    addresses_[messages_.get()] = notice.address;
}

void CNotices::ShowUpdateNotice(const CString& version, const CString& text, TextId link, CommandId command)
{
    if (GetLoginInfo().showNotices && !IsSuppressed())
        ShowNotice(notices_[text::NewestVersion.value],
                   {CString(text::NewestVersion) + "：" + version, text, link, command});
}

void CNotices::ShowNotice(WndPtr<CPopup>& place, const Sheet& sheet)
{
    constexpr int kLeastHeight = 170, kMostText = 200;
    const int below = sheet.link.value != 0 ? 32 : 10;
    CRect body{12, 64, 288, kLeastHeight - below};
    // The body grows with the text, but by no more than 200, and never makes the popup lower than
    // 170. With a link, the least bottom is 170 - 32 = 138: a text of 88 moves it to 64 + 88 =
    // 152, and the popup becomes 184 high. A text of 500 is cut to 200, giving 264 and 296, and
    // the edit scrolls the rest.
    body.bottom = std::max(body.top + std::min(MeasureText(sheet.text, body.Width()), kMostText), body.bottom);

    // The old popup must go before place is pointed at the new one, or nothing here would lead to
    // it any more.
    if (place) place->DestroyWindow();
    auto popup = std::make_unique<CPopup>(CSize{300, body.bottom + below});
    popup->Add(MakeTitle({50, 12, 270, 32}));
    popup->Add({.rect = {50, 36, 270, 56}, .text = sheet.heading, .color = kKind});
    popup->Add({.rect = {22, 18, 38, 34}, .picture = CBitmap(icon::Offline)});
    popup->Add(MakeCloseButton({280, 8}));
    if (sheet.link.value != 0) {
        popup->Add({.rect = {body.left, body.bottom + 7, body.right, body.bottom + 25},
                    .text = sheet.link,
                    .id = sheet.command.value,
                    .isLink = true,
                    .color = kTitle,
                    .align = DT_RIGHT});
    }
    place = &CPopup::Show(std::move(popup), owner_, {.duration = sheet.duration});
    AddText(*place, body, sheet.text, kNoticeText);
}

bool CNotices::IsNotice(const CPopup& popup) const
{
    // Only the system message and the kinds in notices_ count. Announcements, file troubles and
    // data warnings do not, so closing all warnings takes them along.
    const auto is = [&popup](const auto& each) { return each.second.get() == &popup; };
    return messages_.get() == &popup || std::ranges::any_of(notices_, is);
}

void CNotices::Show(const PushedMessage& message)
{
    if (!IsSuppressed()) ShowMessage(MakeMessagePopup(message, {}), message.text, message.address);
}

void CNotices::Show(const ServerMessage& told)
{
    if (IsSuppressed()) return;
    const PushedMessage message{told.source, told.title, told.text, told.address};
    const CString when = told.time.Format("%m/%d %H:%M");
    std::unique_ptr<CPopup> popup = MakeMessagePopup(message, when);
    popup->Add({.rect = {140, 28, 210, 46},
                .text = GetCommandName(cmd::MessageBoard),
                .id = cmd::MessageBoard.value,
                .isLink = true,
                .color = kTitle});
    // This heading is for later: the popup has its own, but once a newer announcement comes, the
    // text below needs to say where each earlier one began.
    const CString heading = Format("%s [%s] %s\n", when, message.source, message.title);
    ShowWithEarlier(announcements_, std::move(popup), message, heading);
}

void CNotices::Show(const FileNotice& notice)
{
    if (IsSuppressed()) return;
    // The names gather only while their notice is open; once he has closed it, the next starts a
    // new list. A file that fails again is not named twice: a, b and a give "a、b".
    if (!IsOpen(fileTroubles_.popup)) troubledFiles_.clear();
    if (const CString file = notice.file; std::ranges::count(troubledFiles_, file) == 0) troubledFiles_.push_back(file);
    const CString files = Join(troubledFiles_, "、");
    const PushedMessage message{.source = text::TextNoticeKind, .title = files, .text = notice.text};
    ShowWithEarlier(fileTroubles_, MakeMessagePopup(message, {}), message, {});
}

void CNotices::ShowWithEarlier(Gathered& shown, std::unique_ptr<CPopup> popup, const PushedMessage& message,
                               const CString& heading)
{
    // Read this before the old popup is destroyed, since IsOpen asks that popup. If it was closed
    // or is closing, the earlier texts are dropped.
    const CString earlier = IsOpen(shown.popup) ? shown.text : CString();
    if (shown.popup) shown.popup->DestroyWindow();
    shown.popup = &ShowMessage(std::move(popup), message.text + earlier, message.address);
    // Newest first: after A and then B, the popup shows B's text followed by A with its heading,
    // and shown.text holds both with headings for the next one. The popup's link leads only to the
    // newest address, so those of earlier messages are written into the text.
    shown.text = "\n\n" + heading + message.text;
    if (!message.address.empty()) shown.text += "\n" + message.address;
    shown.text += earlier;
}

CPopup& CNotices::ShowMessage(std::unique_ptr<CPopup> popup, const CString& text, const CString& address)
{
    CPopup& shown = CPopup::Show(std::move(popup), owner_, {});
    AddText(shown, {8, 70, 312, 232}, text);
    // The popup itself is the key, so this has to wait until it is shown; OnPopupNotify takes the
    // entry out again.
    addresses_[&shown] = address;
    return shown;
}

void CNotices::Show(const DataWarning& warning)
{
    const bool concernsMachine = warning.kind == DataWarning::Kind::Machine;
    // The status bars are brought up to date before the test for full screen, so they follow a
    // warning even when no popup may appear.
    if (!concernsMachine) ShowInStatusBars(warning);
    // A withdrawn warning also comes through here: it removes the old popup and then stops at the
    // next line. Warnings about the machine have a place of their own and leave the banner alone.
    if (const WndPtr<CPopup>& old = concernsMachine ? warning_ : banner_) old->DestroyWindow();
    if (!warning.isRaised || IsSuppressed()) return;
    if (concernsMachine) ShowWarningPopup(warning);
    else if (!GetSysParam().hasSmallWarning) ShowWarningBanner(warning);
}

void CNotices::ShowInStatusBars(const DataWarning& warning)
{
    // A withdrawn kind is taken out whatever the setting says, so none stays behind if the setting
    // has changed meanwhile. A kind raised twice is held once.
    if (!warning.isRaised) smallWarnings_.erase(warning.kind);
    else if (GetSysParam().hasSmallWarning) smallWarnings_.insert(warning.kind);
    for (int index = 0; CMainFrame* const frame = owner_.GetMainFrame(index); ++index)
        frame->GetStatusBar().ShowWarnings(HasSmallWarnings());
}

void CNotices::ShowWarningBanner(const DataWarning& warning)
{
    constexpr int kHeight = 48, kOpacity = 200;
    const CMainFrame* const frame = FindFrameInSight(owner_);
    // The banner is placed by a frame, so without one in sight there is none.
    if (!frame) return;
    const CFont font({.height = -18, .weight = FW_BOLD});
    const CString line = WithTime(GetWarningText(warning));
    // The extra 96 hold the picture on the left and the button on the right. A line of 300 gives a
    // width of 396: its room runs from 48 to 372, which is 324, and the button starts at 372.
    const int width = GetTextExtent(font, line).cx + 2 * kHeight;
    auto popup = std::make_unique<CPopup>(CSize{width, kHeight});
    popup->Add({.rect = {0, 0, width, kHeight}, .background = kWarningPanel, .border = kPanelBorder});
    popup->Add({.rect = {8, 8, 40, 40}, .picture = CBitmap(icon::Warning)});
    popup->Add({.rect = {kHeight, 0, width - kHeight / 2, kHeight}, .text = line, .align = kLine, .font = font});
    popup->Add(MakeCloseButton({width - 24, 8}));
    const CRect place = frame->GetWindowRect();
    const PopupShow show{.animation = 0, .opacity = kOpacity, .corner = CPoint{place.right, place.top + kHeight}};
    banner_ = &CPopup::Show(std::move(popup), owner_, show);
}

void CNotices::ShowWarningPopup(const DataWarning& warning)
{
    std::unique_ptr<CPopup> popup = MakeFramedPopup({320, 160}, kWarningPanel);
    popup->Add({.rect = {12, 1, 200, 25}, .text = text::ApplicationTitle, .color = kTitle, .align = kLine});
    popup->Add({.rect = {220, 1, 296, 25}, .text = text::CloseAll, .id = cmd::CloseAllWarnings.value, .align = kLine});
    popup->Add({.rect = {13, 36, 45, 68}, .picture = CBitmap(icon::Warning)});
    popup->Add({.rect = {56, 42, 300, 62}, .text = GetWarningText(warning), .bold = true, .align = kLine});
    warning_ = &CPopup::Show(std::move(popup), owner_, {});
    // The heading above names the warning; the edit adds the time and the measured amount.
    AddText(*warning_, {8, 76, 312, 152}, WithTime(Format(text::MachineDetail, warning.amount)));
}

void CNotices::OnPopupNotify(CPopup& popup, int item)
{
    if (item == 0) {
        // The entry must go with its popup: a later one could get the same memory address and,
        // having no link of its own, would take over this one.
        addresses_.erase(&popup);
        return;
    }
    // Returns before Close, so the notice stays open while he looks at the page.
    if (item == cmd::OpenProductPage.value) return OpenUrlInBrowser(GetWebSetting(WebSetting::ProductPage));
    // Copied before Close, because the entry may be erased while the popup goes. A popup that has
    // no entry yields an empty address.
    const CString address = addresses_[&popup];
    // A notice without a link has no other way to be confirmed.
    const bool isRead = item == cmd::OpenNoticeAddress.value || address.empty();
    // Closing a system message that has a link does not confirm it; following the link does.
    // Without a link, closing it is enough.
    if (&popup == messages_.get() && isRead) KYSMessageConfirm(newestMessage_);
    popup.Close();
    if (item == cmd::OpenNoticeAddress.value)
        OpenUrlInBrowser(Replace(address, "@TSID", GetServices()->GetMgrLm().GetServiceTSID(0)));
    // Posted rather than sent, so the command runs after this handler has returned and not in the
    // middle of the popup's click.
    if (item == cmd::MessageBoard.value) PostMessage(owner_.GetSafeHwnd(), WM_COMMAND(cmd::MessageBoard));
    if (item == cmd::LoginFromNotice.value) {
        // Without an active frame the login is still asked for; there is just nothing to bring
        // forward.
        if (CMainFrame* const frame = GetFrameMgr()->GetActiveFrame()) BringForward(*frame); // where he goes on then
        PostMessage(owner_.GetSafeHwnd(), WM_COMMAND(cmd::Login));
    }
    // The commands of the update notice are passed on with the number that was clicked, so they
    // must stay one unbroken range.
    if (item >= cmd::ContinueUpdate.first && item <= cmd::LaterUpdate.value)
        PostMessage(owner_.GetSafeHwnd(), WM_COMMAND({item}));
    if (item != cmd::CloseAllWarnings.value) return;
    // Reports of his orders and alerts have other owners, and he may not have read them yet.
    for (CPopup* const other : CPopup::GetShown())
        if (!IsNotice(*other) && other->GetParent() == &owner_) other->Close();
}

void CNotices::CloseAll()
{
    // Takes every popup, whoever owns it. The loop needs DestroyWindow, which takes a popup off
    // the list at once; one that is merely closing could still be on it. The list is asked for
    // anew each time because it shrinks.
    while (!CPopup::GetShown().empty())
        CPopup::GetShown().back()->DestroyWindow();
}
