/*
 * Checks what CStockMgr tells its windows and what can already be read from it at that moment.
 * Listener windows register with AddNotifyWnd and write each notify into one shared string, and
 * their onHeard hook lets a test act or look around from inside the notification. LogIn and LogOut
 * work through the state of the KYS manager; folders, lists and page numbers have to follow from
 * that. Settings, user name and RC path are global, so the fixture puts them back.
 */
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "RvProxy/testing/TestFeed.h"
#include "base/AppSettings.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "kyRcFile/RcFile.h"
#include "model/PageNumbers.h"
#include "services/testing/TestServices.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
// Writes down what it hears.
class Listener : public CWnd
{
public:
    Listener(const char* name, CString& heard) : name_(name), heard_(heard)
    {
        On(WM_RVNOTIFY, &Listener::OnMarket);
        On(WM_KYSNEWS, &Listener::OnNews);
        Create({});
        // Registration needs the window handle, so it comes after Create. The order of
        // construction is thus the order in which listeners are told.
        GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    }
    ~Listener() override { DestroyWindow(); }

    std::function<void()> onHeard;

private:
    void Hear(const char* what)
    {
        // Written down before the hook runs, since the hook may destroy or remove windows.
        heard_ += name_ + what + " ";
        if (onHeard) onHeard();
    }
    int OnMarket(const RvNotify&)
    {
        Hear("");
        return 0;
    }
    void OnNews(const KYSNotify& notify)
    {
        const auto* const status = std::get_if<LoginStatus>(&notify);
        // News without a LoginStatus counts as "event", and a status other than Accepted as
        // "logout".
        Hear(!status ? "event" : *status == LoginStatus::Accepted ? "login" : "logout");
    }

    CString name_;
    CString& heard_;
};

class StockMgr : public testing::Test
{
protected:
    // These values outlive the fixture, and the next test would start with this one's user and
    // folders.
    ~StockMgr() override
    {
        LogOut();
        GetSysParam() = {};
        SetUserName("");
        kyRCSetPath("");
    }

    void LogIn(const CString& user)
    {
        // The user ID has to be known before the state changes, because the change of state is
        // what sets the login going.
        KYSSetUserInfo(LoginValue::FullUserID, user);
        GetServices()->GetMgrKys().SetState(ConnectState::LoggedIn);
    }
    void LogOut() { GetServices()->GetMgrKys().SetState(ConnectState::LoggedOut); }
    // Sent, not posted: the listeners have been told when this returns.
    void Tell(RvCode code) { SendMessage(stocks.GetSafeHwnd(), WM_RVNOTIFY(RvNotify(code))); }
    CString GetList(const char* id) const
    {
        CString symbols;
        stocks.GetSymbolListMgr()->GetSymoblIDList(id, symbols, kListUser);
        return symbols;
    }
    CString GetFirstList() const { return GetList("ZELKSYSLIST1"); }

    const CTestFolder folder;
    const CTestServices services{nullptr};
    const CTestFront front;
    CStockMgr& stocks = GetServices()->GetStocks();
    CString heard;
};

TEST_F(StockMgr, TellsEachWindowOnceAndInOrderWhoeverComesAndGoes)
{
    Listener first("1", heard);
    Listener second("2", heard);
    Listener third("3", heard);
    Listener fourth("4", heard);
    std::unique_ptr<Listener> late;
    // A window that is registered already is refused; otherwise it would be told twice.
    EXPECT_FALSE(stocks.AddNotifyWnd(second.GetSafeHwnd()));
    // The first listener destroys the second before its turn, so 2 is not heard. The third removes
    // the first and itself and adds a fifth. The fourth must still get its turn, and the fifth is
    // reached in the same round: "1 3 4 5 ". The next round has only 4 and 5.
    first.onHeard = [&] { second.DestroyWindow(); };
    third.onHeard = [&] {
        stocks.RemoveNotifyWnd(first.GetSafeHwnd());
        stocks.RemoveNotifyWnd(third.GetSafeHwnd());
        late = std::make_unique<Listener>("5", heard);
    };
    Tell(RvCode::SymbolTick);
    EXPECT_EQ(heard, "1 3 4 5 ");
    heard.clear();
    Tell(RvCode::SymbolTick);
    EXPECT_EQ(heard, "4 5 ");
}

TEST_F(StockMgr, ACustomersListsAreThereWhenHisLoginIsTold)
{
    GetSysParam().savesByAccount = true;
    ReplaceFile("User\\A1\\Data\\SymbolList.xml",
                "<SymbolList Version='1'><List ID='ZELKSYSLIST1' Name='mine' Symbols='2330.TW'/></SymbolList>");
    ReplaceFile("User\\A1\\Data\\PageNo.xml", "<Configuration Version='1'><Page ID='500' URL='mine'/></Configuration>");
    // Read before any login, so these are the lists of somebody who has none of his own.
    const CString shipped = GetFirstList();
    CString lists;
    Listener window("", heard);
    // Looks from inside the notification: lists and page numbers must have been switched by then,
    // not soon after.
    window.onHeard = [&] { lists += GetFirstList() + (GetPageNumbers().HasUserEntry(500) ? " 500 " : " "); };
    LogIn("A1");
    // Turned off while A1 is still logged in. His own lists and page 500 are nevertheless there
    // when the logout is told; B2 then gets the shipped lists and the common folder.
    GetSysParam().savesByAccount = false; // he does not want it any more
    LogOut();
    LogIn("B2");
    input::Settle();
    EXPECT_EQ(heard, "login logout login ");
    EXPECT_EQ(lists, "2330.TW 500 2330.TW 500 " + shipped + " ");
    EXPECT_EQ(GetUserPageFolder(), "User\\Page");
}

