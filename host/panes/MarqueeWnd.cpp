/*
 * Moves a strip of items to the left at every posted tick and paints it over and over to fill the
 * window. Everything is reckoned from offset_, the place in the strip that lies at the window's
 * left edge: an item at x is seen at x - offset_, and a negative offset means that the strip has
 * yet to arrive. Painting, hit testing and dragging all share it. The measured width is the period
 * after which the strip repeats, so it must be taken anew whenever items or fonts change.
 */
#include "panes/MarqueeWnd.h"

#include "draw/ColorSet.h"
#include "panes/OwnerColors.h"
#include "ui/DC.h"
#include "ui/ToolTip.h"

namespace
{
constexpr Message<void(PeriodicTick)> kTick{1027};
constexpr int kTickInterval = 20;
constexpr int kSteps[] = {4, 1, 1, 2, 1, 1, 1};
constexpr int kFewItems = 10; // so many stay, to pass again
constexpr CursorId kTickerCursor{995};

bool IsSame(const CMarqueeWnd::Hit& a, const CMarqueeWnd::Hit& b) { return a.item == b.item && a.part == b.part; }
} // namespace

// The check keeps the index within the seven entries of kSteps, which GetStep reads without
// looking.
int CMarqueeData::SetSpeed(int index) { return index >= kFast && index <= kSlow ? std::exchange(speed_, index) : -1; }

// Letters below 12 count as 12, so the step never falls to 0. At medium speed a size of 18 gives 2
// * 18 / 12 = 3 pixels; 16 gives 32 / 12, which is cut to 2.
int CMarqueeData::GetStep() const { return kSteps[speed_] * std::max(GetFontSizeInUse(fontSize), 12) / 12; }

void CMarqueeItem::Measure(const Fonts& fonts)
{
    const CSize size = fonts.text.GetTextExtent(text_);
    rect_ = {0, 0, size.cx, size.cy};
}

