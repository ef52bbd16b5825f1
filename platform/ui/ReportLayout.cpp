// Where the rows and columns of a report stand. Drawing and the mouse both ask these places, and nothing else.
#include "core/Thread.h"
#include "ui/Pointer.h"
#include "ui/ReportControl.h"
#include "ui/Seen.h"

namespace
{
constexpr int kBarThickness = 15;
constexpr int kIndent = 14;
constexpr int kScrollStep = 24;
constexpr int kMostMeasuredRows = 500; // of a longer list, those from the view on
} // namespace

int CXTPReportControl::GetPreviewHeight(int row) const
{
    const CXTPReportRecord* const record = GetRowRecord(row);
    return record && record->hasPreview ? painter_->GetRowHeight() : 0;
}

int CXTPReportControl::GetRowHeight(int row) const { return painter_->GetRowHeight() + GetPreviewHeight(row); }

// The header gets a second line as soon as one visible column has a group caption. This is read
// from places_, so the columns must be placed before the height is asked for.
int CXTPReportControl::GetHeaderHeight() const
{
    if (!options_.showsHeader) return 0;
    const auto isGrouped = [](const Place& place) { return !place.column->groupCaption.empty(); };
    return painter_->GetHeaderHeight() * (std::ranges::any_of(places_, isGrouped) ? 2 : 1);
}

CRect CXTPReportControl::GetHeaderRect() const
{
    return {inner_.left, inner_.top, inner_.right, inner_.top + GetHeaderHeight()};
}

CRect CXTPReportControl::GetReportRect() const
{
    const int footer = options_.showsFooter ? painter_->GetHeaderHeight() : 0;
    return {inner_.left, GetHeaderRect().bottom, inner_.right, inner_.bottom - footer};
}

// The rows pinned at the top win where there are too few for both ends. With 3 rows and 2 pinned
// at either end this is max(2, 1) = 2: rows 0 and 1 stand at the top, row 2 at the bottom, and
// none appears twice.
int CXTPReportControl::GetEndOfScrolling() const
{
    return std::max(std::min(pinnedFirst_, GetRowCount()), GetRowCount() - pinnedLast_);
}

int CXTPReportControl::SumHeights(int first, int end) const
{
    int sum = 0;
    for (int row = first; row < std::min(end, GetRowCount()); ++row)
        sum += GetRowHeight(row);
    return sum;
}

int CXTPReportControl::GetScrollingHeight() const
{
    return GetReportRect().Height() - SumHeights(0, pinnedFirst_) - SumHeights(GetEndOfScrolling(), GetRowCount());
}

// The topmost row from which this one is still seen whole.
int CXTPReportControl::GetTopRowFor(int lastRow, int height) const
{
    if (lastRow < pinnedFirst_) return pinnedFirst_;
    // Goes upwards as long as a whole row still fits. With rows of 20, a height of 70 and lastRow
    // 9, 50 are left after row 9, 30 after row 8 and 10 after row 7, so the answer is 7. A row
    // higher than the view is its own top.
    int top = lastRow;
    for (height -= GetRowHeight(top); top > pinnedFirst_ && height >= GetRowHeight(top - 1);)
        height -= GetRowHeight(--top);
    return top;
}

int CXTPReportControl::GetPageRowCount() const
{
    int count = 0;
    for (int room = GetScrollingHeight(); topRow_ + count < GetEndOfScrolling(); ++count) {
        room -= GetRowHeight(topRow_ + count);
        if (room < 0) break;
    }
    return count;
}

