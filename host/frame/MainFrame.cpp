/*
 * Builds a main window out of its parts and passes commands, messages and keys between them. The
 * constructor makes the parts, guests last; OnCreate then creates the bars, the empty workspaces
 * and the login button, and SetupAndShow puts the window in its place. GetParts fixes the one
 * order in which parts are offered commands and messages. The state of the connection, asked from
 * the manager, decides which commands are there and what the title says.
 */
#include "frame/MainFrame.h"

#include "bars/InspectBar.h"
#include "bars/MainStatusBar.h"
#include "bars/NoticeBar.h"
#include "base/LoginInfo.h"
#include "edition/Edition.h"
#include "frame/AutoPlay.h"
#include "frame/FrameColors.h"
#include "frame/GuestMessages.h"
#include "frame/LinkOpener.h"
#include "frame/ScreenModes.h"
#include "frame/StartPages.h"
#include "frame/Workspaces.h"
#include "kyCommon/ErrorState.h"
#include "menus/MainMenus.h"
#include "menus/RecentPageList.h"
#include "menus/SymbolMenu.h"
#include "menus/UsableMenu.h"
#include "pages/Editing.h"
#include "pages/PageFileCommands.h"
#include "pages/View.h"
#include "panes/ToolMgr.h"
#include "panes/ToolWnd.h"
#include "preferences/SettingsCommands.h"
#include "printing/PreviewView.h"
#include "printing/ViewPrinting.h"
#include "program/FrameMgr.h"
#include "program/PageLauncher.h"
#include "program/ProgramCommands.h"
#include "resources/commands/Connection.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/menus/Bars.h"
#include "resources/menus/Frame.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Login.h"
#include "services/KywMgr.h"
#include "ui/Around.h"
#include "ui/ClickAside.h"

namespace
{
// He can log in, set up the network, close the window, and look at the pages that a logout has left.
bool IsAlwaysEnabledCommand(CommandId id)
{
    constexpr CommandId kCommands[] = {cmd::Login, cmd::NetworkSettings, cmd::CloseWindow, cmd::Refresh};
    constexpr CommandRange kRanges[] = {cmd::SwitchWorkspace, cmd::SelectWorkspaceTab};
    // Both ends belong to a range.
    const auto holds = [id](CommandRange range) { return id.value >= range.first && id.value <= range.last; };
    return std::ranges::count(kCommands, id.value, &CommandId::value) > 0 || std::ranges::any_of(kRanges, holds);
}

// LoggedIn falls under the default: a login alone brings no quotes yet.
TextId GetQuoteStateText(ConnectState state)
{
    switch (state) {
    case ConnectState::DataConnected: return text::Connected;
    case ConnectState::LoggingIn:
    case ConnectState::DataConnecting: return text::Connecting;
    default: return text::NotConnected;
    }
}
} // namespace

// Members are made in the order of their declaration in the header, not of this list. The parts
// get a frame that is still unfinished, without a window and, for most of them, without the parts
// declared later, so their constructors should do little more than keep the reference.
CMainFrame::CMainFrame(CFrameMgr& manager, int index)
    : manager_(manager), index_(index), settings_(GetSettingsOf({})), tools_(std::make_unique<CToolMgr>()),
      workspaces_(std::make_unique<CWorkspaces>(*this)), startPages_(std::make_unique<CStartPages>(*this)),
      links_(std::make_unique<CLinkOpener>(*this)), recentPages_(std::make_unique<CRecentPageList>(*this)),
      pageFiles_(std::make_unique<CPageFileCommands>(*this)), menus_(std::make_unique<CMainMenus>(*this)),
      symbolMenu_(std::make_unique<CSymbolMenu>(*this)), pageLauncher_(std::make_unique<CPageLauncher>(*this)),
      autoPlay_(std::make_unique<CAutoPlay>(*this)), screenModes_(std::make_unique<CScreenModes>(*this)),
      colors_(std::make_unique<CFrameColors>(*this)), settingsCommands_(std::make_unique<CSettingsCommands>(*this)),
      noticeBar_(std::make_unique<CNoticeBar>(*this)), programCommands_(std::make_unique<CProgramCommands>(*this)),
      status_(std::make_unique<CMainStatusBar>(manager)), inspectBar_(std::make_unique<CInspectBar>(*this))
{
    using Me = CMainFrame;
    On(cmd::ShowStatusBar, &Me::ToggleStatusBar).Checked(&Me::ShowsStatusBar);
    // Posted, so that the window is not closed while the command is still being carried out.
    On(cmd::CloseWindow, [this] { PostMessage(GetSafeHwnd(), WM_CLOSE()); });
    On(WM_CLICKED, &Me::OnClicked);
    HandleSession();
    // The frame's own parts are all there by now, so a guest may ask for them in its constructor.
    for (const FramePartMaker make : GetFramePartMakers())
        guestParts_.push_back(make(*this));
}

