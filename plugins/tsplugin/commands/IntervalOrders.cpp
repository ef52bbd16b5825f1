// Orders for Taiwan stocks that the server keeps until their conditions are met.
#include "commands/Commands.h"

#include "commands/Shared.h"
#include "protocol/Converters.h"

namespace
{
using Record = CIOrderRecord;

constexpr FieldTable kSetFields{
    "IOID F1  Date F2  Mode H0  IsPreOrder H1  UpdateTime H2  Type H3  CreateTime H4  TT H5  OT H6  Closed H7  "
    "BS H8  StockID H9  Qoriginal H10  Price H11  PriceType H12  Qcurrent H13  Qnext H14  Qmatched H15  "
    "ConfirmTime H16  Code H17  CodeMsg H18  CanCancel H19  CanExecute H20  Source H21  PayType H22  AvgPrice H23  "
    "State H24  StateMsg H25  PromoteBroker H26  CanSuspend H27  TTime H28  ReachType H29  ComparePrice H30  "
    "CompareQty H31  TQty H32  TSec H33  Exch H34"};
constexpr FieldTable kFields{"IOID F1  Date F2  Mode H0"};
constexpr FieldTable kMultiCancelFields{"ErrCode F1  ErrMsg F2  IOID F4  Date F5  Mode H0"};
constexpr FieldTable kStatusFields{"ErrCode F1  ErrMsg F2"};

constexpr MemberTable kSetValues{"6..7 P0  8 P2  9 P5  10 P4  11 P3  42..48 P12"};
constexpr MemberTable kExecuteValues{"5 P1  15 P3"};
constexpr MemberTable kCancelValues{"5 P0  15 P2"};

void SendSet(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) {
        const auto kind = ToInt64(At(row, 2));
        const CString quantity = At(row, 6);
        record->Set(Record::Account, call.GetAccountId());
        Fill(*record, kSetValues, row);
        record->Set(Record::Ordered, kind == 0 || kind == 2 ? call.LotsToShares(At(row, 5), quantity) : quantity);
        if (kind == 5) record->Set(Record::PayType, At(row, 11));
    }
    Change(row, 4, CodeToSide);
}

void SendExecute(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) {
        record->Set(Record::Account, call.GetAccountId());
        Fill(*record, kExecuteValues, row);
    }
    Change(row, 2, KindToSF);
}

void SendMultiCancel(DUDParamRow& row, DUDCall& call)
{
    if (Record* const record = call.AddRecord<Record>()) Fill(*record, kCancelValues, row);
    Change(row, 1, KindToSF);
}

bool FinishMultiCancel(DUDRow& row, DUDCall& call)
{
    SetRowStatus(row, call.GetRecord<Record>(row.index));
    row.Set(3, GetMode(row));
    return true;
}

bool FinishStatus(DUDRow& row, DUDCall&)
{
    row.Set(0, GetRowStatus(row));
    return true;
}

constexpr DUDCommand eIOrderSet{.name = "eIOrderSet",
                                .traits = DUDCommand::Order,
                                .fields = &kSetFields,
                                .finishRow = FinishInterval<Record>,
                                .sendRow = SendSet};
constexpr DUDCommand eIExecute{.name = "eIExecute",
                               .traits = DUDCommand::Order,
                               .fields = &kFields,
                               .finishRow = FinishInterval<Record>,
                               .sendRow = SendExecute};
constexpr DUDCommand eIOrderCancel{.name = "eIOrderCancel",
                                   .traits = DUDCommand::Order,
                                   .fields = &kFields,
                                   .finishRow = FinishInterval<Record>,
                                   .sendRow = SendIntervalCancel};
constexpr DUDCommand eIOrderMultiCancel{.name = "eIOrderMultiCancel",
                                        .traits = DUDCommand::Order | DUDCommand::ManyRows | DUDCommand::ManyAccounts,
                                        .fields = &kMultiCancelFields,
                                        .finishRow = FinishMultiCancel,
                                        .sendRow = SendMultiCancel};
constexpr DUDCommand eIavg{.name = "eIavg", .fields = &kStatusFields, .finishRow = FinishStatus};

constexpr DUDCommandEntry kEntries[] = {
    {2, 27, &eIavg},
    {2, 28, &eIOrderSet},
    {2, 31, &eIExecute},
    {2, 32, &eIOrderCancel},
    {2, 35, &eIOrderMultiCancel},
};
} // namespace

CommandEntries GetIntervalOrderCommands() { return kEntries; }
