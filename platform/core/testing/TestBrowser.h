// Stands in for the user's browser as long as it lives, and notes what it is asked for.
#pragma once

#include "core/Text.h"

class CTestBrowser
{
public:
    CTestBrowser();
    ~CTestBrowser();
    CTestBrowser(const CTestBrowser&) = delete;
    CTestBrowser& operator=(const CTestBrowser&) = delete;

    // The next one that it is asked for. Empty: none came in far more time than any machine needs.
    CString AwaitAddress();

private:
    CString folder_;
    const CString formerPath_;
};
