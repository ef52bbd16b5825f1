#include "kyStock/BackHistory.h"

#include "RvProxy/Market.h"
#include "RvProxy/RvProxy.h"
#include "core/Thread.h"
#include "kyUtil/Frequency.h"

#include <algorithm>

std::vector<CString> RvNewBackHistObj(int exchange, int symbolType, const CString& subTypes)
{
    const std::vector<CString> wanted = Split(subTypes, ",");
    const auto isWanted = [&](const BaseAttr& symbol) {
        return symbol.type == symbolType &&
               (subTypes.empty() || std::ranges::count(wanted, std::to_string(symbol.subType)) > 0);
    };
    std::vector<CString> ids;
    for (const BaseAttr& symbol : RvGetExchSymbols(exchange))
        if (isWanted(symbol)) ids.push_back(symbol.id);
    return ids;
}

bool RvBackHistExec(const CString& id, int frequency, const CEvent& stop)
{
    constexpr int kPause = 10, kPatience = 15'000;
    const BarKind kind = CFrequencyUtility::IsMin(frequency) || CFrequencyUtility::IsTick(frequency) ? BarKind::Minutes
                         : CFrequencyUtility::IsAdjustDWM(frequency) ? BarKind::AdjustedDays
                                                                     : BarKind::Days;
    CArchive& archive = CMarket::Get().GetArchive();
    archive.GetBars(id, kind, frequency);
    for (int waited = 0; archive.AreBarsComing(id, kind); waited += kPause)
        if (waited >= kPatience || stop.Wait(kPause)) return false;
    return !stop.IsSet();
}
