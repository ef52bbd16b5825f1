// The one tooltip of the program, which follows the mouse from tool to tool.
#pragma once

#include "ui/Message.h"
#include "ui/ToolTip.h"

#include <QBasicTimer>
#include <QLabel>

class CWnd;

class TipWindow : public QLabel
{
public:
    static TipWindow& Get();

    // The mouse is over this window now.
    void Follow(const CWnd& window, QPoint onScreen);
    // It is gone, or does something.
    void Leave();
    // Says what there is to say without waiting for the mouse to rest.
    void Tell();

protected:
    void timerEvent(QTimerEvent* event) override;

private:
    struct Tool {
        HWND window;
        ToolTip tip;
        friend bool operator==(const Tool&, const Tool&) = default;
    };
    TipWindow();
    std::optional<Tool> FindTool() const;
    void Show(const Tool& tool);

    HWND over_;
    QPoint at_;
    std::optional<Tool> told_;
    int looks_ = 0; // since it was told; what is under the mouse may change
    QBasicTimer timer_;
};
