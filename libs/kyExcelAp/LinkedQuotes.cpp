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
} // namespace

bool CLinkedQuotes::Want(const std::vector<CString>& symbols)
{
    const std::int64_t now = GetTickCount();
    bool isComplete = true;
    for (const CString& symbol : symbols) {
        auto link = links_.find(symbol);
        if (link == links_.end()) {
            std::shared_ptr<CStockKey> key;
            if (!stocks_.CreateStockKey(symbol, key)) continue;
            link = links_.emplace(symbol, Link{.key = std::move(key), .firstRead = now}).first;
        }
        link->second.lastRead = now;
        link->second.key->UpdateQuote(); // also for the newest of a quote that nobody has been told of yet
        if (!HasCurrentQuote(link->second.key->GetID()) && now - link->second.firstRead < kPatience) isComplete = false;
    }
    return isComplete || !IsLineUp();
}

CString CLinkedQuotes::GetText(const CString& symbol, int field) const
{
    CString text = kNoText;
    const auto link = links_.find(symbol);
    if (link == links_.end()) return text;
    const CStockKey& key = *link->second.key;
    if (field == field::ID || field == field::Name || HasCurrentQuote(key.GetID())) key.GetFieldString(field, text);
    return text;
}

CString CLinkedQuotes::GetTitle(int field) const { return stocks_.GetTitleMgr()->GetFieldName(field); }

void CLinkedQuotes::OnNotify(const RvNotify& notify)
{
    if (links_.empty()) return;
    if (notify.code == RvCode::SymbolTick || notify.code == RvCode::SymbolChange) TellSheetQuoteCame();
    const std::int64_t now = GetTickCount();
    if (now < nextSweep_) return;
    nextSweep_ = now + kUnread;
    std::erase_if(links_, [now](const auto& link) { return now - link.second.lastRead > kUnread; });
}
