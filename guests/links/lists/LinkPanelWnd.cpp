/*
 * Draws a framed title above a grid of texts and tells the parent which one was chosen. Show and a
 * change of size both lead to Layout, which settles the font, then the margin, then the scroll
 * bar, because the later measures build on the earlier ones. Painting, hit tests and repainting of
 * single items share GetItemRect, so they agree on where an item stands. Mouse and keys move the
 * current item through SetCurSel, and Choose sends its link to the parent.
 */
#include "links/lists/LinkPanelWnd.h"

#include "draw/ColorSet.h"
#include "kyGraphic/DrawFunc.h"
#include "resources/texts/Panes.h"
#include "ui/DC.h"

namespace
{
constexpr ControlId<CScrollBar> kBar{9572};
constexpr int kTitleTop = 24, kTitlePadding = 16;
constexpr int kGridEdge = 2; // above and below the rows
constexpr int kRowPadding = 20, kColumnPadding = 12;
constexpr int kTextEdge = 4;
constexpr int kBarWidth = 16;
constexpr const char* kSample = "國";
} // namespace

CLinkPanelWnd::CLinkPanelWnd(CLinkGrid::Order order) : title_(text::NothingFound), grid_(order)
{
    On(kBar, WM_VSCROLL, &CLinkPanelWnd::OnVScroll);
    // Both start at the same size, but FitFont later changes fonts_ alone, so the title keeps this
    // one.
    fonts_.SetFontSize(kFontSizes.back());
    titleFonts_.SetFontSize(kFontSizes.back());
}

CLinkPanelWnd::~CLinkPanelWnd() = default;

bool CLinkPanelWnd::Create(CWnd& parent, int id)
{
    return CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | WS_VISIBLE});
}

bool CLinkPanelWnd::OnCreate() { return bar_.Create(*this, kBar.value, 0); }

void CLinkPanelWnd::Show(const CString& title, std::vector<LinkItem> items, int columns)
{
    if (title == title_ && items == items_ && columns == grid_.GetColumnCount()) return;
    title_ = title;
    items_ = std::move(items);
    // The grid needs the new count before Layout, which asks it for rows and columns.
    grid_.Set(static_cast<int>(items_.size()), columns);
    current_ = items_.empty() ? std::nullopt : std::optional(0);
    topRow_ = 0;
    Layout();
}

void CLinkPanelWnd::SetMessage(const CString& text)
{
    message_ = text;
    Invalidate();
}

void CLinkPanelWnd::SetColors(const CColorSet& colors)
{
    colors_ = &colors;
    bar_.ColorSetChange(colors.GetKind());
    Invalidate();
}

// --- Measures

int CLinkPanelWnd::MeasureColumn() const
{
    // Valid for the size that fonts_ has now, so FitFont measures again after each change. Without
    // items only the padding remains.
    int widest = 0;
    for (const LinkItem& item : items_)
        widest = std::max(widest, fonts_.GetFont(FontKind::Text).GetTextExtent(item.text).cx);
    return widest + kColumnPadding;
}

int CLinkPanelWnd::GetRowHeight() const
{
    return fonts_.GetFont(FontKind::Text).GetTextExtent(kSample).cy + kRowPadding;
}

// At least one, even in a panel lower than a row, so that the page keys still move and the scroll
// limits stay in order.
int CLinkPanelWnd::GetRowsInView() const { return std::max(1, GetGridRect().Height() / GetRowHeight()); }

CRect CLinkPanelWnd::GetTitleRect() const
{
    constexpr int kLeastEdge = 4;
    // An empty title is measured by the sample, which keeps the frame one line high.
    const CSize title = titleFonts_.GetFont(FontKind::Text).GetTextExtent(title_.empty() ? kSample : title_);
    const CRect client = GetClientRect();
    // A title too wide for the margins gets nearly the full width: with a client of 400 and
    // margins of 80, a title of 300 exceeds 240 and the edge becomes 4.
    const int edge = client.Width() - 2 * margin_ < title.cx ? kLeastEdge : margin_;
    return {edge, kTitleTop, client.right - edge, kTitleTop + title.cy + kTitlePadding};
}

CRect CLinkPanelWnd::GetGridRect() const
{
    const CRect client = GetClientRect();
    const int right = client.right - margin_ - (hasBar_ ? kBarWidth : 0);
    return {margin_, GetTitleRect().bottom + kTitleTop + kGridEdge, right, client.bottom - kGridEdge};
}

// The largest font in which every column holds the widest text.
void CLinkPanelWnd::FitFont()
{
    constexpr int kEdges = 4;
    // Runs from the last size to the first. If none fits, the first stays set and long texts end
    // in an ellipsis. Four columns of 100 need more than 404 pixels.
    for (auto size = kFontSizes.rbegin(); size != kFontSizes.rend(); ++size) {
        fonts_.SetFontSize(*size);
        if (grid_.GetColumnCount() * MeasureColumn() + kEdges < GetClientRect().Width()) return;
    }
}

