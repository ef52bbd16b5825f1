// The small dialogs of the bookmark bar: a name, the order of the groups, and the place of a new bookmark.
#pragma once

#include "links/bookmarks/Bookmarks.h"
#include "pages/ReorderDlg.h"

#include <map>

class CBookmarkNameDlg : public CDialog
{
public:
    enum class Mode { NewGroup, NewBookmark, NewFolder, Rename, RenameGroup, RenameFolder };

    CBookmarkNameDlg(CWnd* owner, CString name, Mode mode);
    ~CBookmarkNameDlg() override;

    const CString& GetName() const { return name_; }

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    CString name_;
    const Mode mode_;
    CStatic prompt_;
    CEdit edit_;
};

class CBookmarkBarOrderDlg : public CReorderDlg
{
public:
    CBookmarkBarOrderDlg(CWnd* owner, const BookmarkGroups& groups, int selected);

    BookmarkGroups Reorder(const BookmarkGroups& groups) const;
};

class CAddBookmarkDlg : public CDialog
{
public:
    // The group must stay as it is while the dialog is open.
    CAddBookmarkDlg(CWnd* owner, CBookmarkItem& group, CString name);
    ~CAddBookmarkDlg() override;

    // After OK. The folder is the group itself or one within it.
    const CString& GetName() const { return name_; }
    CBookmarkItem& GetFolder() const { return *folder_; }

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    HTREEITEM AddFolder(CBookmarkItem& folder, HTREEITEM parent);
    void OnFolderChosen(HTREEITEM item);

    CBookmarkItem& group_;
    CBookmarkItem* folder_;
    CString name_;
    std::map<std::int64_t, CBookmarkItem*> folders_; // by their items
    CEdit edit_;
    CTreeCtrl tree_;
};
