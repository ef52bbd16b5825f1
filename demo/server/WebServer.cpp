/*
 * Answers a web request by walking the subjects' route lists until a path equals the request's.
 * GetHost starts the server, whose handler takes the model from the market anew for each request.
 */
#include "server/WebServer.h"

#include "core/UrlText.h"
#include "exchange/Market.h"
#include "server/Routes.h"

namespace house
{
namespace
{
constexpr Routes (*kSubjects[])() = {
    GetProgramRoutes,
    GetCompanyRoutes,
    GetQuoteRoutes,
    GetStrategyRoutes,
    GetAccountRoutes,
    GetDownloadRoutes,
    GetContractRoutes,
    GetBillRoutes,
    GetHelpRoutes,
};

WebReply Answer(const WebRequest& request, const Model& model, IAccountReports* accounts)
{
    constexpr int kNotFound = 404;
    // Without a query, find gives npos and substr keeps the whole target.
    const CString path = request.target.substr(0, request.target.find('?'));
    for (const auto getRoutes : kSubjects) {
        for (const Route& route : getRoutes())
            if (route.path == path) return route.answer({request, model, accounts});
    }
    WebReply reply = MakePage("找不到网页", "<p>示范伺服器没有这个网页。");
    reply.status = kNotFound;
    return reply;
}
} // namespace

CString Visit::Get(std::string_view name) const
{
    const CString beginning = CString(name) + "=";
    // The added "?" makes sure that one is found, so a target without a query leaves no piece to
    // match.
    for (const CString& piece : Split(Mid(request.target, Find(request.target + "?", "?") + 1), "&"))
        if (piece.starts_with(beginning)) return UrlDecode(piece.substr(beginning.size()));
    return {};
}

int Visit::FindSymbol() const { return model.GetListing().Find(Get("b")); }

WebServer::WebServer(Market& market, std::shared_ptr<IAccountReports> accounts)
    : market_(market), accounts_(std::move(accounts))
{
}
WebServer::~WebServer() = default;

CString WebServer::GetHost()
{
    // Callers that come meanwhile wait here, so server_ is set when they read it below.
    std::call_once(started_, [this] {
        const auto answer = [this](const WebRequest& request) {
            return Answer(request, *market_.GetModel(), accounts_.get());
        };
        server_ = std::make_unique<CHttpServer>(answer, 0, CHttpServer::Security::Encrypted);
    });
    return Split(server_->GetAddress(), "/")[2];
}
} // namespace house
