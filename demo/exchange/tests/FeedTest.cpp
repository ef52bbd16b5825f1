/*
 * Sets the clock of the shared market, lets a feed tell what it knows at that moment, and compares
 * this with the market's model, its history or a second listener. A typical test sets the time,
 * creates a Listener, which connects itself, asks for quotes, ticks or alerts, waits until they
 * have come and then compares. The callbacks write into the Listener's maps under its lock and
 * signal an event, and WaitFor looks at the same maps under the same lock. The clock is set before
 * the first Listener, as what it is told first depends on the time.
 */
#include "SharedMarket.h"
#include "clock/Calendar.h"
#include "exchange/DailyFigures.h"
#include "exchange/HouseFeed.h"

#include "RvProxy/IndicatorData.h"
#include "RvProxy/Statistics.h"
#include "core/Thread.h"
#include "kyUtil/Frequency.h"

#include <gtest/gtest.h>

namespace
{
using namespace house;

// The time counts in milliseconds from midnight, so At(9, 30) gives 570 minutes, or 34,200,000.
// Minutes may go beyond 59: At(9, 270) is 13:30, which the first test uses to walk through a whole
// session.
constexpr Time At(int hour, int minute, int second = 0)
{
    return {20261225, ((hour * 60 + minute) * 60 + second) * 1000};
}

// Keeps what a library would know, and looks whether the feed keeps its word.
class Listener final : public IFeedReceiver
{
public:
    // Connects in the body and not in the initializer list, since the callbacks need the lock, the
    // maps and the event, which are constructed by then. It returns once the feed has reported
    // that it is connected, so that a test can subscribe at once.
    explicit Listener(FeedSpeed speed = {}) : feed(MakeFeed(GetMarket(), speed))
    {
        feed->Connect({}, *this);
        WaitFor([&] { return isConnected; });
    }
    // Cuts the line before the members go, because a callback would otherwise write into maps that
    // no longer exist.
    ~Listener() { feed->Disconnect(); }

