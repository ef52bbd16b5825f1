// Indices, which are worth what their members are.
#pragma once

#include "exchange/Listing.h"

#include <functional>

namespace house
{
Security MakeIndex(const std::vector<Security>& all, const CString& id, const CString& name, int type, int firstPrice,
                   const std::function<bool(const Security&)>& isMember);

// The indices into which a sector's index is divided; none for all other symbols.
std::vector<int> ListSubIndustries(const Listing& listing, const Security& sector);
} // namespace house
