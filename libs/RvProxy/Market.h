// The one store of market data behind the Rv... functions and all stock keys. It asks the feed for what somebody
// wants, sorts out what comes, and announces what is new.
#pragma once

#include "RvProxy/Archive.h"
#include "RvProxy/Callbacks.h"
#include "RvProxy/RvProxy.h"
#include "RvProxy/Symbol.h"
#include "RvProxy/inside/Announcer.h"
#include "kyUtil/JobWorker.h"

#include <set>

// The symbol that all keys share, with what the windows' thread has not taken over yet.
struct LiveSymbol : Symbol, std::enable_shared_from_this<LiveSymbol> {
private:
    friend class CMarket;
    struct Series {
        int kind;
        int users = 0;
        int received = 0;  // entries since the day began, those dropped as impossible too
        int lastTime = -1; // place in the trading day of the newest one
        bool isAsked = false;
        Ticks news;
        bool replaces = false; // the news is the whole series
    };
    struct News {
        std::shared_ptr<const FeedSymbol> facts;
        Fields quote;
        bool beginsAnew = false; // without what was known before
    };
    // What is to be told, by notification.
    struct Marks {
        bool quote = false;
        std::vector<int> kinds;
        std::uint64_t posted = 0; // codes that were not fetched yet, a bit for each
        std::vector<int> postedLists;
    };

    Series* FindWanted(int kind);
    News& GetNews()
    {
        if (!news_) news_ = std::make_unique<News>();
        return *news_;
    }
    const std::shared_ptr<const FeedSymbol>& GetNewestFacts() const
    {
        return news_ && news_->facts ? news_->facts : facts;
    }

    bool IsWanted() const { return users_ > 0 || loads_ > 0; }

    int users_ = 0;
    int loads_ = 0;          // who wants the quote alone, and is told nothing
    bool isCurrent_ = false; // its quote has come since it is wanted; another one may be hours old
    bool isListed_ = true;
    std::vector<Series> wanted_;
    std::unique_ptr<News> news_;
    Marks marks_;
};
using SymbolPtr = std::shared_ptr<LiveSymbol>;

// Where the record of a SymbolTick has the number of entries of a kind.
constexpr int GetPlaceOfKind(int kind) { return kind - 1; }

class CMarket final : public IFeedReceiver
{
public:
    static CMarket& Get();

    // --- The connection. Windows' thread.
    void SetFeed(std::shared_ptr<IFeed> feed); // disconnects the one before
    bool Connect(const FeedLogin& login);      // false without a feed
    void Disconnect();                         // everything known stays
    void Forget();                             // disconnects and empties all tables; keys keep what they show
    void AddAlertList(const CString& list);    // each call counts, and has today's entries told again
    void RemoveAlertList(const CString& list);
    void AddExchange(int exchange); // its quotes and series come from now on
    void RemoveExchange(int exchange);
    void EmptyClosed();                            // the quotes and series of all other exchanges, which nobody renews
    bool IsClosed(const LiveSymbol& symbol) const; // others are open, and this one's quote will not come
    void AskAnew();                                // for all that is wanted
    bool IsConnected() const;
    bool IsAlive() const; // connected, and heard of since its server last fell silent: its prices are the market's
    void SetWindow(HWND window); // which is told of news; none: what was not fetched is thrown away
    Announcer& GetAnnouncer() { return announcer_; }
    CArchive& GetArchive() { return archive_; }
    CCallbacks& GetCallbacks() { return callbacks_; }
    FrameSummary GetSummary() const;

    // --- Symbols. Windows' thread.
    SymbolPtr Find(std::string_view id) const; // null when unknown
    // Wanted symbols get quotes and are announced; each call counts, and must be taken back.
    void Want(const std::vector<SymbolPtr>& symbols);
    void Release(const std::vector<SymbolPtr>& symbols);
    // The quotes alone, without a word. Any thread.
    void Load(const std::vector<SymbolPtr>& symbols);
    void Unload(const std::vector<SymbolPtr>& symbols);
    int CountLoaded(const std::vector<SymbolPtr>& symbols) const; // those whose quote has come
    void WantTicks(const SymbolPtr& symbol, int kind);
    void ReleaseTicks(const SymbolPtr& symbol, int kind);
    void Refresh(LiveSymbol& symbol); // takes over what is new without waiting for its notification
    RvNotify Fetch(int id);
    bool IsIdle(); // nothing is being asked and nothing waits to be fetched

