// Sends commands through the plug-in to a server that answers what a test wants, and shows both sides.
#pragma once

#include "LmProxy2/border/TradePlugin.h"
#include "core/Text.h"

#include <map>

struct Asked {
    DUDObject::Outcome outcome = DUDObject::Failed;
    int requests = 0;
    CString endpoint;                // of the last request
    CString body;                    // as it came
    std::map<CString, CString> form; // its fields, decoded
    CString result;                  // the result text, in UTF-8
    DUDItemList items;

    CString GetValues() const; // "p0|p1|..." as they went out
    // Each record as "value|value|..." in the order of its columns; "-" stands for a column that was not written.
    // Details follow their record, indented by a blank.
    std::vector<CString> GetRecords() const;
};

struct Question {
    int group = 0;
    int subCommand = 0;
    std::vector<DUDParamRow> rows = {{}};
    std::vector<DUDAccountRecord> accounts = {{.blockId = "1", .accountId = "9A01-0012345", .password = "secret"}};
    DUDSignature signature = {};
    std::vector<DUDParamRow> context = {};
    CString endpoint = {};                         // of a free request
    std::map<CString, DUDOrderSet> orderSets = {}; // a request for several accounts
};

// The answer is what stands in the reply's Result element: "<Data><Row .../></Data>".
Asked Ask(const Question& question, const CString& answer);

// Members of a record from the first to the last as "value|value|...".
CString Members(const CTradeRecord& record, int first, int last);

// A row and the record that is expected of it, in short. Each word is a column, in their order; "~" is a blank.
//   Price        passes through (its value is its name)
//   BS=MS>4      an attribute, and what is shown of it
//   >093015      shown without an attribute of its own
//   -            not written
//   +State=95    an attribute without a column
struct ShortRow {
    CString attributes;
    CString record;
};
ShortRow ReadShortRow(const CString& text);

// One full row of a table comes back as its columns say.
struct TableCase {
    int group;
    int subCommand;
    const char* endpoint;
    const char* columns;
};
void ExpectColumns(const TableCase& table);
