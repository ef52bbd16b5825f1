#include "compiler/Colors.h"

#include <algorithm>

namespace
{
constexpr std::size_t kSchemes = 6;
} // namespace

void ColorReader::ReadLine(Line& line)
{
    if (line.StartsWithDigit()) {
        const int id = line.TakeNumber(0, 999);
        const Slot slot{line.TakeWord(), line.TakeWord()};
        if (!colors_.contains(slot.color)) throw Mistake{Format("there is no color '%s' above", slot.color)};
        if (!slots_.try_emplace(id, slot).second) throw Mistake{Format("slot %d is given twice", id)};
        if (line.IsAtEnd()) return;
        names_.AddName(named_[id] = line.TakeName());
        return line.ExpectEnd();
    }
    const auto [color, isNew] = colors_.try_emplace(line.TakeWord());
    if (!isNew) throw Mistake{Format("the color %s is given twice", color->first)};
    for (std::size_t i = 0; i < kSchemes; ++i)
        color->second.push_back(line.TakeColor() >> 8);
    line.ExpectEnd();
}

CString ColorReader::TakeIds()
{
    CString header = "#pragma once\n\n#include <concepts>\n\nnamespace color\n{\nenum Slot : int {\n";
    for (const auto& [id, name] : named_)
        header += Format("    %s = %d,\n", name, id);
    return header + Format("    Count = %d\n};\n", slots_.empty() ? 0 : slots_.rbegin()->first + 1) +
           "constexpr Slot operator+(Slot first, std::integral auto place)\n{\n"
           "    return Slot{int{first} + static_cast<int>(place)};\n}\n} // namespace color\n";
}

CString ColorReader::WriteXml() const
{
    CString text = "<?xml version='1.0' encoding='big5' ?>\n<Result>\n";
    for (std::size_t scheme = 0; scheme < kSchemes; ++scheme) {
        text += Format("<Colorset style=\"%d\">\n", scheme);
        for (const auto& [id, slot] : slots_) {
            const std::uint32_t color = colors_.at(slot.color)[scheme];
            text += Format("<color ID=\"%d\" Name=\"%s\" R=\"%d\" G=\"%d\" B=\"%d\"/>\n",
                           id,
                           slot.name,
                           color >> 16,
                           color >> 8 & 0xFF,
                           color & 0xFF);
        }
        text += "</Colorset>\n";
    }
    return text + "</Result>\n";
}
