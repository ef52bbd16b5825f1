/*
 * Turns each line of the list into a File with its content, from which TakeIds writes named
 * constants and WriteTable rows of type, id and bytes. Both walk files_ in the order read, so the
 * lines must be read first.
 */
#include "compiler/Files.h"

#include <algorithm>
#include <filesystem>

void FileReader::ReadLine(Line& line)
{
    File file{.type = line.TakeWord()};
    if (line.StartsWithDigit()) file.id = line.TakeId();
    file.name = line.TakeName();
    // Cutting at the last colon keeps that of a drive: C:/data/files.txt:7 gives
    // C:/data/files.txt. The file is then sought relative to the list's folder.
    const std::filesystem::path list = line.GetPlace().substr(0, line.GetPlace().rfind(':'));
    const std::filesystem::path path = list.parent_path() / line.TakeWord();
    line.ExpectEnd();
    if (!std::filesystem::is_regular_file(path)) throw Mistake{Format("there is no file %s", path.string())};
    file.content = ReadFile(path.string());
    if (path.parent_path().filename() == "colors") file.content = colors_.WriteXml();
    names_.AddName(file.name);
    // A file without an id keeps 0, so two of those clash only when their types match.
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
