/*
 * Reads single fields out of a raw market packet and gives each as a number and as text. The
 * packet has a header and two parts, A and B, whose kinds tell through the field tables where a
 * field lies. GetFieldText finds the symbol, lets GetValue choose the part or work the value out,
 * and then formats it. Reads are checked against the packet's length, and a field that is not
 * there travels up as kNoInt.
 */
#include "trade/touch/TickRecord.h"

#include "RvProxy/RawTicks.h"
#include "core/ClockTime.h"
#include "core/Time.h"
#include "kyStock/StockAttr.h"
#include "trade/touch/TickFields.h"

#include <cstring>

namespace
{
constexpr int kLevels = 5;

// What is asked of packets, by how it is written.
constexpr int kCounts[] = {field::State,
                           field::YesterdayVolume,
                           field::InnerVolume,
                           field::OuterVolume,
                           field::Volume,
                           field::TotalVolume,
                           field::FiveBidVolume,
                           field::FiveAskVolume,
                           field::VolumeUnit,
                           field::OddShares,
                           field::TotalRest};
// These are written in the symbol's price format. GetFieldText refuses a field that is in none of
// the three lists.
constexpr int kPrices[] = {field::ReferencePrice,
                           field::LimitUp,
                           field::LimitDown,
                           field::BidPrice,
                           field::AskPrice,
                           field::Price,
                           field::BestBid,
                           field::BestAsk,
                           field::Change,
                           field::PriceBefore,
                           Level(field::PriceBefore, 1)};
constexpr int kOthers[] = {field::TradingDate, field::Time, field::Basis, field::ChangeRatio, field::OuterShare};

bool IsIndex(int type) { return type == kTypeMarketIndex || type == kTypeSectorIndex; }
int Truncate(double value)
{
    // Casting a double that does not fit an int is undefined, so such a value counts as missing,
    // as does NaN. What fits loses its fraction: -3.75 becomes -3.
    return value >= std::numeric_limits<int>::min() && value <= std::numeric_limits<int>::max()
               ? static_cast<int>(value)
               : kNoInt;
}
} // namespace

template <class T>
T TickRecord::Read(std::size_t place) const
{
    T value{};
    // Copied, since a number may lie at an address that does not suit its type. Behind the end of
    // the packet the result is zero, not an error.
    if (place + sizeof value <= packet_.size()) std::memcpy(&value, packet_.data() + place, sizeof value);
    return value;
}

bool TickRecord::IsTickUpdate() const
{
    return packet_.size() >= rawtick::kParts && Read<int>(rawtick::kType) == rawtick::kTickUpdate;
}

int TickRecord::GetTime() const { return Read<int>(rawtick::kTime); }

CString TickRecord::SymbolIdOfRecord() const
{
    // In a shorter packet substr could start behind the end, where it throws.
    if (packet_.size() < rawtick::kParts) return {};
    const std::string_view code = packet_.substr(rawtick::kCode, rawtick::kCodeLength);
    // A code that fills its whole field has no zero byte; find then gives npos and substr takes
    // all of it.
    const CString symbol = Trim(code.substr(0, code.find('\0')));
    const std::string_view suffix = GetExchangeSuffix(Read<std::int16_t>(rawtick::kExchange));
    return symbol.empty() || suffix.empty() ? CString() : symbol + "." + CString(suffix);
}

// What lies behind the end of its part is missing, whatever the kind promises.
double TickRecord::GetPartValue(Part part, int field) const
{
    const bool isA = part == Part::A;
    // A negative length must not move the start of part B back into the header.
    const int lengthA = std::max(Read<int>(rawtick::kLengthA), 0);
    const int length = isA ? lengthA : Read<int>(rawtick::kLengthB);
    const TickField* const found =
        isA ? FindPartAField(Read<int>(rawtick::kKindA), field) : FindPartBField(Read<int>(rawtick::kKindB), field);
    // Part B follows directly on A: with a lengthA of 40 it starts 40 bytes behind kParts.
    const std::size_t start = rawtick::kParts + static_cast<std::size_t>(isA ? 0 : lengthA);
    if (!found || length <= 0 || start + static_cast<std::size_t>(length) > packet_.size()) return kNoInt;
    // The argument only names the type. Four bytes at offset 18 of a part of 20 would end at 22,
    // so the field is missing.
    const auto read = [&]<class T>(T) -> double {
        return found->offset + static_cast<int>(sizeof(T)) <= length
                   ? static_cast<double>(Read<T>(start + found->offset))
                   : kNoInt;
    };
    switch (found->type) {
    case 'd': return read(double());
    case 'h': return read(std::int16_t());
    // A text has no number of its own, so its offset in the part is returned.
    case 't': return found->offset < length ? found->offset : kNoInt;
    case 'c': {
        const double value = read(std::int8_t());
        // A zero byte is told as the character '0', so that it reads like a written one.
        return field == field::Side.number && value == 0 ? '0' : value;
    }
    default: return read(int());
    }
}