void CXTPReportControl::RecalcLayout()
{
    const CRect all = GetClientRect().Inflate(-1, -1);
    inner_ = all;
    PlaceColumns();
    const int width = places_.empty() ? 0 : places_.back().right - places_.front().left;
    const auto getLastTop = [this] { return GetTopRowFor(GetEndOfScrolling() - 1, GetScrollingHeight()); };
    // Each bar takes room, which may call for the other one.
    for (int round = 0; options_.showsScrollBars && round < 2; ++round) {
        if (getLastTop() > pinnedFirst_) inner_.right = all.right - kBarThickness;
        if (width > inner_.Width()) inner_.bottom = all.bottom - kBarThickness;
    }
    const int lastTop = getLastTop();
    // Callers may leave topRow_ and left_ out of range; they are corrected here, before the final
    // places are made from them. lastTop is at least pinnedFirst_, as clamp requires.
    topRow_ = std::clamp(topRow_, pinnedFirst_, lastTop);
    left_ = std::clamp(left_, 0, std::max(0, width - inner_.Width()));
    PlaceColumns();
    PlaceLines();

    const int page = std::max(1, GetEndOfScrolling() - lastTop);
    // A scroll bar stops at most - page + 1. With 100 rows, none pinned and 10 to a page, lastTop
    // is 90 and most is 99, so the last position is 90 again.
    vertical_.SetScrollInfo(
        {.most = lastTop - pinnedFirst_ + page - 1, .page = page, .position = topRow_ - pinnedFirst_});
    vertical_.MoveWindow({inner_.right, all.top, inner_.right + kBarThickness, inner_.bottom});
    vertical_.ShowWindow(inner_.right < all.right);
    horizontal_.SetScrollInfo({.most = width - 1, .page = inner_.Width(), .position = left_});
    horizontal_.MoveWindow({all.left, inner_.bottom, inner_.right, inner_.bottom + kBarThickness});
    horizontal_.ShowWindow(inner_.bottom < all.bottom);
    PlaceEdit();
    refused_.rect = GetCell(refused_.row, refused_.GetItemIndex()).rect;
    RedrawControl();
}

void CXTPReportControl::PlaceColumns()
{
    places_.clear();
    int left = inner_.left - left_;
    for (const ColumnPtr& column : columns_.GetVisible()) {
        places_.push_back({column, left, left + column->width});
        left += column->width;
    }
}

int CXTPReportControl::FindPlace(int itemIndex) const
{
    const auto place = std::ranges::find(places_, itemIndex, [](const Place& each) { return each.column->itemIndex; });
    return place == places_.end() ? -1 : static_cast<int>(place - places_.begin());
}

// Three blocks follow one another from the top: the rows pinned first, the scrolling ones from
// topRow_ on, and those pinned last, for which the second block leaves room. Rows out of view get
// no line, and GetRowRect is then empty for them.
void CXTPReportControl::PlaceLines()
{
    lines_.clear();
    const CRect area = GetReportRect();
    const int end = GetEndOfScrolling();
    int top = area.top;
    const auto add = [&](int first, int last, int cutAt) {
        for (int row = first; row < last && top < cutAt; ++row) {
            // The bottom is that of the whole row, while cutAt is where it stops being seen.
            // Whoever asks what is visible must take the lesser of the two.
            lines_.push_back({row, top, top + GetRowHeight(row), cutAt});
            top = std::min(lines_.back().bottom, cutAt);
        }
    };
    add(0, std::min(pinnedFirst_, GetRowCount()), area.bottom);
    add(topRow_,
        options_.stretchesRows ? topRow_ + GetPageRowCount() : end,
        area.bottom - SumHeights(end, GetRowCount()));
    add(end, GetRowCount(), area.bottom);
    if (!options_.stretchesRows) return;

    const int count = static_cast<int>(lines_.size()), spare = area.bottom - top;
    for (int line = 0; line < count; ++line) {
        // The bottom of a line moves as far as the top of the next, so no gap opens and no pixel
        // is lost to rounding. A spare of 10 over 3 lines moves the tops by 0, 3 and 6 and the
        // bottoms by 3, 6 and 10.
        lines_[line].top += spare * line / count;
        lines_[line].bottom += spare * (line + 1) / count;
        lines_[line].cutAt = area.bottom;
    }
}

const CString* CXTPReportControl::Picture::FindName(int y) const
{
    const auto found = std::ranges::find_if(rows, [y](const NamedRow& row) { return y >= row.top && y < row.bottom; });
    return found == rows.end() ? nullptr : &found->name;
}

bool CXTPReportControl::Picture::IsOver(int longer) const
{
    // A picture that ended by the user's own scrolling is past according to WasPressedAfter, and
    // longer plays no part. For one that changed otherwise, longer is added to its end before
    // HasLookedSince is asked.
    return endedByHim ? WasPressedAfter(until) : HasLookedSince(until + longer);
}

