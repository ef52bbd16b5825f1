// The login: who the customer is, what he may see, and what the whole program is told about it. On the windows'
// thread, but for the trading services' part. News are posted, and what they tell can be read by then.
#pragma once

#include "KYSProxy/KYSTypes.h"

class IDirectory;

// `client` is version, language and application, joined with ",".
void KYSInit(std::shared_ptr<IDirectory> directory, const CString& client);
CString KYSGetClient();
void KYSSetNotify(HWND window); // the login manager's, for WM_LOGINEVENT and WM_KYSNOTIFY
void KYSFini();

// --- Login. False when it has not even begun; otherwise the window gets one WM_LOGINSTATUS.
bool KYSLogin(HWND window, const LoginRequest& request);
bool KYSIsLogin(); // or one is under way
// Ends the login, or the attempt. Only a named window is told, with LoginStatus::LoggedOut, when there was something to
// end. What is known of the customer can still be read.
void KYSLogout(HWND window = {});
bool KYSChangePwd(const CString& password); // waits for the answer
CString KYSLastError();                     // of the last refusal, in words for the customer; may be empty

// Numbers that the program shares here; nobody is told.
ConnectState KYSGetConnState();
void KYSSetConnState(ConnectState state);
AppInitState KYSGetAppInitState();
void KYSAppInitState(AppInitState state);

// --- What is known of the customer. False, and the text stays as it was, when there is no such value.
bool KYSGetLoginInfo(LoginValue value, CString& text, const CString& key = {});
void KYSSetUserInfo(LoginValue value, const CString& text, const CString& key = {});
std::vector<RightsRecord> KYSGetLoginInfoAuth(RightsKind kind);
bool KYSGetUserExtraValue(const CString& name, CString& text);
bool KYSGetTradeExtraValue(const CString& name, CString& text); // of the trading login
bool KYSGetExtraValue(const CString& name, CString& text);      // of its answer

// What a trading login knows instead: XML with an element for each value.
void KYSSetUserExtra(const CString& xml);
void KYSSetTradeExtra(const CString& xml);
void KYSSetExtra(const CString& xml);

// What holds until the first login: the data of an earlier one, as XML.
void KYSDefaultLogin(const CString& xml);

// --- Servers of the group that the customer uses now.
RvServerInfo KYSGetRvSInfo();
NelmInfo KYSGetNelmInfo();
bool KYSServerGroupDefault();
bool KYSServerGroupNext(const CString& name = {}); // by id or name; empty: the one after this

// --- Tells the whole program, the caller included.
void KYSCall(ProgramEvent event, const CString& text = {});

// --- Updates. A check is always answered by its event, also when nothing is new.
void KYSSetInstalled(std::vector<InstalledApplication> installed);
void KYSVersionCheck();
void KYSMessageConfirm(unsigned sequence); // the customer knows the messages up to this one; the service is told
std::vector<UpdateItem> KYSGetUpdateInfo(LoginEvent kind);

// --- What trading services know and others need. From any thread.
void KYSAddTSAccount(const CString& service, int kind, const CString& account);
void KYSClearTSAccount(const CString& service);
std::vector<TSAccount> KYSGetTSAccounts(const CString& service);
void KYSSetTSStatus(const CString& service, bool connected);
void KYSSetAccountHolding(const CString& service, const CString& account, int kind, const CString& symbols);

// The trading date of a market: 0 stocks, 3 futures and options, 100 Hong Kong; -1 of any. Where the service
// has told none, that of the login holds. False: not known yet.
void KYSSetTDate(const CString& service, int market, const KYS_TDATE& date);
bool KYSGetTDate(const CString& service, int market, KYS_TDATE& date);
