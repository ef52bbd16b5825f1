// The strip of the window that splits and replaces orders: it can lock trading, and says what follows a fill.
#pragma once

#include "trade/quick/FillActions.h"
#include "trade/quick/QuickBar.h"

// To its parent.
inline constexpr Message<void(bool locked)> QBN_LOCK{1487};
inline constexpr Message<void()> QBN_FILLACTIONS{1488}; // he has set them anew

class CQuickBarWnd4 : public CQuickBarWnd
{
public:
    CQuickBarWnd4();

    void SetExtendedMode(bool extended); // with what follows a fill
    void ForgetActions();
    bool IsExtended() const { return isExtended_; }
    CFillActions::Rule GetExSetting(Lm_BS side) const;

    enum Control { Lock = 30370, BuyAction = 30371, BuyPrices = 30372, SellAction = 30373, SellPrices = 30374 };

private:
    bool OnCreate() override;
    int GetExtraHeight() const override;
    void PlaceExtra(const CRect& line) override;
    void OnAction();

    CKYTwoStateTextBtn lock_;
    std::array<CComboBox, 4> choices_; // from BuyAction on
    bool isExtended_ = false;
};
