#pragma once

class CStockKey;

// Whatever is traded like a stock in Hong Kong: also bonds, funds and warrants.
bool IsHKStockType(int type, int subType);

// Whether the customer has the data of Hong Kong in real time; and whether he lacks them for this symbol. Then he sees
// neither its single trades nor more of its book than the best prices.
bool IsTickRealTimeAuthorized();
bool LacksRealTime(const CStockKey& key);
