// Texts are UTF-8 in std::string; what it lacks are free functions that take the text first.
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

using CString = std::string;

CString Trim(std::string_view text);
CString TrimLeft(std::string_view text);
CString TrimRight(std::string_view text);

// Places count bytes from 0, so they come from Find; whatever lies outside the text is left out.
CString Left(std::string_view text, int count);
CString Right(std::string_view text, int count);
CString Mid(std::string_view text, int first);
CString Mid(std::string_view text, int first, int count);

// The place, or -1.
int Find(std::string_view text, std::string_view wanted, int first = 0);
int ReverseFind(std::string_view text, std::string_view wanted);

CString Replace(std::string_view text, std::string_view wanted, std::string_view replacement);

// An empty text has no parts; otherwise there is one part more than separators.
std::vector<CString> Split(std::string_view text, std::string_view separator);
CString Join(const std::vector<CString>& parts, std::string_view separator);

// Case is that of A to Z alone: no other letter is folded.
CString MakeUpper(std::string_view text);
CString MakeLower(std::string_view text);
int CompareNoCase(std::string_view first, std::string_view second);

// Blanks, a sign and digits count, the rest is ignored; 0 without digits, the nearest limit when it is too large.
// The decimal point is "." in every locale.
int ToInt(std::string_view text);
std::int64_t ToInt64(std::string_view text);
double ToDouble(std::string_view text);
CString GroupDigits(CString number); // "-1234567.5" becomes "-1,234,567.5"

// Stored formats, peers and layouts count in bytes of the region's code page, where an ASCII character takes one
// and any other takes two. These functions measure and cut so; half a character is never left.
int MbLength(std::string_view text);
CString MbCut(std::string_view text, int length);        // the longest beginning of at most this length
CString MbCutAtLeast(std::string_view text, int length); // the character that crosses the length is kept

// A value that Format fills in.
class FormatValue
{
public:
    template <std::integral T>
    FormatValue(T value)
        : kind_(Kind::Integer), integer_(static_cast<std::int64_t>(value)),
          bits_(static_cast<std::uint64_t>(value) & (~std::uint64_t{0} >> (64 - 8 * sizeof(T))))
    {
    }
    FormatValue(double value) : kind_(Kind::Real), real_(value) {}
    FormatValue(const char* value) : kind_(Kind::Text), text_(value ? value : "") {}
    FormatValue(const CString& value) : kind_(Kind::Text), text_(value) {}
    FormatValue(std::string_view value) : kind_(Kind::Text), text_(value) {}

    std::int64_t ToInteger() const;
    std::uint64_t ToBits() const; // an integer as wide as it was: -1 of 32 bits is ffffffff
    double ToReal() const;
    CString ToText() const;

private:
    enum class Kind { Integer, Real, Text };
    Kind kind_;
    std::int64_t integer_ = 0;
    std::uint64_t bits_ = 0;
    double real_ = 0;
    std::string_view text_;
};

CString FormatText(std::string_view pattern, std::initializer_list<FormatValue> values);

// Fills %-codes in. Patterns come from outside too: a code without its value stays as it stands, a value of
// another kind than the code's is converted, and a surplus value is dropped.
template <class... Values>
CString Format(std::string_view pattern, const Values&... values)
{
    return FormatText(pattern, {FormatValue(values)...});
}
