#include "RvProxy/RvProxy.h"
#include "RvProxy/testing/TestFeed.h"
#include "base/LoginInfo.h"
#include "core/testing/TestFolder.h"
#include "services/testing/TestServices.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

namespace
{
constexpr const char* kStock = "2330.TW";

// Only some of its servers can be reached.
class ServerFeed : public TestFeed
{
public:
    void Connect(const FeedLogin& login, IFeedReceiver& receiver) override
    {
        tried += login.server + " ";
        if (login.server == reachable || reachable.empty()) TestFeed::Connect(login, receiver);
        else receiver.OnState(FeedState::Failed);
    }

    CString reachable;
    CString tried;
};

// Writes down who hears of the stock's quotes.
class Listener : public CWnd, public IRvObserver
{
public:
    Listener(const char* name, CString& heard) : name_(name), heard_(heard)
    {
        On(WM_RVNOTIFY, &Listener::OnNotice);
        Create({});
    }
    ~Listener() override { DestroyWindow(); }
    void OnNotify(const RvNotify& notify) override { OnNotice(notify); }

    std::function<void()> onHeard;

private:
    int OnNotice(const RvNotify& notify)
    {
        if (notify.code != RvCode::SymbolTick || notify.GetSymbol() != kStock) return 0;
        heard_ += name_;
        if (onHeard) onHeard();
        return 0;
    }

    CString name_;
    CString& heard_;
};

class MarketData : public testing::Test
{
protected:
    MarketData() { feed->symbols = {MakeStock(kStock, "晨曜電")}; }
    ~MarketData() override { RvRemoveQuote(list); }

    void LogInForQuotes()
    {
        services.LogIn(kStock);
        list = RvAddQuote(kStock);
    }
    bool Reaches(ConnectState state) const
    {
        return Await([&] { return front.GetConnectionState() == state; });
    }

    const CTestFolder folder;
    const std::shared_ptr<ServerFeed> feed = std::make_shared<ServerFeed>();
    CTestServices services{feed};
    CTestFront front;
    CMgrKys& login = GetServices()->GetMgrKys();
    CMgrRv& data = GetServices()->GetMgrRv();
    int list = 0;
};

TEST_F(MarketData, ReachesServicesAndThenWindowsInTheirOrder)
{
    CString heard;
    Listener alerts("a", heard);
    Listener others("o", heard);
    Listener first("1", heard);
    Listener second("2", heard);
    Listener third("3", heard);
    data.AddNotifyWnd(first.GetSafeHwnd());
    data.AddNotifyWnd(second.GetSafeHwnd());
    data.AddNotifyWnd(third.GetSafeHwnd());
    EXPECT_FALSE(data.AddNotifyWnd(first.GetSafeHwnd()));
    data.AddObserver(alerts);
    data.AddObserver(others);
    second.onHeard = [&] { data.RemoveNotifyWnd(first.GetSafeHwnd()); };
    LogInForQuotes();
    for (const int price : {58000, 58500}) {
        const std::size_t before = heard.size();
        feed->SetQuote(kStock, {{field::Price, price}});
        ASSERT_TRUE(Await([&] { return heard.size() != before; }));
    }
    EXPECT_EQ(heard, "ao123ao23");
}

struct Servers {
    const char* reachable;
    const char* order; // of the server, once there is data
    const char* tried;
};

TEST_F(MarketData, ComesFromWhicheverServerCanBeReached)
{
    const Servers cases[] = {
        {"north:1", nullptr, "north:1 "},
        {"northweb", nullptr, "north:1 northweb "}, // behind a firewall
        {"", "2", "north:1 south:2 "},
        {"", "", "north:1 south:2 "},
        {"", "9", "north:1 "}, // there is none
    };
    for (const Servers& each : cases) {
        feed->reachable = each.reachable;
        feed->tried.clear();
        services.LogIn();
        if (each.order) {
            feed->GetReceiver().OnState(FeedState::UseOtherServer, each.order);
            ASSERT_TRUE(Await([&] { return feed->tried == each.tried; })) << feed->tried;
            ASSERT_TRUE(Reaches(ConnectState::DataConnected));
        }
        EXPECT_EQ(feed->tried, each.tried);
        EXPECT_EQ(GetLoginInfo().GetDataMode() == DataMode::Http, Find(each.tried, "web") >= 0)
            << "reports go that way too";
        login.Logout();
        EXPECT_EQ(front.GetConnectionState(), ConnectState::LoggedOut);
    }
}

TEST_F(MarketData, NothingArrivesAfterTheEnd)
{
    CString heard;
    Listener window("w", heard);
    data.AddNotifyWnd(window.GetSafeHwnd());
    LogInForQuotes();
    feed->SetQuote(kStock, {{field::Price, 58000}});
    feed->Break();
    input::AwaitMessage(); // on its way
    GetServices()->Term();
    input::Settle();
    EXPECT_EQ(heard, "");
    EXPECT_EQ(front.GetConnectionState(), ConnectState::DataConnected);
}

TEST_F(MarketData, ASecondLoginElsewhereEndsThisOne)
{
    services.LogIn();
    feed->GetReceiver().OnSession(SessionEvent::LoggedInElsewhere);
    ASSERT_TRUE(Reaches(ConnectState::LoggedOut));
    EXPECT_TRUE(feed->GetSubscribed().empty());
}

TEST_F(MarketData, NeverLooksAliveWhenItCannotEvenBeAskedFor)
{
    RvSetFeed({});
    login.SetTypedAddress("1.2.3.4");
    ASSERT_TRUE(login.HandleConn("guest", "any", login));
    ASSERT_TRUE(Reaches(ConnectState::DataLost));
    RvSetFeed(feed);
    data.CheckHealth(GetTickCount() + 60'000);
    EXPECT_TRUE(Reaches(ConnectState::DataConnected));
}

struct Line {
    const char* what;
    std::vector<int> heard; // errors at these seconds, a negative one for good; data after each 0
    int second;
    bool isBad;
};

TEST(DataLine, IsGivenUpOnceItStaysWithoutDataOrBreaksTooOften)
{
    const Line cases[] = {
        {"just opened", {}, 10, false},
        {"silent", {}, 11, true},
        {"refused", {1, 5, 9}, 11, true},
        {"good", {0}, 1000, false},
        {"mended", {0, 20, 0}, 1000, false},
        {"just lost", {0, 20}, 50, false},
        {"lost", {0, 20}, 51, true},
        {"just given up", {0, -20}, 30, false},
        {"given up", {0, -20}, 31, true},
        {"refused again and again", {0, 20, 30, 40, 50}, 51, true},
        {"breaks often", {0, 1, 1, 1, 40, 42, 44, 46, 48, 50, 52, 54, 56, 58, 60, 62, 64, 66, 68, 0}, 68, true},
        {"breaks now and then", {0, 1, 1, 1, 40, 43, 46, 49, 52, 55, 58, 61, 64, 67, 70, 73, 76, 79, 82, 0}, 82, false},
    };
    for (const Line& each : cases) {
        CDataHealth health;
        health.Begin(0);
        for (const int second : each.heard) {
            if (second == 0) health.OnConnected();
            else if (second < 0) health.OnFailed(-second * 1'000);
            else health.OnError(second * 1'000);
        }
        EXPECT_EQ(health.IsBad(each.second * 1'000), each.isBad) << each.what;
    }
}
} // namespace