CString CXTPReportControl::GetRowName(int row) const
{
    if (nameRow) return nameRow(row);
    const CXTPReportRecord* const record = nameRecord ? GetRowRecord(row) : nullptr;
    return record ? nameRecord(*record) : CString();
}

void CXTPReportControl::NotePicture()
{
    constexpr int kRemembered = 10'000; // milliseconds: a press may have waited for the program
    // Without a way to name rows no picture is kept, and the questions about what was seen then
    // find nothing to object to.
    if (!nameRow && !nameRecord) return;
    Picture now{.places = places_};
    for (const Line& line : lines_)
        now.rows.push_back({line.top, std::min(line.bottom, line.cutAt), GetRowName(line.row)});
    const bool hasScrolled = std::exchange(hasScrolled_, false);
    if (now.places == picture_.places && now.rows == picture_.rows) return;
    picture_.until = GetTickCount();
    picture_.endedByHim = hasScrolled;
    // Scrolling drops the older pictures, and otherwise those that ended more than ten seconds
    // before this one go. This must come before the push: the test reads picture_.until, and the
    // picture that has just ended has to stay.
    std::erase_if(former_,
                  [&](const Picture& each) { return hasScrolled || each.until + kRemembered < picture_.until; });
    former_.push_back(std::exchange(picture_, std::move(now)));
}

void CXTPReportControl::ForgetRows()
{
    // The places stay and only the names go. Once this picture is among the former ones, it
    // differs from a named row at the same height, even if that row had the same name before.
    for (NamedRow& row : picture_.rows)
        row.name.clear();
    hasScrolled_ = false;
}

bool CXTPReportControl::HasRowBeenSeen(CPoint at, int longer) const
{
    const CString* const name = picture_.FindName(at.y);
    // Assumes that NotePicture has run for the present rows. Another name at this height in a
    // picture that is not yet over means unseen; a height where no row stood before raises no
    // objection.
    return !name || std::ranges::none_of(former_, [&](const Picture& each) {
        const CString* const former = each.FindName(at.y);
        return former && *former != *name && !each.IsOver(longer);
    });
}

bool CXTPReportControl::HasNeighbourBeenSeen(int row)
{
    NotePicture();
    if (focusedRow_ < 0) return true;
    const CString marked = GetRowName(focusedRow_), next = GetRowName(row);
    return std::ranges::none_of(former_, [&](const Picture& each) {
        const auto place = std::ranges::find(each.rows, marked, &NamedRow::name) - each.rows.begin();
        // The marked row is looked up by name, and the step is taken from there. Going from row 4
        // to 5, with the marked row at index 2 of a former picture, the name at index 3 must be
        // that of row 5 now. If either was not in that picture, it does not count.
        const auto beside = place + row - focusedRow_;
        const bool wasThere = place < std::ssize(each.rows) && beside >= 0 && beside < std::ssize(each.rows);
        return wasThere && each.rows[beside].name != next && !each.IsOver(0);
    });
}

bool CXTPReportControl::HasCellBeenSeen(CPoint at)
{
    const ReportCell cell = HitTest(at);
    if (cell.item) OnBeforeDraw(cell);
    const auto wasAnother = [&](Picture& each) {
        // HitTest reads places_, so the former columns are put there for one call. The second swap
        // must follow before any return, or the layout would keep them. The rows remain those of
        // now.
        places_.swap(each.places);
        const ReportCell former = HitTest(at);
        places_.swap(each.places);
        if (!former.column || each.IsOver(0)) return false;
        return former.column != cell.column || (cell.item && cell.item->HitTest(former) != cell.item->HitTest(cell));
    };
    return HasRowBeenSeen(at) && std::ranges::none_of(former_, wasAnother);
}

CRect CXTPReportControl::GetRowRect(int row) const
{
    const auto line = std::ranges::find(lines_, row, &Line::row);
    return line == lines_.end() ? CRect{} : CRect{inner_.left, line->top, inner_.right, line->bottom};
}

