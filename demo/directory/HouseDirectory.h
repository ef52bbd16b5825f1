// The house brokerage's directory of customers: what the login library asks when no server is configured.
#pragma once

#include "KYSProxy/Directory.h"

namespace house
{
std::shared_ptr<IDirectory> MakeDirectory();
} // namespace house
