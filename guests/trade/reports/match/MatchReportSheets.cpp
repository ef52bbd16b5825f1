#include "trade/reports/match/MatchReportSheets.h"

#include "KYSProxy/KYSProxy.h"
#include "base/AppSettings.h"
#include "base/LoginInfo.h"
#include "resources/dialogs/TradeReports.h"
#include "resources/texts/Login.h"
#include "resources/texts/TradeReports.h"
#include "symbols/StockMgr.h"
#include "trade/reports/match/MatchReportModeData.h"

namespace
{
const RuntimeClass<CMatchReportModeSheet> record;

using Page = dialog::MatchAccountPage;
using Data = CMatchReportModeData;

// Numbers have seven digits.
CString ToAccount(const CString& typed)
{
    const bool isNumber = !typed.empty() && typed.find_first_not_of("0123456789") == CString::npos;
    return isNumber && ToInt(typed) != 0 ? Format("%07d", ToInt(typed)) : typed;
}

// Why nobody can be asked about an account.
CString FindObstacle()
{
    if (!KYSIsLogin()) return text::NeedsLogin;
    return IsModuleEnabled(kMatchReportModule) ? CString() : CString(text::VerifyNotOffered);
}

CString GetRefusal(VerifyResult result)
{
    switch (result) {
    case VerifyResult::Accepted: return {};
    case VerifyResult::NoConnection: return text::VerifyNoConnection;
    case VerifyResult::ServerError: return text::VerifyServerError;
    case VerifyResult::NoSuchAccount: return text::VerifyNoAccount;
    case VerifyResult::WrongPassword: return text::VerifyWrongPassword;
    case VerifyResult::NoRightToAccount: return text::VerifyNoRight;
    case VerifyResult::Locked: return text::VerifyLocked;
    case VerifyResult::NoRightToAsk: return text::VerifyNoRightToAsk;
    }
    return text::VerifyFailed;
}

setting::RowPtr Channels()
{
    return setting::CheckList(
        {&Data::GetChannels, &Data::SetChannels},
        {{text::ReportStockMarket, Data::Securities}, {text::ReportFuturesMarket, Data::Contracts}},
        2);
}

std::vector<setting::Option> GetRowCounts()
{
    std::vector<setting::Option> counts;
    for (int rows = Data::kLeastRows; rows <= Data::kMostRows; ++rows)
        counts.push_back({std::to_string(rows), rows});
    return counts;
}
} // namespace

// --- Accounts

CMatchAccountPage::CMatchAccountPage()
    : CModePropertyPage(Page::Id), account_(this, Page::Account), password_(this, Page::Password),
      add_(this, Page::Add), delete_(this, Page::Delete), accounts_(this, Page::Accounts), status_(this, Page::Status)
{
    using Me = CMatchAccountPage;
    On(Page::Add, &Me::Add);
    On(Page::Delete, &Me::Delete);
    On(Page::Accounts, LVN_ITEMCHANGED, &Me::OnAccountChosen);
    On(WM_NELMNEWS, &Me::OnNelmNotify);
}

CMatchAccountPage::~CMatchAccountPage() = default;

void CMatchAccountPage::InitControls()
{
    constexpr int kAccountLength = 7, kPasswordLength = 10;
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    account_.SetLimitText(kAccountLength);
    password_.SetLimitText(kPasswordLength);
    accounts_.InsertColumn(0, text::MatchAccount, accounts_.GetClientRect().Width() - 24);
}

void CMatchAccountPage::OnDestroy()
{
    EndVerification();
    if (GetStockMgr()) GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    CModePropertyPage::OnDestroy();
}

void CMatchAccountPage::EndVerification()
{
    if (request_) NelmRelease(std::exchange(request_, 0));
}

void CMatchAccountPage::ReadFrom(const CModeData& settings)
{
    accounts_.DeleteAllItems();
    for (const CString& account : static_cast<const Data&>(settings).GetAccounts())
        accounts_.InsertItem(accounts_.GetItemCount(), account);
    ShowState();
}

void CMatchAccountPage::WriteTo(CModeData& settings)
{
    std::vector<CString> accounts;
    for (int row = 0; row < accounts_.GetItemCount(); ++row)
        accounts.push_back(accounts_.GetItemText(row, 0));
    static_cast<Data&>(settings).SetAccounts(std::move(accounts));
}

