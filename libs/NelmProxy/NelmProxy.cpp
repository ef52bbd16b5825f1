#include "NelmProxy/NelmProxy.h"

#include "kyUtil/JobWorker.h"

#include <set>

namespace
{
using Result = decltype(NelmAnswer::result);

struct Known {
    HWND window;
    std::optional<NelmServer> server; // while it is connected
    CEvent cancelled{CEvent::Reset::ByHand};
    std::int64_t serverAhead = 0; // seconds
    std::set<CString> accounts;   // whose reports are wanted
};
Known known;
std::shared_ptr<IVerificationService> service;
int lastRequest = 0;

std::mutex gate;                              // guards the next one
std::map<int, std::optional<Result>> answers; // of the questions that somebody still waits for
CJobWorker worker;

NelmCall MakeCall()
{
    return {*known.server, CTime(CTime::GetCurrentTime().GetTime() + known.serverAhead), known.cancelled};
}

template <class Question>
int Ask(Result withoutService, Question question)
{
    if (!known.server) return 0;
    const int request = ++lastRequest;
    const std::scoped_lock guard(gate);
    answers[request];
    worker.Post([=, asked = service, call = MakeCall(), window = known.window] {
        Result result = asked ? question(*asked, call) : withoutService;
        const std::scoped_lock answered(gate);
        const auto wanted = answers.find(request);
        if (wanted == answers.end()) return;
        wanted->second = std::move(result);
        PostMessage(window, WM_NELMPOSTED(request));
    });
    return request;
}

void Register(const CString& account, bool isWanted)
{
    if (!known.server || !service) return;
    worker.Post([=, asked = service, call = MakeCall()] { asked->Register(call, account, isWanted); });
}
} // namespace

void NelmSetService(std::shared_ptr<IVerificationService> newService) { service = std::move(newService); }
void NelmProxyInit(HWND window) { known.window = window; }

void NelmProxyFini()
{
    NelmDisConnect();
    worker.Stop();
    known = {};
}

void NelmConnect(const NelmServer& server)
{
    NelmDisConnect();
    known.server = server;
    known.cancelled = CEvent(CEvent::Reset::ByHand);
    worker.Start();
    for (const CString& account : known.accounts)
        Register(account, true);
}

void NelmDisConnect()
{
    known.server.reset();
    known.cancelled.SetEvent();
    worker.Clear();
    const std::scoped_lock guard(gate);
    answers.clear();
}

void NelmSetServerTime(CTime now)
{
    if (now != CTime()) known.serverAhead = now.GetTime() - CTime::GetCurrentTime().GetTime();
}

int NelmGetSalesAuth()
{
    return Ask(SalesAuth(),
               [](IVerificationService& asked, const NelmCall& call) { return Result(asked.GetSalesAuth(call)); });
}

int NelmVerify(const NelmParamVerify& account)
{
    return Ask(VerifyResult::NoConnection, [account](IVerificationService& asked, const NelmCall& call) {
        return Result(asked.Verify(call, account));
    });
}

void NelmRelease(int request)
{
    const std::scoped_lock guard(gate);
    answers.erase(request);
}

std::optional<NelmAnswer> NelmGetNotify(int request)
{
    const std::scoped_lock guard(gate);
    const auto found = answers.find(request);
    if (found == answers.end() || !found->second) return std::nullopt;
    return NelmAnswer{request, *answers.extract(found).mapped()};
}

void NelmUniqueAID(const CString& account, bool isWanted)
{
    const bool isNews = isWanted ? known.accounts.insert(account).second : known.accounts.erase(account) > 0;
    if (isNews) Register(account, isWanted);
}

bool NelmAsyncTDFReady() { return NelmGetSalesAuth() != 0; }
