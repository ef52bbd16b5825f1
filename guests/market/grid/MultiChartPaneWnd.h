// The pane that shows the day of many symbols at once, in a grid of small charts with one scale.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "market/grid/MultiChartBase.h"
#include "market/grid/MultiChartModeData.h"
#include "market/pane/OverviewPaneWnd.h"

class CMultiChartPaneWnd : public COverviewPaneWnd
{
public:
    CMultiChartPaneWnd();
    ~CMultiChartPaneWnd() override;

    void ApplyModeSetting(const CModeData& changed) override;
    CString GetTitle(Title title) const override;
    CToolWnd* GetToolWindow() const override { return const_cast<CMultiChartBase*>(&grid_); }
    CStockList* GetStockList() const override { return grid_.GetList(); }
    bool CanTakeSymbol(const CString& symbol) const override; // it turns to those of its list alone

    CMultiChartModeData& GetMultiChartModeData() const;
    CMultiChartBase& GetGrid() { return grid_; }
    void InvalidateOrDefer(CWnd& view, const CRect& rect);

protected:
    void Subscribe() override { grid_.Initialise(); }
    void Unsubscribe() override { grid_.Unsubscribe(); }
    void OnNews(const RvNotify& notify) override;
    void Layout() override;
    bool OnCreate() override;
    void OnKeyDown(Key key) override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;
    void OnContextMenu(CPoint onScreen) override;

private:
    void OnKysNews(const KYSNotify& notify);
    bool OnSetSymbol(const CString& symbol);
    bool OnSetSymbolList(const CListID& list);
    void ShowSymbolMenu(int cell);

    CMultiChartBase grid_;
};
