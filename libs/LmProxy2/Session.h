// The requests around a customer's time at a trading service: login, password, certificate, trading dates, logout.
#pragma once

#include "LmProxy2/Request.h"
#include "core/Time.h"

struct LMP_LOGIN_INFO {
    int type = 0;
    CString prefix;
    CString account;
    CString password;        // never logged
    int certificateMode = 0; // 1: no checks
    int certificateFlag = 0; // 2: it was checked
    CString certificateText;
};

struct LMP_LOGOUT_INFO {
    int type = 0;
    CString prefix;
    CString userID;
};

struct LMP_CHANGEPWD_INFO {
    int mode = 0;
    CString branch;
    CString userID;
    CString oldPassword;
    CString newPassword;
};

// How a market trades today.
struct LmTradingDate {
    enum Market { Stocks = 0, Futures = 3, HongKong = 100 };
    enum State { Trading = 0, BeforeSession = 1, Suspended = 2 }; // orders before a session wait for it

    int market = Stocks;
    int date = 0;
    int state = Trading;
    int lastDate = 0;
    int nextDate = 0;
    int nextState = Trading;
    CTime nextChange; // none: soon
    int type = 0;
};

// What the server says to a request that it has understood.
struct LmVerdict {
    int code = 0; // 0: done
    CString errorCode;
    CString description;
};

// Where a service's requests go. An empty one stays as it is.
struct LmServers {
    CString stock;
    CString stockTrade;
    CString hongKong;
    CString hongKongTrade;
};

struct ITSResultLogin : LmVerdict {
    static constexpr int kMustUpdate = 17; // a code

    CTime serverTime;
    CString userID;
    CString session;
    CString authKey; // never logged
    bool isTestAccount = false;
    std::vector<AccInfo> accounts; // without passwords
    std::vector<CAInfo> certificates;
    std::vector<CString> messages;
    std::vector<LmTradingDate> dates;
    LmServers servers; // for this user alone
    CString loginExtra;
    CString tradeExtra;
    CString userExtra;
    CXmlNode data; // all of it, with what concerns the market data ("Quote", "List") and updates
};

struct ITSResultTDate {
    CTime serverTime;
    std::vector<LmTradingDate> dates;
};

// To those of the service's file, except where the login of the user who trades now has named others.
void LmpUseServers(ITSObject& object, const LmServers& named);

// These three need no account. Once a login is accepted, a disconnected service is TradeState::Connected.
RequestPtr LmpRequest_Login(ITSObject& object, const LMP_LOGIN_INFO& login);
RequestPtr LmpRequest_Logout(ITSObject& object, const LMP_LOGOUT_INFO& logout);
RequestPtr LmpRequest_ChangePwd(ITSObject& object, const LMP_CHANGEPWD_INFO& change);

RequestPtr LmpRequest_TDate(ITSObject& object, AccountKind kind);
RequestPtr LmpRequest_CASignCheck(ITSObject& object, const CString& text); // sign it before the call

// None when the request is unfinished or has failed.
std::optional<ITSResultLogin> LmpResult_Login(const ResultPtr& result);
std::optional<LmVerdict> LmpResult_ChangePwd(const ResultPtr& result);
std::optional<ITSResultTDate> LmpResult_TDate(const ResultPtr& result);
std::optional<LmVerdict> LmpResult_CASignCheck(const ResultPtr& result);
