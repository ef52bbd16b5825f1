#include "kyStock/Texts.h"

#include "core/Time.h"

namespace
{
constexpr int kMostDecimals = 9;
constexpr std::int64_t kPowers[] = {1, 10, 100, 1000, 10000, 100000, 1000000, 10000000, 100000000, 1000000000};

struct FieldRange {
    int first;
    int last;
    TextKind kind;
};

// In the order of the numbers. What is not here is a plain number.
constexpr FieldRange kKinds[] = {
    {3, 3, TextKind::CalendarDate},    {5, 5, TextKind::Letter},           {6, 11, TextKind::Price},
    {12, 12, TextKind::Letter},        {17, 21, TextKind::Price},          {27, 31, TextKind::Price},
    {39, 39, TextKind::Price},         {44, 44, TextKind::Price},          {47, 47, TextKind::Time},
    {48, 50, TextKind::Price},         {53, 53, TextKind::Letter},         {71, 71, TextKind::Letter},
    {77, 77, TextKind::Price},         {78, 78, TextKind::PriceChange},    {79, 80, TextKind::Ratio},
    {82, 85, TextKind::Price},         {109, 109, TextKind::Letter},       {124, 125, TextKind::CalendarDate},
    {126, 126, TextKind::Letter},      {168, 168, TextKind::Letter},       {169, 169, TextKind::CalendarDate},
    {170, 171, TextKind::Price},       {182, 183, TextKind::CalendarDate}, {193, 193, TextKind::Price},
    {195, 195, TextKind::Price},       {197, 197, TextKind::Letter},       {199, 204, TextKind::Ratio},
    {207, 207, TextKind::Letter},      {210, 210, TextKind::Price},        {211, 212, TextKind::Date},
    {225, 225, TextKind::Ratio},       {226, 228, TextKind::Price},        {231, 235, TextKind::Price},
    {241, 245, TextKind::Price},       {268, 268, TextKind::Price},        {269, 269, TextKind::PriceChange},
    {270, 270, TextKind::Ratio},       {397, 401, TextKind::Price},        {407, 411, TextKind::Price},
    {467, 467, TextKind::Time},        {468, 468, TextKind::Price},        {473, 473, TextKind::Letter},
    {479, 479, TextKind::PriceChange}, {480, 480, TextKind::Ratio},        {511, 514, TextKind::Price},
    {520, 523, TextKind::Price},       {526, 526, TextKind::Letter},       {527, 528, TextKind::Time},
    {529, 531, TextKind::Price},       {535, 535, TextKind::Date},         {670, 674, TextKind::Price},
    {680, 684, TextKind::Price},       {826, 826, TextKind::Letter},       {827, 831, TextKind::Price},
    {837, 841, TextKind::Price},       {847, 847, TextKind::Time},         {848, 848, TextKind::Price},
    {850, 854, TextKind::Price},       {861, 861, TextKind::PriceChange},  {862, 862, TextKind::Time},
    {863, 863, TextKind::PriceChange}, {864, 864, TextKind::Ratio},        {865, 865, TextKind::Letter},
    {867, 867, TextKind::Price},       {871, 872, TextKind::Letter},       {935, 938, TextKind::Price},
    {941, 941, TextKind::Letter},
};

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
    decimals = std::clamp(decimals, 0, kMostDecimals);
    shown = std::clamp(shown, 0, decimals);
    std::int64_t number = std::abs(std::int64_t{value});
    const std::int64_t dropped = kPowers[decimals - shown];
    number = (number + dropped / 2) / dropped;

    CString text = std::to_string(number);
    if (shown > 0) {
        if (std::ssize(text) <= shown) text.insert(0, shown + 1 - text.size(), '0');
        text.insert(text.size() - shown, 1, '.');
    }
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

TextKind GetTextKind(int field)
{
    const auto kind = std::ranges::lower_bound(kKinds, field, {}, &FieldRange::last);
    return kind != std::end(kKinds) && kind->first <= field ? kind->kind : TextKind::Number;
}

CString FormatField(int field, int value, int decimals, int shownDecimals, TextMode mode)
{
    if (value == kNoInt) return kNoText;
    switch (GetTextKind(field)) {
    case TextKind::Number: return std::to_string(value);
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
