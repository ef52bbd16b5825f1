/*
 * Keeps the set of accounts that may be watched and the subscriptions to their reports. The
 * login's list and the answer of the verification service both end in SetList, which replaces the
 * whole set and reports the ids through NelmUniqueAID.
 */
#include "symbols/SalesRights.h"

#include "KYSProxy/KYSProxy.h"
#include "NelmProxy/NelmProxy.h"
#include "services/MgrMsg.h"

namespace
{
// Numbers have seven digits.
CString ToID(const CString& item)
{
    constexpr std::size_t kDigits = 7;
    // Fills up short numbers: 123 becomes 0000123. Zero, longer numbers and ids with other
    // characters stay as they are.
    const bool isNumber = item.find_first_not_of("0123456789") == CString::npos && ToInt(item) != 0;
    return isNumber && item.size() < kDigits ? CString(kDigits - item.size(), '0') + item : item;
}
} // namespace

CString GetNelmAccountInfo(int key)
{
    for (const MessageChannel& channel : KYSGetNelmInfo().channels)
        if (channel.key == key) return channel.name;
    return {};
}

void CSalesRights::LoadTradeList()
{
    isEnabled_ = true;
    SetList(Split(KYSGetNelmInfo().tradeList, ","));
}

void CSalesRights::TakeSalesAuth(const SalesAuth& answer)
{
    // An unknown status leaves the rights as they were. Any other but HasList must also turn
    // isEnabled_ off, since an empty set alone allows every account.
    if (answer.status == SalesAuth::Status::Unknown) return;
    isEnabled_ = answer.status == SalesAuth::Status::HasList;
    SetList(isEnabled_ ? answer.items : std::vector<CString>());
}

void CSalesRights::Clear() { SetList({}); }

void CSalesRights::SetList(const std::vector<CString>& items)
{
    std::set<CString> ids;
    for (const CString& item : items)
        if (!Trim(item).empty()) ids.insert(ToID(Trim(item)));
    for (const CString& old : ids_)
        if (!ids.contains(old)) NelmUniqueAID(old, false);
    for (const CString& id : ids)
        NelmUniqueAID(id, true);
    ids_ = std::move(ids);
}

bool CSalesRights::UpdateSalesSubscriptions(const std::vector<CString>& added, const std::vector<CString>& dropped,
                                            int channel)
{
    const CString messageID = GetNelmAccountInfo(channel);
    if (messageID.empty()) return false;
    // An id in both lists keeps its subscription untouched: added A, B and dropped B, C adds A and
    // removes C.
    std::vector<CString> gone = dropped;
    for (const CString& id : added) {
        const auto stays = std::ranges::find(gone, id);
        if (stays != gone.end()) gone.erase(stays);
        else messages_.AddMsgRef({messageID, id}, {.tradeID = id});
    }
    for (const CString& id : gone)
        messages_.RemoveMsgRef({messageID, id});
    return true;
}

void CSalesRights::RefreshSalesItem(const CString& messageID, const CString& id)
{
    messages_.ResetMsgSymbol({messageID, id});
}
