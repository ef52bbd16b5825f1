/*
 * Keeps the pane's settings: works out the range of days, holds the main symbol with its list and
 * the symbols compared with it, and moves all of it to and from a page's attributes. Load takes
 * each value or its fallback, and only then brings numbers and places into the form that the chart
 * and the settings sheet count on. It also remembers the symbol as the page had it, so that
 * CheckSymbol can later tell a stored symbol from one that was filled in since.
 */
#include "market/performance/EffectModeData.h"

#include "base/SysParam.h"
#include "core/Time.h"
#include "model/Rotation.h"
#include "symbols/StockMgr.h"

namespace
{
const RuntimeClass<CEffectModeData> record;

int GetToday() { return CTime::GetCurrentTime().GetDate(); }

// Dates are stored as numbers; what is none becomes the given day.
void LoadDate(const CAttrSet& element, const char* name, int& date, int missing)
{
    // Two cases lead to the same fallback: an attribute that is absent, and one that is there but
    // is not a date.
    element.GetOptionalAttr(name, date, missing);
    if (!IsValidDate(date)) date = missing;
}

// A value out of range becomes the usual one, not the nearest bound: Mend(9, 1, 5, 1) gives 1.
int Mend(int value, int least, int most, int usual) { return value < least || value > most ? usual : value; }
} // namespace

// Members are set in the order of their declaration, so histDate must stay declared before
// startDate, which copies it. The places start out as six empty strings.
CEffectModeData::CEffectModeData()
    : others(kOthers), histDate(GetPeriodStart(daterange::OneYear, GetToday())), startDate(histDate),
      endDate(GetToday())
{
}

DateRange CEffectModeData::GetRange(int today) const
{
    // BetweenDates ignores the day passed in and returns both stored dates as they are; the other
    // modes end on that day. Any unlisted mode counts as UpToToday.
    switch (rangeMode) {
    case SinceDate: return {histDate, today};
    case BetweenDates: return {startDate, endDate};
    default: return {GetPeriodStart(rangeType, today), today};
    }
}

int CEffectModeData::RemoveDuplicates()
{
    int removed = 0;
    // Looks only at the places before the current one, so the first of equal symbols stays.
    for (std::size_t i = 0; i < others.size(); ++i) {
        const auto here = others.begin() + i;
        if (others[i].empty() || std::find(others.begin(), here, others[i]) == here) continue;
        // Cleared, not erased, since the later symbols would otherwise move up and change their
        // colors: A, B, A becomes A, B and a free place.
        others[i].clear();
        ++removed;
    }
    return removed;
}

bool CEffectModeData::HasOthers() const
{
    return std::ranges::any_of(others, [](const CString& other) { return !other.empty(); });
}

// --- Symbol and list

bool CEffectModeData::GetSymbol(CString& symbol) const
{
    // Without a symbol the caller's string is left as it was.
    if (!symbol_.empty()) symbol = symbol_;
    return !symbol_.empty();
}

bool CEffectModeData::SetSymbol(const CString& symbol, Symbol)
{
    symbol_ = symbol;
    return true;
}

void CEffectModeData::CheckSymbol()
{
    // If the page had no symbol, one that came later, such as the first of the list from
    // ApplyDefaultFonts, is dropped again.
    if (pageSymbol_.empty()) symbol_.clear();
}

void CEffectModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    CStockMgr* const stocks = GetStockMgr();
    if (!stocks) return;
    // The list is registered and its ID resolved before it is asked for its first symbol. That
    // symbol only fills a gap and never replaces one already set.
    stocks->GetSymbolListMgr()->AddSymbolList(list_, CKYSymbolListMgr::Add::Register);
    stocks->ResolveListID(list_);
    if (symbol_.empty()) symbol_ = stocks->GetFirstSymbolOfList(&list_);
}

void CEffectModeData::ResetFonts()
{
    CModeData::ResetFonts();
    // With both emptied, a later ApplyDefaultFonts takes the symbol from the list again.
    list_ = {};
    symbol_.clear();
}

void CEffectModeData::ApplyUserFlags()
{
    // Held across the call to the base class, so that whatever the flags reset there, the symbol
    // survives.
    const CString symbol = symbol_;
    CModeData::ApplyUserFlags();
    symbol_ = symbol;
    if (!useUserList) list_ = {};
}

void CEffectModeData::SetParamHead(const CString& text)
{
    const int bar = Find(text, "|");
    CString symbol = bar > 0 ? Left(text, bar) : CString();
    const CString rest = bar > 0 ? Mid(text, bar + 1) : text;
    // A comma marks a list. "A|1,5" sets symbol A and the list, "1,5" alone sets the list and
    // takes its first symbol, and "A" alone is a symbol. Without a comma, what follows the bar is
    // ignored if a symbol stands before it.
    if (Find(rest, ",") > 0) {
        if (list_.FromString(rest) && symbol.empty() && GetStockMgr())
            symbol = GetStockMgr()->GetFirstSymbolOfList(&list_);
    } else if (symbol.empty()) {
        symbol = rest;
    }
    // The lock protects only the symbol; a list in the text has already been taken over.
    if (!symbol.empty() && !lockSymbol) symbol_ = symbol;
}

