/*
 * Swaps a field for its trial counterpart while a stock's matches are told there. Fields outside
 * the table come back unchanged, without a look at the symbol's state.
 */
#include "kyStock/ShownField.h"

#include "kyStock/StockKey.h"

namespace
{
constexpr std::pair<int, int> kFields[] = {{field::Time, field::TrialTime},
                                           {field::Price, field::TrialPrice},
                                           {field::Volume, field::TrialVolume},
                                           {field::TotalVolume, field::TrialTotalVolume},
                                           {field::Side, field::TrialSide},
                                           {field::Change, field::TrialChange},
                                           {field::ChangeRatio, field::TrialChangeRatio}};

// States 4 and 7 to 9 use the trial fields whether or not trials are wanted; states 3 and 6 only
// when they are. Other exchanges and symbol types never do.
bool TellsMatches(const CStockKey& key, bool showsTrials)
{
    if (key.GetExchID() != kExchTW || key.GetSymbolType() != kTypeStock) return false;
    const int state = key.GetField(field::State);
    const bool isRestricted = state == '4' || (state >= '7' && state <= '9');
    const bool isTrial = state == '3' || state == '6';
    if (!isRestricted && !(isTrial && showsTrials)) return false;
    CString time;
    key.GetFieldString(field::TrialTime, time);
    // As long as the trial time has no text there is no match to show, and the usual field stays.
    return time != kNoText;
}
} // namespace

int GetShownField(const CStockKey& key, int field, bool showsTrials)
{
    const auto* const found = std::ranges::find(kFields, field, &std::pair<int, int>::first);
    return found != std::end(kFields) && TellsMatches(key, showsTrials) ? found->second : field;
}
