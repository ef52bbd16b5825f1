/*
 * Works out from the login's data whether its accounts need verification, and connects that
 * service and the report bus together. The library's answers arrive as posted request numbers;
 * OnNotify fetches each one and passes it to the listening windows.
 */
#include "services/MgrNelm.h"

#include "KYSProxy/KYSProxy.h"
#include "services/MgrMsg.h"

namespace
{
// "host\path" or "host/path"
NelmServer ReadServer(const NelmInfo& info)
{
    NelmServer server{.host = info.server, .path = "TDS", .branch = info.branch, .id = info.id};
    // A backslash wins over a slash: "a\b/c" gives the host "a" and the path "b/c". With neither,
    // the whole text is the host and the path stays "TDS".
    const int slash = Find(info.server, Find(info.server, "\\") >= 0 ? "\\" : "/");
    if (slash > 0) {
        server.host = Left(info.server, slash);
        server.path = Mid(info.server, slash + 1);
    }
    return server;
}
} // namespace

int GetNelmVerifyMode()
{
    // Indexed by info.mode: mode 1 gives page 4, mode 3 gives page 2. A mode outside 0 to 3 falls
    // back to page 1.
    constexpr int kPages[] = {0, 4, 1, 2};
    const NelmInfo info = KYSGetNelmInfo();
    if (info.branch.empty()) return 0;
    return info.mode >= 0 && info.mode < std::ssize(kPages) ? kPages[info.mode] : 1;
}

CMgrNelm::CMgrNelm(CMgrMsg& messages) : CServiceMgr("MgrNelm"), messages_(messages)
{
    On(WM_NELMPOSTED, &CMgrNelm::OnNotify);
}

bool CMgrNelm::InitPos(IFront& front)
{
    if (!CServiceMgr::InitPos(front)) return false;
    NelmProxyInit(GetSafeHwnd());
    return true;
}

void CMgrNelm::Connect()
{
    if (!IsNelmVerifyOn()) return;
    const NelmInfo info = KYSGetNelmInfo();
    NelmConnect(ReadServer(info));
    NelmGetSalesAuth();
    messages_.ConnectBus(info.channels);
}

void CMgrNelm::Disconnect()
{
    NelmDisConnect();
    messages_.DisconnectBus();
}

void CMgrNelm::TermPre()
{
    Disconnect();
    NelmProxyFini();
}

void CMgrNelm::OnNotify(int request)
{
    if (const std::optional<NelmAnswer> answer = NelmGetNotify(request)) windows_.Send(WM_NELMNEWS(*answer));
}
