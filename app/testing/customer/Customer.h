// What a customer does in the program of this process.
#pragma once

#include "core/Text.h"

class CMainFrame;
class CQuickTradeWnd;

namespace customer
{
CMainFrame& GetFrame();

// Two steps: the dialog ends after the first one.
void LogIn();       // with what the dialog offers
void AwaitMarket(); // until he has prices and can trade

CQuickTradeWnd& OpenLadder(const CString& symbol);

// One page with a list, a symbol, its K chart, options and news, two ladders beside it, and the day's reports below.
void OpenDesk();

// One of the changes that are stored at once: an order, an alert, a list, a page or settings, each in turn.
void ChangeSomething(int turn);
} // namespace customer
