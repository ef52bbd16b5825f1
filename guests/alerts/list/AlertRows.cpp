/*
 * Turns an unordered set of alerts into the rows of the list. The side is filtered first, then the
 * rest is put newest first, and one pass drops older alerts of a symbol and what the text filter
 * leaves out. That pass relies on the order before it. By time the rows are then ready; by symbol
 * they are sorted again, with Sorter if a column is chosen.
 */
#include "alerts/list/AlertRows.h"

#include "alerts/pane/NowColumns.h"

#include <set>

namespace
{
// Expects the part in upper case already, since just the text is converted. An empty part fits any
// text.
bool Contains(const CString& text, const CString& part) { return MakeUpper(text).find(part) != CString::npos; }

// A whole id, or a part of the code or of the name.
bool FitsSymbol(const ZelkSymbolAlertCenterDataItem& item, const CString& wanted, int nameField, CAlertCells& cells)
{
    const bool isWholeID = wanted.find('.') != CString::npos;
    // Without a dot the market suffix is left out: "23" is looked for in "2330", and "TW" does not
    // find "2330.TW" by its code.
    const bool fitsCode =
        isWholeID ? MakeUpper(item.Symbol) == wanted : Contains(item.Symbol.substr(0, item.Symbol.find('.')), wanted);
    return fitsCode || Contains(cells.GetCell(item, nameField).text, wanted);
}

struct Sorter {
    const AlertView& view;
    CAlertCells& cells;

    bool operator()(const SymbolAlert& a, const SymbolAlert& b) const
    {
        // Dereferenced without a check, so Sorter may be used only when a sort field is set.
        const int field = *view.sortField;
        const AlertCell first = cells.GetCell(*a, field), second = cells.GetCell(*b, field);
        // Decided before the direction is looked at, which keeps missing values last both ways.
        // Two missing ones count as equal, as a sort needs.
        if (first.HasValue() != second.HasValue()) return first.HasValue();
        if (!first.HasValue()) return false;
        const auto order = IsNowTextField(field)        ? first.text <=> second.text
                           : first.value < second.value ? std::strong_ordering::less
                           : first.value > second.value ? std::strong_ordering::greater
                                                        : std::strong_ordering::equal;
        return view.isAscending ? order < 0 : order > 0;
    }
};
} // namespace

std::vector<SymbolAlert> BuildAlertRows(const std::vector<SymbolAlert>& alerts, const AlertView& view,
                                        CAlertCells& cells)
{
    const CString wanted = MakeUpper(Trim(view.filterText));
    std::vector<SymbolAlert> rows;
    std::ranges::copy_if(alerts, std::back_inserter(rows), [&view](const SymbolAlert& item) {
        return view.side == AlertSide::None || item->Side == view.side;
    });
    std::ranges::stable_sort(rows, std::ranges::greater(), [](const SymbolAlert& item) {
        return std::tuple(item->TriggerDate, item->TriggerTime, item->DisplayOrder);
    });

    // A symbol passes when any of its alerts has the name, although the newest one is shown.
    std::set<CString> named;
    const bool isByName = !wanted.empty() && view.filter == AlertView::Filter::AlertName;
    // Collected after the side filter, so an alert of the other side can't make its symbol pass.
    if (isByName) {
        for (const SymbolAlert& item : rows)
            if (Contains(item->SensorName, wanted)) named.insert(item->Symbol);
    }
    std::set<CString> seen;
    std::erase_if(rows, [&](const SymbolAlert& item) {
        // The insertion fails for a symbol met before, and newest first means the one kept is the
        // newest. It must come before the text tests, or an older alert could take the place of a
        // newest one that fails them.
        if (view.isBySymbol && !seen.insert(item->Symbol).second) return true;
        if (wanted.empty()) return false;
        if (!isByName) return !FitsSymbol(*item, wanted, view.nameField, cells);
        return view.isBySymbol ? !named.contains(item->Symbol) : !Contains(item->SensorName, wanted);
    });
    if (!view.isBySymbol) return rows;
    // Sorting by symbol first lets the stable sort below leave equal values in the order of their
    // symbols.
    std::ranges::stable_sort(rows, {}, [](const SymbolAlert& item) -> const CString& { return item->Symbol; });
    if (view.sortField) std::ranges::stable_sort(rows, Sorter{view, cells});
    return rows;
}
