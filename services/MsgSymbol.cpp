/*
 * Keeps the rows of one report topic and notes which of them the last update replaced.
 */
#include "services/MsgSymbol.h"

#include <numeric>

// The binary search needs changed_ in ascending order; UpdateData and MarkAllChanged both fill it
// from the lowest row up.
bool CMsgSymbol::IsChangedRow(int row) const { return std::ranges::binary_search(changed_, row); }

bool CMsgSymbol::UpdateData(int first, int count)
{
    const std::vector<CString> read = LmGetMsgSymbolData(topic_.id, topic_.key, first, count);
    if (read.empty()) return false;
    updateStart_ = first - 1;
    updateCount_ = count;
    rows_.resize(std::max(rows_.size(), updateStart_ + read.size()));
    changed_.clear();
    for (int row = updateStart_; const CString& text : read) {
        // Only a replaced text counts: a row going from "A" to "B" is listed, one that was empty
        // before is not.
        if (!rows_[row].empty() && rows_[row] != text) changed_.push_back(row);
        rows_[row++] = text;
    }
    return true;
}

void CMsgSymbol::ResetData()
{
    rows_.clear();
    MarkAllChanged();
}

void CMsgSymbol::MarkAllChanged()
{
    changed_.resize(rows_.size());
    std::iota(changed_.begin(), changed_.end(), 0);
    updateStart_ = 0;
    updateCount_ = static_cast<int>(rows_.size());
}
