// Tables whose quotes live, through the program that shows them.
#include "exchange/Companies.h"
#include "server/Routes.h"

namespace house
{
namespace
{
// The largest companies among those that are wanted.
WebReply ShowLargest(const Model& model, const CString& title, const auto& isWanted)
{
    constexpr std::size_t kMost = 30;
    const Listing& listing = model.GetListing();
    std::vector<std::pair<double, const Security*>> companies; // by their worth
    for (int place = 0; place < std::ssize(listing.All()); ++place) {
        const Security& company = listing[place];
        // Worth is shares times the close of the day before today, so the order does not change
        // while today's prices move. The 1.0 makes the product a double, which large companies
        // would need.
        if (IsCompany(company) && isWanted(company))
            companies.emplace_back(1.0 * company.shares * model.GetClose(place, GetToday(company) - 1), &company);
    }
    // Companies of equal worth keep the order of the listing.
    std::ranges::stable_sort(companies, std::greater(), &std::pair<double, const Security*>::first);
    // Without the min, a sector of 12 companies would be filled up to 30 with null pointers, which
    // the loop below reads.
    companies.resize(std::min(companies.size(), kMost));

    CString body =
        "<h3>" + title + "</h3><table><tr><th>名称<th class=tl>代码<th>成交<th>涨跌<th>涨跌幅<th>总量<th>时间";
    for (const auto& [worth, company] : companies) {
        // The cells stay empty here and are filled by the script of MakePage. Their order has to
        // match the headings above.
        body += Format(
            "<tr data-symbol='%s'><td>%s<td class=tl>%s<td data-field=48 data-moves><td data-field=78 data-moves>"
            "<td data-field=79 data-moves><td data-field=52><td data-field=47>",
            company->id,
            company->name,
            company->Code());
    }
    return MakePage(title, body + "</table>");
}

WebReply ShowLeaders(const Visit& visit)
{
    const Listing& listing = visit.model.GetListing();
    // The exchange of the first security in the listing decides whose leaders are shown.
    return ShowLargest(
        visit.model, "权值股", [&](const Security& each) { return each.exchange == listing[0].exchange; });
}

WebReply ShowIndustry(const Visit& visit)
{
    const int place = visit.FindSymbol();
    if (place < 0) return MakeUnknownSymbolPage();
    const Security& own = visit.model.GetListing()[place];
    // The company asked for meets both conditions itself, so it can appear among its peers.
    return ShowLargest(visit.model, own.name + " 同业比较", [&own](const Security& each) {
        return each.exchange == own.exchange && each.sector == own.sector;
    });
}

constexpr Route kRoutes[] = {
    {"/quotes/leaders", ShowLeaders},
    {"/quotes/industry", ShowIndustry},
};
} // namespace

Routes GetQuoteRoutes() { return kRoutes; }
} // namespace house
