// Small questions to the tables that the market data service keeps. What has not arrived yet is empty, and asked for.
#pragma once

#include "RvProxy/RvTypes.h"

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

// --- The price step under a spread rule, in the decimals of the price; at least 1, also under an unknown rule.

// The headlines about one symbol, as the service has them.
class CStockNewsList
{
public:
    // Of so many days up to this one. False: something is missing in the question.
    bool Setup(const CString& symbol, int until, int days);
    void Load(); // again, after RvCode::StockNewsHeadline

    const std::vector<NewsHeadlineRec>& GetHeadlines() const { return headlines_; }
    bool IsSameAs(const CStockNewsList& other) const { return headlines_ == other.headlines_; }

private:
    CString symbol_;
    int until_ = 0;
    int days_ = 0;
    std::vector<NewsHeadlineRec> headlines_;
};
