/*
 * Starts other programs, opens web pages and finds running processes. StartProgram and RunProgram
 * share Spawn, but the first leaves the waiting to a detached thread, while the second waits
 * itself and returns the exit code. OpenAddress tries the openers one by one on a thread of its
 * own, so its true means only that the address was accepted.
 */
#include "core/Process.h"

#include "core/Thread.h"

#include <csignal>
#include <filesystem>
#include <spawn.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace
{
pid_t Spawn(const CString& program, const std::vector<CString>& arguments)
{
    std::vector<char*> values{const_cast<char*>(program.c_str())}; // the new program gets a copy
    for (const CString& argument : arguments)
        values.push_back(const_cast<char*>(argument.c_str()));
    // posix_spawnp finds the end of the arguments by this null.
    values.push_back(nullptr);
    posix_spawn_file_actions_t files;
    ::posix_spawn_file_actions_init(&files);
    ::posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1); // it may outlive our connections and ports
    pid_t process = 0;
    const int error = ::posix_spawnp(&process, program.c_str(), &files, nullptr, values.data(), environ);
    ::posix_spawn_file_actions_destroy(&files);
    // No child has the id 0, so it can stand for a failed start.
    return error == 0 ? process : 0;
}

int WaitFor(pid_t process)
{
    int status = 0;
    // A signal may break off the wait before the child has ended; it is then begun again.
    while (::waitpid(process, &status, 0) < 0 && errno == EINTR) {
    }
    // Exit codes run from 0 to 255, so -1 can't be mistaken for one; it stands for an end by a
    // signal.
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

// Some of them end only with the browser; what that answers hours later says nothing about this page.
bool TryBrowsers(const CString& address)
{
    constexpr std::int64_t kLongEnough = 10'000;
    return std::ranges::any_of(std::array{"xdg-open", "sensible-browser", "x-www-browser"}, [&](const char* opener) {
        const std::int64_t start = GetTickCount();
        // An opener that can't be started gives an empty optional, which is not equal to 0, so the
        // next one has its turn. One that fails after 12'000 ticks still counts as a success.
        return RunProgram(opener, {address}) == 0 || GetTickCount() - start > kLongEnough;
    });
}

bool IsWebAddress(const CString& address)
{
    const CString start = MakeLower(Left(address, 8));
    return start.starts_with("https://") || start.starts_with("http://");
}
} // namespace

bool StartProgram(const CString& program, const std::vector<CString>& arguments)
{
    const pid_t process = Spawn(program, arguments);
    if (process) std::thread(WaitFor, process).detach(); // or its remains would stay in the system's list
    return process != 0;
}

std::optional<int> RunProgram(const CString& program, const std::vector<CString>& arguments)
{
    const pid_t process = Spawn(program, arguments);
    return process ? std::optional(WaitFor(process)) : std::nullopt;
}

bool OpenAddress(const CString& address, std::function<void()> onFailure)
{
    if (!IsWebAddress(address)) return false;
    std::thread([address, onFailure = std::move(onFailure)] {
        if (!TryBrowsers(address)) onFailure();
    }).detach();
    return true;
}

std::vector<int> FindProcesses(const CString& program)
{
    // "abc.exe" has 7 characters, and the first 7 - 4 = 3 are "abc".
    const CString wanted =
        MakeLower(program).ends_with(".exe") ? Left(program, static_cast<int>(program.size()) - 4) : program;
    std::vector<int> processes;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator("/proc", error)) {
        struct stat owner {
        };
        const int id = ToInt(entry.path().filename().native());
        if (id == 0 || ::stat(entry.path().c_str(), &owner) != 0 || owner.st_uid != ::getuid()) continue;
        const auto file = std::filesystem::read_symlink(entry.path() / "exe", error);
        // A process that has ended since the folder was read has no link any more and is passed
        // over.
        if (!error && CompareNoCase(file.filename().native(), wanted) == 0) processes.push_back(id);
    }
    return processes;
}
