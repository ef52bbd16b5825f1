/*
 * Checks what the program still knows after a restart or a crash: the login state, the places of
 * its main windows and the symbols entered last. A restart goes through CTestProgram::Restart(); a
 * crash is imitated by calling StoreWaiting() and then looking at what was stored, without an
 * orderly end. The test with two screens starts this test program again as a child process if it
 * finds just one screen.
 */
#include "RvProxy/testing/TestFeed.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/Process.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "program/StoreNotice.h"
#include "symbols/RecentSymbols.h"
#include "testing/TestProgram.h"
#include "ui/Screen.h"

namespace
{
// This test alone, in a program of its own: the toolkit has the same screens from its start to its end.
std::optional<int> RunOnTwoScreens()
{
    constexpr const char* kScreens =
        R"({"synchronousWindowSystemEvents": false, "windowFrameMargins": true, "screens": [
        {"name": "left", "x": 0, "y": 0, "width": 800, "height": 800, "logicalDpi": 96, "logicalBaseDpi": 96, "dpr": 1},
        {"name": "right", "x": 800, "y": 0, "width": 900, "height": 800, "logicalDpi": 96, "logicalBaseDpi": 96, "dpr": 1}
        ]})";
    // The folder must live until the child has ended, because the child reads Screens.json from
    // it.
    const CTestFolder folder;
    EXPECT_TRUE(ReplaceFile("Screens.json", kScreens));
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    // env sets the platform for the child alone. The filter names the running test, so the child
    // runs just that one; it finds two screens there and does not start a further child.
    return RunProgram("env",
                      {"QT_QPA_PLATFORM=offscreen:configfile=" + FindPath("Screens.json"),
                       GetProgramFolder() + "/frame_tests",
                       "--gtest_brief=1",
                       Format("--gtest_filter=%s.%s", test.test_suite_name(), test.name())});
}

TEST(Restart, BeginsLoggedOutAndLetsTheCustomerInAgain)
{
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("2330.TW", "晶圆")};
    CTestProgram program(feed);
    program.LogIn("2330.TW");
    program.Restart();
    EXPECT_EQ(program.GetFrames().GetConnectionState(), ConnectState::LoggedOut);
    program.LogIn("2330.TW");
}

// He has moved each of two main windows to the other one's screen.
TEST(Restart, HasTheMainWindowsOnTheirScreensAfterACrashToo)
{
    const std::vector<Monitor> screens = GetMonitors();
    if (screens.size() == 1) {
        EXPECT_EQ(RunOnTwoScreens(), 0);
        return;
    }
    CTestProgram program(std::make_shared<TestFeed>());
    CFrameMgr& frames = program.GetFrames();
    ASSERT_TRUE(frames.CreateMainFrame());
    // 1 - window swaps the screens: window 0 goes to screens[1] and window 1 to screens[0].
    for (const int window : {0, 1})
        frames.GetMainFrame(window)->SetWindowPlacement({.normal = screens[1 - window].workArea});
    StoreWaiting(); // as each minute
    for (const int window : {0, 1})
        EXPECT_EQ(frames.GetMainFrame(window)->GetLastMonitorRect(), screens[1 - window].workArea);
}

TEST(Restart, HasTheMainWindowsWhereHeHasPutThem)
{
    // Both fit side by side on a screen 800 wide: the left one ends at 390 and the right one
    // begins at 400.
    constexpr CRect kLeft{0, 40, 390, 500}, kRight{400, 40, 790, 500};
    CTestProgram program(std::make_shared<TestFeed>());
    ASSERT_TRUE(program.GetFrames().CreateMainFrame());
    const auto place = [&program](int window, const WINDOWPLACEMENT& wanted) {
        program.GetFrames().GetMainFrame(window)->SetWindowPlacement(wanted);
    };
    const auto getPlace = [&program](int window) {
        return program.GetFrames().GetMainFrame(window)->GetWindowPlacement();
    };
    place(0, {.normal = kLeft});
    place(1, {.normal = kRight});
    program.Restart();
    EXPECT_EQ(getPlace(0), (WINDOWPLACEMENT{.normal = kLeft}));
    EXPECT_EQ(getPlace(1), (WINDOWPLACEMENT{.normal = kRight}));

    place(0, {ShowState::Maximized, kLeft});
    place(1, {ShowState::Minimized, kRight});
    program.Restart();
    EXPECT_EQ(getPlace(0).state, ShowState::Maximized);
    // A minimized window comes back at its normal rectangle, but not minimized. The maximized one
    // keeps its state.
    EXPECT_EQ(getPlace(1), (WINDOWPLACEMENT{.normal = kRight}));
}

TEST(Restart, OffersTheSymbolsThatHeEnteredLastAfterACrashToo)
{
    const CTestProgram program(std::make_shared<TestFeed>());
    CRecentSymbols& symbols = GetRecentSymbols();
    for (const char* const symbol : {"2330.TW", "2317.TW"})
        symbols.AddSymbol(symbol);
    StoreWaiting(); // as each minute
    // Reads the list back from what was stored. The symbol added last comes first.
    symbols.Load();
    EXPECT_EQ(symbols.GetSymbols(), (std::vector<CString>{"2317.TW", "2330.TW"}));
    // Empties the list that GetRecentSymbols() shares with its other callers.
    symbols.Clear();
}
} // namespace
