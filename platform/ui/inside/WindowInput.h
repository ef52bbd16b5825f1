// Mouse, keys and focus on their way from the toolkit to the windows. Who gets what is decided here, not there: the
// toolkit grabs the mouse for a pressed widget and tells of the focus late or never.
#pragma once

#include "ui/Input.h"

#include <QCursor>
#include <QPoint>
#include <vector>

class CWnd;
class QEvent;
class QInputMethodEvent;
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
    void SetCapture(CWnd* window);
    HWND GetCapture() const { return capture_; }
    void SetCursor(const QCursor& cursor);
    void Forget(HWND window);
    void Activate(CWnd& topLevel, bool active);
    // Around the wait for its answer. A click on its disabled owner leads to it, and not to what else is open there.
    void BeginModal(HWND dialog);
    void EndModal(HWND dialog) { std::erase(modal_, dialog); }
    HWND GetInnermostModal() const { return modal_.empty() ? HWND() : modal_.back(); }
    const std::vector<HWND>& GetModal() const { return modal_; } // the innermost last
    // A passive pop-up never has the keyboard, so no loss of the focus tells it that the user has turned elsewhere.
    // WM_CANCELMODE does: when he presses neither it nor its owner, and when the window behind it moves.
    void CancelPassivePopups(const CWnd& userTurnedTo);

private:
    bool TellWindows(QWidget& receiver, QEvent& event);
    bool TakeMouse(QWidget& receiver, QMouseEvent& event);
    bool TakeWheel(QWidget& receiver, QWheelEvent& event);
    bool TakeKey(QWidget& receiver, QKeyEvent& event);
    bool TakeText(QWidget& receiver, QInputMethodEvent& event);
    void SetHover(CWnd* window);
    void AskCursor(CWnd& window, QPoint onScreen);
    CWnd* FindDialogOf(const CWnd& owner) const;
    bool IsModal(HWND window) const { return std::ranges::count(modal_, window) > 0; }
    CWnd* GetKeyTarget(QWidget& receiver) const;
    bool IsTooEarly(HWND topLevel, quint64 moment, QPoint place, int tremble);
    bool IsTooEarly(HWND topLevel, const QKeyEvent& press);

    // True when the window took it and the toolkit has nothing left to do.
    template <class R, class... A>
    bool Tell(CWnd& window, const Message<R(A...)>& kind, std::type_identity_t<A>... arguments);

    HWND focus_;
    HWND capture_;
    HWND hover_;
    HWND pressed_; // by the last press of any button
    struct {
        HWND window;
        quint64 moment = 0;         // by the display's clock
        QPoint place{1'000'000, 0}; // at first on no screen
    } last_;                        // click or tap that was told to a top-level window and may answer a dialog
    std::vector<HWND> modal_;       // the innermost last
    std::int64_t openedAt_ = 0;     // the last of them that has come up
    HWND unseen_;                   // that one, until it is painted: a slow program needs a while
    int wheelRest_ = 0;             // of a touch pad's small steps
    bool passOn_ = false;
    bool isTranslated_ = false; // a window around it had the last message for itself
};
