#include "protocol/XmlText.h"

#include "LmProxy2/border/CopyText.h"
#include "protocol/Tables.h"

#include <algorithm>

namespace
{
constexpr std::size_t kLongestEntity = 6;

char* WriteEscaped(char* target, std::string_view text)
{
    const auto put = [&](std::string_view entity) { target = std::ranges::copy(entity, target).out; };
    for (const char letter : text) {
        switch (letter) {
        case '&': put("&amp;"); break;
        case '<': put("&lt;"); break;
        case '>': put("&gt;"); break;
        case '"': put("&quot;"); break;
        case '\'': put("&apos;"); break;
        default: *target++ = letter;
        }
    }
    return target;
}

// Reads whole blocks, of which the compiler takes many letters at a time; the last one reaches beyond the end.
constexpr std::size_t kBlock = 64;
std::size_t CountReserved(const char* first, const char* last)
{
    std::size_t count = 0;
    for (; first < last; first += kBlock) {
        std::uint8_t inBlock = 0;
        for (std::size_t i = 0; i < kBlock; ++i) {
            const char c = first[i]; // & and ' differ by one bit, and so do < and >
            inBlock += static_cast<std::uint8_t>(((c | 1) == '\'') + ((c | 2) == '>') + (c == '"'));
        }
        count += inBlock;
    }
    return count;
}

// F0=' and so on, filled up to a size that is copied in one step.
struct Opening {
    char text[7] = "F";
    std::uint8_t length = 1;
};
constexpr auto kOpenings = [] {
    std::array<Opening, Place::kNumbers> openings;
    for (int number = 0; auto& [text, length] : openings) {
        for (int unit = number >= 100 ? 100 : number >= 10 ? 10 : 1; unit > 0; unit /= 10)
            text[length++] = static_cast<char>('0' + number / unit % 10);
        text[length++] = '=';
        text[length++] = '\'';
        ++number;
    }
    return openings;
}();

template <char* (*writeValue)(char*, std::string_view)>
char* WriteAttributes(char* end, std::span<const std::string_view> fields)
{
    for (std::size_t i = 0; i < fields.size(); ++i) {
        const std::string_view value = fields[i];
        if (!value.data()) continue;
        std::memcpy(end, &kOpenings[i], sizeof(Opening));
        end = CopyText(writeValue(end + kOpenings[i].length, value), "' ");
    }
    return end;
}
} // namespace

// Hardly a row needs an entity. So it is written as it is, and again where it has more than the quotes of its values.
void AppendFields(CString& xml, std::span<const std::string_view> fields)
{
    constexpr std::size_t kMostAround = 8; // F, a number, the quotes and the blank
    std::size_t quotes = 0, letters = 0;
    for (const std::string_view value : fields) {
        quotes += value.data() ? 2 : 0;
        letters += value.size();
    }
    const std::size_t start = xml.size(), around = fields.size() * kMostAround;
    xml.resize(start + around + letters + kBlock);
    const char* end = WriteAttributes<CopyText>(&xml[start], fields);
    if (CountReserved(&xml[start], end) != quotes) {
        xml.resize(start + around + letters * kLongestEntity);
        end = WriteAttributes<WriteEscaped>(&xml[start], fields);
    }
    xml.resize(static_cast<std::size_t>(end - xml.data()));
}

CString XmlEscape(std::string_view text)
{
    CString xml(text.size() * kLongestEntity, '\0');
    xml.resize(static_cast<std::size_t>(WriteEscaped(xml.data(), text) - xml.data()));
    return xml;
}

CString ToCharacterData(std::string_view text)
{
    CString data = "<![CDATA[";
    for (auto end = text.find("]]>"); end != text.npos; end = text.find("]]>")) {
        data += text.substr(0, end + 2);
        data += "]]><![CDATA[";
        text.remove_prefix(end + 2);
    }
    data += text;
    return data + "]]>";
}
