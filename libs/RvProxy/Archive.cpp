#include "RvProxy/Archive.h"

#include "RvProxy/BarStore.h"
#include "RvProxy/Market.h"
#include "RvProxy/Reload.h"

struct CArchive::Kept {
    std::shared_ptr<const void> answer; // null: none yet
    std::function<void(IFeed&)> ask;
    std::vector<RvNotify> notifies; // what its news is told with
    bool isAsked = false;
    bool isOutdated = false; // the answer still serves until the next one has come
    std::size_t size = 0;
    int lastUse = 0;
};

namespace
{
template <class Answer>
bool IsEmpty(const Answer& answer)
{
    if constexpr (requires { answer.empty(); }) return answer.empty();
    else if constexpr (requires { answer.GetCount(); }) return answer.GetCount() == 0;
    else return answer == Answer();
}

// What is answered as long as the feed has not answered yet.
template <class Answer>
const std::shared_ptr<const Answer>& GetNoneYet()
{
    static const auto none = std::make_shared<const Answer>();
    return none;
}

template <class Answer>
bool AreSame(const Answer& first, const Answer& second)
{
    return first == second;
}
bool AreSame(const Ticks& first, const Ticks& second) { return first.GetCount() == second.GetCount(); }

template <class Answer>
std::size_t GetSize(const Answer& answer)
{
    constexpr std::size_t kSmall = 1000;
    if constexpr (requires { answer.data(); }) return kSmall + answer.size() * sizeof *answer.data();
    else if constexpr (requires { answer.GetCount(); }) return kSmall + answer.GetCount() * std::size_t{40};
    else return kSmall;
}

// The kind of question comes first, so that all of a kind lie side by side.
template <class... Parts>
CString MakeKey(std::string_view kind, const Parts&... parts)
{
    CString key(kind);
    ((key += '\n', key += FormatValue(parts).ToText()), ...);
    return key;
}

// Page data is kept as a data set that no symbol has.
constexpr int kPageDataSet = -1;
CString MakePageDataID(const CString& first, const CString& second) { return first + '\n' + second; }

RvNotify MakeSymbolNotify(RvCode code, const CString& id) { return RvNotify(code).SetText(0, 20, id); }

RvNotify MakeNewsNotify(RvCode code, const CString& provider, int date, int sequence, int count)
{
    return RvNotify(code)
        .SetText(0, 5, provider)
        .SetText(5, 9, date ? Format("%08d", date) : "")
        .SetInt(16, sequence)
        .SetInt(20, count);
}
} // namespace

CArchive::CArchive(CMarket& market) : market_(market) {}
CArchive::~CArchive() = default;

template <class Answer, class Question>
CArchive::Ptr<Answer> CArchive::Get(const CString& key, const RvNotify& notify, Question question)
{
    const std::scoped_lock guard(lock_);
    std::unique_ptr<Kept>& kept = kept_[key];
    if (!kept) {
        kept = std::make_unique<Kept>();
        kept->ask = [this, key, question](IFeed& feed) {
            const auto answer = std::make_shared<const Answer>(question(feed));
            if (IsEmpty(*answer) && !market_.IsConnected()) return; // cut short: AskAgain follows
            const std::scoped_lock lock(lock_);
            const auto asked = kept_.find(key);
            if (asked == kept_.end()) return;
            Kept& own = *asked->second;
            const auto before = std::static_pointer_cast<const Answer>(std::exchange(own.answer, answer));
            own.isAsked = false;
            if (own.isOutdated) Ask(own); // it changed again while the feed answered
            MakeRoom(own, GetSize(*answer));
            constexpr bool kIsAwaited = // a chart says that it waits, and has to hear of any answer
                std::is_same_v<Answer, std::vector<KYHistData>> || std::is_same_v<Answer, std::vector<TAData>>;
            if (!kIsAwaited && (before ? AreSame(*before, *answer) : IsEmpty(*answer))) return;
            for (const RvNotify& news : own.notifies)
                market_.GetAnnouncer().Add({.notify = news});
        };
    }
    kept->lastUse = ++uses_;
    const auto isSame = [&](const RvNotify& known) {
        return std::ranges::equal(std::span(known.GetData(), RvNotify::kSize),
                                  std::span(notify.GetData(), RvNotify::kSize));
    };
    if (std::ranges::none_of(kept->notifies, isSame)) kept->notifies.push_back(notify);
    if (!kept->answer || kept->isOutdated) Ask(*kept);
    return kept->answer ? std::static_pointer_cast<const Answer>(kept->answer) : GetNoneYet<Answer>();
}