    // Returns as soon as the condition holds, also when it does so from the start. The condition
    // runs with the lock held, so it may read the maps but must not take the lock itself: the
    // mutex is not recursive.
    template <class Condition>
    void WaitFor(Condition condition)
    {
        while (true) {
            {
                const std::lock_guard guard(lock);
                if (condition()) return;
            }
            // The lock is free while this waits, or no callback could bring the news. The limit of
            // three minutes applies to the silence between two signals and not to the whole wait.
            // A failed assertion leaves just this function, and the test goes on behind it.
            ASSERT_TRUE(told_.Wait(180'000)) << "nothing was told";
        }
    }

    void OnState(FeedState state, const CString&) override
    {
        // A state other than Connected clears the flag again, so it follows the line down as well
        // as up.
        Note([&] { isConnected = state == FeedState::Connected; });
    }
    void OnClock(int date, int) override
    {
        Note([&] { clockDate = date; });
    }
    void OnTradingDay(int exchange, int date) override
    {
        Note([&] { dates[exchange] = date; });
    }
    // Gets the fields that have changed and merges them into what is known of the symbol. The
    // check therefore looks at the whole quote after each change: a new price has to fit a high
    // that was told earlier.
    void OnQuote(const CString& id, const Fields& changed) override
    {
        Note([&] {
            // The day has to be told before the first quote. Zero stands for a clock that has not
            // been heard yet.
            EXPECT_NE(clockDate, 0) << "nobody can tell whether this quote is today's";
            ++quotesTold;
            quotes[id].Set(changed);
            CheckQuote(quotes[id]);
        });
        // Called after Note has released the lock, so a test can block the feed's thread here
        // while its own thread still looks at the maps.
        if (onQuote) onQuote();
    }
    // Appends to a series that must have no gaps and no overlaps: with 5 entries known, the next
    // piece has to begin at 5. An empty series expects 0.
    void OnTicks(const CString& id, int kind, int first, const Ticks& entries) override
    {
        Note([&] {
            Ticks& known = series[{id, kind}];
            EXPECT_EQ(first, known.GetCount()) << id << ' ' << kind;
            known.Append(entries);
        });
    }
    // Replaces the series as a whole, unlike OnTicks. An empty list thus clears what was known,
    // and the next OnTicks has to begin at 0 again.
    void OnTickList(const CString& id, int kind, const Ticks& entries) override
    {
        Note([&] { series[{id, kind}] = entries; });
    }
    // The callbacks with empty bodies are for news that no test here looks at. They neither take
    // the lock nor wake a waiting test.
    void OnSymbol(const FeedSymbol&) override {}
    void OnSymbolRemoved(const CString&) override {}
    void OnSymbolsChanged(int) override {}
    void OnGroupsChanged(int) override {}
    void OnInfoSetChanged(int) override {}
    void OnDataSetChanged(const CString&, int) override {}
    void OnFixPageChanged(const CString&, int) override {}
    void OnHtmlDataChanged(const CString&, const CString&) override {}
    void OnNews(const NewsHeadlineRec&) override {}
    void OnAlerts(const CString& list, int first, const std::vector<AlertListItem>& items) override
    {
        Note([&] {
            // Alerts count from 1 where ticks count from 0: the first piece begins at 1, and after
            // 100 items the next one begins at 101.
            EXPECT_EQ(first, static_cast<int>(alerts[list].size()) + 1);
            alerts[list].insert(alerts[list].end(), items.begin(), items.end());
        });
    }
    void OnSession(SessionEvent) override {}
    void OnMessage(MsgEvent, std::string_view) override {}
    void OnWarning(int, int, bool) override {}

    // Creates an empty series if there is none, so a call also raises series.size(), which many
    // tests wait for. The reference stays valid when other series are added, as a map does not
    // move its entries. It does not take the lock, so it can be used inside a condition.
    Ticks& Series(const char* id, int kind) { return series[{id, kind}]; }

    std::function<void()> onQuote; // on the feed's thread

    // Guards the values below that the callbacks write. Tests hold it while they compare, so that
    // a quote and a series cannot move apart between two expectations.
    std::mutex lock;
    bool isConnected = false;
    int clockDate = 0;
    // Counts the calls of OnQuote and not the symbols, so several changes of one symbol count
    // several times.
    int quotesTold = 0;
    std::map<int, int> dates;
    std::map<CString, Fields> quotes;
    std::map<std::pair<CString, int>, Ticks> series;
    std::map<CString, std::vector<AlertListItem>> alerts;
    std::unique_ptr<IFeed> feed;

private:
    // Applies a change under the lock and signals only after releasing it, so that the thread that
    // wakes up can take the lock without waiting for this one.
    template <class Change>
    void Note(Change change)
    {
        {
            const std::lock_guard guard(lock);
            change();
        }
        told_.SetEvent();
    }

    // Holds for a quote at any moment, also when it has been put together from several changes.
    // Without a last price there is nothing to compare the high and the low with.
    static void CheckQuote(const Fields& quote)
    {
        const int last = quote.GetInt(field::Price);
        if (last != kNoInt) {
            EXPECT_GE(quote.GetInt(field::High), last);
            EXPECT_LE(quote.GetInt(field::Low), last);
        }
        const int bid = quote.GetInt(field::BestBid);
        const int ask = quote.GetInt(field::BestAsk);
        // A side without a positive price has no limit to compare, so the test for a crossed book
        // needs both.
        if (bid > 0 && ask > 0) {
            EXPECT_LT(bid, ask);
        }
    }

    CEvent told_;
};

// One listener follows the day from before the opening, the other comes after the close and gets
// everything at once. Both have to end with the same trades and the same quote.
TEST(Feed, TellsTheSameDayHoweverOneListens)
{
    SetClock(At(8, 45), 0);
    Listener early;
    early.feed->AddQuotes({"2330.TW", "TSE.TW", "FITX*1.TF", "none.TW"});
    for (const int kind : {tick::Trades, tick::Minutes, tick::OddTrades})
        early.feed->AddTicks("2330.TW", kind, 0);
    early.feed->AddTicks("TSE.TW", tick::Trades, 0);
    // Three quotes for four symbols: nothing is told of "none.TW", and waiting for a fourth would
    // run into the time limit.
    early.WaitFor([&] { return early.quotes.size() == 3; });
    // Before the opening there is a state but no price. The state is a character, compared by its
    // code.
    EXPECT_EQ(early.quotes["2330.TW"].GetInt(field::State), '4');
    EXPECT_EQ(early.quotes["2330.TW"].GetInt(field::Price), kNoInt);

    // Makes 28 steps, from 9:00 to 13:30. Each one waits until the feed has caught up, so that the
    // early listener really gets the day piece by piece.
    for (int minutes = 0; minutes <= 270; minutes += 10) { // in many pieces, however busy the machine is
        const Time now = At(9, minutes);
        SetClock(now, 0);
        early.WaitFor([&] {
            const Ticks& told = early.Series("TSE.TW", tick::Trades);
            // The entries carry seconds and the clock milliseconds. Ten seconds of delay are
            // allowed: at 9:10, which is second 33,000, an entry from 32,990 on is enough.
            return told.GetCount() > 0 && told.GetInt(told.GetCount() - 1, field::Time) + 10 >= now.millisecond / 1000;
        });
    }
    SetClock(At(13, 40), 0);
    Listener late;
    late.feed->AddQuotes({"2330.TW"});
    late.feed->AddTicks("2330.TW", tick::Trades, 0);
    late.WaitFor([&] { return late.series.size() == 1; });
    // Taken only after the wait above, since Series would have created the entry whose arrival
    // that wait looks for.
    const Ticks& whole = late.Series("2330.TW", tick::Trades);
    early.WaitFor([&] { // the minute is told behind its trades
        const Ticks& told = early.Series("2330.TW", tick::Minutes);
        // The count of trades in a minute runs on from the start of the day, so the newest minute
        // reaches the length of the whole series once the early listener has heard the last trade.
        return told.GetInt(told.GetCount() - 1, field::MinuteTrades) >= whole.GetCount();
    });

    // Takes both locks in one step, which cannot deadlock whatever order other threads take them
    // in.
    const std::scoped_lock guard(early.lock, late.lock);
    const Ticks& trades = early.Series("2330.TW", tick::Trades);
    // Has to stop the test when it fails, because the loop below uses one length to index both
    // series.
    ASSERT_EQ(trades.GetCount(), whole.GetCount());
    for (int i = 0; i < trades.GetCount(); ++i) {
        for (const int field : {int(field::Time), int(field::Price), int(field::Volume), int(field::TotalVolume)})
            ASSERT_EQ(trades.GetInt(i, field), whole.GetInt(i, field)) << i;
    }
    Fields& quote = late.quotes["2330.TW"];
    for (const int field : {int(field::Open),
                            int(field::High),
                            int(field::Low),
                            int(field::Price),
                            int(field::TotalVolume),
                            int(field::InnerVolume),
                            int(field::AveragePrice),
                            int(field::BestBid),
                            int(field::TotalAskVolume)})
        EXPECT_EQ(early.quotes["2330.TW"].GetInt(field), quote.GetInt(field)) << field;
    EXPECT_GT(quote.GetInt(field::BestBid), 0); // orders that found nobody
    EXPECT_EQ(trades.GetInt(trades.GetCount() - 1, field::TotalVolume), quote.GetInt(field::TotalVolume));

    const Ticks& minutes = early.Series("2330.TW", tick::Minutes);
    EXPECT_EQ(minutes.GetInt(minutes.GetCount() - 1, field::MinuteTrades), trades.GetCount());
}

TEST(Feed, TheTurnoverOfAnIndexIsThatOfItsParts)
{
    const std::vector<CString> indices = {"TSE.TW", "OTC.TW", "TSE23.TW", "TXO00.TF", "HSI.HK"};
    // Adds as double, so that large volumes and amounts neither overflow an int nor get cut when
    // they are divided below.
    const auto sum = [](const Fields& quote, std::initializer_list<IntField> fields) {
        double all = 0;
        for (const IntField field : fields)
            all += quote.GetInt(field);
        return all;
    };
    // The part of the day that has passed decides how closely the sums must agree: one percent at
    // 10:15, half a percent after the close.
    for (const auto& [now, tolerance] : {std::pair(At(10, 15), 0.01), {At(13, 35), 0.005}}) {
        SetClock(now, 0);
        Listener listener;
        listener.feed->AddQuotes(indices);
        listener.WaitFor([&] { return listener.quotes.size() == indices.size(); });
        const std::lock_guard guard(listener.lock);
        for (const CString& index : indices) {
            const Fields& quote = listener.quotes[index];
            const double total = quote.GetInt(field::TotalVolume);
            // Members that rose, fell or stayed make up the volume of the index. Dividing by the
            // total makes one tolerance, a thousandth, fit indices of very different size.
            EXPECT_NEAR(
                sum(quote, {field::RisingVolume, field::FallingVolume, field::UnchangedVolume}) / total, 1, 0.001)
                << index;
        }
        const Fields& market = listener.quotes["TSE.TW"];
        // The amounts are whole numbers, so four of them may miss the total by a few units.
        EXPECT_NEAR(sum(market, {field::StocksAmount, field::FundsAmount, field::CallsAmount, field::PutsAmount}),
                    market.GetInt(field::BoardAmount),
                    3);
        EXPECT_EQ(market.GetInt(field::RisingVolume), listener.quotes["TXO00.TF"].GetInt(field::RisingVolume));

        const auto model = GetMarket().GetModel();
        const auto& all = model->GetListing().All();
        // Reckons the turnover of the companies a second time, from the tape of each stock on
        // board 'T' up to the same millisecond. AmountUnitOf brings the amounts to one unit before
        // they are added.
        double stocks = 0;
        for (int place = 0; place < std::ssize(all); ++place) {
            if (all[place].board != 'T' || !IsCompany(all[place])) continue;
            stocks +=
                model->GetTape(place, ToTradingDay(now.date))->Until(now.millisecond).amount * AmountUnitOf(all[place]);
        }
        EXPECT_NEAR(stocks / market.GetInt(field::StocksAmount), 1, tolerance) << now.Clock();
    }
}

TEST(Feed, AnIndexCountsItsOwnMembersTodayAndEarlier)
{
    SetClock(At(13, 40), 0);
    for (const char* const index : {"TSE.TW", "OTC.TW", "HSI.HK", "TXO00.TF"}) {
        Listener listener;
        listener.feed->AddQuotes({index});
        listener.feed->AddTicks(index, tick::IssuesNoWarrants, 0);
        listener.WaitFor([&] { return listener.series.size() == 1 && !listener.quotes.empty(); });
        const Ticks& issues = listener.Series(index, tick::IssuesNoWarrants);
        // Takes the newest entry of the series, whose rising, falling and unchanged issues add up
        // to the number of members that were counted.
        double today = 0;
        for (const int field : {int(field::RisingIssues), int(field::FallingIssues), int(field::UnchangedIssues)})
            today += issues.GetInt(issues.GetCount() - 1, field);
        // The same count by way of the indicator, from its newest day. Its first two values
        // together may differ by a fifth from today's, enough to notice an index that counts
        // another market's members.
        const auto before =
            listener.feed->GetIndicator(index, static_cast<int>(TADataType::Issues), kDay, "1").back().values;
        EXPECT_NEAR((before[0] + before[1]) / today, 1, 0.2) << index;
        const Fields& quote = listener.quotes[index];
        // The volumes of the two sides need not add up to the total exactly, hence the wide
        // tolerance.
        const double sides = quote.GetInt(field::InnerVolume) + quote.GetInt(field::OuterVolume);
        EXPECT_NEAR(sides / quote.GetInt(field::TotalVolume), 1, 0.2) << index;
    }
}

// What is told live on a day is kept and compared with what the indicator says of that day later,
// once on the next day and once two weeks on.
TEST(Feed, TheNewHighsAndLowsOfADayStayWhatTheyWere)
{
    constexpr int kDate = 20261223;
    SetClock({kDate, (13 * 60 + 40) * 60'000}, 0);
    Listener listener;
    listener.feed->AddQuotes({"TSE.TW"});
    listener.WaitFor([&] { return !listener.quotes.empty(); });
    const Fields& quote = listener.quotes["TSE.TW"];
    const std::pair<double, double> today(quote.GetInt(field::NewHighIssues), quote.GetInt(field::NewLowIssues));
    // The product is above zero only if neither count is zero. Two empty counts would agree later
    // without proving anything.
    EXPECT_GT(today.first * today.second, 0);
    for (const int date : {20261224, 20270108}) {
        SetClock({date, 9 * 3'600'000}, 0);
        const auto days = listener.feed->GetIndicator("TSE.TW", static_cast<int>(TADataType::NewHighsLows), kDay, "");
        const auto then = std::ranges::find(days, kDate, &TAData::date);
        // Ends the test if the day is not in the history, since the next line reads from the place
        // that was found.
        ASSERT_NE(then, days.end());
        EXPECT_EQ(std::pair(then->values[0], then->values[1]), today) << date;
    }
}

TEST(Feed, TheOpeningOrdersOfAMarketAreThoseOfItsFirstMatch)
{
    constexpr int kDate = 20261223;
    for (const char* const index : {"TSE.TW", "TSE23.TW"}) {
        // Goes back to the first day for each index, because the second half of the loop has moved
        // the clock to the next one.
        SetClock({kDate, 10 * 3'600'000}, 0);
        Listener listener;
        listener.feed->AddTicks(index, tick::Orders, 0);
        listener.WaitFor([&] { return !listener.series.empty(); });
        const Ticks& orders = listener.Series(index, tick::Orders);
        const std::pair<double, double> today(orders.GetInt(0, field::BidOrderVolume),
                                              orders.GetInt(0, field::AskOrderVolume));
        // The two sides must differ, or the comparison below could not notice if they were
        // swapped.
        EXPECT_NE(today.first, today.second) << "somebody moves the price";
        SetClock({20261224, 9 * 3'600'000}, 0);
        const auto days = listener.feed->GetIndicator(index, static_cast<int>(TADataType::OpenBidAsk), kDay, "0");
        // At nine on the next day the newest entry of the indicator has to be the day whose first
        // slot was read above.
        EXPECT_EQ(std::pair(days.back().values[0], days.back().values[1]), today) << index;
    }
}

// The indicators are those of the contracts, on each day.
TEST(Feed, ThePutsAndCallsOfADayStayWhatTheyWere)
{
    constexpr int kDate = 20261223, kYearsBefore = 20200310;
    SetClock({kDate, (13 * 60 + 49) * 60'000}, 0);
    const auto model = GetMarket().GetModel();
    // Adds up the contracts themselves: the last total of each tape is the volume of its day, and
    // the open interest comes from the model. The indicators have to give the same ratios.
    double puts = 0, calls = 0, openPuts = 0, openCalls = 0;
    for (int place = 0; place < std::ssize(model->GetListing().All()); ++place) {
        const Security& option = model->GetListing()[place];
        if (option.product != "TXO") continue;
        (option.isCall ? calls : puts) += model->GetTape(place, model->GetListing().Day())->totals.back();
        (option.isCall ? openCalls : openPuts) += GetOpenInterest(*model, place, model->GetListing().Day()).contracts;
    }
    const Listener listener;
    for (const int date : {kDate, 20270122}) {
        SetClock({date, 15 * 3'600'000}, 0);
        // The indicators are in percent, hence the factor of 100: 80 puts against 100 calls make
        // 80.
        for (const auto& [type, expected] : {std::pair(TADataType::PutCallVolume, 100 * puts / calls),
                                             std::pair(TADataType::PutCallInterest, 100 * openPuts / openCalls)}) {
            const auto days = listener.feed->GetIndicator("TSE.TW", static_cast<int>(type), kDay, "");
            // Looks a day up by its date and takes its first value. The day has to be in the list,
            // as nothing here checks for the end.
            const auto getValue = [&](int of) { return std::ranges::find(days, of, &TAData::date)->values[0]; };
            EXPECT_DOUBLE_EQ(getValue(kDate), expected) << date;
            // Two neighbouring days years earlier must differ, so a single constant for the
            // distant past would fail.
            EXPECT_NE(getValue(kYearsBefore), getValue(kYearsBefore + 1)) << date;
        }
    }
}

TEST(Feed, TheInstitutionsTogetherBuyWhatEachOfThemBuys)
{
    SetClock(At(13, 40), 0);
    const Listener listener;
    // The first value of the newest day. The three parts and their sum are read at the same set
    // time, so they speak of the same day.
    const auto getLast = [&](TADataType type) {
        return listener.feed->GetIndicator("2330.TW", static_cast<int>(type), kDay, "").back().values[0];
    };
    using enum TADataType;
    EXPECT_EQ(getLast(InstitutionNet), getLast(ForeignNet) + getLast(TrustNet) + getLast(DealerNet));
}

TEST(Feed, TellsHaltedAndDelayedStocks)
{
    // Each case is a symbol at a moment with the state it must show and whether it has a price.
    // 1216.TW appears twice: at 9:02 it has not traded, at 9:20 it has. 2330.TW at 13:27 is in
    // another state but keeps the price it traded at before.
    const struct {
        const char* id;
        int hour, minute;
        char state;
        bool isTraded;
    } cases[] = {{"2330.TW", 9, 2, '0', true},
                 {"2323.TW", 9, 2, '2', false},
                 {"1216.TW", 9, 2, '7', false},
                 {"1216.TW", 9, 20, '0', true},
                 {"2330.TW", 13, 27, '6', true},
                 {"FITX*1.TF", 13, 50, '1', true},
                 {"00005.HK", 12, 30, '0', true}};
    for (const auto& [id, hour, minute, state, isTraded] : cases) {
        SetClock(At(hour, minute), 0);
        // A new listener for each case, so that no quote from an earlier time or symbol can
        // satisfy the wait.
        Listener listener;
        listener.feed->AddQuotes({id});
        listener.WaitFor([&] { return !listener.quotes.empty(); });
        const std::lock_guard guard(listener.lock);
        const Fields& quote = listener.quotes[id];
        EXPECT_EQ(quote.GetInt(field::State), state) << id;
        EXPECT_EQ(quote.GetInt(field::Price) != kNoInt, isTraded) << id;
        // The reference price is there in each case, also for a stock that has not traded today.
        EXPECT_GT(quote.GetInt(field::ReferencePrice), 0) << id;
    }
}

// A customer may add any of these columns to his tables.
TEST(Feed, TellsWhatTheColumnsOfTablesOffer)
{
    SetClock(At(11, 0), 0);
    Listener listener;
    listener.feed->AddQuotes({"2330.TW", "0050.TW", "0050NAV.TW", "TW50.TW", "2323.TW", "TEO00.TF"});
    listener.WaitFor([&] { return listener.quotes.size() == 6; });
    const std::lock_guard guard(listener.lock);
    const Fields &stock = listener.quotes["2330.TW"], &fund = listener.quotes["0050.TW"];
    const Fields &netValue = listener.quotes["0050NAV.TW"], &index = listener.quotes["TW50.TW"];
    for (int change = 199; change <= 204; ++change) {
        // The limit of 10,000 is 100 percent. The tolerances below use the same unit: 100 is one
        // percent and 600 is six.
        EXPECT_LT(std::abs(stock.GetInt(change)), 10'000) << change; // in hundredths of a percent
        // It follows the index, but for what it saves to pay it in summer.
        EXPECT_NEAR(fund.GetInt(change), index.GetInt(change), change < 202 ? 100 : 600) << change;
    }
    EXPECT_NE(stock.GetInt(field::WeekChangeRatio), stock.GetInt(field::YearChangeRatio));
    EXPECT_NE(index.GetInt(field::WeekChangeRatio), index.GetInt(field::YearChangeRatio));
    EXPECT_EQ(stock.GetInt(field::VolumeGap),
              stock.GetInt(field::TotalBidVolume) - stock.GetInt(field::TotalAskVolume));
    // Price to earnings times earnings gives the price back, which is kept in hundredths: a ratio
    // of 20 and earnings of 50 make 1,000.00, stored as 100,000.
    EXPECT_NEAR(stock.GetReal(field::PriceEarningsRatio) * stock.GetReal(field::EarningsPerShare),
                stock.GetInt(field::Price) / 100.0,
                0.01);
    EXPECT_GT(stock.GetReal(field::OddTurnover), stock.GetInt(field::OddTotalVolume)); // money, not shares
    EXPECT_NEAR(fund.GetReal(field::NetAssetValue), netValue.GetInt(field::ReferencePrice) / 100.0, 0.001);
    // The factor 1.0 makes this a division of doubles. Two ints would give 0 or 1 and hide how far
    // apart the prices are.
    EXPECT_NEAR(1.0 * netValue.GetInt(field::Price) / fund.GetInt(field::Price), 1, 0.01);
    EXPECT_FALSE(listener.quotes["2323.TW"].GetText(field::Remark).empty()); // halted
}

TEST(Feed, ABasisFitsThePricesBesideItAlsoWhereLittleIsTraded)
{
    const std::vector<CString> futures = {"FITX*1.TF", "FITX*5.TF", "FIMTX*5.TF"};
    SetClock(At(10, 30), 0);
    Listener listener;
    listener.feed->AddQuotes({"TSE.TW"});
    listener.feed->AddQuotes(futures);
    for (const int minute : {30, 31, 32}) {
        SetClock(At(10, minute), 0);
        // The wait is itself the test: it fails by running out of time if the three futures never
        // fit the index at one moment.
        listener.WaitFor([&] {
            const Fields& index = listener.quotes["TSE.TW"];
            // The index must have moved to within ten seconds of the new minute. Otherwise the
            // values of the minute before, which already fitted, would end the wait at once.
            return index.GetInt(field::Time) > At(10, minute).millisecond / 1000 - 10 &&
                   std::ranges::all_of(futures, [&](const CString& id) {
                       const Fields& future = listener.quotes[id];
                       // The index is kept in hundredths, these futures in whole points: 2,345,678
                       // and 23,500 give 23,456.78 - 23,500, or -43.22.
                       const double basis = index.GetInt(field::Price) / 100.0 - future.GetInt(field::Price);
                       return std::abs(future.GetReal(field::Basis) - basis) < 0.001;
                   });
        });
    }
}

TEST(Feed, TheBasisOfAnIndexFollowsItsFutureAlsoWhileItIsNotReckoned)
{
    SetClock(At(3, 0), 0);
    Listener listener;
    listener.feed->AddQuotes({"TSE.TW", "FITX*1.TF"});
    const auto model = GetMarket().GetModel();
    const Listing& listing = model->GetListing();
    // The tape of the whole day is fetched once and then asked for the price at each of the times
    // below.
    const auto future = model->GetTape(listing.Find("FITX*1.TF"), listing.Day());
    for (const Time now : {At(3, 0), At(3, 10), At(8, 50), At(9, 10), At(13, 40), At(13, 50)}) {
        SetClock(now, 0);
        listener.WaitFor([&] {
            const Fields& index = listener.quotes["TSE.TW"];
            const int price = index.GetInt(field::Price);
            // While the index has no price of today its reference price takes its place, so the
            // future's basis can be checked at night too.
            const double spot = (price != kNoInt ? price : index.GetInt(field::ReferencePrice)) / 100.0;
            const double basis = spot - future->PriceAt(now.millisecond);
            return std::ranges::all_of(listener.quotes, [basis](const auto& quote) {
                const bool isTraded = quote.second.GetInt(field::Price) != kNoInt; // today
                // Checks both symbols with one rule: whoever has a price today shows the basis,
                // and whoever has none shows no value, even though the other one does.
                return std::abs(quote.second.GetReal(field::Basis) - (isTraded ? basis : kNoReal)) < 0.001;
            });
        });
    }
}

TEST(Feed, TellsOddLotsAsSoonAsTheyAreTraded)
{
    SetClock(At(10, 30), 0);
    Listener listener;
    listener.feed->AddQuotes({"2330.TW"});
    const auto model = GetMarket().GetModel();
    const Listing& listing = model->GetListing();
    const auto oddLots = model->GetOddLots(listing.Find("2330.TW"), listing.Day());
    // Steps of three seconds, from 10:30:03 to 10:30:57. The total has to be met exactly at each
    // one, so a feed that lags behind until the next whole minute would fail.
    for (int second = 3; second < 60; second += 3) {
        const Time now = At(10, 30, second);
        SetClock(now, 0);
        const int total = oddLots->Until(now.millisecond).bar.volume;
        listener.WaitFor([&] { return listener.quotes["2330.TW"].GetInt(field::OddTotalVolume) == total; });
    }
}

TEST(Feed, ComparesThePutsThatWereTradedWithTheCalls)
{
    SetClock(At(11, 0), 0);
    Listener listener;
    listener.feed->AddQuotes({"TEO00.TF"});
    listener.WaitFor([&] { return !listener.quotes.empty(); });
    const auto model = GetMarket().GetModel();
    const Listing& listing = model->GetListing();
    double puts = 0, calls = 0;
    for (int place = 0; place < std::ssize(listing.All()); ++place) {
        if (listing[place].product == "TEO")
            (listing[place].isCall ? calls : puts) +=
                model->GetTape(place, listing.Day())->Until(At(11, 0).millisecond).bar.volume;
    }
    const std::lock_guard guard(listener.lock);
    // A plain ratio here, without the factor of 100 that the indicators have: 80 puts against 100
    // calls make 0.8.
    EXPECT_NEAR(listener.quotes["TEO00.TF"].GetReal(field::PutCallRatio), puts / calls, 0.001);
}

// Whoever logs out waits for the feed. The table of an exchange waits for the end of the line here.
TEST(Feed, TellsNoFurtherSymbolOnceTheLineIsCut)
{
    SetClock(At(11, 0), 0);
    SlowNextTables(180'000);
    Listener listener;
    // Asks for a table on the feed's own thread, in the middle of a quote. The slowed table holds
    // that thread, so the second quote has to wait behind it when the line is cut.
    listener.onQuote = [&] { listener.feed->GetSymbols(kExchHK); };
    listener.feed->AddQuotes({"2330.TW", "2303.TW"});
    listener.WaitFor([&] { return listener.quotesTold == 1; });
    listener.feed->Disconnect();
    // Still 1: the quote that was waiting must not be delivered after Disconnect has returned.
    EXPECT_EQ(listener.quotesTold, 1);
}

// A page may ask in the very moment in which he logs out.
TEST(Feed, IsCutWhileSomebodyAsks)
{
    SetClock(At(11, 0), 0);
    Listener listener;
    // Asks without a pause until it is told to stop. The answer does not matter, only that asking
    // neither crashes nor hangs while the line goes up and down.
    const auto ask = [&](const CEvent& stop) {
        while (!stop.IsSet())
            listener.feed->GetHtmlData("Market", "Clock", {});
    };
    // Declared after the listener and therefore destroyed before it, as the threads use its feed.
    const CWorkerThread pages[] = {CWorkerThread(ask), CWorkerThread(ask), CWorkerThread(ask)};
    // Each round ends with Connect, so the destructor of the listener has a line to cut again.
    for (int cut = 0; cut < 150; ++cut) {
        listener.feed->Disconnect();
        listener.feed->Connect({}, listener);
    }
}

TEST(Feed, ListsTheOrdersBehindAStock)
{
    SetClock(At(10, 30), 0);
    Listener listener;
    listener.feed->AddTicks("2330.TW", tick::OrdersByPrice, 0);
    listener.feed->AddTicks("00005.HK", tick::Brokers, 0);
    listener.WaitFor([&] { return listener.series.size() == 2; });
    const std::lock_guard guard(listener.lock);
    const Ticks& prices = listener.Series("2330.TW", tick::OrdersByPrice);
    // Fifty entries, the bids from 0 and the asks from 25. The length must be certain before entry
    // 25 is read.
    ASSERT_EQ(prices.GetCount(), 50);
    EXPECT_LT(prices.GetInt(0, field::Price), prices.GetInt(25, field::Price)); // the best bid and the best ask

    // The numbers that the queues announce are all there, and nothing else than the orders of five levels.
    const Ticks& queues = listener.Series("00005.HK", tick::Brokers);
    // The first two entries hold the number of levels on each side. Three entries follow for each
    // level, and the last of the three says how many brokers stand there: they are at 4, 7, 10 and
    // so on.
    const int levels = queues.GetInt(0, field::Price) + queues.GetInt(1, field::Price);
    int brokers = 0;
    for (int level = 0; level < levels; ++level)
        brokers += queues.GetInt(4 + level * 3, field::Price);
    // With five levels on each side and 40 brokers this is 2 + 30 + 40 + 10 = 82 entries. The last
    // ten are the five levels of both sides.
    EXPECT_EQ(queues.GetCount(), 2 + levels * 3 + brokers + 2 * 5);
}

// The chart of the five best prices, and the table beside it.
TEST(Feed, TellsOneOrderBook)
{
    SetClock(At(9, 30), 0);
    Listener listener;
    for (const CString& id : {CString("2330.TW"), CString("FITX*1.TF")}) {
        listener.feed->AddQuotes({id});
        listener.feed->AddTicks(id, tick::FiveLevels, 0);
        listener.WaitFor([&] {
            // Uses contains, since the brackets or Series would create the very entry that is
            // being waited for.
            return listener.quotes.contains(id) && listener.series.contains({id, tick::FiveLevels});
        });
        const std::lock_guard guard(listener.lock);
        const Ticks& levels = listener.Series(id.c_str(), tick::FiveLevels);
        // Compares the newest entry with the quote while the lock is held, so no change can come
        // between them.
        const auto last = [&](IntField field) { return levels.GetInt(levels.GetCount() - 1, field); };
        EXPECT_EQ(last(field::FiveBidVolume), listener.quotes[id].GetInt(field::TotalBidVolume)) << id;
        EXPECT_EQ(last(field::FiveAskVolume), listener.quotes[id].GetInt(field::TotalAskVolume)) << id;
    }
}

// Whoever watches through the afternoon is told, and so is who comes later.
TEST(Feed, StocksTradeOnceMoreAfterTheirClose)
{
    SetClock(At(14, 29), 0);
    Listener early, late;
    const auto watch = [](Listener& listener) {
        listener.feed->AddQuotes({"2330.TW"});
        listener.feed->AddTicks("2330.TW", tick::OddTrades, 0);
        listener.WaitFor([&] { return listener.series.size() == 1 && !listener.quotes.empty(); });
    };
    watch(early);
    // The count before 14:30. It is also the index of the one trade that has to follow: with 40
    // trades known, the new one is at 40.
    const int before = early.Series("2330.TW", tick::OddTrades).GetCount();
    SetClock(At(14, 31), 0);
    early.WaitFor([&] { return early.Series("2330.TW", tick::OddTrades).GetCount() > before; });
    // This listener asks after the trade and gets it with the rest of the series, while the early
    // one gets it as an addition. Both are held to the same expectations.
    watch(late);
    for (Listener* const listener : {&early, &late}) {
        const std::lock_guard guard(listener->lock);
        const Ticks& trades = listener->Series("2330.TW", tick::OddTrades);
        ASSERT_EQ(trades.GetCount(), before + 1);
        EXPECT_EQ(trades.GetInt(before, field::Time), At(14, 30).Second());
        // The shift binds tighter than the &, so this tests bit 6, the value 64, of the flags.
        EXPECT_TRUE(trades.GetInt(before, field::TradeFlags) & 1 << 6);
        const Fields& quote = listener->quotes["2330.TW"];
        EXPECT_GT(quote.GetInt(field::AfterHoursVolume), 0);
        EXPECT_EQ(quote.GetInt(field::OddTotalVolume), trades.GetInt(before, field::TotalVolume));
        EXPECT_EQ(quote.GetInt(field::OddTime), At(14, 30).Second());
    }
}

// They match for the first time ten minutes after whole lots.
TEST(Feed, TheTrialsOfOddLotsLeadToTheirFirstMatch)
{
    SetClock(At(9, 30), 0);
    Listener listener;
    for (const int kind : {tick::OddTrials, tick::OddTrades})
        listener.feed->AddTicks("2330.TW", kind, 0);
    listener.WaitFor([&] { return listener.series.size() == 2; });
    const std::lock_guard guard(listener.lock);
    const Ticks &trials = listener.Series("2330.TW", tick::OddTrials),
                &trades = listener.Series("2330.TW", tick::OddTrades);
    const int last = trials.GetCount() - 1;
    // The last trial comes five seconds before the match at 9:10:00, and nothing may be told as a
    // trial after it.
    EXPECT_EQ(trials.GetInt(last, field::Time), At(9, 9, 55).Second());
    EXPECT_EQ(trades.GetInt(0, field::Time), At(9, 10).Second());
    // The last trial has to foresee the price exactly, but its volume only to within one percent.
    EXPECT_EQ(trials.GetInt(last, field::Price), trades.GetInt(0, field::Price));
    EXPECT_NEAR(1.0 * trials.GetInt(last, field::Volume) / trades.GetInt(0, field::Volume), 1, 0.01);
}

TEST(Feed, OptionsTradeAtNightBesideTheLastPriceOfTheirIndex)
{
    SetClock(At(16, 0), 0);
    const auto model = GetMarket().GetModel();
    const Listing& listing = model->GetListing();
    const int index = listing.Find("TXO00.TF");
    // Picks the busiest option on this index, as a quiet one might have no trade or bid yet at
    // this hour. Securities that are not such options count as 0 and lose to any that has volume.
    const auto option = std::ranges::max_element(listing.All(), {}, [&](const Security& security) {
        return security.underlying == index && security.type == kTypeOption ? security.dayVolume : 0;
    });
    Listener listener;
    listener.feed->AddQuotes({"TSE.TW", "TXO00.TF", option->id});
    listener.WaitFor([&] { return listener.quotes.size() == 3; });
    const std::lock_guard guard(listener.lock);
    EXPECT_GT(listener.quotes[option->id].GetInt(field::Price), 0) << option->id;
    EXPECT_GT(listener.quotes[option->id].GetInt(field::BestBid), 0);
    EXPECT_GT(listener.quotes["TXO00.TF"].GetInt(field::Price), 0);
    EXPECT_EQ(listener.quotes["TXO00.TF"].GetInt(field::Price), listener.quotes["TSE.TW"].GetInt(field::Price));
}

TEST(Feed, CountsTheIssuesOfTheMarket)
{
    SetClock(At(10, 30), 0);
    Listener listener;
    listener.feed->AddQuotes({"TSE.TW"});
    for (const int kind : {tick::Issues, tick::OrdersAll, tick::OrdersStocks, tick::TradedAmounts})
        listener.feed->AddTicks("TSE.TW", kind, 0);
    listener.feed->AddTicks("TSEADV.TW", 17, 0);
    listener.feed->AddAlertList("AL000134.TW");
    // Four series of the market and the one of "TSEADV.TW" make five.
    listener.WaitFor([&] { return listener.series.size() == 5 && !listener.alerts.empty(); });

    const std::lock_guard guard(listener.lock);
    const Ticks& issues = listener.Series("TSE.TW", tick::Issues);
    // This index is used below for the series of orders as well, which works because they have the
    // same slots as the issues.
    const int last = issues.GetCount() - 1;
    EXPECT_EQ(issues.GetInt(last, field::Time), At(10, 30).Second());
    const Fields& quote = listener.quotes["TSE.TW"];
    const int counted =
        quote.GetInt(field::RisingIssues) + quote.GetInt(field::FallingIssues) + quote.GetInt(field::UnchangedIssues);
    EXPECT_GT(counted, 1000);
    EXPECT_GT(quote.GetInt(field::RisingIssues), 0);
    EXPECT_EQ(issues.GetInt(last, field::RisingIssues), quote.GetInt(field::RisingIssues));
    EXPECT_NE(quote.GetInt(field::BidOrders), quote.GetInt(field::AskOrders));
    // The orders for everything include those for stocks, so they can never be fewer.
    EXPECT_GE(listener.Series("TSE.TW", tick::OrdersAll).GetInt(last, field::BidOrderVolume),
              listener.Series("TSE.TW", tick::OrdersStocks).GetInt(last, field::BidOrderVolume));
    const Ticks& orders = listener.Series("TSE.TW", tick::OrdersAll);
    for (int slot = 0; slot <= last; ++slot) {
        // The average is kept in hundredths: a volume of 700 in 300 trades makes 233.33, told as
        // 233. Half a unit is what rounding may take away.
        const double average =
            100.0 * orders.GetInt(slot, field::TradedVolume) / orders.GetInt(slot, field::TradeCount);
        EXPECT_NEAR(orders.GetInt(slot, field::AverageTrade), average, 0.5) << slot;
    }

    const Ticks& digest = listener.Series("TSEADV.TW", 17);
    EXPECT_EQ(digest.GetCount(), 1);
    EXPECT_EQ(digest.GetInt(0, field::RisingIssues), quote.GetInt(field::RisingIssues));
    EXPECT_GT(listener.alerts["AL000134.TW"].size(), 100u);
}

TEST(Feed, SaysNothingOfWhatNobodyWants)
{
    SetClock(At(10, 0), 0);
    Listener listener;
    listener.feed->AddQuotes({"2330.TW", "2317.TW"});
    // Takes back one symbol that was asked for and one that never was. The second must do no harm
    // and must not start to be told.
    listener.feed->RemoveQuotes({"2330.TW", "2303.TW"});
    listener.feed->AddTicks("2317.TW", tick::Trades, 0);
    listener.WaitFor([&] { return listener.series.size() == 1; });
    SetClock(At(11, 0), 0);
    // The stock that is still wanted has to reach the new hour first. This shows that the feed has
    // moved on, and the silence about the other one means something.
    listener.WaitFor([&] { return listener.quotes["2317.TW"].GetInt(field::Time) > At(10, 59).Second(); });
    EXPECT_LE(listener.quotes["2330.TW"].GetInt(field::Time), At(10, 0).Second());
    // Counts instead of using the brackets, which would create the quote that must not be there.
    EXPECT_EQ(listener.quotes.count("2303.TW"), 0u);
}

TEST(Feed, HistoryEndsWhereTheDayBegins)
{
    SetClock(At(10, 0), 0);
    Listener listener;
    for (const char* id : {"2330.TW", "TSE.TW", "00005.HK", "FITXN*1.TF", "0050.TW"}) {
        const auto days = listener.feed->GetDays(id, 20261001);
        const auto minutes = listener.feed->GetMinutes(id, 20261201);
        listener.feed->AddQuotes({id});
        listener.WaitFor([&] { return listener.quotes.count(id) == 1; });
        const std::lock_guard guard(listener.lock);
        // Stops here if there is too little history, since the last day is read next.
        ASSERT_GT(days.size(), 50u) << id;
        EXPECT_EQ(days.back().date, 20261224);
        // The day before ends where today starts: its close is today's reference price and its
        // volume is told as yesterday's.
        EXPECT_EQ(days.back().close, listener.quotes[id].GetInt(field::ReferencePrice)) << id;
        EXPECT_EQ(days.back().volume, listener.quotes[id].GetInt(field::YesterdayVolume)) << id;

        // Starts from a copy of the last day and clears the two values that are gathered anew from
        // its minutes.
        KYHistData sum = days.back();
        sum.high = 0;
        sum.volume = 0;
        for (const KYHistData& minute : minutes) {
            // The minutes reach back over several days, so those of other trading days are left
            // out.
            if (minute.tradeDate != 20261224) continue;
            sum.high = std::max(sum.high, minute.high);
            sum.volume += minute.volume;
        }
        EXPECT_EQ(sum.high, days.back().high) << id;
        EXPECT_EQ(sum.volume, days.back().volume) << id;
    }
}

TEST(Feed, OffersAsManyChangesAsAreWanted)
{
    SetClock(At(10, 0), 0);
    // Taken before the listener exists, so the time of connecting counts as well and can only make
    // the measured span longer.
    const std::int64_t began = GetTickCount(); // a feed that was held up makes up for it
    Listener listener({.changesPerSecond = 20'000});
    listener.feed->AddQuotes({"2330.TW", "2317.TW", "TSE.TW"});
    listener.WaitFor([&] { return listener.quotesTold > 4000; });
    // At 20,000 changes a second, 4,000 take 200 milliseconds. The limit is lower because a feed
    // that was held up may send faster for a while.
    EXPECT_GE(GetTickCount() - began, 150);
}

// The stocks have closed by then, and their market stays as it was.
TEST(Feed, OfTheNewestValuesTheFuturesNewDayLeavesTheNewest)
{
    constexpr int kPrices = 11;
    constexpr const char* kOverview = "TSEADV.TW";
    SetClock(At(14, 49), 0);
    Listener listener;
    listener.feed->AddTicks(kOverview, kPrices, 0);
    // Creates the series while it is still empty and keeps the reference. The wait below looks for
    // entries in it and not for its existence.
    const Ticks& newest = listener.Series(kOverview, kPrices);
    listener.WaitFor([&] { return newest.GetCount() > 0; });
    const int time = newest.GetInt(0, field::Time);
    SetClock(At(14, 51), 0);
    // The futures go over to their next trading day between 14:49 and 14:51, from Friday the 25th
    // to Monday the 28th.
    listener.WaitFor([&] { return listener.dates[kExchTF] == 20261228; });
    listener.feed->AddQuotes({"2330.TW"}); // answered once the day has begun
    listener.WaitFor([&] { return !listener.quotes.empty(); });
    // Still a single entry with its old time: the new day of the futures has neither cleared the
    // list nor added to it.
    EXPECT_EQ(newest.GetCount(), 1);
    EXPECT_EQ(newest.GetInt(0, field::Time), time);
}

TEST(Feed, BeginsADayAnewWhenItIsReplayed)
{
    SetClock(At(13, 40), 0);
    Listener listener;
    listener.feed->AddQuotes({"2330.TW"});
    listener.feed->AddTicks("2330.TW", tick::Trades, 0);
    listener.WaitFor([&] { return listener.series.size() == 1; });
    SetClock(At(8, 31), 0);
    // Setting the clock back empties the series the listener already has, and the prices and
    // estimates of the quote go back to having no value.
    listener.WaitFor([&] { return listener.Series("2330.TW", tick::Trades).GetCount() == 0; });
    for (const int field : {int{field::Price}, int{field::AveragePrice}, int{field::EstimatedVolume}})
        EXPECT_EQ(listener.quotes["2330.TW"].GetInt(field), kNoInt) << field;

    // Goes on to the next trading day at 9:05. OnTicks expects the new trades to begin at 0, which
    // holds only if the series was emptied before.
    SetClock({20261228, At(9, 5).millisecond}, 0);
    listener.WaitFor([&] { return listener.Series("2330.TW", tick::Trades).GetCount() > 0; });
    EXPECT_EQ(listener.dates[kExchTW], 20261228);
}
} // namespace
