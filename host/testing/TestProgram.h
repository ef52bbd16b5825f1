// The program without its application object: services and main windows, at first one, in a folder of its own, on a
// feed that the test chooses.
#pragma once

#include "core/testing/TestFolder.h"
#include "services/testing/TestServices.h"
#include "testing/Steps.h"

class CFrameMgr;
class CMainFrame;

class CTestProgram
{
public:
    explicit CTestProgram(std::shared_ptr<IFeed> feed);
    ~CTestProgram();

    LoginData& GetLoginData() { return directory_->data; } // what the next login brings
    COpenDirectory& GetDirectory() { return *directory_; }
    // Returns when data flow, and this symbol is known.
    void LogIn(const CString& symbol = {}) { services_->LogIn(symbol); }
    // Ends the program without a question and starts it again in the same folder, with nobody logged in.
    void Restart();

    CFrameMgr& GetFrames() const { return *frames_; }
    CMainFrame& GetFrame() const;

private:
    void Start();
    void End();

    const CTestFolder folder_;
    const std::shared_ptr<IFeed> feed_;
    const std::shared_ptr<COpenDirectory> directory_ = std::make_shared<COpenDirectory>();
    std::optional<CTestServices> services_;
    std::unique_ptr<CFrameMgr> frames_;
};
