/*
 * Keeps a row of panes, gives each its place from left to right, and redraws those that look
 * different from the copy taken at the last Refresh. Changes to panes go through Refresh, which
 * places them first and then compares; a new size places them too, but redraws everything. Pane 0
 * carries the messages: a timed text holds it against empty or ready messages until its timer ends
 * or another text comes. Panes with a window of their own are only placed here and draw
 * themselves.
 */
#include "ui/StatusBar.h"

#include "ui/Controls.h"
#include "ui/DC.h"
#include "ui/FrameworkTexts.h"
#include "ui/SystemColors.h"

namespace
{
constexpr int kPadding = 6;
constexpr int kGap = 3; // between a text and its picture
constexpr COLORREF kLine = RGB(200, 204, 210);

// Pictures are compared by identity, not by their pixels. The rectangle counts too, so a pane that
// was merely pushed aside is drawn again.
bool LooksSame(const StatusPane& a, const StatusPane& b)
{
    return a.text == b.text && a.isDisabled == b.isDisabled && a.rect == b.rect &&
           &a.picture.GetPicture() == &b.picture.GetPicture();
}
} // namespace

CStatusBar::CStatusBar() = default;
CStatusBar::~CStatusBar() = default;

bool CStatusBar::Create(CWnd& frame, int id) { return CWnd::Create({.parent = &frame, .id = id, .style = WS_CHILD}); }

void CStatusBar::InsertPane(StatusPane pane, std::optional<int> before)
{
    // An id that is not found also gives the end.
    const auto place = before ? std::ranges::find(panes_, *before, &StatusPane::id) : panes_.end();
    if (pane.id == 0 && pane.text.empty()) pane.text = framework::Ready;
    panes_.insert(place, std::move(pane));
    Refresh();
}

void CStatusBar::RemovePane(int id)
{
    std::erase_if(panes_, [id](const StatusPane& pane) {
        // The window goes while its pane still names it; erasing the pane alone would leave it
        // standing on the bar.
        if (pane.id == id && pane.window) pane.window->DestroyWindow();
        return pane.id == id;
    });
    Refresh();
}

// Points into the vector: inserting or removing a pane makes it invalid.
StatusPane* CStatusBar::FindPane(int id)
{
    const auto found = std::ranges::find(panes_, id, &StatusPane::id);
    return found == panes_.end() ? nullptr : &*found;
}

StatusPane* CStatusBar::FindPane(CPoint at)
{
    const auto found = std::ranges::find_if(panes_, [at](const StatusPane& pane) { return pane.rect.Contains(at); });
    return found == panes_.end() ? nullptr : &*found;
}

void CStatusBar::SetPaneText(int id, const CString& text)
{
    StatusPane* const pane = FindPane(id);
    if (!pane || pane->text == text) return;
    pane->text = text;
    Refresh();
}

void CStatusBar::SetWindowText(const CString& text)
{
    // Frames that clear their explanation do not cut a timed text short; a real explanation does.
    if (IsTimedTextShown() && (text.empty() || text == CString(framework::Ready))) return;
    // Otherwise the timer would later replace the new text with the ready one.
    timedText_.Stop();
    SetPaneText(0, text.empty() ? CString(framework::Ready) : text);
}

CString CStatusBar::GetWindowText() const
{
    const auto message = std::ranges::find(panes_, 0, &StatusPane::id);
    return message == panes_.end() ? CString() : message->text;
}

void CStatusBar::ShowTimedText(const CString& text, int milliseconds)
{
    SetPaneText(0, text);
    timedText_.StartOnce(milliseconds);
}

void CStatusBar::EndTimedText()
{
    timedText_.Stop();
    SetPaneText(0, framework::Ready);
}

CSize CStatusBar::CalcFixedLayout(bool) const
{
    // With the least height of 22, a font 15 high needs 21 and gets 22; one 18 high gets 24. The
    // width of 0 asks for none.
    return {0, std::max(minHeight_, GetTextExtent(GetFont(), " ").cy + kPadding)};
}

