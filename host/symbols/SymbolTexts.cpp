#include "symbols/SymbolTexts.h"

#include "kyStock/StockKey.h"
#include "symbols/StockMgr.h"

namespace
{
constexpr std::size_t kCode = 0, kKey = 2, kName = 3;
constexpr int kSetWithCodes = 8;

bool HasItems(int set) { return set == kSetWithCodes || set == 10 || set == 11 || set == 24; }
} // namespace

CString StripExchangeSuffix(const CString& id)
{
    const CString trimmed = TrimRight(id);
    if (CStockMgr* const stocks = GetStockMgr()) return stocks->GetSymbolTableMgr()->GetSymbolAndExchID(trimmed).first;
    return trimmed.substr(0, trimmed.rfind('.'));
}

CString GetListItemSymbol(const std::vector<CString>& ids, int index, ExchangeSuffix suffix)
{
    if (index < 0 || index >= std::ssize(ids)) return {};
    return suffix == ExchangeSuffix::Strip ? StripExchangeSuffix(ids[index]) : TrimRight(ids[index]);
}

CString GetInfoItemName(const CString& key, int set)
{
    if (!HasItems(set)) return key;
    const CStockKey::Table items = CStockKey::GetInfoData(set);
    if (items->IsEmpty()) return key;
    for (const auto& [item, date] : items->rows) {
        if (item.size() <= kKey || item[kKey] != key) continue;
        return (set == kSetWithCodes ? item[kCode] : "") + (item.size() > kName ? item[kName] : "Undefined");
    }
    return {};
}

CString GetFirstInfoItemCode(int set)
{
    if (!HasItems(set)) return {};
    const CStockKey::Table items = CStockKey::GetInfoData(set);
    const auto first = std::ranges::find_if(items->rows, [](const DataRow& item) { return item.texts.size() > kKey; });
    return first == items->rows.end() ? CString() : first->texts[kKey];
}

CString WrapHtml(const CString& head, const CString& body)
{
    return "<html><head>" + head + "</head>" + body + "</html>";
}

CString RemoveSubstring(const CString& text, const CString& part)
{
    return part.empty() ? CString() : Replace(text, part, "");
}
