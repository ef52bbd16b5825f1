/*
 * Shows the tick chart of one past day, with a title line above it and a grid of quote values
 * below. The day in date_ governs everything: FollowDays loads the list of days and sets a
 * default, the date button sends a choice, and both go through ShowDay, which reloads by way of
 * the base class. CreateSource then builds a CHistDaySource for that day, from which the title,
 * the grid and the session hours are read. As such a source doesn't change, OnRvDataNotify reloads
 * when ticks or the close before arrive.
 */
#include "tick/history/HistTickChartWnd.h"

#include "RvProxy/DataSets.h"
#include "chart/TimeAxis.h"
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "resources/texts/Intraday.h"
#include "tick/intraday/OwnChartSettings.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
using namespace field;

const RuntimeClass<CHistTickChartWnd> record;

constexpr int kButtonSize = 16;
constexpr int kGap = 8;
} // namespace

CHistTickChartWnd::CHistTickChartWnd() : settings_(MakeChartSettings(tickview::HistoricalChart))
{
    On(WM_HISTDATECHOSEN, &CHistTickChartWnd::OnDateChosen);
}

// The window is destroyed here, while the members and overrides of this class still exist; in the
// base destructor, messages could no longer reach them.
CHistTickChartWnd::~CHistTickChartWnd() { DestroyWindow(); }

// The button is a child, so the window itself has to exist first.
bool CHistTickChartWnd::OnCreate() { return CTickChartWnd::OnCreate() && button_.Create(*this, kDateButton.value); }

bool CHistTickChartWnd::IsViewAvailable() const
{
    constexpr int kTypes[] = {1, 2, 3, 5, 6, 7, 9, 10, 11, 15, 16, 17, 19};
    const CStockKey* const key = GetCurrentStockAttr();
    return key && std::ranges::count(kTypes, key->GetSymbolType()) > 0;
}

// --- Its day

void CHistTickChartWnd::OnShowView(bool shown)
{
    if (shown) {
        OnColorSetChanged();
        OnSettingsChanged();
        FollowDays();
    }
    CTickChartWnd::OnShowView(shown);
}

void CHistTickChartWnd::OnSymbolChanged()
{
    // Cleared so that ShowDay sees a change even if the new symbol has the same default day.
    date_ = 0;
    isChosen_ = false;
    FollowDays();
    // Also needed where FollowDays has returned early for want of a key.
    CTickChartWnd::OnSymbolChanged();
}

void CHistTickChartWnd::OnDataReload()
{
    FollowDays();
    // date_ is kept here, so ShowDay may find nothing new; this call reloads the same day in any
    // case.
    CTickChartWnd::OnSymbolChanged();
}

void CHistTickChartWnd::FollowDays()
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    days_.Load(*key);
    // A newer day has come since he chose: his choice is yesterday's.
    if (!isChosen_ || date_ == 0 || days_.GetDefault() < date_) ShowDay(days_.GetDefault());
    // Comes after ShowDay so that the button marks the day now shown. The range ends with the
    // default day, which leaves the running day out.
    button_.SetRange({.first = days_.GetOldest(), .last = days_.GetDefault(), .chosen = date_});
}

void CHistTickChartWnd::ShowDay(int date)
{
    // date_ has to be set before the reload, because CreateSource reads it. Showing the same day
    // again costs nothing, so FollowDays may be called on every notice.
    if (std::exchange(date_, date) != date) CTickChartWnd::OnSymbolChanged();
}

void CHistTickChartWnd::OnDateChosen(int date)
{
    isChosen_ = true;
    ShowDay(date);
    // FollowDays isn't run for a choice, so the mark on the button is moved here.
    button_.SetRange({.first = days_.GetOldest(), .last = days_.GetDefault(), .chosen = date_});
    if (CWnd* const pane = GetOwnerPane()) pane->SetFocus();
}

