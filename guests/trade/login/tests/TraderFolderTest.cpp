// What belongs to accounts, while 每个帐号各自储存设定 changes.
#include "trade/login/TraderFolder.h"

#include "KYSProxy/KYSProxy.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "trade/buckets/BucketOrderMgr.h"
#include "trade/notices/UnreadReports.h"
#include "trade/strategies/tracking/StrategyHistory.h"
#include "trade/testing/TestTrader.h"

#include <filesystem>

namespace
{
class TraderFolder : public testing::Test, public CTestTrader
{
protected:
    TraderFolder() : CTestTrader("") {}

    // Restarts the program with the given way of saving, under the user ID "demo". The flag and
    // the ID are set between the restart and the login, so that the login already finds them.
    void Start(bool isApart)
    {
        GetProgram().Restart();
        GetSysParam().savesByAccount = isApart;
        GetProgram().GetLoginData().values[{LoginValue::FullUserID, ""}] = "demo";
        GetProgram().LogIn("2330.TW");
    }
    // Joins the first tab's product IDs and then the history's creation dates, in stored order, so
    // one comparison catches a lost, added or reordered entry in either store.
    CString Describe()
    {
        CString all;
        for (const auto& order : CBucketOrderMgr::Get().ShareTab(0).Orders)
            all += order->ProdID + " ";
        for (const CStrategyHistoryItem& item : CStrategyHistory::Get().GetItems())
            all += Format("%d ", item.CreateDate);
        return all;
    }
};

TEST_F(TraderFolder, WhatHeHasSentOrFollowsStaysSoWhoeversSettingsHeUses)
{
    // The second pass starts from what the first has left, so the tab is emptied below and later
    // checks compare with values taken in the same pass.
    for (const bool sharesOwn : {false, true}) {
        Start(false);
        LogIn("demo");
        CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
        const CString key = buckets.ShareTab(0).Key;
        // Passes a copy of the list, as the removal changes the tab's own.
        buckets.RemoveOrder(key, OrderArray(buckets.FindTab(key)->Orders));
        for (const char* const symbol : {"2330.TW", "2317.TW"})
            buckets.AddOrder(key, {std::make_shared<COrder>(MakeOrder(symbol, Lm_BS::Buy, 1000))});
        Start(true);
        LogIn("demo");
        ASSERT_EQ(GetUserDataFolder(), "User\\demo\\Data");
        const CString before = Describe();
        // Only the start is compared, because dates from the history may follow the two symbols.
        EXPECT_TRUE(before.starts_with("2330.TW 2317.TW ")) << before;
        CBucketOrderMgr::Get().RemoveOrder(key, {CBucketOrderMgr::Get().FindTab(key)->Orders[0]}); // as when it is sent
        CStrategyHistory::Get().AddItem({.CreateDate = 20261228, .units = {{"TXO20000A7.TF", 1, 100}}});
        const CString after = Describe();
        // Without a real change here, the last comparison could pass even if the settings switch
        // brought back old contents.
        ASSERT_NE(after, before);
        SetNextToShare(sharesOwn ? "demo" : "");
        COrder failed = MakeOrder("2330.TW", Lm_BS::Buy, 1000);
        failed.DealAcc = "another's";
        CUnreadReports().Store({failed});
        const std::size_t unread = CountUnread();

        Start(false);
        // Counted before the account logs in, so the number must not depend on that login.
        EXPECT_EQ(CountUnread(), unread) << sharesOwn;
        LogIn("demo");
        ASSERT_EQ(GetUserDataFolder(), "User\\Data");
        EXPECT_EQ(Describe(), after) << sharesOwn;
    }
}

// Among the settings of all customers, and of his own.
TEST_F(TraderFolder, WhatAnEarlierVersionHasKeptWithTheSettingsIsTakenOnceAndTheNewerOne)
{
    // Ages of the two files and the key expected to win; a smaller number means a newer file.
    struct Former {
        int shared; // minutes since it was changed; 0: there is none
        int own;
        CString taken;
    };
    // Uses the name as key of both the tab and the strategy, so a lookup by key tells which folder
    // was read.
    const auto write = [](const CString& folder, const CString& name, int minutes) {
        const std::pair<CString, CString> files[] = {
            {"OrderBucket.xml", "<BucketTabs><Tab Inst='X' Type='0' Name='a' Key='" + name + "'/></BucketTabs>"},
            {"StrategyHistory.xml",
             "<V3Strategys><V3Strategy Key='" + name +
                 "' CreateDate='1' Profit='0' Loss='0'></V3Strategy></V3Strategys>"}};
        for (const auto& [file, contents] : files) {
            const CString path = folder + "\\" + file;
            // Clears the former case's file too, so that 0 minutes really leaves none.
            DeleteFile(path);
            if (minutes == 0) continue;
            ASSERT_TRUE(ReplaceFile(path, contents));
            // Set after writing, which would itself make the file new.
            std::filesystem::last_write_time(
                FindPath(path), std::filesystem::file_time_type::clock::now() - std::chrono::minutes(minutes));
        }
    };
    // With {10, 5} the own file is newer and wins; with {0, 10} it wins as the only one.
    for (const auto& [shared, own, taken] :
         {Former{10, 0, "shared"}, {10, 5, "own"}, {5, 10, "shared"}, {0, 10, "own"}})
        for (const bool isApart : {false, true}) {
            LogOut();
            // Emptied once per case but not between the three starts below, so the later starts
            // meet what the first has taken.
            DeleteFolder("User\\Traders");
            write("User\\Data", "shared", shared);
            write("User\\demo\\Data", "own", own);
            // For false this runs false, true, false: switching there and back must not change
            // which key is found.
            for (const bool isApartNow : {isApart, !isApart, isApart}) {
                Start(isApartNow);
                LogIn("demo");
                // Checks both names, so taking both files or neither fails as well.
                for (const CString name : {"shared", "own"}) {
                    EXPECT_EQ(CBucketOrderMgr::Get().FindTab(name) != nullptr, name == taken) << shared << own << name;
                    EXPECT_EQ(CStrategyHistory::Get().FindByKey(name) != nullptr, name == taken)
                        << shared << own << name;
                }
                CBucketOrderMgr::Get().Save();
            }
        }
}

TEST_F(TraderFolder, WhatAnEarlierVersionHasLeftUntoldIsStillTold)
{
    COrder failed;
    failed.DealAcc = "another's";
    CUnreadReports().Store({failed});
    ASSERT_TRUE(MoveFile(GetUnreadFolder(), "User\\Data\\Unread"));
    // Shows that reports in the settings folder are not counted until the next start.
    ASSERT_EQ(CountUnread(), 0U);
    Start(true);
    EXPECT_EQ(CountUnread(), 1U);
}
} // namespace
