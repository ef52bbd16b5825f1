#include "tick/intraday/Levels.h"

#include "RvProxy/DataSets.h"
#include "kyStock/StockKey.h"
#include "tick/intraday/PriceRange.h"

Levels LoadSRLabels(const CStockKey& key)
{
    constexpr std::array<std::string_view, kLevelCount> kCodes = {"SR0018", "SR0019", "SR0020", "SR0021"};
    const CStockKey::Table prices = key.GetDBData(dataset::Levels), names = CStockKey::GetInfoData(infoset::LevelNames);
    Levels own;
    for (int index = 0; index < kLevelCount; ++index) {
        const DataRow* const row = CStockKey::FindInfoRow(*prices, kCodes[index]);
        const DataRow* const name = CStockKey::FindInfoRow(*names, kCodes[index]);
        if (!row || !name || row->texts.size() < 2 || name->texts.size() < 2) continue;
        const int price = ToPrice(ToDouble(row->texts[1]) * std::pow(10, key.GetDecimalPt()) + 0.5);
        const bool isWhole = key.GetSymbolType() == kTypeMarketIndex;
        own[index] = {
            price, isWhole ? FormatDecimal(price, key.GetDecimalPt(), 0) : key.GetPriceString(price), name->texts[1]};
    }

    Levels levels = own;
    for (SRLevel& level : levels) {
        level.note.clear();
        for (const SRLevel& same : own | std::views::reverse) {
            if (same.price == level.price && same.price != kNoInt)
                level.note += (level.note.empty() ? "" : "\n") + same.note;
        }
    }
    return levels;
}
