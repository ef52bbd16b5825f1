/*
 * Joins a summary and a list as two faces of one view. The setting editsSystemPages decides
 * whether there are faces at all; without them a notice is painted.
 */
#include "tick/blocks/TickHTSTableWnd.h"

#include "base/AppSettings.h"
#include "kyStock/StockKey.h"
#include "resources/pictures/Tick.h"
#include "resources/texts/Tick.h"

namespace
{
const RuntimeClass<CTickHTSTableWnd> record;

constexpr ControlId<CBlockSummaryWnd> kSummary{7712};
constexpr ControlId<CBlockListWnd> kList{7713};
} // namespace

void CBlockListWnd::UpdateTicks(CStockKey& key) { key.UpdateTick(tick::BlockTrades); }

// The window goes while summary_ and list_ still exist, since members are destroyed right after
// this body.
CTickHTSTableWnd::~CTickHTSTableWnd() { DestroyWindow(); }

bool CTickHTSTableWnd::OnCreate()
{
    summary_.SetOwner(this, kSummary.value);
    list_.SetOwner(this, kList.value);
    return CTickSwitchWnd::OnCreate() && CreateFaces(bitmap::BlockSummaries, bitmap::BlockLists);
}

bool CTickHTSTableWnd::HasFaces() const { return GetAppSettings().editsSystemPages; }

void CTickHTSTableWnd::OnPaintDraw(CDC& dc)
{
    if (!HasFaces()) DrawNotice(dc, text::BlockTradesElsewhere);
}

void CTickHTSTableWnd::OnInspectIndex(int trade)
{
    if (list_.IsWindowVisible()) list_.OnInspectIndex(trade);
}
