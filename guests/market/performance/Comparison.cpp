/*
 * Keeps the bars of the compared symbols in matching periods and turns them into returns over one
 * common range. Load fetches only what differs from what is there, and Reckon then sets range and
 * returns anew. News either leads to Reckon or, when a period no longer fits, back through Load.
 */
#include "market/performance/Comparison.h"

#include "core/Time.h"

int GetComparedFrequency(const CStockKey& key, int wanted)
{
    return CFrequencyUtility::IsAdjustDWM(wanted) && !key.IsAdjustDataAvailable() ? CStockKey::beta_From(wanted)
                                                                                  : wanted;
}

const CString& CComparison::GetSymbolID(int place) const
{
    return place == 0 ? settings_.GetSymbolID() : settings_.others[place - 1];
}

void CComparison::Load(const CEffectModeData& settings)
{
    settings_ = settings;
    // With A as the pane's own, the others B and A become B and a free place.
    std::ranges::replace(settings_.others, settings.GetSymbolID(), CString());
    for (int place = 0; place < kSymbols; ++place) {
        const CString& symbol = GetSymbolID(place);
        CTAObj& analysis = symbols_[place];
        // Loaded by day first, so that the key is this symbol's when it is asked for adjusted
        // data.
        if (!analysis.GetKey().IsMyID(symbol)) analysis.LoadHistory(symbol, kDay);
        const int frequency = GetComparedFrequency(analysis.GetKey(), GetFrequency());
        if (analysis.GetFrequency() != frequency) analysis.LoadHistory(symbol, frequency);
    }
    Reckon();
}

void CComparison::Clear()
{
    for (CTAObj& symbol : symbols_)
        symbol.Clear();
    Reckon();
}

// Whether there are adjusted prices is known when they have come.
bool CComparison::OnRvDataNotify(const RvNotify& notify)
{
    bool isConcerned = false;
    bool hasOtherPeriod = false;
    for (CTAObj& symbol : symbols_) {
        isConcerned |= symbol.OnRvDataNotify(notify) != CTAObj::Change::None;
        hasOtherPeriod |= symbol.GetFrequency() != GetComparedFrequency(symbol.GetKey(), GetFrequency());
    }
    // A copy, because Load writes settings_ while it still reads its argument.
    if (hasOtherPeriod) Load(CEffectModeData(settings_));
    else if (isConcerned) Reckon();
    return isConcerned || hasOtherPeriod;
}

bool CComparison::IsHistoryComing() const { return std::ranges::any_of(symbols_, &CTAObj::IsHistoryComing); }

// Up to the last day on which one of them trades: the first one may have a holiday.
void CComparison::Reckon()
{
    int today = 0;
    for (const CTAObj& symbol : symbols_)
        today = std::max(today, symbol.GetKey().GetTradingDate());
    // Without a trading date the calendar's today serves.
    range_ = settings_.GetRange(today > 0 ? today : CTime::GetCurrentTime().GetDate());
    std::array<KBars, kSymbols> bars;
    std::ranges::transform(symbols_, bars.begin(), &CTAObj::GetBars);
    returns_ = CReturns(bars, GetFrequency(), range_);
}
