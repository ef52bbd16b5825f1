// Labels, texts and colors of a symbol's fields, as its title, its quote and its best prices show them.
#pragma once

#include "core/Color.h"
#include "core/Text.h"
#include "draw/QuoteCell.h"

class CColorSet;
class CStockKey;

inline constexpr int kBookLevels = 5;

// What the figures of an exchange's index count. Without warrants they are read of these series.
enum class MarketScope { Whole = 1, NoWarrants = 2 };
void UpdateWarrantSeries(CStockKey& key);

CString GetDetailLabel(const CStockKey& key, int field); // empty when it has none
// The value, or kNoInt; with its text, which is "--" where there is nothing to show.
int GetDetailText(CStockKey& key, int field, CString& text, MarketScope scope = MarketScope::Whole);
COLORREF GetDetailColor(const CColorSet& colors, const CStockKey& key, int field, int value);
QuoteValue GetDetailValue(const CColorSet& colors, CStockKey& key, int field); // both
// The label at the left, and the value with its marks at the right.
void DrawDetailCell(CDC& dc, const CColorSet& colors, const CFontRef& labelFont, const CFontRef& digits, CStockKey& key,
                    int field, CRect cell);

CString FormatTenThousands(int value);
