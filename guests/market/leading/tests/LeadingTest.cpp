/*
 * Checks the leading indicators from their numbers up to their pictures. The scale and history
 * tests call the code with fixed values and need no window. The pane tests find a CAdvPaneWnd on a
 * market page and wait for its data before they look at it. Histories from CAdvHistory::Of are
 * static, so what one test leaves there can still be present in the next one of the same process.
 */
#include "market/leading/AdvPaneWnd.h"

#include "kyStock/StockKey.h"
#include "market/testing/MarketPage.h"
#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"

#include <gtest/gtest.h>

namespace
{
AdvRecord At(int time, double value) { return {.time = time, .values = {value, 0}}; }

std::vector<int> ListTimes(const CAdvHistory& history)
{
    std::vector<int> times;
    for (const AdvRecord& record : history.GetRecords())
        times.push_back(record.time);
    return times;
}

TEST(LeadingScale, EndsOnRoundValues)
{
    constexpr int kText = 18;
    // 19 is one pixel more than a label and gets no grid; 500 gets the largest count there is.
    EXPECT_EQ(CountGridLines(19, kText), 0);
    EXPECT_EQ(CountGridLines(60, kText), 3);
    EXPECT_EQ(CountGridLines(500, kText), 11);

    // The newest value stays in the middle.
    const AdvScale index = CalcIndicatorScale(
        kAdvIndex, {At(36'000, 17'321.0), At(36'005, 17'346.0)}, At(36'000, 17'335), 1'730'000, 100, 30, kText);
    // The middle is 17,335 and the farthest value, 17,321, lies 14 away. Widened to 20 on either
    // side this gives 17,315 to 17,355, and five lines stand 10 apart.
    EXPECT_EQ(index.lines, 5);
    EXPECT_EQ(index.low, 17'315);
    EXPECT_EQ(index.high, 17'355);

    AdvSeries minutes;
    minutes.lines[0] = {{34'260, 10'130}};
    minutes.lines[1] = {{34'260, 9'950}};
    const AdvScale percent = CalcIndexScale(kAdvShenzhen, minutes, 1'000'000, 100, 30, kText);
    // The close is 10,000. The two values lie 1.3 percent above and 0.5 percent below it, so a
    // band of 2 holds both and reaches from 9,800 to 10,200.
    EXPECT_EQ(percent.percentBand, 2);
    EXPECT_EQ(percent.low, 9800);
    EXPECT_EQ(percent.high, 10'200);
    // With neither values nor a close, a range of 0 to 200 around 100 is expected.
    const AdvScale unknown = CalcIndexScale(kAdvShanghai, {}, 0, 100, 30, kText);
    EXPECT_EQ(unknown.low, 0);
    EXPECT_EQ(unknown.high, 200);
    EXPECT_EQ(unknown.reference, 100);
}

TEST(LeadingHistory, FollowsOneDayWithoutGaps)
{
    constexpr int kDay = 20261224, kWindow = 4;
    CAdvHistory history;
    history.Append(At(36'000, 1), kDay, kWindow);
    // Exactly 30 seconds later is the longest pause that still joins. The record after it has the
    // same time and takes its place.
    history.Append(At(36'030, 2), kDay, kWindow);
    history.Append(At(36'030, 3), kDay, kWindow);
    EXPECT_EQ(ListTimes(history), (std::vector{36'000, 36'030}));
    EXPECT_EQ(history.GetRecords().back().values[0], 3);
    history.Append(At(36'061, 4), kDay, kWindow); // a second too late
    EXPECT_EQ(ListTimes(history), std::vector{36'061});
    // With 36,061 these make five records for a window of 4. The last one finds it full, and 4 / 4
    // = 1 record is dropped, the oldest.
    for (const int time : {36'062, 36'063, 36'064, 36'065})
        history.Append(At(time, 5), kDay, kWindow);
    EXPECT_EQ(ListTimes(history), (std::vector{36'062, 36'063, 36'064, 36'065}));
    // Only a second later, so it is the date alone that clears the records.
    history.Append(At(36'066, 6), kDay + 1, kWindow);
    EXPECT_EQ(ListTimes(history), std::vector{36'066});
}

// The index alone has told something of the new day when the pane comes back.
TEST(LeadingPane, ShowsNothingOfTheDayBefore)
{
    constexpr int kClose = 13 * 3600 + 30 * 60;
    const CMarketPage page;
    CAdvPaneWnd& pane = page.Find<CAdvPaneWnd>();
    ASSERT_TRUE(Await([&] { return !pane.GetRecords().empty(); }));
    pane.Activate(false);
    // The record goes into the shared history past the inactive pane. The check after it proves
    // that the pane sees it, without which the last one could pass for no reason.
    CAdvHistory::Of(kAdvIndex).Append(At(kClose, 1), 20261223, 80);
    ASSERT_EQ(pane.GetRecords().back().time, kClose);
    pane.Activate(true);
    // Nothing waits here: activating has to replace the foreign record at once.
    ASSERT_FALSE(pane.GetRecords().empty());
    EXPECT_LT(pane.GetRecords().back().time, kClose);
}

TEST(LeadingPane, EveryIndicatorHasItsData)
{
    CMarketPage page;
    CAdvPaneWnd& pane = page.Find<CAdvPaneWnd>();
    for (int id = 1; id <= CAdvModeData::kLastAdvID; ++id) {
        page.Change<CAdvModeData>(pane, [id](CAdvModeData& settings) { settings.advID = id; });
        const AdvChoice& choice = GetAdvChoice(id);
        for (int step = 0; step < 5 && choice.indicator; ++step) {
            // Counted from the morning's start: 64 to 80 for id 1, 124 to 140 for id 2. Steps of 4
            // stay within the longest pause, and the 44 seconds between two ids exceed it.
            const int second = 60 * id + 4 * (step + 1); // the index tells every minute, and the history begins anew
            page.PassSeconds(second);
            const int now = CMarketPage::kMorning.millisecond / 1000 + second;
            // A record may be up to 2 seconds old, so the one from the step 4 seconds before does
            // not pass.
            EXPECT_TRUE(Await([&] { return !pane.GetRecords().empty() && pane.GetRecords().back().time > now - 3; }))
                << id;
        }
        EXPECT_TRUE(Await([&] {
            const auto isDrawn = [](const AdvLine& line) {
                return std::ranges::any_of(line, [](const AdvPoint& point) { return point.value > 0; });
            };
            return isDrawn(pane.GetSeries().lines[0]) && (choice.lines == 1 || isDrawn(pane.GetSeries().lines[1]));
        })) << id;
        if (choice.indicator) {
            // Each of the five steps should have left a record.
            EXPECT_GT(pane.GetRecords().size(), 4u) << id;
            EXPECT_GT(pane.GetRecords().back().values[0], 0) << id;
        }
        if (id % 5 == 1) page.SavePictures(pane, {560, 260}, Format("leading-%02d", id));
    }
    page.Change<CAdvModeData>(pane, [](CAdvModeData& settings) { settings.advID = 1; });
    page.SavePictures(pane, {260, 180}, "leading-small");
    page.SavePictures(pane, {1200, 500}, "leading-large");
}

TEST(LeadingPane, ItsTitleHasNoTimeWithoutTheValue)
{
    const CMarketPage page;
    CAdvPaneWnd& pane = page.Find<CAdvPaneWnd>();
    ASSERT_TRUE(Await([&] { return !pane.GetRecords().empty(); }));
    constexpr int kLarger = 1;
    const CFontRef& digits = pane.GetFontRef(FontKind::Digits, kLarger);
    const int name = pane.GetFontRef(FontKind::Text, kLarger).GetTextExtent(CString(GetAdvChoice(kAdvIndex).name)).cx;
    const int time = digits.GetTextExtent("10:30:00").cx, value = digits.GetTextExtent("20000.00").cx;
    // Returns the pixels at the place of the value as the bytes of a picture, so equal strings
    // mean equal drawings.
    const auto read = [&](int width, int left) {
        pane.MoveWindow({0, 0, width, 200});
        CMemDC dc({width, 200});
        pane.DrawTo(dc);
        const CRect place{left, 0, left + value, digits.GetHeight()};
        return CBitmap(dc, place).ToFile("BMP");
    };
    constexpr int kGap = 4;
    const int first = name + kGap + kGap / 2;
    // In the narrow pane the value is expected right behind the name, in the wide one further
    // right by the time and a gap. Equal pictures show that the time was left out and the value is
    // whole.
    EXPECT_EQ(read(name + value + 5 * kGap, first), read(1000, first + time + kGap));
}

TEST(LeadingPane, ExplainsItsLine)
{
    CMarketPage page;
    CAdvPaneWnd& pane = page.Find<CAdvPaneWnd>();
    page.Change<CAdvModeData>(pane, [](CAdvModeData& settings) { settings.advID = 6; });
    ASSERT_TRUE(Await([&] { return pane.GetSeries().lines[0].size() > 80; }));
    const CAdvPaneWnd::Chart& chart = pane.GetIndexChart();
    const AdvPoint point = pane.GetSeries().lines[0][45];
    CString tip;
    // Slides along the height of one point until a tip appears. A hit reaches 2 pixels to either
    // side, so steps of 4 leave no gap.
    for (int x = chart.area.left; x < chart.area.right && tip.empty(); x += 4)
        tip = input::Rest(pane, {x, chart.values.ToY(point.value)});
    // Only the beginning is compared, since time and value depend on the point that was hit first.
    EXPECT_TRUE(tip.starts_with("台股上涨下跌比")) << tip;
}
} // namespace
