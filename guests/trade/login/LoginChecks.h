// What follows a user's login to trade, one thing after the other: the brokerage's messages, his certificates, his
// password, the agreements that are due. A customer with whom all is well sees none of it.
#pragma once

#include "services/ServiceUIDStore.h"

class CDialog;
class CMgrLm2;
class CWnd;
enum class DialogResult;

class CLoginChecks
{
public:
    CLoginChecks(CMgrLm2& manager, int index, ServiceUser user);

    // It ends early when he stops trading meanwhile.
    void Run(const std::vector<CString>& messages, bool hasBirthday);

private:
    bool GoesOn() const;
    DialogResult Show(CDialog& dialog) const;

    bool CheckChangePasswordAccounts();
    void SetupCA();
    void SignCheck(const CAInfo& certificate);
    void ShowCreditStatus();
    void ShowPwdRemind();
    void ShowSignTrustNotice();
    void DoCheckFutOrderAmount();
    void DOCheckHKTransferAgreement();
    void DoCheckFutOrderAmount2();
    void OpenSignCenter();
    std::vector<AccInfo> FindUnsigned(AccountKind market) const;
    void QueryESign(const std::vector<AccInfo>& accounts);

    CMgrLm2& manager_;
    const int index_;
    const ServiceUser user_;
    const std::shared_ptr<ITSObject> service_;
    const int session_;
    bool hasGoneToSign_ = false; // the page shows him all that is due
};
