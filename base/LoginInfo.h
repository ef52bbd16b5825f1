// Who is logged in, or was last time, and how he wants to be told of his orders.
#pragma once

#include "base/ProxySetting.h"

#include <map>

enum class AutoLogin {
    Off = 0,
    On = 1,
    Fixed = 2, // by the customer's configuration: he can change neither this nor his password
};

// How a customer names himself to a trading service.
enum class IdentityKind { PersonalID = 1, BranchAccount = 2, Account = 4, Test = 8 };

// Bits of reportOptions, reportWarnings and reportWindow.
inline constexpr int kReportPopups = 2;
inline constexpr int kReportSwitchesAccount = 8;
inline constexpr int kWarnOfFills = 2;
inline constexpr int kWarningsFade = 4;
inline constexpr int kWarnOfRefusals = 8;
inline constexpr int kWarnOfAcceptance = 16;
inline constexpr int kWarnOfFillsAndUnsolicited = 32;
inline constexpr int kReportWindowHidden = 1;
inline constexpr int kReportsInList = 2; // in place of pop-ups

// What is stored in the user's section "Settings"; the password only for automatic logins.
struct LoginSettings {
    void Load(const CSettingsKey& settings);
    void Save(const CSettingsKey& settings) const;

    CString userName;
    CString password;
    CString fullUserID;
    CString defaultExchanges;
    CString pushedExchanges;
    CString dataSet;
    AutoLogin autoLogin = AutoLogin::Off;
    bool showNotices = true;
    CProxySetting proxy;

    IdentityKind identityKind = IdentityKind::PersonalID;
    std::map<IdentityKind, CString> identities;
    CString identityPrefix;

    int autoTrade = 0;
    int reportOptions = 0;
    int reportWarnings = 0;
    int reportWindow = 0;
    bool hasReportSound = false;
    int reportSeconds = 3; // until a pop-up fades
};

// What a login brings of its customer. It ends when somebody else logs in, whose login may not bring all of it.
struct CustomerValues {
    CString realTimeKey; // never logged
    CString exchangeRights;
    CString newsRights;
    CString applicationRights;
    CString lastLogin;
    CString logoutTime; // "20261226-093000"
};

// What a web page logged in with; the brokerage's pages open the accounts of this user.
struct WebLogin {
    CString webUserID;
    CString webSession;
    CString webToken;
    CString webLoginID;
};

class CLoginInfo : public LoginSettings, public CustomerValues, public WebLogin
{
public:
    CString GetLoginID() const;                                                      // the identity of the current kind
    DataMode GetDataMode() const { return foundMode.value_or(proxy.GetDataMode()); } // of all connections

    std::optional<DataMode> foundMode; // for this login, after the customer's own has brought no data
    CString serverTime;                // "20261226-093000"
    bool areSettingsUpdated = false;

    CString identitySuffix;
    bool isTestAccount = false;
    bool isWebLogin = false;

    CString caption;
};

// Of the customer in front of the program. The windows' thread alone.
CLoginInfo& GetLoginInfo();
