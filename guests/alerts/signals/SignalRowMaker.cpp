/*
 * Makes a table row from a signal and notes its symbol once per day; LoadQuotes then asks for the
 * noted symbols in one request and empties the list.
 */
#include "alerts/signals/SignalRowMaker.h"

#include "RvProxy/Fields.h"
#include "RvProxy/RvProxy.h"
#include "core/Time.h"

CTradeRow CSignalRowMaker::Make(const CSignalItem& signal)
{
    CTradeRow row = maker_.Make(signal.trade);
    if (asked_.emplace(signal.tradeDate, signal.trade.symbol).second) missing_.push_back(signal.trade.symbol);
    // Quotes of another day have other limits, so they are taken only if the dates agree.
    if (CTime(row.key->GetField(field::TradingDate)).GetDate() == signal.tradeDate) {
        row.trade.limitUp = row.key->GetField(field::LimitUp);
        row.trade.limitDown = row.key->GetField(field::LimitDown);
    }
    return row;
}

void CSignalRowMaker::LoadQuotes()
{
    if (!missing_.empty()) RvBackProcAllItems(Join(std::exchange(missing_, {}), ","));
}
