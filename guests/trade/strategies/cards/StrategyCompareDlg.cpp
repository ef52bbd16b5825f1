/*
 * Lists the candidates of a rule as rows of a report, works out their figures as quotes arrive and
 * hands back the packs of the selected rows. UpdateRows asks the rule for candidates, reuses rows
 * with the same legs, subscribes to the symbols and calls CalcMissing. That fills the rows whose
 * isKnown is false; a row becomes known once it has figures and all its legs have current quotes.
 * Quote notifications start a short timer that runs CalcMissing again while a row is still
 * unknown. Changing the range marks all rows unknown, so they take the same path.
 */
#include "trade/strategies/cards/StrategyCompareDlg.h"

#include "kyReport/Items.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeMessages.h"
#include "resources/dialogs/Strategies.h"
#include "resources/texts/Strategies.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"
#include "ui/WaitCursor.h"

#include <ranges>

namespace
{
using Control = dialog::StrategyCompare;

constexpr double kMostRanges = 20;
// Outlives the dialog, so the next one opens with the range used last.
double lastRanges = 2; // of any strategy

// These numbers are also the positions of the items in a row: CRow adds its items in this order,
// and its loops run from the first to the last column.
enum Column { Product, Premium, Return, Chance, Profit, Loss, Ratio, BreakEvens };
constexpr KyroFieldReport kColumns[] = {
    {.itemIndex = Product, .title = text::CompareProduct, .width = 214},
    {.itemIndex = Premium, .title = text::ComparePremium, .width = 80, .alignment = DT_RIGHT},
    {.itemIndex = Return, .title = text::CompareReturn, .width = 76, .alignment = DT_RIGHT},
    {.itemIndex = Chance, .title = text::CompareChance, .width = 70, .alignment = DT_RIGHT},
    {.itemIndex = Profit, .title = text::CompareProfit, .width = 90, .alignment = DT_RIGHT},
    {.itemIndex = Loss, .title = text::CompareLoss, .width = 90, .alignment = DT_RIGHT},
    {.itemIndex = Ratio, .title = text::CompareRatio, .width = 96, .alignment = DT_RIGHT},
    {.itemIndex = BreakEvens, .title = text::CompareBreakEvens, .width = 126, .alignment = DT_RIGHT},
};

// "B 20000 1月CALL"; an option that ends within the month tells its week.
CString DescribeLeg(const CStrategyPack::Leg& leg)
{
    constexpr int kSeries = 3;
    const CSymbolInfoFutOpt& contract = *leg.contract;
    const CString side(1, static_cast<char>(leg.side));
    if (!contract.isOption) return side + " " + contract.name;
    CString week, kind;
    if (!contract.week.empty()) {
        const CStaticKey key(contract.symbol);
        key.GetExtAttrField(kSeries, "V5", kind);
        key.GetExtAttrField(kSeries, "V6", week);
        // Kind "F" with week "2" gives "F2 ", as in "B 20000 1月F2 CALL"; any other kind gives "W2
        // ".
        week = (CompareNoCase(kind, "F") == 0 ? "F" : "W") + week + " ";
    }
    return Format("%s %.0f %d月%s%s", side, contract.strike, contract.month, week, contract.isCall ? "CALL" : "PUT");
}

CString DescribePack(const CStrategyPack& pack)
{
    CString text;
    for (const CStrategyPack::Leg& leg : pack.legs)
        text += (text.empty() ? "" : "／") + DescribeLeg(leg);
    return text;
}

class CPackItem : public CXTPReportRecordItem
{
public:
    void Show(const CStrategyPack& pack)
    {
        // The first option among the legs decides the place in the sort order. A pack of futures
        // alone counts as 0.
        const auto option = std::ranges::find_if(pack.legs, [](const auto& leg) { return leg.contract->isOption; });
        strike_ = option != pack.legs.end() ? option->contract->strike : 0;
        SetCaption(DescribePack(pack));
    }
    std::optional<double> GetNumber() const override { return strike_; } // by which it is sorted

private:
    double strike_ = 0;
};
} // namespace

