// The symbols that a pane shows, as they were when the list was made (CStockMgr::CreateList). Headings of a watch list
// are no entries: an index counts symbols, a position counts symbols and headings.
#pragma once

#include "RvProxy/Notify.h"
#include "kySymbol/ListID.h"
#include "kyUtil/Lock.h"
#include "symbols/StockTable.h"

class CKYSymbolListMgr;
class CStockKey;
struct CKYSymbolList;

enum class ListNeed { Optional, Required };

class CStockList
{
public:
    explicit CStockList(CKYSymbolListMgr& lists);
    virtual ~CStockList();
    CStockList(const CStockList&) = delete;
    CStockList& operator=(const CStockList&) = delete;

    // False: there is no such list. The id of a watch list gets its name and members.
    virtual bool Setup(CListID& list, ListNeed need);
    void SetupFromInfoRecords(std::vector<SymbolInfo> records);
    virtual bool IsUpToDate() const; // it would be made the same again
    virtual void SetActive(bool) {}  // whether anybody looks at it

    const CListID& GetListID() const { return listID_; }
    const CString& GetName() const { return name_; }

    // --- Entries. Outside the list texts are empty, and there is no key.
    int GetCount() const { return static_cast<int>(items_.size()); }
    const CString& GetSymbolID(int index) const { return GetInfo(index).id; }
    const CString& GetSymbolName(int index) const { return GetInfo(index).name; }
    const SymbolInfo& GetInfo(int index) const;
    int FindSymbol(std::string_view id) const { return table_.Lookup(id); } // the first, or -1
    bool ContainsID(std::string_view id) const;                             // any thread may ask this alone
    const CStockTable& GetTable() const { return table_; }                  // always up to date

    struct Separator {
        int position = 0;
        CString text;
        friend bool operator==(const Separator&, const Separator&) = default;
    };
    const std::vector<Separator>& GetSeparators() const { return separators_; }

    // --- Quotes, of the entries with these indexes or of all.
    using Selection = std::optional<std::span<const int>>;
    CString BuildIDText(Selection selection = {}) const; // joined with ","
    // Gives known symbols their keys, with the newest quote that is at hand. Keys subscribe nothing: quotes come by
    // RvBackProcAllItems.
    void LoadQuotes(Selection selection = {});
    CStockKey* GetStockKey(int index) const { return Has(index) ? items_[index].key.get() : nullptr; }

    // Whether it concerns the list, and which entries. With a table, only symbols that stand in this one count.
    virtual bool OnDataNotify(const RvNotify& notify, std::vector<int>* changed = nullptr,
                              const CStockTable* table = nullptr);

    // --- Changes of a watch list, here and in the customer's lists. False: refused, and nothing changed.
    bool IsEditable() const { return resolvedID_.GetType() == kListUser && !resolvedID_.GetID().empty(); }
    enum class Place { Before, After };
    bool InsertSymbol(int position, const CString& symbol, Place place);
    bool ReplaceSymbol(int position, const CString& symbol);
    bool DeleteSymbol(int position);
    bool SwapSymbols(int firstPosition, int secondPosition);

protected:
    struct Content {
        CString name;
        std::vector<SymbolInfo> symbols;
        std::vector<Separator> separators;
    };
    // What the list that is named holds now. None: there is no such list.
    virtual std::optional<Content> Read(const CListID& list) const;
    void Take(Content content);
    Content ReadLines(const CKYSymbolList& list) const;
    CKYSymbolListMgr& GetLists() const { return lists_; }

private:
    struct Item {
        SymbolInfo info;
        std::shared_ptr<CStockKey> key;
    };

    bool Has(int index) const { return index >= 0 && index < GetCount(); }
    std::vector<int> GetIndexes(Selection selection) const;
    CListID Resolve(const CListID& list) const;
    bool Reload();
    bool RefreshItem(int index);
    bool OnExchangeChanged(int exchange, std::vector<int>* changed, const CStockTable& table);
    bool IsMyGroup(const RvNotify& notify) const;

    CKYSymbolListMgr& lists_;
    CListID listID_;
    CListID resolvedID_; // of the default list: which one that was
    CString name_;
    std::vector<Item> items_;
    std::vector<Separator> separators_;
    CStockTable table_;
    mutable CRWLock tableLock_;
};

// The kind of the market's groups to which a list of this kind belongs; 0 for all other lists.
int GetGroupTypeOfList(int listKind);
