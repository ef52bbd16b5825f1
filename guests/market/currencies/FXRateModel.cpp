/*
 * Divides two prices per dollar to get a cross rate, and remembers which shown texts have just
 * changed. Build adds the dollar in front and clears all marks, so the caller's first currency is
 * number 1. A quote then goes through Currency::Of to OnQuoteChanged, which marks cells until
 * ClearExpired ends the marks.
 */
#include "market/currencies/FXRateModel.h"

#include "kyStock/Texts.h"

std::optional<double> MidPrice(const FXQuote& quote)
{
    // An ask of 30.4 and a last price of 30 without a bid give (30 + 30.4) / 2 = 30.2.
    const double bid = quote.bid > 0 ? quote.bid : quote.last, ask = quote.ask > 0 ? quote.ask : quote.last;
    if (bid > 0 && ask > 0) return (bid + ask) / 2;
    return bid > 0 || ask > 0 ? std::optional(std::max(bid, ask)) : std::nullopt;
}

CFXRateModel::Currency CFXRateModel::Currency::Of(const FXQuote& quote, FXDirection direction)
{
    const std::optional<double> price = MidPrice(quote);
    // Inverted, 1.25 dollars become 0.8 per dollar; without a price the currency still counts as
    // known.
    return {true, price && direction == FXDirection::InDollars ? 1 / *price : price};
}

void CFXRateModel::Build(std::vector<Currency> currencies)
{
    currencies_ = std::move(currencies);
    currencies_.insert(currencies_.begin(), {true, 1.0});
    marks_.assign(currencies_.size() * currencies_.size(), 0);
}

std::optional<double> CFXRateModel::GetRate(int row, int column) const
{
    const Currency &from = currencies_[row], &to = currencies_[column];
    if (!from.isKnown || !to.isKnown) return std::nullopt;
    // Stands before the look at the prices, so a known currency without one still shows 1 against
    // itself.
    if (row == column) return 1;
    return from.perDollar && to.perDollar ? std::optional(*to.perDollar / *from.perDollar) : std::nullopt;
}

CString CFXRateModel::GetText(int row, int column) const
{
    const std::optional<double> rate = GetRate(row, column);
    return !rate ? CString(kNoText) : row == column ? "1" : Format("%.4f", *rate);
}

bool CFXRateModel::OnQuoteChanged(int index, const Currency& currency, std::int64_t now)
{
    constexpr int kShown = 1000;
    if (currencies_[index] == currency) return false;
    const auto listTexts = [&] {
        std::vector<CString> texts;
        for (int other = 0; other < GetSize(); ++other) {
            texts.push_back(GetText(index, other));
            texts.push_back(GetText(other, index));
        }
        return texts;
    };
    // Both lists hold the row's cell at 2 * other and the column's at 2 * other + 1; the first
    // list must be taken before the currency is replaced.
    const std::vector<CString> before = listTexts();
    currencies_[index] = currency;
    const std::vector<CString> after = listTexts();
    for (int other = 0; other < GetSize(); ++other) {
        if (before[2 * other] != after[2 * other]) GetMark(index, other) = now + kShown;
        if (before[2 * other + 1] != after[2 * other + 1]) GetMark(other, index) = now + kShown;
    }
    return before != after;
}

bool CFXRateModel::IsChanged(int row, int column) const { return marks_[row * GetSize() + column] != 0; }

bool CFXRateModel::ClearExpired(std::int64_t now)
{
    bool isNews = false;
    for (std::int64_t& until : marks_) {
        if (until == 0 || until > now) continue;
        until = 0;
        isNews = true;
    }
    return isNews;
}
