// What the list of alerts shows in a cell: its text, and the value by which its column is sorted.
#pragma once

#include "ZelkSymbolAlertData/AlertItem.h"
#include "kyStock/StockAttr.h"

struct AlertCell {
    CString text = "--";
    double value = ZelkSymbolAlertCenterDataItem::kNone; // that of a text is 0
    bool HasValue() const { return value != ZelkSymbolAlertCenterDataItem::kNone; }
};

// "12K", "12.3K", "2M"; a negative one is missing.
CString FormatAlertVolume(double volume);

class CAlertCells
{
public:
    AlertCell GetCell(const ZelkSymbolAlertCenterDataItem& item, int field);
    void CountSide(AlertSide side) { counted_ = side; } // None: the alerts of all sides
    void Forget() { symbols_.clear(); }                 // when the market's tables have changed

    const CStockAttr& GetSymbol(const CString& id);
    int GetPrice(const ZelkSymbolAlertCenterDataItem& item, double price); // in the symbol's decimals; kNoInt: none

private:
    AlertCell GetPriceCell(const ZelkSymbolAlertCenterDataItem& item, double price);
    AlertCell GetVolumeCell(const ZelkSymbolAlertCenterDataItem& item, double volume, bool isRaw);

    std::map<CString, std::unique_ptr<CStaticKey>> symbols_;
    AlertSide counted_ = AlertSide::None;
};
