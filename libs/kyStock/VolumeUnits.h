// In what a customer reads the volumes of a symbol.
#pragma once

class CStockAttr;

// The volume of a world index of these sub-types is an amount.
constexpr bool CountsMoney(int subType) { return subType == 1 || subType == 2 || subType == 101 || subType == 201; }

// What one of the market's traded volume is in the number that he reads: 500 shares of a stock in Hong Kong, and a ten
// thousandth of an index's amount in Taiwan.
double GetShownVolume(const CStockAttr& symbol);
