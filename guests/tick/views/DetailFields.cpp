/*
 * Turns a field number of a symbol into a label, a text, a value and a color, and draws them as
 * one cell. GetDetailText finds the text and hands back the value that GetDetailColor then needs,
 * so the text has to come first. For a market index MarketFigures is asked before the general
 * rules, as its figures may leave out warrants. A value of kNoInt means a neutral color; it may
 * still come with a text, as for ratios that have no sign to show.
 */
#include "tick/views/DetailFields.h"

#include "draw/ColorSet.h"
#include "draw/FieldColors.h"
#include "draw/Fonts.h"
#include "draw/Formats.h"
#include "draw/OddShares.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Tick.h"
#include "tick/views/Cells.h"

#include <algorithm>

namespace
{
struct Label {
    int field;
    TextId text;
};

// Searched from the top by GetDetailLabel, after the labels that depend on the symbol's type. A
// field without an entry here gets an empty label.
constexpr Label kLabels[] = {
    {field::ReferencePrice, text::YesterdayCloseLabel},
    {field::Open, text::OpenColumn},
    {field::High, text::HighColumn},
    {field::Low, text::LowColumn},
    {field::YesterdayVolume, text::YesterdayVolumeLabel},
    {field::InnerVolume, text::InnerVolumeLabel},
    {field::OuterVolume, text::OuterVolumeLabel},
    {field::BidPrice, text::BidLabel},
    {field::BidVolume, text::BidOrdersLabel},
    {field::AskPrice, text::AskLabel},
    {field::AskVolume, text::AskOrdersLabel},
    {field::OpenInterest, text::OpenInterestLabel},
    {field::BidOrders, text::BidCountLabel},
    {field::AskOrders, text::AskCountLabel},
    {field::Time, text::TimeColumn},
    {field::Price, text::FillColumn},
    {field::BestBid, text::BidLabel},
    {field::BestAsk, text::AskLabel},
    {field::Volume, text::TickVolumeColumn},
    {field::TotalVolume, text::VolumeColumn},
    {field::InnerIssues, text::InnerIssuesLabel},
    {field::OuterIssues, text::OuterIssuesLabel},
    {field::RisingIssues, text::RisingIssuesLabel},
    {field::FallingIssues, text::FallingIssuesLabel},
    {field::UnchangedIssues, text::UnchangedIssuesLabel},
    {field::LimitUpIssues, text::LimitUpIssuesLabel},
    {field::LimitDownIssues, text::LimitDownIssuesLabel},
    {field::RisingVolume, text::RisingVolumeLabel},
    {field::FallingVolume, text::FallingVolumeLabel},
    {field::UnchangedVolume, text::UnchangedVolumeLabel},
    {field::Basis, text::BasisLabel},
    {field::AveragePrice, text::AverageColumn},
    {field::Change, text::ChangeColumn},
    {field::ChangeRatio, text::ChangePercentColumn},
    {field::EstimatedVolume, text::EstimatedVolumeLabel},
    {field::TradedVolume, text::MarketTradedLabel},
    {field::Bank, text::BankLabel},
    {field::RateBefore, text::RateBeforeLabel},
    {field::IntrinsicValue, text::IntrinsicValueLabel},
    {field::OrderDifference, text::OrderDifferenceLabel},
    {field::AverageBid, text::AverageBidLabel},
    {field::AverageAsk, text::AverageAskLabel},
    {field::AverageTrade, text::AverageTradeLabel},
    {field::EarningsPerShare, text::EarningsLabel},
    {field::Turnover, text::TurnoverColumn},
    {field::LotSize, text::LotSizeLabel},
    {field::PriceEarnings, text::PriceEarningsLabel},
    {field::Spread, text::SpreadLabel},
    {field::Amplitude, text::RangeColumn},
};

bool IsAmong(int value, std::initializer_list<int> values) { return std::ranges::count(values, value) > 0; }

// The fields of the book's levels are numbered in a row from the best one, so level three of the
// bids is BidPrice + 2. The range ends before best + kBookLevels.
bool IsOfLevel(int field, IntField best) { return field >= best && field < best + kBookLevels; }

// Decides two things: GetDetailText formats these fields as prices with a validity check, and
// GetDetailColor compares them with the reference price. A price field missing here would get
// neither.
bool IsPrice(int field)
{
    using namespace field;
    return IsOfLevel(field, BidPrice) || IsOfLevel(field, AskPrice) ||
           IsAmong(field,
                   {ReferencePrice,
                    Open,
                    High,
                    Low,
                    Price,
                    BestBid,
                    BestAsk,
                    AveragePrice,
                    RateBefore,
                    OddBid,
                    OddAsk,
                    OddPrice});
}

// The fields named here get their odd shares added to the text in GetDetailText. That check comes
// before the switch there, so a case for one of them in the switch would not be reached.
bool IsVolume(int field)
{
    using namespace field;
    return IsOfLevel(field, BidVolume) || IsOfLevel(field, AskVolume) ||
           IsAmong(field,
                   {YesterdayVolume,
                    EstimatedVolume,
                    InnerVolume,
                    OuterVolume,
                    Volume,
                    TotalVolume,
                    RisingVolume,
                    FallingVolume,
                    UnchangedVolume,
                    FiveBidAmount,
                    FiveAskAmount,
                    TotalBidVolume,
                    TotalAskVolume,
                    DerivedBidVolume,
                    DerivedAskVolume});
}

bool IsIndex(int type)
{
    return IsAmong(type, {kTypeMarketIndex, kTypeSectorIndex, kTypeSubIndex, kTypeEmergingIndex});
}

TextId GetOrdersLabel(int type, bool isBid)
{
    switch (type) {
    case kTypeSubIndex: return isBid ? text::AllBidsLabel : text::AllAsksLabel;
    case kTypeFuture:
    case kTypeOption: return isBid ? text::BidContractsLabel : text::AskContractsLabel;
    case kTypeEmergingIndex: return isBid ? text::BidOrdersLabel : text::AskOrdersLabel;
    default: return isBid ? text::MarketBidsLabel : text::MarketAsksLabel;
    }
}

// Where the symbol tells this value: exchange rates and stocks under special rules have places of their own.
int GetSource(const CStockKey& key, int field)
{
    // An exchange rate shows its best bid as the price, as long as there is a positive one;
    // otherwise the usual source is asked.
    if (field == field::Price && key.GetSymbolType() == kTypeForex && key.GetField(field::BestBid) > 0)
        return field::BestBid;
    if (field == field::RateBefore) return field::PriceBefore;
    return GetShownField(key, field);
}

int GetNewest(const CStockKey& key, int kind, int field)
{
    // The current index counts the entries, so the newest one stands just before it.
    return key.GetTickField(kind, key.GetTickCurrentIndex(kind) - 1, field);
}

CString FormatCount(int value) { return value == kNoInt ? kNoText : std::to_string(value); }
CString FormatHundredths(int value) { return value == kNoInt ? kNoText : FormatDecimal(value, 2); }

// The orders and issues of an exchange.
class MarketFigures
{
public:
    // Keeps a reference to the key, so the object must not outlive it. GetDetailText makes one for
    // a single question.
    MarketFigures(const CStockKey& key, MarketScope scope) : key_(key), isWhole_(scope == MarketScope::Whole) {}

