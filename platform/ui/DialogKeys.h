// What a window that works with Tab, Enter or the arrows itself tells the dialog around it.
#pragma once

#include "ui/Input.h"

class ITakesDialogKeys
{
public:
    virtual bool TakesDialogKey(const Key& key) const = 0; // while it has the focus

protected:
    ~ITakesDialogKeys() = default;
};
