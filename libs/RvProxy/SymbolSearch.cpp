/*
 * Answers a typed text with the symbols that match it. The constructor sorts the symbols and
 * builds ids, names and marks in vectors that share one index, the place. Find takes the ids that
 * begin with the text by binary search in byId_, then walks the places for matches in the name or
 * inside the code, where the marks spare text searches.
 */
#include "RvProxy/SymbolSearch.h"

#include "core/Chinese.h"

namespace
{
// One bit for each character, and one for each pair of neighbours. A text can only be part of another one that has all
// of its bits.
std::uint64_t GetMarks(std::string_view text)
{
    std::uint64_t marks = 0;
    std::uint32_t last = 0, character = 0;
    const auto close = [&] {
        if (character == 0) return;
        // The product wraps at 32 bits and the shift leaves its top six, a bit number from 0 to
        // 63. "2330" sets at most six bits: for 2, 3 and 0, and for 23, 33 and 30.
        marks |= std::uint64_t{1} << (character * 0x9E3779B1u >> 26);
        if (last != 0) marks |= std::uint64_t{1} << ((last * 31 + character) * 0x85EBCA6Bu >> 26);
        last = character;
    };
    for (const char byte : text) {
        const bool continues = (byte & 0xC0) == 0x80;
        if (!continues) close();
        character = (continues ? character << 8 : 0) | static_cast<unsigned char>(byte);
    }
    close();
    return marks;
}

std::string_view GetCode(std::string_view id) { return id.substr(0, id.rfind('.')); }
} // namespace

CSymbolSearch::CSymbolSearch(std::vector<SymbolInfo> symbols) : symbols_(std::move(symbols))
{
    std::ranges::sort(symbols_, {}, [](const SymbolInfo& symbol) {
        return std::pair<std::size_t, const CString&>(symbol.name.size(), symbol.id);
    });
    for (const SymbolInfo& symbol : symbols_) {
        byId_.push_back(byId_.size());
        ids_.push_back(MakeLower(symbol.id));
        names_.push_back(MakeLower(ToSimplified(symbol.name)));
        // The marks must cover just what IsPartOf searches, the code without its suffix and the
        // name, or Find would drop true matches.
        marks_.push_back(GetMarks(GetCode(ids_.back())) | GetMarks(names_.back()));
    }
    std::ranges::sort(byId_, {}, [this](std::size_t place) -> const CString& { return ids_[place]; });
}

std::vector<SymbolInfo> CSymbolSearch::Find(std::string_view text, int exchange, int most) const
{
    const CString wanted = MakeLower(ToSimplified(text));
    const std::size_t limit = most < 0 ? symbols_.size() : static_cast<std::size_t>(most);
    std::vector<SymbolInfo> found;
    if (wanted.empty() || limit == 0) return found;
    const auto isIn = [&](std::size_t place) { return exchange == 0 || symbols_[place].exchange == exchange; };

    const auto getId = [this](std::size_t place) -> const CString& { return ids_[place]; };
    for (auto next = std::ranges::lower_bound(byId_, wanted, {}, getId);
         next != byId_.end() && ids_[*next].starts_with(wanted);
         ++next) {
        if (isIn(*next)) found.push_back(symbols_[*next]);
        if (found.size() == limit) return found;
    }

    std::vector<SymbolInfo> elsewhere;
    const std::uint64_t marks = GetMarks(wanted);
    for (std::size_t place = 0; place < marks_.size() && found.size() < limit; ++place) {
        if ((marks_[place] & marks) != marks || !isIn(place) || ids_[place].starts_with(wanted)) continue;
        // These wait in elsewhere until the end, since a later place may still have a name that
        // begins with the text.
        if (names_[place].starts_with(wanted)) found.push_back(symbols_[place]);
        else if (elsewhere.size() < limit && IsPartOf(wanted, place)) elsewhere.push_back(symbols_[place]);
    }
    // With a limit of 10 and 7 found, at most 3 of these are kept.
    elsewhere.resize(std::min(elsewhere.size(), limit - found.size()));
    std::ranges::move(elsewhere, std::back_inserter(found));
    return found;
}

bool CSymbolSearch::IsPartOf(std::string_view text, std::size_t place) const
{
    return names_[place].find(text) != CString::npos || GetCode(ids_[place]).find(text) != std::string_view::npos;
}
