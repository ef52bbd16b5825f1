// A report of an order in the words in which the customer is told it.
#pragma once

#include "kyTrade/Order.h"

class ITSConfig;

struct ReportContent {
    CString title;   // "委托成功", "部分成交"
    CString account; // with the order's number
    CString order;   // what, how much and at which price
    CString reason;  // of a failure
};

bool HasGoneWrong(const COrder& order);        // it has failed, or nobody knows
bool StaysUntilClosed(const COrder& order);    // it has gone wrong, or he comes back to it
bool HasFinishedTexts(const CString& service); // its reports are worded by its server

// By its ReportFlags. Of a fill it reads FillVol, of a change ChangeVol, and MatchVol and CancelVol as they were after
// it.
ReportContent GetReportContent(const COrder& order);
// The service's file names the order's source. With <Reports ForeignTotals="1"> a foreign order tells its totals too.
ReportContent GetReportContent(const COrder& order, const ITSConfig& service);

CString GetReportHeading(const COrder& order);
CString BuildReportOpenCommand(const COrder& order); // "Q:BRUX:0:0::4": the fills of its market
