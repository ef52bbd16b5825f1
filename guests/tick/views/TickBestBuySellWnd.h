// The best bids and asks of a symbol, with bars for their volumes where there is room.
#pragma once

#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "tick/views/TickFieldWnd.h"

class CTickBestBuySellWnd : public CTickFieldWnd
{
protected:
    virtual int GetLevelCount(const CStockKey& key) const; // 0: it has no book
    void DrawAll(CDC& dc, const CRect& area, CStockKey& key) override;
};

// The same with a button that stacks the asks above the bids, and a scroll bar.
class CTickBestBuySellExWnd2 : public CTickBestBuySellWnd
{
public:
    static constexpr ControlId<CFlatScrollbar> kScrollBar{7600};
    static constexpr ControlId<CKYTwoStateBtn> kArrangement{8987};

    CTickBestBuySellExWnd2();

    void OnSymbolChanged() override { PrepareScroll(); }
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;

protected:
    int GetLevelCount(const CStockKey& key) const override;
    COLORREF GetFieldColor(int field, int value) const override;
    void DrawAll(CDC& dc, const CRect& area, CStockKey& key) override;
    bool OnCreate() override;
    void OnSize(CSize) override { PrepareScroll(); }

private:
    bool IsStacked() const;
    void ToggleArrangement();
    void PrepareScroll();
    void OnVScroll(ScrollCode code, int position);
    void DrawStacked(CDC& dc, const CRect& area, const CRect& clip);

    CFlatScrollbar scrollBar_;
    CKYTwoStateBtn arrangement_;
};
