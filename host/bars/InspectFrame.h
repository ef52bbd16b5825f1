// A small window beside the work, which never takes the keyboard. The customer moves it by its ground and sizes it by
// its border.
#pragma once

#include "ui/FrameDrag.h"

class CInspectFrame : public CWnd
{
protected:
    bool CreateInspectFrame(CWnd& frame, int id, const CString& title);

    virtual void OnDragged() {} // he has let it go

    bool OnSetCursor(CPoint at) override;
    void OnLButtonDown(Keys, CPoint at) override;
    void OnMouseMove(Keys, CPoint at) override { drag_.Follow(ClientToScreen(at)); }
    void OnLButtonUp(Keys, CPoint) override;
    void OnCaptureLost() override { drag_.End(); }

private:
    CFrameDrag drag_;
};
