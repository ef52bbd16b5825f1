// What the views of a stock's odd lots share. Their prices have limits and a reference of their own.
#pragma once

#include "draw/FieldColors.h"
#include "draw/QuoteCell.h"

class CTickChildWnd;

bool IsOddPriceField(int field);
PriceLimit GetOddPriceLimit(const CStockKey& key, int price);
COLORREF GetOddPriceColor(const CColorSet& colors, const CStockKey& key, int price);

// At the right of the rectangle, at a limit on its ground.
void DrawOddPrice(CDC& dc, const CColorSet& colors, const CFontRef& font, const CStockKey& key, const CRect& rect,
                  const QuoteValue& shown);

// A framed heading at the area's top, which the area loses.
void DrawSectionTitle(CDC& dc, const CTickChildWnd& view, CRect& area, const CString& title);
// In place of the content of a symbol without odd lots.
CString GetOddLotNotice(const CStockKey& key, int kind); // empty: it has them
