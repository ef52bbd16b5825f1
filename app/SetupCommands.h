// What an installer starts the program for: "/SetKys host/path". The program does it and ends without a window.
#pragma once

#include "core/Text.h"

// False: none of the arguments is such a command.
bool ProcessCmdLine(const std::vector<CString>& arguments);
