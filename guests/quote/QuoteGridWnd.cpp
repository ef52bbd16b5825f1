/*
 * Keeps the columns, the mapping of lines to rows, and the clock that repaints values. fields_
 * says which field each column shows at this turn, and firstRow_ plus a line gives the owner's
 * row. RedrawChangedCells and lit cells share one timer; its tick sweeps the visible lines and
 * redraws cells that changed or whose cue differs from the one last drawn. While anything is lit
 * the timer is started again, so the light also goes out when no news comes.
 */
#include "quote/QuoteGridWnd.h"

#include "core/Thread.h"
#include "draw/FieldColors.h"
#include "draw/Fonts.h"
#include "quote/QuoteColumns.h"
#include "quote/QuoteFieldEngine.h"
#include "ui/DC.h"

namespace
{
// In milliseconds.
constexpr int kShortestFrame = 45; // about the pace at which the market tells its news
// A cue can outlast its length by about this much, as its end is noticed only at the next look.
constexpr int kCueCheck = 100;
constexpr int kCueLength = 800;
constexpr int kNameCueLength = 3000;
} // namespace

CQuoteGridWnd::CQuoteGridWnd(IQuoteGridOwner& owner, const CColorSet& colors) : CListGridWnd(colors), owner_(owner) {}
CQuoteGridWnd::~CQuoteGridWnd() = default;

// --- Columns

void CQuoteGridWnd::SetColumns(const CKYTitle& title, const std::vector<int>& widths)
{
    title_ = title;
    // Both hover places count columns of the old title and would point at the wrong ones.
    hoverLink_ = {};
    hoverHeader_ = -1;
    ClearColumns();
    for (int column = 0; column < title.GetCount(); ++column) {
        // The first field of a column settles its kind; SetTitleKind later changes field and
        // title, but not these flags.
        const int field = GetTitleFieldValue(title, column, 0);
        const bool isDrawn = field == field::DayBar || HasTrait(field, trait::Bar);
        // A column beyond the end of widths gets 0 and is not seen.
        AddColumn({.width = column < std::ssize(widths) ? widths[column] : 0,
                   .isText = IsTextField(field),
                   .isNumber = !IsTextField(field) && !isDrawn && field != field::Message});
    }
    // Zeros make RefreshTitles find the fields changed, so that it sets the titles of the new
    // columns.
    fields_.assign(GetColumnCount(), 0);
    RefreshTitles();
}

void CQuoteGridWnd::SetTitleKind(int kind)
{
    titleKind_ = std::max(kind, 0);
    RefreshTitles();
}

void CQuoteGridWnd::RefreshTitles()
{
    for (int column = 0; column < std::ssize(fields_); ++column) {
        const int field = GetTitleFieldValue(title_, column, titleKind_);
        // A column with the same field at every turn is not painted again.
        if (std::exchange(fields_[column], field) == field) continue;
        SetColumnTitle(column, GetColumnName(field));
        InvalidateColumn(column);
    }
    // The sorted field may have come, gone or moved to another column with this turn.
    RefreshSortMark();
}

int CQuoteGridWnd::GetColumnField(int column) const
{
    return column >= 0 && column < std::ssize(fields_) ? fields_[column] : 0;
}

void CQuoteGridWnd::SetSortField(int field, SortState state)
{
    sortField_ = field;
    sortState_ = state;
    RefreshSortMark();
}

void CQuoteGridWnd::RefreshSortMark()
{
    const auto sorted = std::ranges::find(fields_, sortField_);
    // The mark goes away while no column shows the sorted field, and comes back when its turn
    // does.
    if (sorted == fields_.end() || sortState_ == SortState::None) return SetSortMark(-1);
    SetSortMark(static_cast<int>(sorted - fields_.begin()),
                sortState_ == SortState::Ascending ? SortOrder::Ascending : SortOrder::Descending);
}

int CQuoteGridWnd::GetHeaderCaptionWidth(int field) const
{
    return MeasureHeaderCell(owner_.GetQuoteFonts().GetFont(FontKind::Text).GetTextExtent(GetColumnName(field)).cx);
}

int CQuoteGridWnd::GetTextHeight() const { return owner_.GetQuoteFonts().GetFont(FontKind::Text).GetHeight(); }

const CFontRef& CQuoteGridWnd::GetFontOfField(int field) const
{
    return owner_.GetQuoteFonts().GetFont(IsTextField(field) ? FontKind::Text : FontKind::Digits);
}

// --- Rows

void CQuoteGridWnd::SetFirstRow(int row)
{
    if (std::exchange(firstRow_, row) == row) return;
    // The line under the mouse now holds another row. hoverLine_ stays, because it is a place and
    // not a row.
    hoverLink_ = {};
    const CRect client = GetClientRect();
    InvalidateRect({0, GetHeaderHeight(), client.right, client.bottom});
}

std::optional<QuoteGridRow> CQuoteGridWnd::GetRowOfLine(int line) const
{
    if (line < 0 || firstRow_ < 0 || firstRow_ + line >= owner_.GetGridRowCount()) return {};
    return owner_.GetGridRow(firstRow_ + line);
}

