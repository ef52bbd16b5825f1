#include "core/Process.h"
#include "core/File.h"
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
    EXPECT_EQ(RunProgram("sh", {"-c", "test \"$1\" = \"$2\"", "sh", awkward, awkward}), 0);
    EXPECT_EQ(RunProgram("sh", {"-c", "exit 3"}), 3);
    EXPECT_EQ(RunProgram("no such program", {}), std::nullopt);
}

TEST(Process, OnlyWebAddressesAreOpened)
{
    for (const char* address : {"", "file:///etc/passwd", "javascript:alert(1)", "--help", "/bin/sh", "http:/x"})
        EXPECT_FALSE(OpenAddress(address, {})) << address;
}

TEST(Process, FindsItselfByItsName)
{
    const auto processes = FindProcesses(GetNameOf(std::filesystem::read_symlink("/proc/self/exe").string()) + ".exe");
    EXPECT_NE(std::ranges::find(processes, ::getpid()), processes.end());
    EXPECT_TRUE(FindProcesses("no such program").empty());
}
} // namespace
