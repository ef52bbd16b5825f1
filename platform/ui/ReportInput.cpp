// What mouse and keyboard do in a report. Whoever is told of it may end the report, so that is asked before going on.
#include "core/Thread.h"
#include "ui/Clipboard.h"
#include "ui/ReportControl.h"
#include "ui/ReportTexts.h"
#include "ui/Seen.h"

namespace
{
constexpr int kLeastWidth = 16;
constexpr int kSizerReach = 3;
constexpr int kWidthStep = 8;
constexpr int kRowsOfWheel = 3;
constexpr int kPixelsOfWheel = 48;

// A record keeps its identity when its row moves, so the row numbers may differ. In virtual mode
// one record stands for all rows, and there the number must agree too. Cells without a record,
// such as those of the header, are compared by column and row.
bool IsSame(const ReportCell& a, const ReportCell& b, bool byNumber)
{
    return a.record == b.record && a.column == b.column && (a.row == b.row || (a.record && !byNumber));
}
} // namespace

int CXTPReportControl::GetFocusedRow() const
{
    const CXTPReportRecord* const record = GetRowRecord(focusedRow_);
    return record && record->IsRemoved() ? -1 : focusedRow_;
}

void CXTPReportControl::SetFocusedRow(int row)
{
    // The old row is noted before it is overwritten, and -1 is not noted: MoveFocus starts from
    // lastFocused_ once no row has the focus.
    if (focusedRow_ >= 0) lastFocused_ = focusedRow_;
    anchorRow_ = focusedRow_ = std::clamp(row, -1, GetRowCount() - 1);
    selected_.clear();
    if (focusedRow_ >= 0) selected_.insert(focusedRow_);
    EnsureVisible(focusedRow_);
    RedrawControl();
}

void CXTPReportControl::Select(int row, Keys keys)
{
    const std::set<int> before = selected_;
    if (!options_.selectsMany || (!keys.shift && !keys.control)) {
        selected_ = {anchorRow_ = row};
    } else if (keys.shift) {
        // Shift leaves the anchor alone, so that the next shift click turns about the same row:
        // with the anchor at 5, a click on 3 selects 3 to 5 and a later one on 7 selects 5 to 7.
        const int anchor = anchorRow_ < 0 ? row : anchorRow_;
        selected_.clear();
        for (int each = std::min(anchor, row); each <= std::max(anchor, row); ++each)
            selected_.insert(selected_.end(), each);
    } else if (!selected_.erase(anchorRow_ = row)) {
        selected_.insert(row);
    }
    focusedRow_ = row;
    RedrawControl();
    if (selected_ != before) Notify(RN_SELCHANGED, GetFocusedCell());
}

ReportCell CXTPReportControl::GetFocusedCell()
{
    // A column that is hidden or has no width cannot show the focus, so the first visible one
    // takes it over. This changes focusedItem_, although the method looks like a plain question.
    if (GetColumnRect(focusedItem_).Width() == 0 && !places_.empty()) focusedItem_ = places_.front().column->itemIndex;
    return GetCell(GetFocusedRow(), focusedItem_);
}

void CXTPReportControl::FocusColumn(int step)
{
    const int place = FindPlace(focusedItem_);
    if (place < 0) return;
    const Place next = places_[std::clamp(place + step, 0, static_cast<int>(places_.size()) - 1)];
    focusedItem_ = next.column->itemIndex;
    // The view moves by what sticks out on the right, but no further than the left edge of the
    // column. With a view from 0 to 100, a column at 90 to 150 moves it by 50, one at 90 to 250 by
    // 90, and one at -30 to 20 by -30.
    left_ += std::min(std::max(next.right - inner_.right, 0), next.left - inner_.left);
    RecalcLayout();
}

void CXTPReportControl::SetHover(std::optional<CPoint> at)
{
    // The list is evaluated from left to right: first the old point, which exchange gives back,
    // then the new one. The old cell is repainted too, or it would keep its look from under the
    // mouse.
    for (const std::optional<CPoint> point : {std::exchange(hover_, at), at}) {
        const ReportCell cell = point ? HitTest(*point) : ReportCell{};
        if (cell.item && cell.item->ReactsToUser(cell)) InvalidateRect(cell.rect, false);
    }
}

CXTPReportControl::ColumnPtr CXTPReportControl::FindSizer(CPoint at) const
{
    if (!GetHeaderRect().Contains(at)) return {};
    const auto found = std::ranges::find_if(places_, [at](const Place& place) {
        // With a right edge at 100 this takes 97 to 103, so the grip reaches into the next column.
        // Where two edges are that close, the left one wins.
        return place.column->isSizable && std::abs(at.x - place.right) <= kSizerReach;
    });
    return found == places_.end() ? nullptr : found->column;
}

