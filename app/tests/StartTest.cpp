/*
 * Runs the whole application inside the test and plays its user. input::Run takes the application
 * and a list of steps, which act on the windows while the program runs, and returns the program's
 * exit code. The steps build on one another: each expects the window or box that the one before it
 * has left open. The last ones bring the program to its end, since Run returns only then.
 */
#include "app/App.h"
#include "core/testing/TestFolder.h"
#include "edition/Edition.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "resources/dialogs/Login.h"
#include "resources/dialogs/Program.h"
#include "testing/Desktop.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"

#include <thread>

namespace
{
// Can be used only while the frame manager and its first window exist, as neither pointer is
// tested.
CMainFrame& MainFrame() { return *GetFrameMgr()->GetMainFrame(0); }
// Null when the active window is not a dialog, or when there is none.
CDialog* FindDialog() { return dynamic_cast<CDialog*>(GetActiveWindow()); }

TEST(Program, StartsShowsTheLoginAboveItsWindowAndEndsWhenThatIsClosed)
{
    const CTestFolder folder;
    CkyApp app;
    const int result = input::Run(
        app,
        {
            [] { EXPECT_TRUE(MainFrame().IsWindowVisible()); },
            [] {
                EXPECT_TRUE(MainFrame().GetWindowText().ends_with("[未登入][1] [报价 : 未连线] [主动回报 : 未连线]"));
            },
            [] { input::SavePicture(MainFrame(), "start"); },
            [] {
                // ASSERT_TRUE leaves only this step when it fails. The steps after it are separate
                // functions and are not held back by it.
                ASSERT_TRUE(FindDialog());
                EXPECT_EQ(FindDialog()->GetDlgItem(dialog::Login::Account)->GetWindowText(), "demo");
                input::SavePicture(*FindDialog(), "start-login");
            },
            [] { FindDialog()->GetDlgItem(dialog::Login::Cancel)->Click(); },
            [] { input::Close(MainFrame()); },
            [] { EXPECT_EQ(input::AnswerBox(DialogResult::No), "确定离开?"); },
            [] { input::Close(MainFrame()); },
            [] { input::AnswerBox(DialogResult::Yes); },
        });
    EXPECT_EQ(result, 0);
    // The frame manager must be gone together with the program, or the next test in this process
    // would find it.
    EXPECT_FALSE(GetFrameMgr());
}

TEST(Program, EndsWithAllItsWindowsWhenTheUserWantsThat)
{
    using Choice = dialog::CloseChoice;
    const CTestFolder folder;
    CkyApp app;
    // The button is captured by value, because the step runs after press has returned. The dialog
    // is looked up when the step runs: while the list is being built there is none.
    const auto press = [](auto button) { return [button] { FindDialog()->GetDlgItem(button)->Click(); }; };
    // With two windows open, closing one brings up a choice. AllPrograms and Ok must end both, or
    // Run would not return.
    const int result = input::Run(app,
                                  {
                                      press(dialog::Login::Cancel),
                                      [] { EXPECT_TRUE(GetFrameMgr()->CreateMainFrame()); },
                                      [] { input::Close(MainFrame()); },
                                      press(Choice::AllPrograms),
                                      press(Choice::Ok),
                                  });
    EXPECT_EQ(result, 0);
}

TEST(Program, OpensOneWindowForAUserWhoClickedAgainBeforeItWasThere)
{
    const CTestFolder folder;
    CkyApp app;
    // Begins before the program does and repeats its message until an instance takes it. That may
    // happen before the first window is there, and the first step then still has to count one
    // window, not two.
    std::thread secondStart([] {
        while (!TellInstance(CString(kEdition.id), "ShellCmd:"))
            std::this_thread::yield();
    });
    input::Run(app,
               {
                   [] { EXPECT_EQ(GetFrameMgr()->GetMainFrameCount(), 1); },
                   [] { SendMessage(GetFrameMgr()->GetSafeHwnd(), WM_STARTEDAGAIN({})); },
                   [] { EXPECT_EQ(GetFrameMgr()->GetMainFrameCount(), 2); },
                   [] { EXPECT_TRUE(FindDialog()) << "the login stands above both"; },
                   [] { GetFrameMgr()->CloseAllMainFrames(); },
               });
    // The thread ends as soon as its message has been taken. A std::thread that is destroyed
    // without a join would terminate the test.
    secondStart.join();
}

// The desktop waits for some seconds only, and nobody is there to answer.
TEST(Program, EndsWithoutAFurtherQuestionWhenTheDesktopDoes)
{
    const CTestFolder folder;
    CkyApp app;
    // The question that closing has raised is left open on purpose. Logging out has to end the
    // program although nobody answers it.
    const int result = input::Run(app,
                                  {
                                      [] { FindDialog()->GetDlgItem(dialog::Login::Cancel)->Click(); },
                                      [] { EXPECT_TRUE(GetFrameMgr()->CreateMainFrame()); },
                                      [] { input::Close(MainFrame()); },
                                      [] { EXPECT_TRUE(FindDialog()); },
                                      [] { input::LogOutOfDesktop(); },
                                  });
    EXPECT_EQ(result, 0);
}

// A window that is closed while the program still starts must not leave it running without one.
TEST(Program, EndsWhenItsWindowIsGoneBeforeTheLoopBegins)
{
    class HastyApp : public CkyApp
    {
        bool InitInstance() override
        {
            // The window goes after the start has succeeded but before the loop runs, and the
            // result is passed on unchanged so that the loop is still entered.
            const bool started = CkyApp::InitInstance();
            MainFrame().DestroyWindow();
            return started;
        }
    };
    const CTestFolder folder;
    HastyApp app;
    // There are no steps that could close anything, so Run comes back only if the program notices
    // by itself that its window is gone.
    EXPECT_EQ(input::Run(app, {}), 0);
}
} // namespace
