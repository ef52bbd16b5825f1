/*
 * Drives a real tab bar inside a small owner window, and the two dialogs that go with it, by
 * simulated clicks and keys. What the bar reports comes back as messages, which the owner records
 * for the tests to compare with the expected order. Layout is checked at hundreds of lengths by
 * the rectangles that the bar gives for its tabs and buttons. The dialogs are modal, so their
 * steps are handed over as a list and carried out while the dialog runs.
 */
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "edition/Language.h"
#include "pages/PageTabBar.h"
#include "pages/ReorderDlg.h"
#include "pages/RotationSettingDlg.h"
#include "resources/commands/Pages.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Pages.h"
#include "testing/Steps.h"

namespace
{
using Orientation = CPageTabBar::Orientation;
using Button = CPageTabBar::Button;

// Both selection messages end in one list, so a test sees every report in the order in which it
// came.
class Owner : public CWnd
{
public:
    Owner(Orientation orientation, int length, int tabs) : bar(orientation)
    {
        On(WM_PANETABSELECTED, &Owner::OnSelected);
        On(WM_PAGETABSELECTED, &Owner::OnSelected);
        On(WM_TABMENUOPENING, &Owner::OnMenu);
        On(cmd::AddTab, [this] { ++added; });
        const CRect rect = orientation == Orientation::Horizontal ? CRect{0, 0, length, 16} : CRect{0, 0, 25, length};
        // The window is at least 40 by 40 even where the bar is smaller: a row of 220 by 16 gets a
        // window of 220 by 40.
        Create({.rect = Unite(rect, {0, 0, 40, 40}), .style = WS_VISIBLE});
        bar.Create({.parent = this, .rect = rect, .style = WS_CHILD | WS_VISIBLE});
        CModeFontSet fonts;
        fonts.SetFontSize(12);
        bar.SetTabFont(fonts.GetFont(FontKind::Text).GetFont());
        bar.SetColors(CColorSet());
        std::vector<CString> labels;
        for (int index = 0; index < tabs; ++index)
            labels.push_back(Format("报价组合%d", index));
        bar.SetTabs(labels);
        input::Settle();
    }
    // The window has to go here, while the bar and the lists are still alive: members are
    // destroyed only after this body has run.
    ~Owner() override { DestroyWindow(); }

    void Click(const CRect& rect) { input::Click(bar, rect.CenterPoint()); }

