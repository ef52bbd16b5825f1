/*
 * Shows the notices that stand beside the main window, and the dialogs in which a customer signs,
 * confirms or looks at the state of his accounts. A notice has one slot per kind, and a new one
 * replaces the last. When a user goes, CloseUserNotices removes the personal notices and ends the
 * modal dialogs that belong to his trading. The signing dialogs and the password reminder share
 * MakeRequest, which sends one request, hands the answer to the dialog and then closes it whatever
 * the answer was. The credit table is filled once, on opening, so GatherRows must have run before.
 */
#include "trade/login/NoticeDialogs.h"

#include "KYLog/KYLog.h"
#include "frame/MainFrame.h"
#include "kyTrade/OrderUtil.h"
#include "program/Browser.h"
#include "program/NoticeDialogs.h"
#include "resources/dialogs/TradeLogin.h"
#include "resources/pictures/TradeLogin.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Login.h"
#include "resources/texts/TradeLogin.h"
#include "trade/login/Certificates.h"
#include "trade/login/MgrLm2.h"
#include "trade/login/WebFunctions.h"
#include "ui/MessageBox.h"
#include "ui/OpenDialogs.h"

namespace
{
WndPtr<CDialog> startMessage, certificateNotice, greeting;

void ShowBeside(WndPtr<CDialog>& shown, std::unique_ptr<CDialog> dialog)
{
    // The earlier window of this kind goes first. If the new one cannot be created, its unique_ptr
    // frees it and nothing is shown; otherwise ownership passes to the window.
    if (shown) shown->DestroyWindow();
    if (!dialog->CreateModeless()) return;
    shown = &GiveToWindow(std::move(dialog));
    shown->ShowWindow(true);
}

// With all that is in it: a part may ask him too. Main windows hear who trades for their bars alone.
bool IsForTrading(const CWnd* window)
{
    // The search climbs from parent to parent until it meets a registered window or one of these
    // ends. A button in a form is not registered itself, but its form is, so the button counts as
    // well.
    if (!window || window == GetFrameMgr() || dynamic_cast<const CMainFrame*>(window)) return false;
    const bool speaksForIt = window == GetMgrLm2() || window == DealMgr();
    return speaksForIt || DealMgr()->HasNotifyWnd(window->GetSafeHwnd()) || IsForTrading(window->GetParent());
}

// Whatever a form, a ladder, a list or his login waits for. What he is asked inside such a dialog ends with it.
void EndTradeDialogs()
{
    std::vector<const CWnd*> ended;
    // A window is his if it serves trading, or if its top-level window is a dialog that this loop
    // has already ended.
    const auto isHis = [&ended](HWND each) {
        CWnd* const window = FromHandle(each);
        return window && (IsForTrading(window) || std::ranges::count(ended, window->GetTopLevel()) > 0);
    };
    for (CDialog* const open : GetOpenDialogs()) {
        // A dialog also counts by the windows that wait for it. If a form opened A and A opened B,
        // A ends for the form's sake and B because A is in the list; this needs A to come before B
        // in GetOpenDialogs.
        if (!isHis(open->GetSafeHwnd()) && std::ranges::none_of(GetWaitingWindows(*open), isHis)) continue;
        ended.push_back(open);
        open->EndDialog(DialogResult::Cancel);
    }
}

class CNoCAConfirmDlg : public CDialog
{
    using Item = dialog::NoCertificate;

public:
    CNoCAConfirmDlg(CWnd* owner, CString identity, bool hasPage)
        : CDialog(Item::Id, owner), identity_(std::move(identity)), hasPage_(hasPage)
    {
    }

protected:
    bool OnInitDialog() override
    {
        GetDlgItem(Item::Account)->SetWindowText(MaskAccount(identity_));
        // Without a page there is nothing to go to, so the button that would open it is hidden.
        GetDlgItem(Item::Ok)->ShowWindow(hasPage_);
        return true;
    }

private:
    const CString identity_;
    const bool hasPage_;
};

bool LacksCredit(const AccInfo& account)
{
    // The credit code means something only when the data has arrived; without it an account is not
    // reported as lacking credit.
    return account.hasCreditData && (account.credit == 5 || account.credit == 9);
}

// GatherRows and GetStateText both use this, so an account listed for its state also shows the
// warning text.
bool NeedsAttention(int state) { return state == 5 || state == 6 || state == 7 || state == 9; }

TextId GetStateText(int state)
{
    switch (state) {
    case 1: return text::CreditNormalListed;
    case 2: return text::CreditNormalCounter;
    case 4: return text::AccountClosed;
    case -1: return text::CreditUnknown;
    // Codes without a case of their own end here: 5 gives the warning, while 0, 3 or 8 count as
    // normal.
    default: return NeedsAttention(state) ? text::CreditAttention : text::CreditNormal;
    }
}

TextId GetCreditText(const AccInfo& account)
{
    // Missing data and negative codes are unknown rather than a warning. With data, 9 gives the
    // warning, 3 is normal and -1 is unknown.
    if (!account.hasCreditData || account.credit < 0) return text::CreditUnknown;
    return LacksCredit(account) ? text::CreditAttention : text::CreditNormal;
}
} // namespace

