#include "panes/tests/Places.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/dialogs/Pages.h"
#include "resources/dialogs/Panes.h"
#include "ui/Lists.h"
#include "ui/OpenDialogs.h"

namespace
{
using PlaceCommands = PlaceTest;

const auto kAgree = [] { input::AnswerBox(DialogResult::Ok); };
const auto kRefuse = [] { input::AnswerBox(DialogResult::Cancel); };

TEST_F(PlaceCommands, AreGreyWhereThePlaceMustNotChange)
{
    constexpr CommandId kSetKind{cmd::SetPaneKind.first + kTestPane - 1};
    const std::vector<std::pair<char, CommandId>> commands = {{'a', cmd::AddTab},
                                                              {'d', cmd::DeleteTab},
                                                              {'n', cmd::RenameTab},
                                                              {'o', cmd::OrderTabs},
                                                              {'l', cmd::LinkTabs},
                                                              {'r', cmd::RotateTabs},
                                                              {'w', cmd::SetupWizard},
                                                              {'k', kSetKind},
                                                              {'s', cmd::PaneSettings},
                                                              {'f', cmd::LargerFont}};
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "B"}));
    PageModel& model = *page.GetPageModel();
    bool nothing = false;
    const std::vector<std::pair<bool*, CString>> cases = {{&nothing, "adnolrwksf"},
                                                          {&model.lock, "f"},
                                                          {&model.system, "sf"},
                                                          {&model.rotate, "kf"},
                                                          {&frame.GetPlace().rotate, "lrkf"}};
    for (const auto& [flag, wanted] : cases) {
        *flag = true;
        CString enabled;
        for (const auto& [letter, command] : commands) {
            if (page.GetCommandFace(command).IsEnabled()) enabled += letter;
        }
        EXPECT_EQ(enabled, wanted);
        *flag = false;
    }
    EXPECT_FALSE(page.GetCommandFace(cmd::ChartPaneWizard).isHandled);
}

TEST_F(PlaceCommands, AddATabOfTheSameGroupAndAskForItsContent)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTestTab("A", 3));
    Execute(page, cmd::AddTab, {[] { Press(dialog::PaneWizard::Cancel); }});
    EXPECT_EQ(SymbolsOf(frame), Texts{"A"});
    EXPECT_FALSE(frame.GetTabBar().IsWindowVisible());
    Execute(page, cmd::AddTab, {[] { Press(dialog::PaneWizard::Finish); }});

    EXPECT_EQ(SymbolsOf(frame), (Texts{"A", ""}));
    EXPECT_EQ(frame.GetCurrentPaneDescriptor()->syncID, 3);
    EXPECT_TRUE(PaneOf(frame, 1).IsReady());
    EXPECT_TRUE(frame.GetTabBar().IsWindowVisible());
    EXPECT_EQ(page.change, PageChange::Content);
}

// Beside its button, a click may be meant for what he does there next.
TEST_F(PlaceCommands, AskForTheContentOfAnEmptyPlaceAtTheFirstClickOnItsButton)
{
    CTestPage page;
    page.AddPlace(MakeTestTab());
    for (const bool isOnButton : {false, true}) {
        CPaneFrame& place = page.AddPlace(std::make_unique<CPaneDescriptor>());
        const CWnd& pane = *place.GetPane(0);
        bool hasAsked = false;
        const auto leave = [&hasAsked] {
            hasAsked = !GetOpenDialogs().empty();
            if (hasAsked) Press(dialog::PaneWizard::Cancel);
        };
        input::During({leave}, [&] {
            input::Click(pane, isOnButton ? pane.GetClientRect().CenterPoint() : CPoint{5, 5});
            input::Settle();
        });
        EXPECT_EQ(hasAsked, isOnButton);
        EXPECT_EQ(page.GetActivePaneFrame(), &place);
    }
}

TEST_F(PlaceCommands, StopAtTheLimitsOfPlaceAndPageSet)
{
    CTestPage page;
    CPaneFrame& first = page.AddPlace(MakeTabs({"A"}));
    for (const int count : {16, 16, 16, 15})
        page.AddPlace(MakeTabs(Texts(count, "X")));
    Execute(first, cmd::AddTab, {[] { EXPECT_NE(Find(input::AnswerBox(DialogResult::Ok), "64"), -1); }});
    EXPECT_EQ(first.GetTabCount(), 1);
    EXPECT_FALSE(page.GetChildren()[1]->GetCommandFace(cmd::AddTab).IsEnabled());
}

