// The pane that compares the returns of its symbol with those of up to six others: a row about its own symbol, the
// chart, and below it the range of days.
#pragma once

#include "chart/DateRangeBar.h"
#include "market/pane/OverviewPaneWnd.h"
#include "market/performance/EffectCompareWnd.h"
#include "symbols/StockList.h"
#include "ta/charts/TitleLine.h"
#include "ui/Timer.h"

class CEffectPaneWnd : public COverviewPaneWnd
{
public:
    CEffectPaneWnd();
    ~CEffectPaneWnd() override;

    void ApplyModeSetting(const CModeData& changed) override;
    CString GetTitle(Title title) const override;
    CString GetSymbolId() const override;
    CStockList* GetStockList() const override { return list_.get(); }
    bool CanTakeSymbol(const CString& symbol) const override;
    bool WantsKeyMessage(const Msg& msg) const override;
    CToolWnd* GetToolWindow() const override { return chart_.get(); }

    // --- For its chart.
    CEffectModeData& GetSettings() const;
    const CComparison& GetComparison() const { return comparison_; }

protected:
    void Subscribe() override;
    void Unsubscribe() override;
    void OnNews(const RvNotify& notify) override;
    bool* GetShowTitle() const override { return &GetSettings().drawTitle; }
    void Layout() override;
    bool OnCreate() override;
    void DrawBody(CDC& dc) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;
    void OnKeyDown(Key key) override;
    void OnContextMenu(CPoint onScreen) override;

private:
    void HandleCommands();
    void OpenStockList();
    void OnReloadData(); // he wants all data anew
    void Reload();       // what it compares, or the range, is another one
    void OnToolState(int kind, bool on);
    void TellOfDuplicates();
    void CloseAlertInspector(); // its symbols are others now

    // --- Symbol and list
    bool OnSetSymbol(const CString& symbol);
    bool OnListChanged(const CListID& list);
    bool CanStepSymbol() const;
    void StepSymbol(int step);
    void RotateSymbol();

    // --- Period, range and the others
    bool IsPeriodChosen(int place) const;
    bool IsRangeChosen(int place) const;
    void ChoosePeriod(int place);
    void ChooseRange(int place);
    std::optional<CString> AskForCompared(); // as typed beside the tool bar, or searched for
    void AddCompared();
    void RemoveCompared();
    void OnOthersChanged();

    // --- The row about its symbol: EffectTitle.cpp
    struct TitleItem;
    std::vector<TitleItem> GetTitleItems() const;
    void DrawTitleRow(CDC& dc);

    CComparison comparison_;
    std::shared_ptr<CStockList> list_;
    const std::unique_ptr<CEffectCompareWnd> chart_ = std::make_unique<CEffectCompareWnd>(*this);
    CDateRangeBar range_;
    CTitleLine title_;
    CTimer rotation_{this, &CEffectPaneWnd::RotateSymbol};
};
