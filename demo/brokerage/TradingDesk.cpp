#include "brokerage/TradingDesk.h"

#include "clock/Calendar.h"

#include <algorithm>
#include <limits>

namespace
{
constexpr Refusal kClosed{"E001", "非交易時間，不接受委託"};
constexpr Refusal kUnknownAccount{"E002", "查無此帳號"};
constexpr Refusal kUnknownStock{"E003", "查無此股票"};
constexpr Refusal kUnknownOrder{"E004", "查無此委託"};
constexpr Refusal kNothingOpen{"E005", "委託已無未成交數量"};
constexpr Refusal kBookFailed{"E006", "系統忙碌，委託未受理"};
constexpr Refusal kOtherMarket{"E008", "本公司僅受理台股委託"};
constexpr Refusal kNoSide{"E107", "買賣別錯誤"};

CString At(const std::vector<CString>& row, std::size_t place) { return place < row.size() ? row[place] : CString(); }

// The values p0, p1 ... of a form.
std::vector<CString> GetValues(const std::map<CString, CString>& form)
{
    std::vector<CString> values;
    for (auto value = form.find("p0"); value != form.end(); value = form.find(Format("p%d", values.size())))
        values.push_back(value->second);
    return values;
}

// The same of a row in a set, after its account.
std::vector<CString> GetValues(const CXmlNode& row)
{
    std::vector<CString> values{row.GetAttribute("aid")};
    while (const auto value = row.FindAttribute(Format("p%d", values.size() - 1)))
        values.push_back(*value);
    return values;
}

bool IsOwn(const CTradingDesk::Request& request, const CString& account)
{
    return std::ranges::find(request.accounts, account) != request.accounts.end();
}

std::optional<BookOrder::Side> ReadSide(const CString& text)
{
    if (text == "B" || text == "MB" || text == "OB") return BookOrder::Buy;
    if (text == "S" || text == "MS" || text == "OS") return BookOrder::Sell;
    return {};
}

int ReadPrice(const CString& text) { return static_cast<int>(std::clamp(ToDouble(text), 0.0, 1e6) * 100 + 0.5); }

CString ToPrice(std::int64_t hundredths)
{
    CString text = Format("%.2f", static_cast<double>(hundredths) / 100);
    while (text.ends_with('0'))
        text.pop_back();
    if (text.ends_with('.')) text.pop_back();
    return text;
}

CString ToClock(house::Time time) { return Format("%06d%03d", time.Clock(), time.millisecond % 1000); }
CString ToStamp(house::Time time) { return Format("%08d %s", time.date, ToClock(time)); }

void Refuse(CXmlNode result, const Refusal& refusal)
{
    CXmlNode error = result.AppendChild("Error");
    error.SetAttribute("Code", refusal.code);
    error.SetAttribute("Msg", refusal.text);
}

void RefuseRow(CXmlNode row, const Refusal& refusal)
{
    row.SetAttribute("ErrCode", refusal.code);
    row.SetAttribute("ErrMsg", refusal.text);
}

// Regular and after-hours orders count in lots, all others in shares. 0 for what is no quantity.
int ReadShares(const CString& quantity, const CString& tradeType, const StockPrices& prices)
{
    const int unit = tradeType.empty() || tradeType == "0" || tradeType == "2" ? prices.lotSize : 1;
    const std::int64_t count = ToInt64(quantity);
    return count > 0 && count <= std::numeric_limits<int>::max() / unit ? static_cast<int>(count) * unit : 0;
}

// A price type names the price, and then none is given.
int ChoosePrice(const CString& priceType, const CString& price, BookOrder::Side side, const StockPrices& prices)
{
    switch (ToInt(priceType)) {
    case 1: return prices.highest;
    case 2: return prices.lowest;
    case 3: return prices.reference;
    case 4: return side == BookOrder::Buy ? prices.highest : prices.lowest; // at the market
    default: return ReadPrice(price);
    }
}

struct State {
    const char* number;
    const char* text;
};
State GetState(const BookOrder& order)
{
    if (order.GetOpen() == 0 && order.takenOff > 0)
        return {"99", order.fills.empty() ? "已取消" : "部分成交，餘量取消"};
    if (order.GetOpen() == 0) return {"50", "全部成交"};
    return order.fills.empty() ? State{"30", "委託成功"} : State{"40", "部分成交"};
}

std::int64_t GetAmount(const BookFill& fill) { return std::int64_t{fill.price} * fill.quantity; }

std::int64_t GetAveragePrice(const BookOrder& order)
{
    std::int64_t amount = 0;
    for (const BookFill& fill : order.fills)
        amount += GetAmount(fill);
    return order.fills.empty() ? 0 : amount / order.GetFilled();
}
} // namespace

