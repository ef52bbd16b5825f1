// What the filters above a table ask the service that finds contracts.
#pragma once

#include "quote/QuoteModeData.h"

class CBrokerTable;

// "ST=9&SST=7&EndDateE=20270107&Broker=1000&CP=C"
class CFilterQuery
{
public:
    using Filter = CQuoteModeData::Filter;

    // One that the table does not know leaves the part as it was. Of all brokers there is none.
    void SetBroker(const CString& name, const CBrokerTable& brokers);
    void SetCallPut(const Filter& filter);
    void SetContractDate(const Filter& filter, int today);
    void SetQueryKind(const Filter& filter);
    CString GetQueryText() const;

private:
    CString broker_;
    CString callPut_;
    CString endDate_;
    CString kind_;
};

int GetContractEndDate(int choice, int today);
