// The settings of the pane that compares returns: its symbol, up to six others, and the range of days.
#pragma once

#include "chart/DateRangeBar.h"
#include "kySymbol/ListID.h"
#include "model/ModeData.h"

class CEffectModeData : public CModeData
{
public:
    static constexpr int kOthers = 6;
    static constexpr int kWidestLine = 5;
    static constexpr int kPeriods = 6;
    enum RangeMode : int { UpToToday, SinceDate, BetweenDates }; // pages store these numbers

    CEffectModeData();

    std::vector<CString> others; // always six; the places choose the colors, and an empty one is free
    bool lockSymbol = false;
    bool showSymbolID = true;
    bool rotate = false;
    int cycleTime = 5; // seconds
    int freqType = 0;  // day, week, month, and the same adjusted for dividends
    int rangeType = daterange::OneYear;
    int rangeMode = UpToToday;
    int histDate; // SinceDate begins here
    int startDate;
    int endDate;
    int lineWidth = 1;
    bool drawGrid = true;
    bool drawTitle = true;
    bool hidePrice = false;

    DateRange GetRange(int today) const;
    // Each other symbol once; the pane's own may be among them. Answers with how many it has taken away.
    int RemoveDuplicates();
    bool HasOthers() const;

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CEffectModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;
    void ApplyDefaultFonts() override;
    void ResetFonts() override;
    void ApplyUserFlags() override;
    void SetParamHead(const CString& text) override; // "symbol|list", or one of both
    const CString& GetSymbolID() const { return symbol_; }
    bool GetSymbol(CString& symbol) const override;
    bool SetSymbol(const CString& symbol, Symbol how) override;
    bool AcceptsSymbol(const CString&) const override { return true; }
    void CheckSymbol() override;
    bool IsSymbolLocked() const override { return lockSymbol; }
    const CListID* GetListID() const override { return &list_; }
    void SetListID(const CListID& list) override { list_ = list; }
    bool UsesSymbolList() const override { return true; }

private:
    CString symbol_;
    CString pageSymbol_; // as it was loaded
    CListID list_;
};