int TickRecord::GetInt(Part part, int field) const { return Truncate(GetPartValue(part, field)); }

int TickRecord::GetFirst(Part first, Part second, int field, bool skipsZero) const
{
    // With skipsZero a 0 in the first part also sends the question to the second; without it the 0
    // stands.
    const int value = GetInt(first, field);
    return value == kNoInt || (skipsZero && value == 0) ? GetInt(second, field) : value;
}

int TickRecord::GetTradeUnit(const CStaticKey& key) const
{
    CString text;
    const int unit = key.GetFieldString(field::OddLotUnit, text);
    // At least 1, so it can be multiplied with lots as it is.
    return Read<int>(rawtick::kUnit) == 1 || unit < 2 ? 1 : unit;
}

int TickRecord::GetPrice(const CStaticKey& key, int field) const
{
    // For forex the best bid stands in as the price.
    if (field == field::Price && key.GetSymbolType() == kTypeForex)
        return GetFirst(Part::B, Part::A, field::BestBid, true);
    int value = GetInt(Part::B, field);
    // An index at 0 has no value yet, and part A is not asked. For other symbols the 0 stands.
    if (value == 0 && IsIndex(key.GetSymbolType())) return kNoInt;
    if (value == kNoInt) value = GetInt(Part::A, field);
    return value;
}

int TickRecord::GetReference() const
{
    const int value = GetInt(Part::A, field::ReferencePrice);
    return value == kNoInt ? GetInt(Part::A, field::PriceBefore) : value;
}

int TickRecord::GetSecond() const
{
    // A time of 0 counts as missing in either part; the header's time is the last resort.
    for (const Part part : {Part::B, Part::A})
        if (const int second = GetInt(part, field::Time); second > 0) return second;
    return ToSecondOfDay(GetTime());
}

// What waits on one side of the book.
int TickRecord::GetLevels(const CStaticKey& key, bool isBid) const
{
    const int first = isBid ? field::BidVolume : field::AskVolume;
    const auto sum = [this](int from, int& total) {
        // The levels are numbered on from the first field, and one that is missing adds nothing.
        // If all are missing the sum is 0, not kNoInt.
        for (int level = 0; level < kLevels; ++level)
            if (const int volume = GetInt(Part::A, from + level); volume != kNoInt) total += volume;
    };
    int total = 0;
    switch (key.GetSymbolType()) {
    case kTypeStock:
    case kTypeFuture:
    case kTypeOption: sum(first, total); return total;
    case kTypeEmergingStock: {
        const int lots = isBid ? field::EmergingBidVolume : field::EmergingAskVolume,
                  odd = isBid ? field::BidRest : field::AskRest;
        for (int level = 0; level < kLevels; ++level) {
            // Lots and odd shares of a level count only together: 3 lots of 1000 and a rest of 250
            // make 3250.
            const int whole = GetInt(Part::A, lots + level), rest = GetInt(Part::A, odd + level);
            if (whole != kNoInt && rest != kNoInt) total += rest + GetTradeUnit(key) * whole;
        }
        return total;
    }
    case kTypeOtherStock:
        if (const int volume = GetInt(Part::A, first); key.GetExchID() == kExchUS && volume != kNoInt)
            return volume * GetTradeUnit(key);
        [[fallthrough]];
    default: return GetInt(Part::A, isBid ? field::FiveBidVolume : field::FiveAskVolume);
    }
}

