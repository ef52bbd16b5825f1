// Favorites are link files in folders of the customer's. One dialog names a new one, the other arranges them.
#pragma once

#include "pages/FileDlg.h"

class CAddFavoriteDlg : public CSaveFileDlg
{
public:
    CAddFavoriteDlg(CWnd* owner, const CString& name);
    ~CAddFavoriteDlg() override;

    std::optional<int> GetPageNumber() const { return chosen_; } // for whoever writes the file

protected:
    void OnOpen() override;
    CString GetOkText() const override;
    void Save(const CString& path) override;

private:
    void EnableNumber();
    bool ChooseNumber(); // false: he wants another one

    CButton hasNumber_;
    CEdit number_;
    std::optional<int> chosen_;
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
