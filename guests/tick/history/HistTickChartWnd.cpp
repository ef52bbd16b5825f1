/*
 * Shows the ticks of one past day of the current symbol, with a title line above the chart and a
 * grid of that day's figures below it. The day is held in date_: FollowDays sets it from the list
 * of days until a date is chosen, and OnDateChosen sets it from the button. Both go through
 * ShowDay, which reports a new day to the base class as if the symbol had changed; CreateSource
 * then supplies a source bound to date_. Header, chart and grid share the height of the window,
 * and their sizes follow the fonts.
 */
#include "tick/history/HistTickChartWnd.h"

#include "RvProxy/DataSets.h"
#include "chart/TimeAxis.h"
#include "draw/ColorSet.h"
#include "resources/texts/Intraday.h"
#include "symbols/StockMgr.h"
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

// The window goes while button_ and the overrides of this class still exist; in the base
// destructor, virtual calls would no longer reach them.
CHistTickChartWnd::~CHistTickChartWnd() { DestroyWindow(); }

bool CHistTickChartWnd::OnCreate() { return CTickChartWnd::OnCreate() && button_.Create(*this, kDateButton.value); }

bool CHistTickChartWnd::IsViewAvailable() const
{
    // A symbol type that is not in this list has no such view, and neither has a pane without a
    // symbol.
    constexpr int kTypes[] = {1, 2, 3, 5, 6, 7, 9, 10, 11, 15, 16, 17, 19};
    const CStockKey* const key = GetCurrentStockAttr();
    return key && std::ranges::count(kTypes, key->GetSymbolType()) > 0;
}

// --- Its day

void CHistTickChartWnd::OnShowView(bool shown)
{
    if (shown) {
        // Colours, fonts and day are brought up to date before the base class hears of the
        // showing, so that it starts with the right date_.
        OnColorSetChanged();
        OnSettingsChanged();
        FollowDays();
    }
    CTickChartWnd::OnShowView(shown);
}

void CHistTickChartWnd::OnSymbolChanged()
{
    // A choice belongs to the former symbol, so it is dropped before FollowDays looks at it.
    date_ = 0;
    isChosen_ = false;
    FollowDays();
    // ShowDay is silent when the date stays 0, so the base class is told here in any case that the
    // symbol is another.
    CTickChartWnd::OnSymbolChanged();
}

void CHistTickChartWnd::OnDataReload()
{
    // Unlike a change of symbol, a reload keeps date_ and isChosen_. The base class is told even
    // when the day stays the same, which ShowDay would pass over.
    FollowDays();
    CTickChartWnd::OnSymbolChanged();
}

// Moves to the default day unless a chosen one still holds. With a default of 20261223 a chosen
// 20261117 stays, while a choice later than the default gives way to it. The button gets its range
// each time, since the oldest day can change while date_ does not.
void CHistTickChartWnd::FollowDays()
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    days_.Load(*key);
    // A newer day has come since he chose: his choice is yesterday's.
    if (!isChosen_ || date_ == 0 || days_.GetDefault() < date_) ShowDay(days_.GetDefault());
    button_.SetRange({.first = days_.GetOldest(), .last = days_.GetDefault(), .chosen = date_});
}

void CHistTickChartWnd::ShowDay(int date)
{
    // The new date is stored before the base class is told, because CreateSource reads date_. The
    // same date again does nothing.
    if (std::exchange(date_, date) != date) CTickChartWnd::OnSymbolChanged();
}

void CHistTickChartWnd::OnDateChosen(int date)
{
    // Without this flag the next FollowDays would put the default day back.
    isChosen_ = true;
    ShowDay(date);
    button_.SetRange({.first = days_.GetOldest(), .last = days_.GetDefault(), .chosen = date_});
    if (CWnd* const pane = GetOwnerPane()) pane->SetFocus();
}

void CHistTickChartWnd::OnRvDataNotify(const RvNotify& notify, bool /*concernsSymbol*/)
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key || !GetDay() || !key->IsMyID(notify.GetSymbol())) return;
    const bool isNewList = notify.code == RvCode::DBDataChange && notify.GetDataSet() == dataset::HistoryDays;
    // Ticks that arrive for a day already left do not rebuild the chart.
    const bool isOfDay = notify.code == RvCode::DayTicks && notify.GetDay() == date_;
    if (isNewList || notify.code == RvCode::Sunrise || notify.code == RvCode::SymbolChange) FollowDays();
    if (isOfDay) CTickChartWnd::OnSymbolChanged();
}

std::shared_ptr<CTickSource> CHistTickChartWnd::CreateSource(const CString& symbol) const
{
    CStockKey today;
    // No day yet, or a symbol that cannot be set up, gives no source at all.
    if (date_ == 0 || !today.Setup(symbol)) return nullptr;
    auto day = std::make_shared<CStockKey>();
    day->fnDupDay(today, date_);
    return std::make_shared<CTickSource>(std::move(day));
}

// The hours may have been others on that day.
std::vector<SessionHours> CHistTickChartWnd::InitSessions() const
{
    std::vector<SessionHours> sessions = CTickChartWnd::InitSessions();
    const CTickSource& day = GetSource();
    // The times of the first and last trade widen the sessions of the base class, and only when
    // both are above 0.
    const int first = day.GetTradeField(0, Time), last = day.GetTradeField(day.GetTradeCount() - 1, Time);
    if (first > 0 && last > 0) StretchTradeSessions(sessions, first, last);
    return sessions;
}

// --- Its look

