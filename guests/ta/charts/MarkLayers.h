// Marks at the bars on which something happened. Each tells what when the mouse rests on it.
#pragma once

#include "RvProxy/RvTypes.h"
#include "ui/ToolTip.h"

#include <functional>

class CColorSet;
class CDC;
class CStockKey;
class CTAObj;
class CTAPlot;
class RvNotify;

struct DRMarkRecord {
    int date = 0;
    CString description;
    int kind = 0; // 1 dividend, 2 rights, 3 both
};

// Where the symbol went ex-dividend or ex-rights, above the bars of the main chart.
class CDRMarkLayer
{
public:
    void DrawChartMarks(CDC& dc, const CColorSet& colors, const CTAPlot& plot);
    // Those of another symbol whose line runs over the same days. None: it has nothing at that bar.
    using FindY = std::function<std::optional<int>(int bar)>;
    void DrawDuelMarks(CDC& dc, const CColorSet& colors, const CTAPlot& plot, const CStockKey& key, const FindY& findY);
    std::optional<ToolTip> ShowTipAt(CPoint at) const { return tips_.Find(at); }
    void Clear() { tips_.DelAllTools(); }

    // The bar of a day, or the last one before a day without trading. None: it lies beyond the bars.
    static std::optional<int> FindBar(const CTAObj& analysis, int date);
    static CString WriteTip(const std::vector<DRMarkRecord>& records);

private:
    CToolTipCtrl tips_;
};

// The symbol's headlines, in the news row.
class CNewsMarkLayer
{
public:
    void DrawChartMarks(CDC& dc, const CColorSet& colors, const CTAPlot& plot);
    std::optional<ToolTip> ShowTipAt(CPoint at) const { return tips_.Find(at); }
    bool Take(const RvNotify& notify, const CStockKey& key); // a new headline. False: it is about others

private:
    CToolTipCtrl tips_;
    CString symbol_;
    std::vector<NewsHeadlineRec> told_; // since the list was asked for
};
