// The alerts of the day: a table under tabs for long and short, by time or by symbol, sorted and filtered.
#pragma once

#include "ZelkSymbolAlertData/SymbolAlertData.h"
#include "alerts/list/AlertGrid.h"
#include "alerts/list/AlertTitleWnd.h"
#include "alerts/pane/TSPaneView.h"
#include "alerts/pane/TableSides.h"
#include "panes/PaneTabCtrl.h"

// Plugs a grid of alerts into a pane through ITSPaneView and follows the alert data as a private
// sink. The three notices of the data, an arrival, a reset and a reload, all lead to Refresh.
// ListWanted and GetView return the two inputs that BuildAlertRows takes: the alerts, and the
// choice of side, filter and order. Tabs, title, grid and scroll bar have private handlers, so the
// pane reaches the list through the interface.
class CAlertListWnd : public CWnd, public ITSPaneView, private IZelkSymbolAlertDataSink
{
public:
    CAlertListWnd();
    ~CAlertListWnd() override;

    bool Create(DUDPaneWnd& pane) override;
    void Destroy() override { DestroyWindow(); }
    void Setup() override;
    void Move(const CRect& client, int titleHeight) override;
    void DrawHeader(CDC&, const CRect&) override {} // the title is a window of its own
    void OnFontChanged() override;
    void OnColorChanged() override;
    void SetActive(bool active) override;
    bool SetFrozen(bool frozen) override;
    bool ScrollByKey(const Key& key) override;
    void OnDataNotify(const RvNotify& notify) override;
    std::vector<CString> GetSymbols() const override;

    // Needs grid_ to be set: it starts as null and is dereferenced here without a check.
    const CAlertGrid& GetGrid() const { return *grid_; }

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaint() override;
    // Nothing is erased before painting, so OnPaint has to fill whatever the child windows leave
    // bare.
    void OnEraseBkgnd(CDC&) override {}
    bool OnMouseWheel(Keys keys, int steps, CPoint at) override;

private:
    // The alert itself is not looked at, as a new one can change which row stands for its symbol.
    void OnAlertArrived(const SymbolAlert&) override { Refresh(); }
    void OnReset() override { Refresh(); }
    void OnReload() override { Refresh(); }

    void Refresh(); // once for all that comes at the same time
    void ShowRows();
    std::vector<SymbolAlert> ListWanted() const;
    AlertView GetView() const;
    void Layout();
    void ShowScrollBar();
    void ScrollTo(int row);

    void OnTab(int tab);
    void SetOrder(bool bySymbol);
    void OnFilter(AlertView::Filter kind, const CString& text);
    void SetFilter(AlertView::Filter kind, const CString& text);
    void SortBy(int column);
    void OnColumnResized(int column, int width);
    void FitColumn(int column);
    void FitColumns();
    void OnVScroll(ScrollCode code, int position);
    void ScrollColumns(CListGridWnd::Page page);
    void ChooseSources();

    DUDPaneWnd* pane_ = nullptr;
    std::unique_ptr<CAlertGrid> grid_;
    std::unique_ptr<CAlertTitleWnd> title_;
    CPaneTabCtrl tabs_;
    CTableSides sides_;
    int titleHeight_ = 0;
    bool isActive_ = false;
    bool isFrozen_ = false;
    bool isDue_ = false; // rows have changed meanwhile
};
