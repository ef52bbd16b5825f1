/*
 * Builds the tables one can read about a symbol and turns them into HTML. MakeSheet finds the
 * Teller of a Topic, checks that it suits the security and calls it with a Subject, which holds
 * the model, the place in the listing and the last finished trading day. The tellers work back
 * from that day, with closes and figures of the model beside numbers drawn from a hash of the
 * security's key. A Sheet without rows becomes an empty string, which WriteSheets leaves out.
 */
#include "exchange/Companies.h"

#include "clock/Calendar.h"
#include "exchange/DailyFigures.h"
#include "exchange/Industries.h"
#include "exchange/Market.h"
#include "exchange/Quotes.h"
#include "exchange/Random.h"

#include "RvProxy/IndicatorData.h"
#include "RvProxy/RvTypes.h"

#include <cmath>

namespace house
{
namespace
{
// Rows of a daily sheet. ListLatest reaches back to last - 20 and MakeSheet asks for as much past,
// so the oldest row still has a day before it to compare with.
constexpr int kDays = 20;
constexpr int kYears = 8;
constexpr double kHundredMillion = 1e8;
constexpr const char* kBrokers[] = {"晨光", "远帆", "青岭", "海岳", "丰泽", "长风", "金穗", "明川"};

CString WriteSigned(int value) { return Format(value == 0 ? "%d" : "%+d", value); }
// Without a positive base there is nothing to divide by, and the change is written as "+0.00%".
// 110 against 100 gives "+10.00%".
CString WriteChange(double now, double before) { return Format("%+.2f%%", before > 0 ? (now / before - 1) * 100 : 0); }
CString WriteNumber(double value, int decimals = 2) { return Format(Format("%%.%df", decimals), value); }

// One symbol as it stood at yesterday's close.
struct Subject {
    Subject(const Model& market, int at) : model(market), place(at), security(market.GetListing()[at]) {}

    // Days before the first one known give the close of that first day.
    int Close(int daysAgo) const { return model.GetClose(place, std::max(last - daysAgo, first)); }
    // Closes are whole numbers of the ladder's smallest decimal: 12345 with two decimals is
    // 123.45.
    double Price() const { return Close(0) / std::pow(10, Ladder::Of(security.ladder).Decimals()); }
    double Shares() const { return static_cast<double>(security.shares) * security.lotSize; }
    // The same key, what and row give the same number again. This file uses 1 and 5 for sales and
    // 2, 7, 8, 13 to 16 and 101 to 116 elsewhere; a new use needs a number of its own, or its
    // draws repeat older ones.
    double Pick(int what, int row, double low, double high) const
    {
        return Between(
            Mix(Mix(security.key, static_cast<std::uint64_t>(what)), static_cast<std::uint64_t>(row)), low, high);
    }
    double Earnings() const
    {
        // Asks for the fields of a quote on the day after last. A missing value becomes 0, for
        // which TellValuation writes "--".
        const Quote quote{.security = &security,
                          .tape = model.GetTape(place, last + 1),
                          .earlierCloses = GetEarlierCloses(model, place, last + 1)};
        const double earnings = AllFields(quote, 0).GetReal(field::EarningsPerShare);
        return earnings == kNoReal ? 0 : earnings;
    }
    // Lots, or the money of an index: that of its members, in hundred millions.
    bool IsIndex() const { return security.origin == Origin::Basket; }
    CString Unit() const { return IsIndex() ? "（亿）" : "（张）"; }
    double Traded(int day) const
    {
        return IsIndex() ? model.GetTurnovers(place, day, day).front() / 10'000 : model.GetVolume(place, day);
    }
    // Either sign, at most that share of the day's trade: of 1000 lots and a share of 0.1, from
    // -100 to 100.
    int Part(int what, int day, double share) const
    {
        return static_cast<int>(Traded(day) * Pick(what, day, -share, share));
    }

    // What the K chart shows of the days of a sheet and the one before them, the newest first.
    std::vector<TAData> ListLatest(TADataType type, const CString& parameter = {}) const
    {
        std::vector<TAData> figures =
            ListFigures(model, place, last + 1, static_cast<int>(type), parameter, last - kDays);
        // Callers count on the newest at place 0: front() is the last day, and day + 1 is the day
        // before day.
        std::ranges::reverse(figures);
        return figures;
    }

