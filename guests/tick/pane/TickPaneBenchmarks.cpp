// What the intraday chart shows beside its prices: other symbols, and an indicator.
#include "tick/pane/TickPaneWnd.h"

#include "kyStock/StockKey.h"
#include "kyUtil/DialogGuard.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Tick.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Services.h"
#include "symbols/SymbolChoices.h"
#include "tick/intraday/ChoiceDialogs.h"
#include "tick/intraday/Indicators.h"
#include "tick/pane/TickModeData.h"
#include "ui/MessageBox.h"

namespace
{
// Key under which the chosen kind is stored for a symbol: ChooseBenchmarks writes it,
// ApplyBenchmarkSettings reads it back.
constexpr const char* kStoredKind = "BenchmarkType"; // with a symbol
} // namespace

void CTickPaneWnd::HandleBenchmarks()
{
    using Me = CTickPaneWnd;
    // Both commands open the same dialog and carry the same tick, which needs the setting to be on
    // and the symbol to have something to offer.
    for (const CommandId command : {cmd::ChooseBenchmarks, cmd::ReferenceSymbols}) {
        On(command, &Me::ChooseBenchmarks).When(&Me::HasBenchmarks).Checked([this] {
            return HasBenchmarks() && GetSettings().showBenchmark;
        });
    }
    On(cmd::ChooseTickIndicator, &Me::ChooseIndicator).When(&Me::HasIndicators).Checked([this] {
        return HasIndicators() && GetSettings().showInd;
    });
}

// What the data service offers for the symbol, with the ticks that the customer has made.
void CTickPaneWnd::ApplyBenchmarkSettings()
{
    CTickModeData& settings = GetSettings();
    const CString symbol = key_ ? key_->GetID() : CString();
    for (CRelatedSymbolChoice& choice : settings.relatedChoices) {
        // The stored ticks are read into a separate object of the same kind, so that the refresh
        // of the choice cannot overwrite them. They are applied last, onto what the service has
        // just listed.
        CRelatedSymbolChoice stored(choice.GetKind());
        stored.LoadFromStockData(symbol);
        choice.RefreshFromService(symbol);
        stored.ApplyShownFlagsTo(choice);
    }
    // kRelations serves both as index into relatedChoices and as stored value. A stored preference
    // for relations counts only while the symbol has some; otherwise the index falls back to
    // kBenchmarks.
    const bool showsRelations = settings.relatedChoices[CRelatedSymbolChoice::kRelations].GetCount() > 0 &&
                                fnStockDataGetInt(symbol, kStoredKind) == CRelatedSymbolChoice::kRelations;
    settings.relatedChoiceIndex = showsRelations ? CRelatedSymbolChoice::kRelations : CRelatedSymbolChoice::kBenchmarks;
}

bool CTickPaneWnd::HasBenchmarks() const
{
    // The count itself is the test: one kind with a count other than zero is enough.
    return key_ && std::ranges::any_of(GetSettings().relatedChoices, &CRelatedSymbolChoice::GetCount);
}

bool CTickPaneWnd::HasIndicators() const
{
    return key_ && !GetAvailableIndicators(key_->GetSymbolType(), key_->GetSubType()).empty();
}

// While a dialog is open the pane may end, or be given another symbol.
void CTickPaneWnd::ChooseBenchmarks()
{
    CSingleDBChecker single;
    if (!single.Check(this)) return;
    const WndPtr<CTickPaneWnd> self(this);
    // Copied before the dialog opens, because key_ may be replaced meanwhile and the answer
    // belongs to the symbol it was given for.
    const CString symbol = key_->GetID();
    CRelatedSymbolDlg dialog(
        this, GetSettings().showBenchmark, GetSettings().relatedChoiceIndex, GetSettings().relatedChoices);
    if (dialog.DoModal() != DialogResult::Ok) return;

    // Storing comes before the check of the pane, so an accepted choice is kept even if the pane
    // has gone.
    bool isStored = fnStockDataSetInt(symbol, kStoredKind, dialog.GetChoiceIndex());
    // The save stands left of &&, so each choice is saved even after an earlier one has failed;
    // one failure is enough to clear isStored.
    for (const CRelatedSymbolChoice& choice : dialog.GetResult())
        isStored = choice.SaveToStockData(symbol) && isStored;
    if (!self || !IsReady()) return;
    CTickModeData& settings = GetSettings();
    // The lists belong to the symbol and are taken over only if the pane still shows it. The
    // switch below belongs to the pane and is taken over for whichever symbol it shows now.
    if (key_ && key_->GetID() == symbol) {
        settings.relatedChoiceIndex = dialog.GetChoiceIndex();
        settings.relatedChoices = dialog.GetResult();
    }
    // The exchange returns the former value, so the page counts as modified only when the switch
    // really changed.
    if (std::exchange(settings.showBenchmark, dialog.GetEnabled()) != dialog.GetEnabled())
        MarkPageModified(PageChange::Content);
    TellChartOptions();
    if (!isStored) ShowMessage(this, Format(text::NotSaved, CString(text::ChartChoices)), MB_ICONEXCLAMATION);
}

void CTickPaneWnd::ChooseIndicator()
{
    CSingleDBChecker single;
    if (!single.Check(this)) return;
    const WndPtr<CTickPaneWnd> self(this);
    // Taken before the dialog for the same reason as the symbol in ChooseBenchmarks: the indicator
    // is stored for the type it was chosen for.
    const int type = key_->GetSymbolType();
    const std::pair before(GetSettings().showInd, GetShownIndicator(*key_, GetSettings().ind));
    CRealTimeIndicatorDlg dialog(this, *key_, before.first, before.second);
    if (dialog.DoModal() != DialogResult::Ok || !self || !IsReady()) return;
    // An answer equal to the state before the dialog ends here, without marking the page or
    // storing anything.
    if (before == std::pair(dialog.GetDrawFlag(), dialog.GetIndicatorId())) return;

    GetSettings().showInd = dialog.GetDrawFlag();
    GetSettings().ind = dialog.GetIndicatorId();
    MarkPageModified(PageChange::Content);
    TellChartOptions();
    if (!StoreIndicator(type, dialog.GetIndicatorId()))
        ShowMessage(this, Format(text::NotSaved, CString(text::ChartChoices)), MB_ICONEXCLAMATION);
}
