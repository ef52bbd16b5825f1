// How the houses rate a Hong Kong stock: the ratings of the latest day, one after the other in a single line.
#pragma once

#include "tick/hongkong/HKModule.h"

class CTickCreditRateWnd : public CTickNoToolChildWnd
{
public:
    std::vector<CString> GetRating() const; // the date first; empty: nobody rates it
    void OnRotationTick();                  // the next one's turn

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnDataReload() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

protected:
    void OnPaintDraw(CDC& dc) override;

private:
    int shown_ = 0;
    CTimer rotation_{this, &CTickCreditRateWnd::OnRotationTick};
};
