#include "app/App.h"

#include "KYLog/KYLog.h"
#include "KYLog/TimeCost.h"
#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/Messages.h"
#include "NelmProxy/NelmProxy.h"
#include "RvProxy/RvProxy.h"
#include "app/AppList.h"
#include "app/SetupCommands.h"
#include "base/AppSettings.h"
#include "base/LoginInfo.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "brokerage/LocalBrokerage.h"
#include "clock/Clock.h"
#include "core/CrashReport.h"
#include "core/File.h"
#include "core/IniFile.h"
#include "core/Machine.h"
#include "core/OwnFile.h"
#include "core/WaitingFiles.h"
#include "directory/HouseDirectory.h"
#include "edition/Edition.h"
#include "edition/Language.h"
#include "exchange/HouseFeed.h"
#include "kyCommon/ErrorState.h"
#include "kyRcFile/RcFile.h"
#include "kyUtil/ServerTime.h"
#include "program/FrameMgr.h"
#include "program/InstallImage.h"
#include "program/WebSession.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Program.h"
#include "server/Downloads.h"
#include "server/WebServer.h"
#include "services/KywMgr.h"
#include "symbols/RecentSymbols.h"
#include "ui/Bitmap.h"
#include "ui/MessageBox.h"
#include "ui/Screen.h"

#include <cstdio>
#include <cstdlib>
#include <thread>

namespace
{
constexpr const char* kLogFolder = "Log";
// Before the arguments of a later start, a line for each.
constexpr std::string_view kShellCommand = "ShellCmd:";
// How another program gives the running one a symbol, or a command of a web session.
constexpr const char* kTellOption = "/Tell";
// A later start that goes on where another one was.
constexpr std::string_view kEndCommand = "EndCmd:";
constexpr int kDoubleClick = 500;

// What nobody reads any more after a week.
void CleanFolder()
{
    const std::int64_t oldest = CTime::GetCurrentTime().GetTime() - 7 * 24 * 60 * 60;
    for (const char* pattern : {"Log\\*", "User\\Data\\AlertHist*", "MsgRec\\MSGREC*", "CommLog\\*"}) {
        for (const FileInfo& file : ListFiles(pattern))
            if (!file.isFolder && file.changed.GetTime() < oldest) DeleteFile(GetFolderOf(pattern) + "\\" + file.name);
    }
    DeleteUnfinishedFiles();
}

// Whoever shows or tests the program may choose the hour of the house market.
void SetHouseClock()
{
    const CIniFile file("ky.ini");
    const CTime time = ReadServerTime(file.GetString("Demo", "Time"));
    if (time == CTime()) return;
    house::SetClock({time.GetDate(), time.GetSecondOfDay() * 1000}, std::max(file.GetInt("Demo", "Speed", 1), 0));
}

CString GetScreen(const std::function<CString(const char*)>& getVariable)
{
    const CString display = getVariable("DISPLAY");
    return display.empty() ? getVariable("WAYLAND_DISPLAY") : display;
}

CString GetOwnScreen()
{
    return GetScreen([](const char* name) {
        const char* const value = std::getenv(name);
        return value ? CString(value) : CString();
    });
}

// Empty when none runs that answers.
CString GetScreenOfRunning(const CString& id)
{
    return GetScreen([&id](const char* name) { return GetInstanceVariable(id, name); });
}

void SetBrokerage(const std::shared_ptr<house::LocalBrokerage>& brokerage)
{
    LmSetLocalServer(brokerage);
    LmSetMessageSource(brokerage);
    NelmSetService(brokerage);
}
} // namespace

CkyApp::CkyApp() = default;
CkyApp::~CkyApp() = default;

bool CkyApp::InitInstance()
{
    GetAppSettings().Load();
    SetAppRegistryKey();
    if (!LoadLanguage()) return false;
    SetIcon(CBitmap(icon::Application));
    InstallCrashReport(kLogFolder, "ky");
    InitLog();
    const CTimeCostLog cost("InitInstance");
    kyRCFileInit(region_);
    if (!IsFirstInstance()) return false;
    isDone_ = ProcessCmdLine(arguments_);
    if (isDone_) return false;
    WriteAppList();
    CleanFolder();
    GetLoginInfo().Load(GetUserSettings("Settings"));
    GetSysParam().LoadFromFolder(GetUserDataFolder());
    GetRecentSymbols().Load();
    if (!StartServices()) {
        splash_.reset();
        kyShowErrMessage(nullptr);
        return false;
    }
    if (!HandleZTLCmd(*frameManager_, arguments_)) KYSCall(ProgramEvent::StartLogin);
    return true;
}

// Whatever has begun ends here, however far the start came.
int CkyApp::ExitInstance()
{
    instance_.StopListening();
    const bool wasRunning = frameManager_ != nullptr;
    if (services_) services_->Term();
    frameManager_.reset();
    services_.reset();
    RvSetFeed({});
    SetBrokerage({});
    web_.reset();
    market_.reset();
    splash_.reset();
    if (wasRunning) {
        GetRecentSymbols().Save();
        MainLog.Info("The program has ended");
    }
    RunInstallImage();
    KYLogFini();
    termination_.reset(); // before, a further signal would cut short what is being stored
    const int result = CWinApp::ExitInstance();
    return isDone_ ? 0 : result;
}

