/*
 * Finds an attribute text by its number and reads single named values out of it.
 */
#include "kyStock/ExtendAttr.h"

const CString* FindExtendAttr(const FeedSymbol& symbol, int number)
{
    const auto attribute = std::ranges::find(symbol.attributes, number, &ExtendAttr::number);
    return attribute == symbol.attributes.end() ? nullptr : &attribute->text;
}

bool ParseExtAttr(std::string_view text, std::string_view name, CString& value)
{
    // Each round handles one pair. For V4 in 'V1="2026" V4="C"' the first round cuts off
    // everything through the quote after 2026; the second finds " V4", which matches only once its
    // space is trimmed.
    while (true) {
        const std::size_t equals = text.find("=\"");
        if (equals == text.npos) return false;
        const std::size_t end = text.find('"', equals + 2);
        if (end == text.npos) return false;
        if (Trim(text.substr(0, equals)) == name) {
            value = text.substr(equals + 2, end - equals - 2);
            return true;
        }
        text.remove_prefix(end + 1);
    }
}

bool FindExtAttrField(const FeedSymbol& symbol, int number, std::string_view name, CString& value)
{
    const CString* text = FindExtendAttr(symbol, number);
    return text && ParseExtAttr(*text, name, value);
}
