// Emerging stocks tell whole lots, and the shares beyond them in fields of their own.
#pragma once

#include <functional>

class CStockKey;

// A volume of the quote with those shares, as a part of a lot; of all other symbols it stays as it is.
double AddOddShares(const CStockKey& key, int field, int lots);
// The same of an entry of a series, whose fields it reads.
double AddOddShares(const CStockKey& key, int field, const std::function<int(int field)>& read);
