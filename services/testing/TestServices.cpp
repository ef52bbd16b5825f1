/*
 * Starts the real services on a test's feed and directory, logs a guest in, and takes everything
 * down again. A CTestFront works on the services that CTestServices has made, so it must end
 * first.
 */
#include "services/testing/TestServices.h"

#include "RvProxy/RvProxy.h"
#include "base/LoginInfo.h"
#include "edition/Language.h"
#include "kyRcFile/RcFile.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

CTestServices::CTestServices(std::shared_ptr<IFeed> feed, std::shared_ptr<COpenDirectory> directory)
    : directory_(std::move(directory))
{
    kyRCFileInit(LoadLanguageLibrary(0));
    RvSetFeed(std::move(feed));
    services_ = std::make_unique<CKywMgr>(directory_, GuestAccount{});
    EXPECT_TRUE(services_->InitPre());
}

CTestServices::~CTestServices()
{
    // The services go before the feed is taken away, and the global login info is reset so that
    // the next test finds nothing of this one.
    services_.reset();
    RvSetFeed({});
    GetLoginInfo() = {};
}

void CTestServices::LogIn(const CString& symbol)
{
    CMgrKys& login = services_->GetMgrKys();
    login.SetTypedAddress("1.2.3.4");
    ASSERT_TRUE(login.HandleConn("guest", "any", login));
    const IFront& front = login.GetFront();
    ASSERT_TRUE(Await([&front] { return front.GetConnectionState() == ConnectState::DataConnected; }));
    ASSERT_TRUE(Await([&symbol] { return symbol.empty() || !RvGetSymbolInfos(symbol).empty(); }));
    input::Settle();
}

CTestFront::CTestFront()
{
    Create({});
    EXPECT_TRUE(GetServices()->InitPos(*this));
}

// Their windows are children of this one.
CTestFront::~CTestFront()
{
    GetServices()->Term();
    DestroyWindow();
}
