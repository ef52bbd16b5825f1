/*
 * Lists a stock's odd-lot trades or its trial matches, as two buttons choose. The choice lives in
 * the pane's mode data, and the kind of ticks, the columns and the footer are derived from it at
 * each call. If the newest trade was made after the close, it is taken off the count and painted
 * as a footer, and the list's rectangle is shortened to make room. Layout places the buttons and
 * leaves in titleEnd_ the limit that DrawList needs for the title, so it has to run before
 * painting.
 */
#include "tick/oddlots/TickTSOddWnd.h"

#include "RvProxy/Ticks.h"
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "draw/SymbolStates.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Dayviews.h"
#include "resources/texts/Tick.h"
#include "symbols/SymbolResolution.h"
#include "tick/oddlots/OddLotCells.h"
#include "tick/pane/TickModeData.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CTickTSOddWnd> record;

constexpr int kSmaller = -1;
constexpr int kButtonGap = 4;

bool IsPriceColumn(int field) { return field == field::Price || field == field::BestBid || field == field::BestAsk; }
} // namespace

// Each button states a choice and does not toggle, so a click on the one already chosen ends at
// the early return in Choose.
CTickTSOddWnd::CTickTSOddWnd()
{
    On(kTrades, [this] { Choose(false); });
    On(kTrials, [this] { Choose(true); });
}

bool CTickTSOddWnd::OnCreate()
{
    // If either button cannot be made, creation fails before the base class is reached.
    if (!trades_.Create(*this, kTrades.value) || !trials_.Create(*this, kTrials.value)) return false;
    trades_.SetWindowText(text::OddPriceLabel);
    trials_.SetWindowText(text::OddTrialsButton);
    return CTickTSWnd::OnCreate();
}

void CTickTSOddWnd::OnColorSetChanged()
{
    trades_.ColorSetChange(GetColorSet().GetKind());
    trials_.ColorSetChange(GetColorSet().GetKind());
    CTickTSWnd::OnColorSetChanged();
}

// Without mode data the window shows trades.
bool CTickTSOddWnd::ShowsTrials() const { return GetPaneModeData() && GetPaneModeData()->oddTSSimulate; }

void CTickTSOddWnd::Choose(bool trials)
{
    if (!GetPaneModeData() || trials == ShowsTrials()) return;
    // Stored before OnSymbolChanged, so that whatever asks ShowsTrials during the reload already
    // gets the new choice.
    GetPaneModeData()->oddTSSimulate = trials;
    SetOwnerModified();
    OnSymbolChanged();
}

// --- What it lists

int CTickTSOddWnd::GetTickKind() const { return ShowsTrials() ? tick::OddTrials : tick::OddTrades; }

void CTickTSOddWnd::UpdateTicks(CStockKey& key)
{
    if (key.HasOddLotTradeTime()) key.UpdateTick(GetTickKind());
}

// Asks the base class for the count, because this class's GetTickCount calls HasFooter and the two
// would recurse without end. An empty list and the trial matches leave flags at kNoInt, which is
// tested before the bit. Flags of 72 (64 + 8) give a footer, flags of 8 do not.
bool CTickTSOddWnd::HasFooter() const
{
    constexpr int kAfterHours = 1 << 6;
    const int count = CTickTSWnd::GetTickCount();
    const int flags = count > 0 && !ShowsTrials() ? GetTickValue(count - 1, field::TradeFlags) : kNoInt;
    return flags != kNoInt && (flags & kAfterHours) != 0;
}

// The bool counts as 1: of 50 ticks with a footer, the list shows 0 to 48 and DrawFooter takes 49.
// It cannot fall below zero, since a footer needs at least one tick.
int CTickTSOddWnd::GetTickCount() const { return CTickTSWnd::GetTickCount() - HasFooter(); }

// DrawFooter pairs these fields with the title rectangles by position, so both have to keep the
// same order.
std::vector<int> CTickTSOddWnd::GetColumns() const
{
    using namespace field;
    std::vector<int> columns = {Time, BestBid, BestAsk, Price, Basis, Volume};
    if (!ShowsTrials()) columns.push_back(TotalVolume);
    return columns;
}

CString CTickTSOddWnd::GetColumnTitle(int field) const
{
    switch (field) {
    case field::Basis: return text::SpreadLabel;
    case field::Volume: return ShowsTrials() ? text::OddTrialColumn : text::SharesColumn;
    case field::TotalVolume: return text::OddTotalColumn;
    default: return CTickTSWnd::GetColumnTitle(field);
    }
}

QuoteValue CTickTSOddWnd::GetCell(int index, int field) const
{
    const CStockKey& key = *GetCurrentStockAttr();
    const CColorSet& colors = GetColorSet();
    QuoteValue cell = CTickTSWnd::GetCell(index, field);
    if (IsPriceColumn(field)) cell.color = GetOddPriceColor(colors, key, cell.value);
    if ((field == field::Volume || field == field::TotalVolume) && cell.value != kNoInt)
        cell.text = GroupDigits(std::to_string(cell.value));
    if (field == field::Basis) {
        // Read again as a double and written with two decimals, so 0.5 shows as 0.50.
        const double gap = key.GetDoubleTickField(GetTickKind(), index, field);
        cell.text = gap == kNoReal ? kNoText : Format("%.2f", gap);
    }
    return cell;
}

