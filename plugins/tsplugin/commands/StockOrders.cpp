// Orders for Taiwan stocks, and their changes. Each row that goes out leaves a record, which the answer completes.
#include "commands/Commands.h"

#include "commands/Shared.h"
#include "protocol/Converters.h"

namespace
{
using enum CTradeRecord::Member;
using enum COrderRecord::Member;
using Record = COrderRecord;

// What every answer tells of its order.
constexpr std::string_view kOrderColumns =
    "Mode H0  IsPreOrder H1  UpdateTime H2  Type H3  CreateTime H4  TT H5  OT H6  Closed H7  BS H8  StockID H9  "
    "Qoriginal H10  Price H11  PriceType H12  Qcurrent H13  Qnext H14  Qmatched H15  ConfirmTime H16  Code H17  "
    "CodeMsg H18  CanCancel H19  CanModify H20  Source H21  PayType H22  AvgPrice H23  State H24  StateMsg H25";

constexpr FieldTable kOrderFields{"OrderNo F1  TDate F2  OID F3  PromoteBroker H26  CID H27", kOrderColumns};
constexpr FieldTable kModifyFields{"OrderNo F1  TDate F2  OID F3  CID H26", kOrderColumns};
constexpr FieldTable kMultiOrderFields{
    "ErrCode F1  ErrMsg F2  OrderNo F4  TDate F5  OID F6  PromoteBroker H26  CID H27", kOrderColumns};
constexpr FieldTable kMultiCancelFields{"ErrCode F1  ErrMsg F2  OrderNo F4  TDate F5  OID F6  CID H26", kOrderColumns};

// Which values of a row that is sent stay in its record.
constexpr MemberTable kOrderValues{"6 P1  7 P4  8 P3  9 P2  10 P6  11 P7  25 P9  47 P13  48 P15  49 P14"};
constexpr MemberTable kOrderPayValues{"36 P10  30 P11  40 P12"};
constexpr MemberTable kMultiOrderValues{"1 P0  6 P2  7 P5  8 P4  9 P3  10 P7  47 P14  48 P16  49 P15"};
constexpr MemberTable kMultiOrderPayValues{"36 P11  30 P12"};
constexpr MemberTable kModifyValues{"5 P1  6 P2  7 P6  8 P7  9 P3  13 P5  14 P11  23 P4  47 P17  49 P18"};
constexpr MemberTable kMultiCancelValues{"1 P0  5 P1  6 P2  7 P6  8 P7  9 P3  13 P5  14 P8  23 P4"};

// What an answer that carries the whole order adds to the record.
constexpr MemberTable kWholeOrder{
    "10 H12  11 H11  15 H15  21 H24  22 H25  24 H21  25 H27  26 H17  27 H18  28 H13  30 H22  31 H23"};
constexpr MemberTable kWholeChange{"26 H17  27 H18  28 H13"};

constexpr auto kEmerging = 5; // the order kind whose rows carry pay values

CString ToShares(const DUDCall& call, const Record& record, const CString& quantity, bool inLots)
{
    return inLots ? call.LotsToShares(record.Get(StockId), quantity) : quantity;
}

void SendOrder(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) {
        const auto kind = ToInt64(At(row, 1));
        record->Set(Account, call.GetAccountId());
        Fill(*record, kOrderValues, row);
        record->Set(Ordered, ToShares(call, *record, At(row, 5), kind == 0 || kind == 2));
        if (kind == kEmerging) Fill(*record, kOrderPayValues, row);
        ApplyBoardRule(*record, DayTrade, OrderCondition);
    }
    Change(row, 3, CodeToSide);
}

void SendMultiOrder(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) {
        const auto kind = ToInt64(At(row, 2));
        Fill(*record, kMultiOrderValues, row);
        record->Set(Ordered, ToShares(call, *record, At(row, 6), kind == 0 || kind == 2));
        if (At(row, 2) == "5") Fill(*record, kMultiOrderPayValues, row);
        ApplyBoardRule(*record, DayTrade, OrderCondition);
    }
    Change(row, 4, CodeToSide);
}

