/*
 * Gathers the headlines of the readable providers into one list and keeps it up to date. Notices
 * about providers or categories lead to LoadProviders, which compares the days on offer with days_
 * and hands changed ones to LoadDay; notices about headlines go to LoadDay directly. TakeDay alone
 * puts headlines into headlines_. Changes end in TellSoon, whose timer sends one message to the
 * following windows.
 */
#include "news/store/NewsCage.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/Reload.h"
#include "RvProxy/RvProxy.h"
#include "program/FrameMgr.h"
#include "services/KywMgr.h"
#include "symbols/StockMgr.h"

namespace
{
// A login without any of these rights is one without such a list: the service itself knows what it may send. What is
// known of the last customer's is nobody's after his logout.
std::vector<NewsProvider> GetReadableProviders()
{
    if (!KYSIsLogin()) return {};
    const std::vector<RightsRecord> rights = KYSGetLoginInfoAuth(RightsKind::News);
    const std::vector<NewsProvider> all = RvGetNewsProviderInfos();
    std::vector<NewsProvider> allowed = all;
    // A provider stays if a valid right bears its code in whatever case: "bbb" lets "BBB" through.
    std::erase_if(allowed, [&](const NewsProvider& provider) {
        return std::ranges::none_of(rights, [&](const RightsRecord& right) {
            return right.valid && CompareNoCase(right.id, provider.code) == 0;
        });
    });
    return allowed.empty() ? all : allowed;
}

// Meanwhile he goes on reading.
bool IsLoginBeingRenewed() { return !KYSIsLogin() && GetServices() && GetServices()->GetMgrKys().IsRenewing(); }

bool IsUsable(const NewsHeadlineRec& headline)
{
    // A date such as 20261200 has day 0 and is turned down, as is a headline without a title.
    return headline.date / 10000 > 0 && headline.date / 100 % 100 > 0 && headline.date % 100 > 0 &&
           !headline.title.empty();
}
} // namespace

std::shared_ptr<CNewsCage> CNewsCage::Get()
{
    // Weak, so that the cage dies with its last user and the next call makes a new one.
    static std::weak_ptr<CNewsCage> shared;
    std::shared_ptr<CNewsCage> cage = shared.lock();
    if (cage) return cage;
    // Stored before Load, so that a call to Get during loading finds this cage.
    shared = cage = std::make_shared<CNewsCage>();
    cage->Load();
    return cage;
}

CNewsCage::CNewsCage()
{
    On(WM_RVNOTIFY, &CNewsCage::OnRvNotify);
    On(WM_KYSNEWS, &CNewsCage::OnKysNews);
    // Without the window there is no handle to register with the stock manager.
    Create({});
    if (CStockMgr* const stocks = GetStockMgr()) stocks->AddNotifyWnd(GetSafeHwnd());
}

CNewsCage::~CNewsCage()
{
    // Taken off the list while the window still exists.
    if (CStockMgr* const stocks = GetStockMgr()) stocks->RemoveNotifyWnd(GetSafeHwnd());
    DestroyWindow();
}

int CNewsCage::OnRvNotify(const RvNotify& notify)
{
    Follow(notify);
    return 0;
}

void CNewsCage::Follow(const RvNotify& notify)
{
    switch (notify.code) {
    case RvCode::DirectoryChange:
    case RvCode::NewsProviderChange:
    case RvCode::NewsSunrise: return LoadProviders();
    case RvCode::NewsCategoryChange: return Load();
    case RvCode::NewsTick:
    case RvCode::NewsTickList: return LoadDay(CString(notify.GetProvider()), notify.GetNewsDate());
    default: return;
    }
}

// The next customer may read others.
void CNewsCage::OnKysNews(const KYSNotify& notify)
{
    const auto* const status = std::get_if<LoginStatus>(&notify);
    if (!status) return;
    if (*status == LoginStatus::Accepted) return Load();
    if (*status != LoginStatus::LoggedOut || IsLoginBeingRenewed()) return;
    providers_.clear();
    days_.clear();
    headlines_.clear();
    TellSoon();
}

