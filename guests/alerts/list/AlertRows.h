// Which alerts a list shows, and in which order.
#pragma once

#include "alerts/list/AlertCells.h"

struct AlertView {
    bool isBySymbol = false;          // one row for each symbol, with its newest alert
    AlertSide side = AlertSide::None; // None: all
    enum class Filter { Symbol = 0, AlertName = 1 };
    Filter filter = Filter::Symbol;
    CString filterText; // empty: nothing is filtered
    int nameField = 2;
    std::optional<int> sortField; // of the view by symbol; none: by the symbols
    bool isAscending = false;
};

// All that the list may show, in any order. Rows without a value in the sorted column come last.
std::vector<SymbolAlert> BuildAlertRows(const std::vector<SymbolAlert>& alerts, const AlertView& view,
                                        CAlertCells& cells);
