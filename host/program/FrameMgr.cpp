/*
 * Holds the program together: main windows, login, tray icon, services and the parts that others
 * have registered. Commands bound in the constructor act on the active main window or the login
 * service, while connection states and several messages are passed on to the trading window, and
 * states also to the parts. Init creates this window first, because icon, services and trading
 * window need it as their owner. At the end RemoveMainFrame posts WM_CLOSE once no main window is
 * left, OnClose destroys this window, and OnDestroy ends parts, trading window and services in
 * that order.
 */
#include "program/FrameMgr.h"

#include "KYLog/KYLog.h"
#include "KYLog/TimeCost.h"
#include "KYSProxy/KYSProxy.h"
#include "base/AppSettings.h"
#include "base/LoginInfo.h"
#include "base/LoginValues.h"
#include "base/UserFolders.h"
#include "browser/WebEngine.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/Process.h"
#include "core/WaitingFiles.h"
#include "edition/Edition.h"
#include "frame/MainFrame.h"
#include "kyCommon/ErrorState.h"
#include "kyTrade/TradeMessages.h"
#include "menus/UsableMenu.h"
#include "preferences/NetSettingDlg.h"
#include "program/Browser.h"
#include "program/ChangePwdDlg.h"
#include "program/Customer.h"
#include "program/LoginDlg.h"
#include "program/MiniMode.h"
#include "program/MsgBoardDlg.h"
#include "program/PageLauncher.h"
#include "program/RefreshAllWorker.h"
#include "program/SplashWnd.h"
#include "program/TradingWnd.h"
#include "program/WebSession.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Notices.h"
#include "resources/menus/Frame.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Login.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Program.h"
#include "services/KywMgr.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"
#include "ui/Popup.h"
#include "ui/Screen.h"
#include "ui/Seen.h"
#include "ui/Topmost.h"
#include "ui/WinApp.h"

namespace
{
// Set at the start of the constructor and cleared as the last step of the destructor. Outside that
// span GetFrameMgr gives null, so code that may run early or late has to check.
CFrameMgr* frameManager = nullptr;

// Of main windows when the program ended; 0 is the usual number.
constexpr const char* kLastCount = "LastMonitorOpened";
constexpr const char* kLastIndices = "LastWindows"; // which they were
constexpr int kSecond = 1'000;

constexpr int kForEachMonitor = 2;
int GetUsualFrames() { return static_cast<int>(GetMonitors().size()) + GetAppSettings().extraFrames; }
// With two monitors and one extra window set, 3 are usual and 6 the most.
int GetMostFrames() { return kForEachMonitor * GetUsualFrames(); }

// A brokerage that wants its customers' logs installs it beside this program.
CString GetLogSender() { return GetProgramFolder() + "/SendLog"; }

CString GetHelpAddress() { return GetLoginValue(LoginValue::Help, CString(kEdition.id)); }

// The innermost one of those that are open above a window.
CWnd* FindDialogAbove(const CWnd& window)
{
    for (CWnd* const owned : window.GetChildren()) {
        if (!dynamic_cast<CDialog*>(owned) || owned->GetTopLevel() != owned || !owned->IsWindowVisible()) continue;
        // A disabled dialog is held by another one above it, so the search goes on inside it. If
        // nothing usable turns up there, the next owned window is tried.
        if (CWnd* const found = owned->IsWindowEnabled() ? owned : FindDialogAbove(*owned)) return found;
    }
    return nullptr;
}

// Over the main window that it is about: he would take it for a question on the one that it covers.
void ShowWaiting(CWnd& dialog)
{
    if (CMainFrame* const frame = GetOwnerFrame(dialog)) BringForward(*frame);
    BringForward(dialog);
}

// It has told him that he was logged out, and how he comes back.
void CloseLoginNotice()
{
    // A copy is walked, so that destroying a popup cannot disturb the loop.
    for (CPopup* const popup : std::vector(CPopup::GetShown()))
        if (std::ranges::count(popup->GetItems(), cmd::LoginFromNotice.value, &PopupItem::id) > 0)
            popup->DestroyWindow();
}
} // namespace

CFrameMgr* GetFrameMgr() { return frameManager; }
CString DescribeLosses() { return SendMessage(frameManager->GetTradingWnd(), WM_TRADINGLOSSES()); }

