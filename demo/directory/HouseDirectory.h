// The house brokerage's directory of customers: what the login library asks when no server is configured.
#pragma once

#include "KYSProxy/Directory.h"

#include <functional>

namespace house
{
// One of its commands is for the market. The function is called on a thread of the directory.
using BreakLine = std::function<void(int milliseconds)>;
std::shared_ptr<IDirectory> MakeDirectory(BreakLine breakLine = {});

// The customer who is filled in for whoever has no account yet.
inline constexpr const char* kGuestAccount = "demo";
inline constexpr const char* kGuestPassword = "demo";
} // namespace house
