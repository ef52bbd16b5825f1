// A main window of the program.
#pragma once

#include "frame/MainStatusBar.h"
#include "frame/MainToolBars.h"
#include "frame/MenuCommands.h"
#include "frame/MenuConfig.h"
#include "frame/SymbolInput.h"
#include "ui/CommandBars.h"

class CMainFrame : public CMDIFrameWnd
{
public:
    explicit CMainFrame(CFrameMgr& manager);

    bool CreateOn(const CRect& workArea);
    void ShowConnectionState();

    CMainToolBars& GetToolBars() { return toolBars_; }
    CSymbolInput& GetSymbolInput() { return symbolInput_; }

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
    bool CanOpenLink(const CString& link);
    void OpenLink(const CString& link);
    void OpenTopMenuLink(int place);

    void ToggleStatusBar() { ShowControlBar(status_, !status_.IsShown()); }
    bool ShowsStatusBar() const { return status_.IsShown(); }

    CFrameMgr& manager_;
    CMenuBar menu_;
    CMenuCommandTable topLinks_; // of the menus in the configuration
    CMainToolBars toolBars_{*this};
    CSymbolInput symbolInput_{*this};
    CMainStatusBar status_;
    CButton login_; // in the middle, as long as nobody is logged in
};
