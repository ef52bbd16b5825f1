// The values of a symbol's quote as cells of a report show them.
#pragma once

#include "core/Text.h"
#include "ui/Font.h"

class CStockAttr;
class CStockKey;
class CWnd;

// In the symbol's own units. One that is missing is kNoInt and "--".
struct CValueText {
    int value;
    CString text;
    bool IsValid() const;
};

// A null key has no values, nor has any while the line is down. The price in the end is the last one traded.
CValueText GetTickPriceValue(const CStockKey* key);
CValueText GetQuoteFieldValue(const CStockKey* key, int field); // 0 and less are values too
CValueText GetVolumeValue(const CStockKey* key);

// Without a symbol the price as the pattern has it, and the units themselves.
CString FormatReportPrice(double price, const CStockAttr* symbol, const char* pattern);
double PriceFromUnits(const CStockAttr* symbol, int units);

// While the quote has no limits yet, the symbol's own count.
bool IsAtLimitUp(const CStockKey* key);
bool IsAtLimitDown(const CStockKey* key);
bool IsLimitUpPrice(const CStockKey* key, double price);
bool IsLimitDownPrice(const CStockKey* key, double price);
