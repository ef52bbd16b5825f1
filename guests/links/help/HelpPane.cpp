/*
 * Docks the help tree beside a main window's page and decides for the page in front whether it
 * stands open and with which tabs. Settings, page changes and page menus lead to ShowForDocument,
 * which makes that decision. On a web page the page's own menu counts, on others the saved wish in
 * isWantedOnPages_. What is chosen in the tree comes back by HPN_ messages, and OnChosen turns it
 * into a symbol, a list, a command or a link for the main window.
 */
#include "links/help/HelpPane.h"

#include "RvProxy/Notify.h"
#include "frame/GuestMessages.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Frame.h"
#include "resources/texts/Frame.h"
#include "symbols/StockMgr.h"
#include "web/html/HtmlViewWnd.h"

namespace
{
const FramePart<CFrameHelp> record;

constexpr int kFirstWidth = 200;
constexpr const char* kWanted = "ZelkHelpDock";
constexpr const char* kPageTab = "szZelkHelpMode";
constexpr const char* kUnpinned = "ZelkHelpUnpinned";

const std::vector<HelpTab> kWebTabs = {HelpTab::Products, HelpTab::Menu};
// KeepChoices saves the enum value and BeginSession reads it back as a place in this row, so the
// order must stay that of HelpTab: Indicators is 2 in both.
const std::vector<HelpTab> kPageTabs = {HelpTab::Products, HelpTab::Lists, HelpTab::Indicators, HelpTab::Favorites};

CHtmlViewWnd* GetWebPage(const CMainFrame& frame)
{
    return dynamic_cast<CHtmlViewWnd*>(frame.GetWorkspaces().GetActiveContent());
}
} // namespace

CZelkHelpPaneManager::CZelkHelpPaneManager(CWnd& frame) : content_(frame), width_(kFirstWidth) {}

// The window must go while content_ still lives, and members are destroyed after this body.
CZelkHelpPaneManager::~CZelkHelpPaneManager() { DestroyWindow(); }

bool CZelkHelpPaneManager::Install(CWnd& frame)
{
    constexpr int kAnyHeight = 300;
    if (!InstallDockingPanes(frame)) return false;
    CXTPDockingPane& pane = CreatePane(kPane, {kFirstWidth, kAnyHeight}, DockSide::Left);
    pane.SetWindowText(text::HistoryPane);
    pane.SetTrackSizes({CHelpDlg::kFoldedWidth, 0});
    if (!content_.Create({.parent = &pane, .style = WS_CHILD | WS_VISIBLE})) return false;
    pane.Attach(content_);
    ClosePane(pane);
    return true;
}

bool CZelkHelpPaneManager::IsOpen() const { return FindPane(kPane) && !FindPane(kPane)->IsClosed(); }

// Nobody tells it what changes while it is closed.
void CZelkHelpPaneManager::Open(bool open)
{
    if (open == IsOpen() || !FindPane(kPane)) return;
    if (!open) return ClosePane(*FindPane(kPane));
    content_.Refill();
    ShowPane(*FindPane(kPane));
}

void CZelkHelpPaneManager::Collapse(bool collapse)
{
    CXTPDockingPane& pane = *FindPane(kPane);
    const CSize size = pane.GetDockedSize();
    // Kept before the pane shrinks: from 200 it goes to 14, and unfolding gives it 200 again.
    if (collapse) width_ = size.cx;
    pane.SetOptions(collapse ? CXTPDockingPane::NoCaption : 0u); // it has no room for one
    SetPaneSize(pane, {collapse ? CHelpDlg::kFoldedWidth : width_, size.cy});
}

// Only at the side of the main window does the page gain what a folded pane gives away.
void CZelkHelpPaneManager::LetFloat()
{
    // Asks before SetFolded clears the answer. A pane that is not folded keeps its size, since
    // width_ may hold an older one.
    if (content_.IsFolded()) Collapse(false);
    content_.SetFolded(false);
    content_.OfferFolding(false);
}

// --- The main window's part

CFrameHelp::CFrameHelp(CMainFrame& frame) : frame_(frame), panes_(frame)
{
    using Me = CFrameHelp;
    On(cmd::ShowHelpPane, &Me::Toggle).When(&Me::IsOffered).Checked([this] { return panes_.IsOpen(); });
    On(WM_PAGESHOWN, &Me::ShowForDocument);
    On(WM_CHILDACTIVATED, &Me::OnChildActivated);
    On(WM_PAGEMENUCHANGED, &Me::ShowForDocument);
    On(WM_RELOADSETTINGS, &Me::BeginSession);
    On(WM_DOCKINGPANE_ACTION, &Me::OnPaneAction);
    On(HPN_CHOSEN, &Me::OnChosen);
    On(HPN_TABCHOSEN, &Me::OnTabChosen);
    On(HPN_FOLDED, &Me::OnFolded);
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
}

CFrameHelp::~CFrameHelp() = default;

CWnd& CFrameHelp::GetWindow() const { return frame_; }

