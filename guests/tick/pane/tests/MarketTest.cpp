// What the page shows, held against the house market.
#include "clock/Calendar.h"
#include "draw/FieldColors.h"
#include "draw/Fonts.h"
#include "draw/Formats.h"
#include "draw/QuoteFields.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "resources/commands/Frame.h"
#include "resources/texts/Symbols.h"
#include "testing/Steps.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/pane/GroupStripWnd.h"
#include "tick/pane/TickTitleWnd.h"
#include "tick/testing/TickPage.h"
#include "tick/views/DetailFields.h"
#include "tick/views/TickBestBuySellWnd.h"
#include "tick/views/TickQuoteWnd.h"
#include "tick/views/TickTSWnd.h"
#include "web/company/BaseAttrWnd.h"

#include <gtest/gtest.h>

namespace
{
using namespace house;

// Takes the cells of the title or of a view alike. "missing" means that no cell has the field,
// which differs from a cell that is there and says kNoText.
CString FindText(const auto& cells, int field)
{
    const auto found = std::ranges::find(cells, field, [](const auto& cell) { return cell.field; });
    return found != cells.end() ? found->text : "missing";
}

// Reckons the day of a symbol from the model of the market and holds the title, the list, the
// quote and the chart against it. The helpers choose views as they read, so the view that is shown
// changes along the way.
class TickPageOnMarket : public testing::Test
{
protected:
    CString InTitle(int field) const { return FindText(page_.GetPane().GetTitleWnd().GetCells(), field); }
    // Switches the page to this view and has it drawn at once, so that the cells are those of the
    // present figures and not of an earlier drawing.
    CString InView(int kind, int field)
    {
        CTickFieldWnd& view = page_.Choose<CTickFieldWnd>(kind);
        view.Invalidate();
        view.UpdateWindow();
        return FindText(view.GetCells(), field);
    }
    CTickTSWnd& GetTrades() { return page_.Choose<CTickTSWnd>(tickview::Trades); }

    // The one of its kind that is traded most.
    CString FindSymbol(int type, int subType)
    {
        // Pairs compare by the number of trades first and by the symbol next. Of {120, "A"} and
        // {120, "B"} the second wins, so the choice is the same in each run. The symbol is empty
        // if no security matches.
        const auto model = page_.GetMarket().GetModel();
        std::pair<int, CString> best;
        for (const Security& each : model->GetListing().All()) {
            if (each.type == type && each.subType == subType)
                best = std::max(best, {GetDay(each.id).bar.trades, each.id});
        }
        return best.second;
    }

    // The day up to the present time of the clock, so the answer changes with SetClock. Without a
    // tape for the symbol it is an empty day.
    DaySoFar GetDay(const CString& symbol)
    {
        const auto model = page_.GetMarket().GetModel();
        const auto tape = model->GetTape(model->GetListing().Find(symbol), ToTradingDay(Now().date));
        return tape ? tape->Until(tape->hours->Place(Now().date, Now())) : DaySoFar();
    }

    // Waits until the page has the whole day so far, then compares its parts. The day is reckoned
    // once at the start, so the clock must not bring new trades while this runs.
    void ExpectDayOf(const CString& symbol)
    {
        const DaySoFar day = GetDay(symbol);
        // A day without trades would leave no newest row to compare, so it ends the check here.
        ASSERT_GT(day.bar.trades, 0);
        const CTickTSWnd& trades = GetTrades();
        // The count of trades and the total volume are awaited one by one, as the first being
        // complete does not prove the second.
        ASSERT_TRUE(Await([&] { return page_.GetKey().GetTickCurrentIndex(tick::Trades) == day.bar.trades; }));
        ASSERT_TRUE(Await([&] { return page_.GetKey().GetField(field::TotalVolume) == day.last.total; }));
        if (symbol.ends_with(".HK")) { // its list turns to a longer series, which may come later
            ASSERT_TRUE(Await([&] { return trades.GetTickCount() > day.bar.trades; }));
        }
        const CTickChartWnd& chart = page_.Choose<CTickChartWnd>(tickview::Chart);
        EXPECT_TRUE(Await([&] {
            // The minutes may still be empty, so this is tested before the last one is read. Both
            // its price and its volume must match, as a price alone could be the same a minute
            // earlier.
            const std::vector<Bucket>& minutes = chart.GetDay()->GetMinutes();
            return !minutes.empty() && minutes.back().close == day.last.price &&
                   minutes.back().totalVolume == day.last.total;
        }));

        // The last visible row must also be the last of the list, which shows that the list stands
        // at its end.
        const int newest = trades.GetVisibleTicks().back();
        EXPECT_EQ(newest, trades.GetTickCount() - 1);
        EXPECT_EQ(trades.GetCell(newest, field::Price).text, page_.GetKey().GetPriceString(day.last.price));
        EXPECT_EQ(trades.GetCell(newest, field::TotalVolume).value, day.last.total);
        // The title is held against the list and the quote against the title, so agreement of both
        // pairs means that all three say the same.
        for (const int shared : std::initializer_list<int>{field::Time, field::Price, field::TotalVolume}) {
            EXPECT_EQ(InTitle(shared), trades.GetCell(newest, shared).text) << shared;
            EXPECT_EQ(InView(tickview::Quote, shared), InTitle(shared)) << shared;
        }
        EXPECT_EQ(InView(tickview::Quote, field::High), page_.GetKey().GetPriceString(day.bar.high));
        EXPECT_EQ(InView(tickview::Quote, field::Low), page_.GetKey().GetPriceString(day.bar.low));
    }

