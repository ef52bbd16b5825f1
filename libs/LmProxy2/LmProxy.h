// The trading services of the brokerage, each behind a plug-in that is loaded when the service is first used. On the
// windows' thread, or while that waits.
#pragma once

#include "LmProxy2/Messages.h"
#include "LmProxy2/TSObject.h"
#include "core/Time.h"

class ILocalServer;

// --- Start and end
void LmSetLocalServer(std::shared_ptr<ILocalServer> server);
// Reads the services' files; one that can't be read is left out and told in the log. Servers get their texts in the
// code page of the region, "TW" or "CN".
void LmInitData(const CString& region);
CString LmGetCodePage();
void LmpInit(HWND window); // WM_LMPOSTED goes there from now on
void LmpFini();
void LmFini();

// --- Services, in the order of their files' names
std::vector<ITSConfig> LmpGetTSInfo();
// The same object each time. Null when the service can't be used: LmGetLastError tells why.
std::shared_ptr<ITSObject> LmpGetTSObject(const CString& service);

enum class LmError { None = 0, NoAddress = 1, NoConfiguration = 2, ConfigurationRefused = 3, PluginFailed = 4 };
LmError LmGetLastError();

void LmSetServerTime(CTime now); // requests are stamped by the servers' clock

// --- What windows with orders and fills must know.
struct LmTradeNotify {
    enum class Kind {
        Connection = 0, // reports come again, and some may have been missed: ask for everything
        Report = 1,
    };
    Kind kind = Kind::Connection;
    CString service;
    AccountKind accountKind = AccountKind::None;
    CString account; // empty: all of the kind
    CString number;  // the kind of report: its first two characters
};
inline constexpr Message<void(LmTradeNotify)> WM_LMPOSTED{0x496};
inline constexpr Message<void(const LmTradeNotify& notify)> WM_LMNEWS{0x496}; // from window to window

// The program knows whose messages are whose, and tells it here.
void LmOnMsgNotify(const CString& service, AccountKind kind, const CString& account, const LmMsgNotify& notify);
