/*
 * Checks how CQuoteRows orders symbols around headings and how CQuotePaging moves a view and a
 * cursor over such rows. Lists are built from a short string, and Show turns the rows back into
 * one, so an expected order reads like the input. The paging tests make a chain of moves on one
 * object, so an expected value rests on the steps before it.
 */
#include "core/Missing.h"
#include "quote/QuotePaging.h"
#include "quote/QuoteRows.h"

namespace
{
using Headings = CQuoteRows::Headings;
using Side = CGridArrangement::Side;

// "[x] a b": a word in brackets is a heading.
CQuoteRows MakeRows(const CString& lines, Headings headings = Headings::InPlace)
{
    std::vector<CString> symbols;
    std::vector<CQuoteRows::Section> sections;
    // The position counts headings too: in "a b [x] c" the section starts at 2 and c stands at 3.
    for (int position = 0; const CString& line : Split(lines, " ")) {
        if (line.starts_with('[')) sections.emplace_back(position, line);
        else symbols.push_back(line);
        ++position;
    }
    CQuoteRows rows;
    rows.SetHeadings(headings);
    rows.BuildRows(symbols, sections);
    return rows;
}

CQuoteRows MakeRows(int count)
{
    CQuoteRows rows;
    rows.BuildRows(std::vector<CString>(count, "a"), {});
    return rows;
}

CString Show(const CQuoteRows& rows)
{
    std::vector<CString> words;
    for (int row = 0; row < rows.GetCount(); ++row)
        words.push_back(rows[row].symbol + rows[row].caption);
    return Join(words, " ");
}

TEST(QuoteRows, SortsWithinSectionsOrAcrossThemAndPutsWhatIsMissingLast)
{
    // The values go by symbol, headings not counted: b has none, c and f are both 3. That tie
    // shows in the AtEnd case, where c stays before f although the sort is descending.
    const std::vector<double> values = {1, kNoReal, 3, -5, 9, 3};
    const struct {
        Headings headings;
        SortState state;
        const char* shown;
    } cases[] = {
        {Headings::InPlace, SortState::Descending, "c a b [x] [y] e f d"},
        {Headings::InPlace, SortState::Ascending, "a c b [x] [y] d f e"},
        {Headings::InPlace, SortState::None, "a b c [x] [y] d e f"},
        {Headings::AtEnd, SortState::Descending, "e c f a d b [x] [y]"},
        {Headings::Hidden, SortState::Ascending, "d a c f e b"},
    };
    for (const auto& [headings, state, shown] : cases) {
        CQuoteRows rows = MakeRows("a b c [x] [y] d e f", headings);
        rows.Sort(values, SortState::Ascending); // an earlier sort leaves no trace
        rows.Sort(values, state);
        EXPECT_EQ(Show(rows), shown);
    }
}

TEST(QuoteRows, SortsTextsWithoutRegardToCase)
{
    // With regard to case "ABD" would come before "abc". The "--" counts as missing and stays last
    // both ways.
    const std::vector<CString> texts = {"ABD", "--", "abc"};
    CQuoteRows rows = MakeRows("a b c");
    rows.Sort(texts, SortState::Ascending);
    EXPECT_EQ(Show(rows), "c a b");
    rows.Sort(texts, SortState::Descending);
    EXPECT_EQ(Show(rows), "a c b");
}

TEST(QuoteRows, TakesOnlyASavedOrderThatFitsItsList)
{
    // An order names an old row for each new one, headings included, so four rows need 0 to 3 once
    // each. Besides wrong lengths, a double and numbers out of range, {2, 0, 1, 3} is refused for
    // moving the heading and {3, 0, 2, 1} for taking c across it.
    const std::vector<int> unfit[] = {
        {}, {1, 0, 2}, {1, 0, 2, 3, 4}, {1, 1, 2, 3}, {1, 0, 2, 7}, {-1, 0, 2, 3}, {2, 0, 1, 3}, {3, 0, 2, 1}};
    CQuoteRows rows = MakeRows("a b [x] c");
    for (const std::vector<int>& order : unfit)
        EXPECT_FALSE(rows.ApplyOrder(order)) << testing::PrintToString(order);
    EXPECT_EQ(Show(rows), "a b [x] c");
    EXPECT_TRUE(rows.ApplyOrder({1, 0, 2, 3}));
    EXPECT_EQ(Show(rows), "b a [x] c");
    EXPECT_EQ(rows.GetListIndexes(), (std::vector{1, 0, 100'000, 2}));
}

TEST(QuotePaging, PagesToTheLastFullScreenAndTurnsAround)
{
    const CQuoteRows rows = MakeRows(20);
    CQuotePaging paging(rows);
    // Two grids of three rows show six at once, so the last full screen of 20 rows starts at 14.
    // From 13 a turn stops at 14 before the next one goes back to 0.
    paging.SetScreen({2, 1}, 3);
    for (const int first : {6, 12, 14, 14}) {
        paging.ScrollBy(paging.GetVisibleRowTotal());
        EXPECT_EQ(paging.GetFirstRow(), first);
    }
    paging.ScrollBy(-1);
    EXPECT_EQ(paging.GetFirstRow(), 13);
    for (const int first : {14, 0, 6}) {
        paging.TurnPage();
        EXPECT_EQ(paging.GetFirstRow(), first);
    }
}

TEST(QuotePaging, TheCursorSkipsHeadingsAndTakesTheViewAlong)
{
    const CQuoteRows rows = MakeRows("[x] a b [y] c d [z]");
    CQuotePaging paging(rows);
    paging.SetScreen({}, 3);
    // Symbols stand in rows 1, 2, 4 and 5. The view moves just far enough, but the last step up to
    // 1 also brings back the heading in row 0.
    const struct {
        RowStep step;
        int cursor;
        int first;
    } steps[] = {{RowStep::Up, 1, 0},
                 {RowStep::Down, 2, 0},
                 {RowStep::Down, 4, 2},
                 {RowStep::Down, 5, 3},
                 {RowStep::Down, 5, 3},
                 {RowStep::Up, 4, 3},
                 {RowStep::Up, 2, 2},
                 {RowStep::Up, 1, 0}};
    for (const auto& [step, cursor, first] : steps) {
        paging.StepCursor(step);
        EXPECT_EQ(std::pair(paging.GetCursor(), paging.GetFirstRow()), std::pair(cursor, first));
    }
}

TEST(QuotePaging, PageDownPassesOverNoRowAndPageUpLeadsBack)
{
    const CQuoteRows rows = MakeRows(20);
    CQuotePaging paging(rows);
    paging.SetScreen({}, 6);
    paging.SetCursor(3);
    const std::pair<RowStep, int> steps[] = {
        {RowStep::Down, 6}, {RowStep::Down, 12}, {RowStep::Up, 6}, {RowStep::Up, 0}};
    for (const auto& [step, first] : steps) {
        paging.PageCursor(step);
        EXPECT_EQ(std::pair(paging.GetFirstRow(), paging.GetCursor()), std::pair(first, first + 3));
    }
}

TEST(QuotePaging, LeftAndRightFollowTheGridsAsOneReads)
{
    const CQuoteRows rows = MakeRows(9); // the last of the five grids with rows has one
    CQuotePaging paging(rows);
    paging.SetScreen({2, 3}, 2);
    paging.SetCursor(1);
    // The grids fill downwards, two to a column: rows 0-1 above 2-3, then 4-5 above 6-7, then 8
    // alone. From 5 the grid of row 8 is passed over, having no second row, and reading goes on in
    // the lower line at 3.
    for (const int cursor : {5, 3, 7, 7}) {
        paging.MoveToNeighbourGrid(Side::Right);
        EXPECT_EQ(paging.GetCursor(), cursor);
    }
}

TEST(QuotePaging, BearsAWindowWithoutRoomAndAListWithoutSymbols)
{
    // Without SetScreen there is no room for a row. Only the last list has a symbol, so only there
    // a cursor is expected.
    for (const CQuoteRows& rows : {MakeRows("[x]"), MakeRows(0), MakeRows(3)}) {
        CQuotePaging paging(rows);
        paging.ScrollTo(1'000);
        paging.StepCursor(RowStep::Down);
        paging.PageCursor(RowStep::Up);
        paging.MoveToNeighbourGrid(Side::Right);
        paging.TurnPage();
        EXPECT_EQ(paging.GetCursor() >= 0, rows.GetSymbolCount() > 0);
        EXPECT_EQ(paging.GetRowsAroundView().count, 0);
    }
}
} // namespace
