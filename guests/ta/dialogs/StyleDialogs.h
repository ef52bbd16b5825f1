// The dialogs of the customer's named sets of indicators. None of them writes their file.
#pragma once

#include "ta/settings/KChartStyleStore.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

// Asks for the name of a new one.
class CStyleNameDlg : public CDialog
{
public:
    CStyleNameDlg(const CKChartStyleStore& store, CWnd* owner);
    const CString& GetName() const { return name_; }

private:
    bool OnInitDialog() override;
    void OnOK() override;
    void OnTyped();

    const CKChartStyleStore& store_;
    CEdit edit_;
    CString name_;
};

class CKChartSelGraDlg : public CDialog
{
public:
    CKChartSelGraDlg(const CKChartStyleStore& store, CWnd* owner);
    const CString& GetName() const { return name_; }

private:
    bool OnInitDialog() override;
    void OnOK() override;
    void OnDoubleClick(int) { OnOK(); }

    const CKChartStyleStore& store_;
    CListBox list_;
    CString name_;
};

// Renames, deletes and orders them, and ticks those of the menu, in a store that its opener drops after Cancel.
class CKChartGraSetDlg : public CDialog
{
public:
    CKChartGraSetDlg(CKChartStyleStore& store, CWnd* owner);

private:
    bool OnInitDialog() override;
    void Fill(int selected);
    void EnableButtons(int = 0);
    void OnChecked(int row, bool checked);
    bool OnRenamed(int row, const CString& typed);
    void Delete();
    void Move(int by);

    CKChartStyleStore& store_;
    CListCtrl list_;
    bool isFilling_ = false;
};