void CHistTickChartWnd::OnRvDataNotify(const RvNotify& notify, bool /*concernsSymbol*/)
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key || !GetDay() || !key->IsMyID(notify.GetSymbol())) return;
    const bool isNewList = notify.code == RvCode::DBDataChange && notify.GetDataSet() == dataset::HistoryDays;
    // Ticks of other days can arrive for the same symbol and must not cause a reload.
    const bool isOfDay = notify.code == RvCode::DayTicks && notify.GetDay() == date_;
    if (isNewList || notify.code == RvCode::Sunrise || notify.code == RvCode::SymbolChange) FollowDays();
    // GetDay is asked again because FollowDays may just have replaced the source. Once the
    // reference price is known, further HistDataChange notices are ignored, so the chart isn't
    // rebuilt for each of them.
    const bool isCloseBefore =
        notify.code == RvCode::HistDataChange && GetDay() && GetSource().GetField(ReferencePrice) == kNoInt;
    if (isOfDay || isCloseBefore) CTickChartWnd::OnSymbolChanged();
}

std::shared_ptr<CTickSource> CHistTickChartWnd::CreateSource(const CString& symbol) const
{
    auto key = std::make_shared<CTAStockKey>();
    // date_ is 0 until FollowDays has found a day, and there is no source until then.
    if (date_ == 0 || !key->Setup(symbol)) return nullptr;
    return std::make_shared<CHistDaySource>(std::move(key), date_);
}

// The hours may have been others on that day.
std::vector<SessionHours> CHistTickChartWnd::InitSessions() const
{
    std::vector<SessionHours> sessions = CTickChartWnd::InitSessions();
    const CTickSource& day = GetSource();
    if (day.GetTradeCount() == 0) return sessions;
    // The first and the last trade stand for the hours of that day. If they have the same time, or
    // the first has none, the usual sessions remain.
    const SessionHours traded{day.GetTradeField(0, Time), day.GetTradeField(day.GetTradeCount() - 1, Time)};
    if (traded.start > 0 && traded.end > traded.start) AdjustTradeSessions(sessions, std::span(&traded, 1));
    return sessions;
}

// --- Its look

void CHistTickChartWnd::OnSettingsChanged()
{
    // The fonts go first, as the layout in OnSize depends on their heights.
    TakeFonts(*settings_, CTickChildWnd::GetPaneModeData());
    OnSize(GetClientRect().Size());
}

void CHistTickChartWnd::OnColorSetChanged()
{
    button_.ColorSetChange(GetColorSet().GetKind());
    CTickChartWnd::OnColorSetChanged();
}

void CHistTickChartWnd::OnSize(CSize size)
{
    // The button covers the left end of the title line; DrawTitle starts 4 pixels to the right of
    // it.
    button_.MoveWindow({0, 0, kButtonSize, std::min(kButtonSize, GetHeaderHeight())});
    button_.ShowWindow(true);
    CTickChartWnd::OnSize(size);
}

CRect CHistTickChartWnd::GetGridRect() const
{
    const CRect all = GetClientRect();
    const int height = 2 * GetFontHeight(FontKind::Text, -1) + 12;
    // In a low window the grid shrinks, so that it doesn't start above the lower edge of the
    // header.
    return {all.left, std::max(all.bottom - height, GetHeaderHeight()), all.right, all.bottom};
}

CRect CHistTickChartWnd::GetChartRoom() const
{
    const CRect all = GetClientRect();
    return {all.left, std::min(GetHeaderHeight(), all.bottom), all.right, GetGridRect().top};
}

void CHistTickChartWnd::OnPaintDraw(CDC& dc)
{
    // An empty list lets any day pass, so the notice doesn't appear while the list is still on its
    // way.
    if (date_ > 0 && !days_.Has(date_)) return DrawNotice(dc, text::NoHistoryOfDay);
    CTickChartWnd::OnPaintDraw(dc);
}

void CHistTickChartWnd::DrawHeader(CDC& dc) const
{
    DrawTitle(dc);
    DrawQuoteGrid(dc);
}

CString CHistTickChartWnd::GetDayText(int field) const
{
    const CTickSource& day = GetSource();
    const int value = day.GetField(field);
    if (value == kNoInt) return kNoText;
    if (field == TotalVolume) return FormatFieldValue(GetKey(), field, value);
    if (field == Time || field == ChangeRatio) return FormatField(field, value, 2, 2, TextMode::Usual);
    // Written from the two prices; the stored difference only tells whether there is one.
    if (field == Change) return GetKey().GetPriceChangeString(day.GetField(Price), day.GetField(ReferencePrice));
    return GetKey().GetPriceString(value);
}

