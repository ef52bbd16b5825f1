/*
 * Picks the trades and orders that a question asks about out of an account, and gives the
 * endpoints their common ways of reading values and writing reply elements. The selections are
 * lists of pointers into the account, to be used while it is unchanged. Dates are whole numbers
 * such as 20240305, so they compare in the order of time.
 */
#include "brokerage/endpoints/Question.h"

namespace brokerage
{
namespace
{
template <class Test>
std::vector<const Trade*> SelectTrades(const Account& account, Test test)
{
    std::vector<const Trade*> trades;
    for (const Trade& trade : account.trades) {
        if (test(trade)) trades.push_back(&trade);
    }
    return trades;
}
} // namespace

CString At(const Row& row, int place) { return place >= 0 && place < std::ssize(row) ? row[place] : CString(); }

CXmlNode Put(CXmlNode element, Attributes attributes)
{
    for (const auto& [name, value] : attributes)
        element.SetAttribute(name, value.ToText());
    return element;
}

CXmlNode AddDetail(CXmlNode row, Attributes attributes)
{
    // A row has one Detail element, made by the first call; later calls add their Subrow to the
    // same one.
    const std::vector<CXmlNode> details = row.GetChildren("Detail");
    CXmlNode parent = details.empty() ? row.AppendChild("Detail") : details.front();
    return Put(parent.AppendChild("Subrow"), attributes);
}

void Refuse(CXmlNode result, const Refusal& refusal)
{
    Put(result.AppendChild("Error"), {{"Code", refusal.code}, {"Msg", refusal.text}});
}

// A long-lasting order may have fills of earlier days.
std::vector<const Trade*> Question::GetTodaysTrades() const
{
    const int today = GetTime().date;
    return SelectTrades(account, [&](const Trade& trade) { return !trade.order->isPast && trade.event.date >= today; });
}

bool Question::IsAsked(int date) const
{
    constexpr int kFirstDate = 1900'01'01;
    // Takes the slashes out, so "2024/03/05" and "20240305" give the same number.
    const auto bound = [&](int place) { return ToInt(Replace(At(values, place), "/", "")); };
    // An end before 1900 counts as none, so a missing or meaningless second value leaves the range
    // open.
    return date >= bound(0) && (bound(1) < kFirstDate || date <= bound(1));
}

std::vector<const Trade*> Question::GetAskedTrades() const
{
    return SelectTrades(account, [&](const Trade& trade) { return IsAsked(trade.event.date); });
}

std::vector<const Order*> Question::GetAskedOrders() const
{
    // Older orders go in first and those of the account's present list behind them, so that
    // reversing the whole puts the newest at the front.
    std::vector<const Order*> orders(account.history.begin(), account.history.end());
    orders.insert(orders.end(), account.orders.begin(), account.orders.end());
    std::erase_if(orders, [&](const Order* order) { return !IsAsked(order->date); });
    std::ranges::reverse(orders); // the newest first
    return orders;
}

std::map<int, Money> SumUnsettled(const Question& question)
{
    std::map<int, Money> days;
    // Today and the two trading days before it are entered with 0, so a day without trades still
    // shows up. Payment falls two trading days after the trade, so the first of the three is paid
    // today.
    for (int back = 2; back >= 0; --back)
        days[AddTradingDays(question.GetTime().date, -back)] = 0;
    for (const Trade& trade : question.account.trades) {
        // The map is sorted, and its first key is the oldest day that still counts. The days must
        // therefore be entered before this loop.
        if (trade.event.date >= days.begin()->first) days[trade.event.date] += trade.net;
    }
    return days;
}
} // namespace brokerage
