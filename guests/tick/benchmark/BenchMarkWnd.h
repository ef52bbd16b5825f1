// What the page's symbol is measured against, mostly an index: its quote, for a market the orders and trades of all its
// stocks, and its intraday chart. The name gives it to the linked panes, and a double click on it opens it.
#pragma once

#include "tick/intraday/TickChartWnd.h"

class CBenchMarkWnd : public CTickChartWnd
{
public:
    CBenchMarkWnd();
    ~CBenchMarkWnd() override;

    CRect GetLinkRect() const { return link_; } // the name, as it was last painted

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnChartOptionsChanged() override;
    void OnSettingsChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

    // The chart stands on the benchmark, and on settings that follow those of the page.
    CStockKey* GetCurrentStockAttr() const override { return benchmark_.get(); }
    CTickModeData* GetPaneModeData() const override { return settings_.get(); }

    bool UsesDrawingTools() const override { return false; }
    bool IsToolTarget() const override { return false; }
    bool CanInspect() const override { return false; }

protected:
    std::vector<DealMark> LoadDealMarks() const override { return {}; }
    CRect GetChartRoom() const override;
    int GetSessionTailMinutes() const override;

    void OnPaintDraw(CDC& dc) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    void OnMouseMove(Keys keys, CPoint at) override;
    void OnMouseLeave() override { SetHovered(false); }
    bool OnSetCursor(CPoint at) override;

private:
    void DrawStatusBanner(CSketchLayer&) const override {}
    void ChooseBenchmark();
    void FollowSettings();
    void SetHovered(bool isHovered);
    void LinkBenchmark(bool opens);

    bool HasStatistics() const;
    int GetTitleHeight() const { return GetFontHeight(FontKind::Text, 1) + 2; }
    void DrawTitle(CDC& dc);
    void DrawQuoteGrid(CDC& dc, int top) const;
    void DrawStatistics(CDC& dc, int top) const;

    const std::unique_ptr<CTickModeData> settings_;
    std::unique_ptr<CStockKey> benchmark_;
    CRect link_;
    bool isHovered_ = false;
};
