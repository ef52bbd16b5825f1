// The customer's accounts and their history, in a window of their own.
#pragma once

#include "trade/book/LineDownNotice.h"
#include "trade/book/PinnedDlg.h"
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

class CTradeBookDlg : public CPinnedDlg
{
public:
    CTradeBookDlg();
    ~CTradeBookDlg() override;

    CTradeBookWnd& GetBook() { return book_; }

protected:
    CWnd& GetContent() override { return book_; }
    bool CreateContent() override { return lineDown_.Create(*this) && book_.Create(*this); }
    void OnSize(CSize size) override;
    void OnShowWindow(bool show) override;

private:
    CTradeBookWnd book_;
    CLineDownNotice lineDown_;
};
