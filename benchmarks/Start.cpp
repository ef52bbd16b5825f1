// The real program as a process, beside a process that only brings the toolkit up and shows a word.
#include "benchmarks/Comparison.h"
#include "core/Library.h"
#include "core/Process.h"
#include "core/testing/TestFolder.h"
#include "testing/ProgramUser.h"

#include <chrono>

namespace
{
using Clock = std::chrono::steady_clock;

// Reads the clock on entry, so it has to be called before anything that shouldn't count, such as
// ending the program.
void TellTime(benchmark::State& state, Clock::time_point since)
{
    state.SetIterationTime(std::chrono::duration<double>(Clock::now() - since).count());
}

// The first start of a user makes his folders; all others find them.
void StartUpToLoginDialog(benchmark::State& state)
{
    // A folder of its own for each run, declared before the user so that it outlasts him.
    const CTestFolder folder;
    ProgramUser user(folder.GetPath());
    int starts = 0;
    for (auto _ : state) {
        const Clock::time_point begin = Clock::now();
        user.Start();
        // The count goes up with every start, so a line from an earlier start isn't taken for this
        // one. After a failure the loop still goes on to End.
        if (!user.Sees("The login dialog is open", ++starts)) state.SkipWithError("no login dialog");
        TellTime(state, begin);
        user.End();
    }
}

void LogInUpToPrices(benchmark::State& state)
{
    const CTestFolder folder;
    ProgramUser user(folder.GetPath());
    user.LogInByItself("demo");
    OpenHouseMarket();
    int starts = 0;
    for (auto _ : state) {
        user.Start();
        // The login is waited for outside the time, which starts only when it has been seen.
        user.Sees("Login at", ++starts);
        const Clock::time_point begin = Clock::now();
        // Takes the same count as the login above, as each start is expected to bring one of both.
        if (!user.Sees("First quotes", starts)) state.SkipWithError("no prices");
        TellTime(state, begin);
        user.End();
    }
}

void StartBareWindow(benchmark::State& state)
{
    for (auto _ : state) {
        const Clock::time_point begin = Clock::now();
        RunProgram(GetProgramFolder() + "/bare_window", {});
        TellTime(state, begin);
    }
}

const Comparison starting{
    "From the start to the login dialog", 5, StartUpToLoginDialog, StartBareWindow, Comparison::Clock::Own};
const Comparison loggingIn{
    "From the login to prices on the page", 10, LogInUpToPrices, StartBareWindow, Comparison::Clock::Own};
} // namespace
