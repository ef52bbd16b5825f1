// What a pane on a page that comes with the program keeps as its own, whatever the customer's general choices are.
#pragma once

#include "ui/Dialog.h"

class CModeData;

class CSystemPageModeDlg : public CDialog
{
public:
    CSystemPageModeDlg(CWnd* owner, const CModeData& settings);

    void WriteTo(CModeData& settings) const;

protected:
    void DoDataExchange(CDataExchange& dx) override;
    bool OnInitDialog() override;

private:
    const int kind_;
    bool useUserFont_;
    bool useUserSymbol_;
    bool useUserList_;
    bool userSubMode_;
    bool userDualSymbol_;
    bool syncTradeBar_;
};