bool ConfirmLeaving(CWnd* owner, const CString& question, unsigned kind, const LossTeller& describe)
{
    // The losses can change while the question stands, so they are described again after a Yes. It
    // holds if the new text is contained in the one he was shown: told of A and B, he need not be
    // asked again when B alone is left, but a C that was added brings the question back. An empty
    // text is contained in any other.
    for (CString told = describe();;) {
        // With something to lose, the second button is the default, so that a hasty Enter does not
        // give it up.
        const unsigned usual = told.empty() ? 0 : MB_DEFBUTTON2;
        if (ShowMessage(owner, told + question, kind | usual) != DialogResult::Yes) return false;
        const CString now = describe();
        if (told.find(now) != CString::npos) return true;
        told = now;
    }
}

bool ConfirmLosses(CWnd* owner, const CString& question, const LossTeller& describe)
{
    return describe().empty() || ConfirmLeaving(owner, question, MB_YESNO | MB_ICONQUESTION, describe);
}

std::vector<ProgramPartMaker>& GetProgramPartMakers()
{
    // Inside the function, so the list exists at its first use, even from the initialisation of a
    // global in another file. A maker has to be added before the frame manager is constructed,
    // since the constructor goes through the list once.
    static std::vector<ProgramPartMaker> makers;
    return makers;
}

CFrameMgr::CFrameMgr()
{
    // Comes first, so that GetFrameMgr already answers while the web pages are set up and the
    // parts are made.
    frameManager = this;
    SetUpWebPages();
    On(cmd::Login, [this] { Login(); }).When(&CFrameMgr::IsLoggedOut);
    On(cmd::Logout, &CFrameMgr::Logout).When(&CFrameMgr::IsLoggedIn);
    On(cmd::ChangeLoginPassword, &CFrameMgr::ChangePassword).When(&CFrameMgr::MayChangePassword);
    On(cmd::ManageSymbolLists, [this] { PassToMainFrame(cmd::EditSymbolLists); }).When(&CFrameMgr::IsLoggedIn);
    On(cmd::ManageTitleLists, [this] { PassToMainFrame(cmd::EditTitleLists); }).When(&CFrameMgr::IsLoggedIn);
    On(cmd::MessageBoard, [] { ShowMessageBoard(); }).When(&CFrameMgr::IsLoggedIn);
    On(cmd::QuoteLog, &CFrameMgr::ShowQuoteLog);
    On(cmd::ReportLog, &CFrameMgr::ShowReportLog);
    On(cmd::NetworkSettings, &CFrameMgr::SetUpNetwork);
    On(cmd::ShowPopup, &CFrameMgr::ToggleNotices).Checked(&CFrameMgr::ShowsNotices);
    On(cmd::Exit, &CFrameMgr::Exit);
    On(cmd::Help, &CFrameMgr::OpenHelp);
    // Looked for once: without the sender at the start, the command stays unbound until the
    // program is started again.
    if (FileExists(GetLogSender())) On(cmd::UploadLogs, &CFrameMgr::UploadLogs).When(&CFrameMgr::IsLoggedIn);
    On(WM_BROWSERFAILED, &CFrameMgr::OnBrowserFailed);
    On(WM_ANOTHERCUSTOMER, &CFrameMgr::CloseNotices);
    On(WM_TRAYICON, &CFrameMgr::OnTrayIcon);
    On(WM_INITCOMMANDSPOPUP, &CFrameMgr::OnInitPopup);
    On(WM_POPUPNOTIFY, &CFrameMgr::OnPopupNotify);
    On(WM_ORDERRESULTS, &CFrameMgr::OnOrderResults);
    On(WM_NEWPASSWORD, &CFrameMgr::OnNewPassword);
    On(WM_STARTEDAGAIN, &CFrameMgr::OnStartedAgain);
    On(WM_COPYDATA, &CFrameMgr::OnCopyData);
    for (const ProgramPartMaker make : GetProgramPartMakers())
        parts_.push_back(make(*this));
}

CFrameMgr::~CFrameMgr()
{
    // The loop relies on each destroyed window leaving mainFrames_ through RemoveMainFrame;
    // otherwise it would not end.
    while (!mainFrames_.empty())
        mainFrames_.back()->DestroyWindow();
    DestroyWindow();
    if (!WriteWaitingFiles()) MainLog.Error("What the disk has refused is lost with the end of the program");
    frameManager = nullptr;
}

