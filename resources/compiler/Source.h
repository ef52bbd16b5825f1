// The resource files are read line by line and word by word. Whatever is wrong in a line is a Mistake: it is reported
// with its place, and reading goes on with the next line.
#pragma once

#include "core/Geometry.h"
#include "core/Text.h"

#include <map>
#include <optional>
#include <set>
#include <vector>

struct Mistake {
    CString text;
};

class Line
{
public:
    Line(CString place, std::string_view text);

    const CString& GetPlace() const { return place_; } // file and line, for messages
    int GetIndent() const { return indent_; }
    bool IsAtEnd() const { return rest_.empty(); }
    bool StartsWithDigit() const;
    bool StartsWithText() const { return rest_.starts_with('"'); }

    CString TakeWord();
    bool TakeIf(std::string_view word);
    int TakeNumber(int lowest, int highest);
    int TakeId() { return TakeNumber(1, 0xFFFF); }
    CSize TakeSize();          // 16 x 16
    std::uint32_t TakeColor(); // red, green and blue, such as 40546c, and perhaps alpha; the answer has all four
    CString TakeName();        // letters and digits, a capital first
    CString TakeText(); // in double quotes; \n, \r, \t, \" and \\ stand for line break, return, tab, quote, backslash
    void ExpectEnd() const;

private:
    void SkipBlanks();

    CString place_;
    std::string_view rest_;
    int indent_ = 0;
};

// The ids and names of one kind of resource: neither may be given twice.
class NameTable
{
public:
    void Add(int id, const CString& name, const CString& place);
    void AddName(const CString& name); // of what has no single id
    std::optional<int> Find(const CString& name) const;

private:
    std::map<int, CString> places_;
    std::map<CString, int> ids_;
};

// Base of the readers of all subjects.
class SourceReader
{
public:
    virtual ~SourceReader() = default;
    void Read(const CString& file, std::string_view content);
    const std::vector<CString>& GetErrors() const { return errors_; }

    virtual CString TakeIds() = 0;          // a header with the names that were read since the last call
    virtual CString WriteTable() const = 0; // records of the language library

protected:
    virtual void ReadLine(Line& line) = 0; // never an empty one
    virtual void EndFile() {}
    bool IsNew(const char* space, const CString& name) { return taken_.emplace(space, name).second; }

private:
    std::set<std::pair<CString, CString>> taken_;
    std::vector<CString> errors_;
};

CString ReadFile(const CString& path);

// As C++ writes them: a text, and any bytes.
CString Quote(std::string_view text);
CString QuoteBytes(std::string_view bytes);
