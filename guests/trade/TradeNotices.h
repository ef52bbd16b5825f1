// Whether a trading notification concerns a window, and how much it must ask for.
#pragma once

#include "LmProxy2/TradeNotify.h"

// What a window shows; a service's file names these bits for reports that are no orders.
namespace shows
{
inline constexpr unsigned Orders = 1;
inline constexpr unsigned Fills = 2;
inline constexpr unsigned Everything = 4;
} // namespace shows

enum class TradeRefresh { None, All, OneOrder };

// For a window that shows these things of this account.
TradeRefresh MatchOrderCondition(const LmTradeNotify& notify, unsigned shown, const CString& service, AccountKind kind,
                                 const CString& account);

// The bits that the service's file gives to this kind of report; 0 where it says nothing.
unsigned IsServiceConfigFlagSet(const CString& service, AccountKind kind, const CString& number);
