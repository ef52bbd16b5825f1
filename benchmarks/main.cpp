// Runs the comparisons, or those with a word in their name, and judges each ratio. With --once, each body runs once
// and nothing is judged.
#include "benchmarks/Comparison.h"
#include "ui/inside/Toolkit.h"

#include <cstdio>

namespace
{
std::vector<Comparison>& GetComparisons()
{
    static std::vector<Comparison> comparisons;
    return comparisons;
}

// Keeps the best time of each body: whatever disturbs a run only makes it slower.
class BestTimes : public benchmark::ConsoleReporter
{
public:
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override
    {
        for (const Run& run : runs) {
            if (run.run_type != Run::RT_Iteration) continue;
            if (run.error_occurred) {
                std::printf("%s FAILED: %s\n", run.run_name.function_name.c_str(), run.error_message.c_str());
                hasFailed_ = true;
            }
            const auto [best, isNew] = times_.try_emplace(run.run_name.function_name, run.GetAdjustedRealTime());
            if (!isNew) best->second = std::min(best->second, run.GetAdjustedRealTime());
        }
    }
    bool HasFailed() const { return hasFailed_; }
    bool Has(const CString& name) const { return times_.contains(name + ": ours"); }
    double GetMilliseconds(const CString& name) const { return times_.at(name + ": ours") / 1e6; }
    double GetRatio(const CString& name) const { return times_.at(name + ": ours") / times_.at(name + ": baseline"); }

private:
    std::map<CString, double> times_;
    bool hasFailed_ = false;
};

bool isJudged = true;
} // namespace

bool IsJudged() { return isJudged; }

Comparison::Comparison(CString title, double most, Body ours, Body baseline, Clock clock)
    : name(std::move(title)), limit(most)
{
    for (auto* body : {benchmark::RegisterBenchmark((name + ": ours").c_str(), ours),
                       benchmark::RegisterBenchmark((name + ": baseline").c_str(), baseline)}) {
        if (clock == Clock::Own) body->UseManualTime();
    }
    GetComparisons().push_back(*this);
}

int main(int argc, char** argv)
{
    // Without a screen the toolkit warns of everything that only a screen can do.
    qInstallMessageHandler([](QtMsgType type, const QMessageLogContext&, const QString& text) {
        if (type == QtCriticalMsg || type == QtFatalMsg) std::fprintf(stderr, "%s\n", qPrintable(text));
    });
    const Toolkit toolkit(argc, argv);
    const bool once = argc > 1 && std::string_view(argv[1]) == "--once";
    isJudged = !once;

    std::vector<CString> options = {"benchmarks", "--benchmark_enable_random_interleaving=true"};
    if (once) options.insert(options.end(), {"--benchmark_min_time=0", "--benchmark_repetitions=1"});
    else options.insert(options.end(), {"--benchmark_min_time=0.2", "--benchmark_repetitions=5"});
    if (!once && argc > 1) options.push_back(CString("--benchmark_filter=") + argv[1]);
    std::vector<char*> arguments;
    for (CString& option : options)
        arguments.push_back(option.data());
    int count = static_cast<int>(arguments.size());
    benchmark::Initialize(&count, arguments.data());

    BestTimes times;
    benchmark::RunSpecifiedBenchmarks(&times);

    bool passed = !times.HasFailed();
    for (const Comparison& comparison : GetComparisons()) {
        if (!times.Has(comparison.name)) continue;
        const double ratio = times.GetRatio(comparison.name);
        const bool within = once || ratio <= comparison.limit;
        passed = passed && within;
        std::printf("%-40s %10.4f ms, %7.3f of the baseline, limit %g%s\n",
                    comparison.name.c_str(),
                    times.GetMilliseconds(comparison.name),
                    ratio,
                    comparison.limit,
                    within ? "" : "  TOO SLOW");
    }
    return passed ? 0 : 1;
}
