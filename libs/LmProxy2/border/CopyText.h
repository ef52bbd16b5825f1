// Copies the values of records. They have a few letters each and come by the hundred thousand, so that a call of
// memcpy for each would take longer than the copying.
#pragma once

#include <cstring>
#include <string_view>

// The end of what was written.
inline char* CopyText(char* target, std::string_view text)
{
    const std::size_t size = text.size();
    // Two pieces, which may overlap, cover any text of up to twice their size.
    const auto copyEnds = [&](std::size_t piece) {
        std::memcpy(target, text.data(), piece);
        std::memcpy(target + size - piece, text.data() + size - piece, piece);
    };
    if (size > 16) std::memcpy(target, text.data(), size);
    else if (size >= 8) copyEnds(8);
    else if (size >= 4) copyEnds(4);
    else if (size >= 2) copyEnds(2);
    else if (size == 1) *target = text[0];
    return target + size;
}
