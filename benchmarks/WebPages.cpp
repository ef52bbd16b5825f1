// Web pages of the house's server, from the customer's action until they are complete. The baseline is what he will
// wait at most.
#include "benchmarks/Comparison.h"
#include "benchmarks/LetPass.h"
#include "core/File.h"
#include "core/Time.h"
#include "web/html/HtmlViewWnd.h"
#include "web/testing/WebProgram.h"

#include <unistd.h>

namespace
{
constexpr int kFirstPatience = 1'500, kFurtherPatience = 300; // milliseconds
constexpr int kWarmPages = 20, kManyPages = 200;

// In seconds.
double Show(CWebProgram& program, int number)
{
    const std::int64_t start = GetTickCount();
    const CString link = Format("https://[Kyro.HTMLSERVER]/company/data?b=2330.TW&c=%d&visit=%d", number % 4, number);
    program.Open<CHtmlViewWnd>(link).GetHtmlCtrl().WaitForDocComplete(60'000);
    return static_cast<double>(GetTickCount() - start) / 1000;
}

double ShowFirstPage()
{
    CWebProgram program;
    return Show(program, 0);
}

void FurtherPage(benchmark::State& state)
{
    CWebProgram program;
    int number = 0;
    Show(program, number);
    for (auto _ : state)
        state.SetIterationTime(Show(program, ++number));
}

// In gigabytes, of a process and of all that it has started.
double MeasureMemory(int process)
{
    const auto read = [](const CString& path) {
        CFile file;
        std::array<char, 256> text{};
        return file.Open(path, CFile::Mode::Read) ? CString(text.data(), file.Read(text.data(), text.size()))
                                                  : CString();
    };
    const CString sizes = read(Format("/proc/%d/statm", process));
    const double pages = ToDouble(Mid(sizes, Find(sizes, " ")));
    double memory = pages * static_cast<double>(::sysconf(_SC_PAGESIZE)) / 1e9;
    for (const CString& child : Split(Trim(read(Format("/proc/%d/task/%d/children", process, process))), " "))
        memory += MeasureMemory(ToInt(child));
    return memory;
}

struct Memory {
    double ofFew = 0;
    double ofMany = 0;
};

const Memory& GetMemory()
{
    static const Memory memory = [] {
        CWebProgram program;
        Memory measured;
        for (int number = 1; number <= kManyPages; ++number) {
            Show(program, number);
            if (number == kWarmPages) measured.ofFew = MeasureMemory(getpid());
        }
        measured.ofMany = MeasureMemory(getpid());
        return measured;
    }();
    return memory;
}
double GetMemoryOfFew() { return GetMemory().ofFew; }
double GetMemoryOfMany() { return GetMemory().ofMany; }

constexpr auto kOwn = Comparison::Clock::Own;
const Comparison first("The first web page", 1, MeasureOnce<ShowFirstPage>, LetPass<kFirstPatience>, kOwn);
const Comparison further("A further web page", 1, FurtherPage, LetPass<kFurtherPatience>, kOwn);
// The aim is a tenth more. It does not grow with further pages, but swings between 1.05 and 1.12.
const Comparison memory("Memory after 200 web pages, against 20", 1.15, MeasureOnce<GetMemoryOfMany>,
                        MeasureOnce<GetMemoryOfFew>, Comparison::Clock::Memory);
} // namespace
