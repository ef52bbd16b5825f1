// The maker's programs that this user has, what the login service offers for each, and how far the download is.
#pragma once

#include "KYSProxy/KYSTypes.h"

class CInstalledApp
{
public:
    enum class Download { None, Partial, Ready };

    CString key;
    CString name;
    CString executable; // a name alone lies beside this program
    CString version;
    CString language;
    UpdateEntry offer; // without an address there is none

    bool IsOffered() const { return !offer.address.empty(); }
    bool IsOutdated() const; // and a newer version is offered
    // Below the program's own folder, whatever the server says. Empty when it names no such file.
    CString GetSetupPath() const;
    Download GetDownload() const;
    void ClearDownload() const; // also those of other versions
};

class CInstalledAppList
{
public:
    void Load();
    // What the service has told last. False: nothing newer for any of them.
    bool TakeOffers(const std::vector<UpdateItem>& items);

    const std::vector<CInstalledApp>& GetAll() const { return apps_; }
    const CInstalledApp* FindByKey(const CString& key) const; // null when there is none
    const CInstalledApp* FindReadySetup() const;
    CInstalledApp::Download GetFurthest() const;

private:
    std::vector<CInstalledApp> apps_;
};