CRect CXTPReportControl::GetColumnRect(int itemIndex) const
{
    const int place = FindPlace(itemIndex);
    return place < 0 ? CRect{} : CRect{places_[place].left, inner_.top, places_[place].right, GetHeaderRect().bottom};
}

// The mark that opens and closes it.
CRect CXTPReportControl::GetBranchRect(int row) const
{
    if (!IsExpanded(row).has_value()) return {};
    const CRect rect = GetRowRect(row);
    const int left = inner_.left - left_ + rows_[row].level * kIndent;
    return {left, rect.top, left + kIndent, rect.bottom - GetPreviewHeight(row)};
}

// In virtual mode all rows share one record and its items, so the item has to be prepared for this
// row, as by GetMetrics, before it is asked anything. An empty rowRect, for a row out of view,
// gives a cell without a rectangle.
ReportCell CXTPReportControl::MakeCell(int row, const Place& place, const CRect& rowRect)
{
    ReportCell cell{.control = this,
                    .row = row,
                    .record = IsVirtualMode() ? virtualRecord_ : rows_[row].record,
                    .column = place.column};
    if (cell.record) cell.item = cell.record->GetItem(place.column->itemIndex);
    if (cell.item && cell.record->IsRemoved()) cell.item->isEnabled = false;
    if (rowRect.IsEmpty()) return cell;
    const int line = painter_->showsGrid ? 1 : 0;
    cell.rect = {place.left, rowRect.top, place.right - line, rowRect.bottom - GetPreviewHeight(row) - line};
    // The addresses are compared, so a copy of the first Place would get no indent. At level 1 the
    // cell starts 28 pixels in, just right of the mark from GetBranchRect.
    if (hasBranches_ && &place == &places_.front()) cell.rect.left += (rows_[row].level + 1) * kIndent;
    return cell;
}

// A hidden column still yields its item, but no rectangle. An index that no column has, such as
// the -1 from HitTest beside the last column, yields the row and its record alone.
ReportCell CXTPReportControl::GetCell(int row, int itemIndex)
{
    if (row < 0 || row >= GetRowCount()) return {.control = this};
    if (const int place = FindPlace(itemIndex); place >= 0) return MakeCell(row, places_[place], GetRowRect(row));
    const auto hidden = std::ranges::find(columns_.GetAll(), itemIndex, &CXTPReportColumn::itemIndex);
    if (hidden != columns_.GetAll().end()) return MakeCell(row, {*hidden, 0, 0}, {});
    return {.control = this, .row = row, .record = IsVirtualMode() ? virtualRecord_ : rows_[row].record};
}

int CXTPReportControl::GetLineAt(CPoint at) const
{
    const auto line = std::ranges::find_if(
        lines_, [at](const Line& each) { return at.y >= each.top && at.y < std::min(each.bottom, each.cutAt); });
    return inner_.Contains(at) && line != lines_.end() ? line->row : -1;
}

ReportCell CXTPReportControl::HitTest(CPoint at)
{
    ReportCell cell{.control = this};
    const auto place =
        std::ranges::find_if(places_, [at](const Place& each) { return at.x >= each.left && at.x < each.right; });
    if (GetHeaderRect().Contains(at) && place != places_.end()) {
        cell.column = place->column;
        cell.rect = GetColumnRect(cell.GetItemIndex());
    } else if (const int row = GetLineAt(at); row >= 0) {
        const CXTPReportRecord* const record = GetRowRecord(row);
        if (!record || !record->IsRemoved())
            cell = GetCell(row, place == places_.end() ? -1 : place->column->itemIndex);
    }
    cell.point = at;
    return cell;
}

void CXTPReportControl::SetTopRow(int row)
{
    const int top = std::clamp(row, pinnedFirst_, GetTopRowFor(GetEndOfScrolling() - 1, GetScrollingHeight()));
    if (std::exchange(topRow_, top) != top) RecalcLayout();
}

void CXTPReportControl::EnsureVisible(int row)
{
    if (row < pinnedFirst_ || row >= GetEndOfScrolling()) return;
    // The view moves no more than needed. With ten equal rows to a page, row 15 allows a top from
    // 6 to 15: from 0 it goes to 6, from 20 to 15, and 10 stays.
    SetTopRow(std::clamp(topRow_, GetTopRowFor(row, GetScrollingHeight()), row));
}

