/*
 * Checks the order in which lists come out, by sending three numbered rows in the wrong order and
 * reading their numbers back. GetOrder builds the answer, runs the query and returns a string such
 * as "123", which means sorted, or "231", which means left as sent. One test goes through the
 * lists that sort, grouped by the key they use, and another names lists that have to keep the
 * order of the server.
 */
#include "Asked.h"

#include <gtest/gtest.h>

#include <array>

namespace
{
// Three rows as they belong in a list. Only one key tells the first two apart, and the last one would stand first if
// that key counted most.
using Rows = std::array<const char*, 3>;
constexpr Rows kBySecond = {
    "CreateTime='20261228 090001'", "CreateTime='20261228 090000'", "CreateTime='20261227 133000'"};
constexpr Rows kByMillisecond = {
    "CreateTime='20261228 090000002'", "CreateTime='20261228 090000001'", "CreateTime='20261227 133000'"};
// The times differ in length, so they must be compared as numbers: as text, 90000000 would stand
// before 100000000.
constexpr Rows kByMatch = {"TDate='20261228' MatchTime='100000000'",
                           "TDate='20261228' MatchTime='90000000'",
                           "TDate='20261227' MatchTime='133000000'"};
// The times are equal, so the order number decides, the highest first.
constexpr Rows kByOrderNumber = {"CreateTime='20261228 090000' OrderNo='A0003'",
                                 "CreateTime='20261228 090000' OrderNo='A0002'",
                                 "CreateTime='20261228 090000' OrderNo='A0001'"};
constexpr Rows kByFillNumber = {"TDate='20261228' MatchTime='90000000' OMID='M3'",
                                "TDate='20261228' MatchTime='90000000' OMID='M2'",
                                "TDate='20261228' MatchTime='90000000' OMID='M1'"};
// Types 4 and 0 rank alike, so CommID decides between MXF and TXF. Type 1 comes after both,
// although CAO would be first by name.
constexpr Rows kByContract = {
    "ProductType='4' CommID='MXF'", "ProductType='0' CommID='TXF'", "ProductType='1' CommID='CAO'"};
// Codes are compared as text. As a number, 30 would come first.
constexpr Rows kByStock = {"StockID='2330'", "StockID='233A'", "StockID='30'"};

constexpr int kNoSections = -1;

// Sends the rows as second, third, first, and tells their numbers in the order in which they come out.
CString GetOrder(int group, int subCommand, int section, const Rows& rows)
{
    CString answer = section == kNoSections ? "<Data>" : Format("<Data Type='%d'>", section);
    // The sending order differs from the sorted one in each place, so an unsorted list gives "231"
    // and cannot pass for "123".
    for (const std::size_t i : {1u, 2u, 0u}) {
        // Every list shows one of these.
        answer +=
            Replace("<Row OT='#' CommName='#' StockName='#' SNAME='#' Symbol='#' ", "#", "#" + std::to_string(i + 1));
        answer += CString(rows[i]) + "/>";
    }
    const Asked asked = Ask({.group = group, .subCommand = subCommand}, answer + "</Data>");

    std::vector<CString> shown = asked.GetRecords();
    // Answers in sections leave their rows in the caller's records and not in the result text, so
    // they are read from there.
    if (section != kNoSections) {
        for (const auto& record : asked.items.records)
            shown.push_back(Members(*record, 1, record->GetCount()));
    }
    CString order;
    for (const CString& row : shown)
        order += row.at(row.find('#') + 1);
    return order;
}

TEST(RowOrder, EachListIsSortedByItsOwnKey)
{
    // A subcommand may appear under two keys: first the time is tested, then the number that
    // decides between equal times. The rows are held by reference, which works because the arrays
    // above live as long as the program.
    const struct {
        int group;
        std::vector<int> subCommands;
        const Rows& rows;
        int section = kNoSections;
    } kCases[] = {
        {2, {3, 8, 11, 14, 15, 46, 47, 48}, kByMillisecond},
        {2, {29, 30, 33, 34, 53, 57, 58, 59, 60}, kBySecond},
        {2, {4, 9, 23, 42, 62}, kByMatch},
        {2, {3, 8, 33}, kByOrderNumber},
        {2, {4, 9}, kByFillNumber},
        {2, {22, 50}, kByMillisecond, 0},
        {2, {22, 50}, kByMatch, 1},
        {2, {50}, kByStock, 2},
        {4, {3, 5, 15, 16, 17, 33, 34, 36, 37, 45, 46, 47}, kBySecond},
        {4, {4, 6, 31}, kByMatch},
        {4, {3, 5, 36}, kByOrderNumber},
        {4, {4, 6}, kByFillNumber},
        {4, {7, 26, 43, 51}, kByContract},
        {4, {30}, kBySecond, 0},
        {4, {30}, kByMatch, 1},
        {4, {30}, kByContract, 2},
        {5, {24}, kBySecond},
        {5, {5, 9}, kByMatch},
        {5, {7, 25}, kByStock},
    };
    for (const auto& [group, subCommands, rows, section] : kCases) {
        for (const int subCommand : subCommands)
            EXPECT_EQ(GetOrder(group, subCommand, section, rows), "123")
                << group << "/" << subCommand << " " << section;
    }
}

// These look like lists that are sorted.
TEST(RowOrder, SomeListsStayAsTheServerSentThem)
{
    // "231" is the order of sending. Section 2 stays unsorted for 2/22, while the same section of
    // 2/50 is sorted by stock above.
    EXPECT_EQ(GetOrder(2, 6, kNoSections, kByStock), "231");
    EXPECT_EQ(GetOrder(2, 22, 2, kByStock), "231");
    EXPECT_EQ(GetOrder(4, 30, 3, kByContract), "231");
    EXPECT_EQ(GetOrder(5, 8, kNoSections, kBySecond), "231");
}
} // namespace
