/*
 * Builds the lists that drop down from volume and price cells, packing every entry's meaning into
 * one 64-bit value: a number in millionths, or a price type counted from 2^60. MakeChoice packs;
 * GetPriceType and GetNumber unpack, and GetPriceType has to be asked first, since GetNumber would
 * turn a type into a huge number. What FillData offers depends on the picker's mode and on the
 * row, which may be null.
 */
#include "kyReport/Columns.h"

#include "kyReport/StockTradeRec.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Rows.h"

#include <cmath>

namespace
{
constexpr double kMillion = 1e6;
// Numbers stay below this as long as they are under about 1.15e12 (2^60 / 1e6).
constexpr std::int64_t kFirstPriceType = std::int64_t{1} << 60;

std::vector<Lm_PT> GetPriceTypes(PickerMode mode)
{
    using enum Lm_PT;
    switch (mode) {
    case PickerMode::BoardLot: return {Market, LimitUp, Flat, LimitDown};
    case PickerMode::OddLot: return {LimitUp, Flat, LimitDown};
    case PickerMode::Futures:
    case PickerMode::Options: return {Market, MarketRange};
    default: return {};
    }
}

std::vector<int> GetVolumes(PickerMode mode)
{
    switch (mode) {
    case PickerMode::OddLot: return {1, 10, 20, 50, 100, 200, 300, 500, 999};
    case PickerMode::SpecialFutures:
    case PickerMode::SpecialOptions: return {1, 5, 10, 20, 30, 40, 50, 80, 100, 200};
    default: return {1, 2, 3, 4, 5, 10, 20, 30, 50, 100};
    }
}
} // namespace

ReportChoice CVazPicker::MakeChoice(double number)
{
    return {CTradeFormatUtil::FormatPrice(number), std::llround(number * kMillion)};
}

ReportChoice CVazPicker::MakeChoice(Lm_PT type)
{
    return {CTradeFormatUtil::GetPriceTypeString(type), kFirstPriceType + static_cast<int>(type)};
}

double CVazPicker::GetNumber(const ReportChoice& choice) { return static_cast<double>(choice.value) / kMillion; }

std::optional<Lm_PT> CVazPicker::GetPriceType(const ReportChoice& choice)
{
    return choice.value < kFirstPriceType ? std::nullopt
                                          : std::optional(static_cast<Lm_PT>(choice.value - kFirstPriceType));
}

std::vector<ReportChoice> CVazVolPicker::FillData(const CStockTradeRec* row, double) const
{
    const int step = row ? row->GetVolumeStep() : 1;
    std::vector<ReportChoice> choices;
    for (const int count : GetVolumes(GetPickerType())) {
        // With a step of 1000 and a maximum of 20000, a count of 20 is still offered, 30 is not.
        if (!row || count * step <= row->GetMaxVolume()) choices.push_back(MakeChoice(count * step));
    }
    return choices;
}

CVazPricePicker2::CVazPricePicker2(PickerMode mode) : CVazPicker(mode), priceTypes(GetPriceTypes(mode)) {}

std::vector<ReportChoice> CVazPricePicker2::FillData(const CStockTradeRec* row, double value) const
{
    constexpr int kStepsAround = 5;
    std::vector<ReportChoice> choices;
    for (const Lm_PT type : priceTypes)
        choices.push_back(MakeChoice(type));
    double price = value > 0 || !row ? value : row->GetStartPrice();
    if (!row || price <= 0) return choices;

    const auto step = [&](int direction) { return row->GetTableValue(SpinKind::Price, price, direction); };
    // Climbs five steps, then lists downwards, so the highest price comes first: from 100 in steps
    // of 0.5, that is 102.5 down to 97.5.
    for (int count = 0; count < kStepsAround; ++count)
        price = step(1);
    for (int count = 0; count <= 2 * kStepsAround && price > 0; ++count) {
        choices.push_back(MakeChoice(price));
        // A step down that changes nothing ends the list, which would otherwise repeat that price.
        if (const double lower = step(-1); std::exchange(price, lower) == lower) break;
    }
    return choices;
}

CVuvAriZadUzove::CVuvAriZadUzove()
{
    caption = text::RowTickAll;
    isSortable = false;
}
