#include "resources/dialogs/Login.h"
#include "KYSProxy/Directory.h"
#include "bars/KYToolBar.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Xml.h"
#include "core/testing/TestFolder.h"
#include "edition/Language.h"
#include "frame/MainFrame.h"
#include "menus/UsableMenu.h"
#include "program/FrameMgr.h"
#include "program/MsgBoardDlg.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Notices.h"
#include "resources/dialogs/Program.h"
#include "resources/menus/Frame.h"
#include "services/KywMgr.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/Popup.h"
#include "ui/Screen.h"

namespace
{
using Item = dialog::Login;
constexpr const char* kOneServer = "<Config><Server><Kys Name='North' IP='n' Path='p'/></Server></Config>";
constexpr ConnectState kWithoutData = ConnectState::DataLost; // whoever logs in here: there is no market

// Knows one customer, and fails as the server of the request wants it.
class TestDirectory : public IDirectory
{
public:
    LoginAnswer Login(const LoginRequest& request, IDirectoryReceiver& events, const CEvent& cancelled) override
    {
        receiver = &events;
        {
            const std::scoped_lock guard(gate_);
            asked_ += request.path + " ";
        }
        if (request.path == "silent") cancelled.Wait();
        if (request.path == "broken") return {LoginStatus::ServerError, {}, {}};
        if (request.password != "right") return {LoginStatus::WrongPassword, {}, {}};
        return {LoginStatus::Accepted, {}, {.values = values}};
    }
    void Logout() override {}
    bool ChangePassword(const CString& password, CString& reason) override
    {
        if (password == "easy") reason = "too easy";
        return reason.empty();
    }
    std::vector<UpdateItem> GetUpdates(const UpdateQuery& query) override
    {
        if (query.kind != LoginEvent::NewMessages || query.lastMessage >= 101) return {};
        return {{"SysMsgUpdate", {{"Closed today", "20261226093000-100"}, {"Open again", "20261227081500-101"}}}};
    }

    std::map<std::pair<LoginValue, CString>, CString> values{{{LoginValue::Exchanges, ""}, "1"}};
    IDirectoryReceiver* receiver = nullptr;

    CString GetAsked() // the paths of all logins
    {
        const std::scoped_lock guard(gate_);
        return asked_;
    }

private:
    std::mutex gate_;
    CString asked_;
};

class LoginDialog : public testing::Test
{
protected:
    // A running program with these login servers.
    void Start(const char* servers)
    {
        LoadLanguageLibrary(0);
        ReplaceFile("Kys.cfg", servers);
        services = std::make_unique<CKywMgr>(directory, GuestAccount{"guest", "wrong"});
        frames = std::make_unique<CFrameMgr>();
        ASSERT_TRUE(services->InitPre() && frames->Init() && frames->CreateMainFrame());
    }
    void TearDown() override
    {
        services->Term();
        frames.reset();
        services.reset();
        GetLoginInfo() = {};
    }

    // The customer presses the button in the main window and does these steps in the dialog.
    void LogIn(std::vector<std::function<void()>> steps)
    {
        input::During(std::move(steps), [this] { frames->ExecuteCommand(cmd::Login); });
    }

    static CDialog& Dialog() { return dynamic_cast<CDialog&>(*GetActiveWindow()); }
    static void Press(ControlId<CButton> button) { Dialog().GetDlgItem(button)->Click(); }
    static void EnterPassword(const CString& password)
    {
        Dialog().GetDlgItem(Item::Password)->SetWindowText(password);
        Press(Item::Ok);
        AwaitAnswer();
    }
    static void AwaitAnswer()
    {
        while (GetFrameMgr()->GetConnectionState() == ConnectState::LoggingIn) {
            input::AwaitMessage();
            input::Settle();
        }
    }
    // Once it has slid to its place.
    static CPopup& AwaitNotice()
    {
        EXPECT_TRUE(Await([] {
            const auto& shown = CPopup::GetShown();
            return !shown.empty() && shown.front()->GetWindowRect().bottom == GetMonitors().front().workArea.bottom;
        }));
        return *CPopup::GetShown().at(0);
    }
    // A customer is logged in when somebody else comes with his name.
    CPopup& LoseLogin()
    {
        Start(kOneServer);
        LogIn({[] { EnterPassword("right"); }});
        directory->receiver->OnEvent(LoginEvent::LoggedInElsewhere);
        return AwaitNotice();
    }
    static CString GetReport() { return Dialog().GetDlgItem(Item::Report)->GetWindowText(); }

