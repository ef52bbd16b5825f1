/*
 * Gives a ladder row one item for each column of its layout, a button where the column is one and
 * a text elsewhere.
 */
#include "trade/ladder/LadderRecords.h"

#include "kyTrade/TradeColor.h"

CQuickTradeRec::CQuickTradeRec(const LadderLayout& layout)
{
    constexpr int kDeleteLook = 14, kChangeLook = 15;
    // Hidden columns get their item too; to skip one would shift all behind it against the layout.
    for (const LadderColumn& column : layout.columns) {
        if (column.cell == LadderCell::CancelTouched)
            AddItem<CQTReportItemButton>(CActionArgs{{rowcommand::CancelTouched, kDeleteLook, false}});
        else if (column.cell == LadderCell::ChangeVolume)
            AddItem<CQTReportItemButton>(CActionArgs{{rowcommand::ChangeVolume, kChangeLook, false}});
        else if (column.cell == LadderCell::Cancel)
            AddItem<CQTReportItemButton>(CActionArgs{{rowcommand::Delete, kDeleteLook, false}});
        else AddItem<CQTReportItemText>(COLORREF(), GetColor(ColorIndexVaz::PriceColumn), RGB(60, 100, 160), " ");
    }
}
