/*
 * Checks the split page's arithmetic on its own and then the page in a running program. The
 * fixture logs in, opens the page and compares the symbols its panes show with those of the
 * default list. Input comes as keys, clicks and commands, so the tests pass through the same
 * routes as a user's actions. Where a dialog or menu is open, the steps given to input::During act
 * on it while the call that opened it is still waiting.
 */
#include "base/AppSettings.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageDocTemplate.h"
#include "panes/PaneFrame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Split.h"
#include "resources/commands/Symbols.h"
#include "resources/dialogs/Split.h"
#include "resources/texts/Split.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"
#include "tick/split/SplitPageView.h"
#include "tick/testing/TickPage.h"

namespace
{
TEST(SplitParameters, SayWhichSymbolEachPlaceShows)
{
    struct Case {
        int count;
        const char* extra;
        std::vector<int> positions; // by place; -1: none
    };
    // The first two cases have two rows, so their positions repeat. The last is the special page,
    // where places 3 and 4 have none.
    const Case kCases[] = {
        {2, "", {0, 1, 0, 1}},
        {3, "", {0, 1, 2, 0, 1, 2}},
        {4, "", {0, 1, 2, 3}},
        {9, "BruxSPPage", {0, 1, 2, -1, -1, 3, 6, 5, 4}},
    };
    for (const auto& [count, extra, positions] : kCases) {
        const SplitParameters parameters{.symbolCount = count, .extra = extra};
        for (int place = 0; place < std::ssize(positions); ++place)
            EXPECT_EQ(parameters.GetPosition(place).value_or(-1), positions[place]) << count << " " << place;
    }
    // These use the default of three symbols a page. Starting at 9 in a list of 10, a step forward
    // gives 12 and wraps to 0; starting at 0 in a list of 9, a step back gives 8 / 3 * 3 = 6. An
    // empty list leaves the index alone.
    for (const auto& [from, step, length, to] :
         {std::array{9, 1, 10, 0}, {0, -1, 10, 9}, {0, -1, 9, 6}, {3, 1, 9, 6}, {0, 1, 0, 0}}) {
        SplitParameters parameters{.baseSymbolIndex = from};
        parameters.TurnPage(step, length);
        EXPECT_EQ(parameters.baseSymbolIndex, to) << from << " of " << length;
    }
    EXPECT_EQ(SplitParameters::GetNextContent(31, 1), 1);
    EXPECT_EQ(SplitParameters::GetNextContent(1, -1), 31);
    // 39 is not among the contents, so it has no next one.
    EXPECT_FALSE(SplitParameters::GetNextContent(39, 1));

    // The quote, the less-than sign and the ampersand have to be escaped in XML and come back
    // unchanged.
    SplitParameters stored{.fontSize = 14, .textFontFace = "\"<&", .watchListID = "1,A", .extra = "x"};
    EXPECT_EQ(SplitParameters::Load(stored.Save()), stored);
    // Well-formed text that lacks the other required attributes is refused, as is text that is no
    // XML.
    EXPECT_FALSE(SplitParameters::Load("<data FontSize='14'/>"));
    EXPECT_FALSE(SplitParameters::Load("nothing"));
}

class SplitPage : public testing::Test
{
protected:
    // Logging in comes before the link is opened, and the pending work is let finish so that the
    // tests find a complete page.
    SplitPage()
    {
        page_.GetProgram().LogIn("2330.TW");
        Frame().SetForegroundWindow();
        Frame().OpenLink("page://[Kyro.RCFILE]\\SPLIT");
        input::Settle();
    }

