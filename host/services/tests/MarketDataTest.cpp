/*
 * Follows market data from a feed inside the test through the services to observers and windows,
 * and checks which server and mode are chosen when lines fail. The fixture sets the feed, builds
 * services and frames, and logs in without a dialog. Since notices are posted, tests wait for a
 * state or a text instead of reading it at once. The last test needs no program: it gives a health
 * record made-up times and asks for its verdict.
 */
#include "RvProxy/RvProxy.h"
#include "RvProxy/testing/TestFeed.h"
#include "base/LoginInfo.h"
#include "core/testing/TestFolder.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "program/Language.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

namespace
{
constexpr const char* kStock = "2330.TW";

// Its customers have two server groups.
std::shared_ptr<COpenDirectory> MakeDirectory()
{
    auto directory = std::make_shared<COpenDirectory>();
    // The login allows exchanges 1 and 3. Push servers get their port when asked for, as
    // "north:1", while the web servers for pull go by their bare names.
    directory->data = {
        .values = {{{LoginValue::Exchanges, ""}, "1,3"}},
        .groups = {{.id = "1", .servers = {.push = "north", .pull = "northweb", .pushPort = 1}},
                   {.id = "2", .servers = {.push = "south", .pull = "southweb", .pushPort = 2}}},
    };
    return directory;
}

// Only some of its servers can be reached.
class ServerFeed : public TestFeed
{
public:
    void Connect(const FeedLogin& login, IFeedReceiver& receiver) override
    {
        // Each try is noted before its outcome, with a blank behind it, so two tries read "north:1
        // south:2 ". An empty reachable lets every server answer.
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
    // Can be registered as a window or as an observer; both ways end in OnNotice, so one text
    // shows the order among them.
    Listener(const char* name, CString& heard) : name_(name), heard_(heard)
    {
        On(WM_RVNOTIFY, &Listener::OnNotice);
        Create({});
    }
    ~Listener() override { DestroyWindow(); }
    void OnNotify(const RvNotify& notify) override { OnNotice(notify); }

    // Runs inside the notice, so a test can change the list of windows while it is being gone
    // through.
    std::function<void()> onHeard;

private:
    int OnNotice(const RvNotify& notify)
    {
        // Connection notices and other symbols are passed over, so each letter stands for one
        // quote of the stock.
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
    void Start(std::shared_ptr<IFeed> source)
    {
        LoadLanguageLibrary(0);
        // The feed has to be in place before the services start and connect to it.
        RvSetFeed(std::move(source));
        services = std::make_unique<CKywMgr>(directory, GuestAccount{});
        frames = std::make_unique<CFrameMgr>(*services);
        ASSERT_TRUE(services->InitPre() && frames->Init());
        // Two main windows, as a state has to show in each of them.
        ASSERT_TRUE(frames->CreateMainFrame() && frames->CreateMainFrame());
    }
    void LogIn(ConnectState until = ConnectState::DataConnected)
    {
        CMgrKys& login = services->GetMgrKys();
        // The typed address makes a server list needless, and with the service as the window its
        // answer comes without a dialog.
        login.SetTypedAddress("1.2.3.4");
        ASSERT_TRUE(login.HandleConn("guest", "any", login));
        Await(until);
    }
    void Await(ConnectState state)
    {
        ASSERT_TRUE(::Await([=, this] { return frames->GetConnectionState() == state; }));
    }
    void AwaitStock()
    {
        // Symbols arrive some time after the line stands, and the quote is asked for only once the
        // stock is known.
        ASSERT_TRUE(::Await([] { return !RvGetSymbolInfos(kStock).empty(); }));
        list = RvAddQuote(kStock);
    }
    void TearDown() override
    {
        // The quote goes back while the services still run. Frames go before the services, to
        // which they hold a reference. The feed and the login info outlive the fixture, so they
        // are reset for the next test.
        RvRemoveQuote(list);
        services->Term();
        frames.reset();
        services.reset();
        RvSetFeed({});
        GetLoginInfo() = {};
    }

    const CTestFolder folder;
    const std::shared_ptr<COpenDirectory> directory = MakeDirectory();
    const std::shared_ptr<ServerFeed> feed = [] {
        auto made = std::make_shared<ServerFeed>();
        made->symbols = {MakeStock(kStock, "晨曜電")};
        return made;
    }();
    std::unique_ptr<CKywMgr> services;
    std::unique_ptr<CFrameMgr> frames;
    int list = 0;
};

TEST_F(MarketData, ReachesServicesAndThenWindowsInTheirOrder)
{
    CString heard;
    Start(feed);
    CMgrRv& data = services->GetMgrRv();
    Listener alerts("a", heard);
    Listener others("o", heard);
    Listener first("1", heard);
    Listener second("2", heard);
    Listener third("3", heard);
    data.AddNotifyWnd(first.GetSafeHwnd());
    data.AddNotifyWnd(second.GetSafeHwnd());
    data.AddNotifyWnd(third.GetSafeHwnd());
    // A window that is in the list already is refused, so it does not hear twice.
    EXPECT_FALSE(data.AddNotifyWnd(first.GetSafeHwnd()));
    data.AddObserver(alerts);
    data.AddObserver(others);
    // The first window is taken out while the notice is on its way through the list; the third
    // must still get it.
    second.onHeard = [&] { data.RemoveNotifyWnd(first.GetSafeHwnd()); };
    LogIn();
    AwaitStock();
    for (const int price : {58000, 58500}) {
        // The next price is set only after the one before was heard, so the two are not merged
        // into one notice.
        const std::size_t before = heard.size();
        feed->SetQuote(kStock, {{field::Price, price}});
        ASSERT_TRUE(::Await([&] { return heard.size() != before; }));
    }
    // The first price reaches both observers, then windows 1, 2 and 3. By the second price window
    // 1 is gone, which leaves "ao23".
    EXPECT_EQ(heard, "ao123ao23");
}

TEST_F(MarketData, ABrokenLineShowsInEveryMainWindowUntilItStandsAgain)
{
    Start(feed);
    LogIn();
    // The title of a connected window is the measure: it must differ while the line is down and be
    // the same again afterwards.
    const CString connected = frames->GetMainFrame(0)->GetWindowText();
    feed->Break();
    Await(ConnectState::DataConnecting);
    for (int frame = 0; frame < 2; ++frame)
        EXPECT_NE(frames->GetMainFrame(frame)->GetWindowText(), connected);
    const auto saysSo = [this](int frame) {
        return frames->GetMainFrame(frame)->GetDlgItem(CLineDownWnd::kID)->IsWindowVisible();
    };
    // Awaited, as the panel may appear a little later than the state changes.
    ASSERT_TRUE(::Await([&] { return saysSo(0) && saysSo(1); }));
    input::SavePicture(*frames->GetMainFrame(0), "data-lost");
    feed->Restore();
    Await(ConnectState::DataConnected);
    for (int frame = 0; frame < 2; ++frame)
        EXPECT_EQ(frames->GetMainFrame(frame)->GetWindowText(), connected);
    EXPECT_FALSE(saysSo(0) || saysSo(1));

    // His pages stay after a logout, with the last prices.
    services->GetMgrKys().Logout();
    // After a logout the same panel shows, though for another reason.
    ASSERT_TRUE(::Await([&] { return saysSo(0) && saysSo(1); }));
    input::SavePicture(*frames->GetMainFrame(0), "logged-out");
    LogIn();
    EXPECT_FALSE(saysSo(0) || saysSo(1));
}

// One case: who answers, what the data server then orders, and the full trail of tries, the blank
// at its end included.
struct Servers {
    const char* reachable;
    const char* order; // of the server, once there is data
    const char* tried;
};

TEST_F(MarketData, ComesFromWhicheverServerCanBeReached)
{
    // Behind a firewall the push to "north:1" fails before anything has connected, so pull is
    // tried at "northweb". An order for "2" names the group, and an empty one means the next,
    // which after the first is also 2. Group "9" does not exist, so nothing new is tried.
    const Servers cases[] = {
        {"north:1", nullptr, "north:1 "},
        {"northweb", nullptr, "north:1 northweb "}, // behind a firewall
        {"", "2", "north:1 south:2 "},
        {"", "", "north:1 south:2 "},
        {"", "9", "north:1 "}, // there is none
    };
    Start(feed);
    for (const Servers& each : cases) {
        feed->reachable = each.reachable;
        feed->tried.clear();
        LogIn();
        // The trail is awaited before the state: the state is still DataConnected from the first
        // server and would prove nothing yet.
        if (each.order) {
            feed->GetReceiver().OnState(FeedState::UseOtherServer, each.order);
            ASSERT_TRUE(::Await([&] { return feed->tried == each.tried; })) << feed->tried;
            Await(ConnectState::DataConnected);
        }
        EXPECT_EQ(feed->tried, each.tried);
        // A "web" in the trail means that the data came by pull, and the login info must then say
        // Http.
        EXPECT_EQ(GetLoginInfo().GetDataMode() == DataMode::Http, Find(each.tried, "web") >= 0)
            << "reports go that way too";
        services->GetMgrKys().Logout();
        EXPECT_EQ(frames->GetConnectionState(), ConnectState::LoggedOut);
    }
}

TEST_F(MarketData, NothingArrivesAfterTheEnd)
{
    CString heard;
    Start(feed);
    Listener window("w", heard);
    services->GetMgrRv().AddNotifyWnd(window.GetSafeHwnd());
    LogIn();
    AwaitStock();
    feed->SetQuote(kStock, {{field::Price, 58000}});
    feed->Break();
    // A message is waiting but has not been handled when the services end; Settle then handles
    // whatever is left.
    input::AwaitMessage(); // on its way
    services->Term();
    input::Settle();
    EXPECT_EQ(heard, "");
    // The break went unheard as well, so the frame still has its last state.
    EXPECT_EQ(frames->GetConnectionState(), ConnectState::DataConnected);
}

TEST_F(MarketData, ASecondLoginElsewhereEndsThisOne)
{
    Start(feed);
    LogIn();
    // The market data service only posts this to the login service, so the end of the login has to
    // be awaited.
    feed->GetReceiver().OnSession(SessionEvent::LoggedInElsewhere);
    Await(ConnectState::LoggedOut);
    // Ending the login closes the line, which takes back what was subscribed.
    EXPECT_TRUE(feed->GetSubscribed().empty());
}

TEST_F(MarketData, NeverLooksAliveWhenItCannotEvenBeAskedFor)
{
    // With no feed at all a connection cannot even be requested, and that must show as lost data,
    // not as connecting.
    Start(nullptr);
    LogIn(ConnectState::DataLost);
    RvSetFeed(feed);
    feed->reachable = "";
    // A time one minute ahead makes the line overdue, so the test need not wait for that.
    services->GetMgrRv().CheckHealth(GetTickCount() + 60'000);
    Await(ConnectState::DataConnected);
}

struct Line {
    const char* what;
    std::vector<int> heard; // errors at these seconds, a negative one for good; data after each 0
    int second;
    bool isBad;
};

// Breaks count by how close they come. Fifteen of them two seconds apart, from 40 to 68, condemn a
// line even though it stands again at the end. The same number three seconds apart, from 40 to 82,
// does not.
TEST(DataLine, IsGivenUpOnceItStaysWithoutDataOrBreaksTooOften)
{
    // The pairs mark the limits. A line without any data is good at 10 s and bad at 11. One lost
    // at 20 is good at 50 and bad at 51, and later errors do not move that limit. One given up at
    // 20 is good at 30 and bad at 31. Connecting again clears both a loss and the wait for data.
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
            // A 0 is no time but the connection itself: {0, 20, 0} connects, breaks at 20 s and
            // connects again.
            if (second == 0) health.OnConnected();
            else if (second < 0) health.OnFailed(-second * 1'000);
            else health.OnError(second * 1'000);
        }
        EXPECT_EQ(health.IsBad(each.second * 1'000), each.isBad) << each.what;
    }
}
} // namespace
