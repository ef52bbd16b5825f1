/*
 * Logs in while the symbol tables are still being read, and ends that wait in different ways: the
 * tables arrive, he skips them, he gives up, the program loses patience, or the login itself ends.
 * BusyFeed holds back the last exchange until mayAnswer is set, so the test decides how long the
 * wait lasts. LogIn runs the login and, during it, a list of steps that work on whichever dialog
 * is in front. The time limits of CRefreshAllWorker are static and shared by the tests; the
 * fixture raises them at the start and puts them back at the end.
 */
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "RvProxy/testing/TestFeed.h"
#include "bars/LineDownWnd.h"
#include "base/LoginInfo.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "program/RefreshAllWorker.h"
#include "resources/dialogs/Login.h"
#include "resources/texts/Login.h"
#include "resources/texts/Program.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Services.h"
#include "resources/texts/Symbols.h"
#include "services/KywMgr.h"
#include "services/Standstill.h"
#include "symbols/SymbolTexts.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "ui/Input.h"
#include "ui/Popup.h"

#include <gtest/gtest.h>

namespace
{
using Item = dialog::SettingsUpdate;
constexpr const char* kFuture = "TXF.TF";
// Far above the longest usual limit of 60'000, so a limit set to this is not reached during a
// test.
constexpr int kNever = 3'600'000;

// Its second exchange has to be waited for.
class BusyFeed : public TestFeed
{
public:
    void Disconnect() override
    {
        // Wakes a GetSymbols that is still waiting before the base class disconnects. Otherwise it
        // would be stuck until a test sets mayAnswer.
        left_.SetEvent();
        TestFeed::Disconnect();
    }
    std::vector<FeedSymbol> GetSymbols(int exchange) override
    {
        // Waits for the test's permission or for the end of the connection, whichever comes first.
        // The other exchanges answer at once.
        if (exchange == exchanges.back().id) WaitForAny({mayAnswer, left_});
        return TestFeed::GetSymbols(exchange);
    }
    void Connect(const FeedLogin& login, IFeedReceiver& receiver) override
    {
        // Has to come before the base class connects: the event stays set after a Disconnect, and
        // the new connection would not wait at all.
        left_.ResetEvent();
        key = login.key;
        TestFeed::Connect(login, receiver);
    }
    CString key;
    // Stays set until it is reset by hand, so after one SetEvent later logins are not held back
    // either.
    const CEvent mayAnswer{CEvent::Reset::ByHand};

private:
    const CEvent left_{CEvent::Reset::ByHand};
};

class FirstLogin : public testing::Test
{
protected:
    FirstLogin()
    {
        feed->symbols = {MakeStock("2330.TW", "晶圆"), MakeStock(kFuture, "台指")};
        // Belongs to the exchange that is held back, so this symbol is unknown until mayAnswer is
        // set, while the stock is known early.
        feed->symbols.back().exchange = kExchTF;
        CRefreshAllWorker::skipAfter = CRefreshAllWorker::patience = kNever; // whatever the machine needs
    }
    ~FirstLogin() override
    {
        // Comes first, because program is destroyed only after this body and must not find a
        // reading that still waits.
        feed->mayAnswer.SetEvent();
        CRefreshAllWorker::showAfter = 400;
        CRefreshAllWorker::skipAfter = 10'000;
        CRefreshAllWorker::patience = 60'000;
    }

