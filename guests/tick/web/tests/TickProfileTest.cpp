/*
 * Opens the profile view on a page with a local server and checks that its address follows the
 * page's symbol.
 */
#include "tick/web/TickProfile.h"

#include "server/WebServer.h"
#include "tick/pane/ViewKinds.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
TEST(TickProfile, TheCompanyFollowsTheSymbolOfThePage)
{
    CTickPage page;
    house::WebServer server(page.GetMarket());
    page.GetProgram().GetLoginData().groups.front().servers.html = server.GetHost();
    page.Open("2330.TW");
    // The reference is kept across the change of symbol, so the same browser must load both
    // companies.
    CKYHtmlCtrl& html = page.Choose<CF10QuickWatchWnd>(tickview::QuickWatch).GetProfile().GetHtmlCtrl();
    const auto shows = [&html](const char* text) {
        return Await([&] { return Find(html.Evaluate("location.href + document.body.innerText"), text) >= 0; });
    };
    EXPECT_TRUE(shows("/company/profile?b=2330.TW"));
    page.SavePicture("tick_profile");
    page.Show("2317.TW");
    EXPECT_TRUE(shows("/company/profile?b=2317.TW"));
    EXPECT_EQ(page.GetPane().GetSymbolId(), "2317.TW");
}
} // namespace
