// One dialog at a time: what changes pages or settings must not meet a dialog that is changing them.
#pragma once

class CWnd;

// Whoever opens such a dialog keeps one while it is open.
class CSingleDBChecker
{
public:
    CSingleDBChecker() = default;
    ~CSingleDBChecker() { Release(); }
    CSingleDBChecker(const CSingleDBChecker&) = delete;
    CSingleDBChecker& operator=(const CSingleDBChecker&) = delete;

    bool Check(CWnd* owner); // false: another one is open, to which the user was led
    void Release();

private:
    bool isHolder_ = false;
};
