// The keys of one pane. Symbols come singly, counted, or as lists that are replaced as a whole; a symbol has one key,
// which stays the same object as long as anything in the pool names it. Copies of a pool share their keys.
#pragma once

#include "kyStock/StockKey.h"

#include <map>

class CStockkeyPoolMgr
{
public:
    CStockkeyPoolMgr();
    ~CStockkeyPoolMgr();
    CStockkeyPoolMgr(const CStockkeyPoolMgr&);
    CStockkeyPoolMgr& operator=(const CStockkeyPoolMgr&);

    bool AddPoolStockKey(const CString& id); // false: unknown, and nothing is counted
    void DelPoolStockKey(const CString& id);
    void ClearPoolStockKey(); // all single ones, however often they were added

    // Ids joined with ","; blanks, repeated and unknown ones do no harm. A symbol that becomes known later gets its
    // key with the notification that tells so.
    int AddQuoteListWithData(const CString& ids); // the list's handle, above 0
    bool UpdateQuoteListWithData(int handle, const CString& ids);
    void RemoveQuoteListWithData(int handle);

    CTAStockKey* GetPoolStockKey(std::string_view id) const; // null: not in the pool

    // Gives a notification to the keys that it concerns. Whether there were any.
    bool DoRvSDataNotify(const RvNotify& notify);

private:
    struct Entry {
        std::shared_ptr<CTAStockKey> key;
        int singles = 0; // beside the lists that name it
    };
    bool AddKeys(const std::vector<CString>& ids);
    void DropUnnamed();

    SymbolMap<Entry> entries_;
    std::map<int, std::vector<CString>> lists_; // known ids and others, each once
    int lastHandle_ = 0;
    bool hasReadIDs_ = false; // of a symbol that is told under another id as well
};
