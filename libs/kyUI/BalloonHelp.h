// A few words in a balloon that points at something. It closes by itself; the object stays its owner's, for the next.
#pragma once

#include "core/Color.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

class CBalloonHelp : public CWnd
{
public:
    struct Content {
        CString title;
        CString text;
        int timeout = -1;        // milliseconds; -1: none
        int mouseTolerance = -1; // it closes when the mouse has moved further; -1: it does not
        std::optional<COLORREF> ground;
        std::optional<COLORREF> color;
    };

    CBalloonHelp();
    ~CBalloonHelp() override;

    bool Create(CWnd& parent, CPoint anchor, const Content& content); // in place of the one that is shown

protected:
    void OnPaint() override;
    void OnLButtonDown(Keys, CPoint) override { DestroyWindow(); }
    void OnCancelMode() override { DestroyWindow(); }

private:
    void WatchMouse();

    Content content_;
    CPoint mouse_;
    CPoint corner_; // that is nearest to the anchor
    CTimer end_{this, &CWnd::DestroyWindow};
    CTimer watch_{this, &CBalloonHelp::WatchMouse};
};
