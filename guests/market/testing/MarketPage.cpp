/*
 * Starts the whole program against a simulated market whose clock the test holds, logs in, opens
 * the market page and waits until all is told. The other methods move that clock, find windows,
 * apply settings and take pictures, and they let the program settle where the result depends on
 * it.
 */
#include "market/testing/MarketPage.h"

#include "exchange/HouseFeed.h"
#include "model/ModeData.h"
#include "panes/PaneWnd.h"
#include "resources/commands/Frame.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

CMarketPage::CMarketPage(house::Time time)
{
    // Comes before the program is made, so that it never sees another time.
    house::SetClock(time, 0);
    program_.emplace(house::MakeFeed(market_));
    GetFrame().SetWindowPlacement({.normal = {0, 0, 1500, 950}});
    program_->GetLoginData().values[{LoginValue::Exchanges, ""}] = "1,2,3,7,8,9"; // the indicators of China too
    program_->LogIn("TSE.TW");
    EXPECT_TRUE(GetFrame().OpenLink("page://[Kyro.RCFILE]\\MARKET"));
    GetFrame().SetForegroundWindow();
    EXPECT_TRUE(Await(house::HasToldAll));
}

CMarketPage::~CMarketPage()
{
    // The program goes first, or it would still be running when the clock jumps.
    program_.reset();
    house::ResetClock();
}

void CMarketPage::PassSeconds(int seconds)
{
    // Counts from kMorning and not from the last call: 60 gives 10:31 however often it is called.
    house::SetClock({.date = kMorning.date, .millisecond = kMorning.millisecond + seconds * 1000}, 0);
}

std::vector<CWnd*> CMarketPage::ListWindows(CWnd& top)
{
    std::vector<CWnd*> windows{&top};
    // The list grows while it is walked, so it is indexed; iterators would not survive the insert.
    // Parents come before their children.
    for (std::size_t at = 0; at < windows.size(); ++at) {
        const std::vector<CWnd*> children = windows[at]->GetChildren();
        windows.insert(windows.end(), children.begin(), children.end());
    }
    return windows;
}

const CModeData* CMarketPage::GetSettings(const CPaneWnd& pane) { return pane.GetCurrentModeData(); }

void CMarketPage::Apply(CPaneWnd& pane, const CModeData& settings)
{
    pane.ApplyModeSetting(settings);
    EXPECT_TRUE(Await(house::HasToldAll));
}

void CMarketPage::SavePictures(CPaneWnd& pane, CSize size, const CString& name)
{
    // Subtracts the parent's place on the screen, because MoveWindow takes the parent's
    // coordinates. With the parent at (100, 50), a pane at (140, 90) is kept as (40, 40).
    const CRect before = pane.GetWindowRect().Offset(pane.GetParent()->ScreenToClient({}));
    for (const auto& [scheme, suffix] : {std::pair{cmd::BlackScheme, "-black"}, {cmd::WhiteScheme, "-white"}}) {
        GetFrame().ExecuteCommand(scheme);
        input::Settle();
        pane.MoveWindow({0, 0, size.cx, size.cy});
        input::Settle();
        pane.UpdateWindow();
        input::SavePicture(pane, name + suffix);
    }
    // Leaves the black scheme behind, whichever was set before.
    GetFrame().ExecuteCommand(cmd::BlackScheme);
    pane.MoveWindow(before);
    input::Settle();
}

void CMarketPage::SavePicture(const CString& name)
{
    input::Settle();
    GetFrame().UpdateWindow();
    input::SavePicture(GetFrame(), name);
}
