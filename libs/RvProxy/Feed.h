// Where market data comes from. The library knows one feed at a time: the house market, a file, a server.
//
// A feed does two things. It ANSWERS: the library asks on a thread of its own and waits for the result, so an
// answer may take its time. And it TELLS the receiver what changes, from any thread of its own, also from inside a
// call of the library; what concerns one symbol in the order in which it happened.
//
// An empty answer always means "there is none": the library does not ask again before the next connection or
// trading day. A feed that loses its server while it answers returns at once with what it has and tells the loss.
#pragma once

#include "RvProxy/Callbacks.h"
#include "RvProxy/RvTypes.h"
#include "RvProxy/Ticks.h"

#include <map>

// All that is known of a symbol before anybody asks for its quote.
struct FeedSymbol {
    CString id; // "2330.TW": code, "." and the exchange's suffix; at most 19 bytes
    CString name;
    CString readID; // the id that it is read under, when that is another one (a near-month future)
    int exchange = 0;
    int type = 0;
    int subType = 0;
    int decimals = 2;                                 // of its prices
    int spreadRule = 0;                               // among the feed's rules
    std::array<int, 4> tradeTimes = {-1, -1, -1, -1}; // sessions as HHMMhhmm: 9001330; one over midnight as two
    std::array<int, 4> oddTradeTimes = {-1, -1, -1, -1};
    CString underlying; // id of what a warrant, an option or a future is derived from
    CString tradeID;    // what the brokerage calls it; empty: not tradable
    Fields facts;       // the fixed fields of RvProxy/Fields.h; id and name need not be repeated
    std::vector<ExtendAttr> attributes;
    std::vector<std::pair<Relation, CString>> relations; // to ids
    std::vector<std::pair<CString, bool>> benchmarks;    // ids, and whether each one is shown

    friend bool operator==(const FeedSymbol&, const FeedSymbol&) = default;
};

struct FeedGroup {
    GroupInfo info;
    CString parent;               // key of the group of the same kind above it; empty: a top row
    std::vector<CString> symbols; // ids

    friend bool operator==(const FeedGroup&, const FeedGroup&) = default;
};

// For a feed with a server; any other has no use for them.
struct FeedOptions {
    std::map<int, int> exchangeLevels; // of those whose data come from a better source: its id
    std::map<int, int> pullPeriods;    // by exchange, in seconds
    int version = 0;                   // of the protocol; 0: the server's choice
    int detectTime = 30;               // seconds of silence that count as no response
    bool echoes = true;
    int echoPeriod = 100;
    bool noDelay = false;  // small packets go out at once
    CString monitorSymbol; // by which the delay of the line is measured
    CString client;        // version, language and application
    CString dataSet;       // whose symbols are wanted
    CString region;        // in whose script they are named
    CString database;      // the server of history and data sets; empty: the feed's own
};

struct FeedLogin {
    CString server; // "host:port", empty for the house market
    CString key;    // proves the login to the server; never logged
    CString exchangeRights;
    CString newsRights;
    CString applicationRights;
    int dataMode = 0; // 0 automatic, 1 streaming over HTTP, 2 pulling over HTTP, 3 automatic over HTTP
    FeedOptions options;
};

enum class FeedState {
    Connected,
    Lost,           // the feed connects again by itself and tells Connected again
    Failed,         // it does not try again
    NoResponse,     // the server keeps silent; the feed goes on trying
    UseOtherServer, // detail: the server group, empty for the next one
};

enum class SessionEvent {
    LoggedInElsewhere,
    LogInAgain,
};

// Who is told what changes. Every operation may be called from any thread and returns soon.
class IFeedReceiver
{
public:
    // After Connected the library reads the tables anew and asks again for all that it wants.
    virtual void OnState(FeedState state, const CString& detail = {}) = 0;

    // About once a second, and before the first quotes: it tells of which day they are. The time of the market, not of
    // this machine.
    virtual void OnClock(int date, int time) = 0;

    // A new trading day begins: the library empties the quotes and series of the exchange. Tell it before the first
    // data of that day. The same day again does nothing.
    virtual void OnTradingDay(int exchange, int date) = 0;

    // The values that changed, or all of them; only of symbols asked for with AddQuotes.
    virtual void OnQuote(const CString& id, const Fields& changed) = 0;

    // New entries of a series asked for with AddTicks. `first` is the number of entries of this kind and day before
    // them: what the library has already it drops, and where some are missing it asks again with AddTicks.
    virtual void OnTicks(const CString& id, int kind, int first, const Ticks& entries) = 0;

    // The whole series anew: after a correction, and always for series without times (Brokers, OrdersByPrice ...).
    virtual void OnTickList(const CString& id, int kind, const Ticks& entries) = 0;

    // A symbol is new or its facts changed; it is gone. Keys of a symbol that is gone keep what they show.
    virtual void OnSymbol(const FeedSymbol& symbol) = 0;
    virtual void OnSymbolRemoved(const CString& id) = 0;

