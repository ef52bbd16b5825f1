// The market's data for the script of a page: one list of quotes, series of single symbols, and page data by three
// keys. A request of the wrong shape is answered with "0" or an empty text; what is not subscribed with "failed".
#pragma once

#include "kyStock/StockkeyPool.h"
#include "kyUI/HtmlExternal.h"

#include <set>

class CHtmlFeeds : public CHtmlExternal
{
public:
    void ClearSubscriptions();

    CString GetHtmlData(Text first, Text second, Text third) override;
    void AddHtmlData(Text first, Text second, Text third) override;
    void RemoveHtmlData(Text first, Text second, Text third) override { items_.erase({first, second, third}); }
    void ClearHtmlData(Text first, Text second, Text third) override;

    bool SubscribeQuotes(Text symbols) override;
    bool SubscribeQuotesJSON(Text request) override; // {"IDS": "2330.TW,1101.TW"}
    void UnsubscribeQuotes() override;
    CString ReadQuote(Text symbols, Text fields) override; // "2330.TW:580,+2;"
    CString ReadSymbolQuoteJSON(Text request) override;    // {"ReadQuote": {"IDS": "2330.TW", "Field": "F2,F48"}}

    bool AddTick(Text symbol, Text series) override;
    bool AddTickJSON(Text request) override; // {"any": {"IDS": "2330.TW", "TID": [1, 50]}}
    void RemoveTick(Text symbol) override;
    CString ReadTick(Text symbol, Text fields, Text which) override; // which: "series" or "series,start,count"
    CString
    ReadTickJSONCall(Text request) override; // {"any": {"IDS": .., "TID": 1, "Start": 0, "Cnt": 9, "Field": [48]}}

protected:
    CHtmlFeeds();
    ~CHtmlFeeds();

    virtual void FireScriptEvent(const CString& function, const std::vector<CString>& arguments) = 0;
    void ResetHtmlData(); // what the page has registered is fetched anew for the next one
    void TellScript(const RvNotify& notify);

private:
    bool AddTickSymbol(const CString& symbol, const std::vector<int>& series);
    CString BuildQuoteJSON(const std::vector<CString>& symbols, const std::vector<int>& fields) const;
    void TellTicks(const RvNotify& notify, CStockKey& key);

    std::set<std::vector<CString>> items_;
    CStockkeyPoolMgr quotes_;
    int quoteList_ = 0; // none
    CStockkeyPoolMgr ticks_;
    std::set<CString> tickSymbols_; // also those that could not be added
};
