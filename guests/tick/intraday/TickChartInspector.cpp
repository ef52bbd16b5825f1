/*
 * Turns the place under the cursor into text: a list of labelled, coloured rows from
 * GetToolExtent, or a single summary from FormatChartPoint. In both, point.time is the index of a
 * trade and not a clock time, and MakePoint has to accept it before anything is read with it. The
 * rows come in a fixed order: the symbol with its volumes and differences, then the related
 * symbols, then the indicator. Values by minute are looked up through the minute that the trade
 * belongs to, and a value that isn't there gets a placeholder, so the row stays.
 */
#include "tick/intraday/TickChartWnd.h"

#include "draw/Formats.h"
#include "kyStock/SymbolKinds.h"
#include "kyStock/ValidValues.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Quotes.h"
#include "tick/pane/TickModeData.h"

namespace
{
constexpr const char* kNoTime = "--:--:--";

// Zero gives the even color, and so does a NaN, for which both comparisons fail.
color::Slot GetChangeColor(double change) { return change > 0 ? color::Rise : change < 0 ? color::Fall : color::Even; }

// An index has no sides: its direction counts.
color::Slot GetTradeSideColor(const CTickSource& source, int trade)
{
    const int type = source.GetKey().GetSymbolType();
    if (LacksRealTime(source.GetKey())) return color::Even;
    if (type == kTypeMarketIndex || type == kTypeSectorIndex || type == kTypeSubIndex || type == kTypeEmergingIndex) {
        // The first trade is compared with itself and so comes out even. The cast makes the
        // subtraction one of doubles, which can't overflow.
        return GetChangeColor(double(source.GetTradeField(trade, field::Price)) -
                              source.GetTradeField(std::max(trade - 1, 0), field::Price));
    }
    const int side = source.GetTradeField(trade, field::Side);
    // The field holds a character code, not a number, hence the quotes. Any other code counts as
    // even.
    return GetChangeColor(side == '2' ? 1 : side == '1' ? -1 : 0);
}

CString WriteMoney(const CTickSource& source, double money)
{
    // Money is a fractional amount, while prices are whole numbers of a smaller unit: with a price
    // unit of 100, 1.234 becomes 123 before it is written.
    return FormatPriceText(source.GetKey(), ToPrice(std::round(money * source.GetPriceUnit())));
}
} // namespace

std::vector<InspectRow> CTickChartWnd::GetToolExtent(int subChart, const ChartPoint& point) const
{
    std::vector<InspectRow> rows;
    if (!MakePoint(subChart, point.time)) return rows;
    FillCursorInfo(rows, subChart, point);
    FillBenchmarkCursorInfo(rows, point.time);
    if (indicator_) FillIndicatorInfo(rows, subChart, point);
    return rows;
}

InspectRow CTickChartWnd::MakePriceRow(const CString& label, const CString& text, double price, int reference) const
{
    // Without a reference the row is even; a difference from the kNoInt marker would say nothing
    // about rise or fall. Callers use this by passing kNoInt for a value they don't have.
    return {label, text, GetColor(GetChangeColor(reference == kNoInt ? 0 : price - reference))};
}

CString CTickChartWnd::WriteVolume(int field, double volume) const
{
    // A negative volume is written as zero. Where the sign matters, as for the minute volume, the
    // caller adds it with WithSign.
    return FormatFieldValue(GetKey(), field, std::max(volume, 0.0));
}

CString CTickChartWnd::WriteTradeVolume(int trade) const
{
    const CStockKey& key = GetKey();
    // FillVolumeInfo compares the result with kNoText to leave off the unit, so this must stay the
    // same text.
    if (IsHKStockType(key.GetSymbolType(), key.GetSubType()) && LacksRealTime(key)) return kNoText;
    return WriteVolume(field::Volume, GetSource().GetTradeAmount(trade, field::Volume));
}

