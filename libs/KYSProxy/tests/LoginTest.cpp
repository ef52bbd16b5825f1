#include "KYSProxy/Directory.h"
#include "KYSProxy/KYSProxy.h"
#include "testing/Steps.h"
#include "ui/Wait.h"
#include "ui/Wnd.h"

namespace
{
// Answers as the test wants it.
class TestDirectory : public IDirectory
{
public:
    LoginAnswer Login(const LoginRequest& request, IDirectoryReceiver& receiver, const CEvent& cancelled) override
    {
        if (request.account == "slow") cancelled.Wait();
        if (earlyEvent) receiver.OnEvent(*earlyEvent);
        return answer;
    }
    void Logout() override { loggedOut.SetEvent(); }
    bool ChangePassword(const CString& password, CString& reason) override
    {
        reason = password.empty() ? "too short" : "";
        return !password.empty();
    }
    std::vector<UpdateItem> GetUpdates(const UpdateQuery&) override { return updates; }

    LoginAnswer answer{LoginStatus::Accepted, {}, {.values = {{{LoginValue::Exchanges, ""}, "1,7"}}}};
    std::optional<LoginEvent> earlyEvent;
    std::vector<UpdateItem> updates;
    CEvent loggedOut;
};

// Writes down what it is told.
class Listener : public CWnd
{
public:
    Listener()
    {
        On(WM_LOGINSTATUS, &Listener::OnStatus);
        On(WM_LOGINEVENT, &Listener::OnEvent);
        On(WM_KYSNOTIFY, &Listener::OnNotify);
        Create({});
    }
    ~Listener() override { DestroyWindow(); }

    // What was told since the last call; waits until there is something.
    CString Take()
    {
        while (told_.empty())
            WaitWithMessages({news_}, 60'000);
        input::Settle();
        return std::exchange(told_, {});
    }
    bool IsSilent()
    {
        input::Settle();
        return told_.empty();
    }

private:
    void Write(const CString& text)
    {
        told_ += text;
        news_.SetEvent();
    }
    void OnStatus(LoginStatus status) { Write(Format("status %d;", static_cast<int>(status))); }
    void OnEvent(LoginEvent event) { Write(Format("event %d;", static_cast<int>(event))); }
    void OnNotify(KYSNotify notify)
    {
        if (const auto* command = std::get_if<KYSCommand>(&notify))
            Write(Format("command %d \"%s\";", static_cast<int>(command->event), command->text));
        if (const auto* holdings = std::get_if<HoldingsChange>(&notify)) Write(holdings->account + " holds;");
        if (const auto* service = std::get_if<TradingServiceState>(&notify))
            Write(Format("%s %d;", service->service, service->connected));
    }

    CString told_;
    CEvent news_;
};

class Login : public testing::Test
{
protected:
    Login()
    {
        KYSInit(directory, "1.0,TW,Test");
        KYSSetNotify(manager.GetSafeHwnd());
    }
    ~Login() override { KYSFini(); }

