/*
 * Gives an indicator the figures it needs beside the bars, one entry for each bar of the chart.
 * The constructor chooses a source and asks for it: the bars of another symbol, daily figures from
 * the archive, or a series by the minute. UpdateInstant then reads that source for the bars from a
 * given one on, by ReadCompared, ReadPeriod or ReadMinutes. Judge tells from a notice whether
 * today or the whole history is touched. Where the source has nothing, the entry gets the date 0.
 */
#include "ta/analysis/TADataBuffer.h"

#include "RvProxy/Archive.h"
#include "RvProxy/Reload.h"
#include "kyKUtil/KUtil.h"
#include "kyUtil/Frequency.h"

#include <ranges>

namespace
{
using enum TADataType;
using Figures = std::array<double, 4>;

// Those of which a week has the sum of its days. Of all others it has the last day's.
constexpr TADataType kSummed[] = {Offsets,          ForeignNet,     TrustNet,        DealerNet,     InstitutionNet,
                                  Transfers,        InOut,          OpenBidAsk,      BidAsk,        Issues,
                                  LimitIssues,      IssueVolumes,   NewHighsLows,    TradeCount,    TurnoverRate,
                                  LargeBrokerNet,   BuyersSellers,  StockValue,      HedgeNet,      InstitutionAmount,
                                  ForeignContracts, TrustContracts, DealerContracts, InterestChange};

// Where the market tells a figure while the day goes on: in the quote, and minute by minute in a series.
struct LiveFigure {
    TADataType type;
    std::vector<int> fields;
    std::vector<int> divisors = {}; // fields too
    int series = 0;
    std::vector<int> seriesWithoutWarrants = {}; // each counts a part
    // The entries are running totals of the day, so a bar gets the difference between two of them.
    bool growsAllDay = false;
};

const LiveFigure* FindLiveFigure(TADataType type)
{
    using namespace field;
    static const std::vector<int> kOrders = {tick::OrdersStocks, tick::OrdersFunds};
    // clang-format off
    static const LiveFigure kLive[] = {
        {InOut, {InnerVolume, OuterVolume}, {}, tick::TradedAmounts, {tick::AmountsNoWarrants}, true},
        {BidAsk, {BidOrderVolume, AskOrderVolume}, {}, tick::Orders, kOrders, true},
        {AvgBidAsk, {BidOrderVolume, AskOrderVolume}, {BidOrders, AskOrders}, tick::Orders, kOrders},
        {AvgTrade, {TradedVolume}, {field::TradeCount}, tick::Orders},
        {TADataType::TradeCount, {field::TradeCount}, {}, tick::Orders, kOrders, true},
        {Issues, {RisingIssues, FallingIssues, RisingVolume, FallingVolume}, {}, tick::Issues, {tick::IssuesNoWarrants}},
        {LimitIssues, {LimitUpIssues, LimitDownIssues}, {}, tick::Issues},
        {IssueVolumes, {RisingVolume, FallingVolume}, {}, tick::IssueVolumes, {tick::IssueVolumesNoWarrants}},
        {NewHighsLows, {NewHighIssues, NewLowIssues}, {}, tick::NewHighsLows},
        {TADataType::OpenInterest, {field::OpenInterest}},
    };
    // clang-format on
    const auto found = std::ranges::find(kLive, type, &LiveFigure::type);
    return found == std::end(kLive) ? nullptr : &*found;
}

// The first field decides: if it is missing or its divisor is 0, there is no figure at all, while
// a later one that is missing stays 0. A volume of 600 over 40 orders gives 15.
template <class GetField>
std::optional<Figures> ReadFigure(const LiveFigure& figure, GetField get)
{
    Figures values{};
    for (std::size_t i = 0; i < figure.fields.size(); ++i) {
        const int value = get(figure.fields[i]);
        const int divisor = figure.divisors.empty() ? 1 : get(figure.divisors[i]);
        if (value != kNoInt && divisor > 0) values[i] = 1.0 * value / divisor;
        else if (i == 0) return {};
    }
    return values;
}

// The fields of warrants and options that the library reckons.
int FindOptionField(TADataType type)
{
    constexpr std::pair<TADataType, int> kFields[] = {{InnerValue, 114},
                                                      {TimeValue, 151},
                                                      {Volatility, field::HistoricalVolatility},
                                                      {Delta, 137},
                                                      {Gamma, 138},
                                                      {Theta, 139},
                                                      {Vega, 140},
                                                      {Rho, 144},
                                                      {TheoryPrice, 143},
                                                      {ImpliedVolatility, field::ImpliedVolatility}};
    const auto found = std::ranges::find(kFields, type, &std::pair<TADataType, int>::first);
    return found == std::end(kFields) ? 0 : found->second;
}

// How many entries of a series belong to the bars up to the one that ends at this time.
int CountUpTo(const CStockKey& key, int kind, int frequency, int end)
{
    const auto entries = std::views::iota(0, key.GetTickCurrentIndex(kind));
    const int lag = kind == tick::Trades ? 0 : 1; // the others are told when their minute is over
    return static_cast<int>(std::ranges::partition_point(
                                entries,
                                [&](int entry) {
                                    // An entry told at 09:01:00 is about the minute before: less
                                    // one second, it falls into the bar that ends at 090100.
                                    // Taking the larger of time and lag first keeps the second
                                    // from going below 0.
                                    const int second = std::max(key.GetTickField(kind, entry, field::Time), lag) - lag;
                                    // The search needs the entries in the order of the trading
                                    // day. By the clock alone, 210000 of the evening before would
                                    // come behind 090000.
                                    return GetDayOrder(key, GetBarEnd(key, frequency, second)) <= GetDayOrder(key, end);
                                }) -
                            entries.begin());
}

bool HasTimes(int frequency) { return frequency == kTick || CFrequencyUtility::IsMin(frequency); }
} // namespace

