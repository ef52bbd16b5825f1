/*
 * Writes a day's news from the model, the date and a sequence number, storing nothing. Tell turns
 * these into a story, so a headline from MakeHeadline and the article from WriteArticle agree
 * though they are made in separate calls. CountUntil decides how many headlines a date has at a
 * given moment, and the lists of days and headlines are built on it. ListStockNews filters what
 * ListNews returns, day by day.
 */
#include "market/News.h"

#include "clock/Calendar.h"
#include "market/Random.h"

#include "core/Time.h"

#include <cmath>

namespace house
{
namespace
{
constexpr const char* kProvider = "HOUSE";
constexpr int kDays = 60;
constexpr int kFirstMinute = 7 * 60;
constexpr int kMinutesBetween = 9;
constexpr int kHeadlines = 72; // a day

enum Category { Market, Company, Industry };
// A Category is the index into both rows, so the three must keep one order.
constexpr std::array kCategories = {"N01", "N02", "N03"};
constexpr std::array kCategoryNames = {"盤勢", "公司", "產業"};

// %s is a company, %d a figure between the two.
struct Template {
    Category category;
    const char* title;
    const char* text;
    int low;
    int high;
};
// The company is passed before the figure, so %s must precede %d in title and text alike. The
// number of rows takes part in the draw in Tell, so adding one changes stories already told.
constexpr Template kTemplates[] = {
    {Company, "%s單月營收年增%d%%", "%s公布上月營收，較去年同期成長%d%%。公司表示，主要客戶拉貨動能延續。", 3, 48},
    {Company, "%s單月營收年減%d%%", "%s公布上月營收，較去年同期減少%d%%。公司預期下季訂單回溫。", 2, 25},
    {Company, "%s董事會擬配發現金股利%d元", "%s董事會通過盈餘分派案，每股擬配發現金股利%d元，待股東會決議。", 1, 9},
    {Company, "%s擴建新廠 投資%d億元", "%s宣布擴建新廠，總投資金額%d億元，預計後年量產。", 3, 90},
    {Company, "%s將於下週召開法人說明會", "%s將於下週召開法人說明會，說明營運概況。", 0, 0},
    {Industry, "%s看旺下季 產能利用率估達%d%%", "%s指出，產業庫存調整已近尾聲，下季產能利用率估達%d%%。", 72, 97},
    {Industry, "%s與供應鏈夥伴簽署%d年長約", "%s與供應鏈夥伴簽署%d年長約，確保料源穩定。", 2, 6},
};

int DateOfNewest(Time now) { return TradingDayDate(ToTradingDay(now.date)); }

int MinuteOf(int sequence) { return kFirstMinute + (sequence - 1) * kMinutesBetween; }

int CountUntil(int date, Time now)
{
    if (!IsTradingDay(date) || date > now.date) return 0;
    if (date < now.date) return kHeadlines;
    // At 7:20 this is 20 / 9 + 1 = 3, for the headlines of 7:00, 7:09 and 7:18. From 17:39 on it
    // stays at 72.
    return std::clamp((now.Second() / 60 - kFirstMinute) / kMinutesBetween + 1, 0, kHeadlines);
}

struct Story {
    CString title;
    CString text;
    CString id;
    Category category;
};

// How the stock market closed on the day before.
Story TellMarket(const Model& model, int day)
{
    const int index = model.GetListing().Find("TSE.TW");
    const auto tape = model.GetTape(index, day - 1);
    const int change = tape->prices.back() - tape->reference;
    // Prices are in hundredths of a point: a close of 2012345 over a reference of 2000000 reads
    // 20123.45點，漲123.45點. The word carries the sign, hence the abs.
    const CString figures =
        Format("%.2f點，%s%.2f點", tape->prices.back() / 100.0, change < 0 ? "跌" : "漲", std::abs(change) / 100.0);
    return {"加權指數前一交易日收" + figures,
            Format("加權指數前一交易日收%s，成交金額%d億元。", figures, tape->totals.back() / 10'000),
            "TSE.TW",
            Market};
}

Story Tell(const Model& model, int date, int sequence)
{
    if (sequence == 1) return TellMarket(model, ToTradingDay(date));
    const Listing& listing = model.GetListing();
    // The draw depends on date and sequence only, which makes a story repeatable. Mixing again for
    // company and figure keeps them from simply following the choice of form.
    const std::uint64_t chance = Mix(static_cast<std::uint64_t>(date), static_cast<std::uint64_t>(sequence));
    const int stocks = listing.CountCompanies();
    const Security& company = listing[static_cast<int>(Mix(chance) % static_cast<std::uint64_t>(stocks))];
    const Template& form = kTemplates[chance % std::size(kTemplates)];
    const int figure = static_cast<int>(Between(Mix(chance, 1), form.low, form.high + 1));
    return {
        Format(form.title, company.name, figure), Format(form.text, company.name, figure), company.id, form.category};
}

NewsHeadlineRec MakeHeadline(const Model& model, int date, int sequence)
{
    Story story = Tell(model, date, sequence);
    const int minute = MinuteOf(sequence);
    // Sequence 2 falls on minute 429, written as 70900 for 7:09:00. The story's id goes first in
    // ids, where ListStockNews looks for it.
    return {.provider = kProvider,
            .date = date,
            .time = minute / 60 * 10000 + minute % 60 * 100,
            .sequence = sequence,
            .ids = {std::move(story.id), kCategories[story.category]},
            .title = std::move(story.title)};
}
} // namespace

std::vector<NewsProvider> ListNewsProviders() { return {{kProvider, "財經快訊"}}; }

std::vector<NewsCategory> ListNewsCategories()
{
    std::vector<NewsCategory> categories;
    for (std::size_t i = 0; i < kCategories.size(); ++i)
        categories.push_back({.code = kCategories[i], .name = kCategoryNames[i]});
    return categories;
}

std::vector<NewsDay> ListNewsDays(const CString& provider, Time now)
{
    std::vector<NewsDay> days;
    if (provider != kProvider) return days;
    // The loop steps through trading day numbers, not dates. A day with a count of 0, such as
    // today in the small hours, is left out.
    const int newest = ToTradingDay(DateOfNewest(now));
    for (int day = newest - kDays + 1; day <= newest; ++day) {
        const int date = TradingDayDate(day);
        if (const int count = CountUntil(date, now)) days.push_back({provider, date, count});
    }
    return days;
}

std::vector<NewsHeadlineRec> ListNews(const Model& model, const CString& provider, int date, Time now)
{
    std::vector<NewsHeadlineRec> news;
    if (provider != kProvider) return news;
    const int count = CountUntil(date, now);
    for (int sequence = 1; sequence <= count; ++sequence)
        news.push_back(MakeHeadline(model, date, sequence));
    return news;
}

std::vector<NewsHeadlineRec> ListStockNews(const Model& model, const CString& id, int until, int days, Time now)
{
    std::vector<NewsHeadlineRec> news;
    // Here days are calendar days and until is one of them: with days at 1, only until itself is
    // read. Dates without trading add nothing, as CountUntil gives 0 for them.
    for (int date = AddDays(until, 1 - days); date <= until; date = AddDays(date, 1)) {
        for (NewsHeadlineRec& headline : ListNews(model, kProvider, date, now)) {
            if (headline.ids.front() == id) news.push_back(std::move(headline));
        }
    }
    return news;
}

CString WriteArticle(const Model& model, const CString& provider, int date, int sequence)
{
    // Accepts the sequences a full day lists, 1 to 72; others give an empty text.
    if (provider != kProvider || !IsTradingDay(date) || sequence < 1 || sequence > kHeadlines) return {};
    const Story story = Tell(model, date, sequence);
    return "<h3>" + story.title + "</h3><p>" + story.text + "</p>";
}
} // namespace house
