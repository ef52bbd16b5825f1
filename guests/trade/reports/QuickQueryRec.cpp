/*
 * Shows a CQuickQueryList in a report through a single record, whose items are reused for each
 * row. The constructor makes one item per column of the query, and MakeHeader describes the chosen
 * columns by the same indexes. For a cell, PrepareItem sets what its item lets the user do, while
 * GetItemString and GetItemMetrics supply text and colors. Nothing of a row is kept here: it's
 * read from the list, which must outlive the record.
 */
#include "trade/reports/QuickQueryRec.h"

#include "kyReport/Columns.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeColor.h"
#include "ui/DC.h"

namespace
{
using Role = QuickColumn::Role;

constexpr COLORREF kMarkText = RGB(255, 255, 255), kMark = RGB(10, 36, 106);

// What the market's server lets a customer do at all, and what he may do with this order now.
CActionArgs GetActions(AccountKind market, const COrder* order)
{
    // False without an order or once it no longer works. The & binds tighter than &&, so the flag
    // is tested by itself.
    const auto may = [order](unsigned action) { return order && order->IsWorking && order->ActionFlag & action; };
    // What isn't allowed is disabled rather than left out, so the number of buttons depends on the
    // market alone and MakeHeader can reckon the width without an order.
    CActionArgs actions{{.command = rowcommand::CancelOrder, .isEnabled = may(orderaction::Cancel)},
                        {.command = rowcommand::ChangeVolume, .isEnabled = may(orderaction::ChangeVolume)}};
    if (market != AccountKind::HongKong)
        actions.push_back({.command = rowcommand::ChasePrice, .isEnabled = may(orderaction::ChangePrice)});
    else if (!may(orderaction::Cancel) && order && order->ActionFlag & orderaction::KeepAfterAll)
        actions[0] = {.command = rowcommand::KeepOrder};
    return actions;
}

COLORREF GetSideColor(Lm_BS side)
{
    return GetColor(side == Lm_BS::Buy    ? ColorIndexVaz::Buy
                    : side == Lm_BS::Sell ? ColorIndexVaz::Sell
                                          : ColorIndexVaz::BuySellNull);
}
} // namespace

CQuickQueryRec::CQuickQueryRec(const CQuickQueryList& list, Decimals prices) : list_(list)
{
    const QuickQuery& query = list.GetQuery();
    // One item for each column, in the query's order: an item's index is later used as the
    // column's index, and the casts in PrepareItem rely on the kind chosen here.
    for (const QuickColumn& column : query.columns) {
        switch (column.role) {
        case Role::Tick: AddItem<CRecordItemVirtualCheck>(); break;
        case Role::Buttons: AddItem<CRecordItemVirtualButton>(GetActions(query.market, nullptr)); break;
        case Role::Details: AddItem<CRecordItemVirtualButton>(CActionArgs{{.command = rowcommand::Details}}); break;
        case Role::State: AddItem<CRecordItemVirtualText>(); break;
        case Role::Price: AddItem<CQuickRecordItemNumber>(0.0, prices == Decimals::AsNeeded); break;
        default: AddItem<CXTPReportRecordItemText>();
        }
    }
}

std::vector<KyroFieldReport> CQuickQueryRec::MakeHeader(const QuickQuery& query, std::span<const int> columns)
{
    constexpr int kTickWidth = 38, kButtonWidth = 22, kDetailsWidth = 44, kWidth = 60;
    std::vector<KyroFieldReport> fields;
    for (const int index : columns) {
        const QuickColumn& column = query.columns[index];
        // Two buttons in Hong Kong make 2 * 22 = 44, three elsewhere 66.
        const int width = column.role == Role::Tick      ? kTickWidth
                          : column.role == Role::Details ? kDetailsWidth
                          : column.role == Role::Buttons
                              ? kButtonWidth * static_cast<int>(GetActions(query.market, nullptr).size())
                              : kWidth;
        // The index stays that of the query, wherever the column is placed. Ticks and buttons can
        // be pressed, so their columns are editable and don't sort.
        fields.push_back({.make = column.role == Role::Tick ? MakeColumn<CVuvAriZadUzove> : MakeColumn<CZuzEravevOze>,
                          .itemIndex = index,
                          .title = column.title,
                          .width = width,
                          .alignment = column.alignment,
                          .isSortable = !column.IsPressed(),
                          .isEditable = column.IsPressed(),
                          .fits = !column.IsPressed()});
    }
    return fields;
}

void CQuickQueryRec::PrepareItem(const ReportCell& cell) const
{
    const CQuickQueryList::Row* const row = list_.GetRowOrder(cell.row);
    if (!row || !cell.item) return;
    // Both legs belong to one order, so what acts on it appears in the first row alone. Each
    // branch also sets the second leg's state, or the item would still show that of the row
    // before.
    const bool isFirstLeg = row->leg == 0;
    CXTPReportRecordItem& item = *cell.item;
    switch (list_.GetQuery().columns[cell.GetItemIndex()].role) {
    case Role::Tick:
        item.hasCheckbox = isFirstLeg;
        item.isEditable = list_.CanTick(cell.row);
        // IsRowChecked answers for the order and is true for either leg, hence the test of the
        // leg.
        item.isChecked = isFirstLeg && list_.IsRowChecked(cell.row);
        break;
    case Role::Buttons:
        static_cast<CVazRecItemButton&>(item).actions =
            isFirstLeg ? GetActions(list_.GetQuery().market, &row->order) : CActionArgs();
        break;
    case Role::Details:
        static_cast<CVazRecItemButton&>(item).actions =
            isFirstLeg ? CActionArgs{{.command = rowcommand::Details}} : CActionArgs();
        break;
    case Role::State: item.isLink = isFirstLeg && row->order.IsFailed; break;
    default: break;
    }
}

CString CQuickQueryRec::GetItemString(const ReportCell& cell)
{
    return list_.GetCell(cell.row, cell.GetItemIndex()).text;
}

// What can still be filled, and what was, has the color of its side.
void CQuickQueryRec::GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics)
{
    // Set before the row is looked up, so a cell beyond the list gets an empty text.
    metrics.text = GetItemString(cell);
    const CQuickQueryList::Row* const row = list_.GetRowOrder(cell.row);
    if (!row) return;
    const auto [first, second] = COrderUtil::GetLegs(row->order);
    const Role role = list_.GetQuery().columns[cell.GetItemIndex()].role;
    const bool isFill = row->order.FillVol > 0;
    // An order cancelled after 200 of 1000 keeps its side's color. With nothing filled it has none
    // outside the side column, and its state is bold.
    if (role == Role::Side || row->order.IsWorking || isFill)
        metrics.color = GetSideColor((row->leg == 0 ? first : second).side);
    else metrics.isBold = role == Role::State;
    // Where his keys act on an order, only the one that he has chosen is lit.
    const bool takesKeys = list_.GetQuery().rows == QuickRows::Orders && cell.control->HasFocus();
    // The mark comes last because it replaces the side's color. Lists of fills show it even with
    // the focus.
    if (takesKeys || !list_.IsMarked(cell.row)) return;
    metrics.color = kMarkText;
    metrics.background = kMark;
}