    CMainFrame& Frame() const { return page_.GetFrame(); }
    CSplitPageView& View() const
    {
        // The cast to a reference throws if another page is active, so a test that calls this
        // after leaving the page fails at once.
        return dynamic_cast<CSplitPageView&>(*Frame().GetActiveChildDocument()->GetContentWindow());
    }
    // Each place must hold a tick pane, since the result of GetSymbolPane is used untested; the
    // order form of a special page would give null here.
    std::vector<CString> Symbols() const
    {
        std::vector<CString> symbols;
        for (int place = 0; place < View().GetPaneCount(); ++place)
            symbols.push_back(View().GetSymbolPane(place)->GetSymbolId());
        return symbols;
    }
    // Reads the default list directly, so the expected symbols do not depend on the page's own
    // paging.
    std::vector<CString> Listed(std::vector<int> indexes) const
    {
        CListID list(kListDefault, {});
        const std::shared_ptr<CStockList> symbols = GetStockMgr()->CreateList(list);
        std::vector<CString> ids;
        for (const int index : indexes)
            ids.push_back(symbols->GetSymbolID(index));
        return ids;
    }
    void Look(const CString& name)
    {
        EXPECT_TRUE(Await([this] {
            for (int place = 0; place < View().GetPaneCount(); ++place) {
                const CStockKey* const key = View().GetSymbolPane(place)->GetStockKey();
                // A pane that has a stock key but no trades yet keeps the wait going. One without
                // a key, such as a blank place, is not waited for.
                if (key && key->GetTickCurrentIndex(tick::Trades) == 0) return false;
            }
            return true;
        }));
        input::Settle();
        page_.SavePicture(name);
    }

    CTickPage page_;
};

TEST_F(SplitPage, ShowsTheListAFewSymbolsAtATime)
{
    EXPECT_EQ(Symbols(), Listed({0, 1, 2, 0, 1, 2}));
    Look("SplitThree");
    input::PressKey(VK_NEXT);
    EXPECT_EQ(Symbols(), Listed({3, 4, 5, 3, 4, 5}));
    input::PressKey(VK_PRIOR);
    // The first key returns to index 0 and the second wraps. With 42 symbols the last page of
    // three begins at 41 / 3 * 3 = 39.
    input::PressKey(VK_PRIOR); // from the first page to the last
    EXPECT_EQ(Symbols(), Listed({39, 40, 41, 39, 40, 41}));

    // A row changes what it shows, and both rows follow a symbol that is picked in one.
    EXPECT_EQ(View().GetSymbolPane(1)->GetModeData()->subchart, tickview::Trades);
    // Place 0 is active, so the first row moves on from Trades to BestFive, the next in kContents.
    // Place 4 is in the second row and keeps its chart.
    input::PressKey(VK_SPACE);
    EXPECT_EQ(View().GetSymbolPane(1)->GetModeData()->subchart, tickview::BestFive);
    EXPECT_EQ(View().GetSymbolPane(4)->GetModeData()->subchart, tickview::Chart);
    // Place 0 takes the symbol as the active one, and place 3 follows because 3 % 3 is also
    // position 0.
    SendMessage(View().GetSafeHwnd(), WM_SETSYMBOL(CString("2501.TW")));
    EXPECT_EQ(View().GetSymbolPane(0)->GetSymbolId(), "2501.TW");
    EXPECT_EQ(View().GetSymbolPane(3)->GetSymbolId(), "2501.TW");

    // A new count starts at the list's beginning again, and four symbols have no second row.
    Frame().ExecuteCommand(cmd::FourSymbols);
    EXPECT_EQ(Symbols(), Listed({0, 1, 2, 3}));
    Frame().ExecuteCommand(cmd::NineSymbols);
    EXPECT_EQ(View().GetPaneCount(), 9);
    // Back from index 0 by nines leads to 41 / 9 * 9 = 36. Place 6 would then need index 42, one
    // past the last, so it is blank.
    input::PressKey(VK_PRIOR);
    EXPECT_EQ(Symbols()[6], CString(text::BlankPlace)) << "42 symbols fill four pages and six places";
    Look("SplitNine");

    const int size = View().GetSymbolPane(0)->GetModeData()->fontSize;
    EXPECT_TRUE(Frame().GetCommandFace(cmd::LargerFont).IsEnabled());
    Frame().ExecuteCommand(cmd::LargerFont);
    // The last pane is checked although the first is active, which shows that the command reaches
    // the others too.
    EXPECT_GT(View().GetSymbolPane(8)->GetModeData()->fontSize, size);

    // The page comes back as it was left.
    const std::vector<CString> before = Symbols();
    Frame().OpenLink("page://[Kyro.RCFILE]\\HOME");
    input::Settle();
    Frame().OpenLink("page://[Kyro.RCFILE]\\SPLIT");
    input::Settle();
    EXPECT_EQ(Symbols(), before);
}

TEST_F(SplitPage, ItsSettingsChooseListCountAndContents)
{
    // These three steps run in turn while the settings dialog is open; the last one closes it with
    // Ok.
    const auto look = [] { input::SavePicture(*GetActiveWindow(), "SplitSettings"); };
    const auto choose = [] {
        auto& sheet = dynamic_cast<CDialog&>(*GetActiveWindow());
        EXPECT_TRUE(sheet.GetDlgItem(dialog::SplitPage::SecondRow)->IsWindowEnabled());
        sheet.GetDlgItem(dialog::SplitPage::Six)->Click();
        // Six symbols fill all six places once, so there is no second row to choose a content for.
        EXPECT_FALSE(sheet.GetDlgItem(dialog::SplitPage::SecondRow)->IsWindowEnabled());
        sheet.GetDlgItem(dialog::SplitPage::FirstRow)->SetCurSel(1);
        EXPECT_EQ(input::FindCutTexts(sheet), std::vector<CString>());
    };
    const auto confirm = [] { dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::SplitPage::Ok)->Click(); };
    input::During({look, choose, confirm}, [this] { Frame().ExecuteCommand(cmd::PaneSettings); });
    input::Settle();
    EXPECT_EQ(Symbols(), Listed({0, 1, 2, 3, 4, 5}));
    // Place 5 would be in the second row with three symbols. With six it takes the first row's
    // content.
    EXPECT_EQ(View().GetSymbolPane(5)->GetModeData()->subchart, tickview::Quote);

