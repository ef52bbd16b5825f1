// What quote fields are to those who show them, and in which colours their values stand.
#pragma once

#include "core/Color.h"
#include "core/Text.h"
#include "kyStock/FieldTraits.h"

class CColorSet;
class CStockKey;

inline bool IsTextField(int field) { return HasTrait(field, trait::Words); }
inline bool IsVolumeField(int field) { return HasTrait(field, trait::Counted); }
inline bool IsChangeField(int field) { return HasTrait(field, trait::Moving); }
inline bool IsOwnColorField(int field) { return HasTrait(field, trait::OwnInk); }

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
