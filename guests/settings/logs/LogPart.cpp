#include "settings/logs/LogPart.h"

#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "settings/logs/EnvTestDlg.h"
#include "settings/logs/MacAddressDlg.h"

namespace
{
const ProgramPart<CLogPart> record;
} // namespace

CLogPart::CLogPart(CFrameMgr& manager) : manager_(manager)
{
    using Me = CLogPart;
    On(cmd::LogViewer, &Me::ShowLog).When(&Me::IsLoggedIn);
    On(cmd::TestEnvironment, &Me::TestEnvironment);
    On(cmd::AdapterAddresses, &Me::ShowAdapters).When(&Me::IsLoggedIn);
}

bool CLogPart::IsLoggedIn() const { return manager_.GetConnectionState() >= ConnectState::LoggedIn; }
void CLogPart::ShowLog() { viewer_.Show(manager_.GetActiveFrame()); }

void CLogPart::TestEnvironment()
{
    CSingleDBChecker guard;
    CEnvTestDlg dialog(manager_.GetActiveFrame(), IsLoggedIn());
    if (guard.Check(manager_.GetActiveFrame())) manager_.DoModalDialog(dialog);
}

void CLogPart::ShowAdapters()
{
    CSingleDBChecker guard;
    CMacAddressDlg dialog(manager_.GetActiveFrame());
    if (guard.Check(manager_.GetActiveFrame())) manager_.DoModalDialog(dialog);
}
