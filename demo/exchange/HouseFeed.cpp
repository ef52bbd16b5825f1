/*
 * Plays a data feed out of the simulated market. Requests to subscribe are queued as wishes and
 * carried out by the feed's own thread, which in each round looks at the clock, takes the wishes
 * and tells the receiver what changed since the round before. Requests for tables and history are
 * reckoned for the caller and answered directly, most of them on a worker that the caller stops
 * waiting for when the line is cut. Watches hold what was last told of each wanted symbol and are
 * built anew when the model or the day changes. Counters shared by all feeds let HasToldAll find
 * out whether everything has been delivered.
 */
#include "exchange/HouseFeed.h"

#include "clock/Calendar.h"
#include "exchange/AfterHours.h"
#include "exchange/Alerts.h"
#include "exchange/FixPages.h"
#include "exchange/History.h"
#include "exchange/HongKong.h"
#include "exchange/Messages.h"
#include "exchange/News.h"
#include "exchange/QuoteMaker.h"
#include "exchange/Sensors.h"
#include "exchange/Symbols.h"
#include "exchange/Watch.h"

#include "RvProxy/Market.h"
#include "RvProxy/SymbolGroups.h"
#include "core/Thread.h"

#include <functional>
#include <set>

namespace house
{
namespace
{
constexpr int kStep = 50; // milliseconds between two looks at the clock
constexpr int kBusyStep = 2;
constexpr int kNobodyAsked = -1;
constexpr const char* kPageData = "Market";
constexpr const char* kPageClock = "Clock";

// Connect takes this value and puts 0 back, so a pause set by SlowNextTables holds for the next
// connection only.
std::atomic<int> nextTablePause = 0;

Ticks GetNewest(const Ticks& entries)
{
    Ticks newest;
    if (entries.GetCount() > 0) newest.Append(entries, entries.GetCount() - 1);
    return newest;
}

// How far the feed has come.
constexpr Time kForGood{.date = 99991231};
// Wish raises the first counter, and the second follows only when the effects of a wish have been
// told. They are equal when nothing is open, so a wish that is thrown away must be counted as
// fulfilled too.
std::atomic<int> wished = 0;
std::atomic<int> fulfilled = 0;
std::atomic<Time> toldUntil = kForGood; // without a listener

// All telling happens on the feed's own thread; calls of the library only leave a wish there.
class HouseFeed final : public IFeed
{
public:
    HouseFeed(Market& market, FeedSpeed speed) : market_(market), speed_(speed) {}
    ~HouseFeed() override { Disconnect(); }

    void Connect(const FeedLogin&, IFeedReceiver& receiver) override
    {
        // An earlier connection must have ended before its receiver is replaced. Everything that
        // Run or Reckon looks at is set before the thread starts, and toldUntil goes back to the
        // beginning so that HasToldAll waits for the first round of this connection.
        Disconnect();
        receiver_ = &receiver;
        tablePause_ = nextTablePause.exchange(0);
        left_.ResetEvent();
        toldUntil = Time{};
        thread_ = CWorkerThread([this](const CEvent& stop) { Run(stop); });
    }

    void Disconnect() override
    {
        // Order matters here. The event comes first, so that waiting callers and the round in
        // progress give up early; then the thread is ended, and only after that can the members
        // that belong to it be cleared without a lock.
        left_.SetEvent();
        thread_ = {};
        // Wishes that came too late to be carried out are counted as well, or wished would stay
        // ahead of fulfilled for good.
        fulfilled += static_cast<int>(std::ssize(DrawWishes()));
        toldUntil = kForGood;
        watches_.clear();
        alerts_.clear();
        wantedPages_.clear();
        model_ = nullptr;
    }

    void AddQuotes(const std::vector<CString>& ids) override
    {
        // The ids are copied into the wish, since it runs later and on another thread than this
        // call.
        Wish([this, ids] {
            for (const CString& id : ids) {
                if (HasLivingPage(id)) wantedPages_.insert(id);
                if (Watch* watch = TakeWatch(id)) {
                    watch->wantsQuote = true;
                    TellQuote(*watch);
                }
            }
        });
    }

