// Which of the signals a pane shows. It is made of the pane's settings once and never changes, so a worker may ask it
// while the customer chooses anew.
#pragma once

#include "alerts/signals/SignalItem.h"
#include "alerts/signals/SignalModeData.h"

class CStaticKey;
class CStockList;

class CSignalFilter
{
public:
    explicit CSignalFilter(const SignalChoice& choice); // windows' thread: it looks the symbol list up

    Signals FilterSignals(const Signals& signals) const;

private:
    // What the market knows of a signal's symbol.
    struct Symbol {
        bool passes = false; // as far as that does not hang on the signal
        int market = -1;     // a SignalMarket
        int decimals = 0;
        int volumeUnit = 1;
    };
    Symbol Judge(const CString& symbol) const;
    bool PassesExchangeFilter(const CStaticKey& symbol) const;
    bool PassesAvgVolFilter(const CStaticKey& symbol, const SignalLimits& limits) const;

    bool Passes(const CSignalItem& signal, const Symbol& symbol) const;

    const SignalChoice choice_;
    std::shared_ptr<const CStockList> list_; // null: all symbols
};

// Whether it meets the number that he has set for its condition; lists of the market have none. A volume counts as
// tables show it: in lots, and in Hong Kong in shares.
bool PassesCondition(const FieldListSpecs& specs, const CSignalItem& signal, int volumeUnit);
int GetVolumeUnit(const CStaticKey& symbol);
