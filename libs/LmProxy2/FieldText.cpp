/*
 * Splits a pushed message at its marks into a map from field number to trimmed text. Head and body
 * are read by separate calls that share ParseItems.
 */
#include "LmProxy2/FieldText.h"

namespace
{
constexpr std::string_view kBodyMark = "\x05";
constexpr std::string_view kTextMark = "\x06";
constexpr std::string_view kItemMark = "\x07";

FieldNumberMap ParseItems(std::string_view text)
{
    FieldNumberMap fields;
    for (const CString& item : Split(text, kItemMark))
        if (const auto parts = Split(item, kTextMark); parts.size() == 2)
            fields.emplace(ToInt(parts[0]), Trim(parts[1]));
    return fields;
}
} // namespace

std::optional<FieldNumberMap> ParseFieldHead(std::string_view text)
{
    const int end = Find(text, kBodyMark);
    // Only the first mark matters here, so a header can be read even where ParseFieldBody refuses
    // the text.
    return end > 0 ? std::optional(ParseItems(Left(text, end))) : std::nullopt;
}

std::optional<FieldNumberMap> ParseFieldBody(std::string_view text)
{
    const std::vector<CString> parts = Split(text, kBodyMark);
    if (parts.size() != 2 || parts[0].empty() || parts[1].empty()) return std::nullopt;
    return ParseItems(parts[1]);
}