    // None: the field is like that of any other symbol.
    std::optional<int> GetText(int field, CString& text) const
    {
        // Sets the text and passes the value through, so a case can answer with both in one
        // statement.
        const auto give = [&text](int value, CString shown) {
            text = std::move(shown);
            return value;
        };
        switch (field) {
        case field::BidOrderVolume:
        case field::AskOrderVolume:
        case field::TradedVolume: return give(GetOrders(field), FormatTenThousands(GetOrders(field)));
        case field::EstimatedVolume: {
            // In state '1' the estimate is withheld: the value is kNoInt and the text becomes
            // kNoText.
            const int value = key_.GetField(field::State) == '1' ? kNoInt : key_.GetField(field);
            return give(value, FormatTenThousands(value));
        }
        case field::UnchangedIssues: return give(GetIssues(field), FormatCount(GetIssues(field)));
        // The text holds two counts, such as "120/8" for 120 rising issues of which the second
        // number gives those at the limit, but the value is the first count alone.
        case field::RisingIssues: return give(GetIssues(field), FormatPair(field, field::LimitUpIssues));
        case field::FallingIssues: return give(GetIssues(field), FormatPair(field, field::LimitDownIssues));
        case field::AverageBid:
        case field::AverageAsk: return give(GetAverage(field), FormatHundredths(GetAverage(field)));
        case field::OrderDifference:
        // Even when CompareOrders answers kNoInt, the optional holds a value, so GetDetailText
        // stops here and keeps the text that was set.
        case field::OrderRatio: return CompareOrders(field, text);
        default: return {};
        }
    }

private:
    int GetIssues(int field) const
    {
        // Issues without warrants are told by a series of their own, so here nothing is
        // subtracted, unlike in GetOrders.
        return isWhole_ ? key_.GetField(field) : GetNewest(key_, tick::IssuesNoWarrants, field);
    }

