#include "kyStock/SymbolKinds.h"

#include "RvProxy/RvTypes.h"

#include <algorithm>

bool IsHKStockType(int type, int subType)
{
    constexpr int kSubTypes[] = {
        kSubHongKongStock, kSubHongKongBond, kSubHongKongFund, kSubHongKongWarrant, kSubHongKongTradedFund};
    return type == kTypeOtherStock && std::ranges::count(kSubTypes, subType) > 0;
}
