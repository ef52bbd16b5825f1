/*
 * Drives the settings sheet of a quote table as a customer would and checks the settings it
 * returns. Edit() opens the sheet on settings_, runs the given steps while it is open, then
 * presses OK and hands back the result. Within the steps, Open() turns to a page and Choose()
 * picks from a box. The settings are prepared before Edit(), because the sheet reads them when it
 * opens.
 */
#include "RvProxy/testing/TestFeed.h"
#include "frame/MainFrame.h"
#include "panes/ModePropertySheet.h"
#include "panes/PaneKinds.h"
#include "quote/QuoteModeData.h"
#include "resources/dialogs/Panes.h"
#include "resources/dialogs/Quotes.h"
#include "symbols/StockMgr.h"
#include "testing/SettingsSheet.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

namespace
{
using Content = dialog::QuoteContentPage;
using Layout = dialog::QuoteLayoutPage;
using Groups = dialog::QuoteGroupsPage;
using Fonts = dialog::QuoteFontPage;

std::shared_ptr<TestFeed> MakeFeed()
{
    // Group S holds the list C, while O is a category without lists. The tests rely on C being the
    // first list under S.
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("1101.TW", "台磐")};
    feed->groups = {{.info = {1, "S", "上市類股", true}},
                    {.info = {1, "C", "水泥"}, .parent = "S", .symbols = {"1101.TW"}},
                    {.info = {1, "O", "上櫃類股", true}}};
    return feed;
}

class QuoteSettingsSheet : public testing::Test
{
protected:
    QuoteSettingsSheet()
    {
        program_.LogIn("1101.TW");
        // The groups arrive after the login. A sheet opened earlier would have no categories to
        // offer.
        EXPECT_TRUE(Await([] { return GetStockMgr()->GetSymbolListMgr()->GetGroupCount(1) > 0; }));
        settings_->ApplyDefaultFonts();
        settings_->init = true;
    }

    // The sheet keeps control until it is closed, so the steps run while it is open. OK is added
    // as the last step, and a caller's steps must therefore leave the sheet open.
    CQuoteModeData Edit(std::vector<std::function<void()>> steps)
    {
        std::unique_ptr<CModeData> changed;
        steps.push_back([this] { sheet_->GetDlgItem(dialog::PaneSettings::Ok)->Click(); });
        input::During(std::move(steps), [&] { changed = sheet_->Edit(program_.GetFrame(), *settings_); });
        // Returned as a copy, since the object itself ends with this function.
        return dynamic_cast<CQuoteModeData&>(*changed);
    }

    CModePropertyPage& Open(int page)
    {
        OpenSettingsPage(*sheet_, page);
        input::Settle();
        return *sheet_->GetPages()[page];
    }

    static void Choose(CComboBox& box, const CString& item)
    {
        box.SetCurSel(box.FindStringExact(item));
        // Setting the selection from code sends no notice, so the page would not learn of the
        // choice without this one.
        box.NotifyParent(CBN_SELCHANGE());
    }

    // Settings are compared by their saved form, which covers whatever is stored without naming
    // each member.
    static CString ToText(const CModeData& settings)
    {
        CAttrSet element(MakeXml("Mode"), CAttrSet::Use::Write);
        settings.Save(element, kPageVersion);
        return element.GetNode().ToText();
    }

    CTestProgram program_{MakeFeed()};
    const std::unique_ptr<CModeData> settings_ = MakeModeData(pane::Quote);
    const std::unique_ptr<CModePropertySheet> sheet_ = MakeSettingsSheet(pane::Quote);
};

TEST_F(QuoteSettingsSheet, ChangesNothingThatTheCustomerOnlyLookedAt)
{
    auto& table = dynamic_cast<CQuoteModeData&>(*settings_);
    // The values are awkward on purpose: a group that the feed lacks and a font that is not
    // installed cannot be found among the choices, and must still come back untouched.
    table.SetListID({kListSymbols, "1101.TW"});
    table.SetGroups({{kListGroup, "S"}, {kListGroup, "gone"}});
    table.lockGroup = true;
    table.bkCue = true;
    table.textFont = "Not installed";
    table.fontSize = 17;
    const auto lookAtAll = [&] {
        input::PictureSheet pictures;
        for (int page = 0; page < std::ssize(sheet_->GetPages()); ++page) {
            // Opening each page is what could change a setting. On the way it is checked that no
            // text is cut off.
            EXPECT_EQ(input::FindCutTexts(Open(page)), std::vector<CString>());
            pictures.Add(*sheet_);
        }
        pictures.Save("quote-settings");
    };
    EXPECT_EQ(ToText(Edit({lookAtAll})), ToText(table));
}

TEST_F(QuoteSettingsSheet, TakesWhatIsChosenOnAllPages)
{
    // The pages are visited out of order and some more than once, so a choice has to survive
    // turning to another page.
    const auto choose = [&] {
        Choose(*Open(0).GetDlgItem(Content::Category), "上市類股");
        Choose(*Open(0).GetDlgItem(Content::Title), "五档");
        // Choosing a title list must show its fields at once, before OK.
        EXPECT_TRUE(Open(0).GetDlgItem(Content::Fields)->GetWindowText().find("买价1/买价2/买价3") != CString::npos);
        Open(2).GetDlgItem(Groups::Groups)->SetCheck(0, true);
        Choose(*Open(3).GetDlgItem(Fonts::Size), "20");
        Open(1).GetDlgItem(Layout::Columns)->SetWindowText("3");
        Open(1).GetDlgItem(Layout::ShowHeader)->Click();
        Open(1).GetDlgItem(Layout::Cycle)->Click();
        Open(1).GetDlgItem(Layout::CycleTime)->SetWindowText("15");
    };
    const CQuoteModeData table = Edit({choose});

    // Only the category was chosen. Its first list, C, is taken with it.
    EXPECT_EQ(table.GetListID()->ToString(), "2,S,C");
    EXPECT_EQ(table.titleListID, "_2");
    // One group was ticked but two are stored, the second being S, to which the table's list
    // belongs.
    EXPECT_EQ(table.GetGroups(), (std::vector<ListGroup>{{kListUser, ""}, {kListGroup, "S"}}))
        << "the category of its list is offered too";
    EXPECT_EQ(table.fontSize, 20);
    EXPECT_EQ(table.GetColumn(), 3);
    EXPECT_FALSE(table.showHeader);
    EXPECT_TRUE(table.cycleMode);
    EXPECT_EQ(table.GetCycleTime(), 15);
}

// The widths that a table has found itself are no setting of his.
TEST_F(QuoteSettingsSheet, LeadsBackFromHisDefaultsToTheProgramsOnes)
{
    // Stands for a table still finding its widths, which must not make it count as different from
    // his defaults.
    dynamic_cast<CQuoteModeData&>(*settings_).autoWidthPending = true;
    // A step of its own, because the box opened by one click is answered by the step that follows.
    const auto yes = [] { input::AnswerBox(DialogResult::Yes); };
    // The header is switched off and that state saved as his defaults. The sheet now equals them,
    // so asking for the defaults must go on to the program's own, which show the header.
    const CQuoteModeData table = Edit({[&] {
                                           Open(1).GetDlgItem(Layout::ShowHeader)->Click();
                                           sheet_->GetDlgItem(dialog::PaneSettings::SetAsDefaults)->Click();
                                       },
                                       yes,
                                       [&] { sheet_->GetDlgItem(dialog::PaneSettings::UseDefaults)->Click(); },
                                       yes});
    EXPECT_TRUE(table.showHeader);
}
} // namespace