bool CTADataBuffer::IsNeededBy(const IndicatorEntry& entry)
{
    return entry.data != None || entry.choice == IndicatorChoice::Symbol;
}

// The entry is kept by reference and must outlive this object.
CTADataBuffer::CTADataBuffer(const CString& symbol, int frequency, const IndicatorEntry& entry,
                             const IndicatorSetting& setting)
    : entry_(entry), frequency_(frequency), parameter_(setting.text)
{
    // The parameter must be settled before the series are chosen below, for that choice looks at
    // it.
    if (entry.choice == IndicatorChoice::Market || entry.passesDays) parameter_ = Format("%d", setting.params[0]);
    if (entry.choice == IndicatorChoice::Figure) std::tie(parameter_, name_) = FindIndicatorFigure(entry, setting.text);

    const bool compares = entry.choice == IndicatorChoice::Symbol;
    key_.Setup(compares ? setting.text : symbol);
    // Comes before Load, which takes in today's trades at once.
    key_.UpdateTick(tick::Trades);
    if (compares) {
        name_ = key_.IsKnown() ? key_.GetName() : setting.text;
        compared_.Load(key_, frequency);
    } else if (!HasTimes(frequency)) {
        // Weeks and longer periods ask for days too, since ReadPeriod puts the days together
        // itself. The series serve today's figure without warrants.
        days_ = CMarket::Get().GetArchive().GetIndicator(key_.GetID(), static_cast<int>(entry.data), kDay, parameter_);
        for (const int series : GetSeriesWithoutWarrants())
            key_.UpdateTick(series);
    } else if (const int series = GetMinuteSeries()) {
        key_.UpdateTick(series);
    }
}

CTADataBuffer::~CTADataBuffer() = default;

bool CTADataBuffer::IsComing() const
{
    if (entry_.choice == IndicatorChoice::Symbol) return IsHistoryComing(key_, frequency_);
    if (days_) return !RvHaveCome(*days_);
    // There is nothing to wait for where there is no series or its first entry has come. A series
    // also means that FindLiveFigure knows the type, so its pointer can be followed below.
    const int series = GetMinuteSeries();
    if (!series || key_.GetTickCurrentIndex(series) > 0) return false;
    // What the quote has counted of it, the series will have. Of what is never counted the quote may tell zeros.
    const auto told = ReadFigure(*FindLiveFigure(entry_.data), [this](int field) { return key_.GetField(field); });
    return told && *told != Figures();
}

int CTADataBuffer::GetMinuteSeries() const
{
    const LiveFigure* const figure = HasTimes(frequency_) ? FindLiveFigure(entry_.data) : nullptr;
    if (!figure) return 0;
    // Here both sides are added up from the trades themselves, in ReadMinutes.
    if (entry_.data == InOut && !CStockKey::IsShowStockValueFieldAsVol(key_.GetSymbolType())) return tick::Trades;
    const std::vector<int> series = GetSeriesWithoutWarrants();
    // A bar is read from one series. Where the figure without warrants is split into two parts,
    // the figure's own series is taken.
    return series.size() == 1 ? series.front() : figure->series;
}

