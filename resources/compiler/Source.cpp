/*
 * Cuts resource files into lines, words and values, and writes values back as C++ literals.
 * SourceReader::Read makes a Line for each line of the content and hands it, unless it is empty,
 * to the subject's ReadLine, which takes its words from left to right; the Take functions move
 * rest_ past what they read and the blanks behind it. A wrong word throws a Mistake, which Read
 * catches and stores with its place. A Line only views the content, which must therefore outlive
 * it.
 */
#include "compiler/Source.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <fstream>
#include <iterator>

namespace
{
// The two strings are paired by position: here the letter after a backslash, below the character
// it stands for. TakeText goes one way and Quote the other, so a new escape needs the same index
// in both.
constexpr std::string_view kEscapes = "nrt\"\\";
constexpr std::string_view kMeanings = "\n\r\t\"\\";
} // namespace

Line::Line(CString place, std::string_view text) : place_(std::move(place)), rest_(text)
{
    while (rest_.ends_with('\r') || rest_.ends_with(' '))
        rest_.remove_suffix(1);
    SkipBlanks();
    // Both views look into the same buffer, so the distance between their starts is the number of
    // leading blanks.
    indent_ = static_cast<int>(rest_.data() - text.data());
    if (rest_.starts_with('#')) rest_ = {};
}

// For a rest without any other character the search gives npos, which min turns into the whole
// length.
void Line::SkipBlanks() { rest_.remove_prefix(std::min(rest_.find_first_not_of(' '), rest_.size())); }

bool Line::StartsWithDigit() const { return !rest_.empty() && std::isdigit(static_cast<unsigned char>(rest_[0])); }

CString Line::TakeWord()
{
    const CString word(rest_.substr(0, rest_.find(' ')));
    rest_.remove_prefix(word.size());
    SkipBlanks();
    return word;
}

bool Line::TakeIf(std::string_view word)
{
    if (rest_.substr(0, rest_.find(' ')) != word) return false;
    TakeWord();
    return true;
}

int Line::TakeNumber(int lowest, int highest)
{
    const CString word = TakeWord();
    int number = 0;
    // A number must fill its word: with 16x16 from_chars stops at the x, so a size has to be
    // written with blanks.
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    if (error != std::errc{} || end != word.data() + word.size() || number < lowest || number > highest)
        throw Mistake{Format("expected a number from %d to %d, not '%s'", lowest, highest, word)};
    return number;
}

CSize Line::TakeSize()
{
    constexpr int kLargest = 1000;
    const int width = TakeNumber(1, kLargest);
    if (!TakeIf("x")) throw Mistake{"expected a size, such as 16 x 16"};
    return {width, TakeNumber(1, kLargest)};
}

std::uint32_t Line::TakeColor()
{
    const CString digits = TakeWord();
    std::uint32_t color = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), color, 16);
    if (error != std::errc{} || end != digits.data() + digits.size() || (digits.size() != 6 && digits.size() != 8))
        throw Mistake{Format("expected a color, such as 40546c, not '%s'", digits)};
    // Six digits get full alpha in the lowest byte: 40546c becomes 40546cff. Eight digits bring
    // their own.
    return digits.size() == 6 ? color << 8 | 0xFF : color;
}

CString Line::TakeName()
{
    const CString word = TakeWord();
    if (word.empty() || word[0] < 'A' || word[0] > 'Z' ||
        !std::ranges::all_of(word, [](unsigned char letter) { return std::isalnum(letter) != 0; }))
        throw Mistake{Format("expected a name that begins with a capital, not '%s'", word)};
    return word;
}

CString Line::TakeText()
{
    if (!StartsWithText()) throw Mistake{Format("expected a text in quotes, not '%s'", rest_)};
    CString text;
    for (std::size_t i = 1; i < rest_.size(); ++i) {
        if (rest_[i] == '"') {
            rest_.remove_prefix(i + 1);
            if (!rest_.empty() && rest_[0] != ' ') throw Mistake{"a quote inside a text is written \\\""};
            SkipBlanks();
            return text;
        }
        if (rest_[i] != '\\') {
            text += rest_[i];
            continue;
        }
        // A backslash that ends the line has no letter after it and is treated like an unknown
        // escape.
        const auto escape = ++i < rest_.size() ? kEscapes.find(rest_[i]) : std::string_view::npos;
        if (escape == std::string_view::npos) throw Mistake{"a backslash inside a text is written \\\\"};
        text += kMeanings[escape];
    }
    throw Mistake{"the text has no end"};
}

void Line::ExpectEnd() const
{
    if (!rest_.empty()) throw Mistake{Format("did not expect '%s'", rest_)};
}

void NameTable::Add(int id, const CString& name, const CString& place)
{
    const auto [entry, isNew] = places_.try_emplace(id, place);
    if (!isNew) throw Mistake{Format("%d is already at %s", id, entry->second)};
    // AddName enters the name with 0, which Find takes for a name without an id; the next line
    // puts the real id there.
    AddName(name);
    ids_[name] = id;
}

void NameTable::AddName(const CString& name)
{
    if (!ids_.try_emplace(name, 0).second) throw Mistake{Format("the name %s is already taken", name)};
}

std::optional<int> NameTable::Find(const CString& name) const
{
    const auto entry = ids_.find(name);
    return entry == ids_.end() || entry->second == 0 ? std::nullopt : std::optional(entry->second);
}

void SourceReader::Read(const CString& file, std::string_view content)
{
    const auto report = [this](const CString& place, const auto& step) {
        try {
            step();
        } catch (const Mistake& mistake) {
            errors_.push_back(place + ": " + mistake.text);
        }
    };
    for (int number = 1; !content.empty(); ++number) {
        const auto text = content.substr(0, content.find('\n'));
        content.remove_prefix(std::min(text.size() + 1, content.size()));
        Line line(Format("%s:%d", file, number), text);
        if (!line.IsAtEnd()) report(line.GetPlace(), [&] { ReadLine(line); });
    }
    // What is found wrong only at the end of a file is reported with the file's name and no line
    // number.
    report(file, [this] { EndFile(); });
}

CString ReadFile(const CString& path)
{
    std::ifstream stream(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

CString Quote(std::string_view text)
{
    CString quoted = "\"";
    for (const char letter : text) {
        const auto escape = kMeanings.find(letter);
        quoted += escape == std::string_view::npos ? CString(1, letter) : CString{'\\', kEscapes[escape]};
    }
    return quoted + '"';
}

CString QuoteBytes(std::string_view bytes)
{
    const auto digit = [](int value) { return static_cast<char>('0' + value % 8); };
    CString quoted = "\"";
    // Each byte becomes three octal digits, 10 for example \012. An octal escape ends after three,
    // so a digit that follows is not drawn into it.
    for (const unsigned char byte : bytes)
        quoted += {'\\', digit(byte / 64), digit(byte / 8), digit(byte)};
    // With the suffix the view takes its length from the literal, so a zero byte does not end it.
    return quoted + "\"sv";
}
