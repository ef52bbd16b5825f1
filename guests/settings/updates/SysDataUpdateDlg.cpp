/*
 * Lets the customer tick what is to be read anew and reads it on a worker thread behind a modal
 * dialog. Each of the three pages lists its own kind of checks, and Update hands the ticked ones
 * of the page in front to CUpdateBusyDlg. The worker calls the data server and posts the names of
 * what succeeded back to that dialog. When the dialog's window goes, the worker is stopped and
 * waited for.
 */
#include "settings/updates/SysDataUpdateDlg.h"

#include "RvProxy/Reload.h"
#include "RvProxy/RvProxy.h"
#include "resources/texts/Login.h"
#include "resources/texts/Program.h"
#include "ui/MessageBox.h"

namespace
{
inline constexpr Message<void(std::vector<CString> names)> WM_WORKER_DONE{1447};

std::vector<UpdateCheck> ListChecks(CUpdateCheckListPage::Kind kind)
{
    if (kind == CUpdateCheckListPage::Kind::Groups) return {{text::SymbolGroups, kRefreshGroups}};
    if (kind == CUpdateCheckListPage::Kind::Settings)
        return {{text::NewsGroups, kRefreshNews},
                {text::Exchange, kRefreshExchanges},
                {text::SystemConfiguration, kRefreshSystem}};
    // Here the ids are those of exchanges, while the other two kinds carry parts for
    // RvRefreshSetting. The ids alone don't tell which, so the kind has to go with them as far as
    // Refresh.
    std::vector<UpdateCheck> exchanges;
    for (const ExchangeInfo& exchange : RvGetExch())
        exchanges.push_back({exchange.name, exchange.id});
    return exchanges;
}

// Exchanges one after the other, so that what has come counts when he gives up.
std::vector<CString> Refresh(CUpdateCheckListPage::Kind kind, const std::vector<UpdateCheck>& chosen,
                             const CEvent& stop)
{
    std::vector<CString> names;
    for (const UpdateCheck& check : chosen) {
        // The two calls report success differently: RvRefreshSetting has succeeded only when it
        // gives back the id that was asked for.
        const bool isDone = kind == CUpdateCheckListPage::Kind::Symbols ? RvRefreshSymbol(check.id, stop)
                                                                        : RvRefreshSetting(check.id, stop) == check.id;
        // Tested before the name is added, so a check during which the stop came is not counted.
        // With three chosen and a stop during the second, only the first name is returned.
        if (stop.IsSet()) break;
        if (isDone) names.push_back(check.name);
    }
    return names;
}
} // namespace

// --- What can be chosen

CUpdateCheckListPage::CUpdateCheckListPage(Kind kind) : CDialog(Item::Id), kind_(kind)
{
    On(Item::All, &CUpdateCheckListPage::CheckAll);
}

bool CUpdateCheckListPage::OnInitDialog()
{
    checks_ = ListChecks(kind_);
    for (const UpdateCheck& check : checks_)
        list_.AddString(check.name);
    CheckAll();
    return true;
}

void CUpdateCheckListPage::CheckAll()
{
    for (int row = 0; row < list_.GetCount(); ++row)
        list_.SetCheck(row, true);
}

std::vector<UpdateCheck> CUpdateCheckListPage::GetChosen() const
{
    std::vector<UpdateCheck> chosen;
    // Row n of the list box is checks_[n], because OnInitDialog adds the names in that order. A
    // list that sorts its rows would break this.
    for (int row = 0; row < list_.GetCount(); ++row)
        if (list_.GetCheck(row)) chosen.push_back(checks_[row]);
    return chosen;
}

// --- While it is read

CUpdateBusyDlg::CUpdateBusyDlg(CWnd* owner, CUpdateCheckListPage::Kind kind, std::vector<UpdateCheck> chosen)
    : CDialog(Item::Id, owner), kind_(kind), chosen_(std::move(chosen))
{
    On(WM_WORKER_DONE, &CUpdateBusyDlg::OnDone);
    On(Item::Abandon, [this] { OnCancel(); });
    On(Item::Leave, [this] { OnCancel(); });
}

bool CUpdateBusyDlg::OnInitDialog()
{
    GetDlgItem(Item::Busy)->SetRange(0, 0);
    // The worker gets copies and the window handle, and so never touches the dialog object. The
    // result is posted, not sent: OnDestroy waits for this thread, and a sent message would wait
    // for the window's thread in turn.
    worker_ = CWorkerThread([kind = kind_, chosen = chosen_, window = GetSafeHwnd()](const CEvent& stop) {
        PostMessage(window, WM_WORKER_DONE(Refresh(kind, chosen, stop)));
    });
    return true;
}

void CUpdateBusyDlg::OnDone(std::vector<CString> names)
{
    // One step, and that one taken, makes a full bar out of the range without extent that was set
    // at the start.
    GetDlgItem(Item::Busy)->SetRange(0, 1);
    GetDlgItem(Item::Busy)->SetPos(1);
    GetDlgItem(Item::State)->SetWindowText(text::DataUpdated);
    GetDlgItem(Item::Result)->SetWindowText(names.empty() ? CString(text::NothingUpdated) : Join(names, "\r\n"));
    GetDlgItem(Item::Abandon)->EnableWindow(false);
    // Enabled before it gets the focus, as a disabled button can't take it.
    GetDlgItem(Item::Leave)->EnableWindow(true);
    GetDlgItem(Item::Leave)->SetFocus();
}

// --- The dialog

CSysDataUpdateDlg::CSysDataUpdateDlg(CWnd* owner) : CDialog(Item::Id, owner)
{
    On(Item::Update, &CSysDataUpdateDlg::Update);
}

bool CSysDataUpdateDlg::OnInitDialog()
{
    // In the order of pages_. Update uses the number of the selected tab as an index into that
    // array.
    constexpr TextId kTitles[] = {text::DataSettings, text::SymbolData, text::SymbolGroups};
    for (int place = 0; CUpdateCheckListPage* const page : pages_) {
        page->SetOwner(&tabs_);
        if (!page->CreateModeless()) return false;
        tabs_.InsertItem(kTitles[place++], page);
    }
    tabs_.SetCurSel(0);
    return true;
}

void CSysDataUpdateDlg::Update()
{
    // With no tab selected GetCurSel gives -1, which becomes the first page. Ticks on the other
    // two pages are ignored.
    const CUpdateCheckListPage& page = *pages_[std::max(tabs_.GetCurSel(), 0)];
    std::vector<UpdateCheck> chosen = page.GetChosen();
    if (chosen.empty()) return ShowMessage(this, text::ChooseUpdate, MB_ICONINFORMATION), void();
    CUpdateBusyDlg(this, page.GetKind(), std::move(chosen)).DoModal();
}
