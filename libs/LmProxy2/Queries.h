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

// Records keep their addresses while others are merged in.
using ITSResultQueryOrder = std::deque<LMP_QUERYORDER_RECORD>;
using ITSResultQueryMatch = std::deque<LMP_QUERYMATCH_RECORD>;
using ITSResultHolding = std::deque<LMP_HOLDING_RECORD>;
using ITSResultTFXQueryOI = std::deque<LMP_TFX_QUERYOI_REC>;

// None, and never an empty list, when the request is unfinished, has failed or was another one. With a symbol only
// the records that have it as a leg.
std::optional<ITSResultQueryOrder> LmpResult_QueryAll(const ResultPtr& result, const CString& symbol = {});
std::optional<ITSResultQueryMatch> LmpResult_QueryMatch(const ResultPtr& result, const CString& symbol = {});
std::optional<ITSResultHolding> LmpResult_QueryHolding(const ResultPtr& result, const CString& symbol = {});
std::optional<ITSResultTFXQueryOI> LmpResult_TFXQueryOI(const ResultPtr& result, const CString& symbol = {});
std::optional<CString> LmpResult_TFXQueryPrivilege(const ResultPtr& result); // HTML

struct Merged {
    int index = 0;
    bool isNew = false;
};
Merged Merge(ITSResultQueryOrder& orders, LMP_QUERYORDER_RECORD order); // in place of its earlier record
Merged Merge(ITSResultQueryMatch& fills, LMP_QUERYMATCH_RECORD fill);   // one that is known stays as it is

// These wait for the server, at most ten seconds, and handle no input meanwhile. None also when there is no such order.
std::optional<LMP_QUERYORDER_RECORD> LmpGet_QueryOrderMatch(ITSObject& object, const LMP_ACCOUNT_INFO& account,
                                                            const CString& oid);
std::optional<LMP_QUERYORDER_RECORD> LmpGet_QueryOrderMatch2(ITSObject& object, const LMP_ACCOUNT_INFO& account,
                                                             const CString& symbol, const CString& orderNo);
std::optional<ITSResultTFXQueryOI> LmpGet_TFXQueryOI(ITSObject& object, const LMP_ACCOUNT_INFO& account,
                                                     const CString& symbol = {});
