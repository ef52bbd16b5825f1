// Steps through the symbols of a list.
#pragma once

#include "core/Text.h"

class CStockList;

// The next one (1) or the one before (-1), around the ends. The first, when the symbol is none of them. A symbol that
// stands twice counts where it stands first: else the steps would circle between the two.
CString GetListNeighbour(const CStockList& list, const CString& symbol, int step);
