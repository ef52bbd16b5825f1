#include "protocol/Converters.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <initializer_list>

namespace
{
constexpr std::array<std::string_view, 6> kSides = {"B", "S", "MB", "MS", "OB", "OS"};
constexpr std::string_view kFlags = "RFI";

bool IsOneOf(std::int64_t number, std::initializer_list<std::int64_t> numbers)
{
    return std::ranges::find(numbers, number) != numbers.end();
}

CString Flag(bool set) { return set ? "1" : "0"; }

// Ended, and without any quantity that still counts.
bool IsDead(std::int64_t state) { return state >= 90 && !IsOneOf(state, {95, 97, 98, 99}); }

bool IsLetterState(std::string_view state) { return !state.empty() && state[0] >= 'A' && state[0] <= 'Z'; }
} // namespace

CString SideToCode(std::string_view side)
{
    const auto known = std::ranges::find(kSides, side);
    return known == kSides.end() ? CString() : std::to_string(known - kSides.begin() + 1);
}

CString CodeToSide(std::string_view code)
{
    const auto number = ToInt64(code);
    return number >= 1 && number <= 6 ? CString(kSides[static_cast<std::size_t>(number - 1)]) : CString();
}

CString PriceFlagToCode(std::string_view flag)
{
    const auto known = flag.empty() ? CString::npos : kFlags.find(flag[0]);
    return known == CString::npos ? CString("99") : std::to_string(known);
}

CString CodeToPriceFlag(std::string_view code)
{
    const auto number = ToInt64(code);
    return number >= 0 && number <= 2 ? CString(1, kFlags[static_cast<std::size_t>(number)]) : CString();
}

CString KindToSF(std::string_view code)
{
    const auto number = ToInt64(code);
    return number == 0 ? "S" : number == 1 ? "F" : "";
}

CString StatusFlagA(std::string_view state)
{
    return Flag(!IsLetterState(state) && ToInt64(state) > 90 && IsDead(ToInt64(state)));
}

CString StatusFlagB(std::string_view state) { return Flag(!IsOneOf(ToInt64(state), {0, 10, 15, 20, 25, 30, 50})); }
CString StatusFlagC(std::string_view state) { return Flag(!IsOneOf(ToInt64(state), {0, 5, 10, 20, 90})); }

CString OrderFinalFlag(std::string_view state)
{
    return Flag(!IsLetterState(state) && ToInt64(state) > 90 && !IsOneOf(ToInt64(state), {97, 98, 99}));
}

CString CheckStatusA(std::string_view action)
{
    const bool known = !action.empty() && IsOneOf(ToInt64(action), {0, 10, 20, 30, 40, 50, 80, 90});
    return CString(known ? action : "99");
}

CString CheckStatusB(std::string_view action)
{
    const bool known =
        !action.empty() && IsOneOf(ToInt64(action), {0, 1, 3, 4, 5, 6, 9, 11, 13, 31, 39, 41, 49, 61, 69});
    return CString(known ? action : "99");
}

bool IsYes(std::string_view answer) { return answer == "Y" || answer == "y"; }

CString YesBits4(std::string_view one, std::string_view two, std::string_view eight, std::string_view four)
{
    return std::to_string(IsYes(one) + 2 * IsYes(two) + 4 * IsYes(four) + 8 * IsYes(eight));
}

CString YesBits3(std::string_view one, std::string_view two, std::string_view four)
{
    return YesBits4(one, two, {}, four);
}

std::int64_t ParseBoardCode(std::string_view code) { return code == "A" || code == "a" ? 10 : ToInt64(code); }

CString Difference(std::string_view a, std::string_view b) { return std::to_string(ToInt64(a) - ToInt64(b)); }
CString Sum(std::string_view a, std::string_view b) { return std::to_string(ToInt64(a) + ToInt64(b)); }

CString SumMinus(std::string_view a, std::string_view b, std::string_view c)
{
    return std::to_string(ToInt64(a) + ToInt64(b) - ToInt64(c));
}

CString Product(std::string_view a, std::string_view b)
{
    const double product = ToDouble(a) * ToDouble(b);
    // Amounts are mostly whole, and those are written much faster.
    constexpr double kExact = 1e15;
    if (product >= 1 && product < kExact && product == std::floor(product))
        return std::to_string(static_cast<std::int64_t>(product)) + ".00";
    char text[400]; // the longest number there is
    const auto end = std::to_chars(text, std::end(text), product, std::chars_format::fixed, 2);
    return CString(text, end.ptr);
}

CString RemainingByStatus(std::string_view a, std::string_view b, std::string_view state)
{
    return IsDead(ToInt64(state)) ? "0" : Difference(a, b);
}

CString RemainingByStatus4(std::string_view a, std::string_view b, std::string_view c, std::string_view state)
{
    return ToInt64(state) < 30 ? Difference(a, b) : RemainingByStatus(a, c, state);
}

bool SplitDateTime(std::string_view text, std::string_view& date, std::string_view& time)
{
    if (text.size() != 15 || text.find(' ') != 8) return false;
    date = text.substr(0, 8);
    time = text.substr(9);
    return true;
}

bool SplitDateTimeMs(std::string_view text, std::string_view& date, std::string_view& time,
                     std::string_view& milliseconds)
{
    if ((text.size() != 15 && text.size() != 18) || text.find(' ') != 8) return false;
    date = text.substr(0, 8);
    time = text.substr(9, 6);
    milliseconds = text.size() == 18 ? text.substr(15) : "000";
    return true;
}
