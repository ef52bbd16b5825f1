/*
 * Reads fields out of a binary tick packet and turns them into numbers and texts. A fixed head
 * gives the kind and length of two parts, A and B, that follow it. GetPartValue finds one stored
 * field, GetValue chooses the part or the calculation for a field number, and GetFieldText formats
 * the outcome. A missing value travels through all of them as kNoInt, so it has to be tested
 * before any arithmetic.
 */
#include "trade/touch/TickRecord.h"

#include "RvProxy/RawTicks.h"
#include "core/Time.h"
#include "kyStock/StockAttr.h"
#include "trade/touch/TickFields.h"

#include <cstring>

namespace
{
constexpr int kTradeUnit = 176;
constexpr int kSpecialState = 532;
constexpr int kLevels = 5;

// The clock is written as HHMMSS: 93015 gives 9 * 3600 + 30 * 60 + 15 = 34215.
int ToSecond(int clock) { return clock / 10'000 * 3600 + clock / 100 % 100 * 60 + clock % 100; }
bool IsIndex(int type) { return type == kTypeMarketIndex || type == kTypeSectorIndex; }
// NaN fails both comparisons and becomes kNoInt too, so the cast sees only values that an int can
// hold.
int Truncate(double value)
{
    return value >= std::numeric_limits<int>::min() && value <= std::numeric_limits<int>::max()
               ? static_cast<int>(value)
               : kNoInt;
}
} // namespace

template <class T>
T TickRecord::Read(std::size_t place) const
{
    // A read past the end gives zero, not an error. Whoever must tell a missing value from a real
    // zero has to check the length first, as GetPartValue does. The copy by memcpy also allows
    // places that are not aligned for T.
    T value{};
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
    if (packet_.size() < rawtick::kParts) return {};
    const std::string_view code = packet_.substr(rawtick::kCode, rawtick::kCodeLength);
    // The code ends at its first zero byte, or fills its whole field when there is none.
    const CString symbol = Trim(code.substr(0, code.find('\0')));
    const std::string_view suffix = GetExchangeSuffix(Read<std::int16_t>(rawtick::kExchange));
    return symbol.empty() || suffix.empty() ? CString() : symbol + "." + CString(suffix);
}

// What lies behind the end of its part is missing, whatever the kind promises.
double TickRecord::GetPartValue(Part part, int field) const
{
    const bool isA = part == Part::A;
    const int lengthA = std::max(Read<int>(rawtick::kLengthA), 0);
    const int length = isA ? lengthA : Read<int>(rawtick::kLengthB);
    const TickField* const found =
        isA ? FindPartAField(Read<int>(rawtick::kKindA), field) : FindPartBField(Read<int>(rawtick::kKindB), field);
    // Part B starts where part A ends. A negative length of A has been raised to 0, so that the
    // start cannot slip back into the head.
    const std::size_t start = rawtick::kParts + static_cast<std::size_t>(isA ? 0 : lengthA);
    if (!found || length <= 0 || start + static_cast<std::size_t>(length) > packet_.size()) return kNoInt;
    const auto read = [&]<class T>(T) -> double {
        return found->offset + static_cast<int>(sizeof(T)) <= length
                   ? static_cast<double>(Read<T>(start + found->offset))
                   : kNoInt;
    };
    switch (found->type) {
    case 'd': return read(double());
    case 'h': return read(std::int16_t());
    // This type yields the field's offset within the part, not anything stored there.
    case 't': return found->offset < length ? found->offset : kNoInt;
    case 'c': {
        const double value = read(std::int8_t());
        // A side stored as byte 0 comes out as the character '0', which is 48, so both spellings
        // compare equal.
        return field == field::Side.number && value == 0 ? '0' : value;
    }
    default: return read(int());
    }
}

int TickRecord::GetInt(Part part, int field) const { return Truncate(GetPartValue(part, field)); }

int TickRecord::GetFirst(Part first, Part second, int field, bool skipsZero) const
{
    // With skipsZero a zero counts as missing in the first part only; the second part's value is
    // returned as it is.
    const int value = GetInt(first, field);
    return value == kNoInt || (skipsZero && value == 0) ? GetInt(second, field) : value;
}

int TickRecord::GetTradeUnit(const CStaticKey& key) const
{
    CString text;
    const int unit = key.GetFieldString(kTradeUnit, text);
    // The result is at least 1, so it can be used as a factor without a check. The head can force
    // 1 whatever the key says.
    return Read<int>(rawtick::kUnit) == 1 || unit < 2 ? 1 : unit;
}

int TickRecord::GetPrice(const CStaticKey& key, int field) const
{
    // A forex price is the best bid, and a zero in part B sends the search on to part A.
    if (field == field::Price && key.GetSymbolType() == kTypeForex)
        return GetFirst(Part::B, Part::A, field::BestBid, true);
    int value = GetInt(Part::B, field);
    // For an index a zero in part B ends the search without a value. For other types zero is
    // returned as the price, and part A is asked only when B has no such field.
    if (value == 0 && IsIndex(key.GetSymbolType())) return kNoInt;
    if (value == kNoInt) value = GetInt(Part::A, field);
    return value;
}

int TickRecord::GetReference() const
{
    const int value = GetInt(Part::A, field::ReferencePrice);
    constexpr int kSecondReference = 82;
    // Only a missing reference is replaced; a zero stays, so whoever divides by the result must
    // test for it.
    return value == kNoInt ? GetInt(Part::A, kSecondReference) : value;
}

int TickRecord::GetSecond() const
{
    // The times in the parts are taken as seconds already, and B's goes before A's. Only the clock
    // of the head needs converting.
    for (const Part part : {Part::B, Part::A})
        if (const int second = GetInt(part, field::Time); second > 0) return second;
    return ToSecond(GetTime());
}

// What waits on one side of the book.
int TickRecord::GetLevels(const CStaticKey& key, bool isBid) const
{
    const int first = isBid ? field::BidVolume : field::AskVolume;
    // Missing levels add nothing, so an empty book sums to 0 and not to kNoInt.
    const auto sum = [this](int from, int& total) {
        for (int level = 0; level < kLevels; ++level)
            if (const int volume = GetInt(Part::A, from + level); volume != kNoInt) total += volume;
    };
    int total = 0;
    switch (key.GetSymbolType()) {
    case kTypeStock:
    case kTypeFuture:
    case kTypeOption: sum(first, total); return total;
    case kTypeEmergingStock: {
        const int lots = isBid ? 675 : 685, odd = isBid ? 690 : 695;
        for (int level = 0; level < kLevels; ++level) {
            // A level counts only when both numbers are there. With a unit of 1000, 3 whole and
            // 250 odd add 3250.
            const int whole = GetInt(Part::A, lots + level), rest = GetInt(Part::A, odd + level);
            if (whole != kNoInt && rest != kNoInt) total += rest + GetTradeUnit(key) * whole;
        }
        return total;
    }
    case kTypeOtherStock:
        // Only a US volume is multiplied by the unit. Other exchanges, and a US quote without that
        // field, go on to the single field below.
        if (const int volume = GetInt(Part::A, first); key.GetExchID() == kExchUS && volume != kNoInt)
            return volume * GetTradeUnit(key);
        [[fallthrough]];
    default: return GetInt(Part::A, isBid ? 72 : 74);
    }
}

int TickRecord::GetValue(const CStaticKey& key, int field) const
{
    constexpr int kHongKong = kExchHK;
    switch (field) {
    case 5: {
        const int special = GetInt(Part::A, kSpecialState);
        return key.GetExchID() == kHongKong && (special == 10 || special == 11) ? special : GetInt(Part::A, field);
    }
    case 6: return GetReference();
    case 17:
    case 27: return GetFirst(Part::A, Part::B, field, true);
    case 47: return GetSecond();
    case 48:
    case 51: return GetPrice(key, field);
    case 49:
    case 50: return GetFirst(Part::B, Part::A, field, true);
    case 52:
    case 229:
    case 1001: return GetFirst(Part::B, Part::A, field);
    case 72:
    case 74: return GetLevels(key, field == 72);
    case 78: return CStockAttr::CalcPriceDiff(GetPrice(key, field::Price), GetReference());
    case 79: {
        const int price = GetPrice(key, field::Price), reference = GetReference();
        // A price of zero gives a percentage only for futures of subtype 1; elsewhere it counts as
        // no price yet.
        const bool mayBeZero = key.GetSymbolType() == kTypeFuture && key.GetSubType() == 1;
        if (price == kNoInt || reference == kNoInt || reference == 0 || (price == 0 && !mayBeZero)) return kNoInt;
        // The unit is a hundredth of a percent: 105 against a reference of 100 gives 500, shown as
        // +5.00.
        return static_cast<int>(std::lround((price - reference) * 10'000.0 / reference));
    }
    case 80: {
        // 64 bits are needed because out * 10'000 leaves the range of int above 214748. With 300
        // in and 700 out the share is 7000, shown as 70.00%.
        const std::int64_t in = GetInt(Part::A, 14), out = GetInt(Part::A, 15);
        return in > 0 && out > 0 ? static_cast<int>(out * 10'000 / (in + out)) : kNoInt;
    }
    case 128: return GetTradeUnit(key);
    default: return GetInt(Part::A, field);
    }
}

int TickRecord::GetFieldText(int field, CString& text) const
{
    constexpr int kCounts[] = {5, 13, 14, 15, 51, 52, 72, 74, 128, 229, 1001};
    constexpr int kPrices[] = {6, 10, 11, 17, 27, 48, 49, 50, 78, 82, 83};
    constexpr int kOthers[] = {3, 47, 66, 79, 80};
    text.clear();
    const auto isIn = [field](const auto& fields) { return std::ranges::count(fields, field) > 0; };
    // An unlisted field leaves the text empty, while a listed one without a value gets kNoText.
    if (!isIn(kCounts) && !isIn(kPrices) && !isIn(kOthers)) return kNoInt;
    text = kNoText;
    // This field has decimals, so its text is made from the double; GetValue would have cut them
    // off.
    if (field == 66) {
        const double value = GetPartAValue(field);
        if (value != kNoInt) text = Format(value > 0 ? "+%.2f" : "%.2f", value);
        return Truncate(value);
    }
    const CStaticKey key(SymbolIdOfRecord());
    const int value = GetValue(key, field);
    if (value == kNoInt || (field == 3 && value == 0) || (field == 47 && value <= 0)) return value;
    // The market marker is not a price, so it is written as a plain number instead of going
    // through the key's price format.
    const bool isAtMarket = (field == 49 || field == 50) && value == kAtMarket;
    if (field == 3) {
        const CTime date(value);
        text = date.Format("%Y:%m:%d");
        // Here the returned number is that of the date, not the stored value.
        return date.GetDate();
    }
    // In the percentage the sign is written apart from the absolute value, so -50 becomes -0.50.
    if (field == 47) text = Format("%02d:%02d:%02d", value / 3600, value / 60 % 60, value % 60);
    else if (field == 79) text = Format("%s%.2f", value > 0 ? "+" : value < 0 ? "-" : "", std::abs(value) / 100.0);
    else if (field == 80) text = Format("%.2f%%", value / 100.0);
    else text = isIn(kCounts) || isAtMarket ? std::to_string(value) : key.GetPriceString(value);
    return value;
}
