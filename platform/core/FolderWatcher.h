// Tells on a thread of its own when a file or a folder below a folder came, went or got another name.
#pragma once

#include "core/Text.h"
#include "core/Thread.h"

class IFolderListener
{
public:
    virtual void OnFolderChanged() = 0;

protected:
    ~IFolderListener() = default;
};

class CFolderWatcher
{
public:
    CFolderWatcher() = default;
    CFolderWatcher(const CFolderWatcher&) = delete;
    CFolderWatcher& operator=(const CFolderWatcher&) = delete;
    ~CFolderWatcher() { Stop(); }

    void SetPath(const CString& folder); // stops it
    void SetListener(IFolderListener& listener) { listener_ = &listener; }

    bool Start(); // again, if it runs. False: the folder cannot be watched
    void Stop();  // nothing is told any more

private:
    CString folder_;
    IFolderListener* listener_ = nullptr;
    int wakeUp_ = -1; // for the thread, which closes its other end
    CWorkerThread thread_;
};