int CStatusBar::GetWidth(const StatusPane& pane) const
{
    // A width of 0 counts as given, too.
    if (pane.width) return *pane.width;
    const int text = GetTextExtent(GetFont(), pane.text).cx;
    const int picture = pane.picture.GetSize().cx;
    if (const auto* const control = dynamic_cast<const CControl*>(pane.window)) return control->GetBestSize().cx;
    if (pane.window) return pane.window->GetClientRect().Width();
    // A text of 40 and a picture of 16 need 40 + 16 + 3 + 12 = 71; the text alone needs 52,
    // without the gap.
    return text + picture + (text && picture ? kGap : 0) + 2 * kPadding;
}

void CStatusBar::PlacePanes()
{
    const CRect room = GetClientRect();
    int rest = room.Width();
    int stretched = 0;
    for (const StatusPane& pane : panes_) {
        if (pane.isStretched) ++stretched;
        else rest -= GetWidth(pane);
    }
    int left = room.left;
    for (StatusPane& pane : panes_) {
        // In a bar of 800 where fixed panes take 123, two stretched ones get 338 each, and the odd
        // pixel stays free at the right. If the fixed ones take more than there is, the stretched
        // ones shrink to 0, and windows in them are hidden below. The division is reached only
        // with at least one stretched pane.
        const int width = pane.isStretched ? std::max(rest / stretched, 0) : GetWidth(pane);
        // The topmost row is left to the line that OnPaint draws along the bar.
        pane.rect = {left, room.top + 1, left + width, room.bottom};
        left += width;
        if (!pane.window) continue;
        pane.window->MoveWindow(pane.rect);
        pane.window->ShowWindow(!pane.rect.IsEmpty());
    }
}

void CStatusBar::OnSize(CSize)
{
    PlacePanes();
    Invalidate();
}

void CStatusBar::Refresh()
{
    PlacePanes();
    for (std::size_t i = 0; i < panes_.size(); ++i) {
        if (i >= drawn_.size() || !LooksSame(panes_[i], drawn_[i])) InvalidateRect(panes_[i].rect);
    }
    // The place of a pane that is gone may belong to none of the others.
    if (panes_.size() < drawn_.size()) Invalidate();
    drawn_ = panes_;
}

std::optional<ToolTip> CStatusBar::OnToolHitTest(CPoint at)
{
    const StatusPane* const pane = FindPane(at);
    return pane && !pane->toolTip.empty() ? std::optional(ToolTip{pane->rect, pane->toolTip}) : std::nullopt;
}

void CStatusBar::OnPaint()
{
    CPaintDC dc(*this);
    dc.SelectObject(GetFont());
    const CRect room = GetClientRect();
    dc.FillSolidRect(room, GetSysColor(COLOR_BTNFACE));
    dc.FillSolidRect({room.left, room.top, room.right, room.top + 1}, kLine);
    dc.SetBkMode(TRANSPARENT);
    for (const StatusPane& pane : panes_) {
        if (Intersect(pane.rect, dc.GetClipBox()).IsEmpty()) continue;
        const CRect& rect = pane.rect;
        if (pane.hasBorder) dc.FillSolidRect({rect.left, rect.top + 3, rect.left + 1, rect.bottom - 3}, kLine);
        const CDCClipSelector clip(dc, rect);
        if (!pane.window) DrawPane(dc, pane, {rect.left + 1, rect.top, rect.right, rect.bottom});
    }
}

void CStatusBar::DrawPane(CDC& dc, const StatusPane& pane, const CRect& rect)
{
    const CColorText color(dc, GetSysColor(pane.isDisabled ? COLOR_GRAYTEXT : COLOR_BTNTEXT));
    // Together with the column already left to the border this makes the full padding at the left.
    // A pane of 52 leaves 41 here, enough for its text of 40.
    const CRect room = rect.Inflate(1 - kPadding, 0);
    // Without DT_NOPREFIX an ampersand in a text would become an underline.
    const CRect text = dc.DrawText(pane.text, room, DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX);
    const CSize size = pane.picture.GetSize();
    const CPoint at{pane.text.empty() ? room.left : text.right + kGap, rect.top + (rect.Height() - size.cy) / 2};
    dc.DrawBitmap(at, pane.isDisabled ? pane.picture.Greyed() : pane.picture);
}
