/*
 * Compares and hashes symbol ids without regard to case, and reads a symbol's values from its
 * quote first, then from its fixed facts.
 */
#include "RvProxy/Symbol.h"

namespace
{
constexpr char Fold(char letter) { return letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 32) : letter; }
} // namespace

std::size_t SymbolHash::operator()(std::string_view id) const
{
    // FNV-1a over the folded letters. It must fold just as SameSymbol does, or equal ids would get
    // different hashes and not be found.
    std::uint64_t hash = 0xcbf29ce484222325;
    for (const char letter : id)
        hash = (hash ^ static_cast<unsigned char>(Fold(letter))) * 0x100000001b3;
    return hash;
}

bool SameSymbol::operator()(std::string_view first, std::string_view second) const
{
    return std::ranges::equal(first, second, {}, Fold, Fold);
}

int Symbol::GetInt(int field) const
{
    const int value = quote.GetInt(field);
    // Only kNoInt falls through to the facts; a 0 in the quote is a value.
    return value == kNoInt ? facts->facts.GetInt(field) : value;
}

double Symbol::GetReal(int field) const
{
    const double value = quote.GetReal(field);
    return value == kNoReal ? facts->facts.GetReal(field) : value;
}

const CString& Symbol::GetText(int field) const
{
    const CString& value = quote.GetText(field);
    return value.empty() ? facts->facts.GetText(field) : value;
}

const Ticks& Symbol::GetTicks(int kind) const
{
    // Static, because a reference to it is returned.
    static const Ticks none;
    for (const auto& [own, ticks] : series) {
        if (own == kind) return ticks;
    }
    return none;
}
