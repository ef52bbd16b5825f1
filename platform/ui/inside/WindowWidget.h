// The toolkit's side of a window. It outlives its CWnd by a moment: nothing may be deleted in its own event.
#pragma once

#include <QWidget>

class CWnd;

class WindowWidget : public QWidget
{
public:
    WindowWidget(CWnd& window, QWidget* parent, bool isChild);

    // Null when the object has no window.
    static WindowWidget* Of(const CWnd& window);

    void LetGo() { window_ = nullptr; }

    // Takes it and its children off the screen; they are freed once no event of theirs is running.
    void Discard();

protected:
    void closeEvent(QCloseEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    CWnd* window_;
};
