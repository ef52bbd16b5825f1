/*
 * Turns typed prices and volumes into numbers on an order, explains a code that led to no symbol,
 * and works out steps for prices and reductions. Price and volume text both pass through one
 * strict number reader, and then get checks of their own. Nothing is kept between calls: results
 * go into the caller's order, volume or box, or are returned.
 */
#include "kyTrade/OrderFields.h"

#include "kyStock/StockKey.h"
#include "kyTrade/OrderPrices.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Deal.h"
#include "ui/Controls.h"

#include <charconv>
#include <cmath>

namespace
{
// A comma that does not group three digits may be meant as a decimal point, and is refused. What begins as "0050" is
// the code of his next order.
std::optional<double> ReadNumber(const CString& typed)
{
    const CString text = Trim(typed);
    const CString whole = text.substr(0, text.find('.'));
    // "0.5" passes, since its whole part is the single digit "0".
    if (whole.size() > 1 && whole[0] == '0') return std::nullopt;
    const std::vector<CString> groups = Split(whole, ",");
    for (std::size_t i = 1; i < groups.size(); ++i)
        if (groups[i].size() != 3) return std::nullopt;
    // Without a point, find gives npos, which substr would throw on; the minimum makes the rest
    // empty. "1,234.5" becomes "1234.5".
    const CString digits = Join(groups, "") + text.substr(std::min(text.find('.'), text.size()));
    double value = 0;
    const char* const end = digits.data() + digits.size();
    const auto read = std::from_chars(digits.data(), end, value, std::chars_format::fixed);
    // The whole text must be used up, so "12x" is refused; from_chars also reads "inf" and "nan",
    // which isfinite turns away.
    return read.ec == std::errc() && read.ptr == end && std::isfinite(value) ? std::optional(value) : std::nullopt;
}
} // namespace

OrderCheck ReadPrice(const CString& text, COrder& order)
{
    order.Price = 0;
    // Without a limit of its own the text is not even read, and the price stays 0.
    if (!HasLimit(order)) return OrderCheck::Valid;
    if (Trim(text).empty()) return OrderCheck::NoPrice;
    const std::optional<double> price = ReadNumber(text);
    if (!price) return OrderCheck::NotANumber;
    order.Price = *price;
    return order.CheckPriceValid();
}

OrderCheck ReadVolume(const CString& text, int unit, int& volume)
{
    volume = 0;
    if (Trim(text).empty()) return OrderCheck::NoVolume;
    const std::optional<double> count = ReadNumber(text);
    if (!count) return OrderCheck::NotANumber;
    if (*count != std::floor(*count)) return OrderCheck::Fraction;
    if (*count <= 0) return OrderCheck::NoVolume;
    // Compared as double, before the int product could overflow: with a unit of 1000, 2,147,483
    // passes and 2,147,484 is too large.
    if (*count * unit > std::numeric_limits<int>::max()) return OrderCheck::TooLarge;
    volume = static_cast<int>(*count) * unit;
    return OrderCheck::Valid;
}

CString FindSymbolFault(const CString& typed, const CString& symbol)
{
    using enum Lm_DEAL;
    if (!symbol.empty()) return {};
    if (Trim(typed).empty()) return text::CheckNoSymbol;
    const auto isTradedAs = [&typed](Lm_DEAL deal) { return !COrderUtil::FindSymbol(typed, deal).empty(); };
    const bool isKnown = std::ranges::any_of(std::array{Stock, Emerging, Futures, Option, Overseas}, isTradedAs);
    return isKnown ? text::CheckWrongMarket : text::CheckUnknownSymbol;
}

int GetReductionUnit(const COrder& order)
{
    const int lot = COrderUtil::GetLotSize(order.ProdID);
    const bool mayBeInLots = order.TT == Lm_TT::Overseas || order.TT == Lm_TT::Emerging;
    // With lots of 100, an overseas order with 300 open goes down by 100, one with 250 open by 1.
    return IsInLots(order.TT) || (mayBeInLots && order.GetOpenVol() % lot == 0) ? lot : 1;
}

// A difference of two prices steps as the lowest price of its first leg does.
double StepPrice(const COrder& order, int steps)
{
    CStockKey key;
    key.SetupCopy(COrderUtil::GetLegs(order).first.symbol);
    const double base = std::pow(10, key.GetDecimalPt());
    // Negated so that NaN is returned unchanged too, and never reaches the conversion to an
    // integer.
    if (!(std::abs(order.Price * base) < kAtMarket)) return order.Price;
    // Counted in units of the last decimal: with two decimals, 12.35 is 1235.
    int price = COrderUtil::Double2Long(order.Price * base);
    // A difference may be 0 or negative, so the step is looked up by its size, at least 1.
    if (HasTwoLegs(order.TT)) return (price + steps * key.FindSpread(std::max(std::abs(price), 1))) / base;
    if (price <= 0) return GetFitPrice(order, CTPSettingType::BarPrice::Last).value_or(order.Price);

    const auto [highest, lowest] = GetOrderLimits(key);
    // One step at a time, as the step size can change with the price.
    for (int step = 0; step < std::abs(steps); ++step) {
        const int next = steps > 0 ? key.FindUpperPrice(price) : key.FindLowerPrice(price);
        // A highest of 0 or less sets no upper bound; the last price within the limits is kept.
        if (steps > 0 ? highest > 0 && next > highest : next < std::max(lowest, 1)) break;
        price = next;
    }
    return price / base;
}

void FillPriceTypes(CComboBox& box, Lm_TT type)
{
    using enum Lm_PT;
    box.ResetContent();
    // The order matters: the first type that fits becomes the selected one.
    for (const Lm_PT price : {Limit, Market, MarketRange, LimitUp, LimitDown, Flat, LongLasting})
        if (TakesPriceType(type, price))
            box.AddString(CTradeFormatUtil::GetPriceTypeString(price), static_cast<int>(price));
    box.SetCurSel(0);
}
