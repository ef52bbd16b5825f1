/*
 * Draws a table with a row for the whole market and for each class of its issues, giving turnover,
 * lots and trades. The turnover comes from fields of the symbol, the other two from
 * ReadMarketStatistics. OnSymbolChanged requests the series and invalidates the view, and becoming
 * visible takes the same path; painting only reads what has arrived by then.
 */
#include "tick/orders/TickMatchStatisticsWnd.h"

#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Dayviews.h"
#include "tick/orders/OrderStatistics.h"
#include "tick/orders/TextGrid.h"
#include "tick/views/DetailFields.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CTickMatchStatisticsWnd> record;

struct ClassRow {
    MarketClass of;
    TextId name;
    IntField amount; // its turnover; of warrants the sum of calls and puts
    color::Slot ink = color::Text;
    int indent = 0;
};
// The rows appear in this order, the calls and puts indented beneath the warrants they add up to.
// The row of the warrants names only the field of the calls, since GetAmount adds the puts.
constexpr ClassRow kRows[] = {{MarketClass::Whole, text::WholeMarketClass, field::TotalVolume},
                              {MarketClass::Stocks, text::StocksClass, field::StocksAmount},
                              {MarketClass::Funds, text::FundsClass, field::FundsAmount},
                              {MarketClass::Warrants, text::WarrantsClass, field::CallsAmount},
                              {MarketClass::Calls, text::CallsClass, field::CallsAmount, color::CallsTitle, 1},
                              {MarketClass::Puts, text::PutsClass, field::PutsAmount, color::PutsTitle, 1}};

// Gives kNoInt for the warrants while either part is missing, so that the calls alone do not pass
// for the sum.
int GetAmount(const CStockKey& key, const ClassRow& row)
{
    const int amount = key.GetField(row.amount);
    if (row.of != MarketClass::Warrants) return amount;
    const int puts = key.GetField(field::PutsAmount);
    return amount == kNoInt || puts == kNoInt ? kNoInt : amount + puts;
}
} // namespace

void CTickMatchStatisticsWnd::OnShowView(bool shown)
{
    if (shown) OnSymbolChanged();
}

void CTickMatchStatisticsWnd::OnSymbolChanged()
{
    CStockKey* const key = GetCurrentStockAttr();
    // Only a market index has these series. The view is invalidated for other symbols too, so that
    // the notice replaces the former table.
    if (key && key->GetSymbolType() == kTypeMarketIndex) UpdateMarketSeries(*key);
    Invalidate();
}

void CTickMatchStatisticsWnd::OnPaintDraw(CDC& dc)
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    if (key->GetSymbolType() != kTypeMarketIndex) return DrawNotice(dc, text::NoMatchStatistics);

    const COLORREF plain = GetColor(color::Even), title = GetColor(color::Text);
    std::vector<GridRow> rows = {{.kind = GridRow::Kind::Titles,
                                  .label = {"", title},
                                  .cells = {{text::MarketTurnoverColumn, title},
                                            {text::MarketLotsColumn, title},
                                            {text::MarketTradesColumn, title}}}};
    // The cells must keep the order of the titles above: turnover, lots, trades. An amount of
    // kNoInt is shown as kNoText and is not formatted as a number.
    const auto add = [&](const ClassRow& row) {
        const int amount = GetAmount(*key, row);
        const OrderStatistics statistics = ReadMarketStatistics(*key, row.of);
        rows.push_back(
            {.label = {row.name, GetColor(row.ink)},
             .indent = row.indent,
             .cells = {{amount == kNoInt ? kNoText : FormatFieldValue(*key, field::TotalVolume, amount), plain},
                       {FormatTenThousands(statistics.volume), plain},
                       {statistics.GetText(OrderStatistics::Trades, OrderStatistics::Count), plain}}});
    };
    for (const ClassRow& row : kRows)
        add(row);
    // Both boards read field::BoardAmount, so the sub-exchange of the symbol decides which name
    // the amount goes under. With another sub-exchange the table ends after the rows of kRows.
    if (key->GetSubExchange() == "T") add({MarketClass::ListedBoard, text::ListedBoardClass, field::BoardAmount});
    if (key->GetSubExchange() == "O") add({MarketClass::CounterBoard, text::CounterBoardClass, field::BoardAmount});
    DrawTextGrid(dc, *this, GetClientRect().Inflate(-3, -1), rows);
}
