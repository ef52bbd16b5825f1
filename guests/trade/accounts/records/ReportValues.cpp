/*
 * Reads quote fields as a number with its text, and tells whether a price stands at the day's
 * limit. GetQuoteFieldValue is the one way to a live field: it answers missing for a null key or a
 * market that is down, and the getters for price and volume then sort out numbers that make no
 * sense for them. Limits are compared in whole units, so a price given as a double goes through
 * ToUnits first.
 */
#include "trade/accounts/records/ReportValues.h"

#include "RvProxy/Market.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"
#include "kyTrade/OrderUtil.h"

#include <cmath>

namespace
{
enum class Limit { Up, Down };

// With two decimals 114.5 becomes 11450. Without the rounding the cast would cut 1.15 * 100, which
// a double holds as slightly less than 115, to 114.
int ToUnits(double price, const CStockAttr& symbol)
{
    return static_cast<int>(CTradeUtility::Rounding(price * std::pow(10, symbol.GetDecimalPt()), 0));
}

bool IsPrice(const CStockAttr& symbol, int price)
{
    return IsValidPrice(price, symbol.GetSymbolType(), symbol.GetSubType());
}

bool IsLimitPrice(const CStockKey* key, Limit kind, int price)
{
    if (!key || !IsPrice(*key, price)) return false;
    const int limit =
        key->IsQuoteValid() ? key->GetField(kind == Limit::Up ? field::LimitUp : field::LimitDown) : kNoInt;
    // A valid limit in the quote settles the matter, also when the answer is no. The listed limit
    // is asked only when the quote has none.
    if (IsPrice(*key, limit)) return price == limit;
    CString text;
    const int usual = CStaticKey(key->GetID())
                          .GetFieldString(kind == Limit::Up ? field::ListedLimitUp : field::ListedLimitDown, text);
    return IsPrice(*key, usual) && price == usual;
}

CValueText Missing() { return {kNoInt, "--"}; }
} // namespace

bool CValueText::IsValid() const { return value != kNoInt; }

CValueText GetTickPriceValue(const CStockKey* key)
{
    const CValueText value = GetQuoteFieldValue(key, field::Price);
    return key && IsPrice(*key, value.value) ? value : Missing();
}

CValueText GetQuoteFieldValue(const CStockKey* key, int field)
{
    if (!key || !CMarket::Get().IsAlive()) return Missing();
    CValueText value{kNoInt, {}};
    value.value = key->GetFieldString(field, value.text);
    return value.IsValid() ? value : Missing();
}

CValueText GetVolumeValue(const CStockKey* key)
{
    const CValueText value = GetQuoteFieldValue(key, field::TotalVolume);
    // Zero is a volume, as before the first trade; a negative number is shown as missing.
    return value.IsValid() && value.value >= 0 ? CValueText{value.value, COrderUtil::ConvertNumber(value.value)}
                                               : Missing();
}

CString FormatReportPrice(double price, const CStockAttr* symbol, const char* pattern)
{
    return symbol ? symbol->GetPriceString(ToUnits(price, *symbol)) : Format(pattern, price);
}

double PriceFromUnits(const CStockAttr* symbol, int units)
{
    return symbol ? units / std::pow(10, symbol->GetDecimalPt()) : units;
}

bool IsAtLimitUp(const CStockKey* key) { return IsLimitPrice(key, Limit::Up, GetTickPriceValue(key).value); }
bool IsAtLimitDown(const CStockKey* key) { return IsLimitPrice(key, Limit::Down, GetTickPriceValue(key).value); }

bool IsLimitUpPrice(const CStockKey* key, double price)
{
    return key && IsLimitPrice(key, Limit::Up, ToUnits(price, *key));
}
bool IsLimitDownPrice(const CStockKey* key, double price)
{
    return key && IsLimitPrice(key, Limit::Down, ToUnits(price, *key));
}
