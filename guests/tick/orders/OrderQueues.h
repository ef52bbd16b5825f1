// Who waits in a symbol's order book, the bids at the left and the asks at the right, as blocks of lines.
#pragma once

#include "core/Color.h"
#include "core/Text.h"

#include <array>
#include <vector>

class CDC;
class CStockKey;
class CTickChildWnd;
struct CRect;

struct QueueLine {
    CString left;
    CString right; // left out where it has no room
    COLORREF ink;
};
using QueueBlock = std::vector<QueueLine>;

struct OrderQueues {
    std::array<std::vector<QueueBlock>, 2> sides;

    int CountLines() const; // blocks side by side are equally long
};

// An emerging stock's brokers, a bond's participants, or the brokers at each price of Hong Kong.
OrderQueues ListOrderQueues(const CTickChildWnd& view, const CStockKey& key);
void DrawOrderQueues(CDC& dc, const CTickChildWnd& view, const CRect& area, const OrderQueues& queues, int firstLine);
