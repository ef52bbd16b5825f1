// The views of a symbol's page for windows without drawing tools and inspector. They are found by their records.
#pragma once

#include "tick/hosted/MQChartOf.h"
#include "tick/intraday/TickChartWnd.h"
#include "tick/oddlots/OddTickChart.h"
#include "tick/oddlots/TickOddQuoteWnd.h"
#include "tick/oddlots/TickTSOddWnd.h"

// Keys scroll the list that was clicked.
template <class List>
class CMQListOf : public List
{
protected:
    void OnLButtonDown(Keys keys, CPoint at) override
    {
        List::OnLButtonDown(keys, at);
        this->SetFocus();
    }
};

class CMQTickChartWnd : public CMQChartOf<CTickChartWnd>
{
};
class CMQTickOddChartWnd : public CMQChartOf<COddTickChart>
{
};
class CMQTickQuoteWnd : public CTickQuoteWnd
{
};
class CMQTickOddQuoteWnd : public CTickOddQuoteWnd
{
};
class CMQTickTSWnd : public CMQListOf<CTickTSWnd>
{
};
class CMQTickOddTSWnd : public CMQListOf<CTickTSOddWnd>
{
};
