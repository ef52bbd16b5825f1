// What the quote of a symbol shows, from top to bottom.
#pragma once

#include <vector>

class CStockKey;

struct FieldRow {
    int left = 0; // fields; 0: none
    int right = 0;
};

struct QuoteLayout {
    std::vector<FieldRow> upper;
    bool hasBar = false;         // of the trades at the bid against those at the ask
    bool hasModeButtons = false; // for what the lower figures count
    std::vector<FieldRow> lower;
    int levels = 0; // of the order book
    bool hasBrokers = false;

    int CountRows() const;
};

QuoteLayout GetQuoteLayout(const CStockKey& key);
int GetBookLevels(const CStockKey& key); // that the market has of it
