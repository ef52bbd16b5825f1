// How a bar places and draws what stands on it.
#include "ui/DC.h"
#include "ui/SystemColors.h"
#include "ui/inside/PlacedItem.h"

namespace
{
constexpr int kMargin = 2;   // between the bar's edge and its buttons
constexpr int kPadding = 3;  // between a button's edge and its picture
constexpr int kGap = 4;      // between a picture and its text
constexpr int kLineRoom = 7; // of a line between groups
constexpr int kGripLength = 8;
constexpr int kMenuPadding = 8; // on both sides of a caption in the menu bar

constexpr COLORREF kLine = RGB(200, 204, 210);

struct Shade {
    COLORREF fill;
    COLORREF frame;
};
constexpr Shade kHot{RGB(225, 236, 247), RGB(152, 187, 220)};
constexpr Shade kChecked{RGB(210, 227, 243), RGB(132, 172, 210)};
constexpr Shade kPressed{RGB(193, 216, 238), RGB(98, 146, 192)};

// The same size serves both directions: 60 by 24 gives 60 when asked for a horizontal bar and 24
// when asked for an upright one. Asking with the opposite direction therefore gives the extent
// across the bar.
int GetLength(CSize size, bool horizontal) { return horizontal ? size.cx : size.cy; }

CRect GetCentered(const CRect& room, CSize size)
{
    // Whole numbers round the offset: 16 in a room of 23 leaves 7, so 3 stand before it and 4
    // behind.
    const CPoint corner{room.left + (room.Width() - size.cx) / 2, room.top + (room.Height() - size.cy) / 2};
    return {corner.x, corner.y, corner.x + size.cx, corner.y + size.cy};
}

void DrawArrow(CDC& dc, CPoint center, COLORREF color)
{
    // Right and bottom edges are exclusive, so the rows are 5, 3 and 1 pixels wide and end in a
    // tip in the column of center.x.
    for (int row = 0; row < 3; ++row)
        dc.FillSolidRect({center.x - 2 + row, center.y - 1 + row, center.x + 3 - row, center.y + row}, color);
}
} // namespace

bool CToolBar::IsGone(const Placed& item, bool horizontal) const
{
    // Layout, placing and the menus all ask here, so the length that is reckoned and what is
    // placed count the same items.
    return item.isHidden || (!horizontal && (item.isOnlyHorizontal || item.window));
}

// The menu bar's pop-ups need none, but what opens the rest does.
bool CToolBar::HasArrow(const Placed& item) const { return &item == rest_.get() || (item.HasMenu() && !isMenuBar_); }

// PlaceItems starts behind this length and OnLButtonDown takes a press within it for a drag, so
// both must ask the same method.
int CToolBar::GetGripLength() const { return sides_.empty() ? 0 : kGripLength; }

// The paddings, gaps and arrow added here are what DrawContent takes away again. A change in one
// needs the same change in the other, or texts lose their room.
CSize CToolBar::Measure(const Placed& item, bool horizontal) const
{
    if (item.IsLine()) return horizontal ? CSize{kLineRoom, 0} : CSize{0, kLineRoom};
    const CSize text = GetTextExtent(GetFont(), RemoveMenuMarks(item.GetText()));
    if (item.window) {
        const CSize size = item.window->GetClientRect().Size();
        // A window 100 wide with a caption of 40 gets 100 + 40 + 8 = 148: the caption begins kGap
        // from the left, and the window is later moved to the right end.
        return {size.cx + (text.cx ? text.cx + 2 * kGap : kMargin), std::max(size.cy, text.cy)};
    }
    const CSize picture = item.ShowsPicture() ? item.picture.GetSize() : CSize{};
    const bool isBelow = texts_ == Texts::Below;
    CSize size = picture;
    if (item.ShowsText(texts_)) {
        const int gap = picture.cx ? kGap : 0;
        size = isBelow ? CSize{std::max(picture.cx, text.cx), picture.cy + text.cy}
                       : CSize{picture.cx + gap + text.cx, std::max(picture.cy, text.cy)};
    }
    const int arrow = HasArrow(item) ? kArrowWidth : 0;
    // On a tool bar with texts beside, a picture of 16 by 16 and a text of 30 by 13 without an
    // arrow come to 16 + 4 + 30 + 6 = 56 by 16 + 6 = 22.
    return {size.cx + 2 * (isMenuBar_ ? kMenuPadding : kPadding) + arrow, size.cy + 2 * kPadding};
}