bool CFrameMgr::Init()
{
    const CTimeCostLog cost("CFrameMgr::Init");
    if (!Create({})) return false;
    watch_.Start();
    icon_.Create(*this);
    clock_.Start(kSecond);
    LogEverywhere(text::SystemStart);
    // The services come before the parts, which may use them as soon as they hear of the start. If
    // this fails, the parts are not told of a start.
    if (!GetServices()->InitPos(*this)) return false;
    for (const auto& part : parts_)
        part->OnProgramStart();
    // Made by the name of its class. When no such object comes, Init still succeeds and the
    // program runs without a trading window, which is why its users check for it.
    trading_ = CreateObject<CWnd>("CMgrLm2");
    return !trading_ || trading_->Create({.parent = this, .style = WS_CHILD});
}

std::vector<CCmdTarget*> CFrameMgr::GetSubTargets()
{
    std::vector<CCmdTarget*> targets;
    if (GetTradingWnd()) targets.push_back(trading_.get());
    targets.push_back(&GetServices()->GetMgrAlert());
    for (const auto& part : parts_)
        targets.push_back(part.get());
    return targets;
}

bool CFrameMgr::WindowProc(const Msg& msg)
{
    bool isKnown = CWnd::WindowProc(msg);
    // Each part gets the message, even if the window or an earlier part has handled it. The handle
    // is checked anew each time, because a message can destroy this window; the remaining parts
    // are then passed over.
    for (const auto& part : parts_)
        if (GetSafeHwnd() && part->Handle(msg)) isKnown = true;
    return isKnown;
}

bool CFrameMgr::PreTranslateMessage(const Msg& msg)
{
    // Unlike in WindowProc, the first part that takes the message keeps it from the others.
    return std::ranges::any_of(parts_, [&msg](const auto& part) { return part->PreTranslateMessage(msg); });
}

void CFrameMgr::OnInitPopup(CMenu& menu, CommandId opener)
{
    SendMessage(GetTradingWnd(), WM_INITCOMMANDSPOPUP(menu, opener));
}

void CFrameMgr::OnOrderResults(const OrderResults& results) { SendMessage(GetTradingWnd(), WM_ORDERRESULTS(results)); }

void CFrameMgr::OnNewPassword(const CString& old) { SendMessage(GetTradingWnd(), WM_NEWPASSWORD(old)); }

bool CFrameMgr::CreateMainFrames()
{
    const CTimeCostLog cost("CFrameMgr::CreateMainFrames");
    const CSettingsKey settings = GetUserSettings("Settings");
    const int last = settings.GetInt(kLastCount);
    // A stored count is cut to what the monitors allow now: 5 stored, but one monitor and no extra
    // windows, gives 2. Zero or less stands for the usual number.
    const int count = last > 0 ? std::min(last, GetMostFrames()) : GetUsualFrames();
    if (count == 0) kySetErrCode(text::StartFailed);
    // All stored indices are gathered first as waiting, a negative one as 0. OpenMainFrame takes
    // out what it opens. With 0, 1 and 2 stored and room for two, 2 stays behind, and
    // StoreOpenFrames writes it back for a day with more monitors.
    for (const CString& text : Split(settings.GetText(kLastIndices), " "))
        if (const int index = std::max(ToInt(text), 0); !IsOpen(index)) withoutRoom_.push_back(index);
    while (GetMainFrameCount() < count) {
        const int index = withoutRoom_.empty() ? GetFreeIndex() : withoutRoom_.front();
        if (!OpenMainFrame(index)) return false;
    }
    return count > 0;
}

bool CFrameMgr::CreateMainFrame()
{
    // A window opened now would escape the closing, for which the list has already been stored.
    if (isClosingAll_) return false;
    if (GetMainFrameCount() >= GetMostFrames()) {
        const CString name(text::ApplicationTitle);
        ShowMessage(GetActiveFrame(), Format(text::TooManyPrograms, kForEachMonitor, name), MB_ICONEXCLAMATION);
        return false;
    }
    return OpenMainFrame(GetFreeIndex());
}

bool CFrameMgr::IsOpen(int index) const
{
    return std::ranges::count(mainFrames_, index, &CMainFrame::GetMonitorIndex) > 0;
}

int CFrameMgr::GetFreeIndex() const
{
    // The lowest index not in use: with 0 and 2 open it is 1.
    int index = 0;
    while (IsOpen(index))
        ++index;
    return index;
}

