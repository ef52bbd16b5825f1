// Where the customer chooses what the intraday chart shows beside its prices. Each keeps what it was given, unless it
// ends with OK.
#pragma once

#include "tick/intraday/RelatedSymbolChoice.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

class CStockAttr;

class CRealTimeIndicatorDlg : public CDialog
{
public:
    CRealTimeIndicatorDlg(CWnd* owner, const CStockAttr& symbol, bool isDrawn, int id);
    ~CRealTimeIndicatorDlg() override;

    bool GetDrawFlag() const { return isDrawn_; }
    int GetIndicatorId() const { return id_; }

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    void OnDrawClicked();
    void OnDoubleClick(int) { OnOK(); }

    const std::vector<int> offered_;
    bool isDrawn_;
    int id_;
    CButton draw_;
    CListBox list_;
};

class CRelatedSymbolDlg : public CDialog
{
public:
    CRelatedSymbolDlg(CWnd* owner, bool isEnabled, int choiceIndex, const RelatedChoices& choices);
    ~CRelatedSymbolDlg() override;

    bool GetEnabled() const { return isEnabled_; }
    int GetChoiceIndex() const { return choiceIndex_; }
    const RelatedChoices& GetResult() const { return results_; }

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    void EnableLists();
    void ShowSymbols();
    void StoreMarks();
    void OnKindChosen();

    bool isEnabled_;
    int choiceIndex_;
    int listIndex_; // of the choice that the list shows
    RelatedChoices results_;
    RelatedChoices working_;
    CButton enableCheck_;
    CComboBox kindCombo_;
    CCheckListBox symbolList_;
};
