// The indicators that show figures of the data service, which the bars carry as extra values.
#include "RvProxy/DataSets.h"
#include "formulas/DataSeries.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Indicators.h"
#include "ta/indicators/IndicatorRows.h"

namespace
{
using enum TADataType;
using Choice = IndicatorChoice;

// A range form for a formula that has none, but forgets: it runs over the range and the bars that it looks back on.
template <WholeFormula formula, int daysBack = 0>
bool CalcTail(KBars bars, TAResults results, TAParams params, int, int from, int to)
{
    // The formula also gets the bar before the range, so one that compares with the day before has
    // its first value right, and daysBack further bars for each day of the first parameter. With
    // from 500, daysBack 20 and 10 days it starts at 500 - 1 - 200 = 299; near the beginning it is
    // held at 0 and the formula has less to look back on. A row that gives a daysBack must have
    // its days in parameter 0.
    const int start = std::max(0, from - 1 - daysBack * params[0]);
    CTAResults tail(to - start);
    // The formula writes into its own tail, so when it fails, nothing in results has been touched.
    if (!formula(bars.subspan(start, to - start), tail, params)) return false;
    // The tail counts from start, not from bar 0: with start 299, the value of bar 500 lies at
    // 201. The bars looked back on are left out, as their values may lack a history. Only slots 0
    // to 2 are carried over, so a formula used here can't show a fourth line.
    for (int i = from; i < to; ++i)
        results[i].SetValues(tail.GetValue(0, i - start), tail.GetValue(1, i - start), tail.GetValue(2, i - start));
    return true;
}

// For figures that come ready made: the first two extra values of each bar go to slots 0 and 1.
// The parameters are ignored, so whatever a setting chooses must already be in the extra values.
// It also serves as a mark, since OverDays compares against it.
bool CalcAsDelivered(KBars bars, TAResults results, TAParams, int, int from, int to)
{
    for (int i = from; i < to; ++i) {
        // A bar without a date is passed over, and its slots keep what they held.
        if (IsDated(bars[i])) results[i].SetValues(bars[i].GetExtra(0), bars[i].GetExtra(1));
    }
    return true;
}

// The basic row, with one line that has no name of its own and so takes that of the indicator.
// Most other helpers here start from it or from Lines and then change single fields, which is why
// they take and return entries by value and can be nested.
IndicatorEntry Level(int id, TextId name, TADataType data, int decimals = 2, RangeFormula* formula = CalcAsDelivered)
{
    return {.id = id, .name = name, .lines = {{}}, .range = formula, .decimals = decimals, .data = data};
}

// Whole numbers, read as delivered; a row that needs a formula has to call Level with 0 decimals
// instead.
IndicatorEntry Count(int id, TextId name, TADataType data) { return Level(id, name, data, 0); }

IndicatorEntry AsColumns(IndicatorEntry entry)
{
    // Only the last line becomes columns. In a row of Balance that is the difference, while the
    // two sides stay lines; in a row of one line it is that line. The entry must have a line
    // already.
    entry.lines.back().style = LineStyle::Columns;
    return entry;
}

IndicatorEntry Flow(int id, TextId name, TADataType data) { return AsColumns(Count(id, name, data)); }

// The market tells it as it tells the volume, which is money where an index has traded.
IndicatorEntry AsVolume(IndicatorEntry entry)
{
    entry.unit = IndicatorUnit::Volume;
    return entry;
}

IndicatorEntry Traded(int id, TextId name, TADataType data) { return AsVolume(Flow(id, name, data)); }

// The names stand in the order of the slots: the first names extra value 0, or what the formula
// puts in slot 0. As delivered there are only two values, so a third line needs a formula.
// Decimals default to 0 here, but to 2 in Level.
IndicatorEntry Lines(int id, TextId name, TADataType data, std::vector<TextId> names,
                     RangeFormula* formula = CalcAsDelivered, int decimals = 0)
{
    IndicatorEntry entry{.id = id, .name = name, .range = formula, .decimals = decimals, .data = data};
    for (const TextId line : names)
        entry.lines.push_back({.text = line});
    return entry;
}

// The first figure is that of the rise.
IndicatorEntry Opposed(int id, TextId name, TADataType data, TextId up, TextId down)
{
    IndicatorEntry entry = Lines(id, name, data, {up, down});
    // Slots 0 and 1 exist because Lines was given exactly two names. The fixed colors replace the
    // choice by place, so that rise and fall look as they do on the bars.
    entry.lines[0].color = color::KChartRise;
    entry.lines[1].color = color::KChartFall;
    return entry;
}

// Two sides and their difference. The formula has to fill slot 0 with the first, slot 1 with the
// second and slot 2 with the difference, as the names are bound to the slots by order alone. It
// runs through CalcTail without daysBack, so it sees no more than one bar before the range.
template <WholeFormula formula>
IndicatorEntry Balance(int id, TextId name, TADataType data, TextId first, TextId second, int decimals = 0)
{
    return AsColumns(Lines(id, name, data, {first, second, text::LineDifference}, CalcTail<formula>, decimals));
}

IndicatorEntry With(Choice choice, IndicatorEntry entry)
{
    entry.choice = choice;
    // Usual is 1, without warrants. The parameter has no label, so it is not offered as a number
    // to be edited.
    if (choice == Choice::Market) entry.params = {{.usual = 1, .least = 0, .most = 1}};
    // Parameter 0 is an index into the limits, so its range follows from their count: four large
    // limits give 0 to 3, three small ones 0 to 2. The other choices have no limits and keep their
    // parameters. Both assignments replace the whole list, so parameters set on the entry before
    // are lost for these choices.
    if (const int limits = static_cast<int>(GetHolderLimits(choice).size()))
        entry.params = {{.usual = 0, .least = 0, .most = limits - 1}};
    return entry;
}

IndicatorEntry Figure(int id, TextId name, TADataType data, int table)
{
    // The choice brings no parameters; which figure is shown rests on the text of the setting, a
    // key that FindIndicatorFigure looks up in this table.
    IndicatorEntry entry = With(Choice::Figure, Level(id, name, data));
    entry.table = table;
    return entry;
}

IndicatorEntry OverDays(int most, IndicatorEntry entry)
{
    // In the order label, usual, least, most: 10 days at first, and from 1 up to the given most.
    entry.params = {{text::ParamDays, 10, 1, most}};
    // Delivered figures must be reckoned over the days by the data service, so the days are passed
    // on to it. A row with a formula, such as 107, gets plain data and applies the days itself.
    // The formula must therefore be set before this wrapper is applied.
    entry.passesDays = entry.range == CalcAsDelivered;
    return entry;
}
} // namespace

