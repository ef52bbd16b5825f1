// The trades of symbols that somebody follows, told one by one as soon as they are known. Nobody need show the symbols.
#pragma once

#include "RvProxy/RvTypes.h"

// Prices are in the symbol's decimals; what is missing is kNoInt.
struct AlertTrade {
    CString symbol;
    int time = kNoInt; // seconds since midnight
    int price = kNoInt;
    int priceBefore = kNoInt;
    int bid = kNoInt;
    int ask = kNoInt;
    int volume = kNoInt;
    int totalVolume = kNoInt;
    int side = kNoInt; // as field::Side
    int referencePrice = kNoInt;
    int limitUp = kNoInt;
    int limitDown = kNoInt;
    friend bool operator==(const AlertTrade&, const AlertTrade&) = default;
};

// Called on the feed's threads, with the trade lent for the call. None runs after its removal has returned.
using RvAlertTSEvent = void (*)(const AlertTrade& trade);
void RvAddAlertTSEvent(RvAlertTSEvent event);
void RvRemoveAlertTSEvent(RvAlertTSEvent event);

// Symbols joined with ",", counted for each. Windows' thread.
void RvAddAlertTS(const CString& ids);
void RvRemoveAlertTS(const CString& ids);

// The newest trade of a symbol that somebody follows or shows; none before the first one. Any thread.
std::optional<AlertTrade> RvGetLastTrade(const CString& id);
