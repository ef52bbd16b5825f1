/*
 * Draws headlines in three columns, for the mark, the time and the title, and makes links of the
 * last two. Rows of the grid count from the top of the view, so the cursor's top is added to get
 * an index into the list. The mouse sets the hovered row, which DrawCell underlines, and a click
 * goes to the parent as an index. Changes of font and size both lead to PlaceColumns, which also
 * tells the cursor how many rows fit.
 */
#include "news/list/NewsListWnd.h"

#include "draw/ColorSet.h"
#include "ui/DC.h"
#include "ui/ToolTip.h"

namespace
{
constexpr int kMinMark = 10;
constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;
constexpr const char* kMark = ">>";
} // namespace

CNewsListWnd::CNewsListWnd(const CColorSet& colors, Mark mark) : CListGridWnd(colors), mark_(mark) {}

bool CNewsListWnd::Create(CWnd& parent, int id)
{
    // The widths given here do not last: PlaceColumns sets the real ones from the font and the
    // window.
    for (int column = Chosen; column <= Title; ++column)
        AddColumn({.width = kMinWidth, .isText = true});
    SetFixedColumnCount(GetColumnCount());
    ShowHeader(false);
    SetColumnResizable(false);
    return CListGridWnd::Create(parent, {}, id);
}

void CNewsListWnd::ChooseFont(const CFontRef& font)
{
    font_ = font;
    PlaceColumns();
}

// Without this column the chosen headline has no sign before it, and a narrow margin of kMinMark
// stays in its place.
bool CNewsListWnd::HasMarkColumn() const { return mark_ == Mark::Shown && !GetColors().IsMainFrameStyle2(); }

void CNewsListWnd::PlaceColumns()
{
    const int mark = HasMarkColumn() ? font_.GetTextExtent(kMark).cx + 2 : kMinMark;
    const int time = font_.GetTextExtent("00/00 00:000").cx;
    SetColumnWidth(Chosen, mark);
    SetColumnWidth(Time, time);
    // The title gets what the other two leave, so this has to follow each change of size.
    SetColumnWidth(Title, GetClientRect().Width() - mark - time);
    cursor.SetPage(GetVisibleRowCount());
}

void CNewsListWnd::OnSize(CSize size)
{
    CListGridWnd::OnSize(size);
    PlaceColumns();
}

void CNewsListWnd::SetActive(bool isActive)
{
    isActive_ = isActive;
    Invalidate();
}

void CNewsListWnd::SetRows(std::shared_ptr<const CHeadlineRowList> rows)
{
    // Before rows_ is replaced: the cursor looks up its headlines in the former list to find them
    // in the new one.
    cursor.FollowRows(*rows_, *rows);
    rows_ = std::move(rows);
    Invalidate();
}

// Shades count from the oldest, so that a new headline changes none of them.
void CNewsListWnd::DrawCell(CDC& dc, int row, int column, const CRect& cell)
{
    const HeadlinePtr headline = GetHeadline(row);
    if (!headline) return;
    const int index = cursor.GetTop() + row;
    const bool isChosen = mark_ == Mark::Shown && index == cursor.GetSelected();
    // The first of 5 rows has 5 - 0, odd; when one comes in above, it is the second of 6 and has 6
    // - 1, odd again.
    const color::Slot shade = (rows_->GetCount() - index) % 2 == 0 ? color::EvenRow : color::OddRow;
    dc.FillSolidRect(cell, GetColors().GetColor(isChosen && isActive_ ? color::FocusedNews : shade));

    const CBkMode transparent(dc, TRANSPARENT);
    const CDCFontSelector font(dc, font_.GetFont());
    const bool isLink = row == hover_ && !(isChosen && isActive_); // which has no good color on the mark
    const CColorText ink(dc, GetColors().GetColor(isLink ? color::NewsLink : color::Text));
    if (column == Chosen) {
        if (isChosen && HasMarkColumn()) dc.DrawText(kMark, cell, DT_RIGHT | DT_SINGLELINE | DT_VCENTER);
        return;
    }
    // DrawText returns the place that the text takes up, so the line under a hovered link is as
    // long as its text.
    const CRect text = dc.DrawText(column == Time ? FormatNewsTime(*headline) : Trim(headline->title), cell, kLine);
    if (row == hover_) dc.FillSolidRect({text.left, cell.bottom - 1, text.right, cell.bottom}, dc.GetTextColor());
}

// The row whose time or title is at this point, or -1. The time counts across its whole column,
// the title only as far as its letters go: a title 240 wide in a cell that begins at 100 ends
// before 340.
int CNewsListWnd::FindLink(CPoint at) const
{
    const auto [row, column] = HitTestCell(at);
    const HeadlinePtr headline = GetHeadline(row);
    if (!headline || column < Time) return -1;
    const bool isBehind =
        column == Title && at.x >= GetCellRect(row, Title).left + font_.GetTextExtent(Trim(headline->title)).cx;
    return isBehind ? -1 : row;
}

void CNewsListWnd::SetHover(int row)
{
    if (row == hover_) return;
    // Both rows are painted anew, the former to lose its line and the new one to get it.
    InvalidateRow(std::exchange(hover_, row));
    InvalidateRow(row);
}

void CNewsListWnd::OnMouseMove(Keys, CPoint at) { SetHover(FindLink(at)); }

// Wider than FindLink: the empty space behind a title belongs to the headline too, the mark column
// does not.
HeadlinePtr CNewsListWnd::FindHeadline(CPoint at) const
{
    const auto [row, column] = HitTestCell(at);
    return column >= Time ? GetHeadline(row) : nullptr;
}

void CNewsListWnd::Click(const HeadlinePtr& headline, bool twice)
{
    // The index is looked up at the time of the click. A headline that has left the list meanwhile
    // gives -1, and nothing is sent.
    const int index = headline ? rows_->FindRow(*headline) : -1;
    if (index >= 0) NotifyParent(NLN_CLICK(index, twice));
}

std::function<void()> CNewsListWnd::MakeDoubleClick(CPoint at)
{
    // Holds the headline and not its row, so that rows coming in before the call do not turn the
    // click to another headline. The function uses this window and must not outlive it.
    return [this, headline = FindHeadline(at)] { Click(headline, true); };
}

std::optional<ToolTip> CNewsListWnd::OnToolHitTest(CPoint at)
{
    const int row = FindLink(at);
    const HeadlinePtr headline = GetHeadline(row);
    // Off the links the row is -1 and there is no tip. Over one, the tip gives the title in full,
    // which the cell may cut short.
    if (!headline) return {};
    return ToolTip{GetRowRect(row), FormatNewsTime(*headline) + " " + Trim(headline->title)};
}