CSize CToolBar::CalcFixedLayout(bool horizontal) const
{
    int length = GetGripLength() + 2 * kMargin;
    // One line of text is the least thickness, so a bar without items does not shrink to its
    // margins.
    int thickness = GetTextExtent(GetFont(), " ").cy + 2 * kPadding;
    for (const Place& item : items_) {
        if (IsGone(*item, horizontal)) continue;
        const CSize size = Measure(*item, horizontal);
        length += GetLength(size, horizontal);
        // Across the bar the thickest item counts, while along it all lengths add up.
        thickness = std::max(thickness, GetLength(size, !horizontal));
    }
    thickness += 2 * kMargin;
    return horizontal ? CSize{length, thickness} : CSize{thickness, length};
}

void CToolBar::Refresh()
{
    if (GetFrame() && GetSide() == Side::Floating) GetFrame()->FloatBar(*this, GetWindowRect().TopLeft());
    else if (GetFrame()) GetFrame()->RecalcLayout();
    // OnSize places the items too, but a layout that leaves the bar's size as it was need not
    // bring one.
    PlaceItems();
    Invalidate();
}

// In their order from the beginning; those at the far end first take their room there. When the rest does not fit, a
// button at the end opens it.
void CToolBar::PlaceItems()
{
    const bool horizontal = IsHorizontal();
    const CRect room = GetClientRect().Inflate(-kMargin, -kMargin);
    // The free room lies between first and last. Items in order push first forward, while those at
    // the end and the button for the rest pull last back.
    int first = (horizontal ? room.left : room.top) + GetGripLength();
    int last = horizontal ? room.right : room.bottom;
    const auto place = [&](Placed& item, int from, int length) {
        item.rect = horizontal ? CRect{from, room.top, from + length, room.bottom}
                               : CRect{room.left, from, room.right, from + length};
    };
    const auto getLength = [&](const Place& item) { return GetLength(Measure(*item, horizontal), horizontal); };

    std::vector<Place> shown, atEnd;
    int wanted = 0;
    // An empty rectangle means not shown. Draw, FindAt and GetMenu go by it, so each one is
    // cleared before anything is placed.
    rest_->rect = {};
    for (const Place& item : items_) {
        item->rect = {};
        if (!IsGone(*item, horizontal)) (item->isAtEnd ? atEnd : shown).push_back(item);
    }
    // Taken in reverse, so that they read in the order they were added: with last at 200 and
    // lengths of 30 and 20, the second gets 180 to 200 and the first 150 to 180.
    for (const Place& item : std::views::reverse(atEnd))
        place(*item, last -= getLength(item), getLength(item));
    for (const Place& item : shown)
        wanted += getLength(item);
    // This room must be taken before the loop below, which places buttons only up to last.
    if (wanted > last - first) place(*rest_, last -= kArrowWidth, kArrowWidth);
    // A line stands only between two others.
    Placed* line = nullptr;
    bool isFirst = true;
    for (const Place& item : shown) {
        if (item->IsLine()) {
            // Of several lines in a row only the latest waits, and it is placed together with the
            // next item that fits.
            if (!isFirst) line = item.get();
            continue;
        }
        const int length = getLength(item);
        const int lineLength = line ? kLineRoom : 0;
        // The first one without room ends the row, even if a shorter one follows, so what goes
        // into the rest menu keeps its order.
        if (first + lineLength + length > last) break;
        if (line) place(*std::exchange(line, nullptr), first, lineLength);
        place(*item, first + lineLength, length);
        first += lineLength + length;
        isFirst = false;
    }
    for (const Place& item : items_) {
        if (!item->window) continue;
        const CSize size = item->window->GetClientRect().Size();
        const CRect centered = GetCentered(item->rect, size);
        // Centred, then moved to the right end of its place: in 10 to 158 a window of 100 is first
        // at 34 to 134, then at 58 to 158, which leaves the left for the caption.
        item->window->MoveWindow(centered.Offset({item->rect.right - centered.right, 0}));
        item->window->ShowWindow(!item->rect.IsEmpty());
    }
}

