// The pane for a market's bids and asks: a chart of one of ten statistics above a table of all of them.
#pragma once

#include "kyStock/StockkeyPool.h"
#include "market/bidask/BidAskModeData.h"
#include "market/bidask/BidAskRows.h"
#include "market/bidask/BidAskSplitWnd.h"
#include "market/pane/OverviewPaneWnd.h"

class CBidAskPaneWnd : public COverviewPaneWnd
{
public:
    CBidAskPaneWnd();
    ~CBidAskPaneWnd() override;

    void ApplyModeSetting(const CModeData& changed) override;
    CString GetTitle(Title title) const override;
    CToolWnd* GetToolWindow() const override;
    bool HandleShortcut(const CString& code) override;
    bool WantsKeyMessage(const Msg& msg) const override;
    CString GetSymbolId() const override { return GetBidAskModeData().id; }

    // --- For its views.
    CBidAskModeData& GetBidAskModeData() const;
    CStockKey* GetStockKey() const { return pool_.GetPoolStockKey(GetBidAskModeData().id); }
    const CBidAskRows& GetRows() const { return rows_; }
    bool CountsSingly() const;                // a market so small that lots are not told in ten thousands
    CString GetStatisticName(int type) const; // with its unit
    bool ShowStatistic(int type);             // of the chart, from 1 on. False: it is shown already
    void KeepSplitSizes(int top, int down);
    CBidAskSplitWnd& GetSplit() { return split_; }

protected:
    void Subscribe() override;
    void Unsubscribe() override;
    void OnNews(const RvNotify& notify) override;
    bool* GetShowTitle() const override { return &GetBidAskModeData().showTitle; }
    void Layout() override;
    void CompleteMenu(CMenu& menu) override;
    bool OnCreate() override;
    void DrawBody(CDC& dc) override;
    void OnKeyDown(Key key) override;
    bool OnMouseWheel(Keys, int steps, CPoint) override;

private:
    void HandleCommands();
    bool OnSetSymbol(const CString& symbol);
    void ChooseStatistic(int place);
    bool HasStatistic(int place) const { return GetBidAskModeData().type == place + 1; }
    void ChoosePeriod(int place);
    bool HasPeriod(int place) const;
    void OnToolState(int kind, bool on);
    void SetFrequency(int frequency);
    void BeginRows();
    int GetTitleHeight() const;

    CStockkeyPoolMgr pool_;
    CBidAskRows rows_;
    CBidAskSplitWnd split_;
};