CMainFrame::~CMainFrame() = default;

// The order counts for commands, as the first part that carries one out ends the search; guests
// therefore come after the frame's own parts. tools_ and status_ are not in the list and get
// nothing this way. A new part of the frame must be entered here, or its handlers are never
// called.
std::vector<CCmdTarget*> CMainFrame::GetParts()
{
    std::vector<CCmdTarget*> parts{
        workspaces_.get(),
        startPages_.get(),
        links_.get(),
        recentPages_.get(),
        pageFiles_.get(),
        menus_.get(),
        symbolMenu_.get(),
        pageLauncher_.get(),
        autoPlay_.get(),
        screenModes_.get(),
        colors_.get(),
        settingsCommands_.get(),
        &toolBars_,
        &symbolInput_,
        noticeBar_.get(),
        programCommands_.get(),
        inspectBar_.get(),
    };
    for (const auto& part : guestParts_)
        parts.push_back(part.get());
    return parts;
}

std::vector<FramePartMaker>& GetFramePartMakers()
{
    // Local to the function, so that it exists when the first static FramePart record is
    // constructed, in whatever order the files are initialized.
    static std::vector<FramePartMaker> makers;
    return makers;
}

CMainFrame* GetOwnerFrame(CWnd& window) { return FindAround<CMainFrame>(&window); }

// Also while the program renews his login: what he types then is neither lost nor refused.
bool CMainFrame::IsLoggedIn() const
{
    const ConnectState state = manager_.GetConnectionState();
    // The comparison relies on the order of ConnectState: whatever comes from LoggedIn on counts
    // as logged in. hasSession_ tells a renewal from a first login, during which the answer is
    // still false.
    return state >= ConnectState::LoggedIn || (hasSession_ && state == ConnectState::LoggingIn);
}

CColorSet& CMainFrame::GetColorSet() { return colors_->GetColorSet(); }
int CMainFrame::GetActiveChildIndex() const { return workspaces_->GetActiveChildIndex(); }
CkyDoc* CMainFrame::GetActiveChildDocument() const { return workspaces_->GetActiveChildDocument(); }
CkyView* CMainFrame::GetActivePageView() const { return workspaces_->GetActivePageView(); }
bool CMainFrame::IsFullScreenNoToolbar() const { return screenModes_->GetScreenMode() == ScreenMode::FullAlone; }
void CMainFrame::HideInspectBar() { inspectBar_->Hide(); }
bool CMainFrame::OpenLink(const CString& key, OpenOptions options) { return links_->OpenLink(key, options); }

// Null both when no page is active and when the active page has no preview.
CKYPreviewView* CMainFrame::GetPrintPreview() const
{
    const CkyView* const view = GetActivePageView();
    return view ? view->GetPrinting().GetPreview() : nullptr;
}

void CMainFrame::CloseInspectors(HWND pane)
{
    // The broadcast reaches windows only; parts that are not windows hear of it through the second
    // message, which WindowProc hands on to them.
    SendMessageToDescendants(GetSafeHwnd(), WM_CHECKTOOL(pane));
    SendMessage(GetSafeHwnd(), WM_CHECKTOOL(pane)); // for its parts
    HideInspectBar();
}

// --- The window