COLORREF CHistTickChartWnd::GetDayColor(int field) const
{
    const CTickSource& day = GetSource();
    const int value = day.GetField(field);
    if (value == kNoInt || field == TotalVolume || field == Time) return GetColor(tickcolor::Flat);
    if (field == Change || field == ChangeRatio) return GetSignColor(GetColorSet(), value);
    const int reference = day.GetField(ReferencePrice);
    // Prices take the colour of their distance from the reference: a low of 98 against 100 counts
    // as -2. Without a reference they count as unchanged.
    return GetSignColor(GetColorSet(), reference == kNoInt ? 0 : value - reference);
}

// Where the room does not suffice, the time goes first and the price last.
void CHistTickChartWnd::DrawTitle(CDC& dc) const
{
    // The first order decides which values fit, the second where they stand.
    constexpr int kByImportance[] = {Price, Change, TotalVolume, ChangeRatio, Time};
    constexpr int kInOrder[] = {Time, Price, Change, ChangeRatio, TotalVolume};
    const CFontRef& digits = GetModeFont(FontKind::Digits);
    CRect rest{kButtonSize + 4, 0, GetClientRect().right, GetHeaderHeight()};
    const auto write = [&](const CString& text, COLORREF ink) {
        DrawCellText(dc, digits, text, rest, ink);
        // Each text moves the left edge on, so the date must be written before the remaining room
        // is measured.
        rest.left += digits.GetTextExtent(text).cx + kGap;
    };
    write(Format("%d/%02d/%02d", date_ / 10000, date_ / 100 % 100, date_ % 100), GetColor(tickcolor::QuoteLabel));

    std::vector<int> shown;
    int room = rest.Width();
    for (const int field : kByImportance) {
        // Counts the same gap that write adds, so what is chosen here also fits when drawn.
        room -= digits.GetTextExtent(GetDayText(field)).cx + kGap;
        // Stops at the first value that is too wide; a narrower one of less importance doesn't
        // take its place.
        if (room < 0) break;
        shown.push_back(field);
    }
    for (const int field : kInOrder) {
        if (std::ranges::count(shown, field) > 0) write(GetDayText(field), GetDayColor(field));
    }
}

void CHistTickChartWnd::DrawQuoteGrid(CDC& dc) const
{
    constexpr int kColumns = 4, kRows = 2;
    constexpr int kFields[kRows][kColumns] = {{ReferencePrice, Change, ChangeRatio, TotalVolume},
                                              {Open, High, Low, AveragePrice}};
    const CFontRef &labels = GetModeFont(FontKind::Text, -1), &digits = GetModeFont(FontKind::Digits, -1);
    const CRect grid = GetGridRect();
    int labelWidth = 0, valueWidth = 0;
    for (const auto& row : kFields) {
        for (const int field : row) {
            // All eight fields are measured, even those of columns left out later, so that every
            // cell has the same division.
            labelWidth = std::max(labelWidth, labels.GetTextExtent(GetDetailLabel(GetKey(), field)).cx);
            valueWidth = std::max(valueWidth, digits.GetTextExtent(GetDayText(field)).cx);
        }
    }
    const int needed = labelWidth + valueWidth + kGap;
    // The last column needs no gap behind it, hence the kGap added to the width. With 90 needed
    // and 300 wide, 308 / 98 gives 3 columns, and total volume and average price are left out. At
    // least one column stays, however narrow the grid is.
    const int columns = std::clamp((grid.Width() + kGap) / (needed + kGap), 1, kColumns);
    const int height = grid.Height() / kRows;
    for (int row = 0; row < kRows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const int field = kFields[row][column];
            // Multiplying before dividing spreads the rounding: 100 pixels in 3 columns begin at
            // 0, 33 and 66 and end at 100.
            const CRect cell{grid.left + grid.Width() * column / columns + (column > 0 ? kGap : 2),
                             grid.top + row * height,
                             grid.left + grid.Width() * (column + 1) / columns - 2,
                             grid.top + (row + 1) * height};
            DrawCellText(dc, labels, GetDetailLabel(GetKey(), field), cell, GetColor(tickcolor::QuoteLabel));
            // The value gets what the label column leaves. In a very narrow cell the left edge is
            // held at the right one, so the rectangle can't turn inside out.
            DrawCellText(dc,
                         digits,
                         GetDayText(field),
                         {std::min(cell.left + labelWidth, cell.right), cell.top, cell.right, cell.bottom},
                         GetDayColor(field),
                         DT_RIGHT);
        }
    }
}
