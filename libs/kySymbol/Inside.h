// What the list manager holds. Its subjects have a source file each.
#pragma once

#include "kySymbol/SymbolList.h"
#include "kyUtil/SharedFile.h"

#include <map>
#include <shared_mutex>

// For a CSharedFile.
void MergeListFiles(CXmlNode own, const CXmlNode& before, const CXmlNode& now);

struct CKYSymbolListMgr::Inside {
    explicit Inside(const ISymbolSource& from) : source(from), table(from) {}

    const ISymbolSource& source;
    CSymbolTableMgr table;
    CString folder;
    CSharedFile file{{.merge = MergeListFiles, .version = 1}};
    std::vector<CString> firstSymbols;
    std::vector<int> userOrder;
    FileTrouble trouble = FileTrouble::None;
    bool hasExtraGroups = false;

    mutable std::shared_mutex lock; // guards all that follows; only the windows' thread changes it
    std::vector<CKYSymbolList> lists;
    bool isChanged = false;
    std::vector<CKYSymbolList> holdingLists;
    std::map<CString, std::vector<AccountHolding>> holdings; // by trading service
    std::vector<FeedGroup> groups;                           // those that this customer may see

    void TakeStored(std::vector<CKYSymbolList> stored); // with the shipped ones, which a file may lack
    const std::vector<CKYSymbolList>& GetLists(int kind) const { return kind == kListHoldings ? holdingLists : lists; }

    // A change that answers false is none.
    template <class Change>
    bool ChangeList(const CString& id, Change change)
    {
        const std::scoped_lock guard(lock);
        const auto list = std::ranges::find(lists, id, &CKYSymbolList::id);
        if (list == lists.end() || !change(list->lines)) return false;
        isChanged = true;
        return true;
    }

    SymbolInfo GetInfo(const CString& id) const
    {
        SymbolInfo info;
        if (!table.GetSymbolInfo(id, info)) {
            info.id = id;
            info.code = IsHeading(id) ? id : table.GetSymbolAndExchID(id).first;
        }
        return info;
    }
};