bool CMainFrame::SetupAndShow(const CRect& workArea)
{
    if (!Create({.rect = workArea})) {
        kySetErrCode(text::MainWindowFailed);
        return false;
    }
    // Made smaller, it still has its title and borders on the screen.
    const CRect smaller = workArea.Inflate(-workArea.Width() / 20, -workArea.Height() / 20);
    const std::optional<CRect> last = GetLastPlace();
    // Without a last place the window starts maximized, and the smaller rectangle is what it goes
    // back to.
    SetWindowPlacement(last ? WINDOWPLACEMENT{.normal = *last} : WINDOWPLACEMENT{ShowState::Maximized, smaller});
    ShowConnectionState();
    ShowWindow(true);
    return true;
}

// It hears of changes before all that is in it.
bool CMainFrame::OnCreate()
{
    GetServices()->GetStocks().AddNotifyWnd(GetSafeHwnd());
    LoadAccelerators(keys::Standard);
    // Any step that fails makes the creation fail, and the later steps are not tried.
    if (!tools_->CreateTools(*this)) return false;
    if (!menus_->Create() || !toolBars_.Create() || !status_->Create(*this, kWorkspaceCount)) return false;
    AddBar(*status_, CControlBar::Side::Bottom);
    colors_->Load();
    const CString caption(text::Login);
    // The guests come last because OnFrameCreate promises them bars and workspaces. all_of stops
    // at the first that returns false, so those behind it are not called.
    return workspaces_->OpenEmpty() && lineDown_.Create(*this) &&
           login_.Create(*this, {.kind = ControlKind::Button, .id = cmd::Login.value, .text = caption}) &&
           std::ranges::all_of(guestParts_, &CFramePart::OnFrameCreate);
}

void CMainFrame::OnActivate(bool active)
{
    if (active) manager_.OnFrameActivated(*this);
}

void CMainFrame::OnLayout(const CRect& middle)
{
    // Half the size of the login button, which is thus 120 by 32.
    constexpr CSize kHalf{60, 16};
    constexpr int kGap = 8;
    CMDIFrameWnd::OnLayout(middle);
    // Placed before the button, whose height depends on the top of this window.
    lineDown_.Place(middle);
    // A preview gets the whole client area, not just the middle, and so covers the bars.
    if (CKYPreviewView* const preview = GetPrintPreview()) preview->MoveWindow(GetClientRect());
    CPoint center = middle.CenterPoint();
    // Pages say in their middle why they show nothing; the button stands above the words that lead to it.
    if (customer_) center.y = ScreenToClient({0, lineDown_.GetWindowRect().top}).y - kGap - kHalf.cy;
    // With the center at 400, 300 the button spans 340 to 460 and 284 to 316. After a first login,
    // with the line window's top at 290, center.y is 290 - 8 - 16 = 266, so the button ends at
    // 282, 8 above it.
    login_.MoveWindow({center.x - kHalf.cx, center.y - kHalf.cy, center.x + kHalf.cx, center.y + kHalf.cy});
}

void CMainFrame::OnUpdateFrameTitle()
{
    const CLoginInfo& login = GetLoginInfo();
    CString title = Format("%s [%s %s][%s][%d] [%s : %s]",
                           CString(text::ApplicationTitle),
                           CString(text::Version),
                           kEdition.version,
                           IsLoggedIn() ? login.userName : CString(text::NotLoggedIn),
                           GetActiveChildIndex() + 1,
                           CString(text::Quotes),
                           CString(GetQuoteStateText(manager_.GetConnectionState())));
    // The parts write into the local title by reference, so this must be sent, and before the text
    // is set.
    SendMessage(GetSafeHwnd(), WM_COMPLETETITLE(title));
    if (!login.caption.empty()) title += " [" + login.caption + "]";
    SetWindowText(title);
}

void CMainFrame::OnContextMenu(CPoint onScreen)
{
    CWnd* const clicked = WindowFromPoint(onScreen);
    // A floating bar has a top-level window of its own and may lie over the middle of the frame.
    // By the point alone, a click on it would be taken for one on the page.
    const bool isOnFloatingBar = clicked && clicked->GetTopLevel() != this;
    if (!isOnFloatingBar && GetMiddle().Contains(ScreenToClient(onScreen)))
        return CMDIFrameWnd::OnContextMenu(onScreen);
    if (workspaces_->GetPageTabKind(GetActiveChildIndex()) == TabKind::Trade) return; // it has no bars to choose
    const CMenu menu = GetUsableMenu(menu::BarsContext, *this);
    // Nothing may be left of the menu once the unusable items are gone; then none is opened.
    if (!menu.IsEmpty()) menu.TrackPopupMenu(onScreen, *this);
}

