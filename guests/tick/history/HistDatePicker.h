// Chooses one of the days whose chart can be shown: a small button, and the month that drops down from it.
#pragma once

#include "kyUI/Buttons.h"

// To the owner: this day was chosen (yyyymmdd).
inline constexpr Message<void(int date)> WM_HISTDATECHOSEN{0xA40};

struct HistDateRange {
    int first = 0;
    int last = 0;
    int chosen = 0;
};

class CHistDatePopup : public CWnd
{
public:
    // Null when it cannot be shown. It ends by itself, and tells its owner of a choice.
    static CHistDatePopup* Show(const CRect& buttonOnScreen, CWnd& owner, const HistDateRange& range);

    int GetMonth() const { return month_ / 100; } // 202612
    CRect GetDayRect(int day) const;              // of that month, counted from 1
    CRect GetArrowRect(int step) const;           // -1 to the month before, 1 to the next one

protected:
    void OnPaint() override;
    void OnLButtonDown(Keys, CPoint) override { isPressed_ = true; }
    void OnLButtonUp(Keys, CPoint at) override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;
    void OnKeyDown(Key key) override;
    void OnActivate(bool active) override;
    void OnClose() override { End(0); }

private:
    bool CanChoose(int date) const { return date >= range_.first && date <= range_.last; }
    bool HasMonth(int step) const;
    void StepMonth(int step);
    void MoveTo(int date);
    void End(int date); // 0: none was chosen

    HistDateRange range_;
    int pointed_ = 0; // by the keyboard
    int month_ = 0;   // its first day
    bool isPressed_ = false;
};

// It wears a small calendar.
class CHistDateButton : public CKYIconButton
{
public:
    void SetRange(const HistDateRange& range) { range_ = range; }

protected:
    void OnClicked() override;
    void DrawFace(CDC& dc, const CRect& rect, const Colors& colors) override;

private:
    HistDateRange range_;
};
