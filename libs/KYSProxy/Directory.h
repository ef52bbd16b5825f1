// Where logins are answered. The library knows one directory at a time: the house directory, a server.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "core/Thread.h"

#include <map>

class CXmlNode;

struct ServerGroup {
    CString id;
    CString name;
    CString host;
    RvServerInfo servers;
};

// What the program knows of a customer.
struct LoginData {
    std::map<std::pair<LoginValue, CString>, CString> values; // by value and key; those of server groups are not here
    std::map<CString, CString> userValues;                    // named ones
    std::map<RightsKind, std::vector<RightsRecord>> rights;   // in their order
    std::vector<ServerGroup> groups;                          // the first one is the customer's own
    NelmInfo verification;
    std::map<int, KYS_TDATE> tradingDates; // by market; they hold until a trading service tells its own
};

// From an element with one child for each value and kind of rights; it may be kept for the next start.
LoginData ReadLoginData(const CXmlNode& data);

struct LoginAnswer {
    LoginStatus status = LoginStatus::NetworkError;
    CString reason; // of a refusal, in words for the customer; may be empty
    LoginData data;
};

struct UpdateQuery {
    LoginEvent kind = LoginEvent::NewVersion; // NewConfiguration, NewVersion or NewMessages
    std::vector<InstalledApplication> installed;
    unsigned lastMessage = 0;
};

// Who is told what happens to a login. From any thread, also from inside a call of the library.
class IDirectoryReceiver
{
public:
    virtual void OnEvent(LoginEvent event) = 0;

protected:
    ~IDirectoryReceiver() = default;
};

// The library calls it on a thread of its own, one call at a time; answers may take their time.
class IDirectory
{
public:
    virtual ~IDirectory() = default;

    // Returns soon, with anything, once `cancelled` is set. After an accepted login its events are told, until Logout.
    virtual LoginAnswer Login(const LoginRequest& request, IDirectoryReceiver& receiver, const CEvent& cancelled) = 0;

    // The receiver is never called again afterwards. Harmless without a login.
    virtual void Logout() = 0;

    // Of the customer who is logged in. A refusal has its reason in words for him.
    virtual bool ChangePassword(const CString& password, CString& reason) = 0;

    // Only what is newer than the query says.
    virtual std::vector<UpdateItem> GetUpdates(const UpdateQuery& query) = 0;
    // The customer has read the messages up to this one. A directory that keeps no such record need not listen.
    virtual void ConfirmMessages(unsigned) {}
};
