#include "core/Text.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <optional>

namespace
{
constexpr std::string_view kBlanks = " \t\r\n\v\f";
constexpr std::string_view kFlags = "-+ #0";
constexpr std::string_view kDigits = "0123456789";

bool IsContinuation(char byte) { return (byte & 0xC0) == 0x80; }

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
    const auto taken = rest.substr(0, rest.find_first_not_of(letters));
    rest.remove_prefix(taken.size());
    return taken;
}

// Wider than this is no layout but a fault in the pattern.
int ToWidth(std::string_view digits) { return std::min(std::atoi(CString(digits.substr(0, 6)).c_str()), 1000); }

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
    const CString form = "%" + CString(code.flags) + (code.precision < 0 ? "*" : "*.*") + conversion;
    const auto print = [&](char* target, std::size_t size) {
        return code.precision < 0 ? std::snprintf(target, size, form.c_str(), code.width, value)
                                  : std::snprintf(target, size, form.c_str(), code.width, code.precision, value);
    };
    CString result(static_cast<std::size_t>(std::max(print(nullptr, 0), 0)), '\0');
    print(result.data(), result.size() + 1);
    return result;
}

CString PrintText(const Code& code, const CString& value)
{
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
    default: return std::nullopt;
    }
}
} // namespace

CString Trim(std::string_view text)
{
    const auto first = text.find_first_not_of(kBlanks);
    if (first == std::string_view::npos) return {};
    return CString(text.substr(first, text.find_last_not_of(kBlanks) - first + 1));
}

int MbLength(std::string_view text)
{
    int length = 0;
    for (const char byte : text) {
        if (!IsContinuation(byte)) length += (byte & 0x80) ? 2 : 1;
    }
    return length;
}

CString MbCut(std::string_view text, int length)
{
    std::size_t end = 0;
    while (end < text.size()) {
        length -= (text[end] & 0x80) ? 2 : 1;
        if (length < 0) break;
        do {
            ++end;
        } while (end < text.size() && IsContinuation(text[end]));
    }
    return CString(text.substr(0, end));
}

std::int64_t FormatValue::ToInteger() const
{
    constexpr double kLimit = 9.2e18;
    if (kind_ == Kind::Text) return std::strtoll(CString(text_).c_str(), nullptr, 10);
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
    if (kind_ == Kind::Text) return std::strtod(CString(text_).c_str(), nullptr);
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
        result += filled ? *filled : CString(pattern.substr(0, code.length));
        pattern.remove_prefix(code.length);
    }
}
