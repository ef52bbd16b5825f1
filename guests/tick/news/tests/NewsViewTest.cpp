/*
 * Checks the news view in a whole page: which headlines it holds, how they are ordered, and that
 * it catches up after its pane was inactive. What it shows is compared with the headlines in
 * CNewsCage, the store that the view itself reads.
 */
#include "testing/Steps.h"
#include "tick/news/TickNewsWnd.h"
#include "tick/pane/ViewKinds.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

namespace
{
TEST(SymbolNews, AreOfAMonthAndOfThisSymbolAlone)
{
    CTickPage page;
    page.Open("2330.TW");
    auto& view = page.Choose<CTickNewsWnd>(tickview::News);
    const auto getOldest = [&] {
        const HeadlinePtr oldest = view.GetRows().GetRow(view.GetRows().GetCount() - 1);
        // With no rows yet, this number is later than any date, so the waiting below goes on.
        return oldest ? oldest->date : 99999999;
    };
    ASSERT_TRUE(Await([&] { return getOldest() < 20261210; })) << getOldest(); // before the days that providers list
    // 20261124 is the first of the 31 days that end on 20261224.
    EXPECT_GE(getOldest(), 20261124);
    const CHeadlineRowList& rows = view.GetRows();
    for (int index = 0; index < rows.GetCount(); ++index) {
        EXPECT_EQ(rows.GetRow(index)->ids.front(), "2330.TW");
        EXPECT_TRUE(index == 0 || IsNewer(*rows.GetRow(index - 1), *rows.GetRow(index)));
    }
    page.SavePicture("symbol-news");

    CString other;
    ASSERT_TRUE(Await([&other] {
        // There is no break, so the last match in the cage's order is the one taken.
        for (const HeadlinePtr& headline : CNewsCage::Get()->GetHeadlines())
            if (headline->provider == "FLSH" && headline->ids.front() != "TSE.TW") other = headline->ids.front();
        return !other.empty();
    }));
    page.Show(other);
    EXPECT_TRUE(Await([&] {
        const HeadlinePtr newest = view.GetRows().GetRow(0);
        return newest && newest->ids.front() == other;
    })) << other;

    page.Show("NONE.TW");
    // Not awaited: the former symbol's rows must be gone as soon as the page shows another.
    EXPECT_EQ(view.GetRows().GetCount(), 0);
}

TEST(SymbolNews, ThatCameWhileThePageWasAwayAreThereWhenItIsBack)
{
    CTickPage page;
    page.Open("2330.TW");
    const auto& view = page.Choose<CTickNewsWnd>(tickview::News);
    const auto getNewest = [] {
        const auto headlines = CNewsCage::Get()->GetHeadlines();
        // Takes the first match as the newest, which relies on the cage keeping later headlines in
        // front.
        const auto newest =
            std::ranges::find(headlines, "2330.TW", [](const HeadlinePtr& headline) { return headline->ids.front(); });
        return newest == headlines.end() ? NewsHeadlineRec() : **newest;
    };
    const auto isShown = [&] { return view.GetRows().GetCount() > 0 && *view.GetRows().GetRow(0) == getNewest(); };
    ASSERT_TRUE(Await(isShown));

    const NewsHeadlineRec former = getNewest();
    page.GetPane().Activate(false);
    // 13 * 60 * 60'000 is 46,800,000 milliseconds after midnight, one in the afternoon.
    house::SetClock({CTickPage::kMorning.date, 13 * 60 * 60'000}, 0);
    ASSERT_TRUE(Await([&] { return getNewest() != former; }));
    // Whatever the new headline has set off is handled while the pane is still inactive, so the
    // rows checked below are those after its return.
    input::Settle();
    page.GetPane().Activate(true);
    EXPECT_TRUE(Await(isShown));
}
} // namespace
