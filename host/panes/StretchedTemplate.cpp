/*
 * Copies a dialog template and enlarges the copy around one control; the result belongs to the
 * object, and the next successful Make overwrites it.
 */
#include "panes/StretchedTemplate.h"

const DialogTemplate* CStretchedTemplate::Make(DialogId id, int areaId, CSize pages, int firstRight)
{
    const DialogTemplate* const plain = FindResource(id);
    if (!plain) return nullptr;
    controls_.assign(plain->controls.begin(), plain->controls.end());
    const auto found = std::ranges::find(controls_, areaId, &ControlTemplate::id);
    if (found == controls_.end()) return nullptr;

    // A copy, because the loop changes the control itself while others are still compared with its
    // old edges.
    const CRect area = found->rect;
    // It does not shrink: width 300 with pages of 340 gives 40, with 250 gives 0.
    const int wider = std::max(pages.cx - area.Width(), 0);
    const int higher = std::max(pages.cy - area.Height(), 0);
    bool isRight = false;
    for (ControlTemplate& control : controls_) {
        isRight = isRight || control.id == firstRight;
        CRect& rect = control.rect;
        if (rect.Width() == area.Width()) rect.right += wider;
        if (control.id == areaId) rect.bottom += higher;
        if (rect.top >= area.bottom) rect = rect.Offset({isRight ? wider : 0, higher});
    }
    dialog_ = *plain;
    dialog_.size = {plain->size.cx + wider, plain->size.cy + higher};
    dialog_.controls = controls_;
    return &dialog_;
}
