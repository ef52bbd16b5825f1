#include "settings/connections/ConnectionPart.h"

#include "RvProxy/RvProxy.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "resources/texts/Login.h"
#include "ui/MessageBox.h"

namespace
{
const ProgramPart<CConnectionPart> record;
} // namespace

CConnectionPart::CConnectionPart(CFrameMgr& manager) : manager_(manager)
{
    On(cmd::ConnectionStatus, &CConnectionPart::ShowStatus);
    On(cmd::ChooseQuoteServer, [this] { status_.ChooseServerGroup(); }).When(&CConnectionPart::IsLoggedIn);
}

bool CConnectionPart::IsLoggedIn() const { return manager_.GetConnectionState() != ConnectState::LoggedOut; }

void CConnectionPart::ShowStatus()
{
    status_.Show(manager_.GetActiveFrame());
    RvSymbolInfoToLog();
}

void CConnectionPart::OnConnectionState(ConnectState state)
{
    status_.SetConnState(state);
    progress_.SetConnState(state);
}

void CConnectionPart::ChangeServerGroup(CWnd* owner, const ServerGroupName& group)
{
    progress_.Begin(owner, group.ToText());
    if (GetServerGroupChangeSvc().HandleChangeServerGroup(group.id)) return;
    progress_.DestroyWindow();
    ShowMessage(owner, text::GroupFixed, MB_ICONINFORMATION);
}

void CConnectionPart::OnProgramEnd()
{
    progress_.DestroyWindow();
    status_.DestroyWindow();
}
