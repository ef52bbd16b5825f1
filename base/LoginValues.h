// What web pages, configurations and servers ask about the program and about the customer who is logged in.
#pragma once

#include "core/Http.h"

#include <optional>

enum class LoginValue;

// What the login has told of the customer, without blanks around it; empty: nothing.
CString GetLoginValue(LoginValue value, const CString& key = {});
CString GetCustomerName(); // by which his folders are called
CString GetUserExtra(const CString& name);

// By exact names such as "APPID" and "EXCHAUTH"; any other has an empty text.
CString GetAppValue(const CString& key);
CString GetUserInfoValue(const CString& key);

enum class Features { AsTold, Decorated }; // "Fw09;X", or "@Fw10@X@"
CString GetUserFeatures(Features form);

// Whether a page may learn who the customer is: it is one of the HTML server, or of a host that the settings name, and
// comes over an encrypted line. Links such as "http2://..." count as what they are loaded by.
bool IsTrustedAddress(const CString& address);
// Who asks. None for any other page, and without a login.
std::optional<HttpHeaders> GetWebRequestHeaders(const CString& address);
