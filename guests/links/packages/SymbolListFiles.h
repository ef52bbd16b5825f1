// Watch lists in files: packages of lists, texts with "group,code" lines or a code a line, and tables.
#pragma once

#include "core/Text.h"

bool WriteSymbolListPackage(const CString& path, const std::vector<CString>& lists); // by their ids

enum class ListImport {
    Done,
    Failed,
    BadLetters, // a text is taken as a whole or not at all
    NoSymbols,  // nothing in it is known
};
struct ListFileContent {
    ListImport outcome = ListImport::Failed;
    int symbols = 0; // of a text or a table
    int lost = 0;    // its lines without a code that is known
};
ListFileContent ImportSymbolListFile(const CString& path);
