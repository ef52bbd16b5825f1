/*
 * Starts a program as a child process for one user with a home folder of his own, and watches it
 * through its logs, /proc and its wait status. The folder setting is shared by the whole test
 * process, so methods that touch files call Enter first. Watching never collects the child's
 * status; End does that once and clears running_.
 */
#include "testing/ProgramUser.h"

#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/Thread.h"

#include <fstream>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace
{
void Pause() { std::this_thread::sleep_for(std::chrono::milliseconds(1)); }

// Gives the raw status, to be read with WIFSIGNALED and the like. It can be collected only once
// for each process.
int Wait(int process)
{
    int status = 0;
    ::waitpid(process, &status, 0);
    return status;
}

// Without taking its status, which is still wanted.
bool HasEnded(int process)
{
    // Zeroed because si_pid is the answer: it stays 0 while the child runs. A failing call, as for
    // a process that is no child, counts as ended.
    siginfo_t end{};
    return ::waitid(P_PID, process, &end, WEXITED | WNOHANG | WNOWAIT) != 0 || end.si_pid != 0;
}

// The pointers lead into the given texts, which must outlive them unchanged. The null at the end
// is how posix_spawn knows the length.
std::vector<char*> ToPointers(std::vector<CString>& texts)
{
    std::vector<char*> pointers;
    for (CString& text : texts)
        pointers.push_back(text.data());
    pointers.push_back(nullptr);
    return pointers;
}
} // namespace

ProgramUser::ProgramUser(const CString& home, const CString& program) : home_(home), program_(program) { Enter(); }

ProgramUser::~ProgramUser()
{
    if (running_) End(SIGKILL);
}

void ProgramUser::Enter() const { SetWritableFolder(home_ + "/" + program_); }

void ProgramUser::LogInByItself(const char* account)
{
    Enter();
    LoginSettings settings;
    settings.userName = account;
    settings.password = "demo";
    settings.autoLogin = AutoLogin::On;
    settings.Save(GetUserSettings("Settings"));
}

// Leaves running_ alone, so a program that is already being watched stays the one that End and
// Sees mean.
int ProgramUser::Run(const std::vector<CString>& arguments) const { return Wait(Spawn(arguments)); }

int ProgramUser::End(int signal)
{
    // A signal to process 0 would go to the whole process group, this test included.
    if (running_ == 0) return -1;
    ::kill(running_, signal);
    const int status = Wait(std::exchange(running_, 0));
    // Death by the signal that was sent is expected. Another one, such as SIGSEGV after SIGTERM,
    // is a crash whose report is worth printing.
    if (WIFSIGNALED(status) && WTERMSIG(status) != signal) PrintCrashReports();
    return status;
}

// Does not wait; End is still needed to collect the status.
void ProgramUser::AskToEnd() const { ::kill(running_, SIGTERM); }
bool ProgramUser::IsRunning() const { return running_ != 0 && !HasEnded(running_); }

// They go with his folder, and the crash may not come a second time.
void ProgramUser::PrintCrashReports() const
{
    Enter();
    for (const FileInfo& file : ListFiles("Log\\ky*.rpt")) {
        CString report;
        ReadFile("Log\\" + file.name, report);
        std::printf("%s\n", report.c_str());
    }
}

bool ProgramUser::HasStarted() const
{
    // Signal n has bit n - 1 in the mask, so SIGTERM, 15, is 0x4000.
    constexpr std::int64_t kTermination = 1 << (SIGTERM - 1);
    for (; !HasEnded(running_); Pause()) {
        std::ifstream status(Format("/proc/%d/status", running_));
        for (std::string line; std::getline(status, line);)
            if (line.starts_with("SigCgt:") && (std::stoll(line.substr(7), nullptr, 16) & kTermination)) return true;
    }
    return false;
}

bool ProgramUser::Sees(const CString& line, int times, int minutes) const
{
    // The count comes first, so a line that is already there suffices even if the process has
    // ended. Two minutes are 120'000 milliseconds.
    for (const std::int64_t patience = GetTickCount() + minutes * 60'000; CountInLog(line) < times; Pause())
        if (GetTickCount() > patience || HasEnded(running_)) return false;
    return true;
}

int ProgramUser::CountInLog(const CString& line) const
{
    Enter();
    int count = 0;
    for (const FileInfo& file : ListFiles("Log\\KY*.log")) {
        CString contents;
        ReadFile("Log\\" + file.name, contents);
        for (int at = Find(contents, line); at >= 0; at = Find(contents, line, at + 1))
            ++count;
    }
    return count;
}

ProgramUser::Usage ProgramUser::GetUsage() const
{
    constexpr double kMegabyte = 1 << 20;
    // Counted from 0 at the state, the first field behind the name.
    enum Field { UserTime = 11, SystemTime = 12, Pages = 21 }; // behind the name, which may have blanks
    std::ifstream file(Format("/proc/%d/stat", running_));
    std::string line;
    std::getline(file, line);
    // The last bracket ends the name, which may hold brackets itself. The rest begins with a
    // blank, so the first piece is empty and field 11 is found at index 12.
    std::vector<CString> fields = Split(line.substr(line.rfind(')') + 1), " ");
    // Keeps the highest index, 22, valid even when the process is gone and nothing was read.
    fields.resize(Pages + 2);
    const auto get = [&fields](Field field) { return ToDouble(fields[field + 1]); };
    // Times are in clock ticks and memory in pages: at 100 ticks a second, 250 ticks are 2.5
    // seconds; with pages of 4096 bytes, 25600 pages are 100 megabytes.
    return {.seconds = (get(UserTime) + get(SystemTime)) / static_cast<double>(::sysconf(_SC_CLK_TCK)),
            .megabytes = get(Pages) * static_cast<double>(::sysconf(_SC_PAGESIZE)) / kMegabyte};
}

// Of two values of one name in its surroundings, a program takes the first.
int ProgramUser::Spawn(std::vector<CString> arguments) const
{
    arguments.insert(arguments.begin(), GetProgramFolder() + "/" + program_);
    std::vector<CString> surroundings{"XDG_DATA_HOME=" + home_,
                                      "DISPLAY=" + display_,
                                      display_.empty() ? "QT_QPA_PLATFORM=offscreen" : "QT_QPA_PLATFORM=xcb"};
    // On a real display the desktop's bus library keeps a block for ever, and leaves no name to know it by.
    if (!display_.empty()) surroundings.emplace_back("ASAN_OPTIONS=detect_leaks=0");
    // Appended last, so that the values above win over inherited ones.
    for (char** each = environ; *each; ++each)
        surroundings.emplace_back(*each);
    pid_t process = 0;
    // Both pointer lists last until the call returns, which is enough, as the child has its own
    // copy by then.
    const int error = ::posix_spawn(&process,
                                    arguments[0].c_str(),
                                    nullptr,
                                    nullptr,
                                    ToPointers(arguments).data(),
                                    ToPointers(surroundings).data());
    return error == 0 ? process : 0;
}

// Replaces the whole file in the folder set last, so the user meant must have been entered before.
void OpenHouseMarket() { ReplaceFile("ky.ini", "[Demo]\nTime=20261225-100000\n"); }