bool CFrameMgr::OpenMainFrame(int index)
{
    auto frame = std::make_unique<CMainFrame>(*this, index);
    // A window that cannot be set up goes with its pointer here and has not entered the list.
    if (!frame->SetupAndShow(ChooseMonitor(frame->GetLastMonitorRect()))) return false;
    // The window now owns the object and the list holds a bare pointer, valid until
    // RemoveMainFrame takes it out.
    mainFrames_.push_back(&GiveToWindow(std::move(frame)));
    lastActive_ = mainFrames_.back()->GetSafeHwnd(); // it lies in front already, but hears of it only later
    std::erase(withoutRoom_, index);
    SendMessage(GetTradingWnd(), WM_NEWMAINFRAME());
    MainLog.Info("Main windows: %d", GetMainFrameCount());
    return true;
}

// The work area of one with the fewest main windows; among those the preferred one, or else the first.
CRect CFrameMgr::ChooseMonitor(std::optional<CRect> preferred) const
{
    const auto getRank = [&](const Monitor& monitor) {
        const auto isOnIt = [&](const CMainFrame* frame) {
            return MonitorFromRect(frame->GetWindowRect()).rect == monitor.rect;
        };
        // Pairs compare by the count first, and false comes before true. So an empty monitor wins
        // over the preferred one with a window on it, and the preference decides between equal
        // counts. Without a preference all second values are true and the first monitor wins.
        return std::pair(std::ranges::count_if(mainFrames_, isOnIt), monitor.workArea != preferred);
    };
    return std::ranges::min(GetMonitors(), {}, getRank).workArea;
}

CMainFrame* CFrameMgr::GetMainFrame(int index) const
{
    return index >= 0 && index < GetMainFrameCount() ? mainFrames_[index] : nullptr;
}

// To one that waits for his answer he comes through its dialog, and it does not hear of that.
CMainFrame* CFrameMgr::GetActiveFrame() const
{
    CWnd* last = FromHandle(lastActive_);
    // A dialog counts in place of the window last noted if he came to it later. Dialogs without a
    // main window as owner cannot tell which one he is at.
    for (CDialog* const dialog : GetOpenDialogs())
        if (GetOwnerFrame(*dialog) && (!last || GetArrival(*dialog) > GetArrival(*last))) last = dialog;
    // The active window goes first, then the last one. Both are checked against the list, as the
    // owner may be no main window of ours or one already removed. Failing both, the first main
    // window is taken, or null if there is none.
    for (CWnd* const window : {GetActiveWindow(), last}) {
        CMainFrame* const frame = window ? GetOwnerFrame(*window) : nullptr;
        if (frame && std::ranges::count(mainFrames_, frame) > 0) return frame;
    }
    return GetMainFrame(0);
}

// Those that the mini modes are just putting away come to the front one after the other.
void CFrameMgr::OnFrameActivated(CMainFrame& frame)
{
    if (frame.IsWindowVisible()) lastActive_ = frame.GetSafeHwnd();
}

void CFrameMgr::RemoveMainFrame(CMainFrame& frame)
{
    // Taken out before the parts are told, so that what they ask about the main windows no longer
    // includes it.
    std::erase(mainFrames_, &frame);
    for (const auto& part : parts_)
        part->OnFrameRemoved(frame);
    // Posted, not sent, so that the removal of this window is finished before the program starts
    // to end.
    if (mainFrames_.empty()) PostMessage(GetSafeHwnd(), WM_CLOSE());
}

void CFrameMgr::Exit()
{
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2 | MB_TOPMOST;
    if (ShowWaitingDialog()) return;
    const TextId question = mainFrames_.empty() ? text::ConfirmClose : text::CompanionsRun;
    if (!ConfirmLeaving(GetActiveFrame(), question, kQuestion)) return;
    // A refusal while saving stops the exit with all windows still open.
    if (SaveAllModified()) CloseAllMainFrames();
}

// While one window asks, others may close.
bool CFrameMgr::SaveAllModified()
{
    // The guarded pointers turn null when their window closes during a question, and such a window
    // counts as saved. The first refusal ends the round.
    const std::vector<WndPtr<CMainFrame>> frames(mainFrames_.begin(), mainFrames_.end());
    if (!std::ranges::all_of(frames, [](const auto& frame) { return !frame || frame->SaveAllModified(); }))
        return false;
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2;
    // Files still waiting for the disk get one more try. He is asked only if that fails, and No
    // keeps the program open.
    return WriteWaitingFiles() || ShowMessage(GetActiveFrame(), text::ConfirmLoss, kQuestion) == DialogResult::Yes;
}

