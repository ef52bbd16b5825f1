// The panels beside the ladder of the window that splits and replaces orders.
#pragma once

#include "trade/quick/SideBar.h"

class CQTSideBar4 : public CQTSideBar5
{
};

// With what his stocks have earned, and for how much more he may buy.
class CQTStkSideBar4 : public CQTSideBarStk5
{
public:
    CQTStkSideBar4();

    void SetHolding(const std::optional<LMP_HOLDING_RECORD>& holding) override;
    void SetCreditAmount(const std::optional<CreditAmount>& credit) override;
    void ShowMoney(bool shows) override;
    void OnPrice() override;
    CSideTable& GetMoneyTable() { return money_; }

private:
    std::vector<CWnd*> GetTables() override;
    bool CreateTables() override;
    bool Shows(const CWnd& table) const override { return showsMoney_ || &table != &money_; }

    CSideTable money_;
    bool showsMoney_ = true;
};