void CArchive::Ask(Kept& kept)
{
    if (std::exchange(kept.isAsked, true)) return;
    kept.isOutdated = false;
    market_.Ask(kept.ask);
}

// Whoever browses through all stocks must not fill the memory with their minutes: what was not used for the longest
// time goes, and is asked for again when somebody wants it.
void CArchive::MakeRoom(Kept& added, std::size_t size)
{
    constexpr std::size_t kMost = 200'000'000;
    size_ += size - std::exchange(added.size, size);
    while (size_ > kMost) {
        const auto oldest = std::ranges::min_element(kept_, {}, [&](const auto& kept) {
            const bool isFree = kept.second->size > 0 && kept.second.get() != &added;
            return isFree ? kept.second->lastUse : std::numeric_limits<int>::max();
        });
        if (oldest->second->size == 0 || oldest->second.get() == &added) return;
        size_ -= oldest->second->size;
        kept_.erase(oldest);
    }
}

CArchive::Ptr<DataTable> CArchive::GetInfoSet(int set)
{
    return Get<DataTable>(MakeKey("infoset", set),
                          RvNotify(RvCode::InfoDataChange).SetShort(0, set),
                          [set](IFeed& feed) { return feed.GetInfoSet(set); });
}

CArchive::Ptr<DataTable> CArchive::GetDataSet(const CString& id, int set, const CString& key)
{
    return Get<DataTable>(MakeKey("dataset", id, set, key),
                          MakeSymbolNotify(RvCode::DBDataChange, id).SetInt(20, set),
                          [=](IFeed& feed) { return feed.GetDataSet(id, set, key); });
}

CArchive::Ptr<std::vector<KYHistData>> CArchive::GetBars(const CString& id, BarKind kind, int frequency)
{
    return Get<std::vector<KYHistData>>(MakeKey("bars", id, static_cast<int>(kind)),
                                        MakeSymbolNotify(RvCode::HistDataChange, id).SetShort(20, frequency),
                                        [=](IFeed& feed) { return CBarStore::Get().Load(feed, id, kind); });
}

// Those of the day before serve until then.
bool CArchive::AreBarsComing(const CString& id, BarKind kind)
{
    const std::scoped_lock guard(lock_);
    const auto kept = kept_.find(MakeKey("bars", id, static_cast<int>(kind)));
    return kept != kept_.end() && (!kept->second->answer || kept->second->isAsked);
}

CArchive::Ptr<std::vector<TAData>> CArchive::GetIndicator(const CString& id, int type, int frequency,
                                                          const CString& parameters)
{
    return Get<std::vector<TAData>>(
        MakeKey("indicator", id, type, frequency, parameters),
        MakeSymbolNotify(RvCode::TADataChange, id).SetShort(20, type).SetShort(22, frequency),
        [=](IFeed& feed) { return feed.GetIndicator(id, type, frequency, parameters); });
}

static RvNotify MakeDayNotify(const CString& id, int date)
{
    constexpr int kTickFrequency = 1;
    return MakeSymbolNotify(RvCode::DayTicks, id).SetShort(20, kTickFrequency).SetInt(24, date);
}

