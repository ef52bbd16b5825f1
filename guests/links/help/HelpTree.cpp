/*
 * Lists what lies below a node of the help tree, one level at a call. A node without a value
 * stands for the top; the value of a returned folder is what the function needs to find the next
 * level, so nothing is kept between calls. The symbols and lists come from the symbol list
 * manager, the indicators from their catalog, the favorites from link files on disk. ReadPageMenu
 * alone builds all levels at once, from the XML of a web page.
 */
#include "links/help/HelpTree.h"

#include "base/UserFolders.h"
#include "core/Xml.h"
#include "frame/LinkTexts.h"
#include "links/PageFolders.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"
#include "ta/indicators/IndicatorCatalog.h"

namespace
{
using Kind = HelpNode::Kind;

constexpr int kMarketGroups = 1;

HelpNodes ListSymbols(const std::vector<SymbolInfo>& symbols)
{
    HelpNodes nodes;
    for (const SymbolInfo& symbol : symbols)
        nodes.push_back({.text = symbol.id + " " + symbol.name, .kind = Kind::Symbol, .value = symbol.id});
    return nodes;
}

HelpNodes ReadMenu(const CXmlNode& parent)
{
    HelpNodes nodes;
    for (const CXmlNode& node : parent.GetChildren()) {
        HelpNode item{.text = node.GetAttribute("Text")};
        if (item.text.empty()) continue;
        if (node.GetName() == "PopupMenu") {
            item.below = ReadMenu(node);
        } else {
            item.kind = Kind::MenuItem;
            item.value = node.GetAttribute("Url");
            if (node.GetName() != "MenuItem" || item.value.empty()) continue;
            // The code must be digits: "12" is taken, "1a" leaves the item in the menu without a
            // code.
            if (const CString code = node.GetAttribute("Code"); ReadDigits(code)) item.code = code;
        }
        nodes.push_back(std::move(item));
    }
    return nodes;
}
} // namespace

// "G00020", then "G00020,G10020011".
HelpNodes ListProducts(const HelpNode& parent)
{
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    if (parent.kind == Kind::List) {
        CListID list;
        HKYGROUP group;
        list.FromString(parent.value);
        lists.GetGroupHandle(kMarketGroups, list.GetID(), group);
        return ListSymbols(lists.GetGroupSymbols(group));
    }
    HKYGROUP group;
    // Without a value the group handle stays as constructed and stands for the top level.
    if (!parent.value.empty() && !lists.GetGroupHandle(kMarketGroups, parent.value, group)) return {};
    HelpNodes nodes;
    for (int place = 0; place < lists.GetGroupCount(kMarketGroups, group); ++place) {
        GroupInfo info;
        if (!lists.GetGroupInfo(kMarketGroups, group, place, info) || info.name.empty()) continue;
        // The top level gives folders with a bare key, G00020; one level down the key is joined to
        // the parent's, G00020,G10020011, and wrapped as a list id, whose symbols the branch above
        // returns.
        const bool isTop = parent.value.empty();
        nodes.push_back({.text = info.name,
                         .kind = isTop ? Kind::Folder : Kind::List,
                         .value = isTop ? info.key : CListID(kListGroup, parent.value + "," + info.key).ToString()});
    }
    return nodes;
}

HelpNodes ListOwnLists(const HelpNode& parent)
{
    const CKYSymbolListMgr& lists = *GetStockMgr()->GetSymbolListMgr();
    HelpNodes nodes;
    KYSymbolListInfo info;
    if (parent.value.empty()) {
        // The kind's number becomes the folder's value and is read back below. A kind without
        // lists gets no folder.
        for (const auto& [kind, name] : {std::pair(kListUser, text::MyLists), {kListHoldings, text::MyHoldings}})
            if (lists.GetKYSymbolListCount(kind) > 0) nodes.push_back({.text = name, .value = std::to_string(kind)});
        return nodes;
    }
    if (parent.kind == Kind::Folder) {
        const int kind = ToInt(parent.value);
        for (int index = 0; lists.GetKYSymbolListInfo(index, info, kind); ++index)
            nodes.push_back({.text = info.name, .kind = Kind::List, .value = CListID(kind, info.id).ToString()});
        return nodes;
    }
    CListID list;
    list.FromString(parent.value);
    SymbolInfo symbol;
    // A heading is skipped but still takes up a place in the list.
    for (int place = 0; lists.GetKYSymbolInfo(list.GetID(), place, list.GetType(), symbol); ++place)
        if (!IsHeading(symbol.id))
            nodes.push_back({.text = symbol.id + " " + symbol.name, .kind = Kind::Symbol, .value = symbol.id});
    return nodes;
}

HelpNodes ListIndicators(const HelpNode& parent)
{
    HelpNodes nodes;
    for (const IndicatorGroup& group : CIndicatorCatalog::GetGroups()) {
        const CString id = std::to_string(group.base);
        if (parent.value.empty()) nodes.push_back({.text = group.name, .value = id});
        // The id is the group's base. With no value no group matches, so the result is the groups
        // or the entries of one, not a mix.
        if (parent.value != id) continue;
        for (const IndicatorEntry& entry : group.entries)
            nodes.push_back({.text = entry.name,
                             .kind = Kind::Indicator,
                             .value = std::to_string(CIndicatorCatalog::GetCommand(entry.id).value)});
    }
    return nodes;
}

HelpNodes ListFavorites(const HelpNode& parent)
{
    HelpNodes nodes;
    const CString folder = parent.value.empty() ? GetUserFavoriteFolder() : parent.value;
    // An entry without a link is a subfolder; its value becomes the longer path that lists it
    // later.
    for (const PageNode& page : ListPageFiles(folder, text::LinkExtension))
        nodes.push_back({.text = page.name,
                         .kind = page.link.empty() ? Kind::Folder : Kind::Favorite,
                         .value = page.link.empty() ? folder + "\\" + page.name : page.link});
    return nodes;
}

HelpNodes ReadPageMenu(const CString& xml)
{
    const CXmlNode root = ParseXml(xml);
    return root && root.GetName() == "Menu" ? ReadMenu(root) : HelpNodes();
}
