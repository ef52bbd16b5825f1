/*
 * Lets the user pick a day of a range from a calendar of one month that opens under a button.
 * Dates are whole numbers, yyyymmdd. MoveTo sets the pointed day and the month together and holds
 * the day inside the range; keys, wheel and arrows all end there. Choosing and cancelling both
 * pass through End, which destroys the window and then tells the owner of a choice.
 */
#include "tick/history/HistDatePicker.h"

#include "core/Time.h"
#include "ui/DC.h"
#include "ui/FrameDrag.h"
#include "ui/SystemColors.h"

#include <algorithm>

namespace
{
constexpr CSize kSize{280, 160};
constexpr int kHead = 26; // with the month and its arrows
constexpr int kWeekDays = 7, kWeeks = 6;

// 20261215 becomes 20261201.
int GetMonthOf(int date) { return date / 100 * 100 + 1; }

// The month may leave 1 to 12 here, and CTime is relied on to carry it: one step from 20261201
// asks for month 13 of 2026, which is 20270101.
int StepMonths(int month, int step) { return CTime(month / 10000, month / 100 % 100 + step, 1).GetDate(); }

int GetWeekDay(int date) { return CTime::FromDate(date).GetDayOfWeek() - 1; }

int GetDayCount(int month) { return CountDays(month, StepMonths(month, 1)); }
} // namespace

CHistDatePopup* CHistDatePopup::Show(const CRect& buttonOnScreen, CWnd& owner, const HistDateRange& range)
{
    auto popup = std::make_unique<CHistDatePopup>();
    popup->range_ = range;
    // Without a chosen day it starts at today, which MoveTo pulls into the range.
    popup->MoveTo(range.chosen > 0 ? range.chosen : CTime::GetCurrentTime().GetDate());
    const CRect rect =
        MoveOntoScreen(CRect{0, 0, kSize.cx, kSize.cy}.Offset({buttonOnScreen.left, buttonOnScreen.bottom}));
    // On failure the unique_ptr still owns the popup and frees it.
    if (!popup->Create({.parent = &owner, .rect = rect, .style = WS_POPUP | WS_VISIBLE})) return nullptr;
    popup->SetForegroundWindow();
    popup->SetFocus();
    return &GiveToWindow(std::move(popup));
}

CRect CHistDatePopup::GetDayRect(int day) const
{
    // Cells count from 0. If the month starts on week day 2, day 10 has place 11: column 4, row 1.
    // The latest place is 6 + 30 = 36, so six weeks of 42 cells suffice.
    const int place = GetWeekDay(month_) + day - 1;
    const int column = place % kWeekDays, row = place / kWeekDays;
    const int height = kSize.cy - kHead - 1;
    // Multiplying before dividing spreads the leftover pixels and lets neighbours share an edge:
    // the first columns end 39 and 79 pixels in, with neither gap nor overlap.
    return {1 + (kSize.cx - 2) * column / kWeekDays,
            kHead + height * row / kWeeks,
            1 + (kSize.cx - 2) * (column + 1) / kWeekDays,
            kHead + height * (row + 1) / kWeeks};
}

CRect CHistDatePopup::GetArrowRect(int step) const
{
    const CRect left{1, 1, kHead, kHead};
    return step < 0 ? left : left.Offset({kSize.cx - kHead - 1, 0});
}

void CHistDatePopup::OnPaint()
{
    CPaintDC dc(*this);
    constexpr unsigned kMiddle = DT_SINGLELINE | DT_CENTER | DT_VCENTER;
    const CRect all = GetClientRect();
    dc.SetBkMode(TRANSPARENT);
    dc.FillSolidRect(all, GetSysColor(COLOR_WINDOW));
    const auto write = [&](const CString& text, const CRect& rect, int color) {
        const CColorText ink(dc, GetSysColor(color));
        dc.DrawText(text, rect, kMiddle);
    };
    write(Format("%d/%02d", month_ / 10000, month_ / 100 % 100), {0, 0, all.right, kHead}, COLOR_WINDOWTEXT);
    write("◀", GetArrowRect(-1), HasMonth(-1) ? COLOR_WINDOWTEXT : COLOR_GRAYTEXT);
    write("▶", GetArrowRect(1), HasMonth(1) ? COLOR_WINDOWTEXT : COLOR_GRAYTEXT);
    dc.FillSolidRect({1, kHead - 1, all.right - 1, kHead}, GetSysColor(COLOR_BTNSHADOW));
    for (int day = 1; day <= GetDayCount(month_); ++day) {
        const int date = month_ + day - 1;
        const CRect rect = GetDayRect(day);
        // The ground comes first, then the frame and the number, or it would cover them.
        if (date == pointed_) dc.FillSolidRect(rect, GetSysColor(COLOR_HIGHLIGHT));
        if (date == range_.chosen) dc.FrameRect(rect, CBrush{GetSysColor(COLOR_HIGHLIGHT)});
        write(std::to_string(day),
              rect,
              date == pointed_  ? COLOR_HIGHLIGHTTEXT
              : CanChoose(date) ? COLOR_WINDOWTEXT
                                : COLOR_GRAYTEXT);
    }
    dc.FrameRect(all, CBrush{GetSysColor(COLOR_BTNSHADOW)});
}

