/*
 * Starts real programs of the system and judges by their exit codes, and by the time taken, what
 * reaches them and what they hold on to. It also checks which addresses may be opened and how
 * processes are found by name.
 */
#include "core/Process.h"
#include "core/File.h"
#include "core/FolderWatcher.h"
#include "core/testing/TestFolder.h"

#include <csignal>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
TEST(Process, ArgumentsReachTheProgramAsTheyAre)
{
    const CTestFolder folder;
    const CString awkward = "$(touch x) 'a' \"b\" ; 台";
    // The "sh" after the script becomes $0, so the awkward texts arrive as $1 and $2. Were they
    // put into a command line unquoted, the shell would split or run them.
    EXPECT_EQ(RunProgram("sh", {"-c", "test \"$1\" = \"$2\"", "sh", awkward, awkward}), 0);
    EXPECT_EQ(RunProgram("sh", {"-c", "exit 3"}), 3);
    EXPECT_EQ(RunProgram("no such program", {}), std::nullopt);
}

TEST(Process, AProgramGetsNoneOfOurFilesAndConnections)
{
    // A descriptor made by dup stays open across exec unless someone closes it; `test -e` gives 1
    // when the child does not have it.
    const int inherited = ::dup(STDOUT_FILENO);
    EXPECT_EQ(RunProgram("test", {"-e", Format("/proc/self/fd/%d", inherited)}), 1);
    ::close(inherited);
}

// A browser may stay open for hours after the program has ended.
TEST(Process, AProgramThatGoesOnHoldsNothingUpHere)
{
    constexpr int kSeconds = 20;
    struct Listener final : IFolderListener {
        void OnFolderChanged() override {}
    } listener;
    const CTestFolder folder;
    CFolderWatcher watcher;
    watcher.SetListener(listener);
    watcher.SetPath(folder.GetPath());
    ASSERT_TRUE(watcher.Start() && StartProgram("sleep", {std::to_string(kSeconds)}));
    const std::int64_t start = GetTickCount();
    watcher.Stop();
    // The sleep lasts 20 seconds and Stop has 10, so a Stop that waited for the child would fail
    // here.
    EXPECT_LT(GetTickCount() - start, kSeconds * 1000 / 2);
}

TEST(Process, OnlyWebAddressesAreOpened)
{
    for (const char* address : {"", "file:///etc/passwd", "javascript:alert(1)", "--help", "/bin/sh", "http:/x"})
        EXPECT_FALSE(OpenAddress(address, {})) << address;
}

TEST(Process, FindsItselfByItsName)
{
    // The ending .exe is added on purpose and must not keep the process from being found.
    const auto processes = FindProcesses(GetNameOf(std::filesystem::read_symlink("/proc/self/exe").string()) + ".exe");
    EXPECT_NE(std::ranges::find(processes, ::getpid()), processes.end());
    EXPECT_TRUE(FindProcesses("no such program").empty());
}
} // namespace
