#include "trade/login/LoginChecks.h"

#include "KYLog/KYLog.h"
#include "base/SysParam.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "program/Browser.h"
#include "resources/dialogs/TradeLogin.h"
#include "resources/texts/TradeLogin.h"
#include "services/KywMgr.h"
#include "trade/login/Certificates.h"
#include "trade/login/MgrLm2.h"
#include "trade/login/NoticeDialogs.h"
#include "trade/login/WebTrade.h"
#include "ui/MessageBox.h"

namespace
{
CMainFrame* GetFrame() { return GetFrameMgr()->GetActiveFrame(); }

void TellSignCheck(const CString& reason)
{
    TradeLog.Error("The check of the signature has failed: %s", reason);
    ShowMessage(
        GetFrame(), Format(text::SignCheckFailed, reason) + "\n\n" + CString(text::GetCertificate), MB_ICONEXCLAMATION);
}
} // namespace

CLoginChecks::CLoginChecks(CMgrLm2& manager, int index, ServiceUser user)
    : manager_(manager), index_(index), user_(std::move(user)),
      service_(GetServices()->GetMgrLm().GetTSObject(index)->shared_from_this()), session_(service_->GetSession())
{
}

bool CLoginChecks::GoesOn() const
{
    return manager_.IsLoggedIn(index_) && service_->GetSession() == session_ && GetFrame();
}

DialogResult CLoginChecks::Show(CDialog& dialog) const
{
    const DialogResult result = GetFrameMgr()->DoModalDialog(dialog);
    return GoesOn() ? result : DialogResult::Cancel;
}

// The reminder comes last: a new password begins the trading anew.
void CLoginChecks::Run(const std::vector<CString>& messages, bool hasBirthday)
{
    for (const CString& message : messages)
        if (GoesOn()) ShowMessage(GetFrame(), message, MB_ICONINFORMATION);
    if (!GoesOn() || user_.accounts.empty()) return;
    if (CheckChangePasswordAccounts()) return;

    using Me = CLoginChecks;
    for (const auto check : {&Me::SetupCA,
                             &Me::ShowCreditStatus,
                             &Me::ShowSignTrustNotice,
                             &Me::DoCheckFutOrderAmount,
                             &Me::DOCheckHKTransferAgreement,
                             &Me::DoCheckFutOrderAmount2,
                             &Me::OpenSignCenter,
                             &Me::ShowPwdRemind})
        if (GoesOn()) (this->*check)();
    if (GoesOn()) OpenTrustLoginSign(GetFrame(), SignCause::Login);

    if (hasBirthday && GoesOn()) ShowBirthdayGreeting(*GetFrame(), user_.name);
}

// His own password he must change before anything else. Of other users, whose accounts he has too, he only learns it:
// his own accounts trade meanwhile.
bool CLoginChecks::CheckChangePasswordAccounts()
{
    std::set<CString> others;
    bool isHis = false;
    for (const AccInfo& account : user_.accounts) {
        if (!account.mustChangePassword) continue;
        if (CompareNoCase(account.userID, user_.id) == 0) isHis = true;
        else others.insert(MaskAccount(account.userID));
    }
    if (!others.empty()) {
        const CString names = Join(std::vector(others.begin(), others.end()), "\n");
        ShowMessage(GetFrame(), names + "\n\n" + CString(text::OthersMustChange), MB_ICONEXCLAMATION);
    }
    if (isHis && GoesOn()) manager_.CheckFirstLoginPassword(index_);
    return isHis;
}

// --- Certificates

void CLoginChecks::SetupCA()
{
    const CString service = service_->GetConfig().GetID();
    std::set<CString> notices;
    for (const CAInfo& certificate : user_.certificates)
        if (!certificate.message.empty()) notices.insert(certificate.message);
    if (!notices.empty()) ShowNoticeDialog(*GetFrame(), Join(std::vector(notices.begin(), notices.end()), "<hr>"));

    for (const CAInfo& certificate : GetDistinctCAInfo(user_.certificates)) {
        if (!GoesOn() || certificate.signer.empty() || certificate.type > 1) continue;
        const CAState own = GetCAStatus(certificate, DealMgr()->GetCASetting(service));
        const CAState state = VerifyServerCADate(own, certificate, user_.loginTime);
        if (CanSign(state) && !certificate.initialSignString.empty()) SignCheck(certificate);
        const CString report = DescribeCAState(state, certificate, user_.id);
        const CString page = GetServiceAddress(ServiceAddress::Certificates, service);
        if (report.empty()) continue;
        if (page.empty()) ShowMessage(GetFrame(), report, MB_ICONEXCLAMATION);
        else if (ShowMessage(GetFrame(), report + "\n\n" + CString(text::RenewNow), MB_YESNO | MB_ICONEXCLAMATION) ==
                 DialogResult::Yes)
            OpenUrlInBrowser(page);
    }
}

