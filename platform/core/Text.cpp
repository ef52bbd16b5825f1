/*
 * Provides the string functions of the platform: cutting, searching, splitting, reading numbers
 * and printf-like formatting. Places and counts are bytes, except in the Mb functions and the text
 * codes of a pattern, which count columns. Input out of range is brought into range instead of
 * failing. FormatText goes through a pattern, has ReadCode take each code apart and FillIn print
 * the value that belongs to it.
 */
#include "core/Text.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <cmath>
#include <cstdio>
#include <optional>
#include <utility>

namespace
{
constexpr std::string_view kBlanks = " \t\r\n\v\f";
constexpr std::string_view kFlags = "-+ #0";
constexpr std::string_view kDigits = "0123456789";

bool IsContinuation(char byte) { return (byte & 0xC0) == 0x80; }

char ToUpper(char letter) { return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter; }
char ToLower(char letter) { return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter; }

// Negative places become 0 and those too far the end, so substr, which throws beyond the end, can
// take the result.
std::size_t ToPlace(std::string_view text, int place)
{
    return std::min(static_cast<std::size_t>(std::max(place, 0)), text.size());
}

// One %-code of a pattern.
struct Code {
    std::string_view flags;
    int width = 0;
    int precision = -1;
    char conversion = '\0';
    std::size_t length = 1; // of the whole code in the pattern
};

std::string_view TakeWhile(std::string_view& rest, std::string_view letters)
{
    // If all letters fit, the search gives npos, and substr then takes the whole rest.
    const auto taken = rest.substr(0, rest.find_first_not_of(letters));
    rest.remove_prefix(taken.size());
    return taken;
}

std::string_view SkipToNumber(std::string_view text)
{
    TakeWhile(text, kBlanks);
    // from_chars knows no plus sign, so it is dropped here. In "+-5" it stays, and the text reads
    // as 0 instead of -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return text;
}

// Most numbers are a few digits, perhaps with a point. These are read much faster by hand, and as exactly.
struct PlainNumber {
    std::int64_t digits = 0;
    std::int64_t unit = 1; // ten for each digit behind the point
};
std::optional<PlainNumber> ReadPlain(std::string_view text)
{
    constexpr std::size_t kExactDigits = 15;
    if (text.size() > kExactDigits) return {};
    PlainNumber number;
    bool hasPoint = false;
    for (const char letter : text) {
        if (letter >= '0' && letter <= '9') {
            number.digits = number.digits * 10 + (letter - '0');
            if (hasPoint) number.unit *= 10;
        } else if (letter != '.' || std::exchange(hasPoint, true)) {
            return {};
        }
    }
    return number;
}

// Wider than this is no layout but a fault in the pattern.
int ToWidth(std::string_view digits) { return std::min(ToInt(digits), 1000); }

// The pattern must begin with the percent sign. "%-8.3f" gives flags "-", width 8, precision 3,
// conversion 'f' and length 6. A point without digits means precision 0, while -1 means that there
// was no point.
Code ReadCode(std::string_view pattern)
{
    Code code;
    std::string_view rest = pattern.substr(1);
    code.flags = TakeWhile(rest, kFlags);
    code.width = ToWidth(TakeWhile(rest, kDigits));
    if (rest.starts_with('.')) {
        rest.remove_prefix(1);
        code.precision = ToWidth(TakeWhile(rest, kDigits));
    }
    // Sizes such as "ll" or "I64" are skipped: Print gets a value of a fixed type and adds the
    // size that fits it.
    TakeWhile(rest, "hlI64");
    if (!rest.empty()) {
        code.conversion = rest.front();
        rest.remove_prefix(1);
    }
    code.length = pattern.size() - rest.size();
    return code;
}

template <class Value>
CString Print(const Code& code, const char* conversion, Value value)
{
    // Width and precision go in as arguments, so "%5.2f" becomes "%*.*f". The type of `value` must
    // match `conversion`, since snprintf can't check it.
    const CString form = "%" + CString(code.flags) + (code.precision < 0 ? "*" : "*.*") + conversion;
    const auto print = [&](char* target, std::size_t size) {
        return code.precision < 0 ? std::snprintf(target, size, form.c_str(), code.width, value)
                                  : std::snprintf(target, size, form.c_str(), code.width, code.precision, value);
    };
    CString result(static_cast<std::size_t>(std::max(print(nullptr, 0), 0)), '\0');
    // The first call only measured. The extra byte is the terminator, which lands on the string's
    // own.
    print(result.data(), result.size() + 1);
    return result;
}

CString PrintText(const Code& code, const CString& value)
{
    // Padding is done here because snprintf would count bytes. "é" has two columns in MbLength, so
    // "%4s" puts two blanks before it.
    const CString text = code.precision < 0 ? value : MbCut(value, code.precision);
    const CString padding(static_cast<std::size_t>(std::max(code.width - MbLength(text), 0)), ' ');
    return code.flags.find('-') == std::string_view::npos ? padding + text : text + padding;
}

std::optional<CString> FillIn(const Code& code, const FormatValue& value)
{
    switch (code.conversion) {
    case 'd':
    case 'i': return Print(code, "lld", static_cast<long long>(value.ToInteger()));
    case 'u': return Print(code, "llu", static_cast<unsigned long long>(value.ToBits()));
    case 'x': return Print(code, "llx", static_cast<unsigned long long>(value.ToBits()));
    case 'X': return Print(code, "llX", static_cast<unsigned long long>(value.ToBits()));
    case 'e': return Print(code, "e", value.ToReal());
    case 'f': return Print(code, "f", value.ToReal());
    case 'g': return Print(code, "g", value.ToReal());
    case 's': return PrintText(code, value.ToText());
    // FormatText then leaves the code as it stands and keeps the value for the next one.
    default: return std::nullopt;
    }
}
} // namespace

