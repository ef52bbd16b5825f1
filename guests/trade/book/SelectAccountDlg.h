// In which the customer shares an order out among his accounts (kyTrade/Allocation.h).
#pragma once

#include "LmProxy2/TSObject.h"
#include "kyReport/ReportCtrl.h"
#include "kyTrade/Order.h"
#include "ui/Dialog.h"

class CBruxSelectAccountDlg : public CDialog
{
public:
    enum Column { Ticked, Account, Percent };

    CBruxSelectAccountDlg(CWnd* owner, std::vector<AccInfo> accounts);
    ~CBruxSelectAccountDlg() override;

    int PrepareAllocation(const CString& allocation); // how many accounts it lists
    CString AllocationText() const;
    CRevUvezudAzev& GetReport() { return report_; }

protected:
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void OnOK() override;

private:
    void SetByRatio(bool byRatio);

    const std::vector<AccInfo> accounts_;
    CRevUvezudAzev report_;
    int mode_ = 0; // the place of its button: all accounts alike, or by ratio
};

// For an order form. True: the order's AllocText says how; empty, all of it is for the account that it names.
bool AllocateOrder(CWnd& form, COrder& order);
