// The server groups of the customer's login. Each has servers of its own for data, pages and services; the login knows
// which group is used, and all that asks it for a server follows a change by itself.
#pragma once

#include "core/Text.h"

#include <vector>

struct ServerGroupName {
    CString id;
    CString name;

    // What a customer reads: "2[North]", or the id alone.
    CString ToText() const { return name.empty() ? id : Format("%s[%s]", id, name); }
    friend bool operator==(const ServerGroupName&, const ServerGroupName&) = default;
};

class CServerGroupChangeSvc
{
public:
    ServerGroupName CurrentServerGroup() const; // without an id: nobody is logged in
    std::vector<ServerGroupName> OtherServerGroups() const;
    int ServerGroupCount() const;
    CString GetServiceHost() const; // of the current group

    // Moves the market data there. False: there is no such group, or no login.
    bool HandleChangeServerGroup(const CString& id);
};

CServerGroupChangeSvc& GetServerGroupChangeSvc();
