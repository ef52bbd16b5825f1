// A trading server that runs within the program, for the services whose configuration says so.
#pragma once

#include "core/Text.h"

class ILocalServer
{
public:
    virtual ~ILocalServer() = default;

    // Starts it, unless it runs, and answers with the settings by which the plug-in reaches it. Empty: it can't run.
    virtual CString Start() = 0;
};
