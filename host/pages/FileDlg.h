// What the dialogs share in which the customer picks or names a file. None of them reads or writes it.
#pragma once

#include "pages/FolderList.h"
#include "ui/Dialog.h"

// Opens in the size in which one of its kind was last closed. Its buttons OK and Cancel keep their corner.
class CPageDlg : public CXTResizeDialog
{
public:
    CPageDlg(DialogId id, CWnd* owner) : CXTResizeDialog(id, owner), kind_(id.value), owner_(owner) {}

    // Unless another dialog that changes pages or settings is open; the customer is told then. True: he chose OK.
    bool RunAlone();

protected:
    virtual void OnOpen() = 0; // anchors, contents and focus
    int GetKind() const { return kind_; }
    CWnd& GetOkButton() const;

private:
    bool OnInitDialog() final;
    void OnDestroy() final;

    const int kind_;
    CWnd* const owner_;
};

// With a list of files, and those of the buttons above it that its template has.
class CFolderDlg : public CPageDlg
{
public:
    CFolderDlg(DialogId id, CWnd* owner, CKYFolderListCtrl::Scope scope);

    const CString& GetPath() const { return path_; } // after OK

protected:
    void OnOpen() override;
    virtual void OnListChanged();
    CKYFolderListCtrl& GetList() { return list_; }
    bool EnterSelectedFolder(); // false: none is selected
    void Finish(const CString& path);
    void SetOkText(const CString& text);

private:
    CButton* FindButton(ControlId<CButton> id) const { return GetDlgItem(id); }
    CButton* FindDisplayButton() const;
    void OnRenamed(const CString& from, const CString& to);
    void ChooseDisplayStyle();
    void SetDisplayStyle(CPictureListCtrl::Display display);

    const CKYFolderListCtrl::Scope scope_;
    CKYFolderListCtrl list_;
    CString caption_;
    CString path_;
};

// And a box for the name.
class CSaveFileDlg : public CFolderDlg
{
public:
    CSaveFileDlg(DialogId id, CWnd* owner, CKYFolderListCtrl::Scope scope, CString name = {});

protected:
    void OnOpen() override;
    void OnListChanged() override;
    void OnOK() override;
    virtual CString GetOkText() const;                       // while no folder is selected
    virtual void Save(const CString& path) { Finish(path); } // he may write there

private:
    void UpdateOkButton();
    bool MayWrite(const CString& name);

    const CString firstName_;
    CEdit name_;
};