void CMarqueeItem::Draw(CDC& dc, const CColorSet& colors, CPoint origin, int hoverPart, const Fonts& fonts) const
{
    const CRect rect = rect_.Offset(origin);
    const CDCFontSelector font(dc, fonts.text.GetFont());
    dc.SetTextColor(colors.GetColor(color::Text));
    dc.DrawText(text_, rect, DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
    if (hoverPart == 1) dc.FillSolidRect({rect.left, rect.bottom - 1, rect.right, rect.bottom}, dc.GetTextColor());
}

CMarqueeWnd::CMarqueeWnd() { On(kTick, &CMarqueeWnd::OnPosted); }
CMarqueeWnd::~CMarqueeWnd() = default;

bool CMarqueeWnd::Create(CWnd& parent, int id)
{
    if (!CWnd::Create(
            {.parent = &parent, .id = id, .rect = {0, 0, 1, 1}, .style = WS_CHILD | WS_VISIBLE, .doubleClicks = true}))
        return false;
    ticks_.Start(GetSafeHwnd(), kTick, kTickInterval);
    // Applies a pause that was asked for before there was a window, as starting the ticks knows
    // nothing of it.
    Pause(isPaused_);
    return true;
}

void CMarqueeWnd::Pause(bool pause)
{
    // The flag is needed besides the suspended thread: a tick posted before may still be waiting
    // in the queue.
    isPaused_ = pause;
    if (pause) ticks_.Suspend();
    else ticks_.Resume();
}

void CMarqueeWnd::Reset()
{
    items_.clear();
    // These hold items too, and would keep one alive and marked that is no longer in the strip.
    hovered_ = pressed_ = {};
    offset_ = -GetClientRect().Width();
    MeasureSegment();
}

void CMarqueeWnd::MeasureSegment()
{
    width_ = 0;
    for (const auto& item : items_) {
        item->Measure(GetFonts());
        width_ += item->GetWidth();
    }
    Invalidate();
}

bool CMarqueeWnd::LoadInitialItems(Items& items)
{
    AppendItems(items);
    return true;
}

void CMarqueeWnd::Start()
{
    // While this stays false, the next tick comes here again instead of moving the strip.
    isStarted_ = LoadInitialItems(items_);
    offset_ = -GetClientRect().Width();
    MeasureSegment();
}

void CMarqueeWnd::TrimScrolledItems()
{
    if (std::ssize(items_) < kFewItems) return;
    auto first = items_.begin();
    // The offset shrinks by what is dropped, so the rest stays where it is seen. With an offset of
    // 130 and widths of 60, 50 and 40, two items go and the offset becomes 20.
    for (; first != items_.end() && (*first)->GetWidth() <= offset_; ++first)
        offset_ -= (*first)->GetWidth();
    items_.erase(items_.begin(), first);
}

void CMarqueeWnd::Refresh()
{
    const Items before = items_;
    TrimScrolledItems();
    AppendItems(items_);
    // Compares the pointers, not the texts. An unchanged strip is spared a full repaint.
    if (items_ != before) MeasureSegment();
}

void CMarqueeWnd::Tick()
{
    if (isPaused_ || mode_ == Mode::Stopped || !IsWindowVisible()) return;
    if (!isStarted_) return Start();
    // The mouse may rest while the strip moves beneath it, so its last place is tested again at
    // each tick. An item found there stops the strip.
    SetMouse(mouse_);
    if (isHeld_ || HasCapture() || hovered_.item) return;

    const int step = settings.GetStep(), right = offset_ + GetClientRect().Width();
    // The end of the pass seen at the right edge: that edge rounded up to a multiple of the total
    // width, and at least one whole width, as the edge is at 0 when the strip enters. With a width
    // of 500 and the edge at 999 the end is 1000; a step of 2 would pass it, so more items are
    // asked for first.
    const int nextEnd = std::max(1, (right + GetTotalWidth() - 1) / GetTotalWidth()) * GetTotalWidth();
    if (items_.empty()) offset_ = -GetClientRect().Width();
    if (items_.empty() || nextEnd < right + step) Refresh();
    if (!items_.empty()) MoveTo(offset_ + step);
}

// Only the line of items moves, and of that only what is uncovered is drawn.
void CMarqueeWnd::MoveTo(int offset)
{
    // The distance is taken before the offset wraps. From 499 by 2 in a strip of 500 the offset
    // becomes 1, yet the picture moves by 2 only.
    const int by = std::exchange(offset_, offset) - offset;
    if (offset_ > 0) offset_ %= GetTotalWidth();
    const int height = std::max(GetFontRef(FontKind::Text).GetHeight(), GetFontRef(FontKind::Digits).GetHeight());
    if (by != 0) ScrollWindow({by, 0}, {0, 0, GetClientRect().right, 2 * GetTopOffset() + height});
}

int CMarqueeWnd::GetTopOffset() const
{
    int spacing = 0;
    for (const auto& item : items_)
        spacing = std::max(spacing, item->GetSpacing());
    // Never so low that the text is cut off.
    const int room = GetClientRect().Height() - std::max(spacing, GetFontRef(FontKind::Text).GetHeight());
    // A height of 20, a spacing of 10 and a text of 14 leave a room of 6, so the strip begins at
    // 3. In a window lower than its text it begins at 1.
    return std::max(1, std::min(spacing, room / 2));
}

CMarqueeWnd::Hit CMarqueeWnd::HitTest(CPoint at) const
{
    // The strip repeats, so the place is taken within one pass; the loop then makes it relative to
    // each item in turn. With an offset of 450 and a width of 500, a point at 100 lies at 50.
    // Points before the strip's start hit nothing, which the loop's condition sees to.
    CPoint inItem{(at.x + offset_) % GetTotalWidth(), at.y - GetTopOffset()};
    for (auto item = items_.begin(); item != items_.end() && at.x + offset_ >= 0; inItem.x -= (*item++)->GetWidth()) {
        if (const int part = (*item)->HitTest(inItem))
            return {*item, part, (*item)->GetPartRect(part).Offset(at - inItem)};
    }
    return {};
}

void CMarqueeWnd::DrawBackground(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground));
}

