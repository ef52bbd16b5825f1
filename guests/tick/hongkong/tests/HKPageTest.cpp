// What the page of a Hong Kong stock shows, and how one gets there.
#include "base/LoginValues.h"
#include "base/SysParam.h"
#include "kyStock/StockKey.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Tick.h"
#include "testing/Steps.h"
#include "tick/hongkong/HKMarketRuleWnd.h"
#include "tick/hongkong/HKModules.h"
#include "tick/hongkong/TickBidAskWnd.h"
#include "tick/hongkong/TickCreditRateWnd.h"
#include "tick/hongkong/TickHKBrokerWnd.h"
#include "tick/hongkong/TickHKWnd.h"
#include "tick/hongkong/TickQuoteHKModule_1Wnd.h"
#include "tick/hongkong/tests/HKPageFixture.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"

namespace
{
using namespace hkmodule;

// The symbols follow one another without waiting, so data of the earlier ones may still come in
// while the last is shown. Every module looked at must end with 00007.HK.
TEST_F(HKPage, AllModulesShowTheSameStockAfterQuickChanges)
{
    CHKModuleViewWnd& view = Open("00005.HK");
    ShowTab(ChartTabs, 2);
    for (const char* const symbol : {"00001.HK", "00012.HK", "00003.HK", "00007.HK"})
        page_.GetFrame().GetSymbolInput().SetSymbolOnPage(symbol);
    page_.AwaitData();

    const CStockKey& key = *view.GetPage().GetStockKey();
    ASSERT_EQ(key.GetID(), "00007.HK");
    const CString price = key.GetPriceString(key.GetField(field::Price));
    // The index is one past the newest trade.
    const int last = key.GetTickCurrentIndex(tick::Trades) - 1;
    EXPECT_EQ(Get<CTickQuoteHKModule_1Wnd>(Quote).GetRowValue(0).text, price);
    const auto& trades = Get<CTickTSHKModuleWnd>(Trades);
    const CString newest = key.GetPriceString(key.GetTickField(tick::Trades, last, field::Price));
    EXPECT_TRUE(Await([&] { // the list takes in what has come some twenty times a second
        const int count = trades.GetTickCount();
        return count > 0 && trades.GetCell(count - 1, field::Price).text == newest;
    }));
    EXPECT_TRUE(Await([&] { return !Get<CTickHKBrokerWnd>(Brokers).GetCells().empty(); }));
    // Compares addresses: the module must use the page's own key, not another one for the same
    // stock.
    EXPECT_EQ(Get<CTickBidAskWnd>(BestFive).GetCurrentStockAttr(), &key);
    const auto& chart = dynamic_cast<CTickChartHKModuleWnd&>(*GetTabs(ChartTabs).GetView(tickview::Chart));
    // The chart's day is loaded on its own, so it may be missing or still belong to a former stock
    // for a while.
    EXPECT_TRUE(Await([&] { return chart.GetDay() && chart.GetDay()->GetSource().GetKey().GetID() == "00007.HK"; }));
    EXPECT_EQ(page_.GetFrame().GetActiveChildDocument()->GetLink().GetQuery(), "00007.HK");
}

// Checks little by itself but saves eight pictures, four for each window size. The two price tabs
// alternate while the four chart tabs go by.
TEST_F(HKPage, ItFillsItsModulesAtBothSizes)
{
    Open("00005.HK|2,G02040,G12M20050");
    for (const auto& [width, height] : {std::pair(1280, 720), std::pair(1920, 1080)}) {
        page_.GetFrame().SetWindowPlacement({.normal = {0, 0, width, height}});
        for (int tab = 0; tab < 4; ++tab) {
            ShowTab(PriceTabs, tab % 2);
            ShowTab(ChartTabs, tab);
            page_.SavePicture(Format("hongkong_%d_%d", width, tab));
        }
    }
}

TEST_F(HKPage, TypedCodesLeadToItsPageAndAwayFromIt)
{
    page_.Open("2330.TW");
    // Types a code as a user would and waits for page and symbol to change. The path is compared
    // at its end, so "\\TREND" isn't met by a page still at "\\TREND_HK".
    const auto type = [&](const char* code, const CString& symbol, const char* path) {
        input::Type(code);
        input::PressKey(VK_RETURN);
        return Await([&] {
            // The document is fetched at each try, since typing may put another one in front; a
            // pane is looked for before it is used.
            const CkyDoc& document = *page_.GetFrame().GetActiveChildDocument();
            return document.GetLinkPath().ends_with(path) && page_.FindPane() &&
                   page_.GetPane().GetSymbolId() == symbol;
        });
    };
    ASSERT_TRUE(type("00001.HK", "00001.HK", "\\TREND_HK"));
    page_.AwaitData();
    auto& host = dynamic_cast<CTickHKWnd&>(*page_.GetPane().GetView(tickview::HongKong));
    ASSERT_TRUE(host.IsWindowVisible());
    // The right click opens a menu, so the Escape that closes it has to be handed over beforehand.
    input::During({[] { input::PressKey(VK_ESCAPE); }}, [&host] {
        input::Click(*host.GetModuleView(), {10, 15}, input::Button::Right);
    });
    // The menu's symbol must begin with the stock, followed by a bar and the rest of its list.
    EXPECT_EQ(Find(page_.GetFrame().GetMenuSymbol(), "00001.HK|"), 0) << "he goes on through the list";
    page_.GetFrame().SetForegroundWindow();
    EXPECT_EQ(host.GetModuleView()->GetPage().GetSymbolId(), "00001.HK");
    page_.SavePicture("hongkong_pane");

    // The hosted page has to follow when the pane's symbol changes from outside.
    page_.Show("00002.HK");
    EXPECT_EQ(host.GetModuleView()->GetPage().GetStockKey()->GetID(), "00002.HK");
    EXPECT_TRUE(type("2330", "2330.TW", "\\TREND")) << "the mouse still lies on the name above the page";
}

// Going forward from 00199.HK passes 00200.HK and starts over at 00001.HK; going back crosses the
// same seam the other way. The link changes its symbol at each step and keeps the list, so the
// list isn't lost on the way.
TEST_F(HKPage, StepsGoRoundItsListAndTheLinkFollows)
{
    const CString list = "|2,G02040,G12M20050";
    CHKModuleViewWnd& view = Open("00199.HK" + list);
    for (const char* const symbol : {"00200.HK", "00001.HK", "00002.HK"}) {
        EXPECT_TRUE(page_.GetFrame().ExecuteCommand(cmd::NextSymbol));
        EXPECT_EQ(view.GetSymbolText(), symbol);
        EXPECT_EQ(page_.GetFrame().GetActiveChildDocument()->GetLink().GetQuery(), symbol + list);
    }
    for (const char* const symbol : {"00001.HK", "00200.HK"}) {
        page_.GetFrame().ExecuteCommand(cmd::PreviousSymbol);
        EXPECT_EQ(view.GetSymbolText(), symbol);
    }
    Open("00005.HK");
    EXPECT_FALSE(page_.GetFrame().GetCommandFace(cmd::NextSymbol).IsEnabled()); // it came without a list
}

// The former page's symbol comes after "PG". One from Taiwan is passed over for the symbol of the
// link, while one from Hong Kong replaces it.
TEST_F(HKPage, OfThePageBeforeItTakesOnlyAStockOfHongKong)
{
    for (const auto& [former, shown] : {std::pair("2330.TW", "00005.HK"), std::pair("00012.HK", "00012.HK")})
        EXPECT_EQ(Open(Format("00005.HK;PG,%s", former)).GetSymbolText(), shown);
}

TEST_F(HKPage, WithoutRealTimeDataOrForOtherStocksItSaysWhyItIsEmpty)
{
    // Set before the page opens, so that it already finds the changed login value when it decides
    // what to show.
    page_.GetProgram().GetLoginData().values[{LoginValue::RealTimeExchange, "7"}] = "15";
    CHKPageWnd& page = Open("00005.HK").GetPage();
    // These keys must do no harm on a page without views, under either setting of the slash keys.
    // The setting is left at false afterwards.
    const auto pressKeysOfTabs = [&page] { // it has none
        for (const bool hasSlashKeys : {true, false}) {
            GetSysParam().hasSlashKeys = hasSlashKeys;
            page.SetFocus();
            for (const int key : {VK_SPACE, VK_BACK, VK_MULTIPLY})
                input::PressKey(key);
        }
    };
    pressKeysOfTabs();
    EXPECT_TRUE(page.GetShownViews().empty());
    EXPECT_EQ(page.GetNotice(), CString(text::ViewNeedsRealTime));
    // The page stays open, so the notice itself has to change with the reason.
    page_.GetFrame().GetSymbolInput().SetSymbolOnPage("2330.TW");
    pressKeysOfTabs();
    EXPECT_TRUE(page.GetShownViews().empty());
    EXPECT_EQ(page.GetNotice(), CString(text::NoHongKongView));
    page_.SavePicture("hongkong_notice");
}

// Squeezes the window twice and lets it grow again. The click at each height makes the page handle
// input while its modules have hardly any room, and the chart must get its height back at the end.
TEST_F(HKPage, ItLivesThroughAVeryLowWindow)
{
    Open("00005.HK");
    ShowTab(ChartTabs, 2);
    for (const int height : {260, 160, 700}) {
        page_.GetFrame().SetWindowPlacement({.normal = {0, 0, 1280, height}});
        input::Settle();
        input::Click(Get<CTickQuoteHKModule_1Wnd>(Quote), {5, 5});
    }
    page_.SavePicture("hongkong_grown");
    EXPECT_GT(GetTabs(ChartTabs).GetView(tickview::Chart)->GetClientRect().Height(), 50);
}

// Part of a price would read as another one.
TEST_F(HKPage, LargeLettersLeaveNoPriceCut)
{
    // Letters this large make the room scarce at ordinary widths.
    constexpr int kLarge = 48;
    CHKModuleViewWnd& view = Open("00005.HK");
    auto& quote = Get<CTickQuoteHKModule_1Wnd>(Quote);
    CTickIndexWnd& strip = *view.GetStrips().front();
    view.GetPage().TakeFontSize(kLarge);
    // Draws the window into a bitmap and counts the pixels of exactly one color. A cut number
    // leaves fewer of them, so equal counts at two widths mean the same digits were drawn.
    const auto countInk = [](CWnd& window, CSize size, COLORREF ink) {
        window.MoveWindow({0, 0, size.cx, size.cy});
        CMemDC dc(size);
        window.DrawTo(dc);
        const CBitmap picture(dc, {0, 0, size.cx, size.cy});
        int count = 0;
        for (int y = 0; y < size.cy; ++y)
            for (int x = 0; x < size.cx; ++x)
                count += picture.GetPixel({x, y}) == ink;
        return count;
    };
    const auto countPrice = [&](int width) { // in the first row
        // One row, and 4 more for the margins of 2 that painting takes off above and below.
        return countInk(quote, {width, quote.GetRowHeight() + 4}, quote.GetRowValue(0).color);
    };
    const int price = quote.GetTextWidth(FontKind::Digits, quote.GetRowValue(0).text);
    // Without ink at the large width, the comparison that follows would hold for two empty
    // pictures.
    ASSERT_GT(countPrice(10 * price), 0);
    // At three times the price's width the label has to give way, but the price must look as it
    // does with ample room.
    EXPECT_EQ(countPrice(3 * price), countPrice(10 * price));

    const COLORREF ink = ResolveQuoteFieldText(strip.GetColorSet(), *strip.GetChosen(), field::Price).color;
    // The strip is widened by 10 at a time. A number drawn in part would add a count of its own,
    // so exactly four may turn up.
    std::set<int> seen; // with the change and its ratio, with the change, the price alone, nothing
    for (int width = 50; width < 10 * price; width += 10)
        seen.insert(countInk(strip, {width, strip.GetRowHeight()}, ink));
    EXPECT_EQ(seen.size(), 4);
}

TEST_F(HKPage, TheRulesOfItsMarketTellTheAuctionsOfTheDay)
{
    page_.Open("00005.HK");
    auto& rules = page_.Choose<CHKMarketRuleWnd>(50);
    // Reads a field as the window shows it, so a missing value comes back as kNoText.
    const auto read = [&](int field) {
        CString text;
        rules.GetFieldValueText(field, text);
        return text;
    };
    constexpr int kOpeningPrice = 938, kOpeningLowest = 936, kOpeningHighest = 937, kClosingPrice = 523;
    EXPECT_NE(read(kOpeningPrice), kNoText);
    EXPECT_EQ(rules.GetFieldLabel(kOpeningLowest), "POS价格下限");
    EXPECT_LT(ToDouble(read(kOpeningLowest)), ToDouble(read(kOpeningHighest)));
    // The house clock still stands in the morning, before the closing auction.
    EXPECT_EQ(read(kClosingPrice), kNoText);
    // The time counts in milliseconds of the day: 16:04 is 964 minutes, or 57,840,000.
    house::SetClock({CTickPage::kMorning.date, (16 * 60 + 4) * 60'000}, 0);
    EXPECT_TRUE(Await([&] { return read(kClosingPrice) != kNoText; }));
    page_.SavePicture("hongkong_rules");
}

TEST_F(HKPage, TheRatingsOfTheLatestDayTakeTurns)
{
    Open("00005.HK");
    auto& ratings = Get<CTickCreditRateWnd>(Ratings);
    // The ratings come after the page; the rotation can be compared once one is there.
    ASSERT_TRUE(Await([&] { return !ratings.GetRating().empty(); }));
    const std::vector<CString> first = ratings.GetRating();
    // Turns by hand rather than waiting for a timer, so the test decides when each rating appears.
    ratings.OnRotationTick();
    const std::vector<CString> second = ratings.GetRating();
    EXPECT_NE(first, second);
    // The first entry is the same in both, and the rest must differ for the ratings to be unequal.
    EXPECT_EQ(first.front(), second.front());
    ratings.OnRotationTick();
    // Two ticks lead back to the start, so exactly two ratings take turns.
    EXPECT_EQ(ratings.GetRating(), first); // the third one is older
}

TEST_F(HKPage, AStripKeepsTheChosenIndexUnlessItBelongedToTheFormerStock)
{
    constexpr int kIndustry = 19;
    CHKModuleViewWnd& view = Open("00005.HK");
    CTickIndexWnd& strip = *view.GetStrips().front();
    EXPECT_EQ(strip.GetChosen()->GetID(), "HSI.HK"); // the market of the stock
    EXPECT_EQ(view.GetStrips().back()->GetChosen()->GetID(), "HSI107.HK");
    // Chooses a place and then switches between two stocks, which makes the strip rebuild its
    // list.
    const auto choose = [&](int place) {
        strip.Choose(place);
        view.SetSymbol(view.GetSymbolText() == "00005.HK" ? "00001.HK" : "00005.HK");
    };
    choose(2);
    // Place 2 lies among the choices all stocks share, so it has to survive the change.
    EXPECT_EQ(strip.GetChosen()->GetID(), strip.GetChoices()[2].id);
    // The last choice comes from the stock itself; were it a shared one, the next step would prove
    // nothing.
    ASSERT_EQ(strip.GetChoices().back().id, "HSI.HK");
    choose(static_cast<int>(strip.GetChoices().size()) - 1);
    // The last place belonged to the former stock, so the strip falls back to place 19 of the new
    // list, not to the new stock's last entry.
    EXPECT_EQ(strip.GetChosen()->GetID(), strip.GetChoices()[kIndustry].id);
}
} // namespace
