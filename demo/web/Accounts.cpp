// All reports of an account, for those who watch it.
#include "web/Routes.h"

namespace house
{
namespace
{
WebReply ShowReports(const Visit& visit, Venue venue, const char* market)
{
    const CString title = Format("%07d %s回報", ToInt(visit.Get("a")), market);
    const auto rows = visit.accounts ? visit.accounts->ListWatchedReports(venue, ToInt(visit.Get("a")))
                                     : std::vector<IAccountReports::Row>();
    if (rows.empty()) return MakePage(title, "<h3>" + title + "</h3><p>今日沒有回報，或未驗證此帳號。");
    CString body = "<h3>" + title + "</h3><table><tr><th>時間<th>委託書號<th>異動<th>商品<th>買賣<th>價格<th>數量";
    for (const IAccountReports::Row& row : rows)
        body += "<tr><td>" + Join(row, "<td>");
    return MakePage(title, body + "</table>");
}

constexpr Route kRoutes[] = {
    {"/accounts/stocks", [](const Visit& visit) { return ShowReports(visit, Venue::Taiwan, "證券"); }},
    {"/accounts/contracts", [](const Visit& visit) { return ShowReports(visit, Venue::Futures, "期權"); }},
};
} // namespace

Routes GetAccountRoutes() { return kRoutes; }
} // namespace house
