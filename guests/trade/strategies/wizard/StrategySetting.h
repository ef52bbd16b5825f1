// From a view of the next days straight to a strategy.
#pragma once

#include "trade/strategies/wizard/AdvicePane.h"
#include "ui/Bitmap.h"
#include "ui/Dialog.h"

// Marks the volatility that the market advises, and chooses it while he has chosen none.
void MarkAdvisedVolatility(CButton& rises, CButton& falls);
VolatilityView GetCheckedVolatility(const CButton& rises, const CButton& falls);
// The pictures of both wizards.
CBitmap GetWizardIcon(BitmapId strip, int index);

class C3VStrategySetting : public CDialog
{
public:
    explicit C3VStrategySetting(CWnd* owner);
    ~C3VStrategySetting() override;

    const CStrategyPack& GetPack() const { return advice_.pack; }

protected:
    bool OnInitDialog() override;

private:
    void Refresh();
    void OnIndexNews();
    MarketView GetCheckedView() const;

    StrategyAdvice advice_;
    indexoptions::CQuotes quotes_;
    CButton rises_;
    CButton falls_;
    CButton order_;
    CAdvicePane pane_;
};
