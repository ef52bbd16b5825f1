// The column at the left of a K chart that lists the values of one bar.
#pragma once

#include "ui/Wnd.h"

class CKChartPaneWnd;

class CInspectWnd : public CWnd
{
public:
    explicit CInspectWnd(const CKChartPaneWnd& pane) : pane_(pane) {}

private:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}

    const CKChartPaneWnd& pane_;
};