    // He types his account and password; the steps follow while he waits for the tables.
    void LogIn(std::vector<std::function<void()>> steps = {})
    {
        // Put before the steps of the test, which count on the login being under way.
        steps.insert(steps.begin(), [] {
            CDialog& login = Await(dialog::Login::Report.value);
            login.GetDlgItem(dialog::Login::Account)->SetWindowText("mine");
            login.GetDlgItem(dialog::Login::Password)->SetWindowText("right");
            login.GetDlgItem(dialog::Login::Ok)->Click();
        });
        GetServices()->GetMgrKys().SetTypedAddress("1.2.3.4");
        // Login does not return while its dialogs are open, so the steps have to run during the
        // call.
        input::During(std::move(steps), [this] { program.GetFrames().Login(); });
        input::Settle();
    }
    // The dialog with this control comes to the front.
    static CDialog& Await(int control)
    {
        // The leading colons reach the general helper that polls a condition; inside the class its
        // name is hidden by this method.
        EXPECT_TRUE(::Await([=] { return GetActiveWindow() && GetActiveWindow()->GetDlgItem(control); })) << control;
        // The cast to a reference throws if the window in front is not a dialog.
        return dynamic_cast<CDialog&>(*GetActiveWindow());
    }
    ConnectState GetState() const { return program.GetFrames().GetConnectionState(); }

