// Keeps a window along the lower edge of a main window, as high as that window wants to be.
#pragma once

#include "ui/Frame.h"

class CBottomBarHost : public CControlBar
{
public:
    CBottomBarHost();
    ~CBottomBarHost() override;

    // Hidden at first. The held window has an object, and gets its window here; it is gone before the host's object.
    bool Create(CFrameWnd& frame, int id, const CString& title, CWnd& held, int heldId);
    void SetHeldHeight(int height);
    void ShowBar(bool show);

    CSize CalcFixedLayout(bool horizontal) const override;

protected:
    void OnSize(CSize size) override;
    void OnEraseBkgnd(CDC& dc) override;

private:
    void OnColorsChanged() { Invalidate(); }

    CWnd* held_ = nullptr;
    int height_ = 0;
};
