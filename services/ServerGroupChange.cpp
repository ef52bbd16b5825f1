/*
 * Answers questions about server groups straight from the login's values, and hands a change over
 * to the market data service. It keeps no state, so each answer reflects the login at that moment.
 */
#include "services/ServerGroupChange.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSTypes.h"
#include "base/LoginValues.h"
#include "services/KywMgr.h"

namespace
{
std::vector<ServerGroupName> GetAll()
{
    const std::vector<CString> ids = Split(GetLoginValue(LoginValue::ServerGroups), ";");
    const std::vector<CString> names = Split(GetLoginValue(LoginValue::ServerGroupNames), ";");
    std::vector<ServerGroupName> groups;
    // Ids and names are paired by place: the ids "1;2;3" with the names "A;B" leave group 3
    // without a name.
    for (std::size_t place = 0; place < ids.size(); ++place)
        if (!ids[place].empty()) groups.push_back({ids[place], place < names.size() ? names[place] : CString()});
    return groups;
}
} // namespace

ServerGroupName CServerGroupChangeSvc::CurrentServerGroup() const
{
    return {GetLoginValue(LoginValue::ServerGroup), GetLoginValue(LoginValue::ServerGroupName)};
}

std::vector<ServerGroupName> CServerGroupChangeSvc::OtherServerGroups() const
{
    std::vector<ServerGroupName> groups = GetAll();
    std::erase_if(groups, [id = CurrentServerGroup().id](const ServerGroupName& group) { return group.id == id; });
    return groups;
}

// CMgrRv compares its tries with this count: with three groups it moves on twice, then changes the
// data mode.
int CServerGroupChangeSvc::ServerGroupCount() const { return static_cast<int>(GetAll().size()); }
CString CServerGroupChangeSvc::GetServiceHost() const { return GetLoginValue(LoginValue::ServiceHost); }

bool CServerGroupChangeSvc::HandleChangeServerGroup(const CString& id)
{
    // Read before the change, because afterwards the login may already give the new group's host.
    const CString before = GetServiceHost();
    // An empty id is refused here, since ChangeServerGroup would take it as the customer's default
    // group.
    if (!GetServices() || id.empty() || !GetServices()->GetMgrRv().ChangeServerGroup(id)) return false;
    MainLog.Info("The customer uses the server group %s; services: %s, before: %s", id, GetServiceHost(), before);
    return true;
}

CServerGroupChangeSvc& GetServerGroupChangeSvc()
{
    static CServerGroupChangeSvc service;
    return service;
}
