/*
 * Describes the columns of the three ladders and decides which of them are shown. Each table runs
 * from the buying side through the price to the selling side, and the layouts pair a table with
 * the switches by which that ladder behaves differently. The settings hide columns without
 * removing them from the table.
 */
#include "trade/ladder/LadderLayout.h"

#include "kyTrade/Order.h"
#include "resources/texts/QuickTrade.h"
#include "resources/texts/Rows.h"
#include "trade/ladder/ModeData.h"

namespace
{
using enum LadderCell;
using enum Lm_BS;

// Widths by what a column holds, so both sides of the price stay equally wide.
constexpr int kButton = 39;
constexpr int kVolume = 54;
constexpr int kPrice = 72;

// The two halves mirror each other. The price belongs to neither side and has None, which Find
// must be given to get it.
constexpr LadderColumn kColumns5[] = {
    {CancelTouched, Buy, text::LadderCancelBuys, kButton},
    {Touched, Buy, text::LadderTouched, kButton},
    {Cancel, Buy, text::LadderCancelBuys, kButton},
    {Own, Buy, text::LadderBuys, kVolume},
    {Depth, Buy, text::LadderBids, kVolume},
    {Price, None, text::LadderPrice, kPrice},
    {Depth, Sell, text::LadderAsks, kVolume},
    {Own, Sell, text::LadderSells, kVolume},
    {Cancel, Sell, text::LadderCancelSells, kButton},
    {Touched, Sell, text::LadderTouched, kButton},
    {CancelTouched, Sell, text::LadderCancelSells, kButton},
};
constexpr LadderColumn kColumns4[] = {
    {Replace, Buy, text::RowChangeVolume, kButton},
    {Cancel, Buy, text::LadderCancelBuys, kButton},
    {Own, Buy, text::LadderBuys, kVolume},
    {Depth, Buy, text::LadderBids, kVolume},
    {Price, None, text::LadderPrice, kPrice},
    {Depth, Sell, text::LadderAsks, kVolume},
    {Own, Sell, text::LadderSells, kVolume},
    {Cancel, Sell, text::LadderCancelSells, kButton},
    {Replace, Sell, text::RowChangeVolume, kButton},
};
constexpr LadderColumn kColumns3[] = {
    {Cancel, Buy, text::LadderCancelBuys, kButton},
    {Own, Buy, text::LadderBuys, kVolume},
    {Depth, Buy, text::LadderBids, kVolume},
    {Price, None, text::LadderPrice, kPrice},
    {Depth, Sell, text::LadderAsks, kVolume},
    {Own, Sell, text::LadderSells, kVolume},
    {Cancel, Sell, text::LadderCancelSells, kButton},
};
} // namespace

const LadderLayout kLadder5{.columns = kColumns5, .asksForMarketOrders = true};
const LadderLayout kLadder4{.columns = kColumns4, .marksMarketRows = true, .hasHoldingKey = true};
const LadderLayout kLadder3{.columns = kColumns3,
                            .form = CLadderRows::Form::PricesOnly,
                            .keepsCancelButtons = true,
                            .ordersStocksAtLimits = true};

// Cancel buttons go when rBtnDel is set, unless the layout keeps them. With mitEnable on, the
// table of eleven then loses both Cancel and both CancelTouched columns, and seven remain.
bool LadderLayout::IsShown(const LadderColumn& column, const CQTModeData& settings, bool canReplace) const
{
    switch (column.cell) {
    // Needs both settings, and keepsCancelButtons does not save it as it does the plain Cancel.
    case CancelTouched: return settings.mitEnable && !settings.rBtnDel;
    case Touched: return settings.mitEnable;
    case LadderCell::Replace: return canReplace;
    case Cancel: return keepsCancelButtons || !settings.rBtnDel;
    default: return true;
    }
}

// The index counts hidden columns as well: the price is at 5 in kLadder5, at 4 in kLadder4 and at
// 3 in kLadder3. A cell that the table lacks gives -1, as Replace does in kLadder3, so test the
// result before using it as an index.
int LadderLayout::Find(LadderCell cell, Lm_BS side) const
{
    const auto found = std::ranges::find_if(
        columns, [&](const LadderColumn& column) { return column.cell == cell && column.side == side; });
    return found != columns.end() ? static_cast<int>(found - columns.begin()) : -1;
}
