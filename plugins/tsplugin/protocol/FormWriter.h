// Writes the form that a request carries, and beside it the same form as the log may show it.
#pragma once

#include "LmProxy2/border/TradePlugin.h"
#include "protocol/Crypto.h"

#include <map>

// What the plug-in's caller says about itself in every request.
struct DUDClientInfo {
    CString tag;
    std::vector<CString> list1;
    std::vector<CString> list2;
    CString text;
};

class DUDFormWriter
{
public:
    explicit DUDFormWriter(CString codePage) : codePage_(std::move(codePage)) {}

    enum class Show { Value, Star }; // in the log

    void AddField(std::string_view name, std::string_view value, Show show = Show::Value);
    void AddPlain(std::string_view name, std::string_view value);     // without form encoding, as few endpoints want it
    void AddRowFields(const DUDParamRow& row);                        // p0, p1 ...
    void AddJoinedRow(std::string_view name, const DUDParamRow& row); // one|two
    // Several accounts are joined in the first field; everything else comes from the last.
    void AddAccountFields(const std::vector<DUDAccountRecord>& accounts, bool withPassword, const DUDClientInfo& client,
                          const DUDCrypto& crypto, CTime now);
    void AddSignatureFields(const DUDSignature& signature);

    const CString& GetBody() const { return body_; }
    const CString& GetLogText() const { return log_; }

private:
    CString codePage_;
    CString body_;
    CString log_;
};

// The fields of a form as its receiver reads them.
std::map<CString, CString> ReadForm(std::string_view body, std::string_view codePage);

// The CA elements of a request for several accounts, without what they hold.
CString MaskSignatures(CString xml);
