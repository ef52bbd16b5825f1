// What a symbol is: names, kind, trading hours, and how its prices are written and stepped.
#pragma once

#include "RvProxy/Symbol.h"

class CPriceSteps;

enum class PriceForm {
    Usual,       // as many decimals as its smallest step needs
    AllDecimals, // as the price is stored
};
enum class SignForm { Minus, Both };

class CStockAttr
{
public:
    CStockAttr(); // of no symbol: empty and missing
    virtual ~CStockAttr() = default;

    bool IsKnown() const { return !GetID().empty(); }
    const CString& GetID() const { return symbol_->GetID(); }
    const CString& GetReadID() const { return symbol_->GetReadID(); } // never empty: its id unless it has another one
    bool IsMyID(std::string_view id) const { return IsKnown() && symbol_->IsNamed(id); }
    const CString& GetName() const { return symbol_->facts->name; }
    const CString& GetCurrency() const { return symbol_->GetText(field::Currency); }
    CString GetSubExchange() const; // "T", "O", "H", "S" ...
    int GetSymbolType() const { return symbol_->facts->type; }
    int GetSubType() const { return symbol_->facts->subType; }
    int GetExchID() const { return symbol_->facts->exchange; }
    int GetDecimalPt() const { return symbol_->facts->decimals; }
    const CString& GetSpotID() const { return symbol_->facts->underlying; } // empty: none
    int GetLotSize() const;                                                 // shares in a lot, at least 1

    // Sessions 0 to 3 as HHMMhhmm (9001330), -1: none. There may be gaps among those of the odd lots.
    int GetTradeTime(int session) const;
    int GetOddTradeTime(int session) const;
    bool HasOddLotTradeTime() const;

    // Price steps. Check... give the price itself when it is valid.
    int FindSpread(int price, int* decimals = nullptr) const; // the step there, and the decimals to show
    int FindUpperPrice(int price) const;
    int FindLowerPrice(int price) const;
    int CheckUpperPrice(int price) const;
    int CheckLowerPrice(int price) const;

    // Texts; what is missing is "--".
    CString GetPriceString(int price, PriceForm form = PriceForm::Usual) const;
    CString GetPriceChangeString(int price, int reference, SignForm form = SignForm::Minus) const;
    CString GetPriceChangeRatioString(int price, int reference, SignForm form = SignForm::Minus) const; // "1.25%"

    static int CalcPriceDiff(int price, int reference);       // missing when one of them is
    static int CalcPriceRatio(int difference, int reference); // in hundredths of a percent
    static int CalcVolumeAverage(double total, int count);    // x 100, 0 without a count

    // "%.3f" and the like for one value of a stock of the emerging board; empty for all other symbols.
    CString GetEMGStockFormat(int field, double value) const;

protected:
    explicit CStockAttr(std::shared_ptr<const Symbol> symbol) : symbol_(std::move(symbol)) {}
    CPriceSteps GetSteps() const;

    std::shared_ptr<const Symbol> symbol_; // never null
};

// Of a symbol by its id, from any thread and without a subscription.
class CStaticKey : public CStockAttr
{
public:
    explicit CStaticKey(std::string_view id);

    // The value, or kNoInt when symbol or value is unknown. The id itself answers whether there is such a symbol.
    int GetFieldString(int field, CString& text) const;
    bool GetExtAttrField(int number, std::string_view name, CString& text) const;
};
