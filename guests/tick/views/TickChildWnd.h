// The base of every view of a symbol's page. A view is a class with a record, whose name stands in pane/ViewKinds.cpp.
// It keeps no key: it asks for symbol and settings each time, and only through the operations of its owner below, for
// which other hosts than the pane answer in their own way.
#pragma once

#include "chart/ToolPaneBase.h"
#include "draw/Fonts.h"
#include "resources/colors/Schemes.h"
#include "ui/Timer.h"

class CColorSet;
class CLinkStatic;
class CStockKey;
class CTickModeData;
class CTickPaneWnd;
class RvNotify;

// The number in one of the symbol's extended attributes; none when it has no such.
std::optional<int> GetExtAttrInt(const CStockKey& key, int attribute);

class CTickChildWnd : public CToolPaneBase
{
public:
    CTickChildWnd();
    ~CTickChildWnd() override;

    // --- For its owner. The window is made when the view is first shown, hidden and without a size; its id is the
    // kind.
    virtual void SetOwner(CWnd* owner, int kind);
    int GetViewKind() const { return kind_; }
    bool EnsureChildViewCreated(CWnd& parent);
    virtual bool IsViewAvailable() const { return true; } // for the current symbol; asked without a window too

    // --- What the owner tells the views that it shows. Each repaints, unless it is overridden.
    virtual void OnShowView(bool shown); // after ShowWindow and with its size; a hidden view has missed all news
    virtual void OnSymbolChanged() { Invalidate(); }                          // there is another key, or none
    virtual void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol); // the key has the data by now
    virtual void OnDataReload() { Invalidate(); }
    virtual void OnSettingsChanged() { Invalidate(); }     // fonts
    virtual void OnChartOptionsChanged() { Invalidate(); } // any of TickChartOptions
    virtual void OnColorSetChanged() { Invalidate(); }     // to the hidden views too
    virtual void OnResumeUpdate() { ShowNews(); }
    virtual void OnPaneActivate(bool /*active*/) {} // an inactive pane has no key
    // They are also sent WM_KEYDOWN, WM_VSCROLL for the wheel, and the WM_KYSNEWS that may concern charts.

    // --- Charts.
    PaneMask GetPaneMask() const override { return PaneMask::TickView; }
    virtual bool UsesDrawingTools() const { return false; }
    virtual bool IsToolTarget() const { return false; } // before the other charts of its pane: the mouse is on it
    virtual CTickChildWnd* GetToolView() { return UsesDrawingTools() ? this : nullptr; } // it, or a chart inside it
    virtual void OnInspectMode(bool /*on*/) {}
    virtual void OnInspectIndex(int /*trade*/) {} // the intraday chart's inspector stands on this trade

    // --- The room that the quote of the current symbol needs.
    virtual int CalcPreferredHeight() const;
    int CalcSideWidthByDigits() const;
    int CalcSideWidthByText() const;
    int CalcHeaderHeight() const; // of a list with two rows

    // --- Its owner. Null where there is none.
    virtual CWnd* GetOwnerPane() const;
    virtual CTickPaneWnd* GetEnclosingTickPane() const;
    virtual bool IsOwnerReady() const;
    virtual CStockKey* GetCurrentStockAttr() const;
    virtual CTickModeData* GetPaneModeData() const;
    virtual bool IsOwnerUpdateSuspended() const;
    virtual void SetOwnerDeferredUpdate();
    virtual void SetOwnerModified(); // the view has changed the settings, and the page is to keep them

    const CColorSet& GetColorSet() const;
    COLORREF GetColor(color::Slot slot) const;
    const CFontRef& GetModeFont(FontKind kind, int steps = 0) const; // steps: -1 is one size smaller
    int GetFontHeight(FontKind kind, int steps = 0) const { return GetModeFont(kind, steps).GetHeight(); }
    int GetRowHeight(int steps = 0) const; // for texts and digits, with a pixel between rows
    int GetTextWidth(FontKind kind, std::string_view text, int steps = 0) const;
    static constexpr int AddRowSpacing(int height) { return height * 108 / 100; }

protected:
    // For news of the market: the first repaints at once, a flood of them some twenty times a second, and none while
    // the owner's updates are suspended.
    void InvalidateSoon();
    virtual void ShowNews() { Invalidate(); } // when that time has come
    bool IsSymbolArriving() const;            // then no news wait: the trades follow the quote at once

    // OnPaint calls these three while the owner is ready. The first fills the ground.
    virtual void OnPaintPrepare(CDC& dc);
    virtual void OnPaintDraw(CDC&) {}
    virtual void OnPaintFinish(CDC&) {}

    // In place of the content. True: there is such a notice, and nothing else is to be drawn.
    virtual bool DrawUnsupportedNotice(CDC& dc); // it fills the pane in place of a view that the symbol lacks
    bool DrawDataNotice(CDC& dc, const CStockKey& key) const;
    virtual CString GetDataNotice(const CStockKey& key) const; // empty: the customer may see this symbol's day
    void PlaceLink(); // to a program that shows the day: for views with such a notice, when anything about it changes
    void DrawNotice(CDC& dc, const CString& text) const;
    bool IsSubchartShown() const;
    bool IsEODOrClosed() const;

    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;

private:
    void OnPauseOver();

    WndPtr<CWnd> owner_;
    int kind_ = 0;
    CTimer pause_{this, &CTickChildWnd::OnPauseOver};
    bool isRepaintDue_ = false;
    std::unique_ptr<CLinkStatic> link_; // only while a notice has it
};
