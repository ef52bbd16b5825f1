// Fetches the configuration files that the login service has renewed, while the customer goes on working.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "core/Http.h"
#include "kyUtil/JobWorker.h"
#include "ui/Wnd.h"

// Tells the login library which version and which configuration this program has.
void TellInstalled();

class CServiceMgr;

class CConfigUpdate : public CWnd
{
public:
    explicit CConfigUpdate(const CServiceMgr& login);
    ~CConfigUpdate() override;

    // Addresses may lie below the login server; only these are told who asks. The old file is kept in "Backup".
    void Fetch(const std::vector<UpdateItem>& items, const LoginServerRecord& server, const HttpHeaders& identity);
    void End(); // for good

    struct Download {
        CString item;
        UpdateEntry entry;
        std::optional<CString> contents; // none: it has failed
    };

private:
    void OnDownload(Download download);

    const CServiceMgr& login_;
    CHttpClient client_;
    CJobWorker worker_;
};