void CXTPReportControl::SetColumnWidth(CXTPReportColumn& column, int width)
{
    column.width = std::max(width, kLeastWidth);
    column.isAutoSize = false;
    RecalcLayout();
}

void CXTPReportControl::OnMouseMove(Keys, CPoint at)
{
    // sizedFrom_ is where the column would have no width. Pressed at 203 with a width of 80 it is
    // 123, so a move to 223 gives 100.
    if (sized_) SetColumnWidth(*sized_, at.x - sizedFrom_);
    else SetHover(at);
}

// What follows a click on a row that has only just come there, or has gone, or an arrow into one, is for the one that
// he saw, and reaches none. Arrows begin there.
void CXTPReportControl::SelectClicked(int row, Keys keys, bool isSeen)
{
    if (isSeen) {
        if (row == lastFocused_) missedAt_ = 0; // he has clicked there once more
        return Select(row, keys);
    }
    // This writes lastFocused_ from the old focus, so the row that was missed can be stored only
    // after it.
    SetFocusedRow(-1);
    lastFocused_ = row;
    missedAt_ = GetTickCount() - GetInputDelay();
    Notify(RN_SELCHANGED, GetFocusedCell());
}

// The cell is the one that the user saw, whatever the end of an edit does to the rows. It may not even be painted yet.
// Nor is a button pressed that a refusal covers; but what he types next is for the field that he has clicked. Where the
// end of the edit has moved that row away, he is told, and what follows reaches none.
void CXTPReportControl::OnLButtonDown(Keys keys, CPoint at)
{
    const WndPtr<CWnd> self(this);
    const ReportCell cell = HitTest(at);
    const bool isCovered = GetRefusalRect().Contains(at) && !(cell.item && cell.item->TakesText(cell));
    // The questions in the next line compare the picture noted here with the former ones.
    // HasReadRefusal has to be asked before ClearRefusal below, and IgnorePress is called just for
    // a press that has failed them.
    NotePicture();
    const bool isSeen = (HasCellBeenSeen(at) && HasReadRefusal(cell)) || IgnorePress();
    // Emptied before the first return, so that a double click after a press that did nothing does
    // not find the record of an earlier one.
    clicked_.reset();
    ClearRefusal();
    if (isCovered) return;
    const bool isAccepted = !IsEditing() || CommitEdit();
    if (!self) return;
    SetFocus();
    if (!isAccepted) return;
    if (const ReportCell now = HitTest(at); !IsSame(cell, now, IsVirtualMode())) {
        if (cell.row < 0) return;
        if (cell.column) focusedItem_ = cell.GetItemIndex();
        const int row = now.row >= 0 ? now.row : GetRowCount() - 1;
        Refuse(GetCell(row, focusedItem_), framework::RowsChanged);
        return SelectClicked(row, keys, IgnorePress());
    }

    // Where this rectangle holds the point, IsExpanded has a value, so it can be dereferenced.
    if (GetBranchRect(cell.row).Contains(at)) return Expand(cell.row, !*IsExpanded(cell.row));
    SetCapture();
    if ((sized_ = FindSizer(at))) {
        sizedFrom_ = at.x - sized_->width;
        return;
    }
    if (isSeen) {
        pressed_ = cell;
        clicked_ = cell.record;
    }
    if (cell.column) focusedItem_ = cell.GetItemIndex();
    // HitTest gives no row for a removed record, but GetLineAt does. A click there counts as
    // unseen and takes the focus away, instead of leaving it on another row.
    if (const int row = GetLineAt(at); row >= 0) SelectClicked(row, keys, isSeen && cell.row >= 0);
}

// What was moved away under the mouse meanwhile is not clicked, and neither is what took its place.
void CXTPReportControl::OnLButtonUp(Keys, CPoint at)
{
    // Copied first, because ReleaseCapture leads to OnCaptureLost, which empties pressed_.
    const std::optional<ReportCell> pressed = pressed_;
    ReleaseCapture();
    const ReportCell cell = HitTest(at);
    if (!pressed || !IsSame(*pressed, cell, IsVirtualMode())) return;
    if (!cell.item || cell.item->HitTest(cell) == cell.item->HitTest(*pressed)) Click(cell);
}

void CXTPReportControl::OnCaptureLost()
{
    pressed_.reset();
    sized_.reset();
}

void CXTPReportControl::Click(const ReportCell& cell)
{
    const WndPtr<CWnd> self(this);
    if (cell.item) {
        GetMetrics(cell); // in virtual mode this makes the item that of this row
        OnCellClick(cell);
    }
    // By now the handlers of the item have run. They may have ended the report or removed the
    // record, and then the click is not passed on.
    if (self && !(cell.record && cell.record->IsRemoved())) Notify(RN_CLICK, cell);
    if (self && cell.row < 0) SortBy(cell);
}

