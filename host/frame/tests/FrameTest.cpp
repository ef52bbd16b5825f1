#include "edition/Language.h"
#include "program/PageLaunch.h"
#include "program/SplashWnd.h"
#include "testing/Steps.h"
#include "ui/Screen.h"

namespace
{
struct Launch {
    std::vector<CString> arguments;
    std::optional<PageLaunch::Page> page;
};

TEST(PageLaunch, IsReadFromTheArgumentsOfAStart)
{
    const Launch cases[] = {
        {{"web", "TICK", "2330.TW"}, PageLaunch::Page::Ticks},
        {{"web,k,2330.TW,more"}, PageLaunch::Page::Chart},
        {{"web,,industry,", "2330.TW"}, PageLaunch::Page::Industry},
        {{"web", "k"}, std::nullopt},
        {{"web", "chart", "2330.TW"}, std::nullopt},
        {{}, std::nullopt},
    };
    for (const Launch& each : cases) {
        const std::optional<PageLaunch> launch = ReadPageLaunch(each.arguments);
        ASSERT_EQ(launch.has_value(), each.page.has_value()) << Join(each.arguments, " ");
        if (!launch) continue;
        EXPECT_EQ(launch->page, *each.page);
        EXPECT_EQ(launch->symbol, "2330.TW");
    }
}

TEST(Splash, StandsInTheMiddleAndOnlyTheProgramClosesIt)
{
    LoadLanguageLibrary(0);
    for (const auto occasion : {CSplashWnd::Occasion::Start, CSplashWnd::Occasion::Exit}) {
        const std::unique_ptr<CSplashWnd> shown = CSplashWnd::Show(occasion);
        CSplashWnd& splash = *shown;
        input::SavePicture(splash, occasion == CSplashWnd::Occasion::Start ? "splash-start" : "splash-exit");
        input::Close(splash);
        ASSERT_TRUE(splash.IsWindowVisible());
        EXPECT_EQ(splash.GetWindowRect().CenterPoint(), GetMonitors().front().rect.CenterPoint());
    }
}
} // namespace
