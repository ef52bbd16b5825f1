// A small bar that tells from which day to which one a chart compares, and offers the usual ranges. The choice is the
// command of its item; whoever carries it out gives the new range back to the bar.
#pragma once

#include "kyUI/Buttons.h"

struct DateRange {
    int start = 0; // yyyymmdd, both belong to it
    int end = 0;
    friend bool operator==(const DateRange&, const DateRange&) = default;
};

// In the order of the menu. Pages store these numbers.
namespace daterange
{
enum Period : int { OneMonth, TwoMonths, ThreeMonths, SixMonths, ThisYear, OneYear, FiveYears = OneYear + 4 };
}

// The day from which a period reaches up to its end. Where that month has no such day, it is the month's last one.
int GetPeriodStart(int period, int end);
CString FormatDateRange(const DateRange& range);

class CDateRangeBar : public CWnd
{
public:
    static constexpr int kHeight = 20;

    CDateRangeBar();
    bool Create(CWnd& parent, int id);

    // Neither changes anything when there is no such day.
    void SetPeriod(int period, int end) { SetRange({GetPeriodStart(period, end), end}); }
    void SetRange(const DateRange& range);
    const DateRange& GetRange() const { return range_; }

    int GetBestWidth() const;
    void OnColorsChanged();

protected:
    void OnSize(CSize) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}

private:
    void ShowMenu();

    DateRange range_;
    CKYIconButton button_;
};
