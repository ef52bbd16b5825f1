#include "trade/book/SelectAccountDlg.h"

#include "kyReport/EditItems.h"
#include "kyTrade/Allocation.h"
#include "kyTrade/DealMgr.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"

namespace
{
using Item = dialog::SelectAccounts;
constexpr int kByRatio = 1, kReportId = 1162;

bool IsTicked(const CXTPReportRecord& row) { return row.GetItem(CBruxSelectAccountDlg::Ticked)->isChecked; }

int GetPercent(const CXTPReportRecord& row)
{
    return static_cast<int>(std::min(row.GetItem<CVazRecItemEdit>(CBruxSelectAccountDlg::Percent)->GetValue(), 1000.0));
}
} // namespace

CBruxSelectAccountDlg::CBruxSelectAccountDlg(CWnd* owner, std::vector<AccInfo> accounts)
    : CDialog(Item::Id, owner), accounts_(std::move(accounts))
{
    On(Item::Alike, [this] { SetByRatio(false); });
    On(Item::ByRatio, [this] { SetByRatio(true); });
    report_.GetColumns().Add(Ticked, {}, 36).isEditable = true;
    report_.GetColumns().Add(Account, text::ConfirmAccount, 160);
    CXTPReportColumn& percent = report_.GetColumns().Add(Percent, CString(text::AllocationRatio) + " %", 70);
    percent.isEditable = true;
    percent.alignment = DT_RIGHT;
}

CBruxSelectAccountDlg::~CBruxSelectAccountDlg() = default;

int CBruxSelectAccountDlg::PrepareAllocation(const CString& allocation)
{
    const Allocation former = Allocation::Read(allocation);
    mode_ = former.isByRatio ? kByRatio : 0;
    report_.GetRecords().RemoveAll();
    for (const AccInfo& account : accounts_) {
        std::optional<int> percent;
        for (const auto& [tradeID, share] : former.shares)
            if (CompareNoCase(tradeID, account.tradeID) == 0) percent = share;
        CXTPReportRecord& row = report_.GetRecords().Add(std::make_shared<CXTPReportRecord>());
        row.AddItem<CVazRecItemCheck>(percent.has_value());
        row.AddItem<CXTPReportRecordItemText>(account.tradeID);
        row.AddItem<CVazRecItemEdit>(percent.value_or(0)).SetCanMinus(false);
    }
    return report_.GetRecords().GetCount();
}

CString CBruxSelectAccountDlg::AllocationText() const
{
    Allocation allocation{.isByRatio = mode_ == kByRatio};
    for (const auto& row : report_.GetRecords().GetAll())
        if (IsTicked(*row)) allocation.shares.emplace_back(row->GetItem(Account)->GetCaption(), GetPercent(*row));
    return allocation.Write();
}

bool CBruxSelectAccountDlg::OnInitDialog()
{
    CWnd& area = *GetDlgItem(Item::Area);
    report_.Create(area, kReportId, area.GetClientRect());
    SetByRatio(mode_ == kByRatio);
    return true;
}

void CBruxSelectAccountDlg::DoDataExchange(CDataExchange& dx) { dx(Item::Alike, mode_); }

void CBruxSelectAccountDlg::SetByRatio(bool byRatio)
{
    for (const auto& row : report_.GetRecords().GetAll())
        row->GetItem(Ticked)->isEditable = row->GetItem(Percent)->isEnabled = byRatio;
    report_.Populate();
}

void CBruxSelectAccountDlg::OnOK()
{
    constexpr int kAll = 100;
    if (!report_.CommitEdit() || !FromControls()) return;
    int sum = 0;
    for (const auto& row : report_.GetRecords().GetAll())
        sum += IsTicked(*row) ? GetPercent(*row) : 0;
    if (mode_ == kByRatio && sum != kAll) ShowMessage(this, text::AllocationNotWhole);
    else EndDialog(DialogResult::Ok);
}

bool AllocateOrder(CWnd& form, COrder& order)
{
    CBruxSelectAccountDlg dialog(form.GetTopLevel(), DealMgr()->GetAccounts(AccountKind::Securities));
    if (dialog.PrepareAllocation(order.AllocText) == 0 || dialog.DoModal() != DialogResult::Ok) return false;
    const CString allocation = dialog.AllocationText();
    order.AllocText = Allocation::Read(allocation).isByRatio ? allocation : CString();
    return true;
}
