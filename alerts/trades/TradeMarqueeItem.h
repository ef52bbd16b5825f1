// A trade in a ticker: texts beside each other, in an order of the ticker's own.
#pragma once

#include "alerts/trades/TradeRow.h"
#include "panes/MarqueeWnd.h"

class CTradeMarqueeItem : public CMarqueeItem
{
public:
    enum Part { Name = 1, Price = 2, Change = 3, Time = 4, Message = 5 };
    using Parts = std::vector<Part>;

    CTradeMarqueeItem(const CTradeRow& row, Parts parts);
    explicit CTradeMarqueeItem(CString reason); // why there is none; with the time when there could be one

    void SetMessage(CString message, COLORREF ink);
    void SetNameColor(COLORREF ink) { nameInk_ = ink; } // in place of the usual one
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
    COLORREF messageInk_;
    std::optional<COLORREF> nameInk_;
};
