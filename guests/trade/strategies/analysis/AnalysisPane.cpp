/*
 * Shows the figures of a strategy as a chart or a table, and holds what they are calculated from:
 * the legs, the width of the range and the days. SetLegs changes the legs and their box but
 * calculates nothing; Recalculate runs the model and then refreshes the days and both views.
 * Choosing another metric or leg shows figures that are already there, while another number of
 * days calculates again. Chart and table read the same model_.
 */
#include "trade/strategies/analysis/AnalysisPane.h"

#include "resources/dialogs/Strategies.h"
#include "trade/strategies/analysis/MetricNames.h"
#include "ui/DC.h"

namespace
{
using Control = dialog::StrategyAnalysis;

// Places in the leg box, in the order in which FillLegBox adds them. From FirstLeg on, the place
// less 2 is the leg, so place 3 is leg 1.
enum LegChoice { AllLegs, Whole, FirstLeg };
constexpr int kTable = 7016;
} // namespace

// Stands for all points of the table, by their rows.
class CStrategyAnalysisPane::CPointRow : public CXTPReportRecord
{
public:
    explicit CPointRow(const CStrategyAnalysisPane& pane) : pane_(pane)
    {
        // One item more than there are metrics, because column 0 is the level.
        for (int column = 0; column <= kMetrics; ++column)
            AddItem<CXTPReportRecordItemText>();
    }

    void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override
    {
        const CStrategyModel& model = pane_.model_;
        // ShowTable keeps the old number of rows while the model has no points, so rows beyond the
        // model can be asked for. They stay blank.
        if (cell.row < 0 || cell.row >= model.GetPointCount()) return metrics.text.clear();
        if (cell.GetItemIndex() == 0) {
            metrics.text = std::to_string(model.GetSeries().lowest + cell.row);
            return;
        }
        const auto metric = static_cast<Metric>(cell.GetItemIndex() - 1);
        // A table row has room for one run only, so the choice of all legs shows the whole here.
        const double value = model.GetValue(metric, pane_.GetRun().value_or(model.GetWhole()), cell.row);
        metrics.text = Format(metric == Metric::PayOff ? "%.0f" : "%.4f", value);
    }

private:
    const CStrategyAnalysisPane& pane_;
};

CStrategyAnalysisPane::CStrategyAnalysisPane(CWnd* owner)
    : CXTResizeDialog(Control::Id, owner), metric_(this, Control::Metric), legs_(this, Control::Legs),
      days_(this, Control::Days), slider_(this, Control::DaysSlider), tabs_(this, Control::Tabs)
{
    using Me = CStrategyAnalysisPane;
    On(Control::Metric, CBN_SELCHANGE, &Me::ShowResult);
    On(Control::Legs, CBN_SELCHANGE, &Me::ShowResult);
    On(Control::Days, EN_CHANGE, &Me::OnDaysTyped);
    On(Control::DaysSlider, SLN_POSITION, &Me::SetDays);
    On(Control::Tabs, TCN_SELCHANGE, &Me::OnTab);
}

CStrategyAnalysisPane::~CStrategyAnalysisPane() { DestroyWindow(); }

bool CStrategyAnalysisPane::OnInitDialog()
{
    constexpr int kLevelWidth = 70, kWidth = 84;
    SetResize(kWhole, {Control::Tabs.value});
    for (int metric = 0; metric < kMetrics; ++metric)
        metric_.AddString(GetMetricName(static_cast<Metric>(metric)));
    // The names were added in the order of Metric, so a place in the box casts straight to a
    // metric.
    metric_.SetCurSel(0);

    chart_.Create({.parent = &tabs_, .style = WS_CHILD});
    table_.Create(tabs_, kTable);
    table_.GetColumns().Add(0, text::AnalysisLevel, kLevelWidth).alignment = DT_RIGHT;
    for (int metric = 0; metric < kMetrics; ++metric) {
        CXTPReportColumn& column =
            table_.GetColumns().Add(metric + 1, GetMetricName(static_cast<Metric>(metric)), kWidth);
        column.alignment = DT_RIGHT;
        if (metric > 0) column.groupCaption = text::AnalysisGreeks;
    }
    // A row's number is its distance from the lowest level. Sorting would break that.
    for (const auto& column : table_.GetColumns().GetAll())
        column->isSortable = false;
    tabs_.InsertItem(text::AnalysisChart, &chart_);
    tabs_.InsertItem(text::AnalysisTable, &table_);
    tabs_.SetCurSel(0);
    SetLegs({});
    Recalculate(ranges_);
    return false;
}

