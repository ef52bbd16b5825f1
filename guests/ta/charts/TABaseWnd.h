// The base of the windows that a K chart pane shows, one for each family of chart types. The pane makes them by class
// name, keeps symbol and settings, and tells them what has changed. All have the symbol's name at their upper left,
// over which the customer can type another one.
#pragma once

#include "chart/ToolPaneBase.h"
#include "draw/Fonts.h"
#include "ta/charts/TitleLine.h"
#include "ui/ScrollBar.h"

class CColorSet;
class CKChartModeData;
class CKChartPaneWnd;
class CKYSymbolEditToolBar;
class CStockKey;
class CTAObj;
class RvNotify;

class CTABaseWnd : public CToolPaneBase
{
public:
    CTABaseWnd();
    ~CTABaseWnd() override;

    bool Create(CKChartPaneWnd& pane, int id);

    // The period in which a symbol can be shown when the settings ask for theirs.
    static int CheckFreqData(const CStockKey& key, const CKChartModeData& settings);

    // --- What the pane tells it.
    virtual void Reload() = 0; // another symbol or period, or it is shown again
    virtual void OnHidden() {} // it subscribes nothing until the next Reload
    virtual void OnDataNotify(const RvNotify& notify) = 0;
    virtual void OnIndicatorsChange() { Reload(); }
    virtual void RecalcLayout() = 0; // size, fonts, or switches that change only the look
    enum class Zoom { Narrower, Wider, Usual };
    virtual void OnZoomCommand(Zoom) {}
    virtual void OnHScroll(ScrollCode, int /*position*/) {}
    virtual void OnVScroll(ScrollCode, int /*position*/) {}
    virtual bool ScrollBars(int /*bars*/) { return false; } // to older ones when negative. False: it stays
    virtual bool OnKey(Key) { return false; }               // that neither a tool nor the pane has taken
    virtual void RefreshToolValue() {}                      // the inspector was switched on

    // --- What the pane asks.
    virtual bool HasVScrollBar() const { return false; }
    virtual std::optional<int> HitChart(CPoint) const { return {}; } // as the settings count them
    virtual std::vector<InspectRow> GetInspectRows() const { return {}; }
    // A row of titles and one for each bar; empty when it has nothing to export.
    virtual std::vector<std::vector<CString>> GetExportTable() const { return {}; }
    const CRect& GetMarginRect() const { return title_.GetNameRect(); }
    virtual CRect GetCompareTitleRect() const { return {}; }

    PaneMask GetPaneMask() const override { return PaneMask::TechnicalChart; }
    bool AllowsPlacement() const override;
    void InitToolFont(CModeFontSet& fonts) const override;

protected:
    // As long as it has its window.
    CKChartPaneWnd& GetHostPane() const { return *pane_; }
    CKChartModeData& GetHostModeData() const;
    const CStockKey& GetHostStockKey() const;
    const CModeFontSet& GetFonts() const;
    const CColorSet& GetColors() const;

    CString GetSymbolText(const CString& symbol) const; // as titles name it
    // Takes the title's line from the top of the room, unless the customer has switched it off.
    void LayoutTitle(CRect& room);
    // In place of the chart, where the customer has no right to it or there is no symbol. False: nothing is wrong.
    bool DrawAccessMessage(CDC& dc, const CRect& rect) const;
    void DrawMessage(CDC& dc, const CRect& rect, const CString& message) const;

    // By how much the view moves, whose page may be less than all that it shows.
    static int GetScrollStep(ScrollCode code, int position, const SCROLLINFO& view);
    // The active tool comes first. The command is posted, for it may end this window or open a dialog.
    void OnChartDblClk(Keys keys, CPoint at, std::optional<CommandId> command);

    void OnSize(CSize) override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnKeyDown(Key key) override;
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

    CTitleLine title_;

private:
    virtual int GetBarsOfWheel() const { return 1; }
    void OnSymbolBarDue();
    void ShowSymbolBar();
    void HideSymbolBar();
    bool OnSymbolTyped();

    CKChartPaneWnd* pane_ = nullptr;
    const std::unique_ptr<CKYSymbolEditToolBar> symbolBar_;
    CString namedSymbol_; // in the title
};