    const std::shared_ptr<TestDirectory> directory = std::make_shared<TestDirectory>();
    Listener manager;
    Listener dialog;
};

TEST_F(Login, ItsOutcomeIsToldOnceAndBeforeAllElse)
{
    directory->earlyEvent = LoginEvent::LoggedInElsewhere;
    ASSERT_TRUE(KYSLogin(dialog.GetSafeHwnd(), {.account = "demo"}));
    EXPECT_TRUE(KYSIsLogin());
    EXPECT_EQ(dialog.Take(), "status 0;");
    CString exchanges;
    EXPECT_TRUE(KYSGetLoginInfo(LoginValue::Exchanges, exchanges));
    EXPECT_EQ(exchanges, "1,7");
    EXPECT_EQ(manager.Take(), "event 1;");

    KYSLogout(dialog.GetSafeHwnd());
    EXPECT_FALSE(KYSIsLogin());
    EXPECT_EQ(dialog.Take(), "status 999;");
    KYSLogout(dialog.GetSafeHwnd());
    EXPECT_TRUE(dialog.IsSilent());
    EXPECT_TRUE(KYSGetLoginInfo(LoginValue::Exchanges, exchanges)); // who logs out still looks at them
}

TEST_F(Login, RefusalsLeaveNobodyLoggedIn)
{
    directory->answer = {LoginStatus::Told, "closed today", {}};
    KYSLogin(dialog.GetSafeHwnd(), {});
    EXPECT_EQ(dialog.Take(), "status 10;");
    EXPECT_FALSE(KYSIsLogin());
    EXPECT_EQ(KYSLastError(), "closed today");

    directory->answer = {LoginStatus::Accepted, {}, {}}; // without any exchange
    KYSLogin(dialog.GetSafeHwnd(), {});
    EXPECT_EQ(dialog.Take(), "status 98;");
    EXPECT_FALSE(KYSIsLogin());
}

TEST_F(Login, AnAbortedOneIsNeverAnswered)
{
    KYSLogin(dialog.GetSafeHwnd(), {.account = "slow"});
    KYSLogout();
    EXPECT_TRUE(directory->loggedOut.Wait(60'000)); // so its answer has come by now
    EXPECT_TRUE(dialog.IsSilent());
    EXPECT_FALSE(KYSIsLogin());
    KYSLogin(dialog.GetSafeHwnd(), {.account = "demo"});
    EXPECT_EQ(dialog.Take(), "status 0;");
}

TEST_F(Login, AskedChecksAreAnsweredAndTheRestOnlyWithNews)
{
    KYSLogin(dialog.GetSafeHwnd(), {});
    EXPECT_EQ(dialog.Take(), "status 0;");
    KYSVersionCheck();
    EXPECT_EQ(manager.Take(), "event 5;");
    directory->updates = {{"App", {{"setup", "2.0", "https://host/setup", ""}}}};
    KYSVersionCheck();
    EXPECT_EQ(manager.Take(), "event 5;");
    EXPECT_EQ(KYSGetUpdateInfo(LoginEvent::NewVersion).at(0).name, "App");
    EXPECT_TRUE(KYSChangePwd("new"));
    EXPECT_FALSE(KYSChangePwd(""));
    EXPECT_EQ(KYSLastError(), "too short");
}

TEST_F(Login, CallsComeBackAsMessages)
{
    KYSCall(ProgramEvent::ConnectionState, "3 ");
    EXPECT_TRUE(KYSGetAppInitState() == AppInitState::None);
    EXPECT_EQ(manager.Take(), "command 18 \"3\";");
}

TEST_F(Login, TradingServicesTellOnlyWhatChanged)
{
    KYSSetTSStatus("TS", false);
    KYSSetAccountHolding("TS", "A1", 0, "2330.TW");
    KYSSetAccountHolding("TS", "A1", 0, "2330.TW");
    KYSSetTSStatus("TS", true);
    EXPECT_EQ(manager.Take(), "A1 holds;TS 1;");
    EXPECT_EQ(KYSGetTSAccounts("TS").at(0).symbols, "2330.TW");

    KYS_TDATE date;
    EXPECT_FALSE(KYSGetTDate("TS", -1, date));
    KYSSetTDate("TS", 100, {.date = CTime(1)});
    KYSSetTDate("TS", 0, {.date = CTime(2)});
    EXPECT_TRUE(KYSGetTDate("TS", -1, date));
    EXPECT_EQ(date.date, CTime(2));
    EXPECT_FALSE(KYSGetTDate("TS", 3, date));
}

TEST_F(Login, EarlierDataServeUntilTheFirstLogin)
{
    CString text = "old";
    EXPECT_TRUE(KYSGetLoginInfo(LoginValue::FullUserID, text)); // the program can't start without it
    EXPECT_EQ(text, "");
    KYSDefaultLogin("<Result><Data Code='0'><Exch>1</Exch><App/><Features>BRUX01</Features><RTServer>push</RTServer>"
                    "<RTPort>443</RTPort><ExchAuth><Exch ID='1' Valid='Y'/><Exch ID='7' Valid='N'/></ExchAuth>"
                    "<HelpSite><App ID='TSAP' Help='help'/></HelpSite></Data></Result>");
    EXPECT_TRUE(KYSGetLoginInfo(LoginValue::Help, text, "TSAP"));
    EXPECT_EQ(text, "help");
    EXPECT_TRUE(KYSGetUserExtraValue("Features", text));
    EXPECT_EQ(text, "BRUX01");
    EXPECT_FALSE(KYSGetUserExtraValue("Echo", text));
    EXPECT_EQ(text, "BRUX01");
    EXPECT_EQ(KYSGetRvSInfo().pushPort, 443);
    const std::vector<RightsRecord> rights = KYSGetLoginInfoAuth(RightsKind::Exchanges);
    ASSERT_EQ(rights.size(), 2);
    EXPECT_TRUE(rights[0].valid && !rights[1].valid);
}

TEST_F(Login, ServerGroupsAreChangedByNameOrInTurn)
{
    directory->answer.data.groups = {{"1", "North", "n", {.push = "a"}}, {"2", "North 2", "s", {.push = "b"}}};
    KYSLogin(dialog.GetSafeHwnd(), {});
    dialog.Take();
    CString text;
    EXPECT_TRUE(KYSGetLoginInfo(LoginValue::ServerGroupNames, text));
    EXPECT_EQ(text, "North;North 2");
    EXPECT_TRUE(KYSServerGroupNext("North 2"));
    EXPECT_EQ(KYSGetRvSInfo().push, "b");
    EXPECT_FALSE(KYSServerGroupNext("South"));
    EXPECT_TRUE(KYSServerGroupNext());
    KYSGetLoginInfo(LoginValue::ServerGroup, text);
    EXPECT_EQ(text, "1");
}
} // namespace
