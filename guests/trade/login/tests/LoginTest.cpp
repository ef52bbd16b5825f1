#include "resources/dialogs/Login.h"
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/LmProxy.h"
#include "LmProxy2/LocalServer.h"
#include "LmProxy2/Plugins.h"
#include "LmProxy2/border/CAPlugin.h"
#include "base/AppSettings.h"
#include "base/UserFolders.h"
#include "brokerage/Hours.h"
#include "core/File.h"
#include "core/Http.h"
#include "core/HttpServer.h"
#include "core/testing/AnswerServer.h"
#include "core/testing/TestBrowser.h"
#include "directory/HouseDirectory.h"
#include "exchange/HouseFeed.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderForm.h"
#include "kyTrade/OrderUtil.h"
#include "menus/MainMenus.h"
#include "program/Customer.h"
#include "program/MiniMode.h"
#include "program/NoticeDialogs.h"
#include "program/ProgramPart.h"
#include "program/TradingWnd.h"
#include "program/WebSession.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Notices.h"
#include "resources/commands/TradeLogin.h"
#include "resources/commands/Trading.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/dialogs/TradeLogin.h"
#include "resources/edition/Edition.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "services/ServiceUIDStore.h"
#include "symbols/StockMgr.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "trade/book/TradeWindows.h"
#include "trade/buckets/ViewTradeM.h"
#include "trade/frame/FrameTrading.h"
#include "trade/login/Certificates.h"
#include "trade/login/LoginChecks.h"
#include "trade/login/LoginDialogs.h"
#include "trade/login/MgrLm2.h"
#include "trade/login/WebTrade.h"
#include "trade/mini/MiniTradeDlg.h"
#include "trade/notices/ActReportWnd.h"
#include "trade/notices/ReportDialogs.h"
#include "trade/notices/ReportTexts.h"
#include "trade/notices/TradeStatus.h"
#include "trade/notices/UnreadReports.h"
#include "trade/settings/TradeSettingSheet.h"
#include "trade/testing/FindVisible.h"
#include "trade/testing/SlowAnswers.h"
#include "trade/testing/TestTrader.h"
#include "trade/touch/TaskMgr.h"
#include "ui/Lists.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/Popup.h"
#include "ui/ReportControl.h"
#include "ui/Topmost.h"
#include "web/html/KycWebDlg.h"

#include <atomic>
#include <deque>
#include <mutex>

namespace
{
constexpr int kOk = 1, kCancel = 2, kYes = 6, kNo = 7;

bool Has(const CString& text, const CString& part) { return text.find(part) != CString::npos; }

CString ReadAll(const CWnd& window)
{
    CString all = window.GetWindowText();
    if (const auto* const list = dynamic_cast<const CListCtrl*>(&window))
        for (int row = 0; row < list->GetItemCount(); ++row)
            all +=
                Format("\n%s %s %s", list->GetItemText(row, 0), list->GetItemText(row, 1), list->GetItemText(row, 2));
    if (const auto* const report = dynamic_cast<const CXTPReportControl*>(&window))
        for (const auto& row : report->GetRecords().GetAll())
            for (int column = 0; column < row->GetItemCount(); ++column)
                all += (column == 0 ? "\n" : " ") + row->GetItem(column)->GetCaption();
    for (const CWnd* const child : window.GetChildren())
        all += "\n" + ReadAll(*child);
    return all;
}

// Answers the dialogs that come, each as soon as it shows what he expects. Any other is a fault.
class CCustomer : public CWnd
{
public:
    struct Answer {
        CString seen;
        int button = kOk;
        std::vector<std::pair<int, CString>> typed;
        std::function<void()> before; // what he does elsewhere first
    };

    CCustomer()
    {
        Create({});
        clock_.Start(10);
    }
    ~CCustomer() override { DestroyWindow(); }

    void Expect(Answer answer) { answers_.push_back(std::move(answer)); }
    bool AwaitAll() const
    {
        return Await([this] { return answers_.empty() && !GetFrameMgr()->ShowWaitingDialog(); });
    }

private:
    static bool IsLoading(CDialog& dialog)
    {
        auto* const signing = dynamic_cast<KycWebDlg*>(&dialog);
        return signing && !signing->GetWebWnd().IsComplete() && signing->GetWebWnd().GetFaultText().empty();
    }

    // A dialog that nobody can answer is a fault too: the program would wait for ever.
    void Look()
    {
        constexpr int kPatience = 12'000; // two minutes: a busy machine takes long to show a web page
        const CMainFrame* const frame = GetFrameMgr() ? GetFrameMgr()->GetMainFrame(0) : nullptr;
        if (!frame || frame->IsWindowEnabled()) return; // or the program has ended
        auto* const dialog = dynamic_cast<CDialog*>(GetActiveWindow());
        const bool isReady = dialog && dialog->IsWindowEnabled() && !IsLoading(*dialog);
        if (!isReady || answers_.empty() || !Has(ReadAll(*dialog), answers_.front().seen)) {
            if (++looks_ < kPatience) return;
            ADD_FAILURE() << "unexpected: " << (dialog ? ReadAll(*dialog) : "no dialog is in front");
            answers_.clear();
            if (dialog) dialog->EndDialog(DialogResult::Cancel);
            else GetFrameMgr()->ShowWaitingDialog();
            return;
        }
        const Answer answer = answers_.front();
        answers_.pop_front();
        looks_ = 0;
        const CString test = testing::UnitTest::GetInstance()->current_test_info()->name();
        input::SavePicture(*dialog, Format("trade-login-%s-%d", Left(test, 16), ++pictures_));
        if (answer.before) answer.before();
        for (const auto& [id, text] : answer.typed)
            dialog->CWnd::GetDlgItem(id)->SetWindowText(text);
        PostMessage(dialog->GetSafeHwnd(), WM_COMMAND({answer.button}));
    }

    std::deque<Answer> answers_;
    int looks_ = 0;
    int pictures_ = 0;
    CTimer clock_{this, &CCustomer::Look};
};

class TradeLogin : public testing::Test
{
protected:
    TradeLogin() { LogOut(); }
    ~TradeLogin() override
    {
        LogOut();
        GetAppSettings().isTradeLogin = false;
    }

    static void Do(CommandId command) { EXPECT_TRUE(GetFrameMgr()->ExecuteCommand(command)) << command.value; }
    static CCustomer::Answer Name(const CString& seen, const CString& user, const CString& password = "demo")
    {
        return {seen, kOk, {{dialog::Login::Account.value, user}, {dialog::Login::Password.value, password}}};
    }

    void LogIn(const CString& user, std::vector<CCustomer::Answer> then = {}, const CString& password = "demo")
    {
        GetLoginInfo().Load(GetUserSettings("OfANewCustomer"));
        GetLoginInfo().reportWarnings &= ~kWarningsFade;
        customer_.Expect(Name("自动登入", user, password));
        for (const CCustomer::Answer& answer : then)
            customer_.Expect(answer);
        const house::Time now = house::Now(); // else the program begins with the machine's day
        trader_.GetProgram().GetDirectory().data.values[{LoginValue::ServerTime, ""}] =
            Format("%08d-%06d", now.date, now.Clock());
        Do(cmd::Login);
        ASSERT_TRUE(Await([] { return !GetMgrLm2()->IsLoggingIn() && HasQuotes(); }));
        ASSERT_TRUE(customer_.AwaitAll()) << user;
    }

    void LogOut()
    {
        GetServices()->GetMgrKys().Logout();
        input::Settle();
    }

    static bool HasQuotes() { return GetFrameMgr()->GetConnectionState() == ConnectState::DataConnected; }
    static const StatusPane& GetPane(int id) { return *GetFrameMgr()->GetMainFrame(0)->GetStatusBar().FindPane(id); }
    static CString GetTitle() { return GetFrameMgr()->GetMainFrame(0)->GetWindowText(); }
    // All their lines: each market has its own.
    static bool AwaitReports(bool areConnected)
    {
        return Await([areConnected] {
            const StatusPane& pane = GetPane(statuspane::Reports);
            return pane.isDisabled != areConnected && Has(pane.toolTip, "连线中") != areConnected;
        });
    }

    // The titles of the reports that are shown, the oldest first.
    static std::vector<CString> GetReports()
    {
        constexpr int kTitle = 6701;
        std::vector<CString> titles;
        for (const CPopup* const popup : CPopup::GetShown())
            for (const PopupItem& item : popup->GetItems())
                if (item.id == kTitle && !popup->IsClosing()) titles.push_back(item.text);
        return titles;
    }

    static void ExpectReports(const std::vector<CString>& titles)
    {
        EXPECT_TRUE(Await([&titles] { return GetReports().size() >= titles.size(); }));
        EXPECT_EQ(GetReports(), titles);
    }

    static CString ReadItems(const CPopup& popup)
    {
        CString all;
        for (const PopupItem& item : popup.GetItems())
            all += item.text + "\n";
        return all;
    }

    static void CloseReports()
    {
        for (CPopup* const popup : CPopup::GetShown())
            popup->Close();
    }

    static CString ReadNotices()
    {
        CString all;
        for (const CPopup* const popup : CPopup::GetShown())
            all += ReadAll(*popup);
        return all;
    }

    // As if it stood in the service's file; before the first login.
    static void Configure(const CString& element)
    {
        DealMgr()->GetConfigObject(CTestTrader::kService)->GetSetting("Views").GetParent().AppendCopy(ReadXml(element));
    }

    void AddSecondUser()
    {
        customer_.Expect({"使用中", dialog::TradingUsers::Add.value});
        customer_.Expect(Name("身分证字号", "second"));
        customer_.Expect({"second 第二客户 已登入"});
        Do(cmd::TradingUsers);
    }

