/*
 * Shows the customer's rights and the versions of his programs on two tabs of one modeless window.
 * Show creates the window when there is none and otherwise brings the existing one forward. The
 * pages are created and destroyed with it, so each new window reads the rights again. Closing only
 * hides it while a download runs, because destroying the versions page would stop the download.
 */
#include "settings/updates/UserDetailDlg.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "base/LoginInfo.h"
#include "kyUI/SmallEdits.h"
#include "resources/texts/Program.h"
#include "ui/Topmost.h"

namespace
{
constexpr int kHidden = 4; // characters of his name, from bystanders

CString WriteDate(const CString& date)
{
    const int day = ToInt(date);
    // The number is read as year, month and day: 20301231 / 10000 is 2030, 203012 % 100 is 12 and
    // the last two digits are 31. Zero stands for no date.
    return day == 0 ? CString() : Format("%04d/%02d/%02d", day / 10'000, day / 100 % 100, day % 100);
}

// With what he has of it, if that is not all. Empty for an exchange that the program does not show.
CString GetExchangeName(const RightsRecord& right)
{
    for (const ExchangeInfo& exchange : RvGetExch())
        if (exchange.id == ToInt(right.id)) return Trim(exchange.name + " " + right.exchangeTitle);
    return right.exchangeTitle;
}
} // namespace

bool CUserRightsPage::OnInitDialog()
{
    rights_.InsertColumn(0, text::RightName, 210);
    rights_.InsertColumn(1, text::RightBegins, 100);
    rights_.InsertColumn(2, text::RightEnds, 100);
    for (int row = 0; const RightsRecord& right : KYSGetLoginInfoAuth(RightsKind::Exchanges)) {
        const CString name = GetExchangeName(right);
        if (!right.valid || name.empty()) continue;
        rights_.InsertItem(row, name);
        rights_.SetItemText(row, 1, WriteDate(right.startDate));
        // The row advances only here, so records that were skipped leave no gaps.
        rights_.SetItemText(row++, 2, WriteDate(right.endDate));
    }
    return true;
}

void CUserDetailDlg::Show(CWnd* owner, Page page)
{
    SetOwner(owner);
    if (!GetSafeHwnd() && !CreateModeless()) return;
    ShowWindow(true);
    BringForward(*this);
    // Page has to keep the order in which OnInitDialog inserts the tabs.
    pages_.SetCurSel(static_cast<int>(page));
}

bool CUserDetailDlg::OnInitDialog()
{
    SetResize(kWhole, {Item::Pages.value});
    SetResize(kBottomRight, {Item::Ok.value});
    GetDlgItem(Item::UserName)->SetWindowText(CBruxMaskEdit::FormatText(GetLoginInfo().userName, kHidden));
    for (CDialog* const page : {static_cast<CDialog*>(&rights_), static_cast<CDialog*>(&versions_)}) {
        page->SetOwner(&pages_);
        if (!page->CreateModeless()) return false;
    }
    pages_.InsertItem(text::UserRightsPage, &rights_);
    pages_.InsertItem(text::UserVersionPage, &versions_);
    return true;
}

void CUserDetailDlg::OnCancel()
{
    // The download reports to the window of the versions page, so that window has to stay alive
    // until the end.
    if (versions_.IsDownloading()) ShowWindow(false);
    else CXTResizeDialog::OnCancel();
}

void CUserDetailDlg::OnDestroy()
{
    rights_.DestroyWindow();
    versions_.DestroyWindow();
}
