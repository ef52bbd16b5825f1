#include "settings/connections/ConnectionPart.h"

#include "RvProxy/RvProxy.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"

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

void CConnectionPart::ChangeServerGroup(const ServerGroupName& group)
{
    progress_.Begin(manager_.GetActiveFrame(), group.ToText());
    if (!GetServerGroupChangeSvc().HandleChangeServerGroup(group.id)) progress_.DestroyWindow();
}

void CConnectionPart::OnProgramEnd()
{
    progress_.DestroyWindow();
    status_.DestroyWindow();
}
