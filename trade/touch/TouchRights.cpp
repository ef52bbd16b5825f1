/*
 * Remembers the accounts named by the web service, along with the login session they belong to.
 * After a new login the sessions differ, so IsKnown and Has answer false until Ask has had its
 * reply.
 */
#include "trade/touch/TouchRights.h"

#include "kyTrade/DealMgr.h"
#include "trade/login/MgrLm2.h"
#include "trade/login/WebFunctions.h"

namespace
{
std::vector<CString> enabled;
std::optional<int> session; // of the login for which that holds

int GetSession()
{
    // Without a login the session is -1, which still differs from the empty optional of a list
    // never asked for.
    const std::shared_ptr<ITSObject> service = DealMgr()->IsLoggedIn() ? DealMgr()->GetTSObject() : nullptr;
    return service ? service->GetSession() : -1;
}
} // namespace

bool CTouchRights::IsKnown() { return session == GetSession(); }

bool CTouchRights::Has(const AccInfo& account)
{
    const CString name = Format("%s_%d", account.userID, static_cast<int>(account.kind));
    return IsKnown() && std::ranges::find(enabled, name) != enabled.end();
}

void CTouchRights::Ask(std::function<void()> done)
{
    GetMgrLm2()->GetWebFunctions().QueryWTradeInfo(
        [done = std::move(done), asked = GetSession()](const std::vector<CString>& all) {
            enabled = all;
            session = asked;
            if (done) done();
        });
}

void CTouchRights::Offer() { GetMgrLm2()->GetWebFunctions().OfferSmartOrders(); }
