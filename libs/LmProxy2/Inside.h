// What the files of this library share.
#pragma once

#include "LmProxy2/TradeCodes.h"
#include "core/Time.h"

#include <functional>

// Work that waits for a server, each on a thread of its own. LmFini ends their waits and awaits them.
void RunInBackground(std::function<void()> work, bool isOrder = false);
void LetOrdersLeave(); // for some seconds: an unanswered one has long left by then
void AwaitBackground();

void ForgetReportLine(const CString& id); // it was closed, which is no break

CString ToRegionScript(const CString& text); // what a plug-in says to the customer, as he reads all else

// --- The plug-in's codes
Lm_BS ReadSide(const CString& code); // a digit, or the server's letters
Lm_TT ReadStockType(int code);
Lm_TT ReadProductType(int code);
int WriteTradeType(Lm_TT type);
CTime ReadMoment(int date, int time); // no time without a date

// The market data's id of what the brokerage calls so. An unknown one gets the usual suffix of its market.
CString ToSymbol(AccountKind market, const CString& code);
