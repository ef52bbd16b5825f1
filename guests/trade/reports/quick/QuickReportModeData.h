// What a quick report shows: in a pane, and in the mini trade window.
#pragma once

#include "kyTrade/DealTypes.h"
#include "model/ModeData.h"

class CQuickReportModeData : public CModeData
{
public:
    static constexpr int kLayoutCount = 27;
    static constexpr int kOrderEntry = 8; // the layout with order forms in place of a report

    int GetLayout() const { return layout_; }
    void SetLayout(int layout);   // one that does not exist changes nothing
    void AdjustLayoutToAccount(); // to a market in which he can trade

    Lm_DEAL GetMiniTradeDealType() const { return deal_; }
    void SetMiniTradeDealType(Lm_DEAL deal);

    // What goes between its order forms and the main window.
    enum SyncType { None = -1, Both = 0, OrdersOnly = 1, SymbolsOnly = 2 };
    SyncType GetMiniSyncType() const { return syncTradeBar ? sync_ : None; }
    void SetMiniSyncType(SyncType type);
    bool TakesSymbols() const { return GetMiniSyncType() == Both || GetMiniSyncType() == SymbolsOnly; }
    bool GivesOrders() const { return GetMiniSyncType() == Both || GetMiniSyncType() == OrdersOnly; }

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CQuickReportModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;

private:
    int layout_ = 0;
    Lm_DEAL deal_ = Lm_DEAL::Stock;
    SyncType sync_ = None;
    CString ratio_ = "0.000000,0.000000"; // other versions of the program read it
};
