/*
 * Passes the program's calls on to the one market and turns the facts it returns into plain
 * records. Lookups split a joined text of ids and look up each one; nothing found there is kept
 * here. Between calls only the login, the quote lists and the load jobs remain, and these carry no
 * lock, so they belong to the windows' thread. A load job runs on a thread of its own and reports
 * through the announcer; its reports come back through RvGetNotify, which also ends the finished
 * job.
 */
#include "RvProxy/RvProxy.h"

#include "KYLog/KYLog.h"
#include "RvProxy/LoadPatience.h"
#include "RvProxy/Market.h"

namespace
{
using Facts = std::shared_ptr<const FeedSymbol>;

CMarket& GetMarket() { return CMarket::Get(); }

// What the windows' thread has in hand between calls.
FeedLogin login;
// Keeps the symbols themselves, not their ids, so that what is released later is exactly what was
// wanted before.
std::map<int, std::vector<SymbolPtr>> quoteLists;
int lastList = 0;
int loadPatience = 3000; // milliseconds

// Blanks around an id are cut and empty parts skipped: "2330.TW, ,2317.TW" gives two calls. An id
// that stands there twice is passed on twice.
template <class Take>
void ForEachID(const CString& ids, Take take)
{
    for (const CString& part : Split(ids, ",")) {
        if (const CString id = Trim(part); !id.empty()) take(id);
    }
}

template <class Record>
void AddKnown(std::vector<Record>& records, const CString& id, Record (*make)(const FeedSymbol&))
{
    // The shared pointer is held until the record is made, so the facts stay alive even if the
    // market replaces them meanwhile.
    if (const Facts facts = GetMarket().GetFacts(id)) records.push_back(make(*facts));
}

CString GetCode(const CString& id)
{
    // The last point counts, so "2330.TW" gives "2330" and "A.B.TW" gives "A.B"; an id without a
    // point is its own code.
    const int point = ReverseFind(id, ".");
    return point < 0 ? id : Left(id, point);
}

SymbolInfo MakeInfo(const FeedSymbol& symbol)
{
    return {.exchange = symbol.exchange,
            .id = symbol.id,
            .code = GetCode(symbol.id),
            .name = symbol.name,
            .type = symbol.type};
}

// The attribute of a series whose month is known without its last day.
bool TellsMonth(const FeedSymbol& symbol)
{
    constexpr int kSeries = 3;
    // A symbol without this attribute counts as telling its month. So MakeAttr calls a series
    // dated only if the attribute is there, lacks "V1=", and a last trading date is known.
    const auto series = std::ranges::find(symbol.attributes, kSeries, &ExtendAttr::number);
    return series == symbol.attributes.end() || Find(series->text, "V1=") >= 0;
}

BaseAttr MakeAttr(const FeedSymbol& symbol)
{
    BaseAttr attr{MakeInfo(symbol)};
    attr.subType = symbol.subType;
    if (symbol.type == kTypeAlertList) attr.direction = symbol.subType;
    attr.productCode = symbol.facts.GetText(field::ProductCode);
    // A negative value becomes 0, which is "none" for a date and which the next line tests for.
    attr.lastTradingDate = std::max(symbol.facts.GetInt(field::LastTradingDate), 0);
    attr.isDatedSeries = attr.lastTradingDate != 0 && !TellsMonth(symbol);
    return attr;
}

std::vector<SymbolPtr> FindAll(const CString& ids)
{
    std::vector<SymbolPtr> symbols;
    // Compares the symbols found, not the texts, so two ids that lead to the same symbol give one
    // entry, at the place of the first. LoadJob compares its count with the size of this list.
    std::set<SymbolPtr> known;
    ForEachID(ids, [&](const CString& id) {
        const SymbolPtr symbol = GetMarket().Find(id);
        if (symbol && known.insert(symbol).second) symbols.push_back(symbol);
    });
    return symbols;
}

// Loads quotes and tells how far it is. It ends by itself when the feed has no more to give.
class LoadJob
{
public:
    // The patience is copied here, so a later RvSetLoadPatience does not touch a job that is
    // already running.
    LoadJob(int handle, std::vector<SymbolPtr> symbols)
        : handle_(handle), patience_(loadPatience), symbols_(std::move(symbols)),
          thread_([this](const CEvent& stop) { Run(stop); })
    {
    }
    const std::vector<SymbolPtr>& GetSymbols() const { return symbols_; }

private:
    void Run(const CEvent& stop)
    {
        constexpr int kLook = 20;
        GetMarket().Load(symbols_);
        const auto total = static_cast<int>(std::ssize(symbols_));
        // No count is -1, so the first look is always reported, even if nothing has been loaded
        // yet.
        int told = -1;
        for (int idle = 0; !stop.IsSet(); ++idle) {
            const int done = GetMarket().CountLoaded(symbols_);
            // Idle counts the looks since the last progress: 3000 ms at 20 ms a look gives up
            // after 150 of them, some three seconds. A patience below 20 divides to 0 and ends the
            // job at its first look.
            const bool isFinished = done == total || idle >= patience_ / kLook;
            // The end is told even if the count has not moved, because Judge removes the job only
            // on a finished status. A stopped job leaves the loop without one.
            if (done != told || isFinished) Tell(total, done, isFinished);
            if (isFinished) break;
            if (std::exchange(told, done) != done) idle = 0;
            stop.Wait(kLook);
        }
        // Reached after a stop as well as after a finish, so each Load has its Unload.
        GetMarket().Unload(symbols_);
    }

