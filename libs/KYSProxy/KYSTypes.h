// What the login service tells and keeps: the outcome of a login, rights, servers, updates, trading services.
#pragma once

#include "core/Time.h"
#include "ui/Message.h"

#include <variant>
#include <vector>

enum class LoginStatus {
    Accepted = 0,
    WrongPassword = 1, // or account
    Expired = 2,
    LoggedInTwice = 3,
    RightsChanged = 4,
    WrongKey = 5,
    SessionRenewed = 6,
    Told = 10, // KYSLastError has the reason in the service's words
    UpdateNeeded = 17,
    EndedBySystem = 50,
    NoRights = 98,
    ServerError = 99,
    NetworkError = 100,
    LoggedOut = 999,
};

// One for each login and logout, to the window that was named with it.
inline constexpr Message<void(LoginStatus)> WM_LOGINSTATUS{0x46E};

enum class LoginEvent {
    LoggedInElsewhere = 1,
    RightsChanged = 2, // log in again
    NewConfiguration = 4,
    NewVersion = 5, // this and the next one also answer a check, when nothing is new
    NewMessages = 6,
    KeyRefused = 7, // log in again
    Offline = 11,
};

// To the login manager's window alone.
inline constexpr Message<void(LoginEvent)> WM_LOGINEVENT{0x46E};

// What KYSCall tells the whole program. Windows leave alone what they do not know.
enum class ProgramEvent {
    StartLogin = 3,
    SymbolListsChanged = 4,
    TitlesChanged = 5,
    OpenAlertSettings = 6,
    OpenAlertHistory = 7,
    OpenNotices = 8,
    OpenConnectionState = 9,
    OpenUserDetails = 10,
    ChangePassword = 11,
    SystemParametersChanged = 12,
    PageNumbersChanged = 13,
    PaneDefaultsChanged = 14,
    TextToViews = 15,
    ConnectionState = 18, // "state service"; the service is empty for the market data
    FileRenewed = 19,     // "item,file"
    InitStateChanged = 20,
    ContinueUpgrade = 21,
    FinishUpgrade = 22,
    SettingsChanged = 24,
    ColorsChanged = 25,
    Repaint = 26,
    LayoutChanged = 27,
    QuotesChanged = 28,
    ChartsChanged = 30,
    ServerSortChanged = 31,
    DerivedCellsChanged = 32,
    OpenReportSettings = 34,
    ChangePasswordElsewhere = 35, // asked for by another application
    ReportOptions = 36,           // two digits: how reports are shown, and whether with a sound
    NewPassword = 37,             // the text is the password
    AlertsChanged = 39,
    SymbolListCountChanged = 40,
};

struct KYSCommand {
    ProgramEvent event;
    CString text;
};

struct TradingServiceState {
    CString service;
    bool connected;
};

struct HoldingsChange {
    CString service;
    CString account;
    int kind;
};

// To the login manager's window, which passes it on to whoever shows it, together with the outcome of logins.
using KYSNotify = std::variant<LoginStatus, KYSCommand, TradingServiceState, HoldingsChange>;
bool IsOfSymbolLists(const KYSNotify& notify); // which there are, or what one of them holds
inline constexpr Message<void(KYSNotify)> WM_KYSNOTIFY{0x46E};
// Sent from window to window, and lent for that time.
inline constexpr Message<void(const KYSNotify& notify)> WM_KYSNEWS{0x46E};

struct LoginRequest {
    CString account;
    CString password;
    CString host; // of the login server, and the path on it
    CString path;
    CString service; // the trading service that a trading login belongs to, else empty
    CString machine; // hardware addresses, joined with ";"
    CString client;  // version, language and application, joined with ","; the library fills it in
};

// The state of the connections, as the status bar shows it.
enum class ConnectState {
    LoggedOut = 0,
    LoggingIn = 1,
    LoggedIn = 2,
    DataConnected = 3,
    DataConnecting = 4,
    DataLost = 5,
};

enum class AppInitState {
    None = 0,
    Running = 1,
    Done = 2,
    Failed = 3, // or cancelled
};

// Values of the login. Lists are joined with ",".
enum class LoginValue {
    Exchanges = 0, // ids; never empty after a login
    News = 1,
    Applications = 2,
    LastLogin = 3,
    RealTimeKey = 4, // proves the login to other servers: never logged
    DefaultExchanges = 6,
    PushedExchanges = 7,
    MessageSequence = 8, // of the newest notice to the customer; 4294967295: none
    FullUserID = 9,
    PullPeriods = 10, // one for each of Exchanges
    TopMenus = 11,    // XML
    ServerTime = 13,  // "20261226-093000"
    LogoutTime = 14,  // likewise; empty: none
    UserID = 16,
    AutoTrade = 18,
    ReportOptions = 19,
    ReportWarnings = 20,
    UserNumber = 22,
    Help = 23,  // address; key: the application's id
    Trade = 24, // key: "FeeRate", "TaxRate", "ChangePwd", "Source"
    DataMode = 27,
    RealTimeExchange = 28, // key: an exchange's id; the id of the one that has its real-time data, "0" none
    ServerGroup = 29,      // the id; this and the next ones follow KYSServerGroupNext
    ServerGroupName = 30,
    ServerGroups = 31, // all ids, then their names in the same order, joined with ";"
    ServerGroupNames = 32,
    ServiceHost = 33,
};

enum class RightsKind {
    Exchanges = 0,
    News = 1,
    Applications = 2,
};

struct RightsRecord {
    CString id;
    CString startDate; // yyyymmdd
    CString endDate;
    bool valid = false;
    CString substitute; // of an exchange: the same as LoginValue::RealTimeExchange
    CString exchangeTitle;
    CString realExchange;
    CString usRealTimeSign;
};

struct LoginServerRecord {
    CString name;
    CString host;
    CString path;
    bool isBackup = false;
};

// Where a server group has its data. Empty: the house market.
struct RvServerInfo {
    CString html; // of the program's web pages
    CString database;
    CString push;
    CString pull;
    int pushPort = 0;
};

struct MessageChannel {
    CString name; // also the id of its messages
    int key = 0;  // 1 securities, 2 futures and options
    CString host;
    int port = 0;
    CString text;
};

// How accounts are verified beside the login. Without a branch they are not.
struct NelmInfo {
    CString branch;
    CString id;
    int mode = 0;
    CString tradeList;
    CString server;
    std::vector<MessageChannel> channels;
};

struct UpdateEntry {
    CString name;    // of a file, or a notice's text
    CString version; // or time
    CString address; // or content
    CString text;
};

struct UpdateItem {
    CString name; // key of an application, or "SysMsgUpdate"
    std::vector<UpdateEntry> entries;
};

// What is installed here, so that the service tells only what is newer.
struct InstalledApplication {
    CString key;
    CString version;
    CString language;
    CString configuration; // name of its file
    CString configurationTime;
};

// An account of a trading service, with the symbols that it holds.
struct TSAccount {
    int kind = 0;
    CString id;
    CString symbols;
};

struct KYS_TDATE {
    CTime date;
    int flag = 0;
    CTime lastDate;
};
