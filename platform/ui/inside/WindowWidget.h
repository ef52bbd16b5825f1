// The toolkit's side of a window. It outlives its CWnd by a moment: nothing may be deleted in its own event.
#pragma once

#include "ui/inside/WindowPicture.h"

#include <QWidget>

class CWnd;

class WindowWidget : public QWidget
{
public:
    WindowWidget(CWnd& window, QWidget* parent, Qt::WindowFlags kind);

    // Null when the object has no window.
    static WindowWidget* Of(const CWnd& window);
    // The window that a widget belongs to: its own or, inside a real control, the control's. Null for pop-ups of the
    // toolkit.
    static CWnd* FindWindow(QWidget* widget);

    CWnd* GetWindow() const { return window_; }
    void LetGo(); // its control tells nobody any more
    // The widget is still there, its window is not.
    static bool HasLostWindow(QWidget& widget);

    // Takes it and its children off the screen; they are freed once no event of theirs is running.
    void Discard();

    // Fills the window with a real control of the toolkit, which belongs to it from now on.
    void SetControl(QWidget* control);
    QWidget* GetControl() const { return control_; }

    WindowPicture picture{*this};

protected:
    bool event(QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void moveEvent(QMoveEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    bool focusNextPrevChild(bool) override { return false; } // that is the dialog's matter

private:
    void TellPlace();

    CWnd* window_;
    QRect place_; // where he sees it, with its frame
    QWidget* control_ = nullptr;
};
