#include "RvProxy/testing/FileFeed.h"
#include "RvProxy/testing/MarketHost.h"
#include "kyStock/StockKey.h"
#include "kyStock/TradeSessions.h"
#include "kyUtil/Frequency.h"

namespace
{
constexpr int kHour = 3600;

// "23 15:00-24 05:00", with the day of the month.
CString ToText(const std::vector<SessionTimes>& sessions)
{
    std::vector<CString> texts;
    for (const SessionTimes& each : sessions)
        texts.push_back(each.start.Format("%d %H:%M-") + each.end.Format("%d %H:%M"));
    return Join(texts, ", ");
}

TEST(TradeSessions, LieOnBothSidesOfMidnight)
{
    const std::pair<std::vector<SessionHours>, const char*> kCases[] = {
        {{{9 * kHour, 13 * kHour + 1800}}, "24 09:00-24 13:30"},
        {{{21 * kHour, 3 * kHour}}, "23 21:00-24 03:00"},
        {{{15 * kHour, 24 * kHour}, {0, 5 * kHour}}, "23 15:00-23 23:59, 24 00:00-24 05:00"},
    };
    for (const auto& [hours, expected] : kCases)
        EXPECT_EQ(ToText(ConvertSessionTimes(20261223, 20261224, hours)), expected);
}

TEST(TradeSessions, ReachToTradesOutsideThem)
{
    const auto at = [](int hour) { return CTime(2026, 12, 24, hour); };
    const std::pair<SessionTimes, const char*> kCases[] = {
        {{at(8), at(18)}, "24 08:00-24 12:00, 24 14:00-24 18:00"},
        {{at(10), at(13)}, "24 09:00-24 13:00, 24 14:00-24 16:00"},
        {{at(13), at(15)}, "24 09:00-24 12:00, 24 13:00-24 16:00"},
        {{CTime(), at(18)}, "24 09:00-24 12:00, 24 14:00-24 16:00"},
    };
    for (const auto& [trades, expected] : kCases)
        EXPECT_EQ(ToText(FitSessionsToRange({{at(9), at(12)}, {at(14), at(16)}}, trades)), expected);
}

TEST(StockKey, FollowsAMorningFromAFile)
{
    const auto feed = std::make_shared<FileFeed>();
    ASSERT_TRUE(feed->Load("Feeds\\Morning.xml"));
    MarketHost host(feed);
    CStockKey key;
    ASSERT_TRUE(key.Setup("2330.TW"));
    key.UpdateQuote();
    key.UpdateTick(tick::Trades);
    EXPECT_TRUE(host.WaitFor([&key] { return key.GetHistDataCount(kDay) == 2; }));

    constexpr struct {
        int price;
        int trades;
        const char* session;
    } kAfterSteps[] = {
        {57500, 1, "24 09:00-24 13:30"}, {57600, 2, "24 09:00-24 13:30"}, {kNoInt, 0, "25 09:00-25 13:30"}};
    for (const auto& step : kAfterSteps) {
        ASSERT_TRUE(feed->PlayStep());
        EXPECT_TRUE(host.WaitFor([&] {
            return key.GetField(field::Price) == step.price && key.GetTickCurrentIndex(tick::Trades) == step.trades;
        })) << step.price;
        EXPECT_EQ(ToText(ConvertSessionTimes(key, BuildTradeSessions(key))), step.session);
    }
    EXPECT_FALSE(feed->PlayStep());
}
} // namespace
