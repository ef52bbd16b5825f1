// Made-up names of companies, as customers of each market write them.
#pragma once

#include "core/Text.h"

namespace house
{
// Different numbers give different names.
CString TaiwanCompany(int number, std::string_view trade);
CString HongKongCompany(int number);
CString EnglishName(std::string_view company); // one word, by its sound; empty: it is no name of these
} // namespace house
