// How a value of a symbol is shown in a table: its text and colour, and what is drawn with it.
#pragma once

#include "base/SysParam.h"
#include "core/Color.h"
#include "core/Geometry.h"
#include "core/Missing.h"
#include "core/Text.h"
#include "draw/QuoteFields.h"

#include <optional>

class CColorSet;
class CDC;
class CFontRef;
class CStockKey;
class CSymbolTableMgr;

inline constexpr int kCellTextMargin = 3; // between a cell's edge and its text

struct QuoteValue {
    CString text = kNoText;
    int value = kNoInt;
    COLORREF color;
};

// Names have the colour of their group, or of a symbol without rights, as the stock manager's table knows them; without
// one they are all alike. The key is the underlying's for the fields that show that.
COLORREF GetQuoteFieldColor(const CColorSet& colors, const CStockKey& key, const CQuoteFieldValue& value,
                            const CSymbolTableMgr* symbols);

// CalcFieldValue with that colour, for tables that keep no values themselves.
QuoteValue ResolveQuoteFieldText(const CColorSet& colors, const CStockKey& key, int field,
                                 const CSymbolTableMgr* symbols = nullptr);

struct QuoteCell {
    int field = 0;
    CRect rect;
    const QuoteValue& shown;
    bool isNew = false; // it changed a moment ago
    ValueChange newLook = ValueChange::Background;
    std::optional<COLORREF> newGround; // in place of that look
    bool hasMarks = true; // triangles beside changes, the symbol's state and the last price's direction beside prices
    bool hasTrialMarks = true; // among the states, those of trial matches
    bool hasRightMarks = true; // that the data are late, also while the symbol does not trade
    double lowest = 0;         // among the table's rows, for bars
    double highest = 0;
};

// The width in which nothing of it is cut or left out.
int MeasureQuoteCell(const CFontRef& font, int field, const CString& text, bool hasMarks);

// On a ground that is there already. Draws nothing outside the cell.
void DrawQuoteCell(CDC& dc, const CColorSet& colors, const CFontRef& font, const CStockKey& key, const QuoteCell& cell);
