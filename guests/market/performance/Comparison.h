// The symbols that a pane compares, each with its bars up to now, and their returns over the pane's range. It
// subscribes what it needs and has no window. Place 0 is the pane's own symbol; the others follow as the settings have
// them. One of these that is the pane's own at the moment has a free place.
#pragma once

#include "kyUtil/Frequency.h"
#include "market/performance/EffectModeData.h"
#include "market/performance/Returns.h"
#include "ta/analysis/TAObj.h"

class CComparison
{
public:
    static constexpr int kSymbols = 1 + CEffectModeData::kOthers;

    CComparison() { Reckon(); }

    void Load(const CEffectModeData& settings); // what is shown already stays
    void Clear();
    bool OnRvDataNotify(const RvNotify& notify); // false: it concerns none of them

    // As the settings name it; empty where the place is free.
    const CString& GetSymbolID(int place) const;
    const CTAObj& GetSymbol(int place) const { return symbols_[place]; }
    std::span<const CTAObj> GetSymbols() const { return symbols_; }
    bool IsHistoryComing() const;

    int GetFrequency() const { return kDay + settings_.freqType; }
    const DateRange& GetRange() const { return range_; }
    const CReturns& GetReturns() const { return returns_; }

private:
    void Reckon();

    CEffectModeData settings_; // as they were loaded
    std::array<CTAObj, kSymbols> symbols_;
    DateRange range_;
    CReturns returns_;
};

// The period in which a symbol can be shown; without adjusted prices it is the plain one.
int GetComparedFrequency(const CStockKey& key, int wanted);
