// Orders and fills in Taiwan on the days from one date to another, both included. Those of stocks, unless it says TFX.
#pragma once

#include "LmProxy2/Queries.h"

RequestPtr LmpRequest_QueryHisOrder(ITSObject& object, int firstDate, int lastDate);
RequestPtr LmpRequest_TFXQueryHisOrder(ITSObject& object, int firstDate, int lastDate);
RequestPtr LmpRequest_QueryHisMatch(ITSObject& object, int firstDate, int lastDate);

// None when the request is unfinished, has failed or was another one. Nothing can be done to these orders.
std::optional<ITSResultQueryOrder> LmpResult_QueryHisOrder(const ResultPtr& result);
std::optional<ITSResultQueryOrder> LmpResult_TFXQueryHisOrder(const ResultPtr& result); // its fills; the newest first
std::optional<ITSResultQueryMatch> LmpResult_QueryHisMatch(const ResultPtr& result);
