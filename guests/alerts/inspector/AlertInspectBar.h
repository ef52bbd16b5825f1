// The small window that lists the alerts which one symbol had today, numbered down from their count. It comes up beside
// a symbol's mark and never takes the keyboard.
#pragma once

#include "bars/InspectFrame.h"
#include "draw/Fonts.h"
#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"

class CAlertInspectBar : public CInspectFrame, public IAlertInspector, private IZelkSymbolAlertDataSink
{
public:
    explicit CAlertInspectBar(CWnd& frame);
    ~CAlertInspectBar() override;

    void Show(const CString& symbol, AlertSide side, CPoint onScreen, CWnd& owner) override;
    const CString& GetSymbol() const override { return symbol_; }
    void Hide() override { ShowWindow(false); }

    // As they stand from the top: number, time, condition and source.
    using Row = std::array<CString, 4>;
    const std::vector<Row>& GetRows() const { return rows_; }

protected:
    void OnDestroy() override;
    void OnClose() override { Hide(); }
    void OnShowWindow(bool show) override;
    void OnSize(CSize size) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;

private:
    void OnAlertArrived(const SymbolAlert& item) override;
    void OnReset() override { Hide(); }
    void OnReload() override { ReadRows(); }

    bool MakeWindow();
    void ReadRows();
    void Refresh();
    void MoveTo(CPoint onScreen);
    std::array<int, 4> MeasureColumns(const CFont& font) const;
    int GetVisibleRows() const;
    void ShowScrollBar();
    void ScrollTo(int row);
    void OnVScroll(ScrollCode, int position) { ScrollTo(position); }
    void OnCheckTool(HWND window);

    CWnd& frame_;
    CVariantButton close_{CVariantButton::Sign::Close}; // no keyboard and no caption would do it
    CFlatScrollbar scrollBar_;
    CModeFontSet fonts_;
    CString symbol_;
    CString title_;
    AlertSide side_ = AlertSide::None;
    std::vector<Row> rows_;
    HWND owner_;
};