const CQuoteFieldItem* CQuoteGridWnd::GetItemOfLine(int line) const
{
    const std::optional<QuoteGridRow> row = GetRowOfLine(line);
    return row ? owner_.GetFieldEngine().FindItem(row->item) : nullptr;
}

const QuoteFieldCell* CQuoteGridWnd::FindCell(const CQuoteFieldItem& item, int column) const
{
    const int place = owner_.GetFieldEngine().FindColumn(GetColumnField(column));
    return place < 0 ? nullptr : &item.GetValueAt(place);
}

// --- What changes

void CQuoteGridWnd::RedrawChangedCells()
{
    // A sweep already asked for keeps its time, so many calls cost one sweep. If only a check of
    // the cues is waiting, the timer is started anew for the sooner time.
    if (std::exchange(isSweepDue_, true) && sweep_.IsRunning()) return;
    // With the last sweep at 1000, a call at 1020 waits 25 ms and one at 1100 does not wait.
    sweep_.StartOnce(static_cast<int>(std::max<std::int64_t>(lastSweep_ + kShortestFrame - GetTickCount(), 0)));
}

CQuoteGridWnd::Cue CQuoteGridWnd::GetCue(const CQuoteFieldItem& item, const QuoteFieldCell& cell,
                                         std::int64_t now) const
{
    // A time of 0 means that there was no news yet.
    const auto isLit = [now](std::int64_t since, int length) { return since != 0 && now - since < length; };
    if (cell.field == field::Name) {
        if (!owner_.GetQuoteSettings().bkCue || !isLit(item.GetQuoteTime(), kNameCueLength)) return Cue::None;
        // A name is lit by where the price stands against the open, not by its last move; equal or
        // missing prices leave it dark.
        const int gain =
            CStockAttr::CalcPriceDiff(item.GetKey().GetField(field::Price), item.GetKey().GetField(field::Open));
        return gain == kNoInt || gain == 0 ? Cue::None : gain > 0 ? Cue::AboveOpen : Cue::BelowOpen;
    }
    if (!isLit(cell.cueTime, kCueLength)) {
        // After its own 800 ms a price can stay marked as new until 3000 ms after the item's last
        // quote, if the settings ask for it.
        const bool marksNews = cell.field == field::Price && owner_.GetQuoteSettings().signals.cue;
        return marksNews && isLit(item.GetQuoteTime(), kNameCueLength) ? Cue::New : Cue::None;
    }
    if (cell.move == 0 || !IsOwnColorField(cell.field)) return Cue::New;
    return cell.move > 0 ? Cue::Up : Cue::Down;
}

CQuoteGridWnd::Cue& CQuoteGridWnd::GetDrawnCue(int line, int column)
{
    const auto place = static_cast<std::size_t>(line * GetColumnCount() + column);
    if (place >= drawnCues_.size()) drawnCues_.resize(place + 1);
    return drawnCues_[place];
}

// Cells are drawn at once and not made invalid: a region of hundreds of small places costs more than drawing them.
// Not while he drags a column's border: its line, which vanishes when it is drawn again, must find the same ground.
void CQuoteGridWnd::OnNotifyTick()
{
    if (HasCapture()) return sweep_.StartOnce(kShortestFrame);
    // Cleared before the cells are drawn, so that a call during the sweep asks for another one.
    isSweepDue_ = false;
    lastSweep_ = GetTickCount();
    if (!IsWindowVisible()) return; // all of it is painted when it shows again
    CClientDC dc(*this);
    bool isAnyLit = false;
    for (int line = 0, count = GetVisibleRowCount(); line < count; ++line)
        isAnyLit |= SweepLine(dc, line, lastSweep_);
    // DrawCell starts the check only for cells it draws; this covers those that are still lit and
    // needed no drawing.
    if (isAnyLit) CheckCuesLater();
}

// News do not wait for it.
void CQuoteGridWnd::CheckCuesLater()
{
    // A timer that runs is left alone, or a sweep due sooner would be put off.
    if (!sweep_.IsRunning()) sweep_.StartOnce(kCueCheck);
}

// Whether a cell of it is still lit.
bool CQuoteGridWnd::SweepLine(CDC& dc, int line, std::int64_t now)
{
    const CQuoteFieldItem* const item = GetItemOfLine(line);
    if (!item) return false;
    bool isAnyLit = false;
    for (int column = 0; column < GetColumnCount(); ++column) {
        const QuoteFieldCell* const cell = FindCell(*item, column);
        if (!cell) continue;
        const Cue cue = GetCue(*item, *cell, now);
        // The second test catches both the start and the end of a cue, even when the value itself
        // is the same.
        if (cell->isChanged || cue != GetDrawnCue(line, column)) RedrawCell(dc, line, column);
        isAnyLit |= cue != Cue::None;
    }
    // Only after all columns were looked at, since the flags of the cells decide above what is
    // drawn. Lines without an item never get here.
    if (item->IsChanged()) owner_.GetFieldEngine().SetItemChanged(item->GetID(), false);
    return isAnyLit;
}
