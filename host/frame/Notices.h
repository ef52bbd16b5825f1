// What the program tells the customer in the corner of the screen: it slides in, takes no key and waits to be closed.
#pragma once

#include "core/Ids.h"

class CWnd;

struct Notice {
    TextId kind; // its second line
    CString text;
    TextId link;       // 0: none
    CommandId command; // what the link does
};

// The owner gets WM_POPUPNOTIFY; the item that was clicked is the command, or kNoticeClosed.
inline constexpr int kNoticeClosed = 6542;
void ShowNotice(CWnd& owner, const Notice& notice);
