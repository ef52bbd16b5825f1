// What the brokerage tells or asks a customer around his login to trade.
#pragma once

#include "core/Time.h"
#include "kyUI/HtmlMessage.h"
#include "trade/login/RequestWnd.h"
#include "ui/ReportControl.h"

#include <array>

struct HtmlTextMessage;

// They stay beside the main window. There is one of each at a time.
void ShowStartMessage(CWnd& frame, const HtmlTextMessage& message); // an empty one is none
void ShowNoticeDialog(CWnd& frame, const CString& html);            // of a certificate
void ShowBirthdayGreeting(CWnd& frame, const CString& name);
void CloseUserNotices(); // with all else that he was told or asked as a trader: nobody else sees or answers it

// The server has refused him for want of a certificate: he is offered the page where he gets one.
void VerifyNoCAConfirm(const CString& service, const CString& identity);

// One of its buttons tells the brokerage something; the dialog ends with the reply.
class CBruxRequestDlg : public CDialog
{
protected:
    CBruxRequestDlg(DialogId id, CWnd* owner, AccInfo account);
    void MakeRequest(const CString& endpoint, std::vector<CString> values, DialogResult end,
                     CRequestWnd::Answer answer);

    const AccInfo account_;

private:
    CRequestWnd requests_;
};

class CBruxFutOrderAmountDlg : public CBruxRequestDlg
{
public:
    CBruxFutOrderAmountDlg(CWnd* owner, AccInfo account, CTime now);

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    const CTime now_;
};

// Ok: he wants to change it.
class CBruxPwdRemindDlg : public CBruxRequestDlg
{
public:
    CBruxPwdRemindDlg(CWnd* owner, AccInfo account);

protected:
    bool OnInitDialog() override;
    void OnCancel() override;
};

// Yes: he has gone to sign.
class CBruxSignCenterTrustDlg : public CBruxRequestDlg
{
public:
    CBruxSignCenterTrustDlg(CWnd* owner, std::vector<AccInfo> accounts, CString page);

protected:
    bool OnInitDialog() override;

private:
    void Sign();

    const std::vector<AccInfo> accounts_;
    const CString page_;
    CHtmlMessageWnd body_;
};

// For the signing centre: of each group how many accounts it has, and "user|account,...".
std::vector<CString> ListAccountsToSign(const std::array<std::vector<AccInfo>, 3>& groups);

class CBruxCreditStatusDlg : public CDialog
{
public:
    explicit CBruxCreditStatusDlg(CWnd* owner);
    int GatherRows(const std::vector<AccInfo>& accounts); // those that need attention

protected:
    bool OnInitDialog() override;

private:
    std::vector<AccInfo> rows_;
    CXTPReportControl report_;
};

// It closes by itself.
class CBirthdayDlg : public CDialog
{
public:
    CBirthdayDlg(CWnd* owner, CString name);

protected:
    bool OnInitDialog() override;
    void OnOK() override { DestroyWindow(); }
    void OnCancel() override { DestroyWindow(); }

private:
    void CountDown();

    const CString name_;
    int seconds_ = 5;
    CTimer clock_{this, &CBirthdayDlg::CountDown};
};
