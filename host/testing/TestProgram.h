// The program without its application object: services and main windows, at first one, in a folder of its own, on a
// feed that the test chooses.
#pragma once

#include "KYSProxy/Directory.h"
#include "core/testing/TestFolder.h"

#include <functional>

class CFrameMgr;
class CKywMgr;
class CMainFrame;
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

    LoginData data;
    LoginStatus status = LoginStatus::Accepted;
    std::map<LoginEvent, std::vector<UpdateItem>> updates; // set them before the login
    IDirectoryReceiver* receiver = nullptr;
};

class CTestProgram
{
public:
    explicit CTestProgram(std::shared_ptr<IFeed> feed);
    ~CTestProgram();

    // What the next login brings: rights to the exchanges of Taiwan and Hong Kong, and two server groups.
    LoginData& GetLoginData() { return directory_->data; }
    COpenDirectory& GetDirectory() { return *directory_; }
    // Returns when data flow, and this symbol is known.
    void LogIn(const CString& symbol = {});
    // Ends the program without a question and starts it again in the same folder, with nobody logged in.
    void Restart();

    CKywMgr& GetServices() const { return *services_; }
    CFrameMgr& GetFrames() const { return *frames_; }
    CMainFrame& GetFrame() const;

private:
    void Start();
    void End();

    const CTestFolder folder_;
    const std::shared_ptr<IFeed> feed_;
    const std::shared_ptr<COpenDirectory> directory_ = std::make_shared<COpenDirectory>();
    std::unique_ptr<CKywMgr> services_;
    std::unique_ptr<CFrameMgr> frames_;
};

// Lets the program run until this is so. False: it has not come true in far more time than any machine needs.
[[nodiscard]] bool Await(const std::function<bool()>& isSo);
