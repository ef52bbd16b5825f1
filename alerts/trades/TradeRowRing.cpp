#include "alerts/trades/TradeRowRing.h"

#include "alerts/trades/TradeInbox.h"

void CTradeRowRing::Clear()
{
    places_.assign(places_.size(), std::nullopt);
    next_ = 0;
    newest_ = -1;
}

std::vector<CTradeRow> CTradeRowRing::GetRows() const
{
    std::vector<CTradeRow> rows;
    for (int i = 0; i < GetCapacity(); ++i)
        if (const CTradeRow* const row = GetRow((next_ + i) % GetCapacity())) rows.push_back(*row);
    return rows;
}

void CTradeRowRing::SetCapacity(int places)
{
    if (places == GetCapacity()) return;
    std::vector<CTradeRow> rows = GetRows();
    places_.resize(static_cast<std::size_t>(std::max(places, 0)));
    Fill(std::move(rows));
}

// From the top, with the newest of them.
void CTradeRowRing::Fill(std::vector<CTradeRow> rows)
{
    Clear();
    const auto most = std::ssize(places_) - (LeavesGap() ? 1 : 0);
    const auto first = std::max(std::ssize(rows) - most, std::ptrdiff_t{0});
    for (auto row = rows.begin() + first; row != rows.end(); ++row)
        Add(std::move(*row));
}

int CTradeRowRing::Add(CTradeRow row)
{
    if (places_.empty()) return -1;
    newest_ = next_;
    places_[static_cast<std::size_t>(next_)] = std::move(row);
    next_ = (next_ + 1) % GetCapacity();
    if (LeavesGap()) places_[static_cast<std::size_t>(next_)].reset();
    return newest_;
}

bool CTradeRowRing::Insert(CTradeRow row)
{
    std::vector<CTradeRow> rows = GetRows();
    const auto getMoment = [](const CTradeRow& each) { return GetMoment(each.trade); };
    const auto place = std::ranges::upper_bound(rows, getMoment(row), {}, getMoment);
    if (place == rows.end()) return Add(std::move(row)), false;
    rows.insert(place, std::move(row));
    Fill(std::move(rows));
    return true;
}

void CTradeRowRing::Remove(std::string_view symbol)
{
    std::vector<CTradeRow> rows = GetRows();
    if (std::erase_if(rows, [symbol](const CTradeRow& row) { return row.trade.symbol == symbol; }) == 0) return;
    Fill(std::move(rows));
}

// Each trade of a day has another total.
bool CTradeRowRing::Has(const AlertTrade& trade) const
{
    return std::ranges::any_of(places_, [&trade](const std::optional<CTradeRow>& row) {
        return row && row->trade.totalVolume == trade.totalVolume && row->trade.time == trade.time &&
               row->trade.symbol == trade.symbol;
    });
}

const CTradeRow* CTradeRowRing::GetRow(int place) const
{
    if (place < 0 || place >= GetCapacity()) return nullptr;
    const std::optional<CTradeRow>& row = places_[static_cast<std::size_t>(place)];
    return row ? &*row : nullptr;
}