// --- Storing

bool CEffectModeData::Save(CAttrSet& element, int) const
{
    // Looks and symbol are written only when init is set; the list, the other symbols and the
    // range are written in either case.
    if (init) {
        // A size of 0 and empty font names are left out, and Load gives back just these values for
        // what is absent.
        if (fontSize) element.SetAttr("FontSize", fontSize);
        if (!textFont.empty()) element.SetAttr("WordFont", textFont);
        if (!digitFont.empty()) element.SetAttr("DigitalFont", digitFont);
        element.SetAttr("LineWidth", lineWidth);
        element.SetAttr("DrawGrid", drawGrid);
        element.SetView("SymbolID", symbol_);
        element.SetAttr("ShowSymbolID", showSymbolID);
        element.SetAttr("LockSymbol", lockSymbol);
        element.SetAttr("DrawTitle", drawTitle);
        element.SetAttr("HidePrice", hidePrice);
    }
    element.SetView("WatchListID", list_);
    element.SetAttr("OthersID", others);
    element.SetAttr("Rotate", rotate);
    element.SetAttr("CycleTime", cycleTime);
    element.SetAttr("FreqType", freqType);
    element.SetAttr("RangeMode", rangeMode);
    element.SetAttr("RangeType", rangeType);
    element.SetAttr("HistDate", histDate);
    element.SetAttr("StartDate", startDate);
    element.SetAttr("EndDate", endDate);
    // These flags are stored only when set, as Load reads an absent one as false.
    if (useUserFont) element.SetAttr("UseUserFont", true);
    if (useUserList) element.SetAttr("UseUserList", true);
    if (useUserSymbol) element.SetAttr("UseUserSymbol", true);
    return true;
}

// What a page lacks is not what new settings have.
bool CEffectModeData::Load(CAttrSet& element, int)
{
    element.GetOptionalAttr("FontSize", fontSize, 0);
    element.GetOptionalAttr("WordFont", textFont, "");
    element.GetOptionalAttr("DigitalFont", digitFont, "");
    element.GetOptionalAttr("LineWidth", lineWidth, 1);
    element.GetOptionalAttr("DrawGrid", drawGrid, true);
    element.GetOptionalAttr("SymbolID", symbol_, "");
    // Must be copied here, before anything else can fill in a symbol, because CheckSymbol judges
    // by it.
    pageSymbol_ = symbol_;
    element.GetOptionalAttr("WatchListID", list_, {});
    element.GetOptionalAttr("ShowSymbolID", showSymbolID, true);
    element.GetOptionalAttr("LockSymbol", lockSymbol, false);
    element.GetOptionalAttr("OthersID", others, {});
    element.GetOptionalAttr("Rotate", rotate, false);
    element.GetOptionalAttr("CycleTime", cycleTime, rotation::kShortest);
    element.GetOptionalAttr("FreqType", freqType, 0);
    element.GetOptionalAttr("RangeMode", rangeMode, UpToToday);
    // New settings start with one year, but a page that names no period gets one month.
    element.GetOptionalAttr("RangeType", rangeType, daterange::OneMonth);
    element.GetOptionalAttr("DrawTitle", drawTitle, true);
    element.GetOptionalAttr("HidePrice", hidePrice, false);
    constexpr int kYear = 365;
    LoadDate(element, "HistDate", histDate, GetToday());
    LoadDate(element, "StartDate", startDate, AddDays(GetToday(), -kYear));
    LoadDate(element, "EndDate", endDate, AddDays(GetToday(), -kYear));
    element.GetOptionalAttr("UseUserFont", useUserFont, false);
    element.GetOptionalAttr("UseUserList", useUserList, false);
    element.GetOptionalAttr("UseUserSymbol", useUserSymbol, false);

    // A page may hold fewer or more symbols, while the settings sheet reaches every place by its
    // index without a check.
    others.resize(kOthers);
    // A place of blanks becomes empty and so counts as free in HasOthers and RemoveDuplicates.
    for (CString& other : others)
        other = Trim(other);
    // Numbers from a page can be anything. The bounds for line width and cycle time are the same
    // as in the settings sheet, so what is entered there comes back unchanged.
    lineWidth = Mend(lineWidth, 1, kWidestLine, 1);
    cycleTime = Mend(cycleTime, rotation::kShortest, rotation::kLongest, rotation::kShortest);
    freqType = Mend(freqType, 0, kPeriods - 1, 0);
    rangeMode = Mend(rangeMode, UpToToday, BetweenDates, UpToToday);
    rangeType = Mend(rangeType, daterange::OneMonth, daterange::FiveYears, daterange::OneMonth);
    return true;
}
