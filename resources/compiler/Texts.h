// texts/: a line is an id, a name and the text, such as: 37074 Login "登入"
#pragma once

#include "compiler/Source.h"

class TextReader : public SourceReader
{
public:
    // Commands bring their texts with them.
    void Add(int id, const CString& text, const CString& place);
    const CString& Get(int id) const; // empty when there is none

    CString TakeIds() override;
    CString WriteTable() const override;

protected:
    void ReadLine(Line& line) override;

private:
    struct Entry {
        CString text;
        CString place;
    };
    std::map<int, Entry> entries_;
    std::map<int, CString> names_;
    NameTable table_;
};
