/*
 * Switches between a list and a chart of trial matches and keeps the choice in the pane's
 * settings. The faces get their owner and ids first, and are created once the base window stands.
 */
#include "tick/trials/TickPreMarketSimWnd.h"

#include "kyStock/ValidValues.h"
#include "resources/pictures/Tick.h"
#include "tick/pane/TickModeData.h"

namespace
{
const RuntimeClass<CTickPreMarketSimWnd> record;

constexpr int kListView = 1, kChartView = 2; // as pages store them
} // namespace

std::vector<int> CTickPMSTSWnd::GetColumns() const
{
    using namespace field;
    return {Time, BestBid, BestAsk, Price, Volume};
}

CTickPreMarketSimWnd::~CTickPreMarketSimWnd() { DestroyWindow(); }

bool CTickPreMarketSimWnd::OnCreate()
{
    list_.SetOwner(this, kList.value);
    chart_.SetOwner(this, kChart.value);
    return CTickSwitchWnd::OnCreate() && CreateFaces(bitmap::TrialLists, bitmap::TrialCharts);
}

bool CTickPreMarketSimWnd::IsViewAvailable() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key || key->GetExchID() != kExchTF) return false;
    // Options qualify whatever their subtype, futures only if they are not spreads.
    return key->GetSymbolType() == kTypeOption ||
           (key->GetSymbolType() == kTypeFuture && key->GetSubType() != kSubSpread);
}

int CTickPreMarketSimWnd::GetChosenFace() const
{
    const CTickModeData* const settings = GetPaneModeData();
    // Gives 1 for the chart. Any other stored value, or missing settings, gives 0, the list.
    return settings && settings->preMarketSim == kChartView;
}

void CTickPreMarketSimWnd::SetChosenFace(int face)
{
    // Faces count from 0 but are stored from 1. The settings must exist here.
    GetPaneModeData()->preMarketSim = face == 0 ? kListView : kChartView;
    SetOwnerModified();
}