    const CTestFolder folder;
    const std::shared_ptr<TestDirectory> directory = std::make_shared<TestDirectory>();
    std::unique_ptr<CKywMgr> services;
    std::unique_ptr<CFrameMgr> frames;
};

TEST_F(LoginDialog, SaysThatThePasswordIsWrongAndLetsTheCustomerTryAgain)
{
    Start(kOneServer);
    LogIn({
        [] { input::SavePicture(Dialog(), "login"); },
        [] { EnterPassword("false"); },
        [] { EXPECT_NE(Find(GetReport(), "帐号ID或是密码错误"), -1); },
        [] { EXPECT_EQ(Dialog().GetDlgItem(Item::Ok)->GetWindowText(), "登入"); },
        [] { input::SavePicture(Dialog(), "login-refused"); },
        [] { EnterPassword("right"); },
    });
    EXPECT_EQ(frames->GetConnectionState(), kWithoutData);
    EXPECT_EQ(GetLoginInfo().userName, "guest");
}

TEST_F(LoginDialog, OffersTheBackupServersOneAfterTheOther)
{
    Start("<Config><Server EnableHostSel='1'><Kys Name='North' IP='n' Path='broken'/>"
          "<Kys IP='b' Path='good' Backup='1'/><Kys IP='c' Path='broken' Backup='1'/></Server></Config>");
    LogIn({
        [] { EnterPassword("right"); },
        [] { EXPECT_EQ(input::AnswerBox(DialogResult::Yes), "登入备援主机伺服器?"); },
        [] { AwaitAnswer(); },
        [] { input::SavePicture(*GetActiveWindow()->GetParent(), "login-backup"); },
        [] { input::AnswerBox(DialogResult::Yes); },
        [] { AwaitAnswer(); },
    });
    EXPECT_EQ(directory->GetAsked(), "broken broken good ");
    EXPECT_EQ(frames->GetConnectionState(), kWithoutData);
}

TEST_F(LoginDialog, CanBeGivenUpWhenTheServerIsSilentButNotByADoubleClick)
{
    Start("<Config><Server><Kys IP='n' Path='silent'/></Server></Config>");
    LogIn({
        [] {
            const input::Hurry customer;
            input::Click(*Dialog().GetDlgItem(Item::Password), {5, 5});
            input::Type("right");
            input::Click(*Dialog().GetDlgItem(Item::Ok), {5, 5});
            input::DoubleClick(*Dialog().GetDlgItem(Item::Ok), {5, 5});
            input::HoldKey(VK_RETURN, true);
            input::HoldKey(VK_RETURN, false);
        },
        [] { EXPECT_FALSE(Dialog().GetDlgItem(Item::Cancel)->IsWindowEnabled()); },
        [] { Press(Item::Ok); },
        [] { EXPECT_EQ(Dialog().GetDlgItem(Item::Ok)->GetWindowText(), "登入"); },
        [] { Press(Item::Cancel); },
    });
    EXPECT_EQ(frames->GetConnectionState(), ConnectState::LoggedOut);
}

TEST_F(LoginDialog, LeavesNoLoginBehindWhenItIsClosed)
{
    Start("<Config><Server><Kys IP='n' Path='silent'/></Server></Config>");
    for (int attempt = 0; attempt < 2; ++attempt) {
        LogIn({[] { Press(Item::Ok); }, [] { input::Close(Dialog()); }});
        EXPECT_EQ(frames->GetConnectionState(), ConnectState::LoggedOut);
    }
}

struct Input {
    const char* account;
    const char* password;
    const char* address;
    const char* complaint;
};

TEST_F(LoginDialog, SaysWhatIsMissing)
{
    Start("<Config><Server/></Config>");
    std::vector<std::function<void()>> steps;
    for (const Input& each : {Input{"a", "b", "localhost", "伺服器位址错误"},
                              Input{"a", "b", "1.2.3", "伺服器位址错误"},
                              Input{"a", "b", "1.2.3.x4", "伺服器位址错误"},
                              Input{"", "b", "1.2.3.4", "输入帐号密码错误"},
                              Input{"a", " ", "1.2.3.4", "输入帐号密码错误"}}) {
        steps.push_back([each] {
            Dialog().GetDlgItem(Item::Account)->SetWindowText(each.account);
            Dialog().GetDlgItem(Item::Password)->SetWindowText(each.password);
            Dialog().GetDlgItem(Item::Address)->SetWindowText(each.address);
            Press(Item::Ok);
        });
        steps.push_back([each] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), each.complaint); });
    }
    steps.push_back([] { Press(Item::Cancel); });
    LogIn(std::move(steps));
    EXPECT_EQ(directory->GetAsked(), "");
}

