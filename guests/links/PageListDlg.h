// The base of dialogs in which the customer makes a list of pages: on the left those that there are, on the right those
// that he has taken, where he moves, renames and removes them. The templates have the same ids.
#pragma once

#include "links/PageFolders.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

// As all trees of pages and bookmarks show them.
void ShowPageImage(CTreeCtrl& tree, HTREEITEM item, bool isFolder);

class CPageListDlg : public CXTResizeDialog
{
public:
    CPageListDlg(DialogId id, CWnd* owner);
    ~CPageListDlg() override;

protected:
    bool OnInitDialog() override;
    void ShowAvailable(const std::vector<PageNode>& pages);

    // He has chosen a page on the left.
    virtual void AddPage(const PageNode& page) = 0;
    // The name is not empty. False: he was told why not.
    virtual bool AcceptsName(HTREEITEM item, const CString& name) = 0;
    virtual TextId GetNoNameText() const = 0;

    // --- What he has taken. A folder has no link.
    CTreeCtrl& GetChosen() { return chosen_; }
    const CTreeCtrl& GetChosen() const { return chosen_; }
    // At the end, or behind another item of the same parent.
    HTREEITEM Insert(const CString& name, const CString& link, HTREEITEM parent = {}, HTREEITEM after = {});
    const CString& GetLink(HTREEITEM item) const;
    bool IsFolder(HTREEITEM item) const { return GetLink(item).empty(); }
    // Whether another item beside it, of the same sort, has this name.
    bool IsNameTaken(HTREEITEM parent, const CString& name, bool isFolder, HTREEITEM except = {}) const;
    void UpdateButtons();

private:
    void ShowAvailable(const std::vector<PageNode>& pages, HTREEITEM parent);
    void OnAdd();
    void OnDoubleClick(HTREEITEM) { OnAdd(); }
    void OnSelected(HTREEITEM) { UpdateButtons(); }
    void Move(int by);
    void Delete();
    bool OnNameEdited(HTREEITEM item, const CString& text);
    int GetPlace(HTREEITEM item) const; // among those beside it

    CTreeCtrl available_;
    CTreeCtrl chosen_;
    CButton add_, up_, down_, rename_, delete_;
    std::vector<PageNode> pages_; // by the data of the items on the left
    std::vector<CString> links_;  // by the data of those on the right
};
