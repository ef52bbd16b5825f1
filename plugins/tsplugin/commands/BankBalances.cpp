// Balances with the sub-brokerage's bank. It may answer later: then its reply holds a cookie instead of data, and the
// caller asks again with it.
#include "commands/Commands.h"

#include "protocol/FormWriter.h"

namespace
{
constexpr int kAskAgain = 20;
// In the order in which a row is read; all other values are read after the buying power.
constexpr const char* kNeeded[] = {"AID", "Currency", "Balance", "BuyingPower", "ConfirmDate", "ConfirmTime"};

// By the record's columns.
constexpr const char* kColumns[] = {"AID",         "Market",      "Currency",    "T2",   "T1",    "Balance",
                                    "BuyingPower", "ConfirmDate", "ConfirmTime", "Type", "TDate", "T3",
                                    "T4",          "T5",          "T6",          "T7",   "T8",    "T9",
                                    "T10",         "Amount2",     "Amount3",     "T-1",  "T-2",   "BankAccount"};

void WriteAccount(DUDFormWriter& form, const DUDCall& call, const std::vector<DUDParamRow>&)
{
    if (!call.accounts.empty()) form.AddPlain("u0", call.GetAccountId());
}

void WriteCookie(DUDFormWriter& form, const DUDCall&, const std::vector<DUDParamRow>& rows)
{
    if (rows.size() != 1) return;
    form.AddPlain("p0", At(rows[0], 0));
    form.AddPlain("p1", At(rows[0], 1));
}

bool IsError(const CXmlNode& row)
{
    return !row.GetAttribute("ErrCode").empty() || !row.GetAttribute("ErrMsg").empty();
}

bool IsComplete(const CXmlNode& row)
{
    return std::ranges::all_of(kNeeded, [&](const char* name) { return row.FindAttribute(name).has_value(); });
}

// Reading stops at the first needed value that a row lacks, so no amount is shown without its account and currency.
bool IsReached(const CXmlNode& row, std::string_view name)
{
    const std::string_view last = std::ranges::count(kNeeded, name) != 0 ? name : "BuyingPower";
    for (const char* needed : kNeeded) {
        if (!row.FindAttribute(needed)) return false;
        if (needed == last) break;
    }
    return true;
}

// The rows as records, or the next request. True when there was data.
enum class Columns { All, WithoutMarket };
bool ReadBalances(const CXmlNode& result, DUDCall& call, Columns columns)
{
    const std::vector<CXmlNode> rows = result.SelectNodes("Data/Row");
    for (const CXmlNode& row : rows) {
        const CString cookie = IsError(row) || IsComplete(row) ? CString() : row.GetAttribute("Cookie");
        if (cookie.empty()) continue;
        call.result.SetRequest(5, kAskAgain, {"0", cookie});
        return false;
    }
    for (const CXmlNode& row : rows) {
        std::vector<CString> fields;
        for (const CString name : kColumns) {
            const bool isLeftOut = columns == Columns::WithoutMarket && (name == "Market" || name == "Type");
            fields.push_back(IsError(row) || isLeftOut || !IsReached(row, name) ? CString() : row.GetAttribute(name));
        }
        call.result.AddRecord(fields);
    }
    return true;
}

bool ParseFirst(const DUDCommand&, const CXmlNode& result, DUDCall& call)
{
    if (!ReadBalances(result, call, Columns::All)) return true;
    // The banks count only beside balances.
    const CXmlNode banks = result.SelectNodes("Data/Row").empty() ? CXmlNode() : result.SelectSingleNode("Account/Row");
    std::vector<CString> fields;
    for (const char* name : {"BrokerBankID",
                             "BrokerBankName",
                             "BrokerBankAcc",
                             "InvestBankID",
                             "InvestBankName",
                             "InvestBankAcc",
                             "BankUrl"})
        fields.push_back(banks.GetAttribute(name));
    call.result.SetSummary(fields);
    return true;
}

bool ParseNext(const DUDCommand&, const CXmlNode& result, DUDCall& call)
{
    ReadBalances(result, call, Columns::WithoutMarket);
    return true;
}

// How a caller ends his asking: quietly, or with an error.
bool ParseNothing(const DUDCommand&, const CXmlNode&, DUDCall& call)
{
    call.result.SetServerTime({});
    return true;
}

bool ParseTimeOut(const DUDCommand&, const CXmlNode&, DUDCall& call)
{
    call.result.SetServerTime({});
    call.result.Fail(DUDResult::Refused, DUDResult::Side::Server, {}, "Time Out");
    return true;
}

constexpr DUDCommand eHKBankBalance{.name = "eHKBankBalance", .writeForm = WriteAccount, .parse = ParseFirst};
constexpr DUDCommand eHKBankBalance2{.name = "eHKBankBalance2", .writeForm = WriteCookie, .parse = ParseNext};
constexpr DUDCommand eHKBankBalanceEnd{.name = "eHKBankBalance2", .writeForm = WriteCookie, .parse = ParseNothing};
constexpr DUDCommand eHKBankBalanceLate{.name = "eHKBankBalance2", .writeForm = WriteCookie, .parse = ParseTimeOut};

constexpr DUDCommandEntry kEntries[] = {
    {5, 19, &eHKBankBalance},
    {5, kAskAgain, &eHKBankBalance2},
    {5, 21, &eHKBankBalanceEnd},
    {5, 22, &eHKBankBalanceLate},
};
} // namespace

CommandEntries GetBankBalanceCommands() { return kEntries; }