// clang-format off
std::vector<IndicatorEntry> ListSymbolIndicators()
{
    // Pages store the ids, so a row keeps its number wherever it stands, and no two rows may share
    // one, as lookups take the first. Rows may share data and differ in formula or choice: 14, 15
    // and 48 all read InOut, 54 and 55 HolderShare. Row 48 is written out because its two averages
    // have parameters of their own; days 0 and 1 put these behind the name, which gives MA5 and
    // MA20 at first.
    return {
        Count(1, text::IndicatorMarginBuys, MarginBuys),
        Count(2, text::IndicatorShortSales, ShortSales),
        Traded(3, text::IndicatorOffsets, Offsets),
        Traded(4, text::IndicatorForeignNet, ForeignNet),
        Traded(5, text::IndicatorTrustNet, TrustNet),
        Traded(6, text::IndicatorDealerNet, DealerNet),
        Traded(7, text::IndicatorInstitutionNet, InstitutionNet),
        Level(8, text::IndicatorForeignShare, ForeignShare),
        Level(9, text::IndicatorShortRatio, ShortRatio),
        Count(12, text::IndicatorDeposits, Deposits),
        Level(13, text::IndicatorTurnoverRate, TurnoverRate),
        With(Choice::Market,
             AsVolume(Balance<CalcInOutVolume>(14, text::IndicatorInOut, InOut, text::LineInner, text::LineOuter))),
        With(Choice::Market, Level(15, text::IndicatorInOutRatio, InOut, 2, CalcTail<CalcInOutRatio>)),
        Balance<*CalcAvgInOutVolume>(16, text::IndicatorAvgInOut, AvgInOut, text::LineInner, text::LineOuter, 2),
        With(Choice::Market, AsColumns(Lines(17, text::IndicatorOpenBid, OpenBidAsk,
                                             {text::LineBids, text::LineChange}, CalcTail<CalcOpenBid>))),
        With(Choice::Market, AsColumns(Lines(18, text::IndicatorOpenAsk, OpenBidAsk,
                                             {text::LineAsks, text::LineChange}, CalcTail<CalcOpenAsk>))),
        With(Choice::Market, Balance<CalcBidAsk>(19, text::IndicatorBidAsk, BidAsk, text::LineBids, text::LineAsks)),
        With(Choice::Market,
             Balance<*CalcAvgBidAsk>(20, text::IndicatorAvgBidAsk, AvgBidAsk, text::LineBids, text::LineAsks, 2)),
        Level(21, text::IndicatorAvgTrade, AvgTrade, 2, CalcTail<CalcAvgTradeVolume>),
        With(Choice::Market, Count(27, text::IndicatorTradeCount, TradeCount)),
        Level(28, text::IndicatorEarningsRatio, EarningsRatio),
        Level(29, text::IndicatorYield, Yield),
        Level(30, text::IndicatorBookRatio, BookRatio),
        Traded(36, text::IndicatorLargeBrokerNet, LargeBrokerNet),
        With(Choice::Symbol, Level(37, text::IndicatorComparison, None)),
        Figure(38, text::IndicatorFinancial, Financial, infoset::FinancialIndicators),
        Figure(39, text::IndicatorCommon, Common, infoset::CommonIndicators),
        Figure(40, text::IndicatorOption, Option, infoset::OptionIndicators),
        Count(41, text::IndicatorLentSales, LentSales),
        Level(42, text::IndicatorMarginUse, MarginUse),
        Level(43, text::IndicatorShortUse, ShortUse),
        Level(44, text::IndicatorDirectorShare, DirectorShare),
        Balance<CalcBuySellCount>(45, text::IndicatorBuyersSellers, BuyersSellers, text::LineBuyers, text::LineSellers),
        Figure(46, text::IndicatorMaterial, Material, infoset::MaterialIndicators),
        Count(47, text::IndicatorMarketValue, MarketValue),
        {.id = 48, .name = text::IndicatorInOutDifference,
         .params = {{text::ParamAverage1, 5, 1, 2160}, {text::ParamAverage2, 20, 1, 2160}},
         .lines = {{.name = "MA", .days = 0}, {.name = "MA", .days = 1},
                   {.text = text::LineDifference, .style = LineStyle::Columns}},
         .range = CalcExtraDiffMA, .unit = IndicatorUnit::Volume, .decimals = 0, .data = InOut},
        Count(49, text::IndicatorRevenue, Revenue),
        Level(50, text::IndicatorRevenueGrowth, RevenueGrowth),
        Level(51, text::IndicatorTrustShare, TrustShare),
        Level(52, text::IndicatorDealerShare, DealerShare),
        Count(53, text::IndicatorHolders, Holders),
        With(Choice::LargeHolders, Level(54, text::IndicatorLargeHolders, HolderShare)),
        With(Choice::SmallHolders, Level(55, text::IndicatorSmallHolders, HolderShare)),
        Level(56, text::IndicatorDayTradeShare, DayTradeShare),
        Level(57, text::IndicatorMarginCover, MarginCover),
        With(Choice::Warrants, Traded(58, text::IndicatorHedgeNet, HedgeNet)),
    };
}

