// Orders for Hong Kong stocks, and what became of them.
#include "commands/Commands.h"

#include "commands/Shared.h"
#include "protocol/Converters.h"

namespace
{
constexpr FieldTable kOrderFields{"TDate F0  OID F1  OrderNo F2  Type F3  Mode H0"};
constexpr FieldTable kModifyFields{"TDate F0  OID F1  ODID F2  OrderNo F3  Mode H0"};
constexpr FieldTable kCancelPreFields{"TDate F0  OID F1  OrderNo F2  Mode H0"};
constexpr FieldTable kMultiOrderFields{"ErrCode F1  ErrMsg F2  Type F3  OrderNo F4  OID F5  TDate F6  Mode H0"};
constexpr FieldTable kMultiCancelFields{"ErrCode F1  ErrMsg F2  OrderNo F4  OID F5  TDate F6  ODID F7  Mode H0"};

constexpr FieldTable kOrderListFields{
    "TDate F0  TT F1  StockID F2  OT F4  PriceType F5  Price F6  Qoriginal F7  OrderNo F8  StateMsg F15  OID F16  "
    "Source F17  OID F18  Session F19  CodeMsg F20  Currency F21  AvgPrice F23  AID F25  StopPrice F26  Fee F27  "
    "Qcurrent F28  Code F29  SettleCurrency F30  ord_type_id F31  ord_type_value F32  ord_type_name F33  "
    "trigger_price F34  exe_avg_price F35  GTD_Ord_No F36  TIF F37  BS H0  IsPreOrder H1  Qmatched H2  Qnext H3  "
    "CanCancel H4  CanModify H5  CreateTime H6  State H7  CanCancelPreDelete H8"};
constexpr MemberTable kOrderMembers{
    "1 F25  5..19 F0  20 H7  21..23 F15  24 F19  25 F29  26 F20  27 F21  28..29 F23  30..32 F26  33..40 F30"};
constexpr FieldTable kOrderHistoryFields{
    "TDate F0  TT F1  StockID F2  OT F4  PriceType F5  Price F6  Qoriginal F7  OrderNo F8  Source F11  OID F15  "
    "Session F16  CodeMsg F17  Source F18  Currency F19  StateMsg F20  Code F21  SettleCurrency F22  BS H0  "
    "IsPreOrder H1  Qmatched H2  Qnext H3  Qcurrent H4  CreateTime H5  State H6"};
constexpr FieldTable kMatchFields{
    "TDate F0  TT F1  StockID F2  OT F4  Price F5  Qmatched F6  OrderNo F8  CID F11  Fee F12  OID F13  Session F14  "
    "Currency F15  Source F16  PriceType F17  OMID F20  UBID F21  AID F22  SettleCurrency F23  BS H0  MatchTime H1  "
    "UpdateTime H2"};
constexpr MemberTable kMatchMembers{"1 F22  5..24 F0  25 F21  26 F20  27 F23"};
constexpr FieldTable kMatchHistoryFields{
    "TDate F0  TT F1  StockID F2  OT F4  Price F5  Qmatched F6  Session F9  Currency F10  Source F11  PriceType F14  "
    "SettleCurrency F15  BS H0  MatchTime H1  CreateTime H2"};
constexpr FieldTable kTransactionFields{
    "AID F0  UBID F1  ExchangeID F2  TDate F3  AccDate F4  StockID F5  Qty F7  Amount F8  Price F9  Currency F10  "
    "Fee1 F11  OtherFee F12  Net F13  Fee2 F14  Fee3 F15  Fee4 F16  Fee5 F17  Fee6 F18  Fee7 F19  Source F20  "
    "TT F21  Fee F22  StockName F23  SettleCurrency F24  BS H0"};

// The side stands in another place of each kind of row.
template <int position>
void SendSide(DUDParamRow& row, DUDCall&)
{
    Change(row, position, CodeToSide);
}

template <int field>
bool SetMode(DUDRow& row, DUDCall&)
{
    row.Set(field, GetMode(row));
    return true;
}

bool FinishMultiOrder(DUDRow& row, DUDCall& call)
{
    row.Set(0, GetRowStatus(row));
    return SetMode<7>(row, call);
}

bool FinishMultiCancel(DUDRow& row, DUDCall& call)
{
    row.Set(0, GetRowStatus(row));
    row.Set(3, "0");
    return SetMode<8>(row, call);
}

bool FinishOrder(DUDRow& row, DUDCall& call)
{
    row.Set(3, SideToCode(row.H(0)));
    row.Set(24, IsYes(row.H(1)) ? "1" : "0");
    row.Set(9, row.H(2));
    row.Set(10, Difference(row.F(7), row.H(3)));
    row.Set(11, YesBits4(row.H(4), row.H(5), row.H(8), {}));
    SetSecond(row, row.H(6), 12);
    row.Set(14, StatusFlagA(row.H(7)));
    if (auto* const record = call.AddRecord<CTSHKOrderItem>()) Fill(*record, kOrderMembers, row);
    return true;
}

bool FinishOrderHistory(DUDRow& row, DUDCall&)
{
    row.Set(3, SideToCode(row.H(0)));
    row.Set(9, IsYes(row.H(1)) ? "0" : row.H(2));
    row.Set(10, RemainingByStatus4(row.F(7), row.H(3), row.H(4), row.H(6)));
    SetSecond(row, row.H(5), 12);
    row.Set(14, StatusFlagA(row.H(6)));
    return true;
}

bool FinishMatch(DUDRow& row, DUDCall& call)
{
    row.Set(3, SideToCode(row.H(0)));
    row.Set(7, Product(row.F(5), row.F(6)));
    SetSecond(row, row.H(1), 9);
    SetSecond(row, row.H(2), 18);
    if (auto* const record = call.AddRecord<CTSHKMatchItem>()) Fill(*record, kMatchMembers, row);
    return true;
}

bool FinishMatchHistory(DUDRow& row, DUDCall&)
{
    row.Set(3, SideToCode(row.H(0)));
    row.Set(7, Product(row.F(5), row.F(6)));
    row.Set(8, row.H(1).substr(0, 6));
    SetSecond(row, row.H(2), 12);
    return true;
}

bool FinishTransaction(DUDRow& row, DUDCall&)
{
    row.Set(6, SideToCode(row.H(0)));
    return true;
}

constexpr unsigned kOrders = DUDCommand::Order | DUDCommand::ManyRows;
constexpr unsigned kToday = DUDCommand::ManyAccounts | DUDCommand::LogsReply;

constexpr DUDCommand eHKOrder{.name = "eHKOrder",
                              .traits = DUDCommand::Order,
                              .fields = &kOrderFields,
                              .finishRow = SetMode<4>,
                              .sendRow = SendSide<3>};
constexpr DUDCommand eHKModifyOrder{.name = "eHKModifyOrder",
                                    .traits = DUDCommand::Order,
                                    .fields = &kModifyFields,
                                    .finishRow = SetMode<4>,
                                    .sendRow = SendSide<6>};
constexpr DUDCommand eHKCancelPreDelete{.name = "eHKCancelPreDelete",
                                        .traits = DUDCommand::Order,
                                        .fields = &kCancelPreFields,
                                        .finishRow = SetMode<4>,
                                        .sendRow = SendSide<6>};
constexpr DUDCommand eHKMultiOrder{.name = "eHKMultiOrder",
                                   .traits = kOrders,
                                   .fields = &kMultiOrderFields,
                                   .finishRow = FinishMultiOrder,
                                   .sendRow = SendSide<4>};
constexpr DUDCommand eHKMultiCancelOrder{.name = "eHKMultiCancelOrder",
                                         .traits = kOrders,
                                         .fields = &kMultiCancelFields,
                                         .finishRow = FinishMultiCancel,
                                         .sendRow = SendSide<6>};
constexpr DUDCommand eHKQueryAll{.name = "eHKQueryAll",
                                 .traits = kToday,
                                 .fields = &kOrderListFields,
                                 .finishRow = FinishOrder,
                                 .order = RowOrder::Descending,
                                 .sortKey = CreateSecond};
constexpr DUDCommand eHKQueryHisOrder{
    .name = "eHKQueryHisOrder", .fields = &kOrderHistoryFields, .finishRow = FinishOrderHistory};
constexpr DUDCommand eHKMatch{.name = "eHKMatch",
                              .traits = kToday,
                              .fields = &kMatchFields,
                              .finishRow = FinishMatch,
                              .order = RowOrder::Descending,
                              .sortKey = MatchMoment};
constexpr DUDCommand eHKHisMatch{.name = "eHKHisMatch",
                                 .fields = &kMatchHistoryFields,
                                 .finishRow = FinishMatchHistory,
                                 .order = RowOrder::Descending,
                                 .sortKey = MatchMoment};
constexpr DUDCommand eHKTrans{.name = "eHKTrans", .fields = &kTransactionFields, .finishRow = FinishTransaction};

constexpr DUDCommandEntry kEntries[] = {
    {5, 1, &eHKOrder},
    {5, 2, &eHKModifyOrder},
    {5, 5, &eHKMatch},
    {5, 6, &eHKTrans},
    {5, 8, &eHKQueryHisOrder},
    {5, 9, &eHKHisMatch},
    {5, 10, &eHKMultiOrder},
    {5, 11, &eHKMultiCancelOrder},
    {5, 23, &eHKCancelPreDelete},
    {5, 24, &eHKQueryAll},
};
} // namespace

CommandEntries GetHongKongCommands() { return kEntries; }