    CString FormatPair(int first, int second) const
    {
        return FormatCount(GetIssues(first)) + "/" + FormatCount(GetIssues(second));
    }

    int GetOrders(int field) const
    {
        // Without warrants the newest figures of calls and puts are taken off the whole: 50000
        // with 3000 in calls and 2000 in puts leaves 45000. If the whole is missing there is
        // nothing to take them from, and kNoInt must not enter the subtraction.
        int value = key_.GetField(field);
        if (isWhole_ || value == kNoInt) return value;
        for (const int kind : {tick::OrdersCalls, tick::OrdersPuts}) {
            const int warrants = GetNewest(key_, kind, field);
            if (warrants == kNoInt) return kNoInt; // the figures of the whole market would stand for the others
            value -= warrants;
        }
        return value;
    }

    int GetAverage(int field) const
    {
        // Volume and count both pass through GetOrders, so the average follows the same scope as
        // the figures it is made of.
        const int volume = GetOrders(field == field::AverageBid ? field::BidOrderVolume : field::AskOrderVolume);
        const int count = GetOrders(field == field::AverageBid ? field::BidOrders : field::AskOrders);
        return volume == kNoInt || count == kNoInt ? kNoInt : CStockAttr::CalcVolumeAverage(volume, count);
    }

    // The difference is that of the two numbers as they are shown.
    int CompareOrders(int field, CString& text) const
    {
        const int bids = GetOrders(field::BidOrderVolume), asks = GetOrders(field::AskOrderVolume);
        text = kNoText;
        // Without asks a ratio would divide by zero, so it is left out. A difference is still told
        // when there are bids but no asks, and left out when both are zero.
        if (bids == kNoInt || asks == kNoInt || (asks == 0 && (bids == 0 || field == field::OrderRatio))) return kNoInt;
        if (field == field::OrderRatio) {
            // The ratio has a text but no value, so that it is drawn in the neutral color.
            text = Format("%.2f", double(bids) / asks);
            return kNoInt;
        }
        // Subtracts the rounded numbers, so that the cells agree with each other. Bids of
        // 1,234,567 show as 123 and asks of 1,006,000 as 101, which gives 22, though the exact
        // difference would round to 23.
        const int difference = ToInt(FormatTenThousands(bids)) - ToInt(FormatTenThousands(asks));
        text = std::to_string(difference);
        return difference;
    }

