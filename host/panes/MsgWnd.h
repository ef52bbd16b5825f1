// One line of text in place of what a pane shows, or above it: that data are on their way, or why there are none.
#pragma once

#include "draw/Fonts.h"
#include "ui/Wnd.h"

class CMsgWnd : public CWnd
{
public:
    static constexpr int kID = 25218;

    CMsgWnd();
    ~CMsgWnd() override;

    // Hidden at first. It has the colors of its main window.
    bool Create(CWnd& parent);

    void SetText(const CString& text);
    const CString& GetText() const { return text_; }
    void ShowMsg(bool show); // in front of its siblings

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnSize(CSize) override { Invalidate(); }

private:
    void OnColorsChanged() { Invalidate(); }

    CString text_;
    CModeFontSet fonts_;
};
