/*
 * Lists a stock's quote in fixed rows, each a label and either a field shown as elsewhere or a
 * text reckoned here from several fields or the daily records. The table kRows ties labels to
 * fields and functions; GetRowValue turns a row into text and color, and painting goes through the
 * rows in sight. No values are stored: a notification just asks for a repaint, which reads the
 * current stock again.
 */
#include "tick/hongkong/TickQuoteHKModule_1Wnd.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/Notify.h"
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Hongkong.h"
#include "resources/texts/Symbols.h"
#include "tick/views/Cells.h"

#include <cmath>

namespace
{
const RuntimeClass<CTickQuoteHKModule_1Wnd> record;

CString Read(const CStockKey& key, int field)
{
    CString text;
    key.GetFieldString(field, text);
    return text;
}

// Prices are whole numbers with the decimals counted apart: 61250 with 3 decimals is 61.25.
double ToMoney(const CStockKey& key, int price) { return price * std::pow(10, -key.GetDecimalPt()); }

// --- What is reckoned here. "--" where something is missing.

CString CountTrades(const CStockKey& key) { return std::to_string(key.GetTickCurrentIndex(tick::Trades)); }

// Of the last closes; today's price takes part until the day's own close is among them.
template <int days>
CString CalcMovingAverage(const CStockKey& key)
{
    const CStockKey::Table closes = key.GetDBData(dataset::DailyRecords);
    const int price = key.GetField(field::Price);
    // The front row is taken for the newest. If it has another date than the trading day, today's
    // close is not in yet and the current price stands in for it.
    const bool isTodayMissing = price > 0 && !closes->rows.empty() && closes->rows.front().date != key.GetTradingDate();
    double sum = isTodayMissing ? ToMoney(key, price) : 0;
    // For ten days that is the price and nine closes, or else ten closes. With too few records
    // there is no average.
    const std::size_t count = isTodayMissing ? days - 1 : days;
    if (closes->rows.size() < count) return kNoText;
    for (std::size_t day = 0; day < count; ++day) {
        const double close = closes->rows[day].texts.empty() ? 0 : ToDouble(closes->rows[day].texts.front());
        if (close <= 0) return kNoText; // an average of fewer days would be another one
        sum += close;
    }
    // The sum is rounded to thousandths before it is divided: 612.3456 over ten days becomes
    // 612346, then 61234.6, then 61235, shown with three decimals as 61.235.
    return FormatDecimal(static_cast<int>(std::lround(std::round(sum * 1000) / days)), 3); // as the K chart beside it
}

CString WriteMarketValue(const CStockKey& key)
{
    CString text;
    const double value = key.GetDoubleFieldString(field::MarketValue, text);
    if (value == kNoReal) return kNoText;
    // The value counts in hundred millions. Below one it is shown in ten thousands, so 0.5 becomes
    // 5000.0.
    return value >= 1 ? text + CString(text::HundredMillions)
                      : Format("%.1f", value * 1e4) + CString(text::TenThousands);
}

CString CalcPriceEarnings(const CStockKey& key)
{
    CString text;
    const double earnings = key.GetDoubleFieldString(field::EarningsPerShare, text);
    // Before the first trade the reference price takes the place of the last one. Earnings of zero
    // give no ratio, while a loss gives a negative one.
    const int last = key.GetField(field::Price), price = last > 0 ? last : key.GetField(field::ReferencePrice);
    return earnings == kNoReal || earnings == 0 || price <= 0 ? CString(kNoText)
                                                              : Format("%.3f", ToMoney(key, price) / earnings);
}

CString WriteLatestDividend(const CStockKey& key)
{
    const CString date = Read(key, field::LatestPayday), amount = Read(key, field::LatestDividend);
    // Date and amount mean little apart, so both are left out if one is missing.
    return date == kNoText || amount == kNoText ? CString(kNoText) : date + " " + amount;
}

CString WriteLot(const CStockKey& key) { return Read(key, field::LotSize) + CString(text::SharesInLot); }

CString WriteCurrency(const CStockKey& key) { return key.GetCurrency().empty() ? CString(kNoText) : key.GetCurrency(); }

CString WritePriceSteps(const CStockKey& key)
{
    // The price step is looked up for bid and ask separately, as it depends on the price. A side
    // without a price shows "--" while the other one still shows its step.
    const auto write = [&key](int field) {
        const int price = key.GetField(field);
        return price > 0 ? Format("%.3f", ToMoney(key, key.FindSpread(price))) : CString(kNoText);
    };
    return write(field::BestBid) + "/" + write(field::BestAsk);
}

// Rows with a function carry 0 as their field, which painting still passes on to the cell helpers.
struct Row {
    TextId label;
    int field;
    CString (*write)(const CStockKey& key) = nullptr; // null: as all tables show the field
};
// The place in this table is the row's number, from the top down; the page's test reads the price
// from row 0.
constexpr Row kRows[] = {
    {text::DealPriceLabel, field::Price},
    {text::DealChangeLabel, field::Change},
    {text::DealChangeRatioLabel, field::ChangeRatio},
    {text::OpenPriceLabel, field::Open},
    {text::HighPriceLabel, field::High},
    {text::LowPriceLabel, field::Low},
    {text::FormerCloseLabel, field::ReferencePrice},
    {text::SharesTradedLabel, field::TotalVolume},
    {text::TurnoverLabel, field::Turnover},
    {text::TradesLabel, 0, CountTrades},
    {text::DayAverageLabel, field::AveragePrice},
    {text::AverageOfTenLabel, 0, CalcMovingAverage<10>},
    {text::AverageOfTwentyLabel, 0, CalcMovingAverage<20>},
    {text::MarketValueLabel, 0, WriteMarketValue},
    {text::AssetsPerShareLabel, field::AssetsPerShare},
    {text::DividendPerShareLabel, field::Dividend},
    {text::EarningsPerShareLabel, field::EarningsPerShare},
    {text::PriceToEarningsLabel, 0, CalcPriceEarnings},
    {text::LatestDividendLabel, 0, WriteLatestDividend},
    {text::TradingUnitLabel, 0, WriteLot},
    {text::TradingCurrencyLabel, 0, WriteCurrency},
    {text::PriceStepsLabel, 0, WritePriceSteps},
};

// The averages are known by their function, so one of another length has to be added here to get
// its color.
bool IsAverage(const Row& row) { return row.write == CalcMovingAverage<10> || row.write == CalcMovingAverage<20>; }
} // namespace

