/*
 * Loads the broker queues of the current stock into depth_ whenever the symbol or its data change,
 * for the derived views to paint. ListBrokerRows flattens one side of that book into a single list
 * of rows. RebuildRows is virtual, so a view that keeps such lists can renew them in the same
 * step.
 */
#include "tick/hongkong/TickBATableHKDataWnd.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/Notify.h"
#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

std::vector<BrokerRow> ListBrokerRows(const CBidAskDepthData& depth, CBidAskDepthData::Side side,
                                      const DataTable& brokers)
{
    std::vector<BrokerRow> rows;
    const auto& levels = depth.GetLevels(side);
    for (int level = 0; level < std::ssize(levels); ++level) {
        // Bids of brokers 12 and 345, then an empty second level, give "0012", "0345", "-1s" and a
        // blank row. The blank keeps two step marks from standing next to each other.
        if (level > 0) {
            const CString step = Format("%s%ds", side == CBidAskDepthData::Bid ? "-" : "+", level);
            rows.push_back({step, step, true});
        }
        if (levels[level].queue.empty()) rows.emplace_back();
        for (const int broker : levels[level].queue) {
            const CString number = FormatBrokerNumber(broker);
            rows.push_back({number, FindBrokerName(brokers, number)});
        }
    }
    return rows;
}

void CTickBATableHKDataWnd::OnSymbolChanged()
{
    if (CStockKey* const key = GetCurrentStockAttr()) key->UpdateTick(tick::Brokers);
    RebuildRows();
}

void CTickBATableHKDataWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    // Only a tick of another kind is turned away; other news of the symbol pass. The brokers'
    // names belong to no symbol, so they count even when concernsSymbol is false.
    const bool isOther = notify.code == RvCode::SymbolTick && !notify.ConcernsKind(tick::Brokers);
    const bool hasNames = notify.code == RvCode::InfoDataChange && notify.GetInfoSet() == infoset::HongKongBrokers;
    if ((concernsSymbol && !isOther) || hasNames) InvalidateSoon();
}

void CTickBATableHKDataWnd::RebuildRows()
{
    // Cleared first, so that without a symbol the queues of the previous one don't stay.
    depth_.Clear();
    if (const CStockKey* const key = GetCurrentStockAttr()) depth_.Load(*key, tick::Brokers);
    UpdateRows();
}

void CTickBATableHKDataWnd::DrawTitle(CDC& dc, FontKind kind, const CString& text, const CRect& rect,
                                      color::Slot ground) const
{
    if (!rect.IsEmpty()) dc.FillSolidRect(rect, GetColor(ground));
    DrawCellText(dc, GetModeFont(kind), text, rect, GetColor(color::Text), DT_CENTER);
}
