/*
 * Keeps accounts and orders in memory and their changes as lines of XML in a journal. The public
 * calls that change something build a line and hand it to Record, which appends it to the file
 * and, only if that worked, gives it to Apply. The constructor sends the old lines through the
 * same Apply, so a restart ends in the same state. Event numbers, money and positions are not
 * written but worked out again; a change in Apply or Settle therefore also changes what old
 * journals lead to.
 */
#include "brokerage/Book.h"

#include "core/File.h"

#include <fcntl.h>
#include <unistd.h>

namespace brokerage
{
namespace
{
// A line that was never finished did not happen, and the next one must not be joined to it.
bool CutAfter(const CString& path, std::size_t length)
{
    return ::truncate(path.c_str(), static_cast<off_t>(length)) == 0;
}

// One step for the whole line, of which a full disk may still take only a part.
bool AppendLine(const CString& path, const CString& line)
{
    const int file = ::open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) return false;
    // Where the line will begin, so that CutAfter can remove a part of it.
    const off_t length = ::lseek(file, 0, SEEK_END);
    const bool written = ::write(file, line.data(), line.size()) == std::ssize(line);
    if (!written) CutAfter(path, length);
    // The call to close stands first in the test, so the file is closed after a failed write too.
    return ::close(file) == 0 && written;
}

// Each record below names its members once, for writing and for reading.
struct Writer {
    // The Exchange functions take the writer by value, so a copy of the node must still write to
    // the same element.
    CXmlNode node;

    void operator()(const char* name, const CString& text)
    {
        // Empty texts are left out, and so are zeros below. The reader has to get the same values
        // from what is missing.
        if (!text.empty()) node.SetAttribute(name, text);
    }
    void operator()(const char* name, Time time) { (*this)(name, Format("%d %d", time.date, time.millisecond)); }
    // Written even when it is 0, since a missing offset is read as Automatic.
    void operator()(const char* name, Offset offset) { (*this)(name, std::to_string(static_cast<int>(offset))); }
    template <class Number>
    requires std::is_scalar_v<Number>
    void operator()(const char* name, Number number)
    {
        if (number != Number()) (*this)(name, std::to_string(static_cast<std::int64_t>(number)));
    }
};

struct Reader {
    CXmlNode node;

    void operator()(const char* name, CString& text) const { text = node.GetAttribute(name); }
    void operator()(const char* name, Time& time) const
    {
        const CString text = node.GetAttribute(name);
        time = {ToInt(text), ToInt(Mid(text, Find(text, " ") + 1))};
    }
    // Older journals do not name new positions, which closed what stood against them.
    void operator()(const char* name, Offset& offset) const
    {
        const CString text = node.GetAttribute(name);
        offset = text.empty() ? Offset::Automatic : static_cast<Offset>(ToInt(text));
    }
    template <class Number>
    void operator()(const char* name, Number& number) const
    {
        number = static_cast<Number>(ToInt64(node.GetAttribute(name)));
    }
};

// The names are the file format: under another name, the values in old journals would no longer be
// found. The same function serves a const leg for writing and a new one for reading.
void ExchangeLeg(auto member, auto& leg)
{
    member("side", leg.side);
    member("code", leg.instrument.code);
    member("name", leg.instrument.name);
    member("product", leg.instrument.product);
    member("lot", leg.instrument.lotSize);
    member("multiplier", leg.instrument.multiplier);
    member("counter", leg.instrument.isOverTheCounter);
    member("family", leg.instrument.family);
    member("underlying", leg.instrument.underlying);
    member("ratio", leg.instrument.ratio);
    member("expiry", leg.instrument.expiry);
    member("strike", leg.instrument.strike);
    member("call", leg.instrument.isCall);
}

// Older journals have futures on the index twice, with their nights and without.
void JoinNights(Instrument& contract)
{
    // A family that is already joined, such as "FITXN", does not match, so newer lines stay as
    // they are.
    if (contract.family != "FITX" && contract.family != "FIMTX") return;
    constexpr std::size_t kMonth = 2; // digits at the end
    contract.family += "N";
    // Turns "FITX07" into "FITXN07"; the code needs at least these two characters.
    contract.code.insert(contract.code.size() - kMonth, "N");
    contract.name.insert(contract.name.size() - kMonth, "全");
}

void ExchangePrice(auto member, auto& price)
{
    member("priceType", price.type);
    member("price", price.shown);
    member("limit", price.limit);
}

// Place and ApplyOrder handle the number, the time and the legs themselves. What is filled or
// taken off is not written, as it follows from later lines.
void ExchangeOrder(auto member, auto& order)
{
    member("account", order.account);
    member("date", order.date);
    member("lastDate", order.lastDate);
    member("quantity", order.quantity);
    ExchangePrice(member, order.price);
    member("duration", order.duration);
    member("session", order.session);
    member("credit", order.creditType);
    member("sellsFirst", order.sellsFirst);
    member("offset", order.offset);
    member("broker", order.broker);
    member("settlement", order.settlement);
    member("customerId", order.customerId);
    member("reason", order.reason);
}

// The kind and the number of the event are not written, since Apply and AddEvent set them.
void ExchangeEvent(auto member, auto& event)
{
    member("time", event.time);
    member("date", event.date);
    member("quantity", event.quantity);
    member("dayTraded", event.dayTraded);
    member("byExchange", event.isByExchange);
    member("lostPosition", event.lostPosition);
    member("price", event.legs[0].price);
    member("fee", event.legs[0].fee);
    member("tax", event.legs[0].tax);
    member("price2", event.legs[1].price);
    member("fee2", event.legs[1].fee);
    member("tax2", event.legs[1].tax);
}

template <class Value>
Value Read(const CXmlNode& line, const char* name)
{
    Value value{};
    Reader{line}(name, value);
    return value;
}

Writer Begin(const char* kind, const Order& order)
{
    Writer write{MakeXml(kind)};
    write("order", order.GetID());
    return write;
}

void MoveToHistory(Account& account, auto isOver)
{
    for (Order* order : account.orders) {
        // Noted in the order, so that both lists below can be cleared by it. The order itself
        // stays in the book, where trades still point to it.
        order->isPast = isOver(*order);
        if (order->isPast) account.history.push_back(order);
    }
    std::erase_if(account.orders, [](const Order* order) { return order->isPast; });
    std::erase_if(account.reports, [](const Report& report) { return report.order->isPast; });
}
} // namespace