void CMainFrame::ToggleStatusBar() { ShowControlBar(*status_, !status_->IsShown()); }
bool CMainFrame::ShowsStatusBar() const { return status_->IsShown(); }

// --- Commands and messages

std::vector<CCmdTarget*> CMainFrame::GetSubTargets()
{
    // The base class's targets stay in front, so the active page gets a command before the parts
    // do.
    std::vector<CCmdTarget*> targets = CMDIFrameWnd::GetSubTargets();
    std::ranges::copy(GetParts(), std::back_inserter(targets));
    return targets;
}

CommandFace CMainFrame::GetCommandFace(CommandId id)
{
    // A default face means that the command is not there. During a preview this holds for every
    // command, even those that need no login.
    if (GetPrintPreview()) return {};
    if (IsLoggedIn() || IsAlwaysEnabledCommand(id)) return CMDIFrameWnd::GetCommandFace(id);
    // The pages that he saw last stay within reach, as far as there are any.
    const bool isRecentPage = id.value >= cmd::OpenRecentPage.first && id.value <= cmd::OpenRecentPage.last;
    const CommandFace face = isRecentPage ? CMDIFrameWnd::GetCommandFace(id) : CommandFace();
    // A recent page that is not enabled gets the default face too, so that without a login it
    // looks like any other missing command.
    return face.IsEnabled() ? face : CommandFace();
}

// What is stored for this window is in part its guests'.
bool CMainFrame::WindowProc(const Msg& msg)
{
    // Other messages end with the base class if it knows them. These two must go on to the parts
    // even then, or what the parts keep would be neither stored nor reloaded.
    const bool concernsAll = msg.Get(WM_STORESETTINGS) || msg.Get(WM_RELOADSETTINGS);
    bool isKnown = CMDIFrameWnd::WindowProc(msg);
    if (isKnown && !concernsAll) return true;
    for (CCmdTarget* const part : GetParts())
        if (GetSafeHwnd() && part->Handle(msg)) isKnown = true;
    return isKnown;
}

// What he types in an edit is no command. The menus still open by Alt and their letter. What is typed on a bar beside
// its boxes begins a symbol; pages say themselves whether it does.
bool CMainFrame::PreTranslateMessage(const Msg& msg)
{
    // Stands first so that it sees all input, also what the lines below take away.
    autoPlay_->OnInput(msg);
    if (manager_.PreTranslateMessage(msg)) return true;
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (pressed && IsTyping(msg)) {
        const Key& key = std::get<0>(*pressed);
        constexpr int kFrameKeys[] = {VK_TAB, VK_RETURN, VK_ESCAPE};
        // False leaves the key to the edit and skips the accelerators. This holds with Ctrl too:
        // Ctrl+C in an edit does not become a command of the frame. Tab, Return and Escape go on.
        if (!key.held.alt && std::ranges::count(kFrameKeys, key.code) == 0) return false;
    }
    // A symbol is begun only with what no accelerator or other handler has taken, and only while
    // the focus is in a bar.
    return CMDIFrameWnd::PreTranslateMessage(msg) || (FindAround<CControlBar>(GetFocus()) && BeginSymbol(this, msg));
}

// The first that has words for the command wins: the menus, then the guests, then the symbol menu,
// and at last the base class. An empty text from the guests counts as no answer.
CString CMainFrame::GetMessageString(CommandId id) const
{
    if (const std::optional<CString> text = menus_->GetExplanation(id)) return *text;
    CString ofGuest;
    SendMessage(GetSafeHwnd(), WM_EXPLAINCOMMAND(id, ofGuest));
    if (!ofGuest.empty()) return ofGuest;
    return symbolMenu_->GetExplanation(id).value_or(CMDIFrameWnd::GetMessageString(id));
}
