#include "bars/NoticeBar.h"

#include "testing/FrameFixture.h"

namespace
{
using NoticeBar = FrameFixture;

TEST_F(NoticeBar, WhatWasTickedOffStaysAwayUntilThereIsSomethingNew)
{
    LogIn();
    CNoticeBar bar(Frame());
    const auto close = [&](bool tick) {
        input::Settle();
        if (tick) input::Click(*bar.GetDlgItem(CNoticeBar::kNoMore.value), {8, 10});
        input::Close(*bar.GetTopLevel());
        input::Settle();
        EXPECT_FALSE(bar.IsBarShown());
    };
    const CNoticeBar::Notice notice{"http://house/notice", "1"};
    EXPECT_FALSE(bar.ShowNotice({notice.address, ""}));
    ASSERT_TRUE(bar.ShowNotice(notice));
    input::SavePicture(bar, "announcement");
    close(false);
    EXPECT_TRUE(bar.ShowNotice(notice));
    close(true);
    EXPECT_FALSE(bar.ShowNotice(notice));
    EXPECT_TRUE(bar.ShowNotice({notice.address, "2"}));
    close(false);
    EXPECT_TRUE(bar.ShowNotice({notice.address, "2"}));
    bar.GetTopLevel()->DestroyWindow();
}
} // namespace
