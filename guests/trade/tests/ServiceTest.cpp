// What a brokerage's service configures beyond what the house needs: pages of its own, and a second service.
#include "core/File.h"
#include "core/HttpServer.h"
#include "core/Library.h"
#include "core/testing/TestBrowser.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyUI/HtmlMessage.h"
#include "program/NoticeDialogs.h"
#include "resources/commands/QuickTrade.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/Program.h"
#include "resources/texts/Frame.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"
#include "trade/book/TradeWindows.h"
#include "trade/frame/FrameTrading.h"
#include "trade/frame/MenuHandlers.h"
#include "trade/login/WebTrade.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/TestTrader.h"
#include "trade/views/TradeScreen.h"
#include "trade/views/ViewTrade.h"

#include <filesystem>
#include <fstream>
#include <mutex>

namespace
{
// Notes what it is asked for, with the bodies.
class CNotingServer
{
public:
    explicit CNotingServer(CHttpServer::Security security = CHttpServer::Security::Clear, CString page = "<p>page")
        : page_(std::move(page)), server_([this](const WebRequest& request) { return Note(request); }, 0, security)
    {
    }
    CString GetAddress() const { return server_.GetAddress(); }
    bool AwaitRequest(const CString& part)
    {
        return Await([&] {
            const std::lock_guard guard(lock_);
            return std::ranges::any_of(asked_, [&](const CString& each) { return Find(each, part) >= 0; });
        });
    }

private:
    WebReply Note(const WebRequest& request)
    {
        const std::lock_guard guard(lock_);
        asked_.push_back(request.target + "\n" + request.body);
        WebReply reply{.body = page_};
        reply.headers.Set("Content-Type", "text/html; charset=utf-8");
        return reply;
    }

    const CString page_;
    std::mutex lock_;
    std::vector<CString> asked_;
    CHttpServer server_; // ends first
};

class Service : public testing::Test, public CTestTrader
{
protected:
    Service() : CTestTrader("")
    {
        Frame().SetWindowPlacement({.normal = {0, 0, 1280, 720}});
        Frame().SetForegroundWindow();
        input::Settle();
    }

