// The pages on the house market, as a customer sees them.
#include "resources/commands/Pages.h"
#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "pages/Doc.h"
#include "panes/OwnerColors.h"
#include "panes/ToolKinds.h"
#include "panes/ToolMgr.h"
#include "printing/PrintInfo.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Tools.h"
#include "testing/Steps.h"
#include "tick/bills/DealListPage.h"
#include "tick/bills/DealSource.h"
#include "tick/bills/RatePages.h"
#include "tick/bills/TickTSModuleWnd.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/testing/TickPage.h"
#include "tick/views/TickTSWnd.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"
#include "ui/Wait.h"
#include "web/testing/WebProgram.h"

#include <gtest/gtest.h>

namespace
{
// Joins the test framework to a program with a frame, so that the tests open pages by link and use
// them through windows, commands and scripts. The helpers wait for loading and drawing, which go
// on while messages are handled.
class BillPages : public testing::Test, public CWebProgram
{
protected:
    static constexpr int kDrawing = 300; // the engine draws in a process of its own

    static CTickChartWnd& GetChart(const CTickChartBaseModuleWnd& page)
    {
        // Throws if the pane's chart view is of another class, so a test stops here instead of
        // working on the wrong window.
        return dynamic_cast<CTickChartWnd&>(*page.GetPane().GetView(tickview::Chart));
    }
    template <class View>
    View& OpenChart(const CString& link)
    {
        View& page = Open<View>(link);
        // A plan can be there before its prices are, hence both conditions. Tests that read the
        // chart's day or its slots start from here, since CountDeals and Inspect use them without
        // checking for null.
        EXPECT_TRUE(Await([&] { return GetChart(page).GetPlan() && GetChart(page).GetPlan()->prices; }));
        input::Settle();
        return page;
    }
    static int CountDeals(const CTickChartWnd& chart) { return chart.GetDay()->GetSource().GetTradeCount(); }
    // Of the latest minute.
    static CString Inspect(const CTickChartWnd& chart, int subChart = 0)
    {
        CString rows;
        // Bars are counted from the first slot in view, deals from the start of the day. With 240
        // minutes and a first slot of 40, the latest is bar 240 - 1 - 40 = 199. Without an anchor
        // for that bar the answer is "none".
        const auto point = chart.AnchorOfBar(subChart, CountDeals(chart) - 1 - chart.GetPlan()->slots.firstSlot);
        if (!point) return "none";
        // Label and value are joined without a space, so a test can search for the label with its
        // number right behind it.
        for (const InspectRow& row : chart.GetToolExtent(subChart, *point))
            rows += row.label + row.value + " ";
        return rows;
    }
    void SavePicture(const CString& name)
    {
        // No one else holds this event, so nothing sets it: the wait lasts the full time and
        // handles messages meanwhile, which lets the drawing arrive before the picture is taken.
        WaitWithMessages({CEvent()}, kDrawing);
        input::SavePicture(GetFrame(), name);
    }
    CString InPage(CKYHtmlCtrl& page, const CString& script) { return page.CallAndWait("eval", {script}); }
};

TEST_F(BillPages, TheRateOfATermFollowsTheButtons)
{
    // Both modules run through the same steps and differ in the prefix of their symbols: the first
    // button stands for the prefix with 01, the third for 06.
    for (const auto& [link, prefix] : {std::pair("module://20", "rit"), std::pair("module://21", "ri")}) {
        auto& page = OpenChart<CTermRateModuleWnd>(link);
        EXPECT_EQ(MakeLower(page.GetPane().GetSymbolId()), Format("%s01.tw", prefix));
        EXPECT_EQ(page.GetStrip().GetChoice(), 0);
        EXPECT_EQ(page.GetStrip().GetDateText(), "2026/12/24");
        SavePicture(Format("bills_%s", prefix));

        const auto buttons = page.GetStrip().GetChildren();
        // Child 0 is the label, so child 3 is choice 2, the number expected after the way back.
        dynamic_cast<CButton&>(*buttons[3]).Click(); // behind the label: six months
        ASSERT_TRUE(Await([&] { return GetChart(page).GetPlan() && GetChart(page).GetPlan()->prices; }));
        EXPECT_EQ(MakeLower(page.GetPane().GetSymbolId()), Format("%s06.tw", prefix));
        // The link has to follow the button, because it is what the way back opens again.
        EXPECT_EQ(GetDocument().GetLink().GetQuery(), Format("%s06.tw", prefix));
    }
    GetFrame().ExecuteCommand(cmd::GoBack);
    // The strip is fetched anew after going back, as the page it belonged to before may be gone. A
    // step that only undid the last click would show the first term, choice 0.
    const auto& strip = GetView<CTermRateModuleWnd>().GetStrip();
    EXPECT_EQ(strip.GetChoice(), 2) << "the way back leads to his term";

    GetFrame().ExecuteCommand(cmd::WhiteScheme);
    SavePicture("bills_white");
    for (CWnd* const control : strip.GetChildren())
        EXPECT_EQ(CClientDC(*control).GetPixel({}), GetOwnerColorSet(strip).GetColor(color::Ground));
}

TEST_F(BillPages, ASymbolOfNoTermOpensTheFirstTermOfTheDaysRate)
{
    auto& rates = OpenChart<CTermRateModuleWnd>("module://20?2330.tw");
    EXPECT_EQ(MakeLower(rates.GetPane().GetSymbolId()), "rit01.tw");
    EXPECT_EQ(rates.GetStrip().GetChoice(), 0);
    // Module 21 treats the same foreign symbol differently: it does not turn to its first term,
    // and no button is chosen.
    EXPECT_EQ(Open<CTermRateModuleWnd>("module://21?2330.tw").GetStrip().GetChoice(), -1);
}

// Theirs are of no use on any other page.
TEST_F(BillPages, LeaveHimTheSymbolThatHeWorksWith)
{
    CSymbolInput& input = GetFrame().GetSymbolInput();
    input.ShowSymbol("2454.TW");
    // The input is set once, before the loop, so a page that changed it would also be noticed at
    // the modules after it.
    for (const int module : {18, 19, 20, 21}) {
        Open<CPaneModuleWnd>(Format("module://%d", module));
        EXPECT_EQ(input.GetSymbol(), "2454.TW") << module;
    }
}

TEST_F(BillPages, RatesAreWrittenInPercentEverywhere)
{
    auto& page = OpenChart<CTermRateModuleWnd>("module://20?rit03.tw");
    const CTickChartWnd& chart = GetChart(page);
    // The latest deal is read at the count less one, which would be -1 while the day is still
    // empty.
    ASSERT_TRUE(Await([&] { return CountDeals(chart) > 0; }));
    const int price = chart.GetDay()->GetSource().GetTradeField(CountDeals(chart) - 1, field::Price);
    // Dividing by 1e4 keeps the decimals that an integer division would drop: 12345 becomes
    // 1.2345. The inspector and the chart's own format must both give this text.
    const CString rate = Format("%.4f", price / 1e4);
    EXPECT_NE(Find(Inspect(chart), "成交" + rate), -1) << Inspect(chart);
    EXPECT_EQ(chart.FormatValue(CTickChartWnd::kPrices, price), rate);
}

TEST_F(BillPages, TheInspectorWorksOnAModule)
{
    auto& page = OpenChart<CTermRateModuleWnd>("module://21");
    ASSERT_TRUE(GetFrame().ExecuteCommand(cmd::Inspector));
    input::Settle();
    EXPECT_TRUE(GetChart(page).IsInspecting());
    SavePicture("bills_inspector");
}

// It has no page around it that could set the fonts of all panes.
TEST_F(BillPages, WhatConcernsAPageOfPanesIsGreyOnAModule)
{
    auto& page = OpenChart<CTermRateModuleWnd>("module://21");
    EXPECT_FALSE(page.GetPane().ExecuteCommand(cmd::SetDefaultFonts));
}

TEST_F(BillPages, TheChartOfDealsFollowsTheChoicesOnItsPage)
{
    auto& page = OpenChart<CTickChartChequeRateBaseModuleWnd>("module://18");
    auto& choices = dynamic_cast<CTickChartChequeRateHtmlWnd&>(*page.GetDlgItem(0));
    CKYHtmlCtrl& html = choices.GetHtmlCtrl();
    ASSERT_TRUE(AwaitText(html, "天期"));
    // The page sends its first choices only after it has loaded, and bill 4 being hidden shows
    // that they have arrived. Taken earlier, the sum would belong to another filter.
    ASSERT_TRUE(Await([&] { return !page.GetFilter().IsUnderlyingShown(4); })) << "the page tells what it shows";
    const auto sum = [&] {
        const CTickSource& source = GetChart(page).GetDay()->GetSource();
        // The volume runs on through the day, so the last minute holds the total of what the
        // filter lets through.
        return source.GetTradeField(source.GetTradeCount() - 1, field::TotalVolume);
    };
    const int all = sum();
    EXPECT_NE(Find(Inspect(GetChart(page)), "总量"), -1);
    SavePicture("bills_deals");

    // The three arguments are days, bills and kinds; joined by dashes they form the view state
    // checked below. The narrower choice must leave less than before, but not nothing.
    InPage(html, "external.SetChequeSelection('10,1,30', '1', '1,2')");
    EXPECT_LT(sum(), all);
    EXPECT_GT(sum(), 0);
    EXPECT_EQ(page.GetViewState(), "10,1,30-1-1,2");

    // The message box holds up the call that opens it, so the answer is prepared beside that call.
    // "30a" is no number of days: the choice is refused as a whole and the former one stays in the
    // view state.
    input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), "请重新设置天期"); }},
                  [&] { choices.SetChequeSelection("10,1,30a", "", ""); });
    EXPECT_EQ(page.GetViewState(), "10,1,30-1-1,2");

    Open<CPaneModuleWnd>("module://20");
    GetFrame().ExecuteCommand(cmd::GoBack);
    // The page is made again on the way back and must take up the saved choice instead of its
    // first one.
    EXPECT_EQ(GetView<CTickChartChequeRateBaseModuleWnd>().GetViewState(), "10,1,30-1-1,2");
}

