// The market data service for the program: its connection, its symbols and lists, quotes without keys, news. Nothing
// needs to be initialised; without a feed everything is empty. Windows' thread, unless a group says otherwise.
#pragma once

#include "RvProxy/Callbacks.h"
#include "RvProxy/Feed.h"
#include "RvProxy/Notify.h"

struct RvRTConnection {
    CString server; // "host:port", empty for a feed that needs none
    int dataMode = 0;
    FeedOptions options;
};

struct FrameSummary {
    std::int64_t bytes = 0;
    int frames = 0;
    int errors = 0;   // records that were dropped: cut off, out of order, impossible
    int lastTime = 0; // hhmmss, 0 none
};

// --- Start and end
void RvSetFeed(std::shared_ptr<IFeed> feed); // where all data comes from
bool RvSInit(HWND window);                   // WM_RVPOSTED goes there from now on
void RvSFini();                              // what was not fetched is thrown away
void RvFini();                               // forgets all data; keys keep what they show

// --- The connection. Its outcome comes as RvCode::SystemStatus; exchanges are added after that.
void RvSetAuth(const CString& key, const CString& exchanges, const CString& news, const CString& application);
bool RvRTConnect(const RvRTConnection& connection); // false: there is no feed
void RvRTDisconnect();
bool RvRTGetPullState(); // data is pulled, not pushed
bool RvAddExchange(int exchange);
void RvRemoveExchange(int exchange);
void RvEmptyClosedExchanges(); // of all that were not added no old prices are left
int RvGetServerDate();         // yyyymmdd, 0 unknown
int RvGetServerTime();         // hhmmss
FrameSummary RvGetFrameSummary();
void RvSymbolInfoToLog();

// The record of a posted notification, once; RvCode::Invalid when it was fetched before or thrown away.
RvNotify RvGetNotify(int id);

// --- Symbols. Any thread. Several ids are one text joined with ","; unknown ones are left out.
std::vector<SymbolInfo> RvGetSymbolInfos(const CString& ids);
std::vector<BaseAttr> RvGetBaseAttrs(const CString& ids);
std::vector<BaseAttr> RvGetExchSymbols(int exchange);                 // in the order of their ids
std::vector<CString> RvGetExtendAttr(const CString& ids, int number); // one text for each id, known or not
std::vector<ExtendAttr> RvGetExtendedAttr(const CString& id);
std::vector<SymbolBenchmark> RvGetSymbolBenchmark(const CString& id);
std::vector<CString> RvGetSymbolRelationID(const CString& id, Relation relation);
std::vector<SymbolInfo> RvGetSymbolRelation(const CString& id, Relation relation);

CString RvGetZelkID(int exchange, const CString& code); // 0: on any exchange; empty when unknown
CString RvGetTradeID(const CString& id);                // what the brokerage calls it; empty: not tradable

std::vector<ExchangeInfo> RvGetExch();
std::vector<GroupInfo> RvGetSubGroup(int type, const CString& key); // an empty key: the top rows
std::vector<SymbolInfo> RvGetGroupSymbol(int type, const CString& key);

// --- Quotes without keys
int RvAddQuote(const CString& ids); // a handle: these symbols are told of until it is removed
bool RvUpdateQuote(int handle, const CString& ids);
void RvRemoveQuote(int handle);

// Loads the quotes of many symbols, which nobody need show. 0: they are all there already. Otherwise a handle, and
// RvCode::BackProcStatus tells how far it is until it is finished or aborted.
int RvBackProcAllItems(const CString& ids);
void RvBackProcAbort(int job);

// --- News and pages. What is not there yet is empty and asked for; the notification beside it follows when there is
// something. New headlines come as RvCode::NewsTick by themselves.
std::vector<NewsProvider> RvGetNewsProviderInfos();                                          // NewsProviderChange
std::vector<NewsCategory> RvGetNewsCategoryInfos();                                          // NewsCategoryChange
std::vector<NewsDay> RvGetNewsSymbolInfos(const CString& provider);                          // NewsProviderChange
std::vector<NewsHeadlineRec> RvGetNewsHeadline(const CString& provider, int date);           // NewsTickList
std::vector<NewsHeadlineRec> RvGetStockNewsHeadline(const CString& id, int until, int days); // StockNewsHeadline
// HTML. None: not here yet, and NewsDetail follows; empty: it is gone.
std::optional<CString> RvGetNewsDetail(const CString& provider, int date, int sequence);
CString RvGetHtmlData(const CString& first, const CString& second, const CString& third); // HtmlDataChange

// --- Callbacks on the library's threads, see Callbacks.h; null removes one.
void RvSetMsgEvent(RvMsgEvent event);
void RvSetAlertListEvent(RvAlertListEvent event);
void RvAddAlertList(const CString& list); // counted
void RvRemoveAlertList(const CString& list);
