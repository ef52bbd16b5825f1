// For how many seconds a page or a pane that turns by itself stays with what it shows. Whoever stores another number
// gets the nearest or the usual one.
#pragma once

namespace rotation
{
inline constexpr int kShortest = 3;
inline constexpr int kLongest = 180;
} // namespace rotation
