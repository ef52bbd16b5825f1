// Watch lists in files: packages of lists, texts with "group,code" lines, and tables of a spreadsheet.
#pragma once

#include "core/Text.h"

bool WriteSymbolListPackage(const CString& path, const std::vector<CString>& lists); // by their ids

enum class ListImport {
    Done,
    Failed,
    BadLetters, // a text is taken as a whole or not at all
    NoSymbols,  // nothing in it is known
};
ListImport ImportSymbolListFile(const CString& path);
