#pragma once

class COrder;
class CWnd;

// What the brokerage still lends for a stock, on margin and short; at first for that of the order. Until he closes it.
void kyTradeViewQuotaDetail(CWnd* owner, const COrder& order);
