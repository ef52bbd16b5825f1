/*
 * Gathers the rows of the indicators into groups, finds them by id or by menu command, and makes
 * or mends the settings that go with them. The groups and the overlays are built once, at first
 * use, and then only read, so pointers to their entries stay good. A default setting takes the
 * usual values of its row, then those of the chart's period, and last the text that follows from
 * both. Mending starts from a given setting, puts such defaults in place of what is out of range
 * and derives the text again.
 */
#include "ta/indicators/IndicatorCatalog.h"

#include "kyStock/StockKey.h"
#include "kyUtil/Frequency.h"
#include "resources/commands/Kchart.h"
#include "resources/texts/Panes.h"
#include "ta/indicators/IndicatorRows.h"

namespace
{
// The pointer leads into the given vector, so it lasts only as long as that vector stays
// unchanged.
const IndicatorEntry* FindIn(const std::vector<IndicatorEntry>& entries, int id)
{
    const auto found = std::ranges::find(entries, id, &IndicatorEntry::id);
    return found == entries.end() ? nullptr : &*found;
}

// Twenty bars are a month on one chart and twenty minutes on another.
struct PeriodDefaults {
    std::vector<int> frequencies;
    int stochasticDays;
    // In the order of the indicator's parameters, as they are copied over them from the first on;
    // so are the volume averages.
    std::array<int, 3> macd;
    std::array<int, 2> volumeAverages;
};

const PeriodDefaults& GetPeriodDefaults(int frequency)
{
    static const PeriodDefaults kPeriods[] = {
        {{kTick, kDay, kAdjustedDay}, 9, {12, 26, 9}, {5, 10}},
        {{kMinute1, kMinute2, kMinute3}, 90, {18, 32, 12}, {40, 80}},
        {{kMinute5}, 36, {12, 26, 9}, {20, 60}},
        {{kMinute10}, 48, {8, 20, 12}, {45, 80}},
        {{kMinute15, kMinute20}, 36, {15, 19, 10}, {18, 72}},
        {{kMinute30}, 18, {18, 32, 12}, {9, 36}},
        {{kMinute60, kMinute90, kMinute120, kMinute180}, 9, {12, 26, 9}, {5, 23}},
        {{kWeek, kAdjustedWeek}, 5, {9, 18, 5}, {4, 6}},
        {{kMonth, kAdjustedMonth, kQuarter, kHalfYear, kYear}, 5, {4, 9, 3}, {2, 5}},
    };
    for (const PeriodDefaults& period : kPeriods) {
        if (std::ranges::count(period.frequencies, frequency) > 0) return period;
    }
    // A frequency that no row names is treated like the day.
    return kPeriods[0];
}

// Overwrites the text wherever it merely repeats another choice. Parameter 0 serves as an index
// here, so it must be within its range before this is called.
void DeriveText(const IndicatorEntry& entry, IndicatorSetting& setting)
{
    constexpr int kNoLimit = 9999;
    // Read only in the two holder cases; for any other choice the limits are empty and the index
    // would be out of bounds. Parameter 1 gives "600,9999" for large holders and "0,200" for small
    // ones.
    const auto limit = [&] { return GetHolderLimits(entry.choice)[setting.params[0]]; };
    switch (entry.choice) {
    case IndicatorChoice::PercentB: setting.text = setting.lines[2] ? "1" : "0"; break;
    case IndicatorChoice::Warrants: setting.text = setting.lines[0] ? "1" : "0"; break;
    case IndicatorChoice::LargeHolders: setting.text = Format("%d,%d", limit(), kNoLimit); break;
    case IndicatorChoice::SmallHolders: setting.text = Format("%d,%d", 0, limit()); break;
    // Here the text is the customer's own choice, so it is replaced only when empty.
    case IndicatorChoice::Symbol: setting.text = setting.text.empty() ? "TSE.TW" : setting.text; break;
    default: break;
    }
}
} // namespace

const std::vector<IndicatorGroup>& CIndicatorCatalog::GetGroups()
{
    // The order decides the commands and which entry GetForSubChart falls back on. The list
    // functions must not call the catalog's lookups, as this static would then be entered again
    // while it is being built.
    static const std::vector<IndicatorGroup> groups = {
        {1000, text::TechnicalIndicators, ListTechnicalIndicators()},
        {2000, text::VolumeIndicators, ListVolumeIndicators()},
        {0, text::SymbolIndicators, ListSymbolIndicators()},
        {100, text::MarketIndicators, ListMarketIndicators()},
        {200, text::FuturesIndicators, ListDerivativeIndicators()},
    };
    return groups;
}

// Overlays are in no group, so null also means that an id doesn't belong in a sub-chart.
const IndicatorGroup* CIndicatorCatalog::FindGroup(int id)
{
    for (const IndicatorGroup& group : GetGroups()) {
        if (FindIn(group.entries, id)) return &group;
    }
    return nullptr;
}