int TickRecord::GetValue(const CStaticKey& key, int field) const
{
    switch (field) {
    case field::State: {
        const int special = GetInt(Part::A, field::SessionState);
        const bool isSpecial = key.GetExchID() == kExchHK && (special == 10 || special == 11);
        return isSpecial ? special : GetInt(Part::A, field);
    }
    case field::ReferencePrice: return GetReference();
    case field::BidPrice:
    case field::AskPrice: return GetFirst(Part::A, Part::B, field, true);
    case field::Time: return GetSecond();
    case field::Price:
    case field::Volume: return GetPrice(key, field);
    case field::BestBid:
    // Part B is asked first here, part A for BidPrice and AskPrice.
    case field::BestAsk: return GetFirst(Part::B, Part::A, field, true);
    case field::TotalVolume:
    case field::OddShares:
    case field::TotalRest: return GetFirst(Part::B, Part::A, field);
    case field::FiveBidVolume: return GetLevels(key, true);
    case field::FiveAskVolume: return GetLevels(key, false);
    case field::Change: return CStockAttr::CalcPriceDiff(GetPrice(key, field::Price), GetReference());
    case field::ChangeRatio: return GetChangeRatio(key);
    case field::OuterShare: {
        // In 64 bits, because outer times 10'000 leaves the range of an int above 214'748. With
        // 300 inner and 500 outer the result is 6250, written as 62.50%.
        const std::int64_t inner = GetInt(Part::A, field::InnerVolume), outer = GetInt(Part::A, field::OuterVolume);
        return inner > 0 && outer > 0 ? static_cast<int>(outer * 10'000 / (inner + outer)) : kNoInt;
    }
    case field::VolumeUnit: return GetTradeUnit(key);
    default: return GetInt(Part::A, field);
    }
}

// A spread may well stand at 0.
int TickRecord::GetChangeRatio(const CStaticKey& key) const
{
    constexpr int kSpread = 1;
    const int price = GetPrice(key, field::Price), reference = GetReference();
    const bool mayBeZero = key.GetSymbolType() == kTypeFuture && key.GetSubType() == kSpread;
    // Except for a spread, a price of 0 would read as a fall of 100%, so there is no ratio.
    if (price == kNoInt || reference == kNoInt || reference == 0 || (price == 0 && !mayBeZero)) return kNoInt;
    // In hundredths of a percent: 10'250 against 10'000 gives 250, written as +2.50.
    return static_cast<int>(std::lround((price - reference) * 10'000.0 / reference));
}

int TickRecord::GetFieldText(int field, CString& text) const
{
    text.clear();
    const auto isIn = [field](const auto& fields) { return std::ranges::count(fields, field) > 0; };
    if (!isIn(kCounts) && !isIn(kPrices) && !isIn(kOthers)) return kNoInt;
    // From here on a missing value shows kNoText, while a refused field has left the text empty.
    text = kNoText;
    if (field == field::Basis) {
        // Formatted before it is cut to an int, to keep the decimals: -3.25 is written in full but
        // returned as -3.
        const double value = GetPartAValue(field);
        if (value != kNoInt) text = Format(value > 0 ? "+%.2f" : "%.2f", value);
        return Truncate(value);
    }
    const CStaticKey key(SymbolIdOfRecord());
    const int value = GetValue(key, field);
    if (value == kNoInt) return value;
    switch (field) {
    case field::TradingDate: {
        if (value == 0) return value;
        const CTime date(value);
        text = date.Format("%Y:%m:%d");
        // The caller gets the calendar date, not the time stamp that the packet holds.
        return date.GetDate();
    }
    case field::Time:
        // The value counts seconds of the day: 34205 becomes 09:30:05. At 0 the text stays
        // kNoText.
        if (value > 0) text = Format("%02d:%02d:%02d", value / 3600, value / 60 % 60, value % 60);
        break;
    case field::ChangeRatio:
        // The sign is written apart from the amount, so that a rise shows its plus: -5 becomes
        // -0.05, and 0 has no sign.
        text = Format("%s%.2f", value > 0 ? "+" : value < 0 ? "-" : "", std::abs(value) / 100.0);
        break;
    case field::OuterShare: text = Format("%.2f%%", value / 100.0); break;
    default: {
        // kAtMarket is a mark and not a price, so the price format must not touch it.
        const bool isAtMarket = (field == field::BestBid || field == field::BestAsk) && value == kAtMarket;
        text = isIn(kCounts) || isAtMarket ? std::to_string(value) : key.GetPriceString(value);
    }
    }
    return value;
}
