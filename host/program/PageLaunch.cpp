#include "program/PageLaunch.h"

#include <algorithm>

namespace
{
struct Word {
    const char* text;
    PageLaunch::Page page;
};
constexpr Word kWords[] = {
    {"tick", PageLaunch::Page::Ticks},
    {"k", PageLaunch::Page::Chart},
    {"baseinfo", PageLaunch::Page::Company},
    {"industry", PageLaunch::Page::Industry},
};
} // namespace

// The first part is a name that says nothing to this program.
std::optional<PageLaunch> ReadPageLaunch(const std::vector<CString>& arguments)
{
    std::vector<CString> parts = Split(Join(arguments, ","), ",");
    std::erase(parts, CString());
    if (parts.size() < 3) return std::nullopt;
    const auto* const word = std::ranges::find(kWords, MakeLower(parts[1]), &Word::text);
    if (word == std::end(kWords)) return std::nullopt;
    return PageLaunch{word->page, parts[2]};
}
