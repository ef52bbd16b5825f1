// The customer's files of one kind, within a root folder that the list never leaves. It asks and reports by itself.
#pragma once

#include "pages/PictureList.h"

// An entry has another path.
inline constexpr Message<void(const CString& from, const CString& to)> PLN_RENAMED{4};

class CKYFolderListCtrl : public CPictureListCtrl
{
public:
    using CPictureListCtrl::CPictureListCtrl;

    struct Scope {
        CString root;
        CString extension; // without its dot
        bool hasFolders = true;
        bool isReadOnly = false; // he only chooses here
    };
    // At the root, unless the folder is one within it.
    void Show(const Scope& scope, const CString& folder);

    struct Entry {
        CString path;
        CString name; // without the extension
        bool isFolder = false;
    };
    const Entry* GetCurSelInfo() const; // null: none is selected

    const CString& GetCurrentFolderName() const { return folder_; }
    std::vector<CString> GetSelectedPaths() const; // of a list with several, in its order
    CString GetFolderWithinRoot() const;
    CString GetFilePath(const CString& name) const; // in the current folder
    void MoveTo(const CString& folder);
    bool CanMoveUp() const { return folder_ != scope_.root; }
    void MoveUp();

    // Of the selected entry.
    void DoDeleteItem();
    void DoUIRenameItem();
    void DoUINewFolder();

protected:
    void DrawPicture(CDC& dc, int index, const CRect& rect) override; // thumbnails show layout files
    void OnCaptionEdited(int index, const CString& name) override;
    void OnActivateItem() override;
    void OnKeyDown(Key key) override;

private:
    void Refresh(const CString& selectedPath = {});

    Scope scope_;
    CString folder_;
    std::vector<Entry> entries_; // folders first
};

// False: the customer was told what is wrong with it.
bool IsValidName(CWnd& owner, const CString& name);