    void Tell(int total, int done, bool isFinished) const
    {
        RvNotify notify(RvCode::BackProcStatus);
        notify.SetInt(0, total).SetInt(4, done).SetInt(8, handle_).SetInt(12, isFinished);
        GetMarket().GetAnnouncer().Add({.notify = notify});
    }

    const int handle_;
    const int patience_;
    const std::vector<SymbolPtr> symbols_;
    // Must stay the last member: Run reads the others, so they have to be built before the thread
    // starts and destroyed after it.
    CWorkerThread thread_;
};
std::map<int, std::unique_ptr<LoadJob>> jobs;
int lastJob = 0;

// Nothing is told of a job that was aborted; what a finished one has loaded can be read from now on.
RvNotify Judge(const RvNotify& status)
{
    const auto job = jobs.find(status.GetJob());
    // The job was aborted while its status was still waiting to be fetched; the empty notification
    // hides it from the caller.
    if (job == jobs.end()) return {};
    if (!status.IsFinished()) return status;
    for (const SymbolPtr& symbol : job->second->GetSymbols())
        GetMarket().Refresh(*symbol);
    // Only after the loop, since this destroys the job together with the list of symbols just
    // walked.
    jobs.erase(job);
    return status;
}
} // namespace

// --- Start and end

void RvSetFeed(std::shared_ptr<IFeed> feed) { GetMarket().SetFeed(std::move(feed)); }

bool RvSInit(HWND window)
{
    GetMarket().SetWindow(window);
    return true;
}

void RvSFini() { GetMarket().SetWindow({}); }

void RvFini()
{
    // Jobs go before the market forgets its data, as their threads work on its symbols. The handle
    // counters are not reset, so an old handle does not come to mean a new list or job.
    jobs.clear();
    quoteLists.clear();
    GetMarket().Forget();
}

// --- The connection

void RvSetAuth(const CString& key, const CString& exchanges, const CString& news, const CString& application)
{
    // Only stored; it takes effect with the next RvRTConnect, which adds server, mode and options
    // to the same login. So this has to be called first.
    login.key = key;
    login.exchangeRights = exchanges;
    login.newsRights = news;
    login.applicationRights = application;
}

bool RvRTConnect(const RvRTConnection& connection)
{
    login.server = connection.server;
    login.dataMode = connection.dataMode;
    login.options = connection.options;
    return GetMarket().Connect(login);
}

void RvRTDisconnect() { GetMarket().Disconnect(); }

bool RvRTGetPullState()
{
    constexpr int kPulling = 2;
    // The mode is the one last asked for in RvRTConnect, and says nothing unless the connection
    // stands.
    return GetMarket().IsConnected() && login.dataMode == kPulling;
}

bool RvAddExchange(int exchange)
{
    if (exchange <= 0) return false;
    GetMarket().AddExchange(exchange);
    return true;
}

void RvRemoveExchange(int exchange) { GetMarket().RemoveExchange(exchange); }
void RvEmptyClosedExchanges() { GetMarket().EmptyClosed(); }
int RvGetServerDate() { return GetMarket().GetClock().first; }
int RvGetServerTime() { return GetMarket().GetClock().second; }
FrameSummary RvGetFrameSummary() { return GetMarket().GetSummary(); }