bool CHistDatePopup::HasMonth(int step) const
{
    const int month = StepMonths(month_, step);
    // Whole months are compared, so one that the range only touches counts: 20261215 to 20270110
    // gives both December and January.
    return month >= GetMonthOf(range_.first) && month <= GetMonthOf(range_.last);
}

void CHistDatePopup::StepMonth(int step)
{
    if (!HasMonth(step)) return;
    const int month = StepMonths(month_, step);
    // Keeps the day of the month where it exists: from 20270131 one step on gives 20270200 + 28,
    // the last of February. MoveTo may still move it into the range.
    MoveTo(month - 1 + std::min(pointed_ % 100, GetDayCount(month)));
}

void CHistDatePopup::MoveTo(int date)
{
    // clamp needs a lower bound that is not above the upper one; max ensures it when last lies
    // before first.
    pointed_ = std::clamp(date, range_.first, std::max(range_.first, range_.last));
    month_ = GetMonthOf(pointed_);
    Invalidate();
}

// The end of the click that opened it chooses nothing.
void CHistDatePopup::OnLButtonUp(Keys, CPoint at)
{
    if (!isPressed_) return;
    for (const int step : {-1, 1}) {
        if (GetArrowRect(step).Contains(at)) return StepMonth(step);
    }
    for (int day = 1; day <= GetDayCount(month_); ++day) {
        // Days outside the range are drawn grey, and a click on them leaves the popup open.
        if (GetDayRect(day).Contains(at) && CanChoose(month_ + day - 1)) return End(month_ + day - 1);
    }
}

bool CHistDatePopup::OnMouseWheel(Keys, int steps, CPoint)
{
    StepMonth(steps > 0 ? -1 : 1);
    return true;
}

void CHistDatePopup::OnKeyDown(Key key)
{
    switch (key.code) {
    case VK_ESCAPE: return End(0);
    case VK_RETURN:
    case VK_SPACE: return End(pointed_);
    case VK_LEFT: return MoveTo(AddDays(pointed_, -1));
    case VK_RIGHT: return MoveTo(AddDays(pointed_, 1));
    case VK_UP: return MoveTo(AddDays(pointed_, -kWeekDays));
    case VK_DOWN: return MoveTo(AddDays(pointed_, kWeekDays));
    case VK_PRIOR: return StepMonth(-1);
    case VK_NEXT: return StepMonth(1);
    default: break;
    }
}

void CHistDatePopup::OnActivate(bool active)
{
    // Posted, so that the window is not destroyed in the middle of its own deactivation. The
    // message comes back through OnClose as End(0).
    if (!active) PostMessage(GetSafeHwnd(), WM_CLOSE());
}

void CHistDatePopup::End(int date)
{
    // Fetched before DestroyWindow, after which only the local handle and date are used.
    const HWND owner = GetParent()->GetSafeHwnd();
    // Only an active popup hands the foreground back. If the user has gone to another window, that
    // one keeps it.
    if (GetActiveWindow() == this) GetParent()->SetForegroundWindow();
    DestroyWindow();
    if (date > 0) SendMessage(owner, WM_HISTDATECHOSEN(date));
}

// --- The button

void CHistDateButton::OnClicked() { CHistDatePopup::Show(GetWindowRect(), *GetParent(), range_); }

void CHistDateButton::DrawFace(CDC& dc, const CRect& rect, const Colors& colors)
{
    const CRect sheet = CRect{-6, -5, 6, 6}.Offset(rect.CenterPoint());
    dc.FrameRect(sheet, CBrush{colors.text});
    dc.FillSolidRect({sheet.left, sheet.top, sheet.right, sheet.top + 3}, colors.text);
    // Two rows of three dots, 2 pixels wide and 3 apart, under the filled strip at the top.
    for (int row = 0; row < 2; ++row) {
        for (int column = 0; column < 3; ++column)
            dc.FillSolidRect(CRect{0, 0, 2, 2}.Offset({sheet.left + 2 + 3 * column, sheet.top + 5 + 3 * row}),
                             colors.text);
    }
}
