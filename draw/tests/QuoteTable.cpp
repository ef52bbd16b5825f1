/*
 * Builds a quote table for tests, fills it with made-up symbols and prices, and reacts to what its
 * grid reports. The grid holds one key per row and one field per column, and painting joins the
 * two for each cell. Header clicks, drags and resizes come to the pane around the grid, which
 * changes the grid's lists and columns together so that they keep matching. The functions at the
 * end supply the market: symbols, their price steps and the quotes.
 */
#include "draw/tests/QuoteTable.h"

#include "draw/FieldColors.h"
#include "edition/Language.h"
#include "ui/DC.h"

void LoadResources()
{
    // The static runs the load on the first call only. A failed load stays false, so later calls
    // fail here too.
    static const bool isLoaded = !LoadLanguageLibrary(1).empty();
    ASSERT_TRUE(isLoaded);
}

void QuoteGrid::AddSymbols(const std::vector<CString>& ids)
{
    for (const CString& id : ids) {
        // Each key lives on the heap, so its address holds while the vector grows or is sorted.
        // The header click finds the cursor's symbol by that address.
        keys.push_back(std::make_unique<CStockKey>());
        keys.back()->Setup(id);
        keys.back()->UpdateQuote();
    }
}

void QuoteGrid::AddField(int field, const CString& title, int width)
{
    // Index i of fields must describe column i, since drawing and sorting look the field up by
    // column.
    fields.push_back(field);
    AddColumn({.title = title, .width = width, .isText = IsTextField(field)});
}

void QuoteGrid::DrawCell(CDC& dc, int row, int column, const CRect& cell)
{
    // Noted before the check on the row, so a test also sees the cells drawn below the last key.
    drawn.emplace_back(row, column);
    if (row >= std::ssize(keys)) return;
    const int field = fields[column];
    if (row == GetCursorRow()) {
        dc.FillSolidRect({cell.left, cell.bottom - 1, cell.right, cell.bottom}, GetColors().GetColor(color::RowCursor));
    }
    // The bottom pixel line is left out in each row, with or without the cursor, so the cursor's
    // line never lies under the content.
    const CRect room{cell.left, cell.top, cell.right, cell.bottom - 1};
    const CStockKey& key = *keys[row];
    const QuoteValue shown = ResolveQuoteFieldText(GetColors(), key, field);
    const CFontRef& font = fonts.GetFont(IsTextField(field) ? FontKind::Text : FontKind::Digits);
    // Marks go by field and not by column, so one follows its column when that is dragged.
    const bool isNew = std::ranges::find(newValues, std::pair{row, field}) != newValues.end();
    DrawQuoteCell(dc, GetColors(), font, key, {.field = field, .rect = room, .shown = shown, .isNew = isNew});
}

std::function<void()> QuoteGrid::MakeDoubleClick(CPoint at)
{
    const int row = HitTestCell(at).row;
    if (row < 0) return {};
    // The closure keeps the symbol's ID instead of the row, so a sort before it runs does not
    // change what is opened.
    return [this, symbol = keys[row]->GetID()] { opened.push_back(symbol); };
}

QuoteTable::QuoteTable(CSize size, int scheme)
{
    constexpr ControlId<CWnd> kGrid{8050};
    // These handlers are tied to the control number that the grid is created with below; both must
    // use kGrid.
    On(kGrid, LGN_HEADERCLICK, &QuoteTable::OnHeaderClick);
    On(kGrid, LGN_CELLCLICK, &QuoteTable::OnCellClick);
    On(kGrid, LGN_COLUMNRESIZED, &QuoteTable::OnColumnResized);
    On(kGrid, LGN_RESIZETRACK, &QuoteTable::OnResizeTrack);
    On(kGrid, LGN_COLUMNDRAGGED, &QuoteTable::OnColumnDragged);
    colors.LoadScheme(scheme);
    Create({.rect = {0, 0, size.cx, size.cy}, .style = WS_POPUP | WS_VISIBLE});
    grid.fonts.SetFontSize(14);
    grid.Create(*this, {0, 0, size.cx, size.cy}, kGrid.value);
    grid.SetFont(grid.fonts.GetFont(FontKind::Text).GetFont());
}

