// Which contracts each strategy of options takes: a table, and what is made of its rows. Nothing here asks the market.
#pragma once

#include "kyTrade/FutOptSymbols.h"

#include <array>
#include <span>

enum class LegKind { Call, Put, Future };

// Where a leg's strike lies. Legs with the same place have the same strike.
enum class StrikeAt {
    Low,      // the nearest at or below the price
    High,     // the nearest above it
    Money,    // the nearest of all
    LowWing,  // below Low or Money
    HighWing, // above High or Money
};

struct RuleLeg {
    Lm_BS side = Lm_BS::None;
    LegKind kind = LegKind::Call;
    StrikeAt at = StrikeAt::Low;
    bool isLater = false; // of the month that follows
    int count = 1;
};

// A row. Layouts name it.
struct StrategyRule {
    const char* name = "";
    std::array<RuleLeg, 4> legs{}; // the unused ones have no side
    bool listsBackwards = false;   // the legs of its candidates

    std::span<const RuleLeg> GetLegs() const;
    bool HasStrike(StrikeAt at) const;
    bool UsesStrikeSpacing() const; // its strikes may lie further apart
    bool NeedsLaterMonth() const;
    bool NeedsFuture() const;
};

std::span<const StrategyRule> GetStrategyRules();
const StrategyRule* FindStrategyRule(const CString& name); // null: there is none

// From what a strategy is made; what the market lacks is null. A month has contracts.
struct StrategySeries {
    const COptSymbolList* month = nullptr;
    const COptSymbolList* laterMonth = nullptr;
    ContractPtr future;
};
bool IsComplete(const StrategyRule& rule, const StrategySeries& series); // nothing that the rule needs is lacking

double FindNearestStrike(const COptSymbolList& month, double price); // of a month that has some

// With the strikes around the price. None without one, or where a contract is missing.
std::optional<CStrategyPack> BuildPack(const StrategyRule& rule, const StrategySeries& series, double price);
// One for each strike; with a spacing, where that leads to a strike again.
CStrategyPackVector ListPacks(const StrategyRule& rule, const StrategySeries& series, double spacing);
// The same contracts on the same sides, in any order.
bool HasSameLegs(const CStrategyPack& one, const CStrategyPack& other);
