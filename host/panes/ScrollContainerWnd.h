// A level scroll bar that keeps its own position. Its parent is painted anew whenever that changes, and asks for it.
// For windows of plug-ins, which make it by its class name.
#pragma once

#include "kyUI/FlatControls.h"

class CScrollContainerWnd : public CWnd
{
public:
    CScrollContainerWnd();

    // What is not given stays as it is.
    struct Range {
        std::optional<int> least;
        std::optional<int> most;
        std::optional<int> position;
        std::optional<int> page;
    };
    void SetRange(const Range& range);
    int GetPosition() const { return bar_.GetScrollPos(); }
    void ShowScrollBar(bool show) { bar_.ShowWindow(show); }
    void ColorSetChange();

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { bar_.MoveWindow(GetClientRect()); }
    void OnEraseBkgnd(CDC& dc) override;

private:
    void OnHScroll(ScrollCode code, int position);

    CFlatScrollbar bar_{CScrollBar::Direction::Horizontal};
};
