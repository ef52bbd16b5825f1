/*
 * Keeps the answer to one query, the names of the enabled accounts, together with the login that
 * asked for it, so that it counts for that login alone. Ask has to be answered before Has can say
 * yes.
 */
#include "trade/touch/TouchRights.h"

#include "trade/login/MgrLm2.h"
#include "trade/login/WebFunctions.h"
#include "trade/views/ViewBase.h"

namespace
{
std::vector<CString> enabled;
std::optional<CString> login; // for which that holds
} // namespace

// Before the first answer there is no login to compare with, and this is false.
bool CTouchRights::IsKnown() { return login == DescribeTradeLogin(); }

bool CTouchRights::Has(const AccInfo& account)
{
    const CString name = Format("%s_%d", account.userID, static_cast<int>(account.kind));
    return IsKnown() && std::ranges::find(enabled, name) != enabled.end();
}

void CTouchRights::Ask(std::function<void()> done, std::function<CString()> describeLoss)
{
    // The login is noted with the question, not with the answer: if it changes in between, the
    // answer does not count for the new one.
    GetMgrLm2()->GetWebFunctions().QueryWTradeInfo(
        [done = std::move(done), asked = DescribeTradeLogin()](const std::vector<CString>& all) {
            enabled = all;
            login = asked;
            if (done) done();
        },
        std::move(describeLoss));
}

void CTouchRights::Offer() { GetMgrLm2()->GetWebFunctions().OfferSmartOrders(); }