    // An answer became outdated: the library asks again when somebody wants it.
    virtual void OnSymbolsChanged(int exchange) = 0;
    virtual void OnGroupsChanged(int group) = 0;
    virtual void OnInfoSetChanged(int set) = 0;
    virtual void OnDataSetChanged(const CString& id, int set) = 0;
    virtual void OnFixPageChanged(const CString& id, int page) = 0;
    virtual void OnHtmlDataChanged(const CString& first, const CString& second) = 0; // whatever the third key

    virtual void OnNews(const NewsHeadlineRec& headline) = 0;

    // New entries of a list asked for with AddAlertList. `first` is the serial number of the first one, from 1 on
    // each day: the library sorts out what it has already.
    virtual void OnAlerts(const CString& list, int first, const std::vector<AlertListItem>& items) = 0;

    virtual void OnSession(SessionEvent event) = 0;
    // An order or a notice of the server, as the server words it.
    virtual void OnMessage(MsgEvent kind, std::string_view bytes) = 0;
    // The data are late (1), pause (2), their server is ill (3), this machine is too slow for them (4); or no longer.
    virtual void OnWarning(int kind, int amount, bool isRaised) = 0;

protected:
    ~IFeedReceiver() = default;
};

class IFeed
{
public:
    virtual ~IFeed() = default;

    // --- Called on the windows' thread. Returns at once; the outcome is told with OnState.
    virtual void Connect(const FeedLogin& login, IFeedReceiver& receiver) = 0;
    // Afterwards the receiver is never called again, and a running answer returns soon. Harmless without Connect.
    virtual void Disconnect() = 0;

    // --- Called on any thread, one call at a time, between Connect and Disconnect. They return at once. What is
    // asked for while the connection is lost may be forgotten: the library asks for everything after Connected.

    // From now on the quotes of these symbols are told: first all values at once, then what changes. The library
    // counts its callers and asks once for each symbol. Unknown ids are left out.
    virtual void AddQuotes(const std::vector<CString>& ids) = 0;
    virtual void RemoveQuotes(const std::vector<CString>& ids) = 0;

    // From now on a series of the current trading day is told: what there is from entry `from` on, then what comes.
    // Asked again for the same series, the feed starts again there. A kind that the symbol lacks stays silent.
    virtual void AddTicks(const CString& id, int kind, int from) = 0;
    virtual void RemoveTicks(const CString& id, int kind) = 0;

    // Alert lists ("AL000134.TW"): the items of today, then what comes.
    virtual void AddAlertList(const CString& list);
    virtual void RemoveAlertList(const CString& list);

    // --- Answers. Called on a thread of the library, one call at a time; they may wait for a server.

    // The tables, read after each Connected and when one was told to have changed. Without exchanges and symbols
    // the customer sees nothing at all.
    virtual std::vector<ExchangeInfo> GetExchanges() = 0;
    virtual std::vector<FeedSymbol> GetSymbols(int exchange) = 0;
    virtual std::vector<SpreadRule> GetSpreadRules() = 0; // a symbol without a rule has steps of 1
    virtual std::vector<FeedGroup> GetGroups();

    // Finished bars since that trading day (0: all), the oldest first. The current day is not among them: the
    // library makes it of quote and minutes, and all longer periods of these bars. Empty: no history.
    virtual std::vector<KYHistData> GetDays(const CString& id, int since) = 0;
    virtual std::vector<KYHistData> GetMinutes(const CString& id, int since) = 0;
    // Days with prices adjusted for dividends and rights. Empty: the plain ones hold.
    virtual std::vector<KYHistData> GetAdjustedDays(const CString& id, int since);

    // An earlier day: the quote with which it closed, and its Trades, Minutes or MinuteStatistics. Empty: not kept.
    virtual Fields GetDayQuote(const CString& id, int date);
    virtual Ticks GetDayTicks(const CString& id, int kind, int date);

    // Earlier values of an indicator that cannot be made of bars, the oldest first. Empty: no such indicator.
    virtual std::vector<TAData> GetIndicator(const CString& id, int type, int frequency, const CString& parameters);

    // Tables of the whole market and of one symbol; their numbers and rows stand in RvProxy/DataSets.h. The key is
    // empty but for dataset::HistoryDays. Empty: the views show that there is nothing.
    virtual DataTable GetInfoSet(int set);
    virtual DataTable GetDataSet(const CString& id, int set, const CString& key);

    // A numbered page of a symbol, and page data by three keys. Empty: no such page.
    virtual FixPage GetFixPage(const CString& id, int page);
    virtual CString GetHtmlData(const CString& first, const CString& second, const CString& third);

    // News. What is new is told with OnNews, of all providers. Empty: no news that day.
    virtual std::vector<NewsProvider> GetNewsProviders();
    virtual std::vector<NewsCategory> GetNewsCategories();
    virtual std::vector<NewsDay> GetNewsDays(const CString& provider);
    virtual std::vector<NewsHeadlineRec> GetNews(const CString& provider, int date);
    virtual std::vector<NewsHeadlineRec> GetStockNews(const CString& id, int until, int days);
    // A fragment of HTML. Empty: the article is gone.
    virtual CString GetArticle(const CString& provider, int date, int sequence);
};