    const std::shared_ptr<BusyFeed> feed = std::make_shared<BusyFeed>();
    CTestProgram program{feed};
};

TEST_F(FirstLogin, LetsHimInOnceTheTablesAreRead)
{
    LogIn({[this] {
        CDialog& window = Await(Item::Skip.value);
        const auto getLines = [&window] { return window.GetDlgItem(Item::Report)->GetWindowText(); };
        // The exchange that has answered is listed in the window, the one held back is not there
        // yet.
        EXPECT_TRUE(::Await([&] { return Find(getLines(), "商品资料 : 上市") >= 0; })) << getLines();
        EXPECT_EQ(Find(getLines(), "期貨"), -1);
        input::SavePicture(window, "settings update");
        input::PressKey(VK_ESCAPE); // there is nothing to skip yet
        input::Settle();
        EXPECT_TRUE(window.IsWindowVisible());
        EXPECT_EQ(GetState(), ConnectState::LoggingIn);
        feed->mayAnswer.SetEvent();
    }});
    EXPECT_TRUE(::Await([this] { return GetState() == ConnectState::DataConnected; }));
    EXPECT_TRUE(GetLoginInfo().areSettingsUpdated);

    GetServices()->GetMgrKys().Logout();
    // The last exchange is held back again, and this login has no step to release it. It gets
    // through only because the tables, once read, are not waited for a second time.
    feed->mayAnswer.ResetEvent();
    LogIn(); // once in a run
    EXPECT_TRUE(::Await([this] { return GetState() == ConnectState::DataConnected; }));
}

// As long as no window tells of the tables he has the login dialog, which obeys him.
TEST_F(FirstLogin, HeMayGiveUpBeforeTheWindowOpens)
{
    // Keeps the window with the tables away, so the login dialog stays in front during the whole
    // wait.
    CRefreshAllWorker::showAfter = kNever;
    LogIn({[this] {
        CDialog& login = Await(dialog::Login::Report.value);
        const CButton& ok = *login.GetDlgItem(dialog::Login::Ok);
        const CPoint middle = ok.GetClientRect().CenterPoint();
        // Proves that the reading has begun and is halfway: the first exchange is known, the
        // second still blocks.
        ASSERT_TRUE(::Await([] { return !RvGetSymbolInfos("2330.TW").empty(); })); // the other exchange is still read
        ASSERT_EQ(ok.GetWindowText(), CString(text::GiveUp));
        input::Click(ok, middle);
        EXPECT_EQ(GetState(), ConnectState::LoggedOut);
        // Giving up has to undo the whole attempt: the line is closed and the initial state is
        // back to None, so that the next attempt waits for the tables again.
        EXPECT_EQ(GetServices()->GetMgrRv().GetState(), ConnectState::DataLost);
        EXPECT_TRUE(KYSGetAppInitState() == AppInitState::None);

        input::Click(ok, middle); // and once more, this time to the end
        ASSERT_TRUE(::Await([] { return !RvGetSymbolInfos("2330.TW").empty(); }));
        EXPECT_TRUE(login.IsWindowVisible());
        EXPECT_EQ(GetState(), ConnectState::LoggingIn);
        // Without this the second attempt would wait on and LogIn would not return.
        feed->mayAnswer.SetEvent();
    }});
    EXPECT_TRUE(::Await([this] { return GetState() == ConnectState::DataConnected; }));
    EXPECT_TRUE(GetLoginInfo().areSettingsUpdated);
}

TEST_F(FirstLogin, HeMayGoOnWithoutThem)
{
    // Offers the button almost at once; in the first test the limit was out of reach and Escape
    // did nothing.
    CRefreshAllWorker::skipAfter = 1;
    LogIn({[] {
        // The control exists before it is shown, so finding the dialog is not enough and its
        // visibility is awaited separately.
        const CWnd& skip = *Await(Item::Skip.value).GetDlgItem(Item::Skip);
        EXPECT_TRUE(::Await([&skip] { return skip.IsWindowVisible(); }));
        input::PressKey(VK_ESCAPE);
    }});
    EXPECT_TRUE(::Await([this] { return GetState() == ConnectState::DataConnected; }));
    // He chose to go on himself, so no notice tells him that the tables are late.
    EXPECT_TRUE(CPopup::GetShown().empty());

    GetServices()->GetMgrKys().Logout();
    // mayAnswer is still not set and no step would skip the window, so this login gets through
    // only if the program does not ask again.
    LogIn(); // without them once more: he has answered that
    EXPECT_TRUE(::Await([this] { return GetState() == ConnectState::DataConnected; }));
}

// He was here before, so his pages show the data that comes while the next login waits for the tables.
TEST_F(FirstLogin, PricesThatLiveBehindTheWindowAreNotCalledDead)
{
    // Lets the first login go on without the last exchange, so the next one has to wait for the
    // tables again.
    CRefreshAllWorker::patience = 1;
    LogIn();
    ASSERT_TRUE(::Await([this] { return GetState() == ConnectState::DataConnected; }));
    const CWnd& standstill = *program.GetFrame().GetDlgItem(CLineDownWnd::kID);
    GetServices()->GetMgrKys().Logout();
    EXPECT_TRUE(::Await([&] { return standstill.IsWindowVisible(); }));
    // Set for the second login only, whose window has to stay open while the standstill is
    // checked.
    CRefreshAllWorker::patience = kNever;
    LogIn({[&] {
        Await(Item::Skip.value);
        // Must happen while the window still waits, which is why mayAnswer is set only afterwards.
        EXPECT_TRUE(::Await([&] { return !standstill.IsWindowVisible(); }));
        feed->mayAnswer.SetEvent();
    }});
}

TEST_F(FirstLogin, WhatWaitsForDataSaysWhyNoneComes)
{
    // GetWaitingText returns the text it is given when data can be expected, and otherwise the
    // reason why there is none.
    const auto says = [](TextId text) { return GetWaitingText(text::Loading) == CString(text); };
    EXPECT_TRUE(says(text::DataAfterLogin));
    // Set before the login, so nothing is held back and the login needs no steps.
    feed->mayAnswer.SetEvent();
    LogIn();
    EXPECT_TRUE(::Await([&] { return says(text::Loading); }));
    feed->Break();
    EXPECT_TRUE(::Await([&] { return says(text::DataAfterBreak); }));
    feed->Restore();
    EXPECT_TRUE(::Await([&] { return says(text::Loading); }));
    // Ends the login and not just the line, so the text asks for a login again instead of speaking
    // of a break.
    program.GetDirectory().receiver->OnEvent(LoginEvent::LoggedInElsewhere);
    EXPECT_TRUE(::Await([&] { return says(text::DataAfterLogin); }));
}

TEST_F(FirstLogin, TablesThatDoNotComeAreToldAndHisListsStay)
{
    CKYSymbolListMgr& lists = *GetServices()->GetStocks().GetSymbolListMgr();
    KYSymbolListInfo first;
    CString before, after;
    // Remembers the user's first list, which must be the same after a login that got only part of
    // the tables.
    ASSERT_TRUE(lists.GetKYSymbolListInfo(0, first, kListUser) && lists.GetSymbolListIDs(kListUser, first.id, before));
    ASSERT_NE(before, "");
    CRefreshAllWorker::patience = 1;
    LogIn();
    ASSERT_TRUE(::Await([] { return !CPopup::GetShown().empty(); }));
    EXPECT_GE(Find(CPopup::GetShown().front()->GetDlgItem(1)->GetWindowText(), CString(text::TablesAreLate)), 0);
    input::SavePicture(*CPopup::GetShown().front(), "settings update failed");
    EXPECT_TRUE(::Await([this] { return GetState() == ConnectState::DataConnected; }));
    EXPECT_TRUE(lists.GetSymbolListIDs(kListUser, first.id, after));
    EXPECT_EQ(after, before);

    // The exchange of this symbol has not been read, so it may still turn up. That of 9999.TW has
    // been, so that symbol is called unknown.
    EXPECT_EQ(DescribeMissingSymbol(kFuture), CString(text::Loading));
    EXPECT_EQ(DescribeMissingSymbol("9999.TW"), Format(text::SymbolUnknown, "9999.TW"));
    feed->mayAnswer.SetEvent(); // they come while he works
    EXPECT_TRUE(::Await([] { return !RvGetSymbolInfos(kFuture).empty(); }));
    EXPECT_EQ(DescribeMissingSymbol(kFuture), CString(text::Loading)) << "his page has not heard of it yet";
}

// The login ends while he waits: he is back where he was, and reads why.
TEST_F(FirstLogin, ALoginThatEndsMeanwhileLeadsBackToTheDialog)
{
    // One end arrives as an event from the login's server, the other as a logout that is due after
    // a moment. Both must take the same way back.
    const std::pair<std::function<void()>, const char*> ends[] = {
        {[this] { program.GetDirectory().receiver->OnEvent(LoginEvent::LoggedInElsewhere); }, "帐号重复登入"},
        {[] { GetServices()->GetMgrKys().EndLoginLater("系统维护", 1); }, "系统维护"},
    };
    for (const auto& [end, reason] : ends) {
        LogIn({[&] {
            Await(Item::Skip.value);
            end();
            EXPECT_TRUE(::Await([this] { return GetState() == ConnectState::LoggedOut; }));
            CDialog& login = Await(dialog::Login::Report.value);
            EXPECT_GE(Find(login.GetDlgItem(dialog::Login::Report)->GetWindowText(), reason), 0);
            // Closes the dialog that has come back; only then does Login return and the loop go
            // on.
            login.GetDlgItem(dialog::Login::Cancel)->Click();
        }});
        EXPECT_EQ(GetState(), ConnectState::LoggedOut);
        EXPECT_EQ(GetServices()->GetMgrRv().GetState(), ConnectState::DataLost); // the line is closed
        EXPECT_TRUE(KYSGetAppInitState() == AppInitState::None);                 // the next login waits as well
    }
}

// The data server refuses his key while he waits: the login is renewed, and the data comes with the new key.
TEST_F(FirstLogin, AKeyThatIsRefusedMeanwhileIsNotKept)
{
    program.GetLoginData().values[{LoginValue::RealTimeKey, ""}] = "old";
    LogIn({[this] {
        Await(Item::Skip.value);
        EXPECT_EQ(feed->key, "old");
        // The new key must be in place before the event, because the renewed login fetches it from
        // there.
        program.GetLoginData().values[{LoginValue::RealTimeKey, ""}] = "new";
        program.GetDirectory().receiver->OnEvent(LoginEvent::KeyRefused);
        // BusyFeed notes the key at each Connect, so this shows that the line was opened anew and
        // not merely that the login was renewed.
        EXPECT_TRUE(::Await([this] { return feed->key == "new"; }));
        feed->mayAnswer.SetEvent();
    }});
    EXPECT_TRUE(::Await([this] { return GetState() == ConnectState::DataConnected; }));
    EXPECT_TRUE(GetLoginInfo().areSettingsUpdated);
}
} // namespace
