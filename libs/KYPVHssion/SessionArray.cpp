#include "KYPVHssion/SessionArray.h"

#include <algorithm>

namespace
{
double GetMost(const CSession& row) { return row.most > 0 ? row.most : row.volume; }

void Join(CSession& row, const CSession& other)
{
    if (row.price == other.price) {
        row.most = GetMost(row) + GetMost(other);
    } else {
        row.most = std::max(GetMost(row), GetMost(other));
        if (GetMost(other) == row.most) row.price = other.price;
    }
    row.low = std::min(row.low, other.low);
    row.high = std::max(row.high, other.high);
    row.volume += other.volume;
}
} // namespace

bool CSessionArray::fnReplaceTick(int price, double volume)
{
    return fnAddRange({.price = price, .low = price, .high = price, .volume = volume});
}

bool CSessionArray::fnAddRange(const CSession& row)
{
    if (!(row.volume > 0) || row.low > row.high) return false;
    const auto first = std::ranges::lower_bound(rows_, row.low, {}, &CSession::high);
    const auto last = std::ranges::upper_bound(first, rows_.end(), row.high, {}, &CSession::low);
    if (first == last) {
        rows_.insert(first, row);
        return true;
    }
    Join(*first, row);
    for (auto next = first + 1; next != last; ++next)
        Join(*first, *next);
    rows_.erase(first + 1, last);
    return true;
}

void CSessionArray::fnAppendArray(const CSessionArray& more)
{
    for (const CSession& row : more.rows_)
        fnAddRange(row);
}

int CSessionArray::fnShrink(int most)
{
    const int count = fnGetSize();
    if (most <= 0 || count <= most) return count;
    std::vector<CSession> joined;
    for (int i = 0; i < count; ++i) {
        const auto place = static_cast<int>(static_cast<long long>(i) * most / count);
        if (place == std::ssize(joined)) joined.push_back(rows_[i]);
        else Join(joined.back(), rows_[i]);
    }
    rows_ = std::move(joined);
    return fnGetSize();
}

std::vector<CSession> CSessionArray::fnGetSessions(SessionOrder order) const
{
    std::vector<CSession> rows = rows_;
    if (order == SessionOrder::Volume) std::ranges::stable_sort(rows, std::ranges::greater(), &CSession::volume);
    return rows;
}