// The second press on a button is no click, and a double click is about the record of its first half: that may have
// brought another row under the mouse. In virtual mode the focus tells where it stands now.
void CXTPReportControl::OnLButtonDblClk(Keys keys, CPoint at)
{
    const RecordPtr clicked = std::exchange(clicked_, nullptr);
    const ReportCell cell = HitTest(at);
    // The column comes out of places_, so the search finds it. MeasureColumn must get that very
    // Place and no copy, for MakeCell knows the first column by its address.
    if (const ColumnPtr column = FindSizer(at))
        return SetColumnWidth(*column, MeasureColumn(*std::ranges::find(places_, column, &Place::column)));
    if (cell.row < 0 || GetBranchRect(cell.row).Contains(at)) return OnLButtonDown(keys, at);
    if (!cell.record) return Expand(cell.row, !*IsExpanded(cell.row));
    if (cell.item && cell.item->RepeatsClick(cell)) return OnLButtonDown(keys, at);
    // If the first click made its record move from row 4 to row 9, row 9 is meant. Without a first
    // click there is no row, and the press is ignored.
    ReportCell meant = GetCell(!clicked ? -1 : IsVirtualMode() ? focusedRow_ : FindRow(*clicked), cell.GetItemIndex());
    meant.point = at;
    if (meant.row >= 0) Notify(RN_DBLCLK, meant);
    else IgnorePress();
}

void CXTPReportControl::OnRButtonDown(Keys, CPoint at)
{
    const WndPtr<CWnd> self(this);
    SetFocus();
    if (!self) return;
    NotePicture();
    const int row = GetLineAt(at);
    const bool isSeen = HasRowBeenSeen(at) && HitTest(at).row >= 0;
    // A right click within a selection of several rows leaves it whole. Elsewhere the row under
    // the mouse becomes the only one selected or, if it was not seen, none is.
    if (row >= 0 && !(isSeen && selected_.contains(row))) SelectClicked(row, {}, isSeen);
}

bool CXTPReportControl::OnMouseWheel(Keys keys, int steps, CPoint)
{
    if (keys.shift) ScrollTo(topRow_, left_ - steps * kPixelsOfWheel);
    else ScrollTo(topRow_ - steps * kRowsOfWheel, left_);
    return true;
}

bool CXTPReportControl::OnSetCursor(CPoint at)
{
    const ReportCell cell = HitTest(at);
    if (cell.item) OnBeforeDraw(cell);
    SetCursor(FindSizer(at) ? Cursor::SizeWidth : cell.item && ShowsHand(cell) ? Cursor::Hand : Cursor::Arrow);
    return true;
}

std::optional<ToolTip> CXTPReportControl::OnToolHitTest(CPoint at)
{
    const ReportCell cell = HitTest(at);
    if (cell.row < 0 && cell.column && painter_->MeasureColumn(*cell.column) > cell.rect.Width())
        return ToolTip{cell.rect, cell.column->caption};
    if (!cell.item) return {};
    const ReportMetrics metrics = GetMetrics(cell);
    if (std::optional<ToolTip> own = cell.item->GetToolTip(cell)) return own;
    const int room = Intersect(cell.rect, inner_).Width() - cell.item->GetExtraWidth(cell);
    // The room can be negative in a narrow or half hidden column. Without the max, a room of -5
    // would be less than the 0 measured for an empty text and bring up an empty tip.
    return painter_->MeasureCaption(metrics) > std::max(room, 0) ? std::optional(ToolTip{cell.rect, metrics.text})
                                                                 : std::nullopt;
}

void CXTPReportControl::OnKeyDown(Key key)
{
    const WndPtr<CWnd> self(this);
    ClearRefusal();
    const ReportCell cell = GetFocusedCell();
    if (NotifyParent(RN_KEYDOWN(cell, key)) || !self || ActOnCell(cell, key)) return;
    if (key.held.control && key.code == 'C') return CopySelection();
    if (key.held.control && key.code == 'A' && options_.selectsMany && GetRowCount() > 0) {
        anchorRow_ = 0;
        return Select(GetRowCount() - 1, {.shift = true});
    }
    MoveFocus(key);
}

