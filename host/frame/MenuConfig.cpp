#include "frame/MenuConfig.h"

#include "KYSProxy/KYSProxy.h"
#include "core/File.h"
#include "core/Log.h"
#include "core/Resource.h"
#include "core/Xml.h"
#include "program/Edition.h"
#include "resources/Commands.h"
#include "resources/Files.h"

#include <algorithm>
#include <map>

namespace
{
constexpr int kMoreMenus = 9; // that a login may add
constexpr std::string_view kFeature = ";FUNC:";

// Links that the configuration replaces, and by what.
using Replacements = std::map<CString, CString>;

struct CommandName {
    std::string_view name;
    CommandId command;
};
constexpr CommandName kCommandNames[] = {
    {"sz_Map_SymbolMgr", cmd::EditSymbolLists},
    {"sz_Map_TitleMgr", cmd::EditTitleLists},
    {"sz_Map_SymbolColor", cmd::SymbolColors},
    {"sz_Map_FieldColor", cmd::TitleColors},
    {"sz_Map_AlertSet", cmd::AlertSettings},
    {"sz_Map_AlertHist", cmd::ShowAlertHistory},
    {"sz_Map_Notice", cmd::Notices},
    {"sz_Map_NetWork", cmd::ShowConnectionStatus},
    {"sz_Map_SysUser", cmd::ShowUserDetails},
    {"sz_RT_US_APPLY", cmd::DownloadCompanion},
    {"sz_MAP_CLOUDSYMBOLLISTSETTING", cmd::CloudSync},
    {"sz_Map_SysColor1", cmd::BlackScheme},
    {"sz_Map_SysColor2", cmd::BlueScheme},
    {"sz_Map_SysColor3", cmd::WhiteScheme},
    {"sz_Map_SysColor4", cmd::BlackProjector},
    {"sz_Map_SysColor5", cmd::BlueProjector},
    {"sz_Map_SysColor6", cmd::WhiteProjector},
    {"sz_MAP_Report_Main", cmd::OpenReportWorkspace},
    {"sz_MAP_Plugin", cmd::OpenPluginPage},
    {"sz_Map_NewsEmbed", cmd::OpenNewsPage},
    {"sz_Map_TransferSymbol", cmd::TransferSymbols},
};

CXmlNode ReadConfiguration()
{
    const CString name(kEdition.configuration);
    CString contents;
    if (ReadFile(name, contents)) {
        if (const CXmlNode root = ReadXml(contents)) return root;
        LogLine(Format("\"%s\" is damaged. It was kept as \"%s\".", name, KeepAside(name)));
    }
    const FileResource* const builtIn = FindResource(file::Configuration);
    return builtIn ? ReadXml(builtIn->content) : CXmlNode();
}

// A menu or an item may name a feature that the customer must have; the name is cut off.
bool HasUserFeature(CString& text)
{
    const int mark = Find(text, kFeature);
    if (mark < 0) return true;
    const CString feature = Mid(text, mark + static_cast<int>(kFeature.size()));
    text = Left(text, mark);
    CString features;
    KYSGetUserExtraValue("Features", features);
    return !feature.empty() && std::ranges::count(Split(features, ";"), feature) > 0;
}

Replacements ReadReplacements(const CXmlNode& configuration)
{
    Replacements replacements;
    for (const CXmlNode& each : configuration.SelectSingleNode("//ReplaceMenu").GetChildren()) {
        const CString text = each.GetAttribute("Text");
        if (const auto link = each.FindAttribute("Url"); link && !text.empty()) replacements[text] = *link;
    }
    return replacements;
}

// Links with a key belong to the menu of a symbol.
std::optional<CMenuConfigItem> ReadLink(const CXmlNode& node, const Replacements& replacements)
{
    CMenuConfigItem item{node.GetAttribute("Text"), node.GetAttribute("Url"), node.GetAttribute("Desc"), {}};
    if (item.text.empty()) return CMenuConfigItem{};
    if (Find(item.link, ";HtmlKey=") >= 0 || !HasUserFeature(item.link)) return {};
    for (const auto& [text, link] : replacements)
        item.link = Replace(item.link, text, link);
    return Find(item.link, "://") > 0 ? std::optional(item) : std::nullopt;
}

std::vector<CMenuConfigItem> ReadItems(const CXmlNode& menu, const Replacements& replacements)
{
    std::vector<CMenuConfigItem> items;
    for (const CXmlNode& node : menu.GetChildren()) {
        if (!node.FindAttribute("Text")) continue;
        if (node.GetName() == "MenuItem") {
            if (const auto item = ReadLink(node, replacements)) items.push_back(*item);
        } else if (node.GetName() == "PopupMenu") {
            CMenuConfigItem popup{node.GetAttribute("Text"), {}, {}, ReadItems(node, replacements)};
            if (HasUserFeature(popup.text) && !popup.items.empty()) items.push_back(std::move(popup));
        }
    }
    return items;
}

// The customer's variant, if the configuration has the one that his login names.
CString FindMenuPath(const CXmlNode& configuration)
{
    CString key;
    KYSGetUserExtraValue("FullMenuKey", key);
    const CString own = "//*[name()=" + QuoteForPath(key) + "]/TopMenu/Menu";
    const bool hasOwn = !key.empty() && configuration.SelectSingleNode(own + "[@ID='0']");
    return hasOwn ? own : "/Configuration/TopMenu/Menu";
}
} // namespace

bool CMenuConfig::Load()
{
    const CXmlNode configuration = ReadConfiguration();
    if (!configuration) return false;
    const Replacements replacements = ReadReplacements(configuration);
    const CString path = FindMenuPath(configuration);
    const auto read = [&](const CXmlNode& root, int id) {
        const CXmlNode menu = root.SelectSingleNode(path + Format("[@ID='%d']", id));
        if (menu) topMenus_.push_back({menu.GetAttribute("name"), {}, {}, ReadItems(menu, replacements)});
        return static_cast<bool>(menu);
    };
    topMenus_.clear();
    for (int id = 0; read(configuration, id);)
        ++id;
    CString more;
    KYSGetLoginInfo(LoginValue::TopMenus, more);
    const CXmlNode ofLogin = ParseXml(more);
    for (int id = 0; ofLogin && id < kMoreMenus; ++id)
        read(ofLogin, id);
    return true;
}

std::optional<CommandId> LookupCommandLink(const CString& link)
{
    constexpr std::string_view kScheme = "command://";
    const int scheme = Find(link, kScheme);
    if (scheme < 0) return {};
    const CString name = Mid(link, scheme + static_cast<int>(kScheme.size()));
    const auto* const found = std::ranges::find(kCommandNames, name, &CommandName::name);
    return found != std::end(kCommandNames) ? std::optional(found->command) : std::nullopt;
}