    void RemoveQuotes(const std::vector<CString>& ids) override
    {
        Wish([this, ids] {
            for (const CString& id : ids) {
                wantedPages_.erase(id);
                if (Watch* watch = FindWatch(id)) watch->wantsQuote = false;
                DropUnwanted(id);
            }
        });
    }

    void AddTicks(const CString& id, int kind, int from) override
    {
        Wish([this, id, kind, from] {
            Watch* watch = TakeWatch(id);
            // TakeWatch may have made a watch just for this request. If the symbol has no such
            // kind of entries, DropUnwanted removes it again, unless somebody wants it for
            // something else.
            if (!watch || !(HasTicks(watch->quote, kind) || HasOrderList(watch->quote, kind))) return DropUnwanted(id);
            // The series remembers how many entries the client has. Starting at from makes
            // TellTicks send only what follows.
            watch->series[kind] = from;
            TellTicks(*watch, kind);
        });
    }

    void RemoveTicks(const CString& id, int kind) override
    {
        Wish([this, id, kind] {
            if (Watch* watch = FindWatch(id)) watch->series.erase(kind);
            DropUnwanted(id);
        });
    }

    void AddAlertList(const CString& list) override
    {
        Wish([this, list] {
            // An empty place makes the list be told from its first alert, also when it was already
            // there.
            alerts_[list] = {};
            TellAlerts();
        });
    }
    void RemoveAlertList(const CString& list) override
    {
        Wish([this, list] { alerts_.erase(list); });
    }

    std::vector<ExchangeInfo> GetExchanges() override { return ListExchanges(); }
    std::vector<FeedSymbol> GetSymbols(int exchange) override
    {
        // Waiting on left_ rather than sleeping lets Disconnect cut the pause short.
        if (tablePause_ > 0) left_.Wait(tablePause_);
        return Reckon([=](const Model& model) { return ListSymbols(model, exchange); });
    }
    std::vector<SpreadRule> GetSpreadRules() override { return ListSpreadRules(); }
    std::vector<FeedGroup> GetGroups() override { return ListGroups(market_.GetModel()->GetListing()); }

    std::vector<KYHistData> GetDays(const CString& id, int since) override
    {
        return Reckon([=](const Model& model) { return house::GetDays(model, id, since); });
    }
    std::vector<KYHistData> GetMinutes(const CString& id, int since) override
    {
        return Reckon([=](const Model& model) { return house::GetMinutes(model, id, since); });
    }
    std::vector<KYHistData> GetAdjustedDays(const CString& id, int since) override
    {
        return Reckon([=](const Model& model) { return house::GetAdjustedDays(model, id, since); });
    }
    std::vector<TAData> GetIndicator(const CString& id, int type, int, const CString& parameters) override
    {
        return Reckon([=](const Model& model) { return house::GetIndicator(model, id, type, parameters); });
    }
    Fields GetDayQuote(const CString& id, int date) override
    {
        return Reckon([=](const Model& model) { return house::GetDayQuote(model, id, date); });
    }
    Ticks GetDayTicks(const CString& id, int kind, int date) override
    {
        return Reckon([=](const Model& model) { return house::GetDayTicks(model, id, kind, date); });
    }

    std::vector<NewsProvider> GetNewsProviders() override { return ListNewsProviders(); }
    std::vector<NewsCategory> GetNewsCategories() override { return ListNewsCategories(); }
    std::vector<NewsDay> GetNewsDays(const CString& provider) override { return ListNewsDays(provider, Now()); }
    std::vector<NewsHeadlineRec> GetNews(const CString& provider, int date) override
    {
        return Reckon([=](const Model& model) { return ListNews(model, provider, date, Now()); });
    }
    std::vector<NewsHeadlineRec> GetStockNews(const CString& id, int until, int days) override
    {
        return Reckon([=](const Model& model) { return ListStockNews(model, id, until, days, Now()); });
    }
    CString GetArticle(const CString& provider, int date, int sequence) override
    {
        return WriteArticle(*market_.GetModel(), provider, date, sequence);
    }

