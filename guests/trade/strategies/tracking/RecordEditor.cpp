/*
 * Lets the user correct a tracked strategy by hand, in a table with a row for each of its units
 * and two spin boxes for the gain and the loss. The dialog works on its own copy, item_:
 * OnInitDialog fills the table from it, and OnOK writes the table and the boxes back into it.
 * Nothing is stored here; the corrected strategy is there for the caller in GetItem.
 */
#include "trade/strategies/tracking/RecordEditor.h"

#include "kyReport/EditItems.h"
#include "resources/dialogs/Strategies.h"
#include "resources/texts/Rows.h"
#include "resources/texts/Strategies.h"
#include "ui/DC.h"

namespace
{
using Control = dialog::StrategyRecord;

constexpr KyroFieldReport kColumns[] = {
    {.itemIndex = CStrategyRecordEditSetting::Product, .title = text::TrackProduct, .width = 200},
    {.itemIndex = CStrategyRecordEditSetting::Cost,
     .title = text::TrackCost,
     .width = 100,
     .alignment = DT_RIGHT,
     .isEditable = true},
    {.itemIndex = CStrategyRecordEditSetting::Held,
     .title = text::TrackHeld,
     .width = 110,
     .alignment = DT_RIGHT,
     .isEditable = true},
};

// Less than 0: sold.
class CHeldItem : public CVazRecItemEdit
{
public:
    explicit CHeldItem(int held) : CVazRecItemEdit(held) { SetDP(0); }

protected:
    CString CheckValue(const ReportCell& cell, double value) const override
    {
        // The limit holds for both signs: -99,999 still goes on to the base check, -100,000 gets
        // the text.
        constexpr int kMost = 99'999;
        return std::abs(value) > kMost ? Format(text::RowTooLarge, kMost) : CVazRecItemEdit::CheckValue(cell, value);
    }
};
} // namespace

// The boxes take whole numbers, so a fraction is dropped: a Profit of 1500.75 comes up as 1500,
// and OnOK stores 1500.
CStrategyRecordEditSetting::CStrategyRecordEditSetting(CWnd* owner, const CStrategyHistoryItem& item)
    : CDialog(Control::Id, owner), item_(item), takeProfit_(static_cast<int>(item.Profit)),
      stopLoss_(static_cast<int>(item.Loss)), takeProfitBox_(this, Control::TakeProfit),
      stopLossBox_(this, Control::StopLoss)
{
}

CStrategyRecordEditSetting::~CStrategyRecordEditSetting() = default;

bool CStrategyRecordEditSetting::OnInitDialog()
{
    constexpr int kStep = 100;
    CWnd& area = *GetDlgItem(Control::Area);
    report_.Create(area, kReport.value, area.GetClientRect());
    CCustomReportHeader::InitHeader(report_, kColumns);
    // Row n stands for unit n, and the items of a row are added in the order of Column. OnOK finds
    // both by these positions, so a change of order here needs the same there.
    for (const CStrategyHistoryUnit& unit : item_.units) {
        CXTPReportRecord& row = report_.GetRecords().Add(std::make_shared<CXTPReportRecord>());
        row.AddItem<CXTPReportRecordItemText>(unit.GetName());
        auto& cost = row.AddItem<CVazRecItemEdit>(unit.Price);
        cost.SetDP(2);
        cost.SetCanMinus(false);
        row.AddItem<CHeldItem>(unit.Vol);
    }
    report_.Populate();
    takeProfitBox_.SetDelta(kStep);
    stopLossBox_.SetDelta(kStep);
    return true;
}

void CStrategyRecordEditSetting::DoDataExchange(CDataExchange& dx)
{
    // Neither amount can be negative: a loss of 5000 is entered as 5000, not as -5000.
    constexpr CDataExchange::Range kRange{0, 100'000'000};
    DDX_SpinBox(dx, takeProfitBox_, takeProfit_, kRange);
    DDX_SpinBox(dx, stopLossBox_, stopLoss_, kRange);
}

void CStrategyRecordEditSetting::OnOK()
{
    // Nothing reaches item_ before the table and both boxes have given their values; until then
    // the dialog stays open.
    if (!report_.CommitEdit() || !FromControls()) return;
    for (int place = 0; place < std::ssize(item_.units); ++place) {
        const CXTPReportRecord& row = *report_.GetRecords().GetAt(place);
        const double cost = row.GetItem(Cost)->GetNumber().value_or(0);
        const int held = static_cast<int>(row.GetItem(Held)->GetNumber().value_or(0));
        CStrategyHistoryUnit& unit = item_.units[place];
        // An untouched unit keeps its order, so later fills still count. One that was changed, or
        // was unknown and is now confirmed, lets go of it, or the next fill would be reckoned
        // against the corrected number.
        if (!unit.IsUnknown && std::pair(unit.Price, unit.Vol) == std::pair(cost, held)) continue;
        unit.Vol = held;
        unit.Price = cost;
        unit.IsUnknown = false;
        unit.EndOrder();
    }
    item_.Profit = takeProfit_;
    item_.Loss = stopLoss_;
    EndDialog(DialogResult::Ok);
}