void CTickChartWnd::FillCursorInfo(std::vector<InspectRow>& rows, int subChart, const ChartPoint& point) const
{
    const CStockKey& key = GetKey();
    const int trade = point.time, price = GetSource().GetTradeField(trade, field::Price);
    const int reference = GetSource().GetField(field::ReferencePrice);
    const COLORREF plain = GetColor(color::Even);
    rows.push_back({text::InspectName, key.GetName(), plain});
    rows.push_back({text::InspectTradeTime, FormatTime(GetSource().GetTradeField(trade, field::Time)), plain});
    rows.push_back(MakePriceRow(text::FillColumn, WritePrice(price), price, reference));
    rows.push_back(MakePriceRow(text::ChangeColumn, WriteChange(price, reference), price, reference));
    rows.push_back(
        MakePriceRow(text::ChangePercentColumn, key.GetPriceChangeRatioString(price, reference), price, reference));
    if (!plan_->layout.volume.IsEmpty()) FillVolumeInfo(rows, trade);

    const Bucket* const minute = day_->FindMinuteOfTick(trade);
    // The key for all lookups by minute. A trade without a minute bucket falls back on its own
    // offset.
    const int minuteEnd = minute ? minute->offset : day_->GetOffset(trade);
    if (!IsTickByTickChart()) FillDifferenceInfo(rows, minuteEnd);
    const CString cursor = FormatValue(subChart, point.price);
    // Rounded for the color only: at a reference of 2500, a cursor at 2500.3 is even and not a
    // rise. The cursor row of the indicator plot comes from FillIndicatorInfo, because its unit
    // depends on the indicator.
    if (subChart == kPrices)
        rows.push_back(MakePriceRow(text::InspectCursor, cursor, std::round(point.price), reference));
    if (subChart == kVolumes) rows.push_back({text::InspectCursor, cursor + GetVolumeUnitText(key), plain});

    if (!GetOptions().showAvgLine || IsTickByTickChart()) return;
    const TimedValue* const average = FindAtMinute(day_->GetAverages(), minuteEnd);
    // The color is taken from the average before its conversion to a price, so one slightly above
    // the reference is a rise even where the text shows no difference.
    rows.push_back(
        average ? MakePriceRow(
                      text::AverageColumn, FormatPriceText(key, ToPrice(average->value)), average->value, reference)
                : InspectRow{text::AverageColumn, text::InspectNothing, plain});
}

void CTickChartWnd::FillVolumeInfo(std::vector<InspectRow>& rows, int trade) const
{
    const CString unit = GetVolumeUnitText(GetKey());
    const COLORREF plain = GetColor(color::Even);
    const auto addUnit = [&](int field, const CString& volume) { // some markets tell none
        // The raw field is tested as well, since WriteVolume raises a negative number to zero and
        // its text alone can't tell a missing volume from none.
        const bool isMissing = volume == kNoText || GetSource().GetTradeField(trade, field) == kNoInt;
        return isMissing ? CString(kNoText) : volume + unit;
    };
    const int total = GetSource().GetTradeField(trade, field::TotalVolume);
    rows.push_back({text::TickVolumeColumn,
                    addUnit(field::Volume, WriteTradeVolume(trade)),
                    GetColor(GetTradeSideColor(GetSource(), trade))});
    rows.push_back({text::VolumeColumn, addUnit(field::TotalVolume, WriteVolume(field::TotalVolume, total)), plain});
    if (IsTickByTickChart()) return;

    const Bucket* const minute = day_->FindMinuteOfTick(trade);
    rows.push_back(
        {text::InspectMinuteTime, minute ? FormatTime(GetAxis().OffsetToTime(minute->offset)) : kNoTime, plain});
    rows.push_back({text::InspectMinuteVolume,
                    minute ? WithSign(WriteVolume(field::Volume, minute->volume), minute->volume) + unit : kNoText,
                    plain});
}

void CTickChartWnd::FillDifferenceInfo(std::vector<InspectRow>& rows, int minuteEnd) const
{
    const TickChartOptions options = GetOptions();
    const CStockKey& key = GetKey();
    const COLORREF plain = GetColor(color::Even);
    const auto addMoney = [&](TextId label, const std::vector<TimedValue>& values) {
        const TimedValue* const value = FindAtMinute(values, minuteEnd);
        rows.push_back({label, value ? WriteMoney(GetSource(), value->value) : text::InspectNothing, plain});
    };
    // A spread contract is a future by type but is left out here by its subtype, the same test
    // that DrawDataPass makes before it draws the bars.
    if (options.showPriceDiff && key.GetSymbolType() == kTypeFuture && key.GetSubType() != kSubSpread)
        addMoney(text::InspectSpread, day_->GetSpreads());
    if (!key.HasOddLotTradeTime()) return;
    if (options.oddPrice) {
        const Bucket* const odd = FindAtMinute(day_->GetOddMinutes(), minuteEnd);
        // Odd lots are measured against a reference price of their own, not the one that the other
        // rows use.
        const int reference = GetSource().GetField(field::OddReferencePrice);
        rows.push_back(odd ? MakePriceRow(text::InspectOddPrice, key.GetPriceString(odd->close), odd->close, reference)
                           : InspectRow{text::InspectOddPrice, text::InspectNothing, plain});
    }
    if (options.oddPriceDif) addMoney(text::InspectOddDifference, day_->GetOddDifferences());
}

