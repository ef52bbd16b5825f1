// What the customer drew on the charts of a tab: lines, arrows, comments. All symbols share one text, with a section
// for each: "[2330.TW]drawing|drawing[2317.TW]drawing".
#pragma once

#include "core/Text.h"

#include <array>
#include <functional>

inline constexpr int kCommentTool = 19;

// A place on a chart that outlives its bars: the index is reckoned anew from date and time.
struct ChartToolRef {
    int date = 0; // 20261226; -1 when it was given up while drawing
    int time = 0;
    double price = 0;
    int bar = 0; // among all bars; -1: not reckoned yet
    // Of the bar, where prices are adjusted for dividends: by it the chart finds out what the anchor's price has
    // become.
    int opening = 0;
    friend bool operator==(const ChartToolRef&, const ChartToolRef&) = default;
};

struct ToolDataItem {
    int kind = 0; // of the tool
    CString subChart;
    int frequency = 0; // of the chart; others do not show it
    bool allSubCharts = false;
    std::array<ChartToolRef, 3> anchors;
    int reserved = -1;

    // Of a comment.
    int textStyle = -1; // bits: bold, italic, underlined
    int alignment = -1; // 1 centred, 2 right
    int textColor = 255;
    CString text;
    int textSize = 12;

    // Of all others. A color of -1 is that of the tool.
    int penStyle = 0;
    int penWidth = 1;
    int fillColor = -1;
    int lineColor = -1;

    friend bool operator==(const ToolDataItem&, const ToolDataItem&) = default;
};

CString EncodeToolDataItem(const ToolDataItem& item);
ToolDataItem DecodeToolDataItem(const CString& text); // what is missing or unreadable has its default

// A text as above in its drawings, each behind its own symbol, and back.
std::vector<CString> SplitDrawings(const CString& text);
CString JoinDrawings(const std::vector<CString>& drawings);

class CToolData
{
public:
    explicit CToolData(CString text = {}) : text_(std::move(text)) {}

    const CString& GetText() const { return text_; }

    // The drawings of one symbol at a time.
    void SetSymbol(const CString& symbol);
    const CString& GetSymbol() const { return symbol_; }
    const std::vector<ToolDataItem>& GetItems() const { return items_; }
    void SetItems(std::vector<ToolDataItem> items);

    void ChangeAll(const std::function<void(ToolDataItem&)>& change); // of all symbols

private:
    CString text_;
    CString symbol_;
    std::vector<ToolDataItem> items_;
};
