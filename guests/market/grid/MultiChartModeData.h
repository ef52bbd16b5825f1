// The settings of the pane that shows the day of many symbols in a grid of small charts.
#pragma once

#include "kySymbol/ListID.h"
#include "model/ModeData.h"

class CMultiChartModeData : public CModeData
{
public:
    static constexpr int kMostInRow = 5; // so there are never more than 25 charts

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CMultiChartModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;
    void ApplyDefaultFonts() override; // and usual values in place of those that do not exist
    void ApplyUserFlags() override;
    void SetParamHead(const CString& list) override; // a name and "|" may stand before it
    void SetParamTail(const CString& grid) override; // "MC,4,2": four columns and two rows

    bool GetSymbol(CString& symbol) const override;
    bool SetSymbol(const CString& symbol, Symbol how) override;
    bool IsSymbolLocked() const override { return lockSymbol; }
    const CListID* GetListID() const override { return &listID; }
    void SetListID(const CListID& list) override { listID = list; }
    bool UsesSymbolList() const override { return true; }
    bool AcceptsListType(int) const override { return true; }

    int GetCellCount() const { return col * row; }

    CListID listID;
    bool lockSymbol = false; // it keeps its list whatever the page shows
    int col = 3;
    int row = 3;
    bool mark = false; // one symbol stands in every chart, to compare with
    CString markID;
    CString symbolID;
    bool volChart = false;
    bool cycleMode = false; // turns the pages by itself
    int cycleTime = 3;      // seconds
    int screenStart = 0;    // the list's symbol in the first chart
    int lineWidth = 2;
    bool showSymbolID = false; // beside the name
};
