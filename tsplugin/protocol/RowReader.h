// Turns the rows of a reply into records, as a command's tables say.
#pragma once

#include "protocol/Command.h"

#include <functional>

// Reads the attributes of rows into the places of one table.
class AttributeReader
{
public:
    void Read(const CXmlNode& element, const FieldTable& table, DUDRow& row);

private:
    std::string_view Find(std::string_view name, std::size_t number);

    using Attribute = std::pair<const char*, const char*>;
    std::vector<Attribute> attributes_;
    std::vector<std::size_t> places_; // where the last row had the table's entries
};

class DUDRowReader
{
public:
    DUDRowReader(const DUDCommand& command, DUDCall& call) : command_(command), call_(call) {}

    // The rows of one Data element as <Records>; empty when it has none. The section goes to the hooks.
    CString ReadRecords(const CXmlNode& data, int section = 0);
    // A single row as <Summary>; empty when there is another number of rows.
    CString ReadSummary(const CXmlNode& data);
    // The rows one by one, with their details, for a command that writes no records.
    void ReadRows(const CXmlNode& data, int section, const std::function<void(const DUDRow& row)>& take);

private:
    std::vector<CXmlNode> SelectRows(const CXmlNode& data) const; // in the command's order
    bool ReadRow(const CXmlNode& element, int index);
    CString ReadDetails(const CXmlNode& element);

    const DUDCommand& command_;
    DUDCall& call_;
    DUDRow row_;
    DUDRow detail_;
    AttributeReader rowAttributes_;
    AttributeReader detailAttributes_;
};

// Sorts as the server's other clients do, who show equal rows in the order that this quicksort leaves.
void SortRows(std::vector<std::pair<SortKey, CXmlNode>>& rows, RowOrder order);

// For DUDCommand::parse: the reply is a page, which may be no XML itself.
bool ReadPage(const DUDCommand& command, const CXmlNode& result, DUDCall& call);
// Hands the reply's Data element on as it is. False when there is none.
bool ReadData(const DUDCommand& command, const CXmlNode& result, DUDCall& call);
