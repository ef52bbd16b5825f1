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

constexpr std::size_t kNowhere = std::string_view::npos;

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

// So much stands around the text in the shorter of code and name that holds it; kNowhere: neither does.
std::size_t CSymbolSearch::MeasureRest(std::size_t place, std::string_view wanted) const
{
    std::size_t rest = kNowhere;
    for (const std::string_view text : {std::string_view(names_[place]), GetCode(ids_[place])})
        if (text.find(wanted) != std::string_view::npos) rest = std::min(rest, text.size() - wanted.size());
    return rest;
}

std::vector<SymbolInfo> CSymbolSearch::Find(std::string_view text, int exchange, int most) const
{
    const CString wanted = MakeLower(text);
    const std::size_t limit = most < 0 ? symbols_.size() : static_cast<std::size_t>(most);
    std::vector<SymbolInfo> found;
    if (wanted.empty()) return found;
    const auto isIn = [&](std::size_t place) { return exchange == 0 || symbols_[place].exchange == exchange; };

    const auto first = static_cast<std::size_t>(std::ranges::lower_bound(ids_, wanted) - ids_.begin());
    std::size_t last = first;
    for (; last < ids_.size() && ids_[last].starts_with(wanted) && found.size() < limit; ++last)
        if (isIn(last)) found.push_back(symbols_[last]);
    if (found.size() == limit) return found;

    struct Match {
        bool isElsewhere; // not at the beginning of the name
        std::size_t rest;
        std::size_t place;
        auto operator<=>(const Match&) const = default;
    };
    std::vector<Match> matches;
    const std::uint64_t marks = GetMarks(wanted);
    for (std::size_t place = 0; place < marks_.size(); ++place) {
        if ((marks_[place] & marks) != marks || (place >= first && place < last) || !isIn(place)) continue;
        const std::size_t rest = MeasureRest(place, wanted);
        if (rest != kNowhere) matches.push_back({!names_[place].starts_with(wanted), rest, place});
    }
    const std::size_t taken = std::min(matches.size(), limit - found.size());
    std::ranges::partial_sort(matches, matches.begin() + static_cast<std::ptrdiff_t>(taken));
    for (const Match& match : matches | std::views::take(taken))
        found.push_back(symbols_[match.place]);
    return found;
}