TEST_F(LoginDialog, LogsInByItselfUntilTheCustomerHasLoggedOut)
{
    Start(kOneServer);
    GetLoginInfo().userName = "mine";
    GetLoginInfo().password = "right";
    GetLoginInfo().autoLogin = AutoLogin::On;
    LogIn({[] { AwaitAnswer(); }});
    EXPECT_EQ(frames->GetConnectionState(), kWithoutData);
    services->GetMgrKys().Logout();
    LogIn({[] {
        Dialog().GetDlgItem(Item::Account)->SetWindowText("another"); // who has not chosen it
        EnterPassword("right");
    }});
    EXPECT_EQ(GetLoginInfo().userName, "another");
    EXPECT_EQ(GetLoginInfo().autoLogin, AutoLogin::Off);
}

TEST_F(LoginDialog, ALoginThatEndsIsToldInANoticeThatLeadsBack)
{
    CPopup& notice = LoseLogin();
    EXPECT_EQ(frames->GetConnectionState(), ConnectState::LoggedOut);
    input::SavePicture(notice, "notice");

    const auto& items = notice.GetItems();
    const auto link = std::ranges::find(items, cmd::LoginFromNotice.value, &PopupItem::id);
    ASSERT_NE(link, items.end());
    CMainFrame& frame = *frames->GetActiveFrame();
    frame.SetWindowPlacement({ShowState::Minimized, frame.GetWindowPlacement().normal});
    input::During({[] { Press(Item::Cancel); }}, [&] { input::Click(notice, link->rect.CenterPoint()); });
    EXPECT_NE(frame.GetWindowPlacement().state, ShowState::Minimized) << "once logged in he would see nothing";
}

TEST_F(LoginDialog, ThatNoticeGoesOnceHeIsBack)
{
    LoseLogin();
    LogIn({[] { EnterPassword("right"); }});
    EXPECT_TRUE(CPopup::GetShown().empty());
}

// By the server's clock, which may be years away from this computer's.
TEST_F(LoginDialog, ALoginMayLastOnlyForATime)
{
    Start(kOneServer);
    directory->values[{LoginValue::ServerTime, ""}] = "20300101-093000";
    directory->values[{LoginValue::LogoutTime, ""}] = "20300101-093000";
    LogIn({[] { EnterPassword("right"); }});
    EXPECT_EQ(AwaitNotice().GetDlgItem(1)->GetWindowText(), "系统自动登出");
}

TEST_F(LoginDialog, NewRightsNeedNoPassword)
{
    Start(kOneServer);
    LogIn({[] { EnterPassword("right"); }});
    directory->receiver->OnEvent(LoginEvent::RightsChanged);
    EXPECT_TRUE(
        Await([this] { return directory->GetAsked() == "p p " && frames->GetConnectionState() == kWithoutData; }));
}

int CountUseless(const CMenu& menu, CCmdTarget& target)
{
    int count = 0;
    for (const CMenu::Item& item : menu.GetItems()) {
        if (item.popup) count += item.popup->IsEmpty() ? 1 : CountUseless(*item.popup, target);
        else if (!item.IsSeparator() && !target.GetCommandFace(item.command).isHandled) ++count;
    }
    return count;
}

TEST_F(LoginDialog, MenusHoldOnlyWhatWorks)
{
    Start(kOneServer);
    const CMenu tray = GetUsableMenu(menu::Tray, *frames);
    EXPECT_TRUE(CMenu(tray).Find(cmd::Exit));
    EXPECT_EQ(CountUseless(tray, *frames), 0);
    frames->SetConnectionState(ConnectState::LoggedIn);
    CMainFrame& frame = *frames->GetMainFrame(0);
    const CMenu main = GetUsableMenu(menu::MainFrame, frame);
    EXPECT_TRUE(CMenu(main).Find(cmd::LogoutFromMenu));
    EXPECT_EQ(CountUseless(main, frame), 0);
}

