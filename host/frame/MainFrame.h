// A main window of the program. It is a list of parts, each with a subject of its own. A command goes to the active
// page, then to the parts in their order until one carries it out; a message goes to every part that has a line for it.
#pragma once

#include "bars/LineDownWnd.h"
#include "bars/MainStatusBar.h"
#include "bars/MainToolBars.h"
#include "core/Settings.h"
#include "draw/ColorSet.h"
#include "frame/FramePart.h"
#include "frame/OpenOptions.h"
#include "frame/SymbolInput.h"
#include "ui/CommandBars.h"

class CAutoPlay;
class CFrameColors;
class CInspectBar;
class CkyDoc;
class CkyView;
class CKYPreviewView;
class CLinkOpener;
class CMainMenus;
class CNoticeBar;
class CPageFileCommands;
class CPageLauncher;
class CProgramCommands;
class CRecentPageList;
class CScreenModes;
class CSettingsCommands;
class CStartPages;
class CSymbolMenu;
class CToolMgr;
class CWorkspaces;

class CMainFrame : public CMDIFrameWnd
{
public:
    CMainFrame(CFrameMgr& manager, int index);
    ~CMainFrame() override;

    std::optional<CRect> GetLastMonitorRect() const; // the work area in which the customer left it
    void SavePlace() const;
    bool SetupAndShow(const CRect& workArea);
    void ShowConnectionState();
    void OnUpdateFrameTitle();
    bool IsLoggedIn() const;

    // No other main window has it as long as this one is open. It names its settings.
    int GetMonitorIndex() const { return index_; }
    // Its settings, those of the customer who logged in last.
    const CSettingsKey& GetRegConfig() const { return settings_; }

    // --- Its parts.
    CFrameMgr& GetFrameManager() const { return manager_; }
    CWorkspaces& GetWorkspaces() const { return *workspaces_; }
    CStartPages& GetStartPages() const { return *startPages_; }
    CLinkOpener& GetLinks() const { return *links_; }
    CRecentPageList& GetRecentPages() const { return *recentPages_; }
    CMainMenus& GetMenus() const { return *menus_; }
    CSymbolMenu& GetSymbolMenu() const { return *symbolMenu_; }
    CPageLauncher& GetPageLauncher() const { return *pageLauncher_; }
    CAutoPlay& GetAutoPlay() const { return *autoPlay_; }
    CScreenModes& GetScreenModes() const { return *screenModes_; }
    CToolMgr& GetToolMgr() const { return *tools_; }
    CInspectBar& GetInspectBar() const { return *inspectBar_; }
    CMainStatusBar& GetStatusBar() const { return *status_; }
    CMainToolBars& GetToolBars() { return toolBars_; }
    CSymbolInput& GetSymbolInput() { return symbolInput_; }
    const std::vector<std::unique_ptr<CFramePart>>& GetGuestParts() const { return guestParts_; }
    template <class Part>
    Part* FindPart() const
    {
        for (const auto& part : guestParts_)
            if (auto* const wanted = dynamic_cast<Part*>(part.get())) return wanted;
        return nullptr;
    }

    // --- What pages and panes ask of it all the time.
    CColorSet& GetColorSet();
    int GetActiveChildIndex() const;
    CkyDoc* GetActiveChildDocument() const;
    CkyView* GetActivePageView() const;
    bool IsFullScreenNoToolbar() const;
    // It covers the whole window, bars included. No command is there meanwhile, and nothing turns by itself.
    CKYPreviewView* GetPrintPreview() const;
    bool OpenLink(const CString& key, OpenOptions options = {});
    void HideInspectBar();
    void CloseInspectors(HWND pane = {}); // and a tool that cannot work on this pane is put down
    // Whether panes show by their borders which of them are linked.
    bool IsShowSync() const { return showsSync_; }
    void SetShowSync(bool show) { showsSync_ = show; }
    // What the items of a symbol's menu act on; more text may follow a "|".
    const CString& GetMenuSymbol() const { return menuSymbol_; }
    void SetMenuSymbol(const CString& symbol) { menuSymbol_ = symbol; }

    // While nobody is logged in only a few commands are there.
    CommandFace GetCommandFace(CommandId id) override;
    bool WindowProc(const Msg& msg) override;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    bool OnCreate() override;
    void OnLayout(const CRect& middle) override;
    bool PreTranslateMessage(const Msg& msg) override;
    void OnContextMenu(CPoint onScreen) override;
    CString GetMessageString(CommandId id) const override;
    void OnActivate(bool active) override;
    void OnClose() override;
    void OnDestroy() override;

private:
    std::vector<CCmdTarget*> GetParts();
    void OnClicked(CWnd& clicked); // Clicks.cpp
    void ToggleStatusBar();
    bool ShowsStatusBar() const;

    // --- From a login to its end (MainFrameSession.cpp).
    void HandleSession();
    CSettingsKey GetSettingsOf(const CString& customer) const;
    void BeginSession();
    void EndSession();
    void LoadFrameSettings();
    void SaveFrameSettings();
    void AskToSavePages();

    // --- Where it stands, and its end (MainFrameClose.cpp).
    std::optional<CRect> GetLastPlace() const; // none: it filled its monitor
    enum class Leaving { Not, ThisWindow, Program };
    Leaving ConfirmExit();

    CFrameMgr& manager_;
    const int index_;
    CSettingsKey settings_;
    std::optional<CString> customer_; // the name of his folders; none before the first login
    bool hasAskedToSave_ = false;     // since the last login
    CTimer saving_{this, &CMainFrame::AskToSavePages};
    bool hasSession_ = false;

    const std::unique_ptr<CToolMgr> tools_; // outlives the pages
    const std::unique_ptr<CWorkspaces> workspaces_;
    const std::unique_ptr<CStartPages> startPages_;
    const std::unique_ptr<CLinkOpener> links_;
    const std::unique_ptr<CRecentPageList> recentPages_;
    const std::unique_ptr<CPageFileCommands> pageFiles_;
    const std::unique_ptr<CMainMenus> menus_;
    const std::unique_ptr<CSymbolMenu> symbolMenu_;
    const std::unique_ptr<CPageLauncher> pageLauncher_;
    const std::unique_ptr<CAutoPlay> autoPlay_;
    const std::unique_ptr<CScreenModes> screenModes_;
    const std::unique_ptr<CFrameColors> colors_;
    const std::unique_ptr<CSettingsCommands> settingsCommands_;
    const std::unique_ptr<CNoticeBar> noticeBar_;
    const std::unique_ptr<CProgramCommands> programCommands_;
    const std::unique_ptr<CMainStatusBar> status_;
    const std::unique_ptr<CInspectBar> inspectBar_;
    CMainToolBars toolBars_{*this};
    CSymbolInput symbolInput_{*this};
    std::vector<std::unique_ptr<CFramePart>> guestParts_;
    CButton login_; // in the middle, as long as nobody is logged in
    CLineDownWnd lineDown_;

    CString menuSymbol_;
    bool showsSync_ = false;
};

// The main window that a window stands in or belongs to; null when there is none.
CMainFrame* GetOwnerFrame(CWnd& window);
