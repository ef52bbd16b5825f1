#include "RvProxy/SymbolSearch.h"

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
    std::vector<std::pair<CString, int>> order;
    for (const SymbolInfo& symbol : symbols_)
        order.emplace_back(MakeLower(symbol.id), static_cast<int>(order.size()));
    std::ranges::sort(order);

    std::vector<SymbolInfo> sorted;
    for (auto& [id, place] : order) {
        SymbolInfo& symbol = sorted.emplace_back(std::move(symbols_[static_cast<std::size_t>(place)]));
        names_.push_back(MakeLower(symbol.name));
        marks_.push_back(GetMarks(GetCode(id)) | GetMarks(names_.back()));
        ids_.push_back(std::move(id));
    }
    symbols_ = std::move(sorted);
}

bool CSymbolSearch::Contains(std::size_t place, std::string_view wanted) const
{
    return names_[place].find(wanted) != CString::npos || GetCode(ids_[place]).find(wanted) != CString::npos;
}

std::vector<SymbolInfo> CSymbolSearch::Find(std::string_view text, int exchange, int most) const
{
    const CString wanted = MakeLower(text);
    const std::size_t limit = most < 0 ? symbols_.size() : static_cast<std::size_t>(most);
    std::vector<SymbolInfo> found;
    if (wanted.empty()) return found;
    const auto isIn = [&](std::size_t place) { return exchange == 0 || symbols_[place].exchange == exchange; };
    const auto take = [&](std::size_t place) {
        if (found.size() < limit && isIn(place)) found.push_back(symbols_[place]);
    };

    const auto first = static_cast<std::size_t>(std::ranges::lower_bound(ids_, wanted) - ids_.begin());
    std::size_t last = first;
    for (; last < ids_.size() && ids_[last].starts_with(wanted) && found.size() < limit; ++last)
        take(last);
    if (found.size() == limit) return found;

    const std::uint64_t marks = GetMarks(wanted);
    std::vector<std::size_t> elsewhere;
    for (std::size_t place = 0; place < marks_.size() && found.size() < limit; ++place) {
        if ((marks_[place] & marks) != marks || (place >= first && place < last)) continue;
        if (names_[place].starts_with(wanted)) take(place);
        else if (elsewhere.size() < limit && isIn(place) && Contains(place, wanted)) elsewhere.push_back(place);
    }
    for (const std::size_t place : elsewhere)
        take(place);
    return found;
}
