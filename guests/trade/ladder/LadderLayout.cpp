/*
 * Lays out the columns of both ladders at compile time and tells which of them are shown and where
 * one stands. Surround puts a version's own columns around the shared middle part, which has the
 * buyers left of the price and the sellers mirrored right of it. A column is known by its index in
 * the whole table: the row record makes its items in that order, and the trader finds a clicked
 * column by it. IsShown therefore hides a column without renumbering the others.
 */
#include "trade/ladder/LadderLayout.h"

#include "kyTrade/Order.h"
#include "resources/texts/QuickTrade.h"
#include "resources/texts/Rows.h"
#include "trade/ladder/LadderHost.h"

namespace
{
using enum LadderCell;
using enum Lm_BS;

constexpr int kButton = 44;
constexpr int kVolume = 54;
constexpr int kPrice = 72;
// An Own column grows from 54 to 57, a Touched one from 44 to 74, when its cancel button is gone.
constexpr int kThreeCharacters = 57, kFourCharacters = 74;

constexpr std::array kCommon{LadderColumn{Cancel, Buy, text::LadderCancelBuys, kButton},
                             LadderColumn{Own, Buy, text::LadderBuys, kVolume, kThreeCharacters},
                             LadderColumn{Depth, Buy, text::LadderBids, kVolume},
                             LadderColumn{Price, None, text::LadderPrice, kPrice},
                             LadderColumn{Depth, Sell, text::LadderAsks, kVolume},
                             LadderColumn{Own, Sell, text::LadderSells, kVolume, kThreeCharacters},
                             LadderColumn{Cancel, Sell, text::LadderCancelSells, kButton}};

// A version's own columns stand outside the common ones, on the side of the sellers the other way round.
template <std::size_t count>
constexpr auto Surround(const std::array<LadderColumn, count>& buy, const std::array<LadderColumn, count>& sell)
{
    std::array<LadderColumn, kCommon.size() + 2 * count> all = {};
    const auto middle = std::ranges::copy(buy, all.begin()).out;
    // Each copy starts where the one before ended, so the sellers' array must come in already
    // mirrored.
    std::ranges::copy(sell, std::ranges::copy(kCommon, middle).out);
    return all;
}

constexpr auto kColumns5 =
    Surround(std::array{LadderColumn{CancelTouched, Buy, text::LadderCancelBuys, kButton},
                        LadderColumn{Touched, Buy, text::LadderTouched, kButton, kFourCharacters}},
             std::array{LadderColumn{Touched, Sell, text::LadderTouched, kButton, kFourCharacters},
                        LadderColumn{CancelTouched, Sell, text::LadderCancelSells, kButton}});
constexpr auto kColumns4 = Surround(std::array{LadderColumn{ChangeVolume, Buy, text::RowChangeVolume, kButton}},
                                    std::array{LadderColumn{ChangeVolume, Sell, text::RowChangeVolume, kButton}});
} // namespace

const LadderLayout kLadder5{.columns = kColumns5, .asksForMarketOrders = true};
const LadderLayout kLadder4{.columns = kColumns4, .marksMarketRows = true, .hasHoldingKey = true};

bool LadderLayout::IsShown(const LadderColumn& column, IQuickTradeHost& host) const
{
    // Where the right button cancels, both kinds of cancel button go; the one that changes a
    // volume stays, as no click replaces it.
    const bool rightCancels = host.GetModeData().rBtnDel;
    switch (column.cell) {
    case CancelTouched: return host.ShowsMITOrders() && !rightCancels;
    case Touched: return host.ShowsMITOrders();
    case ChangeVolume: return host.CanChangeVolume();
    case Cancel: return !rightCancels;
    default: return true;
    }
}

int LadderLayout::Find(LadderCell cell, Lm_BS side) const
{
    const auto found = std::ranges::find_if(
        columns, [&](const LadderColumn& column) { return column.cell == cell && column.side == side; });
    // Hidden columns count too: the price is 5 in kLadder5 and 4 in kLadder4.
    return found != columns.end() ? static_cast<int>(found - columns.begin()) : -1;
}
