// Numbers as customers read them: amounts in short, volumes in the units of their market.
#pragma once

#include "core/Text.h"

class CFontRef;
class CStockAttr;
class CStockKey;

// "1.50亿", "23.4万"; smaller ones whole, or with up to two decimals.
enum class SmallValues { Whole, Decimals };
CString FormatValueWithUnit(double value, SmallValues small = SmallValues::Whole);

// "1.50M", "12.3K".
CString FormatValueWithLetterUnit(double value, SmallValues small = SmallValues::Whole);

// A volume or an amount of a quote field, as its market counts. Small index values keep more decimals when adaptive.
enum class Decimals { Fixed, Adaptive };
CString FormatFieldValue(const CStockKey& key, int field, double value, Decimals decimals = Decimals::Fixed);
CString FormatTurnover(const CStockKey& key); // of symbols without a turnover in money it is their volume

// What one of its stored volume is: 10,000 of an index's amount, but one of the orders and trades that it counts.
int GetVolumeScale(const CStockKey& key, int field);

CString GetVolumeUnitText(const CStockAttr& symbol); // "张", "口"; empty without one

void TrimTrailingZeros(CString& text);           // of its decimals
int GetDecimalCount(const CString& text);        // without trailing zeros
void TruncateDecimals(CString& text, int count); // cuts, and fills up with zeros

// How a value stands in a cell: DT_LEFT or DT_RIGHT. It becomes empty where nothing readable has room.
// A number is shown whole or as "..." alone: some of its digits would read as another number.
unsigned FitTextInRect(const CFontRef& font, CString& text, int width, int field);

// Keeps the end of a text that is too wide: "..." takes the place of its beginning.
void DrawTextEllipsis(const CFontRef& font, CString& text, int width);
