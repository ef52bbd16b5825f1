/*
 * Tells the symbols of Hong Kong apart by type and exchange, and LacksRealTime adds the customer's
 * right to real-time data, which it asks for last, once type and exchange have matched.
 */
#include "kyStock/SymbolKinds.h"

#include "RvProxy/RvTypes.h"
#include "kyStock/StockKey.h"
#include "kyUtil/ExchAuth.h"

#include <algorithm>

bool IsHKStockType(int type, int subType)
{
    constexpr int kSubTypes[] = {
        kSubHongKongStock, kSubHongKongBond, kSubHongKongFund, kSubHongKongWarrant, kSubHongKongTradedFund};
    return type == kTypeOtherStock && std::ranges::count(kSubTypes, subType) > 0;
}

bool IsTickRealTimeAuthorized() { return CDirectoryExchAuthUtil::IsRT(kExchHK); }

bool LacksRealTime(const CStockKey& key)
{
    return key.GetSymbolType() == kTypeOtherStock && key.GetExchID() == kExchHK && !IsTickRealTimeAuthorized();
}
