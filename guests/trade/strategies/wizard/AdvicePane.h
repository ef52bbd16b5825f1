// What a wizard has found: its name, its picture and its legs, or that there is none.
#pragma once

#include "trade/strategies/cards/StrategyPicture.h"
#include "trade/strategies/rules/Recommendation.h"
#include "ui/Wnd.h"

class CAdvicePane : public CWnd
{
public:
    ~CAdvicePane() override;

    bool Create(CWnd& placeholder); // fills it
    void Show(const StrategyAdvice& advice);

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}

private:
    StrategyAdvice advice_;
    CStrategyPicture picture_;
};
