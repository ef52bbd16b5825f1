// Pages about one symbol: its profile, the views of its own page, and the report on a period.
#include "exchange/Companies.h"

#include "RvProxy/RvTypes.h"
#include "clock/Calendar.h"
#include "core/UrlText.h"
#include "server/Routes.h"

namespace house
{
namespace
{
struct Chapter {
    const char* name;
    std::vector<Topic> topics;
};
// The position in this array is the chapter number in the links, the menu and "c", so a new order
// changes what existing links open.
const Chapter kChapters[] = {
    {"速览", {Topic::Facts, Topic::Performance, Topic::Valuation}},
    {"财务", {Topic::Earnings, Topic::Revenue, Topic::Forecast}},
    {"股利股本", {Topic::Dividends, Topic::Capital, Topic::Owners}},
    {"筹码", {Topic::Institutions, Topic::Brokers, Topic::Margin}},
};

// By the numbers that the page of a symbol asks with. Any other shows the facts.
constexpr std::pair<int, Topic> kViews[] = {
    {3, Topic::Institutions},
    {4, Topic::Margin},
    {5, Topic::Brokers},
    {7, Topic::Earnings},
    {8, Topic::Calendar},
    {10, Topic::Owners},
    {12, Topic::Dividends},
    {13, Topic::Capital},
    {14, Topic::Performance},
    {18, Topic::Ratings},
    {19, Topic::Valuation},
    {20, Topic::Forecast},
    {21, Topic::Distribution},
    {39, Topic::Holdings},
    {40, Topic::Dividends},
    {41, Topic::Revenue},
    {55, Topic::NetValue},
};

// Sheets without content come back as empty text, which is replaced by a message so that the page
// is never blank.
CString WriteTopics(const Visit& visit, int place, std::span<const Topic> topics)
{
    const CString html = WriteSheets(visit.model, place, topics);
    return html.empty() ? "<p>此商品没有这项资料。" : html;
}

// The chapters once more, for the program to show beside the page.
CString WriteMenu(const Security& security, int shown)
{
    CString items;
    for (int chapter = 0; chapter < std::ssize(kChapters); ++chapter) {
        // The ampersand is escaped twice because the menu is XML inside an HTML attribute: HTML
        // turns it into a single escape, and the XML reader then into a plain &.
        items += Format("<MenuItem Text=\"%s\" Url=\"https://[Kyro.HTMLSERVER]/company/data?b=%s&amp;amp;c=%d\"/>",
                        kChapters[chapter].name,
                        UrlEncode(security.id),
                        chapter);
    }
    // The menu stands in single quotes, as its own attributes use double ones.
    return Format("<i data-name='%s' data-area='%s' data-chapter=%d data-menu='<Menu>%s</Menu>'></i>",
                  security.id,
                  GetExchangeSuffix(security.exchange),
                  shown,
                  items);
}

WebReply ShowChapter(const Visit& visit, bool hasQuote)
{
    const int place = visit.FindSymbol();
    if (place < 0) return MakeUnknownSymbolPage();
    const Security& security = visit.model.GetListing()[place];
    // Numbers out of range go to the nearest chapter: 9 shows the last, -2 the first.
    const int shown = std::clamp(ToInt(visit.Get("c")), 0, static_cast<int>(std::size(kChapters)) - 1);
    CString head;
    if (hasQuote) {
        // The script in MakePage finds this heading by data-symbol and fills the empty cells with
        // live quotes.
        head = Format("<h3 data-symbol='%s'>%s <span data-field=48 data-moves></span> "
                      "<span data-field=79 data-moves></span></h3>",
                      security.id,
                      security.name);
    }
    head += "<nav>";
    for (int chapter = 0; chapter < std::ssize(kChapters); ++chapter) {
        // The chapter that is shown gets no href, so it is not a link.
        const CString target = chapter == shown ? "" : Format(" href='?b=%s&c=%d'", UrlEncode(security.id), chapter);
        head += Format("<a%s>%s</a>", target, kChapters[chapter].name);
    }
    return MakePage(Format("%s(%s) %s", security.name, security.Code(), kChapters[shown].name),
                    head + "</nav>" + (hasQuote ? WriteMenu(security, shown) : CString()) +
                        WriteTopics(visit, place, kChapters[shown].topics));
}

WebReply ShowView(const Visit& visit)
{
    const int place = visit.FindSymbol();
    if (place < 0) return MakeUnknownSymbolPage();
    const auto view = std::ranges::find(kViews, ToInt(visit.Get("page")), &std::pair<int, Topic>::first);
    const Topic topic = view != std::end(kViews) ? view->second : Topic::Facts;
    // The single topic is passed as a span of one, which points at the local variable and is good
    // for this call.
    return MakePage(visit.model.GetListing()[place].name, WriteTopics(visit, place, {&topic, 1}));
}

// Of finished days.
WebReply ShowPeriod(const Visit& visit)
{
    const int place = visit.FindSymbol();
    if (place < 0) return MakeUnknownSymbolPage();
    const Security& security = visit.model.GetListing()[place];
    // Today is left out, as its bar is not finished.
    const int last = GetToday(security) - 1;
    const auto getDay = [&](const char* name) {
        // Accepts dates with or without dashes: 2026-12-28 becomes 20261228.
        const int date = ToInt(Replace(visit.Get(name), "-", ""));
        // The upper bound is today rather than the last finished day. A start in the future thus
        // stays behind the end and gives the message below, not the last day.
        return ToTradingDay(std::clamp(date, TradingDayDate(FirstDay()), TradingDayDate(last + 1)));
    };
    const CString title = security.name + " 区间统计";
    // Days before the listing are cut off, and a start after the end gives no days at all.
    const int from = std::max(getDay("from"), security.listedFrom), until = std::min(getDay("until"), last);
    const auto days = from <= until ? visit.model.GetDays(place, from, until) : std::vector<Model::Day>();
    if (days.empty()) return MakePage(title, "<p>这段期间没有已收盘的交易日。");

    Sheet list{title, {"日期", "开盘", "最高", "最低", "收盘", "成交量", "累计涨跌幅"}, {}};
    for (const auto& [date, bar, reference] : days) {
        auto& row = list.rows.emplace_back(1, std::to_string(date));
        for (const int price : {bar.open, bar.high, bar.low, bar.close})
            row.push_back(WritePrice(security, price));
        row.push_back(std::to_string(bar.volume));
        // Measured from the open of the first day, not from the close before it: an open of 100
        // and a close of 112 give +12.00%.
        row.push_back(Format("%+.2f%%", 100.0 * bar.close / days.front().bar.open - 100));
    }
    // The rows were made in the order of the days; turning them round puts the last day on top.
    std::ranges::reverse(list.rows);
    return MakePage(title, list.ToHtml());
}

constexpr Route kRoutes[] = {
    {"/company/profile", [](const Visit& visit) { return ShowChapter(visit, false); }},
    {"/company/data", [](const Visit& visit) { return ShowChapter(visit, true); }},
    {"/company/view", ShowView},
    {"/company/period", ShowPeriod},
};
} // namespace

Routes GetCompanyRoutes() { return kRoutes; }
} // namespace house
