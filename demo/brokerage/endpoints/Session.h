// What is answered before a customer is known: his login, a new password, and the trading days.
#pragma once

#include "brokerage/endpoints/Question.h"

namespace brokerage
{
// Each fills the reply's Data element in.
void GrantLogin(const Office& office, const CString& keyPassword, CXmlNode data);
void RefuseLogin(const Refusal& refusal, CXmlNode data);
void ListTradingDays(Time now, CXmlNode data);

Refusal ChangePassword(const CCustomer& customer, const CString& old, const CString& wanted);
Refusal RenewCertificate(const CCustomer& customer, const CString& keyPassword); // or gives him his first one

// The brokerage's web functions are pages that it serves itself.
CString WritePage(const CString& name, const CString& message = {});
inline constexpr const char* kPasswordPage = "eChangPwdTrust"; // its form has the fields "old" and "new"
CString WriteAboutPage();
inline constexpr const char* kAboutPage = "about";
CString WriteCertificatePage(const CString& message = {});
inline constexpr const char* kCertificatePage = "certificates"; // and this one "id" and "password"
} // namespace brokerage
