/*
 * Runs each crash in a forked child, since it ends the process. The child installs the report and
 * crashes; the parent waits, then checks the signal that ended it and the report in the test
 * folder that both share.
 */
#include "core/CrashReport.h"
#include "core/File.h"
#include "core/Log.h"
#include "core/Thread.h"
#include "core/testing/TestFolder.h"

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
// Each call puts 1000 ints on the stack and hands them to the next, so no frame can be dropped
// before the stack runs out.
void Overflow(volatile int* depth)
{
    volatile int next[1000]{};
    next[0] = *depth + 1;
    if (next[0] > 0) Overflow(next);
}

// What the child does, the signal that must end it, and a text that its report must contain.
struct Crash {
    void (*cause)();
    int signal;
    const char* report;
};

// The system gives up while it takes memory back, and hands out none from then on.
[[maybe_unused]] void DamageMemory(const CString&)
{
    const CWorkerThread other([](const CEvent& stop) { stop.Wait(); }); // a single thread needs no lock for that
    char* volatile block = nullptr;
    for (int size = 16; size <= 1024; size += 16) {
        for (int each = 0; each < 8; ++each)
            block = new char[size]; // the small blocks that a thread keeps at hand are gone
    }
    block = new char[2000];
    // The last 16 bytes lie behind the block, over what the allocator keeps there, so the delete
    // below fails inside the allocator.
    for (int place = 0; place < 2016; ++place)
        block[place] = -1;
    delete[] block;
}

TEST(CrashReport, TellsWhatHappenedAndLeavesTheCrashToTheSystem)
{
    const Crash cases[] = {
        {[] { ::raise(SIGBUS); }, SIGBUS, "IN_PAGE_ERROR"},
        {[] { ::raise(SIGTRAP); }, SIGTRAP, "BREAKPOINT"},
        {[] { throw std::runtime_error("no such page"); }, SIGABRT, "Exception: no such page"},
        {[] {
             volatile int depth = 0;
             Overflow(&depth);
         },
         SIGSEGV,
         "ACCESS_VIOLATION"},
        {[] {
             // Here the stack of a second thread overflows while the first one only waits.
             const CWorkerThread other([](const CEvent&) {
                 volatile int depth = 0;
                 Overflow(&depth);
             });
             ::pause();
         },
         SIGSEGV,
         "Registers:"},
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__) // they hand out memory themselves
        {[] {
             // The sink runs inside LogLine, so that name must be found in the report although
             // memory can no longer be allocated.
             SetLogSink(DamageMemory);
             LogLine("calls it from a function with a name");
         },
         SIGABRT,
         "LogLine"},
#endif
    };
    for (const Crash& each : cases) {
        // A new folder for each case, so that exactly one report is expected below.
        const CTestFolder folder;
        const pid_t program = ::fork();
        if (program == 0) {
            InstallCrashReport("Log", "ky");
            // An exception cannot leave a noexcept function and ends in std::terminate. Otherwise
            // the test framework would catch it in the child, and there would be no crash.
            [cause = each.cause]() noexcept { cause(); }();
            ::_exit(0);
        }
        int status = 0;
        ::waitpid(program, &status, 0);
        EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == each.signal) << each.report;

        const std::vector<FileInfo> reports = ListFiles("Log\\ky*.rpt");
        ASSERT_EQ(reports.size(), 1) << each.report;
        CString report;
        ReadFile("Log\\" + reports[0].name, report);
        EXPECT_NE(Find(report, each.report), -1) << report;
        EXPECT_NE(Find(report, "core_tests+"), -1) << report;
    }
}
} // namespace
