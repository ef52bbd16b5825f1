/*
 * Shows trades and the exchange's special records as one list, whose order CTradeRows keeps. Each
 * row maps through GetEntry to a kind and an index in the symbol's key, from which values and
 * texts are read. Notifications decide whether the next ShowNews appends to the rows or builds
 * them afresh.
 */
#include "tick/trades/DUDBaseWnd.h"

#include "RvProxy/Notify.h"
#include "kyStock/StockKey.h"

namespace
{
const RuntimeClass<DUDBaseWnd> record;
} // namespace

bool DUDBaseWnd::UsesTickKind28(const CStockKey& key)
{
    const int subType = key.GetSubType();
    return key.GetSymbolType() == kTypeOtherStock &&
           (subType == kSubHongKongStock || (subType >= 201 && subType <= 204) || (subType >= 301 && subType <= 304));
}

// --- Rows

int DUDBaseWnd::GetSpecialMark(int row) const
{
    const auto [kind, index] = GetEntry(row);
    if (kind == tick::Marks) return GetCurrentStockAttr()->GetTickField(kind, index, field::Mark);
    // A trade's mark comes from the rows, where 0 means none; callers of GetTickValue expect
    // kNoInt for that.
    const char mark = rows_.GetMark(index);
    return mark != 0 ? mark : kNoInt;
}

int DUDBaseWnd::GetTickValue(int row, int field) const
{
    if (field == field::Mark) return GetSpecialMark(row);
    const auto [kind, index] = GetEntry(row);
    return GetCurrentStockAttr()->GetTickField(kind, index, field);
}

CString DUDBaseWnd::GetTickText(int row, int field) const
{
    if (field == field::Mark) return CString(1, static_cast<char>(GetSpecialMark(row)));
    const auto [kind, index] = GetEntry(row);
    CString text;
    GetCurrentStockAttr()->GetTickFieldString(kind, index, field, text);
    return text;
}

void DUDBaseWnd::RebuildRows(Rebuild how)
{
    if (how == Rebuild::All) rows_.Clear();
    if (const CStockKey* const key = GetCurrentStockAttr()) rows_.Update(*key);
    else rows_.Clear();
}

// --- What it is told

void DUDBaseWnd::UpdateTicks(CStockKey& key)
{
    key.UpdateTick(tick::Trades);
    if (UsesTickKind28(key)) key.UpdateTick(tick::Marks);
}

void DUDBaseWnd::OnSymbolChanged()
{
    if (CStockKey* const key = GetCurrentStockAttr()) UpdateTicks(*key);
    // The rows are rebuilt before the base class hears of the symbol, so that the row count it can
    // ask for is already that of the new one.
    RebuildRows(Rebuild::All);
    CTickTSWnd::OnSymbolChanged();
}

void DUDBaseWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    const bool isNew = notify.code == RvCode::SymbolTick;
    // Appending relies on known entries staying as they were. Anything but new ticks may have
    // changed them, so the next ShowNews starts over.
    if (concernsSymbol && !isNew) due_ = Rebuild::All;
    if (concernsSymbol && isNew && notify.ConcernsKind(tick::Marks)) InvalidateSoon();
    else CTickTSWnd::OnRvDataNotify(notify, concernsSymbol);
}

void DUDBaseWnd::ShowNews()
{
    // The exchange sets due_ back to Append, so one full rebuild is not repeated with every later
    // tick.
    RebuildRows(std::exchange(due_, Rebuild::Append));
    CTickTSWnd::ShowNews();
}