TEST_F(BillPages, ATermIsTypedIntoItsField)
{
    auto& page = Open<CTickChartChequeRateBaseModuleWnd>("module://18");
    CKYHtmlCtrl& html = dynamic_cast<CTickChartChequeRateHtmlWnd&>(*page.GetDlgItem(0)).GetHtmlCtrl();
    ASSERT_TRUE(AwaitText(html, "天期"));
    const auto getPlace = [&](const char* side) {
        return ToInt(html.Evaluate(Format("document.forms[0].to.getBoundingClientRect().%s", side)));
    };
    // The page tells where the field lies, and 8 pixels further in both directions the click is
    // inside its border. Typing has to wait until the field takes text, or the keys would be lost.
    input::Click(html, {getPlace("left") + 8, getPlace("top") + 8});
    ASSERT_TRUE(Await([&html] { return html.TakesText(); }));
    // Selecting what the field holds lets the typed 90 replace it instead of being added to it.
    InPage(html, "form.to.select()");
    input::Type("90");
    input::PressKey(VK_RETURN);
    EXPECT_TRUE(Await([&page] { return page.GetViewState().starts_with("10,1,90-"); })) << page.GetViewState();
}

// On paper: the choices, and below them what they let through.
TEST_F(BillPages, APageIsPrintedWithAllThatItShows)
{
    for (const int module : {18, 19, 20}) {
        auto& page = Open<CPaneModuleWnd>(Format("module://%d", module));
        // Modules 18 and 19 have choices in a web page, which must have loaded before it can be
        // printed; module 20 has none to wait for.
        if (module < 20) {
            auto& choices = module == 18 ? dynamic_cast<CTickChartChequeRateHtmlWnd&>(*page.GetDlgItem(0))
                                         : dynamic_cast<CTickTSBaseModuleWnd&>(page).GetPane().GetChoices();
            ASSERT_TRUE(AwaitText(choices.GetHtmlCtrl(), "天期"));
        }
        ASSERT_TRUE(Await(
            [&] { return dynamic_cast<CTickPaneWnd&>(*page.GetActivePaneWnd()).GetStockKey()->GetTradingDate() > 0; }));
        WaitWithMessages({CEvent()}, kDrawing);
        CPrintInfo info{.sheet = {2400, 1700}};
        ASSERT_TRUE(page.BeginPrinting(info));
        CMemDC dc(info.sheet);
        // The sheet is painted white first, since a page need not cover all of it.
        dc.FillSolidRect({0, 0, info.sheet.cx, info.sheet.cy}, RGB(255, 255, 255));
        page.PrintDraw(dc, info);
        page.EndPrinting();
        // Printing may leave a mapping and an origin of its own. Both are reset so that the
        // rectangle of the copy is in pixels from the upper left corner.
        dc.SetMapMode(MM_TEXT);
        dc.SetViewportOrg({0, 0});
        input::SavePicture(CBitmap(dc, {0, 0, info.sheet.cx, info.sheet.cy}), Format("bills_printed_%d", module));
    }
}