void ShowStartMessage(CWnd& frame, const HtmlTextMessage& message)
{
    // An empty message leaves an earlier one standing, because ShowBeside is not reached.
    if (!message.IsEmpty()) ShowBeside(startMessage, std::make_unique<CStartMessageDlg>(&frame, message));
}

void ShowNoticeDialog(CWnd& frame, const CString& html)
{
    // The same dialog class as the start message, but in a slot of its own, so neither notice
    // closes the other.
    ShowBeside(certificateNotice,
               std::make_unique<CStartMessageDlg>(&frame, HtmlTextMessage{.html = html}, text::CertificateNotice));
}

void ShowBirthdayGreeting(CWnd& frame, const CString& name)
{
    ShowBeside(greeting, std::make_unique<CBirthdayDlg>(&frame, name));
}

void CloseUserNotices()
{
    // The start message is left open, since it comes from the service and is not about this user.
    for (const WndPtr<CDialog>& notice : {certificateNotice, greeting})
        if (notice) notice->DestroyWindow();
    EndTradeDialogs();
    // The frames are counted from 0 until GetMainFrame returns null.
    for (int place = 0; CMainFrame* const frame = GetFrameMgr()->GetMainFrame(place); ++place)
        frame->GetStatusBar().ShowTimedText({}, 0); // that names his last order
}

void VerifyNoCAConfirm(const CString& service, const CString& identity)
{
    const CString page = GetServiceAddress(ServiceAddress::Certificates, service);
    CNoCAConfirmDlg dialog(GetFrameMgr()->GetActiveFrame(), identity, !page.empty());
    // The page is tested again because a hidden button does not by itself rule out an Ok.
    if (GetFrameMgr()->DoModalDialog(dialog) == DialogResult::Ok && !page.empty()) OpenUrlInBrowser(page);
}

// --- Dialogs with a request

CBruxRequestDlg::CBruxRequestDlg(DialogId id, CWnd* owner, AccInfo account)
    : CDialog(id, owner), account_(std::move(account))
{
}

// A second wish to close does not wait for the first one's reply.
void CBruxRequestDlg::MakeRequest(const CString& endpoint, std::vector<CString> values, DialogResult end,
                                  CRequestWnd::Answer answer)
{
    constexpr int kPatience = 30;
    // The user may have changed while the dialog stood open. If the account is no longer his, a
    // request is already running or the request window cannot be made, the dialog closes without
    // calling answer, so its result does not prove that anything was sent.
    const bool isHis = DealMgr()->BuildRequestAccInfo(account_.kind, account_.tradeID).has_value();
    if (!isHis || requests_.GetSafeHwnd() || !requests_.Create(*this)) return EndDialog(end);
    // The buttons are off until the reply, so nobody presses one twice; a close by another way
    // comes back here and ends the dialog at once.
    for (CWnd* const control : GetChildren())
        if (dynamic_cast<CButton*>(control)) control->EnableWindow(false);
    const RequestPtr request = LmpRequest_MIXQueryData(*DealMgr()->GetTSObject(), endpoint, std::move(values));
    request->SetAccountInfo(account_);
    requests_.Ask(request, kPatience, [=, this](const ResultPtr& result) {
        // The answer runs before the dialog ends, because it may show a message box that has this
        // dialog as its owner.
        answer(result);
        EndDialog(end);
    });
}

CBruxFutOrderAmountDlg::CBruxFutOrderAmountDlg(CWnd* owner, AccInfo account, CTime now)
    : CBruxRequestDlg(dialog::FuturesOrderAmount::Id, owner, std::move(account)), now_(now)
{
}

