/*
 * Checks the lists that CStockMgr::CreateList makes from a CListID: which list is made when the
 * one asked for is gone, how lists are edited, and which notifies change them. A test feed
 * supplies three symbols and two group trees, and the fixture logs in and waits until the groups
 * have arrived. Tests then make lists and either edit them or hand them notifies directly through
 * OnDataNotify.
 */
#include "RvProxy/RvProxy.h"
#include "RvProxy/testing/TestFeed.h"
#include "core/testing/TestFolder.h"
#include "kyStock/StockKey.h"
#include "services/testing/TestServices.h"
#include "symbols/GroupList.h"
#include "symbols/StockMgr.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
std::shared_ptr<TestFeed> MakeFeed()
{
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("1101.TW", "台泥"), MakeStock("2330.TW", "台積電"), MakeStock("UP.TW", "漲幅排行")};
    feed->groups = {
        {.info = {1, "S", "類股", true}},
        {.info = {1, "C", "水泥"}, .parent = "S", .symbols = {"1101.TW"}},
        {.info = {3, "R", "排行", true}},
        {.info = {3, "U", "漲幅"}, .parent = "R", .symbols = {"UP.TW"}},
    };
    return feed;
}

class StockList : public testing::Test
{
protected:
    StockList()
    {
        services_.LogIn("2330.TW");
        // Groups arrive some time after the login. Without this wait a list of group "S,C" could
        // be asked for before the group is there.
        EXPECT_TRUE(Await([] { return GetStockMgr()->GetSymbolListMgr()->GetGroupCount(1) > 0; }));
    }

    static std::shared_ptr<CStockList> Make(CListID id) { return GetStockMgr()->CreateList(id); }
    static std::shared_ptr<CStockList> MakeWatchList(const std::vector<CString>& lines)
    {
        // The watch list has to be stored under its ID before Make asks for it, as CreateList gets
        // only the ID.
        GetStockMgr()->GetSymbolListMgr()->SetSymbolLists({{{"MINE", "我的"}, lines}});
        return Make({kListUser, "MINE"});
    }

    const std::shared_ptr<TestFeed> feed_ = MakeFeed();
    const CTestFolder folder_;
    CTestServices services_{feed_};
    const CTestFront front_;
};

TEST_F(StockList, IsMadeOfEveryKindAndGivesWayWhenItIsGone)
{
    // Gives the default list something to show; it is the 2330.TW in the first case.
    MakeWatchList({"2330.TW"});
    const struct {
        CListID asked;
        const char* made;
        const char* symbols;
    } kCases[] = {
        {{kListDefault, ""}, "0,", "2330.TW"},
        {{kListGroup, "S,C"}, "2,S,C", "1101.TW"},
        {{kListGroup, "S,gone"}, "2,S,gone", ""},
        {{kListAllSymbols, ""}, "4,", "1101.TW,2330.TW,UP.TW"},
        {{kListSymbols, "2330.TW,9999.TW,1101.TW,"}, "5,2330.TW,9999.TW,1101.TW,", "2330.TW,1101.TW"},
        {{kListHoldings, "later"}, "6,later", ""},
        {{kListUser, "deleted"}, "2,S,C", "1101.TW"},
    };
    // A missing group keeps its ID and is empty, but a deleted watch list gives way to the first
    // group with symbols, "S,C". In a list of symbols the unknown 9999.TW stays in the ID and is
    // left out of the entries.
    for (const auto& each : kCases) {
        const auto list = Make(each.asked);
        EXPECT_EQ(list->GetListID().ToString(), each.made);
        EXPECT_EQ(list->BuildIDText(), each.symbols) << each.made;
    }
    EXPECT_FALSE(Make({8, ""}));
    // An empty list has no first symbol of its own, so the watch list's 2330.TW is given. Once
    // that is empty too, the answer is TSE.TW.
    CListID empty(kListSymbols, "");
    EXPECT_EQ(GetStockMgr()->GetFirstSymbolOfList(&empty), "2330.TW");
    MakeWatchList({});
    EXPECT_EQ(GetStockMgr()->GetFirstSymbolOfList(&empty), "TSE.TW");
}

