/*
 * Connects the filter bar, the broker table, the query and the requester for one table. A choice,
 * a changed broker or an expired list leads to RequeryFilter, which puts the address together and
 * sends it off. The answer comes back later as a message to OnFilterResult, which gives the table
 * its new list. Until then the old list stays and the bar's note tells the state.
 */
#include "quote/filters/QuoteFilter.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/RvProxy.h"
#include "panes/OwnerColors.h"
#include "quote/QuotePaneWnd.h"
#include "quote/filters/FlexSymbolSearch.h"
#include "resources/texts/Filters.h"

namespace
{
constexpr int kExpiryCheck = 30 * 60 * 1000; // milliseconds

// The market's day, by which contracts end.
int GetToday()
{
    // An exchange without a trading date yet is passed over, and the computer's date serves
    // instead.
    for (const ExchangeInfo& exchange : RvGetExch())
        if (exchange.id == kExchTF && exchange.tradingDate > 0) return exchange.tradingDate;
    return CTime::GetCurrentTime().GetDate();
}
} // namespace

CQuoteFilter::CQuoteFilter(CQuotePaneWnd& table)
    : CQuoteCompanion(table), bar_(table.GetSettings().filter, GetOwnerColorSet(table))
{
    On(CFilterBarWnd::kId, FBN_CHANGED, &CQuoteFilter::OnFilterChosen);
    On(CFilterBarWnd::kId, QTN_EDITCOLUMNS, &CQuoteFilter::EditColumns);
    On(WM_FILTERRESULT, &CQuoteFilter::OnFilterResult);
}

CQuoteFilter::~CQuoteFilter() = default;

bool CQuoteFilter::Create() { return bar_.Create(table_); }

void CQuoteFilter::Start()
{
    // The brokers come before the first query, which needs the code of the name shown in the bar.
    ReloadBrokers();
    expiry_.Start(kExpiryCheck);
    RequeryFilter();
}

void CQuoteFilter::ReloadBrokers()
{
    brokers_.Reload();
    bar_.FillBrokerCombo(brokers_.GetNames());
}

void CQuoteFilter::OnDataNotify(const RvNotify& notify)
{
    if (notify.code != RvCode::InfoDataChange || notify.GetInfoSet() != infoset::FilterBrokers) return;
    // Names are compared, not indexes: a new list may put another broker at the same index, or
    // give a saved index its entry at last.
    const CString before = bar_.GetBroker();
    ReloadBrokers();
    if (bar_.GetBroker() != before) RequeryFilter();
    else CheckFilterExpiry();
}

void CQuoteFilter::OnFilterChosen()
{
    // The keyboard goes back to the table, so that further keys do not change the filter.
    table_.SetFocus();
    table_.SetPageModified(PageChange::View);
    RequeryFilter();
}

void CQuoteFilter::RequeryFilter()
{
    expireTime_ = CTime::GetCurrentTime(); // until an answer comes, it is asked again at the next look
    const CQuoteModeData::Filter& filter = table_.GetSettings().filter;
    // Takes the name shown and not the saved index, so an index without an entry counts as all
    // brokers.
    query_.SetBroker(bar_.GetBroker(), brokers_);
    query_.SetCallPut(filter);
    query_.SetContractDate(filter, GetToday());
    query_.SetQueryKind(filter);
    const CString address = BuildFilterBaseUrl();
    bar_.SetNote(address.empty() ? text::FilterUnavailable : text::FilterRunning);
    if (!address.empty()) requester_.Fetch(table_.GetSafeHwnd(), address + "?" + query_.GetQueryText());
}

// The table's page may have gone since, while a dialog of it is open.
void CQuoteFilter::CheckFilterExpiry()
{
    if (table_.GetSafeHwnd() && expireTime_ < CTime::GetCurrentTime()) RequeryFilter();
}

void CQuoteFilter::OnFilterResult(int query, std::optional<FilterAnswer> answer)
{
    // A result already posted when a newer question was asked still arrives here and is dropped.
    if (!requester_.IsCurrent(query)) return;
    // expireTime_ keeps the time of the question, so the next check asks again. The list is left
    // alone.
    if (!answer) return bar_.SetNote(text::FilterFailed);
    expireTime_ = answer->expireTime;
    bar_.SetNote(answer->symbols.empty() ? CString(text::FilterFoundNothing) : CString());
    // An empty answer replaces the list too. Otherwise "A.TF" and "B.TF" go in as "A.TF,B.TF".
    table_.ShowList({kListSymbols, Join(answer->symbols, ",")});
}
