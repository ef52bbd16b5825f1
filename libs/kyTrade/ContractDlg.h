// Choosing what to trade.
#pragma once

#include "kyTrade/DealTypes.h"
#include "kyTrade/FutOptSymbols.h"
#include "ui/Dialog.h"

// A future or an option by its product, month and strike.
class CContractDlg : public CDialog
{
public:
    CContractDlg(CWnd* owner, const CFutOptSymbolArray& series, const CString& symbol);
    ~CContractDlg() override;

    const ContractPtr& GetContract() const { return contract_; }

protected:
    bool OnInitDialog() override;

private:
    const COptSymbolList* GetMonth() const;
    void OnProduct();
    void OnMonth();
    void OnContract();

    const std::vector<CFutOptSymbolArray::Product> products_;
    ContractPtr contract_;
    CComboBox product_;
    CComboBox month_;
    CComboBox strike_;
    CComboBox right_;
};

// For a single leg of this deal type, beginning at the symbol. Empty: he has chosen none.
CString CallSymbolDlgSearch(CWnd* owner, Lm_DEAL deal, const CString& symbol = {});