void SendModify(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) {
        const auto kind = ToInt64(At(row, 2));
        const bool inLots = kind == 0 || kind == 2 || kind == kEmerging;
        record->Set(Account, call.GetAccountId());
        Fill(*record, kModifyValues, row);
        record->Set(Ordered, ToShares(call, *record, At(row, 8), inLots));
        record->Set(Current, ToShares(call, *record, At(row, 9), inLots));
        record->Set(Matched, ToShares(call, *record, At(row, 10), inLots));
        if (kind == kEmerging) record->Set(PayValue, At(row, 15));
        ApplyBoardRule(*record, DayTrade, OrderCondition);
    }
    Change(row, 7, CodeToSide);
}

void SendMultiCancel(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) Fill(*record, kMultiCancelValues, row);
    Change(row, 7, CodeToSide);
}

// An order kind that the answer does not name: of a new order it tells whether it waits for the next day, of a
// change it is what the caller said.
std::string_view NewOrderKind(const DUDRow& row)
{
    if (!row.H(3).empty()) return row.H(3);
    return IsYes(row.H(1)) ? "1" : "0";
}

CString ChangedOrderKind(const DUDRow& row, const Record* record)
{
    if (!row.H(3).empty()) return CString(row.H(3));
    return record && !record->Get(OrderKind).empty() ? record->Get(OrderKind) : "0";
}

// Mode, success, code and text, beginning at the field.
void SetOutcome(DUDRow& row, int field)
{
    const std::string_view code = row.H(17);
    row.Set(field, GetMode(row));
    row.Set(field + 1, code.empty() || code == "0" ? "1" : "0");
    row.Set(field + 2, code);
    row.Set(field + 3, row.H(18));
}

bool IsWhole(const DUDRow& row) { return ToInt64(row.H(0)) == 1; }

// What the answer to a new order adds to its record. The row's order kind and ids begin at the field.
void SetNewOrder(Record& record, const DUDRow& row, int field)
{
    record.Set(Mode, row.H(0));
    record.Set(OrderKind, row.F(field));
    record.Set(OrderNo, row.F(field + 1));
    record.Set(TradeDate, row.F(field + 2));
    record.Set(OrderId, row.F(field + 3));
    SetMoment(record, row.H(4), CreateDate, CreateMilliseconds);
    if (!IsWhole(row)) return;
    Fill(record, kWholeOrder, row);
    record.Set(Actions, YesBits3(row.H(19), row.H(20), {}));
    record.Set(Open, Difference(record.Get(Current), record.Get(Matched)));
}

// A new order was last changed when it was made, unless a whole answer knows better.
void SetFirstUpdate(Record& record, const DUDRow& row)
{
    SetMoment(record, row.H(4), UpdateDate, UpdateMilliseconds);
    if (IsWhole(row)) SetMoment(record, row.H(2), UpdateDate, UpdateMilliseconds);
}

enum class Stamp { Short, Long };
void SetChange(Record& record, const DUDRow& row, Stamp form)
{
    record.Set(Mode, row.H(0));
    const auto setTime = [&](std::string_view stamp, int date, int milliseconds) {
        if (form == Stamp::Short) SetSecond(record, stamp, date);
        else SetMoment(record, stamp, date, milliseconds);
    };
    setTime(row.H(2), UpdateDate, UpdateMilliseconds);
    if (!IsWhole(row)) return;
    Fill(record, kWholeChange, row);
    setTime(row.H(4), CreateDate, CreateMilliseconds);
}

bool FinishOrder(DUDRow& row, DUDCall& call)
{
    row.Set(0, NewOrderKind(row));
    SetOutcome(row, 4);
    Record* const record = call.GetRecord<Record>(row.index);
    if (!record) return true;
    SetNewOrder(*record, row, 0);
    SetFirstUpdate(*record, row);
    if (!IsWhole(row)) return true;
    record->Set(TakenOff, RemainingByStatus4(row.H(10), row.H(14), row.H(13), row.H(24)));
    record->Set(IsFinal, OrderFinalFlag(row.H(24)));
    return true;
}

bool FinishModify(DUDRow& row, DUDCall& call)
{
    Record* const record = call.GetRecord<Record>(row.index);
    row.Set(0, ChangedOrderKind(row, record));
    SetOutcome(row, 4);
    if (!record) return true;
    record->Set(OrderKind, row.F(0));
    SetChange(*record, row, Stamp::Short);
    return true;
}

