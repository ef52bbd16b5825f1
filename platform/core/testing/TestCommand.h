// Stands in for a program of the system as long as it lives, and notes with what it is called.
#pragma once

#include "core/Text.h"

class CTestCommand
{
public:
    explicit CTestCommand(const CString& name);
    ~CTestCommand();
    CTestCommand(const CTestCommand&) = delete;
    CTestCommand& operator=(const CTestCommand&) = delete;

    // Those of the next call, each with a line break behind it. Empty: none came in more time than any machine needs.
    CString AwaitArguments();

private:
    CString folder_;
    const CString name_;
    const CString formerPath_;
};
