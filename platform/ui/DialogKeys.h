// How a window works with Tab, Enter or the arrows itself, within a dialog or as one.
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

// A dialog in which Enter means something else than the default button.
class ITakesEnter
{
public:
    virtual bool OnEnter() = 0; // pressed on anything but a button; false: the default one after all

protected:
    ~ITakesEnter() = default;
};

// A window, no dialog, in which Enter presses some button that has the focus.
class IPressesByEnter
{
public:
    virtual bool PressesByEnter(const CWnd& button) const = 0;

protected:
    ~IPressesByEnter() = default;
};

// Tab past the last field of such a window: on to the controls of the dialog around it. False: there is none.
bool LeaveToDialog(CWnd& window, bool backwards);