    CTickPage page_;
};

// Walks through one symbol of each kind on one page object. Pages may change between kinds, so the
// pane is looked up afresh for each.
TEST_F(TickPageOnMarket, AllViewsTellTheMarketsDayForEachKindOfSymbol)
{
    struct Kind {
        const char* name;
        CString symbol;
        bool hasBook;
    };
    // Where no fixed symbol is named, the most traded of its kind is taken, as a day without
    // trades would fail the check. The market and the sector have no bid or ask, so they skip the
    // last part.
    const Kind kinds[] = {
        {"stock", "2330.TW", true},
        {"fund", "0050.TW", true},
        {"warrant", FindSymbol(kTypeStock, kSubWarrant), true},
        {"emerging", FindSymbol(kTypeEmergingStock, 0), true},
        {"future", "FITX*1.TF", true},
        {"option", FindSymbol(kTypeOption, 0), true},
        {"market", "TSE.TW", false},
        {"sector", "TSE23.TW", false},
        {"hongkong", "00005.HK", true},
    };
    page_.GetProgram().LogIn("00005.HK");
    for (const auto& [name, symbol, hasBook] : kinds) {
        SCOPED_TRACE(symbol);
        page_.Open(symbol);
        // Opening can replace the pane, so the wait looks for one that already has the new symbol
        // before its data are awaited.
        ASSERT_TRUE(Await([&] { return page_.FindPane() && page_.GetPane().GetSymbolId() == symbol; }));
        page_.AwaitData();
        ExpectDayOf(symbol);
        const CTickFieldWnd& quote = page_.Choose<CTickFieldWnd>(tickview::Quote);
        const auto isTold = [](const CTickFieldWnd::Cell& cell) {
            return cell.text != kNoText || cell.field == field::PriceEarnings; // not all have earnings
        };
        EXPECT_TRUE(Await([&] { return std::ranges::all_of(quote.GetCells(), isTold); }));
        page_.SavePicture(CString("tick_") + name);
        if (!hasBook) continue;
        for (const int best : std::initializer_list<int>{field::BidPrice, field::AskPrice}) {
            // Tested against kNoText first, since two places that both lack a price would
            // otherwise agree.
            const CString price = page_.GetKey().GetPriceString(page_.GetKey().GetField(best));
            EXPECT_NE(price, kNoText);
            EXPECT_EQ(InView(tickview::Quote, best), price);
            EXPECT_EQ(InView(tickview::BestFive, best), price);
        }
    }
}

// Auctions, trades after the close and the night's session among them.
TEST_F(TickPageOnMarket, AFigureIsTheSameWhereverItStandsAtEachHour)
{
    // The fields whose text is reckoned once for the table and then sought in the title, the
    // quote, the best five and, in part, the strip.
    constexpr int kFields[] = {field::Price,
                               field::Change,
                               field::ChangeRatio,
                               field::BidPrice,
                               field::AskPrice,
                               field::Volume,
                               field::TotalVolume,
                               field::Turnover};
    // The second number is the place of the figure among the items of the strip, counted from 0:
    // the price is at 3 and the total volume at 11.
    constexpr std::pair<int, int> kInStrip[] = {
        {field::Price, 3}, {field::Change, 5}, {field::ChangeRatio, 7}, {field::Volume, 9}, {field::TotalVolume, 11}};
    const CString symbols[] = {"2330.TW",
                               FindSymbol(kTypeStock, kSubWarrant),
                               FindSymbol(kTypeEmergingStock, 0),
                               "FITX*1.TF",
                               FindSymbol(kTypeOption, 0),
                               "TSE.TW",
                               "TSE23.TW",
                               "00005.HK"};
    // One is added to the number of the trading day and not to the date, so a weekend or holiday
    // between them is skipped.
    const int today = CTickPage::kMorning.date, tomorrow = TradingDayDate(ToTradingDay(today) + 1);
    page_.GetProgram().LogIn("00005.HK");
    // Stands before the strip that is built with it, and so outlives it.
    const CModeFontSet fonts;
    struct Strip : CBaseAttrWnd {
        using CBaseAttrWnd::CBaseAttrWnd;
        // The strip lives on the stack, so its window has to go before the object does. The frame
        // still exists then, because the page belongs to the fixture and outlasts this function.
        ~Strip() override { DestroyWindow(); }
    } strip(fonts);
    strip.Create(page_.GetFrame());
    // The times only go forward, through one trading day and into the next, so the clock is not
    // turned back.
    for (const auto& [date, hour, minute] : {std::tuple(today, 13, 27),
                                             std::tuple(today, 14, 40),
                                             std::tuple(today, 22, 0),
                                             std::tuple(tomorrow, 8, 40),
                                             std::tuple(tomorrow, 10, 0)}) {
        // The clock takes milliseconds since midnight: 13:27 is 807 minutes, or 48,420,000.
        SetClock({date, (hour * 60 + minute) * 60'000}, 0);
        for (const CString& symbol : symbols) {
            SCOPED_TRACE(Format("%s at %d:%02d", symbol, hour, minute));
            page_.Open(symbol);
            ASSERT_TRUE(Await([&] { return page_.FindPane() && page_.GetPane().GetSymbolId() == symbol; }));
            page_.AwaitData();
            const CStockKey& key = page_.GetKey();
            // Without a bid there is no view of the best five to choose, so the loop below puts
            // the text of the table in its place, which agrees with itself.
            const bool hasBook = key.GetField(field::BidPrice) != kNoInt;
            for (const int field : kFields) {
                // This text is the measure for the others. A place may leave a field out, which
                // gives "missing", but one that shows it must show the same.
                const CString inTable = CalcFieldValue(key, field).text;
                for (const CString& text : {InTitle(field),
                                            InView(tickview::Quote, field),
                                            hasBook ? InView(tickview::BestFive, field) : inTable})
                    EXPECT_TRUE(text == inTable || text == "missing") << field << ": " << text << ", not " << inTable;
            }
            // Only the strip is skipped; the title and the views have been compared by now.
            if (GetShownField(key, field::Price) != field::Price) continue; // the strip tells of trades alone
            strip.SetSymbol({.id = symbol});
            for (const auto& [field, place] : kInStrip) {
                // The strip writes the unit behind a volume, which the text of the table lacks, so
                // it is added before comparing.
                const bool isVolume = field == field::Volume || field == field::TotalVolume;
                EXPECT_EQ(strip.LayoutItems().at(place).text,
                          CalcFieldValue(key, field).text + (isVolume ? GetVolumeUnitText(key) : CString()));
            }
        }
    }
}

// The spread is the price of the future less the index, and both pages must show it. The clock has
// to stand still from the first reading to the last, or the numbers belong to different moments.
TEST_F(TickPageOnMarket, FutureAndIndexTellTheSameSpread)
{
    page_.Open("TSE.TW");
    // Read before the page turns to the future, whose title no longer has the index. With an index
    // of 20000 and a future at 20012.5 the spread is "12.50".
    const double index = ToDouble(InTitle(field::Price));
    const CString spread = InView(tickview::Quote, field::Spread);
    page_.GetFrame().ExecuteCommand(cmd::WhiteScheme);
    const CTickChartWnd& chart = page_.Choose<CTickChartWnd>(tickview::Chart);
    // There is no plan until the chart has been laid out, so that is asked before its indicator.
    EXPECT_TRUE(Await([&] { return chart.GetPlan() && chart.GetPlan()->indicator; }));
    page_.SavePicture("tick_market_white");

    page_.Show("FITX*1.TF");
    EXPECT_EQ(spread, Format("%.2f", ToDouble(InTitle(field::Price)) - index));
    EXPECT_EQ(InView(tickview::Quote, field::Spread), spread);
    page_.Choose<CTickChildWnd>(tickview::BestFive);
    page_.SavePicture("tick_future_white");
}

// Hong Kong has two series: the usual trades, which the chart counts, and a longer one, which the
// list shows. Each row of the longer one tells the usual trade that it belongs to, and this leads
// from one to the other.
TEST_F(TickPageOnMarket, TheListOfHongKongHasMoreTradesThanTheChartAndFindsThoseOfTheChart)
{
    CTickPaneWnd& pane = page_.Open("00005.HK");
    const CTickTSWnd& list = GetTrades();
    // Repeated as the day grows, so the link between the series must also hold for trades that are
    // added later.
    for (const int minutes : {1, 2, 10}) {
        SetClock({CTickPage::kMorning.date, CTickPage::kMorning.millisecond + minutes * 60'000}, 0);
        const int usual = GetDay("00005.HK").bar.trades;
        const CStockKey& key = page_.GetKey();
        const auto getNumber = [&](int row) { return key.GetTickField(tick::AllTrades, row, field::UsualTrade); };
        // Once the last row belongs to the last usual trade, the longer series has caught up with
        // the shorter.
        ASSERT_TRUE(Await([&] { return getNumber(list.GetTickCount() - 1) == usual; }));
        EXPECT_GT(list.GetTickCount(), usual);

        // The chart counts its trades from 0 and UsualTrade counts from 1. With 101 usual trades
        // the index is 50, and the list must begin at trade 51.
        pane.BroadcastInspectIndex(usual / 2);
        EXPECT_EQ(getNumber(list.GetVisibleTicks().front()), usual / 2 + 1);
    }
    page_.GetFrame().ExecuteCommand(cmd::WhiteScheme);
    page_.SavePicture("tick_hongkong_white");
}

// Trades and best five cannot be chosen at all, while the quote stays but leaves its withheld
// fields without text.
TEST_F(TickPageOnMarket, DelayedDataOfHongKongShowNoTradesAndOnlyTheBestPrices)
{
    // Changed before the page is opened, so that it meets the delayed right from its start.
    page_.GetProgram().GetLoginData().values[{LoginValue::RealTimeExchange, "7"}] = "15";
    CTickPaneWnd& pane = page_.Open("00005.HK");
    for (const int kind : {tickview::Trades, tickview::BestFive})
        EXPECT_FALSE(pane.ChooseView(kind));
    EXPECT_NE(InView(tickview::Quote, field::BidPrice), kNoText);
    // Level 1 is one step beyond the best price, which the plain field already names. The leading
    // colons ask for the Level outside any namespace.
    for (const int withheld : {::Level(field::BidPrice, 1), field::AskVolume, field::Volume})
        EXPECT_EQ(InView(tickview::Quote, withheld), kNoText) << withheld;
    page_.SavePicture("tick_hongkong_delayed");
}

// A rate has quotations but no volume, so a figure that needs volume must stay without text and
// the others must not.
TEST_F(TickPageOnMarket, AnExchangeRateShowsItsQuotations)
{
    // The exchanges are one text parted by commas, so the new one is appended and the others are
    // kept.
    page_.GetProgram().GetLoginData().values[{LoginValue::Exchanges, ""}] += Format(",%d", int{kExchFX});
    page_.Open("TWD.FX");
    page_.SavePicture("tick_rate");
    const CTickTSWnd& list = GetTrades();
    for (const int column : list.GetColumns())
        EXPECT_NE(list.GetCell(list.GetTickCount() - 1, column).text, kNoText) << column;
    // Compares two truths, so it fails both when another field has no text and when the average
    // price has one.
    for (const CTickFieldWnd::Cell& cell : page_.Choose<CTickFieldWnd>(tickview::Quote).GetCells())
        EXPECT_EQ(cell.text == kNoText, cell.field == field::AveragePrice) << cell.field; // it has no volume
}

// The day changes while the page is out of sight, so nothing it held before may be taken for the
// new day.
TEST_F(TickPageOnMarket, APageThatWasHiddenOverNightShowsTheNewDay)
{
    // Leaving the page may destroy the pane or only put it to rest. This pointer turns null in the
    // first case, which a plain reference could not tell.
    const WndPtr<CTickPaneWnd> pane(&page_.Open("2330.TW"));
    page_.GetFrame().OpenLink("page://[Kyro.RCFILE]\\HOME");
    // The clock may move only after the pane has gone or let go of its key; otherwise it would
    // live through the change of day.
    ASSERT_TRUE(Await([&] { return !pane || !pane->GetStockKey(); }));
    SetClock({TradingDayDate(ToTradingDay(CTickPage::kMorning.date) + 1), (9 * 60 + 5) * 60'000}, 0);
    page_.Open("2330.TW");
    ExpectDayOf("2330.TW");
}

// The page is complete before the break, so what it lacks afterwards can only be what was traded
// since.
TEST_F(TickPageOnMarket, WhatWasTradedDuringABreakOfTheLineIsThereAfterwards)
{
    page_.Open("2330.TW");
    ExpectDayOf("2330.TW");
    page_.GetMarket().BreakLine(200);
    // Ten minutes pass after the line is broken, so the day that is checked next has trades that
    // the page did not have before.
    SetClock({CTickPage::kMorning.date, CTickPage::kMorning.millisecond + 600'000}, 0);
    ExpectDayOf("2330.TW");
}

// Stays open over the change of day, unlike the hidden page above, and is looked at before and
// after the first trades.
TEST_F(TickPageOnMarket, ANewDayLeavesNothingOfTheFormer)
{
    page_.Open("2330.TW");
    ExpectDayOf("2330.TW");
    const int tomorrow = TradingDayDate(ToTradingDay(CTickPage::kMorning.date) + 1);
    // At 08:31 the page already shows the time of the new day but has no trades, so the list must
    // be empty and the high must be blank.
    SetClock({tomorrow, (8 * 60 + 31) * 60'000}, 0);
    ASSERT_TRUE(Await([this] { return GetTrades().GetTickCount() == 0 && InTitle(field::Time) == "08:31:00"; }));
    EXPECT_EQ(InView(tickview::Quote, field::High), kNoText);
    EXPECT_EQ(InTitle(field::TotalVolume), "0"); // the price is that of a trial match
    page_.SavePicture("tick_new_day");

    SetClock({tomorrow, (9 * 60 + 5) * 60'000}, 0);
    ExpectDayOf("2330.TW");
}

// Goes through the reasons one by one: a symbol that is unknown, one without the right to it, one
// that is listed but refused, and one that is halted.
TEST_F(TickPageOnMarket, ItSaysWhyASymbolHasNoNumbers)
{
    CTickPaneWnd& pane = page_.Open("2330.TW");
    for (const auto& [symbol, notice] :
         {std::pair("9999.TW", text::SymbolUnknown), std::pair("600000.SH", text::SymbolWithoutRight)}) {
        // Begins each case from a symbol that has numbers, so that the empty title and the hidden
        // views come from the second step.
        page_.Show("2330.TW");
        page_.Show(symbol);
        EXPECT_EQ(pane.GetNotice(), Format(notice, symbol));
        EXPECT_TRUE(pane.GetTitleWnd().GetCells().empty());
        EXPECT_FALSE(pane.GetView(tickview::Quote)->IsWindowVisible());
        EXPECT_FALSE(pane.GetView(tickview::Trades)->IsWindowVisible());
    }
    page_.SavePicture("tick_no_right");

    SendMessage(pane.GetSafeHwnd(), WM_SETSYMBOL("000001.SH")); // listed, but never quoted for him
    const CString refusal = Format(text::SymbolWithoutRight, "000001.SH");
    // The refusal may come as the notice of the page or as a cell of its title, and either will
    // do.
    EXPECT_TRUE(Await([&] {
        const auto isRefusal = [&](const auto& cell) { return cell.text == refusal; };
        return pane.GetNotice() == refusal || std::ranges::any_of(pane.GetTitleWnd().GetCells(), isRefusal);
    }));
    page_.SavePicture("tick_listed_no_right");

    page_.Show("2323.TW"); // halted
    // A halted symbol is known and allowed, so there is no notice. The reason stands in the title
    // under field 0, and the price is blank.
    EXPECT_EQ(pane.GetNotice(), "");
    EXPECT_EQ(InTitle(field::Price), kNoText);
    EXPECT_EQ(InTitle(0), "暂停交易");
    EXPECT_EQ(InView(tickview::Quote, field::Price), kNoText);
    EXPECT_TRUE(GetTrades().GetVisibleTicks().empty());
    page_.SavePicture("tick_halted");
}

TEST_F(TickPageOnMarket, AGroupUnderTheTitleLeadsToItsSymbols)
{
    CGroupStripWnd& strip = page_.Open("2330.TW").GetGroupStrip();
    ASSERT_TRUE(Await([&] { return !strip.GetGroups().empty() && strip.IsWindowVisible(); }));
    // Copied before the click, which leads away from the page and takes the strip along.
    const CString group = strip.GetGroups().front().items.front().key;
    input::Click(strip, strip.GetGroupRect(0).CenterPoint());
    ASSERT_TRUE(Await([this] { return !page_.FindPane(); }));
    // The page that was opened is about the group, so a link made from it must end with the key of
    // the group.
    EXPECT_TRUE(page_.GetFrame().GetLinks().AppendPageContext("page://x").ends_with(group));
}
} // namespace
