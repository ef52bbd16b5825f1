// A report of an order in the words in which the customer is told it.
#pragma once

#include "kyTrade/Order.h"

struct ReportContent {
    CString title;   // "委托成功", "部分成交"
    CString account; // with the order's number
    CString order;   // what, how much and at which price
    CString reason;  // of a failure
};

bool HasGoneWrong(const COrder& order); // it has failed, or nobody knows

// By its ReportFlags. Of a fill it reads FillVol, of a change ChangeVol, and MatchVol and CancelVol as they were after
// it.
ReportContent GetReportContent(const COrder& order);
CString GetReportHeading(const COrder& order);
CString BuildReportOpenCommand(const COrder& order); // "Q:BRUX:0": the orders and fills of its market
