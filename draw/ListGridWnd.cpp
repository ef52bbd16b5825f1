/*
 * Lays out, draws and mouse-drives the columns and rows of a table. Changes of columns or size run
 * through Relayout, which settles how many columns stay and has Layout turn widths into spans_;
 * drawing, hit tests and invalidation read those spans. Columns leave sight in one of two ways: by
 * scrolling, with firstScrolled_ and hidden_, or, once FitColumns has given widths, by pages that
 * switch isShown. A drag lives in pressed_ or resized_ from button down until OnCaptureLost clears
 * it, and its outcome goes to the parent as a message.
 */
#include "draw/ListGridWnd.h"

#include "draw/ColorSet.h"
#include "draw/Marks.h"
#include "resources/commands/Panes.h"
#include "ui/DC.h"

#include <numeric>

namespace
{
constexpr int kCellMargin = 1;   // above and below a row's text
constexpr int kHeaderMargin = 3; // around a title
constexpr int kBorderReach = 2;  // so near to a border the mouse takes hold of it
constexpr int kPartToLeave = 3;  // at most a third of its width, by a last column that stays, to the one it would cut
} // namespace

CListGridWnd::CListGridWnd(const CColorSet& colors) : colors_(colors)
{
    On(cmd::ShiftColumnsLeft, [this] { ScrollColumns(Page::Left); });
    On(cmd::ShiftColumnsRight, [this] { ScrollColumns(Page::Right); });
}

CListGridWnd::~CListGridWnd() = default;

bool CListGridWnd::Create(CWnd& parent, const CRect& rect, int id)
{
    return CWnd::Create(
        {.parent = &parent, .id = id, .rect = rect, .style = WS_CHILD | WS_VISIBLE, .doubleClicks = true});
}

bool CListGridWnd::AddColumn(const GridColumn& column)
{
    if (GetColumnCount() == kMaxColumns) return false;
    columns_.push_back(column);
    Relayout();
    return true;
}

void CListGridWnd::ClearColumns()
{
    // This comes first because OnCaptureLost asks for the rectangle of the pressed title, and
    // columns_ and spans_ must still match then.
    ReleaseCapture(); // what he drags is gone
    columns_.clear();
    fit_ = {};
    columnPage_ = 0;
    sortColumn_ = -1;
    SetFirstScrollColumn(fixedCount_);
}

bool CListGridWnd::SetColumnWidth(int column, int width)
{
    if (!IsColumn(column)) return false;
    columns_[column].width = std::max(width, kMinWidth);
    Relayout();
    return true;
}

bool CListGridWnd::SetColumnTitle(int column, const CString& title)
{
    if (!IsColumn(column)) return false;
    columns_[column].title = title;
    InvalidatePlace(GetHeaderCellRect(column));
    return true;
}

bool CListGridWnd::MoveColumn(int column, int to)
{
    if (!IsColumn(column) || !IsColumn(to) || (column < fixedCount_) != (to < fixedCount_)) return false;
    const auto begin = columns_.begin();
    if (column < to) std::rotate(begin + column, begin + column + 1, begin + to + 1);
    else std::rotate(begin + to, begin + column, begin + column + 1);

    // The mark follows its column. Moving 2 to 5 shifts 3, 4 and 5 down by one, so a mark on 4
    // goes to 3; moving 5 to 2 shifts 2, 3 and 4 up, and it goes to 5.
    if (sortColumn_ == column) sortColumn_ = to;
    else if (column < sortColumn_ && sortColumn_ <= to) --sortColumn_;
    else if (to <= sortColumn_ && sortColumn_ < column) ++sortColumn_;
    Relayout();
    return true;
}

void CListGridWnd::SetFixedColumnCount(int count)
{
    usualFixedCount_ = std::max(count, 0);
    // fixedCount_ must be settled for the new wish before the next line scrolls back to it.
    MakeRoomForNumbers();
    SetFirstScrollColumn(fixedCount_);
}

