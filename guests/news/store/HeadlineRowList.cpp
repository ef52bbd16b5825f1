/*
 * Holds the order of headlines and the list that rests on it. AddHeadlines keeps rows_ sorted by
 * IsNewer and free of doubles, which FindRow needs for its binary search.
 */
#include "news/store/HeadlineRowList.h"

#include "core/Text.h"

#include <tuple>

namespace
{
bool IsPointerNewer(const HeadlinePtr& first, const HeadlinePtr& second) { return IsNewer(*first, *second); }
} // namespace

bool IsNewer(const NewsHeadlineRec& first, const NewsHeadlineRec& second)
{
    // The larger key is the newer one. The title does not count, so a record with a changed title
    // is still the same headline.
    return std::tie(first.date, first.time, first.provider, first.sequence) >
           std::tie(second.date, second.time, second.provider, second.sequence);
}

bool IsSame(const HeadlinePtr& first, const HeadlinePtr& second)
{
    return first == second || (first && second && !IsNewer(*first, *second) && !IsNewer(*second, *first));
}

CString FormatNewsTime(const NewsHeadlineRec& headline)
{
    // Date 20261224 and time 93000 give 12, 24, 9 and 30, hence "12/24 09:30".
    return Format("%02d/%02d %02d:%02d",
                  headline.date / 100 % 100,
                  headline.date % 100,
                  headline.time / 10000,
                  headline.time / 100 % 100);
}

HeadlinePtr CHeadlineRowList::GetRow(int index) const
{
    return index >= 0 && index < GetCount() ? rows_[static_cast<std::size_t>(index)] : nullptr;
}

int CHeadlineRowList::FindRow(const NewsHeadlineRec& headline) const
{
    const auto isNewer = [](const HeadlinePtr& row, const NewsHeadlineRec& wanted) { return IsNewer(*row, wanted); };
    const auto row = std::lower_bound(rows_.begin(), rows_.end(), headline, isNewer);
    // lower_bound stops at the first row that is not newer than the wanted one; it is a match only
    // if the wanted one is not newer either.
    return row != rows_.end() && !IsNewer(headline, **row) ? static_cast<int>(row - rows_.begin()) : -1;
}

void CHeadlineRowList::AddHeadlines(std::span<const HeadlinePtr> headlines)
{
    const auto known = std::ssize(rows_);
    rows_.insert(rows_.end(), headlines.begin(), headlines.end());
    // The check starts at the last old row to cover the seam: with 3 known rows, from index 2.
    // Older headlines that are merely appended need no sorting.
    if (!std::is_sorted(rows_.begin() + std::max(known - 1, std::ptrdiff_t{0}), rows_.end(), IsPointerNewer))
        std::stable_sort(rows_.begin(), rows_.end(), IsPointerNewer);
    // The stable sort leaves an old row ahead of its double, and unique keeps the first, so the
    // old record stays.
    rows_.erase(std::unique(rows_.begin(), rows_.end(), IsSame), rows_.end());
}

void CHeadlineRowList::AddStockNews(const std::vector<NewsHeadlineRec>& headlines)
{
    std::vector<HeadlinePtr> rows;
    for (const NewsHeadlineRec& headline : headlines)
        rows.push_back(std::make_shared<NewsHeadlineRec>(headline));
    AddHeadlines(rows);
}

bool operator==(const CHeadlineRowList& first, const CHeadlineRowList& second)
{
    return std::ranges::equal(first.rows_, second.rows_, [](const HeadlinePtr& one, const HeadlinePtr& other) {
        return one == other || *one == *other;
    });
}
