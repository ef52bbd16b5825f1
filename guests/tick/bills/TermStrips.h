// Above the chart of a rate: its title, the units with the day of the data, and the terms among which the customer
// chooses.
#pragma once

#include "resources/colors/Schemes.h"
#include "tick/bills/ChoiceStripWnd.h"

inline constexpr Message<void(int term)> TSN_TERMCHOSEN{1}; // to the page; 0 to 4

class CTermStripWnd : public CChoiceStripWnd
{
public:
    struct Texts {
        TextId title;
        TextId unitsAndDate; // the date follows
    };
    CTermStripWnd(int firstButton, Texts texts);

    void SetDateText(const CString& date);
    const CString& GetDateText() const { return date_; }
    int Layout(int width) override;

protected:
    void OnChosen(int) override { NotifyParent(TSN_TERMCHOSEN(GetChoice())); }
    void OnPaint() override;

private:
    const Texts texts_;
    CString date_;
    CRect titleRect_;
    CRect dateRect_;
};

// Of the rate of the day's deals.
class CCtrlWnd : public CTermStripWnd
{
public:
    CCtrlWnd();

protected:
    color::Slot GetTextColor() const override;
};

// Of the rate of all deals so far.
class CbtnWnd : public CTermStripWnd
{
public:
    CbtnWnd();
};
