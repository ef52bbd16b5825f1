#include "menus/ModuleMapList.h"

#include "RvProxy/RvProxy.h"
#include "core/File.h"
#include "core/Xml.h"
#include "frame/LinkTexts.h"
#include "pages/PageFiles.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Panes.h"

#include <algorithm>

namespace
{
constexpr std::string_view kModulePage = "module://5?";

bool HasAttributes(const CXmlNode& node, std::initializer_list<const char*> names)
{
    return std::ranges::all_of(names, [&node](const char* name) { return node.FindAttribute(name).has_value(); });
}

CModuleNode ReadNode(const CXmlNode& node)
{
    return {
        .name = node.GetAttribute("Name"),
        .link = node.GetAttribute("Url"),
        .explanation = node.GetAttribute("Desc"),
        .pageNumber = ReadDigits(node.GetAttribute("Code")),
        .accountFlag = node.GetInt("AccFlag"),
    };
}

CModuleMap ReadModule(const CXmlNode& map)
{
    CModuleMap module{
        .id = map.GetInt("ID"),
        .name = map.GetAttribute("Name"),
        .explanation = map.GetAttribute("Desc"),
        .columns = map.GetInt("Col"),
    };
    for (const CXmlNode& node : map.GetChildren("Node"))
        if (HasAttributes(node, {"Name", "Url"})) module.items.push_back(ReadNode(node));
    return module;
}
} // namespace

const CModuleNode* CModuleMap::GetItemOrFirst(int place) const
{
    if (items.empty()) return nullptr;
    return &items[place >= 0 && place < std::ssize(items) ? place : 0];
}

void CModuleMapList::Load(const CXmlNode& branch)
{
    modules_.clear();
    for (const CXmlNode& map : branch.GetChildren("Map"))
        if (HasAttributes(map, {"ID", "Name", "Col"})) modules_.push_back(ReadModule(map));
}

void CModuleMapList::BuildFolderModules(const CString& folder, const CString& title, int firstId)
{
    modules_.clear();
    if (FolderExists(folder)) AddFolder(folder, title, firstId);
}

// Answers with the id that the folder got.
int CModuleMapList::AddFolder(const CString& folder, const CString& title, int firstId)
{
    const std::size_t place = modules_.size();
    const int id = firstId + static_cast<int>(place);
    modules_.push_back({.id = id, .name = title});
    for (const FileInfo& each : ListFiles(folder + "\\*.*")) {
        if (!each.isFolder) continue;
        const int below = AddFolder(folder + "\\" + each.name, each.name, firstId);
        modules_[place].items.push_back({.name = each.name, .link = MakeModuleLink(below)});
    }
    for (const FileInfo& each : ListFiles(folder + "\\*." + CString(text::LinkExtension))) {
        if (each.isFolder) continue;
        modules_[place].items.push_back({.name = GetFileTitle(each.name), .link = folder + "\\" + each.name});
    }
    return id;
}

const CModuleMap* CModuleMapList::FindModule(int id) const
{
    const auto found = std::ranges::find(modules_, id, &CModuleMap::id);
    return found != modules_.end() ? &*found : nullptr;
}

CModuleMap BuildNewsModule(const CString& link)
{
    CModuleMap module{.id = moduleid::News, .name = text::NewsPane};
    module.items.push_back({.name = text::AllNews, .link = FillLink(link, {""})});
    const std::vector<NewsProvider> providers = RvGetNewsProviderInfos();
    if (providers.size() == 1) return module;
    for (const NewsProvider& provider : providers)
        module.items.push_back({.name = provider.name, .link = FillLink(link, {provider.code})});
    return module;
}

CString MakeModuleLink(int id) { return Format("%s%d", kModulePage, id); }

std::optional<int> ParseModuleLink(const CString& link)
{
    if (!link.starts_with(kModulePage)) return std::nullopt;
    return ToInt(link.substr(kModulePage.size()));
}
