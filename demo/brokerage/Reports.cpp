/*
 * Turns the events of the book into text and pushes them to whoever may see the account. Connect,
 * Subscribe, Watch and Break only note what is wanted, under one lock; Publish does all the
 * telling. For each line it first deals with a break, then lets in those who wait, then finds the
 * account behind each topic and sends the reports that the topic has not had yet. Owners get
 * numbered fields, the bus gets columns of fixed width, and both are written from the same
 * reports.
 */
#include "brokerage/Reports.h"

#include "brokerage/Wording.h"
#include "core/CodePage.h"
#include "directory/Customers.h"

namespace brokerage
{
namespace
{
// Number and value are parted by 0x06, the fields by 0x07, with none after the last. WriteReport
// sets 0x05 between two such groups.
CString WriteFields(std::initializer_list<std::pair<int, FormatValue>> fields)
{
    std::vector<CString> items;
    for (const auto& [number, value] : fields)
        items.push_back(std::to_string(number) + '\x06' + value.ToText());
    return Join(items, "\x07");
}

// As the customers' programs number them.
int GetTradeKind(const Order& order)
{
    // Indexed by GetProductType, which must therefore stay within 0 to 3 for orders of the futures
    // venue.
    constexpr int kOfProductTypes[] = {5, 6, 7, 10};
    if (order.venue == Venue::HongKong) return 99;
    if (order.venue == Venue::Futures) return kOfProductTypes[GetProductType(order)];
    return order.session == Session::Emerging ? 9 : static_cast<int>(order.session);
}

CString GetEventText(const Report& report)
{
    const auto& [order, event] = report;
    // A reason given by the brokerage takes the place of the wording for every event of the order,
    // fills included.
    if (!order->reason.empty()) return order->reason;
    switch (event.kind) {
    case Event::Accepted: return "委托成功";
    case Event::Reduced: return "改量成功";
    case Event::Cancelled: return event.isByExchange ? GetLapse(event) : "删单成功";
    case Event::Repriced: return "改价成功";
    case Event::Filled: return "成交";
    }
    return "";
}

CString WriteStart(const Report& report)
{
    // Of the account only the last seven characters are written, the customer's number:
    // "9A01-0000001" gives "0000001".
    return Format(
        "%02d%s%s", static_cast<int>(report.event.kind), Right(report.order->account, 7), report.order->GetOrderNo());
}

CString WriteEnd(const Event& event) { return Format("%08d%06d%08d", event.date, event.time.Clock(), event.number); }

CString WriteStockLine(const Report& report)
{
    const auto& [order, event] = report;
    const bool isEmerging = order->session == Session::Emerging;
    const int session = isEmerging ? 3 : order->IsOddLots() ? 2 : order->session == Session::FixedPrice ? 1 : 0;
    // Regular and fixed-price trades are told in lots, odd lots and emerging stocks in shares:
    // with lots of 1000, a quantity of 3000 is written as 3 or as 3000.
    const int unit = session < 2 ? order->GetInstrument().lotSize : 1;
    // Readers find each column by its place, so the empty texts are padding that must keep its
    // width. Only an emerging stock has the tail with the broker.
    return "10" + WriteStart(report) +
           Format("%d%d%s%-6s%08d%08d%14s",
                  session,
                  static_cast<int>(order->GetCredit()),
                  GetLetter(order->GetSide()),
                  order->GetInstrument().code,
                  event.price / 10,
                  event.quantity / unit,
                  "") +
           WriteEnd(event) + (isEmerging ? Format("1%-4s%46s", Left(order->broker, 4), "") : "");
}

// A fill tells the price of each leg, any other event the order's in the place of the first.
CString WriteContractLine(const Report& report)
{
    const auto& [order, event] = report;
    const auto writeLeg = [&report](std::size_t i) {
        // A missing second leg leaves blanks as wide as a leg, ten for the code, one for the side
        // and ten for the price, so that the quantity stays in its column.
        if (i >= report.order->legs.size()) return CString(21, ' ');
        const Leg& leg = report.order->legs[i];
        const bool isFill = report.event.kind == Event::Filled;
        const Money price = isFill ? report.event.legs[i].price : i == 0 ? report.event.price : 0;
        return Format("%-10s%s%010d", leg.instrument.code, GetLetter(leg.side), price);
    };
    return "11" + CString(order->GetInstrument().product == Product::Future ? "F" : "O") + WriteStart(report) +
           Format("%s%s%s%d",
                  GetLetter(order->GetSide()),
                  order->price.type == PriceType::Limit ? "L" : "M",
                  GetLetter(order->duration),
                  order->offset == Offset::DayTrade ? 2
                  : order->offset == Offset::Close  ? 1
                                                    : 0) +
           writeLeg(0) + writeLeg(1) + Format("%04d%5s", event.quantity, "") + WriteEnd(event);
}

void Tell(const CString& id, MsgStatus status, MsgStatus& known, IMessageReceiver& receiver)
{
    known = status;
    receiver.OnStatus(id, status);
}
} // namespace

const char* GetReportChannel(Venue venue)
{
    return venue == Venue::Taiwan ? "STK" : venue == Venue::Futures ? "FUT" : "HKS";
}

CString WriteReport(const Report& report)
{
    const auto& [order, event] = report;
    const CString header = WriteFields({{1, static_cast<int>(order->venue)},
                                        {3, GetReportChannel(order->venue)},
                                        {4, order->account},
                                        {5, static_cast<int>(event.kind)}});
    const CString body = WriteFields({{1, order->account},
                                      {2, order->GetID()},
                                      {3, order->GetOrderNo()},
                                      {4, GetTradeKind(*order)},
                                      {5, order->GetInstrument().code},
                                      {6, order->IsCombination() ? order->legs[1].instrument.code : ""},
                                      {7, GetLetter(order->GetSide())},
                                      {8, event.quantity},
                                      {9, GetEventText(report)},
                                      {10, ToText(event.price)},
                                      {11, event.kind == Event::Filled ? GetFillID(event.number) : ""},
                                      {12, ToFineStamp(event.time)}});
    // Converted as a whole at the end; the separators are ASCII and come through unchanged.
    return ToCodePage(header + '\x05' + body, "gb2312");
}

CString WriteReportLine(const Report& report)
{
    return report.order->venue == Venue::Futures ? WriteContractLine(report) : WriteStockLine(report);
}

house::IAccountReports::Row WriteReportRow(const Report& report)
{
    const auto& [order, event] = report;
    CString products;
    for (const Leg& leg : order->legs)
        products += (products.empty() ? "" : " / ") + leg.instrument.name + " " + leg.instrument.code;
    // Counted from midnight: 34,215 is written as 09:30:15.
    const int second = event.time.Second();
    return {Format("%02d:%02d:%02d", second / 3600, second / 60 % 60, second % 60),
            order->GetOrderNo(),
            GetEventText(report),
            products,
            order->GetSide() == Side::Buy ? "买进" : "卖出",
            event.price == 0 ? "市价" : ToText(event.price),
            std::to_string(event.quantity)};
}

void CReportLines::Connect(const MsgConnection& connection, IMessageReceiver& receiver)
{
    // Nobody is let in here, as the password check is only at hand in Publish. Connections with
    // the same id share one line, and the latest receiver serves them all.
    const std::scoped_lock guard(gate_);
    Line& line = lines_[connection.id];
    line.receiver = &receiver;
    line.waiting.push_back(connection);
    due.SetEvent();
}

void CReportLines::Disconnect(const CString& id)
{
    const std::scoped_lock guard(gate_);
    // The wishes to watch came for the bus, so they end with it; the end of an owner's line leaves
    // them alone.
    if (const auto ended = lines_.extract(id); ended && ended.mapped().isBus) watched_.clear();
}

void CReportLines::Subscribe(const CString& id, const CString& key)
{
    const std::scoped_lock guard(gate_);
    // A fresh topic, even for a key already subscribed, so the next Publish sends the day's
    // reports again from the first.
    if (const auto line = lines_.find(id); line != lines_.end()) line->second.topics[key] = {};
    due.SetEvent();
}

void CReportLines::Unsubscribe(const CString& id, const CString& key)
{
    const std::scoped_lock guard(gate_);
    if (const auto line = lines_.find(id); line != lines_.end()) line->second.topics.erase(key);
}

void CReportLines::Watch(int number, bool isWanted)
{
    const std::scoped_lock guard(gate_);
    if (isWanted) watched_.insert(number);
    else watched_.erase(number);
    due.SetEvent();
}

bool CReportLines::IsWatched(int number)
{
    const std::scoped_lock guard(gate_);
    return watched_.contains(number);
}

void CReportLines::Break(int milliseconds)
{
    const std::scoped_lock guard(gate_);
    // With 0 this is the present moment, which Publish no longer takes for a break. The lines come
    // back at the first Publish after the time is over.
    brokenUntil_ = GetTickCount() + milliseconds;
    due.SetEvent();
}

void CReportLines::Publish(CBook& book, CPasswordCheck& passwords)
{
    // Held while the receivers are called, and it is not recursive: a receiver must not call back
    // into this object from within OnStatus, OnReset or OnRows.
    const std::scoped_lock guard(gate_);
    for (auto& [id, line] : lines_) {
        if (GetTickCount() < brokenUntil_) {
            // Told once for each break. The topics keep their counts meanwhile, so what happened
            // during the break follows afterwards.
            if (line.status != MsgStatus::Lost) Tell(id, MsgStatus::Lost, line.status, *line.receiver);
            continue;
        }
        LetIn(id, line, passwords);
        for (auto& [key, topic] : line.topics) {
            const Account* const account = FindAccount(book, id, line, key);
            // The topic stays untouched while its account may not be seen. If watching stops and
            // resumes on the same day, the rows go on where they ended.
            if (!account) continue;
            // The first exchange notes the day; the second runs only if it has changed, and sets
            // the count back to 0. The receiver is told to start anew only if it had rows: 5 sent
            // yesterday bring a reset, none sent do not.
            if (std::exchange(topic.day, book.CountDays()) != book.CountDays() && std::exchange(topic.sent, 0) > 0)
                line.receiver->OnReset(id, key);
            std::vector<CString> rows;
            for (std::size_t i = topic.sent; i < account->reports.size(); ++i)
                rows.push_back((line.isBus ? WriteReportLine : WriteReport)(account->reports[i]));
            // Rows are numbered from 1: after 5 sent, with 7 reports in the account, rows 6 and 7
            // go out with 6 as the first number, and the count becomes 7.
            if (!rows.empty()) line.receiver->OnRows(id, key, static_cast<int>(topic.sent) + 1, rows);
            topic.sent += rows.size();
        }
    }
}

// The bus is open to every login, and carries nothing but the accounts that the verification has let through.
void CReportLines::LetIn(const CString& id, Line& line, CPasswordCheck& passwords) const
{
    // There is work for a newcomer, or for a line that was lost, whose receiver must hear that it
    // is back even if nobody waits.
    if (line.waiting.empty() && line.status != MsgStatus::Lost) return;
    // The list is emptied as it is read, so each connection is judged once. Customers accepted
    // earlier stay, and a wrong password later on does not turn the line to refused.
    for (const MsgConnection& connection : std::exchange(line.waiting, {})) {
        if (connection.mode == MsgDataMode::Bus) line.isBus = true;
        else if (const auto customer = CCustomer::Find(connection.user); passwords.Accepts(customer, connection.secret))
            line.customers.push_back(customer);
    }
    const MsgStatus good = line.status == MsgStatus::Lost ? MsgStatus::Reconnected : MsgStatus::Connected;
    Tell(id, line.isBus || !line.customers.empty() ? good : MsgStatus::Refused, line.status, *line.receiver);
}

const Account* CReportLines::FindAccount(CBook& book, const CString& id, const Line& line, const CString& key) const
{
    if (line.isBus) {
        // On the bus the key is only a customer's number, which can stand for an account at either
        // venue; the line's id decides which.
        const Venue venue = id == house::kFuturesChannel ? Venue::Futures : Venue::Taiwan;
        return watched_.contains(ToInt(key)) ? book.FindAccount(GetAccountID(venue, ToInt(key))) : nullptr;
    }
    // An owner's key is the full account, and one accepted customer of the line who owns it is
    // enough.
    const auto owns = [&](const CCustomer& customer) { return customer.Owns(key); };
    return std::ranges::any_of(line.customers, owns) ? book.FindAccount(key) : nullptr;
}
} // namespace brokerage