std::vector<int> CTADataBuffer::GetSeriesWithoutWarrants() const
{
    const LiveFigure* const figure = FindLiveFigure(entry_.data);
    // A market's index is listed beside its futures and its options, too.
    constexpr std::array kMarkets = {kTypeMarketIndex, kTypeFutureSpot, kTypeOptionSpot};
    const bool isWanted = parameter_ == "1" && std::ranges::count(kMarkets, key_.GetSymbolType()) > 0;
    return figure && isWanted ? figure->seriesWithoutWarrants : std::vector<int>();
}

CTADataBuffer::News CTADataBuffer::Judge(const RvNotify& notify) const
{
    // What an option is worth moves with its underlying.
    const auto ifMine = [&](News news) {
        // News of the symbol itself passes as it is. News of the underlying touches today's value
        // alone, whatever it was about.
        if (key_.IsMyID(notify.GetSymbol())) return news;
        return FindOptionField(entry_.data) && notify.GetSymbol() == key_.GetSpotID() ? News::Today : News::None;
    };
    switch (notify.code) {
    case RvCode::InfoDataChange: return notify.GetInfoSet() == entry_.table ? News::History : News::None;
    case RvCode::TADataChange:
        return notify.GetIndicator() == static_cast<int>(entry_.data) ? ifMine(News::History) : News::None;
    case RvCode::HistDataChange:
    case RvCode::Sunrise:
    case RvCode::SymbolTickListChange: return ifMine(News::History);
    case RvCode::SymbolChange:
    case RvCode::SymbolTick: return ifMine(News::Today);
    default: return News::None;
    }
}

int CTADataBuffer::UpdateInstant(const CKBarSeries& chart, int from)
{
    const bool compares = entry_.choice == IndicatorChoice::Symbol;
    // The other symbol may have changed further back than the chart: its first changed bar is
    // looked up there, and the start moves back to it.
    if (const std::optional<int> changed = compares ? compared_.Update(key_) : std::nullopt) {
        const CKBar& bar = compared_.GetBars()[*changed];
        from = std::min(from, chart.Find(bar.GetDate(), bar.GetTime()));
    }
    // A series comes minute by minute after the trades, and all at once when it was asked for.
    const auto isWritten = [&](int bar) { return bar < std::ssize(bars_) && IsDated(bars_[bar]); };
    while (HasTimes(frequency_) && from > chart.GetFirstOfToday() && !isWritten(from - 1))
        --from;
    // The bar before is read again, as its figures may have come after it was written. The upper
    // limit is the number of entries so far, so that no gap is left; on the first call that is 0.
    from = std::clamp(from - 1, 0, static_cast<int>(bars_.size()));

    bars_.resize(chart.GetCount());
    for (int i = from; i < chart.GetCount(); ++i) {
        const CKBar& bar = chart.GetBars()[i];
        const Values values = compares ? ReadCompared(bar) : days_ ? ReadPeriod(chart, i) : ReadMinutes(chart, i);
        bars_[i].SetDate(values ? bar.GetDate() : 0);
        bars_[i].SetExtras(values ? std::vector(values->begin(), values->end()) : std::vector<double>());
    }
    return from;
}

// Today's figures are totals, so they are added to the earlier days anew each time.
CTADataBuffer::Values CTADataBuffer::ReadPeriod(const CKBarSeries& chart, int bar)
{
    const int date = chart.GetBars()[bar].GetDate();
    const bool sums = std::ranges::count(kSummed, entry_.data) > 0;
    // The days must be in the order of their dates. This finds the first one after the bar's date,
    // and the loop walks back from there.
    auto day = std::ranges::upper_bound(*days_, date, {}, &TAData::date);
    // The live figure stands in only while the archive has no entry for today, or a sum would
    // count today twice.
    const bool lacksToday = date == key_.GetTradingDate() && (day == days_->begin() || day[-1].date < date);

    Values values = lacksToday ? ReadToday() : Values();
    // Sums run back to the beginning of the period; other figures stop as soon as there is a
    // value. With 3 and 4 from earlier days and 5 today, a sum gives 12 and another figure 5.
    for (; day != days_->begin() && Freq::IsSamePeriod(frequency_, day[-1].date, date) && (sums || !values); --day) {
        if (day[-1].values[0] == kNoReal) continue;
        // Starts from zeros, so that the first day added gives its own values.
        if (!values) values.emplace();
        for (std::size_t i = 0; i < values->size(); ++i)
            (*values)[i] += day[-1].values[i] == kNoReal ? 0 : day[-1].values[i];
    }
    return values;
}

