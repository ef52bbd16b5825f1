/*
 * Stores and loads the settings of the sector pane, and guards the lists that hold one entry for
 * each table. Save and Load both run through Exchange, so each setting has its stored name in one
 * place. The lists may be shorter than the number of tables: reading allows for that, and writing
 * first brings them to full length.
 */
#include "market/sectors/SectorModeData.h"

#include "model/StoredValues.h"

namespace
{
const RuntimeClass<CSectorModeData> record;

constexpr int kUsualSeconds = 5;

// Settings is const when saving and changeable when loading; the way decides the direction. A
// setting added here is therefore both stored and loaded.
template <class Settings, class Way>
void Exchange(Settings& settings, const Way& way)
{
    const Way view = way.OfView();
    way.Choice("ShowTitle", settings.showTitle, true);
    way.Needed("GroupID", settings.groupId);
    way.Value("GroupIdx", settings.groupIdx, {});
    way.Value("GroupSubIdx", settings.groupSubIdx, {});
    way.Choice("ShowTable", settings.showTable, true);
    way.Choice("ShowChart", settings.showChart, true);
    way.Choice("ShowTab", settings.showTab, true);
    way.Choice("Layout", settings.layout, CSectorModeData::kChartBelow);
    view.Choice("Type", settings.type, CSectorModeData::kChangeRatio);
    view.Choice("Dynamic", settings.dynamic, 0);
    view.Choice("CSTabType", settings.csTabType, 1);
    view.Choice("FITabType", settings.fiTabType, 0);
    view.Choice("SortType", settings.sortType, CSectorModeData::kUnsorted);
    view.Choice("SortColumn", settings.sortColumn, -1);
    way.Value("CycleMode", settings.cycleMode, true);
    way.Value("CycleSec", settings.cycleSec, kUsualSeconds);
    way.Value("ShowField", settings.showField, {});
    way.Choice("ShowHeader", settings.showHeader, true);
    way.Choice("ShowUpDownSymbol", settings.showUpDownSymbol, true);
    way.Choice("ShowIdxInfo", settings.showIdxInfo, false);
    way.Choice("ShowScatter", settings.showScatter, false);
    way.Choice("ShowSuttle", settings.showSuttle, true);
    way.Choice("ShowScrollbar", settings.showScrollbar, true);
    way.Choice("ChartRotate", settings.chartRotate, false);
    way.Choice("NationalIndex", settings.nationalIndex, false);
    way.Choice("ChartCycleTime", settings.chartCycleTime, kUsualSeconds);
    view.Value("ActiveSymbolID", settings.activeSymbolIds, {});
    view.Value("SortFieldId", settings.sortFieldIds, {});
    view.Value("ScreenStart", settings.screenStart, {});
    view.Value("SortState", settings.sortStates, {});
    way.Value("SeparateRate", settings.separateRate, {});
}
} // namespace

// Round brackets matter: they make kFields entries of 1, so all columns are shown, where braces
// would make a list of the two numbers.
CSectorModeData::CSectorModeData() : showField(kFields, 1) {}

bool CSectorModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    Exchange(*this, CStoringWay(element));
    return true;
}

bool CSectorModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    Exchange(*this, CLoadingWay(element));
    // A shorter list is filled up with shown columns: 1,0 becomes 1,0,1,1,1,1,1,1. GetShowField
    // and the settings sheet index up to kFields without looking at the size.
    showField.resize(kFields, 1);
    return element.IsComplete();
}

// --- The lists with an entry for each table

unsigned CSectorModeData::GetEntry(const std::vector<unsigned>& list, int table)
{
    // 0 stands both for a stored 0 and for a table that has no entry yet.
    return table >= 0 && table < std::ssize(list) ? list[static_cast<std::size_t>(table)] : 0;
}

void CSectorModeData::SetEntry(std::vector<unsigned>& list, int table, unsigned value)
{
    // Cuts or fills the list to kTables, new entries being 0. A table out of range changes no
    // entry.
    list.resize(kTables);
    if (table >= 0 && table < kTables) list[static_cast<std::size_t>(table)] = value;
}

const CString& CSectorModeData::GetActiveSymbol(int table) const
{
    // Static, because a reference to it is returned and must outlive the call.
    static const CString none;
    return table >= 0 && table < std::ssize(activeSymbolIds) ? activeSymbolIds[static_cast<std::size_t>(table)] : none;
}

void CSectorModeData::SetActiveSymbol(int table, const CString& symbol)
{
    activeSymbolIds.resize(kTables);
    if (table >= 0 && table < kTables) activeSymbolIds[static_cast<std::size_t>(table)] = symbol;
}

void CSectorModeData::SetSort(int table, unsigned field, unsigned state)
{
    // Field and state share the index of their table, so they are set together.
    SetEntry(sortFieldIds, table, field);
    SetEntry(sortStates, table, state);
}
