// The customer's accounts and their history, in a window of their own.
#pragma once

#include "kyUI/CaptionDlg.h"
#include "trade/views/VazViewWnd.h"

class CTradeBookWnd : public CVazViewWnd
{
public:
    CTradeBookWnd();

protected:
    bool OnCreate() override;
    void OnDestroy() override;

private:
    void RefreshDialogBar();
    void LoadTradeBook();

    CString login_; // for which it was loaded
};

class CTradeBookDlg : public COwnerDrawCaptionDlg
{
public:
    CTradeBookDlg();
    ~CTradeBookDlg() override;

    CTradeBookWnd& GetBook() { return book_; }

protected:
    bool OnInitDialog() override;
    void OnSize(CSize size) override;
    void OnShowWindow(bool show) override { book_.SetActive(show); }
    void OnOK() override {}
    void OnCancel() override { ShowWindow(false); }

private:
    void TogglePin();

    CTradeBookWnd book_;
    CKYIconButton* pin_ = nullptr;
    bool isPinned_ = false;
};
