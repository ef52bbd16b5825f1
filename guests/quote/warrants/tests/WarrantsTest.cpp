// The shipped pages for warrants, as a customer uses them on the house market.
#include "resources/texts/Warrants.h"
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/testing/TestFeed.h"
#include "frame/MainFrame.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "panes/OwnerColors.h"
#include "quote/testing/TablePage.h"
#include "quote/warrants/WarrantAnalysis.h"
#include "quote/warrants/WarrantSearchBar.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"
#include "ui/Wait.h"

namespace
{
// Holds one page for each test. Open loads it by name, waits for prices and returns the companion
// the test asks for; the other helpers read from the table of that page.
class WarrantPages : public testing::Test
{
protected:
    template <class Companion>
    Companion& Open(const CString& name)
    {
        page_.Open(name);
        // EXPECT and not ASSERT, which can't be used in a function that returns a value.
        EXPECT_TRUE(page_.AwaitPrices());
        return page_.GetCompanion<Companion>();
    }
    CQuotePaneWnd& Table() const { return page_.GetTable(); }
    CMainFrame& Frame() const { return page_.GetFrame(); }
    CString Cell(const CString& symbol, int field) const { return page_.GetCell(symbol, field); }
    double Number(const CString& symbol, int field) const { return page_.GetNumber(symbol, field); }

    static void TypeInto(CWarrantAnalysis& analysis, int field, const CString& text)
    {
        // The boxes have consecutive ids, so the field's index leads from the first box to the one
        // wanted. A control of another class makes the cast throw.
        auto& edit = dynamic_cast<CEdit&>(*analysis.GetBar().GetDlgItem(CConditionSetDlg::kFirstEdit.value + field));
        edit.SetFocus();
        // What is typed then replaces the old text. It isn't submitted here: the tests press
        // Return themselves.
        edit.SelectAll();
        input::Type(text);
    }