const CTradingDesk::Endpoint CTradingDesk::kEndpoints[] = {
    {"eOrder", &CTradingDesk::Order},
    {"eMultiOrder", &CTradingDesk::ManyOrders},
    {"eModifyOrder", &CTradingDesk::Change},
    {"eMultiCancelOrder", &CTradingDesk::ManyCancels},
    {"eXMultiOrder", &CTradingDesk::OrdersAcrossMarkets},
    {"eXMultiCancelOrder", &CTradingDesk::CancelsAcrossMarkets},
    {"eQueryAll", &CTradingDesk::ListOrders},
    {"eMatch", &CTradingDesk::ListFills},
    {"eRtPositionEX1000", &CTradingDesk::ListHoldings},
    {"eBankBalance", &CTradingDesk::ListMoney},
    {"etdate", &CTradingDesk::TradingDay},
};

CTradingDesk::CTradingDesk(CBook& book, IPrices& prices) : book_(book), prices_(prices)
{
    for (const BookOrder& order : book_.GetOrders())
        seen_ = std::max(seen_, order.updated);
}

void CTradingDesk::Answer(const CString& endpoint, const Request& request, CXmlNode result)
{
    const auto known = std::ranges::find(kEndpoints, endpoint, &Endpoint::name);
    if (known == std::end(kEndpoints)) {
        Refuse(result, {"E404", "伺服器不提供此功能"});
        return;
    }
    CatchUp();
    (this->*known->handler)(request, result);
}

// With what the market did since the last request. A clock that falls replays its day: that is a new one too.
void CTradingDesk::CatchUp()
{
    constexpr int kMidnight = 24 * 60 * 60 * 1000;
    const house::Time now = house::Now();
    const bool isNewDay = now.date != book_.GetDate() || now < seen_;
    FillWaiting(isNewDay ? house::Time{book_.GetDate(), kMidnight} : now);
    if (isNewDay) book_.BeginDay(now.date);
    seen_ = now;
}

// An order that waits takes the first trade at its price or a better one, so it does not matter when somebody asks.
void CTradingDesk::FillWaiting(house::Time until)
{
    for (BookOrder& order : book_.GetOrders()) {
        if (order.GetOpen() == 0) continue;
        const bool buys = order.side == BookOrder::Buy;
        const int lowest = buys ? 0 : order.price;
        const int highest = buys ? order.price : std::numeric_limits<int>::max();
        if (const auto trade = prices_.FindTrade(order.stockId, lowest, highest, order.updated, until))
            Fill(order, *trade);
    }
}

// A new order, and one with a new price, takes what is offered.
void CTradingDesk::FillAtOnce(BookOrder& order, const StockPrices& prices)
{
    const bool buys = order.side == BookOrder::Buy;
    const int offer = buys ? prices.ask : prices.bid;
    if (offer != 0 && (buys ? offer <= order.price : offer >= order.price)) Fill(order, {offer, order.updated});
    // What must be filled at once does not wait.
    const bool waits = order.duration != "3" && order.duration != "4";
    if (!waits && order.GetOpen() > 0) book_.TakeOff(order, order.GetOpen(), order.updated);
}

void CTradingDesk::Fill(BookOrder& order, const StockTrade& trade)
{
    const BookFill fill{book_.NextNumber('M'), order.GetOpen(), trade.price, trade.time};
    book_.Fill(order, fill, GetFee(GetAmount(fill)) + GetTax(order.side, GetAmount(fill)));
}