void CFrameHelp::BeginSession()
{
    const CSettingsKey& settings = frame_.GetRegConfig();
    isWantedOnPages_ = settings.GetInt(kWanted) != 0;
    const int tab = settings.GetInt(kPageTab);
    pageTab_ = tab >= 0 && tab < std::ssize(kPageTabs) ? kPageTabs[tab] : HelpTab::Products;
    ShowForDocument();
    // Has to follow ShowForDocument, which opens the pane; OnPaneAction has saved the value.
    if (panes_.IsOpen() && settings.GetInt(kUnpinned) != 0) panes_.HidePane(*panes_.FindPane(panes_.kPane));
}

// At once, so that settings that he takes to another machine have them.
void CFrameHelp::KeepChoices(bool isWantedOnPages, HelpTab pageTab)
{
    isWantedOnPages_ = isWantedOnPages;
    pageTab_ = pageTab;
    CSettingsKey settings = frame_.GetRegConfig();
    settings.Set(kWanted, isWantedOnPages_ ? 1 : 0);
    settings.Set(kPageTab, static_cast<int>(pageTab_));
}

// Reports, trading and the brokerage's web pages have the whole window.
bool CFrameHelp::IsOffered() const
{
    return frame_.IsLoggedIn() && !frame_.IsFullScreenNoToolbar() && frame_.GetActiveChildDocument() &&
           frame_.GetActiveChildIndex() < kWorkspaceCount;
}

void CFrameHelp::ShowForDocument()
{
    if (!panes_.GetSafeHwnd()) return;
    if (!IsOffered()) return panes_.Open(false);
    if (const CHtmlViewWnd* const page = GetWebPage(frame_)) {
        HelpNodes menu = ReadPageMenu(page->GetMenu().firstLevel);
        panes_.Open(!menu.empty() || frame_.GetActiveChildDocument()->IsHelp());
        // The menu comes before the tabs: if the Menu tab is not in front yet, SetTabs fills the
        // tree, and would do so from the previous page's menu.
        panes_.GetContent().SetPageMenu(std::move(menu), page->GetMenu().secondLevel);
        panes_.GetContent().SetTabs(kWebTabs, HelpTab::Menu);
        return;
    }
    panes_.Open(isWantedOnPages_);
    if (isWantedOnPages_) panes_.GetContent().SetTabs(kPageTabs, pageTab_);
}

void CFrameHelp::Toggle()
{
    const bool open = !panes_.IsOpen();
    // Beside ordinary pages the command changes the saved wish. Beside a web page it opens or
    // closes the pane just for now, until ShowForDocument decides again.
    if (!GetWebPage(frame_)) {
        KeepChoices(open, pageTab_);
        return ShowForDocument();
    }
    panes_.Open(open);
}

bool CFrameHelp::OnPaneAction(CXTPDockingPane& pane, PaneAction action)
{
    if (&pane != panes_.FindPane(CZelkHelpPaneManager::kPane)) return false;
    // Closing the pane beside a web page says nothing about the other pages, so the wish stays.
    if (action == PaneAction::Closed && !GetWebPage(frame_)) KeepChoices(false, pageTab_);
    if (action == PaneAction::Floating) panes_.LetFloat();
    if (action == PaneAction::Docked) panes_.GetContent().OfferFolding(true);
    if (action == PaneAction::Docked || action == PaneAction::Hidden)
        CSettingsKey(frame_.GetRegConfig()).Set(kUnpinned, pane.IsHidden() ? 1 : 0);
    return false;
}

void CFrameHelp::OnTabChosen(HelpTab tab)
{
    // Web pages have a tab, Menu, that kPageTabs lacks, so a choice made there is not kept.
    if (!GetWebPage(frame_)) KeepChoices(isWantedOnPages_, tab);
}

void CFrameHelp::OnChosen(const HelpNode& node)
{
    using enum HelpNode::Kind;
    const HWND frame = frame_.GetSafeHwnd();
    switch (node.kind) {
    case Folder: return;
    case Symbol: SendMessage(frame, WM_SETSYMBOL(node.value)); return;
    case List: {
        CListID list;
        if (list.FromString(node.value)) SendMessage(frame, WM_SETSYMBOLLIST(list));
        return;
    }
    case Indicator:
        // An indicator needs a page that takes its command; where the command is disabled, the
        // customer gets a message instead. It is posted, so it runs after the tree's notice has
        // been dealt with.
        if (const CommandId command{ToInt(node.value)}; frame_.GetCommandFace(command).IsEnabled())
            PostMessage(frame, WM_COMMAND(command));
        else frame_.SetMessageText(text::ChooseChartFirst);
        return;
    case Favorite: return frame_.GetLinks().PostLink(node.value);
    case MenuItem:
        if (CHtmlViewWnd* const page = GetWebPage(frame_)) {
            // With an empty filter the value is an address to go to; otherwise the page gets it as
            // a command of its menu.
            if (page->GetMenu().filter.empty()) page->GoTo(node.value);
            else page->ExecMenuCommand(node.value);
        }
        return;
    }
}

void CFrameHelp::OnKysNews(const KYSNotify& notify)
{
    // A closed pane can be skipped because Open refills it.
    if (panes_.IsOpen() && IsOfSymbolLists(notify)) panes_.GetContent().Refill(HelpTab::Lists);
}

int CFrameHelp::OnRvNotify(const RvNotify& notify)
{
    if (notify.code == RvCode::GroupTypeChange && panes_.IsOpen()) panes_.GetContent().Refill(HelpTab::Products);
    return 0;
}
