// The label on an axis that tells the value or the date under a tool.
#pragma once

#include "ui/Font.h"
#include "ui/Wnd.h"

class CToolYValueWnd : public CWnd
{
public:
    static CRect CalcTextRect(const CFont& font, const CString& text); // at (0, 0); empty for an empty text

    // Makes its window on the chart when first needed. An empty text hides it.
    void ShowText(CWnd& chart, const CFont& font, const CString& text, CPoint topLeft);
    void Hide() { ShowWindow(false); }

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
};
