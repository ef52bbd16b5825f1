/*
 * Turns a view of the market into a strategy made of contracts that can be found in one month. A
 * table gives the legs by view, volatility and time left, and FindPack looks them up, moving the
 * strikes when one is missing. The shorter RecommendStrategy takes the contracts, the strike and
 * the expiry class from indexoptions and hands them to the longer one. ClassifyView yields the
 * view: it boils a detailed outlook and its numbers down to one MarketView. Where something needed
 * is not known, the result is Unclear or an advice without legs.
 */
#include "trade/strategies/rules/Recommendation.h"

#include "resources/texts/Strategies.h"

namespace
{
// A side of None marks an unused slot, so the defaults double as the end mark of a row's legs.
struct LegSpec {
    Lm_BS side = Lm_BS::None;
    LegKind kind = LegKind::Call;
    // Above zero is a higher strike and below zero a lower one, for calls and puts alike.
    int step = 0; // strikes from the one nearest to the price
};

// One cell of the table below. Its indices are the enum values of view, volatility and expiry
// class, so reordering those enums would pick wrong rows.
struct Row {
    TextId name;
    const char* picture;
    std::array<LegSpec, 4> legs;
};

constexpr auto Buy = Lm_BS::Buy, Sell = Lm_BS::Sell;
constexpr auto Call = LegKind::Call, Put = LegKind::Put;

// By view, by volatility (it rises, it falls), by the time that is left (much, some, little).
constexpr Row kRows[5][2][3] = {
    {{{text::BuyCall, "CRule00", {{{Buy, Call, 4}}}},
      {text::BuyCall, "CRule00", {{{Buy, Call, 2}}}},
      {text::BuyCall, "CRule00", {{{Buy, Call, 0}}}}},
     {{text::BuyCall, "CRule00", {{{Buy, Call, 2}}}},
      {text::BullSpread, "CRule02", {{{Buy, Call, 2}, {Sell, Call, 3}}}},
      {text::BuyCall, "CRule00", {{{Buy, Call, -2}}}}}},
    {{{text::BullSpread, "CRule02", {{{Buy, Call, 2}, {Sell, Call, 3}}}},
      {text::BullSpread, "CRule02", {{{Buy, Call, 1}, {Sell, Call, 2}}}},
      {text::BullSpread, "CRule02", {{{Buy, Call, 0}, {Sell, Call, 1}}}}},
     {{text::BullSpread, "CRule03", {{{Sell, Put, -2}, {Buy, Put, -3}}}},
      {text::BullSpread, "CRule03", {{{Sell, Put, -1}, {Buy, Put, -2}}}},
      {text::BullSpread, "CRule03", {{{Sell, Put, 0}, {Buy, Put, -1}}}}}},
    {{{text::LongStrangle, "CRule31", {{{Buy, Call, 3}, {Buy, Put, -3}}}},
      {text::LongStrangle, "CRule31", {{{Buy, Call, 2}, {Buy, Put, -2}}}},
      {text::LongStraddle, "CRule30", {{{Buy, Call, 0}, {Buy, Put, 0}}}}},
     {{text::Condor, "CRule25", {{{Sell, Put, -1}, {Buy, Put, -2}, {Sell, Call, 1}, {Buy, Call, 2}}}},
      {text::Condor, "CRule25", {{{Sell, Put, -1}, {Buy, Put, -2}, {Sell, Call, 1}, {Buy, Call, 2}}}},
      {text::Butterfly, "CRule24", {{{Sell, Put, 0}, {Buy, Put, -1}, {Sell, Call, 0}, {Buy, Call, 1}}}}}},
    {{{text::BearSpread, "CRule12", {{{Buy, Put, -2}, {Sell, Put, -3}}}},
      {text::BearSpread, "CRule12", {{{Buy, Put, -1}, {Sell, Put, -2}}}},
      {text::BearSpread, "CRule12", {{{Buy, Put, 0}, {Sell, Put, -1}}}}},
     {{text::BearSpread, "CRule13", {{{Sell, Call, 2}, {Buy, Call, 3}}}},
      {text::BearSpread, "CRule13", {{{Sell, Call, 1}, {Buy, Call, 2}}}},
      {text::BearSpread, "CRule13", {{{Sell, Call, 0}, {Buy, Call, 1}}}}}},
    {{{text::BuyPut, "CRule10", {{{Buy, Put, -4}}}},
      {text::BuyPut, "CRule10", {{{Buy, Put, -2}}}},
      {text::BuyPut, "CRule10", {{{Buy, Put, 0}}}}},
     {{text::BuyPut, "CRule10", {{{Buy, Put, -2}}}},
      {text::BearSpread, "CRule12", {{{Buy, Put, -2}, {Sell, Put, -3}}}},
      {text::BuyPut, "CRule10", {{{Buy, Put, 1}}}}}},
};

// All legs or none: one missing contract gives an empty pack, which tells FindPack to go on. With
// strike 20000, step 2 and shift -1 a leg is looked up at 20400.
CStrategyPack MakePack(std::span<const LegSpec> legs, const COptSymbolList& month, double strike, int shift)
{
    CStrategyPack pack;
    for (const LegSpec& leg : legs) {
        const double wanted = indexoptions::StepStrike(strike, leg.step + shift);
        const ContractPtr contract = month.GetOptSymbolInfo(wanted, leg.kind == Call);
        if (!contract) return {};
        pack.legs.push_back({contract, leg.side});
    }
    pack.recommended = true;
    return pack;
}

// Where a strike is not traded, he gets one that asks less of the market, but no spread far on the other side.
CStrategyPack FindPack(std::span<const LegSpec> legs, const COptSymbolList& month, double strike, MarketView view)
{
    constexpr int kFarthest = 2;
    // Relies on Sideways standing in the middle of MarketView. Lower strikes ask less of a rise,
    // higher ones less of a fall.
    const int way = view < MarketView::Sideways ? -1 : view > MarketView::Sideways ? 1 : 0;
    // The number of contracts bounds the search, which would not end by itself for a single leg
    // that is found nowhere.
    const int tries = way == 0 ? 1 : static_cast<int>(month.contracts.size());
    for (int shift = 0; std::abs(shift) < tries; shift += way) {
        // A call spread of 2 and 3 for a rising view leads with 3, so shifts down to -5 are tried
        // and -6 stops at -3. A put spread of -2 and -3 already leads with -3 and gets no shift at
        // all.
        const int leading = way < 0 ? legs.back().step + shift : legs.front().step + shift;
        if (shift != 0 && legs.size() == 2 && way * leading > kFarthest) break;
        CStrategyPack pack = MakePack(legs, month, strike, shift);
        // For a sideways view the shift stays 0, so the loop has to end here even with an empty
        // pack.
        if (!pack.legs.empty() || way == 0) return pack;
    }
    return {};
}
} // namespace