bool CXTPReportControl::ActOnCell(const ReportCell& cell, Key key)
{
    if (key.held.control) return ActOnColumn(key);
    // No key acts on a row that the user cannot see to be the one.
    if (!painter_->showsSelection || !HasReadRefusal(cell)) return false;
    // The focused row is scrolled out of view. These keys bring it back instead of acting on it,
    // and as MoveFocus has no case for them, returning false does nothing more.
    if (cell.row >= 0 && GetRowRect(cell.row).IsEmpty()) {
        if (key.code == VK_SPACE || key.code == VK_RETURN || key.code == VK_APPS) EnsureVisible(cell.row);
        return false;
    }
    if (cell.item) GetMetrics(cell);
    const bool reacts = cell.item && cell.item->ReactsToUser(cell);
    if (reacts && cell.item->OnKeyDown(cell, key)) return true;
    // The item above may use repeats. A held Space or Enter must not click again and again, while
    // a held arrow goes on to MoveFocus.
    if (key.isRepeated) return false;
    if (key.code == VK_APPS) {
        const CRect place = cell.row < 0 ? GetReportRect() : Intersect(cell.rect, GetReportRect());
        return SendMessage(GetSafeHwnd(), WM_CONTEXTMENU(ClientToScreen(place.TopLeft()))), true;
    }
    if (cell.row < 0) return false;
    switch (key.code) {
    case VK_SPACE:
        if (GetRowRecord(cell.row)) Click(cell);
        else Expand(cell.row, !*IsExpanded(cell.row));
        break;
    case VK_RETURN: Notify(RN_DBLCLK, cell); break;
    default: return false;
    }
    return true;
}

bool CXTPReportControl::ActOnColumn(Key key)
{
    const int place = FindPlace(focusedItem_);
    if (place < 0) return false;
    const ColumnPtr column = places_[place].column;
    if (key.code == VK_UP && key.isRepeated) return true;
    if (key.code == VK_UP) Click({.control = this, .column = column, .rect = GetColumnRect(focusedItem_)});
    else if (key.code != VK_LEFT && key.code != VK_RIGHT) return false;
    else if (column->isSizable)
        SetColumnWidth(*column, column->width + (key.code == VK_LEFT ? -kWidthStep : kWidthStep));
    return true;
}

void CXTPReportControl::MoveFocus(Key key)
{
    const int page = std::max(1, GetPageRowCount() - 1);
    // Without a focus the arrows start beside the gap: with lastFocused_ at 4, Down lands on 4 and
    // Up on 3.
    int row = focusedRow_ >= 0 ? focusedRow_ : key.code == VK_DOWN ? lastFocused_ - 1 : lastFocused_;
    switch (key.code) {
    case VK_LEFT: return FocusColumn(-1);
    case VK_RIGHT: return FocusColumn(1);
    case VK_UP: --row; break;
    case VK_DOWN: ++row; break;
    case VK_PRIOR: row -= page; break;
    case VK_NEXT: row += page; break;
    case VK_HOME: row = 0; break;
    case VK_END: row = GetRowCount(); break;
    default: return;
    }
    if (GetRowCount() == 0) return;
    row = std::clamp(row, 0, GetRowCount() - 1);
    // lastFocused_ is set so that the same arrow, pressed again, reaches the row missed now: on
    // the way to row 5, Up stores 6 and Down stores 5.
    if (!HasNeighbourBeenSeen(row)) return SelectClicked(key.code == VK_UP ? row + 1 : row, {}, false);
    // EnsureVisible does nothing for pinned rows, so the nearest scrolling row is asked for. With
    // two rows pinned at the top, Home selects row 0 and scrolls to row 2.
    EnsureVisible(std::max(pinnedFirst_, std::min(row, GetEndOfScrolling() - 1)));
    Select(row, {.shift = key.held.shift});
}

void CXTPReportControl::OnChar(const CString& text)
{
    const ReportCell cell = GetFocusedCell();
    // The cast keeps bytes above 127, as in UTF-8 letters, from counting as negative and being
    // dropped. The text must not be empty.
    if (static_cast<unsigned char>(text.front()) <= ' ' || text == "\x7F") return;
    if (cell.row >= 0 && GetRowRect(cell.row).IsEmpty()) return EnsureVisible(cell.row);
    const bool isSign = text == "+" || text == "-";
    if (isSign && IsExpanded(cell.row).has_value()) return Expand(cell.row, text == "+");
    if (isSign && cell.item && cell.item->ReactsToUser(cell) && cell.item->Spin(cell, text == "+" ? 1 : -1)) return;
    if (!IsEditing()) EditItem(cell);
    edit_.ReplaceSel(text);
}

void CXTPReportControl::CopySelection()
{
    std::vector<CString> lines;
    // The set is sorted, so the lines follow the rows downwards, in whatever order they were
    // selected. Hidden columns have no place and are left out.
    for (const int row : selected_) {
        std::vector<CString> texts;
        for (const Place& place : places_)
            texts.push_back(GetCellText(row, place.column->itemIndex));
        lines.push_back(Join(texts, "\t"));
    }
    if (!lines.empty()) SetClipboard({.text = Join(lines, "\n")});
}