CTADataBuffer::Values CTADataBuffer::ReadToday()
{
    if (const LiveFigure* const figure = FindLiveFigure(entry_.data)) {
        const std::vector<int> parts = GetSeriesWithoutWarrants();
        return ReadFigure(*figure, [&](int field) {
            if (parts.empty()) return key_.GetField(field);
            int sum = 0;
            // The last entry of each part is added: 200 and 30 give 230. If a part lacks the
            // field, the whole counts as missing, rather than giving a sum that is too small.
            for (const int series : parts) {
                const int value = key_.GetTickField(series, key_.GetTickCurrentIndex(series) - 1, field);
                if (value == kNoInt) return kNoInt;
                sum += value;
            }
            return sum;
        });
    }
    CString text;
    double value = kNoReal;
    if (const int field = FindOptionField(entry_.data))
        value = key_.GetWarrantFieldString(field, key_.GetRelatedStockKey(), {}, text);
    if (entry_.data == StockValue) value = key_.GetDoubleFieldString(field::Turnover, text);
    if (entry_.data == Basis) value = key_.GetDoubleFieldString(field::Basis, text);
    return value == kNoReal ? Values() : Figures{value};
}

// Only today has figures by the minute.
CTADataBuffer::Values CTADataBuffer::ReadMinutes(const CKBarSeries& chart, int bar) const
{
    const int kind = GetMinuteSeries();
    if (!kind || bar < chart.GetFirstOfToday()) return {};
    const auto countUpTo = [&](int last) {
        return last < chart.GetFirstOfToday() ? 0 : CountUpTo(key_, kind, frequency_, chart.GetBars()[last].GetTime());
    };
    // The entries from begin up to, but not including, end belong to this bar. For today's first
    // bar begin is 0.
    const int begin = countUpTo(bar - 1);
    const int end = countUpTo(bar);

    if (kind == tick::Trades) {
        Figures sides{};
        // Sides '1' and '2' go to places 0 and 1, and trades with another side are left out. A bar
        // without trades gets zeros, not an empty value.
        for (int trade = begin; trade < end; ++trade) {
            const int side = key_.GetTickField(kind, trade, field::Side);
            if (side == '1' || side == '2')
                sides[side - '1'] += std::max(key_.GetTickField(kind, trade, field::Volume), 0);
        }
        return sides;
    }
    const LiveFigure* const figure = FindLiveFigure(entry_.data);
    const auto read = [&](int entry) {
        return ReadFigure(*figure, [&](int field) { return key_.GetTickField(kind, entry, field); });
    };
    // The last entry up to the bar's end counts, so a bar that has none of its own starts from the
    // earlier one.
    Values values = read(end - 1);
    // Running totals of 420 before the bar and 500 at its end give 80. Where nothing can be read
    // before it, the total stands.
    if (const Values before = figure->growsAllDay ? read(begin - 1) : Values(); values && before)
        std::ranges::transform(*values, *before, values->begin(), std::minus());
    return values;
}

// Its last close up to the end of the bar.
CTADataBuffer::Values CTADataBuffer::ReadCompared(const CKBar& bar) const
{
    const KBars others = compared_.GetBars();
    int other = compared_.Find(bar.GetDate(), bar.GetTime());
    // Find answers with the first bar that is not earlier. If the other symbol has bars at 090500
    // and 091500, the chart's 091000 finds 091500; the times differ, so the step back takes
    // 090500. In a week the two last days may differ and the bars still match.
    const bool isSameBar = other < compared_.GetCount() && others[other].GetTime() == bar.GetTime() &&
                           Freq::IsSamePeriod(frequency_, others[other].GetDate(), bar.GetDate());
    if (!isSameBar) --other;
    // Prices are whole numbers: 12345 with 2 decimals is 123.45. Before the other symbol's first
    // bar there is no value.
    return other < 0 ? Values() : Figures{others[other].GetClose() / std::pow(10.0, key_.GetDecimalPt())};
}
