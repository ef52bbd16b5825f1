#include "kyStock/ShownField.h"

#include "kyStock/StockKey.h"

namespace
{
constexpr int kMatchTime = 467;
constexpr std::pair<int, int> kFields[] = {{field::Time, kMatchTime},
                                           {field::Price, 468},
                                           {field::Volume, 469},
                                           {field::TotalVolume, 470},
                                           {field::Side, 473},
                                           {field::Change, 479},
                                           {field::ChangeRatio, 480}};

bool TellsMatches(const CStockKey& key, bool showsTrials)
{
    if (key.GetExchID() != kExchTW || key.GetSymbolType() != kTypeStock) return false;
    const int state = key.GetField(field::State);
    const bool isRestricted = state == '4' || (state >= '7' && state <= '9');
    const bool isTrial = state == '3' || state == '6';
    if (!isRestricted && !(isTrial && showsTrials)) return false;
    CString time;
    key.GetFieldString(kMatchTime, time);
    return time != kNoText;
}
} // namespace

int GetShownField(const CStockKey& key, int field, bool showsTrials)
{
    const auto* const found = std::ranges::find(kFields, field, &std::pair<int, int>::first);
    return found != std::end(kFields) && TellsMatches(key, showsTrials) ? found->second : field;
}
