/*
 * Drives a quote grid as a user would, with clicks, drags and keys, and checks its cells, columns
 * and order afterwards. MakeTable builds a table of the given size with the columns of kColumns
 * and the symbols of the host, and the input helpers act on its grid. What the grid did is read
 * from its own records, such as drawn, opened and keys, or from the table's told and isResizing.
 * Places are taken from GetCellRect and GetHeaderCellRect at the moment of use, since scrolling
 * and resizing move them.
 */
#include "draw/tests/QuoteTable.h"
#include "testing/Hurry.h"
#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"

namespace
{
// Field, title and width. The widths add up to 532, so a table of 560 shows all columns and one of
// 300 has to scroll. Tests name columns by their place here: 1 is the price with 90, 5 the total
// volume.
constexpr std::tuple<int, const char*, int> kColumns[] = {{field::Name, "商品", 84},
                                                          {field::Price, "成交", 90},
                                                          {field::Change, "漲跌", 84},
                                                          {field::ChangeRatio, "漲幅", 74},
                                                          {field::Volume, "單量", 50},
                                                          {field::TotalVolume, "總量", 70},
                                                          {field::OuterShare, "內外盤", 80}};

class GridTest : public testing::Test
{
protected:
    void SetUp() override
    {
        LoadResources();
        host_ = std::make_unique<MarketHost>(MakeSymbols(), MakeSteps());
        SetQuotes(host_->feed);
    }

    // The host settles first so that the quotes are there, then the input so that the window has
    // painted them. Only after that is drawn cleared, and a test finds in it nothing but what it
    // caused itself.
    std::unique_ptr<QuoteTable> MakeTable(CSize size, int scheme = 0)
    {
        auto table = std::make_unique<QuoteTable>(size, scheme);
        for (const auto& [field, title, width] : kColumns)
            table->grid.AddField(field, title, width);
        std::vector<CString> ids;
        for (const FeedSymbol& symbol : MakeSymbols())
            ids.push_back(symbol.id);
        table->grid.AddSymbols(ids);
        table->grid.SetFixedColumnCount(1);
        host_->Settle();
        input::Settle();
        table->grid.drawn.clear();
        return table;
    }