void RvSymbolInfoToLog()
{
    for (const ExchangeInfo& exchange : GetMarket().GetExchanges()) {
        const auto count = GetMarket().GetAllFacts(exchange.id).size();
        MainLog.Info(
            "Exchange %d %s: %d symbols, trading day %d", exchange.id, exchange.name, count, exchange.tradingDate);
    }
}

RvNotify RvGetNotify(int id)
{
    const RvNotify notify = GetMarket().Fetch(id);
    // Fetching a load status has an effect: the finished one refreshes the job's symbols and
    // removes the job. Other notifications pass unchanged.
    return notify.code == RvCode::BackProcStatus ? Judge(notify) : notify;
}

// --- Symbols

std::vector<SymbolInfo> RvGetSymbolInfos(const CString& ids)
{
    std::vector<SymbolInfo> infos;
    ForEachID(ids, [&](const CString& id) { AddKnown(infos, id, MakeInfo); });
    return infos;
}

std::vector<BaseAttr> RvGetBaseAttrs(const CString& ids)
{
    std::vector<BaseAttr> attrs;
    ForEachID(ids, [&](const CString& id) { AddKnown(attrs, id, MakeAttr); });
    return attrs;
}

std::vector<BaseAttr> RvGetExchSymbols(int exchange)
{
    std::vector<BaseAttr> attrs;
    for (const Facts& facts : GetMarket().GetAllFacts(exchange))
        attrs.push_back(MakeAttr(*facts));
    return attrs;
}

std::vector<CString> RvGetExtendAttr(const CString& ids, int number)
{
    std::vector<CString> texts;
    ForEachID(ids, [&](const CString& id) {
        // Added before the lookup, so an unknown id or a missing number leaves an empty text and
        // the results stay in step with the ids. Of several attributes with the same number the
        // last one holds.
        CString& text = texts.emplace_back();
        for (const ExtendAttr& attribute : RvGetExtendedAttr(id)) {
            if (attribute.number == number) text = attribute.text;
        }
    });
    return texts;
}

std::vector<ExtendAttr> RvGetExtendedAttr(const CString& id)
{
    const Facts facts = GetMarket().GetFacts(id);
    return facts ? facts->attributes : std::vector<ExtendAttr>();
}

std::vector<SymbolBenchmark> RvGetSymbolBenchmark(const CString& id)
{
    std::vector<SymbolBenchmark> benchmarks;
    const Facts facts = GetMarket().GetFacts(id);
    if (!facts) return benchmarks;
    for (const auto& [other, isShown] : facts->benchmarks) {
        if (const Facts known = GetMarket().GetFacts(other)) benchmarks.push_back({MakeInfo(*known), isShown});
    }
    return benchmarks;
}

std::vector<CString> RvGetSymbolRelationID(const CString& id, Relation relation)
{
    std::vector<CString> ids;
    const Facts facts = GetMarket().GetFacts(id);
    if (!facts) return ids;
    for (const auto& [kind, other] : facts->relations) {
        if (kind == relation) ids.push_back(other);
    }
    return ids;
}

std::vector<SymbolInfo> RvGetSymbolRelation(const CString& id, Relation relation)
{
    // Goes through the lookup by ids, so related symbols that the market does not know drop out
    // and the result can be shorter than the list of ids.
    return RvGetSymbolInfos(Join(RvGetSymbolRelationID(id, relation), ","));
}

CString RvGetZelkID(int exchange, const CString& code)
{
    const CString wanted = Trim(code);
    if (wanted.empty()) return "";
    for (const ExchangeInfo& info : GetMarket().GetExchanges()) {
        // With 0 the exchanges are tried in the market's order and the first match wins, be it by
        // id or by trade id.
        if (exchange > 0 && info.id != exchange) continue;
        const Facts facts = GetMarket().GetFacts(wanted + "." + CString(GetExchangeSuffix(info.id)));
        // "2330" on exchange 1 is looked up as "2330.TW". The exchange is checked too, and the id
        // is returned as the facts spell it. Only if this fails is the code tried as a trade id.
        if (facts && facts->exchange == info.id) return facts->id;
        const CString id = GetMarket().FindTradeID(info.id, wanted);
        if (!id.empty()) return id;
    }
    return "";
}

CString RvGetTradeID(const CString& id)
{
    const Facts facts = GetMarket().GetFacts(id);
    return facts ? facts->tradeID : "";
}

