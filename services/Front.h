// What the services ask of the program above them: to show their state, to keep its log, and to tell the customer. Its
// window is the parent of theirs.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "core/Ids.h"
#include "services/Pushes.h"
#include "ui/Wnd.h"

// Goes by itself after a while. One of each kind at a time.
struct PlainNotice {
    TextId kind;
    CString text;
    bool isAnswer = false; // to what he has just done: he reads it even if he wants no notices
};

// He was logged out, and can come back by a click.
struct LogoutNotice {
    CString reason;
};

// All messages that he has not read yet. The address may be empty; to follow it confirms them.
struct SystemNotice {
    CString text;
    CString address;
    unsigned newest = 0;
};

// Stays until he closes it. Any number of them, one above the other.
struct PushedMessage {
    CString source;
    CString title;
    CString text;
    CString address; // of a page that tells more; may be empty
};

// Something is wrong with one of his files.
struct FileNotice {
    TextId file;
    CString text;
};

// Something is wrong with the quotes, or is right again.
struct DataWarning {
    enum class Kind { Delay = 1, Gap = 2, Server = 3, Machine = 4 };
    Kind kind = Kind::Delay;
    int amount = 0; // seconds, or records that had to wait
    bool isRaised = true;
};

// A message of the server is told to all customers.
using Notice =
    std::variant<PlainNotice, LogoutNotice, SystemNotice, PushedMessage, ServerMessage, FileNotice, DataWarning>;

enum class Connection { Quotes, Reports };

class IFront : public CWnd
{
public:
    // The state of the program's connections, as every main window shows it.
    virtual ConnectState GetConnectionState() const = 0;
    virtual void SetConnectionState(ConnectState state) = 0;
    virtual void ShowConnectionState() = 0; // also whether its prices live

    virtual void AddCommLog(Connection connection, const CString& text) = 0;
    virtual void Tell(const Notice& notice) = 0;
    virtual CWnd* GetMainWindow() const = 0; // the one in which he works; null when there is none

    // After the first login of a run, before the customer is let in. False: there is nothing to wait for. Otherwise the
    // login service gets WM_SETTINGSUPDATED.
    virtual bool AwaitTables() = 0;
};

// To whoever logs in. The login may have ended meanwhile.
inline constexpr Message<void()> WM_SETTINGSUPDATED{1447};

// --- The front gets these, and WM_ORDERRESULTS.
inline constexpr Message<void(const CString& old)> WM_NEWPASSWORD{0x5B7}; // the customer's login has taken a new one
// For the part that knows about updates: the login service has told of versions, or the customer has asked for them;
// his login was refused because this version is too old.
inline constexpr Message<void(bool isAsked)> WM_VERSIONNEWS{0x786};
inline constexpr Message<void(CString reason)> WM_VERSIONERROR{0x787};

// As he reads them.
CString GetConnectionStateText(ConnectState state);
TextId GetWarningText(const DataWarning& warning);
