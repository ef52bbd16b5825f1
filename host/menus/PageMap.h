// Some pages that come with the program are each made for one kind of symbol. On such a special page, a symbol of
// another kind leads to the page for its own.
#pragma once

#include "core/Text.h"

#include <map>
#include <set>

class CXmlNode;

class CPageMap
{
public:
    bool Load(const CXmlNode& configuration); // false: it is incomplete, and holds what stood before the fault

    CString GetMapPage(const CString& key) const; // by "exchange,type,sub-type"; empty when there is none
    bool IsSpecialPage(const CString& path) const;

    // The link for a symbol, behind which more text may follow a "|". Empty when there is none.
    CString GetSymbolTrendLink(const CString& symbol) const;

private:
    void ReadExchange(const CString& id, const CXmlNode& exchange);

    std::map<CString, CString> pages_;
    std::set<CString> specialPages_;
};
