// What a window that works with Tab, Enter or the arrows itself tells the dialog around it.
#pragma once

#include "ui/Input.h"

class CWnd;

class ITakesDialogKeys
{
public:
    virtual bool TakesDialogKey(const Key& key) const = 0; // while it has the focus

protected:
    ~ITakesDialogKeys() = default;
};

// Tab past the last field of such a window: on to the controls of the dialog around it. False: there is none.
bool LeaveToDialog(CWnd& window, bool backwards);