CBook::CBook(const CString& file) : file_(MakePath(file))
{
    CString lines;
    ReadFile(file_, lines);
    if (!lines.empty() && !lines.ends_with('\n')) {
        lines = Left(lines, ReverseFind(lines, "\n") + 1);
        CutAfter(file_, lines.size());
    }
    for (const CString& line : Split(lines, "\n"))
        Apply(ParseXml(line));
}

bool CBook::OpenAccount(const CString& id, Venue venue, int date, Money deposit)
{
    Writer write{MakeXml("account")};
    write("account", id);
    write("venue", venue);
    // ExchangeEvent reads this back as the event's date, from which Apply takes the day of
    // opening.
    write("date", date);
    write("deposit", deposit);
    return Record(write.node);
}

bool CBook::SetMark(const Account& account, const CString& mark, bool isSet)
{
    Writer write{MakeXml(isSet ? "mark" : "unmark")};
    write("account", account.id);
    write("mark", mark);
    return Record(write.node);
}

Order* CBook::Place(const Order& order, Time time)
{
    // Higher than all before it, because FindOrder needs the orders sorted by number.
    const int number = orders_.empty() ? 1 : orders_.back().number + 1;
    Writer write{MakeXml("order")};
    write("number", number);
    write("time", time);
    ExchangeOrder(write, order);
    for (const Leg& leg : order.legs)
        ExchangeLeg(Writer{write.node.AppendChild("leg")}, leg);
    // The account must exist and the order must have one or two legs, or ApplyOrder adds nothing
    // and the last order is not this one. The pointer stays good, as a deque does not move its
    // elements when it grows at the end.
    return Record(write.node) ? &orders_.back() : nullptr;
}

bool CBook::Fill(const Order& order, const Event& fill)
{
    // The quantity must be above 0, or Apply passes over the line.
    const Writer write = Begin("fill", order);
    ExchangeEvent(write, fill);
    return Record(write.node);
}

bool CBook::TakeOff(const Order& order, const Event& cut)
{
    const Writer write = Begin("less", order);
    ExchangeEvent(write, cut);
    return Record(write.node);
}

bool CBook::ChangePrice(const Order& order, const Price& price, Time time)
{
    Writer write = Begin("price", order);
    write("time", time);
    ExchangePrice(write, price);
    return Record(write.node);
}

bool CBook::BeginDay(Time now)
{
    Writer write{MakeXml("day")};
    write("time", now);
    return Record(write.node);
}

// Moves a single order to the history without waiting for the next day.
bool CBook::Archive(const Order& order) { return Record(Begin("past", order).node); }

Account* CBook::FindAccount(const CString& id)
{
    const auto account = accounts_.find(id);
    return account == accounts_.end() ? nullptr : &account->second;
}

Order* CBook::FindOrder(const CString& id)
{
    // An id such as "A-17" is searched by its 17. The whole id is compared afterwards, since the
    // part before the number may be wrong.
    const auto order = std::ranges::lower_bound(orders_, ToInt(Mid(id, Find(id, "-") + 1)), {}, &Order::number);
    return order != orders_.end() && order->GetID() == id ? &*order : nullptr;
}