    const CStockKey& key_;
    const bool isWhole_;
};

int GetPriceText(const CStockKey& key, int field, CString& text)
{
    const int price = key.GetField(GetSource(key, field));
    // The mark for an order at market is tested before the validity check, so that it gets its own
    // words and does not depend on what counts as a valid price.
    if (price == kAtMarket) text = text::AtMarketPrice;
    else text = IsValidPrice(price, key.GetSymbolType(), key.GetSubType()) ? key.GetPriceString(price) : kNoText;
    // Where no price is shown the value is kNoInt too, so that the color does not follow a number
    // the customer cannot see.
    return text == kNoText ? kNoInt : price;
}

// Where the last trade went from the one before.
double GetLastStep(const CStockKey& key)
{
    const int count = key.GetTickCurrentIndex(tick::Trades);
    // A step needs two trades; before that it is 0, which gives the neutral color.
    if (count < 2) return 0;
    // Subtracts as double, since the difference of two int prices could overflow.
    return double(key.GetTickField(tick::Trades, count - 1, field::Price)) -
           key.GetTickField(tick::Trades, count - 2, field::Price);
}
} // namespace

// Updates the three series that MarketFigures reads for MarketScope::NoWarrants. GetDetailText
// reads just their newest entries and does not update them itself, so this has to be called before
// asking with that scope.
void UpdateWarrantSeries(CStockKey& key)
{
    for (const int kind : {tick::OrdersCalls, tick::OrdersPuts, tick::IssuesNoWarrants})
        key.UpdateTick(kind);
}