TEST_F(BillPages, TheListOfDealsShowsAllOfThem)
{
    auto& page = Open<CTickTSBaseModuleWnd>("module://19");
    CTickTSModuleWnd& list = page.GetPane().GetList();
    ASSERT_TRUE(Await([&] { return list.GetRowCount() > 0; }));
    CKYHtmlCtrl& html = page.GetPane().GetChoices().GetHtmlCtrl();
    ASSERT_TRUE(AwaitText(html, "资料日期：2026/12/24"));
    // The last row must have a text in every column; a field that the feed does not fill would
    // show as kNoText.
    for (const int column : list.GetColumns())
        EXPECT_NE(list.GetCell(list.GetRowCount() - 1, column).text, kNoText) << column;
    SavePicture("bills_list");

    const int all = list.GetRowCount();
    // The click switches the choice of cancelled deals, and Send passes the form on. The same
    // click further down switches it back.
    InPage(html, "form.cancelled.click(); Send()");
    EXPECT_LT(list.GetRowCount(), all);
    EXPECT_GT(list.GetRowCount(), 0);
    SavePicture("bills_list_cancelled");

    // The way back leads to the kind of deals that he had chosen, and the page says so.
    InPage(html, "form.cancelled.click(); form.kind[0].click(); Send()");
    Open<CPaneModuleWnd>("module://20");
    GetFrame().ExecuteCommand(cmd::GoBack);
    CTickPaneTSModuleWnd& former = GetView<CTickTSBaseModuleWnd>().GetPane();
    // All five bills remain, 62, and kind 2 alone, since the first kind was switched off. The
    // final 1 in the choices says that cancelled deals are left out.
    EXPECT_EQ(former.GetList().GetFilterText(), "62&2");
    EXPECT_EQ(former.GetChoices().GetChoices(), "10,1,180-1,2,3,4,5-2,1");

    // Without its page there are filters in its place, and they hide nothing unseen.
    former.GetList().ApplyChoices("10,1,30-1-2,0");
    EXPECT_EQ(former.GetList().GetFilterText(), "2&2");
    // Loading fails here, so the list loses the page that showed its choices. The bills return
    // from 2 to 62, while kind 2 remains.
    former.GetChoices().GetHtmlCtrl().Navigate("http://127.0.0.1:1/");
    EXPECT_TRUE(Await([&] { return former.GetList().GetFilterText() == "62&2"; }));
}

TEST(BillsOnTheSymbolPage, TheListOfTradesIsFilled)
{
    CTickPage page;
    page.Open("RIT03.TW");
    // Both symbols go through the same open page, so the list must also fill after a change of
    // symbol. More than ten ticks guarantee that the last index below exists.
    for (const char* const symbol : {"RIT03.TW", "SIRQ.TW"}) {
        page.Show(symbol);
        const auto& list = page.Choose<CTickTSWnd>(tickview::Trades);
        ASSERT_GT(list.GetTickCount(), 10) << symbol;
        for (const int column : list.GetColumns())
            EXPECT_NE(list.GetCell(list.GetTickCount() - 1, column).text, kNoText) << symbol << column;
    }
    page.SavePicture("bills_symbol_page");
}
} // namespace
