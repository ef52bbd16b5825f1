/*
 * Stores the settings of a chart grid as attributes, reads them back with defaults, and takes list
 * and size from a link's parameters. Load accepts numbers as they stand; ApplyDefaultFonts brings
 * them into range, so it has to run before they are used. Sizes from a link are repaired at once.
 */
#include "market/grid/MultiChartModeData.h"

#include "kyStock/StockAttr.h"
#include "model/Rotation.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<CMultiChartModeData> record;

constexpr int kUsualInRow = 3;
constexpr int kUsualLineWidth = 2;

// A value out of range becomes 3, not the nearest limit.
int RepairCount(int inRow) { return inRow < 1 || inRow > CMultiChartModeData::kMostInRow ? kUsualInRow : inRow; }

// Decimal digits, up to the next ",".
std::optional<int> TakeNumber(CString& text)
{
    // Skips what stands before the comma: "MC,5,2" gives 5 and leaves "5,2", the next call gives 2
    // and leaves "2", and a third finds no comma.
    const int comma = Find(text, ",");
    if (comma < 0) return {};
    text = Mid(text, comma + 1);
    return ToInt(text.substr(0, text.find(',')));
}
} // namespace

bool CMultiChartModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    // Without init the list and the symbols are not written, and Load then leaves them empty.
    if (init) {
        element.SetAttr("ListID", listID);
        element.SetAttr("MarkID", markID);
        element.SetAttr("SymbolID", symbolID);
    }
    element.SetAttr("LockSymbol", lockSymbol);
    element.SetAttr("Col", col);
    element.SetAttr("Row", row);
    element.SetAttr("Mark", mark);
    element.SetAttr("VolChart", volChart);
    element.SetAttr("CycleMode", cycleMode);
    element.SetAttr("CycleTime", cycleTime);
    element.SetAttr("ScreenStart", screenStart);
    element.SetAttr("LineWidth", lineWidth);
    element.SetAttr("ShowSymbolID", showSymbolID);
    return true;
}

bool CMultiChartModeData::Load(CAttrSet& element, int)
{
    // A fresh object supplies the defaults, so they are defined in one place.
    const CMultiChartModeData usual;
    LoadChoices(element);
    element.GetOptionalAttr("ListID", listID, {});
    element.GetOptionalAttr("MarkID", markID, {});
    element.GetOptionalAttr("SymbolID", symbolID, {});
    element.GetOptionalAttr("LockSymbol", lockSymbol, usual.lockSymbol);
    element.GetOptionalAttr("Col", col, usual.col);
    element.GetOptionalAttr("Row", row, usual.row);
    element.GetOptionalAttr("Mark", mark, usual.mark);
    element.GetOptionalAttr("VolChart", volChart, usual.volChart);
    element.GetOptionalAttr("CycleMode", cycleMode, usual.cycleMode);
    element.GetOptionalAttr("CycleTime", cycleTime, usual.cycleTime);
    element.GetOptionalAttr("ScreenStart", screenStart, usual.screenStart);
    element.GetOptionalAttr("LineWidth", lineWidth, usual.lineWidth);
    element.GetOptionalAttr("ShowSymbolID", showSymbolID, usual.showSymbolID);
    return element.IsComplete();
}

void CMultiChartModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    col = RepairCount(col);
    row = RepairCount(row);
    // A time too long also becomes the shortest: 181 turns into 3.
    if (cycleTime < rotation::kShortest || cycleTime > rotation::kLongest) cycleTime = rotation::kShortest;
    if (lineWidth < 1 || lineWidth > 5) lineWidth = kUsualLineWidth;
    if (CStockMgr* const stocks = GetStockMgr())
        stocks->GetSymbolListMgr()->AddSymbolList(listID, CKYSymbolListMgr::Add::Register);
}

void CMultiChartModeData::ApplyUserFlags()
{
    const CString symbol = symbolID; // which only says where the grid was
    CModeData::ApplyUserFlags();
    // Put back so that nothing the base class does to the symbol lasts.
    symbolID = symbol;
    if (!useUserList) listID = {};
}

void CMultiChartModeData::SetParamHead(const CString& list)
{
    CListID wanted;
    // Without a "|" Find gives -1, and the whole text is parsed. Text that is no list leaves
    // listID as it was.
    if (wanted.FromString(Mid(list, Find(list, "|") + 1))) listID = wanted;
}

void CMultiChartModeData::SetParamTail(const CString& grid)
{
    if (!grid.starts_with("MC")) return;
    CString rest = grid;
    // A number that is missing changes nothing: "MC,4" sets the columns and keeps the rows.
    if (const std::optional<int> columns = TakeNumber(rest)) col = RepairCount(*columns);
    if (const std::optional<int> rows = TakeNumber(rest)) row = RepairCount(*rows);
}

bool CMultiChartModeData::GetSymbol(CString& symbol) const
{
    if (symbolID.empty()) return false;
    symbol = symbolID;
    return true;
}

bool CMultiChartModeData::SetSymbol(const CString& symbol, Symbol how)
{
    // Just Check asks whether the symbol is known; otherwise a text that is not empty is enough.
    if (symbol.empty() || (how == Symbol::Check && !CStaticKey(symbol).IsKnown())) return false;
    symbolID = symbol;
    return true;
}
