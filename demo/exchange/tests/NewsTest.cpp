/*
 * Compares the figures that headlines tell with the sheets that MakeSheet makes for the same
 * security. Both tests take the news of one provider, pick the wanted kind by its second id and
 * find the security by the first. They count what they compared, because a loop without a fitting
 * headline would otherwise pass.
 */
#include "exchange/News.h"
#include "clock/Calendar.h"
#include "exchange/Companies.h"
#include "exchange/tests/SharedMarket.h"

#include <gtest/gtest.h>

namespace
{
using namespace house;
using News = Noon;

// The days of the newest direction in a table whose rows begin with the newest.
CString TellForeigners(const std::vector<std::vector<CString>>& rows)
{
    const char side = rows.front()[1].front();
    // Rows of -5, -3 and +2 give two days of selling. If no row has another sign, the end of the
    // table is reached and all rows count.
    const auto end = std::ranges::find_if(rows, [side](const auto& row) { return row[1].front() != side; });
    return Format("外资连续%d日%s", static_cast<int>(end - rows.begin()), side == '-' ? "卖超" : "买超");
}

TEST_F(News, OfForeignInvestorsAgreeWithTheirTable)
{
    const auto model = GetMarket().GetModel();
    const Listing& listing = model->GetListing();
    const int today = GetToday(listing[listing.Find("2330.TW")]);
    int told = 0;
    for (const NewsHeadlineRec& headline :
         ListNews(*model, "FLSH", TradingDayDate(today), {.date = TradingDayDate(today + 1)})) {
        if (headline.ids[1] != "MKT2") continue;
        ++told;
        const auto rows = MakeSheet(*model, listing.Find(headline.ids[0]), Topic::Institutions).rows;
        EXPECT_TRUE(headline.title.ends_with(TellForeigners(rows))) << headline.title << TellForeigners(rows);
    }
    EXPECT_GT(told, 3);
}

TEST_F(News, OfDividendsTellWhatIsPaidInSummer)
{
    const auto model = GetMarket().GetModel();
    const Listing& listing = model->GetListing();
    int told = 0;
    for (const int date : {20260316, 20260317, 20261224}) {
        for (const NewsHeadlineRec& headline : ListNews(*model, "ANNC", date, {.date = 20261228})) {
            if (headline.ids[1] != "CMP2") continue;
            ++told;
            const auto paid = MakeSheet(*model, listing.Find(headline.ids[0]), Topic::Dividends).rows.front();
            // The dates include one in December, so a headline of this kind that turned up there
            // would fail.
            EXPECT_LT(date, 20260601) << headline.title;
            // The four characters before the amount take three bytes each in UTF-8, hence 12. From
            // 现金股利3.5元 remains 3.5元, which becomes 3.5 元 as the sheet writes it.
            EXPECT_NE(paid[1].find(Replace(headline.title.substr(headline.title.find("现金股利") + 12), "元", " 元")),
                      CString::npos)
                << headline.title << paid[0] << paid[1];
        }
    }
    EXPECT_GT(told, 3);
}
} // namespace