// Each can be read whole beside what stays: with large letters that is the first column alone, if need be without its
// end. Half of it stays, and no less than two letters.
void CListGridWnd::MakeRoomForNumbers()
{
    constexpr int kLeastPart = 2, kLeastLetters = 2;
    const int room = GetClientRect().right;
    int staying = 0, widest = 0;
    // GetWidth takes cutOff_ off the first column, so a value from the former size would falsify
    // the sums below.
    cutOff_ = 0;
    for (int column = 0; column < GetColumnCount(); ++column) {
        if (column < usualFixedCount_) staying += GetWidth(column);
        else if (columns_[column].isNumber) widest = std::max(widest, GetWidth(column));
    }
    const bool hasRoom = widest == 0 || staying + widest <= room;
    fixedCount_ = hasRoom ? usualFixedCount_ : std::min(usualFixedCount_, 1);
    if (hasRoom || fixedCount_ == 0) return;
    const int first = GetWidth(0), least = std::max(first / kLeastPart, kLeastLetters * GetTextHeight());
    // With 200 pixels of room, a first column of 100, a widest number of 150 and letters 16 high,
    // least is 50 and the excess is 50: the first column shrinks to 50 and the number fits
    // exactly. A larger excess would still leave those 50.
    cutOff_ = std::clamp(first + widest - room, 0, std::max(first - least, 0));
}

int CListGridWnd::GetWidth(int column) const
{
    return columns_[column].isShown ? columns_[column].width - (column == 0 ? cutOff_ : 0) : 0;
}

void CListGridWnd::SetLastColumnStays(bool stays)
{
    lastStays_ = stays;
    Relayout();
}

// Zero means that the last column scrolls like the others: when everything fits, or when the fixed
// ones leave no space beside it. The result depends on firstScrolled_ and hidden_, so it changes
// with scrolling and must be asked for again afterwards.
int CListGridWnd::GetStayingWidth() const
{
    if (!lastStays_ || GetColumnCount() <= fixedCount_) return 0;
    int fixed = 0, all = 0;
    for (int column = 0; column < GetColumnCount(); ++column) {
        all += GetWidth(column);
        if (column < fixedCount_) fixed = all;
    }
    const int last = GetWidth(GetColumnCount() - 1), room = GetClientRect().right - last;
    if (all <= room + last || fixed >= room) return 0;
    int column = firstScrolled_, end = fixed - hidden_; // of those that are whole
    for (; column < GetColumnCount() - 1 && end + GetWidth(column) <= room; ++column)
        end += GetWidth(column);
    if (column == GetColumnCount() - 1) return last;
    const int missing = end + GetWidth(column) - room;
    // Take a window of 400, a last column of 90, 100 fixed and three scrolling columns between. If
    // those are 80 wide, the third lacks 30, a third of 90, and the last one shrinks to 60. If
    // they are 90 wide, it lacks 60; the last one then widens to 120 and begins where the second
    // ends.
    if (missing <= last / kPartToLeave) return last - missing;
    return column > firstScrolled_ ? room + last - end : last; // a strip of the next one tells nothing
}

int CListGridWnd::GetLastScrollColumn() const { return GetColumnCount() - (GetStayingWidth() > 0 ? 2 : 1); }

void CListGridWnd::SetFirstScrollColumn(int column)
{
    // The lower bound wins: without columns the result is fixedCount_, which lies past the end,
    // and loops that start there do nothing.
    firstScrolled_ = std::max(std::min(column, GetColumnCount() - 1), fixedCount_);
    hidden_ = 0;
    isHis_ = firstScrolled_ > fixedCount_;
    Relayout();
}

void CListGridWnd::FitColumns(ColumnFit fit)
{
    fit_ = std::move(fit);
    ShowColumnPage();
}

