// A value that is missing has a number of its own, in stored records and on the wire too. It says so and is never
// calculated with.
#pragma once

#include <cstdint>
#include <limits>

inline constexpr std::int32_t kNoInt = std::numeric_limits<std::int32_t>::min();
inline constexpr double kNoReal = kNoInt;
inline constexpr const char* kNoText = "--";

// Dates, counts and most prices: there is one, and it is above zero.
constexpr bool IsValidPositive(std::int32_t value) { return value > 0; }
