#include "testing/TestProgram.h"

#include "program/FrameMgr.h"
#include "services/KywMgr.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

CTestProgram::CTestProgram(std::shared_ptr<IFeed> feed) : feed_(std::move(feed)) { Start(); }

CTestProgram::~CTestProgram() { End(); }

void CTestProgram::Start()
{
    services_.emplace(feed_, directory_);
    frames_ = std::make_unique<CFrameMgr>();
    EXPECT_TRUE(frames_->Init() && frames_->CreateMainFrames());
}

void CTestProgram::End()
{
    frames_->CloseAllMainFrames();
    input::Settle();
    GetServices()->Term();
    frames_.reset();
    services_.reset();
}

void CTestProgram::Restart()
{
    End();
    Start();
}

CMainFrame& CTestProgram::GetFrame() const { return *frames_->GetMainFrame(0); }
