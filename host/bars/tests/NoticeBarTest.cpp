/*
 * Checks when an announcement comes up and what makes it stay away. The first test drives a bar of
 * its own through ShowNotice; the second sends the message to the main window and looks for the
 * bar among the window's children, across a change of customer and a restart.
 */
#include "bars/NoticeBar.h"

#include "base/LoginInfo.h"
#include "program/Customer.h"
#include "resources/texts/Frame.h"
#include "testing/FrameFixture.h"

namespace
{
using NoticeBar = FrameFixture;

TEST_F(NoticeBar, WhatWasTickedOffStaysAwayUntilThereIsSomethingNew)
{
    LogIn();
    CNoticeBar bar(Frame());
    // Closes the bar as the customer would, after a click on the check box if tick is set.
    const auto close = [&](bool tick) {
        input::Settle();
        if (tick) input::Click(*bar.GetDlgItem(CNoticeBar::kNoMore.value), {8, 10});
        input::Close(*bar.GetTopLevel());
        input::Settle();
        EXPECT_FALSE(bar.IsBarShown());
    };
    const CNoticeBar::Notice notice{"http://house/notice", "1"};
    // Without a cookie there is nothing to remember a tick by, so the notice is refused.
    EXPECT_FALSE(bar.ShowNotice({notice.address, ""}));
    ASSERT_TRUE(bar.ShowNotice(notice));
    input::SavePicture(bar, "announcement");
    close(false);
    EXPECT_TRUE(bar.ShowNotice(notice));
    close(true);
    EXPECT_FALSE(bar.ShowNotice(notice));
    EXPECT_TRUE(bar.ShowNotice({notice.address, "2"}));
    // Closing this one unticked overwrites the earlier tick, so it may come again.
    close(false);
    EXPECT_TRUE(bar.ShowNotice({notice.address, "2"}));
    bar.GetTopLevel()->DestroyWindow();
}

TEST_F(NoticeBar, ComesAfterALoginForTradingUntilItIsTickedOff)
{
    program.GetLoginData().userValues["Notice"] = "http://house/notice";
    // Wrapped in its tag as the directory may send it, while the address above comes bare.
    program.GetLoginData().userValues["NoticeCookie"] = "<NoticeCookie>1</NoticeCookie>";
    LogIn();
    const auto show = [this] {
        SendMessage(Frame().GetSafeHwnd(), WM_SHOWNOTICE());
        input::Settle();
        for (CWnd* const window : Frame().GetChildren())
            if (window->IsWindowVisible() && window->GetWindowText() == CString(text::AnnouncementBar)) return window;
        return static_cast<CWnd*>(nullptr);
    };
    CWnd* const frame = show();
    ASSERT_TRUE(frame);
    GetLoginInfo().userName = "one";
    TakeCustomer("another", {});
    // The change of customer hides the bar without storing a tick.
    EXPECT_FALSE(frame->IsWindowVisible());
    EXPECT_TRUE(show()); // nobody has read it for him
    CWnd* const noMore = frame->GetChildren().front()->GetDlgItem(CNoticeBar::kNoMore.value);
    input::Click(*noMore, {8, 10});
    // The notice now counts as ticked off, so ShowNotice returns early: the open bar stays up, and
    // its check box is not cleared.
    EXPECT_TRUE(show()); // the next login leaves his tick alone
    EXPECT_TRUE(dynamic_cast<CButton&>(*noMore).GetCheck());
    // The click itself stored the tick, so it holds although the bar was never closed.
    Restart(); // without closing it
    EXPECT_FALSE(show());
}
} // namespace
