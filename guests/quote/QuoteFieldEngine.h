// The cells of the rows that a table shows or may show soon. The engine subscribes their symbols and all others that
// their fields need (underlyings, markets), keeps value and text of each cell, and knows which cells changed:
//
//     engine_.LoadListItems(list, title, indexesAroundTheView);   // after scrolling, sorting, other columns
//     if (engine_.OnDataNotify(notify)) grid.RedrawChangedCells(); // with every WM_RVNOTIFY
//     engine_.Clear();                                            // while hidden: nothing is subscribed
#pragma once

#include "draw/QuoteFields.h"
#include "kyStock/StockkeyPool.h"
#include "quote/CalcInputCache.h"
#include "quote/QuoteMessages.h"

class CKYTitle;
class CStockList;

// The longest text of each field since the last load, by which columns grow.
class CQuoteChangeSet
{
public:
    void Reset();
    void Offer(int field, const CString& text);
    const CString& Lookup(int field) const; // empty when there was none

    bool HasChanges() const { return hasChanges_; } // one of them grew
    void SetChanged(bool hasChanges) { hasChanges_ = hasChanges; }

private:
    std::unordered_map<int, CString> longest_;
    bool hasChanges_ = false;
};

struct QuoteFieldCell : CQuoteFieldValue {
    QuoteExtras extras{};
    bool isChanged = false;   // since it was last drawn
    std::int64_t cueTime = 0; // when it last changed in a way that lights it up, by GetTickCount; 0 never
    int move = 0;             // of that change: 1 up, -1 down
};

// The cells of one row.
class CQuoteFieldItem
{
public:
    int GetID() const { return id_; }
    const CString& GetSymbol() const { return symbol_; }
    const CStockKey& GetKey() const { return *key_; } // an empty one while the market does not know the symbol
    const CStockKey& GetKeyOf(int field) const
    {
        return IsUnderlyingField(field) && underlying_ ? *underlying_ : *key_;
    }
    const QuoteFieldCell& GetValueAt(int column) const { return cells_[column]; } // see FindColumn of the engine
    bool IsChanged() const { return isChanged_; }
    std::int64_t GetQuoteTime() const { return quoteTime_; } // when its quote last moved, by GetTickCount; 0 never

private:
    friend class CQuoteFieldEngine;
    using Look = std::array<int, 10>; // values that decide colors and marks of all its cells

    Look ReadLook() const;
    QuoteKeys GetKeys() const { return {*key_, underlying_, markets_, volatility_, trial_}; }

    int id_ = 0;
    CString symbol_;
    const CStockKey* key_ = nullptr;
    const CStockKey* underlying_ = nullptr;
    std::vector<const CStockKey*> markets_;
    double volatility_ = kNoReal;
    const WarrantTrial* trial_ = nullptr; // the engine's
    Look look_{};
    bool hasQuote_ = false;
    bool isChanged_ = false;
    std::int64_t quoteTime_ = 0;
    std::vector<QuoteFieldCell> cells_;
};

class CQuoteFieldEngine
{
public:
    CQuoteFieldEngine();
    ~CQuoteFieldEngine();
    CQuoteFieldEngine(const CQuoteFieldEngine&) = delete;
    CQuoteFieldEngine& operator=(const CQuoteFieldEngine&) = delete;

    void SetMessages(const IQuoteMessages* messages) { messages_ = messages; } // they outlive it; null: there are none

    // --- Loading, in place of all that was there. An item's id is its index in the list, or among the symbols; indexes
    // outside the list are left out. Rows that stay keep their marks; the caller draws the others.
    void LoadListItems(const CStockList& list, const CKYTitle& title, std::span<const int> indexes);
    void LoadFieldItems(const std::vector<CString>& symbols, const std::vector<int>& fields);
    void Clear();

    // --- Changes. True: there are cells to draw again.
    bool OnDataNotify(const RvNotify& notify);
    bool UpdateMessages();                    // there are others
    void SetTrial(const WarrantTrial& trial); // holds for what is loaded later, too
    const WarrantTrial& GetTrial() const { return trial_; }
    void RecalcItems(); // all of them, after the system parameters or the customer's rights changed
    void SetItemChanged(int id, bool isChanged);
    CQuoteChangeSet& GetChangeSet() { return changeSet_; }

    // --- Reading. What the engine does not hold is null, -1, missing or "--". Pointers hold until the next change.
    int GetItemCount() const { return static_cast<int>(items_.size()); }
    const CQuoteFieldItem* FindItem(int id) const;
    int FindColumn(int field) const;
    const QuoteFieldCell* FindCell(int id, int field) const;
    CString GetFieldString(int id, int field) const;
    double GetFieldNumber(int id, int field) const;
    const CStockKey* GetPoolKeyAny(std::string_view symbol) const; // of a row, or of what a row needs

    // Among all items, of a field that is drawn as a bar; it always holds 0, and only a load makes it narrower.
    struct Range {
        int lowest = 0;
        int highest = 0;
    };
    Range GetRange(int field) const;

private:
    enum class Update {
        Load,   // all cells, and none lights up
        All,    // facts of the symbol changed
        Quote,  // its quote did
        Linked, // the quote of a symbol that it needs did
    };
    struct Column {
        int field = 0;
        bool isData = false;
        bool isLinked = false;
        bool hasCue = false;
        bool isOption = false;
        std::optional<Range> range;
    };
    struct User {
        int place = 0; // among the items
        bool isOwn = false;
    };

    void Load(std::vector<CQuoteFieldItem> items, const std::vector<int>& fields);
    static void KeepMarks(CQuoteFieldItem& item, const CQuoteFieldItem& before);
    void Subscribe();
    void Bind(int place);
    bool UpdateItems(Update update);
    bool UpdateItem(CQuoteFieldItem& item, Update update);
    bool TakeOptionInputs(const CQuoteFieldItem& item);
    bool UpdateCell(CQuoteFieldItem& item, int column, Update update);
    CQuoteFieldValue GetMessage(const CString& symbol) const;
    void WidenRange(int column, int value);
    bool NeedsAny(bool (*needs)(int field)) const;
    bool UpdateUsers(std::string_view symbol, Update update);

    const IQuoteMessages* messages_ = nullptr;
    std::vector<Column> columns_;
    std::vector<CQuoteFieldItem> items_;
    std::unordered_map<int, int> places_; // of the items, by id
    SymbolMap<std::vector<User>> users_;
    CStockkeyPoolMgr pool_;
    CStockkeyPoolMgr linkedPool_;
    CQuoteChangeSet changeSet_;
    WarrantTrial trial_;
    CCalcInputCache optionInputs_;
};
