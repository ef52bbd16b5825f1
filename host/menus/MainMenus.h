// The menu bar of a main window: the menus of the configuration, then the program's own as far as they work.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "frame/TitledLink.h"
#include "menus/MenuCommands.h"
#include "ui/CommandBars.h"

#include <set>

class CMainFrame;
class RvNotify;

class CMainMenus : public CCmdTarget
{
public:
    explicit CMainMenus(CMainFrame& frame);

    bool Create();
    CMenuBar& GetBar() { return bar_; }

    // After each login and logout: the customer may have other rights. While a menu is open it waits for its end.
    void RebuildMenus();
    // Reads the configuration again first.
    void Reload();

    // As the bar holds it.
    const CMenu& GetMenu() const { return menu_; }
    // The configuration's menus that have something to offer, each an item with its caption and its pop-up.
    CMenu::Items GetTopMenus() const;
    // What its links show in a workspace.
    std::vector<TitledLink> GetPages() const;
    // Of an item that the configuration brought; none for other commands.
    std::optional<CString> GetExplanation(CommandId command) const;

private:
    CMenu::Items BuildTopMenus();
    void BringUpToDate();
    void AddNewItems();
    void FillBar();
    void OpenTopMenuLink(int place);
    void OnStockPageCommand(int place);
    CString ExpandMenuSymbol(const CString& key) const;
    void OnKysNews(const KYSNotify& notify);
    int OnRvNotify(const RvNotify& notify);

    CMainFrame& frame_;
    CMenuBar bar_;
    CMenu whole_;
    std::vector<CommandId> useless_; // its items that nobody has carried out so far
    CMenu menu_;
    bool isOutdated_ = false;
    bool isUnread_ = false; // what the configuration says now
    CMenuCommandTable topLinks_;
    std::set<CString> symbolGroups_; // that the menus show
};
