// Turns the rows of a reply into records, as a command's tables say.
#pragma once

#include "protocol/Command.h"

#include <functional>

using RowKey = std::pair<SortKey, std::size_t>; // with the number under which its row came

class DUDRowReader
{
public:
    DUDRowReader(const DUDCommand& command, DUDCall& call);

    // The rows of one Data element as <Records>; empty when it has none. The section goes to the hooks.
    CString ReadRecords(const CXmlNode& data, int section = 0);
    // A single row as <Summary>; empty when there is another number of rows.
    CString ReadSummary(const CXmlNode& data);
    // The rows one by one, with their details, for a command that writes no records.
    void ReadRows(const CXmlNode& data, int section, const std::function<void(const DUDRow& row)>& take);

private:
    void SelectRows(const CXmlNode& data);
    std::span<const char*> GetValues(std::size_t number);
    void Prefetch(std::size_t index);
    bool ReadRow(std::size_t index);
    CString ReadDetails();

    const DUDCommand& command_;
    DUDCall& call_;
    const FieldTable& fields_;
    CXmlAttributeReader rowAttributes_;
    CXmlAttributeReader detailAttributes_;
    std::vector<CXmlNode> elements_;  // the rows, as they came
    std::vector<const char*> values_; // of their fields, row after row
    std::vector<RowKey> rows_;        // in the command's order
    DUDRow row_;
    DUDRow detail_;
};

// Sorts as the server's other clients do, who show equal rows in the order that this quicksort leaves.
void SortRows(std::vector<RowKey>& rows, RowOrder order);

// For DUDCommand::parse: the reply is a page, which may be no XML itself.
bool ReadPage(const DUDCommand& command, const CXmlNode& result, DUDCall& call);
// Hands the reply's Data element on as it is. False when there is none.
bool ReadData(const DUDCommand& command, const CXmlNode& result, DUDCall& call);
