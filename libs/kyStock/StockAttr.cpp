/*
 * Answers what is asked about one symbol: its sessions, its price steps and how its prices are
 * written. Price steps are built anew from the market's rules on each call, and the usual price
 * texts take their decimals from them. kNoInt stands for a missing number; the calculations hand
 * it on, and the price texts turn it into kNoText.
 */
#include "kyStock/StockAttr.h"

#include "RvProxy/Market.h"
#include "kyStock/ExtendAttr.h"
#include "kyStock/PriceSteps.h"
#include "kyStock/SymbolFields.h"
#include "kyStock/Texts.h"

#include <cmath>

namespace
{
std::shared_ptr<const Symbol> MakeUnknown()
{
    const auto symbol = std::make_shared<Symbol>();
    symbol->facts = std::make_shared<const FeedSymbol>();
    return symbol;
}

// One empty symbol, made at the first call and shared by all that have none. It has facts as well,
// so the methods can follow both pointers without checking them.
const std::shared_ptr<const Symbol>& GetUnknown()
{
    static const std::shared_ptr<const Symbol> unknown = MakeUnknown();
    return unknown;
}

// -1 for a session outside 0 to 3.
int GetSession(const std::array<int, 4>& sessions, int session)
{
    return session >= 0 && session < std::ssize(sessions) ? sessions[session] : -1;
}

// A step of 500 in prices of two decimals needs none of them.
int CountDecimals(int step, int decimals)
{
    // With two decimals, a step of 5 keeps both and a step of 10 keeps one. The count stops at 0,
    // however many zeros the step has left.
    while (decimals > 0 && step % 10 == 0) {
        step /= 10;
        --decimals;
    }
    return decimals;
}
} // namespace

CStockAttr::CStockAttr() : symbol_(GetUnknown()) {}

CString CStockAttr::GetSubExchange() const
{
    const int board = symbol_->GetInt(field::Board);
    return board == kNoInt ? "" : CString(1, static_cast<char>(board));
}

// At least 1, so that it can be divided by.
int CStockAttr::GetLotSize() const { return std::max(symbol_->GetInt(field::LotSize), 1); }
int CStockAttr::GetTradeTime(int session) const { return GetSession(symbol_->facts->tradeTimes, session); }
int CStockAttr::GetOddTradeTime(int session) const { return GetSession(symbol_->facts->oddTradeTimes, session); }

bool CStockAttr::HasOddLotTradeTime() const
{
    return std::ranges::any_of(symbol_->facts->oddTradeTimes, [](int times) { return times > 0; });
}

// --- Price steps

CPriceSteps CStockAttr::GetSteps() const
{
    const auto rules = CMarket::Get().GetSpreadRules();
    const auto rule = std::ranges::find(*rules, symbol_->facts->spreadRule, &SpreadRule::rule);
    // The pointer leads to a single rule but shares ownership of the whole list, which therefore
    // lives as long as the steps do. A symbol whose rule is not in the list gets steps where every
    // price is valid.
    return rule == rules->end() ? CPriceSteps() : CPriceSteps({rules, &*rule});
}

int CStockAttr::FindSpread(int price, int* decimals) const
{
    const int step = GetSteps().GetStep(price);
    // Decimals are only worked out for callers that pass a place for them.
    if (decimals) *decimals = CountDecimals(step, GetDecimalPt());
    return step;
}

int CStockAttr::FindUpperPrice(int price) const { return GetSteps().GetNext(price); }
int CStockAttr::FindLowerPrice(int price) const { return GetSteps().GetLast(price); }

// With a step of 5, 1002 is raised to 1005 while 1005 stays. CheckLowerPrice does the same
// downwards, to 1000.
int CStockAttr::CheckUpperPrice(int price) const
{
    const CPriceSteps steps = GetSteps();
    return steps.IsValid(price) ? price : steps.GetNext(price);
}

int CStockAttr::CheckLowerPrice(int price) const
{
    const CPriceSteps steps = GetSteps();
    return steps.IsValid(price) ? price : steps.GetLast(price);
}

// --- Texts

CString CStockAttr::GetPriceString(int price, PriceForm form) const
{
    // Both special values must be caught before formatting, which would write them as ordinary
    // numbers. Market orders are recognized with either sign.
    if (price == kNoInt) return kNoText;
    if (std::abs(price) == kAtMarket) return "市价";
    int shown = GetDecimalPt();
    // Asks for the step at price 1, not at the price given, so that all prices of a symbol show
    // the same number of decimals.
    if (form == PriceForm::Usual) FindSpread(1, &shown);
    return FormatDecimal(price, GetDecimalPt(), shown);
}

CString CStockAttr::GetPriceChangeString(int price, int reference, SignForm form) const
{
    const int change = CalcPriceDiff(price, reference);
    if (change == kNoInt) return kNoText;
    // The change is written like a price, with the same decimals.
    const CString text = GetPriceString(change);
    return form == SignForm::Both ? WithSign(text, change) : text;
}

CString CStockAttr::GetPriceChangeRatioString(int price, int reference, SignForm form) const
{
    // The ratio is in hundredths of a percent, hence the two decimals: 500 is written as 5.00%.
    const int ratio = CalcPriceRatio(CalcPriceDiff(price, reference), reference);
    if (ratio == kNoInt) return kNoText;
    const CString text = FormatDecimal(ratio, 2) + "%";
    return form == SignForm::Both ? WithSign(text, ratio) : text;
}

int CStockAttr::CalcPriceDiff(int price, int reference)
{
    return price == kNoInt || reference == kNoInt ? kNoInt : price - reference;
}

int CStockAttr::CalcPriceRatio(int difference, int reference)
{
    if (difference == kNoInt || reference == kNoInt || reference == 0) return kNoInt;
    // A rise of 500 from 10000 gives 500. The reference may be negative, as with spreads; its
    // absolute value keeps the sign of the change, so 5 up from -100 is 500 and not -500.
    return static_cast<int>(std::lround(10000.0 * difference / std::abs(reference)));
}

int CStockAttr::CalcVolumeAverage(double total, int count)
{
    // In hundredths, rounded: a total of 7 over 3 gives 233. Without a count the average is 0.
    return count <= 0 ? 0 : static_cast<int>(std::lround(100 * total / count));
}

CString CStockAttr::GetEMGStockFormat(int, double value) const
{
    if (GetSymbolType() != kTypeEmergingStock) return "";
    constexpr double kHalfAShare = 0.0005; // of a lot
    // Returns a format, not the text. 2.0004 lots are written without decimals, 2.001 with three.
    return std::abs(value - std::round(value)) < kHalfAShare ? "%.0f" : "%.3f";
}

// --- CStaticKey

CStaticKey::CStaticKey(std::string_view id)
{
    // An id that the market does not find leaves symbol_ as it was.
    if (std::shared_ptr<const Symbol> symbol = CMarket::Get().Copy(id)) symbol_ = std::move(symbol);
}

int CStaticKey::GetFieldString(int field, CString& text) const
{
    // The leading colons choose the free function; the method of the same name would hide it. For
    // an unknown symbol the text is not touched.
    return IsKnown() ? ::GetFieldString(*this, *symbol_, field, text, TextMode::Usual) : kNoInt;
}

bool CStaticKey::GetExtAttrField(int number, std::string_view name, CString& text) const
{
    return FindExtAttrField(*symbol_->facts, number, name, text);
}
