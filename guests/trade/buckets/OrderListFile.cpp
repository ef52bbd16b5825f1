/*
 * Turns order lists into XML or comma-separated lines and reads them back. Both readers build new
 * orders, turn away those that do not fit the given list and count them as lost. An XML order
 * brings the name of its account, which Adopt has to find among the accounts here; a line of a
 * table has none, so the caller supplies it. Table lines go through COrderEditor and TakeOffer, so
 * volume and price follow the same rules as entries in a list.
 */
#include "trade/buckets/OrderListFile.h"

#include "RvProxy/RvProxy.h"
#include "core/Table.h"
#include "kyReport/StockTradeRec.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeKeys.h"
#include "resources/texts/OrderLists.h"
#include "trade/buckets/OrderEditor.h"

namespace
{
constexpr const char* kLineEnd = "\r\n";

// SellFirst stands here twice: 7 and 8 are both read as SellFirst, but a search by credit finds 7
// first, so an order read with 8 is written with 7.
constexpr std::pair<Lm_OT, int> kCredits[] = {
    {Lm_OT::Cash, 0}, {Lm_OT::Margin, 5}, {Lm_OT::Short, 6}, {Lm_OT::SellFirst, 7}, {Lm_OT::SellFirst, 8}};
constexpr std::pair<Lm_COND, char> kConditions[] = {{Lm_COND::ROD, '0'}, {Lm_COND::IOC, '3'}, {Lm_COND::FOK, '4'}};

bool IsNumber(const CString& text)
{
    // Nine digits are at most 999999999, which always fits an int. Signs and empty texts are no
    // numbers.
    constexpr std::size_t kMostDigits = 9;
    return !text.empty() && text.size() <= kMostDigits && text.find_first_not_of("0123456789") == CString::npos;
}

// The account is found by the name that he sees. What became of the order was another one's.
bool Adopt(COrder& order, Lm_DEAL list)
{
    const AccountKind market = DealKindToMarketGroup(order.DealType);
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(market);
    const auto account = std::ranges::find(accounts, order.DealAccUI, &AccInfo::displayName);
    if (DealKindToViewMarket(order.DealType) != DealKindToViewMarket(list) || account == accounts.end() ||
        order.StateWord & orderstate::Strategy || !preparedorder::HasKnownProducts(order) ||
        preparedorder::HasEnded(order))
        return false;
    order.SetAccount(DealMgr()->GetActServiceTSID(), *account);
    order.ResetNewOrderResData();
    // The key belonged to the bucket the order was saved from. The tick is removed too, whereas
    // lines of a table arrive ticked.
    order.BucketKey.clear();
    order.CheckFlag = false;
    return true;
}

bool IsPrice(const CString& text)
{
    // An empty text passes here, unlike in IsNumber. A minus sign does not, so no negative price
    // can be read.
    return text.find_first_not_of("0123456789.") == CString::npos && std::ranges::count(text, '.') <= 1;
}

// Trade type, credit, side, code, price, volume, condition. Without a side that can be read he has still to choose one.
// Nothing else is guessed.
std::shared_ptr<COrder> ParseCsvLine(const CString& line, Lm_DEAL list, const AccInfo& account)
{
    enum { Type, Credit, Side, Code, Price, Volume, Condition, Count };
    std::vector<CString> fields = SplitCells(line);
    // Further cells after the seventh are ignored.
    if (fields.size() < Count) return nullptr;
    for (CString& field : fields)
        field = Trim(field);
    const auto order = std::make_shared<COrder>();
    if (!IsNumber(fields[Type]) || !IsNumber(fields[Credit]) || !IsNumber(fields[Volume]) || !IsPrice(fields[Price]) ||
        !order->SetSymbol(COrderUtil::FindSymbol(fields[Code], list)))
        return nullptr;
    const auto credit = std::ranges::find(kCredits, ToInt(fields[Credit]), &std::pair<Lm_OT, int>::second);
    // An empty condition counts as 0, which is ROD. The whole cell is compared, so 00 matches
    // nothing.
    const CString letter = fields[Condition].empty() ? "0" : fields[Condition];
    const auto condition = std::ranges::find(
        kConditions, letter, [](const std::pair<Lm_COND, char>& each) { return CString(1, each.second); });
    if (credit == std::end(kCredits) || condition == std::end(kConditions)) return nullptr;
    order->OT = credit->first;
    order->Cond = condition->first;
    // Only a stock list takes its trade type from the first cell. Elsewhere the type stays as
    // SetSymbol left it, and anything but cash is refused.
    if (list == Lm_DEAL::Stock) order->TT = static_cast<Lm_TT>(ToInt(fields[Type]));
    else if (order->OT != Lm_OT::Cash) return nullptr;
    if (GetDealType(order->TT) != list) return nullptr; // its volume would be counted in another unit
    const CString side = MakeUpper(fields[Side]);
    order->BS = side == "B" ? Lm_BS::Buy : side == "S" ? Lm_BS::Sell : Lm_BS::None;
    // Needs the trade type set above, because the unit depends on it: 3 with a unit of 1000
    // becomes a Vol of 3000.
    COrderEditor(*order).SetVolume(ToInt(fields[Volume]));
    order->Price = order->TT == Lm_TT::FixedPrice ? 0 : ToDouble(fields[Price]);
    // A price of 0 means that the market's is wanted. TakeOffer tries at once, and without a quote
    // the order goes on waiting.
    order->FromQuote = order->Price == 0;
    preparedorder::TakeOffer(*order);
    order->SetAccount(DealMgr()->GetActServiceTSID(), account);
    order->CheckFlag = true;
    return order;
}

// Spreadsheets take the zeros off a code that begins with them, but leave it alone with its exchange.
CString WriteCsvLine(const COrder& order)
{
    constexpr int kLeastDecimals = 2;
    const auto credit = std::ranges::find(kCredits, order.OT, &std::pair<Lm_OT, int>::first);
    const auto condition = std::ranges::find(kConditions, order.Cond, &std::pair<Lm_COND, char>::first);
    const CString code = RvGetTradeID(order.ProdID);
    const CString decimals = CStockTradeRec::GetFormat(std::max(order.PriceDP, kLeastDecimals));
    // A credit without a number leaves its cell empty, and ParseCsvLine refuses such a line; an
    // unlisted condition is written as 0 and comes back as ROD. An order without its own price
    // gets 0 and so is read back as one that waits for a quote.
    return Join({std::to_string(static_cast<int>(order.TT)),
                 credit != std::end(kCredits) ? std::to_string(credit->second) : "",
                 order.BS == Lm_BS::None ? "" : CString(1, static_cast<char>(order.BS)),
                 code.empty() || code.starts_with('0') ? order.ProdID : code,
                 HasOwnPrice(order.PT) ? Format(decimals, order.Price) : "0",
                 std::to_string(order.Vol / preparedorder::GetUnit(order)),
                 CString(1, condition != std::end(kConditions) ? condition->second : '0')},
                ",");
}
} // namespace

