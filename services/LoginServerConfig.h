// The servers where customers log in: "Kys.cfg" in the program folder.
#pragma once

#include "KYSProxy/KYSTypes.h"

class CLoginServerConfig
{
public:
    // Without a file that can be read, the servers of an installation command hold, or else the edition's own; the
    // file is written then.
    void Load();

    const std::vector<LoginServerRecord>& GetServers() const { return servers_; }
    bool MayChoose() const { return mayChoose_; } // the customer, in the login dialog

private:
    bool ReadFile();
    void AddServer(const CString& hostAndPath, bool isBackup);
    bool Write() const;

    std::vector<LoginServerRecord> servers_;
    bool mayChoose_ = false;
};
