/*
 * Tests the bars and indicators behind the K chart, and how they are drawn. Several tests reach
 * the same result in two ways, live and loaded anew, or today and on the next morning, and expect
 * both to agree. Others use a small feed made by hand to pin down one rule about sessions, dates
 * or prices. Data arrives later than it is asked for, so an analysis that no window notifies is
 * loaded, given time for the answers, and loaded again before it is compared.
 */
#include "RvProxy/testing/TestFeed.h"
#include "clock/Calendar.h"
#include "core/Time.h"
#include "frame/MainFrame.h"
#include "resources/colors/Schemes.h"
#include "resources/commands/Panes.h"
#include "symbols/StockMgr.h"
#include "ta/testing/KChartPage.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

#include <list>

namespace
{
std::vector<int> ListIndicatorIDs()
{
    std::vector<int> ids;
    for (const IndicatorGroup& group : CIndicatorCatalog::GetGroups()) {
        for (const IndicatorEntry& entry : group.entries)
            ids.push_back(entry.id);
    }
    return ids;
}

// Puts the first five ids into the sub-charts. If there are fewer, the remaining slots are hidden
// and hold the RSI's defaults: two ids show slots 0 and 1 and hide 2 to 4. The news row stays as
// GetDefaultPeriod made it.
KChartPeriod MakePeriod(int frequency, std::span<const int> ids)
{
    KChartPeriod period = GetDefaultPeriod(frequency);
    for (std::size_t slot = 0; slot < kSubChartCount; ++slot)
        period.subs[slot] = {slot < ids.size(),
                             GetIndicatorDefault(slot < ids.size() ? ids[slot] : indicator::RSI, frequency)};
    return period;
}

// Analyses that follow the market, with the whole catalog between them.
class CFollowers : public CWnd
{
public:
    CFollowers(const CString& symbol, std::initializer_list<int> frequencies)
    {
        On(WM_RVNOTIFY, &CFollowers::OnNotify);
        Create({});
        // Registered before the first history is requested, so that no answer goes by unheard.
        GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
        const std::vector<int> ids = ListIndicatorIDs();
        for (const int frequency : frequencies) {
            // Five ids to an analysis: a catalog of 145 makes 29 analyses for each period. Only
            // the first of them has the overlays on.
            for (std::size_t first = 0; first < ids.size(); first += kSubChartCount) {
                auto& [period, analysis] = all.emplace_back();
                period = MakePeriod(frequency, std::span(ids).subspan(first));
                period.main.isOn.fill(first == 0);
                // The second analysis of each period is loaded with 3 instead of 0. The test that
                // compares them has to repeat this when it loads anew.
                analysis.LoadHistory(symbol, frequency, first == kSubChartCount ? 3 : 0);
                analysis.CreateIndicators(period);
            }
        }
    }
    ~CFollowers() override
    {
        // Has to come before DestroyWindow, while the handle is still there to be named.
        GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
        DestroyWindow();
    }

