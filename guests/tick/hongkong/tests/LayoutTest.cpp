// What the Hong Kong page reckons without a window.
#include "RvProxy/DataSets.h"
#include "kyStock/StockAttr.h"
#include "tick/hongkong/HKPageWnd.h"
#include "tick/hongkong/TickHKBrokerWnd.h"

#include <gtest/gtest.h>

namespace
{
// A module without room comes back as an empty rectangle, which the checks skip, so the list keeps
// one entry for each module even at 0 x 0.
TEST(HKPageLayout, ModulesStayInsideAndApartInAWindowOfAnySize)
{
    constexpr int kRow = 20;
    for (const CSize size : {CSize{1920, 1000}, {1280, 600}, {640, 200}, {300, 101}, {300, 60}, {300, 10}, {0, 0}}) {
        SCOPED_TRACE(Format("%d x %d", size.cx, size.cy));
        const std::vector<CRect> places = ArrangeHKPage(size, kRow);
        ASSERT_EQ(places.size(), hkmodule::kLast);
        for (std::size_t one = 0; one < places.size(); ++one) {
            if (places[one].IsEmpty()) continue;
            // Cutting a rectangle by the window leaves it unchanged only if it lies wholly inside.
            EXPECT_EQ(Intersect(places[one], CRect{0, 0, size.cx, size.cy}), places[one]) << one;
            // Starting behind the current one compares each pair once.
            for (std::size_t other = one + 1; other < places.size(); ++other)
                EXPECT_TRUE(Intersect(places[one], places[other]).IsEmpty()) << one << " and " << other;
        }
    }
}

TEST(HKPageLayout, LargeLettersLeaveTheBestPricesWhole)
{
    constexpr int kRow = 62;
    // Module numbers start at one and the list at zero, hence the minus one. With rows of 62 the
    // module must be at least 124 high.
    for (const int height : {560, 700, 900})
        EXPECT_GE(ArrangeHKPage({1366, height}, kRow)[hkmodule::BestFive - 1].Height(), 2 * kRow) << height;
}

// Three bid levels and no asks are followed by 3 + 0 + 2 = 5 brokers. The first three belong to
// 1000, none to 995 and the last two to 990. Short numbers are filled up to four digits before the
// search, so 12 is found as 0012 between 0010 and 0019, while 1001 lies in a range without a name.
TEST(HKBrokerQueue, LevelsAreCountedByStepsAndAnEmptyOneKeepsItsRow)
{
    // Levels of each side; price, volume and brokers of each; the brokers.
    const int values[] = {3, 0, 1000, 5, 3, 995, 0, 0, 990, 7, 2, 12, 1001, 12345, 15, 9};
    CBidAskDepthData depth;
    ASSERT_TRUE(depth.Parse(CStockAttr(), tick::Brokers, values));
    const DataTable brokers{.rows = {{{"0010", "0019", "Harbour"}}, {{"1000", "1099"}}}};
    const std::vector<BrokerRow> rows = ListBrokerRows(depth, CBidAskDepthData::Bid, brokers);
    EXPECT_EQ(rows,
              (std::vector<BrokerRow>{{"0012", "Harbour"},
                                      {"1001", ""},
                                      {"12345", ""},
                                      {"-1s", "-1s", true},
                                      {},
                                      {"-2s", "-2s", true},
                                      {"0015", "Harbour"},
                                      {"0009", ""}}));
    EXPECT_TRUE(ListBrokerRows(depth, CBidAskDepthData::Ask, brokers).empty());
}

TEST(HKBrokerQueue, ColumnsAreFilledOneAfterTheOtherAndScrollTogether)
{
    // Four columns of ten show 40 rows at once. Of 85 rows, two full screens give the first column
    // 20, and the remaining five go to it as well: 25.
    constexpr int kVisible = 10, kColumns = 4;
    EXPECT_EQ(CountRowsOfColumn(7, kVisible, kColumns), 7);
    EXPECT_EQ(CountRowsOfColumn(25, kVisible, kColumns), 10);
    EXPECT_EQ(CountRowsOfColumn(85, kVisible, kColumns), 25);
}
} // namespace
