// The commands of a K chart pane that open a dialog. The pane may be gone when one ends.
#include "ta/pane/KChartPaneWnd.h"

#include "kyUtil/DialogGuard.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Panes.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Services.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "ta/dialogs/KChartSettingSheet.h"
#include "ta/dialogs/StyleDialogs.h"
#include "ta/dialogs/SubChartDialogs.h"
#include "ui/MessageBox.h"

namespace
{
using enum CKChartModeData::Page;

// Closing a dialog in any way but OK counts as cancelling.
bool Run(CDialog& dialog) { return dialog.DoModal() == DialogResult::Ok; }

CKChartStyleStore LoadStyles()
{
    CKChartStyleStore store;
    // Trouble with the file is reported, and the caller still gets a store to work with.
    GetStockMgr()->TellFileTrouble(store.Load(), text::ChartIndicators);
    return store;
}

// The owner may be null, as callers pass the pane by a pointer that empties when it is gone. The
// styles are saved all the same.
void SaveStyles(const CKChartStyleStore& store, CWnd* owner)
{
    if (!store.Save()) ShowMessage(owner, Format(text::NotSaved, CString(text::ChartIndicators)), MB_ICONEXCLAMATION);
}
} // namespace

void CKChartPaneWnd::HandleDialogs()
{
    using Me = CKChartPaneWnd;
    On(cmd::DataFrequency, &Me::AskForPeriod);
    On(cmd::MainChartSettings, [this] { EditPages({MainChartPage}); }).When([this] {
        return GetKChartModeData().showPan[MainChartPage];
    });
    // Two commands with the same handler. One visible page is enough to allow them, since
    // EditPages drops those that are hidden.
    for (const CommandId command : {cmd::IndicatorSettings, cmd::ChartIndicatorPages}) {
        On(command, [this] {
            EditPages({OverlayPages, SubChartPage});
        }).When([this] {
            return GetKChartModeData().showPan[OverlayPages] || GetKChartModeData().showPan[SubChartPage];
        });
    }
    On(cmd::EditChartIndicator, [this] { EditChart(SubChartDialog::Indicator); }).When(&Me::CanEditChart);
    On(cmd::EditChartParameters, [this] { EditChart(SubChartDialog::Parameters); }).When(&Me::CanEditChart);
    On(cmd::AddSubChart, &Me::AddSubChart).When(&Me::HasIndicators);
    On(cmd::ChooseChartSymbol, &Me::AskForSymbol).When([this] { return !GetKChartModeData().lockSymbol; });
    On(cmd::ChooseComparedSymbol, &Me::AskForComparedSymbol);
    On(cmd::ApplyChartStyle, &Me::ApplyStyleAt).Checked(&Me::IsStyleApplied);
    On(cmd::ChooseChartStyle, &Me::ChooseStyle).When([this] { return !IsPageLocked(); });
    On(cmd::SaveChartStyle, &Me::SaveStyle).When([this] { return !IsPageLocked(); });
    On(cmd::ManageChartStyles, &Me::ManageStyles).When([this] { return !IsPageLocked(); });
}

// Symbol and list may have followed the page meanwhile, and stay so.
template <class Edit>
void CKChartPaneWnd::EditCopy(Edit edit)
{
    // The guard lives until the method ends and so covers the dialog. If its check fails, nothing
    // is opened.
    CSingleDBChecker guard;
    if (!guard.Check(this)) return;
    const WndPtr<CKChartPaneWnd> self(this);
    // The dialog works on a copy, so cancelling needs no undoing: the copy is dropped when edit
    // returns false.
    CKChartModeData copy = GetKChartModeData();
    // The order matters. The edit runs the dialog, during which the pane may be destroyed, so self
    // is tested before IsReady or any other member is used.
    if (!edit(copy) || !self || !IsReady()) return;
    // If the page went from one stock to another while the dialog was open, the copy still names
    // the first. The present symbol and list are put in, so that OK changes the settings alone.
    copy.SetSymbol(GetSymbolId(), CModeData::Symbol::TakeAsIs);
    copy.SetListID(*GetKChartModeData().GetListID());
    ApplySettings(copy);
}

void CKChartPaneWnd::EditPages(std::vector<CKChartModeData::Page> pages)
{
    std::erase_if(pages, [this](CKChartModeData::Page page) { return !GetKChartModeData().showPan[page]; });
    EditCopy([&](CKChartModeData& copy) {
        // Done on the copy, so an enlarged chart stays enlarged if the user cancels.
        copy.RestoreCharts();
        // Null means that nothing is to be applied.
        const auto changed = CKChartSettingSheet(pages).Edit(*this, copy);
        if (changed) copy.CopyFrom(*changed);
        return changed != nullptr;
    });
}