std::vector<IndicatorEntry> ListMarketIndicators()
{
    // Row 107 thus looks back 200 bars for 10 days and 7200 for the most of 360, and one more each
    // time.
    constexpr int kForgottenAfter = 20; // times its days, an exponential average no longer knows its start
    // Row 106 allows only 10 as its parameter, yet still needs it, because CalcTail multiplies by
    // it: for from 50 it starts at 50 - 1 - 10 = 39.
    return {
        Flow(10, text::IndicatorTransfers, Transfers),
        Flow(11, text::IndicatorInstitutionAmount, InstitutionAmount),
        With(Choice::Market, Opposed(22, text::IndicatorIssues, Issues, text::LineRising, text::LineFalling)),
        Opposed(23, text::IndicatorLimitIssues, LimitIssues, text::LineLimitUp, text::LineLimitDown),
        OverDays(90, Level(24, text::IndicatorADR, ADR)),
        OverDays(90, Flow(25, text::IndicatorOBOS, OBOS)),
        With(Choice::Market,
             AsVolume(Opposed(26, text::IndicatorIssueVolumes, IssueVolumes, text::LineRising, text::LineFalling))),
        Opposed(34, text::IndicatorNewHighsLows, NewHighsLows, text::LineNewHighs, text::LineNewLows),
        Count(35, text::IndicatorMarketMargin, MarketMargin),
        Count(101, text::IndicatorADL, ADL),
        Count(103, text::IndicatorABI, ABI),
        OverDays(360, Level(105, text::IndicatorSmoothedBreadth, SmoothedBreadth)),
        {.id = 106, .name = text::IndicatorThrust, .params = {{.usual = 10, .least = 10, .most = 10}}, .lines = {{}},
         .range = CalcTail<CalcBTEADTHTHRUST, 1>, .data = Issues},
        OverDays(360, Level(107, text::IndicatorBullBear, Issues, 2, CalcTail<CalcBullBearRatio, kForgottenAfter>)),
    };
}

