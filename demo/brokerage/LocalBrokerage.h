// The house brokerage as the trading server within the program. It starts when its service is first used.
#pragma once

#include "LmProxy2/LocalServer.h"

#include <memory>

namespace house
{
class Market;

// The account of whoever logs in as the guest.
inline constexpr const char* kGuestTradingAccount = "9A01-0000001";

// The market must outlive it.
std::shared_ptr<ILocalServer> MakeLocalBrokerage(Market& market, const CString& guest, const CString& password);
} // namespace house