const IndicatorEntry* CIndicatorCatalog::Find(int id)
{
    static const std::vector<IndicatorEntry> overlays = ListOverlays();
    const IndicatorGroup* const group = FindGroup(id);
    return FindIn(group ? group->entries : overlays, id);
}

const IndicatorEntry& CIndicatorCatalog::GetForSubChart(int id)
{
    return FindGroup(id) ? *Find(id) : GetGroups().front().entries.front();
}

// Commands stand in the order of the groups; nobody stores them.
CommandId CIndicatorCatalog::GetCommand(int id)
{
    // Counts through all groups as one list: if the first holds 30 entries, the first of the
    // second gets first + 30. An unknown id or an overlay gets the number behind the last, for
    // which FindByCommand returns null.
    const auto all = GetGroups() | std::views::transform(&IndicatorGroup::entries) | std::views::join;
    const auto found = std::ranges::find(all, id, &IndicatorEntry::id);
    return {cmd::ChooseIndicator.first + static_cast<int>(std::ranges::distance(all.begin(), found))};
}

const IndicatorEntry* CIndicatorCatalog::FindByCommand(CommandId command)
{
    // The reverse of GetCommand: place loses the size of each group passed. With groups of 30 and
    // 10, place 34 misses the first and becomes 4 in the second. A command below the first gives a
    // negative place, which never matches.
    for (int place = command.value - cmd::ChooseIndicator.first; const IndicatorGroup& group : GetGroups()) {
        const int count = static_cast<int>(group.entries.size());
        if (place >= 0 && place < count) return &group.entries[place];
        place -= count;
    }
    return nullptr;
}

IndicatorSetting GetIndicatorDefault(int id, int frequency)
{
    IndicatorSetting setting{.id = id, .params = {2, 2, 2, 2}};
    const IndicatorEntry* const entry = CIndicatorCatalog::Find(id);
    if (!entry) return setting;
    // The setting has room for four parameters, so a row may not have more. Places beyond the
    // row's own keep 2.
    std::ranges::transform(entry->params, setting.params.begin(), &IndicatorParam::usual);

    // These come after the row's usual values, which they replace, and before the text is derived.
    const PeriodDefaults& period = GetPeriodDefaults(frequency);
    if (id == indicator::KD) setting.params[0] = period.stochasticDays;
    if (id == indicator::MACD) std::ranges::copy(period.macd, setting.params.begin());
    if (id == indicator::Volume) std::ranges::copy(period.volumeAverages, setting.params.begin());
    if (entry->choice == IndicatorChoice::PercentB) setting.lines[2] = true;
    DeriveText(*entry, setting);
    return setting;
}

IndicatorSetting MendIndicatorSetting(IndicatorSetting setting, int frequency)
{
    const IndicatorEntry* const entry = CIndicatorCatalog::Find(setting.id);
    if (!entry) return GetIndicatorDefault(indicator::RSI, frequency);
    const IndicatorSetting usual = GetIndicatorDefault(setting.id, frequency);
    // Each parameter is mended by itself, so good ones survive beside a bad one. The replacement
    // fits the period: a bad first MACD parameter becomes 9 on a weekly chart, 12 on a daily one.
    for (std::size_t i = 0; i < entry->params.size(); ++i) {
        int& value = setting.params[i];
        if (value < entry->params[i].least || value > entry->params[i].most) value = usual.params[i];
    }
    DeriveText(*entry, setting);
    return setting;
}

IndicatorSetting MendSubChartSetting(const IndicatorSetting& setting, int frequency)
{
    // MendIndicatorSetting alone would accept an overlay, since Find knows those too.
    const bool isKnown = CIndicatorCatalog::FindGroup(setting.id) != nullptr;
    return isKnown ? MendIndicatorSetting(setting, frequency) : GetIndicatorDefault(indicator::RSI, frequency);
}

// Parameter 0 of a setting is a place in these lists, so changing their order changes what stored
// settings mean. The arrays are static, so the span stays valid.
std::span<const int> GetHolderLimits(IndicatorChoice choice)
{
    static constexpr int kLarge[] = {400, 600, 800, 1000};
    static constexpr int kSmall[] = {400, 200, 100};
    if (choice == IndicatorChoice::LargeHolders) return kLarge;
    if (choice == IndicatorChoice::SmallHolders) return kSmall;
    return {};
}

std::pair<CString, CString> FindIndicatorFigure(const IndicatorEntry& entry, const CString& key)
{
    constexpr std::size_t kKey = 2;
    constexpr std::size_t kName = 3;
    const CStockKey::Table table = CStockKey::GetInfoData(entry.table);
    for (const DataRow& row : table->rows) {
        // Rows too short to have a name are skipped. An empty key takes the first row that is long
        // enough; a key that isn't found comes back as its own name.
        if (row.texts.size() > kName && (key.empty() || row.texts[kKey] == key))
            return {row.texts[kKey], row.texts[kName]};
    }
    return {key, key};
}
