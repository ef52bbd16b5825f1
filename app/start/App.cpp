#include "start/App.h"

#include "core/Resource.h"

#include <cstdio>

bool CkyApp::InitInstance() { return LoadLanguageLibrary() && mainFrame_.Create(); }

// No text and no window can be had before this, so the reason of a failure goes to the terminal.
bool CkyApp::LoadLanguageLibrary()
{
    const CString path = GetProgramFolder() + "/kyVersionTWCN.so";
    CString reason = "it holds no resources";
    if (SetResourceHandle(LoadLibrary(path, &reason))) return true;
    std::fprintf(stderr,
                 "The program cannot start: its language library %s cannot be used (%s). Install the program again.\n",
                 path.c_str(),
                 reason.c_str());
    return false;
}
