// Where the market tells what a symbol shows at this moment.
#pragma once

class CStockKey;

// A stock under special trading, or in an auction, tells its matches in fields of their own, beside its real trades.
// The field itself where it has none, or where they are trials and not wanted.
int GetShownField(const CStockKey& key, int field, bool showsTrials);

// The field State: orders are collected for the first trade of a session. The last one was in the session before.
constexpr bool IsBeforeOpening(int state) { return state == '4' || state == '5'; }