    // Another font leaves him where he is in the list.
    const auto chooseFont = [] {
        dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::SplitPage::FontSize)->SetCurSel(0);
    };
    input::PressKey(VK_NEXT);
    input::During({chooseFont, confirm}, [this] { Frame().ExecuteCommand(cmd::PaneSettings); });
    input::Settle();
    // The key moved the page to index 6, and the rebuild after the font change has to keep it
    // there.
    EXPECT_EQ(Symbols(), Listed({6, 7, 8, 9, 10, 11}));

    // Its own menu, whatever a pane would show. What would break the grid is no item of it.
    const auto lookAtMenu = [this] { input::SavePicture(Frame(), "SplitMenu"); };
    input::During({lookAtMenu, [] { input::PressKey(VK_ESCAPE); }}, [this] {
        // The click lands in a pane that is not active yet; the menu activates its frame, which
        // the check of activePane below confirms.
        input::Click(*View().GetSymbolPane(4), {60, 120}, input::Button::Right);
    });
    EXPECT_EQ(View().GetCurrentPage()->activePane, 4);
    EXPECT_FALSE(Frame().GetCommandFace(cmd::CopyPlace).IsEnabled());
}

TEST_F(SplitPage, WhatHeSetsInTwoWorkspacesIsStoredWithoutAQuestion)
{
    CkyDoc& here = *Frame().GetActiveChildDocument();
    CkyDoc& there = *CPageDocTemplate(Frame()).OpenInChildQuietly("page://[Kyro.RCFILE]\\SPLIT", 1);
    for (CkyDoc* const document : {&there, &here}) {
        // Opening builds the places without marking the page. The font command then writes the
        // parameters as a change of content, which raises the level to Major.
        EXPECT_EQ(document->GetModifiedLevel(), ModifiedLevel::None) << "he has only opened it";
        document->GetContentWindow()->ExecuteCommand(cmd::LargerFont);
        EXPECT_EQ(document->GetModifiedLevel(), ModifiedLevel::Major);
        // Both documents hold the same page and are saved one after the other; the second must get
        // through without asking about the first one's changes.
        EXPECT_TRUE(document->SaveSilently());
    }
}

TEST_F(SplitPage, SettingsForAPageThatHasGoneMeanwhileChangeNoOther)
{
    CDialog* sheet = nullptr;
    const auto openAnotherPage = [&] {
        // The sheet is remembered here because the second step has to press Ok after the page
        // beneath it has been replaced.
        sheet = dynamic_cast<CDialog*>(GetActiveWindow());
        sheet->GetDlgItem(dialog::SplitPage::Six)->Click();
        Frame().OpenLink("page://[Kyro.RCFILE]\\HOME"); // as a notice does
    };
    input::During({openAnotherPage, [&] { sheet->GetDlgItem(dialog::SplitPage::Ok)->Click(); }},
                  [this] { SendMessage(View().GetSafeHwnd(), WM_COMMAND(cmd::PaneSettings)); });
    // The active document now shows the other page. Its empty splitData proves that the settings
    // confirmed late were not written into it.
    EXPECT_EQ(Frame().GetActiveChildDocument()->GetPageModel()->pages[0]->splitData, "");
}
} // namespace
