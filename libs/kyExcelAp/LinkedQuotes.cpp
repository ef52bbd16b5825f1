/*
 * Keeps a link for each symbol that a spreadsheet has read, and builds tables from them. Read
 * follows the symbols and those they depend on, then either returns the rows or asks for patience
 * while new links lack data. Follow makes a link or renews it, and OnNotify wakes waiting requests
 * and drops links that have gone unread. The time of a reading also marks the links that it has
 * touched, so one reading takes the clock once.
 */
#include "kyExcelAp/LinkedQuotes.h"

#include "kyExcelAp/ExcelServer.h"
#include "kyStock/CurrentQuote.h"
#include "kyStock/StockKey.h"
#include "kySymbol/StockService.h"
#include "kyTitle/Title.h"

namespace
{
constexpr std::int64_t kPatience = 2'000; // for a first quote
constexpr std::int64_t kUnread = 10 * 60'000;

bool IsLineUp() { return CMarket::Get().IsAlive(); }

// From which the volatility of what is derived from it is reckoned.
bool AreClosesComing(const CString& symbol)
{
    CArchive& archive = CMarket::Get().GetArchive();
    return archive.AreBarsComing(symbol, BarKind::AdjustedDays) || archive.AreBarsComing(symbol, BarKind::Days);
}
} // namespace

std::optional<std::vector<std::vector<CString>>> CLinkedQuotes::Read(const SheetRequest& request)
{
    const std::int64_t now = GetTickCount();
    const auto isCurrent = [&](const CString& symbol) { return Follow(symbol, now) && HasCurrentQuote(symbol); };

    std::vector<std::vector<CString>> rows;
    for (const CString& symbol : request.symbols) {
        // An unknown symbol keeps its row of "--", so that the rows below stay in place.
        std::vector<CString>& row = rows.emplace_back(request.fields.size(), kNoText);
        // This pointer stays good while linked symbols are added below, because a map does not
        // move its entries.
        const Link* const link = Follow(symbol, now);
        if (!link) continue;
        const bool hasQuote = isCurrent(symbol);
        for (std::size_t column = 0; column < row.size(); ++column) {
            const int field = request.fields[column];
            // The id and the name need no quote.
            if (!hasQuote && field != field::ID && field != field::Name) continue;
            const std::vector<CString> linked = reader_.getLinkedIds(*link->key, field);
            // Counts instead of stopping at the first that is not current, so that all linked
            // symbols are followed in this reading and their quotes come together. With none
            // linked, 0 equals 0 and the cell is read.
            if (std::ranges::count_if(linked, isCurrent) == std::ssize(linked))
                row[column] = reader_.read(*link->key, field);
        }
    }
    // Waits only for links of this reading that are less than two seconds old. One first read at
    // 5000 is waited for at 6500, but no longer at 7000; its cells then stay "--". With the line
    // down nothing is waited for.
    const bool isComing = std::ranges::any_of(links_, [now](const auto& each) {
        const auto& [symbol, link] = each;
        const bool isNew = link.lastRead == now && now - link.firstRead < kPatience;
        return isNew && (!HasCurrentQuote(symbol) || AreClosesComing(symbol));
    });
    if (isComing && IsLineUp()) return std::nullopt;
    return rows;
}

CLinkedQuotes::Link* CLinkedQuotes::Follow(const CString& symbol, std::int64_t now)
{
    auto link = links_.find(symbol);
    if (link == links_.end()) {
        std::shared_ptr<CStockKey> key;
        // Nothing is kept for an unknown symbol, so it is looked up again next time.
        if (!stocks_.CreateStockKey(symbol, key)) return nullptr;
        link = links_.emplace(symbol, Link{.key = std::move(key), .firstRead = now}).first;
    }
    // Updates once in a reading, however many cells need the symbol. A new link has 0 here and is
    // updated at once.
    if (std::exchange(link->second.lastRead, now) != now)
        link->second.key->UpdateQuote(); // also for the newest of a quote that nobody has been told of yet
    return &link->second;
}

CString CLinkedQuotes::GetTitle(int field) const { return stocks_.GetTitleMgr()->GetFieldName(field); }

void CLinkedQuotes::OnNotify(const RvNotify& notify)
{
    if (links_.empty()) return;
    if (notify.code == RvCode::SymbolTick || notify.code == RvCode::SymbolChange) TellSheetQuoteCame();
    const std::int64_t now = GetTickCount();
    // Sweeps at most every ten minutes. A link read one minute after a sweep is nine minutes old
    // at the next and stays; the one after that drops it.
    if (now < nextSweep_) return;
    nextSweep_ = now + kUnread;
    std::erase_if(links_, [now](const auto& link) { return now - link.second.lastRead > kUnread; });
}