// The first page has what matters most, the others what is left. None has the leading column alone: a number is whole,
// if need be beside a part of it.
void CListGridWnd::ShowColumnPage()
{
    // fit_.widths needs an entry for every column, since the last loop here reads it up to
    // GetColumnCount(); leading and the entries of yielding index it too.
    std::vector<int> widths = fit_.widths, waiting;
    const auto getSum = [&widths] { return std::accumulate(widths.begin(), widths.end(), 0); };
    const auto countShown = [&widths] { return static_cast<int>(widths.size() - std::ranges::count(widths, 0)); };
    // Columns give way in the order of yielding until the rest fits or two are left. Those already
    // at 0 are unwanted and do not wait for a page.
    for (const int column : fit_.yielding) {
        if (getSum() <= fit_.room || countShown() == 2) break;
        if (std::exchange(widths[column], 0) > 0) waiting.push_back(column);
    }
    std::ranges::sort(waiting);
    int page = 0;
    // Pages are dealt out again from the first on each call. With room for 300, a leading column
    // of 100 and 80, 90, 70 and 120 waiting, page 1 takes 80 and 90, page 2 takes 70 and 120. The
    // do loop takes one column even if it is too wide, so that waiting shrinks and the loop ends.
    for (; page < columnPage_ && !waiting.empty(); ++page) {
        std::ranges::fill(widths, 0);
        widths[fit_.leading] = fit_.widths[fit_.leading];
        auto next = waiting.begin();
        do
            widths[*next] = fit_.widths[*next];
        while (++next != waiting.end() && getSum() + fit_.widths[*next] <= fit_.room);
        waiting.erase(waiting.begin(), next);
    }
    // A page number beyond the last page falls back to the last one, as when the room has grown
    // since.
    columnPage_ = page;
    hasNextPage_ = !waiting.empty();

    int spare = fit_.room - getSum();
    if (spare < 0 && widths[fit_.leading] > 0) widths[fit_.leading] = std::max(widths[fit_.leading] + spare, kMinWidth);
    int left = countShown();
    for (int column = 0; column < GetColumnCount(); ++column) {
        columns_[column].isShown = widths[column] > 0;
        columns_[column].width = fit_.widths[column];
        if (!columns_[column].isShown) continue;
        // Dividing what is left by the columns that are left loses no pixel to rounding: 10 spare
        // pixels among three columns become 3, 3 and 4.
        const int share = fit_.sharesRoom && spare > 0 ? spare / left : 0;
        columns_[column].width = widths[column] + share;
        spare -= share;
        --left;
    }
    Relayout();
}

// To the right, the first column that is not whole yet ends at the right edge, whatever that hides at the left.
bool CListGridWnd::ScrollColumns(Page page)
{
    if (!fit_.widths.empty()) {
        if (page == Page::Left ? columnPage_ == 0 : !hasNextPage_) return false;
        columnPage_ += page == Page::Left ? -1 : 1;
        ShowColumnPage();
        return true;
    }
    if (page == Page::Left) {
        if (!IsShifted()) return false;
        // A partly covered column is first uncovered; the next call steps to the one before it.
        // IsShifted above makes sure that there is one.
        if (std::exchange(hidden_, 0) == 0) --firstScrolled_;
        isHis_ = true;
        Relayout();
        return true;
    }

    const int room = GetClientRect().right - GetStayingWidth() - scrollStart_, end = GetLastScrollColumn();
    if (firstScrolled_ > end) return false;
    int last = firstScrolled_, width = GetWidth(last) - hidden_;
    // Looks for the first column that does not end within the room. The first scrolled one is
    // passed over even if it is too wide, or a call could never get beyond it.
    while (width <= room || last == firstScrolled_) {
        if (++last > end) return false;
        width += GetWidth(last);
    }
    int first = last;
    // Fills the room backwards from that column. With a room of 200 and columns A, B and C of 90,
    // C is the one: C, B and A make 270, so A stays first with 70 hidden, and C ends at the right
    // edge.
    for (width = GetWidth(last); width < room && first > firstScrolled_;)
        width += GetWidth(--first);
    firstScrolled_ = first;
    hidden_ = std::max(width - room, 0);
    if (first == last) hidden_ = 0; // alone it is too wide: its beginning is shown
    // Without this, Relayout would set hidden_ back to 0 and might move the columns again by
    // BringNumberIntoSight.
    isHis_ = true;
    Relayout();
    return true;
}