class CStrategyCompareDlg::CRow : public CXTPReportRecord
{
public:
    CRow()
    {
        AddItem<CPackItem>();
        for (int column = Premium; column <= BreakEvens; ++column)
            AddItem<CXTPReportRecordItemNumber>().SetCaption(" ");
    }

    const CStrategyPack& GetPack() const { return pack_; }
    // Also called for a row that is used again, since the recommendation may have changed. The
    // figures are only marked as outdated here; their cells keep the old text until Show replaces
    // it.
    void SetPack(const CStrategyPack& pack)
    {
        pack_ = pack;
        isKnown = false;
        GetItem<CPackItem>(Product)->Show(pack);
        for (int column = Product; column <= BreakEvens; ++column)
            GetItem(column)->textColor = pack.recommended ? std::optional(RGB(255, 0, 0)) : std::nullopt;
    }

    std::optional<COLORREF> GetRowColor(const CXTPReportControl&, int) const override
    {
        return pack_.recommended ? std::optional(RGB(255, 225, 96)) : std::nullopt;
    }

    // Each column gets a number to sort by and a text to display. Without a stat the numbers
    // become 0 and the texts blank, whatever is passed to the helper.
    void Show(const std::optional<OptionCalcEng::StatData>& stat)
    {
        isKnown = stat.has_value();
        const auto show = [&](int column, double value, const CString& caption) {
            auto& item = *GetItem<CXTPReportRecordItemNumber>(column);
            item.SetValue(isKnown ? value : 0);
            item.SetCaption(isKnown ? caption : " ");
        };
        // An empty stat stands in for a missing one, so the lines below need no check of their
        // own.
        const OptionCalcEng::StatData known = stat.value_or(OptionCalcEng::StatData());
        // A profit of 3000 against a risk of 1200 gives 2.5, shown as "2.5000". Where the risk is
        // not above zero the division is skipped, and the column shows a text but sorts as 0.
        const double ratio = known.maximumRisk > 0 ? known.profitTarget / known.maximumRisk : 0;
        constexpr std::size_t kMostBreakEvens = 2; // there is room for
        CString breakEvens;
        for (const double level : known.breakEvens | std::views::take(kMostBreakEvens))
            breakEvens += Format(breakEvens.empty() ? "%.2f" : ", %.2f", level);
        const auto money = [&show](int column, double value) {
            show(column, value, COrderUtil::ConvertNumber(value, 2));
        };
        money(Premium, known.premium);
        money(Return, known.expectedReturn);
        show(Chance, known.profitProbability, Format("%.2f%%", known.profitProbability * 100));
        money(Profit, known.profitTarget);
        money(Loss, known.maximumRisk);
        show(Ratio, ratio, known.maximumRisk > 0 ? Format("%.4f", ratio) : CString(text::StrategyUnlimited));
        // These overwrite cells filled above, so they have to follow them. The ratio needs both
        // sides and goes as soon as one is missing; dashes sort as 0.
        if (known.losesOnlyBeyond) show(Loss, 0, "--");
        if (known.earnsOnlyBeyond) show(Profit, 0, "--");
        if (known.losesOnlyBeyond || known.earnsOnlyBeyond) show(Ratio, 0, "--");
        // Sorted by the first level alone, even where two are shown.
        show(BreakEvens, known.breakEvens.empty() ? 0 : known.breakEvens[0], breakEvens.empty() ? " " : breakEvens);
    }

    // False as long as CalcMissing still has to work on this row, even if it already shows
    // figures.
    bool isKnown = false;

private:
    CStrategyPack pack_;
};

CStrategyCompareDlg::CStrategyCompareDlg(CWnd* owner, const CRuleBase& rule, const CString& name)
    : CXTResizeDialog(Control::Id, owner), rule_(rule), name_(name), month_(this, Control::Month),
      spacing_(this, Control::Spacing), ranges_(this, Control::Ranges)
{
    using Me = CStrategyCompareDlg;
    On(Control::Month, CBN_SELCHANGE, &Me::FillList);
    On(Control::Spacing, CBN_SELCHANGE, &Me::FillList);
    On(Control::Recalculate, &Me::Recalculate);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_SERIESRELOADED, &Me::OnSeriesReloaded);
}

