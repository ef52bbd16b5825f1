// What the commands of several subjects do alike.
#pragma once

#include "protocol/Command.h"

// Sort keys: when a row was filled, and when it was created, to the second or the millisecond. Of one moment the
// numbers of fills and orders tell the newest.
SortKey MatchMoment(const CXmlAttributeReader& row);
SortKey CreateSecond(const CXmlAttributeReader& row);
SortKey CreateMoment(const CXmlAttributeReader& row);
// By the stock's id.
SortKey StockOrder(const CXmlAttributeReader& row);
// Futures before options, each by the contract's id.
SortKey ContractOrder(const CXmlAttributeReader& row);

// Day and time of a stamp into this field and the next. Another form leaves both unset.
void SetSecond(DUDRow& row, std::string_view stamp, int field);
// The same, but empty then.
void SetSecondOrEmpty(DUDRow& row, std::string_view stamp, int field);
// The same into this member of a record and the next.
void SetSecond(CTradeRecord& record, std::string_view stamp, int date);
// A stamp that may have milliseconds; these have a member of their own, where there is one.
void SetMoment(CTradeRecord& record, std::string_view stamp, int date, int milliseconds = 0);

// Of one row among several: "8200" when fields 1 and 2 tell an error.
std::string_view GetRowStatus(const DUDRow& row);
// Notes it. False when the server refused the row: then only its error counts.
template <class Record>
bool SetRowStatus(DUDRow& row, Record* record)
{
    row.Set(0, GetRowStatus(row));
    if (record) {
        record->Set(Record::ErrorCode, row.F(1));
        record->Set(Record::ErrorText, row.F(2));
    }
    return row.F(0) == "0";
}
// Of an answer that has it in hidden column 0: "0" when the server names none.
std::string_view GetMode(const DUDRow& row);

// Interval orders of stocks and futures are cancelled and answered alike.
void SendIntervalCancel(DUDParamRow& row, DUDCall& call);
template <class Record>
bool FinishInterval(DUDRow& row, DUDCall& call)
{
    row.Set(0, GetMode(row));
    if (Record* const record = call.GetRecord<Record>(row.index)) {
        record->Set(Record::Mode, row.F(0));
        record->Set(Record::IntervalId, row.F(1));
        record->Set(Record::Date, row.F(2));
    }
    return true;
}

// A day trade's board code tells more than the order condition.
void ApplyBoardRule(CTradeRecord& record, int boardMember, int conditionMember);

// A holding of a Taiwan stock as the server tells it now; the fields 0 to 65 are the columns of its query.
extern const FieldTable kStockPositionFields;
void FillStockPosition(CStockPositionRecord& record, const DUDRow& row);

// Orders for several accounts are answered in blocks, whose rows are much like those of each market's own commands.
extern const DUDCommand kStockOrderBlock;
extern const DUDCommand kStockChangeBlock;
extern const DUDCommand kStockCancelBlock;
extern const DUDCommand efMultiOrder;
extern const DUDCommand efMultiCancelOrder;
