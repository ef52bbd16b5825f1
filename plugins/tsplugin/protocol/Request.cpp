#include "protocol/Request.h"

#include "protocol/RowReader.h"
#include "protocol/Texts.h"

namespace
{
bool IncludesPassword(const DUDCommand& command, int level)
{
    return level == 1 || (level == 0 && command.Has(DUDCommand::Password));
}

void AddAccounts(DUDFormWriter& form, const DUDCommand& command, const DUDCall& call, const DUDSender& sender)
{
    const bool fits = call.accounts.size() == 1 || command.Has(DUDCommand::ManyAccounts);
    if (call.accounts.empty() || !fits) return;
    const bool withPassword = IncludesPassword(command, sender.passwordLevel);
    form.AddAccountFields(call.accounts, withPassword, sender.client, *sender.crypto, sender.serverTime);
}

void SendRow(const DUDCommand& command, DUDParamRow& row, int index, DUDCall& call)
{
    call.currentRow = index;
    if (command.sendRow) command.sendRow(row, call);
}

void AddRows(DUDFormWriter& form, const DUDCommand& command, std::vector<DUDParamRow>& rows, DUDCall& call)
{
    if (command.Has(DUDCommand::ManyRows)) {
        form.AddField("p0", std::to_string(rows.size()));
        for (std::size_t i = 0; i < rows.size(); ++i) {
            SendRow(command, rows[i], static_cast<int>(i), call);
            form.AddJoinedRow(Format("p%d", i + 1), rows[i]);
        }
    } else if (rows.size() == 1) {
        SendRow(command, rows[0], 0, call);
        form.AddRowFields(rows[0]);
    }
}

// A customer's texts must not add orders to those that he confirmed.
CString WriteOrder(const DUDParamRow& row)
{
    CString xml = "<Row aid='" + XmlEscape(At(row, 0)) + "' ";
    for (std::size_t i = 1; i < row.size(); ++i)
        xml += Format(" p%d='", i - 1) + XmlEscape(row[i]) + "'";
    return xml + " />";
}

CString WriteSignature(const DUDSignature& signature)
{
    CString xml;
    const auto add = [&](int number, const CString& text) {
        xml += Format("<CA%d>%s</CA%d>", number, XmlEscape(text), number);
    };
    add(0, signature.caType);
    add(1, signature.signature);
    add(2, signature.signedText);
    add(3, signature.serial);
    add(5, signature.signer);
    add(6, signature.pluginName);
    add(7, signature.formNumber);
    return xml;
}

const char* GetMarketName(const DUDOrderSet& set)
{
    if (set.accounts.empty()) return "";
    switch (set.accounts.front().market) {
    case DUDAccountRecord::Stock: return "S";
    case DUDAccountRecord::Futures: return "F";
    case DUDAccountRecord::HongKong: return "HK";
    }
    return "";
}

CString WriteOrderSet(const DUDCommand& command, DUDOrderSet set, DUDCall& call)
{
    if (DUDItemList* const items = call.result.GetItems()) items->blocks.emplace_back();
    const CString id = set.accounts.empty() ? CString() : set.accounts.front().blockId;
    CString xml = "<Data id='" + XmlEscape(id) + "' mk='" + GetMarketName(set) + "'>";
    call.accounts = set.accounts;
    call.context = &set.context;
    for (std::size_t i = 0; i < set.rows.size(); ++i) {
        SendRow(command, set.rows[i], static_cast<int>(i), call);
        xml += WriteOrder(set.rows[i]);
    }
    call.context = nullptr;
    return xml + WriteSignature(set.signature) + "</Data>";
}

// Our own words: whatever the server has answered, it has not refused.
bool FailToRead(DUDCall& call, std::string_view description)
{
    constexpr auto kCode = DUDResult::Refused;
    call.result.Fail(kCode, DUDResult::Side::Client, std::to_string(kCode), description);
    return false;
}

bool ReadAllRows(const DUDCommand& command, const CXmlNode& result, DUDCall& call)
{
    if (const CXmlNode data = result.SelectSingleNode("Data"))
        call.result.SetRecords(DUDRowReader(command, call).ReadRecords(data));
    return true;
}
} // namespace

void BuildRequestBody(DUDRequest& request, DUDCall& call, std::vector<DUDParamRow> rows, const DUDSender& sender)
{
    const DUDCommand& command = *request.command;
    DUDFormWriter form(sender.codePage);
    if (command.writeForm) {
        command.writeForm(form, call, rows);
    } else {
        AddAccounts(form, command, call, sender);
        if (command.Has(DUDCommand::Signed) && !call.signature.signature.empty())
            form.AddSignatureFields(call.signature);
        AddRows(form, command, rows, call);
    }
    request.body = form.GetBody();
    request.logText = form.GetLogText();
}

void BuildCASign(DUDRequest& request, DUDCall& call, std::vector<DUDParamRow> rows,
                 const std::map<CString, DUDOrderSet>& orderSets, bool isNamed, const DUDSender& sender)
{
    const DUDCommand& command = *request.command;
    DUDFormWriter form(sender.codePage);
    AddAccounts(form, command, call, sender);
    if (isNamed) {
        if (rows.size() == 1) {
            SendRow(command, rows[0], 0, call);
            form.AddRowFields(rows[0]);
        }
    } else {
        const auto accounts = call.accounts;
        CString xml = "<Result>";
        for (std::size_t i = 0; i < orderSets.size(); ++i) {
            const auto set = orderSets.find(std::to_string(i));
            if (set != orderSets.end()) xml += WriteOrderSet(command, set->second, call);
        }
        xml += "</Result>";
        call.accounts = accounts;
        form.AddField("p0", xml);
    }
    request.body = form.GetBody();
    request.logText = MaskSignatures(form.GetLogText());
}

bool ParseReply(const DUDRequest& request, DUDCall& call)
{
    const CXmlNode result = ParseXml(request.reply);
    if (!result) return FailToRead(call, texts::kBadFormat);
    // A page of whoever stands between us and the server is no answer.
    if (result.GetName() != "Result") return FailToRead(call, texts::kUnexpectedFormat);

    if (const CXmlNode error = result.SelectSingleNode("Error")) {
        const auto code = error.GetAttribute("Code"), message = error.GetAttribute("Msg");
        if (!code.empty() || !message.empty()) {
            call.result.Fail(DUDResult::Refused, DUDResult::Side::Server, code, message);
            return false;
        }
    }
    call.result.SetServerTime(result.GetAttribute("ServerTime"));
    const auto parse = request.command->parse ? request.command->parse : &ReadAllRows;
    return parse(*request.command, result, call) || FailToRead(call, texts::kUnexpectedFormat);
}
