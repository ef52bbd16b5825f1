/*
 * Carries the grid's settings between memory, a stored attribute set and the text of a link. Save
 * and Load both go through Exchange, so names and fallback values agree in both directions.
 * Neither checks a range here; ApplyDefaultFonts brings the counts, the cycle time and the line
 * width back into range after loading. Text from a link is repaired at once in SetParamTail.
 */
#include "market/grid/MultiChartModeData.h"

#include "kyStock/StockAttr.h"
#include "model/Rotation.h"
#include "model/StoredValues.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<CMultiChartModeData> record;

constexpr int kUsualInRow = 3;
constexpr int kUsualLineWidth = 2;

// A count outside 1 to 5 becomes 3, not the nearest limit: 7 gives 3.
int RepairCount(int inRow) { return inRow < 1 || inRow > CMultiChartModeData::kMostInRow ? kUsualInRow : inRow; }

// Decimal digits, up to the next ",".
std::optional<int> TakeNumber(CString& text)
{
    // The text keeps the number just read, so the next call finds the comma behind it: "MC,4,2"
    // becomes "4,2" and gives 4, then "2" and gives 2.
    const int comma = Find(text, ",");
    if (comma < 0) return {};
    text = Mid(text, comma + 1);
    return ToInt(text.substr(0, text.find(',')));
}

template <class Settings, class Way>
void Exchange(Settings& settings, const Way& way)
{
    const CMultiChartModeData usual;
    const Way view = way.OfView();
    // Loading reads these three in every case; storing writes them only when init is set.
    if (Way::kLoads || settings.init) {
        view.Value("ListID", settings.listID, {});
        way.Value("MarkID", settings.markID, {});
        view.Value("SymbolID", settings.symbolID, {});
    }
    way.Value("LockSymbol", settings.lockSymbol, usual.lockSymbol);
    way.Value("Col", settings.col, usual.col);
    way.Value("Row", settings.row, usual.row);
    way.Value("Mark", settings.mark, usual.mark);
    way.Value("VolChart", settings.volChart, usual.volChart);
    way.Value("CycleMode", settings.cycleMode, usual.cycleMode);
    way.Value("CycleTime", settings.cycleTime, usual.cycleTime);
    view.Value("ScreenStart", settings.screenStart, usual.screenStart);
    way.Value("LineWidth", settings.lineWidth, usual.lineWidth);
    way.Value("ShowSymbolID", settings.showSymbolID, usual.showSymbolID);
}
} // namespace

bool CMultiChartModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    Exchange(*this, CStoringWay(element));
    return true;
}

bool CMultiChartModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    Exchange(*this, CLoadingWay(element));
    return element.IsComplete();
}

void CMultiChartModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    col = RepairCount(col);
    row = RepairCount(row);
    // Too long a time also falls to the shortest, not to the longest.
    if (cycleTime < rotation::kShortest || cycleTime > rotation::kLongest) cycleTime = rotation::kShortest;
    if (lineWidth < 1 || lineWidth > 5) lineWidth = kUsualLineWidth;
    if (CStockMgr* const stocks = GetStockMgr())
        stocks->GetSymbolListMgr()->AddSymbolList(listID, CKYSymbolListMgr::Add::Register);
}

void CMultiChartModeData::ApplyUserFlags()
{
    // The base class may replace the symbol, so it is kept here and put back afterwards.
    const CString symbol = symbolID; // which only says where the grid was
    CModeData::ApplyUserFlags();
    symbolID = symbol;
    if (!useUserList) listID = {};
}

void CMultiChartModeData::SetParamHead(const CString& list)
{
    CListID wanted;
    // Without a "|" Find gives -1, so reading starts at 0 and takes the whole text. A text that is
    // no list leaves the present one.
    if (wanted.FromString(Mid(list, Find(list, "|") + 1))) listID = wanted;
}

void CMultiChartModeData::SetParamTail(const CString& grid)
{
    if (!grid.starts_with("MC")) return;
    CString rest = grid;
    // A number that is missing leaves its setting as it was, so "MC,4" changes the columns alone.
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
    if (symbol.empty() || (how == Symbol::Check && !CStaticKey(symbol).IsKnown())) return false;
    symbolID = symbol;
    return true;
}
