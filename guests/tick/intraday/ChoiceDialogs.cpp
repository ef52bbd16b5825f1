#include "tick/intraday/ChoiceDialogs.h"

#include "kyStock/StockAttr.h"
#include "resources/dialogs/Intraday.h"
#include "resources/texts/Intraday.h"
#include "tick/intraday/Indicators.h"
#include "ui/MessageBox.h"

// --- The indicator

CRealTimeIndicatorDlg::CRealTimeIndicatorDlg(CWnd* owner, const CStockAttr& symbol, bool isDrawn, int id)
    : CDialog(dialog::TickIndicator::Id, owner),
      offered_(GetAvailableIndicators(symbol.GetSymbolType(), symbol.GetSubType())), isDrawn_(isDrawn), id_(id),
      draw_(this, dialog::TickIndicator::Draw), list_(this, dialog::TickIndicator::Indicators)
{
    On(dialog::TickIndicator::Draw, &CRealTimeIndicatorDlg::OnDrawClicked);
    On(dialog::TickIndicator::Indicators, LBN_DBLCLK, &CRealTimeIndicatorDlg::OnDoubleClick);
}

CRealTimeIndicatorDlg::~CRealTimeIndicatorDlg() = default;

bool CRealTimeIndicatorDlg::OnInitDialog()
{
    draw_.SetCheck(isDrawn_);
    list_.EnableWindow(isDrawn_);
    for (const int id : offered_) {
        const int row = list_.AddString(GetIndicatorName(id), id);
        if (id_ == 0 ? row == 0 : isDrawn_ && id == id_) list_.SetCurSel(row);
    }
    return true;
}

void CRealTimeIndicatorDlg::OnDrawClicked()
{
    list_.SetCurSel(-1);
    list_.EnableWindow(draw_.GetCheck());
}

void CRealTimeIndicatorDlg::OnOK()
{
    isDrawn_ = draw_.GetCheck();
    if (list_.GetCurSel() >= 0) id_ = offered_[list_.GetCurSel()];
    else if (offered_.empty()) id_ = 0;
    else if (id_ == 0) id_ = offered_.front();
    CDialog::OnOK();
}

// --- The symbols to compare with

CRelatedSymbolDlg::CRelatedSymbolDlg(CWnd* owner, bool isEnabled, int choiceIndex, const RelatedChoices& choices)
    : CDialog(dialog::RelatedSymbols::Id, owner), isEnabled_(isEnabled), choiceIndex_(choiceIndex),
      listIndex_(choiceIndex), results_(choices), working_(choices), enableCheck_(this, dialog::RelatedSymbols::Draw),
      kindCombo_(this, dialog::RelatedSymbols::Kind), symbolList_(this, dialog::RelatedSymbols::Symbols)
{
    On(dialog::RelatedSymbols::Draw, &CRelatedSymbolDlg::EnableLists);
    On(dialog::RelatedSymbols::Kind, CBN_SELCHANGE, &CRelatedSymbolDlg::OnKindChosen);
}

CRelatedSymbolDlg::~CRelatedSymbolDlg() = default;

bool CRelatedSymbolDlg::OnInitDialog()
{
    constexpr TextId kKindNames[] = {text::CompareChanges, text::ComparePrices};
    enableCheck_.SetCheck(isEnabled_);
    for (const CRelatedSymbolChoice& choice : working_) {
        if (choice.GetCount() > 0) kindCombo_.AddString(kKindNames[choice.GetKind()], choice.GetKind());
    }
    kindCombo_.SetCurSel(std::max(kindCombo_.FindItemData(choiceIndex_), 0));
    ShowSymbols();
    EnableLists();
    return true;
}

void CRelatedSymbolDlg::EnableLists()
{
    kindCombo_.EnableWindow(enableCheck_.GetCheck() && kindCombo_.GetCount() > 1);
    symbolList_.EnableWindow(enableCheck_.GetCheck());
}

void CRelatedSymbolDlg::ShowSymbols()
{
    symbolList_.ResetContent();
    if (kindCombo_.GetCurSel() < 0) return;
    listIndex_ = static_cast<int>(kindCombo_.GetItemData(kindCombo_.GetCurSel()));
    for (const auto& [symbol, isShown] : working_[listIndex_].GetItems()) {
        const CString name = CStaticKey(symbol).GetName();
        symbolList_.SetCheck(symbolList_.AddString(name.empty() ? symbol : name), isShown);
    }
}

void CRelatedSymbolDlg::StoreMarks()
{
    for (int row = 0; row < symbolList_.GetCount(); ++row)
        working_[listIndex_].SetShownAt(row, symbolList_.GetCheck(row));
}

void CRelatedSymbolDlg::OnKindChosen()
{
    StoreMarks();
    ShowSymbols();
}

void CRelatedSymbolDlg::OnOK()
{
    StoreMarks();
    if (enableCheck_.GetCheck() && (symbolList_.GetCount() == 0 || working_[listIndex_].GetShownCount() == 0)) {
        ShowMessage(this, text::ChooseABenchmark);
        return;
    }
    isEnabled_ = enableCheck_.GetCheck();
    choiceIndex_ = listIndex_;
    results_ = working_;
    CDialog::OnOK();
}