StrategyAdvice RecommendStrategy(const COptSymbolList& month, double strike, MarketView view, VolatilityView volatility,
                                 ExpiryClass expiry)
{
    // These values lie outside the table, so they must be turned away before they become indices.
    if (view == MarketView::Unclear || volatility == VolatilityView::Unknown || expiry == ExpiryClass::Unknown)
        return {text::NoStrategyFound};
    const Row& row = kRows[static_cast<int>(view)][static_cast<int>(volatility)][static_cast<int>(expiry)];
    // The legs end at the first None, or at the end of the array when four are used. They point
    // into the static table.
    const std::span<const LegSpec> legs(row.legs.begin(), std::ranges::find(row.legs, Lm_BS::None, &LegSpec::side));
    CStrategyPack pack = FindPack(legs, month, strike, view);
    if (pack.legs.empty()) return {text::NoStrategyFound};
    return {row.name, row.picture, std::move(pack)};
}

StrategyAdvice RecommendStrategy(StrategyMonth month, MarketView view, VolatilityView volatility)
{
    using namespace indexoptions;
    // Kept in a local for the whole call, because list points into it.
    const CFutOptSymbolArray::Product options = GetOptions();
    const COptSymbolList* const list = options ? GetMonth(*options, month) : nullptr;
    const double strike = GetNearestStrike(month);
    if (!list || strike == kNoReal) return {text::NoStrategyFound};
    return RecommendStrategy(*list, strike, view, volatility, GetExpiryClass(month));
}

// --- Outlooks

