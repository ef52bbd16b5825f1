#include "trade/reports/quick/QuickReportModeData.h"

#include "base/AppSettings.h"
#include "kyTrade/DealMgr.h"
#include "trade/reports/quick/QuickReportLayouts.h"

namespace
{
const RuntimeClass<CQuickReportModeData> record;

constexpr int kDealCount = 18;
} // namespace

void CQuickReportModeData::SetLayout(int layout)
{
    if (layout >= 0 && layout < kLayoutCount) layout_ = layout;
}

// Whoever makes pages for others keeps what he has chosen.
void CQuickReportModeData::AdjustLayoutToAccount()
{
    if (!DealMgr() || GetAppSettings().editsSystemPages) return;
    const unsigned can = DealMgr()->GetAccountSupportTrade();
    const QuickReportLayout& layout = GetQuickReportLayout(layout_);
    const bool isHoldings = layout.family == QuickReportLayout::Holdings;
    const bool lacksMarket = (layout.market == AccountKind::HongKong && !(can & support::Overseas)) ||
                             (isHoldings && layout.market == AccountKind::Securities && !(can & support::Securities));
    if (!lacksMarket) return;
    const AccountKind market = !isHoldings || (can & support::Securities) ? AccountKind::Securities
                               : can & support::Futures                   ? AccountKind::Futures
                               : can & support::Overseas                  ? AccountKind::HongKong
                                                                          : layout.market;
    layout_ = GetQuickReportLayout(market, layout.family, false).value;
}

void CQuickReportModeData::SetMiniTradeDealType(Lm_DEAL deal)
{
    if (static_cast<int>(deal) >= 0 && static_cast<int>(deal) < kDealCount) deal_ = deal;
}

void CQuickReportModeData::SetMiniSyncType(SyncType type)
{
    sync_ = type;
    syncTradeBar = type != None;
}

bool CQuickReportModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    element.SetAttr("PaneRatio", ratio_);
    element.SetAttr("Layout", layout_);
    element.SetView("MiniTradeDealType", static_cast<int>(deal_));
    element.SetAttr("MiniSyncType", static_cast<int>(GetMiniSyncType()));
    return true;
}

bool CQuickReportModeData::Load(CAttrSet& element, int)
{
    int layout = 0, deal = 0, sync = 0;
    LoadChoices(element);
    element.GetOptionalAttr("PaneRatio", ratio_, ratio_);
    element.GetOptionalAttr("Layout", layout, 0);
    element.GetOptionalAttr("MiniTradeDealType", deal, 0);
    element.GetOptionalAttr("MiniSyncType", sync, syncTradeBar ? Both : None);
    SetLayout(layout);
    SetMiniTradeDealType(static_cast<Lm_DEAL>(deal));
    sync_ = sync >= None && sync <= SymbolsOnly ? static_cast<SyncType>(sync) : None;
    return true;
}
