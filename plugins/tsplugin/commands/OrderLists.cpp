// The customer's orders for Taiwan stocks, today's and earlier ones, with their fills.
#include "commands/Commands.h"

#include "commands/Shared.h"
#include "protocol/Converters.h"

namespace
{
constexpr FieldTable kOrderFields{
    "TDate F0  TT F1  StockID F2  OT F4  PriceType F5  Price F6  Qoriginal F7  OrderNo F8  Qcancel F11  "
    "StateMsg F16  OID F17  Source F18  CodeMsg F19  OID F20  AID F21  Qcurrent F22  PayType F23  AvgPrice F24  "
    "Code F27  PromoteBroker F28  Amt F29  CID F30  CURRENCY F33  ORDCOND F34  MARKETPRICETYPE F35  DAYTRD F36  "
    "BS H0  IsPreOrder H1  Qmatched H2  CanCancel H4  CanModify H5  CreateTime H6  State H7  UpdateTime H8  "
    "ConfirmTime H10  CanHigh H11"};
constexpr FieldTable kFillFields{
    "Action H0  CreateTime H1  Qcancel H2  Qcurrent H3  ODID H4  TDate H5  TT H6  StockID H7  BS H8  OT H9  "
    "Price H10  Qmatched H11  OrderNo H12  MatchTime H13  Fee H14  Tax H15  OID H16  OMID H17  CID H18  Source H19  "
    "ConfirmTime H20  ORDCOND H21  MARKETPRICETYPE H22  DAYTRD H23  PriceType H24  Code H25  CodeMsg H26"};
constexpr FieldTable kHistoryFields{
    "TDate F0  TT F1  StockID F2  OT F4  PriceType F5  Price F6  Qoriginal F7  OrderNo F8  Qmatched F9  Source F11  "
    "StateMsg F15  MatchPrice F16  CodeMsg F17  Code F18  PayType F19  ORDCOND F21  MARKETPRICETYPE F22  DAYTRD F23  "
    "CreateTime H0  BS H1  Qcurrent H2  State H3"};
constexpr FieldTable kHistoryDetailFields{
    "OID F0  AID F1  TDate F2  TT F5  OT F6  StockID F8  Qoriginal F9  Price F10  PriceType F11  OrderNo F12  "
    "Qmatched F14  MatchPrice F15  Code F18  CodeMsg F19  StateMsg F21  Source F22  PayType F23  StockName F24  "
    "CID F27  CreateTime H0  BS H1  Qcurrent H2  State H3  UpdateTime H4  ConfirmTime H5"};
constexpr FieldTable kHistoryFillFields{
    "Action H0  CreateTime H1  Qcancel H2  Qcurrent H3  Price H10  Qmatched H11  CID H18  Source H19  "
    "ConfirmTime H20"};

constexpr MemberTable kOrderMembers{
    "1 F21  5..20 F0  21 H7  22 F16  23 F17  24 F18  25 F30  26 F27  27 F19  28 F22  30..31 F23  32..33 F25  "
    "36..37 F28  38..39 F31  46..51 F33"};
constexpr MemberTable kFillMembers{
    "1..3 F0  4..14 H2  15 F11  16..21 H14  22..23 F9  24 F12  25 F13  26..29 H21  31..32 H25"};

// The moments of a stamp into the fields that are given; a stamp of another form leaves them unset.
void SetMoment(DUDRow& row, std::string_view stamp, int date, int time, int milliseconds)
{
    std::string_view parts[3];
    if (!SplitDateTimeMs(stamp, parts[0], parts[1], parts[2])) return;
    row.Set(date, parts[0]);
    row.Set(time, parts[1]);
    row.Set(milliseconds, parts[2]);
}

// Stands there in any case; the milliseconds do not count.
void SetConfirmation(DUDRow& row, std::string_view stamp, int field)
{
    std::string_view date, time, milliseconds;
    SplitDateTimeMs(stamp, date, time, milliseconds);
    row.Set(field, date);
    row.Set(field + 1, time);
}

// The list kind, and whether the customer wants the server's order.
void SendQuery(DUDParamRow& row, DUDCall& call)
{
    Change(row, 0, [](std::string_view kind) { return CString(ToInt(kind) == 5 ? "1" : ""); });
    call.keepsServerOrder = ToInt(At(row, 4)) != 0;
    if (!call.keepsServerOrder) Change(row, 4, [](std::string_view) { return CString(); });
}

bool FinishOrder(DUDRow& row, DUDCall& call)
{
    row.Set(3, SideToCode(row.H(0)));
    row.Set(9, IsYes(row.H(1)) ? "1" : "0");
    row.Set(10, row.H(2));
    row.Set(12, YesBits3(row.H(4), row.H(5), row.H(11)));
    SetMoment(row, row.H(6), 13, 14, 37);
    row.Set(15, StatusFlagA(row.H(7)));
    SetMoment(row, row.H(8), 25, 26, 38);
    SetConfirmation(row, row.H(10), 31);

    COrderRecord* const order = call.AddRecord<COrderRecord>();
    row.record = order;
    if (!order) return true;
    Fill(*order, kOrderMembers, row);
    order->Set(COrderRecord::Open, Difference(row.F(22), row.F(10)));
    ApplyBoardRule(*order, COrderRecord::DayTrade, COrderRecord::OrderCondition);
    return true;
}

// What both lists with fills show of one.
void SetFill(DUDRow& fill)
{
    fill.Set(0, CheckStatusB(fill.H(0)));
    const int columns[] = {2, 3, 10, 11, 18, 19};
    for (int i = 0; i < 6; ++i)
        fill.Set(3 + i, fill.H(columns[i]));
}

bool FinishFill(DUDRow& fill, DUDRow& row, DUDCall&)
{
    SetFill(fill);
    SetMoment(fill, fill.H(1), 1, 2, 12);
    SetConfirmation(fill, fill.H(20), 9);
    const std::string_view time = fill.H(13);
    const bool hasMilliseconds = time.size() == 9;
    fill.Set(11, hasMilliseconds ? time.substr(0, 6) : time);
    fill.Set(13, hasMilliseconds ? time.substr(6) : "0");
    for (int i = 0; i < 6; ++i)
        fill.Set(14 + i, fill.H(21 + i));

    if (!row.record) return true;
    auto record = std::make_unique<CFillRecord>();
    Fill(*record, kFillMembers, fill);
    ApplyBoardRule(*record, CFillRecord::DayTrade, CFillRecord::OrderCondition);
    row.record->children.push_back(std::move(record));
    return true;
}

bool FinishHistory(DUDRow& row, DUDCall&)
{
    SetMoment(row, row.H(0), 12, 13, 20);
    row.Set(3, SideToCode(row.H(1)));
    row.Set(14, StatusFlagA(row.H(3)));
    row.Set(10, RemainingByStatus(row.F(7), row.H(2), row.H(3)));
    return true;
}

bool FinishHistoryWithFills(DUDRow& row, DUDCall&)
{
    SetSecond(row, row.H(0), 3);
    row.Set(7, SideToCode(row.H(1)));
    row.Set(20, StatusFlagA(row.H(3)));
    row.Set(13, RemainingByStatus(row.F(9), row.H(2), row.H(3)));
    SetSecond(row, row.H(4), 25);
    SetSecondOrEmpty(row, row.H(5), 16);
    return true;
}

bool FinishHistoryFill(DUDRow& fill, DUDRow&, DUDCall&)
{
    SetFill(fill);
    SetSecond(fill, fill.H(1), 1);
    SetSecondOrEmpty(fill, fill.H(20), 9);
    return true;
}

constexpr DUDCommand eQueryAll{.name = "eQueryAll",
                               .traits = DUDCommand::ManyAccounts | DUDCommand::LogsReply,
                               .fields = &kOrderFields,
                               .finishRow = FinishOrder,
                               .details = &kFillFields,
                               .finishDetail = FinishFill,
                               .order = RowOrder::Descending,
                               .sortKey = CreateMoment,
                               .sendRow = SendQuery};
constexpr DUDCommand eQueryHisOrder{.name = "eQueryHisOrder",
                                    .fields = &kHistoryFields,
                                    .finishRow = FinishHistory,
                                    .order = RowOrder::Descending,
                                    .sortKey = CreateMoment};
constexpr DUDCommand eQueryHisOrderWithFills{.name = "eQueryHisOrder",
                                             .fields = &kHistoryDetailFields,
                                             .finishRow = FinishHistoryWithFills,
                                             .details = &kHistoryFillFields,
                                             .finishDetail = FinishHistoryFill,
                                             .order = RowOrder::Descending,
                                             .sortKey = CreateSecond};

constexpr DUDCommandEntry kEntries[] = {
    {2, 3, &eQueryAll},
    {2, 8, &eQueryHisOrder},
    {2, 11, &eQueryAll},
    {2, 14, &eQueryAll},
    {2, 15, &eQueryAll},
    {2, 33, &eQueryHisOrderWithFills},
    {2, 34, &eQueryHisOrderWithFills},
    {2, 46, &eQueryAll},
    {2, 47, &eQueryAll},
    {2, 48, &eQueryAll},
};
} // namespace

CommandEntries GetOrderListCommands() { return kEntries; }
