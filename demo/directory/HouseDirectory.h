// The house brokerage's directory of customers: what the login library asks.
#pragma once

#include "KYSProxy/Directory.h"

#include <functional>

namespace house
{
// One of its commands is for the market, and those that it does not know are offered to the others. Both functions are
// called on a thread of the directory.
using BreakLine = std::function<void(int milliseconds)>;
using ObeyCommand = std::function<bool(const CString& word, const CString& rest)>;
using GetWebHost = std::function<CString()>; // of the HTML server, at each login
std::shared_ptr<IDirectory> MakeDirectory(BreakLine breakLine = {}, ObeyCommand others = {}, GetWebHost web = {});

// The customer who is filled in for whoever has no account yet.
inline constexpr const char* kGuestAccount = "demo";
inline constexpr const char* kGuestPassword = "demo";
} // namespace house
