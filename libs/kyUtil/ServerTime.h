// Times and versions as the servers write them. Their times are those of Taipei, whatever the program's zone.
#pragma once

#include "core/Time.h"

// "20261226093000", also with "-" between date and time; no time when the text is neither.
CTime ReadServerTime(std::string_view text);
CString FormatServerTime(CTime time); // 20261226093000

// "1.10" is newer than "1.9"; a version that ends early goes on with zeros.
bool VerStrLarger(std::string_view version, std::string_view other);
