/*
 * Finds the factor between the market's volume and the one shown: the symbol's own unit, raised to
 * at least 1, then scaled by type. Emerging stocks leave the unit out.
 */
#include "kyStock/VolumeUnits.h"

#include "kyStock/StockAttr.h"

double GetShownVolume(const CStockAttr& symbol)
{
    CString text;
    const double unit = std::max(CStaticKey(symbol.GetID()).GetFieldString(field::VolumeUnit, text), 1);
    switch (symbol.GetSymbolType()) {
    case kTypeMarketIndex:
    case kTypeSectorIndex:
    case kTypeSubIndex:
    case kTypeFutureSpot:
    case kTypeOptionSpot: return unit * 1e-4;
    case kTypeIndex: return CountsMoney(symbol.GetSubType()) ? unit * 1e-8 : unit;
    case kTypeBill:
    case kTypeShortBill: return unit * 1e-6;
    case kTypeEmergingStock: return 1;
    default: return unit;
    }
}
