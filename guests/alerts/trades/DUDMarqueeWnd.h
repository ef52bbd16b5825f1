// The trades of a list as a ticker: the last one of each symbol, again and again.
#pragma once

#include "alerts/pane/TSPaneView.h"
#include "alerts/trades/TradeInbox.h"
#include "alerts/trades/TradeMarqueeItem.h"

#include <list>
#include <set>

// The newest first, one for each symbol. They pass one by one, and begin again when all have passed: a symbol that
// trades all the time waits for the others too.
class DUDMarqueeFeed
{
public:
    void Add(CTradeRow row);
    std::optional<CTradeRow> Next();
    const std::list<CTradeRow>& GetRows() const { return rows_; }

private:
    std::list<CTradeRow>::const_iterator FindWaiting() const;

    std::list<CTradeRow> rows_;
    std::set<CString> passed_;
    CString last_; // still in sight
};

class DUDMarqueeWnd : public CMarqueeWnd, public ITSPaneView
{
public:
    DUDMarqueeWnd();
    ~DUDMarqueeWnd() override;

    bool Create(DUDPaneWnd& pane) override;
    void Destroy() override { DestroyWindow(); }
    void Setup() override;
    void Move(const CRect& client, int titleHeight) override;
    void DrawHeader(CDC& dc, const CRect& title) override;
    void OnFontChanged() override;
    void OnColorChanged() override { Invalidate(); }
    void SetActive(bool active) override;
    bool SetFrozen(bool frozen) override { return SetHold(frozen); }
    void SetSpeed(int speed) override { settings.SetSpeed(speed); }
    void OnDataNotify(const RvNotify& notify) override;
    std::vector<CString> GetSymbols() const override;

protected:
    bool LoadInitialItems(Items& items) override;
    void AppendItems(Items& items) override;
    const CFontRef& GetFontRef(FontKind kind) const override;
    void DrawBackground(CDC& dc) override;
    void OnItemContextMenu(const Hit& hit, CPoint onScreen) override;
    void OnEmptyContextMenu(CPoint onScreen) override;
    void OnItemClick(const Hit& hit) override;
    void OnLButtonDblClk(Keys keys, CPoint at) override;
    void OnDestroy() override;

private:
    void TakeTrades();
    void Add(const auto& trades);
    std::shared_ptr<CTradeMarqueeItem> MakeItem();

    DUDPaneWnd* pane_ = nullptr;
    CTradeRowMaker maker_;
    DUDMarqueeFeed feed_;
    std::unique_ptr<CTradeInbox> inbox_;
    bool isActive_ = false;
};
