// Small questions to the tables that the market data service keeps. What has not arrived yet is empty, and asked for.
#pragma once

#include "core/Text.h"

#include <optional>

// --- Option products. Each list is in the table's order, without repeats; RvCode::InfoDataChange tells of a new table.
struct OptionProduct {
    CString exchangeName;
    CString underlying;
    CString productClass;
    CString name;
    CString symbol;
    bool isHidden = false;
};
std::optional<OptionProduct> FindOptionProductByName(const CString& symbol);
std::vector<OptionProduct> GetOptionUnderlyingList(); // the first product under each exchange's name
std::vector<CString> GetOptionProductsOfUnderlying(const CString& underlying); // their classes
std::vector<OptionProduct> GetOptionProductsOfClass(const CString& underlying, const CString& productClass);

// --- Of a symbol. Its related ones: RvGetSymbolRelationID.
CString GetBenchmarkName(const CString& symbol); // the id of what it is compared with first; empty: nothing
