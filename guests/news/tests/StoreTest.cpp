/*
 * Tests the way of headlines from a written feed through the cage into filtered lists, and also
 * the cursor and the ticker queue on lists made by hand. In the News tests Start logs in and gets
 * the shared cage, and Await gives it time to catch up with the feed. Titles are joined into one
 * string, so that "421" shows both what is in a list and in which order.
 */
#include "RvProxy/Market.h"
#include "news/list/HeadlineCursor.h"
#include "news/pane/NewsModeData.h"
#include "news/store/NewsCage.h"
#include "news/store/NewsHeadlineList.h"
#include "news/store/NewsTickerQueue.h"
#include "news/testing/NewsFeed.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <gtest/gtest.h>

namespace
{
constexpr int kMonday = 20261221, kTuesday = 20261222;

NewsHeadlineRec Headline(const char* provider, int date, int time, int sequence, const char* title,
                         std::vector<CString> ids = {})
{
    return {
        .provider = provider, .date = date, .time = time, .sequence = sequence, .ids = std::move(ids), .title = title};
}

CString Titles(const CHeadlineRowList& list)
{
    CString titles;
    for (int index = 0; index < list.GetCount(); ++index)
        titles += list.GetRow(index)->title;
    return titles;
}

// Time and sequence are the same number, so the highest stands first: MakeList(1, 30) has 30 in
// row 0 and 1 in row 29.
CHeadlineRowList MakeList(int first, int count)
{
    CHeadlineRowList list;
    std::vector<NewsHeadlineRec> headlines;
    for (int sequence = first; sequence < first + count; ++sequence)
        headlines.push_back(Headline("A", kMonday, sequence, sequence, "x"));
    list.AddStockNews(headlines);
    return list;
}

class News : public testing::Test
{
protected:
    News()
    {
        feed->symbols = {MakeStock("2330.TW", "晶圆")};
        feed->providers = {{"AAA", "甲社"}, {"BBB", "乙社"}};
    }
    CString GetTitles(const CNewsFilterInfo& filter = {}) const
    {
        CNewsHeadlineList list;
        list.Build(cage->GetHeadlines(), filter);
        return Titles(list);
    }
    void Start()
    {
        program.LogIn("2330.TW");
        cage = CNewsCage::Get();
    }

