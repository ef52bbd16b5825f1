// All headlines that the customer may read. It lives as long as a window uses it, and follows the market data service;
// whatever changes is told once for many changes.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "RvProxy/Notify.h"
#include "kyUtil/NotifyWndList.h"
#include "news/store/HeadlineRowList.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

// To the windows that follow it: headlines, providers or categories are others now.
inline constexpr Message<void()> WM_NEWSCHANGED{0x612};

class CNewsCage : public CWnd
{
public:
    static std::shared_ptr<CNewsCage> Get();
    CNewsCage();
    ~CNewsCage() override;

    void AddNotifyWnd(HWND window) { windows_.Add(window); }
    void RemoveNotifyWnd(HWND window) { windows_.Remove(window); }

    // Empty until the service has answered.
    const std::vector<NewsProvider>& GetProviders() const { return providers_; }
    const std::vector<NewsCategory>& GetCategories() const { return categories_; }
    std::span<const HeadlinePtr> GetHeadlines() const { return headlines_; } // the newest first

    int GetLatestNewsDate() const { return headlines_.empty() ? 0 : headlines_.front()->date; }

    // Asks the service again. What is there stays until the answer differs. Empty: all providers.
    void Reload(const std::vector<CString>& providers);

private:
    int OnRvNotify(const RvNotify& notify);
    void Follow(const RvNotify& notify);
    void OnKysNews(const KYSNotify& notify);
    void OnPauseOver() { windows_.Send(WM_NEWSCHANGED()); }
    void TellSoon();
    void Load();
    void LoadProviders();
    void LoadDay(const CString& provider, int date);
    void TakeDay(const CString& provider, int date, std::vector<HeadlinePtr> headlines);

    using Day = std::pair<CString, int>; // provider and date
    std::vector<NewsProvider> providers_;
    std::vector<NewsCategory> categories_;
    std::map<Day, int> days_; // with the number of headlines that were loaded
    std::vector<HeadlinePtr> headlines_;
    CNotifyWndList windows_;
    CTimer pause_{this, &CNewsCage::OnPauseOver};
};
