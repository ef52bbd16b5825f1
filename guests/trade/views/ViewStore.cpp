/*
 * Keeps changed view settings in one XML file, sorted by service and group. Restore lays the
 * stored attributes and children over copies of the layout's sections, while Save replaces the
 * sections it is given and leaves other views in the file. A view is recognised by its section
 * name, such as "View-2", together with its class, so settings of a different class in the same
 * place are not applied. The folder is fixed in the constructor, and both directions use it.
 */
#include "trade/views/ViewStore.h"

#include "base/UserFolders.h"
#include "core/FolderLock.h"
#include "kyTrade/TradeKeys.h"
#include "kyUtil/SharedFile.h"
#include "program/StoreNotice.h"
#include "resources/texts/Settings.h"
#include "symbols/StockMgr.h"

namespace
{
constexpr const char* kService = "Service";
constexpr const char* kGroup = "Group";
constexpr const char* kFile = "\\TradeViews.xml";

bool HaveSameClass(const CXmlNode& one, const CXmlNode& other)
{
    return one.GetAttribute(tradekey::Class) == other.GetAttribute(tradekey::Class);
}

// A page may have another view at the same place of a group than the trade screen; each keeps its own.
CXmlNode FindView(const CXmlNode& group, const CString& name, const CXmlNode& like)
{
    for (const CXmlNode& each : group.GetChildren(name))
        if (HaveSameClass(each, like)) return each;
    return {};
}

// The views within a view are merged one by one; anything else that was stored stands for what the layout has.
void Merge(CXmlNode section, const CXmlNode& stored)
{
    for (const auto& [name, value] : stored.GetAttributes())
        section.SetAttribute(name, value);
    // The first stored child of a name removes the layout's children of that name, and later ones
    // are just added. Two in the layout and three stored thus give the three stored ones.
    std::set<CString> replaced;
    for (const CXmlNode& child : stored.GetChildren()) {
        const CXmlNode same = section.SelectSingleNode(child.GetName());
        if (child.GetName().starts_with(tradekey::View)) {
            // A stored inner view is used if the layout still has one there with the same class.
            // Otherwise it is passed over, so it cannot bring back a view that the layout has
            // dropped.
            if (same && HaveSameClass(same, child)) Merge(same, child);
            continue;
        }
        if (replaced.insert(child.GetName()).second)
            for (CXmlNode& old : section.GetChildren(child.GetName()))
                old.Remove();
        section.AppendCopy(child);
    }
}

// Views within a view that were not shown this time have no section now.
void KeepOthers(CXmlNode section, const CXmlNode& former)
{
    // With another class the former inner views have no meaning in this section, so nothing is
    // carried over.
    if (!HaveSameClass(section, former)) return;
    for (const CXmlNode& child : former.GetChildren()) {
        if (!child.GetName().starts_with(tradekey::View)) continue;
        if (const CXmlNode same = section.SelectSingleNode(child.GetName())) KeepOthers(same, child);
        else section.AppendCopy(child);
    }
}

CXmlNode FindGroup(const CXmlNode& root, const CString& service, int group)
{
    for (const CXmlNode& each : root.GetChildren(kGroup))
        if (each.GetAttribute(kService) == service && each.GetInt(tradekey::ID) == group) return each;
    return {};
}

void TellTrouble(FileTrouble trouble)
{
    if (GetStockMgr()) GetStockMgr()->TellFileTrouble(trouble, text::SettingsFile);
}
} // namespace

CViewStore::CViewStore(CString service, int group)
    : service_(std::move(service)), group_(group), folder_(GetUserDataFolder())
{
}

std::vector<CXmlNode> CViewStore::Restore(const std::vector<CXmlNode>& sections) const
{
    FileTrouble trouble = FileTrouble::None;
    const CXmlNode stored = FindGroup(LoadUserFile(folder_ + kFile, 0, trouble), service_, group_);
    TellTrouble(trouble);
    std::vector<CXmlNode> restored = sections;
    // Without a stored group the loop does not start, and the sections come back as they were
    // given.
    for (int place = 0; stored && place < std::ssize(restored); ++place) {
        if (!restored[place]) continue;
        const CXmlNode own = FindView(stored, tradekey::View + std::to_string(place), restored[place]);
        if (!own) continue;
        // Merge changes the very node that it is handed, although it takes it by value. The copy
        // under a new parent keeps the caller's layout unchanged.
        restored[place] = MakeXml("Group").AppendCopy(restored[place]);
        Merge(restored[place], own);
    }
    return restored;
}

bool CViewStore::Save(const CXmlNode& sections) const
{
    // Taken before loading and held until the return, so that reading, merging and writing form
    // one step.
    const CFolderLock lock;
    CSharedFile file({.keys = {kService, tradekey::ID, tradekey::Class}});
    FileTrouble trouble = FileTrouble::None;
    CXmlNode root = file.Load(folder_ + kFile, trouble);
    TellTrouble(trouble);
    if (!root) root = MakeXml("TradeViews");
    CXmlNode group = FindGroup(root, service_, group_);
    if (!group) {
        group = root.AppendChild(kGroup);
        group.SetAttribute(kService, service_);
        group.SetAttribute(tradekey::ID, group_);
    }
    for (const CXmlNode& section : sections.GetChildren()) {
        // Looked up before the copy is appended. Afterwards a view that is stored for the first
        // time would find its own copy and remove it.
        CXmlNode former = FindView(group, section.GetName(), section);
        const CXmlNode stored = group.AppendCopy(section);
        if (!former) continue;
        // The inner views must be copied over before the former section is removed. Its own
        // attributes and other children go, as the new section replaces them.
        KeepOthers(stored, former);
        former.Remove();
    }
    const bool isSaved = file.Save(root);
    if (!isSaved) TellNotStored(text::SettingsFile);
    return isSaved;
}
