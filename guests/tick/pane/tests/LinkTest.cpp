// The page of a symbol beside a quote table.
#include "alerts/price/AlertItems.h"
#include "base/UserFolders.h"
#include "frame/ActivePane.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "model/Page.h"
#include "pages/ChildViewWnd.h"
#include "pages/PageFiles.h"
#include "panes/PaneFrame.h"
#include "program/FrameMgr.h"
#include "program/PageLauncher.h"
#include "quote/QuotePaneWnd.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "symbols/StockList.h"
#include "testing/Steps.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
// The place of the watch list above that of a symbol, in one group.
std::unique_ptr<PageModel> MakeLinkedPage()
{
    // The last pane is taken out of the page of TREND and given to the first page of HOME. What is
    // left of the loaded TREND goes at the end of that statement, so nothing may point into it
    // afterwards.
    std::unique_ptr<PageModel> pages = LoadSystemPage("HOME");
    auto& places = pages->GetPage(0)->panes;
    places.push_back(std::move(LoadSystemPage("TREND")->GetPage(0)->panes.front()));
    // Both run from 1 to 999 across, and the upper ends at 399 where the lower begins at 401, so
    // neither covers the other.
    places[0]->GetActiveTab()->rect = {1, 1, 999, 399};
    places[1]->GetActiveTab()->rect = {1, 401, 999, 999};
    return pages;
}

// Searches depth first and returns the first table that is visible. A hidden table is passed over,
// though its children are still searched. Null means that none is visible yet, which lets a caller
// wait on it.
CQuotePaneWnd* FindTable(CWnd& window)
{
    if (auto* const table = dynamic_cast<CQuotePaneWnd*>(&window); table && table->IsWindowVisible()) return table;
    for (CWnd* const child : window.GetChildren()) {
        if (CQuotePaneWnd* const table = FindTable(*child)) return table;
    }
    return nullptr;
}

// Goes from table to page by a double click, then changes the symbol of that page in two ways: by
// the next of the list it came from, and by typing.
TEST(TickPageFromTable, ADoubleClickOpensItAndATypedCodeChangesItsSymbol)
{
    CTickPage page;
    page.GetProgram().LogIn("2330.TW");
    page.GetFrame().OpenLink("page://[Kyro.RCFILE]\\HOME");
    page.GetFrame().SetForegroundWindow();
    // The wait guards the dereference in the next line, since the search gives null until a table
    // is visible.
    ASSERT_TRUE(Await([&] { return FindTable(page.GetFrame()) != nullptr; }));
    CQuotePaneWnd& table = *FindTable(page.GetFrame());
    // Rows count from 0, so 2 and 3 are the third and the fourth. They are copied before the
    // double click, because they are compared after another page has taken the place of the table.
    const CString third = table.GetStockList()->GetSymbolID(2), fourth = table.GetStockList()->GetSymbolID(3);
    // FindPane is asked first, so that GetPane is reached only once there is a pane.
    const auto shows = [&](const CString& symbol) {
        return Await([&] { return page.FindPane() && page.GetPane().GetSymbolId() == symbol; });
    };

    input::DoubleClick(table.GetGrid(0), table.GetGrid(0).GetCellRect(2, 0).CenterPoint());
    ASSERT_TRUE(shows(third));
    page.GetFrame().ExecuteCommand(cmd::NextSymbol);
    ASSERT_TRUE(shows(fourth));
    // Typed without its market; the page has to complete it to 1101.TW.
    input::Type("1101");
    input::PressKey(VK_RETURN);
    EXPECT_TRUE(shows("1101.TW"));
}

// The links here name a page but no symbol. AppendPageContext adds the one in view, so the page
// opens about that and not about a usual one.
TEST(TickPageFromMenu, IsAboutTheSymbolThatHeLooksAt)
{
    CTickPage page;
    page.GetProgram().LogIn("2330.TW");
    CLinkOpener& links = page.GetFrame().GetLinks();
    links.OpenLink("page://[Kyro.RCFILE]\\TREND?2317.TW");
    // The first round repeats the symbol that the page already has, and the second brings a new
    // one.
    for (const char* const symbol : {"2317.TW", "1101.TW"}) {
        SendMessage(page.GetFrame().GetSafeHwnd(), WM_SETSYMBOL(symbol));
        links.OpenLink(links.AppendPageContext("page://[Kyro.RCFILE]\\TREND"));
        EXPECT_EQ(page.GetPane().GetSymbolId(), symbol);
    }
    // That of Hong Kong is about no other market.
    links.OpenLink(links.AppendPageContext("page://[Kyro.RCFILE]\\TREND_HK"));
    // The symbol in view is still 1101.TW here, so one that ends in .HK shows that the page did
    // not take it over.
    const CString usual = page.GetPane().GetSymbolId();
    EXPECT_TRUE(usual.ends_with(".HK")) << usual;
    SendMessage(page.GetFrame().GetSafeHwnd(), WM_SETSYMBOL("00004.HK"));
    links.OpenLink(links.AppendPageContext("page://[Kyro.RCFILE]\\TREND_HK"));
    EXPECT_EQ(page.GetPane().GetSymbolId(), "00004.HK");
}