void CListGridWnd::ShowHeader(bool isShown)
{
    hasHeader_ = isShown;
    Invalidate();
}

void CListGridWnd::SetSortMark(int column, SortOrder order)
{
    sortColumn_ = column;
    sortOrder_ = order;
    InvalidateHeader();
}

void CListGridWnd::SetCursorRow(int row)
{
    if (row == cursorRow_) return;
    InvalidateRow(std::exchange(cursorRow_, row));
    InvalidateRow(cursorRow_);
}

void CListGridWnd::Layout()
{
    // GetStayingWidth reads hidden_ and firstScrolled_, so both must be set before Layout runs.
    const int edge = GetClientRect().right, right = edge - GetStayingWidth(), last = GetLastScrollColumn();
    spans_.assign(columns_.size(), {});
    const auto place = [&](int column, int left, int begin) {
        const int end = left + GetWidth(column);
        const bool isCut = left < begin || end > right, isFirst = column == firstScrolled_ && hidden_ == 0;
        const bool isStrip = std::min(end, right) - std::max(left, begin) < 2 * GetTextHeight(); // not two letters
        // A cut column keeps its place but gets no span. With 16 pixel letters, a text column of
        // which 20 pixels show is left out, and so is a number with 100 of its 120. The first
        // scrolled column is exempt while its beginning shows, so that one too wide for the room
        // can still be seen.
        if (isCut && !isFirst && (isStrip || columns_[column].isNumber)) return end;
        // A column that the fixed ones cover in part still counts as whole: the flag speaks of the
        // right border, by which it is resized.
        if (left < right && end > left) spans_[column] = {std::max(left, begin), std::min(end, right), end <= right};
        return end;
    };
    int x = 0;
    for (int column = 0; column < std::min(fixedCount_, GetColumnCount()); ++column)
        x = place(column, x, 0);
    scrollStart_ = std::min(x, right);
    x -= hidden_;
    for (int column = firstScrolled_; column <= last; ++column)
        x = place(column, x, scrollStart_);
    if (right < edge) spans_.back() = {right, edge, true};
}

void CListGridWnd::Relayout()
{
    const int before = fixedCount_;
    MakeRoomForNumbers();
    // Compares with the former count too. If the fixed columns drop from 3 to 1 while
    // firstScrolled_ is 3, it must go to 1, or columns 1 and 2 would be neither fixed nor scrolled
    // to.
    if (firstScrolled_ <= std::max(before, fixedCount_)) firstScrolled_ = fixedCount_; // nothing is shifted
    // Goes before Layout, which would otherwise use the shift that BringNumberIntoSight worked out
    // for the former size.
    if (!isHis_) hidden_ = 0;
    Layout();
    if (!isHis_) BringNumberIntoSight();
    Invalidate();
}

// Names alone tell nothing: where none is whole, the first one ends at the right edge.
void CListGridWnd::BringNumberIntoSight()
{
    int first = -1, end = 0;
    for (int column = 0; column < GetColumnCount(); ++column) {
        const bool isNumber = columns_[column].isNumber && GetWidth(column) > 0;
        if (isNumber && spans_[column].isWhole) return;
        if (first < 0) end += GetWidth(column);
        if (first < 0 && isNumber) first = column;
    }
    // Takes the full width of the last column, not the one it has just now, which may change with
    // hidden_.
    const int right = GetClientRect().right - (GetStayingWidth() > 0 ? GetWidth(GetColumnCount() - 1) : 0);
    // Also leaves here if there is no number column at all, as first is then -1. A number too wide
    // for the space beside the fixed columns is left to Layout.
    if (first < fixedCount_ || scrollStart_ + GetWidth(first) > right) return;
    // With 60 fixed, a name of 200, a number of 80 and a right edge of 300, end is 340 and 40 are
    // hidden: the number lies from 220 to 300.
    hidden_ = end - right;
    Layout();
}