TEST_F(LoginDialog, IsFollowedByALogoutFromTheMenuOrTheToolBar)
{
    Start(kOneServer);
    LogIn({[] { EnterPassword("right"); }});
    CMainFrame& frame = *frames->GetMainFrame(0);
    input::During({[] { EXPECT_EQ(input::AnswerBox(DialogResult::No), "确定登出?"); }},
                  [&] { frame.ExecuteCommand(cmd::LogoutFromMenu); });
    EXPECT_NE(frames->GetConnectionState(), ConnectState::LoggedOut);
    frame.SetWindowPlacement({ShowState::Normal, {0, 0, 1'280, 600}}); // room for all buttons
    input::Settle();
    const CToolBar& bar = frame.GetToolBars().GetBar(CMainToolBars::Bar::Standard);
    input::During({[] { input::AnswerBox(DialogResult::Yes); }},
                  [&] { input::Click(bar, bar.GetItemRect(cmd::Logout).CenterPoint()); });
    EXPECT_EQ(frames->GetConnectionState(), ConnectState::LoggedOut);
    EXPECT_FALSE(bar.IsShown());
}

TEST_F(LoginDialog, TwoWindowsAskOnceAboutALogout)
{
    Start(kOneServer);
    LogIn({[] { EnterPassword("right"); }});
    ASSERT_TRUE(frames->CreateMainFrame());
    int answers = 0;
    const auto answer = [&answers] {
        EXPECT_EQ(input::AnswerBox(DialogResult::Yes), "确定登出?");
        ++answers;
    };
    const auto askAgain = [&] {
        for (int place = 0; place < frames->GetMainFrameCount(); ++place)
            frames->GetMainFrame(place)->ExecuteCommand(cmd::LogoutFromMenu);
        EXPECT_EQ(answers, 0);
        if (answers > 0) answer();
    };
    input::During({askAgain, answer}, [this] { frames->GetMainFrame(0)->ExecuteCommand(cmd::LogoutFromMenu); });
    EXPECT_EQ(frames->GetConnectionState(), ConnectState::LoggedOut);
}

TEST_F(LoginDialog, MessagesOfTheBrokerageComeUntilTheyAreClosed)
{
    Start(kOneServer);
    LogIn({[] { EnterPassword("right"); }});
    directory->receiver->OnEvent(LoginEvent::NewMessages);
    CPopup& notice = AwaitNotice();
    EXPECT_EQ(notice.GetDlgItem(1)->GetWindowText(), "12/26 09:30  Closed today\n12/27 08:15  Open again");
    input::Click(notice, {288, 16});
    EXPECT_TRUE(Await([] { return CPopup::GetShown().empty(); }));
    directory->receiver->OnEvent(LoginEvent::NewMessages);
    directory->receiver->OnEvent(LoginEvent::LoggedInElsewhere); // answered after the messages
    AwaitNotice();
    EXPECT_EQ(frames->GetConnectionState(), ConnectState::LoggedOut);
    EXPECT_EQ(CPopup::GetShown().size(), 1);
}

struct NewPassword {
    const char* old;
    const char* chosen;
    const char* again;
    const char* answer;
};

TEST_F(LoginDialog, APasswordIsChangedOnceAllIsRight)
{
    using Field = dialog::ChangePassword;
    Start(kOneServer);
    LogIn({[] { EnterPassword("right"); }});
    std::vector<std::function<void()>> steps{[] { input::SavePicture(Dialog(), "change-password"); }};
    for (const NewPassword& each : {NewPassword{"right", " ", "new", "新密码: 密码不可空白"},
                                    NewPassword{"Right", "new", "new", "密码错误"},
                                    NewPassword{"right", "new", "New", "新密码与确认密码不符"},
                                    NewPassword{"right", "easy", "easy", "too easy"},
                                    NewPassword{"right", "new", "new", "密码变更成功"}}) {
        steps.push_back([each] {
            Dialog().GetDlgItem(Field::OldPassword)->SetWindowText(each.old);
            Dialog().GetDlgItem(Field::NewPassword)->SetWindowText(each.chosen);
            Dialog().GetDlgItem(Field::Again)->SetWindowText(each.again);
            Press(Field::Ok);
        });
        steps.push_back([each] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), each.answer); });
    }
    input::During(std::move(steps), [this] { frames->ExecuteCommand(cmd::ChangeLoginPassword); });
    EXPECT_EQ(GetLoginInfo().password, "new");
}

