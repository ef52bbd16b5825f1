// What was traded on a market today, in all and by classes of its issues.
#pragma once

#include "tick/views/TickChildWnd.h"

class CTickMatchStatisticsWnd : public CTickChildWnd
{
public:
    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;

protected:
    void OnPaintDraw(CDC& dc) override;
};
