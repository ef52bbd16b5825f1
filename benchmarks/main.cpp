// Runs the comparisons one after the other, or those with a word in their name, and tells of each what it takes and
// what it may take at most. With --once, each body runs once and nothing is judged.
#include "KYLog/KYLog.h"
#include "benchmarks/Comparison.h"
#include "testing/Hurry.h"
#include "ui/inside/Toolkit.h"

#include <cstdio>
#include <gtest/gtest.h>

namespace
{
constexpr const char* kOurs = "ours";
constexpr const char* kBaseline = "baseline";
constexpr int kRounds = 3; // until a limit holds: whatever disturbs a run only makes it slower

std::vector<Comparison>& GetComparisons()
{
    static std::vector<Comparison> comparisons;
    return comparisons;
}

bool isJudged = true;

// Keeps the best time of each body, in milliseconds.
class BestTimes : public benchmark::ConsoleReporter
{
public:
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override
    {
        for (const Run& run : runs) {
            if (run.run_type != Run::RT_Iteration) continue;
            if (run.error_occurred) error = run.error_message;
            double& best = run.run_name.function_name.ends_with(kOurs) ? ours : baseline;
            best = std::min(best, run.GetAdjustedRealTime() / 1e6);
        }
    }

    double ours = std::numeric_limits<double>::max();
    double baseline = std::numeric_limits<double>::max();
    CString error;
};

// What a body checks as tests do.
int CountFailedChecks() { return testing::UnitTest::GetInstance()->ad_hoc_test_result().total_part_count(); }

// False: its limit does not hold, or it could not be measured.
bool Run(int number)
{
    const Comparison& comparison = GetComparisons()[number];
    const int failedBefore = CountFailedChecks();
    BestTimes times;
    const auto holds = [&] { return !isJudged || times.ours <= comparison.limit * times.baseline; };
    for (int round = 0; round == 0 || (round < kRounds && times.error.empty() && !holds()); ++round)
        benchmark::RunSpecifiedBenchmarks(&times, Format("^%d ", number));
    if (times.error.empty() && CountFailedChecks() != failedBefore) times.error = "a check failed";
    if (!times.error.empty()) {
        std::printf("FAILED: %s\n", times.error.c_str());
        return false;
    }

    std::printf("%10.3f %s", times.ours, comparison.clock == Comparison::Clock::Memory ? "MB" : "ms");
    if (isJudged) std::printf(" of at most %10.3f%s", comparison.limit * times.baseline, holds() ? "" : "  TOO MUCH");
    std::printf("\n");
    return holds();
}

std::vector<int> FindComparisons(const CString& word)
{
    std::vector<int> found;
    for (int number = 0; number < std::ssize(GetComparisons()); ++number) {
        if (Find(MakeLower(GetComparisons()[number].name), MakeLower(word)) >= 0) found.push_back(number);
    }
    return found;
}
} // namespace

bool IsJudged() { return isJudged; }

Comparison::Comparison(CString title, double most, Body ours, Body baseline, Clock how)
    : name(std::move(title)), limit(most), clock(how)
{
    for (const auto& [body, role] : {std::pair(ours, kOurs), std::pair(baseline, kBaseline)}) {
        const auto run = [body](benchmark::State& state) {
            try {
                body(state);
            } catch (const std::exception& failure) {
                state.SkipWithError(failure.what());
            }
        };
        const CString key = Format("%d %s", std::ssize(GetComparisons()), role);
        auto* const registered = benchmark::RegisterBenchmark(key.c_str(), run);
        if (clock != Clock::Wall) registered->UseManualTime();
    }
    GetComparisons().push_back(*this);
}

int main(int argc, char** argv)
{
    // Without a screen the toolkit warns of everything that only a screen can do.
    qInstallMessageHandler([](QtMsgType type, const QMessageLogContext&, const QString& text) {
        if (type == QtCriticalMsg || type == QtFatalMsg) std::fprintf(stderr, "%s\n", qPrintable(text));
    });
    KYLogInit({.folder = "Log"}); // a program that is ended in the middle of a request has errors to tell
    const Toolkit toolkit(argc, argv);
    input::SeeAtOnce();
    std::vector<CString> words(argv + 1, argv + argc);
    isJudged = std::erase(words, "--once") == 0;

    std::vector<CString> options = {"benchmarks",
                                    "--benchmark_enable_random_interleaving=true",
                                    isJudged ? "--benchmark_min_time=0.2" : "--benchmark_min_time=0",
                                    isJudged ? "--benchmark_repetitions=2" : "--benchmark_repetitions=1"};
    std::vector<char*> arguments;
    for (CString& option : options)
        arguments.push_back(option.data());
    int count = static_cast<int>(arguments.size());
    benchmark::Initialize(&count, arguments.data());

    const CString word = words.empty() ? CString() : words.front();
    const std::vector<int> chosen = FindComparisons(word);
    std::vector<CString> failed;
    for (const int number : chosen) {
        const CString& name = GetComparisons()[number].name;
        std::printf("%-68s", name.c_str());
        std::fflush(stdout);
        if (!Run(number)) failed.push_back(name);
    }
    if (chosen.empty()) std::printf("No benchmark has \"%s\" in its name.\n", word.c_str());
    else if (!failed.empty())
        std::printf("%zu of %zu FAILED:\n  %s\n", failed.size(), chosen.size(), Join(failed, "\n  ").c_str());
    else std::printf(isJudged ? "All %zu limits hold.\n" : "All %zu benchmarks run.\n", chosen.size());
    return failed.empty() && !chosen.empty() ? 0 : 1;
}
