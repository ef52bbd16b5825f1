// How much of a symbol was traded at the bid (inside) and how much at the ask (outside): on the whole day, and in the
// last sixteen minutes in which the clock of its trades has run.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"

#include <deque>

class CColorSet;
class CDC;
class CStockKey;
class CTickChildWnd;

struct InOut {
    std::int64_t inside = 0;
    std::int64_t outside = 0;
    friend bool operator==(const InOut&, const InOut&) = default;
};

struct InOutValues {
    InOut total;
    InOut rolling;
};

int GetTickSeriesKind(const CStockKey& key);         // the series that tells the sides; 0: it has none
InOut GetTickInOut(const CStockKey& key, int entry); // of that series
InOut GetInOutTotals(const CStockKey& key);

class CInOutVolumes
{
public:
    // Reads only the entries that came since the last question.
    InOutValues GetInOutValues(const CStockKey& key);
    void ResetMinuteInOut(); // for another symbol, and when its series was told anew

private:
    struct Minute {
        int number = 0; // goes on past midnight
        InOut volumes;
    };

    void UpdateMinuteInOut(const CStockKey& key, int kind);

    std::deque<Minute> minutes_;
    int entries_ = 0;
};

// "56.90%" and "43.10%".
std::pair<CString, CString> FormatInOutShares(const InOut& total);
// The last minutes as a thin bar above that of the day.
void DrawInOutRatio(CDC& dc, const CColorSet& colors, const CRect& rect, const InOutValues& values);
// The same between its labels and shares, in the view's fonts. A row that is narrower than it measures stays empty.
int MeasureInOutRow(const CTickChildWnd& view);
void DrawInOutRow(CDC& dc, const CTickChildWnd& view, const CRect& row, const InOutValues& values);
