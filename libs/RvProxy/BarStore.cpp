/*
 * Fetches bars from a feed, tidies them and keeps whole histories compressed in a database table,
 * one row for each symbol and kind. Load joins a stored history to what the feed tells since its
 * last day, and asks for everything when the two don't fit. The lock guards file, path and flag
 * but is not held while the feed answers. Until Open has named a path, Store does nothing and Find
 * returns nothing.
 */
#include "RvProxy/BarStore.h"

#include "GzipKit2/GzipKit2.h"
#include "KYLog/KYLog.h"
#include "RvProxy/Feed.h"
#include "core/File.h"

#include <cstring>

std::vector<KYHistData> AskForBars(IFeed& feed, const CString& id, BarKind kind, int since)
{
    std::vector<KYHistData> bars;
    switch (kind) {
    case BarKind::Days: bars = feed.GetDays(id, since); break;
    case BarKind::AdjustedDays: bars = feed.GetAdjustedDays(id, since); break;
    case BarKind::Minutes: bars = feed.GetMinutes(id, since); break;
    }
    // A day without a trade may be told too, with the last close alone or with no price. It must not spoil the longer
    // bars that are made of it.
    std::erase_if(bars,
                  [](const KYHistData& bar) { return bar.close == kNoInt || (bar.close == 0 && bar.volume <= 0); });
    // Without a high the bar has only its close: close 50 and high 0 give 50 for all four prices.
    // A close of 0 or less keeps its range, because there a high of 0 can be real.
    for (KYHistData& bar : bars) {
        if (bar.date == 0) bar.date = bar.tradeDate;
        const bool hasRange = bar.high > 0 || bar.close <= 0;
        for (int* const price : {&bar.open, &bar.high, &bar.low})
            if (!hasRange || *price == kNoInt) *price = bar.close;
    }
    const auto isBefore = [](const KYHistData& first, const KYHistData& second) {
        return std::tie(first.tradeDate, first.date, first.time) < std::tie(second.tradeDate, second.date, second.time);
    };
    // Load searches by trading day and compares bar by bar, so the order must hold; bars of the
    // same time stay as the feed told them.
    if (!std::ranges::is_sorted(bars, isBefore)) std::ranges::stable_sort(bars, isBefore);
    return bars;
}

CBarStore& CBarStore::Get()
{
    static CBarStore store;
    return store;
}

void CBarStore::Open(const CString& path)
{
    const std::scoped_lock guard(lock_);
    file_.Close();
    path_ = path;
    // A missing file is not created here but by the first Store.
    isOpen_ = FileExists(path) && OpenFile();
}

// What was not loaded for a month is no longer listed, or wanted.
bool CBarStore::OpenFile()
{
    constexpr int kMostDays = 30;
    return file_.OpenOrRenew(path_) &&
           file_.Execute("CREATE TABLE IF NOT EXISTS bars (id, kind, stored, bars, PRIMARY KEY (id, kind))") &&
           file_.Execute("DELETE FROM bars WHERE stored < ?",
                         {std::int64_t{AddDays(CTime::GetCurrentTime().GetDate(), -kMostDays)}});
}

void CBarStore::Store(const CString& id, BarKind kind, const std::vector<KYHistData>& bars)
{
    // Packed before the lock is taken, so that nobody waits for the compression. The bytes are
    // those in memory: Find needs the same layout of KYHistData.
    const CString packed = A2Gzip({reinterpret_cast<const char*>(bars.data()), bars.size() * sizeof(KYHistData)});
    const std::scoped_lock guard(lock_);
    if (path_.empty()) return;
    isOpen_ = isOpen_ || OpenFile();
    if (isOpen_ && file_.Execute("INSERT OR REPLACE INTO bars VALUES (?, ?, ?, ?)",
                                 {std::string_view(id),
                                  static_cast<std::int64_t>(kind),
                                  std::int64_t{CTime::GetCurrentTime().GetDate()},
                                  DbBytes{packed}}))
        return;
    MainLog.Error("Histories can't be stored: %s", file_.GetError());
    // Without a path later calls return early, so the error is logged once until Open is called
    // again.
    path_.clear();
}

std::vector<KYHistData> CBarStore::Find(const CString& id, BarKind kind)
{
    const std::scoped_lock guard(lock_);
    if (!isOpen_) return {};
    const auto rows = file_.Query("SELECT bars FROM bars WHERE id = ? AND kind = ?",
                                  {std::string_view(id), static_cast<std::int64_t>(kind)});
    CString bytes;
    if (rows.empty() || !GzipKit2A(rows[0][0], bytes)) return {};
    std::vector<KYHistData> bars(bytes.size() / sizeof(KYHistData));
    std::memcpy(bars.data(), bytes.data(), bars.size() * sizeof(KYHistData));
    return bars;
}

// They hold as long as the last day of them is told as it was: a dividend changes that one too.
std::vector<KYHistData> CBarStore::Load(IFeed& feed, const CString& id, BarKind kind)
{
    std::vector<KYHistData> bars = Find(id, kind);
    if (!bars.empty()) {
        const int day = bars.back().tradeDate;
        // The last day can have many bars, as with minutes; the comparison starts at its first.
        const auto last = std::ranges::lower_bound(bars, day, {}, &KYHistData::tradeDate);
        const std::vector<KYHistData> since = AskForBars(feed, id, kind, day);
        // Stored to the 5th with close 100, told the 5th with 100 and the 6th: the 6th is
        // appended. Told 97 for the 5th, or nothing at all, the whole history is asked for.
        const auto [differing, added] = std::mismatch(last, bars.end(), since.begin(), since.end());
        if (differing == bars.end()) {
            bars.insert(bars.end(), added, since.end());
            return bars;
        }
    }
    return AskForBars(feed, id, kind);
}