CString FormatTenThousands(int value)
{
    if (value == kNoInt) return kNoText;
    // The decimals shrink as the number grows: 500 gives "0.0500", 12,345 gives "1.23" and
    // 1,234,567 gives "123". CompareOrders reads these texts back as numbers, so a change of
    // format changes its differences as well.
    return Format(value < 1000 ? "%.4f" : value < 100'000 ? "%.2f" : "%.0f", value * 0.0001);
}

CString GetDetailLabel(const CStockKey& key, int field)
{
    constexpr int kTypeIndexWithoutBreadth = 8;
    const int type = key.GetSymbolType();
    const auto join = [](TextId first, TextId second) { return CString(first) + "/" + CString(second); };
    // On a market index these fields show two figures or their ratio, so the label joins two names
    // with a slash in the order of the figures. This must stand before the search of kLabels,
    // which has single names for the rising and falling issues.
    if (type == kTypeMarketIndex) {
        if (field == field::RisingIssues) return join(text::RisingLabel, text::LimitUpIssuesLabel);
        if (field == field::FallingIssues) return join(text::FallingLabel, text::LimitDownIssuesLabel);
        if (field == field::OrderRatio) return join(text::BidOrdersLabel, text::AskOrdersLabel);
    }
    if (field == field::Price && (IsIndex(type) || type == kTypeIndexWithoutBreadth)) return text::IndexColumn;
    if (field == field::BidOrderVolume || field == field::FiveBidVolume) return GetOrdersLabel(type, true);
    if (field == field::AskOrderVolume || field == field::FiveAskVolume) return GetOrdersLabel(type, false);
    const auto* const label = std::ranges::find(kLabels, field, &Label::field);
    return label != std::end(kLabels) ? CString(label->text) : CString();
}

int GetDetailText(CStockKey& key, int field, CString& text, MarketScope scope)
{
    // Set first, so that the returns that follow leave a text to draw even when the quote is not
    // valid.
    text = kNoText;
    if (!key.IsQuoteValid()) return kNoInt;
    if (key.GetSymbolType() == kTypeMarketIndex) {
        // An empty optional means the field needs no special treatment on a market index, and the
        // general rules below take over. For other types the scope has no effect.
        if (const std::optional<int> value = MarketFigures(key, scope).GetText(field, text)) return *value;
    }
    if (IsPrice(field)) return GetPriceText(key, field, text);

    const int source = GetSource(key, field);
    const int value = key.GetField(source);
    if (IsVolume(field)) {
        // Odd shares are added to the text alone; the value returned is the one of the field
        // without them.
        if (value != kNoInt) text = FormatFieldValue(key, field, AddOddShares(key, field, value));
        return value;
    }
    switch (field) {
    case field::Change:
    case field::ChangeRatio:
    case field::Time: {
        int decimals = 0;
        key.FindSpread(1, &decimals);
        text = FormatField(field, value, key.GetDecimalPt(), decimals, TextMode::Sign);
        return value;
    }
    case field::AverageBid:
    case field::AverageAsk:
    case field::AverageTrade: text = FormatHundredths(value); return value;
    // Text without a value: kNoInt keeps the color neutral. The intrinsic value in the next case
    // does the same.
    case field::Turnover: text = FormatTurnover(key); return kNoInt;
    case field::IntrinsicValue: key.GetWarrantFieldString(field, key.GetRelatedStockKey(), {}, text); return kNoInt;
    // Without a positive lot size the volume unit is shown in its place.
    case field::LotSize: return key.GetFieldString(value > 0 ? field : field::VolumeUnit, text);
    default: return key.GetFieldString(field, text);
    }
}

// The first rule that fits decides. A missing value and the reference price itself are neutral;
// prices are compared with the reference price, changes go by their own sign, and the remaining
// fields have a fixed side. The value must be the one GetDetailText returned for the same field.
COLORREF GetDetailColor(const CColorSet& colors, const CStockKey& key, int field, int value)
{
    using namespace field;
    const auto bySign = [&colors](double sign) { return GetSignColor(colors, sign); };
    if (value == kNoInt || field == ReferencePrice) return bySign(0);
    if (IsPrice(field)) return GetTradeColor(colors, key, value);
    if (IsAmong(field, {Change, ChangeRatio, OrderDifference})) return bySign(value);
    // An index is colored by the step of its last two trades, other symbols by the side of the
    // last trade.
    if (field == Volume)
        return IsIndex(key.GetSymbolType()) ? bySign(GetLastStep(key))
                                            : GetSideColor(colors, key.GetField(GetSource(key, Side)));
    // What was traded at the bid, offered for sale or is falling gets the color of a fall; the
    // list after it holds the counterparts in the color of a rise.
    if (IsAmong(field,
                {InnerVolume,
                 AskOrderVolume,
                 AskOrders,
                 InnerIssues,
                 FallingIssues,
                 LimitDownIssues,
                 FallingVolume,
                 FiveAskVolume,
                 AverageAsk}))
        return bySign(-1);
    if (IsAmong(field,
                {OuterVolume,
                 BidOrderVolume,
                 BidOrders,
                 OuterIssues,
                 RisingIssues,
                 LimitUpIssues,
                 RisingVolume,
                 FiveBidVolume,
                 AverageBid}))
        return bySign(1);
    return bySign(0);
}

QuoteValue GetDetailValue(const CColorSet& colors, CStockKey& key, int field)
{
    QuoteValue shown;
    // The text comes first because the color is chosen from the value it returns. The scope is
    // left at its default, the whole market.
    shown.value = GetDetailText(key, field, shown.text);
    shown.color = GetDetailColor(colors, key, field, shown.value);
    return shown;
}

void DrawDetailCell(CDC& dc, const CColorSet& colors, const CFontRef& labelFont, const CFontRef& digits, CStockKey& key,
                    int field, CRect cell)
{
    const CString label = GetDetailLabel(key, field);
    DrawCellText(dc, labelFont, label, cell, colors.GetColor(color::Text));
    // The value gets what the label leaves, less two pixels. The left edge stops at the right one,
    // so that a label wider than the cell leaves an empty rectangle, for which DrawValueCell draws
    // nothing.
    cell.left = std::min(cell.left + labelFont.GetTextExtent(label).cx + 2, cell.right);
    DrawValueCell(dc, colors, digits, key, field, cell, GetDetailValue(colors, key, field));
}