void CFrameMgr::StoreOpenFrames()
{
    std::vector<CString> indices;
    for (const CMainFrame* const frame : mainFrames_) {
        frame->SavePlace();
        indices.push_back(std::to_string(frame->GetMonitorIndex()));
    }
    CSettingsKey settings = GetUserSettings("Settings");
    // The old count is read before it is overwritten below. Windows that found no room make the
    // number unusual, unless the usual one was stored last time.
    const bool wasUsual = withoutRoom_.empty() || settings.GetInt(kLastCount) == 0;
    const bool isUsual = wasUsual && GetMainFrameCount() == GetUsualFrames();
    for (const int index : withoutRoom_)
        indices.push_back(std::to_string(index));
    // Zero lets the number follow the monitors at the next start. Otherwise the waiting windows
    // count too: two open and one without room are stored as 3.
    settings.Set(kLastCount, isUsual ? 0 : static_cast<int>(indices.size()));
    settings.Set(kLastIndices, Join(indices, " "));
}

// The first window goes last, after whatever is running now.
void CFrameMgr::CloseAllMainFrames()
{
    // A second call, as from a repeated command, would store a list that is already shrinking.
    if (std::exchange(isClosingAll_, true)) return;
    // Must run before the first window is destroyed, as it reads places and indices from the open
    // ones.
    StoreOpenFrames();
    while (GetMainFrameCount() > 1)
        mainFrames_.back()->DestroyWindow();
    // With no main window left, the message goes to the manager itself, which ends the program in
    // OnClose.
    const HWND last = mainFrames_.empty() ? GetSafeHwnd() : mainFrames_.front()->GetSafeHwnd();
    PostMessage(last, WM_CLOSE());
}

// The end of the program, once the last main window is gone. A dialog that still waits for the user must end first.
void CFrameMgr::OnClose()
{
    icon_.Hide();
    for (CDialog* const dialog : dialogs_)
        dialog->EndDialog(DialogResult::Cancel);
    exitSplash_ = CSplashWnd::Show(CSplashWnd::Occasion::Exit);
    DestroyWindow();
    PostQuitMessage(0);
}

void CFrameMgr::OnDestroy()
{
    const CTimeCostLog cost("CFrameMgr::OnDestroy");
    // The parts end first, while the trading window and the services still stand for them. The
    // services go after the windows that use them.
    for (const auto& part : parts_)
        part->OnProgramEnd();
    if (trading_) trading_->DestroyWindow();
    notices_.CloseAll();
    GetServices()->Term();
    LogEverywhere(text::SystemEnd);
}

// Those that he has answered may still lie beneath others, out of sight.
std::vector<CDialog*> CFrameMgr::GetUnanswered() const
{
    std::vector<CDialog*> dialogs = GetOpenDialogs();
    // Keeps the order of GetOpenDialogs; the callers take the last one as the one in front.
    std::erase_if(dialogs, [this](CDialog* dialog) { return std::ranges::count(dialogs_, dialog) == 0; });
    return dialogs;
}

DialogResult CFrameMgr::DoModalDialog(CDialog& dialog)
{
    const std::vector<CDialog*> waiting = GetUnanswered();
    for (CDialog* const open : waiting) {
        // One dialog of a class at a time. A second request brings the waiting one forward and
        // returns Cancel, so the caller acts as if its own had been dismissed.
        if (typeid(*open) != typeid(dialog)) continue;
        ShowWaiting(*open);
        return DialogResult::Cancel;
    }
    // Held back for the time of the new dialog. One that is disabled already is left alone, since
    // enabling it afterwards would free it from whoever holds it. The guarded pointer covers its
    // closing before DoModal returns.
    const WndPtr<CDialog> beneath(waiting.empty() || !waiting.back()->IsWindowEnabled() ? nullptr : waiting.back());
    if (beneath) beneath->EnableWindow(false);
    dialogs_.push_back(&dialog);
    const DialogResult result = dialog.DoModal();
    std::erase(dialogs_, &dialog);
    if (beneath) {
        beneath->EnableWindow(true);
        beneath->SetForegroundWindow();
    }
    return result;
}

