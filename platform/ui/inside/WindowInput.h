// Mouse, keys and focus on their way from the toolkit to the windows. Who gets what is decided here, not there: the
// toolkit grabs the mouse for a pressed widget and tells of the focus late or never.
#pragma once

#include "ui/Input.h"

#include <QCursor>
#include <QPoint>

class CWnd;
class QEvent;
class QKeyEvent;
class QMouseEvent;
class QWheelEvent;
class QWidget;
class WindowWidget;

class WindowInput
{
public:
    static WindowInput& Get();

    // Tells the windows. False: the toolkit goes on with the event.
    bool Take(QWidget& receiver, QEvent& event);

    // Called by a window's own behaviour: the real control inside it gets the event that is on its way.
    void PassOn() { passOn_ = true; }

    void SetFocus(CWnd* window);
    HWND GetFocus() const { return focus_; }
    static CWnd* GetFocusIn(CWnd& topLevel);
    void SetCapture(CWnd* window);
    HWND GetCapture() const { return capture_; }
    void SetCursor(const QCursor& cursor);
    void Forget(HWND window);
    void Activate(CWnd& topLevel, bool active);
    static CWnd* FindDialogFor(const CWnd& topLevel); // that he has to answer before he goes on there
    // A passive pop-up never has the keyboard, so no loss of the focus tells it that the user has turned elsewhere.
    // WM_CANCELMODE does: when he presses neither it nor its owner, and when the window behind it moves.
    void CancelPassivePopups(const CWnd& userTurnedTo);

private:
    bool TellWindows(QWidget& receiver, QEvent& event);
    bool TakeMouse(QWidget& receiver, QMouseEvent& event);
    bool TakePopupPress(QWidget& popup, QMouseEvent& press);
    void TurnTo(QWidget& clicked); // with the keyboard
    bool TakeWheel(QWidget& receiver, QWheelEvent& event);
    void TypeAhead(QWidget& receiver, QKeyEvent& press); // into the dialog over it
    bool TakeKey(QWidget& receiver, QKeyEvent& event);
    void SetHover(CWnd* window);
    void AskCursor(CWnd& window, QPoint onScreen);
    CWnd* GetKeyTarget(QWidget& receiver) const;

    // True when the window took it and the toolkit has nothing left to do.
    template <class R, class... A>
    bool Tell(CWnd& window, const Message<R(A...)>& kind, std::type_identity_t<A>... arguments);

    HWND focus_;
    HWND capture_;
    HWND hover_;
    int wheelRest_ = 0; // of a touch pad's small steps
    bool passOn_ = false;
    bool isTranslated_ = false; // a window around it had the last message for itself
};

bool IsWithin(const CWnd& window, const CWnd* outer); // or owned by it
