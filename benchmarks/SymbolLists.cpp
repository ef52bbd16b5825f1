#include "benchmarks/Comparison.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "kyRcFile/RcFile.h"
#include "kySymbol/SymbolList.h"

namespace
{
constexpr const char* kFolder = "User\\Data";

// Far more than a customer keeps: 100 lists of 200 symbols.
void Fill(CKYSymbolListMgr& manager)
{
    constexpr int kLists = 100;
    constexpr int kSymbols = 200;
    kyRCFileInit("CN");
    manager.Init(kFolder);
    std::vector<CKYSymbolList> lists;
    for (int number = 0; number < kLists; ++number) {
        CKYSymbolList list{{Format("{%d}", number), Format("自选%d", number)}, {}};
        for (int place = 0; place < kSymbols; ++place)
            list.lines.push_back(Format("%d.TW", 1000 + number + place));
        lists.push_back(std::move(list));
    }
    manager.SetSymbolLists(std::move(lists));
}

void ReloadLists(benchmark::State& state)
{
    const CTestFolder folder;
    CKYSymbolListMgr manager;
    Fill(manager);
    for (auto _ : state)
        manager.UpdateKYSymbolList();
}

void SplitTheirFile(benchmark::State& state)
{
    const CTestFolder folder;
    CKYSymbolListMgr manager;
    Fill(manager);
    for (auto _ : state) {
        CString contents;
        ReadFile(kFolder + CString("\\SymbolList.xml"), contents);
        benchmark::DoNotOptimize(Split(contents, ","));
    }
}

// The windows may wait 10 ms for it, which is some 30 times the baseline.
const Comparison reloading{"Reloading 100 lists of 200 symbols", 10, ReloadLists, SplitTheirFile};
} // namespace
