// The program's services. Each stands for one library: a hidden window below the front, to which the library
// posts its news, and the four steps of its life.
#pragma once

#include "core/Thread.h"
#include "ui/Wnd.h"

class IFront;

enum class InitResult {
    Ready,
    Failed,    // the user is told that the program can't start
    NotWanted, // it was started for something else, which is done: it ends without a word
};

class CServiceMgr : public CWnd
{
public:
    explicit CServiceMgr(CString name) : name_(std::move(name)) {}
    const CString& GetName() const { return name_; }

    // On the managers' thread, while the windows' thread waits: loads the library. No window exists yet.
    virtual InitResult InitPre() { return InitResult::Ready; }
    // On the windows' thread, as all that follows but TermPos: makes the hidden window.
    virtual bool InitPos(IFront& front);
    // Whoever serves only customers is connected after each login, and disconnected before its end is shown.
    virtual void Connect() {}
    virtual void Disconnect() {}
    // Ends the connections. The windows still exist, but the dialogs are gone.
    virtual void TermPre() {}
    // On the managers' thread again: releases the library. Also for a manager that never began.
    virtual void TermPos() {}

    IFront& GetFront() const { return *front_; } // from InitPos on

private:
    CString name_; // for the log
    IFront* front_ = nullptr;
};

// All services, in the order in which they start; they end in reverse.
class CServiceList
{
public:
    explicit CServiceList(std::vector<CServiceMgr*> managers) : managers_(std::move(managers)) {}
    ~CServiceList() { Term(); }

    // False: the program must end. If the user should know why, kyCommon has the reason.
    bool InitPre();
    bool InitPos(IFront& front);
    // Harmless before InitPre, and a second time.
    void Term();

private:
    InitResult InitAll() const;

    std::vector<CServiceMgr*> managers_;
    CWorkerThread thread_;
};
