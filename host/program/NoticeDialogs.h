// What the brokerage tells a customer when he comes and when he goes.
#pragma once

#include "kyTrade/DealMgr.h"
#include "kyUI/HtmlMessage.h"

// Its message above the question whether he wants to leave. Ok: he does.
class CExitMessageDlg : public CXTResizeDialog
{
public:
    CExitMessageDlg(CWnd* owner, HtmlTextMessage message);

protected:
    bool OnInitDialog() override;

private:
    const HtmlTextMessage message_;
    CHtmlMessageWnd body_;
};

// Stays above all windows until he closes it.
class CStartMessageDlg : public CXTResizeDialog
{
public:
    CStartMessageDlg(CWnd* owner, HtmlTextMessage message, const CString& title = {});

protected:
    bool OnInitDialog() override;
    void OnOK() override { DestroyWindow(); }
    void OnCancel() override { DestroyWindow(); }

private:
    const HtmlTextMessage message_;
    const CString title_;
    CHtmlMessageWnd body_;
};

// The exchanges whose quotes come with a remark, such as that they are delayed.
class CExchQuoteInfoDlg : public CXTResizeDialog
{
public:
    explicit CExchQuoteInfoDlg(CWnd* owner);
    bool HasRows() const { return !rows_.empty(); }

protected:
    bool OnInitDialog() override;

private:
    std::vector<std::pair<CString, CString>> rows_;
};
