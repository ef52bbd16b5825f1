/*
 * Starts the real program as processes of their own and judges them from outside, by wait status,
 * log files and the signals they catch. Each user has a home folder, which the child learns from
 * XDG_DATA_HOME. This process looks into the same folder through SetWritableFolder, and that
 * setting is shared by all users, so it is set again before a user's files are read.
 */
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/Thread.h"
#include "core/testing/TestFolder.h"

#include <csignal>
#include <fstream>
#include <spawn.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

using namespace std::string_view_literals;

namespace
{
// One user of the machine, and what he does with the program.
class User
{
public:
    explicit User(const CString& home) : home_(home) { SetWritableFolder(home_ + "/kyroBruxAP"); }
    ~User()
    {
        // Wait sets running_ to 0, so a process that End has already collected is not signalled
        // again.
        if (running_) ::kill(running_, SIGKILL), Wait();
    }

    void LogInByItself(const char* account)
    {
        SetWritableFolder(home_ + "/kyroBruxAP");
        LoginSettings settings;
        settings.userName = account;
        settings.password = "demo";
        settings.autoLogin = AutoLogin::On;
        settings.Save(GetUserSettings("Settings"));
    }

    void Start() { running_ = Spawn(); }
    // Starts it while it runs; that process ends by itself.
    int StartAgain()
    {
        // Kept out of running_, which goes on naming the first process.
        const pid_t process = Spawn();
        int status = 0;
        ::waitpid(process, &status, 0);
        return status;
    }
    int End(int signal = SIGTERM)
    {
        ::kill(running_, signal);
        return Wait();
    }

    // Until it can be asked to end, which is the last step before its windows.
    bool HasStarted() const
    {
        // The mask has bit n - 1 for signal n: SIGTERM is 15, so this is 1 << 14, or 0x4000.
        constexpr std::int64_t kTermination = 1 << (SIGTERM - 1);
        // With WNOHANG, 0 means that the child still runs; anything else ends the loop and gives
        // false.
        while (::waitpid(running_, nullptr, WNOHANG) == 0) {
            std::ifstream status(Format("/proc/%d/status", running_));
            for (std::string line; std::getline(status, line);)
                if (line.starts_with("SigCgt:") && (std::stoll(line.substr(7), nullptr, 16) & kTermination))
                    return true;
            std::this_thread::yield();
        }
        return false;
    }
    // Until the program has logged this so many times.
    bool Sees(const CString& line, int times = 1) const
    {
        // One minute; the wait also ends early when the process is gone.
        const std::int64_t patience = GetTickCount() + 60'000;
        while (CountInLog(line) < times) {
            if (GetTickCount() > patience || ::waitpid(running_, nullptr, WNOHANG) != 0) return false;
            std::this_thread::yield();
        }
        return true;
    }
    int CountInLog(const CString& line) const
    {
        int count = 0;
        // Another user may have been looked at since, and the relative names below follow the
        // folder set last.
        SetWritableFolder(home_ + "/kyroBruxAP");
        // All logs in the folder count, also those of earlier runs of the same user.
        for (const FileInfo& file : ListFiles("Log\\KY*.log")) {
            CString contents;
            ReadFile("Log\\" + file.name, contents);
            for (int at = Find(contents, line); at >= 0; at = Find(contents, line, at + 1))
                ++count;
        }
        return count;
    }

private:
    // The home goes into this process's own environment, which the child inherits, so it is set
    // anew for each start. 0 stands for a failed start.
    pid_t Spawn() const
    {
        ::setenv("XDG_DATA_HOME", home_.c_str(), 1);
        const CString program = GetProgramFolder() + "/kyroBruxAP";
        char* arguments[] = {const_cast<char*>(program.c_str()), nullptr};
        pid_t process = 0;
        return ::posix_spawn(&process, program.c_str(), nullptr, nullptr, arguments, environ) == 0 ? process : 0;
    }
    int Wait()
    {
        int status = 0;
        ::waitpid(running_, &status, 0);
        running_ = 0;
        return status;
    }

