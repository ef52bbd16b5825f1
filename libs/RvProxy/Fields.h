// Values of symbols by the number of their field: every one that the program knows has its name here, and a row in
// kyStock/FieldTraits.cpp. The constant knows whether it holds an integer, a real number or a text, so no value is
// stored as another kind; as a number it goes wherever a field is asked for.
//
// Prices are integers in the symbol's decimals, changes and shares hundredths of a percent, times of day seconds
// since midnight. Volumes are lots or contracts, those of indices amounts in units of 10,000.
#pragma once

#include "core/Missing.h"
#include "core/Text.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

inline constexpr int kAtMarket = 999'999'999; // the price of an order without one

struct IntField {
    int number;
    constexpr operator int() const { return number; }
};
struct RealField {
    int number;
    constexpr operator int() const { return number; }
};
struct TextField {
    int number;
    constexpr operator int() const { return number; }
};

// The price or volume of another level of the order book: Level(field::BidPrice, 2) is the third best.
constexpr IntField Level(IntField best, int level) { return {best.number + level}; }

namespace field
{
// Fixed facts of a symbol.
inline constexpr TextField ID{1};
inline constexpr TextField Name{2};
inline constexpr IntField YesterdayVolume{13};
inline constexpr TextField Currency{81};
inline constexpr IntField Board{109};      // 'T' listed, 'O' over the counter, 'H', 'S' ...
inline constexpr IntField VolumeUnit{128}; // shown volume = stored volume x this; 1 where lots are shown
inline constexpr RealField ShareCapital{129};
inline constexpr RealField EarningsPerShare{130};
inline constexpr RealField MarketValue{132}; // in hundred millions
inline constexpr TextField Industry{134};
inline constexpr TextField Category{135};
inline constexpr TextField WebArea{136}; // under which websites know it
inline constexpr TextField Remark{150};
inline constexpr TextField FullName{155};
inline constexpr TextField EnglishName{156};
inline constexpr TextField EnglishFullName{157};
inline constexpr TextField ShortName{164};
inline constexpr IntField ListedLimitUp{170}; // the limits of the day, known before any quote
inline constexpr IntField ListedLimitDown{171};
inline constexpr IntField NameGroup{172};     // above 0: the group that gives its name a colour
inline constexpr IntField OddLotUnit{176};    // emerging board: shares in a lot
inline constexpr RealField AverageShare{177}; // of a stock or a sector: usually of the market's turnover, as a fraction
inline constexpr IntField AverageVolume{178}; // of the last ten days
inline constexpr IntField ListedFirstDay{182};   // as FirstDay and SecondDay, known before any quote
inline constexpr IntField ListedSecondDay{183};  // calendar times
inline constexpr TextField ProductCode{184};     // of a future or option: "TXO", "FITX"
inline constexpr RealField IndexVolatility{185}; // percent; of what options are derived from
inline constexpr IntField LotSize{186};          // shares in a lot
inline constexpr RealField AssetsPerShare{188};
inline constexpr RealField Dividend{189}; // of a share and a year
inline constexpr RealField LatestDividend{190};
inline constexpr TextField LatestPayday{191};
inline constexpr RealField PriceEarnings{206}; // as a symbol's page shows it; tables have PriceEarningsRatio
inline constexpr IntField WarrantKind{207};    // 'C', 'U' call; 'P', 'B' put; 'O' other
inline constexpr TextField Underlying{208};
inline constexpr RealField ExerciseRatio{209};
inline constexpr IntField StrikePrice{210};
inline constexpr IntField LastTradingDate{211};   // yyyymmdd
inline constexpr IntField ExerciseDate{212};      // yyyymmdd
inline constexpr RealField OptionVolatility{219}; // as a fraction; of what options are derived from
inline constexpr RealField PriceEarningsRatio{302};
inline constexpr RealField NetAssetValue{381}; // of a fund's share, at yesterday's close
inline constexpr RealField PremiumRatio{383};  // of its price over that
inline constexpr IntField Authorisation{714};  // 0 real time, 1 delayed, 2 end of day, 3 after the close

// The quote.
inline constexpr IntField TradingDate{3}; // calendar time; where the feed tells none, it is the exchange's day
inline constexpr IntField State{5};       // '0' trading, '1' ended, '2' halted, '4' and '5' trial match at the open,
                                          // '3' closing delayed, '6' trial match at the close, '7' opening delayed
inline constexpr IntField ReferencePrice{6};
inline constexpr IntField Open{7};
inline constexpr IntField High{8};
inline constexpr IntField Low{9};
inline constexpr IntField LimitUp{10}; // 0: no limit
inline constexpr IntField LimitDown{11};
inline constexpr IntField MatchDelayed{12}; // '0' no, '1' falling, '2' rising
inline constexpr IntField InnerVolume{14};  // traded at the bid
inline constexpr IntField OuterVolume{15};  // traded at the ask
inline constexpr IntField AfterHoursVolume{16};
inline constexpr IntField BidPrice{17}; // five levels each
inline constexpr IntField BidVolume{22};
inline constexpr IntField AskPrice{27};
inline constexpr IntField AskVolume{32};
inline constexpr IntField OpenInterest{37};
inline constexpr IntField OpenInterestChange{38};
inline constexpr IntField SettlementPrice{39};
inline constexpr IntField OrderPrice{44}; // with which an order can start
inline constexpr IntField Time{47};       // of the last trade
inline constexpr IntField Price{48};
inline constexpr IntField BestBid{49};
inline constexpr IntField BestAsk{50};
inline constexpr IntField Volume{51}; // of the last trade
inline constexpr IntField TotalVolume{52};
inline constexpr IntField Side{53}; // '1' at the bid, '2' at the ask, '0' neither
inline constexpr RealField Basis{66};
inline constexpr IntField AveragePrice{77};
inline constexpr IntField Change{78}; // this, 79 and 80 are reckoned by the library when the feed leaves them out
inline constexpr IntField ChangeRatio{79};
inline constexpr IntField OuterShare{80};
inline constexpr IntField PriceBefore{82}; // and those of the three trades before that one
inline constexpr IntField EstimatedVolume{96};
inline constexpr TextField Bank{99}; // of an exchange rate
inline constexpr TextField BankRemark{100};
inline constexpr IntField BestBidVolume{101};
inline constexpr IntField BestAskVolume{102};
inline constexpr TextField Rate{103}; // of a currency: a pair
inline constexpr TextField RateBefore{104};
inline constexpr IntField TotalBidVolume{106}; // of five levels
inline constexpr IntField TotalAskVolume{107};
inline constexpr IntField FirstDay{124}; // calendar times of the days on which a trading day begins and ends
inline constexpr IntField SecondDay{125};
inline constexpr TextField Trend{126};                // "U", "E" and "D" for the last trades
inline constexpr RealField HistoricalVolatility{141}; // percent
inline constexpr RealField ImpliedVolatility{142};
inline constexpr RealField PutCallRatio{145}; // of the volumes
inline constexpr RealField Turnover{158};     // of the day, in whole money
inline constexpr IntField VolumeGap{163};     // of five levels: bids less asks
inline constexpr TextField TrendOfDays{168};  // as Trend
inline constexpr RealField FirstBookRatio{180};
inline constexpr RealField SecondBookRatio{181};
inline constexpr IntField DerivedBidPrice{193};
inline constexpr IntField DerivedBidVolume{194};
inline constexpr IntField DerivedAskPrice{195};
inline constexpr IntField DerivedAskVolume{196};
inline constexpr IntField WeekChangeRatio{199}; // of the time until now
inline constexpr IntField MonthChangeRatio{200};
inline constexpr IntField QuarterChangeRatio{201};
inline constexpr IntField HalfYearChangeRatio{202};
inline constexpr IntField ThisYearChangeRatio{203};
inline constexpr IntField YearChangeRatio{204};
inline constexpr RealField Spread{217}; // the best ask less the best bid; of a future its price less its spot's

// While an auction collects orders, these stand in for the fields of the last trade.
inline constexpr IntField TrialTime{467};
inline constexpr IntField TrialPrice{468};
inline constexpr IntField TrialVolume{469};
inline constexpr IntField TrialTotalVolume{470};
inline constexpr IntField TrialSide{473};
inline constexpr IntField TrialChange{479};
inline constexpr IntField TrialChangeRatio{480};

// Emerging stocks: a second set of numbers for their book, of which a feed tells either, and the shares beyond whole
// lots, which others tell as well.
inline constexpr IntField EmergingBidPrice{670};
inline constexpr IntField EmergingBidVolume{675};
inline constexpr IntField EmergingAskPrice{680};
inline constexpr IntField EmergingAskVolume{685};
inline constexpr IntField BidRest{690}; // of each level
inline constexpr IntField AskRest{695};
inline constexpr IntField TotalRest{1001};
inline constexpr IntField BestBidRest{1002};
inline constexpr IntField BestAskRest{1003};
inline constexpr IntField YesterdayRest{1004};

// The special sessions of Hong Kong. Sides are 'B', 'S' and 'N' for neither.
inline constexpr IntField ClosingReference{520};
inline constexpr IntField ClosingLowest{521};
inline constexpr IntField ClosingHighest{522};
inline constexpr IntField ClosingPrice{523};
inline constexpr IntField ClosingVolume{524};
inline constexpr IntField ClosingDifference{525}; // of the orders
inline constexpr IntField ClosingSide{526};       // of that difference
inline constexpr IntField CoolingStart{527};
inline constexpr IntField CoolingEnd{528};
inline constexpr IntField CoolingReference{529};
inline constexpr IntField CoolingLowest{530};
inline constexpr IntField CoolingHighest{531};
inline constexpr IntField SessionState{532}; // 10 closing auction, 11 cooling off
inline constexpr IntField OpeningReference{935};
inline constexpr IntField OpeningLowest{936};
inline constexpr IntField OpeningHighest{937};
inline constexpr IntField OpeningPrice{938};
inline constexpr IntField OpeningVolume{939};
inline constexpr IntField OpeningDifference{940};
inline constexpr IntField OpeningSide{941};

// Orders and trades of a whole market, cumulative.
inline constexpr IntField BidOrderVolume{40};
inline constexpr IntField BidOrders{41};
inline constexpr IntField AskOrderVolume{42};
inline constexpr IntField AskOrders{43};
inline constexpr IntField InnerIssues{54};
inline constexpr IntField OuterIssues{55};
inline constexpr IntField RisingIssues{56}; // those at the limit included
inline constexpr IntField FallingIssues{57};
inline constexpr IntField UnchangedIssues{58};
inline constexpr IntField LimitUpIssues{59};
inline constexpr IntField LimitDownIssues{60};
inline constexpr IntField RisingVolume{61};
inline constexpr IntField FallingVolume{62};
inline constexpr IntField LimitUpVolume{63};
inline constexpr IntField LimitDownVolume{64};
inline constexpr IntField UnchangedVolume{65};
inline constexpr IntField FiveBidVolume{72};
inline constexpr IntField FiveBidAmount{73};
inline constexpr IntField FiveAskVolume{74};
inline constexpr IntField FiveAskAmount{75};
inline constexpr IntField TradedVolume{97};
inline constexpr IntField TradeCount{98};
inline constexpr IntField AverageBid{117}; // of an order, in hundredths of a lot
inline constexpr IntField AverageAsk{118};
inline constexpr IntField AverageTrade{119};
inline constexpr IntField FilledBids{122}; // orders
inline constexpr IntField FilledAsks{123};
inline constexpr IntField NewHighIssues{165};
inline constexpr IntField NewLowIssues{166};
inline constexpr IntField FilledDifference{311}; // more filled bids than asks
inline constexpr IntField FundsAmount{347};      // the turnover of its classes, in units of 10,000
inline constexpr IntField StocksAmount{348};
inline constexpr IntField CallsAmount{349};
inline constexpr IntField PutsAmount{350};
inline constexpr IntField BoardAmount{960};

// The odd-lot market of a stock.
inline constexpr IntField OddBid{226};
inline constexpr IntField OddAsk{227};
inline constexpr IntField OddPrice{228};
inline constexpr IntField OddShares{229}; // of the last trade
inline constexpr IntField OddMatchDelayed{826};
inline constexpr IntField OddBidPrice{827}; // five levels each
inline constexpr IntField OddBidVolume{832};
inline constexpr IntField OddAskPrice{837};
inline constexpr IntField OddAskVolume{842};
inline constexpr IntField OddTrialTime{847}; // of the auction's likely outcome
inline constexpr IntField OddTrialPrice{848};
inline constexpr IntField OddTrialVolume{849};
inline constexpr IntField OddReferencePrice{850};
inline constexpr IntField OddHigh{851};
inline constexpr IntField OddLow{852};
inline constexpr IntField OddLimitUp{853};
inline constexpr IntField OddLimitDown{854};
inline constexpr IntField OddInnerVolume{855};
inline constexpr IntField OddOuterVolume{856};
inline constexpr RealField OddTurnover{857};
inline constexpr IntField OddBidSum{858}; // of five levels
inline constexpr IntField OddAskSum{859};
inline constexpr IntField OddTotalVolume{860};
inline constexpr IntField OddGap{861}; // to the price of whole lots; this, 863 and 864 are reckoned by the library
inline constexpr IntField OddTime{862};
inline constexpr IntField OddChange{863};
inline constexpr IntField OddChangeRatio{864};
inline constexpr IntField OddSide{865};
inline constexpr IntField OddPriceBefore{867};
inline constexpr IntField OddTrialSide{871};
inline constexpr IntField OddState{872};

// Only in entries of series.
inline constexpr TextField Broker{68};
inline constexpr IntField QueueVolume{69};
inline constexpr IntField QueueSide{71}; // '0' bid or buy, '1' ask or sell
inline constexpr TextField Member{105};
inline constexpr IntField Mark{197}; // '*'; 'U' of an auction; 'D', 'M' and 'P' count shares, not lots
inline constexpr IntField MarkedTrade{198};
inline constexpr IntField LimitBidVolume{351}; // of orders at limit prices
inline constexpr IntField LimitBids{352};
inline constexpr IntField LimitAskVolume{353};
inline constexpr IntField LimitAsks{354};
inline constexpr IntField MinuteTrades{510}; // trades up to the minute's end
inline constexpr IntField MinuteOpen{511};
inline constexpr IntField MinuteHigh{512};
inline constexpr IntField MinuteLow{513};
inline constexpr IntField MinuteClose{514};
inline constexpr IntField MinuteVolume{515};
inline constexpr IntField MinuteTotalVolume{517};
inline constexpr IntField TradeFlags{734}; // bit 6: it was made after the close
inline constexpr IntField UsualTrade{874}; // its number in tick::Trades, from 1 on; 0: it is none of them

// Only in the series of RvProxy/Statistics.h.
inline constexpr IntField NetBuying{357}; // with the decimals of the symbol's prices
inline constexpr IntField MarketTotalVolume{518};
inline constexpr RealField BasisInMoney{644}; // the spot less the future
inline constexpr IntField InnerTrades{722};
inline constexpr IntField OuterTrades{723};
inline constexpr IntField LargeOrders{794}; // four volumes each: bought and sold in the largest class, then the next
inline constexpr IntField SmallOrders{798};

// Orders too large for the book of a futures exchange, in the series of RvProxy/BlockTrades.h.
inline constexpr IntField BlockBidPrice{397}; // five levels each
inline constexpr IntField BlockBidVolume{402};
inline constexpr IntField BlockAskPrice{407};
inline constexpr IntField BlockAskVolume{412};
inline constexpr IntField Combination{417}; // the legs of one follow each other and share its number
inline constexpr IntField QuoteDate{535};   // yyyymmdd

// The market for short-term bills tells its deals as tick::Trades: Price is the rate and Volume the amount. A deal that
// is corrected or cancelled later stays, and another entry with its number says so.
inline constexpr IntField DealNumber{220}; // above 0
inline constexpr IntField BillKind{221};   // 1 CP1, 2 CP2, 3 BA, 4 NCD, 5 ABCP
inline constexpr IntField DealKind{222};   // 1 sold outright, 2 sold to be bought back
inline constexpr IntField Tenor{223};      // in days
inline constexpr IntField DealState{224};  // 0 a deal, 1 the correction of one, 2 its cancellation

// Of options and warrants. The program reckons them; in series they are told: greeks in ten-thousandths, chances in
// hundredths of a percent, prices as the option's own.
inline constexpr IntField Delta{137};
inline constexpr IntField Gamma{138};
inline constexpr IntField Theta{139};
inline constexpr IntField Vega{140};
inline constexpr IntField TheoryPrice{143};
inline constexpr IntField Rho{144};
inline constexpr IntField ExerciseChance{147};
inline constexpr IntField ImpliedExerciseChance{148};
inline constexpr IntField TimeValue{151};

// What the program reckons for its tables and pages. No feed tells it.
inline constexpr int Type = 110; // of the symbol
inline constexpr int SubType = 111;
inline constexpr int Exchange = 112; // as a text its suffix
inline constexpr int IntrinsicValue = 114;
inline constexpr int OrderDifference = 115; // of the volumes that are bid and asked
inline constexpr int OrderCountDifference = 116;
inline constexpr int AverageDifference = 120;
inline constexpr int TurnoverShare = 159; // of its market, in percent
inline constexpr int TurnoverShareBar = 160;
inline constexpr int ChangeBar = 161;
inline constexpr int TableDate = 169;  // the trading day of its exchange's table of symbols
inline constexpr int InTheMoney = 213; // percent
inline constexpr int Amplitude = 225;
inline constexpr int DayBar = 253;   // open, high, low and last price as one candle
inline constexpr int DaysLeft = 254; // until a contract ends; today counts
inline constexpr int UnderlyingPrice = 268;
inline constexpr int UnderlyingChange = 269;
inline constexpr int UnderlyingChangeRatio = 270;
inline constexpr int VolatilityGap = 271; // historical less implied
inline constexpr int ProfitRate = 320;
inline constexpr int ClosingDelayed = 393;
inline constexpr int Premium = 485;        // of a fund's price over its net asset value
inline constexpr int EstimatedValue = 486; // the net asset value at this moment
inline constexpr int ShareGap = 998;       // the turnover's share less the usual one
inline constexpr int Message = 1000;       // the newest signal
inline constexpr int PriceDecimals = 1005;
inline constexpr int PriceSteps = 1006; // the number of their rule
inline constexpr int OrderRatio = 1100; // of a market: bids against asks

// Figures that mean what their title says.
inline constexpr RealField SignedFigure{167};
inline constexpr RealField FineRatio{976};
inline constexpr RealField PlainFigure{981};
} // namespace field

