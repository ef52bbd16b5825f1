// The user ids with which a customer works at one trading service. The first one that logs in is his own; further ones
// join it, and one of them all is the owner, whose accounts trade.
#pragma once

#include "LmProxy2/Session.h"
#include "core/Time.h"

struct ServiceUser {
    CString id;
    CString name;
    // What follows lasts as long as his login, and is neither logged nor stored.
    bool isLoggedIn = false;
    CString password;
    CString authKey;
    CTime loginTime; // by the server's clock
    std::vector<AccInfo> accounts;
    std::vector<CAInfo> certificates;
    LmServers servers;

    const CString& Describe() const { return name.empty() ? id : name; }
};

class CServiceUIDStore
{
public:
    const CString& GetLoginUID() const { return login_; }
    const CString& GetOwnerUID() const { return owner_; }
    void SetLoginUID(const CString& id) { login_ = owner_ = id; }
    void SetPrimaryUID(const CString& id) { owner_ = id; }

    bool GetUIDStoreManageFlag() const { return multiUID_ > 0; } // the service allows further ones
    void SetMultiUID(int value) { multiUID_ = value; }

    // Letter case does not tell ids apart.
    const std::vector<ServiceUser>& GetUsers() const { return users_; }
    const ServiceUser* FindUID(const CString& id) const;
    ServiceUser& AddUID(const CString& id); // or the one that is there
    void ClearUID(const CString& id);       // he is logged out, and stays in the list
    void RemoveUID(const CString& id);
    void ClearAll() { *this = {}; }

    // The ids and names that belong to the login's own id, in a file that only this user can read.
    void Load(const CString& folder);
    bool Save() const;

    // Who asks, for the brokerage's pages: lines "X-ZT-UID: id". Empty without a login.
    CString BuildIdentityHeaders(const CString& account, const CString& symbol) const;

private:
    CString login_;
    CString owner_;
    int multiUID_ = 0;
    std::vector<ServiceUser> users_;
    CString path_;
};

// --- Of the program's services; nothing is so without a login.
CServiceUIDStore* FindServiceUIDStore(const CString& service = {}); // empty: the active one

// "number,id" names a user of a service, which counts from 0.
enum class WhichUsers { Owner, All };
bool MatchAnyServiceUID(const CString& target, WhichUsers which);

// One of the accounts that trade has it.
enum class AccountRight {
    WarrantOrder = 1,
    MarginQuota = 2,
    Third = 3,
    Fourth = 4,
    Fifth = 5,
    OrdersOnly = 6, // it trades so much that nobody asks for its money all the time
};
bool HasAccountRight(AccountRight right);
bool HasChangeVolumeAccount();
