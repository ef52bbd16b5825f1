/*
 * Times the reloading of stored symbol lists and the import of a symbol table. Reloading stands
 * beside merely reading and splitting the lists' file, and both sides first store the same lists
 * through Fill in a test folder. The import runs the same code with two sizes, so that the
 * comparison shows how its time grows with the number of symbols.
 */
#include "benchmarks/BusyFeed.h"
#include "benchmarks/Comparison.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "kyRcFile/RcFile.h"
#include "links/packages/SymbolListFiles.h"
#include "symbols/StockMgr.h"
#include "testing/TestProgram.h"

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
        // Neighbouring lists overlap: list 0 holds 1000.TW to 1199.TW and list 99 holds 1099.TW to
        // 1298.TW, so the 20,000 lines name only 299 different symbols.
        for (int place = 0; place < kSymbols; ++place)
            list.lines.push_back(Format("%d.TW", 1000 + number + place));
        lists.push_back(std::move(list));
    }
    manager.SetSymbolLists(std::move(lists));
}

void ReloadLists(benchmark::State& state)
{
    // Declared before the manager, so that the folder is destroyed after it.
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

template <int count>
void ImportTable(benchmark::State& state)
{
    CTestProgram program(std::make_shared<BusyFeed>(count));
    program.LogIn(GetID(0));
    CString table;
    // The symbol stands in the fourth column between plain numbers, so the import has to find it
    // there.
    for (int symbol = 0; symbol < count; ++symbol)
        table += Format("1,2,3,%s,5,6\n", GetID(symbol));
    ReplaceFile("list.csv", table);
    for (auto _ : state) {
        if (ImportSymbolListFile("list.csv").symbols != count) state.SkipWithError("symbols are lost");
        // Emptied again, so that the next round does not start with the lists of this one. The
        // time of this call counts too.
        GetStockMgr()->GetSymbolListMgr()->SetSymbolLists({});
    }
}

const Comparison importing{
    "Importing a list of 30,000 symbols, beside one of 5,000", 8, ImportTable<30'000>, ImportTable<5'000>};
} // namespace
