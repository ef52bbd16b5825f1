// A text inside a notice that the customer can click. It has the command of its id.
#pragma once

#include "core/Color.h"
#include "ui/Wnd.h"

// Keeps its text, colors and hover state itself, and repaints when one of them really changes.
class CLinkStatic : public CWnd
{
public:
    ~CLinkStatic() override { DestroyWindow(); }
    bool Create(CWnd& parent, int id, const CRect& rect = {});

    void SetLinkText(const CString& text) { Change(text_, text); }
    void SetBackColor(COLORREF color) { Change(backColor_, color); }
    void SetLinkColor(COLORREF color) { Change(linkColor_, color); }

protected:
    void OnPaint() override;
    // OnPaint fills the whole client area, so erasing first would only flicker.
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint) override { Change(isHovered_, true); }
    void OnMouseLeave() override { Change(isHovered_, false); }
    void OnLButtonDown(Keys, CPoint) override;
    bool OnSetCursor(CPoint) override;

private:
    template <class T>
    void Change(T& member, const T& value)
    {
        // Stores the new value in any case, but asks for a repaint only if it differs from the old
        // one. Mouse moves thus cost nothing while the link is already hovered.
        if (std::exchange(member, value) != value) Invalidate();
    }

    CString text_;
    COLORREF backColor_ = RGB(255, 255, 255);
    COLORREF linkColor_ = RGB(0, 0, 255);
    bool isHovered_ = false;
};