// The cursor stays on its symbol.
void QuoteTable::OnHeaderClick(int column)
{
    const int field = grid.fields[column];
    // Must run before sortedField_ is replaced. A newly chosen field starts descending, a second
    // click on it makes it ascending, and a third turns it back.
    isAscending_ = field == sortedField_ && !isAscending_;
    sortedField_ = field;
    // Taken before the sort, because the row number means another symbol afterwards.
    const CStockKey* const chosen = grid.GetCursorRow() < 0 ? nullptr : grid.keys[grid.GetCursorRow()].get();
    std::ranges::stable_sort(grid.keys, [&](const auto& a, const auto& b) {
        // Descending swaps the operands instead of negating the result, so equal keys compare as
        // equal both ways and the stable sort keeps their former order.
        return isAscending_ ? a->GetField(field) < b->GetField(field) : b->GetField(field) < a->GetField(field);
    });
    const auto row = std::ranges::find(grid.keys, chosen, [](const auto& key) { return key.get(); });
    if (chosen) grid.SetCursorRow(static_cast<int>(row - grid.keys.begin()));
    grid.SetSortMark(column, isAscending_ ? CListGridWnd::SortOrder::Ascending : CListGridWnd::SortOrder::Descending);
    grid.Invalidate();
}

void QuoteTable::OnCellClick(int row)
{
    // The cursor moves first, so the callback already finds it on the clicked row.
    grid.SetCursorRow(row);
    if (onCellClick) onCellClick();
}

void QuoteTable::OnColumnResized(int column, int width)
{
    told.push_back(Format("%d is %d wide", column, width));
    // The new width takes effect through this call; the line above only records the report for the
    // test.
    grid.SetColumnWidth(column, width);
}

void QuoteTable::OnColumnDragged(int column, int to)
{
    // A refused move leaves the fields untouched, so they still match the columns.
    if (!grid.MoveColumn(column, to)) return;
    const int field = grid.fields[column];
    grid.fields.erase(grid.fields.begin() + column);
    // The target index counts after the removal: moving column 0 to 2 turns {a, b, c} into {b, c}
    // and then {b, c, a}.
    grid.fields.insert(grid.fields.begin() + to, field);
}

std::vector<FeedSymbol> MakeSymbols()
{
    constexpr std::pair<const char*, const char*> kStocks[] = {{"2330.TW", "晨曜電"},
                                                               {"2317.TW", "宏遠"},
                                                               {"2454.TW", "聯鼎科"},
                                                               {"2412.TW", "中聲電"},
                                                               {"2603.TW", "長岳"},
                                                               {"1301.TW", "台磐"},
                                                               {"2881.TW", "富昇金"},
                                                               {"3008.TW", "大晶光"},
                                                               {"9999.TW", "尚無成交"}};
    std::vector<FeedSymbol> symbols;
    for (const auto& [id, name] : kStocks) {
        symbols.push_back(MakeStock(id, name));
        // Refers to the rule with the same number in MakeSteps; the future below takes rule 2.
        symbols.back().spreadRule = 1;
    }
    FeedSymbol future = MakeStock("TXF1.TF", "台指近月");
    future.exchange = kExchTF;
    future.type = kTypeFuture;
    future.spreadRule = 2;
    symbols.push_back(future);
    return symbols;
}

std::vector<SpreadRule> MakeSteps()
{
    return {{.rule = 1, .decimals = 2, .ranges = {{0, 1000, 1}, {1000, 5000, 5}, {5000, -1, 10}}},
            {.rule = 2, .decimals = 2, .fixedStep = 100}};
}

void SetQuotes(TestFeed& feed)
{
    // One row of made-up market data. The symbol 9999.TW has no row here, so it stays without a
    // quote.
    struct Quote {
        const char* id;
        int reference;
        int price;
        int before;
        int volume;
        int state;
    };
    constexpr Quote kQuotes[] = {{"2330.TW", 108000, 109500, 109000, 28164, '0'},
                                 {"2317.TW", 18350, 18100, 18150, 41022, '0'},
                                 {"2454.TW", 130000, 143000, 142500, 9120, '0'},
                                 {"2412.TW", 12400, 12400, 12400, 7431, '0'},
                                 {"2603.TW", 20550, 18500, 18550, 63977, '0'},
                                 {"1301.TW", 4365, 4370, 4375, 11208, '2'},
                                 {"2881.TW", 9120, 9090, 9080, 15530, '1'},
                                 {"3008.TW", 250500, 248000, 248500, 316, '4'},
                                 {"TXF1.TF", 2310000, 2325600, 2325500, 98451, '0'}};
    for (const Quote& quote : kQuotes) {
        feed.SetQuote(quote.id,
                      {{field::ReferencePrice, quote.reference},
                       {field::LimitUp, quote.reference / 10 * 11},
                       {field::LimitDown, quote.reference == 20550 ? 18500 : quote.reference / 10 * 9},
                       {field::Price, quote.price},
                       {field::PriceBefore, quote.before},
                       {field::BidPrice, quote.price - 10},
                       {field::AskPrice, quote.price},
                       {field::Volume, quote.volume % 97 + 1},
                       {field::Side, quote.price >= quote.before ? '2' : '1'},
                       {field::TotalVolume, quote.volume},
                       {field::InnerVolume, quote.volume / 3},
                       {field::OuterVolume, quote.volume / 2},
                       {field::State, quote.state}});
    }
}
