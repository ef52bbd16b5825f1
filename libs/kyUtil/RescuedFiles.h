// Files of the customer that were damaged while the program ran. The damaged one was kept aside, and what the program
// knows is stored in its place; what another program had changed there is only in the old one. Windows' thread.
#pragma once

#include "core/Text.h"

void NoteRescued(const CString& path);
std::vector<CString> TakeRescued(); // since the last call
