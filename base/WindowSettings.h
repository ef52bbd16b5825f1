// What a main window keeps until it opens again. Windows count from 0, and each customer with folders of his own has
// settings of his own; otherwise there is no name.
#pragma once

#include "core/Settings.h"

CSettingsKey GetWindowSettings(int window, const CString& customer);