TEST_F(LoginDialog, TheLogOfTheConnectionsTellsTheDay)
{
    Start(kOneServer);
    frames->ExecuteCommand(cmd::QuoteLog);
    LogIn({[] { EnterPassword("right"); }});
    frames->AddCommLog(Connection::Quotes, "slow & late");
    const auto dialogs = frames->GetChildren();
    const auto isLog = [](const CWnd* window) { return dynamic_cast<const CCommLogDlg*>(window) != nullptr; };
    const auto log = std::ranges::find_if(dialogs, isLog);
    ASSERT_NE(log, dialogs.end());
    input::SavePicture(**log, "communication-log");
    EXPECT_EQ((*log)->GetWindowText(), "即时报价通讯记录");
    const auto& entries = *dynamic_cast<CDialog&>(**log).GetDlgItem(dialog::CommunicationLog::Entries);
    const std::vector<CCommLogEntry> stored = CCommLog(Connection::Quotes).Load();
    const std::vector<CString> told{
        "系统开启", "连接到 RTSvr 失败", "已登入", GetConnectionStateText(kWithoutData), "slow & late"};
    ASSERT_EQ(stored.size(), told.size());
    ASSERT_EQ(entries.GetItemCount(), told.size());
    for (int row = 0; row < std::ssize(told); ++row)
        EXPECT_EQ(entries.GetItemText(row, 1), told[row]);
    EXPECT_EQ(stored.back().text, "slow & late");
    EXPECT_EQ(CCommLog(Connection::Reports).Load().size(), 2);
}

TEST(CommLog, IsADocumentAndLosesOnlyTheLineThatWasTorn)
{
    const CTestFolder folder;
    const CTime now = CTime::GetCurrentTime();
    const CString path = Format("CommLog\\CommRT%08d.xml", now.GetDate());
    for (const char* text : {"one", "two"})
        CCommLog(Connection::Quotes).Add({now, text});
    CString contents;
    ReadFile(path, contents);
    EXPECT_EQ(ParseXml(contents).GetChildren("Log").size(), 2);

    ReplaceFile(path, Left(contents, Find(contents, "two")));
    CCommLog(Connection::Quotes).Add({now, "three"});
    const std::vector<CCommLogEntry> entries = CCommLog(Connection::Quotes).Load();
    ASSERT_EQ(entries.size(), 2);
    EXPECT_EQ(entries[0].text + entries[1].text, "onethree");
}

TEST_F(LoginDialog, SaysWhyTheLastLoginEndedAlsoWhenNoticesAreOff)
{
    Start(kOneServer);
    LogIn({[] { EnterPassword("right"); }});
    GetLoginInfo().showNotices = false;
    services->GetMgrKys().EndLogin("系统维护");
    for (const bool isTold : {true, false}) {
        LogIn({[=] {
            EXPECT_EQ(Find(GetReport(), "系统维护") >= 0, isTold);
            Press(Item::Cancel);
        }});
    }
}

TEST_F(LoginDialog, IsNotDroppedWhileAnotherDialogIsOpen)
{
    Start(kOneServer);
    input::During({[this] { PostMessage(frames->GetSafeHwnd(), WM_COMMAND(cmd::Login)); },
                   [] { EnterPassword("right"); },
                   [] { input::Close(Dialog()); }},
                  [this] { frames->ExecuteCommand(cmd::NetworkSettings); });
    EXPECT_EQ(frames->GetConnectionState(), kWithoutData);
}

// His own stay: the login may have ended while he was at work.
TEST_F(LoginDialog, EndsWhatAnotherCustomerHasLeftOpen)
{
    Start(kOneServer);
    directory->values[{LoginValue::RealTimeKey, ""}] = "the guest's";
    LogIn({[] { EnterPassword("right"); }});
    directory->values.erase({LoginValue::RealTimeKey, ""});
    const auto logOut = [this] {
        services->GetMgrKys().Logout();
        PostMessage(frames->GetSafeHwnd(), WM_COMMAND(cmd::Login));
    };
    const auto logInAs = [](const CString& account) {
        return [account] {
            Dialog().GetDlgItem(Item::Account)->SetWindowText(account);
            EnterPassword("right");
        };
    };
    const auto askForPassword = [this] { frames->ExecuteCommand(cmd::ChangeLoginPassword); };
    frames->GetNotices().Show(PushedMessage{.title = "for the guest alone"});
    ShowMessageBoard();
    const HWND board = frames->GetActiveFrame()->GetChildren().back()->GetSafeHwnd();
    input::During({logOut, logInAs("GUEST"), [] { Press(dialog::ChangePassword::Cancel); }}, askForPassword);
    EXPECT_EQ(CPopup::GetShown().size(), 1U);
    EXPECT_TRUE(FromHandle(board));
    EXPECT_EQ(GetLoginInfo().realTimeKey, "the guest's");
    input::During({logOut, logInAs("another")}, askForPassword);
    EXPECT_EQ(GetLoginInfo().userName, "another");
    EXPECT_EQ(GetLoginInfo().realTimeKey, "");
    EXPECT_TRUE(CPopup::GetShown().empty());
    EXPECT_FALSE(FromHandle(board));
}

