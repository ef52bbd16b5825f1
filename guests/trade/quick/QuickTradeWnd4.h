// The quick-trade window that splits orders, reduces them, and may act once one is filled.
#pragma once

#include "resources/texts/QuickTrade.h"
#include "trade/quick/QuickBar4.h"
#include "trade/quick/QuickTradeWnd.h"

// Adds to the base window a queue of actions that fills set off and the credit amount. Both start
// from OnOrdersChanged, which also begins anew when account or symbol changes.
class CQuickTradeWnd4 : public CQuickTradeWnd
{
public:
    CQuickTradeWnd4();
    // The cast is unchecked. It holds because the public constructor hands over a CQuickBarWnd4 as
    // the quick bar; whoever builds the window from other parts must do the same.
    CQuickBarWnd4& GetQuickBar4() { return static_cast<CQuickBarWnd4&>(GetQuickBar()); }

protected:
    explicit CQuickTradeWnd4(Parts parts);

private:
    void TurnToCustomer(const CQTModeData& settings) override;
    void OnDestroy() override;

    bool RunSettingsDialog() override;
    OrderArray PrepareOrders(OrderArray orders) override;
    void OnOrdersChanged(const SharedOrders& all) override;
    void OnFill() override;
    void OnHoldings(AccountKind market, const CString& account, bool isKnown) override;

    bool CanChangeVolume() const override;
    bool ChangeVolume(int price, Lm_BS side) override;
    void SetHoldingVol2Edit() override;
    void OnLockedPress() override { Tell(text::QuickLock, text::QuickIsLocked); }

    void OnOrderResults(const OrderResults& results);
    void OnLock(bool locked);
    void UpdateExSetting();
    void DoFillActions();
    void RefreshHoldings();
    void AskForCredit();
    void OnCreditAmount(const CString& account, bool isKnown);

    CFillActions fills_;
    std::pair<CString, CString> watched_; // account and symbol whose fills are known
    // OnOrdersChanged appends here and DoFillActions takes one from the front per tick. A lock
    // found at a tick, another account or symbol, or new rules empty it.
    std::vector<CFillActions::Due> due_;
    CTimer dueClock_{this, &CQuickTradeWnd4::DoFillActions};
    CTimer holdingsClock_{this, &CQuickTradeWnd4::RefreshHoldings};
    // A second query, three seconds after the one that OnFill sends at once.
    CTimer positionsDue_{this, &CQuickTradeWnd4::RequeryPositions};
};
