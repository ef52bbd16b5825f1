// Orders for Taiwan stocks that the server works through in steps, and the lists of these and of interval orders.
#include "commands/Commands.h"

#include "commands/Shared.h"
#include "protocol/Converters.h"

namespace
{
using Record = CIOrderRecord;

constexpr FieldTable kFields{"SAOID F1  TDate F2  Mode H0"};
constexpr FieldTable kMultiCancelFields{"ErrCode F1  ErrMsg F2  SAOID F4  Date F5  Mode H0"};
constexpr MemberTable kSetValues{"8 P1  9 P4  10 P3  11 P2  12..13 P6  28 P9  42 P12  46..47 P13  51 P0"};

constexpr FieldTable kIntervalFields{
    "EndDate F0  TT F1  StockID F2  OT F4  PriceType F5  Price F6  Qoriginal F7  IOID F8  FromDate F9  Qcancel F11  "
    "StateMsg F16  IOID F17  Source F18  CodeMsg F19  IOID F20  AID F21  Qcurrent F22  PayType F23  AvgPrice F24  "
    "UpdateDate F25  UpdateTime F26  Code F27  PromoteBroker F28  TTime F29  ComparePrice F31  CompareQty F32  "
    "TQty F33  TSec F34  Exch F35  Date F36  Qfail F37  State F38  TargetTime F39  BS H0  Qmatched H2  CanCancel H4  "
    "CanExecute H5  CreateTime H6  State H7  CanSuspend H11  ReachType H13"};
constexpr MemberTable kIntervalMembers{
    "1 F21  5 F36  6 F9  7 F0  8..14 F1  15 F8  17 F10  18 F37  19..20 F11  21..23 F13  24 H7  25..27 F16  29 F27  "
    "30 F19  31 F22  33..36 F23  37 F39  40 F28  42..48 F29  49 F38"};
constexpr FieldTable kChildFields{
    "AID F0  CreateTime F1  TDate F2  TT F3  OT F4  Closed F5  BS F6  StockID F7  Qoriginal F8  Price F9  "
    "PriceType F10  OrderNo F11  Qcurrent F12  Qnext F13  Qmatched F14  ConfirmTime F15  Code F16  CodeMsg F17  "
    "Source F18  PayType F19  PromoteBroker F20  AvgPrice F21  UpdateTime F22  State F23  LastStatus F24  "
    "StateMsg F25"};
constexpr MemberTable kChildMembers{"4..29 F0"};

constexpr FieldTable kStrategyFields{
    "AID F0  TDate F1  SAOID F2  TT F7  OT F8  StockID F10  Qtotal F11  Price F12  PriceType F13  Qexec F14  "
    "Qmatched F15  AvgPrice F16  Code F17  CodeMsg F18  Source F20  PayType F21  PromoteBroker F22  State F25  "
    "StateMsg F26  TTime F27  TQty F28  TSec F29  ServerID F30  PID F31  CreateTime H0  ExecTime H1  BS H2  "
    "UpdateTime H3  CanCancel H4"};
constexpr MemberTable kStrategyMembers{
    "1 F0  8 F7  9 F10  10 F9  11 F8  12 F13  13 F12  14 F11  15 F2  17 F15  20 F19  21..22 F3  24..25 F25  27 F20  "
    "29..30 F17  33 F21  34 F16  35..36 F23  40 F22  42 F27  46..47 F28  50..51 F0  52..53 F5  54 F14  55..56 F30"};
constexpr FieldTable kStrategyHistoryFields{
    "AID F0  TDate F1  SAOID F2  TT F7  OT F8  StockID F10  Qtotal F11  Price F12  PriceType F13  Qexec F14  "
    "Code F15  CodeMsg F16  Source F17  PayType F18  PromoteBroker F19  State F22  StateMsg F23  TTime F24  "
    "TQty F25  TSec F26  ServerID F27  PID F28  CreateTime H0  ExecTime H1  BS H2  UpdateTime H3"};
constexpr FieldTable kStepFields{"Qexec F5  OrderNo F6  Code F7  CodeMsg F8  Action H0  CreateTime H1  UpdateTime H2"};
constexpr MemberTable kStepMembers{"1..2 F0  5 F2  15 F6  20..21 F7  30 F5"};

void SendSet(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) {
        const int kind = ToInt(At(row, 1));
        record->Set(Record::Account, call.GetAccountId());
        Fill(*record, kSetValues, row);
        record->Set(Record::Ordered, kind == 0 || kind == 2 ? call.LotsToShares(At(row, 4), At(row, 5)) : At(row, 5));
        if (kind == 5) {
            record->Set(Record::PayType, At(row, 11));
            record->Set(40, At(row, 10)); // the recommending broker
        }
    }
    Change(row, 3, CodeToSide);
}

// Mode, id and day stand side by side in the answer.
void SetAnswer(Record* record, const DUDRow& row, int field)
{
    if (!record) return;
    record->Set(Record::Mode, row.F(field));
    record->Set(Record::IntervalId, row.F(field + 1));
    record->Set(Record::Date, row.F(field + 2));
}

bool FinishSet(DUDRow& row, DUDCall& call)
{
    row.Set(0, GetMode(row));
    SetAnswer(call.GetRecord<Record>(row.index), row, 0);
    return true;
}

