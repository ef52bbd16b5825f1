// Emerging stocks tell whole lots, and the shares beyond them in fields of their own.
#pragma once

class CStockKey;

// A volume of the quote with those shares, as a part of a lot; of all other symbols it stays as it is.
double AddOddShares(const CStockKey& key, int field, int lots);