    CString home_;
    pid_t running_ = 0;
};

constexpr const char* kLoggedIn = "已登入";
constexpr const char* kTwoWindows = "Main windows: 2";

TEST(Process, LogsInOpensOneMoreWindowAndEndsWhenItIsAsked)
{
    const CTestFolder folder;
    User first(folder.GetPath() + "/first");
    User second(folder.GetPath() + "/second");
    first.LogInByItself("demo");
    first.Start();
    second.Start();
    EXPECT_TRUE(first.Sees(kLoggedIn));
    EXPECT_TRUE(second.Sees("Main windows: 1"));
    // Only the first user has stored an automatic login.
    EXPECT_EQ(second.CountInLog(kLoggedIn), 0);

    // The second process has to end with 0, while the running one logs the additional window.
    EXPECT_EQ(first.StartAgain(), 0);
    EXPECT_TRUE(first.Sees(kTwoWindows));
    EXPECT_EQ(second.CountInLog(kTwoWindows), 0); // it belongs to somebody else

    const std::int64_t begin = GetTickCount();
    // This is the raw wait status: 0 means a normal exit with code 0, whereas a program that
    // SIGTERM simply killed would give 15.
    EXPECT_EQ(first.End(), 0);
    EXPECT_LT(GetTickCount() - begin, 60'000);
    EXPECT_EQ(first.CountInLog("The program has ended"), 1);
    EXPECT_EQ(second.End(), 0);
}

TEST(Process, StartsWithDamagedSettingsAndWithoutAFolderToWriteIn)
{
    const CTestFolder folder;
    User damaged(folder.GetPath() + "/damaged");
    // The sv literal carries its length, so the text goes on behind the zero byte; a plain literal
    // would end there. The files land in the folder that the constructor of damaged has just set.
    ReplaceFile("ky.ini", CString("[App\0\xFF]\nLang=x\n[[[\nAddAP=-99999999999"sv));
    ReplaceFile("Kys.cfg", "<Config><Ser");
    ReplaceFile("Settings\\User.xml", "<<<");
    damaged.Start();
    EXPECT_TRUE(damaged.Sees("Main windows: 1"));
    EXPECT_EQ(damaged.End(), 0);

    // No folder can be made below a device, so there is no log to wait for, and HasStarted looks
    // at the caught signals instead.
    User locked("/dev/null");
    locked.Start();
    EXPECT_TRUE(locked.HasStarted());
    EXPECT_EQ(locked.End(), 0);
}

TEST(Process, EndsAlsoWhileTheServerDoesNotAnswer)
{
    const CTestFolder folder;
    User user(folder.GetPath() + "/user");
    user.LogInByItself("slow");
    user.Start();
    EXPECT_TRUE(user.Sees("登入中"));
    EXPECT_EQ(user.End(), 0);
    EXPECT_EQ(user.CountInLog(kLoggedIn), 0);
}

TEST(Process, ACrashLeavesAReportAndTheNextStartWorks)
{
    const CTestFolder folder;
    User user(folder.GetPath() + "/user");
    user.Start();
    EXPECT_TRUE(user.Sees("Main windows: 1"));
    // The program writes its report and must still die by a signal, so that whoever started it
    // sees the crash.
    EXPECT_TRUE(WIFSIGNALED(user.End(SIGSEGV)));
    const std::vector<FileInfo> reports = ListFiles("Log\\ky*.rpt");
    ASSERT_EQ(reports.size(), 1);
    CString report;
    ReadFile("Log\\" + reports[0].name, report);
    EXPECT_NE(Find(report, "ACCESS_VIOLATION"), -1) << report;

    user.Start();
    // The first run's line is still in the logs, so only a second one proves the new start.
    EXPECT_TRUE(user.Sees("Main windows: 1", 2));
    EXPECT_EQ(user.End(), 0);
}
} // namespace
