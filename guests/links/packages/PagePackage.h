// Pages and favorites on their way to another customer.
#pragma once

#include "core/Text.h"

#include <optional>

// What did not get through, by its name.
using FailedEntries = std::vector<CString>;

// Page files below the customer's page folder, and link files of his favorites. None: there is no package.
std::optional<FailedEntries> WritePagePackage(const CString& package, const std::vector<CString>& files);
// Below the target folder, and favorites in theirs. None: it is no package, and nothing was written.
std::optional<FailedEntries> ReadPagePackage(const CString& package, const CString& target);