// One new order among several. Gives its record, or null when it has none or was refused.
Record* ReadOrderOfSeveral(DUDRow& row, DUDCall& call)
{
    Record* const record = call.GetRecord<Record>(row.index);
    const bool accepted = SetRowStatus(row, record);
    row.Set(3, NewOrderKind(row));
    SetOutcome(row, 7);
    if (!record || !accepted) return nullptr;
    SetNewOrder(*record, row, 3);
    if (IsWhole(row)) record->Set(TakenOff, Difference(row.H(10), row.H(14)));
    return record;
}

bool FinishMultiOrder(DUDRow& row, DUDCall& call)
{
    Record* const record = ReadOrderOfSeveral(row, call);
    if (!record || !IsWhole(row)) return true;
    record->Set(IsFinal, OrderFinalFlag(row.H(24)));
    SetSecond(*record, row.H(2), UpdateDate);
    return true;
}

// Here an order is final when the lists would call it so.
bool FinishBlockOrder(DUDRow& row, DUDCall& call)
{
    Record* const record = ReadOrderOfSeveral(row, call);
    if (!record) return true;
    SetFirstUpdate(*record, row);
    if (IsWhole(row)) record->Set(IsFinal, StatusFlagA(row.H(24)));
    return true;
}

// One change among several. Gives its record, or null when it has none or was refused.
Record* ReadChangeOfSeveral(DUDRow& row, DUDCall& call, Stamp form)
{
    Record* const record = call.GetRecord<Record>(row.index);
    const bool accepted = SetRowStatus(row, record);
    row.Set(3, ChangedOrderKind(row, record));
    SetOutcome(row, 7);
    if (!record || !accepted) return nullptr;
    SetChange(*record, row, form);
    return record;
}

bool FinishMultiCancel(DUDRow& row, DUDCall& call)
{
    if (Record* const record = ReadChangeOfSeveral(row, call, Stamp::Short)) record->Set(OrderKind, row.F(3));
    return true;
}

// Here the record keeps the order kind that the caller gave.
template <Stamp form>
bool FinishBlockChange(DUDRow& row, DUDCall& call)
{
    ReadChangeOfSeveral(row, call, form);
    return true;
}

constexpr unsigned kManyOrders = DUDCommand::Order | DUDCommand::ManyRows | DUDCommand::ManyAccounts;

constexpr DUDCommand eOrder{.name = "eOrder",
                            .traits = DUDCommand::Order,
                            .fields = &kOrderFields,
                            .finishRow = FinishOrder,
                            .sendRow = SendOrder};
constexpr DUDCommand eModifyOrder{.name = "eModifyOrder",
                                  .traits = DUDCommand::Order,
                                  .fields = &kModifyFields,
                                  .finishRow = FinishModify,
                                  .sendRow = SendModify};
constexpr DUDCommand eMultiOrder{.name = "eMultiOrder",
                                 .traits = kManyOrders,
                                 .fields = &kMultiOrderFields,
                                 .finishRow = FinishMultiOrder,
                                 .sendRow = SendMultiOrder};
constexpr DUDCommand eMultiCancelOrder{.name = "eMultiCancelOrder",
                                       .traits = kManyOrders,
                                       .fields = &kMultiCancelFields,
                                       .finishRow = FinishMultiCancel,
                                       .sendRow = SendMultiCancel};

constexpr DUDCommandEntry kEntries[] = {
    {2, 1, &eOrder},
    {2, 2, &eModifyOrder},
    {2, 10, &eMultiOrder},
    {2, 12, &eMultiCancelOrder},
};
} // namespace

extern constexpr DUDCommand kStockOrderBlock{.fields = &kMultiOrderFields, .finishRow = FinishBlockOrder};
extern constexpr DUDCommand kStockChangeBlock{.fields = &kMultiCancelFields,
                                              .finishRow = FinishBlockChange<Stamp::Short>};
extern constexpr DUDCommand kStockCancelBlock{.fields = &kMultiCancelFields,
                                              .finishRow = FinishBlockChange<Stamp::Long>};

CommandEntries GetStockOrderCommands() { return kEntries; }
