#include "ui/inside/NumberEntry.h"

#include "ui/Around.h"
#include "ui/ClickAside.h"
#include "ui/CommandBars.h"
#include "ui/Controls.h"
#include "ui/Docking.h"
#include "ui/inside/LineEdit.h"
#include "ui/inside/Questions.h"
#include "ui/inside/Visits.h"
#include "ui/inside/WindowInput.h"
#include "ui/inside/WindowWidget.h"

#include <Qt>

namespace
{
// Other boxes only drop down a list, and what he types in a tool bar is for the page.
bool TakesNumber(const CWnd& window)
{
    const auto* const box = dynamic_cast<const CComboBox*>(&window);
    return IsField(&window) && (!box || box->TakesText()) && !FindAround<CToolBar>(window.GetParent());
}

// Elsewhere it would send, open or delete something.
bool IsForNumber(int key, HWND topLevel, const CWnd& focus)
{
    switch (key) {
    case Qt::Key_Return:
    case Qt::Key_Enter: return true;
    case Qt::Key_Space:
    case Qt::Key_Delete:
    case Qt::Key_Backspace: return !IsField(&focus);
    case Qt::Key_Left:
    case Qt::Key_Right:
    case Qt::Key_Slash:
    case Qt::Key_Asterisk: return !IsField(&focus) && OrdersByKeys(FromHandle(topLevel));
    default: return false;
    }
}

// It would become a part of what stands there.
bool IsFigureFor(int key, const CWnd& focus)
{
    const auto* const field = dynamic_cast<const LineEdit*>(WindowWidget::Of(focus)->GetControl());
    return key >= Qt::Key_0 && key <= Qt::Key_9 && field && field->TakesFigures();
}

// Escape leaves what is there, and Shift or Num Lock only say what the next key means.
bool IsWork(int key)
{
    return key != Qt::Key_Escape && key != Qt::Key_AltGr && !(key >= Qt::Key_Shift && key <= Qt::Key_ScrollLock);
}
} // namespace

bool IsField(const CWnd* window)
{
    const auto* const edit = dynamic_cast<const CEdit*>(window);
    return edit ? !edit->GetStyle().readOnly : dynamic_cast<const CComboBox*>(window) != nullptr;
}

const CWnd& GetPart(const CWnd& focus) { return IsField(&focus) ? *focus.GetParent() : focus; }

bool NumberEntry::Claims(int key, HWND topLevel, const CWnd& focus) const
{
    if (topLevel == opened_) return false;
    const CWnd* const window = topLevel == window_ ? nullptr : FromHandle(window_);
    const bool isElsewhere = window && window->IsWindowVisible();
    if (isElsewhere && form_ && IsFigureFor(key, focus)) return !IsWithin(focus, FromHandle(form_));
    if (!IsForNumber(key, topLevel, focus)) return false;
    if (isElsewhere) return true;
    if (lost_) return !IsWithin(focus, FromHandle(lost_));
    const CWnd* const left = FromHandle(left_);
    if (!left || !left->IsWindowVisible()) return false;
    const CWnd* const form = FromHandle(form_);
    if (form && !form->IsWindowVisible() && form->GetParent()->IsWindowVisible()) return false; // he has chosen another
    return &focus == form || !IsWithin(focus, form); // a list whose row he has edited, or elsewhere
}

// On a button or a list beside the field he is still about what he has typed there.
void NumberEntry::TurnTo(const CWnd& focus)
{
    const CWnd* const form = FromHandle(form_);
    const bool isBeside = form && &focus != form && IsWithin(focus, form);
    if (TakesNumber(focus)) form_ = focus.GetParent()->GetSafeHwnd();
    else if (!isBeside) form_ = {};
    left_ = window_ = opened_ = lost_ = {};
}

void NumberEntry::Leave(const CWnd& part)
{
    form_ = part.GetSafeHwnd();
    LeaveForm();
    opened_ = {};
}

// Where he has come to another window by the click that closes it, he goes on in the one before.
void NumberEntry::End(const CWnd& part)
{
    const CWnd* const form = FromHandle(form_);
    if (form && IsWithin(*form, &part)) form_ = left_ = {};
    LeaveWindow(Visits::Get().FindBefore(Visits::Get().GetLast()));
}

// It may go with its page, also out of a torn-off pane, and he still means his number. But not once he has closed the
// window around it.
void NumberEntry::LeaveForm()
{
    CWnd* const form = FromHandle(form_);
    if (!form) return;
    const auto* const pane = FindAround<CXTPDockingPane>(form);
    CWnd* const window = form->GetTopLevel();
    left_ = (pane && pane->IsFloating() ? window->GetParent() : window)->GetSafeHwnd();
}

// Who types a number works in its form, wherever a click has led the keyboard, unless he has a question before him.
void NumberEntry::Lose()
{
    const HWND last = Visits::Get().GetLast();
    const bool isAsked = Questions::Get().Find(last);
    CWnd* const window = FromHandle(!isAsked && FromHandle(window_) ? window_ : last);
    if (lost_ || !window) return;
    lost_ = form_ && !isAsked ? form_ : GetPart(*GetFocusIn(*window)).GetSafeHwnd();
}

// Where any key may order he can click on anything in the window but its caption, by which he only moves it. But who
// types no number comes by a caption or a form's ground to what they lie around.
void NumberEntry::OnClick(HWND topLevel, const CWnd* target)
{
    CWnd* const window = FromHandle(topLevel);
    if (target && (TakesNumber(*target) || (target != window && OrdersByKeys(window)))) TurnTo(*target);
    else if (topLevel == window_ || (target && IsWithin(*GetFocusIn(*window), target))) window_ = {};
    else LeaveWindow(Visits::Get().FindBefore(topLevel));
    const CWnd* const form = FromHandle(form_);
    if (form && target && IsWithin(*target, form)) left_ = {};
    else LeaveForm();
}

// In a field he goes on with what he has entered there.
void NumberEntry::OnCaptionClick(CWnd& topLevel)
{
    const HWND last = Visits::Get().GetLast();
    if (IsField(GetFocusIn(topLevel))) window_ = {};
    else if (last != topLevel.GetSafeHwnd()) LeaveWindow(last); // else he comes back from another program
    LeaveForm();
}

// Wherever he clicks from there on, he works in the first one until he turns to another.
void NumberEntry::LeaveWindow(HWND left)
{
    if (!FromHandle(window_)) window_ = left;
}

void NumberEntry::OnKey(int key, const CWnd& focus)
{
    if (IsWork(key)) TurnTo(focus);
}

// The button by which he logs in goes with that, and leaves him to what lies behind it.
void NumberEntry::Follow(const CWnd& focus, std::optional<HWND> clicked)
{
    if (lost_ && dynamic_cast<const CButton*>(&focus)) return;
    const CWnd* const target = clicked ? FromHandle(*clicked) : nullptr;
    if (clicked ? target && IsWithin(*target, &GetPart(focus)) : !left_ && !lost_ && !window_) TurnTo(focus);
}
