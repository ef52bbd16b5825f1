// The signals of the chosen tab, the newest on top. New ones come in above what the customer reads.
#pragma once

#include "alerts/signals/SignalRowMaker.h"
#include "alerts/trades/TradeGridWnd.h"

class CSignalPaneWnd;

class CSignalListWnd final : public CTradeGridWnd
{
public:
    static constexpr ControlId<CSignalListWnd> kId{9180};

    explicit CSignalListWnd(CSignalPaneWnd& pane);
    ~CSignalListWnd() override;

    void SetColumns(); // those of the settings for the chosen tab
    void FitColumn(int column);

    bool ShowSignals(); // as they are now; false: they are the same
    int GetSignalCount() const { return static_cast<int>(std::ssize(*signals_)); }
    int GetTopRow() const { return top_; }
    void ScrollTo(int row); // as far as there are rows
    void RefreshSymbols();  // more is known of them

    const CTradeRow* GetRow(int row) const override;
    CString GetCellText(int row, int column) const; // as it is drawn

protected:
    CString GetText(const CTradeRow& row, int column) const override;
    NowCell GetCell(const CTradeRow& row, int column) const override;
    void DrawBackground(CDC& dc, const CRect& clip) override;
    std::optional<ToolTip> OnToolHitTest(CPoint at) override;

private:
    struct Row : CTradeRow {
        SignalPtr signal;
    };
    void ReadRows();
    void WidenColumns();
    int MeasureColumn(int column) const;

    CSignalPaneWnd& signalPane_;
    CSignalRowMaker maker_;
    SharedSignals signals_ = std::make_shared<const Signals>();
    int top_ = 0;
    std::vector<Row> rows_;  // in view
    std::vector<bool> fits_; // columns without a width of the customer's
};
