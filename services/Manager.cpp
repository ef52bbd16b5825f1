#include "services/Manager.h"

#include "KYLog/TimeCost.h"
#include "kyCommon/ErrorState.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Program.h"
#include "services/Front.h"

#include <ranges>

bool CServiceMgr::InitPos(IFront& front)
{
    front_ = &front;
    return GetSafeHwnd() || Create({.parent = &front, .style = WS_CHILD});
}

bool CServiceList::InitPre()
{
    auto result = std::make_shared<InitResult>();
    const CEvent ready;
    thread_ = CWorkerThread([this, result, ready](const CEvent& stop) {
        *result = InitAll();
        ready.SetEvent();
        stop.Wait();
        for (CServiceMgr* const manager : managers_ | std::views::reverse)
            manager->TermPos();
    });
    ready.Wait();
    if (*result == InitResult::Failed) kySetErrCode(text::ProgramFailed, CString(text::ApplicationTitle));
    return *result == InitResult::Ready;
}

// One that is not wanted does not keep the next ones from doing what they were started for.
InitResult CServiceList::InitAll() const
{
    InitResult all = InitResult::Ready;
    for (CServiceMgr* const manager : managers_) {
        const CString step = manager->GetName() + " InitPre";
        const CTimeCostLog cost(step.c_str());
        const InitResult result = manager->InitPre();
        if (result == InitResult::Failed) {
            MainLog.Error("The service %s can't start", manager->GetName());
            return result;
        }
        if (result != InitResult::Ready) all = result;
    }
    return all;
}

bool CServiceList::InitPos(IFront& front)
{
    for (CServiceMgr* const manager : managers_) {
        const CString step = manager->GetName() + " InitPos";
        const CTimeCostLog cost(step.c_str());
        if (manager->InitPos(front)) continue;
        MainLog.Error("The service %s has no window", manager->GetName());
        kySetErrCode(text::ProgramFailed, CString(text::ApplicationTitle));
        return false;
    }
    return true;
}

void CServiceList::Term()
{
    if (!thread_.IsRunning()) return;
    for (CServiceMgr* const manager : managers_ | std::views::reverse)
        manager->TermPre();
    thread_.Stop(kForever);
}