// The box, the page, and the button beside the box, which opens the page of a symbol.
TEST(TickPageAndSymbolBox, NameOneSymbolWhicheverWayHeTakes)
{
    // Each way has to change the symbol, after which the box must name the same one and the button
    // must keep it.
    CTickPage page;
    page.Open("2330.TW");
    CMainFrame& frame = page.GetFrame();
    frame.SetForegroundWindow();
    // Asks whatever content is active, so it also works where the page is not that of a symbol.
    const auto getShown = [&] { return GetActiveContent(frame)->GetSymbolText(); };
    // Used as the last way, because the turning is not switched off again and would disturb those
    // after it.
    const auto turnByItself = [&] {
        page.Change([](CTickModeData& settings) {
            settings.symbolRotate = true;
            settings.symbolCycleTime = 1;
        });
    };
    // The order counts: each way starts from the symbol that the former left, and must lead to a
    // different one or the wait below fails.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"typing", [] { input::Type("2317"), input::PressKey(VK_RETURN); }},
        {"the next of its list", [&] { frame.ExecuteCommand(cmd::NextSymbol); }},
        {"a link", [&] { frame.OpenLink("page://[Kyro.RCFILE]\\ANALYSIS?1101.TW"); }},
        {"an alert", [] { ShowAlertSymbol("2308.TW"); }},
        {"an article", [&] { frame.GetSymbolInput().OpenSymbol("2454.TW"); }},
        {"another program",
         [&] {
             // The request is laid down first and then fetched by the launcher, so the two calls
             // cannot change places.
             page.GetProgram().GetFrames().RequestPage({"web", "k", "2412.TW"});
             frame.GetPageLauncher().TakeRequest();
         }},
        {"home", [&] { frame.ExecuteCommand(cmd::GoHome); }},
        {"another workspace",
         [&] {
             // The second workspace gets a symbol of its own, so that going back to the first is
             // seen as a change.
             frame.ExecuteCommand({cmd::SelectWorkspaceTab.first + 1});
             frame.OpenLink("page://[Kyro.RCFILE]\\TREND?1301.TW");
         }},
        {"the first one again", [&] { frame.ExecuteCommand({cmd::SelectWorkspaceTab.first}); }},
        {"its turn", turnByItself},
    };
    for (const auto& [way, go] : ways) {
        const CString former = getShown();
        go();
        // An empty text would differ from the former one too, so it does not count as having
        // arrived.
        ASSERT_TRUE(Await([&] { return !getShown().empty() && getShown() != former; })) << way;
        const CString shown = getShown();
        EXPECT_EQ(frame.GetSymbolInput().GetSymbolText(), shown) << way;
        frame.ExecuteCommand(cmd::OpenSymbolTrend);
        EXPECT_EQ(getShown(), shown) << way;
    }
}

// A table and a pane in one group share their symbol in both directions: a click in the table
// moves the pane, and a step of the pane moves the table.
TEST(TickPaneBesideTable, EachFollowsTheSymbolOfTheOther)
{
    CTickPage page;
    page.GetProgram().LogIn("2330.TW");
    // The page is made in memory but opened by a link, so it has to be saved as a file first.
    const CString path = GetUserPageFolder() + "\\linked.kyp";
    ASSERT_TRUE(SavePageFile(path, *MakeLinkedPage(), PagePlace::User));
    ASSERT_TRUE(page.GetFrame().GetLinks().OpenLink("page://" + path));
    page.GetFrame().SetForegroundWindow();
    page.AwaitData();
    CTickPaneWnd& pane = page.GetPane();
    // The table is reached through the active pane of the host. The cast to a reference throws if
    // another pane is active there, which ends the test.
    auto& table = dynamic_cast<CQuotePaneWnd&>(*pane.GetHost()->GetActivePaneFrame()->GetCurrentPaneWnd());
    const CStockList& list = *table.GetStockList();
    EXPECT_EQ(table.GetSymbolId(), list.GetSymbolID(0));
    EXPECT_EQ(pane.GetSymbolId(), list.GetSymbolID(0)) << "they begin with one symbol";

    input::Click(table.GetGrid(0), table.GetGrid(0).GetCellRect(2, 0).CenterPoint());
    ASSERT_TRUE(Await([&] { return pane.GetSymbolId() == list.GetSymbolID(2); }));
    page.AwaitData();
    page.SavePicture("tick_beside_table");

    // Compared at once without a wait, so the table has to follow within the command itself.
    pane.ExecuteCommand(cmd::NextSymbol);
    EXPECT_EQ(pane.GetSymbolId(), list.GetSymbolID(3));
    EXPECT_EQ(table.GetSymbolId(), list.GetSymbolID(3));
}
} // namespace
