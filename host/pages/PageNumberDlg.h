// The customer's quick page numbers, and the overview of all numbers. RunAlone shows them.
#pragma once

#include "pages/FileDlg.h"
#include "ui/Lists.h"

class CPageNumberDlg : public CPageDlg
{
public:
    explicit CPageNumberDlg(CWnd* owner);

protected:
    void OnOpen() override;
    void OnOK() override;
    void OnCancel() override; // it has no button for that: what he did holds

private:
    void ShowTitles();
    void AssignPage();
    void RemovePage();
    void SetPage(int row, const CString& path);
    void OnSelectRow(int row);
    void ShowOverview();
    bool Save();

    CListCtrl numbers_;
    bool isChanged_ = false;
};

class CPageNumberListDlg : public CPageDlg
{
public:
    explicit CPageNumberListDlg(CWnd* owner);

protected:
    void OnOpen() override;

private:
    CListCtrl list_;
};
