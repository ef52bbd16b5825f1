#include "protocol/FormWriter.h"

#include "core/Cipher.h"
#include "core/CodePage.h"
#include "core/UrlText.h"

std::map<CString, CString> ReadForm(std::string_view body, std::string_view codePage)
{
    std::map<CString, CString> form;
    for (const CString& field : Split(body, "&")) {
        const auto equals = std::min(field.find('='), field.size());
        form[field.substr(0, equals)] =
            FromCodePage(UrlDecode(std::string_view(field).substr(std::min(equals + 1, field.size()))), codePage);
    }
    return form;
}

CString MaskSignatures(CString xml)
{
    for (std::size_t open = xml.find("<CA"); open != CString::npos; open = xml.find("<CA", open + 1)) {
        const auto from = xml.find('>', open);
        const auto to = from == CString::npos ? from : xml.find('<', from);
        if (to == CString::npos) break;
        if (to > from + 1) xml.replace(from + 1, to - from - 1, "*");
    }
    return xml;
}

void DUDFormWriter::AddField(std::string_view name, std::string_view value, Show show)
{
    const CString start = CString(body_.empty() ? "" : "&") + CString(name) + '=';
    body_ += start + UrlEncode(ToCodePage(value, codePage_));
    log_ += start;
    log_ += show == Show::Star && !value.empty() ? "*" : value;
}

void DUDFormWriter::AddPlain(std::string_view name, std::string_view value)
{
    const CString field = CString(body_.empty() ? "" : "&") + CString(name) + '=' + CString(value);
    body_ += field;
    log_ += field;
}

void DUDFormWriter::AddRowFields(const DUDParamRow& row)
{
    for (std::size_t i = 0; i < row.size(); ++i)
        AddField(Format("p%d", i), row[i]);
}

// A mark within a customer's text would move the values behind it, and make another order of his.
void DUDFormWriter::AddJoinedRow(std::string_view name, const DUDParamRow& row)
{
    DUDParamRow values = row;
    for (CString& value : values)
        value = Replace(value, "|", " ");
    AddField(name, Join(values, "|"));
}

void DUDFormWriter::AddAccountFields(const std::vector<DUDAccountRecord>& accounts, bool withPassword,
                                     const DUDClientInfo& client, const DUDCrypto& crypto, CTime now)
{
    std::vector<CString> ids;
    for (const DUDAccountRecord& account : accounts)
        ids.push_back(account.accountId);
    const DUDAccountRecord& account = accounts.back();
    const CString stamp = now.Format("%Y%m%d%H%M%S");
    const CString password = ToCodePage(account.password, codePage_);

    AddField("u0", Join(ids, ","));
    AddField("u1", account.branch);
    if (withPassword) AddField("u4", crypto.ProtectField(password, {}), Show::Star);
    AddField("u5", Join(client.list1, ","));
    AddField("u6", account.channel.empty() ? "5" : account.channel);
    AddField("u7", client.tag.empty() ? "0" : client.tag);
    AddField("u8", Join(client.list2, ","));
    AddField("u9", client.text);
    AddField("s0", crypto.ProtectField(ToCodePage(account.userId, codePage_), stamp), Show::Star);
    AddField("s1", ToBase64(Sha1(password + stamp)), Show::Star);
    AddField("s2", stamp);
}

void DUDFormWriter::AddSignatureFields(const DUDSignature& signature)
{
    AddField("ca0", signature.caType, Show::Star);
    AddField("ca1", signature.signature, Show::Star);
    AddField("ca2", signature.signedText, Show::Star);
    AddField("ca3", signature.serial, Show::Star);
    AddField("ca5", signature.signer, Show::Star);
    AddField("ca6", signature.pluginName, Show::Star);
    AddField("ca7", signature.formNumber, Show::Star);
}