TEST_F(StockList, EditsAroundItsHeadings)
{
    // Headings count as rows. After the insertion there are five: 水泥, 1101, 2330, 電子, 2330. The
    // swap puts 2330 before 1101, the replacement turns row 4 into UP.TW, and deleting row 0
    // removes the heading 水泥. Four rows are left, so row 4 no longer exists and 電子 stands at 2.
    const auto list = MakeWatchList({":水泥", "1101.TW", ":電子", "2330.TW"});
    const auto other = Make({kListUser, "MINE"});
    ASSERT_TRUE(list->InsertSymbol(1, "2330.TW", CStockList::Place::After));
    ASSERT_TRUE(list->SwapSymbols(1, 2));
    ASSERT_TRUE(list->ReplaceSymbol(4, "UP.TW"));
    ASSERT_TRUE(list->DeleteSymbol(0));
    EXPECT_FALSE(list->DeleteSymbol(4));

    EXPECT_EQ(list->BuildIDText(), "2330.TW,1101.TW,UP.TW");
    EXPECT_EQ(list->GetSeparators(), (std::vector<CStockList::Separator>{{2, "電子"}}));
    EXPECT_EQ(list->FindSymbol("1101.TW"), 1);
    EXPECT_TRUE(list->IsUpToDate());
    // An edit through one list makes other lists of the same ID stale, while the edited one stays
    // current.
    EXPECT_FALSE(other->IsUpToDate());
    // The members of a group come from the feed, so a group list refuses edits.
    EXPECT_FALSE(Make({kListGroup, "S,C"})->DeleteSymbol(0));
}

TEST_F(StockList, TellsAllEntriesOfASymbolAndLearnsOneThatIsListedLater)
{
    const auto list = MakeWatchList({"2330.TW", "7777.TW", "2330.TW"});
    std::vector<int> changed;
    EXPECT_FALSE(list->OnDataNotify(RvNotify(RvCode::SymbolTick).SetText(0, 20, "1101.TW"), &changed));
    // 2330.TW stands in the list twice, and both rows have to be reported for redrawing.
    EXPECT_TRUE(list->OnDataNotify(RvNotify(RvCode::SymbolTick).SetText(0, 20, "2330.TW"), &changed));
    EXPECT_EQ(changed, (std::vector{0, 2}));

    list->LoadQuotes();
    // 7777.TW has no key yet because the feed does not list it. Its row stays all the same, and
    // takes its name once the symbol arrives and the change is notified.
    EXPECT_FALSE(list->GetStockKey(1));
    feed_->GetReceiver().OnSymbol(MakeStock("7777.TW", "新股"));
    EXPECT_TRUE(list->OnDataNotify(RvNotify(RvCode::ExchSymbolChange).SetText(4, 20, "7777.TW")));
    EXPECT_EQ(list->GetSymbolName(1), "新股");
}

TEST_F(StockList, FollowsTheMembersOfASpecialGroup)
{
    const auto list = Make({kListSpecial, "R,U"});
    const RvNotify notify = RvNotify(RvCode::SymbolTickListChange).SetText(0, 20, "UP.TW");
    // The group "R,U" holds only UP.TW. What the special list shows are the member ticks of that
    // symbol, not the symbol itself.
    Ticks members;
    members.Add({{field::Member, "2330.TW"}});
    members.Add({{field::Member, "1101.TW"}});
    feed_->GetReceiver().OnTickList("UP.TW", tick::Members, members);
    // The lambda is tried until the list accepts the members. That call uses up the change, which
    // is why the same notify is no news right after it.
    ASSERT_TRUE(Await([&] { return list->OnDataNotify(notify); }));
    EXPECT_EQ(list->GetSymbolName(1), "台泥");
    EXPECT_FALSE(list->OnDataNotify(notify)) << "the same members are no news";

    // An inactive list keeps the members it has.
    list->SetActive(false);
    EXPECT_EQ(list->BuildIDText(), "2330.TW,1101.TW");
}
} // namespace
