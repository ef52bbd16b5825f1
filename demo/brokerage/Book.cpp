#include "brokerage/Book.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <numeric>
#include <unistd.h>

namespace
{
// A line that was never finished did not happen, and the next one must not be joined to it.
void CutAfter(const CString& path, std::size_t length)
{
    std::error_code ignored;
    std::filesystem::resize_file(path, length, ignored);
}

// One step for the whole line, of which a full disk may still take only a part.
bool AppendLine(const CString& path, const CString& line)
{
    const int file = ::open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) return false;
    const off_t length = ::lseek(file, 0, SEEK_END);
    const bool written = ::write(file, line.data(), line.size()) == std::ssize(line);
    if (!written) CutAfter(path, length);
    return ::close(file) == 0 && written;
}

CString ToWord(std::int64_t number) { return std::to_string(number); }
house::Time ReadTime(const CString& date, const CString& millisecond) { return {ToInt(date), ToInt(millisecond)}; }
} // namespace

int BookOrder::GetFilled() const
{
    return std::accumulate(
        fills.begin(), fills.end(), 0, [](int sum, const BookFill& fill) { return sum + fill.quantity; });
}

CBook::CBook(CString file) : file_(MakePath(file))
{
    CString lines;
    ReadFile(file_, lines);
    if (!lines.empty() && !lines.ends_with('\n')) {
        lines = Left(lines, ReverseFind(lines, "\n") + 1);
        CutAfter(file_, lines.size());
    }
    for (const CString& line : Split(lines, "\n")) {
        if (!line.empty()) Apply(Split(line, "\t"));
    }
}

// What is known of each event, in the order of its words.
bool CBook::OpenAccount(const CString& id, std::int64_t money) { return Record({"account", id, ToWord(money)}); }

bool CBook::GiveStock(const CString& account, const CString& stockId, int quantity, std::int64_t cost)
{
    return Record({"stock", account, stockId, ToWord(quantity), ToWord(cost)});
}

bool CBook::Place(const BookOrder& order)
{
    return Record({"order",
                   order.id,
                   order.number,
                   order.account,
                   order.stockId,
                   order.side == BookOrder::Buy ? "B" : "S",
                   ToWord(order.quantity),
                   ToWord(order.price),
                   ToWord(order.created.date),
                   ToWord(order.created.millisecond),
                   order.tradeType,
                   order.condition,
                   order.priceType,
                   order.duration,
                   order.customerId});
}

bool CBook::Fill(BookOrder& order, const BookFill& fill, std::int64_t fee)
{
    return Record({"fill",
                   order.id,
                   fill.id,
                   ToWord(fill.quantity),
                   ToWord(fill.price),
                   ToWord(fill.time.date),
                   ToWord(fill.time.millisecond),
                   ToWord(fee)});
}

bool CBook::TakeOff(BookOrder& order, int quantity, house::Time time)
{
    return Record({"less", order.id, ToWord(quantity), ToWord(time.date), ToWord(time.millisecond)});
}

bool CBook::ChangePrice(BookOrder& order, const CString& priceType, int price, house::Time time)
{
    return Record({"price", order.id, ToWord(price), ToWord(time.date), ToWord(time.millisecond), priceType});
}

bool CBook::BeginDay(int date) { return Record({"day", ToWord(date)}); }

bool CBook::Record(Words words)
{
    // Customers' texts must not look like the marks between words and events.
    for (CString& word : words)
        std::ranges::replace_if(
            word, [](char letter) { return letter == '\t' || letter == '\n'; }, ' ');
    if (!AppendLine(file_, Join(words, "\t") + "\n")) return false;
    Apply(words);
    return true;
}

void CBook::Apply(const Words& words)
{
    const auto word = [&](std::size_t place) { return place < words.size() ? words[place] : CString(); };
    const CString& kind = words[0];
    if (kind == "day") {
        date_ = ToInt(word(1));
        orders_.clear();
    } else if (kind == "account") {
        accounts_[word(1)].money = ToInt64(word(2));
    } else if (kind == "stock") {
        accounts_[word(1)].holdings[word(2)] = {ToInt(word(3)), ToInt64(word(4))};
    } else if (kind == "order") {
        orders_.push_back({.id = word(1),
                           .number = word(2),
                           .account = word(3),
                           .stockId = word(4),
                           .side = word(5) == "B" ? BookOrder::Buy : BookOrder::Sell,
                           .quantity = ToInt(word(6)),
                           .price = ToInt(word(7)),
                           .created = ReadTime(word(8), word(9)),
                           .tradeType = word(10),
                           .condition = word(11),
                           .priceType = word(12),
                           .duration = word(13),
                           .customerId = word(14),
                           .updated = ReadTime(word(8), word(9))});
        lastNumber_ = std::max(lastNumber_, ToInt(Mid(word(2), 1)));
    } else if (BookOrder* const order = FindOrder(word(1))) {
        if (kind == "fill") {
            const BookFill fill{word(2), ToInt(word(3)), ToInt(word(4)), ReadTime(word(5), word(6))};
            order->fills.push_back(fill);
            order->updated = fill.time;
            lastNumber_ = std::max(lastNumber_, ToInt(Mid(fill.id, 1)));
            Settle(*order, fill, ToInt64(word(7)));
        } else if (kind == "less") {
            order->takenOff += ToInt(word(2));
            order->updated = ReadTime(word(3), word(4));
        } else if (kind == "price") {
            order->price = ToInt(word(2));
            order->priceType = word(5);
            order->updated = ReadTime(word(3), word(4));
        }
    }
}

// Money and stock change hands with every fill.
void CBook::Settle(const BookOrder& order, const BookFill& fill, std::int64_t fee)
{
    BookAccount& account = accounts_[order.account];
    BookHolding& holding = account.holdings[order.stockId];
    const std::int64_t amount = std::int64_t{fill.price} * fill.quantity;
    if (order.side == BookOrder::Buy) {
        account.money -= amount + fee;
        holding.quantity += fill.quantity;
        holding.cost += amount + fee;
    } else {
        account.money += amount - fee;
        if (holding.quantity > 0) holding.cost -= holding.cost * fill.quantity / holding.quantity;
        holding.quantity -= fill.quantity;
    }
    if (holding.quantity == 0) account.holdings.erase(order.stockId);
}

BookAccount* CBook::FindAccount(const CString& id)
{
    const auto account = accounts_.find(id);
    return account == accounts_.end() ? nullptr : &account->second;
}

BookOrder* CBook::FindOrder(const CString& id)
{
    const auto order = std::ranges::find(orders_, id, &BookOrder::id);
    return order == orders_.end() ? nullptr : &*order;
}

CString CBook::NextNumber(char kind) { return Format("%s%05d", CString(1, kind), ++lastNumber_); }