    CPageTabBar bar;
    std::vector<int> selected;
    int added = 0;

private:
    void OnSelected(int index) { selected.push_back(index); }
    // Appended behind what the menu holds already, so with two tabs the command is the third item.
    void OnMenu(TabMenu& menu) { menu.commands.Append(text::InsertEmpty, cmd::AddTab); }
};

class TabBar : public testing::Test
{
    // A fatal failure here keeps the test's body from running at all.
    void SetUp() override { ASSERT_NE(LoadLanguageLibrary(0), ""); }
};

TEST_F(TabBar, ShowsAllOfTheCurrentTabAndNothingUnderTheArrowsAtEveryLength)
{
    for (const Orientation orientation : {Orientation::Horizontal, Orientation::Vertical}) {
        const bool isRow = orientation == Orientation::Horizontal;
        const auto lengthOf = [isRow](const CRect& rect) { return isRow ? rect.Width() : rect.Height(); };
        Owner owner(orientation, 1200, 8);
        CPageTabBar& bar = owner.bar;
        EXPECT_TRUE(bar.GetButtonRect(Button::Next).IsEmpty());
        // At 1200 all eight tabs fit, so this is the length of a tab that nothing cuts off. It is
        // the measure for the short bars below.
        const int whole = lengthOf(bar.GetTabRect(7));

        for (int length = 200; length < 400; ++length) {
            bar.MoveWindow(isRow ? CRect{0, 0, length, 16} : CRect{0, 0, 25, length});
            // The order makes the bar scroll from its end to its start and then forward again, so
            // neither direction goes untried.
            for (const int current : {7, 3, 0, 5}) {
                bar.SelectTab(current);
                // An assertion and not an expectation: it ends the test at the first bad length,
                // where 800 selections for each orientation could otherwise all complain.
                ASSERT_GE(lengthOf(bar.GetTabRect(current)), whole) << length << ' ' << current;
                for (int index = 0; index < 8; ++index) {
                    for (const Button arrow : {Button::Previous, Button::Next})
                        ASSERT_TRUE(Intersect(bar.GetTabRect(index), bar.GetButtonRect(arrow)).IsEmpty());
                }
            }
        }
        // Selecting by code is not reported. Only what the customer does reaches the owner.
        EXPECT_TRUE(owner.selected.empty());
        input::Settle();
        input::SavePicture(owner, isRow ? "tabs-row" : "tabs-column");
    }
    // The temporary owner lives to the end of the statement, so the bar still has its window when
    // it is asked.
    EXPECT_TRUE(Owner(Orientation::Horizontal, 50, 1).bar.GetButtonRect(Button::Next).IsEmpty());
}

TEST_F(TabBar, TellsItsOwnerOfClicksAndStopsAtTheEnds)
{
    // The length must be too small for three tabs, or there would be no arrows to click.
    Owner owner(Orientation::Horizontal, 220, 3);
    owner.Click(owner.bar.GetButtonRect(Button::Previous));
    owner.Click(owner.bar.GetTabRect(1));
    owner.Click(owner.bar.GetButtonRect(Button::Next));
    owner.Click(owner.bar.GetButtonRect(Button::Next));
    // Previous on tab 0 and the second Next on tab 2 report nothing. Between them come the click
    // on tab 1 and the step from 1 to 2.
    EXPECT_EQ(owner.selected, (std::vector{1, 2}));
    EXPECT_EQ(input::Rest(owner.bar, owner.bar.GetTabRect(2).CenterPoint()), "报价组合2");
}

TEST_F(TabBar, OffersTabsAndTheOwnersCommandsInItsMenu)
{
    Owner owner(Orientation::Horizontal, 400, 2);
    const auto choose = [&owner](int item) {
        const auto press = [item] {
            // Nothing is marked when the menu opens, so item 0 needs one press of the arrow key
            // and item 2 needs three.
            for (int step = 0; step <= item; ++step)
                input::PressKey(VK_DOWN);
            input::PressKey(VK_RETURN);
        };
        // The click does not return while the menu is open. The keys must therefore be pressed
        // during it, not after it.
        input::During({press}, [&owner] { owner.Click(owner.bar.GetButtonRect(Button::Menu)); });
    };
    choose(0); // is the current one
    choose(1);
    choose(2);
    // Item 0 adds no entry, since that tab was selected already; item 1 adds the 1, and item 2 is
    // counted in the other check.
    EXPECT_EQ(owner.selected, std::vector{1});
    EXPECT_EQ(owner.added, 1);
}

TEST_F(TabBar, NamesTheCommonSymbolOnTheCurrentTabOnly)
{
    Owner owner(Orientation::Horizontal, 400, 0);
    owner.bar.SetTabs({"台积电 走势", "台积电 新闻", "台积电"});
    owner.bar.SetCommonPrefix("台积电");
    // The first tab is current after the tabs are set, and keeps its whole text.
    EXPECT_EQ(owner.bar.GetShownText(0), "台积电 走势");
    EXPECT_EQ(owner.bar.GetShownText(1), "新闻");
    // This label is nothing but the prefix. Without it the tab would be blank, so it stays.
    EXPECT_EQ(owner.bar.GetShownText(2), "台积电");
}

TEST_F(TabBar, ReordersAndRenamesButNeverToAnEmptyOrTakenName)
{
    using Item = dialog::Reorder;
    CReorderDlg dialog(nullptr, {"甲", "乙", "丙"});
    const auto enter = [](const char* name) {
        // The pointer is captured by value and leads to a literal, so the step may run long after
        // this call has returned.
        return [name] {
            input::Type(name);
            input::PressKey(VK_RETURN);
        };
    };
    const auto expectRefusal = [](TextId why) {
        return [why] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), CString(why)); };
    };
    // The first entry is selected at the start, hence no way up. After Down the order is 乙, 甲, 丙,
    // and the renaming concerns 甲. Each refusal leaves the name open to be typed again, so Rename
    // is clicked only once. Spaces around a name don't count: " 丙 " is taken, " " is empty, and "丁
    // " becomes 丁.
    input::Run(dialog,
               {[&] {
                    EXPECT_FALSE(dialog.GetDlgItem(Item::Up)->IsWindowEnabled());
                    dialog.GetDlgItem(Item::Down)->Click();
                    input::SavePicture(dialog, "reorder");
                },
                [&] { dialog.GetDlgItem(Item::Rename)->Click(); },
                enter(" 丙 "),
                expectRefusal(text::SameName),
                enter(" "),
                expectRefusal(text::NoName),
                enter("丁 "),
                [&] { dialog.GetDlgItem(Item::Ok)->Click(); }});
    CString order;
    // Each name is followed by the place it had before, which shows that a renamed and moved entry
    // can still be traced: 丁 was number 0.
    for (const auto& [name, formerIndex] : dialog.GetEntries())
        order += Format("%s%d", name, formerIndex);
    EXPECT_EQ(order, "乙1丁0丙2");
}

TEST_F(TabBar, RotatesNoFasterThanEveryThreeSeconds)
{
    using Item = dialog::Rotation;
    CRotationSettingDlg dialog(nullptr, false, 5);
    const auto finishWith = [&dialog](const char* seconds) {
        return [&dialog, seconds] {
            dialog.GetDlgItem(Item::Seconds)->SetWindowText(seconds);
            dialog.GetDlgItem(Item::Ok)->Click();
        };
    };
    input::Run(dialog,
               {[&] {
                    // The seconds can't be edited while rotation is off, as it is when this dialog
                    // opens.
                    EXPECT_FALSE(dialog.GetDlgItem(Item::Seconds)->IsWindowEnabled());
                    dialog.GetDlgItem(Item::On)->Click();
                    input::SavePicture(dialog, "rotation");
                },
                finishWith("2")});
    EXPECT_TRUE(dialog.Rotates());
    // The 2 is raised to 3 without a question. A refusal would have left the dialog open.
    EXPECT_EQ(dialog.GetSeconds(), 3);
}
} // namespace
