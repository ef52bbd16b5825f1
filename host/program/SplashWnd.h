// The picture that stands on the screen while the program starts or ends.
#pragma once

#include "core/Thread.h"
#include "ui/Bitmap.h"
#include "ui/Wnd.h"

class CSplashWnd : public CWnd
{
public:
    enum class Occasion { Start, Exit };
    explicit CSplashWnd(Occasion occasion);
    ~CSplashWnd() override { DestroyWindow(); }

    static std::unique_ptr<CSplashWnd> Show(Occasion occasion); // null where the settings want none

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnClose() override {} // only the program closes it

private:
    void Open();

    CWorkerThread watchdog_; // of an end that never comes
    CBitmap picture_;
    CString text_;
    CRect textRect_;
    COLORREF textColor_;
};
