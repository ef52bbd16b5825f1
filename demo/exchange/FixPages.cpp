/*
 * Writes numbered pages from the model as they stand at a given time. WriteFixPage chooses by id
 * between the index of pages, the overview and the page of a stock. The first and last of these
 * are screens of text with a fixed width, while the overview is a list of bare values that
 * WriteOverviewTemplate gives its layout. ListOverview sets the order for both the values and the
 * template, so they have to be made from the same listing.
 */
#include "exchange/FixPages.h"

#include "exchange/Companies.h"
#include "exchange/Quotes.h"

#include "RvProxy/Attributes.h"

namespace house
{
namespace
{
constexpr int kColumns = 80, kRows = 23;
constexpr int kTextPages = 40; // higher numbers are also codes of Taiwan
constexpr int kTextPageGroups = 7;
constexpr int kTypeTextPage = 20;
constexpr const char* kTextIndex = "9999.HK";
constexpr const char* kOverview = "TSE.TW";

CString GetPageID(int number) { return Format("%04d.HK", number); }
int FindStock(const Listing& listing, int page) { return listing.Find("0" + GetPageID(page)); }

ExtendAttr DefinePage(int templateSet)
{
    return {attribute::FirstPage,
            Format(R"(Type="1" V1="%d" V2="%d" V3="%d" V4="%d")", kFixPageNumber, templateSet, kColumns, kRows)};
}

CString Pad(const CString& text, int width)
{
    // Cutting comes first, so that the number of blanks cannot fall below zero before it is cast
    // to an unsigned type.
    const CString cut = MbCut(text, width);
    return cut + CString(static_cast<std::size_t>(width - MbLength(cut)), ' ');
}

FixPage ToScreen(const std::vector<CString>& lines)
{
    FixPage page;
    for (int row = 0; row < kRows; ++row)
        page.text += Pad(row < std::ssize(lines) ? lines[row] : CString(), kColumns);
    return page;
}

FixPage WriteIndex(const Listing& listing)
{
    constexpr int kAcross = 4;
    std::vector<CString> lines{" 大利市 目录    输入页码即可查看该股的页面", CString(kColumns, '-')};
    for (int page = 1; page <= kTextPages; ++page) {
        // A new line begins at pages 1, 5, 9 and so on. Page 1 begins one too, so a name is never
        // added to the rule above. Pages without a stock leave no gap: the next name moves up.
        if (page % kAcross == 1) lines.emplace_back();
        if (const int place = FindStock(listing, page); place >= 0)
            lines.back() += Pad(Format(" %04d %s", page, listing[place].name), kColumns / kAcross);
    }
    return ToScreen(lines);
}

FixPage WriteStock(const Model& model, int place, Time now)
{
    const Security& security = model.GetListing()[place];
    const Quote quote{.security = &security, .tape = model.GetTape(place, GetToday(security))};
    const int moment = quote.tape->Place(now);
    const DaySoFar day = quote.tape->Until(moment);
    const auto price = [&security](int value) { return value > 0 ? WritePrice(security, value) : CString("--"); };
    const CString rule(kColumns, '-');
    std::vector<CString> lines{
        Format(" %s  %s    每手 %d 股", security.Code(), security.name, security.lotSize),
        rule,
        Format(" 现价 %10s    前收 %10s    开市 %10s",
               price(day.bar.close),
               price(quote.tape->reference),
               price(day.bar.open)),
        Format(" 最高 %10s    最低 %10s    手数 %10d", price(day.bar.high), price(day.bar.low), day.bar.volume),
        rule};
    // Without a trade there is no last price to build the book around, so the page ends with the
    // dashes above.
    if (day.bar.trades == 0) return ToScreen(lines);
    lines.push_back("       买盘        手数          卖盘        手数");
    const Book book = quote.tape->GetBook(day.last, BookNumber(quote, moment));
    for (std::size_t level = 0; level < kLevels; ++level) {
        const Level &bid = book.bids[level], &ask = book.asks[level];
        lines.push_back(
            Format(" %10s  %10d    %10s  %10d", price(bid.price), bid.volume, price(ask.price), ask.volume));
    }
    return ToScreen(lines);
}

std::vector<int> ListOverview(const Listing& listing)
{
    std::vector<int> places;
    // Ids that are not listed are left out, here and thereby in the template as well, so that the
    // numbers of the fields still agree.
    for (const char* const id : {kOverview, "OTC.TW", "TSE23.TW", "TSE28.TW", "TSE26.TW", "TSE20.TW", "FITX*1.TF"})
        if (const int place = listing.Find(id); place >= 0) places.push_back(place);
    return places;
}

FixPage WriteOverview(const Model& model, Time now)
{
    FixPage page;
    for (const int place : ListOverview(model.GetListing())) {
        const Security& security = model.GetListing()[place];
        const auto tape = model.GetTape(place, GetToday(security));
        const Bar day = tape->Until(tape->Place(now)).bar;
        const int change = day.close - tape->reference;
        // The value only decides the mark, and the text is what is shown. As long as the day has
        // no price, both give way to dashes.
        const auto add = [&](int value, const CString& text) {
            using enum FixPage::Mark;
            const auto mark = value > 0 ? Rise : value < 0 ? Fall : None;
            page.fields.push_back(day.close > 0 ? FixPage::Field{text, mark} : FixPage::Field{"--"});
        };
        // Marked against the reference, not against the latest price: a high can be a rise on a
        // day that stands lower.
        const auto addPrice = [&](int price) { add(price - tape->reference, WritePrice(security, price)); };
        addPrice(day.close);
        // The sign is written apart, since the price is formatted from the absolute change.
        add(change, (change < 0 ? "-" : "") + WritePrice(security, std::abs(change)));
        add(change, Format("%.2f%%", 100.0 * change / tape->reference));
        addPrice(day.high);
        addPrice(day.low);
        // Six fields for each index in all, one for each column of the template after the name.
        page.fields.push_back({WritePrice(security, tape->reference)});
    }
    return page;
}
} // namespace

void AddFixPageAttribute(FeedSymbol& symbol)
{
    if (symbol.id == kOverview) symbol.attributes.push_back(DefinePage(kOverviewTemplate));
}

std::vector<FeedSymbol> ListTextPageSymbols()
{
    std::vector<FeedSymbol> symbols;
    for (int page = 0; page <= kTextPages; ++page) {
        // Number 0 is the index of pages, which has an id of its own.
        symbols.push_back({.id = page == 0 ? kTextIndex : GetPageID(page),
                           .name = page == 0 ? "大利市目录" : Format("大利市第%d页", page),
                           .exchange = kExchHK,
                           .type = kTypeTextPage,
                           .attributes = {DefinePage(0)}});
    }
    return symbols;
}

std::vector<FeedGroup> ListTextPageGroups()
{
    FeedGroup stocks{.info = {kTextPageGroups, "T10010010", "股票", false}, .parent = "T00010"};
    for (int page = 1; page <= kTextPages; ++page)
        stocks.symbols.push_back(GetPageID(page));
    return {{.info = {kTextPageGroups, "T00010", "大利市", true}}, stocks};
}

bool HasLivingPage(const CString& id)
{
    const int page = ToInt(id);
    // Comparing the whole id keeps out others that begin with the same number, such as "00005.HK"
    // for page 5. The index of pages is not among these: it shows names but no prices.
    return id == kOverview || (page >= 1 && page <= kTextPages && id == GetPageID(page));
}

FixPage WriteFixPage(const Model& model, const CString& id, Time now)
{
    if (id == kTextIndex) return WriteIndex(model.GetListing());
    if (id == kOverview) return WriteOverview(model, now);
    // Unknown ids and pages without a stock end up as an empty page.
    const int place = HasLivingPage(id) ? FindStock(model.GetListing(), ToInt(id)) : -1;
    return place >= 0 ? WriteStock(model, place, now) : FixPage();
}

DataTable WriteOverviewTemplate(const Listing& listing)
{
    Sheet sheet{"指数总览", {"名称", "成交", "涨跌", "涨跌幅", "最高", "最低", "昨收"}, {}};
    int field = 0;
    for (const int place : ListOverview(listing)) {
        auto& row = sheet.rows.emplace_back(1, listing[place].name);
        // The numbers run on over the rows in the order in which WriteOverview adds its fields:
        // the second index has sp007 to sp012.
        while (row.size() < sheet.header.size())
            row.push_back(Format("<span id=sp%03d></span>", ++field));
    }
    return {.block = "<Template><Html><![CDATA[<body>" + sheet.ToHtml() + "</body>]]></Html></Template>"};
}
} // namespace house
