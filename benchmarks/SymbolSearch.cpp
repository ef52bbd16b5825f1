/*
 * Compares the search behind the entry box with a plain scan, for eight typed texts among 60,000
 * made-up symbols. GetSymbols makes them once and both sides use the same ones. The search object
 * is built before its timed loop, so what its construction costs is not part of the result.
 */
#include "RvProxy/SymbolSearch.h"
#include "benchmarks/Comparison.h"

namespace
{
constexpr int kSymbols = 60'000;
constexpr int kShown = 51; // what the list below the entry box takes
constexpr const char* kTyped[] = {"2", "23", "2330", "积", "积电", "电积", "xf", "9999.TW"};

const std::vector<SymbolInfo>& GetSymbols()
{
    static const auto symbols = [] {
        constexpr const char* kParts[] = {"台", "积", "电", "国", "泰", "金", "联", "发", "科", "鸿", "海", "购", "权"};
        std::vector<SymbolInfo> made;
        for (int i = 0; i < kSymbols; ++i) {
            // Since 7919 shares no factor with 100,000, the numbers do not repeat within the
            // 60,000 symbols, yet come in scattered order. For i = 1 the code is 07919; each
            // seventh symbol has letters instead, as TXF55433 for i = 7.
            const CString code = Format(i % 7 ? "%05d" : "TXF%d", i * 7919 % 100'000);
            CString name;
            // Writes the number in base 13 with a part for each digit, the lowest first: i = 1
            // gives 38, digits 12 and 2. The 7 that is added keeps the name of symbol 0 from being
            // empty.
            for (int rest = i * 31 + 7; rest > 0; rest /= 13)
                name += kParts[rest % 13];
            made.push_back({kExchTW, code + ".TW", code, name, kTypeStock});
        }
        return made;
    }();
    return symbols;
}

void FindWhileTyping(benchmark::State& state)
{
    const CSymbolSearch search(GetSymbols());
    for (auto _ : state) {
        for (const char* text : kTyped)
            benchmark::DoNotOptimize(search.Find(text, 0, kShown));
    }
}

void LookAtEverySymbol(benchmark::State& state)
{
    for (auto _ : state) {
        for (const CString text : kTyped) {
            std::vector<SymbolInfo> found;
            for (const SymbolInfo& symbol : GetSymbols()) {
                if (symbol.id.find(text) != CString::npos || symbol.name.find(text) != CString::npos)
                    found.push_back(symbol);
            }
            benchmark::DoNotOptimize(found);
        }
    }
}

const Comparison searching{"A typed text among 60,000 symbols", 1.0 / 10, FindWhileTyping, LookAtEverySymbol};
} // namespace