void CXTPReportControl::ScrollTo(int topRow, int left)
{
    const WndPtr<CWnd> self(this);
    ClearRefusal();
    // Scrolling goes on even if the edit is not accepted. The handlers may end the report here,
    // hence the check before the members are written.
    CommitEdit();
    if (!self) return;
    topRow_ = topRow;
    left_ = left;
    hasScrolled_ = true;
    RecalcLayout();
    NotifyParent(RN_SCROLLED());
}

void CXTPReportControl::OnHScroll(ScrollCode code, int position)
{
    ScrollTo(topRow_, code == SB_LINEUP ? left_ - kScrollStep : code == SB_LINEDOWN ? left_ + kScrollStep : position);
}

int CXTPReportControl::MeasureColumn(const Place& place)
{
    int width = painter_->MeasureColumn(*place.column);
    width = std::max(width, painter_->MeasureColumn({0, place.column->longText, 0}));
    if (options_.showsFooter) width = std::max(width, painter_->MeasureColumn({0, place.column->footer, 0}));
    // The measured stretch starts at the view but is moved up near the end to stay full: with 2000
    // rows and topRow_ at 1800 it is 1500 to 1999.
    const int first = std::max(0, std::min(topRow_, GetRowCount() - kMostMeasuredRows));
    for (int row = first; row < std::min(GetRowCount(), first + kMostMeasuredRows); ++row) {
        // MakeCell takes left and right from place; the rectangle just must not be empty, or the
        // cell would have no width to reckon with below.
        const ReportCell cell = MakeCell(row, place, {0, 0, 1, painter_->GetRowHeight()});
        if (!cell.item) continue;
        ReportMetrics metrics = GetMetrics(cell);
        int text = painter_->MeasureCaption(metrics);
        for (const CString& other : cell.item->ListLongTexts(cell)) {
            metrics.text = other;
            text = std::max(text, painter_->MeasureCaption(metrics));
        }
        // The last three terms are what the column loses to the grid line and the indent: 29
        // pixels for the first column at level 1 with a grid.
        width = std::max(width, text + cell.item->GetExtraWidth(cell) + place.right - place.left - cell.rect.Width());
    }
    return width;
}

void CXTPReportControl::FitColumns(Fit fit, const std::vector<Yielding>& yielding)
{
    if (fit == Fit::Later) {
        // Columns do not change width under the mouse. The wish is kept in heldFit_ until later,
        // and without the mouse there it is carried out at once.
        if (!IsMouseOver(*this)) return FitColumns(Fit::Wider, yielding);
        heldFit_ = yielding;
        return AwaitRelease();
    }
    RecalcLayout();
    if (inner_.IsEmpty()) return;
    std::vector<ColumnPtr> fitted;
    // Where he works in the rows, the bar that comes with more of them moves nothing.
    int slack = options_.keepsPlaces ? GetClientRect().Inflate(-1, -1).Width() - kBarThickness : inner_.Width();
    for (const Place& place : places_) {
        if (place.column->isAutoSize) {
            fitted.push_back(place.column);
            place.column->width = std::max(MeasureColumn(place), fit == Fit::Wider ? place.column->width : 0);
        }
        slack -= place.column->width;
    }
    for (const auto& [itemIndex, leastWidth] : yielding) {
        const auto column = std::ranges::find(fitted, itemIndex, &CXTPReportColumn::itemIndex);
        if (slack >= 0 || column == fitted.end()) continue;
        // Columns give way in the order of the list, none below its least width. With 30 pixels
        // too many, a column of 100 that may shrink to 80 gives 20, and the next gives up to 10.
        const int given = std::clamp((*column)->width - leastWidth, 0, -slack);
        (*column)->width -= given;
        slack += given;
    }
    const int count = static_cast<int>(fitted.size());
    // The remainder goes to the first columns, one pixel each, so the width is used up: 10 pixels
    // over three columns are 4, 3 and 3.
    for (int index = 0; fit == Fit::Stretch && slack > 0 && index < count; ++index)
        fitted[index]->width += slack / count + (index < slack % count ? 1 : 0);
    RecalcLayout();
}
