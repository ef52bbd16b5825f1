#include "compiler/Texts.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <optional>

namespace
{
std::string_view TakeWord(std::string_view& rest)
{
    rest.remove_prefix(std::min(rest.find_first_not_of(' '), rest.size()));
    const auto word = rest.substr(0, rest.find(' '));
    rest.remove_prefix(word.size());
    return word;
}

bool IsName(std::string_view word)
{
    return !word.empty() && word[0] >= 'A' && word[0] <= 'Z' &&
           std::ranges::all_of(word, [](unsigned char letter) { return std::isalnum(letter) != 0; });
}

std::optional<int> ToId(std::string_view word)
{
    int id = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), id);
    if (error != std::errc{} || end != word.data() + word.size() || id < 1 || id > 0xFFFF) return std::nullopt;
    return id;
}

// The text between the quotes, or nothing when they or an escape are wrong.
std::optional<CString> Unquote(std::string_view quoted)
{
    if (quoted.size() < 2 || quoted.front() != '"' || quoted.back() != '"') return std::nullopt;
    quoted = quoted.substr(1, quoted.size() - 2);
    CString text;
    for (std::size_t i = 0; i < quoted.size(); ++i) {
        if (quoted[i] == '"') return std::nullopt;
        if (quoted[i] != '\\') {
            text += quoted[i];
            continue;
        }
        constexpr std::string_view kEscapes = "nrt\"\\";
        constexpr std::string_view kMeanings = "\n\r\t\"\\";
        const auto escape = ++i < quoted.size() ? kEscapes.find(quoted[i]) : std::string_view::npos;
        if (escape == std::string_view::npos) return std::nullopt;
        text += kMeanings[escape];
    }
    return text;
}

CString Quote(std::string_view text)
{
    CString quoted = "\"";
    for (const char letter : text) {
        switch (letter) {
        case '\n': quoted += "\\n"; break;
        case '\r': quoted += "\\r"; break;
        case '\t': quoted += "\\t"; break;
        case '"':
        case '\\': quoted += '\\'; [[fallthrough]];
        default: quoted += letter;
        }
    }
    return quoted + '"';
}
} // namespace

void TextCompiler::Read(const CString& file, std::string_view content)
{
    for (int number = 1; !content.empty(); ++number) {
        const auto line = content.substr(0, content.find('\n'));
        content.remove_prefix(std::min(line.size() + 1, content.size()));
        ReadLine(Format("%s:%d", file, number), line);
    }
}

void TextCompiler::ReadLine(const CString& place, std::string_view line)
{
    const CString trimmed = Trim(line);
    if (trimmed.empty() || trimmed[0] == '#') return;

    std::string_view rest = trimmed;
    const auto id = ToId(TakeWord(rest));
    const CString name(TakeWord(rest));
    const auto text = Unquote(Trim(rest));
    if (!id || !IsName(name) || !text) {
        errors_.push_back(place + ": expected an id, a name and a text in quotes");
        return;
    }
    const auto [entry, isNew] = entries_.try_emplace(*id, TextEntry{name, *text, place});
    if (!isNew) errors_.push_back(Format("%s: text %d is already at %s", place, *id, entry->second.place));
    else if (!names_.insert(name).second) errors_.push_back(Format("%s: the name %s is already taken", place, name));
}

CString TextCompiler::WriteIds() const
{
    CString header = "#pragma once\n\n#include \"core/Ids.h\"\n\nnamespace text\n{\n";
    for (const auto& [id, entry] : entries_) {
        header += Format("inline constexpr TextId %s{%d}; // %s\n", entry.name, id, Quote(entry.text));
    }
    return header + "} // namespace text\n";
}

CString TextCompiler::WriteTable() const
{
    CString rows;
    for (const auto& [id, entry] : entries_)
        rows += Format("{%d, %s},\n", id, Quote(entry.text));
    return rows;
}