bool CBook::Record(const CXmlNode& line)
{
    // The file comes first: if it fails, nothing in memory has changed.
    if (!AppendLine(file_, line.ToText() + "\n")) return false;
    Apply(line);
    return true;
}

// A damaged line is left out, and so is what refers to it.
void CBook::Apply(const CXmlNode& line)
{
    const CString kind = line.GetName();
    Account* const account = FindAccount(line.GetAttribute("account"));
    Order* const order = FindOrder(line.GetAttribute("order"));
    Event event;
    // Every line is read as an event, whatever its kind, and the branches take from it what they
    // need.
    ExchangeEvent(Reader{line}, event);

    if (kind == "day") {
        ApplyDay(event.time);
    } else if (kind == "account" && !account) {
        const CString id = line.GetAttribute("account");
        const auto deposit = Read<Money>(line, "deposit");
        // The values stand in the order of Account's members, and the money starts as the deposit.
        // A line whose id is already known does not get here, so the first deposit stands.
        accounts_[id] = {id, Read<Venue>(line, "venue"), event.date, deposit, deposit};
    } else if (kind == "mark" && account) {
        account->marks.insert(line.GetAttribute("mark"));
    } else if (kind == "unmark" && account) {
        account->marks.erase(line.GetAttribute("mark"));
    } else if (kind == "order" && account) {
        ApplyOrder(line);
    } else if (kind == "past" && order) {
        MoveToHistory(accounts_[order->account], [&](const Order& other) { return &other == order; });
    } else if (kind == "price" && order) {
        ExchangePrice(Reader{line}, order->price);
        // The new price must be in the order by now, since AddEvent copies it from there.
        AddEvent(*order, {.kind = Event::Repriced, .time = event.time, .quantity = order->GetOpen()});
    } else if (kind == "less" && order) {
        // Counted before the test: of 3000 ordered, 1000 less is Reduced, and another 2000 less is
        // Cancelled.
        order->takenOff += event.quantity;
        event.kind = order->GetOpen() > 0 ? Event::Reduced : Event::Cancelled;
        AddEvent(*order, event);
    } else if (kind == "fill" && order && event.quantity > 0) {
        order->filled += event.quantity;
        event.kind = Event::Filled;
        AddEvent(*order, event);
        // AddEvent works on a copy, so the fill is taken from the order's events, where it has the
        // number that its lots will carry.
        accounts_[order->account].Settle(*order, order->events.back());
    }
}

void CBook::ApplyOrder(const CXmlNode& line)
{
    Order order{.number = line.GetInt("number")};
    ExchangeOrder(Reader{line}, order);
    for (const CXmlNode& leg : line.GetChildren("leg")) {
        ExchangeLeg(Reader{leg}, order.legs.emplace_back());
        JoinNights(order.legs.back().instrument);
    }
    // An event has prices and charges for two legs only.
    if (order.legs.empty() || order.legs.size() > 2) return;

    Account& account = accounts_[order.account];
    // The line does not hold the venue; it follows from the account.
    order.venue = account.venue;
    account.orders.push_back(&orders_.emplace_back(std::move(order)));
    // Gives the order its first event, on which ApplyDay relies when it asks for the last one.
    AddEvent(orders_.back(), {.time = Read<Time>(line, "time"), .quantity = orders_.back().quantity});
}

void CBook::ApplyDay(Time now)
{
    // The same date counts as fallen too, so a second beginning on one day also moves what was
    // finished on it.
    const bool hasFallen = now.date <= dayBegin_.date;
    const auto isOver = [&](const Order& order) {
        const int lastDate = std::max(order.date, order.events.back().time.date); // it may have lasted
        // What is still open stays, whatever its date. A finished order of the 3rd whose last
        // event came on the 5th moves when the 6th begins.
        return order.GetOpen() == 0 && (hasFallen || lastDate < now.date);
    };
    for (auto& [id, account] : accounts_) {
        MoveToHistory(account, isOver);
        for (Order* order : account.orders)
            order->watchedUntil = now;
    }
    // Set outright, so that lastTime_ can go back here; AddEvent only ever raises it.
    dayBegin_ = lastTime_ = now;
    ++days_;
}

void CBook::AddEvent(Order& order, Event event)
{
    // Counted across all accounts in the order of the lines, so a new start gives the same numbers
    // again.
    event.number = ++events_;
    if (event.date == 0) event.date = order.date;
    // A fill shows what its two leg prices make together, and other events the price that the
    // order has now.
    event.price =
        event.kind == Event::Filled ? order.Combine(event.legs[0].price, event.legs[1].price) : order.price.shown;
    order.events.push_back(event);
    order.watchedUntil = event.time;
    lastTime_ = std::max(lastTime_, event.time);
    // What the brokerage itself has ordered is no news before it is done.
    if (order.reason.empty() || event.kind == Event::Filled)
        accounts_[order.account].reports.push_back({&order, event});
}
} // namespace brokerage
