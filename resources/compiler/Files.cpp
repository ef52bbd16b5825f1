#include "compiler/Files.h"

#include <algorithm>
#include <filesystem>

namespace
{
constexpr std::size_t kSchemes = 6;
} // namespace

void ColorReader::ReadLine(Line& line)
{
    if (line.StartsWithDigit()) {
        const int id = line.TakeNumber(0, 618);
        const Slot slot{line.TakeWord(), line.TakeWord()};
        if (!colors_.contains(slot.color)) throw Mistake{Format("there is no color '%s' above", slot.color)};
        if (!slots_.try_emplace(id, slot).second) throw Mistake{Format("slot %d is given twice", id)};
        return line.ExpectEnd();
    }
    const auto [color, isNew] = colors_.try_emplace(line.TakeWord());
    if (!isNew) throw Mistake{Format("the color %s is given twice", color->first)};
    for (std::size_t i = 0; i < kSchemes; ++i)
        color->second.push_back(line.TakeColor() >> 8);
    line.ExpectEnd();
}

CString ColorReader::WriteTable() const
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

void FileReader::ReadLine(Line& line)
{
    File file{.type = line.TakeWord()};
    if (line.StartsWithDigit()) file.id = line.TakeId();
    file.name = line.TakeName();
    const std::filesystem::path list = line.GetPlace().substr(0, line.GetPlace().rfind(':'));
    const std::filesystem::path path = list.parent_path() / line.TakeWord();
    line.ExpectEnd();
    if (!std::filesystem::is_regular_file(path)) throw Mistake{Format("there is no file %s", path.string())};
    file.content = ReadFile(path.string());
    if (path.extension() == ".colors") {
        ColorReader colors;
        colors.Read(path.string(), file.content);
        if (!colors.GetErrors().empty()) throw Mistake{colors.GetErrors().front()};
        file.content = colors.WriteTable();
    }
    names_.AddName(file.name);
    const auto isSame = [&file](const File& other) { return other.type == file.type && other.id == file.id; };
    if (std::ranges::any_of(files_, isSame)) throw Mistake{Format("%s %d is given twice", file.type, file.id)};
    files_.push_back(file);
}

CString FileReader::TakeIds()
{
    CString header = "#pragma once\n\n#include \"core/Ids.h\"\n\nnamespace file\n{\n";
    for (const File& file : files_)
        if (IsNew("file", file.name))
            header += Format("inline constexpr FileId %s{%s, %d};\n", file.name, Quote(file.type), file.id);
    return header + "} // namespace file\n";
}

CString FileReader::WriteTable() const
{
    CString rows = "constexpr FileResource kFiles[] = {\n";
    for (const File& file : files_)
        rows += Format("    {{%s, %d}, %s},\n", Quote(file.type), file.id, QuoteBytes(file.content));
    return rows + "};\n";
}
