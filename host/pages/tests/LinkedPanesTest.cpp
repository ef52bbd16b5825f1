/*
 * Checks which panes take over a symbol or list that one of them picks or that reaches the view
 * from outside. Pages are written as short texts, shown, given a symbol and described again in the
 * same notation: spaces part places, commas part the tabs of a place, a digit is the group of a
 * pane and " / " parts pages. A symbol goes to the active pane, to the panes of its group and,
 * when pages are linked, on to the other pages. Rules in the content of a page can send it to
 * certain places instead, and the query of a link can set symbols before anything is shown.
 */
#include "PageViewFixture.h"
#include "pages/LinkQuery.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Panes.h"

namespace
{
using Told = std::vector<CString>;

class LinkedPanes : public PageView
{
protected:
    LinkedPanes()
    {
        feed->symbols = {MakeStock("2330.TW", "台积电"), MakeStock("2317.TW", "鸿海"), MakeStock("TSE.TW", "加权")};
        // These attributes are what the rules look up: 2317.TW leads to the symbol U, and TSE.TW
        // to the list of group G.
        feed->symbols[1].attributes = {{101, R"(V1="U")"}};
        feed->symbols[2].attributes = {{10, R"(V1="G")"}};
    }

    // SendMessage returns only after the view has handled the message, so a test can check the
    // panes right away.
    void Enter(const CString& symbol) const { SendMessage(GetView().GetSafeHwnd(), WM_SETSYMBOL(symbol)); }
    void Enter(const CListID& list) const { SendMessage(GetView().GetSafeHwnd(), WM_SETSYMBOLLIST(list)); }
    void ShowWithRules(const CString& places, const CString& rules)
    {
        PageModel pages = MakePages({places});
        pages.GetPage(0)->content = rules;
        Show(pages);
    }
    static CString DescribeAll(const PageModel& pages)
    {
        std::vector<CString> texts;
        for (const Owned<PageData>& page : pages.pages)
            texts.push_back(Describe(*page));
        return Join(texts, " / ");
    }
};

TEST_F(LinkedPanes, FollowWithinTheirGroupOnly)
{
    // In the first case C1 keeps its symbol although it is in the group, because it is a hidden
    // tab and its place does not let tabs follow. The second case is the same with multiSync set,
    // and there all four tabs change.
    const struct {
        const char* before;
        bool tabsFollow;
        const char* after;
    } cases[] = {
        {"A1 B1,C1 D E2", false, "S1 S1,C1 D E2"},
        {"A1,B1 C1,D1 E", true, "S1,S1 S1,S1 E"},
        {"A B C", false, "S B C"}, // no group is not a group
    };
    for (const auto& [before, tabsFollow, after] : cases) {
        PageModel pages = MakePages({before});
        for (const Owned<PagePane>& place : pages.GetPage(0)->panes)
            place->multiSync = tabsFollow;
        Show(pages);
        Enter("S");
        EXPECT_EQ(Describe(), after);
    }
}

TEST_F(LinkedPanes, HearOfAPickedSymbolOnceThoughEachAnnouncesItAgain)
{
    Show("A1 B1 C1 D");
    for (int place = 0; place < 3; ++place) {
        CTestPaneWnd& pane = GetPane(place);
        // Showing the page may already have told the pane something; taking it out leaves only
        // what the test causes.
        pane.TakeTold();
        // A pane that is told a symbol sends it on at once in both ways. Without a stop the group
        // would go round for ever.
        pane.onSymbol = [&pane] {
            pane.PublishSymbol();
            pane.LinkSymbol({.symbol = pane.GetSymbolId()});
        };
    }
    GetPane(0).PublishSymbol("S");
    GetPane(0).LinkSymbol({.symbol = "T"});
    // The pane that sends is not told its own symbol, not even by the others that announce it
    // again.
    EXPECT_EQ(GetPane(0).TakeTold(), Told{});
    EXPECT_EQ(GetPane(2).TakeTold(), (Told{"symbol S", "symbol T"}));

    // From elsewhere it goes to the active pane and its group, unless that pane refuses it.
    GetPane(0).GetSettings().refused = "R";
    // Pane 3 has no group, so U goes to the active pane 0 and its group while D stays. R then
    // changes nothing, as pane 0 refuses it for the whole group.
    GetPane(3).LinkSymbol({.symbol = "U"});
    GetPane(3).LinkSymbol({.symbol = "R"});
    EXPECT_EQ(Describe(), "U1 U1 U1 D");
}

TEST_F(LinkedPanes, AreAllReachedWhileOthersAreClosedAndOpened)
{
    Show("A1 B1 C1 D1 E1");
    const auto deletePlace = [this](CPaneFrame& frame) {
        // DeletePlace() takes no argument and acts on the active place, so the frame has to be
        // activated first.
        GetView().ActivatePaneFrameOf(frame);
        GetView().GetCurrentSplitWnd()->DeletePlace();
    };
    GetPane(1).onSymbol = [&] {
        deletePlace(GetFrame(2)); // still to be told
        deletePlace(GetFrame(0)); // where the symbol comes from
        // Places move up after each deletion: once C and A are gone, index 0 is B, the pane whose
        // handler is running.
        deletePlace(GetFrame(0)); // being told
        GetView().ExecuteCommand(cmd::SplitThreeRows);
    };
    Enter("S");
    // D and E are left and were told S although the places before them went away. The split adds
    // two empty places, which get no symbol.
    EXPECT_EQ(Describe(), "S1 S1 - -");
}

TEST_F(LinkedPanes, BearAPaneThatOpensAnotherPageWhileItIsTold)
{
    // Place 0 is the active pane that gets the symbol first, place 1 one that follows it. With
    // syncSymbol on and a second page there is still more to tell when the handler replaces the
    // whole model, and S must not reach the new page.
    for (const int place : {0, 1}) {
        PageModel pages = MakePages({"A1 B1 C1", "D"});
        pages.syncSymbol = true;
        Show(pages);
        GetPane(place).onSymbol = [this] { CPageDocTemplate(GetMain()).NewFromPageModel(MakePages({"X1 Y1"})); };
        Enter("S");
        EXPECT_EQ(Describe(), "X1 Y1");
    }
}

TEST_F(LinkedPanes, TakeAListAndItsFirstSymbol)
{
    Show("A1 B1 C");
    for (int place = 0; place < 3; ++place)
        GetPane(place).TakeTold();
    Enter(CListID(kListSymbols, "2317.TW,2330.TW"));
    // The list is told before its symbol, and the symbol is the first of the list, not the first
    // of the feed. C has no group and hears nothing.
    for (const int place : {0, 1})
        EXPECT_EQ(GetPane(place).TakeTold(), (Told{"list 5,2317.TW,2330.TW", "symbol 2317.TW"})) << place;
    EXPECT_EQ(GetPane(2).TakeTold(), Told{});
}

TEST_F(LinkedPanes, FollowOnOtherPagesWhetherTheseWereShownOrNot)
{
    PageModel pages = MakePages({"A", "B1 C1 D", "E2 F2 G", "H"});
    pages.GetPage(3)->content = "SyncType:componentstocks";
    GetTestSettings(*pages.GetPage(2)->GetPagePaneInfo(1)).isLocked = true;
    pages.current = 1;
    // Page 1 is shown first and then left for page 0, so it has had windows while pages 2 and 3
    // never had any. Linking must reach all of them.
    Show(pages);
    GetView().GetTabBar().SelectTab(0, CPageTabBar::Notify::Yes);
    Run(cmd::LinkPages, {Expect(text::LinkPages, DialogResult::Ok)});
    // On each page the first pane and its group take A. F2 is locked and keeps its symbol, and D
    // and G have no group.
    EXPECT_EQ(DescribeAll(GetModel()), "A / A1 A1 D / A2 F2 G / A");

    GetPane(0).PublishSymbol("TSE.TW");
    EXPECT_EQ(Describe(*GetModel().GetPage(1)), "TSE.TW1 TSE.TW1 D");
    // Page 3 asks for component stocks, so it also gets the list that the attribute of TSE.TW
    // names.
    EXPECT_EQ(GetTestSettings(*GetModel().GetPage(3)->GetPagePaneInfo(0)).list, CListID(kListGroup, "G"));

    Run(cmd::LinkPages, {Expect(text::UnlinkPages, DialogResult::Ok)});
    // With the pages no longer linked, S stays on the page in front and page 3 keeps TSE.TW.
    Enter("S");
    EXPECT_EQ(Describe(*GetModel().GetPage(3)), "TSE.TW");
}

TEST_F(LinkedPanes, AreChosenByClicksAndPartAgain)
{
    Show("A B,C D0 E0");
    const auto clickTop = [this](int place) { return [this, place] { input::Click(GetFrame(place), {30, 40}); }; };
    Run(cmd::LinkPanes, {clickTop(1), clickTop(2), [this] {
                             EXPECT_TRUE(GetMain().IsShowSync());
                             input::SavePicture(GetMain(), "page-groups");
                             input::SavePicture(GetDialog(), "link-panes");
                             const CButton& done = *GetDialog().GetDlgItem(dialog::LinkPanes::Ok);
                             input::Click(done, done.GetClientRect().CenterPoint());
                         }});
    // Group 0 was taken, so the new one is 1, and the chosen panes take the symbol of the active
    // A. C joins the group but keeps its symbol as a hidden tab. E is alone in group 0 after D has
    // left and so loses its number.
    EXPECT_EQ(Describe(), "A1 A1,C1 A1 E");
    EXPECT_EQ(GetActivePlace(), 0);
    EXPECT_FALSE(GetMain().IsShowSync());
    EXPECT_EQ(GetDoc().GetModifiedLevel(), ModifiedLevel::Major);

    ASSERT_TRUE(Run(cmd::UnlinkPanes));
    Click(2);
    ASSERT_TRUE(Run(cmd::UnlinkPanes));
    // When A and D have left, the shown tab of place 1 would be alone and is freed too.
    EXPECT_EQ(Describe(), "A A,C1 A E");
    EXPECT_FALSE(IsEnabled(cmd::UnlinkPanes));
}

TEST_F(LinkedPanes, SayWhenAllGroupsAreTaken)
{
    // The groups 0 to 8 each have a pane, and one pane is enough to hold a group.
    Show("A B0 B1 B2 B3 B4 B5 B6 B7 B8");
    Run(cmd::LinkPanes, {Expect(text::NoFreeGroup, DialogResult::Ok)});
}

TEST_F(LinkedPanes, FollowTheRulesOfTheirPage)
{
    // Places count from 0. In the first case y-1 sends 2317.TW itself to B and z-2 sends its U to
    // C, while D at x-3 is kept for a list. Unknown or empty names, parts without a number and
    // places that do not exist, such as 99, are passed over.
    const struct {
        const char* rules;
        const char* after;
    } cases[] = {
        {"Warrant:x-3,y-1,z-2", "A S U D"},
        {"Other:a-1;:a-2;Preferred:x-1,y-3,z-99", "A B C S"},
        {"TFXCust:t,a-1,Non-2,b-3", "A S C S"},
        {"Warrant:x-3;TFXCust:;Preferred", "A B C D"},
    };
    for (const auto& [rules, after] : cases) {
        ShowWithRules("A B C D", rules);
        GetPane(0).PublishSymbol("2317.TW");
        EXPECT_EQ(Replace(Describe(), "2317.TW", "S"), after) << rules;
    }
}

TEST_F(LinkedPanes, ShowHowASearchStandsWhereTheRulesPutItsResult)
{
    ShowWithRules("A B C", "Warrant:x-2,y-1,z-1");
    // Neither the text of a running search nor an empty result is a list to show, so the pane at
    // x-2 stays hidden for both.
    for (const CString& notYet : {CString(text::SearchAddress), CString()}) {
        Enter(CListID(kListSymbols, notYet));
        EXPECT_FALSE(GetPane(2).IsWindowVisible());
    }
    Enter(CListID(kListSymbols, "2330.TW"));
    // A list of another kind must not displace the search result in that pane.
    Enter(CListID(kListGroup, "G"));
    EXPECT_TRUE(GetPane(2).IsWindowVisible());
    EXPECT_EQ(GetPane(2).GetSettings().list, CListID(kListSymbols, "2330.TW"));
    EXPECT_FALSE(IsEnabled(cmd::EnlargePane));
}

TEST_F(LinkedPanes, StartWithWhatTheirLinkSays)
{
    // A page number out of range leaves page 0 in front, and a tab out of range leaves tab 0. PG
    // replaces S by T in one case only, where both parts carry |1 and the chosen page inherits;
    // without the |1 after S the last case keeps S.
    const struct {
        const char* query;
        const char* after;
        int page = 0;
        int tab = 0;
    } cases[] = {
        {"S", "S1 S1 C / D E,F"},
        {"S|1,L;PageTab,1;PaneTab,1", "A1 B1 C / S S,S", 1, 1},
        {";PageTab,7;PaneTab,1", "A1 B1 C / D E,F"},
        {";PageTab,1;PaneTab,9", "A1 B1 C / D E,F", 1},
        {"S;PG,T", "S1 S1 C / D E,F"},
        {"S|1,L;PageTab,1;PG,T|1,M", "A1 B1 C / T T,T", 1}, // only this page inherits
        {"S;PageTab,1;PG,T|1,M", "A1 B1 C / S S,S", 1},
    };
    for (const auto& [query, after, page, tab] : cases) {
        PageModel pages = MakePages({"A1 B1 C", "D E,F"});
        pages.GetPage(1)->inherit = 1;
        // This makes the hidden tab take the symbol of the link as well, which gives "S,S" for E
        // and F.
        pages.GetPage(1)->GetPane(1)->assignTab = true;
        ApplyLinkQuery(pages, query);
        EXPECT_EQ(DescribeAll(pages), after) << query;
        EXPECT_EQ(pages.current, page) << query;
        EXPECT_EQ(pages.GetPage(1)->GetPane(1)->active, tab) << query;
    }
}
} // namespace
