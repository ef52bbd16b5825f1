#include "base/AppSettings.h"
#include "panes/tests/Places.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Pages.h"
#include "resources/dialogs/Panes.h"
#include "resources/pictures/Wizard.h"
#include "ui/Bitmap.h"
#include "ui/Lists.h"

namespace
{
using Sheet = dialog::PaneSettings;
using Wizard = dialog::PaneWizard;

class PaneSettings : public PlaceTest
{
    void TearDown() override { GetDefaultModes() = {}; }
};

void Enter(const CString& text)
{
    ASSERT_TRUE(FindControl(kTestEdit));
    FindControl(kTestEdit)->SetWindowText(text);
}

CString Shown() { return FindControl(kTestEdit) ? FindControl(kTestEdit)->GetWindowText() : "no edit"; }

void ClickSecondTab() { input::Click(*FindControl(Sheet::Tabs), {80, 10}); }

TEST_F(PaneSettings, HaveAPictureOfEachKindInTheWizard)
{
    const CImageList looks(bitmap::PaneLooks);
    for (int kind = pane::Tick; kind < pane::kKindCount; ++kind)
        EXPECT_TRUE(IsSpecialPaneMode(kind) || !looks.GetImage(kind - pane::Tick).IsEmpty()) << kind;
}

TEST_F(PaneSettings, ReachThePaneFromAllPagesAndOnlyWithOk)
{
    CTestPage page;
    CTestPaneWnd& pane = PaneOf(page.AddPlace(MakeTabs({"A"})), 0);
    Execute(page, cmd::PaneSettings, {[] { Enter("B"); }, ClickSecondTab, [] { input::PressKey(VK_ESCAPE); }});
    EXPECT_EQ(pane.GetSymbolId(), "A");
    EXPECT_FALSE(page.change);

    Execute(page,
            cmd::PaneSettings,
            {[] { Enter("B"); },
             ClickSecondTab,
             [] {
                 Enter("99");
                 EXPECT_EQ(GetActiveWindow()->GetWindowText(), "多图比较设定");
                 input::SavePicture(*GetActiveWindow(), "pane-settings");
             },
             [] { Press(Sheet::Ok); },
             [] { EXPECT_NE(Find(input::AnswerBox(DialogResult::Ok), "32"), -1); },
             [] { input::Type("24"); },
             [] { input::PressKey(VK_RETURN); }});
    EXPECT_EQ(pane.GetSymbolId(), "B");
    EXPECT_EQ(pane.GetSettings().fontSize, 24);
    EXPECT_EQ(page.change, PageChange::Content);
}

TEST_F(PaneSettings, BecomeTheDefaultsAndComeBackFromThem)
{
    CTestPage page;
    CTestPaneWnd& first = PaneOf(page.AddPlace(MakeTabs({"A"})), 0);
    CTestPaneWnd& second = PaneOf(page.AddPlace(MakeTabs({"B"})), 0);
    const auto yes = [] { input::AnswerBox(DialogResult::Yes); };
    GetDefaultModes().NeedModeData(pane::Bar)->fontSize = 31;
    ASSERT_TRUE(SaveDefaultModes());
    GetDefaultModes() = {}; // so it was another program
    Execute(
        first,
        cmd::PaneSettings,
        {ClickSecondTab, [] { Enter("28"); }, [] { Press(Sheet::SetAsDefaults); }, yes, [] { Press(Sheet::Cancel); }});
    GetDefaultModes() = {};
    LoadDefaultModes();
    EXPECT_EQ(GetDefaultModes().NeedModeData(pane::Bar)->fontSize, 31);

    Execute(second,
            cmd::PaneSettings,
            {ClickSecondTab,
             [] { Press(Sheet::UseDefaults); },
             yes,
             [] { EXPECT_EQ(Shown(), "28"); },
             [] { Press(Sheet::Ok); }});
    EXPECT_EQ(second.GetSettings().fontSize, 28);
    Execute(second,
            cmd::PaneSettings,
            {ClickSecondTab,
             [] { Enter("99"); },
             [] { Press(Sheet::UseDefaults); },
             yes,
             [] { EXPECT_EQ(Shown(), "28") << "what he cannot have is replaced, too"; },
             [] { Press(Sheet::UseDefaults); },
             yes,
             [] { EXPECT_NE(Shown(), "28") << "he had his own already, and gets the program's"; },
             [] { Press(Sheet::Cancel); }});
    EXPECT_EQ(second.GetSymbolId(), "B");
    EXPECT_NE(first.GetSettings().fontSize, 28);
}

TEST_F(PaneSettings, AnEmptyPlaceIsActivatedByOneClickAndFilledByTheWizardOnTheNext)
{
    CTestPage page;
    page.AddPlace(MakeTabs({"A"}));
    CPaneFrame& empty = page.AddPlace(Owned<CPaneDescriptor>());
    input::Click(empty, {50, 50});
    ASSERT_TRUE(empty.IsActiveFrame());

    const auto enter = [] {
        for (const bool isDown : {true, true, false}) // it leads one step further however long it is held down
            input::HoldKey(VK_RETURN, isDown);
    };
    input::During({[] {
                       EXPECT_FALSE(FindControl(Wizard::Back)->IsWindowEnabled());
                       EXPECT_FALSE(FindControl(dialog::PaneKindChoice::Summary)->GetWindowText().empty());
                       input::SavePicture(*GetActiveWindow(), "pane-wizard");
                   },
                   enter,
                   [] { Enter("B"); },
                   [] { Press(Wizard::Next); },
                   [] {
                       EXPECT_FALSE(FindControl(Wizard::Next)->IsWindowEnabled());
                       Enter("20");
                   },
                   [] { Press(Wizard::Back); },
                   [] { EXPECT_EQ(Shown(), "B"); },
                   [] { Press(Wizard::Finish); }},
                  [&] {
                      input::Click(empty, {150, 150});
                      input::Settle();
                  });
    EXPECT_EQ(SymbolsOf(empty), Texts{"B"});
    EXPECT_EQ(PaneOf(empty, 0).GetSettings().fontSize, 20);
    EXPECT_TRUE(PaneOf(empty, 0).IsReady());
    EXPECT_TRUE(PaneOf(empty, 0).HasFocus());
}

TEST_F(PaneSettings, TheWizardAsksBeforeItReplacesAPaneOfTheSameKind)
{
    CTestPage page;
    CPaneFrame& frame = page.AddPlace(MakeTabs({"A"}));
    for (const DialogResult answer : {DialogResult::No, DialogResult::Yes}) {
        Execute(page,
                cmd::SetupWizard,
                {[] { Press(Wizard::Next); },
                 [] { Enter("B"); },
                 [] { Press(Wizard::Finish); },
                 [answer] { input::AnswerBox(answer); }});
        EXPECT_EQ(SymbolsOf(frame), Texts{answer == DialogResult::Yes ? "B" : "A"});
    }
}

TEST_F(PaneSettings, OfASystemPageAreOnlyForThoseWhoMakeSuchPages)
{
    using Item = dialog::SystemPageMode;
    CTestPage page;
    CTestModeData& settings = PaneOf(page.AddPlace(MakeTabs({"A"})), 0).GetSettings();
    settings.syncTradeBar = true;
    EXPECT_FALSE(page.ExecuteCommand(cmd::SystemPageSettings));

    GetAppSettings().editsSystemPages = true;
    Execute(page,
            cmd::SystemPageSettings,
            {[] {
                 input::SavePicture(*GetActiveWindow(), "system-page-mode");
                 FindControl(Item::Symbol)->Click();
             },
             [] { Press(Item::Ok); }});
    GetAppSettings().editsSystemPages = false;
    EXPECT_TRUE(settings.useUserSymbol);
    EXPECT_FALSE(settings.useUserFont);
    EXPECT_TRUE(settings.syncTradeBar);
}
} // namespace
