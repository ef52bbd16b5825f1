/*
 * Checks how bars and data sets get from a feed to their reader. The test's feed is filled first;
 * then a key asks, waits until the change is told, and asks again, as the first answer comes
 * before the data. MergeDays and MergeMinutes are also called directly, on plain vectors without a
 * host. MakeDay derives open, high and low from the close, so a merged bar shows from which day
 * each of its values came.
 */
#include "RvProxy/BarStore.h"
#include "RvProxy/DataSets.h"
#include "RvProxy/testing/MarketHost.h"
#include "core/Thread.h"
#include "core/testing/TestFolder.h"
#include "kyStock/BackHistory.h"
#include "kyStock/StockKey.h"
#include "kyUtil/Frequency.h"

namespace
{
KYHistData MakeDay(int date, int close)
{
    return {.tradeDate = date,
            .date = date,
            .volume = 10,
            .close = close,
            .open = close - 1,
            .high = close + 2,
            .low = close - 2};
}

std::vector<int> GetDates(const std::vector<KYHistData>& bars)
{
    std::vector<int> dates;
    for (const KYHistData& bar : bars)
        dates.push_back(bar.date);
    return dates;
}

using Dates = std::vector<int>;

TEST(History, ComesOnRequestAndIsReadPieceByPiece)
{
    MarketHost host({MakeStock("2330.TW", "晨曜電")});
    host.feed.days["2330.TW"] = {
        MakeDay(20261221, 100), MakeDay(20261222, 101), MakeDay(20261223, 102), MakeDay(20261224, 103)};
    CStockKey key;
    key.Setup("2330.TW");
    // The first request finds nothing, but sets the loading going.
    EXPECT_TRUE(key.GetNewHistData(kDay, {}, 10).empty());
    ASSERT_TRUE(host.WaitFor(RvCode::HistDataChange, "2330.TW"));

    const std::vector<KYHistData> newest = key.GetNewHistData(kDay, {}, 2);
    EXPECT_EQ(GetDates(newest), (Dates{20261223, 20261224}));
    const KYHistData& first = newest.front();
    // The whole position of a bar, with its time and anchor, reads what lies before it: the 23rd
    // itself is not repeated, so pieces can be joined without a duplicate.
    EXPECT_EQ(GetDates(key.GetNewHistData(kDay, {first.date, first.time, first.anchor}, 2)),
              (Dates{20261222, 20261223}));
    // A date alone includes its day. Five bars are wanted, but the two that exist are no error.
    EXPECT_EQ(GetDates(key.GetNewHistData(kDay, {20261222}, 5)), (Dates{20261221, 20261222}));
    // The other way round, reading starts at the date and goes on to newer bars.
    EXPECT_EQ(GetDates(key.GetNewHistData(kDay, {20261223}, 1, CStockKey::HistWay::On)), (Dates{20261223}));
    EXPECT_EQ(key.GetHistAckDate(kDay), 20261224);
    host.Settle();
    // Reading in pieces has cost one request; the later calls were served from what had come.
    EXPECT_EQ(host.feed.GetAsked("days 2330.TW"), 1);
}

TEST(History, LongerBarsAreMadeOfShorterOnes)
{
    const std::vector<KYHistData> days = {MakeDay(20261224, 100), MakeDay(20261225, 110), MakeDay(20261228, 90)};
    const std::vector<KYHistData> weeks = MergeDays(days, kWeek);
    // The 24th and 25th are a Thursday and a Friday, the 28th is the next Monday. A merged bar has
    // the date of its last day, not of its first.
    ASSERT_EQ(GetDates(weeks), (Dates{20261225, 20261228}));
    // Open and low come from the first day (100 - 1 and 100 - 2), high and close from the second
    // (110 + 2 and 110), and the volumes are added.
    EXPECT_EQ(weeks[0].open, 99);
    EXPECT_EQ(weeks[0].high, 112);
    EXPECT_EQ(weeks[0].low, 98);
    EXPECT_EQ(weeks[0].close, 110);
    EXPECT_EQ(weeks[0].volume, 20);
    EXPECT_EQ(GetDates(MergeDays(days, kMonth)), (Dates{20261228}));
}

TEST(History, ADayWithoutATradeSpoilsNoWeek)
{
    MarketHost host({MakeStock("2330.TW", "晨曜電")});
    // Three ways in which a day without a trade is told: with a close but no high or low, with
    // nothing but its trade date, and with missing values. Taken as prices they would pull the low
    // of the week down, and its date would not stay that of the last trade.
    host.feed.days["2330.TW"] = {MakeDay(20261221, 100),
                                 {.tradeDate = 20261222, .close = 100},
                                 MakeDay(20261223, 110),
                                 {.tradeDate = 20261224},
                                 {.tradeDate = 20261225, .close = kNoInt, .high = kNoInt, .low = kNoInt}};
    CStockKey key;
    key.Setup("2330.TW");
    // The feed has days alone, so asking for weeks has to send for these.
    key.GetNewHistData(kWeek, {}, 1);
    ASSERT_TRUE(host.WaitFor(RvCode::HistDataChange, "2330.TW"));
    const std::vector<KYHistData> weeks = key.GetNewHistData(kWeek, {}, 2);
    ASSERT_EQ(GetDates(weeks), (Dates{20261223}));
    EXPECT_EQ(weeks[0].high, 112);
    EXPECT_EQ(weeks[0].low, 98);
    EXPECT_EQ(weeks[0].close, 110);
}

// The first bar has the opening auction. The last one of a session is short, and has the closing auction; a pause at
// noon cuts bars too.
TEST(History, MinutesAreCountedFromTheBeginningOfTheirSession)
{
    FeedSymbol stock = MakeStock("700.HK", "騰訊");
    stock.tradeTimes = {9301200, 13001600, -1, -1};
    std::vector<KYMinTick> minutes;
    // Clock times become seconds: 931 is (9 x 60 + 31) x 60 = 34260. A minute has the time of its
    // end, so 10:30 still belongs to the first bar and 10:31 to the second.
    for (const int hhmm : {920, 931, 1030, 1031, 1159, 1200, 1301, 1600, 1608})
        minutes.push_back({.time = (hhmm / 100 * 60 + hhmm % 100) * 60, .volume = 1});
    std::vector<std::pair<int, int>> bars;
    for (const KYMinTick& bar : MergeMinutes(minutes, stock, kMinute60))
        bars.emplace_back(bar.time / 3600 * 100 + bar.time / 60 % 60, bar.volume);
    // 09:20 joins the bar that ends at 10:30, and 16:08 the one that ends at 16:00. The third bar
    // would last until 12:30 but is cut at 12:00, and counting starts anew at 13:00.
    EXPECT_EQ(bars, (std::vector<std::pair<int, int>>{{1030, 3}, {1130, 1}, {1200, 2}, {1400, 1}, {1600, 2}}));
}

// The bar that begins on Friday at 23:00 ends on Saturday, also when nothing is traded there.
TEST(History, ANightsBarsRunOnThroughMidnight)
{
    FeedSymbol future = MakeStock("1.TF", "台指");
    // The night is given as two sessions, 15:00 to 24:00 and 00:00 to 05:00; the day session from
    // 08:45 follows them.
    future.tradeTimes = {15002400, 500, 8451345, -1};
    using Bars = std::vector<std::tuple<int, int, double>>;
    const auto merge = [&future](std::initializer_list<std::pair<int, int>> times) {
        std::vector<KYHistData> minutes;
        for (const auto& [date, time] : times)
            minutes.push_back({.tradeDate = 20261228, .date = date, .time = time, .volume = 1});
        // The trade date is Monday's for the whole night, so the bars have to be told apart by
        // their calendar dates.
        Bars bars;
        for (const KYHistData& bar : MergeMinutes(minutes, future, kMinute120))
            bars.emplace_back(bar.date, bar.time, bar.volume);
        return bars;
    };
    constexpr int kFriday = 20261225, kSaturday = 20261226, kMonday = 20261228;
    // Counted from 15:00, bars of two hours end at 23:00, 01:00, 03:00 and 05:00. Four minutes on
    // both sides of midnight fall into the one that ends at 01:00. Monday's first bar is counted
    // from 08:45 and ends at 10:45.
    EXPECT_EQ(merge({{kFriday, 230000},
                     {kFriday, 230100},
                     {kFriday, 240000},
                     {kSaturday, 100},
                     {kSaturday, 10000},
                     {kSaturday, 10100},
                     {kSaturday, 50000},
                     {kMonday, 84600}}),
              (Bars{{kFriday, 230000, 1},
                    {kSaturday, 10000, 4},
                    {kSaturday, 30000, 1},
                    {kSaturday, 50000, 1},
                    {kMonday, 104500, 1}}));
    EXPECT_EQ(merge({{kFriday, 233000}}), (Bars{{kSaturday, 10000, 1}}));
}

TEST(DataSets, ArriveAfterTheyWereAskedForAndStayWhatTheyWere)
{
    MarketHost host({MakeStock("2330.TW", "晨曜電")});
    host.feed.dataSets[{"2330.TW", dataset::Dividends}] = {.rows = {{{"20260716", "除息 4.5", "1"}}}};
    // The row without texts in the middle must not stop or upset the search for the one behind it.
    host.feed.infoSets[infoset::Contracts] = {.rows = {{{"TXO", "", "50"}}, {}, {{"TXF", "", "200"}}}};
    CStockKey key;
    key.Setup("2330.TW");
    // Before the data are there the table is empty, but there is one to look at.
    EXPECT_TRUE(key.GetDBData(dataset::Dividends)->IsEmpty());
    ASSERT_TRUE(host.WaitFor(RvCode::DBDataChange, "2330.TW"));
    EXPECT_EQ(key.GetDBData(dataset::Dividends)->rows[0].texts[1], "除息 4.5");

    CStockKey::GetInfoData(infoset::Contracts);
    ASSERT_TRUE(host.WaitFor(RvCode::InfoDataChange));
    const CStockKey::Table held = CStockKey::GetInfoData(infoset::Contracts);
    ASSERT_NE(CStockKey::FindInfoRow(*held, "TXF"), nullptr);
    EXPECT_EQ(CStockKey::FindInfoRow(*held, "TXF")->texts[2], "200");
    EXPECT_EQ(CStockKey::FindInfoRow(*held, "nobody"), nullptr);
    host.feed.infoSets[infoset::Contracts] = {.rows = {{{"TXF", "", "100"}}}};
    host.feed.GetReceiver().OnInfoSetChanged(infoset::Contracts);
    ASSERT_TRUE(host.WaitFor(RvCode::InfoDataChange));
    // Whoever holds a table keeps the old contents, even after the new ones have arrived; a fresh
    // request gets the new ones.
    EXPECT_EQ(CStockKey::FindInfoRow(*held, "TXF")->texts[2], "200");
    EXPECT_EQ(CStockKey::FindInfoRow(*CStockKey::GetInfoData(infoset::Contracts), "TXF")->texts[2], "100");
}

TEST(History, ThatWasLoadedAheadIsThereAfterARestartAndOnlyNewDaysAreAskedFor)
{
    const CTestFolder folder;
    // Both rounds open the same file, but each has a host and a feed of its own, so the counts of
    // requests start again at 0.
    for (const bool isRestarted : {false, true}) {
        CBarStore::Get().Open("History.db");
        MarketHost host({MakeStock("2330.TW", "晨曜電"), MakeStock("2317.TW", "磐弦電")});
        for (const char* const id : {"2330.TW", "2317.TW"}) {
            std::vector<KYHistData>& days = host.feed.days[id] = {MakeDay(20261222, 100), MakeDay(20261223, 101)};
            if (!isRestarted) {
                // The first round loads ahead into the store and reads nothing through a key.
                EXPECT_TRUE(RvBackHistExec(id, kDay, CEvent()));
                continue;
            }
            days.push_back(MakeDay(20261224, 102));
            // The feed now tells other closes for days that are already stored. The reader must
            // get these, not a mixture of old days and a new one.
            if (id == CString("2317.TW")) days[0] = MakeDay(20261222, 90), days[1] = MakeDay(20261223, 91);
            CStockKey key;
            key.Setup(id);
            key.GetNewHistData(kDay, {}, 3);
            ASSERT_TRUE(host.WaitFor(RvCode::HistDataChange, id));
            EXPECT_EQ(key.GetNewHistData(kDay, {}, 3), days) << id;
        }
        EXPECT_EQ(host.feed.GetAsked("days 2330.TW"), isRestarted ? 0 : 1);
        // The request begins with the last stored day, the 23rd, not with the day after it.
        EXPECT_EQ(host.feed.GetAsked("days 2330.TW since 20261223"), isRestarted ? 1 : 0);
    }
    // The store outlives this test, so it leaves the file before the folder goes out of scope.
    CBarStore::Get().Open({});
}
} // namespace