enum class FieldType : std::uint8_t { Int, Real, Text };

// One value on its way into a quote or a series: {field::Price, 58000}. A text is lent.
struct FieldValue {
    constexpr FieldValue(IntField to, int value) : field(to), type(FieldType::Int), integer(value) {}
    constexpr FieldValue(RealField to, double value) : field(to), type(FieldType::Real), real(value) {}
    constexpr FieldValue(TextField to, std::string_view value) : field(to), type(FieldType::Text), text(value) {}

    int field;
    FieldType type;
    int integer = 0;
    double real = 0;
    std::string_view text;
};

// The values of one symbol, or those of them that changed. What was never set is missing.
class Fields
{
public:
    Fields() = default;
    Fields(std::initializer_list<FieldValue> values);

    void Set(const FieldValue& value);
    void Set(const Fields& newer); // takes over all that the newer ones have
    // Takes over what differs from these values, or from the known ones where these have none. False: nothing did.
    bool SetNews(const Fields& newer, const Fields& known);
    void Clear();

    int GetInt(int field) const;             // kNoInt when missing
    double GetReal(int field) const;         // kNoReal when missing
    const CString& GetText(int field) const; // empty when missing
    bool Has(int field) const;
    int GetCount() const { return static_cast<int>(integers_.size() + reals_.size() + texts_.size()); }
    bool IsEmpty() const { return integers_.empty() && reals_.empty() && texts_.empty(); }
    friend bool operator==(const Fields&, const Fields&) = default;

private:
    static constexpr int kWords = 16;
    static constexpr int kEnd = kWords * 64; // numbers from here on hold no integers

    bool HasInt(int field) const { return field >= 0 && field < kEnd && (present_[field / 64] >> field % 64 & 1); }
    int PlaceOf(int field) const;
    void SetInt(int field, int value);
    template <class Take>
    void ForEachInt(Take take) const;

    // One bit for each integer field; the integers stand in the order of their bits. 60,000 symbols live by this.
    std::array<std::uint64_t, kWords> present_{};
    std::array<std::uint16_t, kWords> before_{}; // integers of the words before
    std::vector<std::int32_t> integers_;
    std::vector<std::pair<int, double>> reals_; // in the order of their fields, as the texts
    std::vector<std::pair<int, CString>> texts_;
};