void SaveOrderList(CXmlNode parent, const OrderArray& orders)
{
    CXmlNode section = parent.AppendChild(tradekey::Orders);
    for (const auto& order : orders)
        order->Save(section.AppendChild(tradekey::Order));
}

OrderList LoadOrderList(const CXmlNode& parent, Lm_DEAL list)
{
    OrderList found;
    for (const CXmlNode& element : parent.SelectSingleNode(tradekey::Orders).GetChildren(tradekey::Order)) {
        const auto order = std::make_shared<COrder>();
        order->Load(element);
        if (Adopt(*order, list)) found.orders.push_back(order);
        else ++found.lost;
    }
    return found;
}

CString WriteOrderFile(const OrderArray& orders)
{
    const CXmlNode root = MakeXml(tradekey::OrdersFile);
    SaveOrderList(root, orders);
    return WriteXml(root, "big5");
}

std::optional<OrderList> ReadOrderFile(const CString& bytes, Lm_DEAL list)
{
    const CXmlNode root = ReadXml(bytes);
    // The root's name tells a foreign file, which gives no list at all, from an order file of
    // which nothing could be taken.
    return root.GetName() == tradekey::OrdersFile ? std::optional(LoadOrderList(root, list)) : std::nullopt;
}

CString WriteOrderTable(const OrderArray& orders)
{
    // Without orders the result is empty, not a header alone.
    if (orders.empty()) return {};
    std::vector<CString> lines{text::ListFileHeader};
    for (const auto& order : orders)
        lines.push_back(WriteCsvLine(*order));
    return CString(kTableMark) + Join(lines, kLineEnd);
}

OrderList ReadOrderTable(const CString& bytes, Lm_DEAL list, const AccInfo& account)
{
    constexpr std::size_t kShortest = 10;
    OrderList found;
    const std::vector<CString> lines = SplitLines(bytes);
    for (std::size_t place = 0; place < lines.size(); ++place) {
        // Lines this short are passed over as blank and do not count as lost.
        if (Trim(lines[place]).size() < kShortest) continue;
        // The first line is tried as an order too, so a table without a header loses nothing.
        if (auto order = ParseCsvLine(lines[place], list, account)) found.orders.push_back(std::move(order));
        else if (place > 0) ++found.lost; // the first is its header
    }
    return found;
}
