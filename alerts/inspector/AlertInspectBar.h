// The small window that lists the alerts which one symbol had today, numbered down from their count. It comes up beside
// a symbol's mark and never takes the keyboard.
#pragma once

#include "draw/Fonts.h"
#include "kyUI/FlatControls.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "ui/Wnd.h"

class CAlertInspectBar : public CWnd, public IAlertInspector
{
public:
    explicit CAlertInspectBar(CWnd& frame);
    ~CAlertInspectBar() override;

    void Show(const CString& symbol, AlertSide side, CPoint onScreen, CWnd& owner) override;
    const CString& GetSymbol() const override { return symbol_; }
    void Hide() { ShowWindow(false); }

    // As they stand from the top: number, time, condition and source.
    using Row = std::array<CString, 4>;
    const std::vector<Row>& GetRows() const { return rows_; }

protected:
    void OnClose() override { Hide(); }
    void OnShowWindow(bool show) override;
    void OnSize(CSize) override { ShowScrollBar(); }
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;

private:
    bool MakeWindow();
    void Refresh();
    void MoveTo(CPoint onScreen);
    std::array<int, 4> MeasureColumns(const CFont& font) const;
    int GetVisibleRows() const;
    void ShowScrollBar();
    void ScrollTo(int row);
    void OnVScroll(ScrollCode, int position) { ScrollTo(position); }
    void OnCheckTool(HWND window);

    CWnd& frame_;
    CFlatScrollbar scrollBar_;
    CModeFontSet fonts_;
    CString symbol_;
    CString title_;
    std::vector<Row> rows_;
    HWND owner_;
};
