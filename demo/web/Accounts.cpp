// All reports of an account, for those who watch it.
#include "web/Routes.h"

namespace house
{
namespace
{
WebReply ShowReports(const Visit& visit, Venue venue, const char* market)
{
    // The account goes through ToInt, so nothing of the query's own text gets into the page; 123
    // becomes "0000123".
    const CString title = Format("%07d %s回报", ToInt(visit.Get("a")), market);
    // Without a brokerage the rows stay empty and end in the same page as an account that has no
    // reports.
    const auto rows = visit.accounts ? visit.accounts->ListWatchedReports(venue, ToInt(visit.Get("a")))
                                     : std::vector<IAccountReports::Row>();
    if (rows.empty()) return MakePage(title, "<h3>" + title + "</h3><p>今日没有回报，或未验证此帐号。");
    CString body = "<h3>" + title + "</h3><table><tr><th>时间<th>委托书号<th>异动<th>商品<th>买卖<th>价格<th>数量";
    // Join sets the tag only between fields, so the first one gets its own here.
    for (const IAccountReports::Row& row : rows)
        body += "<tr><td>" + Join(row, "<td>");
    return MakePage(title, body + "</table>");
}

constexpr Route kRoutes[] = {
    {"/accounts/stocks", [](const Visit& visit) { return ShowReports(visit, Venue::Taiwan, "证券"); }},
    {"/accounts/contracts", [](const Visit& visit) { return ShowReports(visit, Venue::Futures, "期权"); }},
};
} // namespace

Routes GetAccountRoutes() { return kRoutes; }
} // namespace house
