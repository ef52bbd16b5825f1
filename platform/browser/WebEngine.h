#pragma once

#include "browser/WebPage.h"

// Set it before the first page.
WebTrust& GetWebTrust();

// Loads the engine if that is the first. Null: it is not installed, which the log tells.
std::unique_ptr<IWebPage> MakeWebPage(CWnd& window, IWebPageOwner& owner);

// After a logout: no page finds anything of that customer.
void ForgetWebSession();
