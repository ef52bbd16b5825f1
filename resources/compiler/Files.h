// data/: files.txt names the files that the library holds as they are, by a type and an id or by their own name:
//
//     TEXTFILE 141 ColorSchemes schemes.colors
//     KYROBRUXAP.XML Configuration configuration.xml
//
// A .colors file is a table; it becomes the XML text that the program reads. Each line has a name and six values, one
// for each color scheme. After the id of a slot and its name stands one of the names above.
#pragma once

#include "compiler/Source.h"

class ColorReader : public SourceReader
{
public:
    CString TakeIds() override { return {}; }
    CString WriteTable() const override; // the XML text

protected:
    void ReadLine(Line& line) override;

private:
    struct Slot {
        CString name;
        CString color;
    };
    std::map<CString, std::vector<std::uint32_t>> colors_;
    std::map<int, Slot> slots_;
};

class FileReader : public SourceReader
{
public:
    CString TakeIds() override;
    CString WriteTable() const override;

protected:
    void ReadLine(Line& line) override;

private:
    struct File {
        CString type;
        int id = 0;
        CString name;
        CString content;
    };
    std::vector<File> files_;
    NameTable names_;
};
