// The list of trades that the pages of single markets show, with the exchange's special trades among them. The newest
// is always at the bottom. Such a page derives from it and lists other columns, or other rows.
#pragma once

#include "RvProxy/Ticks.h"
#include "tick/trades/TradeRows.h"
#include "tick/views/TickTSWnd.h"

class DUDBaseWnd : public CTickTSWnd
{
public:
    // An index is the number of a row.
    int GetTickKind() const override { return tick::Trades; }
    int GetTickCount() const override { return GetRowCount(); }
    int GetTickValue(int row, int field) const override;
    CString GetTickText(int row, int field) const override;
    virtual int GetRowCount() const { return rows_.GetCount(); }
    virtual CTradeRows::Entry GetEntry(int row) const { return rows_.GetEntry(row); }

    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;

protected:
    enum class Rebuild { Append, All };
    virtual void RebuildRows(Rebuild how);
    static bool UsesTickKind28(const CStockKey& key); // the exchange tells special trades of it

    void UpdateTicks(CStockKey& key) override;
    bool IsLatestAtTop() const override { return false; }
    bool HasOrderButton() const override { return false; }
    int MapChartIndex(int trade) const override { return rows_.FindTrade(trade); }
    void ShowNews() override;

private:
    int GetSpecialMark(int row) const;

    CTradeRows rows_;
    Rebuild due_ = Rebuild::Append;
};
