// A running program on a feed that remembers where it was asked to connect, and what its customer is shown.
#pragma once

#include "RvProxy/testing/TestFeed.h"
#include "program/FrameMgr.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "ui/Popup.h"

class CRememberingFeed : public TestFeed
{
public:
    void Connect(const FeedLogin& login, IFeedReceiver& receiver) override
    {
        tried += login.server + " ";
        options = login.options;
        if (Find(login.server, dead) != 0) TestFeed::Connect(login, receiver);
    }

    CString dead = "none"; // servers whose names begin so never answer
    CString tried;
    FeedOptions options;
};

class Served : public testing::Test
{
protected:
    static constexpr const char* kStock = "2330.TW";

    Served() { feed->symbols = {MakeStock(kStock, "晨曜電")}; }

    ConnectState GetState() const { return program.GetFrames().GetConnectionState(); }
    bool Reaches(ConnectState state) const
    {
        return Await([&] { return GetState() == state; });
    }
    void LogOut() const { GetServices()->GetMgrKys().Logout(); }

    // The texts of all notices on the screen, which are closed afterwards.
    CString TakeNotices() const
    {
        input::Settle();
        std::vector<CString> texts;
        for (const CPopup* const notice : CPopup::GetShown())
            if (const CWnd* const text = notice->GetDlgItem(1)) texts.push_back(text->GetWindowText());
        program.GetFrames().GetNotices().CloseAll();
        return Join(texts, "|");
    }
    CString AwaitNotices() const
    {
        EXPECT_TRUE(Await([] { return !CPopup::GetShown().empty(); }));
        return TakeNotices();
    }

    const std::shared_ptr<CRememberingFeed> feed = std::make_shared<CRememberingFeed>();
    CTestProgram program{feed};
};
