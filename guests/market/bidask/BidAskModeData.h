// The settings of the pane for a market's bids and asks.
#pragma once

#include "model/ModeData.h"

class CBidAskModeData : public CModeData
{
public:
    // How long a row of the statistics lasts; pages store these numbers.
    enum Freq : int { kMinute = 101, kFiveMinutes = 105, kEachEntry = 115 };
    static constexpr int kStatistics = 10;
    static constexpr int kUsualType = 5;
    static constexpr int kColumns = 12; // beside the time
    static constexpr int kCategories = 6;

    CBidAskModeData();

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CBidAskModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;
    void ApplyDefaultFonts() override; // and usual values in place of those that do not exist
    void ResetFonts() override;

    bool IsMarketSymbol(const CString& symbol) const; // one with which a market's list ends
    const std::vector<unsigned>& GetOfferedChartIds() const;
    unsigned GetNextChartId(int steps) const; // from the shown one, around

    bool showTitle = true;
    int topSize = 1; // of the chart, in relation to the table
    int downSize = 1;
    CString id = "TSE.TW";
    bool showChart = true;
    bool showTab = true;
    bool showTable = true;
    int freq = kFiveMinutes;
    int type = kUsualType; // the chart's statistic, from 1 on
    int dataMode = 1;      // the table's rows: 1 of their period, 0 of the day so far
    bool rotate = false;
    int cycleTime = 5; // seconds
    int lineWidth = 2;
    std::vector<int> showCol;
    std::vector<unsigned> chartIds; // statistics from 0 on: those to choose from, and those that are chosen
    std::vector<unsigned> selectChartIds;
    int dataType = 0;        // a decimal digit for each class of issues, see BidAskRows.h
    bool upDownLimit = true; // with the orders at limit prices
    std::vector<int> bidAskSet;
};

// The market that ends a list of the exchange: "上市", "上柜", "兴柜". Empty for any other symbol.
CString GetMarketName(const CString& symbol);