CStrategyCompareDlg::~CStrategyCompareDlg() = default;

bool CStrategyCompareDlg::OnInitDialog()
{
    constexpr int kSpacings[] = {50, 100, 200, 300, 400, 500}, kUsual = 1;
    SetResize(kWhole, {Control::Area.value});
    SetResize(kTopRight, {Control::Recalculate.value, Control::Ok.value});
    SetWindowText(GetWindowText() + " " + name_);
    for (const TextId month : {text::CompareNear, text::CompareNext, text::CompareWeekly})
        month_.AddString(month);
    month_.SetCurSel(0);
    for (const int spacing : kSpacings)
        spacing_.AddString(std::to_string(spacing), spacing);
    // The usual spacing is the second entry, 100. A rule without a spacing leaves the box disabled
    // and without a selection, which UpdateRows reads as 0.
    if (rule_.UsesStrikeSpacing()) spacing_.SetCurSel(kUsual);
    spacing_.EnableWindow(rule_.UsesStrikeSpacing());
    ranges_.SetRule({.least = 0.5, .most = kMostRanges, .decimals = 1, .step = 0.5});
    ranges_.SetNumber(lastRanges);

    report_.Create(*GetDlgItem(Control::Area), kReport.value);
    CCustomReportHeader::InitHeader(report_, kColumns);
    CXTPReportControl::Options options = report_.GetOptions();
    options.selectsMany = true;
    options.canBeUnsorted = true; // then by strikes
    report_.SetOptions(options);
    report_.GetPaintManager().noItemsText = text::CompareNone;
    // The report did not exist when earlier sizes came, so it is fitted into its area now.
    OnSize(GetClientRect().Size());
    index_.Create(*this);
    // OnDestroy takes the window off again, while its handle is still valid.
    StockMgr()->AddNotifyWnd(GetSafeHwnd());
    FillList();
    report_.SetFocus();
    return false;
}

void CStrategyCompareDlg::OnDestroy()
{
    if (StockMgr()) StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    CXTResizeDialog::OnDestroy();
}

void CStrategyCompareDlg::OnSize(CSize size)
{
    CXTResizeDialog::OnSize(size);
    if (report_.GetSafeHwnd()) report_.MoveWindow(report_.GetParent()->GetClientRect());
}

void CStrategyCompareDlg::FillList()
{
    const CWaitCursor wait;
    lastRanges = ranges_.GetNumber().value_or(lastRanges); // what he has typed holds for the new rows
    ranges_.SetNumber(lastRanges);
    UpdateRows();
    ShowRecommended();
}

// A row that is still offered stays the same one, and chosen.
void CStrategyCompareDlg::UpdateRows()
{
    CStrategyPackVector packs;
    const int spacing = spacing_.GetCurSel() < 0 ? 0 : ToInt(spacing_.GetLBText(spacing_.GetCurSel()));
    // The index in the box is cast to the month, so the order in which OnInitDialog adds the
    // entries must match the enum.
    rule_.ListCandidates(spacing, packs, static_cast<StrategyMonth>(month_.GetCurSel()));

    std::vector<CString> symbols;
    // These shared pointers keep the old rows alive after the report has let go of them, until
    // they are matched below. Rows that match no pack end with this vector.
    const std::vector<CXTPReportRecords::Ptr> rows = report_.GetRecords().GetAll();
    report_.GetRecords().RemoveAll();
    for (const CStrategyPack& pack : packs) {
        const auto known = std::ranges::find_if(
            rows, [&pack](const auto& each) { return HasSameLegs(static_cast<const CRow&>(*each).GetPack(), pack); });
        const auto row = known != rows.end() ? std::static_pointer_cast<CRow>(*known) : std::make_shared<CRow>();
        row->SetPack(pack);
        report_.GetRecords().Add(row);
        for (const CStrategyPack::Leg& leg : pack.legs)
            symbols.push_back(leg.contract->symbol);
    }
    // The new list is subscribed before the old one is dropped, so symbols in both are never
    // without a subscription. An id of 0 means there was none before.
    const int before = std::exchange(subscription_, quotes_.AddQuoteListWithData(Join(symbols, ",")));
    if (before != 0) quotes_.RemoveQuoteListWithData(before);
    // Remembered so that OnRvNotify can tell when the first price of the index arrives and list
    // the candidates again.
    hadPrice_ = indexoptions::GetIndexPrice() > 0;
    CalcMissing();
}