std::vector<ExchangeInfo> RvGetExch() { return GetMarket().GetExchanges(); }

std::vector<GroupInfo> RvGetSubGroup(int type, const CString& key)
{
    std::vector<GroupInfo> groups;
    for (const FeedGroup& group : *GetMarket().GetGroups()) {
        if (group.info.id == type && group.parent == key) groups.push_back(group.info);
    }
    return groups;
}

std::vector<SymbolInfo> RvGetGroupSymbol(int type, const CString& key)
{
    for (const FeedGroup& group : *GetMarket().GetGroups()) {
        // The first group of this type and key decides; its parent is not compared.
        if (group.info.id == type && group.info.key == key) return RvGetSymbolInfos(Join(group.symbols, ","));
    }
    return {};
}

// --- Quotes without keys

int RvAddQuote(const CString& ids)
{
    // The empty list has to exist first, because RvUpdateQuote refuses a handle it does not find.
    quoteLists[++lastList];
    RvUpdateQuote(lastList, ids);
    return lastList;
}

bool RvUpdateQuote(int handle, const CString& ids)
{
    const auto list = quoteLists.find(handle);
    if (list == quoteLists.end()) return false;
    const std::vector<SymbolPtr> before = std::exchange(list->second, FindAll(ids));
    // The new list is wanted before the old one is released, so a symbol in both, such as B when
    // "A,B" becomes "B,C", is wanted throughout.
    GetMarket().Want(list->second);
    GetMarket().Release(before);
    return true;
}

void RvRemoveQuote(int handle)
{
    // An unknown handle extracts nothing and is ignored.
    if (const auto list = quoteLists.extract(handle)) GetMarket().Release(list.mapped());
}

int RvBackProcAllItems(const CString& ids)
{
    std::vector<SymbolPtr> symbols = FindAll(ids);
    std::erase_if(symbols, [](const SymbolPtr& symbol) { return GetMarket().IsClosed(*symbol); });
    // Also true when no symbol is left, 0 being equal to 0, so unknown ids start no job. Handles
    // begin at 1, which keeps 0 free for this answer.
    if (GetMarket().CountLoaded(symbols) == std::ssize(symbols)) return 0;
    const int job = ++lastJob;
    // The thread starts inside the constructor and may report before the job is in the map. Judge
    // still finds it, as it runs on the thread that is busy here.
    jobs.emplace(job, std::make_unique<LoadJob>(job, std::move(symbols)));
    return job;
}

void RvBackProcAbort(int job) { jobs.erase(job); }
// Returns the patience so far, so that a caller can put it back.
int RvSetLoadPatience(int milliseconds) { return std::exchange(loadPatience, milliseconds); }

// --- News and pages

std::vector<NewsProvider> RvGetNewsProviderInfos() { return *GetMarket().GetArchive().GetNewsProviders(); }
std::vector<NewsCategory> RvGetNewsCategoryInfos() { return *GetMarket().GetArchive().GetNewsCategories(); }

std::vector<NewsDay> RvGetNewsSymbolInfos(const CString& provider)
{
    return *GetMarket().GetArchive().GetNewsDays(provider);
}

std::vector<NewsHeadlineRec> RvGetNewsHeadline(const CString& provider, int date)
{
    return *GetMarket().GetArchive().GetNews(provider, date);
}

std::vector<NewsHeadlineRec> RvGetStockNewsHeadline(const CString& id, int until, int days)
{
    return *GetMarket().GetArchive().GetStockNews(id, until, days);
}

std::optional<CString> RvGetNewsDetail(const CString& provider, int date, int sequence)
{
    return *GetMarket().GetArchive().GetArticle(provider, date, sequence);
}

CString RvGetHtmlData(const CString& first, const CString& second, const CString& third)
{
    return *GetMarket().GetArchive().GetHtmlData(first, second, third);
}

// --- Callbacks

void RvSetMsgEvent(RvMsgEvent event) { GetMarket().GetCallbacks().SetMsgEvent(event); }
void RvSetAlertListEvent(RvAlertListEvent event) { GetMarket().GetCallbacks().SetAlertListEvent(event); }
void RvAddAlertList(const CString& list) { GetMarket().AddAlertList(list); }
void RvRemoveAlertList(const CString& list) { GetMarket().RemoveAlertList(list); }