CArchive::Ptr<Fields> CArchive::GetDayQuote(const CString& id, int date)
{
    return Get<Fields>(MakeKey("dayquote", id, date), MakeDayNotify(id, date), [=](IFeed& feed) {
        return feed.GetDayQuote(id, date);
    });
}

CArchive::Ptr<Ticks> CArchive::GetDayTicks(const CString& id, int kind, int date)
{
    return Get<Ticks>(MakeKey("day", id, kind, date), MakeDayNotify(id, date), [=](IFeed& feed) {
        return feed.GetDayTicks(id, kind, date);
    });
}

CArchive::Ptr<FixPage> CArchive::GetFixPage(const CString& id, int page)
{
    return Get<FixPage>(MakeKey("page", id, page), MakeSymbolNotify(RvCode::SymbolFixPageChange, id), [=](IFeed& feed) {
        return feed.GetFixPage(id, page);
    });
}

CArchive::Ptr<CString> CArchive::GetHtmlData(const CString& first, const CString& second, const CString& third)
{
    return Get<CString>(
        MakeKey("dataset", MakePageDataID(first, second), kPageDataSet, third),
        RvNotify(RvCode::HtmlDataChange).SetText(0, 20, first).SetText(20, 17, second).SetText(37, 257, third),
        [=](IFeed& feed) { return feed.GetHtmlData(first, second, third); });
}

// --- News

CArchive::Ptr<std::vector<NewsProvider>> CArchive::GetNewsProviders()
{
    return Get<std::vector<NewsProvider>>(
        "providers", RvNotify(RvCode::NewsProviderChange), [](IFeed& feed) { return feed.GetNewsProviders(); });
}

CArchive::Ptr<std::vector<NewsCategory>> CArchive::GetNewsCategories()
{
    return Get<std::vector<NewsCategory>>(
        "categories", RvNotify(RvCode::NewsCategoryChange), [](IFeed& feed) { return feed.GetNewsCategories(); });
}

CArchive::Ptr<std::vector<NewsDay>> CArchive::GetNewsDays(const CString& provider)
{
    return Get<std::vector<NewsDay>>(MakeKey("newsdays", provider),
                                     MakeNewsNotify(RvCode::NewsProviderChange, provider, 0, 0, 0),
                                     [=](IFeed& feed) { return feed.GetNewsDays(provider); });
}

CArchive::Ptr<std::vector<NewsHeadlineRec>> CArchive::GetNews(const CString& provider, int date)
{
    return Get<std::vector<NewsHeadlineRec>>(MakeKey("news", provider, date),
                                             MakeNewsNotify(RvCode::NewsTickList, provider, date, 1, 0),
                                             [=](IFeed& feed) { return feed.GetNews(provider, date); });
}

CArchive::Ptr<std::vector<NewsHeadlineRec>> CArchive::GetStockNews(const CString& id, int until, int days)
{
    return Get<std::vector<NewsHeadlineRec>>(MakeKey("stocknews", id, until, days),
                                             MakeSymbolNotify(RvCode::StockNewsHeadline, id),
                                             [=](IFeed& feed) { return feed.GetStockNews(id, until, days); });
}

CArchive::Ptr<std::optional<CString>> CArchive::GetArticle(const CString& provider, int date, int sequence)
{
    return Get<std::optional<CString>>(
        MakeKey("article", provider, date, sequence),
        MakeNewsNotify(RvCode::NewsDetail, provider, date, sequence, 1),
        [=](IFeed& feed) { return std::optional(feed.GetArticle(provider, date, sequence)); });
}

