// Plug-ins are named by configurations and by servers, so a name is never a path: only what lies in the program's own
// folder, where no customer writes, is ever loaded.
#pragma once

#include "core/Library.h"

#include <memory>

class ICAPlugin;

// "tsPellam", "caBrux.dll" and "libCaBrux.so" are names. Empty, and told in the log, when there is no such plug-in.
HINSTANCE LoadPlugin(const CString& name);

// Null when the library is empty or lacks it.
template <class Function>
Function* FindEntry(HINSTANCE library, const char* name)
{
    return reinterpret_cast<Function*>(GetProcAddress(library, name));
}

// A new object of a certificate plug-in for each call; null when there is none. On the windows' thread.
std::shared_ptr<ICAPlugin> LmpGetCAObject(const CString& name);
