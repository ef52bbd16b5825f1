/*
 * Turns the rows of the broker set into a lookup from name to code and a sorted list with one name
 * for each code. A set without rows leaves the earlier contents in place.
 */
#include "quote/filters/BrokerTable.h"

#include "RvProxy/DataSets.h"
#include "core/CodePage.h"
#include "kyStock/StockKey.h"

void CBrokerTable::Reload()
{
    const CStockKey::Table table = CStockKey::GetInfoData(infoset::FilterBrokers);
    if (table->rows.empty()) return;
    codes_.clear();
    std::map<int, CString> firstNames; // a broker may have several
    for (const DataRow& row : table->rows) {
        if (row.texts.size() < 2) continue;
        codes_.emplace(row.texts[0], row.texts[1]);
        // emplace keeps the first name of a code; later ones can still be looked up in codes_.
        firstNames.emplace(ToInt(row.texts[1]), row.texts[0]);
    }
    names_.clear();
    for (const auto& [code, name] : firstNames)
        names_.push_back(name);
    // Big5 arranges the characters of each of its levels by strokes, so comparing the encoded
    // bytes gives that order.
    std::ranges::sort(names_, {}, [](const CString& name) { return ToCodePage(name, "big5"); });
}

CString CBrokerTable::LookUpCode(const CString& name) const
{
    const auto found = codes_.find(name);
    return found == codes_.end() ? CString() : found->second;
}
