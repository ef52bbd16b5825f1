/*
 * Shows an announcement as a web page in a floating bar with a check box under it. ShowAnnounced
 * takes address and cookie from the customer's login values and hands them to ShowNotice, which
 * refuses an incomplete or ticked-off notice and otherwise loads the page. OnBarClose writes the
 * tick together with the notice it belongs to, and IsTickedOff compares with that the next time.
 */
#include "bars/NoticeBar.h"

#include "base/LoginValues.h"
#include "base/Placeholders.h"
#include "core/Settings.h"
#include "kyUI/HtmlCtrl.h"
#include "program/Customer.h"
#include "resources/texts/Controls.h"
#include "resources/texts/Frame.h"
#include "ui/Screen.h"

namespace
{
constexpr int kBarId = 59430;
constexpr int kFooterHeight = 24;
constexpr int kMargin = 20;
constexpr const char* kSection = "Settings";

// The directory may wrap a value into tags of its name.
CString GetAnnounced(const CString& name)
{
    // "<NoticeCookie>1</NoticeCookie>" becomes "1", and "<Notice/>" becomes empty, which
    // ShowNotice takes as no announcement.
    CString value = GetUserExtra(name);
    for (const char* const tag : {"<%s>", "</%s>", "<%s/>"})
        value = Replace(value, Format(tag, name), "");
    return Trim(value);
}
} // namespace

CNoticeBar::CNoticeBar(CWnd& owner) : owner_(owner), page_(std::make_unique<CKYHtmlCtrl>())
{
    On(WM_SHOWNOTICE, &CNoticeBar::ShowAnnounced);
    On(WM_ANOTHERCUSTOMER, &CNoticeBar::Hide);
    On(kNoMore, [this] { OnBarClose(); }); // the program may end before he closes the bar
}

// The header only declares CKYHtmlCtrl; page_ needs the complete type to delete it.
CNoticeBar::~CNoticeBar() = default;

void CNoticeBar::ShowAnnounced() { ShowNotice({GetAnnounced("Notice"), GetAnnounced("NoticeCookie")}); }

// Tick, address and cookie must all match, so a new cookie brings back a page at the same address.
bool CNoticeBar::IsTickedOff(const Notice& notice) const
{
    return GetProfileInt(kSection, "NotNotice", 0) != 0 && GetProfileString(kSection, "NoticeUrl") == notice.address &&
           GetProfileString(kSection, "NoticeCookie") == notice.cookie;
}

bool CNoticeBar::ShowNotice(const Notice& notice)
{
    if (notice.address.empty() || notice.cookie.empty() || IsTickedOff(notice)) return false;
    const CRect owner = owner_.GetWindowRect(), screen = MonitorFromRect(owner).rect;
    // The window is created once, a third of the monitor wide and high, and serves later notices
    // too.
    if (!GetSafeHwnd() &&
        !Create(owner_, text::AnnouncementBar, kBarId, {0, 0, screen.Width() / 3, screen.Height() / 3}))
        return false;

    const CSize size = GetFloatingSize();
    SetFloatingSize({notice.size.cx > 0 ? notice.size.cx : size.cx, notice.size.cy > 0 ? notice.size.cy : size.cy});
    // With a width of 400 and an owner from 0 to 1280 the bar starts at 860, which leaves the
    // margin of 20 on the right; without a width it starts at 853, two thirds across. A bar that
    // is already up stays where it is.
    const int left = notice.size.cx > 0 ? owner.right - notice.size.cx - kMargin : owner.left + owner.Width() * 2 / 3;
    if (!IsBarShown()) MoveBar({left, owner.top + kMargin});
    // OnBarClose stores this one, so it has to be set before the customer can tick or close.
    shown_ = notice;
    noMore_.SetCheck(false);
    page_->Navigate(ExpandPlaceholders(notice.address));
    ShowBar(true);
    return true;
}

bool CNoticeBar::OnCreate()
{
    const CString noMore = text::NoMoreNotices;
    return page_->Create(*this, kPage.value) &&
           noMore_.Create(*this, {.kind = ControlKind::CheckBox, .id = kNoMore.value, .text = noMore});
}

void CNoticeBar::OnSize(CSize size)
{
    // In 400 by 300 the page ends at 276 and the check box stands from 278 to 298.
    page_->MoveWindow({2, 0, size.cx - 2, size.cy - kFooterHeight});
    noMore_.MoveWindow({7, size.cy - kFooterHeight + 2, 7 + noMore_.GetBestSize().cx, size.cy - 2});
}

// Also runs at each click on the check box. Closing without a tick writes 0, and the notice comes
// again; just the latest notice is remembered.
void CNoticeBar::OnBarClose()
{
    WriteProfileInt(kSection, "NotNotice", noMore_.GetCheck());
    WriteProfileString(kSection, "NoticeUrl", shown_.address);
    WriteProfileString(kSection, "NoticeCookie", shown_.cookie);
}
