// dialogs/: a dialog and its controls, in the order of the Tab key:
//
//     dialog 371 Login "登入" 206 x 222 resizable
//                      label    8   9   36  12 "帐号:"
//         6510 Account figures 48   8  150  14
//
// A control is its id and name (if the program speaks to it), kind, left, top, width, height, its text, and words for
// its style (those of ControlStyle, such as: lines readOnly). A list's fixed items follow the word "items". An edit is
// called by what it takes, and so lets an input method in or not: words, figures or symbol.
// Measures are dialog units: a half-width letter is 4 wide, a line of text 12 high.
#pragma once

#include "compiler/Source.h"

#include <set>

class DialogReader : public SourceReader
{
public:
    CString TakeIds() override;
    CString WriteTable() const override;

protected:
    void ReadLine(Line& line) override;
    void EndFile() override { dialog_ = nullptr; }

private:
    struct Kind;
    struct Control {
        int id = 0;
        CString name;
        const Kind* kind = nullptr;
        int left = 0, top = 0, width = 0, height = 0;
        CString text;
        std::set<CString> styles;
        std::vector<CString> items;
        CString place;

        bool Has(const char* style) const { return styles.contains(style); }
        bool Overlaps(const Control& other) const;
    };
    struct Dialog {
        CString name;
        CString title;
        CSize size;
        std::set<CString> styles;
        std::vector<Control> controls;
        NameTable controlNames;
    };

    static const Kind kKinds[];
    static const Kind& FindKind(const CString& word);

    void BeginDialog(Line& line);
    static Control ReadControl(Line& line);
    static void CheckRoom(const Control& control);
    static void CheckPlace(const Control& control, const Dialog& dialog);
    static bool BeginsGroup(const std::vector<Control>& controls, std::size_t index);
    static CString WriteControl(const std::vector<Control>& controls, std::size_t index, const CString& items);

    NameTable names_;
    std::map<int, Dialog> dialogs_;
    Dialog* dialog_ = nullptr;
};
