/*
 * Picks the symbols of an exchange whose history is wanted, and fetches the bars of one symbol at
 * a time into the bar store. The request runs as a job of the market, while the caller waits for
 * its event, for the stop event or for the end of its patience.
 */
#include "kyStock/BackHistory.h"

#include "RvProxy/BarStore.h"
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

// One after the other, so that a chart which is opened meanwhile waits for a single one.
bool RvBackHistExec(const CString& id, int frequency, const CEvent& stop)
{
    constexpr int kPatience = 15'000;
    const BarKind kind = CFrequencyUtility::IsMin(frequency) || CFrequencyUtility::IsTick(frequency) ? BarKind::Minutes
                         : CFrequencyUtility::IsAdjustDWM(frequency) ? BarKind::AdjustedDays
                                                                     : BarKind::Days;
    struct Answer {
        std::vector<KYHistData> bars;
        CEvent hasCome;
    };
    // Shared with the job, which may still write its bars and set the event after this function
    // has given up and returned.
    const auto answer = std::make_shared<Answer>();
    CMarket::Get().Ask([=](IFeed& feed) {
        answer->bars = AskForBars(feed, id, kind);
        answer->hasCome.SetEvent();
    });
    // Only the first event, the answer's, counts as success. The connection is looked at after the
    // wait, so bars that came while it was lost are not stored.
    if (WaitForAny({answer->hasCome, stop}, kPatience) != 0 || !CMarket::Get().IsConnected()) return false;
    CBarStore::Get().Store(id, kind, answer->bars);
    return true;
}
