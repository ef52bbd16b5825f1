#include "menus/MenuReader.h"

#include "base/LoginValues.h"
#include "frame/LinkTexts.h"
#include "menus/ModuleTypes.h"
#include "model/PageLink.h"
#include "model/PageNumbers.h"

namespace
{
CString GetVariantPath() { return "//*[name()=" + QuoteForPath(GetUserExtra("FullMenuKey")) + "]"; }

// The caption tells when an item belongs to a module that not every edition has. That mark is cut off.
bool IsOffered(CString& caption)
{
    constexpr const char* kModule = "TFXCust";
    if (Find(caption, kModule) < 0) return true;
    caption = Replace(caption, Format("(%s)", kModule), "");
    return IsModuleTypeValid(kModule);
}

CMenuConfigItem::Family ReadFamily(const CXmlNode& node)
{
    using enum CMenuConfigItem::Family;
    const auto family = static_cast<CMenuConfigItem::Family>(ReadDigits(node.GetAttribute("ExtType")).value_or(0));
    return family == SymbolGroups || family == News ? family : None;
}
} // namespace

CMenuReader::CMenuReader(const CXmlNode& configuration, CString htmlKeys) : htmlKeys_(std::move(htmlKeys))
{
    for (const CXmlNode& each : configuration.SelectSingleNode("//ReplaceMenu").GetChildren()) {
        const CString text = each.GetAttribute("Text");
        if (const auto link = each.FindAttribute("Url"); link && !text.empty()) replacements_[text] = *link;
    }
}

std::vector<CMenuConfigItem> CMenuReader::ReadItems(const CXmlNode& menu) const
{
    std::vector<CMenuConfigItem> items;
    for (const CXmlNode& node : menu.GetChildren()) {
        if (!node.FindAttribute("Text")) continue;
        if (node.GetName() == "MenuItem") {
            if (const auto item = ReadLink(node)) items.push_back(*item);
        } else if (node.GetName() == "PopupMenu") {
            CMenuConfigItem popup{.text = node.GetAttribute("Text"), .items = ReadItems(node)};
            if (IsOffered(popup.text) && HasUserFeature(popup.text) && !popup.items.empty())
                items.push_back(std::move(popup));
        }
    }
    return items;
}

std::optional<CMenuConfigItem> CMenuReader::ReadLink(const CXmlNode& node) const
{
    if (node.GetAttribute("Text").empty()) return CMenuConfigItem{};
    CMenuConfigItem item{
        .text = node.GetAttribute("Text"),
        .link = node.GetAttribute("Url"),
        .explanation = node.GetAttribute("Desc"),
        .pageNumber = ReadDigits(node.GetAttribute("Code")),
        .family = ReadFamily(node),
        .parameter = node.GetAttribute("ExtParam"),
    };
    if (!IsOffered(item.text) || !HasHtmlKey(item.link) || !HasUserFeature(item.link)) return std::nullopt;
    for (const auto& [text, link] : replacements_)
        item.link = Replace(item.link, text, link);
    if (!IsUrlText(item.link)) return std::nullopt;
    GetPageNumbers().SetCompanionKey(item.link, node.GetAttribute("ZelkUSTag"));
    return item;
}

// The key is cut off.
bool CMenuReader::HasHtmlKey(CString& link) const
{
    constexpr std::string_view kMark = ";HtmlKey=";
    const std::size_t mark = link.find(kMark);
    if (mark == CString::npos) return true;
    const CString key = link.substr(mark + kMark.size());
    link.erase(mark);
    return !key.empty() && Find(htmlKeys_, key) >= 0;
}

CXmlNode FindVariant(const CXmlNode& configuration) { return configuration.SelectSingleNode(GetVariantPath()); }

CString ChooseVariant(const CXmlNode& configuration, const CString& branch, const CString& condition)
{
    const CString own = GetVariantPath() + branch;
    return configuration.SelectSingleNode(own + condition) ? own : GetCommonPath(branch);
}

CString GetCommonPath(const CString& branch) { return "/Configuration" + branch; }

CString GetUserHtmlKeys() { return GetUserExtra("HtmlKey"); }