// --- Painting

int CTickTSOddWnd::GetFooterHeight() const { return HasFooter() ? 2 * GetRowHeight() + 2 : 0; }

// The first row is kept for the title and the buttons. The bottom is held at the top or below it,
// so a low window gives an empty list and not an inverted one.
CRect CTickTSOddWnd::GetListRect() const
{
    CRect list = CTickTSWnd::GetListRect();
    list.top += GetRowHeight();
    list.bottom = std::max(list.bottom - GetFooterHeight(), list.top);
    return list;
}

void CTickTSOddWnd::Layout()
{
    const CStockKey* const key = GetCurrentStockAttr();
    const int height = GetRowHeight();
    CRect rect{0, 1, CTickTSWnd::GetListRect().right - kButtonGap, height};
    // Placed from right to left, so the trial button stands outermost. With a right edge of 300
    // and a text 40 wide, a button starts at 300 - 40 - 16 = 244 and the next one ends at 240.
    for (CKYTwoStateTextBtn* const button : {&trials_, &trades_}) {
        button->SetFont(GetModeFont(FontKind::Text, kSmaller).GetFont());
        rect.left = rect.right - GetTextWidth(FontKind::Text, button->GetWindowText(), kSmaller) - 4 * kButtonGap;
        button->MoveWindow(rect);
        // True for the trial button while trials are shown and for the other while they are not,
        // so exactly one is checked.
        button->SetCheck((button == &trials_) == ShowsTrials());
        button->ShowWindow(key && key->HasOddLotTradeTime() && rect.left > 0);
        rect.right = rect.left - kButtonGap;
    }
    // Hidden buttons keep their place too, so the title has the same limit with or without them.
    titleEnd_ = rect.right;
    CTickTSWnd::Layout();
}

void CTickTSOddWnd::DrawCell(CDC& dc, const CRect& rect, int field, const QuoteValue& cell) const
{
    if (!IsPriceColumn(field)) return CTickTSWnd::DrawCell(dc, rect, field, cell);
    DrawOddPrice(dc, GetColorSet(), GetModeFont(FontKind::Digits, kSmaller), *GetCurrentStockAttr(), rect, cell);
}

void CTickTSOddWnd::DrawList(CDC& dc)
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    if (const CString notice = GetOddLotNotice(*key, tickview::OddLotTrades); !notice.empty())
        return DrawNotice(dc, notice);
    if (DrawDataNotice(dc, *key)) return;

    const CFontRef& words = GetModeFont(FontKind::Text);
    const CString title = ConvertSymbolID(key->GetID(), SymbolNaming::NameAndCode) + " " + CString(text::OddListTitle);
    const CRect row{3, 1, titleEnd_, 1 + GetRowHeight()};
    DrawCellText(dc, words, title, row, GetColor(color::ListTitle));
    {
        const CDCFontSelector selected(dc, words.GetFont());
        DrawHaltMark(
            dc, {row.left + words.GetTextExtent(title).cx, row.top, row.right, row.bottom}, *key, GetColorSet());
    }
    CTickTSWnd::DrawList(dc);
    if (HasFooter()) DrawFooter(dc, *key);
}

// Its time, price and shares, and under them what was traded after the close in whole lots.
void CTickTSOddWnd::DrawFooter(CDC& dc, const CStockKey& key) const
{
    // The base class's rectangle still includes the footer, which the one of this class has cut
    // off. With its bottom at 200 and rows of 20, the lines lie at 158 and 179, the trade between
    // them and the after-hours row from 180 to 200.
    const CRect list = CTickTSWnd::GetListRect();
    CRect row{list.left, list.bottom - GetFooterHeight() + 1, list.right, list.bottom - GetRowHeight() - 1};
    const int newest = CTickTSWnd::GetTickCount() - 1;
    const std::vector<int> fields = GetColumns();
    const auto drawLine = [&](int y) {
        dc.FillSolidRect({row.left, y, row.right, y + 1}, GetColor(color::GroupFrame));
    };
    drawLine(row.top - 1);
    for (std::size_t column = 0; column < fields.size(); ++column) {
        const CRect& title = GetTitleRects()[column];
        DrawCell(dc, {title.left, row.top, title.right, row.bottom}, fields[column], GetCell(newest, fields[column]));
    }
    drawLine(row.bottom);
    row = {row.left, row.bottom + 1, row.right, list.bottom};
    const CFontRef& words = GetModeFont(FontKind::Text);
    const int volume = key.GetField(field::AfterHoursVolume);
    const int middle = row.left + row.Width() / 2;
    const CRect left{row.left, row.top, middle, row.bottom}, right{middle, row.top, row.right, row.bottom};
    DrawCellText(dc, words, CString(text::OddAfterHoursLabel), left, GetColor(color::Title), DT_CENTER);
    // Without a volume the label stands alone.
    if (volume != kNoInt)
        DrawCellText(
            dc, words, std::to_string(volume) + GetVolumeUnitText(key), right, GetColor(color::Title), DT_CENTER);
}
