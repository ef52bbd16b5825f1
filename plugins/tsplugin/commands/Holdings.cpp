// What the customer holds of Taiwan stocks at this moment, today's transactions, and what he may still borrow.
#include "commands/Commands.h"

#include "commands/Shared.h"
#include "protocol/Converters.h"
#include "protocol/RowReader.h"

namespace
{
constexpr FieldTable kQuotaFields{
    "StockID F0  StockName F1  Qty1 F2  Qcurrent1 F3  Marge1 F4  Qty2 F5  Qcurrent2 F6  Marge2 F7  lastDate F8  "
    "TDate F9  Stop1 F10  Stop2 F11  DateTrade F12  Date1 F13  Date2 F14  Reason F15"};
constexpr FieldTable kTransactionFields{
    "TDate F0  Action F1  StockID F2  StockName F3  OT F4  TT F5  Price F7  Qty F8  Net F9  F1 F10  F2 F11  F3 F12  "
    "F4 F13  F5 F14  F6 F15  F7 F16  F8 F17  F9 F18  F10 F19  F11 F20  F12 F21  F13 F22  DateTradeNet F23  "
    "OrderNo F24  CID F25  TTime F26  Source F27  TotalNet F28  F14 F29  F15 F30  F16 F31  BS H0"};

bool FinishPosition(DUDRow& row, DUDCall& call)
{
    if (auto* const record = call.AddRecord<CStockPositionRecord>()) FillStockPosition(*record, row);
    return true;
}

bool FinishTransaction(DUDRow& row, DUDCall&)
{
    row.Set(6, SideToCode(row.H(0)));
    return true;
}

constexpr DUDCommand eRtPositionEX1000{.name = "eRtPositionEX1000",
                                       .traits = DUDCommand::LogsReply,
                                       .fields = &kStockPositionFields,
                                       .finishRow = FinishPosition};
constexpr DUDCommand eRtQuota{.name = "eRtQuota", .fields = &kQuotaFields};
constexpr DUDCommand eRtTrans{.name = "eRtTrans", .fields = &kTransactionFields, .finishRow = FinishTransaction};
constexpr DUDCommand eQuota{.name = "eQuota", .parse = ReadData};

constexpr DUDCommandEntry kEntries[] = {
    {2, 6, &eRtPositionEX1000},
    {2, 18, &eRtPositionEX1000},
    {2, 20, &eQuota},
    {2, 40, &eRtTrans},
    {2, 52, &eRtQuota},
    {2, 63, &eRtPositionEX1000},
};
} // namespace

CommandEntries GetHoldingCommands() { return kEntries; }
