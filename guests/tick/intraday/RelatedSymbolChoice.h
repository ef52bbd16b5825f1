// The symbols that a chart may show beside its own, and which of them the customer wants. His choice is kept with the
// symbol, whichever page shows it.
#pragma once

#include "core/Text.h"

#include <array>
#include <vector>

class CRelatedSymbolChoice
{
public:
    enum Kind : int {
        kBenchmarks, // drawn by their change
        kRelations,  // drawn at their own prices
        kKinds,
    };
    struct Item {
        CString symbol;
        bool shown = false;
        friend bool operator==(const Item&, const Item&) = default;
    };

    explicit CRelatedSymbolChoice(Kind kind, std::vector<Item> items = {}) : kind_(kind), items_(std::move(items)) {}

    Kind GetKind() const { return kind_; }
    const std::vector<Item>& GetItems() const { return items_; }
    int GetCount() const { return static_cast<int>(items_.size()); }
    int GetShownCount() const;
    void SetShownAt(int index, bool shown) { items_[index].shown = shown; }
    bool ApplyShownFlagsTo(CRelatedSymbolChoice& other) const; // false: it is of another kind

    void RefreshFromService(const CString& symbol);
    void LoadFromStockData(const CString& symbol);
    bool SaveToStockData(const CString& symbol) const;

    friend bool operator==(const CRelatedSymbolChoice&, const CRelatedSymbolChoice&) = default;

private:
    Kind kind_;
    std::vector<Item> items_;
};

using RelatedChoices = std::array<CRelatedSymbolChoice, CRelatedSymbolChoice::kKinds>;
