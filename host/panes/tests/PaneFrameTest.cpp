#include "panes/PaneKinds.h"
#include "panes/tests/Places.h"
#include "resources/commands/Pages.h"

namespace
{
using PaneFrame = PlaceTest;

TEST_F(PaneFrame, StartsAPaneWhenItsTabIsFirstClickedAndRestsTheOneThatIsLeft)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "B"}));
    const auto click = [&](int tab) {
        input::Click(frame.GetTabBar(), frame.GetTabBar().GetTabRect(tab).CenterPoint());
    };
    input::Settle();
    EXPECT_EQ(PaneOf(frame, 0).TakeTold(), Texts{"start"});
    EXPECT_FALSE(PaneOf(frame, 1).IsReady());

    click(1);
    EXPECT_EQ(PaneOf(frame, 0).TakeTold(), Texts{"inactive"});
    EXPECT_EQ(PaneOf(frame, 1).TakeTold(), Texts{"start"});
    EXPECT_TRUE(PaneOf(frame, 1).HasFocus());
    EXPECT_EQ(frame.GetPlace().active, 1);
    EXPECT_EQ(page.change, PageChange::Content);

    click(0);
    click(0);
    EXPECT_EQ(PaneOf(frame, 0).TakeTold(), Texts{"active"});
    EXPECT_EQ(SymbolsOf(frame), (Texts{"A", "B"}));
}

TEST_F(PaneFrame, TurnsItsTabsByTheKeyboardWhichGoesAlong)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "B", "C"}));
    page.AddPlace(MakeTabs({"alone"}));
    input::Settle();
    for (const auto& [isBack, shown] : {std::pair(false, 1), {false, 2}, {false, 0}, {true, 2}}) {
        input::PressKey(VK_TAB, {.control = true, .shift = isBack});
        EXPECT_EQ(frame.GetCurrentMode(), shown);
        EXPECT_TRUE(PaneOf(frame, shown).HasFocus()) << shown;
    }
    EXPECT_EQ(page.change, PageChange::Content);
}

TEST_F(PaneFrame, KeepsItsTabsWhenAPasteFailsHalfWay)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "B"}));
    const auto broken = [] {
        auto tabs = MakeTabs({"X", "Y"});
        GetTestSettings(*tabs[1]).failsToOpen = true;
        return tabs;
    };
    const auto windows = frame.GetChildren();
    EXPECT_FALSE(frame.InsertModes(0, broken()));
    EXPECT_FALSE(frame.ReplaceModes(0, broken()));
    EXPECT_FALSE(frame.ReplaceMode(0, broken()[1]));
    EXPECT_FALSE(frame.InsertModes(0, MakeTabs(Texts(kMaxPlaceTabs - 1, "X"))));
    EXPECT_EQ(SymbolsOf(frame), (Texts{"A", "B"}));
    EXPECT_EQ(frame.GetChildren(), windows);
}

TEST_F(PaneFrame, TakesPastedTabsOverAndNumbersNamesThatAreTaken)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "B"}));
    frame.GetDescriptorAt(1)->paneName = "电子";
    auto pasted = MakeTabs({"X", "Y", "Z"});
    pasted[0]->paneName = pasted[1]->paneName = "电子";

    ASSERT_TRUE(frame.InsertModes(0, std::move(pasted)));
    EXPECT_EQ(SymbolsOf(frame), (Texts{"A", "X", "Y", "Z", "B"}));
    EXPECT_EQ(frame.GetTabBar().GetTabText(1), "电子(1)");
    EXPECT_EQ(frame.GetTabBar().GetTabText(2), "电子(2)");
    EXPECT_EQ(frame.GetDescriptorAt(3)->paneName, "");
    EXPECT_TRUE(PaneOf(frame, 1).IsReady());

    ASSERT_TRUE(frame.ReplaceMode(1, MakeTestTab("R")));
    frame.ReorderTabs({4, 3, 2, 1, 0});
    EXPECT_EQ(SymbolsOf(frame), (Texts{"B", "Z", "Y", "R", "A"}));
    EXPECT_EQ(frame.GetCurrentPaneWnd()->GetSymbolId(), "R");

    ASSERT_TRUE(frame.ReplaceModes(1, MakeTabs({"M", "N"})));
    EXPECT_EQ(SymbolsOf(frame), (Texts{"M", "N"}));
    EXPECT_TRUE(PaneOf(frame, 1).IsReady());
}

TEST_F(PaneFrame, GivesASymbolToHiddenTabsOnlyWhenTheyAreLinked)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "ready", "never shown", "locked"}));
    PaneOf(frame, 3).GetSettings().isLocked = true;
    frame.SwitchToIndex(1);
    frame.SwitchToIndex(0);
    frame.SendSymbolToModes("B");
    EXPECT_EQ(SymbolsOf(frame), (Texts{"B", "ready", "never shown", "locked"}));
    frame.SendSymbolToModes("other group", nullptr, 5);
    EXPECT_EQ(frame.GetTabBar().GetTabText(0), "B 多图比较");

    frame.GetPlace().multiSync = true;
    PaneOf(frame, 1).TakeTold();
    frame.SyncCurrentSymbol();
    EXPECT_EQ(SymbolsOf(frame), (Texts{"B", "B", "B", "locked"}));
    EXPECT_EQ(PaneOf(frame, 1).TakeTold(), Texts{"symbol B"});
    EXPECT_EQ(PaneOf(frame, 2).TakeTold(), Texts{});

    PaneOf(frame, 0).GetSettings().list = {kListUser, "L"};
    frame.SyncLists();
    EXPECT_EQ(PaneOf(frame, 1).TakeTold(), Texts{"list 1,L"});
    EXPECT_EQ(PaneOf(frame, 2).GetListText(), "1,L");

    frame.InsertModes(0, CPaneFrame::Tabs(1));
    ASSERT_TRUE(frame.SelectMode(kTestPane));
    EXPECT_EQ(frame.GetCurrentPaneWnd()->GetSymbolId(), "B");
}

TEST_F(PaneFrame, KeepsTheSettingsOfAKindThatTheProgramLacks)
{
    CPaneDescriptor stored;
    const CXmlNode element = ParseXml("<Modes><Param Rect='1,1,9,9' Mode='10' SyncID='-1'/>"
                                      "<Mode Index='10' Init='1' Bars='120'/></Modes>");
    ASSERT_TRUE(stored.LoadModes({element, CAttrSet::Use::Read}, kPageVersion));
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(std::make_unique<CPaneDescriptor>(stored));
    page.AddPlace(Owned<CPaneDescriptor>());
    page.AddPlace(MakeTabs({"A", "B"}));
    input::SavePicture(page, "pane-frames");

    EXPECT_EQ(frame.GetTabTitle(0), "技术分析");
    EXPECT_FALSE(frame.GetCommandFace(cmd::LargerFont).IsEnabled());
    EXPECT_EQ(GetOfferedPaneKinds(), std::vector{kTestPane});
    EXPECT_FALSE(frame.SelectMode(pane::News));
    const CXmlNode saved = MakeXml("Modes");
    ASSERT_TRUE(frame.GetDescriptorAt(0)->SaveModes({saved, CAttrSet::Use::Write}, kPageVersion));
    EXPECT_EQ(saved.GetChildren().back().GetAttribute("Bars"), "120");
}
} // namespace
