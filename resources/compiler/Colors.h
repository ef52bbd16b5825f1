// colors/: a line has a name and six values, one for each color scheme. A slot is a line too: its number, the name
// under which the program's files know it, one of the colors above, and what the code calls it, where that asks for it:
//
//     chart       000000 ffffff ffffff 000000 ffffff ffffff
//     41  ChartBG  chart  ChartGround
//
// Of a run, such as the lines of the tools, the first has a name: color::FirstTool + 2.
#pragma once

#include "compiler/Source.h"

class ColorReader : public SourceReader
{
public:
    CString TakeIds() override;
    CString WriteTable() const override { return {}; } // the library holds the XML text
    CString WriteXml() const;

protected:
    void ReadLine(Line& line) override;

private:
    struct Slot {
        CString name;
        CString color;
    };
    std::map<CString, std::vector<std::uint32_t>> colors_;
    std::map<int, Slot> slots_;
    std::map<int, CString> named_; // in the code
    NameTable names_;
};
