// The series of futures and options, by product, month and strike; and strategies made of them.
#pragma once

#include "LmProxy2/TradeCodes.h"
#include "core/Text.h"

#include <map>
#include <memory>

struct CSymbolInfoFutOpt {
    CString symbol;
    CString name;
    CString target; // its product's id: "TXO00.TF"
    bool isOption = false;
    bool isCall = false;
    double strike = 0;
    int year = 0;
    int month = 0;
    CString week; // not empty: a weekly series
    int lastTradingDate = 0;
};
using ContractPtr = std::shared_ptr<const CSymbolInfoFutOpt>; // it outlives a reload

// The contracts of a product that end together: by rising strike, the call before the put. Of futures one.
struct COptSymbolList {
    int year = 0;
    int month = 0;
    CString week;
    std::vector<ContractPtr> contracts;

    std::vector<double> GetStrikes() const;
    ContractPtr GetOptSymbolInfo(double strike, bool isCall) const; // null: there is none
};

// A product.
struct CStrikeMonth {
    CString product;                    // "TXO"
    CString underlying;                 // its symbol
    std::vector<COptSymbolList> months; // the nearest first

    const COptSymbolList* GetStrikeListOnMonth(int year, int month, const CString& week = {}) const;
};

// Read from the market data when it is first asked after a change. On the windows' thread.
class CFutOptSymbolArray
{
public:
    using Product = std::shared_ptr<const CStrikeMonth>;

    explicit CFutOptSymbolArray(int symbolType) : symbolType_(symbolType) {}

    std::vector<Product> GetProducts() const;                // by their codes
    Product LookupFromTargetID(const CString& target) const; // null when unknown, as the next two
    ContractPtr GetFutOptSymbolInfo(const CString& symbol) const;
    Product GetStrikeMonth(const CString& symbol) const;
    bool IsInGroup(const CString& symbol, const CString& product) const; // "TXO": its months and its weekly series

    void Invalidate() { isLoaded_ = false; }

private:
    void Load() const;

    const int symbolType_;
    mutable bool isLoaded_ = false;
    mutable std::map<CString, Product> products_;
    mutable std::map<CString, ContractPtr> contracts_;
};

struct CStrategyPack {
    struct Leg {
        ContractPtr contract;
        Lm_BS side = Lm_BS::None;
    };

    std::vector<Leg> legs;
    bool recommended = false;
    CString memo; // goes into the orders that are made of it
};
using CStrategyPackVector = std::vector<CStrategyPack>;
