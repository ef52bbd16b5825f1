// Symbols and the market's classifications as panes write them.
#pragma once

#include "core/Text.h"

enum class ExchangeSuffix { Keep, Strip };
CString StripExchangeSuffix(const CString& id);                                               // "2330" of "2330.TW"
CString GetListItemSymbol(const std::vector<CString>& ids, int index, ExchangeSuffix suffix); // empty: there is none

// Items of the market's information sets 8, 10, 11 and 24, such as industries. Other sets, and those that have not
// come yet, answer with the key itself.
CString GetInfoItemName(const CString& key, int set);
CString GetFirstInfoItemCode(int set); // its key
inline CString GetType8InfoItemName(const CString& key) { return GetInfoItemName(key, 8); }
inline CString GetFirstType8InfoItemCode() { return GetFirstInfoItemCode(8); }

CString WrapHtml(const CString& head, const CString& body);
CString RemoveSubstring(const CString& text, const CString& part); // empty without a part