void CStrategyAnalysisPane::SetLegs(const OrderArray& orders)
{
    std::vector<const COrder*> before;
    for (const CStrategyModel::Leg& leg : model_.GetLegs())
        before.push_back(leg.order.get());
    // The old legs are noted before this call replaces them. Their addresses are only compared
    // afterwards, so it does not matter if an order is gone by then. The same orders in the same
    // sequence keep his days; any other list sets them back to 0.
    model_.SetLegs(orders);
    FillLegBox();
    if (!std::ranges::equal(before, orders, {}, {}, &std::shared_ptr<COrder>::get)) holdingDays_ = 0;
}

void CStrategyAnalysisPane::FillLegBox()
{
    const int chosen = legs_.GetCurSel();
    legs_.ResetContent();
    legs_.EnableWindow(!model_.GetLegs().empty());
    if (model_.GetLegs().empty()) return;
    legs_.AddString(text::AnalysisAll);
    legs_.AddString(text::AnalysisWhole);
    for (int leg = 0; leg < std::ssize(model_.GetLegs()); ++leg)
        legs_.AddString(model_.GetRunName(leg));
    // The choice is kept by place, not by leg. With place 4 chosen and two legs left there are
    // four entries, 0 to 3, so it falls back to all.
    legs_.SetCurSel(chosen >= 0 && chosen < legs_.GetCount() ? chosen : AllLegs);
}

std::optional<int> CStrategyAnalysisPane::GetRun() const
{
    const int chosen = legs_.GetCurSel();
    // An empty box has no selection, -1, and counts as all too.
    if (chosen <= AllLegs) return std::nullopt;
    return chosen == Whole ? model_.GetWhole() : chosen - FirstLeg;
}

void CStrategyAnalysisPane::Recalculate(double ranges)
{
    ranges_ = ranges;
    // The model goes first: ShowDays reads its most days and ShowResult its points.
    model_.Calculate(ranges, holdingDays_);
    ShowDays();
    ShowResult();
}

void CStrategyAnalysisPane::ShowResult()
{
    const bool isChart = tabs_.GetCurSel() == 0;
    const auto metric = static_cast<Metric>(std::max(metric_.GetCurSel(), 0));
    // The table has a column for each metric, so the metric box serves the chart alone. The days
    // can be changed for the table and for the pay-off curve, but not while the chart shows a
    // Greek.
    const bool countsDays = !isChart || metric == Metric::PayOff;
    metric_.EnableWindow(isChart);
    days_.EnableWindow(countsDays);
    slider_.EnableWindow(countsDays);
    chart_.Show(metric, GetRun());
    ShowTable();
}

// The levels that he looks at stay where they are, whatever the lowest one is now.
void CStrategyAnalysisPane::ShowTable()
{
    const int count = model_.GetPointCount();
    // Legs without points mean that the calculation gave no figures. Leaving here keeps
    // tableLowest_ and the scroll position for the next one that does.
    if (count == 0 && !model_.GetLegs().empty()) return table_.RedrawControl(); // its rows are empty for a while
    // If the lowest level falls from 17000 to 16900, moved is 100, and level 17050 goes from row
    // 50 to row 150.
    const int lowest = model_.GetSeries().lowest, moved = std::exchange(tableLowest_, lowest) - lowest;
    const int chosen = table_.GetFocusedRow(), top = table_.GetTopRow();
    table_.SetVirtualMode(std::make_shared<CPointRow>(*this), count);
    if (moved == 0 || count == 0 || (chosen < 0 && top == 0)) return;
    if (chosen >= 0) table_.SetFocusedRow(std::clamp(chosen + moved, 0, count - 1));
    table_.SetTopRow(std::clamp(top + moved, 0, count - 1));
}

// --- How long he holds it

void CStrategyAnalysisPane::ShowDays()
{
    // Days beyond the most are cut for display only; holdingDays_ keeps its value.
    const int most = model_.GetMostDays(), days = holdingDays_ > 0 ? std::min(holdingDays_, most) : most;
    slider_.SetRange(std::min(1, most), most);
    if (slider_.GetPos() != days) slider_.SetPos(days);
    // Written only when different, because a change of the text can come back through OnDaysTyped
    // and start another calculation.
    if (ToInt(days_.GetWindowText()) != days) days_.SetWindowText(std::to_string(days));
}

void CStrategyAnalysisPane::SetDays(int days)
{
    if (days == holdingDays_ || model_.GetMostDays() == 0) return;
    holdingDays_ = days;
    Recalculate(ranges_);
}

// While he types there may be nothing yet.
void CStrategyAnalysisPane::OnDaysTyped()
{
    const int days = ToInt(days_.GetWindowText());
    // Too large a number is replaced by the days in force. Zero or less changes nothing, so the
    // box may differ from holdingDays_ until he types on.
    if (days > model_.GetMostDays()) ShowDays();
    else if (days > 0) SetDays(days);
}
