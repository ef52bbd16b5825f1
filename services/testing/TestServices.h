// The program's services without a window of the program above them, on a feed that the test chooses.
#pragma once

#include "KYSProxy/Directory.h"
#include "services/Front.h"
#include "services/KywMgr.h"

class IFeed;

// Lets everybody in, unless it is given another status.
class COpenDirectory : public IDirectory
{
public:
    LoginAnswer Login(const LoginRequest&, IDirectoryReceiver& events, const CEvent&) override
    {
        receiver = &events;
        return {status, {}, data};
    }
    void Logout() override {}
    bool ChangePassword(const CString&, CString&) override { return false; }
    std::vector<UpdateItem> GetUpdates(const UpdateQuery& query) override { return updates[query.kind]; }

    // Rights to the exchanges of Taiwan and Hong Kong, and two server groups.
    LoginData data{
        .values = {{{LoginValue::Exchanges, ""}, "1,2,3,7"}},
        .groups = {{.id = "1", .servers = {.push = "north", .pull = "northweb", .pushPort = 1}},
                   {.id = "2", .servers = {.push = "south", .pull = "southweb", .pushPort = 2}}},
    };
    LoginStatus status = LoginStatus::Accepted;
    std::map<LoginEvent, std::vector<UpdateItem>> updates; // set them before the login
    IDirectoryReceiver* receiver = nullptr;
};

// One run of them. Whatever stands above them, such as a CTestFront, begins after it and gives them their windows.
class CTestServices
{
public:
    explicit CTestServices(std::shared_ptr<IFeed> feed,
                           std::shared_ptr<COpenDirectory> directory = std::make_shared<COpenDirectory>());
    ~CTestServices();

    COpenDirectory& GetDirectory() { return *directory_; }
    // Returns when data flow, and this symbol is known.
    void LogIn(const CString& symbol = {});

private:
    const std::shared_ptr<COpenDirectory> directory_;
    std::unique_ptr<CKywMgr> services_;
};

// Stands above the services in place of the program, and shows nobody anything.
class CTestFront : public IFront
{
public:
    CTestFront();
    ~CTestFront() override;

    ConnectState GetConnectionState() const override { return state_; }
    void SetConnectionState(ConnectState state) override { state_ = state; }
    void ShowConnectionState() override {}
    void AddCommLog(Connection, const CString&) override {}
    void Tell(const Notice&) override {}
    CWnd* GetMainWindow() const override { return nullptr; }
    bool AwaitTables() override { return false; }

private:
    ConnectState state_ = ConnectState::LoggedOut;
};
