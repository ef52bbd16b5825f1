#include "symbols/SymbolChoices.h"

#include "base/UserFolders.h"
#include "core/Settings.h"
#include "kyUtil/AttrSet.h"

CSettingsKey GetSymbolChoices() { return GetSymbolChoices(GetUserFolderName()); }
CSettingsKey GetSymbolChoices(const CString& customer)
{
    return GetUserSettings("SymbolData").GetKey("User " + customer);
}

namespace
{
CSettingsKey GetStore(const CString& owner) { return GetSymbolChoices().GetKey(owner); }

CSettingsKey GetTypeStore(int type) { return GetStore(Format("Type %d", type)); }

// Each write goes to the disk, and most are of what is there already.
bool Store(CSettingsKey store, const CString& name, const SettingValue& value)
{
    return store.Find(name) == value || store.Set(name, value);
}

template <class T>
std::vector<T> ReadArray(const CString& symbol, const CString& name)
{
    std::vector<T> values;
    if (const CString text = GetStore(symbol).GetText(name); !text.empty()) FromAttr(text, values);
    return values;
}
} // namespace

int fnStockDataGetInt(const CString& symbol, const CString& name, int missing)
{
    return GetStore(symbol).GetInt(name, missing);
}

bool fnStockDataSetInt(const CString& symbol, const CString& name, int value)
{
    return Store(GetStore(symbol), name, value);
}

std::vector<CString> fnStockDataGetStringArray(const CString& symbol, const CString& name)
{
    return ReadArray<CString>(symbol, name + " texts");
}

bool fnStockDataSetStringArray(const CString& symbol, const CString& name, const std::vector<CString>& values)
{
    return Store(GetStore(symbol), name + " texts", ToAttr(values));
}

std::vector<int> fnStockDataGetIntArray(const CString& symbol, const CString& name)
{
    return ReadArray<int>(symbol, name + " numbers");
}

bool fnStockDataSetIntArray(const CString& symbol, const CString& name, const std::vector<int>& values)
{
    return Store(GetStore(symbol), name + " numbers", ToAttr(values));
}

int fnSymbolTypeGetInt(int type, const CString& name, int missing) { return GetTypeStore(type).GetInt(name, missing); }

bool fnSymbolTypeSetInt(int type, const CString& name, int value) { return Store(GetTypeStore(type), name, value); }
