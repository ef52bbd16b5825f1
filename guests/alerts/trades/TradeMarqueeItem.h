// A trade in a ticker: texts beside each other, in an order of the ticker's own.
#pragma once

#include "alerts/trades/TradeRow.h"
#include "panes/MarqueeWnd.h"
#include "resources/colors/Schemes.h"

class CTradeMarqueeItem : public CMarqueeItem
{
public:
    enum Part { Name = 1, Price = 2, Change = 3, Time = 4, Message = 5 };
    using Parts = std::vector<Part>;

    CTradeMarqueeItem(const CTradeRow& row, Parts parts);
    // Why there is none, as the message; the time stands there only when there could be one.
    CTradeMarqueeItem(CString reason, Parts parts);

    void SetMessage(CString message, color::Slot color);
    void UseSymbolColor() { hasSymbolColor_ = true; } // for the name, as tables do
    void SetLimits(int up, int down);                 // where the trade does not tell them
    CString GetSymbol() const { return row_ ? row_->trade.symbol : CString(); }

    void Measure(const Fonts& fonts) override;
    void Draw(CDC& dc, const CColorSet& colors, CPoint origin, int hoverPart, const Fonts& fonts) const override;
    int HitTest(CPoint at) const override { return row_ && GetPartRect(Name).Contains(at) ? Name : 0; }
    CRect GetPartRect(int part) const override;
    int GetContentWidth() const override;
    int GetWidth() const override;
    CString OnNeedText(int part) const override;

private:
    struct Text {
        Part part;
        CString text;
        CRect rect;
    };
    void Add(Part part, CString text) { texts_.push_back({part, std::move(text), {}}); }
    void DrawText(CDC& dc, const CColorSet& colors, const Text& text, const CRect& rect) const;

    std::optional<CTradeRow> row_;
    std::vector<Text> texts_;
    color::Slot messageColor_ = color::Text;
    bool hasSymbolColor_ = false;
};

CString GetSymbol(const CMarqueeWnd::Hit& hit); // in a ticker of such items
