// The rows of a list by their products, with the quotes of these.
#pragma once

#include "kyStock/StockkeyPool.h"
#include "kyTrade/Order.h"

class CXTPReportRecord;

class CPricedRows
{
public:
    // The record must stay until Clear.
    void Add(const COrder& row, CXTPReportRecord& record);
    void Clear() { rows_.clear(), all_.clear(); }
    void Subscribe(); // to the products of the rows as they are now

    // While the data line is down there is no price: 0.
    double GetPrice(const CString& symbol) const;

    const std::vector<CXTPReportRecord*>& GetAll() const { return all_; }
    std::vector<CXTPReportRecord*> Update(const RvNotify& notify); // the rows that it concerns

private:
    const CStockKey* FindKey(const CString& symbol) const;

    std::map<CString, std::vector<CXTPReportRecord*>, std::less<>> rows_;
    std::vector<CXTPReportRecord*> all_;
    CStockkeyPoolMgr pool_;
    int list_ = 0;
};