namespace
{
using enum OutlookNumber;

// A detail is known by its place in its array, which is the number that ClassifyView gets.
constexpr OutlookDetail kBullish[] = {{text::SurgeNow, {Target}},
                                      {text::SurgeLater, {Days, Range}},
                                      {text::FirmRise},
                                      {text::BullishWithPullback},
                                      {text::PullbackInRise, {Support}},
                                      {text::PauseInRise, {Days, Range}}};
constexpr OutlookDetail kBearish[] = {{text::SlumpNow, {Target}},
                                      {text::SlumpLater, {Days, Range}},
                                      {text::SlowFall},
                                      {text::BearishWithRebound},
                                      {text::ReboundInFall, {Resistance}},
                                      {text::PauseInFall, {Days, Range}}};
constexpr OutlookDetail kSideways[] = {{text::SidewaysMarket, {Days, Range}}};
// ClassifyView tests places 0 to 2 of these directly, so their order is fixed.
constexpr OutlookDetail kBreakout[] = {
    {text::BreakoutUp, {Days, Range}}, {text::BreakoutDown, {Days, Range}}, {text::BreakoutEitherWay, {Days, Range}}};
// The last two are told apart by their places, 3 and 4, in ClassifyView.
constexpr OutlookDetail kUnclear[] = {{text::FallsNoFurther, {Support}},
                                      {text::RisesNoFurther, {Resistance}},
                                      {text::FarEitherWay},
                                      {text::FarUpOrSideways},
                                      {text::FarDownOrSideways}};
} // namespace

// The spans cover static arrays and stay valid after the call. A value outside the enum gives an
// empty one.
std::span<const OutlookDetail> GetOutlookDetails(Outlook outlook)
{
    switch (outlook) {
    case Outlook::Bullish: return kBullish;
    case Outlook::Bearish: return kBearish;
    case Outlook::Sideways: return kSideways;
    case Outlook::Breakout: return kBreakout;
    case Outlook::Unclear: return kUnclear;
    }
    return {};
}

// Checks just the numbers that the detail asks for, so a detail without numbers is valid whatever
// the fields hold.
bool OutlookNumbers::IsValid(const OutlookDetail& detail) const
{
    return std::ranges::all_of(detail.numbers, [this](const std::optional<OutlookNumber>& number) {
        if (!number) return true;
        // Zero days are allowed, while prices must be above zero.
        if (*number == Days) return days >= 0;
        return *number == Range ? low > 0 && high > 0 && low <= high : level > 0;
    });
}

MarketView ClassifyView(Outlook outlook, int detail, const OutlookNumbers& numbers, double price, int daysLeft)
{
    using enum MarketView;
    const std::span<const OutlookDetail> details = GetOutlookDetails(outlook);
    // This comes before the lambda below uses detail as an index.
    if (detail < 0 || detail >= std::ssize(details)) return Unclear;
    const auto needs = [&](OutlookNumber number) {
        return std::ranges::count(details[detail].numbers, std::optional(number)) > 0;
    };
    // A range is compared with the price only for the bullish and bearish outlooks, so the others
    // can do without one.
    const bool needsPrice = needs(Target) || needs(Support) || needs(Resistance) ||
                            (needs(Range) && (outlook == Outlook::Bullish || outlook == Outlook::Bearish));
    if ((needsPrice && price <= 0) || (needs(Days) && outlook != Outlook::Sideways && daysLeft == kNoInt))
        return Unclear;

    const auto step = [](double from, int steps) { return indexoptions::StepStrike(from, steps); };
    const double level = numbers.level, middle = (numbers.low + numbers.high) / 2.0;
    const bool outlasts = numbers.days >= daysLeft; // the market moves only after the contracts have ended
    switch (outlook) {
    case Outlook::Bullish:
        // From a price of 20000 four steps lead to 21600: a target of 21600 still counts as Rises,
        // 21601 as RisesFar.
        if (needs(Target)) return level <= step(price, 4) ? Rises : RisesFar;
        // At a price of 20000 a support of 19500 gives 20300 and so Rises, while 19200 gives just
        // 20000 and so Sideways.
        if (needs(Support)) return step(level, 2) > price ? Rises : Sideways;
        // Details without days end in Rises. With a range of 20200 to 20600 the middle is 20400,
        // and a price that is already there leaves no rise to wait for.
        return needs(Days) && (outlasts || price >= middle) ? Sideways : Rises;
    case Outlook::Bearish:
        if (needs(Target)) return step(price, -4) > level ? FallsFar : Falls;
        if (needs(Resistance)) return step(level, -2) > price ? Falls : Sideways;
        return needs(Days) && (outlasts || price <= middle) ? Sideways : Falls;
    case Outlook::Breakout:
        if (outlasts || detail == 2) return Sideways;
        return detail == 0 ? Rises : Falls;
    case Outlook::Unclear:
        // Here the support must lie more than two steps below the price: at 20000 that is below
        // 19200.
        if (needs(Support)) return step(price, -2) > level ? Rises : Sideways;
        if (needs(Resistance)) return step(price, 2) < level ? Falls : Sideways;
        return detail == 3 ? Rises : detail == 4 ? Falls : Sideways;
    default: return Sideways;
    }
}
