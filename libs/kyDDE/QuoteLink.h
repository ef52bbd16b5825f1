// Quotes in spreadsheets. The program serves tables of them to this machine; a spreadsheet links the address of a
// table and reads it again as often as its user wants.
#pragma once

#include "core/Settings.h"

// The text of a quote's field, or the field's title when the symbol is empty. Called on the windows' thread.
using ReadQuoteField = CString (*)(const CString& symbol, int field);

// The settings keep the key in the addresses, so that a saved spreadsheet finds its tables again.
void InitDDEServer(ReadQuoteField read, CSettingsKey settings);
void FiniDDEServer();

// One row for each symbol, below the titles.
CString GetQuoteTableAddress(const std::vector<CString>& symbols, const std::vector<int>& fields);
