// Pushed messages are texts with numbered fields: a header, 0x05 and a body. In both, 0x07 stands between the items,
// and an item is a number, 0x06 and its text.
#pragma once

#include "core/Text.h"

#include <map>
#include <optional>

using FieldNumberMap = std::map<int, CString>;

// Items of another form are skipped, and a repeated number keeps its first text. None without a header; the body also
// when it is empty or has a second 0x05.
std::optional<FieldNumberMap> ParseFieldHead(std::string_view text);
std::optional<FieldNumberMap> ParseFieldBody(std::string_view text);
