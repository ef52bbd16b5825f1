// Batches of signals repeat, come late and begin new days. The words are serial numbers; "-" is none.
#include "alerts/signals/SignalListData.h"
#include "alerts/signals/SignalStore.h"

#include <gtest/gtest.h>

namespace
{
constexpr const char* kList = "AL000001.TW";

AlertListNews MakeNews(int date, int first, int count)
{
    AlertListNews news{.list = kList, .date = date, .first = first};
    for (int serial = first; serial < first + count; ++serial)
        news.items.push_back({.time = 32'400 + serial, .price = 100, .volume = 1, .symbol = "2330.TW"});
    return news;
}

CString Show(const Signals& signals)
{
    if (signals.empty()) return "-";
    std::vector<CString> serials;
    for (const SignalPtr& signal : signals)
        serials.push_back(std::to_string(signal->trade.time - 32'400));
    return Join(serials, " ");
}

struct Step {
    int date;
    int first;
    int count;
    const char* added;
    const char* held;
};
void Check(const char* name, std::initializer_list<Step> steps)
{
    SCOPED_TRACE(name);
    CSignalStoreMgr stores;
    stores.CreateStores(kList, false);
    for (const Step& step : steps) {
        EXPECT_EQ(Show(stores.Route(MakeNews(step.date, step.first, step.count))), step.added) << step.first;
        EXPECT_EQ(Show(stores.GetItems(kList)), step.held) << step.first;
    }
}
} // namespace

TEST(SignalStore, PutsEachBatchWhereItBelongs)
{
    Check("one after the other", {{1, 100, 3, "100 101 102", "100 101 102"}, {1, 103, 1, "103", "100 101 102 103"}});
    Check("again", {{1, 100, 3, "100 101 102", "100 101 102"}, {1, 101, 3, "103", "100 101 102 103"}});
    Check("what came before", {{1, 100, 2, "100 101", "100 101"}, {1, 97, 3, "97 98 99", "97 98 99 100 101"}});
    Check("earlier ones wait behind a hole",
          {{1, 100, 2, "100 101", "100 101"}, {1, 50, 2, "-", "100 101"}, {1, 60, 2, "60 61", "60 61 100 101"}});
    Check("a new day", {{1, 5, 2, "5 6", "5 6"}, {2, 1, 1, "1", "1"}, {1, 7, 1, "-", "1"}});
    Check("late within", {{1, 1, 1, "1", "1"}, {1, 5, 1, "5", "1 5"}, {1, 2, 3, "2 3 4", "1 2 3 4 5"}});
}

TEST(SignalStore, KeepsTheNewestOrAllOfThem)
{
    CSignalStoreMgr stores;
    EXPECT_EQ(Show(stores.Route(MakeNews(1, 1, 2))), "-") << "nobody follows the list";
    stores.CreateStores(kList, false);
    stores.Route(MakeNews(1, 1, kMostSignals + kSpareSignals));
    EXPECT_EQ(std::ssize(stores.GetItems(kList)), kMostSignals + kSpareSignals);
    stores.Route(MakeNews(1, kMostSignals + kSpareSignals + 1, 1));
    EXPECT_EQ(std::ssize(stores.GetItems(kList)), kMostSignals);

    stores.SetKeepAll(kList, true);
    EXPECT_EQ(std::ssize(stores.Route(MakeNews(1, 1, kMostSignals + 500))), kSpareSignals + 1 + 399)
        << "those that were dropped, and the new ones";
    EXPECT_EQ(std::ssize(stores.GetItems(kList)), kMostSignals + 500);
    stores.SetKeepAll(kList, false);
    EXPECT_EQ(std::ssize(stores.GetItems(kList)), kMostSignals);
}

TEST(SignalListData, HoldsEachSignalOnceByTime)
{
    CSignalStoreMgr stores;
    stores.CreateStores(kList, true);
    const Signals early = stores.Route(MakeNews(1, 1, 3)), late = stores.Route(MakeNews(1, 4, 2));
    CSignalListData data(CSignalListData::Content::OneList);
    EXPECT_EQ(Show(data.Merge(late).items), "4 5");
    EXPECT_EQ(Show(data.Merge(early).items), "1 2 3");
    EXPECT_EQ(Show(data.Merge(late).items), "-");
    const SharedSignals shown = data.GetItems();
    EXPECT_EQ(Show(*shown), "1 2 3 4 5");

    const CSignalListData::Added next = data.Merge(stores.Route(MakeNews(2, 1, 1)));
    EXPECT_TRUE(next.isNewDay);
    EXPECT_EQ(Show(*data.GetItems()), "1");
    EXPECT_EQ(Show(data.Merge(late).items), "-") << "yesterday's";
    EXPECT_EQ(Show(*shown), "1 2 3 4 5") << "who reads a list keeps it";
}
