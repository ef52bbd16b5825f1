// A spreadsheet that opens an address of the program, which runs on meanwhile.
#pragma once

#include "core/Http.h"

HttpReply ReadSheet(const CString& address);
// Its cells, without the quotation marks around them.
std::vector<std::vector<CString>> ReadSheetRows(const CString& address);