int CListGridWnd::GetTextHeight() const { return GetTextMetrics(GetFont()).height; }
int CListGridWnd::GetHeaderHeight() const { return hasHeader_ ? GetTextHeight() + 2 * kHeaderMargin : 0; }
int CListGridWnd::GetRowHeight() const { return GetTextHeight() + 2 * kCellMargin + 1; }

int CListGridWnd::GetVisibleRowCount() const
{
    // Rows count only if they fit whole. The added pixel admits a last row that lacks just one:
    // with rows of 19, a space of 189 gives 10 rows instead of 9.
    const int room = GetClientRect().bottom - GetHeaderHeight() + (colors_.IsMainFrameStyle2() ? 1 : 0);
    return std::max(room / GetRowHeight(), 0);
}

CRect CListGridWnd::GetRowRect(int row) const
{
    if (row < 0 || row >= GetVisibleRowCount()) return {};
    const int top = GetHeaderHeight() + row * GetRowHeight();
    return {0, top, GetClientRect().right, top + GetRowHeight()};
}

CRect CListGridWnd::GetCellRect(int row, int column) const
{
    const CRect line = GetRowRect(row);
    if (line.IsEmpty() || !IsColumn(column) || spans_[column].IsEmpty()) return {};
    return {spans_[column].left, line.top, spans_[column].right, line.bottom};
}

CRect CListGridWnd::GetHeaderCellRect(int column) const
{
    if (!IsColumn(column) || spans_[column].IsEmpty()) return {};
    return {spans_[column].left, 0, spans_[column].right, GetHeaderHeight()};
}

CListGridWnd::Place CListGridWnd::HitTestCell(CPoint at) const
{
    // The header is told apart first, because the division rounds toward zero and would turn
    // places a little above the rows into row 0.
    const int row = at.y < GetHeaderHeight() ? -1 : (at.y - GetHeaderHeight()) / GetRowHeight();
    for (int column = 0; column < GetColumnCount(); ++column) {
        if (GetCellRect(row, column).Contains(at)) return {row, column};
    }
    // Beside the columns the row is dropped as well, so a click there reaches the parent as -1,
    // even at the height of a row.
    return {};
}

int CListGridWnd::HitTestHeader(CPoint at) const
{
    for (int column = 0; column < GetColumnCount(); ++column) {
        if (GetHeaderCellRect(column).Contains(at)) return column;
    }
    return -1;
}

int CListGridWnd::HitTestColumnBorder(CPoint at) const
{
    if (at.y < 0 || at.y >= GetHeaderHeight()) return -1;
    // A border at 100 is taken from 99 to 101. With borders closer together than that, the
    // leftmost column wins.
    const auto span = std::ranges::find_if(spans_, [&](const Span& each) {
        return !each.IsEmpty() && each.isWhole && std::abs(at.x - each.right) < kBorderReach;
    });
    if (span != spans_.end()) return static_cast<int>(span - spans_.begin());
    // The column that the right edge cuts is taken by that edge.
    const int edge = GetClientRect().right;
    if (at.x < edge - kBorderReach || at.x >= edge) return -1;
    const auto cut = std::ranges::find_if(
        spans_, [&](const Span& each) { return !each.IsEmpty() && !each.isWhole && each.right >= edge; });
    return cut == spans_.end() ? -1 : static_cast<int>(cut - spans_.begin());
}

COLORREF CListGridWnd::GetTitleColor(int) const { return colors_.GetColor(color::HeaderText); }
COLORREF CListGridWnd::GetSortMarkColor() const { return colors_.GetColor(color::HeaderText); }

void CListGridWnd::SetHovered(Place place)
{
    if (place == hovered_) return;
    const Place former = std::exchange(hovered_, place);
    InvalidateCell(former.row, former.column);
    InvalidateCell(hovered_.row, hovered_.column);
}

void CListGridWnd::InvalidateColumn(int column)
{
    const CRect header = GetHeaderCellRect(column);
    if (IsColumn(column) && !spans_[column].IsEmpty()) {
        InvalidatePlace({spans_[column].left, header.top, spans_[column].right, GetClientRect().bottom});
    }
}

