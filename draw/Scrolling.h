// How lists scroll, and the column at their right: a scroll bar above a small button.
#pragma once

#include "ui/ScrollBar.h"

inline constexpr int kScrollColumn = 16;

void PlaceScrollColumn(const CRect& client, CWnd& scrollBar, CWnd* button); // null: the bar is as high as the view

// Where the customer wants the bar. A page keeps one row of the page before in sight.
int GetScrolledPosition(const SCROLLINFO& bar, ScrollCode code, int dragged);
std::optional<ScrollCode> GetScrollCode(const Key& key); // of arrows up and down, page keys, Home and End

// Of a list with a cursor: its row after such a key, as far as there are rows; -1 without any.
int GetSteppedRow(int row, ScrollCode code, int page, int count);
