#include "testing/TestProgram.h"

#include "RvProxy/RvProxy.h"
#include "base/LoginInfo.h"
#include "kyRcFile/RcFile.h"
#include "program/FrameMgr.h"
#include "program/Language.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"

#include <chrono>
#include <gtest/gtest.h>
#include <thread>

CTestProgram::CTestProgram(std::shared_ptr<IFeed> feed) : feed_(std::move(feed))
{
    directory_->data = {
        .values = {{{LoginValue::Exchanges, ""}, "1,2,3,7"}},
        .groups = {{.id = "1", .servers = {.push = "north", .pull = "northweb", .pushPort = 1}},
                   {.id = "2", .servers = {.push = "south", .pull = "southweb", .pushPort = 2}}},
    };
    Start();
}

CTestProgram::~CTestProgram() { End(); }

void CTestProgram::Start()
{
    kyRCFileInit(LoadLanguageLibrary(0));
    RvSetFeed(feed_);
    services_ = std::make_unique<CKywMgr>(directory_, GuestAccount{});
    frames_ = std::make_unique<CFrameMgr>(*services_);
    EXPECT_TRUE(services_->InitPre() && frames_->Init() && frames_->CreateMainFrames());
}

void CTestProgram::End()
{
    frames_->CloseAllMainFrames();
    input::Settle();
    services_->Term();
    frames_.reset();
    services_.reset();
    RvSetFeed({});
    GetLoginInfo() = {};
}

void CTestProgram::Restart()
{
    End();
    Start();
}

void CTestProgram::LogIn(const CString& symbol)
{
    CMgrKys& login = services_->GetMgrKys();
    login.SetTypedAddress("1.2.3.4");
    ASSERT_TRUE(login.HandleConn("guest", "any", login));
    ASSERT_TRUE(Await([this] { return frames_->GetConnectionState() == ConnectState::DataConnected; }));
    ASSERT_TRUE(Await([&symbol] { return symbol.empty() || !RvGetSymbolInfos(symbol).empty(); }));
    input::Settle();
}

CMainFrame& CTestProgram::GetFrame() const { return *frames_->GetMainFrame(0); }

bool Await(const std::function<bool()>& isSo)
{
    using namespace std::chrono;
#ifdef __SANITIZE_ADDRESS__
    constexpr auto kPatience = 8min; // with its checks all takes several times as long
#else
    constexpr auto kPatience = 3min;
#endif
    for (const auto end = steady_clock::now() + kPatience; steady_clock::now() < end;
         std::this_thread::sleep_for(1ms)) {
        input::Settle();
        if (isSo()) return true;
    }
    return false;
}
