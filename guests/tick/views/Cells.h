// What the tables among a symbol's views draw and fit their cells with.
#pragma once

#include "draw/QuoteCell.h"

#include <span>

// Rise, fall or neither.
COLORREF GetSignColor(const CColorSet& colors, double sign);
COLORREF GetTradeColor(const CColorSet& colors, const CStockKey& key, int price); // against the reference price
COLORREF GetSideColor(const CColorSet& colors, int side);                         // of the field Side

// One line in the middle of the rectangle's height, at its left unless DT_RIGHT or DT_CENTER say otherwise.
void DrawCellText(CDC& dc, const CFontRef& font, std::string_view text, const CRect& rect, COLORREF ink,
                  unsigned align = 0);

// At the right of the rectangle: a price at a limit on its ground, a number without room as "...". The marks are those
// of the current quote.
enum class Marks { None, OfQuote };
void DrawValueCell(CDC& dc, const CColorSet& colors, const CFontRef& font, const CStockKey& key, int field,
                   const CRect& rect, const QuoteValue& shown, Marks marks = Marks::OfQuote);

// Widths above the average stay, and the others share the rest alike.
void DistributeWidths(int total, std::span<int> widths);
// Makes the columns as alike as the room allows, and answers the gap between them. Without room all stays as it is.
int FitColumns(int room, std::span<int> widths, int gap);