bool FinishCancel(DUDRow& row, DUDCall& call)
{
    row.Set(0, GetMode(row));
    SetAnswer(call.AddRecord<Record>(), row, 0);
    return true;
}

bool FinishMultiCancel(DUDRow& row, DUDCall& call)
{
    row.Set(0, GetRowStatus(row));
    row.Set(3, GetMode(row));
    if (row.F(0) == "0") SetAnswer(call.AddRecord<Record>(), row, 3);
    return true;
}

bool FinishInterval(DUDRow& row, DUDCall& call)
{
    row.Set(3, SideToCode(row.H(0)));
    row.Set(10, row.H(2));
    row.Set(12, YesBits3(row.H(4), row.H(5), row.H(11)));
    SetSecond(row, row.H(6), 13);
    row.Set(15, StatusFlagB(row.H(7)));
    row.Set(30, row.H(13) == "10" ? "1" : "0");
    Record* const record = call.AddRecord<Record>();
    row.record = record;
    if (!record) return true;
    Fill(*record, kIntervalMembers, row);
    record->Set(32, Difference(row.F(22), row.F(10))); // still open
    return true;
}

bool FinishChild(DUDRow& child, DUDRow& row, DUDCall&)
{
    if (!row.record) return true;
    row.record->children.push_back(std::make_unique<DUDStockChildOrderItem>());
    Fill(*row.record->children.back(), kChildMembers, child);
    return true;
}

void SendStrategyQuery(DUDParamRow& row, DUDCall&)
{
    Change(row, 0, [](std::string_view) { return CString("1"); });
}

bool FinishStrategy(DUDRow& row, DUDCall& call)
{
    SetSecond(row, row.H(0), 3);
    SetSecond(row, row.H(1), 5);
    row.Set(9, SideToCode(row.H(2)));
    row.Set(19, YesBits3(row.H(4), {}, {}));
    SetSecond(row, row.H(3), 23);
    Record* const record = call.AddRecord<Record>();
    row.record = record;
    if (!record) return true;
    Fill(*record, kStrategyMembers, row);
    record->Set(23, StatusFlagC(row.F(25)));
    record->Set(32, Difference(row.F(14), row.F(15))); // sent and still open
    return true;
}

bool FinishStrategyHistory(DUDRow& row, DUDCall&)
{
    SetSecond(row, row.H(0), 3);
    SetSecond(row, row.H(1), 5);
    row.Set(9, SideToCode(row.H(2)));
    SetSecond(row, row.H(3), 20);
    return true;
}

bool FinishStep(DUDRow& step, DUDRow& row, DUDCall&)
{
    step.Set(0, CheckStatusA(step.H(0)));
    SetSecond(step, step.H(1), 1);
    SetSecond(step, step.H(2), 3);
    if (!row.record) return true;
    auto record = std::make_unique<DUDStockChildOrderItem>();
    Fill(*record, kStepMembers, step);
    record->Set(26, row.H(2)); // the order's side
    row.record->children.push_back(std::move(record));
    return true;
}

constexpr unsigned kToday = DUDCommand::ManyAccounts | DUDCommand::LogsReply;

constexpr DUDCommand eSAOrderSet{
    .name = "eSAOrderSet", .traits = DUDCommand::Order, .fields = &kFields, .finishRow = FinishSet, .sendRow = SendSet};
constexpr DUDCommand eSAOrderCancel{
    .name = "eSAOrderCancel", .traits = DUDCommand::Order, .fields = &kFields, .finishRow = FinishCancel};
constexpr DUDCommand eSAOrderMultiCancel{.name = "eSAOrderMultiCancel",
                                         .traits = DUDCommand::Order | DUDCommand::ManyRows | DUDCommand::ManyAccounts,
                                         .fields = &kMultiCancelFields,
                                         .finishRow = FinishMultiCancel};
constexpr DUDCommand eIQuery{.name = "eIQuery",
                             .traits = kToday,
                             .fields = &kIntervalFields,
                             .finishRow = FinishInterval,
                             .details = &kChildFields,
                             .finishDetail = FinishChild,
                             .order = RowOrder::Descending,
                             .sortKey = CreateSecond};
constexpr DUDCommand eSAQuery{.name = "eSAQuery",
                              .traits = kToday,
                              .fields = &kStrategyFields,
                              .finishRow = FinishStrategy,
                              .details = &kStepFields,
                              .finishDetail = FinishStep,
                              .order = RowOrder::Descending,
                              .sortKey = CreateSecond,
                              .sendRow = SendStrategyQuery};
constexpr DUDCommand eSAHisQuery{.name = "eSAHisQuery",
                                 .fields = &kStrategyHistoryFields,
                                 .finishRow = FinishStrategyHistory,
                                 .details = &kStepFields,
                                 .finishDetail = FinishStep,
                                 .order = RowOrder::Descending,
                                 .sortKey = CreateSecond};

constexpr DUDCommandEntry kEntries[] = {
    {2, 29, &eIQuery},
    {2, 30, &eIQuery},
    {2, 54, &eSAOrderSet},
    {2, 55, &eSAOrderCancel},
    {2, 56, &eSAOrderMultiCancel},
    {2, 57, &eSAQuery},
    {2, 58, &eSAQuery},
    {2, 59, &eSAHisQuery},
    {2, 60, &eSAHisQuery},
};
} // namespace

CommandEntries GetStrategyOrderCommands() { return kEntries; }