bool CFrameMgr::ShowWaitingDialog() const
{
    const std::vector<CDialog*> dialogs = GetUnanswered();
    CWnd* waiting = dialogs.empty() ? nullptr : dialogs.back();
    for (CMainFrame* const frame : mainFrames_) {
        // A disabled main window has a question before it that need not have come through
        // DoModalDialog. The dialog above it is preferred, then the window itself, and either
        // replaces the unanswered one found before.
        if (frame->IsWindowEnabled()) continue;
        CWnd* const dialog = FindDialogAbove(*frame);
        waiting = dialog ? dialog : frame;
    }
    if (waiting) ShowWaiting(*waiting);
    return waiting != nullptr;
}

// Only the login knows whether there is a help page.
CommandFace CFrameMgr::GetCommandFace(CommandId id)
{
    return id.value == cmd::Help.value && GetHelpAddress().empty() ? CommandFace() : CWnd::GetCommandFace(id);
}

void CFrameMgr::UploadLogs()
{
    if (ShowMessage(GetActiveFrame(), text::LogsForBroker, MB_OKCANCEL | MB_ICONINFORMATION) != DialogResult::Ok)
        return;
    if (!StartProgram(GetLogSender(), {"/UserID=" + GetLoginInfo().userName}))
        ShowMessage(GetActiveFrame(), text::LogSenderFailed, MB_ICONEXCLAMATION);
}

void CFrameMgr::OnBrowserFailed() { ShowMessage(GetActiveFrame(), text::BrowserFailed, MB_ICONEXCLAMATION); }

// A page of the server to which the program has logged in is shown as all others of it are.
void CFrameMgr::OpenHelp()
{
    const CString address = GetHelpAddress();
    CMainFrame* const frame = GetActiveFrame();
    // An address with this mark needs a main window to open it; without one it goes to the browser
    // like the rest.
    if (frame && Find(address, "[Kyro.") >= 0) frame->OpenLink(address);
    else OpenUrlInBrowser(address);
}

void CFrameMgr::ShowConnectionState()
{
    for (CMainFrame* const frame : mainFrames_)
        frame->ShowConnectionState();
}

void CFrameMgr::SetConnectionState(ConnectState state)
{
    // Stored before anyone is told, so that a window or part that asks in return gets the new
    // state.
    connectionState_ = state;
    MainLog.Info("Connection: %s", GetConnectionStateText(state));
    icon_.ShowState(state);
    if (state == ConnectState::LoggedOut) ForgetWebSession();
    if (state == ConnectState::LoggedIn) CloseLoginNotice();
    // The menus are read before the main windows, the trading window and the parts hear of the
    // login. A failure is logged and the login goes on.
    if (state == ConnectState::LoggedIn && !menuConfig_.Load()) MainLog.Error("The menus cannot be read");
    // The states in between go to the main log alone, not to the two connection logs.
    if (state == ConnectState::LoggedOut || state == ConnectState::LoggedIn)
        LogEverywhere(GetConnectionStateText(state));
    ShowConnectionState();
    SendMessage(GetTradingWnd(), WM_CONNECTIONSTATE(state));
    for (const auto& part : parts_)
        part->OnConnectionState(state);
}

// A plain start opens one more window.
void CFrameMgr::OnStartedAgain(std::vector<CString> arguments)
{
    // Kept before any window opens, so that the request is there when a page launcher takes it.
    RequestPage(arguments);
    FindPart<CMiniMode>()->SetMiniModeState(MiniState::Normal);
    if (arguments.empty()) {
        CreateMainFrame();
        // Relies on the order of ConnectState: whatever comes before LoggedIn counts as not yet
        // logged in.
        if (connectionState_ < ConnectState::LoggedIn) ShowWaitingDialog(); // the login, which it would hide
    } else if (CMainFrame* const frame = GetActiveFrame()) {
        BringForward(*frame);
        frame->GetPageLauncher().TakeRequest();
    }
}

// A symbol is taken as if he had entered it, also where a page keeps what he types to itself.
void CFrameMgr::OnCopyData(CString text)
{
    // Commands for the web session are taken out first, so they cannot end up as a symbol. Blank
    // text is dropped.
    if (HandleWebSessionCommand(*this, text) || Trim(text).empty()) return;
    CMainFrame* const frame = GetActiveFrame();
    if (frame && frame->IsLoggedIn() && !ShowWaitingDialog()) frame->GetSymbolInput().ProcessSymbolInput(text);
}

void CFrameMgr::RequestPage(const std::vector<CString>& arguments)
{
    // Arguments that name no page leave an earlier request in place.
    if (const std::optional<PageLaunch> launch = ReadPageLaunch(arguments)) pageLaunch_ = launch;
}

