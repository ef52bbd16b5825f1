/*
 * Turns what the user does to a QScrollBar into scroll messages for the parent, and puts the thumb
 * back until the parent answers with SetScrollInfo or SetScrollPos. Both of these end in
 * SetScrollInfo, the one place that changes the toolkit's range and value, with its signals
 * blocked so that no message comes back. Before the control is made they do nothing.
 */
#include "ui/ScrollBar.h"

#include "ui/inside/Control.h"

#include <QScrollBar>
#include <algorithm>

namespace
{
ScrollCode GetCode(int action)
{
    switch (action) {
    case QAbstractSlider::SliderSingleStepAdd: return SB_LINEDOWN;
    case QAbstractSlider::SliderSingleStepSub: return SB_LINEUP;
    case QAbstractSlider::SliderPageStepAdd: return SB_PAGEDOWN;
    case QAbstractSlider::SliderPageStepSub: return SB_PAGEUP;
    case QAbstractSlider::SliderToMinimum: return SB_TOP;
    case QAbstractSlider::SliderToMaximum: return SB_BOTTOM;
    // Any other move, as by the wheel: the position alone says what is wanted.
    default: return SB_THUMBPOSITION;
    }
}
} // namespace

bool CScrollBar::Create(CWnd& parent, int id, const CRect& rect)
{
    return CControl::Create(parent, {.kind = ControlKind::Slider, .id = id, .rect = rect});
}

void CScrollBar::OnCreateControl(const ControlTemplate&)
{
    auto& bar = MakeControl<QScrollBar>(*this);
    bar.setOrientation(direction_ == Direction::Vertical ? Qt::Vertical : Qt::Horizontal);
    bar.setContextMenuPolicy(Qt::NoContextMenu);
    bar.setTracking(false); // a dragged thumb is not yet a position
    info_ = {};
    SetScrollInfo(info_);

    // The toolkit has moved the thumb by now: it goes back, and the parent decides.
    const auto tell = [this, &bar](ScrollCode code) {
        // Read before the thumb goes back, or the wish would be lost. During actionTriggered Qt
        // has not yet taken the position as the value, and takes whatever stands there afterwards:
        // the old one, or what the parent has set within Tell.
        const int wanted = bar.sliderPosition();
        bar.setSliderPosition(bar.value());
        Tell(code, wanted);
    };
    QObject::connect(&bar, &QScrollBar::actionTriggered, &bar, [tell](int action) { tell(GetCode(action)); });
    QObject::connect(&bar, &QScrollBar::sliderReleased, &bar, [tell] { tell(SB_THUMBPOSITION); });
    QObject::connect(&bar, &QScrollBar::sliderMoved, &bar, [this](int position) { Tell(SB_THUMBTRACK, position); });
}

void CScrollBar::Tell(ScrollCode code, int position)
{
    if (direction_ == Direction::Vertical) NotifyParent(WM_VSCROLL(code, position));
    else NotifyParent(WM_HSCROLL(code, position));
}

void CScrollBar::SetScrollInfo(const SCROLLINFO& info)
{
    auto* const bar = GetControl<QScrollBar>(*this);
    if (!bar) return;
    info_ = info;
    const QSignalBlocker quiet(bar);
    const int thumb = bar->sliderPosition();
    // Rows 0 to 99 with a page of 10 end at position 90, which shows 90 to 99. If all rows fit on
    // a page, only the least position remains.
    bar->setRange(info.least, std::max(info.least, info.most - std::max(info.page - 1, 0)));
    bar->setPageStep(std::max(info.page, 1));
    bar->setValue(info.position);
    // The toolkit has held it within the range, so GetScrollPos gives what is really shown.
    info_.position = bar->value();
    if (bar->isSliderDown()) bar->setSliderPosition(thumb); // it stays with the mouse
}

void CScrollBar::SetScrollPos(int position)
{
    SCROLLINFO info = info_;
    info.position = position;
    SetScrollInfo(info);
}