    CMainFrame& Frame() { return GetProgram().GetFrame(); }
    CFrameTrading& Trading() { return *CFrameTrading::Of(Frame()); }
    // As if it stood in the service's file; before the first login.
    static void Configure(const CString& element)
    {
        DealMgr()->GetConfigObject(kService)->GetSetting("Views").GetParent().AppendCopy(ReadXml(element));
    }
    // Another brokerage, whose service answers as the first one's does.
    void AddService()
    {
        CString file;
        ASSERT_TRUE(ReadFile("Config\\BRUX.xml", file));
        file = Replace(Replace(file, "TSID=\"BRUX\"", "TSID=\"OTHER\""), "示范证券", "另一券商");
        file = Replace(file, "tsPellam", "tsOther"); // each service has a plug-in of its own
        ReplaceFile("Config\\OTHER.xml", file);
        GetProgram().Restart();
        GetProgram().LogIn("2330.TW");
    }
    // With the accounts that he has at the first one.
    void LogInToOther()
    {
        namespace fs = std::filesystem;
        const fs::path folder = GetProgramFolder(), copy = folder / "libtsOther.so";
        fs::copy_file(folder / "libtsPellam.so", copy, fs::copy_options::overwrite_existing);
        CMgrLm& trading = GetServices()->GetMgrLm();
        const int other = trading.FindServiceIndex("OTHER");
        const bool isReady = trading.InitTSObject(other);
        fs::remove(copy);
        ASSERT_TRUE(isReady);
        for (const AccInfo& account : DealMgr()->GetAccounts())
            trading.GetTSObject(other)->AddAccount(account);
        trading.SetTradeConnState(other, TradeState::Ready);
        input::Settle();
    }
    void ChooseService(int place) { Frame().ExecuteCommand({6600 + place}); }
    // The login for the market data names the host.
    void Trust(const CNotingServer& server)
    {
        GetServices()->GetMgrKys().Logout();
        input::Settle();
        GetProgram().GetLoginData().groups.front().servers.html = Split(server.GetAddress(), "/")[2];
        GetProgram().LogIn("2330.TW");
    }
};

TEST_F(Service, ThatTakesOrdersOnAPageShowsItInPlaceOfTheForm)
{
    CNotingServer server;
    Configure(Format(R"(<Extra><Item Key="TradeBar" Text="%sbar"/></Extra>)", server.GetAddress()));
    LogIn("demo");
    ASSERT_TRUE(FindVisible<CWebTradeMsgWnd>(Frame()));
    EXPECT_FALSE(FindVisible<CMiniTradeBase>(Frame()));
    ASSERT_TRUE(QuickOrderFromQuote(Frame(), GetKey("2330.TW"), field::BestBid, QuickOrder::Fill));
    EXPECT_TRUE(server.AwaitRequest("&f=2330&g=B"));
    input::SavePicture(Frame(), "service-web-bar");
}

TEST_F(Service, AViewHasTheFooterThatItIsGiven)
{
    Configure(R"(<Footers><Footer ID="5100" Height="40">本公司提醒您&lt;b&gt;注意风险&lt;/b&gt;</Footer></Footers>)");
    LogIn("demo");
    ASSERT_TRUE(Trading().SelectTradeView(0, 0));
    const auto* const footer = FindVisible<CHtmlMessageWnd>(Frame());
    ASSERT_TRUE(footer);
    EXPECT_GE(Find(footer->GetWindowText(), "注意风险"), 0);
    EXPECT_EQ(footer->GetWindowRect().Height(), 40);
    input::SavePicture(Frame(), "service-footer");
}

TEST_F(Service, ItsMessageAtTheEndComesAlsoWhereAllWindowsCloseAtOnce)
{
    Configure(R"(<HtmlMessages><Message Key="ExitMessage" Width="300" Height="200">明天见</Message></HtmlMessages>)");
    ASSERT_TRUE(GetFrameMgr()->CreateMainFrame());
    const auto closeAll = [] {
        auto& choice = dynamic_cast<CDialog&>(*GetActiveWindow());
        choice.GetDlgItem(dialog::CloseChoice::AllPrograms)->Click();
        choice.GetDlgItem(dialog::CloseChoice::Ok)->Click();
    };
    const auto stay = [] {
        EXPECT_TRUE(dynamic_cast<CExitMessageDlg*>(GetActiveWindow()));
        input::PressKey(VK_ESCAPE);
    };
    input::During({closeAll, stay}, [this] { input::Close(Frame()); });
    EXPECT_FALSE(GetFrameMgr()->IsClosingAll());
}

TEST_F(Service, PagesOfItsMenuLearnWhoHeIsOnATrustedLineAlone)
{
    constexpr const char* kForm = R"(<form name="insert" method="post" action="/sent">
        <input name="_idno"><input name="_passwd" type="password"></form>)";
    CNotingServer server(CHttpServer::Security::Encrypted, kForm);
    Trust(server);
    LogIn("demo");
    const CString address = server.GetAddress();
    const auto open = [this](const char* handler, const CString& page) {
        return RunTradeMenuHandler(Frame(), handler, {page, kService});
    };
    EXPECT_FALSE(open("CMenuPurchaseHandler", Replace(address, "https:", "http:")));
    ASSERT_TRUE(open("CMenuPurchaseHandler", address + "buy"));
    EXPECT_TRUE(server.AwaitRequest("/buy\ntime="));
    EXPECT_TRUE(server.AwaitRequest("&pwd=demo"));
    ASSERT_TRUE(open("CTrustIE", address + "trust"));
    EXPECT_TRUE(server.AwaitRequest("/trust\ntime="));
    ASSERT_TRUE(open("CMenuTSFFormFiller", address + "form"));
    EXPECT_TRUE(server.AwaitRequest("/sent\n_idno=demo&_passwd=demo"));

    const auto countPages = [this] {
        return std::ranges::count(Frame().GetChildren(), CString(text::ApplicationTitle), &CWnd::GetWindowText);
    };
    EXPECT_EQ(countPages(), 3);
    LogOut();
    EXPECT_TRUE(Await([&] { return countPages() == 0; })) << "the next customer would see his pages";
}

TEST_F(Service, ASecondOneIsChosenInTheStatusBar)
{
    AddService();
    LogIn("demo");
    const CommandFace face = Frame().GetCommandFace(cmd::ChooseOrderBar);
    ASSERT_TRUE(face.IsEnabled() && face.text);
    EXPECT_GE(Find(*face.text, "示范证券"), 0);
    input::SavePicture(Frame(), "service-choice");

    ChooseService(1);
    EXPECT_GE(Find(*Frame().GetCommandFace(cmd::ChooseOrderBar).text, "另一券商"), 0);
    EXPECT_FALSE(DealMgr()->IsLoggedIn());
    input::SavePicture(Frame(), "service-other");
    ChooseService(0);
    EXPECT_TRUE(DealMgr()->IsLoggedIn());
    ASSERT_TRUE(QuickOrderFromQuote(Frame(), GetKey("2330.TW"), field::BestBid, QuickOrder::Fill));
    EXPECT_EQ(FindVisible<CMiniTradeBase>(Frame())->GetOrder().TSID, kService);
}