    DataTable GetInfoSet(int set) override
    {
        return Reckon([=](const Model& model) { return house::GetInfoSet(model.GetListing(), set); });
    }
    DataTable GetDataSet(const CString& id, int set, const CString& key) override
    {
        return Reckon([=](const Model& model) {
            const int place = model.GetListing().Find(id);
            return place < 0 ? DataTable{} : house::GetDataSet(model, place, set, key);
        });
    }
    FixPage GetFixPage(const CString& id, int page) override
    {
        // This runs on the caller's thread, so it takes the model from the market and not model_,
        // which belongs to the feed's thread. The short note comes first and is empty for all but
        // Hong Kong's stocks; the numbered page is tried after it.
        if (const FixPage note = WriteStockNote(*market_.GetModel(), id, page); !note.text.empty()) return note;
        if (page != kFixPageNumber) return {};
        const Time now = Now();
        // Noting the time of reading is what lets TellPages report the page as changed in a later
        // second. The note is used up by that report, so a page has to be read again before it is
        // reported again.
        Wish([this, id, now] { pages_[id] = now; });
        return WriteFixPage(*market_.GetModel(), id, now);
    }

    // What pages can ask for: the market's time of day, as it was when it was fetched ("Time") or as it is ("Clock").
    CString GetHtmlData(const CString& first, const CString& second, const CString&) override
    {
        if (first != kPageData || (second != "Time" && second != kPageClock)) return {};
        const int minute = Now().millisecond / 60'000;
        if (second == kPageClock) Wish([this, minute] { toldMinute_ = minute; });
        return Format("%02d:%02d", minute / 60, minute % 60);
    }

private:
    // What may take long. Whoever cuts the line doesn't wait for it: it is reckoned to its end, but for nobody.
    template <class Work, class Answer = std::invoke_result_t<Work, const Model&>>
    Answer Reckon(Work work)
    {
        if (left_.IsSet()) return work(*market_.GetModel()); // without a line nobody can cut it
        // The answer is shared with the worker, because the worker may still be writing it after
        // this call has returned empty-handed.
        const auto answer = std::make_shared<Answer>();
        reckoning_ = CWorkerThread(
            [this, answer, work = std::move(work)](const CEvent&) { *answer = work(*market_.GetModel()); });
        // Index 0 stands for left_. In that case the answer must not be touched, as the worker may
        // not have ended.
        const bool isLeft = WaitForAny({left_, reckoning_.GetEnded()}) == 0;
        return isLeft ? Answer() : std::move(*answer);
    }

    void Wish(std::function<void()> wish)
    {
        {
            const std::lock_guard guard(lock_);
            wishes_.push_back(std::move(wish));
            ++wished;
        }
        wished_.SetEvent();
    }

    // Those that have come, and none is left.
    std::vector<std::function<void()>> DrawWishes()
    {
        const std::lock_guard guard(lock_);
        // The whole list is handed over at once, so wishes run without the lock and new ones can
        // be added meanwhile. They wait for the next round.
        return std::exchange(wishes_, {});
    }

    void Run(const CEvent& stop);
    bool BearLineBreak(const CEvent& stop);
    int TakeWishes();
    void BeginDay();
    void Tell(Time before);
    void TellChange(Watch& watch);
    void TellQuote(const Watch& watch);
    void TellNews(Time before);
    void TellAlerts();
    void TellPages();
    void TellBooks();
    void TellTicks(Watch& watch, int kind);
    Watch* FindWatch(const CString& id); // null: nobody wants the symbol
    // A new one when there is none yet. Null for what is not listed, and once the line is cut.
    Watch* TakeWatch(const CString& id);
    void DropUnwanted(const CString& id);

    Market& market_;
    const FeedSpeed speed_;
    IFeedReceiver* receiver_ = nullptr;

