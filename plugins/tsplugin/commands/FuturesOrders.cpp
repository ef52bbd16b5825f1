// Orders for futures and options, and their changes. Each row that goes out leaves a record, which the answer
// completes.
#include "commands/Commands.h"

#include "LmProxy2/border/FuturesRecords.h"
#include "commands/Shared.h"
#include "protocol/Converters.h"

namespace
{
using enum CTradeRecord::Member;
using enum DUDFutOrderItem::Member;
using Record = DUDFutOrderItem;

constexpr std::string_view kOrderColumns =
    "Type H0  Mode H1  IsPreOrder H2  UpdateTime H3  ProductType H4  CommID H5  CommName H6  BS H7  CommID2 H8  "
    "CommName2 H9  BS2 H10  PriceType H11  Price H12  CreateTime H13  Cond H14  Offset H15  Qoriginal H16  "
    "Qcurrent H17  Qmatched H18  ConfirmTime H19  Code H20  CodeMsg H21  CanCancel H22  CanModify H23  Source H24  "
    "OrgID H25  AvgPrice H26  State H27  StateMsg H28  CID H29  PreOrderMsg H30  OrgPrice H31";
constexpr FieldTable kOrderFields{"OrderNo F1  TDate F2  OID F3", kOrderColumns};
constexpr FieldTable kManyFields{"ErrCode F1  ErrMsg F2  OrderNo F4  TDate F5  OID F6", kOrderColumns};
constexpr FieldTable kNetFields{"BHNO F0  ACNO F1  SEQNO F2  ERRCODE F3  ERRMSG F4"};

constexpr MemberTable kOrderValues{"6..7 P1  9..14 P3  15 P9  17 P10  30 P12"};
constexpr MemberTable kManyOrderValues{"1 P0  6..7 P2  9..14 P4  15 P10  17 P11"};
constexpr MemberTable kManyCancelValues{"1 P0  5 P1  28 P2  19 P3  18 P5  6 P6"};
constexpr MemberTable kModifyValues{"5 P1  28 P2  19 P3  12 P4  6 P5  31 P6  20 P7  18 P8"};
constexpr MemberTable kNewPriceValues{"10..11 P11  14 P13"};

// What an answer that carries the whole order adds.
constexpr MemberTable kWholeOrder{
    "8 H6  16 H9  20 H18  26..27 H27  29 H24  31 H17  33 H26  10..11 H11  38..39 H20  30 H29  44 H30"};
constexpr MemberTable kWholeChange{"7..8 H5  15..16 H8  31 H17  38..39 H20  44 H30"};
constexpr MemberTable kNewPrice{"10..11 H11  14 H14  45 H31"};

// Sides and conditions go out as the server writes them; the second leg may be missing.
void SendCodes(DUDParamRow& row, int side, int condition, int secondSide)
{
    Change(row, side, CodeToSide);
    Change(row, condition, CodeToPriceFlag);
    Change(row, secondSide, CodeToSide);
}

void SendOrder(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) {
        record->Set(Account, call.GetAccountId());
        Fill(*record, kOrderValues, row);
    }
    SendCodes(row, 3, 8, 10);
}

void SendManyOrders(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) Fill(*record, kManyOrderValues, row);
    SendCodes(row, 4, 9, 11);
}

void SendManyCancels(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) Fill(*record, kManyCancelValues, row);
}

void SendModify(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) {
        record->Set(Account, call.GetAccountId());
        Fill(*record, kModifyValues, row);
        if (At(row, 0) == "2") Fill(*record, kNewPriceValues, row);
        if (const DUDParamRow* const contracts = call.GetAuxRow(); contracts && contracts->size() >= 2) {
            record->Set(ContractId, (*contracts)[0]);
            record->Set(ContractId2, (*contracts)[1]);
        }
    }
    SendCodes(row, 14, 13, 15);
}

void SendNet(DUDParamRow& row, DUDCall&)
{
    Change(row, 2, CodeToSide);
    Change(row, 5, CodeToSide);
}

std::string_view GetNewOrderKind(const DUDRow& row)
{
    if (!row.H(0).empty()) return row.H(0);
    return IsYes(row.H(2)) ? "1" : "0";
}

// Mode, success, code, text, the next day's text and the time of creation, beginning at the field.
void SetOutcome(DUDRow& row, int field)
{
    const std::string_view code = row.H(20);
    std::string_view date, time = "0";
    SplitDateTime(row.H(13), date, time);
    const std::string_view values[] = {
        row.H(1).empty() ? "0" : row.H(1), code.empty() || code == "0" ? "1" : "0", code, row.H(21), row.H(30), time};
    for (const std::string_view value : values)
        row.Set(field++, value);
}

void SetWholeOrder(Record& record, const DUDRow& row)
{
    Fill(record, kWholeOrder, row);
    record.Set(Actions, YesBits3(row.H(22), row.H(23), {}));
    record.Set(IsFinal, StatusFlagA(row.H(27)));
    record.Set(Open, Difference(record.Get(Current), record.Get(Matched)));
    SetSecond(record, row.H(3), UpdateDate);
}