void CNewsCage::TellSoon()
{
    constexpr int kPause = 30;
    // A running pause is not started afresh, so a steady stream of changes cannot put off the
    // message.
    if (!pause_.IsRunning()) pause_.StartOnce(kPause);
}

void CNewsCage::Load()
{
    categories_ = RvGetNewsCategoryInfos();
    LoadProviders();
    TellSoon();
}

// Only days that have changed are read again. Those that a provider no longer offers go.
void CNewsCage::LoadProviders()
{
    if (IsLoginBeingRenewed()) return;
    if (std::vector<NewsProvider> now = GetReadableProviders(); now != providers_) {
        providers_ = std::move(now);
        TellSoon();
    }
    std::map<Day, int> offered;
    for (const NewsProvider& provider : providers_)
        for (const NewsDay& day : RvGetNewsSymbolInfos(provider.code))
            offered[{provider.code, day.date}] = day.count;
    // Walks a copy, since TakeDay with no headlines erases the day from days_.
    for (const Day& day : std::views::keys(std::map(days_)))
        if (!offered.contains(day)) TakeDay(day.first, day.second, {});
    for (const auto& [day, count] : offered) {
        const auto known = days_.find(day);
        // A day with 4 loaded headlines and 5 on offer is read; with 4 on offer it is left alone.
        if (known == days_.end() || known->second != count) LoadDay(day.first, day.second);
    }
}

// While the answer is still on its way the day stays as it is: NewsTickList follows.
void CNewsCage::LoadDay(const CString& provider, int date)
{
    if (std::ranges::count(providers_, provider, &NewsProvider::code) == 0) return;
    if (!RvHaveHeadlinesCome(provider, date)) return;
    std::map<int, HeadlinePtr> bySequence;
    for (NewsHeadlineRec& headline : RvGetNewsHeadline(provider, date)) {
        if (!IsUsable(headline)) continue;
        const int sequence = headline.sequence;
        // Within one provider and day the sequence tells headlines apart; of two with the same
        // one, the later in the answer stays.
        bySequence[sequence] = std::make_shared<NewsHeadlineRec>(std::move(headline));
    }
    const auto values = std::views::values(bySequence);
    TakeDay(provider, date, {values.begin(), values.end()});
}

// In place of what was there of that day.
void CNewsCage::TakeDay(const CString& provider, int date, std::vector<HeadlinePtr> headlines)
{
    if (headlines.empty()) days_.erase({provider, date});
    else days_[{provider, date}] = static_cast<int>(headlines.size());

    const auto isOfDay = [&](const HeadlinePtr& each) { return each->provider == provider; };
    // headlines_ runs from the newest date down, hence std::greater. The range holds that date's
    // headlines of all providers, so those of the others are kept and sorted in with the new ones.
    const auto [first, last] =
        std::ranges::equal_range(headlines_, date, std::greater{}, [](const HeadlinePtr& each) { return each->date; });
    std::vector<HeadlinePtr> day(first, last);
    std::erase_if(day, isOfDay);
    day.insert(day.end(), headlines.begin(), headlines.end());
    std::ranges::sort(day, [](const HeadlinePtr& one, const HeadlinePtr& other) { return IsNewer(*one, *other); });
    const auto isSame = [](const HeadlinePtr& one, const HeadlinePtr& other) { return *one == *other; };
    // Reading a day again without a difference tells nobody.
    if (std::ranges::equal(std::span(first, last), day, isSame)) return;
    // The new day goes where the old one stood; as the date leads the order, the whole list stays
    // sorted.
    headlines_.insert(headlines_.erase(first, last), day.begin(), day.end());
    TellSoon();
}

void CNewsCage::Reload(const std::vector<CString>& providers)
{
    if (providers.empty()) return RvReloadNews({});
    for (const CString& provider : providers)
        RvReloadNews(provider);
}