// A click beside it would bring that one forward, and the dialog be out of sight.
TEST_F(LoginDialog, StandsBeforeTheMainWindowThatHidesTheOthers)
{
    Start(kOneServer);
    ASSERT_TRUE(frames->CreateMainFrame());
    LogIn({[this] {
        EXPECT_EQ(GetOwnerFrame(Dialog()), frames->GetMainFrame(1));
        Press(Item::Cancel);
    }});
}

TEST_F(LoginDialog, NoWindowEndsTheProgramBeneathADialogOfAnother)
{
    Start(kOneServer);
    ASSERT_TRUE(frames->CreateMainFrame());
    const auto tryToLeave = [this] {
        input::Close(*frames->GetMainFrame(1));
        frames->ExecuteCommand(cmd::Exit);
    };
    input::During({tryToLeave, [] { EXPECT_EQ(input::AnswerBox(DialogResult::Ok), "unsaved"); }},
                  [this] { ShowMessage(frames->GetMainFrame(0), "unsaved"); });
    EXPECT_EQ(frames->GetMainFrameCount(), 2);
}

TEST_F(LoginDialog, ADialogCancelledBeneathThatOfAnotherWindowOpensAnew)
{
    Start(kOneServer);
    CWnd other;
    other.Create({.rect = {0, 0, 300, 200}, .style = WS_VISIBLE});
    const auto open = [this] { frames->ExecuteCommand(cmd::NetworkSettings); };
    const auto cancelLast = [] { GetOpenDialogs().back()->EndDialog(DialogResult::Cancel); };
    const auto openAnew = [&open] {
        GetOpenDialogs().front()->EndDialog(DialogResult::Cancel);
        open();
    };
    const auto look = [&cancelLast] {
        EXPECT_EQ(GetOpenDialogs().size(), 2U);
        cancelLast();
    };
    input::During({[&other] { ShowMessage(&other, "open"); }, openAnew, look, cancelLast}, open);
    other.DestroyWindow();
}

TEST_F(LoginDialog, TheNetworkIsSetUpAndKeepsItsProxy)
{
    Start(kOneServer);
    GetLoginInfo().proxy.host = "proxy";
    const auto press = [](auto button) { return [button] { Press(button); }; };
    input::During({
                      [] { input::SavePicture(Dialog(), "network-settings"); },
                      press(dialog::NetworkSettings::Http),
                      press(dialog::NetworkSettings::HttpOptions),
                      press(dialog::HttpOptions::Streaming),
                      press(dialog::HttpOptions::Ok),
                      press(dialog::NetworkSettings::Ok),
                      [] { input::AnswerBox(DialogResult::Ok); },
                  },
                  [this] { frames->ExecuteCommand(cmd::NetworkSettings); });
    CLoginInfo stored;
    stored.Load(GetUserSettings("Settings"));
    EXPECT_EQ(stored.proxy.httpMethod, HttpMethod::Stream);
    EXPECT_EQ(stored.proxy.GetDataMode(), DataMode::Http);
    EXPECT_EQ(stored.proxy.host, "proxy");
}

TEST_F(LoginDialog, OneOfSeveralMainWindowsClosesAlone)
{
    using Choice = dialog::CloseChoice;
    Start(kOneServer);
    ASSERT_TRUE(frames->CreateMainFrame());
    const auto tooMany = [this] { EXPECT_FALSE(frames->CreateMainFrame()); };
    input::During({[] { EXPECT_NE(Find(input::AnswerBox(DialogResult::Ok), "最多只能执行 2 个"), -1); }}, tooMany);

    const auto closeSecond = [this] { input::Close(*frames->GetMainFrame(1)); };
    input::During({[] { Press(Choice::Cancel); }}, closeSecond);
    EXPECT_EQ(frames->GetMainFrameCount(), 2);
    input::During({[] { Press(Choice::Ok); }}, closeSecond);
    EXPECT_EQ(frames->GetMainFrameCount(), 1);
}
} // namespace
