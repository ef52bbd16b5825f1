// A busy desk in the real program on a display of its own: what it works, what it holds, and what a second day adds.
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "core/testing/TestFolder.h"
#include "testing/ProgramUser.h"
#include "testing/VirtualScreen.h"

#include <thread>

namespace
{
using namespace std::chrono_literals;
constexpr int kWatched = 10'000; // milliseconds
constexpr int kPatience = 10;    // minutes

class Desk
{
public:
    explicit Desk(const std::vector<CString>& arguments)
    {
        user_.SetDisplay(screen_.GetName());
        OpenHouseMarket();
        user_.Start(arguments);
    }
    ~Desk() { user_.End(); }

    ProgramUser::Usage Await(const CString& line, int times = 1) const
    {
        if (!user_.Sees(line, times, kPatience)) throw std::runtime_error("the desk never said: " + line);
        return user_.GetUsage();
    }
    ProgramUser::Usage GetUsage() const { return user_.GetUsage(); }

private:
    const CTestFolder folder_;
    const VirtualScreen screen_{{1920, 1080}, folder_.GetPath()};
    ProgramUser user_{folder_.GetPath() + "/user", "busy_customer"};
};

// Both from one run.
const ProgramUser::Usage& GetUsage()
{
    static const ProgramUser::Usage usage = [] {
        const Desk desk({});
        desk.Await("The customer's desk is open");
        if (IsJudged()) std::this_thread::sleep_for(5s);
        const double before = desk.GetUsage().seconds;
        std::this_thread::sleep_for(std::chrono::milliseconds(kWatched));
        const ProgramUser::Usage after = desk.GetUsage();
        return ProgramUser::Usage{after.seconds - before, after.megabytes};
    }();
    return usage;
}
double GetWork() { return GetUsage().seconds; }
double GetMemory() { return GetUsage().megabytes / 1000; } // a gigabyte counts as a second

// A trading day of the house takes a minute and a half. Each of its trades is told at any speed, so a slower day would
// leave as much behind.
const std::pair<double, double>& GetMemoryOfDays()
{
    static const std::pair<double, double> days = [] {
        const Desk desk({"20261224", IsJudged() ? "200" : "2000"});
        const double first = desk.Await("The customer's day is over").megabytes;
        return std::pair(first, desk.Await("The customer's day is over", 2).megabytes);
    }();
    return days;
}
double GetMemoryOfOneDay() { return GetMemoryOfDays().first / 1000; }
double GetMemoryOfTwoDays() { return GetMemoryOfDays().second / 1000; }

const Comparison work{
    "Ten seconds of a busy desk", 0.3, MeasureOnce<GetWork>, LetPass<kWatched>, Comparison::Clock::Own};
const Comparison memory{"Memory of a busy desk", 1, MeasureOnce<GetMemory>, LetPass<400>, Comparison::Clock::Memory};
const Comparison days{"Memory after two fast trading days against one",
                      1.1,
                      MeasureOnce<GetMemoryOfTwoDays>,
                      MeasureOnce<GetMemoryOfOneDay>,
                      Comparison::Clock::Memory};
} // namespace