void CKChartPaneWnd::AskForPeriod()
{
    EditCopy([this](CKChartModeData& copy) {
        std::vector<CListChoiceDlg::Item> periods;
        // Each item carries its frequency as the value, so the choice can be stored without a
        // look-up by place.
        for (const int frequency : CFrequencyUtility::GetAll())
            periods.push_back({CFrequencyUtility::GetDlgString(frequency), frequency});
        CListChoiceDlg dialog(this, text::PeriodChoiceTitle, std::move(periods), copy.GetFreq());
        if (!Run(dialog)) return false;
        copy.SetFreq(dialog.GetValue());
        return true;
    });
}

void CKChartPaneWnd::AskForChartType()
{
    using enum ChartType;
    // Static, so the lambda below can use the table without capturing it.
    static constexpr std::pair<TextId, ChartType> kTypes[] = {{text::ChartTypeLine, Line},
                                                              {text::ChartTypeCandles, Candles},
                                                              {text::ChartTypeSticks, Sticks},
                                                              {text::ChartTypeOX, OX},
                                                              {text::ChartTypeDuel, Duel},
                                                              {text::ChartTypeLineBreak, LineBreak},
                                                              {text::ChartTypeNone, NoMainChart}};
    EditCopy([this](CKChartModeData& copy) {
        std::vector<CListChoiceDlg::Item> types;
        for (const auto& [name, type] : kTypes)
            types.push_back({name, static_cast<int>(type)});
        CListChoiceDlg dialog(
            this, text::ChartTypeChoiceTitle, std::move(types), static_cast<int>(copy.GetChartType()));
        if (!Run(dialog)) return false;
        copy.SetChartType(static_cast<ChartType>(dialog.GetValue()));
        // The chart selected before may not be there under the new type, so the selection goes
        // back to the main chart.
        copy.SetSelectedChart(kMainChart);
        return true;
    });
}

bool CKChartPaneWnd::CanEditChart() const
{
    const int chart = GetKChartModeData().GetSelectedChart();
    return HasIndicators() && chart != kNewsRow &&
           GetKChartModeData().showPan[chart == kMainChart ? OverlayPages : SubChartPage];
}

void CKChartPaneWnd::EditChart(SubChartDialog kind)
{
    const int chart = GetKChartModeData().GetSelectedChart();
    // The main chart has no dialog for one indicator, so kind plays no part for it.
    if (chart == kMainChart) return EditPages({OverlayPages});
    EditCopy([&](CKChartModeData& copy) {
        return (kind == SubChartDialog::Indicator
                    ? CKChartSubSetDlg(this, copy, chart).DoModal()
                    : CKChartSubParamDlg(this, copy, chart).DoModal()) == DialogResult::Ok;
    });
}

void CKChartPaneWnd::AddSubChart()
{
    EditCopy([this](CKChartModeData& copy) {
        // The slot is taken in the copy. If the dialog is cancelled, the settings of the pane
        // never had it.
        const std::optional<int> slot = copy.InsertSubChart();
        // No value means that there is no room for another sub-chart. The message takes the place
        // of the dialog and nothing is applied.
        if (!slot) {
            ShowMessage(this, text::TooManySubCharts, MB_ICONEXCLAMATION);
            return false;
        }
        copy.SetSelectedChart(*slot);
        return CKChartSubSetDlg(this, copy, *slot).DoModal() == DialogResult::Ok;
    });
}

void CKChartPaneWnd::AskForSymbol()
{
    // Does not go through EditCopy, which puts the present symbol back into the copy and would
    // undo the choice.
    CSingleDBChecker guard;
    const WndPtr<CKChartPaneWnd> self(this);
    // When the guard refuses, the result is empty, just as when the user cancels, and one test
    // below covers both.
    const std::optional<CString> symbol = guard.Check(this) ? ::AskForSymbol(this, {}) : std::nullopt;
    if (symbol && self && IsReady()) ChooseSymbol(*symbol);
}

void CKChartPaneWnd::AskForComparedSymbol()
{
    EditCopy([this](CKChartModeData& copy) {
        const std::optional<CString> symbol = ::AskForSymbol(this, {});
        if (symbol) copy.SetCompareSymbolAll(*symbol);
        return symbol.has_value();
    });
}

// --- Named sets

