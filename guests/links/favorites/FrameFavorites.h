// The menus of a main window that hold the customer's favorites and his common pages, and the commands that change
// them.
#pragma once

#include "core/FolderWatcher.h"
#include "frame/FramePart.h"
#include "links/PageFolders.h"
#include "menus/MenuCommands.h"

class CFrameFavorites : public CFramePart, private IFolderListener
{
public:
    explicit CFrameFavorites(CMainFrame& frame);
    ~CFrameFavorites() override;

    void BeginSession() override;
    void EndSession() override { watcher_.Stop(); }

private:
    void Explain(CommandId command, CString& text);
    void OnInitPopup(CMenu& menu, CommandId opener);
    void BuildFavouritesMenu(CMenu& menu);
    void Append(CMenu& menu, const std::vector<PageNode>& pages);
    void AppendCommonPages(CMenu& menu) const;

    void OnPageRenamed(const CString& from, const CString& to);
    void AddFavorite();
    void GiveNumber(int number, const CString& path);
    void OrganizeFavorites();
    void OpenFavoritesPage();
    void OpenFavorite(int place);
    void EditCommonPages();
    void OpenCommonPage(int place);

    void OnFolderChanged() override { isOutdated_ = true; } // on a thread of its own

    CMainFrame& frame_;
    CMenuCommandTable commands_;
    std::vector<PageNode> favorites_;
    std::atomic<bool> isOutdated_ = true;
    CFolderWatcher watcher_;
};
