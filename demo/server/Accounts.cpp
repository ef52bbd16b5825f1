// All reports of an account, for those who watch it.
#include "exchange/Companies.h"
#include "server/Routes.h"

namespace house
{
namespace
{
// Serves both routes, which differ in venue and in the market's name in the title. The account
// number is padded to seven digits, so 123 shows as 0000123.
WebReply ShowReports(const Visit& visit, Venue venue, const char* market)
{
    const CString title = Format("%07d %s回报", ToInt(visit.Get("a")), market);
    Sheet sheet{title, {"时间", "委托书号", "异动", "商品", "买卖", "价格", "数量"}, {}, 5};
    // Without accounts the rows stay empty, so that case ends in the same message as a day without
    // reports.
    if (visit.accounts) sheet.rows = visit.accounts->ListWatchedReports(venue, ToInt(visit.Get("a")));
    if (sheet.rows.empty()) return MakePage(title, "<h3>" + title + "</h3><p>今日没有回报，或未验证此帐号。");
    return MakePage(title, sheet.ToHtml());
}

constexpr Route kRoutes[] = {
    {"/accounts/stocks", [](const Visit& visit) { return ShowReports(visit, Venue::Taiwan, "证券"); }},
    {"/accounts/contracts", [](const Visit& visit) { return ShowReports(visit, Venue::Futures, "期权"); }},
};
} // namespace

Routes GetAccountRoutes() { return kRoutes; }
} // namespace house
