// A row with one order, which it shares with whoever else holds that.
#pragma once

#include "kyReport/EditItems.h"

class COrder;

class CStockTradeRec : public CXTPReportRecord
{
public:
    CStockTradeRec() = default;
    // With the cells of an order list, as the order's deal type has them. Contracts that are not sent from their row
    // are legs of a strategy.
    CStockTradeRec(bool checked, const CActionArgs& deleting, std::shared_ptr<COrder> order,
                   const CActionArgs& sending = {});

    void SetOrder(std::shared_ptr<COrder> order) { order_ = std::move(order); }
    const std::shared_ptr<COrder>& GetOrder() const { return order_; }

    // --- Texts and colors.
    static CString GetFormat(int decimals) { return Format("%%.%df", decimals); }
    static CString GetTTString(Lm_TT type);
    static void SetBSTextColor(CXTPReportRecordItem& item, const COrder& order);
    virtual std::optional<COLORREF> EvenOddMode(int /*row*/) const { return {}; } // none: the report's own bands
    std::optional<COLORREF> GetRowColor(const CXTPReportControl& report, int row) const override;

    // In virtual mode the text of every cell.
    virtual CString GetItemString(const ReportCell& cell) { return cell.item->GetCaption(); }
    void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override;

    // --- For the cells of volume and price. Volumes are counted as they are shown.
    void SetMaxVolume(int volume) { maxVolume_ = volume; }
    static int GetVolumeUnit(const COrder& order); // one that has not been sent: an emerging stock, as he counts it
    int GetMaxVolume() const;
    int GetVolumeStep() const;
    double GetStartPrice() const; // for an order that has none yet; 0: nobody knows one
    virtual double GetTableValue(SpinKind kind, double value, int direction) const; // the next valid one, or the same
    virtual CString CheckValue(SpinKind kind, double value) const;                  // why it is refused

protected:
    // The cells of one kind of list, for the order that is set.
    void TradeRecStock(bool checked, const CActionArgs& deleting, const CActionArgs& sending);
    void TradeRecEmerge(bool checked, const CActionArgs& deleting, const CActionArgs& sending);
    void TradeRecFutOpt(bool checked, const CActionArgs& deleting, const CActionArgs& sending);
    void TradeRecHK(bool checked, const CActionArgs& deleting, const CActionArgs& sending);
    void TradeRecStrategy(bool checked, const CActionArgs& deleting);

private:
    void AddStart(bool checked, const CActionArgs& deleting);
    void AddProduct();
    CVazRecItemComboSpinButton& AddQuoteVolumeAndPrice();
    void AddContract();

    std::shared_ptr<COrder> order_;
    std::optional<int> maxVolume_;
};
