#include "compiler/Commands.h"

#include <algorithm>

void CommandReader::ReadLine(Line& line)
{
    const bool isMember = line.GetIndent() > 0;
    Range ids;
    ids.first = ids.last = line.TakeId();
    if (line.TakeIf("to")) ids.last = line.TakeNumber(ids.first + 1, 0xFFFF);
    const CString name = line.TakeName();
    const CString text = line.StartsWithText() ? line.TakeText() : CString();
    line.ExpectEnd();

    CheckPlace(ids, isMember);
    if (ids.first == ids.last) {
        table_.Add(ids.first, name, line.GetPlace());
        names_[ids.first] = name;
    } else {
        table_.AddName(name);
        ranges_.emplace_back(ids, name);
    }
    if (!isMember) range_ = ids;
    if (!text.empty()) texts_.Add(ids.first, text, line.GetPlace());
}

void CommandReader::CheckPlace(const Range& ids, bool isMember) const
{
    if (isMember) {
        if (!range_.Holds(ids.first) || !range_.Holds(ids.last)) throw Mistake{"this is no member of the range above"};
        return;
    }
    for (const auto& [range, name] : ranges_)
        if (ids.first <= range.last && ids.last >= range.first)
            throw Mistake{Format("%d to %d already belong to %s", range.first, range.last, name)};
    const auto next = names_.lower_bound(ids.first);
    if (ids.first != ids.last && next != names_.end() && next->first <= ids.last)
        throw Mistake{Format("%d already belongs to %s", next->first, next->second)};
}

int CommandReader::Get(const CString& name) const
{
    const auto id = Find(name);
    if (!id) throw Mistake{Format("there is no command %s", name)};
    return *id;
}

CString CommandReader::GetShortName(int command) const
{
    const CString& text = texts_.Get(command);
    const auto first = text.find('\n') + 1; // 0 when there is one line only
    return text.substr(first, text.find('\n', first) - first);
}

CString CommandReader::TakeIds()
{
    CString header = "#pragma once\n\n#include \"core/Ids.h\"\n\nnamespace cmd\n{\n";
    for (const auto& [id, name] : names_)
        if (IsNew("cmd", name))
            header += Format("inline constexpr CommandId %s{%d}; // %s\n", name, id, Quote(GetShortName(id)));
    for (const auto& [range, name] : ranges_)
        if (IsNew("cmd", name))
            header += Format("inline constexpr CommandRange %s{%d, %d};\n", name, range.first, range.last);
    return header + "} // namespace cmd\n";
}
