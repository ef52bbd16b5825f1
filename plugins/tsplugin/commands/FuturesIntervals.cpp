// Orders for futures and options that the server keeps until their conditions are met.
#include "commands/Commands.h"

#include "LmProxy2/border/FuturesRecords.h"
#include "commands/Shared.h"
#include "protocol/Converters.h"

namespace
{
using Record = DUDFutIntervalOrderItem;

constexpr FieldTable kFields{"IOID F1  Date F2  Mode H0"};
constexpr FieldTable kMultiCancelFields{"ErrCode F1  ErrMsg F2  IOID F4  Date F5  Mode H0"};
constexpr FieldTable kListFields{
    "Date F0  AID F1  IOID F2  FromDate F3  ProductType F4  CommID F5  CommName F6  CommID2 F8  CommName2 F9  "
    "PriceType F11  Price F12  Offset F16  Qoriginal F17  Qcurrent F18  Qmatched F19  Qcancel F20  StateMsg F22  "
    "Source F23  AvgPrice F24  UpdateDate F26  UpdateTime F27  CodeMsg F30  Code F31  EndDate F32  TTime F33  "
    "ComparePrice F35  CompareQty F36  TQty F37  TSec F38  Exch F39  Qfail F40  State F41  TargetTime F42  BS H0  "
    "BS2 H1  CreateTime H2  Cond H3  State H4  IsPreOrder H5  CanCancel H7  CanExecute H8  CanSuspend H12  "
    "ReachType H13"};
constexpr FieldTable kChildFields{
    "AID F0  TDate F1  OrderNo F2  TT F3  ProductType F4  CommID F5  CommName F6  BS F7  CommID2 F8  CommName2 F9  "
    "BS2 F10  PriceType F11  Price F12  CreateTime F13  Cond F14  Offset F15  Qoriginal F16  Qcurrent F17  "
    "Qmatched F18  ConfirmTime F19  Code F20  CodeMsg F21  Source F22  OrgID F23  UpdateTime F24  State F25  "
    "StateMsg F26  LastStatus F27"};

constexpr MemberTable kSetValues{"8..9 P2  11 P4  14..16 P7  44..50 P11  17 P18  19 P19"};
constexpr MemberTable kExecuteValues{"5 P1  21 P3"};
constexpr MemberTable kCancelValues{"5 P0  21 P2"};
constexpr MemberTable kListMembers{
    "1 F1  5 F0  6 F3  7 F32  8..11 F4  12..13 F11  14 F17  15 F16  16 F15  17..19 F8  20 F25  21 F2  22..23 F19  "
    "24 F28  25..26 F13  27 F21  28 H4  29 F22  31 F23  33 F18  35 F24  36..37 F26  38 F42  41 F31  42 F30  "
    "44..50 F33  51..52 F40"};
constexpr MemberTable kChildMembers{"4..31 F0"};

void SendSet(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) {
        record->Set(Record::Account, call.GetAccountId());
        Fill(*record, kSetValues, row);
    }
    Change(row, 4, CodeToSide);
    Change(row, 9, CodeToPriceFlag);
    Change(row, 19, CodeToSide);
}

void SendExecute(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) Fill(*record, kExecuteValues, row);
    Change(row, 2, KindToSF);
}

void SendMultiCancel(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) Fill(*record, kCancelValues, row);
    Change(row, 1, KindToSF);
}

// Of a new one the caller sees the mode as it came.
bool FinishSet(DUDRow& row, DUDCall& call)
{
    FinishInterval<Record>(row, call);
    if (Record* const record = call.GetRecord<Record>(row.index)) record->Set(Record::Mode, row.H(0));
    return true;
}

bool FinishCancel(DUDRow& row, DUDCall&)
{
    row.Set(0, GetMode(row));
    return true;
}

bool FinishMultiCancel(DUDRow& row, DUDCall&)
{
    row.Set(0, GetRowStatus(row));
    row.Set(3, GetMode(row));
    return true;
}

bool FinishListed(DUDRow& row, DUDCall& call)
{
    row.Set(7, SideToCode(row.H(0)));
    row.Set(10, SideToCode(row.H(1)));
    SetSecond(row, row.H(2), 13);
    row.Set(15, PriceFlagToCode(row.H(3)));
    row.Set(21, StatusFlagB(row.H(4)));
    row.Set(25, IsYes(row.H(5)) ? "1" : "0");
    row.Set(28, YesBits3(row.H(7), row.H(8), row.H(12)));
    row.Set(29, row.F(3));
    row.Set(34, row.H(13) == "10" ? "1" : "0");
    Record* const record = call.AddRecord<Record>();
    row.record = record;
    if (!record) return true;
    Fill(*record, kListMembers, row);
    record->Set(34, Difference(row.F(18), row.F(19)));
    return true;
}

bool FinishChild(DUDRow& child, DUDRow& row, DUDCall&)
{
    if (!row.record) return true;
    row.record->children.push_back(std::make_unique<DUDFutChildOrderItem>());
    Fill(*row.record->children.back(), kChildMembers, child);
    return true;
}

constexpr DUDCommand efIOrderSet{.name = "efIOrderSet",
                                 .apiName = "efIOrderSet.aspx",
                                 .traits = DUDCommand::Order,
                                 .fields = &kFields,
                                 .finishRow = FinishSet,
                                 .sendRow = SendSet};
constexpr DUDCommand eIExecute{.name = "eIExecute",
                               .traits = DUDCommand::Order,
                               .fields = &kFields,
                               .finishRow = FinishInterval<Record>,
                               .sendRow = SendExecute};
constexpr DUDCommand eIOrderCancel{.name = "eIOrderCancel",
                                   .traits = DUDCommand::Order,
                                   .fields = &kFields,
                                   .finishRow = FinishCancel,
                                   .sendRow = SendIntervalCancel};
constexpr DUDCommand eIOrderMultiCancel{.name = "eIOrderMultiCancel",
                                        .traits = DUDCommand::Order | DUDCommand::ManyRows | DUDCommand::ManyAccounts,
                                        .fields = &kMultiCancelFields,
                                        .finishRow = FinishMultiCancel,
                                        .sendRow = SendMultiCancel};
constexpr DUDCommand efIQuery{.name = "efIQuery",
                              .traits = DUDCommand::ManyAccounts | DUDCommand::LogsReply,
                              .fields = &kListFields,
                              .finishRow = FinishListed,
                              .details = &kChildFields,
                              .finishDetail = FinishChild,
                              .order = RowOrder::Descending,
                              .sortKey = CreateSecond};

constexpr DUDCommandEntry kEntries[] = {
    {4, 32, &efIOrderSet},
    {4, 33, &efIQuery},
    {4, 34, &efIQuery},
    {4, 38, &eIExecute},
    {4, 39, &eIOrderCancel},
    {4, 40, &eIOrderMultiCancel},
};
} // namespace

CommandEntries GetFuturesIntervalCommands() { return kEntries; }
