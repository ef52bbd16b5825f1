// Values of symbols by the number of their field. A field's constant knows whether it holds an integer, a real
// number or a text, so no value is stored as another kind; as a number it goes wherever a field is asked for.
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
inline constexpr RealField EarningsPerShare{130};
inline constexpr TextField FullName{155};
inline constexpr TextField EnglishName{156};
inline constexpr TextField EnglishFullName{157};
inline constexpr TextField ShortName{164};
inline constexpr IntField OddLotUnit{176};   // emerging board: shares in a lot
inline constexpr TextField ProductCode{184}; // of a future or option: "TXO", "FITX"
inline constexpr IntField LotSize{186};      // shares in a lot
inline constexpr IntField WarrantKind{207};  // 'C', 'U' call; 'P', 'B' put; 'O' other
inline constexpr TextField Underlying{208};
inline constexpr RealField ExerciseRatio{209};
inline constexpr IntField StrikePrice{210};
inline constexpr IntField LastTradingDate{211}; // yyyymmdd
inline constexpr IntField Authorisation{714};   // 0 real time, 1 delayed, 2 end of day, 3 after the close

// The quote.
inline constexpr IntField TradingDate{3}; // calendar time, made of the exchange's trading day by the library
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
inline constexpr IntField Time{47}; // of the last trade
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
inline constexpr IntField PriceBefore{82};
inline constexpr IntField EstimatedVolume{96};
inline constexpr TextField Bank{99}; // of an exchange rate
inline constexpr IntField BestBidVolume{101};
inline constexpr IntField BestAskVolume{102};
inline constexpr IntField TotalBidVolume{106}; // of five levels
inline constexpr IntField TotalAskVolume{107};
inline constexpr RealField HistoricalVolatility{141}; // percent
inline constexpr RealField ImpliedVolatility{142};
inline constexpr RealField Turnover{158}; // of the day, in whole money
inline constexpr IntField DerivedBidPrice{193};
inline constexpr IntField DerivedBidVolume{194};
inline constexpr IntField DerivedAskPrice{195};
inline constexpr IntField DerivedAskVolume{196};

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
inline constexpr IntField NewHighIssues{165};
inline constexpr IntField NewLowIssues{166};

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
inline constexpr IntField OddReferencePrice{850};
inline constexpr IntField OddHigh{851};
inline constexpr IntField OddLow{852};
inline constexpr IntField OddLimitUp{853};
inline constexpr IntField OddLimitDown{854};
inline constexpr IntField OddInnerVolume{855};
inline constexpr IntField OddOuterVolume{856};
inline constexpr IntField OddTurnover{857};
inline constexpr IntField OddTotalVolume{860};
inline constexpr IntField OddTime{862};
inline constexpr IntField OddSide{865};
inline constexpr IntField OddPriceBefore{867};
inline constexpr IntField OddState{872};

// Only in entries of series.
inline constexpr TextField Broker{68};
inline constexpr IntField QueueVolume{69};
inline constexpr IntField QueueSide{71}; // '0' bid or buy, '1' ask or sell
inline constexpr TextField Member{105};
inline constexpr IntField Mark{197}; // '*', 'U', 'D', 'M', 'P'
inline constexpr IntField MarkedTrade{198};
inline constexpr IntField MinuteTrades{510}; // trades up to the minute's end
inline constexpr IntField MinuteOpen{511};
inline constexpr IntField MinuteHigh{512};
inline constexpr IntField MinuteLow{513};
inline constexpr IntField MinuteClose{514};
inline constexpr IntField MinuteVolume{515};
inline constexpr IntField MinuteTotalVolume{517};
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