    // --- Any thread.
    std::unique_ptr<Symbol> Copy(std::string_view id) const; // with the newest quote; null when unknown
    std::shared_ptr<const FeedSymbol> GetFacts(std::string_view id) const;
    CString FindTradeID(int exchange, std::string_view tradeID) const; // the symbol's id, empty when unknown
    std::vector<std::shared_ptr<const FeedSymbol>> GetAllFacts(int exchange) const;
    std::vector<ExchangeInfo> GetExchanges() const;
    int GetTradingDate(int exchange) const; // 0 unknown
    std::pair<int, int> GetClock() const;   // the market's date and hhmmss, 0 unknown
    std::shared_ptr<const std::vector<SpreadRule>> GetSpreadRules() const;
    std::shared_ptr<const std::vector<FeedGroup>> GetGroups() const;
    // Runs with the feed on the thread that may wait for answers; not at all when the feed has gone by then.
    template <class Question>
    void Ask(Question question)
    {
        answers_.Post([this, question = std::move(question)] {
            if (const std::shared_ptr<IFeed> feed = GetFeed()) question(*feed);
        });
    }

    // --- Told by the feed, from its threads.
    void OnState(FeedState state, const CString& detail) override;
    void OnClock(int date, int time) override;
    void OnTradingDay(int exchange, int date) override;
    void OnQuote(const CString& id, const Fields& changed) override;
    void OnTicks(const CString& id, int kind, int first, const Ticks& entries) override;
    void OnTickList(const CString& id, int kind, const Ticks& entries) override;
    void OnSymbol(const FeedSymbol& symbol) override;
    void OnSymbolRemoved(const CString& id) override;
    void OnSymbolsChanged(int exchange) override;
    void OnGroupsChanged(int group) override;
    void OnInfoSetChanged(int set) override;
    void OnDataSetChanged(const CString& id, int set) override;
    void OnFixPageChanged(const CString& id, int page) override;
    void OnHtmlDataChanged(const CString& first, const CString& second) override;
    void OnNews(const NewsHeadlineRec& headline) override;
    void OnAlerts(const CString& list, int first, const std::vector<AlertListItem>& items) override;
    void OnSession(SessionEvent event) override;
    void OnMessage(MsgEvent kind, std::string_view bytes) override;
    void OnWarning(int kind, int amount, bool isRaised) override;

private:
    CMarket();

    std::shared_ptr<IFeed> GetFeed() const;
    void ChangeUse(const std::vector<SymbolPtr>& symbols, int LiveSymbol::*count, int change);
    LiveSymbol* FindWanted(const CString& id); // the next ones need lock_
    bool IsOpen(const LiveSymbol& symbol) const;
    void BeginDay(int exchange, int date);
    void BeginAnew(LiveSymbol& symbol);
    void TakeOver(LiveSymbol& symbol);
    void Tell(LiveSymbol& symbol, RvCode code, int kind = 0, Announcer::Haste haste = Announcer::Haste::Usual);
    void Drop(const FeedSymbol& symbol, const char* fault);
    void Count(int values);
    void TellState(FeedState state, const CString& detail = {});
    void EndSilence();
    void AskAgain(const CString& id, int kind);
    static void SetKinds(RvNotify& notify, const Symbol& symbol);
    void ReadTables(IFeed& feed);
    void ReadSymbols(IFeed& feed, int exchange);
    SymbolUpdate Store(std::shared_ptr<const FeedSymbol> symbol);
    void Subscribe(int exchange); // 0: all of them

    mutable std::mutex lock_; // guards all that follows
    std::shared_ptr<IFeed> feed_;
    bool isConnected_ = false;
    int dataMode_ = 0;
    std::set<int> open_;                // exchanges whose quotes are wanted
    std::map<CString, int> alertLists_; // and how many want each
    SymbolMap<SymbolPtr> symbols_;
    std::set<std::tuple<int, CString, CString>> tradeIDs_; // by exchange, each with its symbol; former ones too
    std::vector<ExchangeInfo> exchanges_;
    std::map<int, int> days_; // the trading day of each exchange
    std::shared_ptr<const std::vector<SpreadRule>> spreadRules_ = std::make_shared<std::vector<SpreadRule>>();
    std::shared_ptr<const std::vector<FeedGroup>> groups_ = std::make_shared<std::vector<FeedGroup>>();
    int clockDate_ = 0;
    int clockTime_ = 0;
    bool isSilent_ = false;
    FrameSummary summary_;
    std::set<CString> loggedFaults_;

    // Calls of the feed's Add and Remove go one by one. Taken before lock_, never by what the feed tells.
    std::mutex calls_;

    Announcer announcer_;
    CArchive archive_{*this};
    CCallbacks callbacks_;
    CJobWorker subscriptions_; // after a connection or a new day, everything is asked for again
    CJobWorker answers_;
};
