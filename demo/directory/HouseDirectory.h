// The house brokerage's directory of customers: what the login library asks when no server is configured.
#pragma once

#include "KYSProxy/Directory.h"

namespace house
{
std::shared_ptr<IDirectory> MakeDirectory();

// The customer who is filled in for whoever has no account yet.
inline constexpr const char* kGuestAccount = "demo";
inline constexpr const char* kGuestPassword = "demo";
} // namespace house
