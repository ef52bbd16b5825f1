/*
 * Converts between UTF-8 and other code pages with iconv. Both directions copy ASCII runs where
 * they can and pass the rest to a Converter, which stops at the first character it can't convert.
 * The caller then puts a substitute, skips that piece and goes on, so one bad character does not
 * cost the rest of the text.
 */
#include "core/CodePage.h"

#include <algorithm>
#include <cerrno>
#include <iconv.h>
#include <utility>

namespace
{
constexpr std::string_view kReplacement = "\xEF\xBF\xBD";

// The wide forms hold more characters than the names they replace; other names are passed on in
// upper case.
CString ToWideForm(std::string_view codePage)
{
    const CString name = MakeUpper(codePage);
    if (name == "BIG5") return "CP950";
    if (name == "GB2312" || name == "GBK") return "CP936";
    return name;
}

class Converter
{
public:
    Converter(std::string_view to, std::string_view from)
        : handle_(iconv_open(ToWideForm(to).c_str(), ToWideForm(from).c_str()))
    {
    }
    ~Converter()
    {
        if (IsOpen()) iconv_close(handle_);
    }
    Converter(const Converter&) = delete;
    Converter& operator=(const Converter&) = delete;

    bool IsOpen() const { return handle_ != iconv_t(-1); }

    // Takes from the input what it understands.
    CString Convert(std::string_view& input)
    {
        CString result;
        char buffer[1024];
        bool more = !input.empty();
        while (more) {
            char* source = const_cast<char*>(input.data()); // iconv only reads it
            std::size_t left = input.size();
            char* target = buffer;
            std::size_t room = sizeof(buffer);
            // Only a full buffer (E2BIG) asks for another round. On any other error the input is
            // left beginning with the character that failed, which is how callers notice it.
            more = iconv(handle_, &source, &left, &target, &room) == std::size_t(-1) && errno == E2BIG;
            input.remove_prefix(input.size() - left);
            result.append(buffer, target);
        }
        return result;
    }

private:
    iconv_t handle_;
};

constexpr bool IsAscii(char byte) { return static_cast<signed char>(byte) >= 0; }

bool IsAscii(std::string_view text)
{
    return std::ranges::all_of(text, [](char byte) { return IsAscii(byte); });
}

// Moves the plain beginning of the text over: most of what is converted is ASCII, where nothing changes.
void TakeAscii(std::string_view& text, CString& result)
{
    const auto end = std::ranges::find_if_not(text, [](char byte) { return IsAscii(byte); });
    const auto length = static_cast<std::size_t>(end - text.begin());
    result += text.substr(0, length);
    text.remove_prefix(length);
}

// The foreign beginning of the text, whose second bytes may look like ASCII in a Chinese code page.
enum class Width { One, Two };
std::string_view TakeForeign(std::string_view& text, Width width)
{
    std::size_t length = 0;
    // With two-byte characters the second byte is skipped unseen, as it may be 0x5C, a backslash.
    // If the text ends after a first byte, the length is one too large, and substr cuts it.
    while (length < text.size() && !IsAscii(text[length]))
        length += width == Width::Two ? 2 : 1;
    const std::string_view foreign = text.substr(0, length);
    text.remove_prefix(foreign.size());
    return foreign;
}

std::size_t GetCharacterLength(std::string_view text)
{
    // Continuation bytes in UTF-8 have the form 10xxxxxx; the first byte counts whatever it is, so
    // the callers' loops always advance.
    std::size_t length = 1;
    while (length < text.size() && (text[length] & 0xC0) == 0x80)
        ++length;
    return length;
}

CString ToReference(std::string_view character)
{
    constexpr unsigned kLeadBits[] = {0x7F, 0x7F, 0x1F, 0x0F, 0x07};
    // The lead byte keeps the bits that its length leaves free, and each further byte adds six. E5
    // BE 8C gives 5, then 0x17E, then 0x5F8C, written as "&#24460;".
    unsigned code = static_cast<unsigned char>(character[0]) & kLeadBits[std::min<std::size_t>(character.size(), 4)];
    for (const char byte : character.substr(1))
        code = code << 6 | (static_cast<unsigned char>(byte) & 0x3F);
    return Format("&#%u;", code);
}
} // namespace

CString ToCodePage(std::string_view text, std::string_view codePage, Missing missing)
{
    // ASCII is taken to be the same in the code page. UTF-8 is returned as it stands, and so is
    // text for a code page that iconv does not know.
    if (IsAscii(text) || CompareNoCase(codePage, "utf-8") == 0) return CString(text);
    Converter converter(codePage, "UTF-8");
    if (!converter.IsOpen()) return CString(text);

    CString result;
    result.reserve(text.size());
    while (!text.empty()) {
        TakeAscii(text, result);
        std::string_view foreign = TakeForeign(text, Width::One);
        result += converter.Convert(foreign);
        while (!foreign.empty()) {
            // A whole character is replaced by one substitute, not each of its bytes.
            const std::string_view character = foreign.substr(0, GetCharacterLength(foreign));
            result += missing == Missing::XmlReference ? ToReference(character) : "?";
            foreign.remove_prefix(character.size());
            result += converter.Convert(foreign);
        }
    }
    return result;
}

CString FromCodePage(std::string_view bytes, std::string_view codePage)
{
    if (IsAscii(bytes)) return CString(bytes);
    Converter declared("UTF-8", codePage);
    // Even UTF-8 to UTF-8 is useful: it stops at invalid bytes, which are then replaced.
    Converter plain("UTF-8", "UTF-8");
    Converter& converter = declared.IsOpen() ? declared : plain;
    const CString wideForm = ToWideForm(codePage);
    const bool isChinese = wideForm == "CP950" || wideForm == "CP936";

    CString result;
    result.reserve(bytes.size());
    while (!bytes.empty()) {
        if (isChinese) TakeAscii(bytes, result);
        // Other code pages are handed over in one piece, which empties the input and ends the loop
        // after this round.
        std::string_view foreign = isChinese ? TakeForeign(bytes, Width::Two) : std::exchange(bytes, {});
        result += converter.Convert(foreign);
        while (!foreign.empty()) {
            result += kReplacement;
            // Just one byte is dropped, so that a good character right behind a broken one is
            // still found.
            foreign.remove_prefix(1);
            result += converter.Convert(foreign);
        }
    }
    return result;
}
