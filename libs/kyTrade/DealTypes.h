// The kinds of deals, and how they map to symbols, accounts and views.
#pragma once

#include "LmProxy2/TradeCodes.h"

enum class Lm_DEAL {
    Stock = 0,
    Futures = 1,
    Option = 2,
    OptionM = 3, // a combination
    Overseas = 4,
    Emerging = 5,
    FuturesM = 6,
    OddLot = 15,             // of settings and fitting prices; an order of odd lots is a Stock
    AlternativeFutures = 16, // in the alternative trade
    AlternativeOption = 17,
    None = 99,
};

// What a service, an account or a view offers.
namespace support
{
inline constexpr unsigned Securities = 0x01;
inline constexpr unsigned Futures = 0x02;
inline constexpr unsigned Options = 0x04;
inline constexpr unsigned Combinations = 0x08;
inline constexpr unsigned Overseas = 0x10;
inline constexpr unsigned Emerging = 0x20;
inline constexpr unsigned Quotas = 0x40;
inline constexpr unsigned Warrants = 0x80;
inline constexpr unsigned Contracts = Futures | Options | Combinations;
} // namespace support

AccountKind DealKindToMarketGroup(Lm_DEAL deal);
unsigned DealKindToMarketMask(Lm_DEAL deal);
int DealKindToViewMarket(Lm_DEAL deal); // the group of trade views that shows it
Lm_DEAL SymbolTypeToTradeType(int symbolType, int subType);

Lm_TT GetUsualTradeType(Lm_DEAL deal);
Lm_DEAL GetDealType(Lm_TT type);