bool CBruxFutOrderAmountDlg::OnInitDialog()
{
    using Item = dialog::FuturesOrderAmount;
    const CString amount = COrderUtil::ConvertNumber(account_.orderAmount);
    const std::vector<CString> lines{text::OrderAmountIntro,
                                     Format(text::OrderAmountLine, MaskAccount(account_.tradeID), amount),
                                     text::OrderAmountAdvice};
    SetWindowText(text::ApplicationTitle);
    GetDlgItem(Item::Notice)->SetWindowText(Join(lines, "\n\n"));
    GetDlgItem(Item::Ok)->SetWindowText(text::OrderAmountAgreed);
    return true;
}

void CBruxFutOrderAmountDlg::OnOK()
{
    // The amount goes out in hundredths, padded with zeros to 13 digits, and is followed by the 14
    // digits of now_, the time given to the constructor. An amount of 50000 becomes 0000005000000.
    const CString agreed = Format("%013.0f%s", account_.orderAmount * 100, now_.Format("%Y%m%d%H%M%S"));
    const std::vector<CString> values{"I", "17", account_.hasOrderAmount ? "Y" : "N", "", agreed, "1", "", "", ""};
    MakeRequest("eSignFutureAgreement", values, DialogResult::Ok, [this](const ResultPtr& result) {
        // A missing or bad result and a good one without rows both leave this empty, and are then
        // described as a failure.
        const std::vector<CXmlNode> rows =
            result && result->IsGood() ? result->GetData().GetChildren() : std::vector<CXmlNode>();
        CString failure = rows.empty() ? DescribeFailure(result) : CString();
        for (const CXmlNode& row : rows) {
            // A row's ErrCode counts unless it is 0000; then its RStatus does. Only D000 passes:
            // 0000 with D000 is good, while 0000 with another status is reported with that status.
            // Of several failed rows the last one is shown.
            const CString code = row.GetAttribute(row.GetAttribute("ErrCode") != "0000" ? "ErrCode" : "RStatus");
            if (code != "D000") failure = code + ":" + row.GetAttribute("ErrMsg");
        }
        if (!failure.empty()) ShowMessage(this, failure, MB_ICONSTOP);
    });
}

CBruxPwdRemindDlg::CBruxPwdRemindDlg(CWnd* owner, AccInfo account)
    : CBruxRequestDlg(dialog::PasswordReminder::Id, owner, std::move(account))
{
}

bool CBruxPwdRemindDlg::OnInitDialog()
{
    SetWindowText(text::ApplicationTitle);
    return true;
}

// Only closing by Cancel sends the mark. EndTradeDialogs calls EndDialog directly and so does not
// come through here. A failure is merely logged, and the dialog closes all the same.
void CBruxPwdRemindDlg::OnCancel()
{
    MakeRequest(
        "eChangePwdMark", {"1", Replace(account_.userID, "-", "")}, DialogResult::Cancel, [](const ResultPtr& result) {
            if (!result || !result->IsGood()) TradeLog.Error("The reminder was not noted: %s", DescribeFailure(result));
        });
}

// Each group gives exactly two values, its count and its list, even when it is empty, so the later
// positions never move. Two accounts, none and one give "2", "a|1,b|2", "0", "", "1", "c|3".
std::vector<CString> ListAccountsToSign(const std::array<std::vector<AccInfo>, 3>& groups)
{
    std::vector<CString> values;
    for (const std::vector<AccInfo>& accounts : groups) {
        std::vector<CString> entries;
        for (const AccInfo& account : accounts)
            entries.push_back(account.userID + "|" + account.tradeID);
        values.push_back(std::to_string(entries.size()));
        values.push_back(Join(entries, ","));
    }
    return values;
}

CBruxSignCenterTrustDlg::CBruxSignCenterTrustDlg(CWnd* owner, std::vector<AccInfo> accounts, CString page)
    : CBruxRequestDlg(dialog::SignTrust::Id, owner, accounts.at(0)), accounts_(std::move(accounts)),
      page_(std::move(page))
{
    On(dialog::SignTrust::Sign, &CBruxSignCenterTrustDlg::Sign);
}

bool CBruxSignCenterTrustDlg::OnInitDialog()
{
    constexpr int kBody = 651, kMargin = 7;
    // The page fills the space between the margins, down to just above the Ok button. If it cannot
    // be created, the dialog still opens without it.
    const int buttons = ScreenToClient(GetDlgItem(dialog::SignTrust::Ok)->GetWindowRect().TopLeft()).y;
    if (!body_.Create(*this, kBody, {kMargin, kMargin, GetClientRect().right - kMargin, buttons - kMargin}))
        return true;
    if (page_.empty()) body_.SetHtmlText(text::SignTrustNotice);
    else body_.SetHtmlUrl(page_);
    return true;
}