void CHistTickChartWnd::OnSettingsChanged()
{
    // The qualified call passes by this class's own GetPaneModeData, which returns settings_;
    // through the override the settings would copy their fonts from themselves.
    TakeFonts(*settings_, CTickChildWnd::GetPaneModeData());
    // Header and grid are measured in text heights, so other fonts need a new layout.
    OnSize(GetClientRect().Size());
}

void CHistTickChartWnd::OnColorSetChanged()
{
    button_.ColorSetChange(GetColorSet().GetKind());
    CTickChartWnd::OnColorSetChanged();
}

void CHistTickChartWnd::OnSize(CSize size)
{
    button_.MoveWindow({0, 0, kButtonSize, std::min(kButtonSize, GetHeaderHeight())});
    button_.ShowWindow(true);
    CTickChartWnd::OnSize(size);
}

CRect CHistTickChartWnd::GetGridRect() const
{
    const CRect all = GetClientRect();
    // With a text height of 14 the grid takes 2 * 14 + 12 = 40 pixels and the header 18. In a
    // window 50 high the grid would begin at 10; the limit moves it to 18, below the header, and
    // no room is left for the chart.
    const int height = 2 * GetFontHeight(FontKind::Text, -1) + 12;
    return {all.left, std::max(all.bottom - height, GetHeaderHeight()), all.right, all.bottom};
}

CRect CHistTickChartWnd::GetChartRoom() const
{
    const CRect all = GetClientRect();
    return {all.left, std::min(GetHeaderHeight(), all.bottom), all.right, GetGridRect().top};
}

void CHistTickChartWnd::OnPaintDraw(CDC& dc)
{
    if (date_ > 0 && !days_.Has(date_)) return DrawNotice(dc, text::NoHistoryOfDay);
    CTickChartWnd::OnPaintDraw(dc);
}

void CHistTickChartWnd::DrawHeader(CDC& dc) const
{
    DrawTitle(dc);
    DrawQuoteGrid(dc);
}

QuoteValue CHistTickChartWnd::GetDayValue(int field) const
{
    return GetDetailValue(GetColorSet(), GetSource().GetKey(), field);
}

// Where the room does not suffice, the time goes first and the price last.
void CHistTickChartWnd::DrawTitle(CDC& dc) const
{
    // The first order decides which fields get room, the second where they stand.
    constexpr int kByImportance[] = {Price, Change, TotalVolume, ChangeRatio, Time};
    constexpr int kInOrder[] = {Time, Price, Change, ChangeRatio, TotalVolume};
    const CFontRef& digits = GetModeFont(FontKind::Digits);
    CRect rest{kButtonSize + 4, 0, GetClientRect().right, GetHeaderHeight()};
    // 20260305 becomes 2026/03/05.
    const CString date = Format("%d/%02d/%02d", date_ / 10000, date_ / 100 % 100, date_ % 100);
    DrawCellText(dc,
                 digits,
                 date,
                 rest,
                 GetColorSet().GetSymbolTextColor(GetKey().GetID(), *GetStockMgr()->GetSymbolTableMgr()));
    rest.left += digits.GetTextExtent(date).cx + kGap;

    std::map<int, int> widths;
    int room = rest.Width();
    for (const int field : kByImportance) {
        const int width = MeasureQuoteCell(digits, field, GetDayValue(field).text, true);
        room -= width;
        // Stopping here keeps a narrow field from slipping in after a more important one has
        // failed. With 200 pixels and widths of 60, 50, 70 and 40, the first three leave 20, so
        // ChangeRatio and Time are both left out.
        if (room < 0) break;
        widths[field] = width;
    }
    for (const int field : kInOrder) {
        // A field without room is not in the map; the lookup gives it width 0, so the next one
        // starts at the same place.
        const int right = rest.left + widths[field];
        DrawValueCell(
            dc, GetColorSet(), digits, GetKey(), field, {rest.left, 0, right, rest.bottom}, GetDayValue(field));
        rest.left = right;
    }
}

void CHistTickChartWnd::DrawQuoteGrid(CDC& dc) const
{
    constexpr int kColumns = 4, kRows = 2;
    constexpr int kFields[kRows][kColumns] = {{ReferencePrice, Change, ChangeRatio, TotalVolume},
                                              {Open, High, Low, AveragePrice}};
    const CFontRef &labels = GetModeFont(FontKind::Text, -1), &digits = GetModeFont(FontKind::Digits, -1);
    const CRect grid = GetGridRect();
    // The widest label and value of all eight fields set one width, so that the columns of both
    // rows line up.
    int needed = 0;
    for (const auto& row : kFields) {
        for (const int field : row)
            needed = std::max(needed,
                              labels.GetTextExtent(GetDetailLabel(GetKey(), field)).cx +
                                  MeasureQuoteCell(digits, field, GetDayValue(field).text, true));
    }
    // The last column needs no gap after it, hence the added kGap: 400 pixels with 110 needed give
    // 408 / 118 = 3 columns. Columns are dropped from the right, and one always remains.
    const int columns = std::clamp((grid.Width() + kGap) / (needed + kGap), 1, kColumns);
    const int height = grid.Height() / kRows;
    for (int row = 0; row < kRows; ++row) {
        for (int column = 0; column < columns; ++column) {
            // Multiplying before dividing spreads the remainder: 400 pixels in three columns have
            // their edges at 0, 133, 266 and 400.
            const CRect cell{grid.left + grid.Width() * column / columns + (column > 0 ? kGap : 2),
                             grid.top + row * height,
                             grid.left + grid.Width() * (column + 1) / columns - 2,
                             grid.top + (row + 1) * height};
            DrawDetailCell(dc, GetColorSet(), labels, digits, GetSource().GetKey(), kFields[row][column], cell);
        }
    }
}