    // A list, so that the elements keep their addresses while more are added.
    std::list<std::pair<KChartPeriod, CTAObj>> all;

private:
    int OnNotify(const RvNotify& notify)
    {
        for (auto& [period, analysis] : all)
            analysis.OnRvDataNotify(notify);
        return 0;
    }
};

auto GetValues(const CKBar& bar)
{
    // Date and time stand first, so that comparing two of these tuples puts the later bar above
    // the earlier one, whatever their prices.
    return std::tuple(
        bar.GetDate(), bar.GetTime(), bar.GetOpen(), bar.GetHigh(), bar.GetLow(), bar.GetClose(), bar.GetVolume());
}

void ExpectSameBars(KBars live, KBars anew)
{
    ASSERT_EQ(live.size(), anew.size());
    // ASSERT leaves the function at the first difference, so that one shifted bar does not bring a
    // message for each bar behind it. The caller goes on.
    for (std::size_t i = 0; i < live.size(); ++i)
        ASSERT_EQ(GetValues(live[i]), GetValues(anew[i])) << i << " of " << live.size();
}

void ExpectSameLines(const CTAIndicator& live, const CTAIndicator& anew)
{
    ASSERT_EQ(live.GetCount(), anew.GetCount()) << live.GetSetting().id;
    for (const CTAIndicator::Line& line : live.GetLines()) {
        for (int i = 0; i < live.GetCount(); ++i) {
            const double expected = anew.GetValue(line.slot, i);
            // The tolerance grows with the value: one millionth at 0, about a thousandth at 1000.
            // Live updating and a full calculation may round differently.
            ASSERT_NEAR(live.GetValue(line.slot, i), expected, 1e-6 * (1 + std::abs(expected)))
                << "indicator " << live.GetSetting().id << ", " << line.name << ", bar " << i << " of "
                << live.GetCount();
        }
    }
}

// Of days, with all that they need.
void LoadFigures(CTAObj& analysis, const CString& symbol, std::span<const int> indicators)
{
    analysis.LoadHistory(symbol, kDay);
    analysis.CreateIndicators(MakePeriod(kDay, indicators));
    AwaitAnswers();
    // Nobody passes notifications to this analysis, so it takes in what has come since only by
    // loading again.
    analysis.LoadHistory(symbol, kDay);
}

// A future that trades at night, with trades of today at these hours.
std::shared_ptr<TestFeed> MakeNight(std::vector<KYHistData> history, std::initializer_list<double> hours)
{
    const auto feed = std::make_shared<TestFeed>();
    FeedSymbol& future = feed->symbols.emplace_back(MakeStock("1.TF", "Night"));
    future.exchange = kExchTF;
    future.type = kTypeFuture;
    future.tradeTimes = {15002400, 500, 8451345, -1};
    feed->minutes["1.TF"] = std::move(history);
    feed->SetQuote("1.TF", {{field::ReferencePrice, 1000}});
    // Hours of the clock, turned into seconds: 22.5 becomes 81000 and 0.5 becomes 1800. The
    // callers list an evening before the morning that follows it.
    for (const double hour : hours)
        feed->AddTrade("1.TF", static_cast<int>(hour * 3600), 1000, 1);
    return feed;
}

void MoveClock(const CStockKey& key, house::Time time)
{
    // Read before the clock moves, because the wait is for a change of this number. The stretch of
    // time must therefore hold at least one trade, or the wait fails.
    const int volume = key.GetField(field::TotalVolume);
    house::SetClock(time, 0);
    ASSERT_TRUE(Await([&] { return key.GetField(field::TotalVolume) != volume; }));
    AwaitTrades(key);
}
} // namespace

