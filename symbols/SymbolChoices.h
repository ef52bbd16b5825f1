// What the customer has chosen for one symbol, or for all symbols of a type, whichever page shows it. A change lasts at
// once; false: it could not be stored.
#pragma once

#include "core/Text.h"

#include <vector>

class CSettingsKey;

CSettingsKey GetSymbolChoices();                        // all of them
CSettingsKey GetSymbolChoices(const CString& customer); // by the name of his folders

int fnStockDataGetInt(const CString& symbol, const CString& name, int missing = 0);
bool fnStockDataSetInt(const CString& symbol, const CString& name, int value);
std::vector<CString> fnStockDataGetStringArray(const CString& symbol, const CString& name);
bool fnStockDataSetStringArray(const CString& symbol, const CString& name, const std::vector<CString>& values);
std::vector<int> fnStockDataGetIntArray(const CString& symbol, const CString& name);
bool fnStockDataSetIntArray(const CString& symbol, const CString& name, const std::vector<int>& values);

int fnSymbolTypeGetInt(int type, const CString& name, int missing = 0);
bool fnSymbolTypeSetInt(int type, const CString& name, int value);
