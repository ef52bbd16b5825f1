#pragma once

#include "kyTitle/Title.h"

#include <optional>

// A set as it comes with the program, whatever the customer has made of it. None for his own.
std::optional<CKYTitle> GetShippedTitle(const CString& id);
