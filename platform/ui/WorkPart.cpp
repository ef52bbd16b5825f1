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

// For a ladder the number pad writes figures whatever Num Lock says.
bool EditsNumber(const QKeyEvent& press)
{
    const int key = press.key();
    const bool isFigure = (key >= Qt::Key_0 && key <= Qt::Key_9) || key == Qt::Key_Period;
    const bool takesBack = key == Qt::Key_Backspace || key == Qt::Key_Delete;
    return !IsCommand(press) && (isFigure || takesBack || (press.modifiers() & Qt::KeypadModifier));
}

// What the part itself takes: characters, arrows and Tab. Escape leaves it, Shift only says what the next key means,
// and a command (Ctrl+S, F5) or a menu means the same wherever he is.
bool IsWork(const QKeyEvent& press)
{
    return !IsCommand(press) && press.key() != Qt::Key_Escape && press.key() < Qt::Key_Shift;
}

bool IsInQuestion(const CWnd& window)
{
    return std::ranges::any_of(Questions::Get().List(), [&window](HWND each) {
        const CWnd* const dialog = FromHandle(each);
        return dialog && IsWithin(window, dialog);
    });
}
} // namespace

bool IsField(const CWnd* window)
{
    const auto* const edit = dynamic_cast<const CEdit*>(window);
    return edit ? !edit->GetStyle().readOnly : dynamic_cast<const CComboBox*>(window) != nullptr;
}

const CWnd& GetPart(const CWnd& focus) { return IsField(&focus) ? *focus.GetParent() : focus; }

bool IsCommand(const QKeyEvent& press) { return press.modifiers() & (Qt::ControlModifier | Qt::AltModifier); }

bool Writes(const QKeyEvent& press)
{
    const int key = press.key();
    return !IsCommand(press) && (key < Qt::Key_Escape || key == Qt::Key_Backspace || key == Qt::Key_Delete);
}

bool WorkPart::Claims(const QKeyEvent& press, HWND topLevel, const CWnd& focus) const
{
    if (is_ == There) return false;
    const auto [own, isNumber, _] = GetPlace();
    CWnd* const part = FromHandle(own);
    const bool hasEditedRow = isNumber && &focus == part; // of a list, whose key it would be
    if (part && IsWithin(focus, part) && !hasEditedRow) return false;
    const bool isReplaced = isNumber && part && !part->IsWindowVisible() && part->GetParent()->IsWindowVisible();
    if (isReplaced && is_ != Lost) return false; // he has chosen the form of another market
    return IsForNumber(press.key(), topLevel, focus) || (isNumber && IsBeside(topLevel) && EditsNumber(press));
}

bool WorkPart::IsBeside(HWND topLevel) const
{
    CWnd* const part = FromHandle(GetPlace().part);
    return part && part->IsWindowVisible() && part->GetTopLevel()->GetSafeHwnd() != topLevel;
}

// On a button or a list beside the field he is still about what he has typed there.
void WorkPart::TurnTo(const CWnd& focus)
{
    if (is_ == Lost && IsInQuestion(focus)) return; // as that of the next login
    const auto [own, isNumber, _] = GetPlace();
    const CWnd* const part = FromHandle(own);
    const bool isBeside = isNumber && part && &focus != part && IsWithin(focus, part);
    if (!isBeside || TakesNumber(focus)) Add({GetPart(focus).GetSafeHwnd(), TakesNumber(focus)});
    is_ = There;
}

void WorkPart::Add(Place place)
{
    std::erase_if(places_, [&](const Place& each) { return each.part == place.part || !FromHandle(each.part); });
    places_.push_back(place);
}

void WorkPart::Leave(const CWnd& part)
{
    const CWnd* const own = FromHandle(GetPlace().part);
    // There: also where its end would lead him back, which he has not chosen.
    if (!own || is_ == There || IsWithin(*own, &part)) Add({.part = part.GetSafeHwnd(), .hasLeft = true});
    if (is_ == There) is_ = Away;
    reached_ = {};
}

void WorkPart::End(const CWnd& part)
{
    const auto isGone = [&part](const Place& each) {
        const CWnd* const own = FromHandle(each.part);
        return own && IsWithin(*own, &part);
    };
    if (places_.empty() || !isGone(places_.back())) return;
    std::erase_if(places_, isGone);
    const auto [before, isNumber, hasLeft] = GetPlace();
    CWnd* const now = FromHandle(before);
    is_ = before && !now ? Lost : isNumber || hasLeft ? Away : There;
}

// Where any key may order he can click on anything in the window but its caption, by which he only moves it. But who
// types no number comes by a caption or a form's ground to what they lie around.
void WorkPart::TakeClick(HWND topLevel, const CWnd* target)
{
    CWnd* const window = FromHandle(topLevel);
    const CWnd& focus = *GetFocusIn(*window);
    const auto [part, isNumber, _] = GetPlace();
    if (target && (TakesNumber(*target) || (target != window && OrdersByKeys(window)))) return TurnTo(*target);
    if (is_ == Lost) return;
    if (!isNumber && target && IsWithin(focus, target)) return TurnTo(focus);
    is_ = IsWithin(focus, FromHandle(part)) && !isNumber ? There : Away;
}

// In a field he goes on with what he has entered there.
void WorkPart::OnCaptionClick(CWnd& topLevel)
{
    reached_ = {};
    const CWnd& focus = *GetFocusIn(topLevel);
    if (!GetPlace().isNumber && IsField(&focus) && focus.IsWindowVisible() && is_ != Lost) TurnTo(focus);
}

// Behind a command he is still where he enters something, as behind a click on a tab. Escape ends that.
void WorkPart::OnKey(const QKeyEvent& press, const CWnd& focus)
{
    if (IsWork(press)) return TurnTo(focus);
    const Place place = GetPlace();
    const bool isEntering = (place.isNumber || IsField(&focus)) && IsWithin(focus, FromHandle(place.part));
    if (is_ != Lost && isEntering) is_ = press.key() == Qt::Key_Escape ? There : Away;
}

void WorkPart::OnActivate(HWND topLevel, bool isLed)
{
    if (!isLed) reached_ = topLevel;
    else if (reached_ != topLevel) reached_ = {};
}

// The button by which he logs in goes with that, and leaves him to what lies behind it.
void WorkPart::Follow(CWnd& focus, const CWnd* clicked, bool wasThere)
{
    const HWND topLevel = focus.GetTopLevel()->GetSafeHwnd();
    if (is_ == Lost && dynamic_cast<const CButton*>(&focus)) return;
    const bool hasReached = topLevel == reached_ && wasThere && is_ != Lost;
    const bool isLed = is_ == There && !IsBeside(topLevel);
    const Place editedRow{focus.GetSafeHwnd(), true};
    if (hasReached) reached_ = {};
    // His number there has ended as he left the window: a key for it would remove the row.
    if (hasReached && std::ranges::count(places_, editedRow) > 0) Add(editedRow), is_ = Away;
    else if (hasReached || isLed || (clicked && IsWithin(*clicked, &GetPart(focus)))) TurnTo(focus);
    else if (is_ == There && wasThere) is_ = Away;
}
