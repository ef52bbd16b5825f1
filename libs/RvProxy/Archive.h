// What the feed answers on request, kept for the next one who asks. Every operation answers at once with what is
// there; the rest is asked for, once, and announced when it has come and is new.
#pragma once

#include "RvProxy/Notify.h"
#include "RvProxy/Ticks.h"

#include <map>
#include <mutex>
#include <optional>

class CMarket;

enum class BarKind { Days, AdjustedDays, Minutes };

class CArchive
{
public:
    template <class Answer>
    using Ptr = std::shared_ptr<const Answer>; // never null; empty when there is nothing, or nothing yet

    explicit CArchive(CMarket& market);
    ~CArchive();

    Ptr<DataTable> GetInfoSet(int set);                                        // InfoDataChange follows
    Ptr<DataTable> GetDataSet(const CString& id, int set, const CString& key); // DBDataChange
    Ptr<std::vector<KYHistData>> GetBars(const CString& id, BarKind kind,
                                         int frequency); // HistDataChange, also for none
    bool AreBarsComing(const CString& id, BarKind kind); // asked for, and not answered yet, also anew
    Ptr<std::vector<TAData>> GetIndicator(const CString& id, int type, int frequency, const CString& parameters);
    Ptr<Fields> GetDayQuote(const CString& id, int date);                                        // DayTicks
    Ptr<Ticks> GetDayTicks(const CString& id, int kind, int date);                               // DayTicks
    Ptr<FixPage> GetFixPage(const CString& id, int page);                                        // SymbolFixPageChange
    Ptr<CString> GetHtmlData(const CString& first, const CString& second, const CString& third); // HtmlDataChange

    Ptr<std::vector<NewsProvider>> GetNewsProviders(); // NewsProviderChange
    Ptr<std::vector<NewsCategory>> GetNewsCategories();
    Ptr<std::vector<NewsDay>> GetNewsDays(const CString& provider);
    Ptr<std::vector<NewsHeadlineRec>> GetNews(const CString& provider, int date);
    Ptr<std::vector<NewsHeadlineRec>> GetStockNews(const CString& id, int until, int days); // StockNewsHeadline
    // NewsDetail follows, also when there is none: an article can be gone.
    Ptr<std::optional<CString>> GetArticle(const CString& provider, int date, int sequence);

    void RemoveDataSet(const CString& id, int set, const CString& key);

    void Clear();

    // --- Told by the feed.
    void OnInfoSetChanged(int set);
    void OnDataSetChanged(const CString& id, int set);
    void OnFixPageChanged(const CString& id, int page);
    void OnHtmlDataChanged(const CString& first, const CString& second);
    void OnNews(const NewsHeadlineRec& headline);
    void ReloadNews(const CString& provider); // empty: all
    void BeginDay();                          // the day before is history now
    void AskAgain();                          // after a connection, for what was never answered

private:
    struct Kept;
    template <class Answer, class Question>
    Ptr<Answer> Get(const CString& key, const RvNotify& notify, Question question);
    void Ask(Kept& kept);
    void MakeRoom(Kept& added, std::size_t size);
    void Remove(const CString& key);
    void Outdate(std::string_view beginning);

    CMarket& market_;
    std::mutex lock_;
    std::map<CString, std::unique_ptr<Kept>> kept_; // by what was asked for
    std::size_t size_ = 0;
    int uses_ = 0;
};
