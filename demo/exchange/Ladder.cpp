/*
 * Holds the price steps of each kind of security as constant tables, which Ladder::Of hands out by
 * reference.
 */
#include "exchange/Ladder.h"

namespace house
{
namespace
{
using Range = Ladder::Range;

// In hundredths: 9.99 is followed by 10.00, and that by 10.05. The first range of every table
// starts at 0, so each positive price has a step.
constexpr Range kTaiwanStock[] = {{0, 1}, {10'00, 5}, {50'00, 10}, {100'00, 50}, {500'00, 100}, {1000'00, 500}};
constexpr Range kTaiwanFund[] = {{0, 1}, {50'00, 5}};
constexpr Range kTaiwanWarrant[] = {{0, 1}, {5'00, 5}, {10'00, 10}, {50'00, 50}, {100'00, 100}, {500'00, 500}};
// With three decimals, 250 stands for 0.250.
constexpr Range kHongKong[] = {{0, 1},
                               {250, 5},
                               {500, 10},
                               {10'000, 20},
                               {20'000, 50},
                               {100'000, 100},
                               {200'000, 200},
                               {500'000, 500},
                               {1'000'000, 1000},
                               {2'000'000, 2000},
                               {5'000'000, 5000}};
constexpr Range kFree[] = {{0, 1}};
constexpr Range kSectorFuture[] = {{0, 5}};
// With one decimal, 10'0 is 10.0 and a step of 5 is 0.5.
constexpr Range kOption[] = {{0, 1}, {10'0, 5}, {50'0, 10}, {500'0, 50}, {1000'0, 100}};

// The rows must stand in the order of LadderKind, as they are found by position and not by their
// kind.
constexpr Ladder kLadders[] = {
    {LadderKind::TaiwanStock, 2, kTaiwanStock},
    {LadderKind::TaiwanFund, 2, kTaiwanFund},
    {LadderKind::TaiwanWarrant, 2, kTaiwanWarrant},
    {LadderKind::HongKong, 3, kHongKong},
    {LadderKind::Free, 2, kFree},
    {LadderKind::Rate, 4, kFree},
    {LadderKind::IndexFuture, 0, kFree},
    {LadderKind::SectorFuture, 2, kSectorFuture},
    {LadderKind::Option, 1, kOption},
    {LadderKind::Bill, 6, kFree},
};
} // namespace

// The kinds begin at 1, so TaiwanStock is row 0.
const Ladder& Ladder::Of(LadderKind kind) { return kLadders[static_cast<int>(kind) - 1]; }
std::span<const Ladder> Ladder::All() { return kLadders; }
} // namespace house
