// What web pages, configurations and servers ask about the program and about the customer who is logged in.
#pragma once

#include "core/Http.h"

#include <optional>

// By exact names such as "APPID" and "EXCHAUTH"; any other has an empty text.
CString GetAppValue(const CString& key);
CString GetUserInfoValue(const CString& key);

// Who asks, for a page of the configured HTML server. None for any other host, and without a login.
std::optional<HttpHeaders> GetWebRequestHeaders(const CString& address);
