// Facts about symbols, by id ("2330.TW") or by code and exchange ("2330", "TW"). Letters have no case. Without an
// exchange a code is looked up in the customer's exchanges, in his order. The facts are always the market's newest.
// Any thread may ask.
#pragma once

#include "kySymbol/SymbolSource.h"

class CSymbolTableMgr
{
public:
    explicit CSymbolTableMgr(const ISymbolSource& source);
    ~CSymbolTableMgr();

    // False, and the result stays as it was, when the symbol or its value is unknown.
    bool LookUpSymbolGetString(int field, const CString& symbol, const CString& exchange, CString& text) const;
    bool LookUpSymbolGetInt(int field, const CString& symbol, const CString& exchange, int& value) const;
    bool LookUpSymbolGetValue(int field, const CString& symbol, const CString& exchange, long& value) const;

    bool GetSymbolInfo(const CString& id, SymbolInfo& info) const;
    std::vector<SymbolInfo> GetSymbols(int exchange = -1, int type = -1) const; // -1: all

    // By a part of their code or name, the best first; quick enough for every key that is typed.
    std::vector<SymbolInfo> FindSymbols(const CString& text, int exchange = 0, int most = -1) const;
    void RebuildSymbolTable(); // symbols came or went: the next search looks through the new ones

    // "2330.TW" is 2330 and TW; either may be empty.
    std::pair<CString, CString> GetSymbolAndExchID(const CString& text) const;
    CString HandleDefaultExchangeSymbol(const CString& symbol) const; // without the exchange that a code means anyway

    CString GetDefaultExchange(const CString& symbol = {}) const; // where the code is found first; else the first one
    void SetDefaultExchanges(const std::vector<int>& order);
    std::vector<int> GetDefaultExchanges() const;

    void InitAuthorizedExch(); // after a login
    bool IsAuthorizedExch(const CString& exchange) const;
    bool IsSupportUJKExch() const; // are there symbols of Japan or the United States

private:
    std::shared_ptr<const FeedSymbol> Find(const CString& symbol, const CString& exchange) const;

    struct Inside;
    std::unique_ptr<Inside> inside_;
};