void CListGridWnd::InvalidateHeader() { InvalidatePlace({0, 0, GetClientRect().right, GetHeaderHeight()}); }

void CListGridWnd::InvalidatePlace(const CRect& place)
{
    // Places out of sight are empty rectangles, so callers may pass rows and columns without
    // checking that they are visible.
    if (!place.IsEmpty()) InvalidateRect(place);
}

// The number of fixed columns and the cut depend on the width. Pages from FitColumns keep the room
// they were given until it is called again.
void CListGridWnd::OnSize(CSize) { Relayout(); }

// Cells that changed lie far apart, and nothing between them is drawn.
void CListGridWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CDCFontSelector font(dc, GetFont());
    // Has to cover the whole clip box, since OnEraseBkgnd does nothing.
    DrawBackground(dc, dc.GetClipBox());
    for (int column = 0; column < GetColumnCount(); ++column) {
        const CRect cell = GetHeaderCellRect(column);
        if (dc.RectVisible(cell)) DrawHeaderCell(dc, column, cell);
    }
    for (int row = 0; row < GetVisibleRowCount(); ++row) {
        if (!dc.RectVisible(GetRowRect(row))) continue;
        for (int column = 0; column < GetColumnCount(); ++column) {
            const CRect cell = GetCellRect(row, column);
            if (dc.RectVisible(cell)) DrawCell(dc, row, column, cell);
        }
    }
}

void CListGridWnd::DrawBackground(CDC& dc, const CRect& clip)
{
    dc.FillSolidRect(clip, colors_.GetColor(color::Ground));
    const CRect header{0, 0, GetClientRect().right, GetHeaderHeight()};
    dc.FillSolidRect(Intersect(clip, header), colors_.GetColor(color::HeaderGround));
}

int CListGridWnd::MeasureHeaderCell(int titleWidth) const
{
    // The counterpart of DrawHeaderCell: two margins at the sides, one between title and mark, and
    // a mark half as wide as the letters are high. A title of 40 with letters of 16 needs 57.
    return titleWidth + GetTextHeight() / 2 + 3 * kHeaderMargin;
}

void CListGridWnd::DrawHeaderCell(CDC& dc, int column, const CRect& cell)
{
    const bool isPressed = column == pressed_;
    if (isPressed) dc.FillSolidRect(cell, colors_.GetColor(color::HeaderPressed));
    dc.FillSolidRect({cell.right - 1, cell.top + kHeaderMargin, cell.right, cell.bottom - kHeaderMargin},
                     colors_.GetColor(color::GridLine));

    CRect room = cell.Inflate(-kHeaderMargin, 0);
    if (column == sortColumn_) {
        const int width = GetTextHeight() / 2;
        DrawTriangle(dc,
                     {room.right - width, cell.top, room.right, cell.bottom},
                     sortOrder_ == SortOrder::Ascending ? Direction::Up : Direction::Down,
                     GetSortMarkColor());
        room.right -= width + kHeaderMargin;
    }
    const CBkMode transparent(dc, TRANSPARENT);
    const CColorText text(dc, GetTitleColor(column));
    const unsigned side = columns_[column].isText ? DT_LEFT : DT_RIGHT;
    dc.DrawText(columns_[column].title, room, side | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

// The line is drawn by inversion: drawing it once more takes it away.
void CListGridWnd::DrawTrackLine(std::optional<int> x)
{
    CClientDC dc(*this);
    const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, RGB(255, 255, 255)});
    const CROP2 invert(dc, R2_XORPEN);
    // The former line is drawn first and so vanishes, then the new one appears. Whatever paints
    // over the line in between would make the next inversion leave a trace, hence LGN_RESIZETRACK
    // to the parent.
    for (const std::optional<int> line : {std::exchange(trackX_, x), x}) {
        if (!line) continue;
        dc.MoveTo({*line, 0});
        dc.LineTo({*line, GetClientRect().bottom});
    }
}