void CStrategyCompareDlg::ShowRecommended()
{
    // With several recommended rows the last one keeps the focus.
    for (const auto& each : report_.GetRecords().GetAll())
        if (static_cast<const CRow&>(*each).GetPack().recommended) report_.SetFocusedRow(report_.FindRow(*each));
}

// What he has chosen meanwhile is his.
void CStrategyCompareDlg::OnSeriesReloaded()
{
    // Has to be read before UpdateRows, which empties the report and fills it again.
    const bool hasChosen = !report_.GetSelectedRows().empty();
    UpdateRows();
    if (!hasChosen) ShowRecommended();
}

// --- Figures

void CStrategyCompareDlg::Recalculate()
{
    if (!ranges_.GetNumber()) {
        ranges_.SetNumber(lastRanges);
        ShowMessage(this, Format(text::StrategyRangeLimits, 0, static_cast<int>(kMostRanges)), MB_ICONEXCLAMATION);
        return;
    }
    lastRanges = *ranges_.GetNumber();
    // Marks all rows, so that CalcMissing does not skip those already finished with the former
    // range.
    for (const auto& each : report_.GetRecords().GetAll())
        static_cast<CRow&>(*each).isKnown = false;
    CalcMissing();
}

// Of rows whose prices have come by now. Old ones are shown until then.
void CStrategyCompareDlg::CalcMissing()
{
    // Read once, so that all rows of a pass rest on the same state of the index.
    const IndexNow index = IndexNow::Read();
    const auto isCurrent = [](const CStrategyPack::Leg& leg) { return HasCurrentQuote(leg.contract->symbol); };
    for (const auto& each : report_.GetRecords().GetAll()) {
        CRow& row = static_cast<CRow&>(*each);
        if (row.isKnown) continue;
        row.Show(strategyfigures::Calculate(row.GetPack(), index, lastRanges));
        // Figures can come from older quotes. They are shown, but the row stays unknown until each
        // leg has a current quote, and a later pass works it out again. The &= keeps a row without
        // figures unknown too.
        row.isKnown &= std::ranges::all_of(row.GetPack().legs, isCurrent);
    }
    report_.Populate();
    report_.FitColumns(CXTPReportControl::Fit::Stretch);
}

int CStrategyCompareDlg::OnRvNotify(const RvNotify& notify)
{
    constexpr int kCalm = 200;
    if (!hadPrice_ && indexoptions::GetIndexPrice() > 0) OnSeriesReloaded(); // now one can be recommended
    const auto isMissing = [](const auto& each) { return !static_cast<const CRow&>(*each).isKnown; };
    const bool isNews = quotes_.DoRvSDataNotify(notify) || indexoptions::ConcernsFigures(notify);
    // Once all rows are known, further prices change nothing until he recalculates or the rows are
    // listed anew. This keeps the figures still while he compares them.
    if (!isNews || !std::ranges::any_of(report_.GetRecords().GetAll(), isMissing)) return 0;
    if (!missing_.IsRunning()) missing_.StartOnce(kCalm); // where prices never rest they would be put off for ever
    return 1;
}

void CStrategyCompareDlg::OnOK()
{
    for (const int row : report_.GetSelectedRows())
        chosen_.push_back(static_cast<const CRow&>(*report_.GetRowRecord(row)).GetPack());
    // Without a selection the dialog stays open. It closes with Ok only when there is at least one
    // pack, so chosen_ is filled just once.
    if (chosen_.empty()) ShowMessage(this, text::CompareChoose, MB_ICONEXCLAMATION);
    else EndDialog(DialogResult::Ok);
}
