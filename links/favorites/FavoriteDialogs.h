// Favorites are link files in folders of the customer's. One dialog names a new one, the other arranges them.
#pragma once

#include "pages/FileDlg.h"

class CAddFavoriteDlg : public CSaveFileDlg
{
public:
    CAddFavoriteDlg(CWnd* owner, const CString& name);
    ~CAddFavoriteDlg() override;

protected:
    void OnOpen() override;
    CString GetOkText() const override;
    void Save(const CString& path) override;

private:
    void EnableNumber();
    bool AssignNumber(const CString& path); // false: he chooses another one

    CButton hasNumber_;
    CEdit number_;
};

class COrganizeFavoriteDlg : public CFolderDlg
{
public:
    explicit COrganizeFavoriteDlg(CWnd* owner);

protected:
    void OnOpen() override;
    void OnListChanged() override;
    void OnOK() override;
};