    std::mutex lock_;
    std::vector<std::function<void()>> wishes_;
    const CEvent wished_;

    // Only the feed's thread.
    std::shared_ptr<const Model> model_;
    std::map<int, Watch> watches_; // by place in the listing
    QuoteMaker quotes_;
    std::map<CString, AlertPlace> alerts_; // lists, and how much of them was told
    Sensors sensors_;
    int toldMinute_ = kNobodyAsked; // that pages were told as the time
    std::map<CString, Time> pages_; // symbols whose numbered page was read, and when
    std::set<CString> wantedPages_;
    std::int64_t busySince_ = 0;
    std::int64_t busyTold_ = 0; // books
    int busyWatch_ = 0;         // the last that was told one
    int busyBook_ = 0;
    Time now_;
    // The last second in which the clock was told; -1 matches none, so the first round tells it at
    // once.
    int toldSecond_ = -1;
    std::atomic<int> tablePause_ = 0;
    // It stays set until the next Connect, since several places look at it: a waiting caller, the
    // loop over the watches and TakeWatch. An event that reset itself would be seen by only one of
    // them.
    const CEvent left_{CEvent::Reset::ByHand};
    CWorkerThread reckoning_;

    CWorkerThread thread_; // ends before all that it uses
};

void HouseFeed::Run(const CEvent& stop)
{
    now_ = Now();
    toldSecond_ = -1;
    busySince_ = GetTickCount();
    busyTold_ = 0;
    BeginDay();
    receiver_->OnState(FeedState::Connected);
    const int step = speed_.changesPerSecond > 0 ? kBusyStep : kStep;
    // Index 0 is the stop event. A wish or the end of the step both lead to a round, so wishes are
    // answered without waiting for the step to pass.
    while (WaitForAny({stop, wished_}, step) != 0) {
        if (!BearLineBreak(stop)) return;
        const Time before = std::exchange(now_, Now());
        // Time that runs backwards means that a day is replayed, and another model means that the
        // places in the listing may have changed. In both cases what was told before no longer
        // holds.
        if (now_ < before || market_.GetModel() != model_) BeginDay();
        const int taken = TakeWishes();
        Tell(before);
        // Only now are the wishes fulfilled, after Tell has sent what they led to. The time
        // follows last, so that HasToldAll never sees a round as done while it is still telling.
        fulfilled += taken;
        toldUntil = now_;
    }
}

// False: the feed is to stop meanwhile.
bool HouseFeed::BearLineBreak(const CEvent& stop)
{
    const int pause = market_.TakeLineBreak();
    if (pause <= 0) return true;
    receiver_->OnState(FeedState::Lost);
    for (std::int64_t end = GetTickCount() + pause; GetTickCount() < end;) {
        if (stop.Wait(kStep)) return false;
        // A new break replaces what is left of the old one instead of adding to it: 300 ms asked
        // for 600 ms into a break of 1000 end it after 900. Wishes stay queued meanwhile, and now_
        // stands still, so the next round also tells the news and messages of the break.
        if (const int next = market_.TakeLineBreak(); next > 0) end = GetTickCount() + next;
    }
    receiver_->OnState(FeedState::Connected);
    sensors_.Begin(*receiver_);
    return true;
}

// Answers with their number. They count as fulfilled once all that they lead to is told.
int HouseFeed::TakeWishes()
{
    const std::vector<std::function<void()>> wishes = DrawWishes();
    for (const auto& wish : wishes)
        wish();
    return static_cast<int>(std::ssize(wishes));
}

// All that is new since then.
void HouseFeed::Tell(Time before)
{
    for (auto& [place, watch] : watches_) {
        if (left_.IsSet()) break;
        TellChange(watch);
    }
    TellNews(before);
    for (const CString& message : ListMessages(before, now_))
        receiver_->OnMessage(MsgEvent::Xml, message);
    TellPages();
    if (speed_.changesPerSecond > 0) TellBooks();
    // What follows goes out once a second, though rounds come far more often. The exchange stores
    // the new second and compares the old one in one step.
    if (std::exchange(toldSecond_, now_.Second()) == now_.Second()) return;
    receiver_->OnClock(now_.date, now_.Clock());
    TellAlerts();
    sensors_.Tell(*model_, now_, *receiver_);
}

// A page grows old with each second, as long as somebody wants its symbol, and a clock with each minute.
void HouseFeed::TellPages()
{
    if (toldMinute_ != kNobodyAsked && toldMinute_ != now_.millisecond / 60'000) {
        toldMinute_ = kNobodyAsked; // the answer comes with the next question
        receiver_->OnHtmlDataChanged(kPageData, kPageClock);
    }
    std::erase_if(pages_, [this](const auto& page) {
        const auto& [id, read] = page;
        const bool isOld = read.Second() != now_.Second() && wantedPages_.contains(id);
        if (isOld) receiver_->OnFixPageChanged(id, kFixPageNumber);
        return isOld;
    });
}

// Also a day that is replayed once more: everything is told anew.
void HouseFeed::BeginDay()
{
    receiver_->OnClock(now_.date, now_.Clock()); // or nobody could tell whether the first quotes are today's
    // The old model is kept alive until the end of this method, because the ids of the old watches
    // are read from its listing. It is null on the first call after connecting, when there are no
    // watches either.
    const auto before = std::exchange(model_, market_.GetModel());
    for (const ExchangeInfo& exchange : ListExchanges())
        receiver_->OnTradingDay(exchange.id, exchange.tradingDate);
    if (before && before != model_) { // warrants, futures and options have ended
        const Listing &old = before->GetListing(), &now = model_->GetListing();
        if (old.StocksDay() != now.StocksDay()) receiver_->OnSymbolsChanged(kExchTW);
        if (old.Day() != now.Day()) receiver_->OnSymbolsChanged(kExchTF);
        receiver_->OnGroupsChanged(kSystemGroups);
    }

    for (auto& [list, told] : alerts_) {
        told = {};
        receiver_->OnAlerts(list, 0, {}); // its day begins
    }
    sensors_.Begin(*receiver_);
    // The keys are places in the old listing, so each watch is made again from its symbol's id.
    // Symbols that are no longer listed or have no tape drop out at this point.
    for (auto& [place, old] : std::exchange(watches_, {})) {
        const CString& id = before->GetListing()[place].id;
        Watch* watch = TakeWatch(id);
        if (!watch) continue;
        watch->wantsQuote = old.wantsQuote;
        if (watch->wantsQuote) TellQuote(*watch);
        for (const auto& [kind, told] : old.series) {
            // The entries are listed from 0 and sent as a whole list, which replaces what the
            // client had. Their count becomes the new starting point even for kinds of which only
            // the newest is sent.
            const Ticks entries = ListTicks(watch->quote, kind, 0, watch->Place(now_));
            watch->series[kind] = entries.GetCount();
            if (HasOrderList(watch->quote, kind)) TellTicks(*watch, kind);
            else receiver_->OnTickList(id, kind, IsNewestOnly(watch->quote, kind) ? GetNewest(entries) : entries);
        }
    }
}

Watch* HouseFeed::FindWatch(const CString& id)
{
    // A symbol that is not listed has a negative place, which is never a key of the map, so it
    // ends as null as well.
    const auto known = watches_.find(model_->GetListing().Find(id));
    return known != watches_.end() ? &known->second : nullptr;
}

Watch* HouseFeed::TakeWatch(const CString& id)
{
    if (Watch* known = FindWatch(id)) return known;
    const int place = model_->GetListing().Find(id);
    if (place < 0 || left_.IsSet()) return nullptr;
    Watch watch{.quote = quotes_.Make(*model_, place)};
    if (!watch.quote.tape) return nullptr;
    // The watch has to be brought up to the present before it is stored, so that later rounds see
    // only what happens from now on.
    watch.Begin(now_);
    return &watches_.emplace(place, std::move(watch)).first->second;
}

void HouseFeed::DropUnwanted(const CString& id)
{
    const Watch* watch = FindWatch(id);
    if (watch && !watch->wantsQuote && watch->series.empty()) watches_.erase(model_->GetListing().Find(id));
}

void HouseFeed::TellTicks(Watch& watch, int kind)
{
    const CString& id = watch.quote.security->id;
    // Order lists are sent whole each time and need no count. Other entries go out from where the
    // last ones ended: with 40 told and 3 new ones, the call starts at 40 and the count becomes
    // 43.
    if (HasOrderList(watch.quote, kind))
        return receiver_->OnTickList(id, kind, ListOrders(watch.quote, kind, watch.lots.day.last, watch.Place(now_)));

    int& told = watch.series[kind];
    const Ticks entries = ListTicks(watch.quote, kind, told, watch.Place(now_));
    if (entries.GetCount() == 0) return;
    if (IsNewestOnly(watch.quote, kind)) {
        receiver_->OnTickList(id, kind, GetNewest(entries));
    } else {
        receiver_->OnTicks(id, kind, told, entries);
    }
    told += entries.GetCount();
}

void HouseFeed::TellChange(Watch& watch)
{
    const int place = watch.Place(now_);
    const bool isTraded = watch.lots.Advance(now_);
    const bool tradesOddLots = watch.oddLots.Advance(now_);
    // Advance must stand on the left of the ||, or a trade would keep the opposite side from
    // moving on. The same goes for the lines around it: each takes note of what is new, and so
    // runs before the early return and whether or not a quote is wanted.
    const bool hasNewSpread = watch.opposite.Advance(now_) || (isTraded && watch.quote.opposite);
    const int book = BookNumber(watch.quote, place);
    const bool hasNewBook = std::exchange(watch.book, book) != book;
    const bool hasAfterHours = HasTradedAfterHours(watch.quote, place);
    const bool tradesAfterHours = std::exchange(watch.hasAfterHours, hasAfterHours) != hasAfterHours;
    const bool hasNewOrders = isTraded || hasNewBook;
    const bool hasNewEntries = hasNewOrders || tradesOddLots || tradesAfterHours;
    if (!hasNewEntries && !hasNewSpread) return;

    if (watch.wantsQuote) {
        const char state = StateOf(watch.quote, place);
        // A new state or the first trade after hours changes more than the fields below cover, so
        // the whole quote is sent.
        if (std::exchange(watch.state, state) != state || tradesAfterHours) {
            TellQuote(watch);
        } else {
            Fields changed;
            if (hasNewOrders) changed = BookFields(watch.quote, watch.lots.day.last, place, book);
            if (isTraded) changed.Set(TradeFields(watch.quote, watch.lots.day, place));
            // Odd lots are sent when they trade, and otherwise with every fourth book number, so
            // that they move less often than the book itself.
            if (tradesOddLots || (watch.quote.oddLots && hasNewBook && book % 4 == 0))
                changed.Set(OddLotFields(watch.quote, watch.oddLots.day, place));
            if (hasNewSpread) changed.Set(SpreadFields(watch.quote, watch.lots.day, watch.opposite.day));
            if (!changed.IsEmpty()) receiver_->OnQuote(watch.quote.security->id, changed);
        }
    }
    if (!hasNewEntries) return;
    for (const auto& [kind, told] : watch.series) {
        // Order lists follow only trades and books, so odd lots and trades after hours don't send
        // them again. TellTicks writes to the series while this loop runs over it, which works
        // because the kind is already a key and nothing is inserted.
        if (hasNewOrders || !HasOrderList(watch.quote, kind)) TellTicks(watch, kind);
    }
}

void HouseFeed::TellQuote(const Watch& watch)
{
    Fields quote = AllFields(watch.quote, watch.Place(now_));
    quote.Set(SpreadFields(watch.quote, watch.lots.day, watch.opposite.day));
    receiver_->OnQuote(watch.quote.security->id, quote);
}

// As many as are due, but no more than those of a second: the machine may have slept.
void HouseFeed::TellBooks()
{
    const std::int64_t due = (GetTickCount() - busySince_) * speed_.changesPerSecond / 1000;
    // The total due is reckoned from the start, so fractions are not lost: at 300 a second, 5 ms
    // make 1 and 10 ms make 3. After a sleep of 3 seconds 900 are due, but 300 are sent; busyTold_
    // moves on by all 900, so the rest is dropped and not caught up.
    auto count = std::min<std::int64_t>(due - std::exchange(busyTold_, due), speed_.changesPerSecond);
    const auto isBusy = [](const auto& entry) {
        return entry.second.wantsQuote && entry.second.quote.tape->levelVolume > 0;
    };
    // Without at least one such watch the loop below would never count down and never end.
    if (std::ranges::none_of(watches_, isBusy)) return;
    // The watches take turns, going on behind the last one served, also across rounds. With places
    // 3, 7 and 9 and 7 served last, the next are 9, 3 and 7.
    auto watch = watches_.upper_bound(busyWatch_);
    for (; count > 0; ++watch) {
        if (watch == watches_.end()) watch = watches_.begin();
        if (!isBusy(*watch)) continue;
        const auto& [place, wanted] = *watch;
        receiver_->OnQuote(wanted.quote.security->id,
                           BookFields(wanted.quote, wanted.lots.day.last, wanted.Place(now_), ++busyBook_));
        busyWatch_ = place;
        --count;
    }
}

// The machine may have slept over midnight.
void HouseFeed::TellNews(Time before)
{
    // News is looked through only when the minute changes. The date is compared too, since a sleep
    // of exactly a day would end in the same minute.
    if (before.date == now_.date && before.Second() / 60 == now_.Second() / 60) return;
    const std::pair since(before.date, before.Clock());
    for (const NewsProvider& provider : ListNewsProviders()) {
        for (const NewsDay& day : ListNewsDays(provider.code, now_)) {
            // Days before the last look are skipped as a whole; within the others the date and
            // time of each headline decide. After a sleep from 23:50 to 0:10, both days are read,
            // and only headlines later than 23:50 are told.
            if (day.date < before.date) continue;
            for (const NewsHeadlineRec& headline : ListNews(*model_, provider.code, day.date, now_)) {
                if (std::pair(headline.date, headline.time) > since) receiver_->OnNews(headline);
            }
        }
    }
}

void HouseFeed::TellAlerts()
{
    for (auto& [list, told] : alerts_) {
        // Alerts are numbered from 1, so after 5 told the next is 6. The number must be taken
        // before ReadAlerts, which moves told on.
        const int first = told.count + 1;
        const std::vector<AlertListItem> items = ReadAlerts(*model_, list, told, now_);
        if (!items.empty()) receiver_->OnAlerts(list, first, items);
    }
}
} // namespace

std::unique_ptr<IFeed> MakeFeed(Market& market, FeedSpeed speed) { return std::make_unique<HouseFeed>(market, speed); }
void SlowNextTables(int milliseconds) { nextTablePause = milliseconds; }

// What came last may still lie before the windows. They have taken it when nothing is new at the second look.
bool HasToldAll()
{
    static std::optional<std::pair<int, Time>> seen;
    const bool isIdle = CMarket::Get().IsIdle(); // before the feed: its workers leave wishes there
    // The wishes and the time are read before they are compared with what the feed has done, so a
    // round counts only if it reached this very moment. Without a connection toldUntil lies in the
    // far future and doesn't hold the answer back.
    const std::pair state{wished.load(), Now()};
    const bool isTold = isIdle && fulfilled == state.first && toldUntil.load() >= state.second;
    // Both looks must find the same count of wishes and the same time, so the answer is true only
    // while the market's clock stands still. Any look that finds something open clears seen, and
    // two good ones in a row are needed again.
    return std::exchange(seen, isTold ? std::optional(state) : std::nullopt) == state && isTold;
}
} // namespace house
