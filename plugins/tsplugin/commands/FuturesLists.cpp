// The customer's orders, fills and open interest in futures and options.
#include "commands/Commands.h"

#include "LmProxy2/border/FuturesRecords.h"
#include "commands/Shared.h"
#include "protocol/Converters.h"

namespace
{
constexpr FieldTable kOrderFields{
    "TDate F0  AID F1  OID F2  OrderNo F3  ProductType F4  CommID F5  CommName F6  CommID2 F8  CommName2 F9  "
    "PriceType F11  Price F12  Offset F16  Qoriginal F17  Qcurrent F18  Qmatched F19  StateMsg F22  Source F23  "
    "AvgPrice F24  CodeMsg F30  Code F31  Amt F32  CID F33  OrgPrice F36  OrgPriceType F37  BS H0  BS2 H1  "
    "CreateTime H2  Cond H3  State H4  IsPreOrder H5  UpdateTime H6  CanCancel H7  CanModify H8  ConfirmTime H9  "
    "OrgCond H10"};
constexpr MemberTable kOrderMembers{
    "1 F1  5 F0  6..9 F4  10..11 F11  12 F17  13 F16  14 F15  15..17 F8  18 F25  19 F3  20..21 F19  22 F28  "
    "23..24 F13  25 F21  26 H4  27 F22  28 F2  29 F23  30 F33  31 F18  33 F24  34..35 F26  38 F31  39 F30  40 F32  "
    "41..42 F34  45..48 F36"};
constexpr FieldTable kFillFields{
    "Qcancel F3  Qcurrent F4  PriceMatch F5  QtyMatch F6  PriceMatch2 F7  QtyMatch2 F8  Currency F9  CID F10  "
    "Source F11  PriceBefore F14  PriceAfter F15  PriceType F16  Price F19  Action H0  CreateTime H1  ODID H2  "
    "TDate H3  ProductType H4  CommID H5  CommName H6  BS H7  CommID2 H8  CommName2 H9  BS2 H10  Offset H11  "
    "OrderNo H12  MatchTime H13  Fee H14  Tax H15  OID H16  OMID H17  ConfirmTime H18  Cond H19"};
constexpr MemberTable kFillMembers{
    "1..5 F0  6..10 H2  12..13 F5  14 H11  15..16 H8  18..19 F7  20..23 H12  24 F9  25..26 H16  27..34 F10  35 F19"};
constexpr std::string_view kHistoryColumns =
    "TDate F0  ProductType F1  CommID F2  CommName F3  PriceType F5  Price F6  Qoriginal F7  Offset F8  CommID2 F10  "
    "CommName2 F11  OrderNo F13  Qmatched F14  Source F16  StateMsg F20  MatchPrice F21  Code F22  CodeMsg F23  "
    "OID F24  BS H0  BS2 H1  Cond H2  Qcurrent H3  CreateTime H4  State H5";
constexpr FieldTable kHistoryFields{kHistoryColumns};
constexpr FieldTable kHistoryDetailFields{
    "CID F25  Currency F26  CommLongName F27  CommLongName2 F28  OrgPrice F31  OrgPriceType F32  ConfirmTime H6  "
    "OrgCond H7",
    kHistoryColumns};
constexpr FieldTable kHistoryFillFields{
    "Qcancel F3  Qcurrent F4  PriceMatch F5  QtyMatch F6  PriceMatch2 F7  QtyMatch2 F8  Currency F9  CID F10  "
    "Source F11  PriceBefore F14  PriceAfter F15  PriceType F16  Action H0  CreateTime H1  ConfirmTime H18  "
    "Cond H19"};
constexpr FieldTable kMarginFields{"CommID F0  CommName F1  Deposit F2  KeepDeposit F3"};

constexpr FieldTable kMatchFields{
    "TDate F0  ProductType F1  CommID F2  CommName F3  PriceMatch F6  QtyMatch F7  Offset F8  Cond F9  CommID2 F10  "
    "CommName2 F11  PriceMatch2 F13  QtyMatch2 F14  OrderNo F15  MatchTime F16  OMID F17  Fee F18  Tax F19  AID F20  "
    "Currency F21  OID F22  Source F23  CID F24  BS H0  BS2 H1"};
constexpr MemberTable kMatchMembers{"1 F20  5..21 F0  22..23 F18  24..25 F21  26 F17  27..28 F23"};
constexpr FieldTable kMatchHistoryFields{
    "TDate F0  ProductType F1  CommID F2  CommName F3  PriceMatch F5  QtyMatch F6  CommID2 F7  CommName2 F8  "
    "PriceMatch2 F10  QtyMatch2 F11  OrderNo F12  MatchTime F13  Fee F14  Tax F15  Currency F16  OMID F17  "
    "Source F18  CID F19  Offset F20  AID F21  CommLongName F22  CommLongName2 F23  BS H0  BS2 H1"};
constexpr FieldTable kClosedFields{
    "ProductType F0  CommID F3  Qty F5  AvgPrice F6  Currency F7  RefPrice F8  Fee F9  Tax F10  Gain F11  "
    "BillPrice F12  CommName F13  OrderNo F14  OID F15  TDate F16  OffsetGain F17  OffsetType F18  CommID2 F19  "
    "CommName2 F20  CommLongName F22  CommLongName2 F23  TransNo F24  CID F25  Source F26  Offset F27  MatchTime H0  "
    "BS H1  BS2 H2"};
constexpr FieldTable kClosedDetailFields{
    "OrgTDate F0  OrgTransNo F1  OrgOrderNo F2  OrgQty F3  OrgPrice F4  OrgCID F5  OrgSource F6  OrgCurrency F9  "
    "OrgFee F10  OrgTax F11  OrgBS H0  OrgBS2 H1"};

constexpr FieldTable kPositionFields{
    "ProductType F0  CommID F1  CommName F2  CommID2 F4  CommName2 F5  Qty F7  AvgPrice F8  Gain F9  RefPrice F10  "
    "Deposit F11  TDate F12  Qty2 F13  AvgPrice2 F14  Gain2 F15  RefPrice2 F16  Deposit2 F17  PreTDate F18  "
    "Cost F19  Cost2 F20  Currency F21  Symb F22  Symb2 F23  BQty F24  SQty F25  BMQty F26  SMQty F27  "
    "ChargeQty F28  MixQty F29  SetQty F30  CID F31  Source F32  CurPrice F33  Offset F34  OrderNo F35  "
    "OrderNo2 F36  MATCH_DATE1 F37  ORD_NO1 F38  MATCH_NO1 F39  SPILT_NO1 F40  MATCH_DATE2 F41  ORD_NO2 F42  "
    "MATCH_NO2 F43  SPILT_NO2 F44  BS H0  BS2 H1"};
constexpr MemberTable kPositionMembers{"5..41 F0"};
constexpr FieldTable kSlimFields{
    "ProductType F0  CommID F1  CommName F2  CommID2 F3  CommName2 F4  BS H0  BS2 H1  Qty H2  AvgPrice H3  Gain H4  "
    "RefPrice H5  Deposit1 H6  TDate H7  Qty2 H8  AvgPrice2 H9  Gain2 H10  RefPrice2 H11  Deposit2 H12  "
    "PreTDate H13  Cost H14  Cost2 H15  Currency H16  Symb H17  Symb2 H18  BQty H19  SQty H20  BMQty H21  SMQty H22  "
    "ChargeQty H23  MixQty H24  SetQty H25  CID H26  Source H27  CurPrice H28  Offset H29  OrderNo H30  "
    "OrderNo2 H31"};
constexpr MemberTable kSlimMembers{"5..7 F0  9..10 F3  12..41 H2"};
constexpr FieldTable kSumFields{
    "ProductType F0  CommID F1  CommName F2  QtyPreB F4  QtyPreS F5  QtyOrderB F6  QtyOrderS F7  QtyMatchB F8  "
    "QtyMatchS F9  Qty F10  QtyB F11  QtyS F12  AvgCost F13  AvgCostB F14  AvgCostS F15  Gain F16  CommID2 F17  "
    "CommName2 F18  Qty2 F20  AvgCost2 F21  Gain2 F22  CurPrice F23  Currency F24  MPrice1 F25  MPrice2 F26  BS H0  "
    "BS2 H1"};
constexpr MemberTable kSumMembers{"5..31 F0"};
constexpr FieldTable kCoverFields{"StockID F0  StockName F1  Qty F2  CommID F3  SellCall F4  Cost F5"};

// The first value is the caller's own.
void SendQuery(DUDParamRow& row, DUDCall&)
{
    if (!row.empty()) row.erase(row.begin());
}

bool FinishOrder(DUDRow& row, DUDCall& call)
{
    const std::string_view state = row.H(4);
    row.Set(7, SideToCode(row.H(0)));
    row.Set(10, SideToCode(row.H(1)));
    SetSecond(row, row.H(2), 13);
    row.Set(15, PriceFlagToCode(row.H(3)));
    row.Set(21, StatusFlagA(state));
    row.Set(25, IsYes(row.H(5)) ? "1" : "0");
    row.Set(20, RemainingByStatus(row.F(17), row.F(18), state));
    SetSecond(row, row.H(6), 26);
    row.Set(28, YesBits3(row.H(7), row.H(8), {}));
    row.Set(29, row.F(3));
    SetSecondOrEmpty(row, row.H(9), 34);
    row.Set(38, PriceFlagToCode(row.H(10)));
    row.Set(39, state);

    auto* const record = call.AddRecord<DUDFutOrderItem>();
    row.record = record;
    if (!record) return true;
    Fill(*record, kOrderMembers, row);
    record->Set(DUDFutOrderItem::Open, Difference(row.F(18), row.F(19)));
    return true;
}

bool FinishHistoryFill(DUDRow& fill, DUDRow&, DUDCall&)
{
    fill.Set(0, CheckStatusB(fill.H(0)));
    SetSecond(fill, fill.H(1), 1);
    SetSecondOrEmpty(fill, fill.H(18), 12);
    fill.Set(17, PriceFlagToCode(fill.H(19)));
    return true;
}

bool FinishFill(DUDRow& fill, DUDRow& row, DUDCall& call)
{
    FinishHistoryFill(fill, row, call);
    fill.Set(18, fill.H(13));
    if (!row.record) return true;
    auto record = std::make_unique<DUDFutFillItem>();
    Fill(*record, kFillMembers, fill);
    record->Set(DUDFutFillItem::Side, SideToCode(fill.H(7)));
    record->Set(DUDFutFillItem::Side2, SideToCode(fill.H(10)));
    row.record->children.push_back(std::move(record));
    return true;
}

bool FinishHistory(DUDRow& row, DUDCall&)
{
    row.Set(4, SideToCode(row.H(0)));
    row.Set(9, PriceFlagToCode(row.H(2)));
    row.Set(12, SideToCode(row.H(1)));
    row.Set(15, RemainingByStatus(row.F(7), row.H(3), row.H(5)));
    SetSecondOrEmpty(row, row.H(4), 17);
    row.Set(19, StatusFlagA(row.H(5)));
    return true;
}

bool FinishHistoryDetail(DUDRow& row, DUDCall& call)
{
    FinishHistory(row, call);
    SetSecondOrEmpty(row, row.H(6), 29);
    row.Set(33, PriceFlagToCode(row.H(7)));
    return true;
}

// Both legs' sides, which stand in the first two hidden columns.
template <int first, int second>
bool SetSides(DUDRow& row, DUDCall&)
{
    row.Set(first, SideToCode(row.H(0)));
    row.Set(second, SideToCode(row.H(1)));
    return true;
}

bool FinishMatch(DUDRow& row, DUDCall& call)
{
    SetSides<4, 12>(row, call);
    row.Set(5, {});
    if (auto* const record = call.AddRecord<DUDFutMatchItem>()) Fill(*record, kMatchMembers, row);
    return true;
}

bool FinishClosed(DUDRow& row, DUDCall&)
{
    SetSecondOrEmpty(row, row.H(0), 1);
    row.Set(4, SideToCode(row.H(1)));
    row.Set(21, SideToCode(row.H(2)));
    return true;
}

bool FinishClosedDetail(DUDRow& detail, DUDRow&, DUDCall& call) { return SetSides<7, 8>(detail, call); }

bool FinishPosition(DUDRow& row, DUDCall& call)
{
    SetSides<3, 6>(row, call);
    if (auto* const record = call.AddRecord<DUDFutPositionItem>()) Fill(*record, kPositionMembers, row);
    return true;
}

bool FinishSlimPosition(DUDRow& row, DUDCall& call)
{
    auto* const record = call.AddRecord<DUDFutPositionItem>();
    if (!record) return true;
    Fill(*record, kSlimMembers, row);
    record->Set(DUDFutPositionItem::Side, SideToCode(row.H(0)));
    record->Set(DUDFutPositionItem::Side2, SideToCode(row.H(1)));
    return true;
}

bool FinishSum(DUDRow& row, DUDCall& call)
{
    SetSides<3, 19>(row, call);
    if (auto* const record = call.AddRecord<DUDFutPositionSumItem>()) Fill(*record, kSumMembers, row);
    return true;
}

constexpr unsigned kToday = DUDCommand::ManyAccounts | DUDCommand::LogsReply;

constexpr DUDCommand efQueryAll{.name = "efQueryAll",
                                .traits = kToday,
                                .fields = &kOrderFields,
                                .finishRow = FinishOrder,
                                .details = &kFillFields,
                                .finishDetail = FinishFill,
                                .order = RowOrder::Descending,
                                .sortKey = CreateSecond,
                                .sendRow = SendQuery};
constexpr DUDCommand efQueryHisOrder{.name = "efQueryHisOrder",
                                     .fields = &kHistoryFields,
                                     .finishRow = FinishHistory,
                                     .order = RowOrder::Descending,
                                     .sortKey = CreateSecond};
constexpr DUDCommand efQueryHisOrderWithFills{.name = "efQueryHisOrder",
                                              .fields = &kHistoryDetailFields,
                                              .finishRow = FinishHistoryDetail,
                                              .details = &kHistoryFillFields,
                                              .finishDetail = FinishHistoryFill,
                                              .order = RowOrder::Descending,
                                              .sortKey = CreateSecond};
constexpr DUDCommand efQueryMargin{.name = "efQueryMargin", .fields = &kMarginFields};
constexpr DUDCommand efMatch{.name = "efMatch",
                             .traits = kToday,
                             .fields = &kMatchFields,
                             .finishRow = FinishMatch,
                             .order = RowOrder::Descending,
                             .sortKey = MatchMoment};
constexpr DUDCommand efHisMatch{.name = "efHisMatch",
                                .fields = &kMatchHistoryFields,
                                .finishRow = SetSides<4, 9>,
                                .order = RowOrder::Descending,
                                .sortKey = MatchMoment};
constexpr DUDCommand efClosedPosition{.name = "efClosedPosition",
                                      .fields = &kClosedFields,
                                      .finishRow = FinishClosed,
                                      .details = &kClosedDetailFields,
                                      .finishDetail = FinishClosedDetail};
constexpr DUDCommand efPosition{.name = "efPosition",
                                .traits = DUDCommand::LogsReply,
                                .fields = &kPositionFields,
                                .finishRow = FinishPosition,
                                .order = RowOrder::Ascending,
                                .sortKey = ContractOrder};
constexpr DUDCommand efSlimPosition{.name = "efPosition",
                                    .traits = DUDCommand::LogsReply,
                                    .fields = &kSlimFields,
                                    .finishRow = FinishSlimPosition,
                                    .order = RowOrder::Ascending,
                                    .sortKey = ContractOrder};
constexpr DUDCommand efPositionList{.name = "efPosition",
                                    .traits = DUDCommand::LogsReply,
                                    .fields = &kPositionFields,
                                    .finishRow = SetSides<3, 6>,
                                    .order = RowOrder::Ascending,
                                    .sortKey = ContractOrder};
constexpr DUDCommand efPositionSum{.name = "efPositionSum",
                                   .traits = DUDCommand::LogsReply,
                                   .fields = &kSumFields,
                                   .finishRow = FinishSum,
                                   .order = RowOrder::Ascending,
                                   .sortKey = ContractOrder};
constexpr DUDCommand efCoverCall{.name = "efCoverCall", .fields = &kCoverFields};

constexpr DUDCommandEntry kEntries[] = {
    {4, 3, &efQueryAll},
    {4, 4, &efMatch},
    {4, 5, &efQueryHisOrder},
    {4, 6, &efHisMatch},
    {4, 7, &efPosition},
    {4, 15, &efQueryAll},
    {4, 16, &efQueryAll},
    {4, 17, &efQueryAll},
    {4, 20, &efClosedPosition},
    {4, 21, &efClosedPosition},
    {4, 24, &efCoverCall},
    {4, 26, &efSlimPosition},
    {4, 31, &efMatch},
    {4, 36, &efQueryHisOrderWithFills},
    {4, 37, &efQueryHisOrderWithFills},
    {4, 41, &efQueryMargin},
    {4, 43, &efPositionList},
    {4, 45, &efQueryAll},
    {4, 46, &efQueryAll},
    {4, 47, &efQueryAll},
    {4, 51, &efPositionSum},
};
} // namespace

CommandEntries GetFuturesListCommands() { return kEntries; }