void CMarqueeWnd::OnPaint()
{
    CPaintDC dc(*this);
    DrawBackground(dc);
    dc.SetBkMode(TRANSPARENT);
    const CRect clip = dc.GetClipBox();
    const CColorSet& colors = GetOwnerColorSet(*this);
    CPoint origin{-offset_, GetTopOffset()};
    // Tests width_ itself and not GetTotalWidth(), which is at least 1: without items the origin
    // would never advance and the loop never end.
    while (width_ > 0 && origin.x < clip.right) {
        for (const auto& item : items_) {
            const bool isInSight = origin.x < clip.right && origin.x + item->GetWidth() > clip.left;
            if (isInSight) item->Draw(dc, colors, origin, item == hovered_.item ? hovered_.part : 0, GetFonts());
            origin.x += item->GetWidth();
        }
    }
}

// Items enter at the right edge, also when it has moved away: none passes twice to fill the new room.
void CMarqueeWnd::OnSize(CSize size)
{
    const int grown = size.cx - std::exchange(clientWidth_, size.cx), right = offset_ + size.cx;
    // Holds the right edge at its place in the strip if the growth would bring a second pass into
    // sight. With a width of 500 and an offset of 300, growing from 200 to 260 sets the offset to
    // 240, and the edge stays at 500.
    if (right > GetTotalWidth() && right - grown <= GetTotalWidth()) offset_ -= grown;
    offset_ = std::max(offset_, -size.cx);
    MeasureSegment();
}

void CMarqueeWnd::SetMouse(std::optional<CPoint> at)
{
    mouse_ = at;
    Hit hit = at && !draggedAt_ && !isHeld_ ? HitTest(*at) : Hit{};
    // While a part is pressed no other lights up, and it does so itself only with the mouse on it.
    if (pressed_.item && !IsSame(hit, pressed_)) hit = {};
    if (!IsSame(std::exchange(hovered_, hit), hit)) Invalidate();
}

void CMarqueeWnd::OnLButtonDown(Keys, CPoint at)
{
    SetCapture();
    pressed_ = HitTest(at);
    // A press beside the items takes hold of the strip; one on an item may become a click.
    if (!pressed_.item) draggedAt_ = at.x;
}

void CMarqueeWnd::OnMouseMove(Keys, CPoint at)
{
    SetMouse(at);
    if (!draggedAt_) return;
    const int wanted = offset_ + std::exchange(*draggedAt_, at.x) - at.x, period = GetTotalWidth();
    // A strip that is still entering can be pulled back no further than the right edge. Otherwise
    // it wraps both ways; the period is added because % keeps the sign: -10 in 500 becomes 490.
    offset_ = offset_ < 0 ? std::max(wanted, -GetClientRect().Width()) : (wanted % period + period) % period;
    Invalidate();
}

void CMarqueeWnd::OnLButtonUp(Keys, CPoint at)
{
    // Copied first, since releasing the capture calls OnCaptureLost at once, and that clears the
    // member.
    const Hit pressed = pressed_;
    ReleaseCapture();
    if (pressed.item && IsSame(pressed, HitTest(at))) OnItemClick(pressed);
}

void CMarqueeWnd::OnCaptureLost()
{
    pressed_ = {};
    draggedAt_.reset();
}

void CMarqueeWnd::OnContextMenu(CPoint onScreen)
{
    const WndPtr<CWnd> self(this);
    const Hit hit = HitTest(ScreenToClient(onScreen));
    const bool wasHeld = SetHold(true);
    if (hit.item) OnItemContextMenu(hit, onScreen);
    else OnEmptyContextMenu(onScreen);
    // A command from the menu may have destroyed this window, so it is asked for before a member
    // is touched. The former state is put back, not simply false, in case it was held already.
    if (self) SetHold(wasHeld);
}

bool CMarqueeWnd::OnSetCursor(CPoint at)
{
    SetCursor(HitTest(at).item ? GetOwnerColorSet(*this).GetPaneCursorID() : kTickerCursor);
    return true;
}

std::optional<ToolTip> CMarqueeWnd::OnToolHitTest(CPoint at)
{
    const Hit hit = HitTest(at);
    if (!hit.item) return {};
    // An item half scrolled out has its tip only over the part that is seen.
    return ToolTip{Intersect(hit.rect, GetClientRect()), hit.item->OnNeedText(hit.part)};
}