TEST_F(Service, EachOneHasItsOwnWarningBeforeQuickTrading)
{
    AddService();
    LogIn("demo");
    LogInToOther();
    const auto isOpen = [this](int answer) {
        input::During({[answer] { input::PressKey(answer); }}, [this] { Frame().ExecuteCommand(cmd::OpenQuickTrade); });
        return std::ranges::any_of(std::array{0, 1}, [](int slot) {
            const CDialog* const window = CTradeWindows::Get().Find(TradeWindow::QuickTrade4, slot);
            return window && window->IsWindowVisible();
        });
    };
    ASSERT_TRUE(isOpen(VK_RETURN));
    input::Close(*CTradeWindows::Get().Find(TradeWindow::QuickTrade4));
    ChooseService(1);
    ASSERT_TRUE(DealMgr()->IsLoggedIn());
    EXPECT_FALSE(isOpen(VK_ESCAPE));
}

TEST_F(Service, ItsOwnHomeComesFirstAndItsPageIsAClickAway)
{
    CTestBrowser browser;
    Configure(R"(<GroupDoc Description="我的首页" ViewCount="2">
        <View-0 Class="CViewBruxQueryOrder" Description="今日委托"/>
        <View-1 Class="CViewBruxQueryMatch" Description="今日成交"/></GroupDoc>)");
    LogIn("demo");
    CXTPDockingPane& pane = Trading().GetTradePaneManager().GetTradePane();
    input::Click(pane, pane.GetButtonRect(cmd::ServiceInfo).CenterPoint());
    const CString page = browser.AwaitAddress();
    EXPECT_GE(Find(CHttpClient().Send({.address = page}).body, "关於本公司"), 0) << page;
    input::SavePicture(Frame(), "service-about");

    ASSERT_TRUE(Frame().GetWorkspaces().SwitchWorkspace(kTradeSlot));
    auto* const screen = FindVisible<CVazView>(Frame());
    ASSERT_TRUE(screen);
    EXPECT_EQ(screen->GetCurrentGroup(), kHomeID - kFirstGroupID);
    input::SavePicture(Frame(), "service-home");
}

TEST_F(Service, TheTradeScreenTurnsToTheOrderThatWasSentAndTheBarKeepsTheKeyboard)
{
    LogIn("demo");
    ASSERT_TRUE(Trading().ShowViewOf(Lm_DEAL::Stock, ViewKind::Match));
    CVazViewWnd& views = FindVisible<CVazView>(Frame())->GetViews();
    const int fills = views.GetTabControl()->GetSelectedView();
    CTradeBar& bar = *Trading().GetVisibleTradeBar();
    ASSERT_TRUE(bar.SetOrder(MakeOrder("2330.TW", Lm_BS::Buy, 1000)));
    LeadToTradeBar(bar, CMiniTradeBase::Volume);
    OrderUnasked();
    input::PressKey(VK_RETURN);
    ASSERT_TRUE(Await([&] { return QueryOrders(AccountKind::Securities).size() == 1; }));
    EXPECT_NE(views.GetTabControl()->GetSelectedView(), fills);
    EXPECT_TRUE(GetFocus() && GetFocus()->GetParent() == bar.GetActiveTradeDlg());
}

TEST_F(Service, ItsCompanionProgramLearnsOfEachOrderThatWasSent)
{
    namespace fs = std::filesystem;
    const fs::path program = GetProgramFolder() + "/companion-of-test", heard = program.string() + ".heard";
    std::ofstream(program) << "#!/bin/sh\necho \"$@\" > '" << heard.string() << "'\n";
    fs::permissions(program, fs::perms::owner_all);
    DealMgr()->GetConfigObject(kService)->GetSetting("Companion").SetAttribute("Program", "companion-of-test");
    LogIn("demo");
    OrderUnasked();
    EXPECT_TRUE(Trading().OnTradeMessage(OrderWish::Send, MakeOrder("2330.TW", Lm_BS::Buy, 1000)));
    std::string words;
    EXPECT_TRUE(Await([&] { return static_cast<bool>(std::getline(std::ifstream(heard), words)); }));
    EXPECT_EQ(words, "Q:BRUX:0:0::1");
    fs::remove(program);
    fs::remove(heard);
}
} // namespace