void CMatchAccountPage::ShowState()
{
    add_.EnableWindow(request_ == 0);
    delete_.EnableWindow(request_ == 0 && accounts_.GetCurSel() >= 0);
}

// Enter in the account leads on to the password, and there it adds the account. Escape first ends a verification.
bool CMatchAccountPage::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    const int key = pressed ? std::get<Key>(*pressed).code : 0;
    if (key == VK_ESCAPE && request_) {
        EndVerification();
        status_.SetWindowText({});
        ShowState();
        return true;
    }
    if (key != VK_RETURN || (!account_.HasFocus() && !password_.HasFocus())) return false;
    if (password_.GetWindowText().empty()) password_.SetFocus();
    else Add();
    return true;
}

void CMatchAccountPage::Add()
{
    if (request_) return;
    if (const CString obstacle = FindObstacle(); !obstacle.empty()) return status_.SetWindowText(obstacle);
    const CString account = ToAccount(Trim(account_.GetWindowText()));
    account_.SetWindowText(account);
    if (account.empty()) {
        status_.SetWindowText(text::VerifyEnterAccount);
        return account_.SetFocus();
    }
    verified_ = account;
    request_ = NelmVerify({.account = account, .user = GetLoginInfo().userName, .password = password_.GetWindowText()});
    status_.SetWindowText(request_ ? text::VerifyAsking : text::VerifyNoConnection);
    ShowState();
}

// The account is the one that was asked for, whatever stands in the field by now.
void CMatchAccountPage::OnNelmNotify(const NelmAnswer& answer)
{
    const auto* const result = std::get_if<VerifyResult>(&answer.result);
    if (!result || answer.request != request_) return;
    request_ = 0;
    CString refusal = GetRefusal(*result);
    for (int row = 0; refusal.empty() && row < accounts_.GetItemCount(); ++row)
        if (accounts_.GetItemText(row, 0) == verified_) refusal = text::VerifyKnownAlready;
    status_.SetWindowText(refusal);
    if (refusal.empty()) {
        accounts_.InsertItem(accounts_.GetItemCount(), verified_);
        account_.SetWindowText({});
        password_.SetWindowText({});
    }
    CEdit& next = *result == VerifyResult::WrongPassword ? password_ : account_;
    next.SetFocus();
    next.SelectAll();
    ShowState();
}

void CMatchAccountPage::Delete()
{
    const int row = accounts_.GetCurSel();
    if (row < 0) return;
    accounts_.DeleteItem(row);
    accounts_.SetCurSel(std::min(row, accounts_.GetItemCount() - 1));
    accounts_.SetFocus();
    ShowState();
}

// --- Sheets

CMatchReportModeSheet::CMatchReportModeSheet()
    : CModePropertySheet(pane::MatchReport),
      display_(
          text::MatchDisplay,
          {setting::Frame(text::MatchShownAs),
           setting::Radios(&Data::showType, {{text::MatchAsTable, Data::Table}, {text::MatchAsTicker, Data::Marquee}}),
           setting::Check(text::MatchShowTitle, &Data::showTitle),
           setting::Choice(
               text::MatchSpeed, &Data::speed,
               {{text::MatchFast, Data::Fast}, {text::MatchMedium, Data::Medium}, {text::MatchSlow, Data::Slow}}),
           setting::Frame(text::MatchChannels),
           Channels(),
           setting::NextColumn(),
           setting::Fonts()})
{
    AddPage(display_);
    AddPage(accounts_);
}

CMatchReportModeSheet::~CMatchReportModeSheet() = default;

CMatchReportBarDlg::CMatchReportBarDlg()
    : CModePropertySheet(pane::MatchReport),
      display_(text::MatchDisplay, {setting::Frame(text::MatchShownAs),
                                    setting::Choice(text::MatchRows, &Data::rows, GetRowCounts()),
                                    setting::Frame(text::MatchChannels),
                                    Channels(),
                                    setting::NextColumn(),
                                    setting::Fonts()})
{
    AddPage(display_);
    AddPage(accounts_);
}

CMatchReportBarDlg::~CMatchReportBarDlg() = default;

bool CMatchReportBarDlg::OnInitDialog()
{
    CModePropertySheet::OnInitDialog();
    SetWindowText(text::MatchBarTitle);
    return true;
}