    CTablePage page_;
};

// Goes from the market's values to typed ones and back, and compares the table, the chart and the
// stored settings on the way.
TEST_F(WarrantPages, ATrialReckonsTheTableAndTheChartWithWhatTheCustomerAssumes)
{
    CWarrantAnalysis& analysis = Open<CWarrantAnalysis>("WARRANT_TRIAL");
    CEffectChartWnd& chart = analysis.GetChart();
    const CString call = Table().GetSymbolsInView().front(); // far in the money
    const double strike = Number(call, field::StrikePrice), price = Number(call, field::Price);
    ASSERT_TRUE(Await([&] { return Number(call, field::TheoryPrice) > 0; })); // its volatility comes from history
    // Within a tenth of the price: at a price of 50, the theoretical one may lie between 45 and
    // 55.
    EXPECT_NEAR(Number(call, field::TheoryPrice), price, price / 10) << "the house prices by the same formula";
    const auto hasGain = [](const ProfitCurve& curve) { return curve.GetCurrentGain() != kNoReal; };
    // The curves are redrawn with a delay after the history has come, so the gains have to be
    // waited for.
    ASSERT_TRUE(Await([&] { return std::ranges::all_of(chart.GetCurves(), hasGain); }));
    input::Settle();
    input::SavePicture(Frame(), "WarrantTrial");

    // What he types is his own, also when the market says the same just then.
    const CString now = analysis.GetBar().GetDlgItem(CConditionSetDlg::kFirstEdit.value)->GetWindowText();
    EXPECT_GT(ToDouble(now), 0);
    // The box shows the market's price, yet the conditions still say "--". Typing the same digits
    // is what makes it an assumption.
    EXPECT_EQ(analysis.GetBar().GetConditions().price, kNoText);
    TypeInto(analysis, kPriceField, now);
    EXPECT_EQ(analysis.GetBar().GetConditions().price, now);

    // Held to its end, a warrant is worth what exercising it brings.
    const CString implied = Cell(call, field::ImpliedVolatility);
    TypeInto(analysis, kPriceField, "700.5");
    TypeInto(analysis, kDaysField, "720");
    // Submits both boxes together, the price and the days.
    input::PressKey(VK_RETURN);
    input::Settle();
    // With a strike of 600 and a ratio of 0.1 this is 10.05. Bought at 8, the warrant would gain
    // 100 * (10.05 / 8 - 1), about 25.63 percent.
    const double worth = (700.5 - strike) * ToDouble(Cell(call, field::ExerciseRatio));
    EXPECT_NEAR(Number(call, field::TheoryPrice), worth, 0.005);
    EXPECT_NEAR(Number(call, field::ProfitRate), 100 * (worth / price - 1), 0.01);
    EXPECT_EQ(Cell(call, field::ImpliedVolatility), implied) << "what buyers pay is no assumption";
    // The curves follow the rows in view, so the first one is that of the call.
    const ProfitCurve& curve = chart.GetCurves().front();
    EXPECT_NEAR(curve.GetCurrentGain(), Number(call, field::ProfitRate), 0.01);
    // 630.45 and, below, 770.55. The curve multiplies by 90 and divides by 100, which may differ
    // from this product in the last bits; EXPECT_DOUBLE_EQ allows for that.
    EXPECT_DOUBLE_EQ(curve.points.front().first, 700.5 * 0.9);
    EXPECT_DOUBLE_EQ(curve.points.back().first, 700.5 * 1.1);
    EXPECT_EQ(Table().GetSettings().warrants.volatility, kNoText) << "he left it to the market";
    TypeInto(analysis, kPriceField, "1");
    // Backspace removes the "1" just typed, and Return submits the empty box, which is stored as
    // "--".
    for (const int key : {VK_BACK, VK_RETURN})
        input::PressKey(key);
    EXPECT_EQ(Table().GetSettings().warrants.basePrice, kNoText) << "an empty box is the market's again";

    // A bar leads to its row.
    input::Click(chart, {90, 12});
    // Copied before the click, as the curves may be replaced after it.
    const CString other = chart.GetCurves()[3].symbol;
    input::Click(chart, chart.GetBarRect(3).CenterPoint());
    EXPECT_EQ(Table().GetSymbolId(), other);
    EXPECT_NE(Find(input::Rest(chart, chart.GetBarRect(3).CenterPoint()), "%"), -1);
    input::SavePicture(Frame(), "WarrantBars");
}

// A notice opens another page while the table's settings are edited, and prices came just before.
TEST_F(WarrantPages, ATrialWhosePageHasGoneReckonsNoMore)
{
    CWarrantAnalysis& analysis = Open<CWarrantAnalysis>("WARRANT_TRIAL");
    const CString warrant = Table().GetSymbolsInView().front();
    const auto openAnotherPage = [&] {
        // A trade in a row that is in view starts the chart's timer, just before the page is left.
        analysis.OnDataNotify(RvNotify(RvCode::SymbolTick).SetText(0, 20, warrant));
        Frame().OpenLink("page://[Kyro.RCFILE]\\HOME");
        EXPECT_FALSE(Table().IsReady());
        // A second is twice the chart's delay of 500 ms, so the timer falls due while the dialog
        // is open. Follow then has to find that the table isn't ready and leave the curves alone.
        WaitWithMessages({CEvent()}, 1'000);
        // Closes the dialog, so that the call that opened it can return.
        input::Close(*GetActiveWindow());
    };
    // The steps run while this call is held up by the dialog of the settings.
    input::During({openAnotherPage}, [this] { SendMessage(Table().GetSafeHwnd(), WM_COMMAND(cmd::PaneSettings)); });
}

TEST_F(WarrantPages, WhatCannotBeTriedIsToldAndChangesNothing)
{
    CWarrantAnalysis& analysis = Open<CWarrantAnalysis>("WARRANT_TRIAL");
    const std::vector<CString> before = Table().GetSymbolsInView();
    // Presses Return, answers the box that comes up and gives back its text.
    const auto submit = [&] {
        CString told;
        input::During({[&] { told = input::AnswerBox(DialogResult::Ok); }}, [] { input::PressKey(VK_RETURN); });
        input::Settle();
        return told;
    };
    TypeInto(analysis, kPriceField, "abc-0.5."); // letters are not taken
    // The letters, the minus and the second point are dropped, which leaves 0.5 of what was typed.
    EXPECT_EQ(analysis.GetBar().GetConditions().price, "0.5");
    // 0.5 is below the least price of 1.00, and the message names both limits and the length.
    EXPECT_NE(Find(submit(), "证券价格:1.00~99999.99,至多8位"), -1);
    EXPECT_EQ(Table().GetSettings().warrants.basePrice, kNoText);
    // Refused conditions reach neither the settings nor the rows.
    EXPECT_EQ(Table().GetSymbolsInView(), before);

    // An underlying without warrants has none in the table either.
    CKYSymbolEditComboBox& box = *FindWindow<CKYSymbolEditComboBox>(analysis.GetBar());
    // Typed without its market, as a customer would; the symbol is known but has no warrants.
    box.BeginTyping("1802");
    EXPECT_EQ(submit(), CString(text::NoWarrants));
    EXPECT_TRUE(Table().GetSymbolsInView().empty());
    EXPECT_TRUE(analysis.GetChart().GetCurves().empty());
    EXPECT_EQ(analysis.GetBar().GetConditions().days, "0");
}

TEST_F(WarrantPages, ASearchFindsWarrantsByUnderlyingOrListAndPartsThemByKind)
{
    CWarrantSearchBar& bar = Open<CWarrantSearch>("WARRANT_SEARCH").GetBar();
    input::SavePicture(Frame(), "WarrantSearch");
    CPaneTabCtrl& tabs = *FindWindow<CPaneTabCtrl>(bar);
    // Counted before a tab is chosen, as the number that the four kinds must add up to.
    const int all = Table().GetRows().GetCount();
    // In the order of tabs 1 to 4; a warrant's name holds the character of its kind.
    const char* const kKinds[] = {"购", "售", "牛", "熊"};
    int sum = 0;
    std::vector<CString> found; // a call and a bull
    for (int tab = 1; tab < kWarrantTabs; ++tab) {
        tabs.SetCurSel(tab, CKYTabCtrl::Notify::Yes);
        const CQuoteRows& rows = Table().GetRows();
        EXPECT_GT(rows.GetCount(), 0) << tab;
        for (const CString& symbol : rows.GetSymbols())
            EXPECT_NE(Find(GetSymbolName(symbol), kKinds[tab - 1]), -1) << symbol;
        sum += rows.GetCount();
        // Tabs 1 and 3, which are the calls and the bull certificates.
        if (tab % 2 == 1) found.push_back(rows.GetSymbols().at(0));
    }
    // A warrant that is on no tab of a kind, or on two of them, would upset the sum.
    EXPECT_EQ(sum, all);

    // Of a list, only the warrants; and the page comes back with the same search.
    CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    std::vector<CKYSymbolList> mine = lists.GetSymbolLists();
    // The two warrants stand between stocks, in the order of found, since the rows are compared
    // with it in order.
    mine[1].lines = {"2330.TW", found[0], "0050.TW", found[1]};
    ASSERT_TRUE(lists.SetSymbolLists(mine));
    KYSCall(ProgramEvent::SymbolListsChanged);
    // The loop has left the last kind selected, which would hide both warrants.
    tabs.SetCurSel(0, CKYTabCtrl::Notify::Yes);
    FindWindow<CKYCustomizeComboBox>(bar)->SetFocus();
    // Moves the box on to the second list, the one just changed.
    input::PressKey(VK_DOWN);
    // Choosing a list hands the focus from the box to the table.
    EXPECT_TRUE(Table().HasFocus());
    EXPECT_EQ(Table().GetRows().GetSymbols(), found);
    Frame().OpenLink("page://[Kyro.RCFILE]\\HOME");
    Open<CWarrantSearch>("WARRANT_SEARCH");
    // Nothing is chosen after the page has been opened again, so the list and the tab can come
    // only from the stored settings.
    EXPECT_EQ(Table().GetRows().GetSymbols(), found);
}

// What is assumed of one underlying must never be reckoned into another one's warrants.
TEST_F(WarrantPages, AListThatThePageOffersTurnsToItsUnderlyingOrIsNotTaken)
{
    // Offers a list to the page as a whole, not to the table, and returns the rows that are there
    // afterwards.
    const auto offer = [&](const CListID& list) {
        SendMessage(Frame().GetActiveChildDocument()->GetContentWindow()->GetSafeHwnd(), WM_SETSYMBOLLIST(list));
        return Table().GetRows().GetSymbols();
    };
    CWarrantAnalysis& analysis = Open<CWarrantAnalysis>("WARRANT_TRIAL");
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    const CListID stocks(kListUser, lists.GetSymbolLists().front().id);
    const std::optional<CListID> others = FindWarrantList(lists, CStaticKey("2317.TW"));
    ASSERT_TRUE(others);
    const std::vector<CString> before = Table().GetRows().GetSymbols();
    // The customer's own list is no underlying's group of warrants, so the analysis keeps its
    // rows.
    EXPECT_EQ(offer(stocks), before);
    // An assumption has to be in place first, or the test couldn't tell that it is dropped with
    // the old underlying.
    TypeInto(analysis, kPriceField, "700");
    input::PressKey(VK_RETURN);
    for (const CString& symbol : offer(*others))
        EXPECT_EQ(CStaticKey(symbol).GetSpotID(), "2317.TW");
    // Equal in all fields: the price of 700 has gone back to "--" along with the change of
    // underlying.
    EXPECT_EQ(analysis.GetBar().GetConditions(), (TrialConditions{.underlying = "2317.TW"}));

    // Neither do settings that are meant for all tables.
    CQuoteModeData plain = Table().GetSettings();
    plain.ResetFonts();
    EXPECT_EQ(plain.showType, ShowType::Table);
    plain.SetListID(stocks);
    // The copy asks for another list and another type of display, and the table has to keep its
    // own of both.
    Table().ApplyModeSetting(plain);
    EXPECT_EQ(Table().GetRows().GetSymbols(), offer(*others));
    EXPECT_EQ(Table().GetSettings().showType, ShowType::WarrantAnalysis);

    Open<CWarrantSearch>("WARRANT_SEARCH");
    const std::vector<CString> found = offer(*others);
    EXPECT_FALSE(found.empty());
    EXPECT_TRUE(std::ranges::all_of(found, [](const CString& id) { return CStaticKey(id).GetSpotID() == "2317.TW"; }));
    // Unlike the analysis, the search does take the customer's list, but it shows just the
    // warrants in it.
    EXPECT_TRUE(offer(stocks).empty()) << "it has no warrants";
}

// The market names their groups in words, and the page usually offers others.
TEST_F(WarrantPages, AStocksMenuLeadsToItsWarrantsAndFutures)
{
    page_.Open("QUOTE_TW");
    // Pairs a command with the test that its symbols must pass; lambdas without a capture convert
    // to plain function pointers.
    const std::pair<CommandId, bool (*)(const CStaticKey&)> items[] = {
        {cmd::RelatedWarrants, [](const CStaticKey& key) { return key.GetSpotID() == "2330.TW"; }},
        {cmd::RelatedFutures, [](const CStaticKey& key) { // on indices that hold it
             return key.GetSymbolType() == kTypeFuture &&
                    (key.GetSpotID() == "TSE.TW" || key.GetSpotID() == "TSE23.TW");
         }}};
    for (const auto& [command, belongs] : items) {
        // Set anew for each command, as the symbol that the menu command is about.
        Frame().SetMenuSymbol("2330.TW|1,ZELKSYSLIST1");
        Frame().ExecuteCommand(command);
        const auto showsThem = [&, test = belongs] {
            // Looked up at each try, because the command may bring up another page with another
            // table.
            const auto* const table = FindWindow<CQuotePaneWnd>(*Frame().GetActiveChildDocument()->GetContentWindow());
            const std::vector<CString> symbols = table ? table->GetRows().GetSymbols() : std::vector<CString>();
            // all_of is true of an empty range, so a table without rows has to be ruled out first.
            return !symbols.empty() &&
                   std::ranges::all_of(symbols, [&](const CString& id) { return test(CStaticKey(id)); });
        };
        EXPECT_TRUE(Await(showsThem)) << command.value;
        input::SavePicture(Frame(), Format("Related%d", command.value));
    }
}

// A name from the market is never a pattern.
TEST(EffectChart, APercentSignInANameStaysOne)
{
    const auto feed = std::make_shared<TestFeed>();
    // Used as a format, this name would make "%s" ask for an argument that isn't there.
    feed->symbols = {MakeStock("1.TW", "收益5%s权证")};
    CTestProgram program(feed);
    program.LogIn("1.TW");
    CWnd window;
    window.Create({.rect = {0, 0, 600, 300}, .style = WS_POPUP | WS_VISIBLE});
    {
        // The inner scope ends the chart before its parent window is destroyed.
        CEffectChartWnd chart(GetOwnerColorSet(window));
        chart.Create(window);
        chart.MoveWindow({0, 0, 600, 300});
        chart.ShowWindow(true);
        // The current point is at index 1, with a gain of 10, which the tip has to show as
        // "10.00%". The last point has a price but no gain.
        chart.SetCurves({{.symbol = "1.TW", .points = {{90, -50}, {100, 10}, {110, kNoReal}}, .current = 1}});
        chart.SelectTab(CEffectChartWnd::Bars);
        // Resting on the middle of the bar brings up its tip, which holds both the name and the
        // gain.
        const CString tip = input::Rest(chart, chart.GetBarRect(0).CenterPoint());
        EXPECT_NE(Find(tip, "收益5%s权证"), -1) << tip;
        EXPECT_NE(Find(tip, "10.00%"), -1) << tip;
        chart.DestroyWindow();
    }
    window.DestroyWindow();
}
} // namespace
