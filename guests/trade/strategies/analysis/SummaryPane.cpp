/*
 * Fills a list of four columns, names and values in turn, from a calculated model, and keeps the
 * last valid range for the next calculation. A new range is stored first and then announced to the
 * parent, which reads it back and calls FillSummary with the outcome. The rows are fixed on
 * creation, and later only the two value columns are written, so the order of the text tables has
 * to match the row numbers used there.
 */
#include "trade/strategies/analysis/SummaryPane.h"

#include "kyTrade/OrderUtil.h"
#include "resources/dialogs/Strategies.h"
#include "resources/texts/Strategies.h"
#include "ui/MessageBox.h"

namespace
{
using Control = dialog::StrategySummary;

constexpr double kLeast = 0.5, kMost = 20;
constexpr int kRows = 10;
constexpr TextId kFigures[kRows] = {text::FigurePremium,
                                    text::FigureIndex,
                                    text::FigureReturn,
                                    text::FigureBreakEvens,
                                    text::FigureChance,
                                    text::FigureTarget,
                                    text::FigureTargetLevel,
                                    text::FigureRisk,
                                    text::FigureRiskLevel,
                                    text::FigureRatio};
constexpr TextId kGreeks[] = {
    text::MetricDelta, text::MetricGamma, text::MetricTheta, text::MetricVega, text::MetricRho};
// The Greeks take rows 0 to 4 of the right half; row 5 stays blank as a gap.
constexpr int kNeutralRow = 6;

CString DescribeLevels(const std::vector<double>& levels)
{
    std::vector<CString> texts;
    for (const double level : levels)
        texts.push_back(Format("%.2f", level));
    return Join(texts, ", ");
}
} // namespace

CStrategySummaryPane::CStrategySummaryPane(CWnd* owner)
    : CXTResizeDialog(Control::Id, owner), edit_(this, Control::Ranges), list_(this, Control::Figures)
{
    On(Control::Recalculate, &CStrategySummaryPane::Recalculate);
}

CStrategySummaryPane::~CStrategySummaryPane() { DestroyWindow(); }

bool CStrategySummaryPane::OnInitDialog()
{
    SetResize(kWhole, {Control::Figures.value});
    SetResize(kTopRight, {Control::Recalculate.value});
    edit_.SetRule({.least = kLeast, .most = kMost, .decimals = 1, .step = 0.5});
    edit_.SetNumber(ranges_);
    for (int column = 0; column < 4; ++column)
        list_.InsertColumn(column, " ", 100, column % 2 ? CListCtrl::Align::Right : CListCtrl::Align::Left);
    for (int row = 0; row < kRows; ++row) {
        list_.InsertItem(row, kFigures[row]);
        if (row < std::ssize(kGreeks)) list_.SetItemText(row, 2, kGreeks[row]);
    }
    list_.SetItemText(kNeutralRow, 2, text::FigureNeutral);
    return false;
}

void CStrategySummaryPane::OnSize(CSize size)
{
    constexpr int kBorder = 20, kColumns = 4;
    CXTResizeDialog::OnSize(size);
    // The list may not exist yet when the first size arrives. A list 420 wide gives four columns
    // of 100, and the 20 left over keep them clear of its edge.
    for (int column = 0; list_.GetSafeHwnd() && column < kColumns; ++column)
        list_.SetColumnWidth(column, (list_.GetClientRect().Width() - kBorder) / kColumns);
}

void CStrategySummaryPane::Recalculate()
{
    if (const std::optional<double> ranges = edit_.GetNumber()) {
        ranges_ = *ranges;
        // Sent, not posted: the parent asks for GetRanges within this call, so ranges_ has to be
        // set before it.
        SendMessage(GetParent()->GetSafeHwnd(), WM_RANGESCHANGED());
        return;
    }
    // What cannot be read as a number gives way to the last valid range, and nothing is
    // recalculated.
    edit_.SetNumber(ranges_);
    ShowMessage(GetTopLevel(), Format(text::StrategyRangeLimits, 0, static_cast<int>(kMost)), MB_ICONEXCLAMATION);
}

void CStrategySummaryPane::FillSummary(const CStrategyModel& model)
{
    const std::optional<OptionCalcEng::StatData>& stat = model.GetStat();
    GetDlgItem(Control::Recalculate)->EnableWindow(!model.GetLegs().empty());
    const auto money = [](double value, int decimals = 0) { return COrderUtil::ConvertNumber(value, decimals); };
    std::array<CString, kRows> figures;
    // The price of the index can be known before the other figures, so it is set first and carried
    // over into the full set below. Without a stat the other rows become empty.
    figures[1] = model.GetIndexPrice() > 0 ? COrderUtil::ConvertNumber(model.GetIndexPrice(), 2) : CString("--");
    if (stat)
        figures = {money(stat->premium, 2),
                   figures[1],
                   money(stat->expectedReturn, 2),
                   DescribeLevels(stat->breakEvens),
                   Format("%.2f%%", stat->profitProbability * 100),
                   money(stat->profitTarget),
                   Format("%.0f", stat->targetLevel),
                   money(stat->maximumRisk),
                   Format("%.0f", stat->riskLevel),
                   stat->maximumRisk > 0 ? Format("%.2f", stat->profitTarget / stat->maximumRisk)
                                         : CString(text::StrategyUnlimited)};
    // These replace texts set above and so must come after them. Indices 7 and 8 are the risk and
    // its level, 5 and 6 the target and its level; the ratio at 9 needs both sides and is dropped
    // in either case.
    if (stat && stat->losesOnlyBeyond) figures[7] = figures[8] = figures[9] = "--";
    if (stat && stat->earnsOnlyBeyond) figures[5] = figures[6] = figures[9] = "--";
    for (int row = 0; row < kRows; ++row)
        list_.SetItemText(row, 1, figures[row]);
    const CString unknown = model.GetLegs().empty() ? "0" : "--"; // legs without a price are not neutral
    for (int row = 0; row < std::ssize(kGreeks); ++row) {
        // One is added to skip Metric::PayOff: row 0 is Delta, row 4 is Rho.
        const auto metric = static_cast<Metric>(row + 1);
        const double value = stat ? model.GetValue(metric, model.GetWhole(), model.GetNearestPoint()) : 0;
        list_.SetItemText(row, 3, stat ? money(value, metric == Metric::Gamma ? 4 : 2) : unknown);
    }
    const std::optional<double> ratio = model.GetNeutralRatio();
    // Three cases: a ratio, figures without a ratio ("--"), and no figures, where the text is that
    // of the Greeks.
    list_.SetItemText(kNeutralRow, 3, ratio ? Format("%.2f", *ratio) : stat ? CString("--") : unknown);
}