Refusal CTradingDesk::Place(const CString& account, const Row& values, BookOrder& order)
{
    StockPrices prices;
    if (!prices_.IsOpen()) return kClosed;
    if (!book_.FindAccount(account)) return kUnknownAccount;
    if (!prices_.GetPrices(At(values, 4), prices)) return kUnknownStock;

    const auto side = ReadSide(At(values, 3));
    if (!side) return kNoSide;
    order = {.account = account,
             .stockId = At(values, 4),
             .side = *side,
             .quantity = ReadShares(At(values, 5), At(values, 1), prices),
             .price = ChoosePrice(At(values, 6), At(values, 7), *side, prices),
             .created = house::Now(),
             .tradeType = At(values, 1),
             .condition = At(values, 2),
             .priceType = At(values, 6),
             .duration = At(values, 13),
             .customerId = At(values, 9)};
    if (const Refusal refusal = CheckOrder(book_, order, prices)) return refusal;
    order.number = book_.NextNumber('A');
    order.id = Format("%d-%s", order.created.date, order.number);
    if (!book_.Place(order)) return kBookFailed;
    FillAtOnce(*book_.FindOrder(order.id), prices);
    return {};
}

BookOrder* CTradingDesk::FindOrder(const CString& account, const CString& orderId)
{
    BookOrder* const order = book_.FindOrder(orderId);
    return order && order->account == account ? order : nullptr;
}

Refusal CTradingDesk::Cancel(const CString& account, const CString& orderId)
{
    BookOrder* const order = FindOrder(account, orderId);
    if (!order) return kUnknownOrder;
    if (order->GetOpen() == 0) return kNothingOpen;
    return book_.TakeOff(*order, order->GetOpen(), house::Now()) ? Refusal() : kBookFailed;
}

Refusal CTradingDesk::Change(const CString& account, const CString& orderId, const Row& values)
{
    constexpr const char* kPrice = "2";
    BookOrder* const order = FindOrder(account, orderId);
    StockPrices prices;
    if (!order || !prices_.GetPrices(order->stockId, prices)) return kUnknownOrder;
    if (order->GetOpen() == 0) return kNothingOpen;
    if (At(values, 0) == kPrice) {
        if (!prices_.IsOpen()) return kClosed;
        BookOrder changed = *order;
        changed.price = ChoosePrice(At(values, 13), At(values, 14), order->side, prices);
        if (const Refusal refusal = CheckOrder(book_, changed, prices)) return refusal;
        if (!book_.ChangePrice(*order, At(values, 13), changed.price, house::Now())) return kBookFailed;
        FillAtOnce(*order, prices);
        return {};
    }
    const int quantity = ReadShares(At(values, 12), order->tradeType, prices);
    if (quantity == 0) return kNoQuantity;
    return book_.TakeOff(*order, std::min(quantity, order->GetOpen()), house::Now()) ? Refusal() : kBookFailed;
}

void CTradingDesk::WriteOrder(const BookOrder& order, CXmlNode row)
{
    const State state = GetState(order);
    const char* const canChange = order.GetOpen() > 0 ? "Y" : "N";
    const std::pair<const char*, CString> kAttributes[] = {
        {"AID", order.account},
        {"OrderNo", order.number},
        {"TDate", std::to_string(order.created.date)},
        {"OID", order.id},
        {"Mode", "1"},
        {"IsPreOrder", "N"},
        {"CreateTime", ToStamp(order.created)},
        {"UpdateTime", ToStamp(order.updated)},
        {"TT", order.tradeType},
        {"OT", order.condition},
        {"BS", order.side == BookOrder::Buy ? "B" : "S"},
        {"StockID", order.stockId},
        {"Qoriginal", std::to_string(order.quantity)},
        {"Qcurrent", std::to_string(order.quantity - order.takenOff)},
        {"Qnext", std::to_string(order.quantity - order.takenOff)},
        {"Qcancel", std::to_string(order.takenOff)},
        {"Qmatched", std::to_string(order.GetFilled())},
        {"Price", ToPrice(order.price)},
        {"PriceType", order.priceType},
        {"AvgPrice", ToPrice(GetAveragePrice(order))},
        {"Code", "0"},
        {"CodeMsg", state.text},
        {"State", state.number},
        {"StateMsg", state.text},
        {"CanCancel", canChange},
        {"CanModify", canChange},
        {"Source", "5"},
        {"CID", order.customerId},
        {"ORDCOND", order.duration},
    };
    for (const auto& [name, value] : kAttributes)
        row.SetAttribute(name, value);
}