void CListGridWnd::OnMouseMove(Keys keys, CPoint at)
{
    if (resized_ >= 0 && keys.leftButton) DrawTrackLine(std::max(at.x, spans_[resized_].left + kMinWidth));
}

void CListGridWnd::OnLButtonDown(Keys, CPoint at)
{
    // Borders are tested before titles, because they lie within the titles' rectangles and would
    // otherwise not be reached.
    if (const int border = HitTestColumnBorder(at); border >= 0 && isResizable_) {
        SetCapture();
        resized_ = border;
        NotifyParent(LGN_RESIZETRACK(true));
    } else if (const int column = HitTestHeader(at); column >= 0) {
        SetCapture();
        pressed_ = column;
        InvalidatePlace(GetHeaderCellRect(column));
    } else {
        NotifyParent(LGN_CELLCLICK(HitTestCell(at).row));
    }
}

void CListGridWnd::OnLButtonUp(Keys, CPoint at)
{
    if (resized_ >= 0) return EndResize(at.x);
    // Kept before the release, since OnCaptureLost sets pressed_ to -1.
    const int column = pressed_;
    ReleaseCapture();
    if (column < 0) return;
    const int to = HitTestHeader(at);
    if (to == column) NotifyParent(LGN_HEADERCLICK(column));
    else if (to >= 0) NotifyParent(LGN_COLUMNDRAGGED(column, to));
}

void CListGridWnd::EndResize(int x)
{
    const int column = resized_, least = spans_[column].left + kMinWidth;
    // The span of the first scrolled column begins at the fixed ones, not at its own left edge.
    // With a span from 100, 30 hidden and the button released at 180, the width is 180 - 70 = 110.
    const int left = spans_[column].left - (column == firstScrolled_ ? hidden_ : 0);
    int width = std::max(x, least) - left;
    // A first column of 100 that shows 50 and is dragged to 60 becomes 110. Dragged to 40 it
    // becomes 40, as the hidden part is then given up.
    if (column == 0 && x > spans_[column].right) width += cutOff_; // wider than the part that he sees
    // Read before the release, which takes the line away. Without a line the mouse did not move,
    // and a mere click on a border reports no width.
    const bool wasMoved = trackX_.has_value();
    ReleaseCapture();
    if (wasMoved) NotifyParent(LGN_COLUMNRESIZED(column, width));
}

void CListGridWnd::OnLButtonDblClk(Keys, CPoint at)
{
    if (const int border = HitTestColumnBorder(at); border >= 0) NotifyParent(LGN_BORDERDBLCLK(border));
}

bool CListGridWnd::OnSetCursor(CPoint at)
{
    SetCursor(isResizable_ && HitTestColumnBorder(at) >= 0 ? Cursor::SizeWidth : Cursor::Arrow);
    return true;
}

// What the line shows holds, as if the button had been released there.
void CListGridWnd::OnCancelMode()
{
    // Without a line the 0 has no effect, because EndResize then reports nothing.
    if (resized_ >= 0) EndResize(trackX_.value_or(0));
    else ReleaseCapture();
}

// However a drag ends, the parent learns of it: it draws nothing meanwhile.
void CListGridWnd::OnCaptureLost()
{
    // The line goes before the parent hears of the end, since from then on it may draw again.
    if (trackX_) DrawTrackLine({});
    if (const int column = std::exchange(pressed_, -1); column >= 0) InvalidatePlace(GetHeaderCellRect(column));
    if (std::exchange(resized_, -1) >= 0) NotifyParent(LGN_RESIZETRACK(false));
}

void CListGridWnd::OnKeyDown(Key key)
{
    if (!ShiftColumnsByKey(*this, key)) CWnd::OnKeyDown(key);
}

bool ShiftColumnsByKey(CWnd& target, const Key& key)
{
    // True says that the key was used, even if there was no further column to show.
    if (!key.held.control || (key.code != VK_LEFT && key.code != VK_RIGHT)) return false;
    target.ExecuteCommand(key.code == VK_LEFT ? cmd::ShiftColumnsLeft : cmd::ShiftColumnsRight);
    return true;
}
