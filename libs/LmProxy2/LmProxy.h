// The trading services of the brokerage, each behind a plug-in that is loaded when the service is first used. On the
// windows' thread, or while that waits.
#pragma once

#include "LmProxy2/Messages.h"
#include "LmProxy2/TSObject.h"
#include "LmProxy2/TradeNotify.h"
#include "core/Time.h"

class ILmLotSize;
class ILocalServer;

// --- Start and end
void LmSetLocalServer(std::shared_ptr<ILocalServer> server);
// Reads the services' files; one that can't be read is left out and told in the log. Servers get their texts in the
// code page of the region, "TW" or "CN".
void LmInitData(const CString& region);
CString LmGetCodePage();
void LmpInit(HWND window); // WM_LMPOSTED goes there from now on
void LmpFini();
void LmFini(); // requests that still run fail

// --- Services, in the order of their files' names
std::vector<ITSConfig> LmpGetTSInfo();
// The same object each time. Null when the service can't be used: LmGetLastError tells why.
std::shared_ptr<ITSObject> LmpGetTSObject(const CString& service);
std::shared_ptr<ITSObject> LmpFindTSObject(const CString& service); // null before its first use; from any thread

enum class LmError { None = 0, NoAddress = 1, NoConfiguration = 2, ConfigurationRefused = 3, PluginFailed = 4 };
LmError LmGetLastError();

void LmSetServerTime(CTime now); // requests are stamped by the servers' clock

// For every plug-in, from its next request on. An empty address is the system's proxy.
void LmSetProxy(const CString& address);
void SetILmLotSize(ILmLotSize* source); // null before it ends

// About once a minute: keeps the lines of ready services alive, and tells when their trading day begins anew.
void LmpCheckServices();

// --- Notifications
// The program knows whose messages are whose, and tells it here.
void LmOnMsgNotify(const CString& service, AccountKind kind, const CString& account, const LmMsgNotify& notify);
void LmpPostNotify(LmTradeNotify notify);