    void ArmTouchOrder()
    {
        COrder order = trader_.MakeOrder("2330.TW", Lm_BS::Buy, 1'000);
        order.UserPrice = order.Price;
        EXPECT_TRUE(CTaskMgr::Get().AddTask(order, {.symbol = trader_.GetKey("2330.TW").GetID()}));
    }

    // The quote for which its limits wait does not come, so its order stays in the program for a while.
    void TouchOneThatCannotLeaveYet()
    {
        EXPECT_TRUE(Await(house::HasToldAll)); // its table would take the symbol away again
        FeedSymbol silent = *CMarket::Get().GetFacts("2330.TW");
        silent.id = "2399.TW";
        CMarket::Get().OnSymbol(silent);
        DealMgr()->GetTradeSetting().m_SafeSetting = {.stockLimits = CTradeSafeSetting::NotFarAbove};
        COrder order = trader_.MakeOrder("2330.TW", Lm_BS::Buy, 1'000);
        order.UserPrice = order.Price;
        order.ProdID = silent.id;
        EXPECT_TRUE(CTaskMgr::Get().AddTask(order, {.symbol = "2330.TW"}));
        PassTime(60);
        EXPECT_TRUE(Await([&] { return StockMgr()->GetStockKeyRefCount(silent.id) > 0; }));
    }

    static void PassTime(int seconds)
    {
        house::Time now = house::Now();
        now.millisecond += seconds * 1'000;
        house::SetClock(now, 0);
    }

    // From now on each login needs the password that the brokerage knows too.
    static void UseHouseDirectory() { KYSInit(house::MakeDirectory(), "test"); }
    // As with a new key for market data: the program does it by itself.
    void RenewLogin()
    {
        GetServices()->GetMgrKys().DoReLogin();
        EXPECT_TRUE(Await([] { return GetFrameMgr()->GetConnectionState() != ConnectState::LoggingIn; }));
        EXPECT_TRUE(KYSIsLogin());
    }
    void ChangeOnPage(const CString& old, const CString& password)
    {
        const HttpReply reply = CHttpClient().Send(
            {.address = browser_.AwaitAddress(), .body = Format("old=%s&new=%s", old, password), .post = true});
        ASSERT_TRUE(Has(reply.body, "密码已更改")) << reply.body;
    }

    void SendOn(const COrder& order, AUTH_OPTION option = AUTH_OPTION::New) // he does not wait for the answer
    {
        const SendWay way{.owner = &trader_.GetFrame(), .confirm = SendWay::Confirm::Never, .goesOn = true};
        EXPECT_TRUE(DealMgr()->SendOrder({std::make_shared<COrder>(order)}, option, way));
    }

    // It is answered once he has left, and whoever has come since hears nothing of it.
    void AnswerWhileHeIsAway(const COrder& order, const std::function<void()>& come,
                             AUTH_OPTION option = AUTH_OPTION::New)
    {
        CSlowAnswers answers;
        answers.HoldBack();
        SendOn(order, option);
        LogOut();
        come();
        answers.Release();
        EXPECT_TRUE(Await([] { return DealMgr()->GetUnanswered() == 0; }));
        input::Settle();
        EXPECT_TRUE(GetOpenDialogs().empty());
        EXPECT_TRUE(GetReports().empty());
    }
    void FailWhileHeIsAway(const std::function<void()>& come)
    {
        AnswerWhileHeIsAway(trader_.MakeOrder("2317.TW", Lm_BS::Sell, 400'000), come);
    }

    COrder Rest()
    {
        COrder order = trader_.MakeOrder("2330.TW", Lm_BS::Buy, 2'000);
        EXPECT_EQ(CTestTrader::Send(order).accepted, 1) << order.ErrMsg;
        return order;
    }

    CTestBrowser browser_;
    CTestTrader trader_{""};
    CCustomer customer_;
};

TEST_F(TradeLogin, TheOneLoginOpensTheTradingAndEachEventOfAnOrderIsToldOnce)
{
    LogIn("demo");
    ASSERT_TRUE(DealMgr()->IsLoggedIn() && AwaitReports(true));
    EXPECT_EQ(GetPane(statuspane::Trading).toolTip, "示范证券-已登入");
    EXPECT_TRUE(Await([] { return Has(KYSGetTSAccounts(CTestTrader::kService).at(0).symbols, "2330.TW"); }));
    const auto isListed = [] {
        CString held;
        return GetStockMgr()->GetSymbolListMgr()->GetSymbolListIDs(kListHoldings, "ALLMYSTOCKLISTS", held) &&
               Has(held, "2330.TW");
    };
    EXPECT_TRUE(Await(isListed));

    COrder resting = Rest();
    ExpectReports({"委托成功"});
    COrder filled = trader_.MakeOrder("2330.TW", Lm_BS::Sell, 1'000, trader_.GetRestingPrice("2330.TW", Lm_BS::Buy));
    CTestTrader::Send(filled);
    ExpectReports({"委托成功", "委托成功", "完全成交"});
    COrder refused = trader_.MakeOrder("2317.TW", Lm_BS::Sell, 400'000);
    CTestTrader::Send(refused);
    ExpectReports({"委托成功", "委托成功", "完全成交", "委托失败"});

    input::PictureSheet sheet;
    for (const CPopup* const popup : CPopup::GetShown())
        sheet.Add(*popup);
    sheet.Save("trade-reports");
    input::SavePicture(GetFrameMgr()->GetMainFrame(0)->GetStatusBar(), "trade-status");
    LogOut();
    EXPECT_TRUE(Await([&] { return !isListed(); }));
}

TEST_F(TradeLogin, ABrokenReportLineLooksBrokenAndLosesNothing)
{
    LogIn("demo");
    Rest();
    ExpectReports({"委托成功"});
    trader_.GetBrokerage().BreakReports(600'000);
    ASSERT_TRUE(AwaitReports(false));
    EXPECT_TRUE(Has(ReadNotices(), "中断"));
    EXPECT_TRUE(Has(GetTitle(), "[主动回报 : 连线中"));
    Rest();
    EXPECT_EQ(GetReports().size(), 1U);
    trader_.GetBrokerage().BreakReports(0);
    ASSERT_TRUE(AwaitReports(true));
    EXPECT_TRUE(Has(GetTitle(), "[主动回报 : 已连线]"));
    const std::vector<CCommLogEntry> log = CCommLog(Connection::Reports).Load();
    ASSERT_GE(log.size(), 2U);
    EXPECT_TRUE(Has(log[log.size() - 2].text, "连线中") && Has(log.back().text, "已连线"));
    ExpectReports({"委托成功", "委托成功"});
}

// Counts how often all lists are told to ask the server.
struct CList : CWnd {
    CList()
    {
        On(WM_REFRESHQUERY, &CList::OnRefreshQuery);
        Create({});
        StockMgr()->AddNotifyWnd(GetSafeHwnd());
    }
    ~CList() override { DestroyWindow(); }
    void OnRefreshQuery(HWND, AccountKind) { ++asked; }
    int asked = 0;
};

TEST_F(TradeLogin, ListsAreAskedForAgainOnceTheServerAnswersAgain)
{
    LogIn("demo");
    CList list;
    CTradeSvcKyw2& data = GetMgrLm2()->GetTradeData(0);
    for (const bool answers : {false, true}) {
        trader_.GetBrokerage().Lose(answers ? house::Loss::None : house::Loss::Everything);
        if (!answers) data.WakeTradeData(); // that it is back is noticed without
        ASSERT_TRUE(Await([&] { return data.IsAnswering() == answers; }));
        input::Settle();
        EXPECT_EQ(list.asked > 0, answers);
    }

    // A list that had no answer is asked again also when nobody else has missed the server.
    ITSObject& service = *DealMgr()->GetTSObject();
    CRequestWnd question;
    ASSERT_TRUE(question.Create(list));
    const std::pair<std::function<void()>, std::function<void()>> kFaults[] = {
        {[&] { service.GetPlugin().SetServers("http://127.0.0.1:1/", "", "", ""); },
         [&] { ASSERT_TRUE(service.GetPlugin().Init(trader_.GetBrokerage().Start())); }},
        {[&] { trader_.GetBrokerage().Lose(house::Loss::Everything); },
         [&] { trader_.GetBrokerage().Lose(house::Loss::None); }},
    };
    for (const auto& [breakLine, mend] : kFaults) {
        breakLine();
        list.asked = 0;
        question.Ask(LmpRequest_QueryAll(service, AccountKind::Securities), 60, [&](const ResultPtr&) { mend(); });
        EXPECT_TRUE(Await([&list] { return list.asked > 0; }));
    }
    question.DestroyWindow();
}

TEST_F(TradeLogin, WhatFollowsAClockSetBackBehindHisLoginIsToldToo)
{
    const CString accepted = "委托成功";
    const auto setClock = [](int hour) { house::SetClock({CTestTrader::kNow.date, hour * 3'600'000}, 0); };
    setClock(11);
    LogIn("demo");
    Rest();
    ExpectReports({accepted});
    setClock(10);
    Rest();
    ExpectReports({accepted, accepted});
}

TEST_F(TradeLogin, AReportThatHadComeButWasNotToldAtHisLogoutIsToldOnceHeIsBack)
{
    LogIn("demo");
    {
        const CSlowAnswers lists(CSlowAnswers::To::Questions);
        Rest();
        EXPECT_TRUE(Await([&lists] { return lists.IsAnyWaiting(); }));
        EXPECT_TRUE(GetReports().empty());
        LogOut();
    }
    LogIn("second");
    EXPECT_TRUE(GetReports().empty());
    LogOut();
    house::SetClock({CTestTrader::kNow.date, 11 * 3'600'000}, 0);
    LogIn("demo");
    ExpectReports({"委托成功"});
    EXPECT_TRUE(Has(ReadItems(*CPopup::GetShown().back()), "先前的委托回报"));
}

TEST_F(TradeLogin, HisGreetingAndNoticeGoWithHim)
{
    const CWnd& frame = trader_.GetFrame();
    LogIn("birthday");
    ASSERT_TRUE(Await([&frame] { return Has(ReadAll(frame), "寿星") && Has(ReadAll(frame), "自动展期"); }));
    for (const CWnd* const notice : frame.GetChildren())
        if (dynamic_cast<const CDialog*>(notice) && notice->IsWindowVisible())
            input::SavePicture(*notice, Has(ReadAll(*notice), "自动展期") ? "trade-certificate" : "trade-birthday");
    LogOut();
    EXPECT_FALSE(Has(ReadAll(frame), "寿星") || Has(ReadAll(frame), "自动展期"));
}

TEST_F(TradeLogin, DelayedQuotesAndTheStartMessageAreToldWithTheLogin)
{
    Configure(R"(<HtmlMessages><Message Key="StartMessage" Url="http://127.0.0.1:1/" Width="420" Height="260">)"
              "今晚系统维护</Message></HtmlMessages>");
    trader_.GetProgram().GetLoginData().rights[RightsKind::Exchanges] = {
        {.id = "1", .valid = true},
        {.id = "1", .valid = true, .exchangeTitle = "延迟20分钟"},
        {.id = "9", .valid = true, .substitute = "99"}};
    LogIn("demo", {{"台股 延迟20分钟 \n深股 延迟报价"}});
    const CStartMessageDlg* message = nullptr;
    ASSERT_TRUE(Await([&] {
        for (const CWnd* const owned : trader_.GetFrame().GetChildren())
            if (!message) message = dynamic_cast<const CStartMessageDlg*>(owned);
        return message != nullptr;
    }));
    EXPECT_TRUE(Has(ReadAll(*message), "今晚系统维护"));
    input::SavePicture(*message, "trade-start-message");
}

TEST_F(TradeLogin, AMenuItemThatNeedsARightComesAndGoesWithHisAccounts)
{
    const auto isOffered = [] {
        const CMenu::Items tops = GetFrameMgr()->GetMainFrame(0)->GetMenus().GetTopMenus();
        return std::ranges::any_of(tops, [](const CMenu::Item& top) {
            return std::ranges::count(top.popup->GetItems(), "资券配额", &CMenu::Item::caption) > 0;
        });
    };
    ReplaceFile(CString(kEdition.configuration), R"(<Configuration><TopMenu><Menu ID="0" name="Own">
        <MenuItem Text="资券配额" Url="command://sz_Map_SysColor2"/></Menu></TopMenu></Configuration>)");
    GetFrameMgr()->GetMainFrame(0)->GetMenus().Reload();
    LogIn("demo");
    EXPECT_TRUE(isOffered());
    customer_.Expect({"确定登出", kYes});
    Do({cmd::DisconnectService.first});
    EXPECT_FALSE(isOffered());
}

TEST_F(TradeLogin, AServiceThatCannotStartIsNamedAndTriedAgain)
{
    LmSetLocalServer({});
    CTradeInitDlg setup(&trader_.GetFrame(), GetServices()->GetMgrLm());
    ASSERT_FALSE(setup.InitAll());
    customer_.Expect({"示范证券", dialog::TradingSetup::Retry.value});
    customer_.Expect({"示范证券", dialog::TradingSetup::CloseProgram.value});
    EXPECT_EQ(setup.DoModal(), DialogResult::Cancel);
}

TEST_F(TradeLogin, ThePagesOfAServiceFollowTheLogin)
{
    std::atomic<bool> hasOrder = false;
    const CHttpServer server([&hasOrder](const WebRequest& request) {
        if (request.target.starts_with("/bar?a=demo&") && Has(request.target, "&f=2330&g=B")) hasOrder = true;
        return WebReply{.body = "<p>order</p>"};
    });
    Configure(Format(R"(<Extra><Item Key="TradeBar" Text="%sbar"/></Extra>)", server.GetAddress()));
    CWebTradeMsgWnd bar;
    ASSERT_TRUE(bar.Create({.parent = &trader_.GetFrame(), .rect = {0, 0, 400, 120}, .style = WS_POPUP | WS_VISIBLE}));
    EXPECT_TRUE(Has(ReadAll(bar), "登入"));
    input::SavePicture(bar, "trade-web-bar");
    LogIn("demo");
    bar.LoadWebOrderPage({.ProdID = "2330.TW", .BS = Lm_BS::Buy, .Price = 100});
    EXPECT_TRUE(Await([&hasOrder] { return hasOrder.load(); }));
    LogOut();
    EXPECT_TRUE(Has(ReadAll(bar), "登入"));
    bar.DestroyWindow();
}

TEST_F(TradeLogin, ItsDialogEndsWithTheLoginToTheProgram)
{
    LogIn("demo");
    std::vector<CDialog*> left;
    const auto look = [&left] {
        left = GetOpenDialogs();
        for (CDialog* const dialog : left)
            dialog->EndDialog(DialogResult::Cancel);
    };
    input::During({[this] { LogOut(); }, look}, [] { Do(cmd::LoginOtherAccount); });
    EXPECT_TRUE(left.empty());
}

TEST_F(TradeLogin, AnotherAccountMustBeHisOwn)
{
    LogIn("demo");
    customer_.Expect(Name("身分证字号", "second"));
    customer_.Expect(Name("相同身分证", "demo"));
    Do(cmd::LoginOtherAccount);
    customer_.Expect({"复委托"});
    Do(cmd::DefaultAccounts);
    EXPECT_EQ(DealMgr()->GetLastAccount(AccountKind::Securities)->tradeID, "9A01-0000001");
    Rest();
    ExpectReports({"委托成功"});

    std::vector<CString> enabled;
    GetMgrLm2()->GetWebFunctions().QueryWTradeInfo([&enabled](const std::vector<CString>& all) { enabled = all; });
    ASSERT_TRUE(Await([&enabled] { return !enabled.empty(); }));
    EXPECT_EQ(enabled, (std::vector<CString>{"demo_1", "demo_2"}));
}

TEST_F(TradeLogin, HisUsualAccountStaysWhicheverHeTradesWith)
{
    LogIn("demo");
    constexpr AccountKind kMarket = AccountKind::Securities;
    const AccInfo usual{.kind = kMarket, .tradeID = "9A01-0000099"}, first = trader_.GetAccount(kMarket);
    DealMgr()->GetTSObject()->AddAccount(usual);
    const auto choose = [] {
        dynamic_cast<CDialog&>(*GetActiveWindow()).GetDlgItem(dialog::DefaultAccounts::Stocks)->SetCurSel(1);
    };
    customer_.Expect({.seen = "复委托", .before = choose});
    Do(cmd::DefaultAccounts);
    DealMgr()->SetLastAccount(kMarket, first.tradeID);
    customer_.Expect({"复委托"}); // for another market
    Do(cmd::DefaultAccounts);
    EXPECT_EQ(trader_.GetAccount(kMarket).tradeID, usual.tradeID);
}

TEST_F(TradeLogin, TheAccountThatHeHasChosenLastIsHisAgainBehindAnotherCustomer)
{
    constexpr AccountKind kMarket = AccountKind::Securities;
    const AccInfo chosen{.kind = kMarket, .tradeID = "9A01-0000099"};
    const auto getLast = [&](const char* customer) {
        LogIn(customer);
        DealMgr()->GetTSObject()->AddAccount(chosen); // both may order for it
        return trader_.GetAccount(kMarket).tradeID;
    };
    EXPECT_NE(getLast("demo"), chosen.tradeID);
    DealMgr()->SetLastAccount(kMarket, chosen.tradeID);
    LogOut();
    EXPECT_NE(getLast("second"), chosen.tradeID);
    LogOut();
    EXPECT_EQ(getLast("demo"), chosen.tradeID);
}

TEST_F(TradeLogin, TheNextTradingDayBeginsAtItsMomentWithoutAWordOfTheServer)
{
    const auto getDates = [] {
        KYS_TDATE day;
        KYSGetTDate(CTestTrader::kService, 0, day);
        return std::pair{day.date.GetDate(), day.lastDate.GetDate()};
    };
    const house::Time end = brokerage::GetDayEnd(brokerage::Venue::Taiwan, CTestTrader::kNow.date);
    house::SetClock({end.date, end.millisecond - 1'000}, 0);
    LogIn("demo");
    input::Settle();
    const CList list;
    EXPECT_TRUE(Await([&] { return getDates() == std::pair{20261229, 20261228}; })) << getDates().first;
    GetMgrLm2()->GetTradeData(0).WakeTradeData();
    EXPECT_TRUE(Await([&] { return list.asked > 0; })) << "the orders of the day before are still shown";
}

// His computer has slept over the moment.
TEST_F(TradeLogin, ADayThatTheServerTellsFirstMakesTheListsOld)
{
    LogIn("demo");
    input::Settle();
    const CList list;
    house::SetClock({CTestTrader::kNow.date + 1, CTestTrader::kNow.millisecond}, 0);
    GetMgrLm2()->GetTradeData(0).WakeTradeData();
    EXPECT_TRUE(Await([&] { return list.asked > 0; })) << "the orders of the day before are still shown";
}

TEST_F(TradeLogin, ATokenOfTheBrokeragesPageLogsInWithoutTyping)
{
    GetAppSettings().isTradeLogin = true;
    GetLoginInfo().isWebLogin = true;
    GetLoginInfo().webUserID = "second";
    GetLoginInfo().webToken = "demo";
    Do(cmd::Login);
    ASSERT_TRUE(Await([] { return HasQuotes() && DealMgr()->IsLoggedIn(); }));
    EXPECT_EQ(trader_.GetAccount(AccountKind::Securities).tradeID, "9A01-0000002");
}

TEST_F(TradeLogin, EachCustomerIsToldWhatConcernsHim)
{
    const std::pair<const char*, std::vector<CCustomer::Answer>> kCourses[] = {
        {"notice", {{"系统维护"}}},
        {"poor", {{"9A01-0000003 请洽营业员"}}},
        {"remind", {{"很久没有更改", kCancel}}},
        {"certlost", {{"没有凭证", kNo}}},
        {"certending", {{"凭证即将过期", kNo}}},
        {"certended", {{"凭证已过期", kNo}}},
        {"agreement", {{"线上签署通知"}, {"风险预告书", kNo}, {"复委托同意书", kCancel}, {"500,000"}}},
        {"agreement", {{"线上签署通知", dialog::SignTrust::Sign.value}}},
    };
    for (const auto& [user, answers] : kCourses) {
        LogIn(user, answers);
        EXPECT_TRUE(DealMgr()->IsLoggedIn()) << user;
        LogOut();
    }
    EXPECT_TRUE(Has(browser_.AwaitAddress(), "eSignCenterTrust"));
}

TEST_F(TradeLogin, WhoMustSignForForeignDataIsLedToThePage)
{
    std::mutex lock;
    std::vector<CString> signers;
    const auto note = [&](const WebRequest& request) {
        const std::lock_guard locked(lock);
        if (const CString* const user = request.headers.Find("X-ZT-UID")) signers.push_back(MakeLower(*user));
        return WebReply{.body = "<p>sign here"};
    };
    const CHttpServer server(note, 0, CHttpServer::Security::Encrypted);
    LoginData& login = trader_.GetProgram().GetLoginData();
    login.groups.front().servers.html = Split(server.GetAddress(), "/")[2];
    login.userValues["Kyc_TrustLoginSign"] = server.GetAddress();
    LogIn("demo");
    const CCustomer::Answer leave{"重试", kCancel}; // only a dialog with a web page has that button
    customer_.Expect(leave);
    Do({9634});
    ASSERT_TRUE(customer_.AwaitAll());
    LogOut();

    login.rights[RightsKind::Exchanges].push_back({.id = "12", .usRealTimeSign = "y"});
    LogIn("demo", {leave});
    const std::lock_guard locked(lock);
    EXPECT_EQ(signers, (std::vector<CString>{"demo", "demo"}));
}

TEST_F(TradeLogin, TheWarningLeadsToANewCertificateWithWhichHeTrades)
{
    const std::pair<const char*, CCustomer::Answer> kCourses[] = {{"certended", {"凭证已过期", kYes}},
                                                                  {"certending", {"凭证即将过期", kYes}},
                                                                  {"certlost", {"没有凭证", kYes}},
                                                                  {"nocert", {"no****", kOk}}};
    for (const auto& [user, warning] : kCourses) {
        const auto apply = [user](const CString& page, const char* password) {
            return CHttpClient()
                .Send({.address = page, .body = Format("id=%s&password=%s", user, password), .post = true})
                .body;
        };
        LogIn(user, {warning});
        const CString page = browser_.AwaitAddress();
        EXPECT_TRUE(Has(CHttpClient().Send({.address = page}).body, "<form")) << page;
        EXPECT_FALSE(Has(apply(page, "guess"), "已安装"));
        ASSERT_TRUE(Has(apply(page, "demo"), "已安装")) << user;
        LogOut();
        LogIn(user);
        Rest();
        LogOut();
    }
}

TEST_F(TradeLogin, ARefusalSaysWhyAndLeavesTheQuotes)
{
    LogIn("nocert", {{"no****", kCancel}});
    EXPECT_FALSE(DealMgr()->IsLoggedIn());
    EXPECT_EQ(ReadNotices(), "") << "he has read it";
    LogOut();

    trader_.GetBrokerage().Lose(house::Loss::Everything);
    LogIn("demo");
    EXPECT_TRUE(Has(ReadNotices(), "交易主机没有回应"));
    EXPECT_TRUE(HasQuotes() && GetPane(statuspane::Trading).isDisabled);
    trader_.GetBrokerage().Lose(house::Loss::None);

    customer_.Expect(Name("身分证字号", "demo", "guess"));
    customer_.Expect(Name("(E000)", "demo"));
    Do({cmd::ConnectService.first});
    EXPECT_TRUE(DealMgr()->IsLoggedIn());
}

TEST_F(TradeLogin, AForcedChangeOfThePasswordOpensItsPageAndAsksForTheNewOne)
{
    LogIn("newpassword", {{"首次登入更改密码"}, {"更改密码的网页已在浏览器开启", kCancel}});
    EXPECT_TRUE(Has(browser_.AwaitAddress(), "eChangPwdTrust"));
    EXPECT_TRUE(!DealMgr()->IsLoggedIn() && HasQuotes());
}

// Program and trading have one password. Of a new one he hears nothing more, whoever trades when it comes.
TEST_F(TradeLogin, HeAndTheOtherUserTradeOnWithEachWayToANewPassword)
{
    using Item = dialog::ChangePassword;
    constexpr CommandId kDemo{cmd::SwitchTradingUser.first}, kSecond{kDemo.value + 1}, kPasswordPage{9617};
    UseHouseDirectory();
    LogIn("demo");
    AddSecondUser();
    const auto changeInMenu = [this](const CString& old, const CString& password) {
        customer_.Expect(
            {"demo\n户名:\n示范客户",
             kOk,
             {{Item::OldPassword.value, old}, {Item::NewPassword.value, password}, {Item::Again.value, password}}});
        customer_.Expect({"成功"});
        Do(cmd::ChangeLoginPassword);
    };
    const std::pair<const char*, std::function<void(const CString& old, const CString& password)>> kWays[] = {
        {"on the brokerage's page",
         [&](const CString& old, const CString& password) {
             Do(kPasswordPage);
             EXPECT_TRUE(Await([] { return !GetMgrLm2()->GetRequests().IsPending(); }));
             ChangeOnPage(old, password);
             const auto send = [this] {
                 COrder refused = trader_.MakeOrder("2330.TW", Lm_BS::Buy, 2'000);
                 EXPECT_FALSE(CTestTrader::Send(refused));
                 EXPECT_TRUE(customer_.AwaitAll());
             };
             customer_.Expect({"不再接受", kNo}); // he has to look for it first
             send();
             customer_.Expect({"不再接受", kYes});
             customer_.Expect({"demo 的密码", kOk, {{dialog::PasswordInput::Password.value, password}}});
             send();
         }},
        {"in the menu", changeInMenu},
        {"in the menu, while the other one trades",
         [&](const CString& old, const CString& password) {
             Do(kSecond);
             changeInMenu(old, password);
             Do(kDemo);
         }},
        {"from the server, while the other one trades",
         [&](const CString&, const CString& password) {
             Do(kSecond);
             KYSCall(ProgramEvent::NewPassword, password);
             EXPECT_TRUE(Await([&] { return GetLoginInfo().password == password; }));
             Do(kDemo);
         }},
    };
    CString password = "demo";
    for (int number = 0; const auto& [way, change] : kWays) {
        SCOPED_TRACE(way);
        const CString next = Format("Xq7secret%d", ++number);
        change(std::exchange(password, next), next);
        RenewLogin();
        Do(kSecond);
        Rest();
        Do(kDemo);
        Rest();
    }
}

TEST_F(TradeLogin, WhoMustChangeHisPasswordStaysInTheProgramAfterwards)
{
    UseHouseDirectory();
    CCustomer::Answer again = Name("身分证字号", "newpassword", "Xq7secret");
    again.before = [this] { ChangeOnPage("demo", "Xq7secret"); };
    LogIn("newpassword", {{"首次登入更改密码"}, again});
    Rest();
    RenewLogin();
}

TEST_F(TradeLogin, AFurtherUserChangesHisFirstPasswordAndTheOthersStay)
{
    using Item = dialog::TradingUsers;
    LogIn("demo");
    customer_.Expect({"使用中", Item::Add.value});
    customer_.Expect(Name("身分证字号", "newpassword"));
    customer_.Expect({"已登入", Item::MakePrimary.value});
    customer_.Expect({"已登入"});
    customer_.Expect({"首次登入更改密码"});
    customer_.Expect({"newpassword 的密码", kCancel});
    Do(cmd::TradingUsers);
    ASSERT_TRUE(customer_.AwaitAll());

    // Each order leads him there, whether he has changed it by then or not.
    const auto enter = [this](const CString& password) {
        customer_.Expect({"必须先更改密码", kYes});
        customer_.Expect({"newpassword 的密码"});
        customer_.Expect({"密码不可空白"});
        customer_.Expect({"newpassword 的密码", kOk, {{dialog::PasswordInput::Password.value, password}}});
        if (password == "demo") customer_.Expect({"首次登入更改密码"});
        if (password == "demo") customer_.Expect({"newpassword 的密码", kCancel});
        COrder refused = trader_.MakeOrder("2330.TW", Lm_BS::Buy, 1'000);
        EXPECT_FALSE(CTestTrader::Send(refused));
        ASSERT_TRUE(customer_.AwaitAll());
    };
    browser_.AwaitAddress();
    enter("demo");
    ChangeOnPage("demo", "Xq7secret");
    enter("Xq7secret");
    Rest();
    Do({cmd::SwitchTradingUser.first});
    EXPECT_EQ(trader_.GetAccount(AccountKind::Securities).tradeID, "9A01-0000001");
    Rest();
}

TEST_F(TradeLogin, WhoHasNoAccountToTradeWithIsToldNothing)
{
    LogIn("sales");
    EXPECT_FALSE(DealMgr()->IsLoggedIn());
    EXPECT_EQ(ReadNotices(), "");
}

TEST_F(TradeLogin, AUserWhoMustChangeHisPasswordStopsOnlyHisOwnAccounts)
{
    LogIn("demo");
    ServiceUser user = *FindServiceUIDStore()->FindUID("demo");
    for (AccInfo& account : user.accounts) {
        if (account.kind != AccountKind::Futures) continue;
        account.userID = "B123456789";
        account.mustChangePassword = true;
    }
    customer_.Expect({"B12345****\n"});
    CLoginChecks(*GetMgrLm2(), 0, user).Run({}, false);
    EXPECT_TRUE(customer_.AwaitAll() && DealMgr()->IsLoggedIn());
}

TEST_F(TradeLogin, ThePluginsOfHisCertificatesKeepTheReminderOfTheBrokerage)
{
    DealMgr()
        ->GetConfigObject(CTestTrader::kService)
        ->GetSetting("Views")
        .AppendCopy(ReadXml(R"(<View ID="7002" V2="请妥善保管凭证"/>)"));
    LogIn("demo");
    CAInfoData asked{.command = CAInfoData::RememberText};
    EXPECT_TRUE(LmpGetCAObject("CaBrux")->GetCertInfo(asked));
    EXPECT_EQ(asked.text2, "请妥善保管凭证");
}

TEST_F(TradeLogin, ANewPasswordServesAtOnceAndIsWrittenNowhere)
{
    using Item = dialog::ChangePassword;
    const CString password = "Xq7secret";
    LogIn("demo");
    Rest();
    ExpectReports({"委托成功"});
    customer_.Expect(
        {"示范客户\n原密码",
         kOk,
         {{Item::OldPassword.value, "demo"}, {Item::NewPassword.value, password}, {Item::Again.value, password}}});
    customer_.Expect({"登入密码更改失败"}); // the login takes no new one here
    Do(cmd::ChangeLoginPassword);
    Rest();
    ExpectReports({"委托成功", "委托成功"});
    LogOut();
    LogIn("demo", {}, password);
    EXPECT_TRUE(DealMgr()->IsLoggedIn());

    const std::function<void(const CString&)> search = [&](const CString& folder) {
        for (const FileInfo& file : ListFiles(folder + "\\*")) {
            CString contents;
            if (file.isFolder) search(folder + "\\" + file.name);
            else EXPECT_FALSE(ReadFile(folder + "\\" + file.name, contents) && Has(contents, password)) << file.name;
        }
    };
    search("User");
}

TEST_F(TradeLogin, NothingOfOneUserIsSeenOrSentUnderTheNext)
{
    using Item = dialog::TradingUsers;
    LogIn("demo");
    CTestTrader::OrderUnasked();
    COrder ofDemo = Rest();
    ExpectReports({"委托成功"});
    CPopup::GetShown().front()->Close();

    customer_.Expect({"使用中", Item::Add.value});
    customer_.Expect(Name("身分证字号", "second"));
    customer_.Expect({"second 第二客户 已登入", Item::MakePrimary.value});
    customer_.Expect({"second 第二客户 使用中"});
    Do(cmd::TradingUsers);
    EXPECT_EQ(trader_.GetAccount(AccountKind::Securities).tradeID, "9A01-0000002");
    EXPECT_TRUE(MatchAnyServiceUID("0,second", WhichUsers::Owner) && MatchAnyServiceUID("0,demo", WhichUsers::All));
    EXPECT_FALSE(MatchAnyServiceUID("0,demo", WhichUsers::Owner) || MatchAnyServiceUID("1,demo", WhichUsers::All));
    EXPECT_TRUE(GetReports().empty());
    EXPECT_TRUE(DealMgr()->Confirms());
    EXPECT_EQ(CTestTrader::Send(ofDemo, AUTH_OPTION::OrderAgain).accepted, 0);
    Rest();
    ExpectReports({"委托成功"});

    Do({cmd::SwitchTradingUser.first});
    ASSERT_TRUE(AwaitReports(true));
    EXPECT_FALSE(DealMgr()->Confirms());
    Rest();
    ExpectReports({"委托成功"}); // and not that of his first order again
    Rest();
    for (const int user : {1, 0})
        Do({cmd::SwitchTradingUser.first + user});
    EXPECT_TRUE(GetReports().empty());

    LogOut();
    EXPECT_TRUE(GetReports().empty() && DealMgr()->GetAccounts().empty());
    LogIn("unsigned");
    EXPECT_EQ(FindServiceUIDStore()->GetUsers().size(), 1U);
    LogOut();
    LogIn("demo");
    customer_.Expect({"second 的密码", kOk, {{dialog::PasswordInput::Password.value, "demo"}}});
    Do({cmd::SwitchTradingUser.first + 1});
    EXPECT_EQ(trader_.GetAccount(AccountKind::Securities).tradeID, "9A01-0000002");
}

// The other one's password is known no more.
TEST_F(TradeLogin, WhoTradedAsAnotherUserIsToldThatHeTradesHimselfAgain)
{
    LogIn("demo");
    AddSecondUser();
    Do({cmd::SwitchTradingUser.first + 1});
    LogOut();
    LogIn("demo", {{"现在以「示范客户」下单"}});
    EXPECT_EQ(trader_.GetAccount(AccountKind::Securities).tradeID, "9A01-0000001");
    LogOut();
    LogIn("demo");
}

TEST_F(TradeLogin, WhoLeavesIsNotAskedAgainBecauseHeLosesLessThanHeHasRead)
{
    const CString unanswered = Format(text::LeavesUnanswered, 1), waiting = Format(text::LeavesTouched, 2);
    const std::pair<CString, bool> kNow[] = {
        {"", true}, {waiting, true}, {unanswered, true}, {Format(text::LeavesTouched, 3), false}};
    for (const auto& [now, leaves] : kNow) {
        CString losses = unanswered + waiting;
        const auto accept = [&losses, &now] {
            losses = now;
            input::AnswerBox(DialogResult::Yes);
        };
        std::vector<std::function<void()>> steps{accept};
        if (!leaves) steps.emplace_back([] { input::AnswerBox(DialogResult::No); });
        const auto leave = [&] {
            const auto describe = [&losses] { return losses; };
            EXPECT_EQ(ConfirmLeaving(&trader_.GetFrame(), "", MB_YESNO, describe), leaves) << now;
        };
        input::During(steps, leave);
    }
}

TEST_F(TradeLogin, WhoTurnsToAnotherUserIsToldAboutHisTouchOrdersAndCanStay)
{
    using Item = dialog::TradingUsers;
    constexpr CommandId kDemo{cmd::SwitchTradingUser.first}, kSecond{kDemo.value + 1};
    LogIn("demo");
    AddSecondUser();

    const CString oneWaits = Format(text::LeavesTouched, 1);
    const auto inList = [&](int button, int answer) {
        const auto choose = [] {
            dynamic_cast<CListCtrl&>(*GetActiveWindow()->GetDlgItem(Item::Users.value)).SetCurSel(1);
        };
        customer_.Expect({"second 第二客户", button, {}, choose});
        customer_.Expect({oneWaits, answer});
        customer_.Expect({answer == kNo ? "second 第二客户" : "使用中"});
        Do(cmd::TradingUsers);
    };
    const std::tuple<const char*, CString, std::function<void(int answer)>> kWays[] = {
        {"in the menu",
         "demo",
         [&](int answer) {
             customer_.Expect({oneWaits, answer});
             Do(kSecond);
         }},
        {"in the list", "demo", [&](int answer) { inList(Item::MakePrimary.value, answer); }},
        {"by a logout of the other one", "second", [&](int answer) { inList(Item::Logout.value, answer); }},
        {"by the removal of the other one", "second", [&](int answer) { inList(Item::Remove.value, answer); }},
    };
    const auto getUser = [this] { return trader_.GetAccount(AccountKind::Securities).userID; };
    for (const auto& [way, from, turn] : kWays) {
        SCOPED_TRACE(way);
        if (!FindServiceUIDStore()->FindUID("second")->isLoggedIn)
            customer_.Expect({"second 的密码", kOk, {{dialog::PasswordInput::Password.value, "demo"}}});
        Do(from == "demo" ? kDemo : kSecond);
        ASSERT_EQ(getUser(), from);
        ArmTouchOrder();
        turn(kNo);
        input::Settle();
        EXPECT_EQ(getUser(), from);
        EXPECT_EQ(CTaskMgr::Get().GetTaskCount(), 1);
        turn(kYes);
        EXPECT_NE(getUser(), from);
        EXPECT_TRUE(Await([] { return CTaskMgr::Get().GetTaskCount() == 0; }));
    }
}

TEST_F(TradeLogin, OnlyTheOwnerOfTouchOrdersReadsWhichHaveEndedOnceHeIsBack)
{
    constexpr CommandId kDemo{cmd::SwitchTradingUser.first}, kSecond{kDemo.value + 1};
    LogIn("demo");
    AddSecondUser();
    ArmTouchOrder();
    customer_.Expect({Format(text::LeavesTouched, 1), kYes});
    for (const auto& [user, isOwner] : {std::pair(kSecond, false), {kDemo, true}, {kSecond, false}, {kDemo, true}}) {
        Do(user);
        input::Settle();
        EXPECT_EQ(GetReports(), isOwner ? std::vector<CString>{text::TouchedOrderGone} : std::vector<CString>());
    }
}

// The program's connections end before the trading does, and the touched order hears that its quote comes no more.
struct CSlowLogout : CWnd {
    CSlowLogout()
    {
        On(WM_KYSNEWS, &CSlowLogout::AwaitOrder);
        Create({});
        GetServices()->GetMgrKys().AddNotifyWnd(GetSafeHwnd());
    }
    ~CSlowLogout() override { DestroyWindow(); }
    void AwaitOrder(const KYSNotify&)
    {
        while (StockMgr()->GetStockKeyRefCount("2399.TW") > 0)
            CEvent().Wait(1);
    }
};

TEST_F(TradeLogin, WhoLeavesBetweenATouchAndItsOrderIsToldBeforeAndAfterwards)
{
    const std::tuple<const char*, CommandId, std::vector<CCustomer::Answer>> kWays[] = {
        {"to another user", {cmd::SwitchTradingUser.first + 1}, {{"现在以「示范客户」下单"}}},
        {"out of trading", {cmd::DisconnectService.first}, {}},
        {"out of the program", cmd::Logout, {}},
    };
    const CSlowLogout slow;
    for (const auto& [way, command, toldBack] : kWays) {
        SCOPED_TRACE(way);
        LogOut();
        LogIn("demo");
        AddSecondUser();
        TouchOneThatCannotLeaveYet();
        customer_.Expect({Format(text::LeavesTouched, 1), kYes});
        Do(command);
        EXPECT_TRUE(customer_.AwaitAll());
        EXPECT_TRUE(Await([] { return StockMgr()->GetStockKeyRefCount("2399.TW") == 0; }));
        LogOut();
        LogIn("demo", toldBack);
        ExpectReports({text::TouchedOrderGone});
        CPopup::GetShown().front()->Close();
    }
}

TEST_F(TradeLogin, WhomAPageOfTheBrokerageLogsOutIsToldAboutHisTouchOrdersAndCanStay)
{
    constexpr int kNoButton = 0;
    const auto sign = [] { dynamic_cast<KycWebDlg&>(*GetActiveWindow()).GetWebWnd().KYCSubmit(); };
    const CHttpServer page([](const WebRequest&) { return WebReply{.body = "<p>sign here"}; });
    LogIn("demo");
    ArmTouchOrder();
    const auto expectQuestion = [this](const CString& told) {
        customer_.Expect({told});
        customer_.Expect({Format(text::LeavesTouched, 1), kNo});
    };
    expectQuestion("logoutTovy");
    EXPECT_TRUE(HandleWebSessionCommand(*GetFrameMgr(), "logoutTovy"));
    EXPECT_TRUE(customer_.AwaitAll() && DealMgr()->IsLoggedIn());

    customer_.Expect({"重试", kNoButton, {}, sign});
    expectQuestion("资料已送出");
    KycWebDlg(&trader_.GetFrame(), page.GetAddress(), {}).DoModal();
    EXPECT_TRUE(customer_.AwaitAll() && DealMgr()->IsLoggedIn());
}

TEST_F(TradeLogin, NobodyTradesOnceTheLoginHasEndedWhileHeWasAskedAboutAnotherUser)
{
    LogIn("demo");
    AddSecondUser();
    ArmTouchOrder();
    customer_.Expect({Format(text::LeavesTouched, 1), kYes, {}, [this] { LogOut(); }});
    Do({cmd::SwitchTradingUser.first + 1});
    EXPECT_FALSE(DealMgr()->IsLoggedIn());
}

TEST_F(TradeLogin, WhoIsAskedAboutHisLogoutLogsOutNobodyElse)
{
    LogIn("demo");
    AddSecondUser();
    customer_.Expect({"确定登出", kYes, {}, [this] { Do({cmd::SwitchTradingUser.first + 1}); }});
    Do({cmd::DisconnectService.first});
    EXPECT_TRUE(customer_.AwaitAll() && DealMgr()->IsLoggedIn());
}

TEST_F(TradeLogin, WhatHeIsAskedWhereHeTradesGoesWithHim)
{
    LogIn("demo");
    AddSecondUser();
    CMainFrame& frame = *GetFrameMgr()->GetMainFrame(0);
    CWnd& window = *CTradeWindows::Get().Open(TradeWindow::MiniOrder, frame);
    const auto press = [&window](int id) {
        return [&window, id] { input::Click(*FindVisible<CMiniTradeBase>(window)->GetDlgItem(id), {5, 5}); };
    };
    const auto order = [&] {
        const COrder entered = trader_.MakeOrder("2330.TW", Lm_BS::Buy, 1'000);
        ASSERT_TRUE(SendMessage(window.GetSafeHwnd(), WM_ORDERWISH(OrderWish::FillIn, entered)));
        press(CMiniTradeBase::Send)();
    };
    const auto choose = [&frame](CommandId command) {
        return [&frame, command] { SendMessage(frame.GetSafeHwnd(), WM_COMMAND(command)); };
    };
    const auto pressAtPrepared = [this, &frame](int id) {
        return [this, &frame, id] {
            CViewTradeM& list = *FindVisible<CViewTradeM>(*CTradeWindows::Get().Open(TradeWindow::Basket, frame));
            list.SetOrder({std::make_shared<COrder>(trader_.MakeOrder("2330.TW", Lm_BS::Buy, 1'000))});
            input::Click(*list.GetDlgItem(id), {5, 5});
        };
    };
    const auto loseReply = [this] {
        trader_.GetBrokerage().Lose(house::Loss::Reply);
        const auto lost = std::make_shared<COrder>(trader_.MakeOrder("2330.TW", Lm_BS::Buy, 1'000));
        const SendWay way{.owner = &trader_.GetFrame(), .confirm = SendWay::Confirm::Never, .goesOn = true};
        EXPECT_TRUE(DealMgr()->SendOrder({lost}, AUTH_OPTION::New, way));
        EXPECT_TRUE(Await([] { return DealMgr()->GetUnanswered() == 0; }));
        input::Settle();
    };
    const auto openPage = [] {
        bool isTold = false;
        GetMgrLm2()->GetWebFunctions().QueryGenAPI("eNoSuchPage", {}, [&isTold](bool) { isTold = true; });
        EXPECT_TRUE(Await([&isTold] { return isTold; }));
    };
    const auto openLadder = [&frame] { CTradeWindows::Get().Open(TradeWindow::QuickTrade5, frame); };
    const std::tuple<const char*, std::function<void()>, std::size_t, std::size_t> kQuestions[] = {
        {"which product", press(CMiniTradeBase::Search), 1, 0},
        {"whether to send an order", order, 1, 0},
        {"which prepared orders to delete", pressAtPrepared(CViewTradeM::DeleteTicked), 1, 0},
        {"where to keep prepared orders", pressAtPrepared(CViewTradeM::Export), 1, 0},
        {"which orders to prepare", pressAtPrepared(CViewTradeM::Import), 1, 0},
        {"to look whether an order has arrived", loseReply, 1, 0},
        {"to do without a page of the brokerage", openPage, 1, 0},
        {"whether he accepts a risk", openLadder, 1, 0},
        {"for a new password", [this] { Do(cmd::ChangeTradePassword); }, 1, 0},
        {"which account is usual", [this] { Do(cmd::DefaultAccounts); }, 1, 0},
        {"how he trades", choose(cmd::TradeSettings), 1, 0},
        {"which products are safe, inside his limits", choose(cmd::SafetyLimits), 2, 0},
        {"of the program", choose(cmd::NetworkSettings), 1, 1},
    };
    for (int user = 1; const auto& [question, ask, asked, staying] : kQuestions) {
        std::size_t open = 0, left = 0;
        const auto askInside = [] {
            using Page = dialog::SafeStocksPage;
            auto* const page = FindVisible<CTradeSettingTabBase>(*GetActiveWindow());
            for (const auto button : {Page::Bars, Page::EditBarred})
                if (page && page->GetDlgItem(button)) page->GetDlgItem(button)->Click();
        };
        const auto turn = [&] {
            open = GetOpenDialogs().size();
            Do({cmd::SwitchTradingUser.first + user});
        };
        const auto look = [&left] {
            left = GetOpenDialogs().size();
            for (CDialog* const dialog : GetOpenDialogs())
                dialog->EndDialog(DialogResult::Cancel);
        };
        input::During({askInside, turn, look}, ask);
        EXPECT_EQ(std::pair(open, left), std::pair(asked, staying)) << question;
        EXPECT_EQ(trader_.GetAccount(AccountKind::Securities).userID, user == 1 ? "second" : "demo");
        user = 1 - user;
    }
    EXPECT_EQ(DealMgr()->GetUnanswered(), 0);
}

TEST_F(TradeLogin, EachUserFindsTheQuotesOfWhatHeHasBegun)
{
    LogIn("demo");
    AddSecondUser();
    auto& window = dynamic_cast<CMiniTradeDlg&>(
        *CTradeWindows::Get().Open(TradeWindow::MiniOrder, *GetFrameMgr()->GetMainFrame(0)));
    const std::pair<int, const char*> kBegun[] = {{0, "2330.TW"}, {1, "2303.TW"}};
    for (const bool isBack : {false, true}) {
        for (const auto& [user, symbol] : kBegun) {
            Do({cmd::SwitchTradingUser.first + user});
            input::Settle();
            const COrder order = trader_.MakeOrder(symbol, Lm_BS::Buy, 1'000);
            if (!isBack) SendMessage(window.GetSafeHwnd(), WM_ORDERWISH(OrderWish::FillIn, order));
            EXPECT_EQ(window.GetForms().GetForm()->GetOrder().ProdID, symbol);
            EXPECT_EQ(window.GetQuotes().GetPlace()->GetCurrentPaneWnd()->GetSymbolId(), symbol);
        }
    }
}

TEST_F(TradeLogin, WhatHisLoginTellsHimGoesWithHim)
{
    constexpr int kNoButton = 0;
    customer_.Expect(Name("自动登入", "remind"));
    customer_.Expect({"很久没有更改", kNoButton, {}, [this] { LogOut(); }});
    Do(cmd::Login);
    EXPECT_TRUE(customer_.AwaitAll());
}

TEST_F(TradeLogin, TheCustomersOfARepresentativeAreNamedToNobodyElse)
{
    for (const auto& [user, count] : {std::pair("sales", 1U), {"demo", 1U}, {"sales", 2U}}) {
        LogIn(user);
        if (!DealMgr()->IsLoggedIn()) {
            customer_.Expect(Name("身分证字号", "demo"));
            Do({cmd::ConnectService.first});
            ASSERT_TRUE(customer_.AwaitAll() && DealMgr()->IsLoggedIn());
        }
        CServiceUIDStore& known = *FindServiceUIDStore();
        EXPECT_EQ(known.GetUsers().size(), count) << user;
        if (user == CString("sales")) known.AddUID("second");
        EXPECT_TRUE(known.Save());
        LogOut();
    }
}

TEST_F(TradeLogin, InAnotherEditionItIsTheLoginOfTheProgram)
{
    GetAppSettings().isTradeLogin = true;
    KYSAppInitState(AppInitState::None); // the first one of a run, which waits for the market's tables
    GetLoginInfo().areSettingsUpdated = false;
    customer_.Expect(Name("身分证字号", "demo"));
    Do(cmd::Login);
    ASSERT_TRUE(Await([] { return HasQuotes() && DealMgr()->IsLoggedIn(); }));
    GetLoginInfo().reportOptions = kReportPopups;
    GetLoginInfo().reportWarnings = kWarnOfFills;
    COrder order = trader_.MakeOrder("2330.TW", Lm_BS::Sell, 1'000, trader_.GetRestingPrice("2330.TW", Lm_BS::Buy));
    CTestTrader::Send(order);
    ExpectReports({"完全成交"}); // he wants no others
    customer_.Expect({"确定登出", static_cast<int>(DialogResult::Yes)});
    Do({cmd::DisconnectService.first});
    EXPECT_TRUE(!HasQuotes() && !DealMgr()->IsLoggedIn());
}

// Stands for the part of the program that fetches versions.
struct CUpdates : CProgramPart {
    explicit CUpdates(CFrameMgr&) { On(WM_VERSIONERROR, &CUpdates::OnVersionError); }
    void OnVersionError(CString reason) { asked = std::move(reason); }
    CString asked;
};
const ProgramPart<CUpdates> updates;

TEST_F(TradeLogin, AProgramThatIsTooOldIsLedToItsUpdateBeforeAnyLogin)
{
    const CAnswerServer server(
        [](const CString&) { return OkReply("<Result><Data Code='17' ErrCode='17' Msg='too old'/></Result>"); });
    struct CServer : ILocalServer {
        explicit CServer(CString from) : address(std::move(from)) {}
        CString Start() override { return Format("<TSInitData><StockServer>%s</StockServer></TSInitData>", address); }
        const CString address;
    };
    LmSetLocalServer(std::make_shared<CServer>(server.GetAddress()));
    GetAppSettings().isTradeLogin = true;
    customer_.Expect(Name("身分证字号", "demo"));
    Do(cmd::Login);
    EXPECT_TRUE(Await([] { return Has(GetFrameMgr()->FindPart<CUpdates>()->asked, "too old"); }));
    EXPECT_TRUE(customer_.AwaitAll());
}

// The login for the quotes follows by itself there, as a renewed one does everywhere.
TEST_F(TradeLogin, SoIsOneThatIsTooOldForTheQuotesAlone)
{
    const auto directory = std::make_shared<COpenDirectory>();
    directory->status = LoginStatus::UpdateNeeded;
    KYSInit(directory, "test");
    GetAppSettings().isTradeLogin = true;
    customer_.Expect(Name("身分证字号", "demo"));
    Do(cmd::Login);
    EXPECT_TRUE(Await([] { return GetFrameMgr()->FindPart<CUpdates>()->asked == CString(text::VersionError); }));
    EXPECT_EQ(ReadNotices(), "");
}

TEST_F(TradeLogin, BystandersDoNotReadTheIdentityThatItRemembers)
{
    CLoginInfo& known = GetLoginInfo();
    known.identityKind = IdentityKind::PersonalID;
    known.identities = {{IdentityKind::PersonalID, "A123456789"}};
    CLoginTrade2Dlg login(&trader_.GetFrame(), *GetMgrLm2(), 0, LoginPurpose::First);
    CString real, shown;
    input::During({[&] {
                      const auto& box = dynamic_cast<const CBruxMaskEdit&>(
                          *login.CWnd::GetDlgItem(dialog::TradingLogin::Identity.value));
                      real = box.GetWindowText();
                      shown = box.CEdit::GetWindowText();
                      input::SavePicture(login, "trade-login-masked");
                      login.EndDialog(DialogResult::Cancel);
                  }},
                  [&] { login.DoModal(); });
    EXPECT_EQ(shown, "A12345****");
    EXPECT_EQ(real, "A123456789");
}

TEST_F(TradeLogin, TheMenuOpensWebFunctionsAndReportsCanGoToAList)
{
    LogIn("demo");
    CMenu menu;
    SendMessage(trader_.GetFrame().GetSafeHwnd(), WM_INITCOMMANDSPOPUP(menu, cmd::TradingServices));
    ASSERT_TRUE(menu.Find(cmd::PublicAcquisition));
    EXPECT_FALSE(trader_.GetFrame().GetCommandFace({9624}).isHandled); // the house names no such page
    EXPECT_TRUE(trader_.GetFrame().ExecuteCommand(cmd::PublicAcquisition));
    ASSERT_TRUE(Await([] { return !GetMgrLm2()->GetRequests().IsPending(); }));
    EXPECT_TRUE(Has(browser_.AwaitAddress(), "eAuthPublicAcquisition"));
    ASSERT_TRUE(menu.Find(cmd::OpenWebsite));
    EXPECT_TRUE(BuildWebLoginUrl().starts_with("ohttp/rezuza://127.0.0.1:")) << BuildWebLoginUrl();
    EXPECT_TRUE(trader_.GetFrame().ExecuteCommand(cmd::OpenWebsite));
    const CString website = browser_.AwaitAddress();
    EXPECT_TRUE(Has(website, "/about.html?idno=demo&guid=9A01%2D0000001")) << website;
    CLinkOpener& links = GetFrameMgr()->GetActiveFrame()->GetLinks();
    EXPECT_FALSE(links.CanOpenLink("http/[html]://?21"));
    EXPECT_TRUE(links.OpenLink("http/[html]://?01"));
    input::Settle();
    ASSERT_TRUE(Await([] { return !GetMgrLm2()->GetRequests().IsPending(); }));
    EXPECT_TRUE(Has(browser_.AwaitAddress(), "eHawkeyeTrust"));

    GetLoginInfo().reportWindow = kReportsInList;
    customer_.Expect({"以清单取代"});
    Do(cmd::ReportSettings);
    Rest();
    for (COrder order :
         {trader_.MakeOrder("2317.TW", Lm_BS::Sell, 400'000),
          trader_.MakeOrder("2330.TW", Lm_BS::Sell, 1'000, trader_.GetRestingPrice("2330.TW", Lm_BS::Buy))})
        CTestTrader::Send(order);
    const CWnd& reports = GetMgrLm2()->GetReports();
    for (const char* const row : {"委托成功 9A01-0000001", "委托失败", "完全成交"})
        ASSERT_TRUE(Await([&] { return Has(ReadAll(reports), row); })) << row;
    EXPECT_TRUE(GetReports().empty());
    EXPECT_TRUE(IsAnyTopmost());
    const CMainFrame& frame = *GetFrameMgr()->GetMainFrame(0);
    for (const CWnd* const list : reports.GetChildren()) {
        if (!list->IsWindowVisible()) continue;
        input::SavePicture(*list, "trade-report-list");
        EXPECT_LE(list->GetWindowRect().bottom, frame.ClientToScreen({0, frame.GetMiddle().bottom}).y)
            << "it covers the order bar";
    }

    CExitMessageDlg leave(&trader_.GetFrame(), {.html = "<p>明天见</p>", .size = {420, 260}});
    customer_.Expect({"明天见", kCancel});
    EXPECT_EQ(leave.DoModal(), DialogResult::Cancel);
}

TEST_F(TradeLogin, ReportsThatComeTwiceOrCutShortAreToldOnce)
{
    const auto row = [](int type, int shares, const CString& fill = {}) {
        const CString text =
            Format("5=%d^2=77;3=A0001;4=0;5=2330;7=B;8=%d;10=580.5;11=%s;12=20261228 100000250", type, shares, fill);
        return Replace(Replace(Replace(text, "=", "\x06"), ";", "\x07"), "^", "\x05");
    };
    const CString fill = row(88, 1'000, "F2");
    const std::tuple<CString, const char*, const char*> kRows[] = {
        {row(1, 5'000), "委托成功", "5张 580.5元"},
        {row(1, 5'000), nullptr, nullptr},
        {row(88, 2'000, "F1"), "部分成交", "2张 580.5元"},
        {row(88, 2'000, "F1"), nullptr, nullptr},
        {row(3, 2'000), "改量成功", "取消 2张, 剩余 1张"},
        {fill.substr(0, fill.size() - 4), "收到一笔不完整的回报", "请查询"},
        {fill.substr(0, fill.size() - 4), nullptr, nullptr},
        {fill, "完全成交", "1张 580.5元"},
    };
    LogIn("demo");
    trader_.GetKey("2330.TW");
    CReportRows rows;
    for (const auto& [text, title, quantity] : kRows) {
        const std::optional<ReportRow> read = rows.Read(text);
        ASSERT_EQ(read.has_value(), title != nullptr) << text;
        if (!read) continue;
        const ReportContent content = GetReportContent(CReportRows::MakeReport(*read));
        EXPECT_EQ(content.title, title);
        EXPECT_TRUE(Has(content.order, quantity)) << content.order;
    }
}

TEST_F(TradeLogin, AFillIsToldWithItsOwnPriceAndTheSideThatHeChose)
{
    struct Case {
        Lm_TT kind;
        double filled;
        double told;
        Lm_BS side;
    };
    constexpr double kLimit = 5;
    for (const auto& [kind, filled, told, side] :
         {Case{Lm_TT::FuturesSpread, 0, 0, Lm_BS::Buy}, Case{Lm_TT::Futures, 0, kLimit, Lm_BS::Sell}}) {
        LMP_QUERYORDER_RECORD order;
        order.OID = "A0003";
        order.TT = kind;
        order.BS = Lm_BS::Sell; // of the first contract
        order.BS2 = Lm_BS::Buy;
        order.Price = kLimit;
        std::vector<COrder> reports(1);
        COrder& report = reports[0];
        report.OID = order.OID;
        report.ReportFlags = orderreport::Fill;
        report.ReportType = 88;
        report.Price = filled;
        CReportRows::Complete(reports, {order});
        EXPECT_EQ(report.Price, told);
        EXPECT_EQ(report.BS, side);
    }
}

TEST_F(TradeLogin, WhatFailedWhileAnotherCustomerWasThereIsToldOnceHeIsBack)
{
    LogIn("demo");
    FailWhileHeIsAway([this] { LogIn("second"); });
    LogOut();
    LogIn("demo");
    ExpectReports({"委托失败"});
}

// The program is his already, and his login to trade has yet to come; or whoever comes could close it.
TEST_F(TradeLogin, WhatFailsWhileNobodyTradesIsToldToItsOwnerAlone)
{
    const std::pair<const char*, std::function<void()>> kCases[] = {
        {"another customer logs in", [] { TakeCustomer("second", "demo"); }},
        {"nobody is there", [] {}},
    };
    for (const auto& [what, come] : kCases) {
        SCOPED_TRACE(what);
        LogIn("demo");
        FailWhileHeIsAway(come);
        LogIn("demo");
        ExpectReports({"委托失败"});
        CPopup::GetShown().front()->Close();
        LogOut();
    }
}

TEST_F(TradeLogin, WhatIsChangedOnceHeHasLeftIsToldWithWhatCameOfIt)
{
    const std::pair<AUTH_OPTION, std::vector<CString>> kCases[] = {
        {AUTH_OPTION::ChangePrice, {"改价成功", "完全成交"}},
        {AUTH_OPTION::ChangeVolume, {"改量成功"}},
        {AUTH_OPTION::Cancel, {"删单成功"}},
    };
    for (const auto& [option, titles] : kCases) {
        SCOPED_TRACE(titles[0]);
        LogIn("demo");
        COrder order = Rest();
        ExpectReports({"委托成功"});
        CloseReports();
        if (option == AUTH_OPTION::ChangePrice) order.Price = trader_.GetRestingPrice("2330.TW", Lm_BS::Sell);
        order.ChangeVol = 1'000;
        AnswerWhileHeIsAway(
            order, [] {}, option);
        PassTime(1);
        LogIn("demo");
        ExpectReports(titles);
        CloseReports();
        LogOut();
    }
}

TEST_F(TradeLogin, WhatWasAcceptedOnceHeHadLeftIsToldToItsOwnerAloneUntilHeHasReadIt)
{
    const std::pair<const char*, std::function<void()>> kCases[] = {
        {"another customer is there", [this] { LogIn("second"); }},
        {"nobody is there", [] {}},
    };
    for (const auto& [what, come] : kCases) {
        SCOPED_TRACE(what);
        LogIn("demo");
        GetLoginInfo().reportSeconds = 60;
        const double price = trader_.GetRestingPrice("2330.TW", Lm_BS::Sell); // at which it is filled at once
        AnswerWhileHeIsAway(trader_.MakeOrder("2330.TW", Lm_BS::Buy, 1'000, price), come);
        EXPECT_EQ(CTestTrader::CountUnread(), 1U);
        LogOut();
        PassTime(1);
        LogIn("demo");
        ExpectReports({"委托成功", "完全成交"});
        const CString number = trader_.QueryOrders(AccountKind::Securities).front().OrderNo;
        for (const CPopup* const popup : CPopup::GetShown()) {
            const CString told = ReadItems(*popup);
            EXPECT_TRUE(Has(told, "先前的") && Has(told, number)) << number << ": " << told;
        }
        EXPECT_TRUE(Await([] { return CTestTrader::CountUnread() == 2; })) << "a crash takes them away too";
        CloseReports();
        LogOut();
        LogIn("demo");
        EXPECT_TRUE(GetReports().empty());
        LogOut();
    }
}

// A: its answer, O: his logout, C: a crash, L: his next login, R: the rows of the day.
TEST_F(TradeLogin, ThatAnOrderWasAcceptedIsToldOnceInWhicheverOrderItsNewsCome)
{
    const std::vector<CString> told{"委托成功"}, none;
    const CString cancelled = "删单成功";
    for (const bool hasRead : {false, true}) {
        for (const int seconds : {0, 1}) {
            for (const std::string_view order : {"OARL", "ORLA", "OLAR", "AORL", "AOLR", "ACRL", "ACLR"}) {
                SCOPED_TRACE(Format("read before he left: %d, away for %d s, %s", hasRead, seconds, CString(order)));
                PassTime(1);
                LogIn("demo");
                trader_.GetBrokerage().BreakReports(hasRead ? 0 : 600'000);
                std::optional<CSlowAnswers> answers(std::in_place);
                SendOn(trader_.MakeOrder("2330.TW", Lm_BS::Buy, 1'000));
                EXPECT_TRUE(Await([&answers] { return answers->IsAnyWaiting(); }));
                ExpectReports(hasRead ? told : none);
                for (const char step : order) {
                    if (step == 'C') {
                        trader_.Crash();
                        PassTime(1); // no program starts within the second
                    }
                    if (step == 'C' || step == 'O') LogOut();
                    if (step == 'O') PassTime(seconds);
                    if (step == 'L') LogIn("demo");
                    if (step == 'R') trader_.GetBrokerage().BreakReports(0);
                    if (step != 'A') continue;
                    if (order == "ORLA") ExpectReports(hasRead ? none : told);
                    answers->Release();
                    EXPECT_TRUE(Await([] { return DealMgr()->GetUnanswered() == 0; }));
                    answers.reset();
                }
                ExpectReports(hasRead ? none : told);
                COrder accepted = trader_.QueryOrders(AccountKind::Securities).front();
                CTestTrader::Send(accepted, AUTH_OPTION::Cancel); // which is told behind all that the rows bring
                ExpectReports(hasRead ? std::vector{cancelled} : std::vector{told[0], cancelled});
                CloseReports();
                EXPECT_TRUE(Await([] { return CTestTrader::CountUnread() == 0; }));
                LogOut();
            }
        }
    }
}

TEST_F(TradeLogin, AChangeDoesNotBringBackWhatHeKnewOfItsOrderBeforeACrash)
{
    using enum AUTH_OPTION;
    struct Case {
        std::vector<CString> known;
        AUTH_OPTION former; // New: he has not changed it before
        std::vector<AUTH_OPTION> options;
        bool endsAgain; // before a row has told of them
        std::vector<CString> told;
    };
    const Case kCases[] = {
        {{"委托成功"}, New, {Cancel}, false, {"删单成功"}},
        {{"委托成功"}, New, {Cancel}, true, {"删单成功"}},
        {{"委托成功"}, New, {ChangePrice, Cancel}, true, {"改价成功", "删单成功"}},
        {{"委托成功", "改价成功"}, ChangePrice, {Cancel}, true, {"删单成功"}},
        {{"委托成功", "改价成功"}, ChangePrice, {ChangePrice}, true, {"改价成功"}},
        {{"委托成功", "改价成功"}, ChangePrice, {ChangePrice, ChangePrice}, true, {"改价成功", "改价成功"}},
        {{"委托成功", "改量成功"}, ChangeVolume, {ChangeVolume}, true, {"删单成功"}}, // nothing is left of it
    };
    const auto change = [this](AUTH_OPTION option) {
        PassTime(1);
        COrder order = trader_.QueryOrders(AccountKind::Securities).front();
        if (option == ChangePrice) order.Price = StepPrice(order, -1);
        order.ChangeVol = 1'000;
        EXPECT_EQ(CTestTrader::Send(order, option).accepted, 1) << order.ErrMsg;
    };
    for (const auto& [known, former, options, endsAgain, told] : kCases) {
        SCOPED_TRACE(Format("%s, then %s, ends again: %d", known.back(), told.front(), endsAgain));
        LogIn("demo");
        Rest();
        if (former != New) change(former);
        ExpectReports(known);
        EXPECT_TRUE(Await([] { return CTestTrader::CountUnread() == 0; }));
        trader_.Crash();
        PassTime(1);
        LogOut();
        trader_.GetBrokerage().BreakReports(600'000);
        LogIn("demo");
        std::ranges::for_each(options, change);
        if (endsAgain) {
            trader_.Crash();
            PassTime(1);
            LogOut();
            LogIn("demo");
        }
        trader_.GetBrokerage().BreakReports(0); // all rows of the day come now
        ExpectReports(told);
        CloseReports();
        LogOut();
    }
}

TEST_F(TradeLogin, AFillDoesNotTellThatTheRestOfItsOrderIsCancelled)
{
    const std::vector<CString> filled{"部分成交"};
    for (const bool isAnswered : {false, true}) { // before he is told of the fill
        SCOPED_TRACE(isAnswered);
        LogIn("demo");
        const double price = COrderUtil::GetFitPrice(trader_.GetKey("2501.TW"), Lm_BS::Buy);
        COrder order = trader_.MakeOrder("2501.TW", Lm_BS::Buy, 100'000, price); // more than there is at once
        EXPECT_EQ(CTestTrader::Send(order).accepted, 1) << order.ErrMsg;
        ExpectReports({"委托成功", "部分成交"});
        CloseReports();
        {
            CSlowAnswers answers(isAnswered ? CSlowAnswers::To::Questions : CSlowAnswers::To::Orders);
            answers.HoldBack();
            if (!isAnswered) SendOn(order, AUTH_OPTION::Cancel);
            PassTime(21); // until the next fill
            if (!isAnswered) ExpectReports(filled);
            trader_.GetBrokerage().BreakReports(600'000);
            if (isAnswered) SendOn(order, AUTH_OPTION::Cancel);
            else answers.Release();
            EXPECT_TRUE(Await([] { return DealMgr()->GetUnanswered() == 0; }));
        }
        ExpectReports(filled);
        CloseReports();
        EXPECT_TRUE(Await([] { return CTestTrader::CountUnread() == 1; })) << "the cancellation";
        trader_.Crash();
        PassTime(1);
        LogOut();
        trader_.GetBrokerage().BreakReports(0);
        LogIn("demo");
        ExpectReports({"删单成功"});
        CloseReports();
        LogOut();
    }
}

TEST_F(TradeLogin, WhatCameOfHisOrdersBehindABrokenLineIsToldOnceHeIsBack)
{
    for (const bool isAnswered : {true, false}) {
        for (const bool crashes : {false, true}) {
            SCOPED_TRACE(Format("answered: %d, crashes: %d", isAnswered, crashes));
            LogIn("demo");
            const double price = COrderUtil::GetFitPrice(trader_.GetKey("2501.TW"), Lm_BS::Buy);
            COrder order = trader_.MakeOrder("2501.TW", Lm_BS::Buy, 100'000, price); // more than there is at once
            if (isAnswered) {
                CTestTrader::Send(order);
                ExpectReports({"委托成功", "部分成交"});
                CloseReports();
            }
            trader_.GetBrokerage().BreakReports(600'000);
            EXPECT_TRUE(AwaitReports(false));
            if (isAnswered) {
                for (const int filled = trader_.QueryOrder(order).MatchVol;
                     trader_.QueryOrder(order).MatchVol == filled;)
                    PassTime(1);
            } else {
                trader_.GetBrokerage().Lose(house::Loss::Reply);
                customer_.Expect({"委托状态不明"});
                SendOn(order);
                EXPECT_TRUE(customer_.AwaitAll());
            }
            if (crashes) trader_.Crash();
            PassTime(1);
            LogOut();
            trader_.GetBrokerage().BreakReports(0);
            LogIn("demo");
            std::vector<CString> told{"部分成交"};
            if (!isAnswered) told.insert(told.begin(), "委托成功");
            ExpectReports(told);
            EXPECT_TRUE(Has(ReadItems(*CPopup::GetShown().back()), "先前的"));
            CloseReports();
            order = trader_.QueryOrders(AccountKind::Securities).front();
            CTestTrader::Send(order, AUTH_OPTION::Cancel); // which is told behind all that the rows bring
            ExpectReports({"删单成功"});
            CloseReports();
            LogOut();
            PassTime(1);
        }
    }
}

// A night belongs to the day that follows it, and so do its rows.
TEST_F(TradeLogin, WhatWasFilledAtNightBehindABrokenLineIsToldOnTheNextDayToo)
{
    struct Case {
        house::Time login;
        house::Time order;
        house::Time back;
    };
    constexpr int kSecond = 1'000, kHour = 3'600 * kSecond, kMidnight = 24 * kHour;
    constexpr int kMonday = CTestTrader::kNow.date, kTuesday = kMonday + 1, kFriday = 20270108;
    for (const auto& [login, order, back] :
         {Case{{kMonday, 22 * kHour}, {kMonday, 23 * kHour}, {kTuesday, 9 * kHour}},
          {{kTuesday, kMidnight - 5 * kSecond}, {kTuesday + 1, 5 * kSecond}, {kTuesday + 1, 18 * kSecond}},
          {{kFriday, 22 * kHour}, {kFriday, 23 * kHour}, {kFriday + 3, 9 * kHour}}}) {
        SCOPED_TRACE(login.date);
        house::SetClock(login, 0);
        LogIn("demo");
        EXPECT_TRUE(AwaitReports(true));
        trader_.GetBrokerage().BreakReports(600'000);
        EXPECT_TRUE(AwaitReports(false));
        house::SetClock(order, 0);
        COrder bought = trader_.MakeOrder("MXF02.TF", Lm_BS::Buy, 1);
        std::tie(bought.PT, bought.Cond) = std::tuple(Lm_PT::Market, Lm_COND::IOC);
        EXPECT_EQ(CTestTrader::Send(bought).accepted, 1) << bought.ErrMsg;
        trader_.Crash();
        LogOut();
        house::SetClock(back, 0);
        trader_.GetBrokerage().BreakReports(0);
        LogIn("demo");
        ExpectReports({"委托成功", "完全成交"});
        CloseReports();
        LogOut();
        PassTime(1);
        LogIn("demo");
        EXPECT_TRUE(AwaitReports(true));
        EXPECT_TRUE(GetReports().empty());
        LogOut();
    }
}

TEST_F(TradeLogin, WhoLeavesWhileWhatHeSellsAwaitsItsCoverIsToldThatItStayedBehind)
{
    LogIn("demo");
    {
        CSlowAnswers lists(CSlowAnswers::To::Questions);
        OrderArray orders;
        for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell}) {
            COrder& order = *orders.emplace_back(std::make_shared<COrder>(trader_.MakeOrder("MXF02.TF", side, 1)));
            std::tie(order.PT, order.Cond) = std::tuple(Lm_PT::Market, Lm_COND::IOC);
        }
        const SendWay way{
            .owner = &trader_.GetFrame(), .confirm = SendWay::Confirm::Never, .goesOn = true, .coversSales = true};
        EXPECT_TRUE(DealMgr()->SendOrder(orders, AUTH_OPTION::New, way));
        ExpectReports({"委托成功", "完全成交"});
        CloseReports();
        lists.LetOthersPass();
        LogOut();
        LogIn("second");
        lists.Release();
        EXPECT_TRUE(Await([] { return DealMgr()->GetUnanswered() == 0; }));
    }
    input::Settle();
    EXPECT_TRUE(GetReports().empty());
    LogOut();
    LogIn("demo");
    ExpectReports({"委托失败"});
    EXPECT_TRUE(Has(ReadItems(*CPopup::GetShown().back()), CString(text::OrderNotCovered)));
}

TEST_F(TradeLogin, TheEndOfAnotherServiceLeavesAnOrderToItsRow)
{
    LogIn("demo");
    trader_.GetBrokerage().BreakReports(600'000);
    Rest();
    GetMgrLm2()->GetReports().Forget("another");
    trader_.GetBrokerage().BreakReports(0);
    ExpectReports({"委托成功"});
    EXPECT_TRUE(Await([] { return CTestTrader::CountUnread() == 0; })) << "or he is told once more";
}

TEST_F(TradeLogin, WhatWasAcceptedOnAnEarlierDayIsToldByItsAnswerForNoRowTellsIt)
{
    LogIn("demo");
    trader_.GetBrokerage().BreakReports(600'000);
    COrder order = Rest();
    EXPECT_EQ(CTestTrader::Send(order, AUTH_OPTION::Cancel).accepted, 1) << order.ErrMsg;
    LogOut();
    trader_.GetBrokerage().BreakReports(0);
    house::SetClock({CTestTrader::kNow.date + 1, CTestTrader::kNow.millisecond}, 0);
    LogIn("demo");
    ExpectReports({"委托成功", "删单成功"});
    const CString told = ReadItems(*CPopup::GetShown().back());
    EXPECT_TRUE(Has(told, CString(text::NoReportUntilLogout)) && !Has(told, "0张")) << told;
}

TEST_F(TradeLogin, WhatHasFailedIsThereForHimAloneUntilHeHasClosedIt)
{
    constexpr CommandId kDemo{cmd::SwitchTradingUser.first}, kSecond{kDemo.value + 1};
    const CWnd& reports = GetMgrLm2()->GetReports();
    const auto findList = [&reports] {
        const auto lists = reports.GetChildren();
        const auto shown = std::ranges::find_if(
            lists, [](const CWnd* list) { return list->IsWindowVisible() && dynamic_cast<const CDialog*>(list); });
        return shown == lists.end() ? nullptr : *shown;
    };
    const auto isTold = [&] { return !GetReports().empty() || (findList() && Has(ReadAll(reports), "委托失败")); };
    const auto close = [&] {
        for (CPopup* const popup : CPopup::GetShown())
            SendMessage(reports.GetSafeHwnd(), WM_POPUPNOTIFY(*popup, cmd::CloseAllReports.value));
        if (CWnd* const list = findList()) SendMessage(list->GetSafeHwnd(), WM_CLOSE());
    };
    const auto fail = [this] {
        COrder refused = trader_.MakeOrder("2317.TW", Lm_BS::Sell, 400'000);
        CTestTrader::Send(refused);
    };
    LogIn("demo");
    AddSecondUser();
    for (const int window : {0, kReportsInList}) {
        GetLoginInfo().reportWindow = window;
        fail();
        EXPECT_TRUE(Await(isTold));
        {
            const input::Hurry hurry; // it has come just before his click
            close();
        }
        for (const bool isClosed : {false, true}) {
            if (isClosed) close();
            EXPECT_TRUE(Await([&] { return isTold() != isClosed; }));
            Do(kSecond);
            EXPECT_FALSE(isTold()) << window;
            Do(kDemo);
            input::Settle();
            EXPECT_EQ(isTold(), !isClosed) << window;
        }
    }

    fail();
    EXPECT_TRUE(Await(isTold));
    customer_.Expect({.seen = "以清单取代", .before = [] {
                          const auto& settings = dynamic_cast<const CDialog&>(*GetActiveWindow());
                          settings.GetDlgItem(dialog::ActiveReportSettings::InList)->SetCheck(false);
                      }});
    Do(cmd::ReportSettings);
    EXPECT_TRUE(findList() && GetReports().empty()) << "he has not closed it there, and reads it only there";
    LogOut();
    EXPECT_TRUE(findList()) << "he may have left without seeing it";
    LogIn("second");
    EXPECT_FALSE(isTold());
    LogOut();
    LogIn("demo");
    ExpectReports({"委托失败"});
}

// That an order was accepted or cancelled may be true no more.
TEST_F(TradeLogin, FillsThatHisLogoutTakesAwayBeforeHeCouldReadThemAreToldOnceHeIsBack)
{
    LogIn("demo");
    GetLoginInfo().reportSeconds = 60;
    COrder cancelled = Rest();
    CTestTrader::Send(cancelled, AUTH_OPTION::Cancel);
    ExpectReports({"委托成功", "删单成功"});
    constexpr int kFills = 5;
    const auto buy = [this] {
        COrder order = trader_.MakeOrder("2330.TW", Lm_BS::Buy, 1'000, trader_.GetRestingPrice("2330.TW", Lm_BS::Sell));
        CTestTrader::Send(order);
    };
    for (int number = 0; number < kFills; ++number)
        buy();
    EXPECT_TRUE(Await([] { return GetReports().back() == CString("另有 8 笔回报"); }));
    EXPECT_TRUE(Await([] { return CTestTrader::CountUnread() == kFills; })) << "a crash takes them away too";
    GetLoginInfo().reportSeconds = 1;
    const std::int64_t counted = GetTickCount();
    EXPECT_TRUE(Await([counted] { return GetTickCount() - counted > GetReadingTime(); }));
    GetMgrLm2()->GetReports().TellOwners({});
    EXPECT_EQ(CTestTrader::CountUnread(), kFills - 1U) << "of the others he has read no more than their number";
    GetLoginInfo().reportSeconds = 60;
    const auto readHeading = [] {
        return CPopup::GetShown().empty() ? CString() : CPopup::GetShown().front()->GetItems()[2].text;
    };
    EXPECT_EQ(readHeading(), "委托回报");
    LogOut();
    LogIn("second");
    EXPECT_TRUE(GetReports().empty());
    const CString fill = "完全成交";
    for (const bool isClosed : {false, true}) {
        LogOut();
        LogIn("demo");
        ExpectReports(isClosed ? std::vector<CString>()
                               : std::vector{fill, fill, fill, fill, CString("另有 1 笔回报")});
        EXPECT_EQ(readHeading(), isClosed ? "" : "先前的成交回报");
        for (CPopup* const popup : CPopup::GetShown())
            popup->Close();
    }

    GetLoginInfo().reportSeconds = 1;
    buy();
    ExpectReports({"委托成功", fill});
    EXPECT_TRUE(Await([] { return CTestTrader::CountUnread() == 0; })) << "he has had the time";
    LogOut();
    LogIn("demo");
    EXPECT_TRUE(GetReports().empty());

    CMiniMode& mode = *GetFrameMgr()->FindPart<CMiniMode>();
    mode.SetMiniModeState(MiniState::Hidden);
    buy();
    ExpectReports({"委托成功", fill});
    const std::int64_t told = GetTickCount();
    EXPECT_TRUE(Await([told] { return GetTickCount() - told > GetReadingTime(); }));
    LogOut();
    mode.SetMiniModeState(MiniState::Normal);
    LogIn("demo");
    ExpectReports({fill});
}

TEST_F(TradeLogin, WhatHeHasReadInABoxIsNotToldAgain)
{
    for (const int window : {0, kReportsInList}) {
        LogIn("demo");
        GetLoginInfo().reportWindow = window;
        COrder refused = trader_.MakeOrder("2317.TW", Lm_BS::Sell, 400'000);
        const SendWay way{.owner = &trader_.GetFrame(), .confirm = SendWay::Confirm::Never, .goesOn = true};
        customer_.Expect({"委托失败"});
        EXPECT_TRUE(DealMgr()->SendOrder({std::make_shared<COrder>(refused)}, AUTH_OPTION::New, way));
        EXPECT_TRUE(customer_.AwaitAll());
        input::Settle();
        EXPECT_EQ(CTestTrader::CountUnread(), 0U) << window;
        if (window != 0) {
            Do(cmd::ShowReportList);
            EXPECT_TRUE(Has(ReadAll(GetMgrLm2()->GetReports()), "委托失败")) << "his list has all";
        }
        LogOut();
        LogIn("demo");
        EXPECT_TRUE(GetReports().empty()) << window;
        LogOut();
    }
}

TEST_F(TradeLogin, AListOfReportsThatComesWithHisLoginLeavesTheOrderBarFree)
{
    LogIn("demo");
    COrder refused = trader_.MakeOrder("2317.TW", Lm_BS::Sell, 400'000);
    CTestTrader::Send(refused);
    ExpectReports({"委托失败"});
    LogOut();
    CLoginInfo wanted = GetLoginInfo();
    wanted.reportWindow = kReportsInList;
    wanted.Save(GetUserSettings("OfANewCustomer"));
    LogIn("second"); // for whom it makes way
    LogOut();
    LogIn("demo");
    const CWnd* const list = FindVisible<CWinActReportDlg>(GetMgrLm2()->GetReports());
    ASSERT_TRUE(list);
    const CWnd& bar = CFrameTrading::Of(trader_.GetFrame())->GetTradePaneManager().GetTradePane();
    EXPECT_TRUE(Await([&bar] { return bar.IsWindowVisible(); }));
    EXPECT_TRUE(Await([&] { return Intersect(list->GetWindowRect(), bar.GetWindowRect()).IsEmpty(); }));
}

TEST_F(TradeLogin, AReportReadsTheSameAfterACrash)
{
    LogIn("demo");
    COrder fill = trader_.MakeOrder("2330.TW", Lm_BS::Buy, 5'000);
    fill.ReportFlags = orderreport::Fill;
    fill.ReportType = 88;
    fill.FillVol = fill.MatchVol = 2'000;
    fill.OrderSource = "5";
    EXPECT_TRUE(Has(GetReportContent(fill).order, "网路"));
    COrder change = fill;
    change.ReportFlags = orderreport::Order | orderreport::VolumeChange;
    change.ReportType = 3;
    change.ChangeVol = change.CancelVol = 1'000;
    const std::vector<COrder> told{fill, change};
    CUnreadReports().Store(told);
    for (const COrder& report : told) { // each as if it were another customer's
        const std::vector<COrder> left =
            CUnreadReports().TakeLeft([&report](const COrder& each) { return each.ReportFlags == report.ReportFlags; });
        ASSERT_EQ(left.size(), 1U);
        EXPECT_EQ(GetReportContent(left[0]).order, GetReportContent(report).order);
    }
}

TEST_F(TradeLogin, ManyReportsTakeOneColumnAndWhatWentWrongGoesLast)
{
    LogIn("demo");
    GetLoginInfo().hasReportSound = false;
    CActReportWnd& reports = GetMgrLm2()->GetReports();
    const auto tell = [&, this](int count, unsigned flags) {
        COrder report = trader_.MakeOrder("2330.TW", Lm_BS::Buy, 1'000);
        report.ReportFlags = orderreport::Order | flags;
        for (int number = 0; number < count; ++number)
            reports.FilterOrderReport(report);
        return GetReports();
    };
    const CString good = "委托成功", wrong = "委托失败";
    using Titles = std::vector<CString>;
    EXPECT_EQ(tell(5'000, 0), (Titles{good, good, good, good, "另有 4996 笔回报"}));
    EXPECT_EQ(tell(1, orderreport::Failure), (Titles{good, good, good, "另有 4997 笔回报", wrong}));
    const CString unread = "另有 5002 笔回报，其中 2 笔失败或状态不明";
    EXPECT_EQ(tell(5, orderreport::Failure), (Titles{unread, wrong, wrong, wrong, wrong}));
    input::Settle();
    input::PictureSheet sheet;
    for (const CPopup* const popup : CPopup::GetShown())
        sheet.Add(*popup);
    sheet.Save("trade-many-reports");
    SendMessage(reports.GetSafeHwnd(), WM_POPUPNOTIFY(*CPopup::GetShown().back(), cmd::CloseAllReports.value));
    EXPECT_EQ(GetReports(), Titles{unread});

    GetLoginInfo().reportWindow = kReportsInList;
    tell(1, 0);
    const CXTPReportControl* list = nullptr;
    for (const CWnd* const window : reports.GetChildren()) {
        CWnd* const rows = window->GetDlgItem(dialog::OrderReports::Reports.value);
        if (rows) list = dynamic_cast<CXTPReportControl*>(rows);
    }
    ASSERT_TRUE(list);
    tell(5'000, 0);
    EXPECT_EQ(list->GetRowCount(), 1) << "to lay them out one by one takes half a minute";
    EXPECT_TRUE(Await([list] { return list->GetRowCount() == 5'001; }));
}

TEST_F(TradeLogin, WhatHasGoneWrongAndHadNoRoomIsListedWhereItsCountLeads)
{
    LogIn("demo");
    AddSecondUser();
    CActReportWnd& reports = GetMgrLm2()->GetReports();
    const auto fail = [this, &reports](int number) {
        COrder report = trader_.MakeOrder("2330.TW", Lm_BS::Buy, number * 1'000);
        report.ReportFlags = orderreport::Order | orderreport::Failure;
        report.DealTime = CTime::FromDate(20261228, number);
        reports.FilterOrderReport(report);
    };
    const auto readList = [&reports] {
        CString listed;
        for (const CWnd* const window : reports.GetChildren())
            if (window->IsWindowVisible()) listed += ReadAll(*window);
        return listed;
    };
    for (int number = 1; number <= 6; ++number)
        fail(number);
    ASSERT_TRUE(Has(GetReports().back(), "其中 2 笔失败"));
    SendMessage(reports.GetSafeHwnd(), WM_POPUPNOTIFY(*CPopup::GetShown().back(), cmd::OpenOrderReport.value));
    input::Settle();
    const CString listed = readList();
    EXPECT_TRUE(Has(listed, "5张") && Has(listed, "6张") && !Has(listed, "4张")) << listed;

    CPopup::GetShown().front()->Close();
    fail(7); // in its place
    GetLoginInfo().reportWindow = kReportsInList;
    for (const int user : {1, 0})
        Do({cmd::SwitchTradingUser.first + user});
    input::Settle();
    const CString all = readList();
    EXPECT_TRUE(Has(all, "7张") && all.find("7张") < all.find("6张") && all.find("5张") < all.find("4张")) << all;
}

TEST_F(TradeLogin, ARowAloneClaimsNothingThatItDoesNotKnow)
{
    const auto row = [](const char* fields) {
        const CString text = Format("5=1^2=78;3=A0002;7=B;%s;12=20261228 100000250", fields);
        return Replace(Replace(Replace(text, "=", "\x06"), ";", "\x07"), "^", "\x05");
    };
    const std::pair<const char*, const char*> kRows[] = {{"4=0;5=2330;8=2000;10=0", "买进 整股 %s 2张 "},
                                                         {"4=9;5=7502;8=1501;10=20.5", "买进 兴柜 %s 1501股 20.5元"}};
    LogIn("demo");
    for (const auto& [fields, expected] : kRows) {
        const std::optional<ReportRow> read = CReportRows().Read(row(fields));
        ASSERT_TRUE(read);
        const COrder report = CReportRows::MakeReport(*read);
        EXPECT_EQ(GetReportContent(report).order, Format(CString(expected), report.FormatSymbolString()));
    }
}

TEST(TradeLoginTexts, ReportsAreWordedAsTheirServiceWants)
{
    using namespace orderreport;
    const ITSConfig service(ParseXml(R"(<Service><Exchanges><Exchange ID="HK" Name="港交所"/></Exchanges>
        <Sources><Source Kind="1" Code="5" Text="网路"/><Source Kind="2" Code="5" Text="语音"/></Sources>
        <Reports ForeignTotals="1"><Report Kind="1" ID="9" Text="委托逾时" Detail="请查询委托"/>
        <Report Kind="2" ID="88" Text="成交"/></Reports></Service>)"));
    const COrder foreign{.TT = Lm_TT::Overseas,
                         .ProdID = "0005.HK",
                         .BS = Lm_BS::Buy,
                         .Price = 60.5,
                         .PriceDP = 1,
                         .Vol = 900,
                         .CurrencyID = "HKD",
                         .MatchVol = 300,
                         .CancelVol = 200,
                         .FillVol = 100,
                         .ChangeVol = 50};
    COrder unanswered = foreign;
    unanswered.StateWord = orderstate::Unknown;
    const COrder stock{.TT = Lm_TT::Regular, .ProdID = "2330.TW", .Price = 580, .Vol = 1'000, .OrderSource = "5"};
    const COrder future{.TT = Lm_TT::Futures, .ProdID = "TX.TF", .Price = 900, .Vol = 2, .OrderSource = "5"};
    COrder resting = future;
    resting.Cond = Lm_COND::ROD;
    COrder filled = future, settled = future;
    filled.ReportType = settled.ReportType = 88;
    filled.MatchVol = settled.MatchVol = 2;
    filled.ReportText1 = "成交";
    settled.ReportText1 = "到期结算";
    const COrder finished{
        .ProdID = "2330.TW", .TSID = "BRUX_RPS", .ReportText1 = "已触发", .ReportText2 = "停损单已送出"};
    const COrder wordless{.TT = Lm_TT::Regular, .ReportType = 9};
    const std::tuple<COrder, unsigned, const char*, const char*> kReports[] = {
        {wordless, 0, "委托逾时", "请查询委托"},
        {foreign, Order | Reservation, "预约成功", "买进  港交所  0005\n预约委托 900股, 60.5 HKD"},
        {foreign, Fill, "部分成交", "已取消 200股, 已成交 300股\n本次成交　100股, 成交价 60.5 HKD"},
        {foreign, Order | VolumeChange, "改量成功", "已成交 300股\n取消股数 50股 成功"},
        {foreign, Order | Cancellation, "删单成功", "已成交 300股\n委托单删除成功"},
        {foreign, Order | Cancellation | Failure, "删单失败", "0005\n委托单删除失败"},
        {unanswered, Order, "委托状态不明", "900股, 60.5 HKD"},
        {unanswered, Order | Cancellation, "删单状态不明", "0005"},
        {stock, Order, "委托成功", "元 网路"},
        {future, Order, "委托成功", "点 语音"},
        {future, Order | PriceChange, "改价成功", "改价 900点 语音"},
        {filled, Fill, "完全成交", "点 语音"},
        {settled, Fill, "到期结算", "点 语音"},
        {resting, Order | PriceChange, "改价成功", "TX 改价 ROD 900点 语音"},
        {finished, Order, "已触发", "停损单已送出"},
    };
    for (auto [report, flags, title, end] : kReports) {
        report.ReportFlags = flags;
        const ReportContent content = GetReportContent(report, service);
        EXPECT_EQ(content.title, title);
        EXPECT_TRUE(content.order.ends_with(end)) << content.order;
    }
}

TEST(TradeLoginTexts, AccountsAreMaskedAndOrdersGoIntoAddresses)
{
    const std::pair<const char*, const char*> kMasks[] = {
        {"12345678-9", "1234****-9"}, {"1234567", "123****"}, {"1234", "1234"}, {"12-345678", "12-345678"}};
    for (const auto& [account, masked] : kMasks)
        EXPECT_EQ(MaskAccount(account), masked);
    for (const auto& [price, shown] : {std::pair(100.0, "100.00"), std::pair(17.5, "17.50"), std::pair(0.235, "0.235")})
        EXPECT_EQ(BuildWebOrderFields({.ProdID = "2330.TW", .BS = Lm_BS::Buy, .Price = price}),
                  CString("&f=2330&g=B&h=0&i=") + shown);
}
} // namespace
