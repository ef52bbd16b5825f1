#include "ui/inside/WorkPart.h"

#include "ui/Around.h"
#include "ui/ClickAside.h"
#include "ui/CommandBars.h"
#include "ui/Controls.h"
#include "ui/Docking.h"
#include "ui/inside/Questions.h"
#include "ui/inside/Visits.h"
#include "ui/inside/WindowInput.h"

#include <QKeyEvent>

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

// For a ladder the number pad writes them whatever Num Lock says.
bool IsFigure(const QKeyEvent& press)
{
    const int key = press.key();
    const bool isCommand = press.modifiers() & (Qt::ControlModifier | Qt::AltModifier);
    const bool isOnPad = press.modifiers() & Qt::KeypadModifier;
    return !isCommand && (isOnPad || (key >= Qt::Key_0 && key <= Qt::Key_9) || key == Qt::Key_Period);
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

bool WorkPart::Claims(const QKeyEvent& press, HWND topLevel, const CWnd& focus) const
{
    if (is_ == There || topLevel == opened_) return false;
    CWnd* const part = FromHandle(part_);
    const bool hasEditedRow = isNumber_ && &focus == part; // of a list, whose key it would be
    if (part && IsWithin(focus, part) && !hasEditedRow) return false;
    const bool isReplaced = isNumber_ && part && !part->IsWindowVisible() && part->GetParent()->IsWindowVisible();
    if (isReplaced && is_ != Lost) return false; // he has chosen the form of another market
    return IsForNumber(press.key(), topLevel, focus) || (isNumber_ && IsBeside(topLevel) && IsFigure(press));
}

bool WorkPart::IsBeside(HWND topLevel) const
{
    CWnd* const part = FromHandle(part_);
    return part && part->IsWindowVisible() && part->GetTopLevel()->GetSafeHwnd() != topLevel;
}

// On a button or a list beside the field he is still about what he has typed there.
void WorkPart::TurnTo(const CWnd& focus)
{
    const CWnd* const part = FromHandle(part_);
    const bool isBeside = isNumber_ && part && &focus != part && IsWithin(focus, part);
    if (!isBeside || TakesNumber(focus)) {
        part_ = GetPart(focus).GetSafeHwnd();
        isNumber_ = TakesNumber(focus);
    }
    is_ = There;
    opened_ = {};
}

void WorkPart::Leave(const CWnd& part)
{
    part_ = part.GetSafeHwnd();
    isNumber_ = false;
    is_ = Away;
    opened_ = {};
}

void WorkPart::End(const CWnd& part)
{
    const CWnd* const own = FromHandle(part_);
    if (own && IsWithin(*own, &part)) *this = {};
}

// Where he has come to another window by the click that closes it, he goes on in the one before.
void WorkPart::Close(const CWnd& part)
{
    End(part);
    const HWND before = Visits::Get().FindBefore(Visits::Get().GetLast());
    if (!FromHandle(before) || is_ == Lost) return;
    if (!part_) part_ = before;
    is_ = Away;
}

void WorkPart::Lose()
{
    const CWnd* const last = FromHandle(Visits::Get().GetLast());
    if (is_ == Lost) return;
    if (last && Questions::Get().Find(last->GetSafeHwnd())) Leave(*last);
    is_ = Lost;
}

// Where any key may order he can click on anything in the window but its caption, by which he only moves it. But who
// types no number comes by a caption or a form's ground to what they lie around.
void WorkPart::OnClick(HWND topLevel, const CWnd* target)
{
    CWnd* const window = FromHandle(topLevel);
    const CWnd& focus = *GetFocusIn(*window);
    if (target && (TakesNumber(*target) || (target != window && OrdersByKeys(window)))) return TurnTo(*target);
    const bool isThere = IsWithin(focus, FromHandle(part_)) || (target && IsWithin(focus, target));
    if (is_ != Lost) is_ = isThere && !isNumber_ ? There : Away;
}

// In a field he goes on with what he has entered there.
void WorkPart::OnCaptionClick(CWnd& topLevel)
{
    const CWnd* const part = FromHandle(part_);
    const CWnd& focus = *GetFocusIn(topLevel);
    const bool isThere = IsWithin(focus, part) || (!isNumber_ && IsField(&focus));
    if (part && part->IsWindowVisible() && is_ != Lost) is_ = isThere ? There : Away;
}

void WorkPart::OnKey(int key, const CWnd& focus)
{
    if (IsWork(key)) TurnTo(focus);
}

// The button by which he logs in goes with that, and leaves him to what lies behind it.
void WorkPart::Follow(CWnd& focus, const CWnd* clicked, bool wasThere)
{
    if (is_ == Lost && dynamic_cast<const CButton*>(&focus)) return;
    const bool isLed = is_ == There && (wasThere || !IsBeside(focus.GetTopLevel()->GetSafeHwnd()));
    if (isLed || (clicked && IsWithin(*clicked, &GetPart(focus)))) TurnTo(focus);
}
