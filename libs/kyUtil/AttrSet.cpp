/*
 * Turns values into the text of XML attributes and back, and finds or makes the child elements
 * that hold them. Single numbers are read by ReadNumber; lists, sizes and rectangles share one
 * comma-joined form through JoinNumbers and ReadNumbers. Lists of texts have a form of their own,
 * with escapes. The number readers parse into a local and assign at the end, so a failure leaves
 * the caller's value alone.
 */
#include "kyUtil/AttrSet.h"

#include <charconv>

namespace
{
template <class T>
bool ReadNumber(const CString& text, T& value)
{
    // std::from_chars skips no leading spaces, hence the trim, and stops quietly at the first
    // foreign character, hence the check of the end: " 12 " gives 12, while "12a", "+5" and an
    // empty text fail.
    const CString number = Trim(text);
    T read{};
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), read);
    if (error != std::errc() || end != number.data() + number.size()) return false;
    value = read;
    return true;
}

// Numbers of 32 bits, with or without a sign: -1 and 4294967295 are the same pattern.
template <class T>
bool ReadNumbers(const CString& text, std::vector<T>& values)
{
    std::vector<T> read;
    for (const CString& part : Split(text, ",")) {
        // 64 bits hold both spellings before the cast: 4294967295 becomes -1 in an int, and -1
        // becomes 4294967295 in an unsigned.
        std::int64_t number = 0;
        if (!ReadNumber(part, number)) return false;
        read.push_back(static_cast<T>(number));
    }
    values = std::move(read);
    return true;
}

template <class T>
CString JoinNumbers(const std::vector<T>& values)
{
    CString text;
    for (const T value : values)
        text += (text.empty() ? "" : ",") + std::to_string(value);
    return text;
}

constexpr char kSeparator = ',';
constexpr char kEscape = '\\';
} // namespace

CString ToAttr(const CString& value) { return value; }
CString ToAttr(int value) { return std::to_string(value); }
CString ToAttr(bool value) { return value ? "1" : "0"; }
CString ToAttr(CSize value) { return JoinNumbers(std::vector{value.cx, value.cy}); }
CString ToAttr(const CRect& value)
{
    return JoinNumbers(std::vector{value.left, value.top, value.right, value.bottom});
}
CString ToAttr(const std::vector<int>& values) { return JoinNumbers(values); }
CString ToAttr(const std::vector<unsigned>& values) { return JoinNumbers(values); }

CString ToAttr(double value)
{
    // Without a precision, std::to_chars writes the shortest text that reads back as the same
    // double, at most 24 characters. It adds no closing null, so ptr marks the end.
    char text[32];
    return {text, std::to_chars(std::begin(text), std::end(text), value).ptr};
}

// Each text ends with a separator, so that no text and one empty text are two things.
CString ToAttr(const std::vector<CString>& values)
{
    CString text;
    for (const CString& value : values) {
        for (const char letter : value) {
            // The texts "a,b" and "c" are stored as a\,b,c, and the reader splits at the bare
            // commas alone.
            if (letter == kSeparator || letter == kEscape) text += kEscape;
            text += letter;
        }
        text += kSeparator;
    }
    return text;
}

bool FromAttr(const CString& text, CString& value)
{
    value = text;
    return true;
}

bool FromAttr(const CString& text, int& value) { return ReadNumber(text, value); }
bool FromAttr(const CString& text, double& value) { return ReadNumber(text, value); }
bool FromAttr(const CString& text, std::vector<int>& values) { return ReadNumbers(text, values); }
bool FromAttr(const CString& text, std::vector<unsigned>& values) { return ReadNumbers(text, values); }

bool FromAttr(const CString& text, bool& value)
{
    int number = 0;
    if (!ReadNumber(text, number)) return false;
    value = number != 0;
    return true;
}

bool FromAttr(const CString& text, CSize& value)
{
    std::vector<int> numbers;
    if (!ReadNumbers(text, numbers) || numbers.size() != 2) return false;
    value = {numbers[0], numbers[1]};
    return true;
}

bool FromAttr(const CString& text, CRect& value)
{
    std::vector<int> numbers;
    if (!ReadNumbers(text, numbers) || numbers.size() != 4) return false;
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
    return true;
}

bool FromAttr(const CString& text, std::vector<CString>& values)
{
    values.clear();
    CString value;
    for (std::size_t place = 0; place < text.size(); ++place) {
        // An escape takes the next letter as it is; one at the very end stands for itself.
        if (text[place] == kSeparator) values.push_back(std::exchange(value, {}));
        else if (text[place] == kEscape && place + 1 < text.size()) value += text[++place];
        else value += text[place];
    }
    // Accepts a list without the closing separator: "a,b" still gives two texts.
    if (!value.empty()) values.push_back(value);
    return true;
}

CAttrSet CAttrSet::GetChild(const CString& name) const
{
    // Returns at the first match; the loop only serves to skip an empty result.
    for (const CXmlNode& child : node_.GetChildren(name))
        return {child, use_};
    return {use_ == Use::Read ? CXmlNode() : CXmlNode(node_).AppendChild(name), use_};
}

CAttrSet CAttrSet::FindChild(const CString& name, const CString& key, int value) const
{
    for (const CXmlNode& child : node_.GetChildren(name)) {
        // Compared as text, so a stored "03" does not match 3.
        if (child.GetAttribute(key) == ToAttr(value)) return {child, use_};
    }
    if (use_ == Use::Read) return {CXmlNode(), use_};
    CXmlNode child = CXmlNode(node_).AppendChild(name);
    // The new child gets the key that the search above looks for, so that a later call can find
    // it.
    child.SetAttribute(key, value);
    return {child, use_};
}