void CBruxSignCenterTrustDlg::Sign()
{
    constexpr std::size_t kUnused = 16;
    const auto pick = [this](AccountKind market) {
        std::vector<AccInfo> accounts = accounts_;
        std::erase_if(accounts, [market](const AccInfo& account) { return account.kind != market; });
        return accounts;
    };
    std::vector<CString> values =
        ListAccountsToSign({pick(AccountKind::Securities), pick(AccountKind::Futures), pick(AccountKind::HongKong)});
    // The three groups give 6 values; resizing fills up to 16 with empty ones, so the two that
    // follow stand at places 16 and 17.
    values.resize(kUnused);
    values.insert(values.end(), {"20", "RNOXEQH@RAZLGOL120"});
    // The dialog ends with Yes whether or not an address came back, so Yes says only that he asked
    // to sign.
    MakeRequest("eSignCenterTrust", values, DialogResult::Yes, [this](const ResultPtr& result) {
        const CString address = ReadWebAddress(result);
        if (address.empty()) ShowMessage(this, DescribeFailure(result), MB_ICONSTOP);
        else OpenUrlInBrowser(address);
    });
}

// --- The state of the accounts

CBruxCreditStatusDlg::CBruxCreditStatusDlg(CWnd* owner) : CDialog(dialog::CreditStatus::Id, owner) {}

// Returns how many rows there are to show, 0 for none. Rows are added to those already there, so a
// second call would list accounts twice.
int CBruxCreditStatusDlg::GatherRows(const std::vector<AccInfo>& accounts)
{
    for (const AccInfo& account : accounts)
        if (account.kind == AccountKind::Securities && (LacksCredit(account) || NeedsAttention(account.state)))
            rows_.push_back(account);
    std::ranges::sort(rows_, {}, &AccInfo::tradeID);
    return static_cast<int>(rows_.size());
}

bool CBruxCreditStatusDlg::OnInitDialog()
{
    constexpr int kReport = 1162;
    for (int column = 0;
         const TextId title : {text::CreditAccountColumn, text::CreditStateColumn, text::CreditRightColumn})
        report_.GetColumns().Add(column++, title, 120);
    for (const AccInfo& account : rows_) {
        CXTPReportRecord& row = report_.GetRecords().Add(std::make_shared<CXTPReportRecord>());
        row.AddItem<CXTPReportRecordItemText>(account.tradeID);
        // The two texts must stay in the order of the columns above, state before credit. Only the
        // warning text turns red, so one cell can be red beside a normal one.
        for (const TextId state : {GetStateText(account.state), GetCreditText(account)}) {
            CXTPReportRecordItem& item = row.AddItem<CXTPReportRecordItemText>(CString(state));
            if (state.value == text::CreditAttention.value) item.textColor = RGB(255, 0, 0);
        }
    }
    CWnd& area = *GetDlgItem(dialog::CreditStatus::Area);
    report_.Create(area, kReport, area.GetClientRect());
    report_.Populate();
    report_.FitColumns(CXTPReportControl::Fit::Stretch);
    GetDlgItem(dialog::CreditStatus::Ok)->SetFocus();
    // False tells the dialog manager that the focus has been set here and must not be moved.
    return false;
}

// --- His birthday

CBirthdayDlg::CBirthdayDlg(CWnd* owner, CString name) : CDialog(dialog::Birthday::Id, owner), name_(std::move(name)) {}

bool CBirthdayDlg::OnInitDialog()
{
    GetDlgItem(dialog::Birthday::Cake)->SetBitmap(CBitmap(bitmap::BirthdayCake));
    GetDlgItem(dialog::Birthday::Greeting)->SetWindowText(Format(text::BirthdayGreeting, name_));
    // Called once by hand, so the text is there before the first tick a second later.
    CountDown();
    clock_.Start(1'000);
    return true;
}

void CBirthdayDlg::CountDown()
{
    // The number is shown first and lowered afterwards. From 3 it shows 3, 2 and 1, and the tick
    // after that closes the window. The dialog is modeless, hence DestroyWindow and not EndDialog.
    if (seconds_ == 0) return DestroyWindow();
    GetDlgItem(dialog::Birthday::Countdown)->SetWindowText(Format(text::ClosesInSeconds, seconds_--));
}
