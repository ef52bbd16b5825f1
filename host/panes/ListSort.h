// How a table has sorted the result of a search, for the other tables of its page that show the same result.
#pragma once

#include "core/Text.h"
#include "ui/Message.h"

class CWnd;

struct ListSort {
    const CWnd* sender = nullptr;
    CString list; // its symbols in their own order
    int field = 0;
    int direction = 0;
    std::vector<int> positions; // of each row in that order
    int firstRow = 0;
    CString symbol; // at the cursor
};

// From the table to its page, and from there to the panes that its rules name.
inline constexpr Message<void(const ListSort& sort)> WM_SORTCOLUMN{0x60F};
