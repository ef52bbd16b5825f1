/*
 * Runs the program as a process of its own, through ProgramUser, and judges it from outside: by
 * the texts its log comes to hold and by the status it ends with. A test starts a user, waits with
 * Sees for a text that proves a state, and then ends him. What End returns is a wait status: 0
 * after an orderly end, and one that WIFSIGNALED accepts when a signal ended the process.
 */
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Thread.h"
#include "core/testing/TestFolder.h"
#include "testing/ProgramUser.h"

#include <sys/wait.h>

using namespace std::string_view_literals;

namespace
{
constexpr const char* kLoggedIn = "已登入";
constexpr const char* kTwoWindows = "Main windows: 2";

TEST(Process, LogsInOpensOneMoreWindowAndEndsWhenItIsAsked)
{
    const CTestFolder folder;
    ProgramUser first(folder.GetPath() + "/first");
    ProgramUser second(folder.GetPath() + "/second");
    first.LogInByItself("demo");
    first.Start();
    second.Start();
    EXPECT_TRUE(first.Sees(kLoggedIn));
    EXPECT_TRUE(second.Sees("Main windows: 1"));
    EXPECT_EQ(second.CountInLog(kLoggedIn), 0);

    // The same user starts again while his first process still runs. This start has to return 0,
    // and the log has to speak of two windows afterwards.
    EXPECT_EQ(first.Run(), 0);
    EXPECT_TRUE(first.Sees(kTwoWindows));
    EXPECT_EQ(second.CountInLog(kTwoWindows), 0); // it belongs to somebody else

    EXPECT_EQ(first.End(), 0);
    EXPECT_EQ(first.CountInLog("The program has ended"), 1);
    EXPECT_EQ(second.End(), 0);
}

TEST(Process, StartsWithDamagedSettingsAndWithoutAFolderToWriteIn)
{
    const CTestFolder folder;
    ProgramUser damaged(folder.GetPath() + "/damaged");
    // The sv literal carries its length, so the zero byte after "[App" and all that follows it get
    // into the file. As a plain const char* the text would end at that byte.
    ReplaceFile("ky.ini", CString("[App\0\xFF]\nLang=x\n[[[\nAddAP=-99999999999"sv));
    ReplaceFile("Kys.cfg", "<Config><Ser");
    ReplaceFile("Settings\\User.xml", "<<<");
    damaged.Start();
    EXPECT_TRUE(damaged.Sees("Main windows: 1"));
    EXPECT_EQ(damaged.End(), 0);

    // /dev/null is a device and not a folder, so nothing can be created below it. The start is
    // therefore judged by HasStarted and not by a text in the log.
    ProgramUser locked("/dev/null");
    locked.Start();
    EXPECT_TRUE(locked.HasStarted());
    EXPECT_EQ(locked.End(), 0);
}

TEST(Process, DoesWhatAnInstallerAsksAndEndsWithoutAWindow)
{
    const CTestFolder folder;
    const ProgramUser user(folder.GetPath() + "/user");
    EXPECT_EQ(user.Run({"/SetKys", "login.example/path"}), 0);
    EXPECT_EQ(user.CountInLog("Main windows"), 0);
    EXPECT_EQ(GetMachineSettings("Kys").GetText("Primary"), "login.example/path");
}

TEST(Process, EndsAlsoWhileTheServerDoesNotAnswer)
{
    const CTestFolder folder;
    ProgramUser user(folder.GetPath() + "/user");
    user.LogInByItself("slow");
    user.Start();
    EXPECT_TRUE(user.Sees("登入中"));
    EXPECT_EQ(user.End(), 0);
    EXPECT_EQ(user.CountInLog(kLoggedIn), 0);
}

// The desktop asks it, and then the system asks all that is left.
TEST(Process, EndsInOrderAlsoWhenItIsAskedOnceMore)
{
    constexpr const char* kEnded = "The program has ended";
    const CTestFolder folder;
    ProgramUser user(folder.GetPath() + "/user");
    user.Start();
    EXPECT_TRUE(user.Sees("Main windows: 1"));
    // Asks again and again until the process is gone or has logged its end, so that requests also
    // arrive while it is already ending. A second pass through the ending would log the line
    // twice.
    while (user.IsRunning() && user.CountInLog(kEnded) == 0)
        user.AskToEnd();
    EXPECT_EQ(user.CountInLog(kEnded), 1);
}

TEST(Process, ACrashLeavesAReportAndTheNextStartWorks)
{
    const CTestFolder folder;
    ProgramUser user(folder.GetPath() + "/user");
    user.Start();
    EXPECT_TRUE(user.Sees("Main windows: 1"));
    EXPECT_TRUE(WIFSIGNALED(user.End(SIGSEGV)));
    const std::vector<FileInfo> reports = ListFiles("Log\\ky*.rpt");
    ASSERT_EQ(reports.size(), 1);
    CString report;
    ReadFile("Log\\" + reports[0].name, report);
    EXPECT_NE(Find(report, "ACCESS_VIOLATION"), -1) << report;

    user.Start();
    // The log still holds the line of the run that crashed, so the new start is proven by the
    // second one.
    EXPECT_TRUE(user.Sees("Main windows: 1", 2));
    EXPECT_EQ(user.End(), 0);
}

TEST(Process, LeavesEveryFileWholeWhenItIsKilledWhileItWrites)
{
    const CTestFolder folder;
    ProgramUser user(folder.GetPath(), "busy_customer");
    OpenHouseMarket();
    int starts = 0;
    // Two waits let the kill fall into different moments of the work. The log goes on over all
    // starts, so the awaited count grows with them: 1 and 2 in the loop, 3 for the last start.
    for (const int milliseconds : {130, 610}) {
        user.Start({"change"});
        ASSERT_TRUE(user.Sees("The customer's desk is open", ++starts));
        CEvent().Wait(milliseconds);
        EXPECT_TRUE(WIFSIGNALED(user.End(SIGKILL)));
    }
    user.Start();
    EXPECT_TRUE(user.Sees("The customer's desk is open", ++starts));
    EXPECT_EQ(user.End(), 0);
    EXPECT_EQ(user.CountInLog("damaged"), 0);
}
} // namespace
