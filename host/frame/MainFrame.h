// A main window of the program.
#pragma once

#include "draw/ColorSet.h"
#include "frame/MainStatusBar.h"
#include "frame/MainToolBars.h"
#include "frame/MenuCommands.h"
#include "frame/MenuConfig.h"
#include "frame/OpenOptions.h"
#include "frame/SymbolInput.h"
#include "ui/CommandBars.h"

class CLinkOpener;
class CWorkspaces;

class CMainFrame : public CMDIFrameWnd
{
public:
    explicit CMainFrame(CFrameMgr& manager);
    ~CMainFrame() override;

    // The one that a window stands in or belongs to; null when there is none.
    static CMainFrame* Of(CWnd& window);

    bool CreateOn(const CRect& workArea);
    void ShowConnectionState();

    // --- Its parts.
    CFrameMgr& GetFrameManager() const { return manager_; }
    CWorkspaces& GetWorkspaces() const { return *workspaces_; }
    CLinkOpener& GetLinks() const { return *links_; }
    CMainStatusBar& GetStatusBar() { return status_; }
    CMainToolBars& GetToolBars() { return toolBars_; }
    CSymbolInput& GetSymbolInput() { return symbolInput_; }
    CColorSet& GetColorSet() { return colors_; }

    // --- What pages and panes ask of it all the time.
    int GetActiveChildIndex() const;
    bool IsInCurrentChildFrame(const CWnd& window) const;
    bool OpenLink(const CString& key, OpenOptions options = {});
    // Whether panes show by their borders which of them are linked.
    bool IsShowSync() const { return showsSync_; }
    void SetShowSync(bool show) { showsSync_ = show; }
    // What the items of a symbol's menu act on; more text may follow a "|".
    const CString& GetMenuSymbol() const { return menuSymbol_; }
    void SetMenuSymbol(const CString& symbol) { menuSymbol_ = symbol; }

    // Before the login only a few commands are there.
    CommandFace GetCommandFace(CommandId id) override;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    bool OnCreate() override;
    void OnLayout(const CRect& middle) override;
    bool PreTranslateMessage(const Msg& msg) override;
    void OnContextMenu(CPoint onScreen) override;
    CString GetMessageString(CommandId id) const override;
    void OnClose() override;
    void OnDestroy() override;

private:
    enum class Leaving { Not, ThisWindow, Program };
    Leaving AskToLeave();
    void OpenNext();
    void Logout();
    void ChangePassword();
    bool IsLoggedIn() const;
    void ShowAbout();

    void RebuildMenus();
    void AddTopMenus(CMenu& menu);
    void AppendItems(CMenu& menu, const std::vector<CMenuConfigItem>& items);
    void OpenTopMenuLink(int place);

    void ToggleStatusBar() { ShowControlBar(status_, !status_.IsShown()); }
    bool ShowsStatusBar() const { return status_.IsShown(); }

    CFrameMgr& manager_;
    const std::unique_ptr<CWorkspaces> workspaces_;
    const std::unique_ptr<CLinkOpener> links_;
    CColorSet colors_;
    CString menuSymbol_;
    bool showsSync_ = false;
    CMenuBar menu_;
    CMenuCommandTable topLinks_; // of the menus in the configuration
    CMainToolBars toolBars_{*this};
    CSymbolInput symbolInput_{*this};
    CMainStatusBar status_;
    CButton login_; // in the middle, as long as nobody is logged in
};