void CTradingDesk::Order(const Request& request, CXmlNode result)
{
    BookOrder order;
    if (const Refusal refusal = Place(request.accounts[0], GetValues(request.form), order)) Refuse(result, refusal);
    else WriteOrder(*book_.FindOrder(order.id), result.AppendChild("Data").AppendChild("Row"));
}

void CTradingDesk::Change(const Request& request, CXmlNode result)
{
    const Row values = GetValues(request.form);
    const CString id = At(values, 4);
    if (const Refusal refusal = Change(request.accounts[0], id, values)) Refuse(result, refusal);
    else WriteOrder(*book_.FindOrder(id), result.AppendChild("Data").AppendChild("Row"));
}

// What follows the account is as in a single order.
void CTradingDesk::OrderRow(const Request& request, const Row& row, CXmlNode answer)
{
    BookOrder order;
    const Refusal refusal =
        IsOwn(request, At(row, 0)) ? Place(row[0], {row.begin() + 1, row.end()}, order) : kUnknownAccount;
    if (refusal) RefuseRow(answer, refusal);
    else WriteOrder(*book_.FindOrder(order.id), answer);
}

template <std::size_t idPlace>
void CTradingDesk::CancelRow(const Request& request, const Row& row, CXmlNode answer)
{
    const Refusal refusal = IsOwn(request, At(row, 0)) ? Cancel(row[0], At(row, idPlace)) : kUnknownAccount;
    if (refusal) RefuseRow(answer, refusal);
    else WriteOrder(*book_.FindOrder(At(row, idPlace)), answer);
}

void CTradingDesk::ManyOrders(const Request& request, CXmlNode result)
{
    CXmlNode data = result.AppendChild("Data");
    const Row rows = GetValues(request.form);
    for (std::size_t i = 1; i < rows.size(); ++i)
        OrderRow(request, Split(rows[i], "|"), data.AppendChild("Row"));
}

void CTradingDesk::ManyCancels(const Request& request, CXmlNode result)
{
    CXmlNode data = result.AppendChild("Data");
    const Row rows = GetValues(request.form);
    for (std::size_t i = 1; i < rows.size(); ++i)
        CancelRow<4>(request, Split(rows[i], "|"), data.AppendChild("Row"));
}

// Answers are known by their places alone, so every set and every row gets one.
void CTradingDesk::AnswerSets(const Request& request, RowHandler handler, CXmlNode result)
{
    constexpr const char* kStocks = "S";
    const auto addBlock = [&](const CString& id, const CString& market) {
        CXmlNode block = result.AppendChild("Data");
        block.SetAttribute("id", id);
        block.SetAttribute("mk", market);
        return block;
    };
    if (!request.orderSets) { // the form itself is the one row
        const Row row = GetValues(request.form);
        (this->*handler)(request, row, addBlock(At(row, 0), kStocks).AppendChild("Row"));
        return;
    }
    for (const CXmlNode& set : request.orderSets.GetChildren("Data")) {
        const CString market = set.GetAttribute("mk");
        CXmlNode block = addBlock(set.GetAttribute("id"), market);
        for (const CXmlNode& row : set.GetChildren("Row")) {
            if (market == kStocks) (this->*handler)(request, GetValues(row), block.AppendChild("Row"));
            else RefuseRow(block.AppendChild("Row"), kOtherMarket);
        }
    }
}

void CTradingDesk::OrdersAcrossMarkets(const Request& request, CXmlNode result)
{
    AnswerSets(request, &CTradingDesk::OrderRow, result);
}

void CTradingDesk::CancelsAcrossMarkets(const Request& request, CXmlNode result)
{
    AnswerSets(request, &CTradingDesk::CancelRow<5>, result);
}

