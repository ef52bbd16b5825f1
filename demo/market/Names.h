// Made-up names of companies, as customers of each market write them.
#pragma once

#include "core/Text.h"

namespace house
{
// Different numbers give different names.
CString TaiwanCompany(int number, std::string_view trade);
CString HongKongCompany(int number);
} // namespace house