    const Model& model;
    const int place;
    const Security& security;
    // Members are set in the order they are declared, so last has to stay below security and above
    // year, which both take part in a calculation here.
    const int last = GetToday(security) - 1;
    const int first = std::max(security.listedFrom, FirstDay());
    const int year = TradingDayDate(last + 1) / 10000;
};

Sheet TellFacts(const Subject& of)
{
    const Security& security = of.security;
    const Listing& listing = of.model.GetListing();
    Sheet sheet{"基本资料", {}, {{"名称", security.name}, {"代码", security.id}}};
    // A symbol listed today has no close yet: last then lies before first.
    if (of.last >= of.first) sheet.rows.push_back({"昨收", WritePrice(security, of.Close(0))});
    if (const Industry* const industry = FindIndustry(security)) sheet.rows.push_back({"产业", industry->name});
    if (IsCompany(security)) {
        sheet.rows.push_back({"发行股数（亿）", WriteNumber(of.Shares() / kHundredMillion)});
        sheet.rows.push_back({"市值（亿）", WriteNumber(of.Shares() * of.Price() / kHundredMillion)});
        sheet.rows.push_back({"每股盈余", WriteNumber(of.Earnings())});
        sheet.rows.push_back({"每张股数", std::to_string(security.lotSize)});
    }
    if (!security.members.empty()) sheet.rows.push_back({"成分股数", std::to_string(security.members.size())});
    if (security.underlying >= 0) sheet.rows.push_back({"标的", listing[security.underlying].name});
    if (security.expiry) sheet.rows.push_back({"最後交易日", WriteDay(security.expiry)});
    return sheet;
}

Sheet TellPerformance(const Subject& of)
{
    // Trading days, from the shortest to the longest: the fetch below takes the last entry as the
    // longest, and the loop stops at the first that does not fit.
    constexpr std::pair<const char*, int> kSpans[] = {{"一周", 5}, {"一月", 20}, {"一季", 60}, {"半年", 120}};
    Sheet sheet{"股价表现 " + WriteDay(of.last), {"期间", "涨跌幅", "最高收盘", "最低收盘"}, {}};
    if (of.last < of.first) return sheet;
    const std::vector<Model::Day> history =
        of.model.GetDays(of.place, std::max(of.last - std::end(kSpans)[-1].second, of.first), of.last);
    for (const auto& [name, days] : kSpans) {
        // The base close must exist; otherwise Close would fall back to the first day and show the
        // change of a shorter span.
        if (of.last - days < of.first) break;
        int lowest = of.Close(0), highest = lowest;
        for (const auto& [date, bar, reference] : history) {
            // The history covers the longest span, so older days are passed over here. For 5 days
            // it keeps six closes, the base among them.
            if (ToTradingDay(date) < of.last - days) continue;
            lowest = std::min(lowest, bar.close);
            highest = std::max(highest, bar.close);
        }
        sheet.rows.push_back({name,
                              WriteChange(of.Close(0), of.Close(days)),
                              WritePrice(of.security, highest),
                              WritePrice(of.security, lowest)});
    }
    return sheet;
}

// --- Sales, in hundred millions. Months are counted on through the years.

constexpr int kMonths = 12;

// The newest one whose sales are known.
int GetMonthTold(int date) { return date / 10000 * kMonths + date / 100 % 100 - 2; }

// A month is year * 12 plus 0 to 11. Sales start from the company's first market value times a
// ratio of its own, then grow and vary by month; no later price enters, so a month keeps its
// figure.
double GetSalesOfMonth(const Security& company, int month)
{
    constexpr double kGrowth = 0.075; // of each year, beside the first one: about as much as that of prices
    const auto pick = [&](std::uint64_t what, int which, double low, double high) {
        return Between(Mix(Mix(company.key, what), static_cast<std::uint64_t>(which)), low, high);
    };
    const double price = company.firstPrice / std::pow(10, Ladder::Of(company.ladder).Decimals());
    // Years since January of the first day's year. Had that been 2020, July 2021 would give 1.5
    // and a growth factor of 1 + 0.075 * 1.5 = 1.1125: growth is added, not compounded.
    const double years = 1.0 * month / kMonths - TradingDayDate(FirstDay()) / 10000;
    // Row 0 for each month keeps this ratio constant for a company, while the draw by month below
    // varies the result by -15 to +20 percent.
    const double usual = price * company.shares * company.lotSize * pick(1, 0, 0.6, 1.4) / kMonths;
    return usual * (1 + kGrowth * years) * pick(5, month, 0.85, 1.2) / kHundredMillion;
}

// Adds up the same monthly figures that TellRevenue shows, so the two sheets agree up to rounding.
double GetSalesOfYear(const Security& company, int year)
{
    double sales = 0;
    for (int month = 0; month < kMonths; ++month)
        sales += GetSalesOfMonth(company, year * kMonths + month);
    return sales;
}

Sheet TellEarnings(const Subject& of)
{
    Sheet sheet{"财务报告", {"年度", "营收（亿）", "毛利率", "税後净利（亿）", "每股盈余"}, {}};
    const double unit = std::pow(10, -Ladder::Of(of.security.ladder).Decimals());
    for (int year = of.year - 1; year >= of.year - kYears; --year) {
        // The price at the end of the year is what the earnings follow from. For years before the
        // listing, the first day stands in.
        const int end = std::max(ToTradingDay(year * 10000 + 1231), of.first);
        const double earnings = FactsOfShare(of.security, of.model.GetClose(of.place, end) * unit).earnings;
        sheet.rows.push_back({std::to_string(year),
                              WriteNumber(GetSalesOfYear(of.security, year)),
                              WriteNumber(of.Pick(2, year, 31, 42)) + "%",
                              WriteNumber(earnings * of.Shares() / kHundredMillion),
                              WriteNumber(earnings)});
    }
    return sheet;
}

Sheet TellRevenue(const Subject& of)
{
    const auto ofMonth = [&of](int month) { return GetSalesOfMonth(of.security, month); };
    Sheet sheet{"每月营收", {"月份", "营收（亿）", "月增率", "年增率"}, {}};
    // GetMonthTold takes off two: one because months count from 0, one for the month before.
    // 20240115 gives 24287, which is 2023 * 12 + 11 and is written as "2023/12" below.
    const int newest = GetMonthTold(TradingDayDate(of.last));
    for (int month = newest; month > newest - kMonths; --month) {
        sheet.rows.push_back({Format("%d/%02d", month / kMonths, month % kMonths + 1),
                              WriteNumber(ofMonth(month)),
                              WriteChange(ofMonth(month), ofMonth(month - 1)),
                              WriteChange(ofMonth(month), ofMonth(month - kMonths))});
    }
    return sheet;
}

Sheet TellDividends(const Subject& of)
{
    Sheet sheet{"股利分派", {"除权息日", "内容"}, {}, 2};
    // Each row goes in at the front, which turns the order of ListDividends round.
    for (const DataRow& row : ListDividends(of.model, of.place, of.last + 1).rows)
        sheet.rows.insert(sheet.rows.begin(), {WriteDay(ToTradingDay(row.date)), row.texts[1]});
    return sheet;
}

// Parts of all shares; the last one has the rest.
Sheet Divide(const Subject& of, CString title, const std::vector<const char*>& names, int what, double most)
{
    Sheet sheet{std::move(title), {"项目", "张数", "比例"}, {}};
    double rest = 1;
    for (int row = 0; row < std::ssize(names); ++row) {
        // Each but the last takes between a quarter of most and most of what is still left, and
        // the last takes all the rest, so the parts add up to 1. In TellCapital, draws of 0.5 and
        // 0.4 give 50%, 20% and 30%.
        const double part = row + 1 == std::ssize(names) ? rest : rest * of.Pick(what, row, most / 4, most);
        sheet.rows.push_back({names[row], WriteNumber(of.security.shares * part, 0), WriteNumber(part * 100) + "%"});
        rest -= part;
    }
    return sheet;
}

Sheet TellCapital(const Subject& of)
{
    return Divide(of, "股本形成", {"现金增资", "盈余转增资", "公积及其他"}, 7, 0.7);
}
Sheet TellOwners(const Subject& of)
{
    const double all = of.ListLatest(TADataType::DirectorShare).front().values[0] / 100;
    // With all at 0.2 and draws of 0.3 and 0.8, the chairman has 0.06, the other directors 0.112,
    // and 0.028 is left for the third row.
    const double chairman = all * of.Pick(8, 0, 0.2, 0.5), directors = (all - chairman) * of.Pick(8, 1, 0.5, 0.9);
    // Managers come on top of the directors' part, and the last row takes what is missing to 1.
    const double managers = of.Pick(8, 2, 0.002, 0.02);
    Sheet sheet{"董监与股东持股", {"项目", "张数", "比例"}, {}};
    for (const auto& [name, part] : {std::pair("董事长", chairman),
                                     {"其他董事", directors},
                                     {"监察人", all - chairman - directors},
                                     {"经理人", managers},
                                     {"其他股东", 1 - all - managers}})
        sheet.rows.push_back({name, WriteNumber(of.security.shares * part, 0), WriteNumber(part * 100) + "%"});
    return sheet;
}

// Who holds the shares, as parts of all: those with more than 1000 lots, with fewer than 100, and institutions.
Sheet TellDistribution(const Subject& of)
{
    using enum TADataType;
    // In the order of the columns. The date of a row comes from the first list and the others are
    // read at the same place, so all five must cover the same days.
    const std::array shares = {of.ListLatest(HolderShare, "1000,9999"),
                               of.ListLatest(HolderShare, "0,100"),
                               of.ListLatest(ForeignShare),
                               of.ListLatest(TrustShare),
                               of.ListLatest(DealerShare)};
    Sheet sheet{"筹码分布", {"日期", "千张大户", "百张散户", "外资", "投信", "自营商"}, {}};
    for (std::size_t day = 0; day < std::min<std::size_t>(shares[0].size(), kDays); ++day) {
        auto& row = sheet.rows.emplace_back(1, WriteDay(ToTradingDay(shares[0][day].date)));
        for (const std::vector<TAData>& share : shares)
            row.push_back(WriteNumber(share[day].values[0]) + "%");
    }
    return sheet;
}

Sheet TellInstitutions(const Subject& of)
{
    using enum TADataType;
    const std::array kinds = of.security.product.empty()
                                 ? std::array{ForeignNet, TrustNet, DealerNet}
                                 : std::array{ForeignContracts, TrustContracts, DealerContracts};
    const std::array nets = {of.ListLatest(kinds[0]), of.ListLatest(kinds[1]), of.ListLatest(kinds[2])};
    // Index amounts come in ten thousands; this makes them the hundred millions of the title.
    const double unit = of.IsIndex() ? 10'000 : 1;
    Sheet sheet{"法人买卖超" + of.Unit(), {"日期", "外资", "投信", "自营商", "合计"}, {}};
    for (std::size_t day = 0; day < std::min<std::size_t>(nets[0].size(), kDays); ++day) {
        auto& row = sheet.rows.emplace_back(1, WriteDay(ToTradingDay(nets[0][day].date)));
        int sum = 0;
        for (const std::vector<TAData>& net : nets) {
            const int own = static_cast<int>(std::lround(net[day].values[0] / unit));
            row.push_back(WriteSigned(own));
            // Adds the rounded figures, so the total fits the cells beside it: three times 1.4
            // shows 1, 1, 1 and 3, not 4.
            sum += own;
        }
        row.push_back(WriteSigned(sum));
    }
    return sheet;
}

// The newest first. An index has as much of all loans of the market as its members have of its worth.
std::vector<TAData> ListLoans(const Subject& of, TADataType type)
{
    if (!of.IsIndex()) return of.ListLatest(type);
    const Listing& listing = of.model.GetListing();
    // Divisor times first index value is the worth of the members in their own price units, hence
    // the ladder of a member and not of the index.
    const auto worthOf = [&listing](const Security& index) {
        const Security& member = listing[index.members.front()];
        return index.divisor * index.firstPrice / std::pow(10, Ladder::Of(member.ladder).Decimals());
    };
    // An index with a quarter of the market's worth gets a quarter of the loans, turned from whole
    // money to hundred millions at once.
    const double part = worthOf(of.security) / worthOf(listing[listing.Find("TSE.TW")]) / kHundredMillion;
    std::vector<TAData> loans = of.ListLatest(TADataType::MarketMargin);
    // Short sales are drawn as 5.5 to 6 percent of the loans. The date is the row, so a day keeps
    // its ratio whenever the list is asked for.
    for (TAData& loan : loans)
        loan.values[0] *= part * (type == TADataType::ShortSales ? of.Pick(13, loan.date, 0.055, 0.06) : 1);
    return loans;
}

Sheet TellMargin(const Subject& of)
{
    const std::array loans = {ListLoans(of, TADataType::MarginBuys), ListLoans(of, TADataType::ShortSales)};
    Sheet sheet{"融资融券" + of.Unit(), {"日期", "融资余额", "增减", "融券余额", "增减"}, {}};
    // Each row needs the day before it, so the oldest entry of the list serves only as a base.
    for (std::size_t day = 0; day < kDays && day + 1 < loans[0].size(); ++day) {
        auto& row = sheet.rows.emplace_back(1, WriteDay(ToTradingDay(loans[0][day].date)));
        for (const std::vector<TAData>& loan : loans) {
            // Cut to whole numbers before the subtraction, so the change equals the difference of
            // the balances shown.
            const int now = static_cast<int>(loan[day].values[0]), before = static_cast<int>(loan[day + 1].values[0]);
            row.insert(row.end(), {std::to_string(now), WriteSigned(now - before)});
        }
    }
    return sheet;
}

// Together they have bought what the large ones have.
Sheet TellBrokers(const Subject& of)
{
    Sheet sheet{"主力进出" + of.Unit() + " " + WriteDay(of.last), {"券商", "买进", "卖出", "买卖超"}, {}};
    const std::vector<TAData> nets = of.ListLatest(TADataType::LargeBrokerNet);
    int rest = nets.empty() ? 0 : static_cast<int>(std::lround(nets.front().values[0] / (of.IsIndex() ? 10'000 : 1)));
    int what = 100, left = static_cast<int>(std::size(kBrokers));
    for (const CString broker : kBrokers) {
        const int traded = std::abs(of.Part(++what, of.last, 0.1)), own = of.Part(++what, of.last, 0.05);
        // Each broker but the last gets its own draw and an even part of the rest; left has
        // already gone down by then, so left + 1 is the count before. With rest 800, 8 left and
        // own 30, net is 130 and 670 remains. The last takes what remains, so the nets add up to
        // the starting figure.
        const int net = left-- > 1 ? own + rest / (left + 1) : rest;
        rest -= net;
        // Neither side falls below traded: with 200 traded, a net of 130 gives 330 and 200, a net
        // of -50 gives 200 and 250.
        const int bought = traded + std::max(net, 0), sold = bought - net;
        sheet.rows.push_back({broker + "证券", std::to_string(bought), std::to_string(sold), WriteSigned(net)});
    }
    // Sorts by the number written in the last cell, the largest buyer first; equal ones keep the
    // order of kBrokers.
    std::ranges::stable_sort(sheet.rows, std::greater(), [](const auto& row) { return ToInt(row.back()); });
    return sheet;
}

// What comes within a year.
Sheet TellCalendar(const Subject& of)
{
    constexpr std::pair<int, const char*> kEvents[] = {
        {3, "年度财报"}, {5, "第一季财报"}, {6, "股东常会"}, {8, "第二季财报"}, {11, "第三季财报"}};
    Sheet sheet{"行事历", {"日期", "事项"}, {}, 2};
    for (const int year : {of.year, of.year + 1}) {
        for (const auto& [month, event] : kEvents) {
            // The year is no part of the draw, so an event falls on the same day of the month in
            // both years.
            const int date = year * 10000 + month * 100 + static_cast<int>(of.Pick(14, month, 5, 15));
            const int day = ToTradingDay(date);
            // Two years offer ten dates; past ones are skipped and five kept. After the June event
            // these are August and November, then March, May and June of next year.
            if (day > of.last && std::size(sheet.rows) < std::size(kEvents))
                sheet.rows.push_back({WriteDay(day), event});
        }
    }
    return sheet;
}

Sheet TellValuation(const Subject& of)
{
    const double earnings = of.Earnings(), sales = GetSalesOfYear(of.security, of.year - 1);
    return {"价值分析 " + WriteDay(of.last),
            {},
            {{"本益比", earnings > 0 ? WriteNumber(of.Price() / earnings) : "--"},
             {"盈余殖利率", WriteNumber(earnings / of.Price() * 100) + "%"},
             {"股价营收比", WriteNumber(of.Shares() * of.Price() / kHundredMillion / sales)}}};
}

Sheet TellForecast(const Subject& of)
{
    Sheet sheet{"获利预估", {"年度", "预估每股盈余", "预估营收（亿）"}, {}};
    const double sales = GetSalesOfYear(of.security, of.year - 1);
    double growth = 1;
    for (int year = of.year; year < of.year + 3; ++year) {
        // Growth compounds, and earnings and sales share it: 1.1 and then 1.05 make 1.155 for the
        // second year.
        growth *= of.Pick(15, year, 0.95, 1.2);
        sheet.rows.push_back({std::to_string(year), WriteNumber(of.Earnings() * growth), WriteNumber(sales * growth)});
    }
    return sheet;
}

Sheet TellRatings(const Subject& of)
{
    Sheet sheet{"机构评等", {"机构", "评等", "目标价"}, {}, 2};
    for (const CString broker : kBrokers) {
        // The count of rows so far gives each broker its own draw. It is the target over the
        // price: 1.2 on a price of 50 gives 60.0 and a rating to buy.
        const double aim = of.Pick(16, static_cast<int>(sheet.rows.size()), 0.85, 1.3);
        sheet.rows.push_back({broker + "投顾",
                              aim > 1.1    ? "买进"
                              : aim > 0.95 ? "中立"
                                           : "卖出",
                              WriteNumber(of.Price() * aim, 1)});
    }
    return sheet;
}

// Of an index, or of a fund that follows one.
Sheet TellHoldings(const Subject& of)
{
    constexpr std::size_t kMost = 20;
    const Listing& listing = of.model.GetListing();
    std::vector<std::pair<double, int>> members; // by their worth
    // A fund takes the members of its index. What has no members either way yields no rows, so the
    // sheet vanishes without a check in kTellers.
    for (const int place : (of.security.underlying >= 0 ? listing[of.security.underlying] : of.security).members)
        members.emplace_back(1.0 * listing[place].shares * of.model.GetClose(place, of.last), place);
    std::ranges::stable_sort(members, std::greater(), &std::pair<double, int>::first);
    members.resize(std::min(members.size(), kMost));
    Sheet sheet{"主要持股", {"名称", "代码", "昨收"}, {}, 2};
    for (const auto& [worth, place] : members)
        sheet.rows.push_back(
            {listing[place].name, listing[place].id, WritePrice(listing[place], of.model.GetClose(place, of.last))});
    return sheet;
}

Sheet TellNetValue(const Subject& of)
{
    Sheet sheet{"净值", {"日期", "市价", "净值", "折溢价"}, {}};
    for (int ago = 0; ago < kDays && of.last - ago >= of.first; ++ago) {
        // netValue is a place in the listing too: the net value has closes of its own, written
        // with the ladder of the fund.
        const int price = of.Close(ago), value = of.model.GetClose(of.security.netValue, of.last - ago);
        sheet.rows.push_back({WriteDay(of.last - ago),
                              WritePrice(of.security, price),
                              WritePrice(of.security, value),
                              WriteChange(price, value)});
    }
    return sheet;
}

enum class About { Anything, Companies, Funds, Traded, TradedOrIndex };
struct Teller {
    Topic topic;
    About about;
    Sheet (*tell)(const Subject&);
};
// Each Topic must have its entry here, since MakeSheet counts on finding one.
constexpr Teller kTellers[] = {
    {Topic::Facts, About::Anything, TellFacts},
    {Topic::Performance, About::Anything, TellPerformance},
    {Topic::Earnings, About::Companies, TellEarnings},
    {Topic::Revenue, About::Companies, TellRevenue},
    {Topic::Dividends, About::Traded, TellDividends},
    {Topic::Capital, About::Companies, TellCapital},
    {Topic::Owners, About::Companies, TellOwners},
    {Topic::Distribution, About::Companies, TellDistribution},
    {Topic::Institutions, About::TradedOrIndex, TellInstitutions},
    {Topic::Margin, About::TradedOrIndex, TellMargin},
    {Topic::Brokers, About::TradedOrIndex, TellBrokers},
    {Topic::Calendar, About::Companies, TellCalendar},
    {Topic::Valuation, About::Companies, TellValuation},
    {Topic::Forecast, About::Companies, TellForecast},
    {Topic::Ratings, About::Companies, TellRatings},
    {Topic::Holdings, About::Anything, TellHoldings},
    {Topic::NetValue, About::Funds, TellNetValue},
};
} // namespace

CString Sheet::ToHtml() const
{
    if (rows.empty()) return {};
    CString html = "<h3>" + title + "</h3><table>";
    const auto addRow = [&](const char* tag, const std::vector<CString>& cells) {
        html += "<tr>";
        for (int column = 0; column < std::ssize(cells); ++column) {
            const CString& cell = cells[column];
            // A sign alone does not make a move: "+0.00%" stays without a colour.
            const bool isMove = (cell.starts_with('+') || cell.starts_with('-')) && ToDouble(cell) != 0;
            const char* const style = column < words        ? " class=tl"
                                      : !isMove             ? ""
                                      : cell.front() == '+' ? " class=tr"
                                                            : " class=tg";
            // The cell is joined on outside Format, so that a percent sign in it is not read as a
            // pattern. HTML lets the end tags of cells and rows be left out.
            html += Format("<%s%s>", tag, style) + cell;
        }
    };
    if (!header.empty()) {
        html += "<thead>"; // which each sheet of paper repeats
        addRow("th", header);
        html += "<tbody>";
    }
    for (const std::vector<CString>& row : rows)
        addRow("td", row);
    return html + "</table>";
}

// The security's own hours decide which trading date the present moment belongs to.
int GetToday(const Security& security) { return ToTradingDay(Hours::Of(security.hours).TradingDate(Now())); }

double GetSales(const Security& company, int date)
{
    return GetSalesOfMonth(company, GetMonthTold(date)) * kHundredMillion;
}

double GetSalesGrowth(const Security& company, int date)
{
    const int month = GetMonthTold(date);
    return 100 * (GetSalesOfMonth(company, month) / GetSalesOfMonth(company, month - kMonths) - 1);
}

CString WriteDay(int tradingDay)
{
    const int date = TradingDayDate(tradingDay);
    return Format("%d/%02d/%02d", date / 10000, date / 100 % 100, date % 100);
}

CString WritePrice(const Security& security, int price)
{
    // The ladder sets both the scale and the decimals written: 12345 is "123.45" with two,
    // "1234.5" with one.
    const int decimals = Ladder::Of(security.ladder).Decimals();
    return WriteNumber(price / std::pow(10, decimals), decimals);
}

Sheet MakeSheet(const Model& model, int security, Topic topic)
{
    const Subject subject(model, security);
    const Teller& teller = *std::ranges::find(kTellers, topic, &Teller::topic);
    const auto fits = [&subject](About about) {
        const bool hasPast = subject.last - kDays >= subject.first;
        const bool isTraded = IsTraded(subject.security);
        switch (about) {
        case About::Companies: return IsCompany(subject.security);
        case About::Funds: return IsFund(subject.security);
        case About::Traded: return isTraded && hasPast;
        case About::TradedOrIndex: return (isTraded || subject.IsIndex()) && hasPast;
        // No condition for the others: their tellers leave out the rows they have no data for.
        default: return true;
        }
    };
    return fits(teller.about) ? teller.tell(subject) : Sheet();
}

CString WriteSheets(const Model& model, int security, std::span<const Topic> topics)
{
    // On paper what stands beside another thing is never divided, but cut through wherever the sheet ends.
    constexpr const char* kStyle = "<style>section {display: inline-block; vertical-align: top; margin-right: 2em}"
                                   "@media print {section {display: block} tr {break-inside: avoid}}</style>";
    CString html;
    for (const Topic topic : topics) {
        const CString sheet = MakeSheet(model, security, topic).ToHtml();
        if (!sheet.empty()) html += "<section>" + sheet + "</section>";
    }
    return html.empty() ? html : kStyle + html;
}

CString WriteBasicAnalysis(const Model& model, int security)
{
    constexpr Topic kTopics[] = {Topic::Facts, Topic::Performance, Topic::Valuation, Topic::Earnings};
    // Facts fits every security and has at least its name and code, so the body is never empty.
    return "<body>" + WriteSheets(model, security, kTopics) + "</body>";
}
} // namespace house
