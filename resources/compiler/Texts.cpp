/*
 * Collects texts by id and writes them, sorted by id, as named constants for the program and as
 * rows for the language library.
 */
#include "compiler/Texts.h"

void TextReader::ReadLine(Line& line)
{
    const int id = line.TakeId();
    const CString name = line.TakeName();
    const CString text = line.TakeText();
    line.ExpectEnd();
    // Nothing is stored until the whole line has been read, so a malformed line leaves no entry
    // behind.
    Add(id, text, line.GetPlace());
    table_.Add(id, name, line.GetPlace());
    names_[id] = name;
}

void TextReader::Add(int id, const CString& text, const CString& place)
{
    const auto [entry, isNew] = entries_.try_emplace(id, Entry{text, place});
    if (!isNew) throw Mistake{Format("text %d is already at %s", id, entry->second.place)};
}

const CString& TextReader::Get(int id) const
{
    static const CString none;
    const auto entry = entries_.find(id);
    return entry == entries_.end() ? none : entry->second.text;
}

CString TextReader::TakeIds()
{
    CString header = "#pragma once\n\n#include \"core/Ids.h\"\n\nnamespace text\n{\n";
    // names_ holds the names of all files read so far; IsNew lets each into one header only. Quote
    // turns line breaks into escapes, which keeps the comment on its line.
    for (const auto& [id, name] : names_)
        if (IsNew("text", name)) header += Format("inline constexpr TextId %s{%d}; // %s\n", name, id, Quote(Get(id)));
    return header + "} // namespace text\n";
}

CString TextReader::WriteTable() const
{
    CString rows = "constexpr TextResource kTexts[] = {\n";
    for (const auto& [id, entry] : entries_)
        rows += Format("{%d, %s},\n", id, Quote(entry.text));
    return rows + "};\n";
}