void CKChartPaneWnd::ReadStyleNames()
{
    // The list gives the menu its places: the index of a name here is the place that ApplyStyleAt
    // and IsStyleApplied get. Styles kept out of the menu take no place.
    styleNames_.clear();
    for (const KChartStyle& style : LoadStyles().styles) {
        if (style.isInMenu) styleNames_.push_back(style.name);
    }
}

bool CKChartPaneWnd::IsStyleApplied(int place) const
{
    // The menu may have more places than there are names, so the bound comes before the access.
    return place < std::ssize(styleNames_) && styleNames_[place] == styleName_;
}

// Their menu stands beside the command that saves one, and what he has not saved is gone in all periods.
bool CKChartPaneWnd::MayReplaceIndicators(const CKChartStyleStore& store, const CString& name)
{
    const CKChartModeData& settings = GetKChartModeData();
    const auto isSaved = [&settings](const KChartStyle& each) { return settings.HasIndicatorsOf(each.settings); };
    // Nothing is lost if the indicators are the default ones or equal those of some saved style,
    // and then there is no question.
    if (settings.HasIndicatorsOf(CKChartModeData()) || std::ranges::any_of(store.styles, isSaved)) return true;
    // The second button is the default, so pressing Enter at once keeps the indicators.
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2;
    const WndPtr<CKChartPaneWnd> self(this);
    // The pane may go while the question is open. A false result also tells the caller not to
    // touch it.
    return ShowMessage(this, Format(text::ConfirmStyle, name), kQuestion) == DialogResult::Yes && self && IsReady();
}

void CKChartPaneWnd::ApplyStyleAt(int place)
{
    CKChartStyleStore store = LoadStyles();
    // The store is read anew and searched by name, since the style may have been deleted or
    // renamed after the menu was filled. The pointer leads into store, which must outlive it.
    const KChartStyle* const style = place < std::ssize(styleNames_) ? store.Find(styleNames_[place]) : nullptr;
    if (!style || !MayReplaceIndicators(store, style->name)) return;
    CKChartModeData changed = GetKChartModeData();
    // Taken into a copy of the present settings, so that what is not part of a style stays.
    changed.TakeStyle(style->settings);
    styleName_ = style->name;
    ApplySettings(changed);
}

void CKChartPaneWnd::ChooseStyle()
{
    const WndPtr<CKChartPaneWnd> self(this);
    EditCopy([&](CKChartModeData& copy) {
        CKChartStyleStore store = LoadStyles();
        CKChartSelGraDlg dialog(store, this);
        // The pane must still be there before MayReplaceIndicators is called, as that is a member
        // and shows a question of its own.
        KChartStyle* const style = Run(dialog) && self ? store.Find(dialog.GetName()) : nullptr;
        if (!style || !MayReplaceIndicators(store, style->name)) return false;
        copy.TakeStyle(style->settings);
        styleName_ = style->name;
        // A style that is chosen also enters the menu. The file is written just when it was not
        // there before.
        if (!std::exchange(style->isInMenu, true)) SaveStyles(store, this);
        return true;
    });
}

void CKChartPaneWnd::SaveStyle()
{
    CSingleDBChecker guard;
    if (!guard.Check(this)) return;
    CKChartStyleStore store = LoadStyles();
    // Tested before the dialog, so that nobody types a name in vain.
    if (store.GetCount() >= CKChartStyleStore::kMostStyles) {
        ShowMessage(this, text::TooManyStyles, MB_ICONEXCLAMATION);
        return;
    }
    const WndPtr<CKChartPaneWnd> self(this);
    // Copied before the dialog, so the style holds what was on view when the command was given,
    // even if the pane changes or goes meanwhile.
    const CKChartModeData settings = GetKChartModeData();
    CStyleNameDlg dialog(store, this);
    if (!Run(dialog)) return;
    store.Add(dialog.GetName(), settings);
    // The name is a member and needs the pane. Saving does not, so the style is kept even if the
    // pane is gone.
    if (self) styleName_ = dialog.GetName();
    SaveStyles(store, self.get());
}

void CKChartPaneWnd::ManageStyles()
{
    CSingleDBChecker guard;
    if (!guard.Check(this)) return;
    const WndPtr<CKChartPaneWnd> self(this);
    CKChartStyleStore store = LoadStyles();
    CKChartGraSetDlg dialog(store, this);
    // The dialog works on the loaded store, and the file stays as it was unless it ends with OK.
    if (Run(dialog)) SaveStyles(store, self.get());
}
