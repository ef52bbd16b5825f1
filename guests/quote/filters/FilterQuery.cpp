/*
 * Keeps the parts of a query, each ready as name and value, and joins them on request. The setters
 * do not depend on each other, and GetQueryText alone fixes the order. A choice outside its table
 * leaves the earlier part standing, while an empty part is left out.
 */
#include "quote/filters/FilterQuery.h"

#include "core/Time.h"
#include "quote/filters/BrokerTable.h"
#include "resources/texts/Filters.h"

namespace
{
constexpr int kDays[] = {0, 7, 14, 21, 30, 60, 90}; // by the choice

struct Kind {
    int type;
    int subType;
};
constexpr Kind kKinds[] = {{6, 2}, {9, 7}}; // of futures, of options
constexpr const char* kSides[] = {"", "CP=C", "CP=P"};
} // namespace

int GetContractEndDate(int choice, int today)
{
    const bool isKnown = choice > 0 && choice < std::ssize(kDays);
    // Choice 4 on 20240115 adds 30 days and gives 20240214. Choice 0 or an unknown one gives
    // today.
    return AddDays(today, isKnown ? kDays[choice] : 0);
}

void CFilterQuery::SetBroker(const CString& name, const CBrokerTable& brokers)
{
    if (name == CString(text::AllBrokers)) broker_.clear();
    else if (const CString code = brokers.LookUpCode(name); !code.empty()) broker_ = "Broker=" + code;
}

void CFilterQuery::SetCallPut(const Filter& filter)
{
    // Type 0, futures, has no side, so a saved buySell is ignored there.
    if (filter.showType <= 0) callPut_.clear();
    else if (filter.buySell >= 0 && filter.buySell < std::ssize(kSides)) callPut_ = kSides[filter.buySell];
}

void CFilterQuery::SetContractDate(const Filter& filter, int today)
{
    if (filter.showType < 0 || filter.contractDate == 0) endDate_.clear();
    else if (filter.contractDate > 0 && filter.contractDate < std::ssize(kDays))
        endDate_ = Format("EndDateE=%08d", GetContractEndDate(filter.contractDate, today));
}

void CFilterQuery::SetQueryKind(const Filter& filter)
{
    if (filter.showType < 0) kind_.clear();
    else if (filter.showType < std::ssize(kKinds))
        kind_ = Format("ST=%d&SST=%d", kKinds[filter.showType].type, kKinds[filter.showType].subType);
}

CString CFilterQuery::GetQueryText() const
{
    CString query = kind_;
    // The kind leads without an ampersand; each further part brings its own.
    for (const CString* const part : {&endDate_, &broker_, &callPut_})
        if (!part->empty()) query += "&" + *part;
    return query;
}