// A sink may end in its own tick, and others with it.
void CFrameMgr::OnSecond()
{
    GetServices()->GetMgrKys().CheckEndOfLogin();
    for (ITickSink* const sink : std::vector(sinks_)) {
        try {
            // The copy can still hold a sink that an earlier one has removed, so each is looked up
            // in the live list before the call. An exception costs that sink this tick, and the
            // others still get theirs.
            if (std::ranges::count(sinks_, sink) > 0) sink->OnTick();
        } catch (const std::exception& fault) {
            MainLog.Error("A tick was given up: %s", fault.what());
        }
    }
}

void CFrameMgr::Tell(const Notice& notice)
{
    // A server message is also kept on the message board; all kinds go on to the notices.
    if (const auto* const message = std::get_if<ServerMessage>(&notice)) AddToMessageBoard(*message);
    std::visit([this](const auto& each) { notices_.Show(each); }, notice);
}

CWnd* CFrameMgr::GetMainWindow() const { return GetActiveFrame(); }

bool CFrameMgr::AwaitTables()
{
    return CRefreshAllWorker::Begin(GetActiveFrame(), GetServices()->GetMgrKys()) != nullptr;
}

bool CFrameMgr::Login()
{
    CMgrKys& service = GetServices()->GetMgrKys();
    // While a login is under way or done, the call returns false without a dialog.
    if (service.GetState() != ConnectState::LoggedOut) return false;
    auto [account, password] = service.GetKnownAccount();
    CLoginDlg dialog(service, GetActiveFrame(), std::move(account), std::move(password));
    return DoModalDialog(dialog) == DialogResult::Ok;
}

// The question holds back only the window that it stands before; another one may ask for the same.
void CFrameMgr::Logout()
{
    if (!ShowWaitingDialog()) EndLogin();
}

void CFrameMgr::EndLogin()
{
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2 | MB_TOPMOST;
    // Without a standing login there is nothing to confirm, and Logout is called at once.
    if (!KYSIsLogin() || ConfirmLeaving(GetActiveFrame(), text::ConfirmLogout, kQuestion))
        GetServices()->GetMgrKys().Logout();
}

void CFrameMgr::AddCommLog(Connection connection, const CString& text)
{
    (connection == Connection::Quotes ? quoteLog_ : reportLog_).Add(text);
}

void CFrameMgr::LogEverywhere(const CString& text)
{
    quoteLog_.Add(text);
    reportLog_.Add(text);
}

void CFrameMgr::SetUpNetwork()
{
    CNetSettingDlg dialog(GetActiveFrame(), GetLoginInfo().proxy);
    if (DoModalDialog(dialog) != DialogResult::Ok) return;
    // Cancel leaves the old settings untouched. The new ones are saved at once, though the message
    // says that they count from the next login.
    GetLoginInfo().proxy = dialog.GetSettings();
    GetLoginInfo().proxy.Save(GetUserSettings("Settings"));
    ShowMessage(GetActiveFrame(), text::NetworkFromNextLogin, MB_ICONINFORMATION);
}

void CFrameMgr::PassToMainFrame(CommandId command)
{
    if (CMainFrame* const frame = GetActiveFrame()) frame->ExecuteCommand(command);
}

void CFrameMgr::ChangePassword()
{
    const CLoginInfo& known = GetLoginInfo();
    // The login name serves as both id and name. The known password goes along because the dialog
    // checks the old one against it.
    CChangePwdDlg dialog(GetActiveFrame(), {known.userName, known.userName}, known.password);
    DoModalDialog(dialog);
}

bool CFrameMgr::MayChangePassword() const { return IsLoggedIn() && GetLoginInfo().autoLogin != AutoLogin::Fixed; }

// A dialog that waits for the user comes to the front in place of the menu.
void CFrameMgr::OnTrayIcon(int, TrayClick click)
{
    // A double click is passed over, and no menu opens while a dialog waits.
    if (click == TrayClick::Double || ShowWaitingDialog()) return;
    GetUsableMenu(menu::Tray, *this).TrackPopupMenu(GetCursorPos(), *this);
}

bool CFrameMgr::ShowsNotices() const { return GetLoginInfo().showNotices; }

void CFrameMgr::ToggleNotices()
{
    CLoginInfo& settings = GetLoginInfo();
    settings.showNotices = !settings.showNotices;
    settings.Save(GetUserSettings("Settings"));
}
