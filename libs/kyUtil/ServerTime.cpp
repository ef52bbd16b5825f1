/*
 * Converts between the servers' UTC+8 text and CTime, and compares dotted versions number by
 * number.
 */
#include "kyUtil/ServerTime.h"
#include "core/ClockTime.h"

namespace
{
constexpr int kServerZone = 8 * 60; // minutes east of Greenwich

// Seconds by which server time is ahead: a GetTimeZone of 60 gives (480 - 60) * 60 = 25200.
std::int64_t GetZoneShift() { return (kServerZone - GetTimeZone()) * std::int64_t{60}; }
} // namespace

CTime ReadServerTime(std::string_view text)
{
    const CString digits = Replace(Trim(text), "-", "");
    if (digits.size() != 14 || digits.find_first_not_of("0123456789") != CString::npos) return {};
    const CTime time = CTime::FromDate(ToInt(Left(digits, 8)), ToSecondOfDay(ToInt(Mid(digits, 8))));
    // An empty time is returned unshifted, or it would look like a real one.
    return time == CTime() ? time : CTime(time.GetTime() - GetZoneShift());
}

CString FormatServerTime(CTime time) { return CTime(time.GetTime() + GetZoneShift()).Format("%Y%m%d%H%M%S"); }

bool VerStrLarger(std::string_view version, std::string_view other)
{
    const std::vector<CString> parts = Split(version, ".");
    const std::vector<CString> otherParts = Split(other, ".");
    for (std::size_t place = 0; place < std::max(parts.size(), otherParts.size()); ++place) {
        // Compared as numbers, so 10 beats 9; "1.2" and "1.2.0" are equal, which gives false.
        const int number = place < parts.size() ? ToInt(parts[place]) : 0;
        const int otherNumber = place < otherParts.size() ? ToInt(otherParts[place]) : 0;
        if (number != otherNumber) return number > otherNumber;
    }
    return false;
}
