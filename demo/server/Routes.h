// The pages of the house's server. A subject is a file with its list of routes, named here and in WebServer.cpp.
#pragma once

#include "core/HttpServer.h"
#include "exchange/AccountReports.h"
#include "exchange/Model.h"

#include <span>

namespace house
{
// Answered on the server's thread.
struct Visit {
    const WebRequest& request;
    const Model& model;
    IAccountReports* accounts = nullptr; // null: there is no brokerage

    CString
    Get(std::string_view name) const; // of the query, decoded. It comes from outside: never write it into a page
    int FindSymbol() const;           // the place of "b" in the listing, or -1
};

struct Route {
    std::string_view path;
    WebReply (*answer)(const Visit&);
};
using Routes = std::span<const Route>;

Routes GetProgramRoutes();
Routes GetCompanyRoutes();
Routes GetQuoteRoutes();
Routes GetStrategyRoutes();
Routes GetAccountRoutes();
Routes GetDownloadRoutes();
Routes GetContractRoutes();
Routes GetBillRoutes();
Routes GetHelpRoutes();

// It wears the program's colors and font, and hands typed symbols to it. Within the body, an element with
// data-symbol opens that symbol's page, and each one inside it with data-field shows that living field.
WebReply MakePage(const CString& title, const CString& body);
WebReply MakeUnknownSymbolPage();
} // namespace house