CString CTickQuoteHKModule_1Wnd::GetRowLabel(int row) const { return kRows[row].label; }

QuoteValue CTickQuoteHKModule_1Wnd::GetRowValue(int row) const
{
    // Needs a current stock. Painting checks for one first, and without one CountRows gives 0.
    const CStockKey& key = *GetCurrentStockAttr();
    if (!kRows[row].write) return ResolveQuoteFieldText(GetColorSet(), key, kRows[row].field);
    QuoteValue value{.text = kRows[row].write(key), .color = GetColor(color::Even)};
    const int reference = key.GetField(field::ReferencePrice);
    // An average is colored by the side of the reference price it lies on. Both are compared as
    // money: 61.235 against a reference of 61000 with 3 decimals is 0.235 above.
    if (IsAverage(kRows[row]) && value.text != kNoText && reference > 0)
        value.color = GetSignColor(GetColorSet(), ToDouble(value.text) - ToMoney(key, reference));
    return value;
}

int CTickQuoteHKModule_1Wnd::CountRows() const
{
    return GetCurrentStockAttr() ? static_cast<int>(std::size(kRows)) : 0;
}

void CTickQuoteHKModule_1Wnd::OnSymbolChanged() { UpdateRows(); }

void CTickQuoteHKModule_1Wnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    const CStockKey* const key = GetCurrentStockAttr();
    // The averages rest on daily records, whose arrival is matched by the symbol of the
    // notification, whatever concernsSymbol says.
    const bool hasRecords = notify.code == RvCode::DBDataChange && key && key->IsMyID(notify.GetSymbol());
    if (concernsSymbol || hasRecords) InvalidateSoon();
}

void CTickQuoteHKModule_1Wnd::OnPaintDraw(CDC& dc)
{
    constexpr int kMargin = 2;
    if (!GetCurrentStockAttr()) return;
    int labels = 0;
    // Measured over all rows, not just those in sight, so that scrolling doesn't move the column.
    for (const Row& row : kRows)
        labels = std::max(labels, GetTextWidth(FontKind::Text, CString(row.label)));
    const CRect rows = GetRowsRect().Inflate(-kMargin, -kMargin);
    const int end = std::min(GetFirstRow() + CountVisibleRows(), CountRows());
    CRect line{rows.left, rows.top, rows.right, rows.top + GetRowHeight()};
    for (int row = GetFirstRow(); row < end; ++row, line = line.Offset({0, line.Height()})) {
        const CFontRef& digits = GetModeFont(FontKind::Digits);
        const QuoteValue value = GetRowValue(row);
        const int width = MeasureQuoteCell(digits, kRows[row].field, value.text, true); // its label yields to it
        // The value gets all the space beyond the labels, and more if it needs it. On a line from
        // 0 to 200 with labels of 80, a value 60 wide starts at 80; one 150 wide starts at 50 and
        // cuts its label there.
        const int start = std::clamp(line.right - width, line.left, line.left + labels);
        const CRect label{line.left, line.top, start, line.bottom}, place{start, line.top, line.right, line.bottom};
        DrawCellText(dc, GetModeFont(FontKind::Text), GetRowLabel(row), label, GetColor(color::Text));
        DrawValueCell(dc, GetColorSet(), digits, *GetCurrentStockAttr(), kRows[row].field, place, value);
    }
}
