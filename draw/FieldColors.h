// What quote fields are to those who show them, and in which colours their values stand.
#pragma once

#include "core/Color.h"
#include "core/Text.h"

class CColorSet;
class CStockKey;

bool IsTextField(int field);     // shown from the left; all others are numbers
bool IsVolumeField(int field);   // written in the units of the symbol's market
bool IsChangeField(int field);   // of a price: it may have a triangle
bool IsOwnColorField(int field); // prices of the symbol itself, their changes among them

// In which the market tells what this one shows now, with trial matches if he wants to see them.
int GetShownField(const CStockKey& key, int field);

enum class PriceLimit { None, Up, Down };
PriceLimit GetPriceLimit(const CStockKey& key, int price); // at which limit of the day a price stands
bool HasLimitGround(int field);                            // a price at a limit is drawn on a ground of its own

// A price at a limit gets the colour that is drawn on the limit's ground.
COLORREF GetPriceColor(const CColorSet& colors, const CStockKey& key, int field, int price);
COLORREF GetChangeColor(const CColorSet& colors, int change);

// Of any field, by its kind or as the customer wants it.
COLORREF GetColorOfField(const CColorSet& colors, const CStockKey& key, int field, int value, const CString& text);
