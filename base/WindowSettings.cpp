/*
 * Keeps a window's settings below its number, then below the customer's name.
 */
#include "base/WindowSettings.h"

#include "base/UserFolders.h"

CSettingsKey GetWindowSettings(int window, const CString& customer)
{
    return GetUserSettings(Format("%d", window)).GetKey(customer.empty() ? "Setting" : customer + "-Setting");
}