void CTickChartWnd::FillBenchmarkCursorInfo(std::vector<InspectRow>& rows, int trade) const
{
    for (int index = 0; index < std::ssize(related_); ++index) {
        const CTickDay& related = *related_[index];
        const CStockKey& key = related.GetSource().GetKey();
        // Related symbols trade at other moments, so the trade is matched by time: the last
        // related one before the offset of the symbol's own. -1 stands for no such trade or no
        // factor; the reference then becomes kNoInt, which keeps the rows even. The prices shown
        // are the related symbol's own; the factor only serves the drawing.
        const int own = GetRelatedFactor(related) ? related.FindLastTickBefore(day_->GetOffset(trade)) : -1;
        const int price = related.GetSource().GetTradeField(own, field::Price);
        const int reference = own < 0 ? kNoInt : related.GetSource().GetField(field::ReferencePrice);
        rows.push_back({text::InspectName, key.GetName(), GetColor(GetBenchmarkColor(index))});
        rows.push_back(MakePriceRow(
            text::FillColumn, own < 0 ? text::InspectNothing : key.GetPriceString(price), price, reference));
        rows.push_back(
            MakePriceRow(text::ChangePercentColumn, key.GetPriceChangeRatioString(price, reference), price, reference));
    }
}

// A ratio comes with the two values that it is made of.
void CTickChartWnd::FillIndicatorInfo(std::vector<InspectRow>& rows, int subChart, const ChartPoint& point) const
{
    const Indicator& indicator = indicator_->GetIndicator();
    const IndicatorRecord* const record = FindIndicatorRecord(subChart, point.time);
    rows.push_back(
        {text::InspectIndicatorTime, record ? FormatTime(record->time) : kNoTime, GetColor(color::PlainLine)});

    const Indicator& parts = indicator.companion != 0 ? *FindIndicator(indicator.companion) : indicator;
    for (int line = 0; line < 3; ++line) {
        Indicator of = line < 2 ? parts : indicator;
        // Works on the copy made for this line, so the shared definition keeps its value kind.
        if (line < 2 && of.formula == Indicator::Formula::FundFlow) of.value = Indicator::Value::Volume;
        const CString name = GetIndicatorLineNames(of, GetKey().GetSymbolType())[line];
        if (name.empty()) continue;
        const double value = record ? record->lines[line] : kNoReal;
        // Has to agree with DrawIndicator, which gives a lone line the first color whatever its
        // index. The line colors must therefore be consecutive slots from ChartRise on.
        color::Slot color =
            line == 2 && indicator_->GetLines().size() == 1 ? color::ChartRise : color::ChartRise + line;
        if (indicator.IsBars() && value < 0 && value != kNoReal) color = color::ChartFall;
        rows.push_back({name,
                        value == kNoReal ? text::InspectNothing
                                         : FormatIndicatorValue(of, GetKey(), value, Precision::Exact) +
                                               GetIndicatorUnitText(of, GetKey()),
                        GetColor(color)});
    }
    if (subChart != kIndicator) return;
    rows.push_back({text::InspectCursor,
                    FormatValue(subChart, point.price) + GetIndicatorUnitText(indicator, GetKey()),
                    GetColor(color::Even)});
}

CString CTickChartWnd::WritePreviousClose() const { return WritePrice(GetSource().GetField(field::ReferencePrice)); }

// The arguments must follow the order of the placeholders in the text. Price, volume and total
// volume belong to the trade at the point, but open, high and low are those of the whole day so
// far, so the high may be later than the point. An invalid point gives an empty text.
CString CTickChartWnd::FormatChartPoint(int subChart, const ChartPoint& point) const
{
    if (!MakePoint(subChart, point.time)) return {};
    const auto ofTrade = [&](int field) { return GetSource().GetTradeField(point.time, field); };
    const auto ofDay = [this](int field) { return WritePrice(GetSource().GetField(field)); };
    return Format(text::TradeSummary,
                  GetKey().GetName(),
                  FormatTime(ofTrade(field::Time), IsTickByTickChart()),
                  WritePrice(ofTrade(field::Price)),
                  WriteTradeVolume(point.time),
                  ofDay(field::Open),
                  ofDay(field::High),
                  ofDay(field::Low),
                  WritePreviousClose(),
                  WriteVolume(field::TotalVolume, GetSource().GetTradeAmount(point.time, field::TotalVolume)));
}
