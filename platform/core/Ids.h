// Ids of the resources, each kind with a type of its own, so that no number is taken for another kind of number.
// Their names are made from resources/ at build time.
#pragma once

#include "core/Text.h"

#include <string_view>

// Stands wherever a text goes.
struct TextId {
    int value;
    operator CString() const;
};

template <class... Values>
CString Format(TextId pattern, const Values&... values)
{
    return Format(std::string_view(CString(pattern)), values...);
}

// What menus, buttons and keys ask for.
struct CommandId {
    int value;
};

// Commands that differ only by their place in a row; both ends belong to it.
struct CommandRange {
    int first;
    int last;
};

// A control of a dialog, with the class that operates it.
template <class Control>
struct ControlId {
    int value;
};

struct DialogId {
    int value;
};
struct MenuId {
    int value;
};
struct ToolBarId {
    int value;
};
struct AcceleratorsId {
    int value;
};
struct BitmapId {
    int value;
};
struct IconId {
    int value;
};
struct CursorId {
    int value;
};

// A file inside the language library: by type and number, or by its name alone, which then is the type.
struct FileId {
    std::string_view type;
    int number = 0;
};
