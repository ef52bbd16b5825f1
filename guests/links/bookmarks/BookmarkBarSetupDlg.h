// The entries of one group: from the customer's own pages and from the menus he takes what he wants, and arranges it in
// folders.
#pragma once

#include "links/PageListDlg.h"
#include "links/bookmarks/Bookmarks.h"

class CMainFrame;
class CMenu;
class CMenuCommandTable;

class CBookmarkBarSetupDlg : public CPageListDlg
{
public:
    CBookmarkBarSetupDlg(CMainFrame* frame, BookmarkGroups groups, int group);
    ~CBookmarkBarSetupDlg() override;

    const BookmarkGroups& GetGroups() const { return groups_; } // after OK

protected:
    bool OnInitDialog() override;
    void OnOK() override;
    void AddPage(const PageNode& page) override;
    bool AcceptsName(HTREEITEM item, const CString& name) override;
    TextId GetNoNameText() const override;

private:
    void ShowSource();
    void ShowItems(const std::vector<CBookmarkItem>& items, HTREEITEM parent);
    std::vector<CBookmarkItem> ReadItems(HTREEITEM parent) const;
    void AddFolder();

    // Where the next entry goes: into the selected folder, or behind the selected bookmark.
    struct Place {
        HTREEITEM folder; // none: the group
        HTREEITEM after;
    };
    std::optional<Place> FindPlace(); // none: it is full, and he was told so

    CMainFrame& frame_;
    BookmarkGroups groups_;
    const int group_;
    CComboBox sources_;
};
