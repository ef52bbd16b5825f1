// Traded volume by price: rows of neighbouring prices, as many as a view can show.
#pragma once

#include <vector>

struct CSession {
    int price = 0; // the one traded most in the row
    int low = 0;   // the prices that the row covers
    int high = 0;
    double volume = 0;
    double most = 0; // traded at that price; 0: all of the volume
};

enum class SessionOrder { Volume, Price }; // the largest volume first, the lowest price first

class CSessionArray
{
public:
    // A trade joins the row that covers its price. False: nothing was traded.
    bool fnReplaceTick(int price, double volume);
    // A whole row; rows that touch it become one with it.
    bool fnAddRange(const CSession& row);
    void fnAppendArray(const CSessionArray& more);
    int fnShrink(int most); // joins neighbours until so many are left, and tells how many there are
    void fnClear() { rows_.clear(); }

    int fnGetSize() const { return static_cast<int>(rows_.size()); }
    std::vector<CSession> fnGetSessions(SessionOrder order) const;

private:
    std::vector<CSession> rows_; // the lowest price first, none covers another's prices
};
