// A command is data: an endpoint of the trading server, how its request goes out, and how its reply becomes records.
// What no table can say stands in small functions beside it.
#pragma once

#include "LmProxy2/border/TradePlugin.h"
#include "core/Xml.h"
#include "protocol/Result.h"
#include "protocol/Tables.h"

#include <memory_resource>

class DUDFormWriter;

// One call of the plug-in's owner, as its commands see it.
class DUDCall
{
public:
    DUDCall(std::vector<DUDAccountRecord> customers, ILmLotSize* lots, DUDItemList* items)
        : accounts(std::move(customers)), result(items), lots_(lots)
    {
    }

    std::vector<DUDAccountRecord> accounts;
    DUDSignature signature;
    const std::vector<DUDParamRow>* context = nullptr; // what else is known of each row
    int currentRow = -1;
    DUDResult result;
    bool keepsServerOrder = false; // the customer wants the rows as they come

    CString GetAccountId() const { return accounts.empty() ? CString() : accounts.front().accountId; }
    const DUDParamRow* GetAuxRow() const; // of the current row; may be null
    CString LotsToShares(const CString& stockId, const CString& lots) const;

    // A new record at the end of the caller's list, or of its last block when he sends order sets. Null when he gave
    // no list.
    template <class Record>
    Record* AddRecord()
    {
        TradeRecordList* const records = GetRecords();
        if (!records) return nullptr;
        records->push_back(std::make_unique<Record>());
        return static_cast<Record*>(records->back().get());
    }
    // The record that was made for the row when it was sent. Null when there is none.
    template <class Record>
    Record* GetRecord(int index)
    {
        TradeRecordList* const records = GetRecords();
        if (!records || index < 0 || index >= static_cast<int>(records->size())) return nullptr;
        return dynamic_cast<Record*>((*records)[static_cast<std::size_t>(index)].get());
    }

private:
    TradeRecordList* GetRecords();

    ILmLotSize* lots_;
};

// One row of a reply. Fields become columns of the result; hidden columns are for the command alone.
class DUDRow
{
public:
    int index = 0;
    int section = 0; // the number that the command gave to the rows' Data element
    CTradeRecord* record = nullptr;

    // What these give is good until the next row begins.
    std::string_view F(int field) const { return values_.at(Place('F', field).slot); }
    std::string_view H(int column) const { return values_.at(Place('H', column).slot); }
    void Set(int field, std::string_view value);
    std::vector<CString> GetFields() const; // from 0 to the highest that was set

private:
    friend class DUDRowReader;
    friend void Fill(CTradeRecord& record, const MemberTable& members, const DUDRow& row);

    void Begin(int newIndex, const FieldTable& table, std::span<const char* const> values); // one for each entry
    void Write(CString& xml) const;

    // They point into the reply, or to what a hook has set; one that was not set points nowhere.
    std::array<std::string_view, 2 * Place::kNumbers> values_;
    int fieldCount_ = 0;
    std::array<char, 1024> usualRoom_;
    std::pmr::monotonic_buffer_resource setTexts_{usualRoom_.data(), usualRoom_.size()};
};

// Copies values as the table says.
void Fill(CTradeRecord& record, const MemberTable& members, const DUDRow& row);
void Fill(CTradeRecord& record, const MemberTable& members, const DUDParamRow& row);
// The value at a position, empty where the row ends before it.
CString At(const DUDParamRow& row, int position);
// Changes the value at a position, and nothing where the row ends before it.
void Change(DUDParamRow& row, int position, CString (*convert)(std::string_view));

// What rows are sorted by, read once for each.
struct SortKey {
    std::int64_t number = 0;
    std::string_view text; // in the reply
    friend auto operator<=>(const SortKey&, const SortKey&) = default;
};
enum class RowOrder { AsReceived, Ascending, Descending };

struct DUDCommand {
    enum Trait : unsigned {
        TradeServer = 0x01,  // goes to the server for orders, with its time-outs
        Signed = 0x02,       // carries the customer's signature
        Password = 0x04,     // at password levels 0 and 1; all others at level 1 only
        ManyAccounts = 0x08, // one request for several
        ManyRows = 0x10,     // one request for several rows
        LogsReply = 0x20,    // with the query contents
        Order = TradeServer | Signed | Password,
    };
    using RowHook = bool (*)(DUDRow& row, DUDCall& call); // false drops the row

    std::string_view name;    // the endpoint without ".aspx"
    std::string_view apiName; // what another sender calls it, where that differs
    unsigned traits = 0;
    const FieldTable* fields = nullptr;
    RowHook finishRow = nullptr;
    const FieldTable* details = nullptr;
    bool (*finishDetail)(DUDRow& detail, DUDRow& row, DUDCall& call) = nullptr;
    RowOrder order = RowOrder::AsReceived;
    SortKey (*sortKey)(const CXmlAttributeReader& row) = nullptr;

    // Converts a row on its way out, and notes in a record what the caller wants to know of it.
    void (*sendRow)(DUDParamRow& row, DUDCall& call) = nullptr;
    // Replaces the usual form.
    void (*writeForm)(DUDFormWriter& form, const DUDCall& call, const std::vector<DUDParamRow>& rows) = nullptr;
    // Replaces the usual reading, which makes records of all rows. False when the reply does not have the right form.
    bool (*parse)(const DUDCommand& command, const CXmlNode& result, DUDCall& call) = nullptr;

    bool Has(Trait trait) const { return (traits & trait) == trait; }
};

// Which commands answer a group and its sub-command, in the order in which they are sent.
struct DUDCommandEntry {
    int group = 0;
    int subCommand = 0;
    const DUDCommand* command = nullptr;
};
