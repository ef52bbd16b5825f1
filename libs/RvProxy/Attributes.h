// What symbols tell beside their fields, by number: texts of named values, 'V1="2026" V2="12"'. Where no name stands
// here, V1 is meant.
#pragma once

namespace attribute
{
inline constexpr int Series = 3;           // of an option: V1 year, V2 month, V3 strike, V4 "C" or "P", V5 to V7 week
inline constexpr int LacksSides = 7;       // "1": nobody knows which trades were at the bid
inline constexpr int BookLevels = 8;       // absent: five
inline constexpr int Components = 10;      // list of an index's members
inline constexpr int Markets = 12;         // ids: against their turnover its own is measured
inline constexpr int LacksBook = 15;       // "1"
inline constexpr int Warrants = 16;        // "group.sub-group" of those on it
inline constexpr int ProductFuture = 17;   // below an option product
inline constexpr int RelatedProducts = 19; // of an option product
inline constexpr int Futures = 21;         // not empty: there are some on it
inline constexpr int TrialHours = 23;      // V1 and V2: "08300845"
inline constexpr int Warrant = 101;        // V1 underlying, V4 "C" or "P", V6 "U" or "B" for bull or bear, V8 style
inline constexpr int FirstPage = 201;      // number of a page about it; the next ones follow
inline constexpr int LastPage = 300;
} // namespace attribute
