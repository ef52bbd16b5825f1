// The orders behind a symbol's prices in detail: of a stock by price, of Hong Kong and the emerging board by broker,
// and of a market or a contract how many were ordered and traded.
#pragma once

#include "kyUI/Buttons.h"
#include "kyUI/FlatControls.h"
#include "tick/orders/OrderQueues.h"
#include "tick/orders/OrderStatistics.h"
#include "tick/views/InOutVolumes.h"
#include "tick/views/TickFieldWnd.h"

struct GridRow;

class CTickBATableWnd : public CTickFieldWnd
{
public:
    static constexpr ControlId<CFlatScrollbar> kScrollBar{7609};
    static constexpr ControlId<CKYTwoStateTextBtn> kWithoutLimits{1101};
    static constexpr ControlId<CKYTwoStateTextBtn> kWithLimits{1102};
    static constexpr int kFirstClass = 1103; // and one for each further class
    static constexpr int kClasses = 6;

    CTickBATableWnd();

    struct PriceVolume {
        int price = 0;
        int volume = 0;
        friend bool operator==(const PriceVolume&, const PriceVolume&) = default;
    };
    struct StockDetail { // the best prices first
        std::vector<PriceVolume> bids;
        std::vector<PriceVolume> asks;
    };
    const StockDetail& GetStockDetail() const { return detail_; }
    static StockDetail LoadStockDetail(const CStockKey& key);

    CString GetFieldLabel(int field) const override;
    int GetFieldValueText(int field, CString& text) const override;

    bool IsViewAvailable() const override;
    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;

protected:
    virtual bool HasClasses() const; // the buttons of a market
    void DrawAll(CDC& dc, const CRect& area, CStockKey& key) override;
    void DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const override;
    COLORREF GetFieldColor(int field, int value) const override;
    int GetOrderField(int field) const override;
    void ShowNews() override;
    bool OnCreate() override;
    void OnSize(CSize) override { LayoutControls(); }
    void OnKeyDown(Key key) override;

private:
    MarketClass GetClass() const;
    void SetClass(MarketClass of);
    bool LeavesLimitsOut() const;
    void SetLimits(bool leaveOut);
    void LoadData();
    void LayoutControls();
    void UpdateScroll();
    void OnVScroll(ScrollCode code, int position);
    bool HidesBestPrices() const; // the pane shows them beside it
    const PriceVolume* FindDetail(int field) const;
    int CountLines() const;
    CRect GetListRect() const; // what scrolls

    void DrawStock(CDC& dc, const CRect& area);
    void DrawQueues(CDC& dc, const CRect& area, const CStockKey& key);
    void DrawStatistics(CDC& dc, const CRect& area, std::vector<GridRow> rows) const;
    std::vector<GridRow> ListStatistics(const CStockKey& key) const; // of markets and contracts
    std::vector<GridRow> ListMarketRows(const CStockKey& key) const;
    std::vector<GridRow> ListContractRows(const CStockKey& key) const;

    StockDetail detail_;
    OrderQueues queues_;
    CInOutVolumes volumes_;
    CFlatScrollbar scrollBar_;
    std::array<CKYTwoStateTextBtn, kClasses> classes_;
    CKYTwoStateTextBtn withoutLimits_;
    CKYTwoStateTextBtn withLimits_;
    int controlsEnd_ = 0;
};