// Number, trading day and id, beginning at the field.
void SetIds(Record& record, const DUDRow& row, int field)
{
    record.Set(OrderNo, row.F(field));
    record.Set(TradeDate, row.F(field + 1));
    record.Set(OrderId, row.F(field + 2));
    SetSecond(record, row.H(13), CreateDate);
}

bool IsWhole(const DUDRow& row) { return ToInt(row.H(1)) == 1; }

bool FinishOrder(DUDRow& row, DUDCall& call)
{
    row.Set(0, GetNewOrderKind(row));
    SetOutcome(row, 4);
    Record* const record = call.GetRecord<Record>(row.index);
    if (!record) return true;
    record->Set(Mode, row.H(1));
    record->Set(OrderKind, row.F(0));
    SetIds(*record, row, 1);
    if (!IsWhole(row)) return true;
    SetWholeOrder(*record, row);
    record->Set(TakenOff, RemainingByStatus(row.H(16), row.H(17), row.H(27)));
    record->Set(Offset, row.H(15));
    return true;
}

bool FinishModify(DUDRow& row, DUDCall& call)
{
    Record* const record = call.GetRecord<Record>(row.index);
    row.Set(0, record && !record->Get(OrderKind).empty() ? record->Get(OrderKind) : "0");
    SetOutcome(row, 4);
    if (!record) return true;
    record->Set(Mode, row.H(1));
    record->Set(OrderKind, row.F(0));
    SetSecond(*record, row.H(3), UpdateDate);
    if (!IsWhole(row)) return true;
    Fill(*record, kWholeChange, row);
    Fill(*record, kNewPrice, row);
    SetSecond(*record, row.H(13), CreateDate);
    return true;
}

bool FinishManyOrders(DUDRow& row, DUDCall& call)
{
    Record* const record = call.GetRecord<Record>(row.index);
    const bool accepted = SetRowStatus(row, record);
    if (accepted) row.Set(3, GetNewOrderKind(row));
    SetOutcome(row, 7);
    if (!record || !accepted) return true;
    record->Set(Mode, row.H(1));
    record->Set(OrderKind, row.F(3));
    SetIds(*record, row, 4);
    if (!IsWhole(row)) return true;
    SetWholeOrder(*record, row);
    record->Set(TakenOff, Difference(row.H(16), row.H(17)));
    return true;
}

bool FinishManyCancels(DUDRow& row, DUDCall& call)
{
    Record* const record = call.GetRecord<Record>(row.index);
    const bool accepted = SetRowStatus(row, record);
    if (accepted) row.Set(3, !row.H(0).empty() || !record ? row.H(0) : record->Get(OrderKind));
    SetOutcome(row, 7);
    if (!record || !accepted) return true;
    record->Set(Mode, row.H(1));
    SetSecond(*record, row.H(3), UpdateDate);
    if (!IsWhole(row)) return true;
    Fill(*record, kWholeChange, row);
    SetSecond(*record, row.H(13), CreateDate);
    return true;
}

constexpr unsigned kManyOrders = DUDCommand::Order | DUDCommand::ManyRows | DUDCommand::ManyAccounts;

constexpr DUDCommand efOrder{.name = "efOrder",
                             .traits = DUDCommand::Order,
                             .fields = &kOrderFields,
                             .finishRow = FinishOrder,
                             .sendRow = SendOrder};
constexpr DUDCommand efModifyOrder{.name = "efModifyOrder",
                                   .traits = DUDCommand::Order,
                                   .fields = &kOrderFields,
                                   .finishRow = FinishModify,
                                   .sendRow = SendModify};
constexpr DUDCommand efNetOPtas{
    .name = "efNetOPtas", .traits = DUDCommand::Order, .fields = &kNetFields, .sendRow = SendNet};
} // namespace

extern constexpr DUDCommand efMultiOrder{.name = "efMultiOrder",
                                         .traits = kManyOrders,
                                         .fields = &kManyFields,
                                         .finishRow = FinishManyOrders,
                                         .sendRow = SendManyOrders};
extern constexpr DUDCommand efMultiCancelOrder{.name = "efMultiCancelOrder",
                                               .traits = kManyOrders,
                                               .fields = &kManyFields,
                                               .finishRow = FinishManyCancels,
                                               .sendRow = SendManyCancels};

namespace
{
constexpr DUDCommandEntry kEntries[] = {
    {4, 1, &efOrder},
    {4, 2, &efModifyOrder},
    {4, 10, &efMultiOrder},
    {4, 11, &efMultiCancelOrder},
    {4, 49, &efModifyOrder},
    {4, 52, &efNetOPtas},
};
} // namespace

CommandEntries GetFuturesOrderCommands() { return kEntries; }
