// Reads the text files of resources/ and writes what the program and the language library are built from.
//
// A line is an id, a name and the text in double quotes, such as: 37074 Login "登入"
// In the text \n, \r, \t, \" and \\ stand for line break, return, tab, quote and backslash. "#" begins a comment line.
#pragma once

#include "core/Text.h"

#include <map>
#include <set>
#include <vector>

struct TextEntry {
    CString name;
    CString text;
    CString place; // file and line, for messages
};

class TextCompiler
{
public:
    void Read(const CString& file, std::string_view content);

    const std::vector<CString>& GetErrors() const { return errors_; }
    CString WriteIds() const;   // the header with a name for each text
    CString WriteTable() const; // the rows of the language library

private:
    void ReadLine(const CString& place, std::string_view line);

    std::map<int, TextEntry> entries_;
    std::set<CString> names_;
    std::vector<CString> errors_;
};
