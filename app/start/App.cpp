#include "start/App.h"

#include "core/IniFile.h"
#include "core/Library.h"
#include "program/Language.h"

#include <cstdio>

bool CkyApp::InitInstance() { return LoadLanguage() && mainFrame_.Create(); }

// No text and no window can be had before this, so the reason of a failure goes to the terminal.
bool CkyApp::LoadLanguage()
{
    const CIniFile settings(GetProgramFolder() + "/ky.ini");
    CString reason;
    region_ = LoadLanguageLibrary(settings.GetInt("App", "Lang", 0), &reason);
    if (!region_.empty()) return true;
    std::fprintf(stderr,
                 "The program cannot start: no language library can be used (%s). Install the program again.\n",
                 reason.c_str());
    return false;
}
