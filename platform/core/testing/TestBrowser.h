// Stands in for the user's browser as long as it lives, and notes what it is asked for.
#pragma once

#include "core/testing/TestCommand.h"

class CTestBrowser : private CTestCommand
{
public:
    CTestBrowser() : CTestCommand("xdg-open") {}

    CString AwaitAddress() { return Trim(AwaitArguments()); } // the next one that it is asked for
};