void CLinkPanelWnd::Layout()
{
    // Show may come before the window has a size; OnSize then does the layout.
    if (!GetSafeHwnd() || GetClientRect().IsEmpty()) return;
    constexpr int kLeastMargin = 2;
    FitFont();
    const int width = GetClientRect().Width(), column = MeasureColumn();
    const int spare = width - grid_.GetColumnCount() * column;
    // A width of 600 with four columns of 80 gives margins of 600 / 6 = 100, and the cells grow to
    // 100. With columns of 110 that margin is narrower than a column, so the spare 160 is halved
    // to 80 and the cells get exactly 110.
    margin_ = spare > 0 ? width / (grid_.GetColumnCount() + 2) : 0;
    if (margin_ < column) margin_ = spare / 2;
    margin_ = std::max(margin_, kLeastMargin);

    hasBar_ = false;
    hasBar_ = GetRowsInView() < grid_.GetRowCount();
    bar_.MoveWindow({width - kBarWidth, GetTitleRect().bottom + kTitleTop, width, GetClientRect().bottom});
    bar_.ShowWindow(hasBar_);
    // Brings topRow_ back into range, since another size or font may show more rows, and gives the
    // bar its new range.
    ScrollTo(topRow_);
    Invalidate();
}

CRect CLinkPanelWnd::GetItemRect(int item) const
{
    // An unknown item and one outside the rows in view both get an empty rectangle, which drawing
    // skips and the hit test never matches.
    if (item < 0 || item >= std::ssize(items_)) return {};
    const CLinkGrid::Cell cell = grid_.GetCell(item);
    const CRect grid = GetGridRect();
    const int width = grid.Width() / grid_.GetColumnCount(), height = GetRowHeight();
    const int row = cell.row - topRow_;
    if (row < 0 || row >= GetRowsInView()) return {};
    return CRect{0, 0, width, height}.Offset({grid.left + cell.column * width, grid.top + row * height});
}

// --- What it shows

void CLinkPanelWnd::OnPaint()
{
    if (!colors_) return;
    CPaintDC dc(*this);
    const COLORREF ground = colors_->GetColor(color::Ground);
    // Fills the whole client area here, because OnEraseBkgnd leaves it alone.
    dc.FillSolidRect(GetClientRect(), ground);
    dc.SetBkMode(TRANSPARENT);

    constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX;
    CDrawFunc::DrawChartBorder(dc, GetTitleRect(), colors_->GetColor(color::LinkTitleFrame));
    dc.SelectObject(titleFonts_.GetFont(FontKind::Text).GetFont());
    dc.SetTextColor(colors_->GetColor(color::LinkTitle));
    dc.DrawText(title_, GetTitleRect(), kOneLine | DT_CENTER);

    dc.SelectObject(fonts_.GetFont(FontKind::Text).GetFont());
    dc.SetTextColor(colors_->GetColor(color::LinkText));
    if (items_.empty()) dc.DrawText(message_, GetGridRect(), DT_SINGLELINE | DT_NOPREFIX);
    for (int item = 0; item < std::ssize(items_); ++item) {
        const CRect rect = GetItemRect(item);
        if (rect.IsEmpty() || !dc.RectVisible(rect)) continue;
        dc.SetTextColor(colors_->GetColor(item == current_ ? color::ChosenLinkText : color::LinkText));
        dc.DrawText(items_[item].text, rect.Inflate(-kTextEdge, -kTextEdge), kOneLine | (isCentered_ ? DT_CENTER : 0));
    }
}

void CLinkPanelWnd::ScrollTo(int row)
{
    // Ten rows with four in view can start at row 6 at most. The bar gets 9 as its last position
    // and 4 as its page, which describes the same range.
    const int last = std::max(0, grid_.GetRowCount() - GetRowsInView());
    topRow_ = std::clamp(row, 0, last);
    bar_.SetScrollInfo({.most = grid_.GetRowCount() - 1, .page = GetRowsInView(), .position = topRow_});
    Invalidate();
}

void CLinkPanelWnd::SetCurSel(std::optional<int> item)
{
    if (item == current_) return;
    // The braces evaluate from left to right: the exchange stores the new item and yields the old
    // one, so both are repainted, each in its new color.
    for (const std::optional<int> each : {std::exchange(current_, item), item})
        if (each) InvalidateRect(GetItemRect(*each));
}

// --- Mouse and keys

std::optional<int> CLinkPanelWnd::HitTest(CPoint at) const
{
    for (int item = 0; item < std::ssize(items_); ++item)
        if (GetItemRect(item).Contains(at)) return item;
    return {};
}

void CLinkPanelWnd::OnMouseMove(Keys, CPoint at)
{
    // Away from the items the current one stays, so Enter still has something to open.
    if (const std::optional<int> item = HitTest(at)) SetCurSel(item);
}

void CLinkPanelWnd::OnLButtonDown(Keys, CPoint at)
{
    SetFocus();
    const std::optional<int> item = HitTest(at);
    if (!item) return;
    // Selects before choosing, as the panel may be gone once Choose returns.
    SetCurSel(item);
    Choose(*item);
}

bool CLinkPanelWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    // Needs no limits of its own, ScrollTo clamps the row.
    ScrollTo(topRow_ - steps);
    return true;
}

void CLinkPanelWnd::OnKeyDown(Key key)
{
    if (key.code == VK_RETURN && current_) return Choose(*current_);
    const std::optional<int> item = grid_.Move(current_, key.code, GetRowsInView());
    if (!item) return;
    SetCurSel(item);
    const int row = grid_.GetCell(*item).row;
    // Scrolls just far enough to show the row. With four rows in view from row 0, row 6 needs a
    // top between 3 and 6 and gets 3; row 2 allows -1 to 2 and leaves the top at 0.
    ScrollTo(std::clamp(topRow_, row - GetRowsInView() + 1, row));
}

void CLinkPanelWnd::Choose(int item)
{
    // The copy stays valid if the parent replaces the items or destroys the panel while it handles
    // the message. Both callers do nothing more after this.
    const LinkItem chosen = items_[item]; // the panel may end now
    if (!chosen.link.empty()) NotifyParent(LLN_CHOSEN(chosen));
}