TEST_F(PlaceCommands, DeleteTheCurrentTabOnlyAfterAQuestionAndNeverTheLast)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "B", "C"}));
    frame.SwitchToIndex(1);
    Execute(page, cmd::DeleteTab, {kRefuse});
    EXPECT_EQ(SymbolsOf(frame), (Texts{"A", "B", "C"}));
    EXPECT_FALSE(page.change);

    PaneOf(frame, 0).TakeTold();
    Execute(page, cmd::DeleteTab, {kAgree});
    EXPECT_EQ(SymbolsOf(frame), (Texts{"A", "C"}));
    EXPECT_EQ(PaneOf(frame, 0).TakeTold(), Texts{"active"});
    Execute(page, cmd::DeleteTab, {kAgree});
    EXPECT_EQ(SymbolsOf(frame), Texts{"C"});
    EXPECT_TRUE(PaneOf(frame, 0).IsReady());
    EXPECT_FALSE(page.ExecuteCommand(cmd::DeleteTab));
}

// The button that agrees has one id in all dialogs.
TEST_F(PlaceCommands, DoNothingWhenThePlaceEndsUnderTheirDialog)
{
    for (const CommandId command : {cmd::RenameTab, cmd::SetupWizard, cmd::PaneSettings, cmd::DeleteTab}) {
        CTestPage page;
        CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "B"}));
        Execute(page, command, {[&] { frame.DestroyWindow(); }, [] { Press(dialog::PaneWizard::Finish); }});
        EXPECT_FALSE(page.change);
    }
}

TEST_F(PlaceCommands, RenameAndReorderTabsWhileTheOthersKeepFollowingTheirPanes)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "B"}));
    Execute(page, cmd::RenameTab, {[] { input::Type("电子股"); }, [] { input::PressKey(VK_RETURN); }});
    Execute(page, cmd::OrderTabs, {[] { Press(dialog::Reorder::Down); }, [] { Press(dialog::Reorder::Ok); }});

    EXPECT_EQ(SymbolsOf(frame), (Texts{"B", "A"}));
    EXPECT_EQ(frame.GetCurrentMode(), 1);
    EXPECT_EQ(frame.GetTabBar().GetTabText(1), "电子股");
    EXPECT_EQ(frame.GetDescriptorAt(0)->paneName, "");
}

TEST_F(PlaceCommands, LinkTheTabsToTheCurrentOne)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "B"}));
    PaneOf(frame, 0).GetSettings().list = {kListUser, "L"};
    Execute(page, cmd::LinkTabs, {kAgree});
    EXPECT_TRUE(page.GetCommandFace(cmd::LinkTabs).checked);
    EXPECT_EQ(page.TakeTold(), (Texts{"list 1,L", "symbol A"}));
    EXPECT_EQ(frame.GetTabBar().GetShownText(1), "多图比较");
    EXPECT_EQ(page.change, PageChange::Content);
}

TEST_F(PlaceCommands, RotateFromTheLastTabToTheFirstWithoutTakingTheKeyboard)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A", "B"}));
    CPaneFrame& other = page.AddPlace(MakeTabs({"C"}));
    Execute(page, cmd::RotateTabs, {[] { Press(dialog::Rotation::On); }, [] { Press(dialog::Rotation::Ok); }});
    ASSERT_TRUE(frame.IsRotating());

    frame.RotateMode();
    EXPECT_TRUE(PaneOf(frame, 1).HasFocus());
    other.SetFocus();
    frame.RotateMode();
    EXPECT_EQ(frame.GetCurrentMode(), 0);
    EXPECT_TRUE(PaneOf(other, 0).HasFocus());
}

TEST_F(PlaceCommands, StepTheFontToItsEndsAndSetTheColumns)
{
    CTestPage page;
    CTestPaneWnd& pane = PaneOf(page.AddPlace(MakeTabs({"A"})), 0);
    pane.GetSettings().fontSize = 30;
    pane.TakeTold();
    EXPECT_TRUE(page.ExecuteCommand(cmd::LargerFont));
    EXPECT_FALSE(page.ExecuteCommand(cmd::LargerFont));
    EXPECT_EQ(pane.GetSettings().fontSize, 32);
    EXPECT_EQ(pane.TakeTold(), Texts{"font"});
    EXPECT_TRUE(page.ExecuteCommand(cmd::DefaultFont));
    EXPECT_TRUE(page.GetCommandFace(cmd::SmallerFont).IsEnabled());
    EXPECT_LT(pane.GetSettings().fontSize, 20);

    EXPECT_TRUE(page.ExecuteCommand(cmd::ArrangeIn3));
    EXPECT_EQ(pane.GetSettings().columns, 3);
    EXPECT_TRUE(page.GetCommandFace(cmd::ArrangeIn3).checked);
    EXPECT_FALSE(page.GetCommandFace(cmd::ArrangeIn1).checked);
}
} // namespace
