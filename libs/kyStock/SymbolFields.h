// The value of any field of a symbol: as the feed tells it, or reckoned from others.
#pragma once

#include "kyStock/Texts.h"

#include "RvProxy/Symbol.h"

class CStockAttr;

int GetFieldValue(const Symbol& symbol, int field);   // kNoInt when missing
double GetRealValue(const Symbol& symbol, int field); // kNoReal when missing
int GetTickValue(const Symbol& symbol, const Ticks& ticks, int entry, int field);

// The value, and its text. A text field that is there has the value of its digits, 0 without any.
int GetFieldString(const CStockAttr& attr, const Symbol& symbol, int field, CString& text, TextMode mode);
