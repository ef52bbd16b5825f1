// Says above the pages of a window that their prices stand still, also where a page fills the screen and neither title
// nor status bar shows. A line that is back within a moment disturbs nobody.
#pragma once

#include "ui/Timer.h"
#include "ui/Wnd.h"

class CLineDownWnd : public CWnd
{
public:
    static constexpr int kID = 48501;

    bool Create(CWnd& frame) { return CWnd::Create({.parent = &frame, .id = kID, .style = WS_CHILD}); }
    void Place(const CRect& pages);
    void SetReason(CString reason); // empty: the prices live

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}

private:
    void ComeToFront();

    CString reason_;
    CRect pages_;
    CTimer clock_{this, &CLineDownWnd::ComeToFront}; // again and again: a page that opens meanwhile covers it
};