CString Trim(std::string_view text) { return TrimLeft(TrimRight(text)); }

CString TrimLeft(std::string_view text)
{
    TakeWhile(text, kBlanks);
    return CString(text);
}

// For nothing but blanks the search gives npos, and npos + 1 is 0, so the result is empty.
CString TrimRight(std::string_view text) { return CString(text.substr(0, text.find_last_not_of(kBlanks) + 1)); }

CString Left(std::string_view text, int count) { return Mid(text, 0, count); }

CString Right(std::string_view text, int count)
{
    // A count above the length makes the start negative, which Mid takes as 0: Right("abc", 5) is
    // "abc".
    return Mid(text, static_cast<int>(text.size()) - std::max(count, 0));
}

CString Mid(std::string_view text, int first) { return CString(text.substr(ToPlace(text, first))); }

CString Mid(std::string_view text, int first, int count)
{
    return CString(text.substr(ToPlace(text, first), static_cast<std::size_t>(std::max(count, 0))));
}

int Find(std::string_view text, std::string_view wanted, int first)
{
    const auto place = text.find(wanted, ToPlace(text, first));
    return place == std::string_view::npos ? -1 : static_cast<int>(place);
}

int ReverseFind(std::string_view text, std::string_view wanted)
{
    const auto place = text.rfind(wanted);
    return place == std::string_view::npos ? -1 : static_cast<int>(place);
}

CString Replace(std::string_view text, std::string_view wanted, std::string_view replacement)
{
    // An empty text would be found at place 0 again and again without end.
    if (wanted.empty()) return CString(text);
    CString result;
    for (auto place = text.find(wanted); place != std::string_view::npos; place = text.find(wanted)) {
        result += text.substr(0, place);
        result += replacement;
        // The search goes on behind what was replaced, so a replacement that contains `wanted` is
        // not replaced again.
        text.remove_prefix(place + wanted.size());
    }
    result += text;
    return result;
}

// An empty text has no parts, but "a,,b" has three and "a," two, the last one empty. The separator
// needs at least one byte, as the loop moves on by it.
std::vector<CString> Split(std::string_view text, std::string_view separator)
{
    std::vector<CString> parts;
    if (text.empty()) return parts;
    for (auto end = text.find(separator); end != std::string_view::npos; end = text.find(separator)) {
        parts.emplace_back(text.substr(0, end));
        text.remove_prefix(end + separator.size());
    }
    parts.emplace_back(text);
    return parts;
}

CString Join(const std::vector<CString>& parts, std::string_view separator)
{
    CString result;
    for (const CString& part : parts) {
        // The address tells the first part from a later one with the same text.
        if (&part != &parts.front()) result += separator;
        result += part;
    }
    return result;
}

CString MakeUpper(std::string_view text)
{
    CString result(text);
    std::ranges::transform(result, result.begin(), ToUpper);
    return result;
}

CString MakeLower(std::string_view text)
{
    CString result(text);
    std::ranges::transform(result, result.begin(), ToLower);
    return result;
}

int CompareNoCase(std::string_view first, std::string_view second)
{
    const auto [left, right] =
        std::ranges::mismatch(first, second, [](char a, char b) { return ToLower(a) == ToLower(b); });
    const auto letter = [](auto place, std::string_view text) {
        // The end counts as -1, below any byte, so "ab" comes before "ABC". Bytes are compared
        // unsigned, which puts those above ASCII last.
        return place == text.end() ? -1 : static_cast<unsigned char>(ToLower(*place));
    };
    const int difference = letter(left, first) - letter(right, second);
    return (difference > 0) - (difference < 0);
}

