/*
 * Makes up the news of each source from the date, the sequence number and the model, so that
 * nothing is stored and a headline and its article agree whenever they are asked for. CountUntil
 * tells how many headlines are out by a moment; Teller chooses the company for each, then a form
 * and its figure. The lists walk through dates and sequences, which begin at 1, and WriteArticle
 * tells the same story again for its text.
 */
#include "exchange/News.h"

#include "clock/Calendar.h"
#include "core/ClockTime.h"
#include "exchange/Companies.h"
#include "exchange/DailyFigures.h"
#include "exchange/NewsForms.h"
#include "exchange/Quotes.h"
#include "exchange/Random.h"

#include "RvProxy/RvTypes.h"
#include "core/Time.h"

#include <cmath>
#include <numbers>
#include <ranges>

namespace house
{
namespace
{
constexpr int kListedDays = 10;
constexpr const char* kMarket = "TSE.TW";

// Headlines come at even intervals from firstMinute on. With a first minute of 480 and 30 between,
// at minute 545 it is (65 + 30) / 30 = 3, those of 480, 510 and 540. Before the first the clamp
// gives 0, and past days have them all.
int CountUntil(const NewsSource& source, int date, Time now)
{
    if (!IsTradingDay(date) || date > now.date) return 0;
    if (date < now.date) return source.headlines;
    return std::clamp(
        (now.Second() / 60 - source.firstMinute + source.minutesBetween) / source.minutesBetween, 0, source.headlines);
}

struct Story {
    CString title;
    CString text;
    CString id;
    CString category;
};

// How the stock market closed on the day before.
Story TellMarket(const Model& model, int day)
{
    const int index = model.GetListing().Find(kMarket);
    const auto tape = model.GetTape(index, day - 1);
    // Index prices are in hundredths of a point, hence the division by 100 below. An unchanged
    // close is told as a rise.
    const int change = tape->prices.back() - tape->reference;
    const CString figures =
        Format("%.2f点，%s%.2f点", tape->prices.back() / 100.0, change < 0 ? "跌" : "涨", std::abs(change) / 100.0);
    return {"加权指数前一交易日收" + figures,
            Format("加权指数前一交易日收%s，成交金额%d亿元。", figures, tape->totals.back() / 10'000),
            kMarket,
            "MKT1"};
}

// What a share will be paid this year, as its board has decided; 0: nothing, or it was paid already.
double GetComingDividend(const Model& model, int place, int day)
{
    const Security& company = model.GetListing()[place];
    // For a day in 2024 the limit is 20241231; a next payday after it means nothing more comes
    // this year.
    if (GetNextPayday(company, day) > ToTradingDay(TradingDayDate(day) / 10000 * 10000 + 1231)) return 0;
    // Turns steps of price into money: with two decimals the unit is 0.01, and a close of 12345 is
    // 123.45. The close is that of last year's end, so the dividend told does not move with daily
    // prices.
    const double unit = std::pow(10, -Ladder::Of(company.ladder).Decimals());
    return FactsOfShare(company, model.GetClose(place, EndOfLastYear(day)) * unit).dividend;
}

// Those that a source writes about, the largest first.
std::vector<const Security*> ListCompanies(const Listing& listing, NewsSubject subject)
{
    const int exchange = subject == NewsSubject::HongKong ? kExchHK : kExchTW;
    std::vector<const Security*> companies;
    for (const Security& security : listing.All())
        if (security.exchange == exchange && IsCompany(security)) companies.push_back(&security);
    // Multiplied in floating point, as shares times price may pass the integer range. Equal sizes
    // keep the order of the listing, so that the same place always means the same company.
    std::ranges::stable_sort(
        companies, std::greater{}, [](const Security* company) { return 1.0 * company->shares * company->firstPrice; });
    return companies;
}

// Keeps references to the model and the source and pointers into the listing, so all must outlive
// it. The source must be the entry of GetNewsSources itself and not a copy, because ChooseCompany
// compares its address.
class Teller
{
public:
    Teller(const Model& model, const NewsSource& source)
        : model_(model), source_(source), companies_(ListCompanies(model.GetListing(), source.subject))
    {
    }

    // Spread evenly over a day, so that none is told about again at once. Null: it is about the market.
    const Security* ChooseCompany(int date, int sequence) const
    {
        const bool isFirstOfAll = &source_ == GetNewsSources().data() && sequence == 1;
        if (isFirstOfAll || companies_.empty()) return nullptr;
        const std::uint64_t day =
            Mix(static_cast<std::uint64_t>(date), static_cast<std::uint64_t>(source_.firstMinute));
        // Steps of the golden ratio spread the fractions evenly, from a start that differs by day
        // and source.
        const double spread = Share(day) + sequence * std::numbers::phi;
        // A leaning above 1 favours the front of the list, where the largest are: a fraction of
        // 0.5 with a leaning of 2 among 200 companies gives place 50 instead of 100.
        const double place =
            std::pow(spread - std::floor(spread), source_.leaning) * static_cast<double>(companies_.size());
        return companies_[static_cast<std::size_t>(place)];
    }

    // Chooses without writing the story, so that ListStockNews can pass over other companies
    // cheaply. It must name the same id as Tell does.
    CString GetSubject(int date, int sequence) const
    {
        const Security* const company = ChooseCompany(date, sequence);
        return company ? company->id : kMarket;
    }

    Story Tell(int date, int sequence) const
    {
        const Security* const chosen = ChooseCompany(date, sequence);
        if (!chosen) return TellMarket(model_, ToTradingDay(date));
        const Security& company = *chosen;
        // Sales have two forms at the front, for growth and for decline. One is left out of the
        // turn here, and the right one is picked once the figure is known.
        const std::span forms = source_.forms.subspan(source_.forms.front().category == kSales ? 1 : 0);
        const NewsForm* form = &forms[static_cast<std::size_t>(date + sequence) % forms.size()];
        if (form->category == kForeigners) {
            const int days = CountForeignDays(model_, model_.GetListing().Find(company.id), ToTradingDay(date));
            // A single day is no streak, so the next form is taken. It may be that of dividends,
            // which is why this check comes before theirs; a form must follow each of these two in
            // the table.
            if (std::abs(days) > 1)
                return Write(*form, company, std::to_string(std::abs(days)), days < 0 ? "卖超" : "买超");
            ++form; // nothing to tell of them
        }
        if (form->category == kDividends) {
            const double dividend = GetComingDividend(model_, model_.GetListing().Find(company.id), ToTradingDay(date));
            if (dividend > 0) return Write(*form, company, Format("%.2f", dividend));
            ++form;
        }
        // A company says the same all through a month, and of its sales what their table says.
        const std::uint64_t chance = Mix(Mix(company.key, static_cast<std::uint64_t>(date / 100)),
                                         static_cast<std::uint64_t>(form - source_.forms.data()));
        // The fraction is cut off, so the 1 added lets the highest figure occur: 3 to 7 is drawn
        // between 3 and 8.
        int figure = static_cast<int>(Between(chance, form->low, form->high + 1));
        if (form->category == kSales) {
            const int growth = static_cast<int>(std::lround(GetSalesGrowth(company, date)));
            // The sign goes into the choice of form and the figure is told without it: -4.6 rounds
            // to -5 and gives the second form with 5.
            form = &source_.forms[growth < 0 ? 1 : 0];
            figure = std::abs(growth);
        }
        return Write(*form, company, std::to_string(figure));
    }

    NewsHeadlineRec MakeHeadline(int date, int sequence) const
    {
        Story story = Tell(date, sequence);
        // The counterpart of CountUntil; if one changes without the other, headlines show before
        // their time or late.
        const int minute = source_.firstMinute + (sequence - 1) * source_.minutesBetween;
        return {.provider = source_.code,
                .date = date,
                .time = ToClock(minute * 60),
                .sequence = sequence,
                .ids = {std::move(story.id), std::move(story.category)},
                .title = std::move(story.title)};
    }

private:
    // Title and text get the same arguments in the same order: name, figure, side. The side stays
    // empty where a form tells none.
    static Story Write(const NewsForm& form, const Security& company, const CString& figure, const char* side = "")
    {
        return {Format(form.title, company.name, figure, side),
                Format(form.text, company.name, figure, side),
                company.id,
                CString(form.category)};
    }

    const Model& model_;
    const NewsSource& source_;
    const std::vector<const Security*> companies_;
};
} // namespace

std::vector<NewsProvider> ListNewsProviders()
{
    std::vector<NewsProvider> providers;
    for (const NewsSource& source : GetNewsSources())
        providers.push_back({source.code, source.name});
    return providers;
}

std::vector<NewsCategory> ListNewsCategories()
{
    std::vector<NewsCategory> categories;
    for (const NewsTopic& topic : GetNewsTopics())
        categories.push_back({topic.parent, topic.code, topic.name});
    return categories;
}

std::vector<NewsDay> ListNewsDays(const CString& provider, Time now)
{
    std::vector<NewsDay> days;
    const NewsSource* const source = FindNewsSource(provider);
    if (!source) return days;
    const int newest = ToTradingDay(now.date);
    // The ten trading days up to the newest, the oldest first. A day with no headline yet is left
    // out.
    for (int day = newest - kListedDays + 1; day <= newest; ++day) {
        const int date = TradingDayDate(day);
        if (const int count = CountUntil(*source, date, now)) days.push_back({provider, date, count});
    }
    return days;
}

std::vector<NewsHeadlineRec> ListNews(const Model& model, const CString& provider, int date, Time now)
{
    const NewsSource* const source = FindNewsSource(provider);
    if (!source) return {};
    const Teller teller(model, *source);
    std::vector<NewsHeadlineRec> news;
    const int count = CountUntil(*source, date, now);
    for (int sequence = 1; sequence <= count; ++sequence)
        news.push_back(teller.MakeHeadline(date, sequence));
    return news;
}

std::vector<NewsHeadlineRec> ListStockNews(const Model& model, const CString& id, int until, int days, Time now)
{
    std::vector<NewsHeadlineRec> news;
    for (const NewsSource& source : GetNewsSources()) {
        const Teller teller(model, source);
        // Goes by calendar days, as a date written as a number cannot be counted up past the end
        // of a month. Three days until 20240301 begin on 20240228; days without trading count no
        // headlines.
        for (int date = AddDays(until, 1 - days); date <= until; date = AddDays(date, 1)) {
            const int count = CountUntil(source, date, now);
            for (int sequence = 1; sequence <= count; ++sequence)
                if (teller.GetSubject(date, sequence) == id) news.push_back(teller.MakeHeadline(date, sequence));
        }
    }
    // Gathered source by source, so they must be put in order of time; those of the same minute
    // stay in the order of the sources.
    std::ranges::stable_sort(
        news, {}, [](const NewsHeadlineRec& headline) { return std::pair(headline.date, headline.time); });
    return news;
}

CString WriteArticle(const Model& model, const CString& provider, int date, int sequence)
{
    const NewsSource* const source = FindNewsSource(provider);
    // Sequences count from 1 up to the source's number for a day; anything else gives an empty
    // article.
    if (!source || !IsTradingDay(date) || sequence < 1 || sequence > source->headlines) return {};
    const Story story = Teller(model, *source).Tell(date, sequence);
    return Format("<DIV lang=\"zh-CN\"><P>%s</P><P>（%s %04d/%02d/%02d）</P>"
                  "<P><a href=\"https://[Kyro.HTMLSERVER]/company/data?b=%s\">公司基本资料</a></P></DIV>",
                  story.text,
                  source->name,
                  date / 10000,
                  date / 100 % 100,
                  date % 100,
                  story.id);
}
} // namespace house
