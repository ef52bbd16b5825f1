// The newest signals as a ticker, one after the other.
#pragma once

#include "alerts/signals/SignalRowMaker.h"
#include "alerts/trades/TradeMarqueeItem.h"

class CSignalPaneWnd;

class CSignalMarqueeWnd final : public CMarqueeWnd
{
public:
    explicit CSignalMarqueeWnd(CSignalPaneWnd& pane) : pane_(pane) {}

    bool Create();
    void ApplySpeed();     // and the size of letters
    void RefreshSymbols(); // more is known of them
    void ShowSignals();    // some may have come

protected:
    bool LoadInitialItems(Items& items) override;
    void AppendItems(Items& items) override;
    const CFontRef& GetFontRef(FontKind kind) const override;
    void DrawBackground(CDC& dc) override;
    void OnItemContextMenu(const Hit& hit, CPoint onScreen) override;
    void OnEmptyContextMenu(CPoint onScreen) override;
    void OnItemClick(const Hit& hit) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;

private:
    std::shared_ptr<CTradeMarqueeItem> MakeItem();

    CSignalPaneWnd& pane_;
    CSignalRowMaker maker_;
    bool saysNone_ = false;
};