void CArchive::OnNews(const NewsHeadlineRec& headline)
{
    Outdate(MakeKey("newsdays", headline.provider));
    {
        const std::scoped_lock guard(lock_);
        const auto kept = kept_.find(MakeKey("news", headline.provider, headline.date));
        if (kept != kept_.end() && kept->second->isAsked) kept->second->isOutdated = true; // the answer may lack it
        if (kept != kept_.end() && kept->second->answer) {
            using Headlines = std::vector<NewsHeadlineRec>;
            const auto known = std::static_pointer_cast<const Headlines>(kept->second->answer);
            if (std::ranges::find(*known, headline.sequence, &NewsHeadlineRec::sequence) != known->end()) return;
            auto all = std::make_shared<Headlines>(*known);
            all->push_back(headline);
            kept->second->answer = all;
        }
    }
    market_.GetAnnouncer().Add(
        {.notify = MakeNewsNotify(RvCode::NewsTick, headline.provider, headline.date, headline.sequence, 1)});
}

// --- Changes

void CArchive::Remove(const CString& key)
{
    const std::scoped_lock guard(lock_);
    const auto kept = kept_.find(key);
    if (kept == kept_.end()) return;
    size_ -= kept->second->size;
    kept_.erase(kept);
}

void CArchive::RemoveDataSet(const CString& id, int set, const CString& key)
{
    Remove(MakeKey("dataset", id, set, key));
}

void CArchive::Clear()
{
    const std::scoped_lock guard(lock_);
    kept_.clear();
    size_ = 0;
}

// What somebody asked for is asked for again at once, and told when it is different.
void CArchive::Outdate(std::string_view beginning)
{
    const std::scoped_lock guard(lock_);
    for (auto kept = kept_.lower_bound(CString(beginning)); kept != kept_.end(); ++kept) {
        const std::string_view key = kept->first;
        if (!key.starts_with(beginning)) break;
        if (key.size() > beginning.size() && key[beginning.size()] != '\n') continue;
        kept->second->isOutdated = true;
        Ask(*kept->second);
    }
}

void CArchive::OnInfoSetChanged(int set) { Outdate(MakeKey("infoset", set)); }
void CArchive::OnDataSetChanged(const CString& id, int set) { Outdate(MakeKey("dataset", id, set)); }
void CArchive::OnFixPageChanged(const CString& id, int page) { Outdate(MakeKey("page", id, page)); }
void CArchive::OnHtmlDataChanged(const CString& first, const CString& second)
{
    OnDataSetChanged(MakePageDataID(first, second), kPageDataSet);
}

void CArchive::ReloadNews(const CString& provider)
{
    for (const char* const table : {"providers", "categories"})
        if (provider.empty()) Outdate(table);
    for (const char* const kind : {"newsdays", "news", "article"})
        Outdate(provider.empty() ? CString(kind) : MakeKey(kind, provider));
    Outdate("stocknews");
}

void RvClearHtmlData(const CString& first, const CString& second, const CString& third)
{
    CMarket::Get().GetArchive().RemoveDataSet(MakePageDataID(first, second), kPageDataSet, third);
}

bool RvHaveCome(const std::vector<TAData>& figures) { return &figures != GetNoneYet<std::vector<TAData>>().get(); }
bool RvHaveHeadlinesCome(const CString& provider, int date)
{
    return CMarket::Get().GetArchive().GetNews(provider, date) != GetNoneYet<std::vector<NewsHeadlineRec>>();
}

void RvReloadDataSet(const CString& id, int set) { CMarket::Get().GetArchive().OnDataSetChanged(id, set); }
void RvReloadNews(const CString& provider) { CMarket::Get().GetArchive().ReloadNews(provider); }
void RvReloadFixPage(const CString& id, int page) { CMarket::Get().GetArchive().OnFixPageChanged(id, page); }

// Bars and the like are asked for again when somebody looks at them next.
void CArchive::BeginDay()
{
    const std::scoped_lock guard(lock_);
    for (const auto& [key, kept] : kept_)
        kept->isOutdated = true;
}

void CArchive::AskAgain()
{
    const std::scoped_lock guard(lock_);
    for (const auto& [key, kept] : kept_) {
        const bool isAwaited = std::exchange(kept->isAsked, false) || !kept->answer;
        kept->isOutdated = true;
        if (isAwaited) Ask(*kept);
    }
}
