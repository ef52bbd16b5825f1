// The endpoints that change something: orders, changes and cancellations, alone or in rows, and subscriptions to new
// issues. Each must be what the customer signed.
#pragma once

#include "brokerage/endpoints/Question.h"

namespace brokerage
{
using Form = std::map<CString, CString>;
CString GetField(const Form& form, const CString& name);
Row GetValues(const Form& form); // p0, p1 ...

// Who signed the text, if his certificate is valid now. What was signed are its bytes as they came.
struct Signature {
    CString value; // empty: unsigned
    CString text;
    CString serial;

    std::optional<CertificateInfo> FindSigner(const CString& codePage) const;
};

// The accounts, "|", and the rows with ";" between them; in a row its values with ",", without empty ones at the end.
CString ComposeSignedText(const CString& accounts, const std::vector<Row>& rows);

bool IsOrderEndpoint(std::string_view name);
void AnswerOrders(Office& office, std::string_view endpoint, const Form& form, const CString& codePage,
                  CXmlNode result);

// In the stock queries, which list them.
Refusal Subscribe(Office& office, const Account& account, const Row& values, bool isWanted);
} // namespace brokerage