int ToInt(std::string_view text) { return static_cast<int>(std::clamp<std::int64_t>(ToInt64(text), INT_MIN, INT_MAX)); }

std::int64_t ToInt64(std::string_view text)
{
    // "3.7" has unit 10 and goes on to from_chars, which stops at the point and gives 3. Text
    // without a number leaves the value at 0.
    if (const auto plain = ReadPlain(text); plain && plain->unit == 1) return plain->digits;
    const std::string_view number = SkipToNumber(text);
    std::int64_t value = 0;
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    if (error == std::errc::result_out_of_range) return number.starts_with('-') ? INT64_MIN : INT64_MAX;
    return value;
}

double ToDouble(std::string_view text)
{
    if (const auto plain = ReadPlain(text))
        return static_cast<double>(plain->digits) / static_cast<double>(plain->unit);
    // A sign and a point may precede the first digit, so "-.5", with its digit at place 2, still
    // passes the check below. Without a digit the search gives npos, which is greater than 2.
    const std::string_view number = SkipToNumber(text);
    // "inf" and "nan" are words here, no numbers.
    if (number.find_first_of(kDigits) > 2) return 0;
    double value = 0;
    std::from_chars(number.data(), number.data() + number.size(), value);
    return value;
}

CString GroupDigits(CString number)
{
    const int first = number.starts_with('-') ? 1 : 0;
    // Going from right to left keeps the places still to come valid. In "-1234567.89" the point is
    // at 8, so commas go in at 5 and 2, giving "-1,234,567.89". The bound prevents a comma right
    // at the front or behind the minus.
    for (int place = static_cast<int>(std::min(number.find('.'), number.size())) - 3; place > first; place -= 3)
        number.insert(place, ",");
    return number;
}

int MbLength(std::string_view text)
{
    int length = 0;
    for (const char byte : text) {
        // Only the first byte of a character counts: one column for ASCII, two for all others.
        if (!IsContinuation(byte)) length += (byte & 0x80) ? 2 : 1;
    }
    return length;
}

CString MbCut(std::string_view text, int length)
{
    std::size_t end = 0;
    while (end < text.size()) {
        length -= (text[end] & 0x80) ? 2 : 1;
        // A character that doesn't fit whole is left out: "aé" cut to 2 gives "a".
        if (length < 0) break;
        do {
            ++end;
        } while (end < text.size() && IsContinuation(text[end]));
    }
    return CString(text.substr(0, end));
}

CString MbCutAtLeast(std::string_view text, int length)
{
    const CString cut = MbCut(text, length);
    // One more column lets in the wide character that MbCut left out: "aé" with 2 gives "aé", 3
    // columns. A text that is simply too short stays as it is.
    return MbLength(cut) < length ? MbCut(text, length + 1) : cut;
}

std::int64_t FormatValue::ToInteger() const
{
    // Just below 2^63, since converting a double outside the range of the integer is undefined.
    // Clamping doesn't help with NaN, so that is handled apart.
    constexpr double kLimit = 9.2e18;
    if (kind_ == Kind::Text) return ToInt64(text_);
    if (kind_ == Kind::Real)
        return std::isnan(real_) ? 0 : static_cast<std::int64_t>(std::clamp(real_, -kLimit, kLimit));
    return integer_;
}

std::uint64_t FormatValue::ToBits() const
{
    return kind_ == Kind::Integer ? bits_ : static_cast<std::uint64_t>(ToInteger());
}

double FormatValue::ToReal() const
{
    if (kind_ == Kind::Text) return ToDouble(text_);
    return kind_ == Kind::Real ? real_ : static_cast<double>(integer_);
}

CString FormatValue::ToText() const
{
    if (kind_ == Kind::Text) return CString(text_);
    return kind_ == Kind::Real ? Format("%g", real_) : std::to_string(integer_);
}

CString FormatText(std::string_view pattern, std::initializer_list<FormatValue> values)
{
    CString result;
    auto value = values.begin();
    while (true) {
        const auto percent = std::min(pattern.find('%'), pattern.size());
        result += pattern.substr(0, percent);
        pattern.remove_prefix(percent);
        if (pattern.empty()) return result;

        const Code code = ReadCode(pattern);
        std::optional<CString> filled;
        if (code.conversion == '%') filled = "%";
        else if (value != values.end() && (filled = FillIn(code, *value))) ++value;
        // A code that is unknown or has no value left stays visible: "%d of %d" with only 3 gives
        // "3 of %d". Surplus values are ignored.
        result += filled ? *filled : CString(pattern.substr(0, code.length));
        pattern.remove_prefix(code.length);
    }
}
