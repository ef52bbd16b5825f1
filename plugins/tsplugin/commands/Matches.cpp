// What was filled of Taiwan stock orders: today, by order, in the past, and what it brought.
#include "commands/Commands.h"

#include "commands/Shared.h"
#include "protocol/Converters.h"

namespace
{
constexpr FieldTable kMatchFields{
    "TDate F0  TT F1  StockID F2  OT F4  Price F5  Qmatched F6  OrderNo F8  Fee F11  Tax F12  AID F13  OID F14  "
    "OMID F15  StockName F16  Source F17  CID F18  ORDCOND F19  DAYTRD F20  BS H0  MatchTime H1"};
constexpr FieldTable kSumFields{
    "OMID F0  OID F1  OrderNo F2  AID F3  TT F6  OT F7  StockID F9  StockName F10  Price F11  Qty F12  "
    "MatchPrice F13  Qmatched F14  TDate F15  MatchTime F16  CID F17  Source F18  Amt F19  DAYTRD F20  "
    "CreateTime H0  BS H1"};
constexpr FieldTable kHistoryFields{
    "TDate F0  TT F1  StockID F2  OT F4  Price F5  Qmatched F6  Source F9  CID F10  OMID F11  OID F12  OrderNo F13  "
    "AID F14  BS H0  MatchTime H1"};
constexpr FieldTable kGainFields{
    "TDate F0  AID F1  StockID F2  StockName F3  OrderNo F4  TT F5  OT F6  Qty F8  Price F9  Fee F10  Tax F11  "
    "Bcost F12  Scost F13  Benefit F14  Custname F15  BS H0"};

constexpr MemberTable kMatchMembers{
    "1 F13  5 F0  6 F1  7 F2  8 F16  9 F3  10 F4  11..17 F5  18 F12  19 F14  20 F15  21 F17  22 F18  24 F19  25 F21  "
    "27 F20"};

bool FinishMatch(DUDRow& row, DUDCall& call)
{
    const std::string_view time = row.H(1);
    const bool hasMilliseconds = time.size() == 9;
    row.Set(3, SideToCode(row.H(0)));
    row.Set(7, Product(row.F(5), row.F(6)));
    row.Set(9, row.F(0));
    row.Set(10, hasMilliseconds ? time.substr(0, 6) : time);
    row.Set(21, hasMilliseconds ? time.substr(6) : "");

    if (CMatchRecord* const record = call.AddRecord<CMatchRecord>()) {
        Fill(*record, kMatchMembers, row);
        ApplyBoardRule(*record, CMatchRecord::DayTrade, CMatchRecord::OrderCondition);
    }
    return true;
}

bool FinishSum(DUDRow& row, DUDCall&)
{
    SetSecond(row, row.H(0), 4);
    row.Set(8, SideToCode(row.H(1)));
    return true;
}

bool FinishHistory(DUDRow& row, DUDCall&)
{
    row.Set(3, SideToCode(row.H(0)));
    row.Set(7, Product(row.F(5), row.F(6)));
    row.Set(8, row.H(1).substr(0, 6));
    return true;
}

bool FinishGain(DUDRow& row, DUDCall&)
{
    row.Set(7, SideToCode(row.H(0)));
    return true;
}

constexpr unsigned kToday = DUDCommand::ManyAccounts | DUDCommand::LogsReply;

constexpr DUDCommand eMatch{.name = "eMatch",
                            .traits = kToday,
                            .fields = &kMatchFields,
                            .finishRow = FinishMatch,
                            .order = RowOrder::Descending,
                            .sortKey = MatchMoment};
constexpr DUDCommand eMatchOrderNo{.name = "eMatchOrderNo",
                                   .traits = kToday,
                                   .fields = &kMatchFields,
                                   .finishRow = FinishMatch,
                                   .order = RowOrder::Descending,
                                   .sortKey = MatchMoment};
constexpr DUDCommand eMatchSum{.name = "eMatchSum",
                               .traits = kToday,
                               .fields = &kSumFields,
                               .finishRow = FinishSum,
                               .order = RowOrder::Descending,
                               .sortKey = CreateSecond};
constexpr DUDCommand eHisMatch{.name = "eHisMatch",
                               .fields = &kHistoryFields,
                               .finishRow = FinishHistory,
                               .order = RowOrder::Descending,
                               .sortKey = MatchMoment};
constexpr DUDCommand eGains{.name = "eGains", .fields = &kGainFields, .finishRow = FinishGain};

constexpr DUDCommandEntry kEntries[] = {
    {2, 4, &eMatch},
    {2, 9, &eHisMatch},
    {2, 23, &eMatch},
    {2, 26, &eGains},
    {2, 42, &eHisMatch},
    {2, 53, &eMatchSum},
    {2, 62, &eMatchOrderNo},
};
} // namespace

CommandEntries GetMatchCommands() { return kEntries; }
