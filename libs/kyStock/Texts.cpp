/*
 * Writes the market's whole numbers as texts. FormatField turns away the missing value first, then
 * lets the field's traits choose the writer. Prices take their decimals from the caller, while
 * ratios have two, so 175 becomes 1.75%. A plus sign is put before text that is already rounded.
 */
#include "kyStock/Texts.h"

#include "core/Time.h"
#include "kyStock/FieldTraits.h"

namespace
{
constexpr int kMostDecimals = 9;
constexpr std::int64_t kPowers[] = {1, 10, 100, 1000, 10000, 100000, 1000000, 10000000, 100000000, 1000000000};

// States beyond the letters are plain numbers.
CString FormatLetter(int value)
{
    constexpr int kFirstLetter = '!';
    return value >= kFirstLetter && value < 127 ? CString(1, static_cast<char>(value)) : std::to_string(value);
}
} // namespace

CString FormatDecimal(int value, int decimals) { return FormatDecimal(value, decimals, decimals); }

CString FormatDecimal(int value, int decimals, int shown)
{
    // Both are kept within kPowers, whose last index is 9, and no more decimals are shown than the
    // value has.
    decimals = std::clamp(decimals, 0, kMostDecimals);
    shown = std::clamp(shown, 0, decimals);
    // Widened first, as the lowest int has no positive counterpart in an int.
    std::int64_t number = std::abs(std::int64_t{value});
    const std::int64_t dropped = kPowers[decimals - shown];
    // Halves go away from zero: 58055 with 2 decimals and 1 shown becomes 5806, and then 580.6.
    number = (number + dropped / 2) / dropped;

    CString text = std::to_string(number);
    if (shown > 0) {
        // Zeros make room for a digit before the point: 5 with 2 decimals becomes 005, then 0.05.
        if (std::ssize(text) <= shown) text.insert(0, shown + 1 - text.size(), '0');
        text.insert(text.size() - shown, 1, '.');
    }
    // What has been rounded to 0 loses its minus.
    return value < 0 && number != 0 ? "-" + text : text;
}

CString WithSign(CString text, int value) { return value > 0 ? "+" + text : text; }

CString FormatTime(int secondOfDay, bool withSeconds)
{
    const int hour = secondOfDay / 3600;
    const int minute = secondOfDay / 60 % 60;
    return withSeconds ? Format("%02d:%02d:%02d", hour, minute, secondOfDay % 60) : Format("%02d:%02d", hour, minute);
}

CString FormatDate(int date)
{
    return IsValidDate(date) ? Format("%04d/%02d/%02d", date / 10000, date / 100 % 100, date % 100) : kNoText;
}

CString FormatField(int field, int value, int decimals, int shownDecimals, TextMode mode)
{
    if (value == kNoInt) return kNoText;
    switch (GetFieldTraits(field).text) {
    case TextKind::Plain: return std::to_string(value);
    case TextKind::Price: return FormatDecimal(value, decimals, shownDecimals);
    case TextKind::PriceChange: {
        CString text = FormatDecimal(value, decimals, shownDecimals);
        return mode == TextMode::Sign ? WithSign(std::move(text), value) : text;
    }
    case TextKind::Ratio: return FormatDecimal(value, 2) + "%";
    case TextKind::Time: return FormatTime(value, mode != TextMode::NoSeconds);
    case TextKind::CalendarDate: return FormatDate(CTime(value).GetDate());
    case TextKind::Date: return FormatDate(value);
    case TextKind::Letter: return FormatLetter(value);
    }
    return kNoText;
}
