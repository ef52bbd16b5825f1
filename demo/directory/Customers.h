// The file of the house's customers, which directory and brokerage share: one password opens both. README.md tells
// what a customer's attributes mean.
#pragma once

#include "core/Xml.h"

namespace house
{
inline constexpr const char* kBranch = "9A01";

// On which sales representatives get the reports of the accounts that they watch.
inline constexpr const char* kStockChannel = "HouseSTK";
inline constexpr const char* kFuturesChannel = "HouseFUT";

CXmlNode ReadCustomers();
CXmlNode FindCustomer(const CXmlNode& customers, const CString& id); // empty for an unknown one

bool IsPasswordOf(const CXmlNode& customer, const CString& password); // slow on purpose
bool SetPassword(const CString& id, const CString& password);         // false when it could not be written
bool SetCertificateDays(const CString& id, int days);                 // likewise
} // namespace house
