/*
 * Runs the web views against a local server and checks that two kinds of view hand over the same
 * browser, that it follows the symbol, and that a page's setting reaches the pane and marks the
 * document as modified.
 */
#include "tick/web/TickHtmlSink.h"

#include "frame/MainFrame.h"
#include "pages/Doc.h"
#include "server/WebServer.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
TEST(TickHtmlSink, OneBrowserFollowsViewAndSymbol)
{
    constexpr int kInstitutions = 10, kRevenue = 14;
    CTickPage page;
    house::WebServer server(page.GetMarket());
    page.GetProgram().GetLoginData().groups.front().servers.html = server.GetHost();
    page.Open("2330.TW");
    CTickHtmlSink* const sink = page.Choose<CTickHtmlSinkBaseWnd>(kInstitutions).GetSink();
    ASSERT_TRUE(sink);
    CKYHtmlCtrl& html = sink->GetHtmlCtrl();
    // Waits until the text turns up in the query string or the body, since pages load
    // asynchronously.
    const auto shows = [&html](const char* text) {
        return Await([&] { return Find(html.Evaluate("location.search + document.body.innerText"), text) >= 0; });
    };
    EXPECT_TRUE(shows("法人买卖超"));

    EXPECT_EQ(page.Choose<CTickHtmlSinkBaseWnd>(kRevenue).GetSink(), sink);
    EXPECT_TRUE(sink->IsPageHidden());
    EXPECT_TRUE(shows("每月营收"));
    EXPECT_FALSE(sink->IsPageHidden());
    page.Show("2317.TW");
    EXPECT_TRUE(shows("b=2317.TW"));
    CkyDoc& document = *page.GetFrame().GetActiveChildDocument();
    // Cleared first, so that the level checked below can only come from the script's call.
    document.SetModifiedLevel(ModifiedLevel::None);
    html.CallAndWait("eval", {"external.SetModeValue('TickSubMode', 'yearly')"});
    EXPECT_EQ(page.GetPane().GetModeData()->htmlSetting, "yearly");
    EXPECT_NE(document.GetModifiedLevel(), ModifiedLevel::None) << "the page keeps it";
    page.SavePicture("tick-web");

    // A load that fails must still end the hiding, with a fault text to show for it.
    sink->Navigate("http://127.0.0.1:9/");
    EXPECT_TRUE(Await([&html] { return !html.GetFaultText().empty(); }));
    EXPECT_TRUE(html.IsWindowVisible());
    page.SavePicture("tick-web-fault");
}
} // namespace