    // Declared before program, which is built with it; cage comes last and so is let go first.
    const std::shared_ptr<NewsFeed> feed = std::make_shared<NewsFeed>();
    CTestProgram program{feed};
    std::shared_ptr<CNewsCage> cage;
};

TEST_F(News, OfSeveralProvidersStandInOneOrderWhateverWayTheyCome)
{
    feed->news[{"AAA", kMonday}] = {Headline("AAA", kMonday, 235900, 2, "2"), Headline("AAA", kMonday, 90000, 1, "1")};
    // The cage drops the headline without a title, so only 4 is left of this day.
    feed->news[{"BBB", kTuesday}] = {Headline("BBB", kTuesday, 200, 1, "4"), Headline("BBB", kTuesday, 100, 2, "")};
    Start();
    EXPECT_TRUE(Await([&] { return GetTitles() == "421"; })) << GetTitles();

    // Late, twice, and the first one of a day that its provider did not have.
    feed->Publish(Headline("BBB", kTuesday, 100, 3, "3"));
    // Same provider, date, time and sequence as the one just published, so 3 must appear once.
    feed->GetReceiver().OnNews(Headline("BBB", kTuesday, 100, 3, "3"));
    feed->Publish(Headline("AAA", kTuesday, 300, 1, "5"));
    // On Tuesday the times 300, 200 and 100 give 5, 4, 3, though 5 came last.
    EXPECT_TRUE(Await([&] { return GetTitles() == "54321"; })) << GetTitles();
    EXPECT_EQ(GetTitles({.providers = {{"BBB"}}}), "43");
    EXPECT_EQ(cage->GetLatestNewsDate(), kTuesday);
}

// With choice and scroll position. The archive has dropped the day for others that he has looked at.
TEST_F(News, StayWhileTheirDayIsAskedForAnew)
{
    feed->news[{"AAA", kMonday}] = {Headline("AAA", kMonday, 90000, 1, "1"), Headline("AAA", kMonday, 130000, 2, "2")};
    Start();
    ASSERT_TRUE(Await([&] { return GetTitles() == "21"; }));
    CMarket::Get().GetArchive().Clear();
    // SendMessage returns after the cage has dealt with the notice, so the list can be checked at
    // once, without Await.
    SendMessage(cage->GetSafeHwnd(),
                WM_RVNOTIFY(RvNotify(RvCode::NewsTick).SetText(0, 5, "AAA").SetText(5, 9, std::to_string(kMonday))));
    EXPECT_EQ(GetTitles(), "21");
}

TEST_F(News, ThatAMarketIsToTellOnceMoreAreGoneUntilThen)
{
    feed->news[{"AAA", kMonday}] = {Headline("AAA", kMonday, 90000, 1, "1"), Headline("AAA", kMonday, 130000, 2, "2")};
    Start();
    feed->GetReceiver().OnClock(kMonday, 133000);
    ASSERT_TRUE(Await([&] { return GetTitles() == "21"; }));
    feed->news[{"AAA", kMonday}].pop_back();
    // The clock goes back from 13:30 to 9:30, to before headline 2 of 13:00.
    feed->GetReceiver().OnClock(kMonday, 93000);
    EXPECT_TRUE(Await([&] { return GetTitles() == "1"; })) << GetTitles();
    feed->Publish(Headline("AAA", kMonday, 130000, 2, "2"));
    EXPECT_TRUE(Await([&] { return GetTitles() == "21"; }));
}

TEST_F(News, AFilterAsksForAnyOfTheIdsAndAnEmptyOneForNothing)
{
    // "052330.TW" contains "2330.TW", so matching by part of an id would let b through as well.
    feed->news[{"AAA", kMonday}] = {Headline("AAA", kMonday, 1, 1, "a", {"2330.TW", "CHIP"}),
                                    Headline("AAA", kMonday, 2, 2, "b", {"052330.TW", "BANK"}),
                                    Headline("AAA", kMonday, 3, 3, "c")};
    Start();
    ASSERT_TRUE(Await([&] { return GetTitles() == "cba"; }));
    // These ids are not in order: Build has to sort them before the binary search.
    EXPECT_EQ(GetTitles({.symbols = {{"9999.TW", "2330.TW"}}}), "a");
    EXPECT_EQ(GetTitles({.categories = {{"CHIP", "BANK"}}}), "ba");
    // a has the category but not the symbol, b the symbol but not the category.
    EXPECT_EQ(GetTitles({.categories = {{"CHIP"}}, .symbols = {{"052330.TW"}}}), "");
    EXPECT_EQ(GetTitles({.providers = std::vector<CString>()}), "");
}

TEST_F(News, APageThatIsOpenedBeforeItsProvidersAreKnownKeepsItsFilter)
{
    CNewsModeData settings;
    settings.SetParamHead("BBB"); // as a link names it
    // There is no login yet, so the cage knows no providers and the choice must stay.
    EXPECT_FALSE(settings.choice.ForgetLostProviders(*CNewsCage::Get()));
    EXPECT_EQ(settings.choice.providers, std::vector<CString>{"BBB"});

    Start();
    ASSERT_TRUE(Await([&] { return !cage->GetProviders().empty(); }));
    // A head that names no known provider is expected to leave the earlier choice alone.
    settings.SetParamHead("NONE");
    EXPECT_EQ(settings.choice.providers, std::vector<CString>{"BBB"});
    EXPECT_FALSE(settings.choice.ForgetLostProviders(*cage));
    settings.choice.providers = {"GONE"};
    EXPECT_TRUE(settings.choice.ForgetLostProviders(*cage));
    EXPECT_FALSE(settings.choice.filtersProviders);
}

TEST_F(News, OnlyThoseThatHisRightsNameAreOffered)
{
    // The right for BBB is in lower case and still counts; AAA is not marked valid and drops out.
    program.GetLoginData().rights[RightsKind::News] = {{.id = "bbb", .valid = true}, {.id = "AAA"}};
    Start();
    ASSERT_TRUE(Await([&] { return !cage->GetProviders().empty(); }));
    EXPECT_EQ(cage->GetProviders(), (std::vector<NewsProvider>{{"BBB", "乙社"}}));

    GetServices()->GetMgrKys().Logout();
    // Gives up the test's hold on the shared cage, so that Get builds a new one, which finds no
    // login.
    cage.reset();
    EXPECT_TRUE(CNewsCage::Get()->GetProviders().empty()); // of a page that he opens then
}

TEST(HeadlineCursor, WhatHeChoseStaysAndWhoeverChoseNothingSeesTheNewest)
{
    using Step = CHeadlineCursor::Step;
    CHeadlineRowList rows = MakeList(1, 30);
    CHeadlineCursor cursor;
    cursor.FollowRows({}, rows);
    cursor.SetPage(10);
    const auto addNewest = [&] {
        // One headline more, newer than the rest, so each old row moves down by one.
        const CHeadlineRowList more = MakeList(1, rows.GetCount() + 1);
        cursor.FollowRows(rows, more);
        rows = more;
    };
    addNewest();
    EXPECT_EQ(cursor.GetSelected(), 0);

    cursor.Select(0); // the first one too, once he has chosen it
    addNewest();
    EXPECT_EQ(cursor.GetSelected(), 1);
    EXPECT_EQ(cursor.GetTop(), 0);

    // Selected row and top row after each step, from row 1 of 32 with 10 to a page. Last goes to
    // 31 and shows from 32 - 10 = 22; Down then has nowhere to go. Up from 10 to 9 crosses the
    // upper edge and takes the top along.
    const std::tuple<Step, int, int> steps[] = {{Step::PageDown, 11, 10},
                                                {Step::Up, 10, 10},
                                                {Step::Up, 9, 9},
                                                {Step::Last, 31, 22},
                                                {Step::Down, 31, 22},
                                                {Step::PageUp, 21, 12},
                                                {Step::First, 0, 0}};
    for (const auto& [step, selected, top] : steps) {
        cursor.Move(step);
        EXPECT_EQ(std::pair(cursor.GetSelected(), cursor.GetTop()), std::pair(selected, top)) << static_cast<int>(step);
    }
    cursor.ScrollTo(5);
    addNewest();
    // The rows in sight stay the same while one is added above them.
    EXPECT_EQ(cursor.GetTop(), 6);
    cursor.FollowRows(rows, {});
    EXPECT_EQ(cursor.GetSelected(), 0);
}

TEST(NewsTicker, ShowsWhatIsNewFirstAndThenTheLastTenAgain)
{
    CNewsTickerQueue queue;
    EXPECT_FALSE(queue.PopNext({}));
    // Of 25 the queue keeps the ten newest, 25 to 16; the next call adds 26 and drops 16.
    queue.TakeNewHeadlines(MakeList(1, 25));
    const CHeadlineRowList more = MakeList(1, 26);
    queue.TakeNewHeadlines(more);
    // The first round empties what was waiting; the second is refilled from the first ten rows of
    // the list.
    for (int round = 0; round < 2; ++round)
        for (int sequence = 26; sequence > 16; --sequence)
            EXPECT_EQ(queue.PopNext(more)->sequence, sequence);
    // With no rows to refill from, history_ steps in with its ten.
    for (int index = 0; index < 10; ++index)
        EXPECT_TRUE(queue.PopNext({})); // the list is empty for a moment
}
} // namespace
