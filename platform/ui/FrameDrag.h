// Moves and sizes a top-level window that draws its own frame. Its owner holds the mouse meanwhile, and passes it on.
#pragma once

#include "ui/Wnd.h"

class CFrameDrag
{
public:
    static constexpr int kBorder = 4;

    // At a point of the window: on the border it is sized, elsewhere moved.
    void Begin(CWnd& window, CPoint at, CSize least);
    void Follow(CPoint onScreen);
    void End() { window_ = nullptr; }
    bool IsActive() const { return static_cast<bool>(window_); }

    static bool IsOnBorder(const CWnd& window, CPoint at);
    static void SetBorderCursor(const CWnd& window, CPoint at);

private:
    WndPtr<CWnd> window_;
    CRect start_;
    CPoint grabbed_;
    CPoint edge_; // -1 left or top, 1 right or bottom, 0 neither
    CSize least_;
};

// As little moved as it takes to lie on a monitor, with its top edge first.
CRect MoveOntoScreen(const CRect& rect);
// A window that he can size gets as small as its monitor, whatever its least size was.
void MoveOntoScreen(CWnd& window);

// After a monitor has gone: what he could hardly reach any more comes back, hidden windows too.
void FetchLostWindows();

// The user cannot make this top-level window smaller.
void SetMinimumSize(CWnd& window, CSize size);
CSize GetMinimumSize(const CWnd& window);
