// commands/: a line is an id and a name, or a range of ids and a name; then the command's text, if it has one:
//
//     1921 UserDetails "显示使用者详情\n使用者详情"
//     7151 to 7169 DrawingTools
//         7151 TrendLine "趋势线"
//
// The text is what the status bar explains, and after a line break the short name that menus and tips show. Members of
// a range that need a name or a text of their own stand indented below it.
#pragma once

#include "compiler/Texts.h"

class CommandReader : public SourceReader
{
public:
    explicit CommandReader(TextReader& texts) : texts_(texts) {}

    std::optional<int> Find(const CString& name) const { return table_.Find(name); }
    int Get(const CString& name) const; // a Mistake when there is none
    CString GetShortName(int command) const;

    CString TakeIds() override;
    CString WriteTable() const override { return {}; } // commands exist in the program only

protected:
    void ReadLine(Line& line) override;
    void EndFile() override { range_ = {}; }

private:
    struct Range {
        int first = 0;
        int last = 0;
        bool Holds(int id) const { return id >= first && id <= last; }
    };
    void CheckPlace(const Range& ids, bool isMember) const;

    TextReader& texts_;
    NameTable table_;
    std::vector<std::pair<Range, CString>> ranges_;
    std::map<int, CString> names_;
    Range range_; // the last one, to which indented lines belong
};
