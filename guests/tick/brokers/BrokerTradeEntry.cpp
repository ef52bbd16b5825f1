/*
 * Sorts the broker ticks of a symbol into buyers and sellers and turns their fields into text.
 * LoadBrokerLists picks the table of names by the type of symbol; each entry needs its id before
 * FillNames can look it up there.
 */
#include "tick/brokers/BrokerTradeEntry.h"

#include "RvProxy/DataSets.h"
#include "draw/OddShares.h"
#include "kyStock/StockKey.h"

namespace
{
// Letters and digits do not count.
CString Shorten(const CString& name)
{
    constexpr int kMostCharacters = 4;
    const auto beginsWideCharacter = [](char byte) { return (byte & 0xC0) == 0xC0; };
    const auto continuesCharacter = [](char byte) { return (byte & 0xC0) == 0x80; };
    int characters = 0;
    // The cut waits for the byte after the fourth wide character, so none is split. Five
    // characters of three bytes are cut at byte 12; with "AB" in front, at byte 14.
    for (std::size_t at = 0; at < name.size(); ++at) {
        if (characters == kMostCharacters && !continuesCharacter(name[at])) return name.substr(0, at);
        characters += beginsWideCharacter(name[at]);
    }
    return name;
}
} // namespace

void CBrokerTradeEntry::FillNames(const DataTable& brokers)
{
    const DataRow* const row = CStockKey::FindInfoRow(brokers, id);
    // Empty both for an unknown broker and for a row with too few columns.
    const auto getText = [row](std::size_t at) { return row && at < row->texts.size() ? row->texts[at] : CString(); };
    name = getText(1).empty() ? id : getText(1);
    shortName = Shorten(name);
    extra1 = getText(2);
    extra2 = getText(3);
}

CString CBrokerTradeEntry::GetVolumeText(const CStockAttr& symbol) const
{
    const CString pattern = symbol.GetEMGStockFormat(field::Volume, volume);
    return Format(pattern.empty() ? "%.0f" : pattern, volume);
}

CString CBrokerTradeEntry::GetPriceText(const CStockAttr& symbol) const
{
    return price == kNoInt ? CString() : symbol.GetPriceString(price);
}

BrokerLists LoadBrokerLists(const CStockKey& key)
{
    const auto names =
        CStockKey::GetInfoData(key.GetSymbolType() == kTypeBond ? infoset::BondParticipants : infoset::EmergingBrokers);
    BrokerLists lists;
    for (int index = 0; index < key.GetTickCurrentIndex(tick::Brokers); ++index) {
        const auto get = [&](int field) { return key.GetTickField(tick::Brokers, index, field); };
        // Anything but '0' counts as a seller.
        auto& side = get(field::QueueSide) == '0' ? lists.buyers : lists.sellers;
        CBrokerTradeEntry entry{.volume = std::max(AddOddShares(key, field::QueueVolume, get), 0.0),
                                .price = get(field::Price)};
        if (key.GetTickFieldString(tick::Brokers, index, field::Broker, entry.id) == kNoInt) continue;
        entry.FillNames(*names);
        // A full side drops further entries, but the loop goes on because the other may still have
        // room.
        if (std::ssize(side) < BrokerLists::kMost) side.push_back(std::move(entry));
    }
    return lists;
}
