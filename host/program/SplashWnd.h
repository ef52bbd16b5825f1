// The picture that stands on the screen while the program starts or ends.
#pragma once

#include "ui/Bitmap.h"
#include "ui/Wnd.h"

class CSplashWnd : public CWnd
{
public:
    enum class Occasion { Start, Exit };
    explicit CSplashWnd(Occasion occasion);
    ~CSplashWnd() override { DestroyWindow(); }

    void Show();

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnClose() override {} // only the program closes it

private:
    CBitmap picture_;
    CString text_;
    CRect textRect_;
    COLORREF textColor_;
};
