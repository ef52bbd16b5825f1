#include "menus/PageMap.h"

#include "base/Placeholders.h"
#include "core/Xml.h"
#include "kyStock/StockAttr.h"
#include "services/ExchangeRights.h"

bool CPageMap::Load(const CXmlNode& configuration)
{
    *this = {};
    const CXmlNode map = configuration.SelectSingleNode("DefaultPageMap");
    if (!map) return false;
    for (const CXmlNode& exchange : map.GetChildren("ExchID")) {
        const std::optional<CString> id = exchange.FindAttribute("ID");
        if (!id) return false;
        if (!id->empty()) ReadExchange(*id, exchange);
    }

    const CXmlNode special = configuration.SelectSingleNode("SpPage");
    for (const CXmlNode& page : special.GetChildren("Page")) {
        const std::optional<CString> name = page.FindAttribute("Name");
        if (!name) return false;
        specialPages_.insert(*name);
    }
    return static_cast<bool>(special);
}

void CPageMap::ReadExchange(const CString& id, const CXmlNode& exchange)
{
    for (const CXmlNode& symbol : exchange.GetChildren()) {
        const auto type = symbol.FindAttribute("ST"), subType = symbol.FindAttribute("SST");
        const auto page = symbol.FindAttribute("MapPage");
        if (symbol.GetName() != "Symbol" || !type || !subType || !page) return;
        pages_[Join({id, *type, *subType}, ",")] = *page;
    }
}

CString CPageMap::GetMapPage(const CString& key) const
{
    const auto found = pages_.find(key);
    return found != pages_.end() ? found->second : CString();
}

bool CPageMap::IsSpecialPage(const CString& path) const
{
    constexpr std::string_view kFolder = "[Kyro.RCFILE]\\";
    const std::size_t folder = path.find(kFolder);
    if (folder == CString::npos) return false;
    CString name = TrimRight(path.substr(folder + kFolder.size()));
    name.erase(name.find_last_not_of('\\') + 1);
    return specialPages_.contains(name);
}

// A customer who has an exchange's data from a better source gets the page for that source.
CString CPageMap::GetSymbolTrendLink(const CString& symbol) const
{
    const CStaticKey key(symbol.substr(0, symbol.find('|')));
    if (!key.IsKnown()) return {};
    const int source = GetLoginKeyValueInt(std::to_string(key.GetExchID()));
    const CString kind =
        Format("%d,%d,%d", source != 0 ? source : key.GetExchID(), key.GetSymbolType(), key.GetSubType());
    return ExpandPlaceholders(GetMapPage(kind), symbol);
}