std::vector<IndicatorEntry> ListDerivativeIndicators()
{
    // Rows 31 to 33 belong here although the base of the group is 200: membership follows from the
    // list, not from the number. Where a formula is needed, as in 214 and 218, AsColumns wraps
    // Level, since Flow takes none.
    return {
        Level(31, text::IndicatorPutCallVolume, PutCallVolume),
        Level(32, text::IndicatorRealSellRatio, RealSellRatio, 2, CalcTail<*CalcRealSellRatio>),
        Level(33, text::IndicatorOpenInterest, OpenInterest, 0, CalcTail<*CalcOpenInterest>),
        Level(201, text::IndicatorInnerValue, InnerValue),
        Level(202, text::IndicatorTimeValue, TimeValue),
        Level(203, text::IndicatorVolatility, Volatility),
        Level(204, text::IndicatorDelta, Delta, 4),
        Level(205, text::IndicatorGamma, Gamma, 6),
        Level(206, text::IndicatorTheta, Theta, 4),
        Level(207, text::IndicatorVega, Vega, 4),
        Level(208, text::IndicatorRho, Rho, 4),
        Level(209, text::IndicatorTheoryPrice, TheoryPrice),
        Level(210, text::IndicatorExerciseChance, ExerciseChance),
        Level(211, text::IndicatorImpliedVolatility, ImpliedVolatility),
        Level(212, text::IndicatorImpliedChance, ImpliedChance),
        Level(213, text::IndicatorPutCallInterest, PutCallInterest),
        AsColumns(Level(214, text::IndicatorSpread, Basis, 2, CalcTail<CalcSpread>)),
        Flow(215, text::IndicatorForeignInterest, ForeignInterest),
        Flow(216, text::IndicatorDealerInterest, DealerInterest),
        Flow(217, text::IndicatorInstitutionInterest, InstitutionInterest),
        AsColumns(Level(218, text::IndicatorTrustInterest, TrustInterest, 0, CalcTail<CalcTrustOpenInterest>)),
        Flow(219, text::IndicatorForeignContracts, ForeignContracts),
        Flow(220, text::IndicatorTrustContracts, TrustContracts),
        Flow(221, text::IndicatorDealerContracts, DealerContracts),
        Flow(222, text::IndicatorTop5, Top5),
        Flow(223, text::IndicatorTop10, Top10),
        Flow(224, text::IndicatorTop5Institutions, Top5Institutions),
        Flow(225, text::IndicatorTop10Institutions, Top10Institutions),
        AsColumns(Level(226, text::IndicatorRetailRatio, RetailRatio)),
        Level(227, text::IndicatorVolatilityIndex, VolatilityIndex),
        Flow(228, text::IndicatorInterestChange, InterestChange),
        Count(229, text::IndicatorCallInterest, CallInterest),
        Count(230, text::IndicatorPutInterest, PutInterest),
        Level(231, text::IndicatorPremium, Premium),
        Level(232, text::IndicatorLeverage, Leverage),
    };
}
// clang-format on