void CTradingDesk::ListOrders(const Request& request, CXmlNode result)
{
    CXmlNode data = result.AppendChild("Data");
    for (const BookOrder& order : book_.GetOrders()) {
        if (!IsOwn(request, order.account)) continue;
        CXmlNode row = data.AppendChild("Row");
        WriteOrder(order, row);
        if (order.fills.empty()) continue;
        CXmlNode details = row.AppendChild("Detail");
        for (const BookFill& fill : order.fills) {
            CXmlNode detail = details.AppendChild("Subrow");
            detail.SetAttribute("Action", "4");
            detail.SetAttribute("CreateTime", ToStamp(fill.time));
            detail.SetAttribute("Price", ToPrice(fill.price));
            detail.SetAttribute("Qmatched", fill.quantity);
            detail.SetAttribute("MatchTime", ToClock(fill.time));
            detail.SetAttribute("OMID", fill.id);
            detail.SetAttribute("OID", order.id);
        }
    }
}

void CTradingDesk::ListFills(const Request& request, CXmlNode result)
{
    CXmlNode data = result.AppendChild("Data");
    for (const BookOrder& order : book_.GetOrders()) {
        if (!IsOwn(request, order.account)) continue;
        StockPrices prices;
        prices_.GetPrices(order.stockId, prices);
        for (const BookFill& fill : order.fills) {
            CXmlNode row = data.AppendChild("Row");
            WriteOrder(order, row);
            row.SetAttribute("StockName", prices.name);
            row.SetAttribute("Price", ToPrice(fill.price));
            row.SetAttribute("Qmatched", fill.quantity);
            row.SetAttribute("MatchTime", ToClock(fill.time));
            row.SetAttribute("OMID", fill.id);
            row.SetAttribute("Fee", ToPrice(GetFee(GetAmount(fill))));
            row.SetAttribute("Tax", ToPrice(GetTax(order.side, GetAmount(fill))));
        }
    }
}

void CTradingDesk::ListHoldings(const Request& request, CXmlNode result)
{
    CXmlNode data = result.AppendChild("Data");
    for (const CString& id : request.accounts) {
        const BookAccount* const account = book_.FindAccount(id);
        if (!account) continue;
        for (const auto& [stockId, holding] : account->holdings) {
            StockPrices prices;
            prices_.GetPrices(stockId, prices);
            const int lots = holding.quantity / prices.lotSize;
            const std::int64_t worth = std::int64_t{prices.last} * holding.quantity;
            CXmlNode row = data.AppendChild("Row");
            row.SetAttribute("STOCK", stockId);
            row.SetAttribute("SNAME", prices.name);
            row.SetAttribute("QUNIT", prices.lotSize);
            row.SetAttribute("R_QTY0", lots);
            row.SetAttribute("NETQTY0", lots);
            row.SetAttribute("R_QTY9", holding.quantity % prices.lotSize);
            row.SetAttribute("NETQTY9", holding.quantity % prices.lotSize);
            row.SetAttribute("RLPRICE", ToPrice(prices.last));
            row.SetAttribute("AVG_PRICE0", ToPrice(holding.cost / holding.quantity));
            row.SetAttribute("ASSET", ToPrice(worth));
            row.SetAttribute("NETPL", ToPrice(worth - holding.cost));
            row.SetAttribute("MKTYPE", "1");
        }
    }
}

void CTradingDesk::ListMoney(const Request& request, CXmlNode result)
{
    CXmlNode data = result.AppendChild("Data");
    for (const CString& id : request.accounts) {
        const BookAccount* const account = book_.FindAccount(id);
        if (!account) continue;
        CXmlNode row = data.AppendChild("Row");
        row.SetAttribute("AID", id);
        row.SetAttribute("TDate", seen_.date);
        row.SetAttribute("CreateTime", Format("%08d %06d", seen_.date, seen_.Clock()));
        row.SetAttribute("Amount", ToPrice(account->money));
        row.SetAttribute("BankAccount", "007-" + id);
    }
}

void CTradingDesk::TradingDay(const Request&, CXmlNode result)
{
    CXmlNode row = result.AppendChild("Data").AppendChild("Row");
    row.SetAttribute("TT", "0");
    row.SetAttribute("TradeTime", "090000-133000");
    const int day = house::ToTradingDay(seen_.date);
    row.SetAttribute("TDate", seen_.date);
    row.SetAttribute("LastTDate", house::TradingDayDate(day - 1));
    row.SetAttribute("NextTDate", house::TradingDayDate(day + 1));
    row.SetAttribute("NextChangTime", Format("%08d 133000", seen_.date));
    row.SetAttribute("State", prices_.IsOpen() ? "1" : "0");
}