// What waits for the disk is written by a thread that serves no windows.
void CkyApp::OnDisplayGone()
{
    std::thread([] {
        MainLog.Error("The display is gone");
        WriteWaitingFiles();
    }).join();
    std::_Exit(EXIT_FAILURE);
}

// No text and no window can be had before this, so the reason of a failure goes to the terminal.
bool CkyApp::LoadLanguage()
{
    CString reason;
    region_ = LoadLanguageLibrary(GetAppSettings().language, &reason);
    if (!region_.empty()) return true;
    std::fprintf(stderr,
                 "The program cannot start: no language library can be used (%s). Install the program again.\n",
                 reason.c_str());
    return false;
}

void CkyApp::InitLog() const
{
    const CAppSettings& settings = GetAppSettings();
    KYLogInit({.folder = kLogFolder, .levels = settings.logLevels, .days = settings.logPeriod});
    MainLog.Info("%s %s starts on %s", kEdition.application, kEdition.version, GetSystemName());
    MainLog.Info("CPU: %s", GetProcessorName());
    LogMemoryStatus();
    MainLog.Info("Monitor Count: %d", GetMonitors().size());
    for (const NetworkAdapter& adapter : GetNetworkAdapters())
        MainLog.Info("MACAddr & IP Info: %s: %s", adapter.address, adapter.ipAddress);
}

// A later start only tells the running program to open one more main window, or what else it was started for.
bool CkyApp::IsFirstInstance()
{
    const CString id(kEdition.id);
    if (instance_.Acquire(id)) return true;
    MainLog.Info("The program runs already");
    if (arguments_.empty() && TakeOver(id)) return true;
    if (isDone_) return false;
    const bool isText = arguments_.size() == 2 && CompareNoCase(arguments_.front(), kTellOption) == 0;
    isDone_ = TellInstance(id, isText ? arguments_.back() : CString(kShellCommand) + Join(arguments_, "\n"));
    if (!isDone_ && !isText) ShowMessage(nullptr, text::DoesNotAnswer, MB_ICONEXCLAMATION);
    return false;
}

// In another session of the same machine he sees nothing of what the running program would open.
bool CkyApp::TakeOver(const CString& id)
{
    constexpr int kPatience = 60'000;
    const CString there = GetScreenOfRunning(id);
    if (there.empty() || there == GetOwnScreen()) return false;
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2;
    const bool goesOnHere = ShowMessage(nullptr, Format(text::RunsElsewhere, there), kQuestion) == DialogResult::Yes;
    // Where the answer comes late, another start may have brought it here meanwhile.
    const CString now = GetScreenOfRunning(id);
    if (goesOnHere && !now.empty() && now != there) return TakeOver(id);
    isDone_ = true;
    CSingleInstance heir; // of several starts that he has answered so, one goes on
    if (!goesOnHere || !heir.Bind(id + "-heir")) return false;
    splash_ = CSplashWnd::Show(CSplashWnd::Occasion::Start);
    TellInstance(id, CString(kEndCommand));
    for (const std::int64_t latest = GetTickCount() + kPatience; !instance_.Bind(id); CEvent().Wait(100)) {
        if (GetTickCount() < latest) continue;
        splash_.reset();
        ShowMessage(nullptr, Format(text::StillRunsElsewhere, there), MB_ICONEXCLAMATION);
        return false;
    }
    isDone_ = false;
    return true;
}

bool CkyApp::StartServices()
{
    const GuestAccount guest{house::kGuestAccount, house::kGuestPassword};
    SetHouseClock();
    market_ = std::make_unique<house::Market>();
    RvSetFeed(house::MakeFeed(*market_));
    const auto brokerage = house::MakeLocalBrokerage(*market_);
    SetBrokerage(brokerage);
    const auto breakLine = [market = market_.get()](int milliseconds) { market->BreakLine(milliseconds); };
    const auto obey = [brokerage](const CString& word, const CString& rest) {
        if (word != "tables") return brokerage->Obey(word, rest);
        house::SlowNextTables(ToInt(rest) * 1'000);
        return true;
    };
    web_ = std::make_unique<house::WebServer>(*market_, brokerage);
    const auto getWebHost = [web = web_.get()] { return web->GetHost(); };
    TrustMaker(house::GetMakerCertificate);
    services_ = std::make_unique<CKywMgr>(house::MakeDirectory(breakLine, obey, getWebHost), guest);
    frameManager_ = std::make_unique<CFrameMgr>();
    if (!splash_) splash_ = CSplashWnd::Show(CSplashWnd::Occasion::Start);
    if (!services_->InitPre() || !frameManager_->Init()) return false;
    const HWND manager = frameManager_->GetSafeHwnd();
    instance_.Listen([this, manager](const CString& text) {
        if (text == kEndCommand) return PostMessage(manager, WM_ENDSESSION());
        if (!text.starts_with(kShellCommand)) return PostMessage(manager, WM_COPYDATA(text));
        if (text == kShellCommand && GetTickCount() < endOfStart_) return;
        PostMessage(manager, WM_STARTEDAGAIN(Split(text.substr(kShellCommand.size()), "\n")));
    });
    termination_ = std::make_unique<CTerminationWatch>([manager] { PostMessage(manager, WM_ENDSESSION()); });
    splash_.reset();
    frameManager_->RequestPage(arguments_);
    if (!frameManager_->CreateMainFrames()) return false;
    endOfStart_ = GetTickCount() + kDoubleClick;
    return true;
}
