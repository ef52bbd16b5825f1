// A table of contracts that a web query finds. Its list stays until there is a new one.
#pragma once

#include "quote/QuoteCompanion.h"
#include "quote/filters/BrokerTable.h"
#include "quote/filters/FilterBarWnd.h"
#include "quote/filters/FilterDataRequester.h"
#include "quote/filters/FilterQuery.h"
#include "ui/Timer.h"

// Must not outlive its table: bar_ works on the table's own filter settings by reference, which is
// why a choice needs no copying back before a query.
class CQuoteFilter final : public CQuoteCompanion
{
public:
    explicit CQuoteFilter(CQuotePaneWnd& table);
    ~CQuoteFilter() override;

    bool Create() override;
    void Start() override;
    CRect Layout(CRect area) override { return PlaceAbove(bar_, bar_.GetBarHeight(), area); }
    void SetFonts(const CFont& font) override { bar_.SetFonts(font); }
    void ApplyColours() override { bar_.ApplyColours(); }
    void OnDataNotify(const RvNotify& notify) override;

private:
    void ReloadBrokers();
    void OnFilterChosen();
    void RequeryFilter();
    void CheckFilterExpiry();
    void OnFilterResult(int query, std::optional<FilterAnswer> answer);

    CFilterBarWnd bar_;
    CBrokerTable brokers_;
    CFilterQuery query_;
    // When the list is due to be asked for again: the moment of the last question, until a good
    // answer brings its own time.
    CTime expireTime_;
    CTimer expiry_{this, &CQuoteFilter::CheckFilterExpiry};
    // Declared last and so destroyed first: its request is cancelled while the other members still
    // exist.
    CFilterDataRequester requester_;
};
