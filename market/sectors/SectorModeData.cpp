/*
 * Stores the settings of a sector pane as attributes of an element and reads them back. Save
 * leaves out many values while they are at their usual setting, and Load puts the same value in
 * when the attribute is absent, so a default must be changed in both places or a saved pane comes
 * back different. The lists with an entry for each table may be short after loading; the accessors
 * at the end check the index on reading and bring the list to full length on writing.
 */
#include "market/sectors/SectorModeData.h"

namespace
{
const RuntimeClass<CSectorModeData> record;

constexpr int kUsualSeconds = 5;

// type_identity_t keeps the usual value out of the deduction of T. The setting alone decides the
// type, and a constant of another type is converted to it before the comparison.
template <class T>
void SetUnlessUsual(CAttrSet& element, const char* name, const T& value, const std::type_identity_t<T>& usual)
{
    if (value != usual) element.SetAttr(name, value);
}
} // namespace

// Every field is shown at first, as 1 stands in all kFields entries.
CSectorModeData::CSectorModeData() : showField(kFields, 1) {}

bool CSectorModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    SetUnlessUsual(element, "ShowTitle", showTitle, true);
    element.SetAttr("GroupID", groupId);
    element.SetAttr("GroupIdx", groupIdx);
    element.SetAttr("GroupSubIdx", groupSubIdx);
    SetUnlessUsual(element, "ShowTable", showTable, true);
    SetUnlessUsual(element, "ShowChart", showChart, true);
    SetUnlessUsual(element, "ShowTab", showTab, true);
    SetUnlessUsual(element, "Layout", layout, kChartBelow);
    SetUnlessUsual(element, "Type", type, kChangeRatio);
    SetUnlessUsual(element, "Dynamic", dynamic, 0);
    SetUnlessUsual(element, "CSTabType", csTabType, 1);
    SetUnlessUsual(element, "FITabType", fiTabType, 0);
    SetUnlessUsual(element, "SortType", sortType, kUnsorted);
    SetUnlessUsual(element, "SortColumn", sortColumn, -1);
    // Written even at the value Load would assume, as are the group attributes and the lists.
    element.SetAttr("CycleMode", cycleMode);
    element.SetAttr("CycleSec", cycleSec);
    element.SetAttr("ShowField", showField);
    SetUnlessUsual(element, "ShowHeader", showHeader, true);
    SetUnlessUsual(element, "ShowUpDownSymbol", showUpDownSymbol, true);
    SetUnlessUsual(element, "ShowIdxInfo", showIdxInfo, false);
    SetUnlessUsual(element, "ShowScatter", showScatter, false);
    SetUnlessUsual(element, "ShowSuttle", showSuttle, true);
    SetUnlessUsual(element, "ShowScrollbar", showScrollbar, true);
    SetUnlessUsual(element, "ChartRotate", chartRotate, false);
    SetUnlessUsual(element, "NationalIndex", nationalIndex, false);
    SetUnlessUsual(element, "ChartCycleTime", chartCycleTime, kUsualSeconds);
    element.SetAttr("ActiveSymbolID", activeSymbolIds);
    element.SetAttr("SortFieldId", sortFieldIds);
    element.SetAttr("ScreenStart", screenStart);
    element.SetAttr("SortState", sortStates);
    element.SetAttr("SeparateRate", separateRate);
    return true;
}

bool CSectorModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    element.GetOptionalAttr("ShowTitle", showTitle, true);
    // The only attribute read here without a default; all the others may be absent.
    element.GetAttr("GroupID", groupId);
    element.GetOptionalAttr("ShowTable", showTable, true);
    element.GetOptionalAttr("ShowTab", showTab, true);
    element.GetOptionalAttr("Layout", layout, kChartBelow);
    element.GetOptionalAttr("Type", type, kChangeRatio);
    element.GetOptionalAttr("Dynamic", dynamic, 0);
    element.GetOptionalAttr("SortType", sortType, kUnsorted);
    element.GetOptionalAttr("CSTabType", csTabType, 1);
    element.GetOptionalAttr("FITabType", fiTabType, 0);
    element.GetOptionalAttr("SortColumn", sortColumn, -1);
    element.GetOptionalAttr("ShowChart", showChart, true);
    element.GetOptionalAttr("CycleMode", cycleMode, true);
    element.GetOptionalAttr("CycleSec", cycleSec, kUsualSeconds);
    element.GetOptionalAttr("GroupIdx", groupIdx, {});
    element.GetOptionalAttr("GroupSubIdx", groupSubIdx, {});
    element.GetOptionalAttr("ShowField", showField, {});
    // An absent or short list is filled up with 1, so fields it does not mention are shown: a
    // stored 1, 0 keeps these two and shows the rest. A longer list is cut to kFields.
    showField.resize(kFields, 1);
    element.GetOptionalAttr("ShowHeader", showHeader, true);
    element.GetOptionalAttr("ShowUpDownSymbol", showUpDownSymbol, true);
    element.GetOptionalAttr("ShowIdxInfo", showIdxInfo, false);
    element.GetOptionalAttr("ShowScatter", showScatter, false);
    element.GetOptionalAttr("ShowSuttle", showSuttle, true);
    element.GetOptionalAttr("ShowScrollbar", showScrollbar, true);
    element.GetOptionalAttr("ChartRotate", chartRotate, false);
    element.GetOptionalAttr("ChartCycleTime", chartCycleTime, kUsualSeconds);
    element.GetOptionalAttr("NationalIndex", nationalIndex, false);
    // Unlike showField, this list and those after it keep the length they were stored with, so
    // they must be read with a check of the index.
    element.GetOptionalAttr("ActiveSymbolID", activeSymbolIds, {});
    element.GetOptionalAttr("SortFieldId", sortFieldIds, {});
    element.GetOptionalAttr("ScreenStart", screenStart, {});
    element.GetOptionalAttr("SortState", sortStates, {});
    element.GetOptionalAttr("SeparateRate", separateRate, {});
    return element.IsComplete();
}

// --- The lists with an entry for each table

unsigned CSectorModeData::GetEntry(const std::vector<unsigned>& list, int table)
{
    // A table without an entry reads as 0. The test for a negative table must come first, since
    // the cast would turn it into a huge index.
    return table >= 0 && table < std::ssize(list) ? list[static_cast<std::size_t>(table)] : 0;
}

void CSectorModeData::SetEntry(std::vector<unsigned>& list, int table, unsigned value)
{
    // Grows a short list with zeros before the entry is written, and cuts a longer one. This
    // happens even if the table is out of range, in which case no entry is set.
    list.resize(kTables);
    if (table >= 0 && table < kTables) list[static_cast<std::size_t>(table)] = value;
}

const CString& CSectorModeData::GetActiveSymbol(int table) const
{
    // Static, because the function returns a reference and the empty string must outlive the call.
    // A reference to a stored entry, on the other hand, ends when the list is resized or replaced,
    // so copy the string before calling SetActiveSymbol or Load.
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
    // Field and state sit at the same index in two lists, so setting them together keeps them a
    // pair.
    SetEntry(sortFieldIds, table, field);
    SetEntry(sortStates, table, state);
}
