// Who answers which accounts a customer may watch. The library knows one such service at a time.
#pragma once

#include "core/Thread.h"
#include "core/Time.h"

struct NelmServer {
    CString host;
    CString path;
    CString branch; // these two name the login
    CString id;
};

// The accounts that a sales representative looks after.
struct SalesAuth {
    enum class Status { Unknown = 0, HasList = 6, NoList = 9 };
    Status status = Status::Unknown;
    std::vector<CString> items;
};

struct NelmParamVerify {
    CString account;
    CString user;
    CString password; // never logged
};

enum class VerifyResult {
    NoConnection = 1,
    ServerError = 3,
    Accepted = 6,
    NoSuchAccount = 7,
    WrongPassword = 8,
    NoRightToAccount = 9,
    Locked = 10,
    NoRightToAsk = 12,
};

struct NelmCall {
    NelmServer server;
    CTime time;       // by the servers' clock
    CEvent cancelled; // once it is set the call returns soon, with anything
};

// Called on a thread of the library, one call at a time; answers may take their time.
class IVerificationService
{
public:
    virtual ~IVerificationService() = default;

    virtual SalesAuth GetSalesAuth(const NelmCall& call) = 0;
    virtual VerifyResult Verify(const NelmCall& call, const NelmParamVerify& account) = 0;
    // The reports of this account are wanted from now on, or no longer.
    virtual void Register(const NelmCall& call, const CString& account, bool isWanted) = 0;
};
