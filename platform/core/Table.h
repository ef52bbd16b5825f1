// Tables as text, as spreadsheets write them.
#pragma once

#include "core/Text.h"

inline constexpr std::string_view kTableMark = "\xEF\xBB\xBF"; // in front, by which they know UTF-8

std::vector<CString> SplitLines(std::string_view table); // without the mark, whatever ends them: CR LF, CR or LF
std::vector<CString> SplitCells(std::string_view line);  // at its commas, without quotes around a cell