    std::unique_ptr<MarketHost> host_;
};

CPoint GetTitle(const QuoteGrid& grid, int column) { return grid.GetHeaderCellRect(column).CenterPoint(); }

// Paints that are still pending are done first, then the window draws itself into memory, so it
// need not be visible on the screen.
CBitmap TakePicture(CWnd& window)
{
    input::Settle();
    const CRect all = window.GetClientRect();
    CMemDC dc(all.Size());
    window.DrawTo(dc);
    return {dc, all};
}

// Look at the page after a change.
TEST_F(GridTest, CanBeReadInEachScheme)
{
    input::PictureSheet sheet;
    for (int scheme = 0; scheme < kSchemeCount; ++scheme) {
        const auto table = MakeTable({540, 250}, scheme);
        // New values, a cursor and a sort mark bring more of the scheme's colours into the
        // picture. Nothing is compared here; the sheet is there to be looked at.
        table->grid.newValues = {{0, field::Price}, {6, field::TotalVolume}};
        table->grid.SetCursorRow(3);
        table->grid.SetSortMark(5);
        table->grid.Invalidate();
        input::Settle();
        sheet.Add(*table);
    }
    sheet.Save("quote-grids");
}

TEST_F(GridTest, ItsTitlesAreAsLargeAsItsFont)
{
    const auto table = MakeTable({560, 300});
    QuoteGrid& grid = table->grid;
    grid.fonts.SetFontSize(24);
    // Counts the pixels in one title that have exactly the colour of header text, which grow in
    // number with the size of its letters.
    const auto countInk = [&] {
        const CBitmap picture = TakePicture(grid);
        const CRect title = grid.GetHeaderCellRect(1);
        int ink = 0;
        for (int y = title.top; y < title.bottom; ++y)
            for (int x = title.left; x < title.right; ++x)
                ink += picture.GetPixel({x, y}) == table->colors.GetColor(color::HeaderText);
        return ink;
    };
    const int usual = countInk();
    // The size of the rows was raised before the first count, but the titles follow only the font
    // set here.
    grid.SetFont(grid.fonts.GetFont(FontKind::Text).GetFont());
    EXPECT_GT(countInk(), 2 * usual);
}

TEST_F(GridTest, DrawsOnlyTheCellsThatChanged)
{
    const auto table = MakeTable({560, 300});
    QuoteGrid& grid = table->grid;
    grid.InvalidateCell(0, 5);
    grid.InvalidateCell(8, 1);
    // There are ten symbols, so row 200 does not exist: asking for it must neither fail nor draw
    // anything.
    grid.InvalidateCell(200, 1);
    input::Settle();
    EXPECT_EQ(grid.drawn, (std::vector<std::pair<int, int>>{{0, 5}, {8, 1}}));
}

TEST_F(GridTest, AClickOnATitleSortsAndTheCursorStaysOnItsSymbol)
{
    const auto table = MakeTable({560, 300});
    QuoteGrid& grid = table->grid;
    input::Click(grid, grid.GetCellRect(2, 3).CenterPoint());
    ASSERT_EQ(grid.GetCursorRow(), 2);
    const CString chosen = grid.keys[2]->GetID();

    // The first click puts the largest volume on top, the second turns the order round and puts it
    // last. The cursor is checked by symbol and not by row, since the row changes with each sort.
    input::Click(grid, GetTitle(grid, 5)); // total volume
    EXPECT_EQ(grid.keys[0]->GetID(), "TXF1.TF");
    EXPECT_EQ(grid.keys[grid.GetCursorRow()]->GetID(), chosen);
    input::Click(grid, GetTitle(grid, 5));
    EXPECT_EQ(grid.keys[9]->GetID(), "TXF1.TF");
    EXPECT_EQ(grid.keys[grid.GetCursorRow()]->GetID(), chosen);

    // Let go elsewhere, the title was not clicked.
    input::Press(grid, GetTitle(grid, 1));
    input::Release(grid, grid.GetCellRect(1, 1).CenterPoint());
    EXPECT_EQ(grid.keys[9]->GetID(), "TXF1.TF");
}

TEST_F(GridTest, ADoubleClickMeansTheRowOfItsFirstHalfWhateverMovesMeanwhile)
{
    const auto table = MakeTable({560, 300});
    QuoteGrid& grid = table->grid;
    // Moves the last symbol to the front, so after the first click the one that was in row 2
    // stands in row 3. The double click must still open it.
    table->onCellClick = [&] { std::rotate(grid.keys.begin(), grid.keys.end() - 1, grid.keys.end()); };
    input::DoubleClick(grid, grid.GetCellRect(2, 3).CenterPoint());
    EXPECT_EQ(grid.opened, std::vector<CString>{"2454.TW"});
}

TEST_F(GridTest, WhatATurnHasJustBroughtIsNotWhatHeMeant)
{
    const auto table = MakeTable({560, 300});
    QuoteGrid& grid = table->grid;
    const CPoint at = grid.GetCellRect(2, 3).CenterPoint();
    grid.OnTurned();
    {
        // While this object lives the clicks follow the turn at once, and neither the row nor the
        // menu may open. After its scope the same clicks at the same place count again.
        const input::Hurry customer;
        input::DoubleClick(grid, at);
        input::Click(grid, at, input::Button::Right);
    }
    EXPECT_EQ(grid.opened, std::vector<CString>());
    input::DoubleClick(grid, at);
    input::Click(grid, at, input::Button::Right);
    EXPECT_EQ(grid.opened, (std::vector<CString>{"2454.TW", "menu"}));
}

TEST_F(GridTest, ABorderIsDraggedToANewWidth)
{
    const auto table = MakeTable({560, 300});
    QuoteGrid& grid = table->grid;
    // Takes the right border of column 1 where it is at that moment, so each drag goes on from the
    // width that the last one left.
    const auto drag = [&](int by, bool isCancelled = false) {
        const CRect title = grid.GetHeaderCellRect(1);
        input::Press(grid, {title.right, 5});
        if (by != 0) input::Move(grid, {title.right + by, 5});
        if (isCancelled) SendMessage(grid.GetSafeHwnd(), WM_CANCELMODE());
        input::Release(grid, {title.right + by, 5});
        return grid.GetColumn(1).width;
    };
    // 90 and 30 make 120, and -300 stops at the least width, which is 10 as the next drag to 60
    // shows. A drag that is cancelled keeps the width it had reached, hence 100.
    EXPECT_EQ(drag(30), 120);
    EXPECT_EQ(drag(-300), CListGridWnd::kMinWidth);
    EXPECT_EQ(drag(50), 60);
    EXPECT_EQ(drag(0, true), 60); // an earlier drag must not come back
    EXPECT_EQ(drag(40, true), 100);
    // Five drags, but the one without a move changed nothing and was not told.
    EXPECT_EQ(table->told.size(), 4);

    // Its columns are made anew while he drags: a parent that waited for the end would stand still for good.
    const CRect title = grid.GetHeaderCellRect(1);
    input::Press(grid, {title.right, 5});
    input::Move(grid, {title.right + 20, 5});
    EXPECT_TRUE(table->isResizing);
    // Clearing the columns ends the drag at once. The release that follows finds none, so the
    // count of what was told stays at 4.
    grid.ClearColumns();
    EXPECT_FALSE(table->isResizing);
    input::Release(grid, {title.right + 20, 5});
    EXPECT_EQ(table->told.size(), 4);
}

TEST_F(GridTest, ATitleIsDraggedToAnotherPlace)
{
    const auto table = MakeTable({560, 300});
    QuoteGrid& grid = table->grid;
    // Returns the titles in their new order. The column that was dragged takes the place it is
    // dropped on, and those between move up by one.
    const auto drag = [&](int column, int to) {
        input::Press(grid, GetTitle(grid, column));
        input::Release(grid, GetTitle(grid, to));
        std::vector<CString> titles;
        for (int each = 0; each < grid.GetColumnCount(); ++each)
            titles.push_back(grid.GetColumn(each).title);
        return Join(titles, " ");
    };
    grid.SetSortMark(2);
    EXPECT_EQ(drag(1, 4), "商品 漲跌 漲幅 單量 成交 總量 內外盤");
    EXPECT_EQ(drag(5, 1), "商品 總量 漲跌 漲幅 單量 成交 內外盤");
    EXPECT_EQ(drag(2, 0), "商品 總量 漲跌 漲幅 單量 成交 內外盤"); // the first one stays
    // The fields must move along with the titles, or a column would show the values of another.
    EXPECT_EQ(grid.fields[1], field::TotalVolume);
}

// By pages, and what was cut off is whole on the next one.
TEST_F(GridTest, ScrollsItsColumnsAndKeepsTheFirst)
{
    using Page = CListGridWnd::Page;
    const auto table = MakeTable({300, 300});
    QuoteGrid& grid = table->grid;
    EXPECT_FALSE(grid.ScrollColumns(Page::Left));
    // Columns 0 to 2 end at 84, 174 and 258. Column 3 would end at 332 and is cut at the edge.
    EXPECT_EQ(grid.GetHeaderCellRect(3).right, 300);
    EXPECT_EQ(grid.HitTestColumnBorder({298, 5}), 3); // the edge that cuts it stands for its border
    // Only 4 pixels are left for column 3, too few to read, so it is not shown at all.
    grid.MoveWindow({0, 0, grid.GetHeaderCellRect(2).right + 4, 300});
    EXPECT_TRUE(grid.GetHeaderCellRect(3).IsEmpty()) << "a strip tells nothing";
    grid.MoveWindow({0, 0, 300, 300});

    // Column 3, which was cut, is now whole at the right edge, from 226 to 300. Column 2 begins at
    // 142, and of column 1 only the end from 84 to 142 shows beside the first.
    ASSERT_TRUE(grid.ScrollColumns(Page::Right));
    EXPECT_EQ(grid.GetHeaderCellRect(0).Width(), 84);
    EXPECT_EQ(grid.GetHeaderCellRect(1).left, 84); // cut at its left
    EXPECT_EQ(grid.GetHeaderCellRect(3), (CRect{226, 0, 300, grid.GetHeaderHeight()}));
    const int border = grid.GetHeaderCellRect(1).right;
    // The second drag takes back what the first added: the width goes from 90 to 100 and back to
    // 90.
    for (const int by : {10, -10}) { // its border stays with the mouse
        input::Press(grid, {grid.GetHeaderCellRect(1).right, 5});
        input::Move(grid, {grid.GetHeaderCellRect(1).right + by, 5});
        input::Release(grid, {grid.GetHeaderCellRect(1).right + by, 5});
        EXPECT_EQ(grid.GetHeaderCellRect(1).right, border + std::max(by, 0));
        EXPECT_EQ(grid.GetColumn(1).width, 90 + std::max(by, 0));
    }
    // The wider window keeps what it showed and adds column 4 at the right, from 300 to 350.
    grid.MoveWindow({0, 0, 360, 300});
    EXPECT_EQ(grid.GetHeaderCellRect(3).left, 226);
    EXPECT_EQ(grid.GetHeaderCellRect(4).right, 350);

    while (grid.ScrollColumns(Page::Right)) {
    }
    EXPECT_EQ(grid.GetHeaderCellRect(6).right, 360);
    while (grid.ScrollColumns(Page::Left)) {
    }
    EXPECT_EQ(grid.GetHeaderCellRect(1).Width(), 90);
}

// As wide as they need, what matters least last, and each beside the one that leads.
TEST_F(GridTest, ColumnsWithoutRoomWaitOnFurtherPages)
{
    const auto table = MakeTable({300, 300});
    QuoteGrid& grid = table->grid;
    grid.SetFixedColumnCount(grid.GetColumnCount());
    // Lists the columns of the current page with their widths, and checks on the way that none
    // goes beyond the room of 300.
    const auto getShown = [&grid] {
        CString shown;
        for (int column = 0; column < grid.GetColumnCount(); ++column) {
            if (!grid.GetColumn(column).isShown) continue;
            EXPECT_LE(grid.GetHeaderCellRect(column).right, 300) << column;
            shown += Format("%d:%d ", column, grid.GetHeaderCellRect(column).Width());
        }
        return shown;
    };
    // The columns in the order in which they give way, so 3 holds out longest and is on the first
    // page.
    const std::vector<int> yielding = {1, 2, 4, 5, 6, 3};
    // What is left of the room is shared: 100 and 95 leave 105, which makes 152 and 148; 100, 90
    // and 80 leave 30, which is 10 for each. Beside the 250 of column 6 the leading one shrinks to
    // 50. Column 5 needs no width and is on no page.
    grid.FitColumns({.widths = {100, 90, 80, 95, 70, 0, 250}, .yielding = yielding, .room = 300});
    grid.SetFocus();
    // The last page stands here twice, as a further step to the right must stay on it.
    for (const char* const page : {"0:152 3:148 ", "0:110 1:100 2:90 ", "0:165 4:135 ", "0:50 6:250 ", "0:50 6:250 "}) {
        EXPECT_EQ(getShown(), page);
        input::PressKey(VK_RIGHT, {.control = true});
    }
    for (int page = 0; page < 4; ++page)
        input::PressKey(VK_LEFT, {.control = true});
    EXPECT_EQ(getShown(), "0:152 3:148 ");

    // 200 and 150 are more than 300, so the leading column gives up 50 and does not push the other
    // off the page.
    grid.FitColumns({.widths = {200, 150, 150, 0, 0, 0, 0}, .yielding = {2, 1}, .room = 300});
    EXPECT_EQ(getShown(), "0:150 1:150 ") << "never the leading one alone";
}

// So that each price has room beside the code.
TEST_F(GridTest, OnlyTheFirstColumnStaysWhereNumbersNeedTheRoom)
{
    const auto table = MakeTable({300, 300});
    QuoteGrid& grid = table->grid;
    grid.ClearColumns();
    for (const int width : {80, 120, 150})
        grid.AddColumn({.width = width, .isNumber = width == 150});
    // 80, 120 and 150 make 350 and there are only 300, so of the two columns that should stay just
    // the first does.
    grid.SetFixedColumnCount(2);
    EXPECT_EQ(grid.GetFixedColumnCount(), 1);
    EXPECT_EQ(grid.GetHeaderCellRect(1).left, 80);
    grid.ScrollColumns(CListGridWnd::Page::Right);
    EXPECT_EQ(grid.GetHeaderCellRect(2).Width(), 150);
    // In 200 pixels the number keeps its 150 and the first column is cut to 50.
    grid.MoveWindow({0, 0, 200, 300});
    grid.ScrollColumns(CListGridWnd::Page::Right);
    EXPECT_EQ(grid.GetHeaderCellRect(0).Width(), 50);
    EXPECT_EQ(grid.GetHeaderCellRect(2).Width(), 150);

    // A wider column counts from its full width, 80 + 20 = 100. A narrower one counts from the 50
    // that are seen, 50 - 10 = 40, or the border would not follow the mouse.
    for (const auto& [by, width] : {std::pair{20, 100}, {-10, 40}}) { // of the first one he sees a part
        const int border = grid.GetHeaderCellRect(0).right;
        input::Press(grid, {border, 5});
        input::Move(grid, {border + by, 5});
        input::Release(grid, {border + by, 5});
        EXPECT_EQ(grid.GetColumn(0).width, width) << by;
    }
    grid.MoveWindow({0, 0, 180, 300});
    EXPECT_GE(grid.GetHeaderCellRect(0).Width(), 2 * grid.GetTextHeight()) << "two letters stay";
    grid.SetColumnWidth(0, 80);
    grid.ScrollColumns(CListGridWnd::Page::Left);
    // Now there are exactly the 350 pixels that all three need, and both columns stay again.
    grid.MoveWindow({0, 0, 350, 300});
    EXPECT_EQ(grid.GetFixedColumnCount(), 2);
    EXPECT_EQ(grid.GetHeaderCellRect(1), (CRect{80, 0, 200, grid.GetHeaderHeight()}));
}

TEST_F(GridTest, ItBeginsWithANumberUntilHeShiftsTheColumns)
{
    using Page = CListGridWnd::Page;
    const auto table = MakeTable({650, 300});
    QuoteGrid& grid = table->grid;
    grid.ClearColumns();
    grid.SetFixedColumnCount(2);
    for (const bool isNumber : {false, false, true, true})
        grid.AddColumn({.width = 250, .isNumber = isNumber});
    const int height = grid.GetHeaderHeight();
    // The first two columns and the number need 750 of 650 pixels. The grid therefore begins 100
    // further on, with the number whole and the name cut at its left.
    const CRect number{400, 0, 650, height}, name{250, 0, 500, height};
    EXPECT_EQ(grid.GetHeaderCellRect(2), number);
    EXPECT_EQ(grid.GetHeaderCellRect(1), (CRect{250, 0, 400, height})) << "its end";
    ASSERT_TRUE(grid.ScrollColumns(Page::Left));
    EXPECT_EQ(grid.GetHeaderCellRect(1), name);
    // A new title and a new size both lay out the columns again, which must not undo the shift he
    // made.
    grid.SetColumnTitle(2, "Price");
    grid.MoveWindow({0, 0, 660, 300});
    EXPECT_EQ(grid.GetHeaderCellRect(1), name) << "as he has left it";
    EXPECT_FALSE(grid.ScrollColumns(Page::Left));
    grid.MoveWindow({0, 0, 650, 300});
    ASSERT_TRUE(grid.ScrollColumns(Page::Right));
    EXPECT_EQ(grid.GetHeaderCellRect(2), number);
}

TEST_F(GridTest, ItsLastColumnMayStayWhileTheOthersScroll)
{
    using Page = CListGridWnd::Page;
    const auto table = MakeTable({400, 300});
    QuoteGrid& grid = table->grid;
    const int last = grid.GetColumnCount() - 1, width = grid.GetColumn(last).width;
    // Column 3 ends at 332 and the last one would begin at 400 - 80 = 320. It gives up these 12
    // pixels, is 68 wide, and column 3 stays whole.
    grid.SetLastColumnStays(true);
    EXPECT_EQ(grid.GetHeaderCellRect(3).Width(), 74) << "it leaves 12 pixels to the one that it would cut";
    for (const int room : {400, 430}) {
        grid.MoveWindow({0, 0, room, 300});
        std::set<int> whole;
        do {
            const CRect place = grid.GetHeaderCellRect(last);
            EXPECT_EQ(place.right, room);
            // It may give up a third of its width at most: of 80 pixels at least 53 stay.
            EXPECT_GE(place.Width(), width * 2 / 3);
            EXPECT_EQ(grid.HitTestHeader(place.CenterPoint()), last);
            for (int column = 0; column < last; ++column) {
                const CRect title = grid.GetHeaderCellRect(column);
                const bool isWhole = title.Width() == grid.GetColumn(column).width;
                EXPECT_LE(title.right, place.left);
                // A column that is cut must not touch the last one, where its strip would look
                // like a part of that column.
                EXPECT_TRUE(isWhole || title.right < place.left) << "a strip of " << column;
                if (isWhole) whole.insert(column);
            }
        } while (grid.ScrollColumns(Page::Right));
        // Over all pages each other column must have been whole at least once. The loop below then
        // goes back to the first page, where the next room has to begin.
        EXPECT_EQ(std::ssize(whole), last) << "each of the others can be read";
        while (grid.ScrollColumns(Page::Left)) {
        }
    }
    // 900 is more than the 532 of all columns, so the last one follows the others directly and
    // does not stand at the right edge.
    grid.MoveWindow({0, 0, 900, 300}); // room for all
    EXPECT_EQ(grid.GetHeaderCellRect(last).left, grid.GetHeaderCellRect(last - 1).right);
}
} // namespace
