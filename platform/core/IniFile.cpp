/*
 * Reads a whole file into one map on construction; later lookups touch only that map. Storing and
 * finding build their keys alike, from section and key joined by a line break, which no line can
 * contain because the file is split there.
 */
#include "core/IniFile.h"

#include "core/CodePage.h"
#include "core/File.h"

namespace
{
CString ToKey(std::string_view section, std::string_view key)
{
    return MakeLower(Trim(section)) + '\n' + MakeLower(Trim(key));
}

CString RemoveQuotes(const CString& value)
{
    const bool quoted = value.size() >= 2 && value.front() == value.back() && (value[0] == '"' || value[0] == '\'');
    return quoted ? value.substr(1, value.size() - 2) : value;
}
} // namespace

CIniFile::CIniFile(const CString& path)
{
    CString contents;
    ReadFile(path, contents);
    CString section;
    for (const CString& line : Split(FromCodePage(contents, "utf-8"), "\n")) {
        const CString text = Trim(line);
        // Of two equal keys the first one counts, since emplace replaces nothing.
        const int equals = Find(text, "=");
        // In "[Login]" the bracket is found at 6, so 5 characters are taken.
        if (text.starts_with('[')) section = Mid(text, 1, Find(text, "]") - 1);
        else if (equals > 0 && !text.starts_with(';'))
            values_.emplace(ToKey(section, Left(text, equals)), RemoveQuotes(Trim(Mid(text, equals + 1))));
    }
}

int CIniFile::GetInt(const CString& section, const CString& key, int missing) const
{
    const auto value = values_.find(ToKey(section, key));
    return value == values_.end() ? missing : ToInt(value->second);
}

CString CIniFile::GetString(const CString& section, const CString& key, const CString& missing) const
{
    const auto value = values_.find(ToKey(section, key));
    return value == values_.end() ? missing : value->second;
}
