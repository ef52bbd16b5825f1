// What a main window does with bookmarks: it shows one group of them on its bar, opens them, and lets the customer
// arrange them. All main windows show the same file.
#pragma once

#include "frame/FramePart.h"
#include "links/bookmarks/BookmarkBar.h"
#include "resources/commands/Pages.h"

class CFrameMgr;

class CFrameBookmarks : public CFramePart
{
public:
    explicit CFrameBookmarks(CMainFrame& frame);
    ~CFrameBookmarks() override;

    bool OnFrameCreate() override;
    void BeginSession() override { LoadBookmarkBarState(); }

    CBookmarkBar& GetBar() { return bar_; }

    // After a change of the file. Groups that are no longer where they were are found again by their names.
    enum class Change { Contents, Order };
    static void ReloadEverywhere(const CFrameMgr& manager, Change change);

private:
    void LoadBookmarkBarState();
    void SaveLastBookmarkGroup();
    void ShowGroup(int group);

    // --- Entries. Those of pop-ups get their commands while these open.
    const CBookmarkItem* FindItem(CommandId command) const;
    void Explain(CommandId command, CString& text);
    bool IsOnBar(int place) const { return FindItem({cmd::OpenBookmark.first + place}); }
    void OpenOnBar(int place) { OpenBookmark({cmd::OpenBookmark.first + place}); }
    void OpenInPopup(int place) { OpenBookmark({cmd::OpenBookmarkOfFolder.first + place}); }
    void OpenBookmark(CommandId command);
    void OnInitPopup(CMenu& menu, CommandId opener);
    void Fill(CMenu& menu, const CBookmarkItem& folder);

    // --- Changes.
    void ToggleBar();
    bool HasGroup() const;
    bool HasShownGroup(const BookmarkGroups& groups) const; // the file may be another one by now
    void OnGroupChosen();
    void AddPage();
    void AddGroup();
    void RenameGroup();
    void DeleteGroup();
    void OrderGroups();
    void EditGroup();
    void OnPageRenamed(const CString& from, const CString& to);
    void Save(const BookmarkGroups& before, const BookmarkGroups& groups, Change change);

    CMainFrame& frame_;
    CBookmarkBar bar_;
    BookmarkGroups groups_;
    std::vector<const CBookmarkItem*> inPopups_;
};