void CToolBar::OnPaint()
{
    CPaintDC dc(*this);
    dc.SelectObject(GetFont());
    // The whole ground is filled here, because OnEraseBkgnd does nothing.
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE));
    dc.SetBkMode(TRANSPARENT);
    const CRect grip = GetClientRect().Inflate(-kMargin - 2, -kMargin - 3);
    // Dots of two pixels, one every four, run across the bar. Without a grip the condition fails
    // at once.
    for (int at = 0; GetGripLength() && at < (IsHorizontal() ? grip.Height() : grip.Width()); at += 4) {
        const CPoint dot = IsHorizontal() ? CPoint{grip.left, grip.top + at} : CPoint{grip.left + at, grip.top};
        dc.FillSolidRect({dot.x, dot.y, dot.x + 2, dot.y + 2}, kLine);
    }
    for (const Place& item : items_)
        Draw(dc, *item);
    // The button for the rest is not among the items, so it is drawn by itself; while all fits,
    // its rectangle is empty and Draw returns.
    Draw(dc, *rest_);
}

void CToolBar::Draw(CDC& dc, const Placed& item) const
{
    if (Intersect(item.rect, dc.GetClipBox()).IsEmpty()) return;
    if (item.IsLine()) {
        const CRect line = IsHorizontal() ? GetCentered(item.rect, {1, item.rect.Height() - 6})
                                          : GetCentered(item.rect, {item.rect.Width() - 6, 1});
        return dc.FillSolidRect(line, kLine);
    }
    const bool isHot = &item == hot_.get() && item.IsEnabled();
    // A pressed button looks so only while the mouse is on it, whereas the one whose menu is open
    // keeps the look wherever the mouse goes.
    const bool isPressed = &item == open_.get() || (&item == pressed_.get() && isHot);
    const Shade* const shade = isPressed ? &kPressed : item.face.checked ? &kChecked : isHot ? &kHot : nullptr;
    if (shade) {
        dc.FillSolidRect(item.rect, shade->fill);
        dc.FrameRect(item.rect, {shade->frame});
    }
    DrawContent(dc, item, item.rect);
}

void CToolBar::DrawContent(CDC& dc, const Placed& item, CRect rect) const
{
    const COLORREF color = GetSysColor(item.IsEnabled() || item.window ? COLOR_BTNTEXT : COLOR_GRAYTEXT);
    const CColorText textColor(dc, color);
    if (item.window) {
        rect.left += kGap;
        dc.DrawText(item.GetText(), rect, DT_SINGLELINE | DT_VCENTER);
        return;
    }
    if (HasArrow(item)) {
        // The arrow's strip is cut off first, so that picture and text are centred in what
        // remains. OnLButtonDown tests the same strip for a split button.
        rect.right -= kArrowWidth;
        DrawArrow(dc, {rect.right + kArrowWidth / 2 - 1, rect.CenterPoint().y}, color);
    }
    const CBitmap picture = !item.ShowsPicture() ? CBitmap() : item.IsEnabled() ? item.picture : item.picture.Greyed();
    const CSize size = picture.GetSize();
    if (!item.ShowsText(texts_)) return dc.DrawBitmap(GetCentered(rect, size).TopLeft(), picture);
    if (size.cx && texts_ == Texts::Below) {
        dc.DrawBitmap({rect.left + (rect.Width() - size.cx) / 2, rect.top + kPadding}, picture);
        rect.top += kPadding + size.cy;
    } else if (size.cx) {
        dc.DrawBitmap({rect.left + kPadding, rect.top + (rect.Height() - size.cy) / 2}, picture);
        rect.left += kPadding + size.cx + kGap;
        // What remains is just the text's width: of the 56 above, 3 + 16 + 4 on the left and 3 on
        // the right leave 30. Without a picture the centring alone gives the padding.
        rect.right -= kPadding;
    }
    dc.DrawText(item.GetText(), rect, DT_SINGLELINE | DT_CENTER | DT_VCENTER);
}
