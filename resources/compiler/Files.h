// data/: files.txt names the files that the library holds as they are, by a type and an id or by their own name:
//
//     TEXTFILE 141 ColorSchemes ../colors/schemes.txt
//     KYROBRUXAP.XML Configuration configuration.xml
//
// The colors become the XML text that the program reads.
#pragma once

#include "compiler/Colors.h"

class FileReader : public SourceReader
{
public:
    explicit FileReader(const ColorReader& colors) : colors_(colors) {}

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
    const ColorReader& colors_;
    std::vector<File> files_;
    NameTable names_;
};
