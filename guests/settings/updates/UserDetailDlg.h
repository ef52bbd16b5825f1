// The customer: his name, what he may see and until when, and the versions of his programs.
#pragma once

#include "settings/updates/UserVerDlg.h"

class CUserRightsPage : public CDialog
{
public:
    CUserRightsPage() : CDialog(dialog::UserRights::Id) {}
    ~CUserRightsPage() override { DestroyWindow(); }

protected:
    bool OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override {}

private:
    CListCtrl rights_{this, dialog::UserRights::Rights};
};

class CUserDetailDlg : public CXTResizeDialog
{
    using Item = dialog::UserDetails;

public:
    explicit CUserDetailDlg(CUpdatePart& updates) : CXTResizeDialog(Item::Id), versions_(updates) {}
    ~CUserDetailDlg() override { DestroyWindow(); }

    enum class Page { Rights, Versions };
    void Show(CWnd* owner, Page page);
    CUserVerDlg& GetVersions() { return versions_; }
    const CUserVerDlg& GetVersions() const { return versions_; }

protected:
    bool OnInitDialog() override;
    void OnDestroy() override;
    void OnOK() override { OnCancel(); }
    void OnCancel() override; // a download goes on out of sight

private:
    CUserRightsPage rights_;
    CUserVerDlg versions_;
    CTabCtrl pages_{this, Item::Pages};
};
