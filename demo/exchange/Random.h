// Chance that is the same for the same key. Everything in the house market is reckoned from such keys.
#pragma once

#include <cstdint>

namespace house
{
constexpr std::uint64_t Mix(std::uint64_t key)
{
    key += 0x9E3779B97F4A7C15u;
    key = (key ^ key >> 30) * 0xBF58476D1CE4E5B9u;
    key = (key ^ key >> 27) * 0x94D049BB133111EBu;
    return key ^ key >> 31;
}

constexpr std::uint64_t Mix(std::uint64_t key, std::uint64_t more) { return Mix(key ^ Mix(more)); }

// What is drawn for a key on a trading day; each has a chance of its own.
enum class Draw : std::uint64_t { Change = 1, Form, Mixture, VolumeCurve, Volume, Trades, Carry };

constexpr std::uint64_t Mix(std::uint64_t key, Draw what, int day)
{
    return Mix(key, static_cast<std::uint64_t>(what) << 32 | static_cast<std::uint32_t>(day));
}

// From 0 up to, not including, 1.
constexpr double Share(std::uint64_t chance) { return static_cast<double>(chance >> 40) / (1 << 24); }

constexpr double Between(std::uint64_t chance, double low, double high) { return low + Share(chance) * (high - low); }

// Around 0 with a deviation of 1, never beyond 3.5.
constexpr double Bell(std::uint64_t chance)
{
    const auto sum = (chance & 0xFFFF) + (chance >> 16 & 0xFFFF) + (chance >> 32 & 0xFFFF) + (chance >> 48);
    return (static_cast<double>(sum) - 131070) * (1.7320508 / 65535);
}
} // namespace house
