#include "kyTrade/BrokerTerms.h"

#include "RvProxy/RvProxy.h"
#include "kyTrade/StockMgr2.h"

namespace
{
constexpr TSCommandID kMargins{4, 41};
constexpr TSCommandID kWarnings{2, 21};

// None without a price, and before the market has told what a point is worth.
std::optional<double> GetPremium(const CString& symbol, double price = 0)
{
    const double point = CStockMgr2::GetMoneyPerPoint(symbol);
    if (price <= 0) price = CStockMgr2::GetPriceNow(symbol);
    return price > 0 && point > 1 ? std::optional(price * point) : std::nullopt;
}

// In points; nothing is taken off while the price of its underlying is unknown.
double GetOutOfMoney(const CSymbolInfoFutOpt& option)
{
    const double spot = CStockMgr2::GetPriceNow(option.target);
    return spot > 0 ? std::max(option.isCall ? option.strike - spot : spot - option.strike, 0.0) : 0;
}

// The most points that the sold one loses beside the bought one; none when that does not cover it.
std::optional<double> GetSpreadRisk(const CSymbolInfoFutOpt& sold, const CSymbolInfoFutOpt& bought)
{
    if (sold.target != bought.target || sold.isCall != bought.isCall || bought.lastTradingDate < sold.lastTradingDate)
        return std::nullopt;
    return std::max(sold.isCall ? bought.strike - sold.strike : sold.strike - bought.strike, 0.0);
}
} // namespace

// --- Asking

RequestPtr CBrokerTerms::MakeRequest(ITSObject& object, AccountKind market) const
{
    if (market == AccountKind::HongKong) return nullptr;
    return LmpRequest(object, {.id = market == AccountKind::Futures ? kMargins : kWarnings, .rows = {{}}});
}

void CBrokerTerms::TakeResult(const AccInfo&, const ResultPtr& result)
{
    if (!result || !result->IsGood()) return;
    if (result->command == kMargins) {
        margins_.clear();
        for (const CXmlNode& record : result->GetRecords())
            margins_[record.GetAttribute("F0")] = ToDouble(record.GetAttribute("F2"));
    } else {
        warnings_.clear();
        for (const CXmlNode& row : result->GetData().GetChildren("Row"))
            warnings_[row.GetAttribute("StockID")] = row.GetAttribute("Reason");
    }
}

void CBrokerTerms::Forget()
{
    margins_.clear();
    warnings_.clear();
}

// --- Margins

std::optional<double> CBrokerTerms::FindMargin(const CString& symbol) const
{
    CFutOptSymbolArray::Product product = StockMgr()->arrFutures.GetStrikeMonth(symbol);
    if (!product) product = StockMgr()->arrOption.GetStrikeMonth(symbol);
    if (!product) return std::nullopt;
    for (const CString& code : {RvGetTradeID(symbol), product->product})
        if (const auto found = margins_.find(code); found != margins_.end()) return found->second;
    return std::nullopt;
}

std::optional<double> CBrokerTerms::CalcGuaranteeMoneyFutures(const CString& symbol, int volume) const
{
    const std::optional<double> margin = FindMargin(symbol);
    return margin ? std::optional(*margin * volume) : std::nullopt;
}

// Two months of one product cover each other.
std::optional<double> CBrokerTerms::CalcGuaranteeMoneyFuturesM(const CString& first, const CString& second,
                                                               int volume) const
{
    const std::optional<double> one = FindMargin(first), other = FindMargin(second);
    if (!one || !other) return std::nullopt;
    const CFutOptSymbolArray& futures = StockMgr()->arrFutures;
    const bool cover = futures.GetStrikeMonth(first) == futures.GetStrikeMonth(second);
    return (cover ? std::max(*one, *other) : *one + *other) * volume;
}

// A buyer pays the premium. A seller leaves it, and the product's margin less what the option is out of the money, but
// at least half of that margin.
std::optional<double> CBrokerTerms::CalcGuaranteeMoneyOption(const OrderLeg& leg, Lm_OFFSET offset, int volume,
                                                             double price) const
{
    const ContractPtr option = StockMgr()->arrOption.GetFutOptSymbolInfo(leg.symbol);
    if (!option || leg.side == Lm_BS::None) return std::nullopt;
    if (leg.side == Lm_BS::Sell && offset == Lm_OFFSET::Close) return 0;
    const std::optional<double> premium = GetPremium(leg.symbol, price);
    if (!premium) return std::nullopt;
    if (leg.side == Lm_BS::Buy) return *premium * volume;
    const std::optional<double> margin = FindMargin(leg.symbol);
    if (!margin) return std::nullopt;
    const double away = GetOutOfMoney(*option) * CStockMgr2::GetMoneyPerPoint(leg.symbol);
    return (*premium + std::max(*margin - away, *margin / 2)) * volume;
}

// A spread binds its width and what is paid for it, unless its legs by themselves bind less.
std::optional<double> CBrokerTerms::CalcGuaranteeMoneyOptionM(const OrderLeg& first, const OrderLeg& second,
                                                              int volume) const
{
    const std::optional<double> one = CalcGuaranteeMoneyOption(first, Lm_OFFSET::New, volume);
    const std::optional<double> other = CalcGuaranteeMoneyOption(second, Lm_OFFSET::New, volume);
    if (!one || !other) return std::nullopt;
    if (first.side == second.side) return *one + *other;

    const auto [sold, bought] = first.side == Lm_BS::Sell ? std::pair(first, second) : std::pair(second, first);
    const CFutOptSymbolArray& options = StockMgr()->arrOption;
    const std::optional<double> width =
        GetSpreadRisk(*options.GetFutOptSymbolInfo(sold.symbol), *options.GetFutOptSymbolInfo(bought.symbol));
    if (!width) return *one + *other;
    const double paid = std::max(GetPremium(bought.symbol).value_or(0) - GetPremium(sold.symbol).value_or(0), 0.0);
    return std::min((*width * CStockMgr2::GetMoneyPerPoint(sold.symbol) + paid) * volume, *one + *other);
}

// --- Warnings

std::optional<CString> CBrokerTerms::CheckDisposalStock2(const CString& symbol) const
{
    const auto found = COrderUtil::IsStockTWD(symbol) ? warnings_.find(RvGetTradeID(symbol)) : warnings_.end();
    return found != warnings_.end() ? std::optional(found->second) : std::nullopt;
}