TEST_F(StockMgr, WhoeverLogsInToTradeFirstBeginsWithTheSymbolsOfTheEdition)
{
    GetAppSettings().isTradeLogin = true;
    LogIn("A1");
    // The fixture does not reset this flag, so it is put back before the first check.
    GetAppSettings().isTradeLogin = false;
    EXPECT_TRUE(GetFirstList().starts_with("2330.TW,2317.TW,")) << GetFirstList();
    EXPECT_TRUE(GetList("ZELKSYSLIST6").starts_with("HSI.HK,")) << GetList("ZELKSYSLIST6");
}

TEST_F(StockMgr, WhoeverGetsFoldersOfHisOwnFindsInThemWhatHeHad)
{
    LogIn("A1");
    // Written to the common folder, as savesByAccount is still off. The next login turns to A1's
    // own folder, which has to take this list over.
    ASSERT_TRUE(
        ReplaceFile("User\\Data\\SymbolList.xml",
                    "<SymbolList Version='1'><List ID='ZELKSYSLIST1' Name='mine' Symbols='2330.TW'/></SymbolList>"));
    LogOut();
    GetSysParam().savesByAccount = true;
    // Noted just before the folders change, so the text must still be found when A1's folder is in
    // use.
    kyRcNoteSysFile("HOME", "changed just before");
    LogIn("A1");
    EXPECT_EQ(GetUserDataFolder(), "User\\A1\\Data");
    EXPECT_EQ(GetFirstList(), "2330.TW");
    CString page;
    EXPECT_TRUE(kyRcLoadFile("HOME", page));
    EXPECT_EQ(page, "changed just before");
    LogOut();
}

TEST_F(StockMgr, ReadingListsAgainIsNoNews)
{
    Listener window("", heard);
    Tell(RvCode::ExchChange);
    Tell(RvCode::GroupChange);
    input::Settle();
    // The listener has no name and a market notify adds only a blank, so two blanks mean two
    // notifies and no "event" in between.
    EXPECT_EQ(heard, "  ");
    heard.clear();
    KYSCall(ProgramEvent::SymbolListsChanged);
    KYSCall(ProgramEvent::SystemParametersChanged);
    input::Settle();
    EXPECT_EQ(heard, "event event ");
}

TEST_F(StockMgr, HasListsAndTitlesBeforeAnybodyLogsIn)
{
    EXPECT_FALSE(FolderExists("User"));
    CListID list(kListUser, "deleted long ago");
    // ResolveListID changes the ID it is given: the deleted list becomes the first system list.
    EXPECT_TRUE(stocks.ResolveListID(list));
    EXPECT_EQ(list.GetID(), "ZELKSYSLIST1");
    EXPECT_GT(stocks.GetTitleMgr()->GetDefault().GetCount(), 0);
    std::shared_ptr<CStockKey> key;
    EXPECT_FALSE(stocks.CreateStockKey("2330.TW", key));
}

TEST_F(StockMgr, HoldingsStayThoseOfTheirAccountWhenAnotherOneIsThereFirst)
{
    LogIn("A1");
    KYSSetAccountHolding("TS", "1001", 1, "2330.TW");
    input::Settle();
    // Holdings have come for account 1001 only. An empty ID turns into the list of all holdings,
    // but "11002" must be kept and not replaced by the account that happens to be there.
    CListID any(kListHoldings, ""), second(kListHoldings, "11002");
    EXPECT_TRUE(stocks.ResolveListID(any) && stocks.ResolveListID(second));
    EXPECT_EQ(any.GetID(), "ALLMYSTOCKLISTS");
    EXPECT_EQ(second.GetID(), "11002");
}

TEST_F(StockMgr, TheMarketsGroupsAreThereWhenTheyAreTold)
{
    const auto feed = std::make_shared<TestFeed>();
    feed->symbols = {MakeStock("2330.TW", "晨曜電")};
    // Only "stocks,chips" leads to a symbol: "empty" has no subgroups and "none" has no members,
    // so both are passed over.
    feed->groups = {
        {{1, "empty", "空", true}, "", {}},
        {{1, "stocks", "类股", true}, "", {}},
        {{1, "none", "无", false}, "stocks", {}},
        {{1, "chips", "半导体", false}, "stocks", {"2330.TW"}},
    };
    RvSetFeed(feed);
    KYSSetUserInfo(LoginValue::Exchanges, "1");
    CListID first;
    Listener window("", heard);
    // Asks during the notify. Until the groups have come first stays empty, and the loop below
    // goes on handling messages.
    window.onHeard = [&] { stocks.SetFirstGroupID(first); };
    LogIn("A1");
    while (first.GetID().empty())
        input::Settle();
    EXPECT_EQ(first, CListID(kListGroup, "stocks,chips"));
    LogOut();
    // The feed is set globally and would otherwise stay for later tests.
    RvSetFeed({});
}

TEST_F(StockMgr, EveryCustomersFolderLiesBelowTheUserFolder)
{
    GetSysParam().savesByAccount = true;
    for (const char* user : {"..", "..\\..\\up", "a/../../up", "C:"}) {
        LogIn(user);
        EXPECT_EQ(Split(GetUserDataFolder(), "\\").size(), 3u) << user;
        EXPECT_FALSE(GetUserFolderName().starts_with('.')) << user;
        LogOut();
    }
}
} // namespace
