/*
 * Stores the symbol lists and column sets that the tabs of a page use beside its settings, and
 * hands them to the customer's managers when a page is read. Both directions rely on the children
 * being numbered from 0 without a gap, since reading stops at the first index that is absent.
 * WritePageLists works on one page, RegisterPageLists on a whole set or a single page.
 */
#include "model/PageLists.h"

#include "kySymbol/SymbolList.h"
#include "kyTitle/Title.h"
#include "model/Page.h"

namespace
{
// With its name and members when the customer made it; others are the same for everybody.
CString GetListText(CListID list, const CKYSymbolListMgr* lists)
{
    // The list is a copy, so name and members get only into the text, not into the tab's settings.
    // Without a manager, or when it does not find the list, the list is written as it came.
    CKYSymbolList content;
    if (lists && list.GetType() == kListUser && lists->GetSymbolList(list.GetID(), content, kListUser))
        list.SetNameAndList(content.name, Join(content.lines, ","));
    return list.ToStringForList();
}

void RegisterLists(const CAttrSet& page, CKYSymbolListMgr& lists)
{
    for (int index = 0; const CAttrSet stored = page.FindChild("SymbolList", "Index", index); ++index) {
        CListID list;
        // A list that cannot be read is skipped, and those behind it are still registered.
        if (list.FromStringForList(stored.GetNode().GetAttribute("ListID")))
            lists.AddSymbolList(list, CKYSymbolListMgr::Add::Register);
    }
}

void RegisterTitles(const CAttrSet& page, CKYTitleMgr& titles)
{
    for (int index = 0; const CAttrSet stored = page.FindChild("TitleList", "Index", index); ++index) {
        const CXmlNode& node = stored.GetNode();
        titles.AddNewTitle(node.GetAttribute("ID"),
                           node.GetAttribute("Name"),
                           node.GetInt("CycleTime", 10),
                           node.GetAttribute("Value"));
    }
}
} // namespace

void WritePageLists(CAttrSet& element, const PageData& page, const ListManagers& managers)
{
    std::vector<CString> writtenLists;
    std::vector<CString> writtenTitles;
    // Also records the ID, so it has to be the last condition asked. The new length less one is
    // the index of the child: the third different list gets 2.
    const auto isNew = [](std::vector<CString>& written, const CString& id) {
        if (std::ranges::find(written, id) != written.end()) return false;
        written.push_back(id);
        return true;
    };
    for (const auto& pane : page.panes) {
        for (const auto& tab : pane->tabs) {
            const CModeData* const settings = tab->GetCurrentModeData();
            // A tab may have no settings yet, and then it names neither a list nor a column set.
            if (!settings) continue;
            const CListID* const list = settings->GetListID();
            if (list && !list->GetID().empty() && isNew(writtenLists, list->ToString())) {
                element.FindChild("SymbolList", "Index", static_cast<int>(writtenLists.size()) - 1)
                    .SetAttr("ListID", GetListText(*list, managers.lists));
            }
            CString id;
            if (!managers.titles || !settings->GetTitleID(id)) continue;
            const auto title = managers.titles->GetTitle(id);
            // Column sets of the system are turned away before isNew sees them. Recorded but not
            // written, they would leave a gap in the indexes, and RegisterTitles would stop there.
            if (!title || title->IsSystemTitle() || !isNew(writtenTitles, id)) continue;
            CAttrSet stored = element.FindChild("TitleList", "Index", static_cast<int>(writtenTitles.size()) - 1);
            stored.SetAttr("ID", id);
            stored.SetAttr("Name", title->GetName());
            stored.SetAttr("CycleTime", title->GetCycleTime());
            stored.SetAttr("Value", title->GetFieldList());
        }
    }
}

void RegisterPageLists(const CAttrSet& root, const ListManagers& managers)
{
    // In a set the lists lie below each "Pages" element, in a single page directly below the root.
    // Looking in both places spares the caller from telling which one it has.
    std::vector<CAttrSet> pages = {root}; // it may be the only page itself
    for (const CXmlNode& page : root.GetNode().GetChildren("Pages"))
        pages.emplace_back(page, CAttrSet::Use::Read);
    for (const CAttrSet& page : pages) {
        if (managers.lists) RegisterLists(page, *managers.lists);
        if (managers.titles) RegisterTitles(page, *managers.titles);
    }
}