TEST(Analysis, AfterADayOfTradesBarsAndIndicatorsAreThoseLoadedAnew)
{
    // Starts at 8:50, before the first trade, so that the followers live through the whole day.
    CKChartPage page({20261223, (8 * 60 + 50) * 60'000});
    page.GetProgram().LogIn("2330.TW");
    CFollowers followers("2330.TW", {kMinute15, kDay, kWeek});
    const CStockKey& key = followers.all.front().second.GetKey();
    AwaitTrades(key);
    // Steps of 611 seconds from 9:00:07 to 13:24:53. They are shorter than a bar of 15 minutes and
    // do not divide it, so some steps extend the last bar and others begin a new one.
    for (int second = 9 * 3600 + 7; second < 13 * 3600 + 25 * 60; second += 611)
        MoveClock(key, {20261223, second * 1000});
    // Takes the clock past the close at 13:30, with its last trades.
    MoveClock(key, {20261223, (13 * 60 + 31) * 60'000});

    int place = 0;
    for (const auto& [period, live] : followers.all) {
        SCOPED_TRACE(live.GetFrequency());
        CTAObj anew;
        // The list holds one period after the other, a third of it each, so the remainder is the
        // place within a period. With 87 analyses a third is 29, and places 1, 30 and 59 are those
        // that CFollowers loaded with 3.
        anew.LoadHistory("2330.TW", live.GetFrequency(), place++ % (followers.all.size() / 3) == 1 ? 3 : 0);
        anew.CreateIndicators(period);
        ExpectSameBars(live.GetBars(), anew.GetBars());
        for (std::size_t i = 0; i < live.GetOverlays().size(); ++i)
            ExpectSameLines(live.GetOverlays()[i], anew.GetOverlays()[i]);
        for (int slot = 0; slot < kSubChartCount && live.GetSubChart(slot); ++slot)
            ExpectSameLines(*live.GetSubChart(slot), *anew.GetSubChart(slot));
    }
}

TEST(Analysis, TodaysBarsAreThoseThatHistoryHasTomorrow)
{
    CKChartPage page({20261218, (8 * 60 + 50) * 60'000}); // a Friday, so that the night runs into a day of rest
    page.GetProgram().LogIn("2330.TW");
    const auto load = [](const CString& symbol, int frequency) {
        CTAObj analysis;
        analysis.LoadHistory(symbol, frequency);
        AwaitTrades(analysis.GetKey());
        analysis.LoadHistory(symbol, frequency);
        // Copied, because the bars belong to an analysis that ends with this call.
        return std::vector(analysis.GetBars().begin(), analysis.GetBars().end());
    };
    // Moves the clock and waits until 2330.TW has the new trading date. The other symbols are not
    // looked at here; load waits for the trades of each.
    const auto beginDay = [](house::Time time) {
        CTAStockKey key;
        key.Setup("2330.TW");
        key.UpdateQuote();
        house::SetClock(time, 0);
        ASSERT_TRUE(Await([&] { return key.GetTradingDate() == time.date; }));
    };
    const CString symbols[] = {"2330.TW", "FITXN*1.TF", "TSE.TW", "0050NAV.TW"};
    const int frequencies[] = {kMinute1, kMinute60, kDay, kMonth};

    // Monday at 14:00, when the day sessions of stocks and futures are over and their bars no
    // longer grow.
    beginDay({20261221, 14 * 3'600'000});
    std::vector<std::vector<CKBar>> today;
    for (const CString& symbol : symbols) {
        for (const int frequency : frequencies)
            today.push_back(load(symbol, frequency));
    }
    beginDay({20261222, (8 * 60 + 35) * 60'000});
    auto then = today.begin();
    for (const CString& symbol : symbols) {
        for (const int frequency : frequencies) {
            SCOPED_TRACE(Format("%s %d", symbol, frequency));
            ASSERT_FALSE(then->empty());
            std::vector<CKBar> history = load(symbol, frequency);
            if (frequency == kMonth && history.back().GetDate() > 20261221) { // its night has begun
                // The iterator has to move on here too, or every later case would be compared with
                // the bars of another one.
                ++then;
                continue;
            }
            // Bars that came after yesterday's reading are no mistake and are dropped. A bar with
            // the date and time of yesterday's last one stays even if its values are greater;
            // otherwise a wrong last bar would pass for a later one and never be compared.
            const auto isLater = [&](const CKBar& bar) {
                return GetValues(bar) > GetValues(then->back()) &&
                       std::pair(bar.GetDate(), bar.GetTime()) !=
                           std::pair(then->back().GetDate(), then->back().GetTime());
            };
            std::erase_if(history, isLater);
            // Compared from the newest bar backwards, since the two loads may begin at different
            // bars: with 1500 and 1498 bars, the last 1200 of each.
            const std::size_t count = std::min<std::size_t>({1200, history.size(), then->size()});
            ExpectSameBars(KBars(*then).last(count), KBars(history).last(count));
            ++then;
        }
    }
}

// The futures' next day has begun, and their index is listed beside them.
TEST(Analysis, AnIndexHasTheDayOfItsOwnMarket)
{
    constexpr int kDate = 20261221;
    CKChartPage page({kDate, (14 * 60 + 55) * 60'000});
    page.Open("TXO00.TF");
    // The last bar has to be of the 21st, as it is for TSE.TW. With the date of the futures' next
    // day this wait would run out.
    EXPECT_TRUE(Await([&] { return page.GetAnalysis().GetBars().back().GetDate() == kDate; }));
    CTAObj own;
    own.LoadHistory("TSE.TW", kDay);
    AwaitTrades(own.GetKey());
    own.LoadHistory("TSE.TW", kDay);
    ExpectSameBars(own.GetBars(), page.GetAnalysis().GetBars());
}

// What the quote has counted at the day's end, the next morning's history tells.
TEST(Analysis, TodaysFiguresAreThoseThatHistoryHasTomorrow)
{
    constexpr int kToday = 20261223, kTomorrow = 20261224;
    const std::vector<int> ofTrades = {14, 19, 20, 21, 27, 2007}, ofIssues = {14, 19, 20, 21, 27, 22, 23, 26, 34, 2007},
                           ofContracts = {14, 19, 20, 21, 27, 33, 214},
                           ofOptions = {201, 202, 203, 204, 205, 206, 207, 208, 209, 211};
    // Finds the first option on the underlying that still trades after tomorrow, because the same
    // one is read again then. Futures have the same spot and are ruled out by their type. Without
    // a match the symbol is empty.
    const auto findOption = [](int exchange, const CString& underlying) {
        for (const BaseAttr& symbol : RvGetExchSymbols(exchange)) {
            const CStaticKey key(symbol.id);
            const bool isOption = key.GetSpotID() == underlying && key.GetSymbolType() != kTypeFuture;
            if (CString text; isOption && key.GetFieldString(field::LastTradingDate, text) > kTomorrow)
                return symbol.id;
        }
        return CString();
    };
    CKChartPage page({kToday, (13 * 60 + 49) * 60'000});
    page.Open("2330.TW");
    struct Case {
        CString symbol;
        std::vector<int> ids;
        std::vector<double> values = {};
    };
    std::vector<Case> cases = {{"2330.TW", ofTrades},
                               {"TSE.TW", ofIssues},
                               {"TSE23.TW", ofIssues},
                               {"TXO00.TF", ofIssues},
                               {"FITX*1.TF", ofContracts},
                               {findOption(kExchTF, "TXO00.TF"), ofContracts},
                               {findOption(kExchTF, "TXO00.TF"), ofOptions},
                               {findOption(kExchTW, "2330.TW"), ofOptions},
                               {"HSI.HK", ofIssues}};
    const auto read = [](const Case& of) {
        std::vector<double> values;
        for (std::size_t first = 0; first < of.ids.size(); first += kSubChartCount) {
            const auto ids = std::span(of.ids).subspan(first);
            CTAObj analysis;
            LoadFigures(analysis, of.symbol, ids);
            AwaitTrades(analysis.GetKey());
            analysis.LoadHistory(of.symbol, kDay);
            int bar = analysis.GetBarCount() - 1;
            // On the second reading the newest bar can be tomorrow's. Going back to kToday makes
            // both readings look at the same day.
            while (bar > 0 && analysis.GetBars()[bar].GetDate() > kToday)
                --bar;
            // The span runs on to the last id, so only its first five belong to this analysis.
            for (std::size_t slot = 0; slot < std::min<std::size_t>(ids.size(), kSubChartCount); ++slot) {
                for (const int line : {0, 1})
                    values.push_back(analysis.GetSubChart(static_cast<int>(slot))->GetValue(line, bar));
            }
        }
        return values;
    };
    // The index of Hong Kong is read apart from the others, because its market closes later: they
    // are read at 13:49, and HSI.HK not before 16:20.
    const auto readAll = [&](bool isHongKong, auto use) {
        for (Case& each : cases) {
            if ((each.symbol == "HSI.HK") == isHongKong) use(each, read(each));
        }
    };
    const auto keep = [](Case& of, std::vector<double> values) { of.values = std::move(values); };
    readAll(false, keep);
    house::SetClock({kToday, (16 * 60 + 20) * 60'000}, 0);
    readAll(true, keep);

    CTAStockKey key;
    key.Setup("2330.TW");
    key.UpdateQuote();
    // The next morning, when the figures of kToday have to come from the history instead of the
    // quote.
    house::SetClock({kTomorrow, (8 * 60 + 35) * 60'000}, 0);
    ASSERT_TRUE(Await([&] { return key.GetTradingDate() == kTomorrow; }));
    for (const bool isHongKong : {false, true}) {
        readAll(isHongKong, [](const Case& of, const std::vector<double>& values) {
            for (std::size_t i = 0; i < values.size(); ++i) {
                const double today = of.values[i];
                if (today == kNoReal) continue; // told only in the evening
                // A thousandth of the value and 0.01 more: 2000 may be off by 2.01, and 0 by 0.01.
                EXPECT_NEAR(values[i], today, std::abs(today) * 0.001 + 0.01) << of.symbol << ' ' << of.ids[i / 2];
            }
        });
    }
}

// Its volume is an amount, and older days are not counted trade by trade.
TEST(Analysis, TodaysFiguresOfAMarketAreOfTheSizeOfEarlierOnes)
{
    constexpr int kIds[kSubChartCount] = {19, 20, 21, 22, 27}; // orders, averages of orders and trades, issues, trades
    CKChartPage page({20261224, (16 * 60 + 20) * 60'000});
    page.Open("TSE.TW");
    for (const char* const index : {"TSE.TW", "HSI.HK"}) {
        CTAObj analysis;
        LoadFigures(analysis, index, kIds);
        for (int slot = 0; slot < std::ssize(kIds); ++slot) {
            const CTAIndicator& figures = *analysis.GetSubChart(slot);
            // Adds the two lines of an indicator. A negative second line counts as nothing, so
            // that it cannot reduce the sum.
            const auto getSize = [&](int bar) {
                return figures.GetValue(0, bar) + std::max(figures.GetValue(1, bar), 0.0);
            };
            const int today = analysis.GetBarCount() - 1;
            // Today may be half to one and a half times the size of yesterday and of the day 20
            // bars back. That leaves room for livelier days, but not for a figure in another unit.
            for (const int before : {1, 20})
                EXPECT_NEAR(getSize(today) / getSize(today - before), 1, 0.5) << index << ' ' << kIds[slot];
        }
    }
}

TEST(Analysis, WhatAnIndexHasTradedIsMoneyInEveryChart)
{
    constexpr int kIds[] = {14, 26, 7, 11}; // at bids and asks, rising and falling, and twice the institutions' part
    CKChartPage page;
    page.Open("TSE.TW");
    CTAObj analysis;
    LoadFigures(analysis, "TSE.TW", kIds);
    // The bar before today's, since at 10:30 today is still trading.
    const int bar = analysis.GetBarCount() - 2;
    const double turnover = analysis.GetBars()[bar].GetVolume() * analysis.GetUnits().volume;
    for (const int slot : {0, 1}) {
        const CTAIndicator& parts = *analysis.GetSubChart(slot);
        // The two lines together have to make 80 to 100 percent of the turnover.
        EXPECT_NEAR((parts.GetValue(0, bar) + parts.GetValue(1, bar)) / turnover, 0.9, 0.1) << kIds[slot];
    }
    // Slots 2 and 3 hold ids 7 and 11. Their first lines must be equal to the last digit and not
    // merely near.
    EXPECT_EQ(analysis.GetSubChart(2)->GetValue(0, bar), analysis.GetSubChart(3)->GetValue(0, bar));
}

TEST(Analysis, TheTurnoverOfAFutureIsThatOfItsContracts)
{
    constexpr int kTurnover[] = {2007}, kMoneyPerPoint = 200;
    CKChartPage page;
    page.Open("FITX*1.TF");
    CTAObj analysis;
    LoadFigures(analysis, "FITX*1.TF", kTurnover);
    for (const int before : {1, 2}) { // today, and a day of the history
        const int bar = analysis.GetBarCount() - before;
        const CKBar& day = analysis.GetBars()[bar];
        // Points times contracts times money per point: 20000 points and 10 contracts make 40
        // million. Not all trades were made at the closing price, hence the 5 percent allowed
        // below.
        const double worth = analysis.GetUnits().ToPrice(day.GetClose()) * day.GetVolume() * kMoneyPerPoint;
        EXPECT_NEAR(analysis.GetSubChart(0)->GetValue(0, bar) / worth, 1, 0.05) << before;
    }
}

// The night before Christmas Eve, in a contract that has rested since Monday.
TEST(Analysis, ANightBeginsOnTheMarketsLastDay)
{
    const auto feed =
        MakeNight({{.tradeDate = 20261221, .date = 20261221, .time = 90000, .volume = 1, .close = 1000}}, {20, 1, 9});
    feed->symbols.push_back(MakeStock("TSE.TW", "Index"));
    // The contract itself last traded on the 21st. Only this day of the index tells that the
    // market was open on the 23rd, and so on which date the evening began.
    feed->days["TSE.TW"] = {{.tradeDate = 20261223, .close = 1000}};
    CKChartPage page(CKChartPage::kMorning, feed);
    page.Open("1.TF");
    page.Do(cmd::Minutes1);
    std::vector<int> dates;
    for (const CKBar& bar : page.GetAnalysis().GetBars())
        dates.push_back(bar.GetDate());
    // The first bar is that of the history. The trade at 20:00 falls on the 23rd, and those at
    // 1:00 and 9:00 on the 24th.
    EXPECT_EQ(dates, (std::vector{20261221, 20261223, 20261224, 20261224}));
}

// The bars of today's trades and those of the history end at the same times.
TEST(Analysis, ANightsBarsRunOnThroughMidnight)
{
    CKChartPage page(CKChartPage::kMorning,
                     MakeNight({{.tradeDate = 20261223, .date = 20261222, .time = 233000, .volume = 1, .close = 1000},
                                {.tradeDate = 20261223, .date = 20261223, .time = 3000, .volume = 1, .close = 1000}},
                               {22.5, 23.5, 24, 0.5, 1.5, 9}));
    page.Open("1.TF");
    page.Do(cmd::Minutes120);
    std::vector<std::tuple<int, int, double>> bars;
    for (const CKBar& bar : page.GetAnalysis().GetBars())
        bars.emplace_back(bar.GetDate(), bar.GetTime(), bar.GetVolume());
    // A bar ends at 23:00 and the next at 1:00, so the trades at 23:30, 24:00 and 0:30 share the
    // bar of the 24th with a volume of 3. The history's trades at 23:30 and 0:30 share theirs in
    // the same way, with 2. The trade at 9:00 belongs to the day session, whose first bar ends at
    // 10:45.
    EXPECT_EQ(bars,
              (std::vector<std::tuple<int, int, double>>{{20261223, 10000, 2},
                                                         {20261223, 230000, 1},
                                                         {20261224, 10000, 3},
                                                         {20261224, 30000, 1},
                                                         {20261224, 104500, 1}}));
}

TEST(Analysis, ASpreadMayOpenAtNothing)
{
    const auto feed = std::make_shared<TestFeed>();
    FeedSymbol spread = MakeStock("S.TF", "Spread");
    spread.exchange = kExchTF;
    spread.type = kTypeFuture;
    spread.subType = 1;
    feed->symbols = {spread};
    // The price of a spread is a difference, so an open and a low of 0 are real prices and must
    // not be taken for missing ones.
    feed->days["S.TF"] = {{.tradeDate = 20261223, .volume = 1, .close = 3, .open = 0, .high = 4, .low = 0}};
    feed->SetQuote("S.TF", {{field::ReferencePrice, 3}});
    CKChartPage page(CKChartPage::kMorning, feed);
    page.Open("S.TF");
    ASSERT_EQ(page.GetAnalysis().GetBarCount(), 1);
    EXPECT_EQ(page.GetAnalysis().GetBars()[0].GetOpen(), 0);
    EXPECT_EQ(page.GetAnalysis().GetBars()[0].GetLow(), 0);
}

// Hong Kong holds them ten minutes before the first session and eight after the last one.
TEST(Analysis, AnAuctionBelongsToTheLongBarBesideIt)
{
    // Seconds of the day, whereas the expected ends below are written as hours, minutes and
    // seconds: 16:08 is 58080 here and 160800 there.
    constexpr int kOpening = (9 * 60 + 20) * 60, kClosing = (16 * 60 + 8) * 60;
    CKChartPage page;
    page.Open("00005.HK");
    CTAStockKey key;
    ASSERT_TRUE(key.Setup("00005.HK"));
    // Bars of one and five minutes give the auction a bar of its own: 16:08 ends at 16:08 or
    // 16:10. From 30 minutes on it joins its neighbour in the session, so 9:20 goes into the bar
    // that ends at 10:00, and 16:08 into the one that ends at 16:00.
    for (const auto& [frequency, first, last] : {std::tuple{kMinute1, 92000, 160800},
                                                 {kMinute5, 92000, 161000},
                                                 {kMinute30, 100000, 160000},
                                                 {kMinute60, 103000, 160000}}) {
        EXPECT_EQ(GetBarEnd(key, frequency, kOpening), first);
        EXPECT_EQ(GetBarEnd(key, frequency, kClosing), last);
    }
}

TEST(Analysis, EveryIndicatorOfTheCatalogDrawsOnTheHouseMarket)
{
    std::vector<std::size_t> sizes;
    for (const IndicatorGroup& group : CIndicatorCatalog::GetGroups())
        sizes.push_back(group.entries.size());
    // From an id to its command and back. Two entries with the same command would fail here.
    for (const int id : ListIndicatorIDs())
        EXPECT_EQ(CIndicatorCatalog::FindByCommand(CIndicatorCatalog::GetCommand(id))->id, id);
    // The sizes of the groups in the order of the catalog. Whoever adds an indicator has to raise
    // its number here.
    EXPECT_EQ(sizes, (std::vector<std::size_t>{33, 17, 46, 14, 35}));

    CKChartPage page;
    page.Open("2330.TW");
    page.GetFrame().SetWindowPlacement({.normal = {0, 0, 620, 660}});
    const auto& all = page.GetMarket().GetModel()->GetListing().All();
    // The warrant that was listed first and so has the longest history. Negating the date makes
    // the earliest the greatest: -20260105 is above -20260801. All other securities get kNoInt.
    const CString warrant = std::ranges::max_element(all, {}, [](const house::Security& each) {
                                return each.IsWarrant() ? -each.listedFrom : kNoInt;
                            })->id;

    std::map<CString, std::vector<int>> idsBySymbol;
    for (const int id : ListIndicatorIDs()) {
        // An indicator is drawn on a symbol that has its data. In the group with base 200, ids 201
        // to 212 and those from 231 on go to the warrant and the others to the future. All other
        // groups go to the stock.
        const bool isOfContracts = CIndicatorCatalog::FindGroup(id)->base == 200;
        const bool isOfOptions = (id >= 201 && id <= 212) || id >= 231;
        idsBySymbol[!isOfContracts ? "2330.TW" : isOfOptions ? warrant : "FITX*1.TF"].push_back(id);
    }
    std::optional<input::PictureSheet> sheet(std::in_place);
    int pictures = 0;
    for (const auto& [symbol, ids] : idsBySymbol) {
        for (std::size_t first = 0; first < ids.size(); first += kSubChartCount) {
            page.Change([&](CKChartModeData& settings) {
                settings.SetSymbol(symbol, CModeData::Symbol::TakeAsIs);
                settings.GetPeriod() = MakePeriod(kDay, std::span(ids).subspan(first));
                // Without a main chart and a grid, a pixel that differs from the ground is more
                // likely the indicator's own.
                settings.SetChartType(ChartType::NoMainChart);
                settings.showGrid = false;
            });
            for (const CTAPlot::Area& area : page.GetPlot().GetAreas()) {
                int drawn = 0;
                // One column of pixels near the newest bars stands for the whole area.
                const int x = page.GetPlot().SlotToX(page.GetPlot().GetEnd() - 3);
                const CClientDC dc(page.GetChart());
                for (int y = area.body.top; y < area.body.bottom; ++y)
                    drawn += dc.GetPixel({x, y}) != GetOwnerColorSet(page.GetChart()).GetColor(color::ChartGround);
                EXPECT_TRUE(drawn > 0 && !area.scale.IsEmpty()) << ids[first + area.chart];
            }
            sheet->Add(page.GetChart());
            // Ten charts go on one sheet: the tenth saves kchart_catalog_1, and an empty sheet
            // takes its place.
            if (++pictures % 10 > 0) continue;
            sheet->Save(Format("kchart_catalog_%d", pictures / 10));
            sheet.emplace();
        }
    }
}

TEST(Analysis, AHalfIsRoundedAwayFromZero)
{
    struct Case {
        double value;
        int decimals;
        const char* text;
    };
    // The setting only serves to build an indicator, whose FormatValue must agree with the free
    // function.
    const IndicatorSetting average = GetIndicatorDefault(indicator::FirstAverage, kDay);
    // 45.125 and -0.125 are exact in binary, so rounding halves to even would give 45.12 and
    // -0.12. 22.3325 is not exact and must still be rounded as it is written. 45.1249 lies below
    // the half and goes down.
    for (const auto& [value, decimals, text] :
         {Case{22.3325, 3, "22.333"}, {45.125, 2, "45.13"}, {45.1249, 2, "45.12"}, {-0.125, 2, "-0.13"}}) {
        EXPECT_EQ(FormatIndicatorValue(value, decimals), text);
        EXPECT_EQ(CTAIndicator(average, {.decimals = decimals}).FormatValue(value), text);
    }
}

TEST(Analysis, BearsFewBarsEqualPricesAndGaps)
{
    const auto feed = std::make_shared<TestFeed>();
    const auto day = [](int date, int price, double volume) {
        return KYHistData{.tradeDate = date,
                          .date = date,
                          .volume = volume,
                          .close = price,
                          .open = price,
                          .high = price,
                          .low = price};
    };
    feed->symbols = {
        MakeStock("1.TW", "None"), MakeStock("2.TW", "One"), MakeStock("3.TW", "Flat"), MakeStock("4.TW", "Gaps")};
    // 1.TW gets no days at all, and 2.TW a single one.
    feed->days["2.TW"] = {day(20261223, 1000, 5)};
    for (int i = 0; i < 90; ++i) {
        // Ninety days at one price and without volume: ranges and sums are zero, and an unguarded
        // division by them would give nan or inf.
        feed->days["3.TW"].push_back(day(AddDays(20260901, i), 1000, 0));
        // The first two days share a date, and the gaps then grow to 44 days. Prices change
        // between none, 0, 1 and two thousand million, close to the top of an int, and volumes
        // between -1, 0 and 1.
        feed->days["4.TW"].push_back(day(AddDays(20200101, i * i / 4),
                                         i % 7 == 0   ? kNoInt
                                         : i % 5 == 0 ? 0
                                         : i % 2      ? 1
                                                      : 2'000'000'000,
                                         i % 3 - 1));
    }
    CKChartPage page(CKChartPage::kMorning, feed);
    for (const FeedSymbol& symbol : feed->symbols)
        feed->SetQuote(symbol.id, {{field::ReferencePrice, 1000}});
    page.Open("1.TW");
    page.GetFrame().SetWindowPlacement({.normal = {0, 0, 620, 560}});

    input::PictureSheet sheet;
    const std::vector<int> ids = ListIndicatorIDs();
    for (const FeedSymbol& symbol : feed->symbols) {
        // The first 50 ids are the two first groups of the catalog, with 33 and 17 entries. They
        // make ten charts for each symbol, with all overlays on.
        for (std::size_t first = 0; first < 50; first += kSubChartCount) {
            page.Change([&](CKChartModeData& settings) {
                settings.SetSymbol(symbol.id, CModeData::Symbol::TakeAsIs);
                settings.GetPeriod() = MakePeriod(kDay, std::span(ids).subspan(first));
                settings.GetPeriod().main.isOn.fill(true);
                // The start goes up by five, so odd and even take turns: 0 is linear, 5
                // logarithmic, 10 linear again.
                settings.SetCoord(first % 2 ? ChartCoord::Logarithmic : ChartCoord::Linear);
            });
            // The values are already text here, so a failed calculation is found by its letters.
            for (const InspectRow& row : page.GetChart().GetInspectRows())
                EXPECT_TRUE(row.value.find("nan") == CString::npos && row.value.find("inf") == CString::npos)
                    << row.label;
            if (first == 0) sheet.Add(page.GetChart());
        }
        // One bar, as 2.TW has, is enough for a sub-chart to be described; without bars there is
        // nothing to describe.
        EXPECT_EQ(page.GetPlot().GetSubChartInfo(0).has_value(), symbol.id != "1.TW");
    }
    sheet.Save("kchart_few_bars");
    // Shrinks the pane down to a single pixel. Nothing is compared; the layout and the drawing
    // only have to get through it.
    for (const int size : {200, 40, 1}) {
        page.GetPane().MoveWindow({0, 0, size, size});
        page.AwaitData();
    }
}
