#include "ui/DialogKeys.h"

#include "ui/Dialog.h"
#include "ui/Lists.h"
#include "ui/TabKey.h"
#include "ui/inside/LabelEditor.h"
#include "ui/inside/WindowWidget.h"

namespace
{
// Who moves it by keys must see where it is. Controls mark it in windows with this attribute alone.
void SetMarkedFocus(CWnd& control)
{
    WindowWidget::Of(control)->window()->setAttribute(Qt::WA_KeyboardFocusChange);
    GoToField(control);
}

// All that the Tab key can reach, through pages inside the dialog too.
void AddTabStops(CWnd& parent, std::vector<CWnd*>& stops)
{
    for (CWnd* const child : parent.GetChildren()) {
        if (child->GetTopLevel() == child || !child->IsWindowVisible() || !child->IsWindowEnabled()) continue;
        if (child->IsTabStop()) stops.push_back(child);
        if (!child->IsTabStop() || dynamic_cast<CTabCtrl*>(child)) AddTabStops(*child, stops);
    }
}

CButton* AsRadio(CWnd* window)
{
    auto* const button = dynamic_cast<CButton*>(window);
    return button && button->GetKind() == ControlKind::RadioButton ? button : nullptr;
}

// The radio buttons between two controls that begin a group.
std::vector<CButton*> GetGroup(CButton& button)
{
    std::vector<CButton*> group;
    bool isWithin = false;
    for (CWnd* const child : button.GetParent()->GetChildren()) {
        const auto* const control = dynamic_cast<CControl*>(child);
        if (control && control->GetStyle().group) {
            if (isWithin) break;
            group.clear();
        }
        if (child == &button) isWithin = true;
        if (CButton* const radio = AsRadio(child); radio && radio->IsWindowEnabled()) group.push_back(radio);
    }
    return group;
}

// Of a group of radio buttons, the keyboard stops at the chosen one only.
bool IsSkipped(CWnd* stop)
{
    CButton* const radio = AsRadio(stop);
    if (!radio || radio->GetCheck()) return false;
    const auto group = GetGroup(*radio);
    return group.front() != radio || std::ranges::any_of(group, &CButton::GetCheck);
}

// Otherwise Tab goes round within it.
bool IsPartOfMore(CWnd& part)
{
    const CWnd* const topLevel = part.GetTopLevel();
    for (const CWnd* each = &part; each != topLevel;) {
        each = each->GetParent();
        if (dynamic_cast<const CDialog*>(each) || SendMessage(each->GetSafeHwnd(), WM_LEADSTABON())) return true;
    }
    return false;
}

// False: whoever is around this part knows what comes next.
bool MoveFocus(CWnd& dialog, CWnd* focus, bool backwards)
{
    std::vector<CWnd*> stops;
    AddTabStops(dialog, stops);
    std::erase_if(stops, IsSkipped);
    if (backwards) std::ranges::reverse(stops);
    auto next = std::ranges::find(stops, focus);
    const bool isLast = next != stops.end() && ++next == stops.end();
    if ((isLast || stops.empty()) && IsPartOfMore(dialog)) return false;
    if (stops.empty()) return true;
    SetMarkedFocus(next == stops.end() ? *stops.front() : **next);
    return true;
}

bool MoveInGroup(CWnd* focus, int code)
{
    CButton* const radio = AsRadio(focus);
    if (!radio) return false;
    const auto group = GetGroup(*radio);
    const auto here = std::ranges::find(group, radio) - group.begin();
    const auto count = std::ssize(group);
    const auto step = code == VK_LEFT || code == VK_UP ? count - 1 : 1;
    CButton& next = *group[static_cast<std::size_t>((here + step) % count)];
    SetMarkedFocus(next);
    next.Click();
    return true;
}

// Enter presses the button that has the focus, else the default one, unless it has a meaning of its own here. Once: if
// it is still held down, it may have opened this dialog, which nobody has read yet.
bool Confirm(CWnd& dialog, CWnd* focus, bool isRepeated)
{
    if (auto* const edit = dynamic_cast<CEdit*>(focus)) {
        if (edit->GetStyle().lines && !edit->GetStyle().readOnly) return false;
    }
    if (isRepeated) return true;
    auto* button = dynamic_cast<CButton*>(focus);
    if (!button || button->GetKind() != ControlKind::Button) {
        if (auto* const taker = dynamic_cast<ITakesEnter*>(&dialog); taker && taker->OnEnter()) return true;
        const auto children = dialog.GetChildren();
        const auto isDefault = [](CWnd* child) {
            const auto* const control = dynamic_cast<CControl*>(child);
            return control && control->GetStyle().defaultButton;
        };
        const auto found = std::ranges::find_if(children, isDefault);
        button = found == children.end() ? nullptr : dynamic_cast<CButton*>(*found);
    }
    if (button) button->Click();
    else SendMessage(dialog.GetSafeHwnd(), WM_COMMAND({static_cast<int>(DialogResult::Ok)}));
    return true;
}
} // namespace

bool IsDialogMessage(CWnd& dialog, const Msg& msg)
{
    const auto* const arguments = msg.Get(WM_KEYDOWN);
    if (!arguments || IsEditingLabel()) return false;
    const Key key = std::get<0>(*arguments);
    CWnd* const focus = GetFocus();
    const auto* const taker = dynamic_cast<const ITakesDialogKeys*>(focus);
    if (taker && taker->TakesDialogKey(key)) return false;
    switch (key.code) {
    case VK_TAB: return !key.held.control && MoveFocus(dialog, focus, key.held.shift);
    case VK_LEFT:
    case VK_UP:
    case VK_RIGHT:
    case VK_DOWN: return MoveInGroup(focus, key.code);
    case VK_RETURN: return Confirm(dialog, focus, key.isRepeated);
    case VK_ESCAPE:
        if (key.isRepeated) return true; // it has left another dialog, and this one may hold what he typed
        SendMessage(dialog.GetSafeHwnd(), WM_COMMAND({static_cast<int>(DialogResult::Cancel)}));
        return true;
    default: return false;
    }
}

bool LeaveToDialog(CWnd& window, bool backwards)
{
    CWnd* outermost = nullptr;
    CWnd* const topLevel = window.GetTopLevel();
    for (CWnd* each = &window; each; each = each == topLevel ? nullptr : each->GetParent())
        if (dynamic_cast<CDialog*>(each)) outermost = each;
    if (outermost) MoveFocus(*outermost, &window, backwards);
    return outermost && !window.HasFocus();
}
