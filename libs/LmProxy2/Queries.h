// The day's orders and fills of an account, and what it holds. Each request needs SetAccountInfo before its call.
#pragma once

#include "LmProxy2/Records.h"
#include "LmProxy2/Request.h"

#include <deque>

// For the market of the account: stocks, futures and options, or Hong Kong. Date 0 is the current trading day.
RequestPtr LmpRequest_QueryAll(ITSObject& object, AccountKind market, int date = 0);
RequestPtr LmpRequest_QueryMatch(ITSObject& object, AccountKind market, int date = 0);
RequestPtr LmpRequest_QueryHolding(ITSObject& object, AccountKind market, int date = 0); // stocks and Hong Kong
RequestPtr LmpRequest_TFXQueryOI(ITSObject& object, int date = 0);
RequestPtr LmpRequest_TFXQueryPrivilege(ITSObject& object, int date, const CString& product);

using ITSResultQueryOrder = std::deque<LMP_QUERYORDER_RECORD>;
using ITSResultQueryMatch = std::deque<LMP_QUERYMATCH_RECORD>;
using ITSResultHolding = std::deque<LMP_HOLDING_RECORD>;
using ITSResultTFXQueryOI = std::deque<LMP_TFX_QUERYOI_REC>;

// The records that stand in a result, for all who have it. It can always be gone through; false says that the request
// is unfinished, has failed or was another one, and not that there is nothing.
template <class Records>
class LmList
{
public:
    LmList() = default;
    explicit LmList(const ResultPtr& result)
        : records_(result, result ? std::any_cast<Records>(&result->list) : nullptr)
    {
    }
    explicit operator bool() const { return records_ != nullptr; }
    const Records& operator*() const
    {
        static const Records nothing;
        return records_ ? *records_ : nothing;
    }
    const Records* operator->() const { return &**this; }
    auto begin() const { return (**this).begin(); }
    auto end() const { return (**this).end(); }

private:
    std::shared_ptr<const Records> records_;
};
inline LmList<ITSResultQueryOrder> LmpResult_QueryAll(const ResultPtr& result)
{
    return LmList<ITSResultQueryOrder>(result);
}
inline LmList<ITSResultQueryMatch> LmpResult_QueryMatch(const ResultPtr& result)
{
    return LmList<ITSResultQueryMatch>(result);
}
inline LmList<ITSResultHolding> LmpResult_QueryHolding(const ResultPtr& result)
{
    return LmList<ITSResultHolding>(result);
}
inline LmList<ITSResultTFXQueryOI> LmpResult_TFXQueryOI(const ResultPtr& result)
{
    return LmList<ITSResultTFXQueryOI>(result);
}
std::optional<CString> LmpResult_TFXQueryPrivilege(const ResultPtr& result); // HTML