// The server tries a signature before the first order needs one. A server that is silent says nothing about it.
void CLoginChecks::SignCheck(const CAInfo& certificate)
{
    constexpr int kPatience = 120;
    const std::optional<AccInfo> account = service_->FindAccount(certificate.kind, certificate.tradeID);
    const RequestPtr request = LmpRequest_CASignCheck(*service_, certificate.initialSignString);
    request->SetAccountInfo(account.value_or(user_.accounts.front()));
    if (!request->Sign(certificate)) {
        const CString reason = request->GetErrorText();
        return TellSignCheck(reason.empty() ? CString(text::CertificateCannotSign) : reason);
    }
    manager_.GetRequests().Ask(request, kPatience, [service = service_, session = session_](const ResultPtr& result) {
        if (service->GetSession() != session) return;
        const std::optional<LmVerdict> verdict = LmpResult_CASignCheck(result);
        if (!IsAnswered(result)) TradeLog.Warn("%s", CString(text::SignCheckTimedOut));
        else if (!verdict) TellSignCheck(DescribeFailure(result));
        else if (verdict->code != 0)
            TellSignCheck(verdict->description.empty() ? CString(text::NoSignCheckResult) : verdict->description);
    });
}

// --- Accounts and agreements

void CLoginChecks::ShowCreditStatus()
{
    if (CBruxCreditStatusDlg dialog(GetFrame()); dialog.GatherRows(user_.accounts) > 0) Show(dialog);
}

void CLoginChecks::ShowPwdRemind()
{
    if (!user_.accounts.front().remindsOfPassword) return;
    if (CBruxPwdRemindDlg dialog(GetFrame(), user_.accounts.front()); Show(dialog) != DialogResult::Ok) return;
    if (const CString page = GetServiceAddress(ServiceAddress::NewPassword); !page.empty()) OpenUrlInBrowser(page);
    else manager_.ChangeTradePassword();
}

// He signs for himself, not for others whose accounts he has too.
void CLoginChecks::ShowSignTrustNotice()
{
    std::vector<AccInfo> own = user_.accounts;
    std::erase_if(own, [this](const AccInfo& account) { return CompareNoCase(account.userID, user_.id) != 0; });
    if (!user_.accounts.front().showsBanner || own.empty()) return;
    CBruxSignCenterTrustDlg dialog(GetFrame(), std::move(own), GetServiceAddress(ServiceAddress::SignTrustNotice));
    hasGoneToSign_ = Show(dialog) == DialogResult::Yes;
}

// The flag says "due" for futures, and "signed" for Hong Kong.
std::vector<AccInfo> CLoginChecks::FindUnsigned(AccountKind market) const
{
    std::vector<AccInfo> accounts = user_.accounts;
    std::erase_if(accounts, [&](const AccInfo& account) {
        return hasGoneToSign_ || account.kind != market || account.needsAgreement != (market == AccountKind::Futures);
    });
    return accounts;
}

// He is asked about one market at a time; its accounts are the first group, whichever it is.
void CLoginChecks::QueryESign(const std::vector<AccInfo>& accounts)
{
    hasGoneToSign_ = true;
    manager_.GetWebFunctions().QueryGenAPI("eSignCenterTrust", ListAccountsToSign({accounts}));
}

void CLoginChecks::DoCheckFutOrderAmount()
{
    const std::vector<AccInfo> accounts = FindUnsigned(AccountKind::Futures);
    if (accounts.empty()) return;
    const DialogResult answer = ShowMessage(GetFrame(), text::SignFuturesAgreement, MB_YESNO | MB_ICONQUESTION);
    if (answer == DialogResult::Yes && GoesOn()) QueryESign(accounts);
}

void CLoginChecks::DOCheckHKTransferAgreement()
{
    const std::vector<AccInfo> accounts = FindUnsigned(AccountKind::HongKong);
    if (accounts.empty()) return;
    if (CDialog dialog(dialog::HongKongAgreement::Id, GetFrame()); Show(dialog) == DialogResult::Ok)
        QueryESign(accounts);
}

// Once for each person whose accounts he has, however many these are.
void CLoginChecks::DoCheckFutOrderAmount2()
{
    std::set<CString> asked;
    for (const AccInfo& account : user_.accounts) {
        const bool isDue = account.kind == AccountKind::Futures && account.hasOrderAmount;
        if (!isDue || !GoesOn() || !asked.insert(MakeUpper(account.userID)).second) continue;
        CBruxFutOrderAmountDlg dialog(GetFrame(), account, user_.loginTime);
        Show(dialog);
    }
}

void CLoginChecks::OpenSignCenter()
{
    const CString page = GetServiceAddress(ServiceAddress::SignCenter);
    if (GetSysParam().signCentre != 0 && !page.empty()) OpenUrlInBrowser(page);
    manager_.GetWebFunctions().QueryCustActivePermission();
}
