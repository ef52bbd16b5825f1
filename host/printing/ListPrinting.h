#pragma once

#include "core/Ids.h"

#include <span>

class CListCtrl;
class CWnd;

struct ListColumn {
    TextId title;
    int share = 1; // of the width
};

// Asks for the printer, and prints all rows of a dialog's list under the dialog's caption.
void PrintList(CWnd& dialog, const CListCtrl& list, std::span<const ListColumn> columns);
