// Signals as the pane's table and ticker write them: with the limits of their day. Signals don't tell these, the quotes
// do, and nobody else may show the symbols.
#pragma once

#include "alerts/signals/SignalItem.h"
#include "alerts/trades/TradeRow.h"

#include <set>

class CSignalRowMaker
{
public:
    CTradeRow Make(const CSignalItem& signal);
    void LoadQuotes();                 // of those that were made; RvCode::BackProcStatus tells when they are there
    void Forget() { maker_.Forget(); } // more is known of the symbols

private:
    CTradeRowMaker maker_;
    std::set<std::pair<int, CString>> asked_; // by day
    std::vector<CString> missing_;
};
