// What an account for futures and options holds and has closed, its equity and its margins. A combination that is
// filled becomes the positions of its legs.
#include "brokerage/endpoints/Holdings.h"

#include <set>

namespace brokerage
{
namespace
{
constexpr const char* kCurrency = "TWD";
constexpr const char* kBank = "007";
constexpr const char* kBankName = "示范银行";

// Begins a row with the fields that positions and closed trades share. Callers add their own to
// the returned node with Put.
CXmlNode AddContract(Question& question, const Instrument& contract, Side side)
{
    return question.AddRow({{"AID", question.account.id},
                            {"ProductType", GetProductType(contract)},
                            {"CommID", contract.code},
                            {"CommName", contract.name},
                            {"CommLongName", contract.name},
                            {"BS", GetLetter(side)},
                            {"Currency", kCurrency},
                            {"Source", kSource}});
}

// Works back from what is held now by undoing today's trades, so no record of yesterday's holdings
// is needed.
int CountYesterday(const Question& question, const CString& code, Side side)
{
    int held = question.account.GetHeld(code, Credit::Cash, side);
    for (const Trade* trade : question.GetTodaysTrades()) {
        if (trade->leg->instrument.code != code) continue;
        // A trade on this side opened its quantity less what it closed, which is taken away again;
        // one on the other side gives back what it closed. With 5 bought now, after buying 3 that
        // closed nothing and selling 2 that closed 2, yesterday had 5 - 3 + 2 = 4.
        held += trade->leg->side == side ? trade->CountClosed() - trade->event.quantity : trade->CountClosed();
    }
    return held;
}

// One row for each contract, even if it is held on both sides. The fields that end in B and S keep
// the sides apart, while side, quantity and gain of the row speak for both together.
void SumOpenInterest(Question& question)
{
    for (const auto& [code, holding] : GetHoldings(question)) {
        const Movements moved = holding.Get(Credit::Cash);
        // Either may be null: a contract with orders or trades today need not be held any more.
        const Position* const bought = question.account.FindPosition(code, Credit::Cash, Side::Buy);
        const Position* const sold = question.account.FindPosition(code, Credit::Cash, Side::Sell);
        const house::Quotation* const quotation = question.prices.Find(code);
        // Without a quotation the price is written as 0 rather than the row being left out.
        const CString last = ToText(quotation ? quotation->last : 0);
        const auto getAverage = [](const Position* position) { return position ? WriteAveragePrice(*position) : "0"; };
        // Each side is valued by itself and the two gains are added, so a loss on one offsets a
        // gain on the other.
        Money gain = 0;
        for (const Position* const position : {bought, sold})
            if (position) gain += position->GetGain(question.prices.GetLast(*position));
        // The sign of moved.held gives the side and its size the quantity: -2 is written as "S"
        // and 2, while 0 counts as "B".
        Put(AddContract(question, holding.instrument, moved.held < 0 ? Side::Sell : Side::Buy),
            {{"QtyPreB", CountYesterday(question, code, Side::Buy)},
             {"QtyPreS", CountYesterday(question, code, Side::Sell)},
             {"QtyOrderB", moved.buyOrders},
             {"QtyOrderS", moved.sellOrders},
             {"QtyMatchB", moved.bought},
             {"QtyMatchS", moved.sold},
             {"Qty", std::abs(moved.held)},
             {"QtyB", bought ? bought->GetQuantity() : 0},
             {"QtyS", sold ? sold->GetQuantity() : 0},
             {"AvgCost", bought && sold ? "0" : getAverage(bought ? bought : sold)}, // the two have none in common
             {"AvgCostB", getAverage(bought)},
             {"AvgCostS", getAverage(sold)},
             {"Gain", ToText(gain)},
             {"CurPrice", last},
             {"MPrice1", last}});
    }
}

// Under the names of the clearing system. Its reader needs them all.
void ListClearingPositions(Question& question)
{
    int item = 0;
    for (const auto& [key, position] : question.account.positions) {
        const Instrument& contract = position.instrument;
        const bool isOption = contract.product == Product::Option;
        const Money last = question.prices.GetLast(position);
        // Order number and date are those of the first lot, while quantity, price and gain cover
        // all lots. A position must therefore have at least one.
        const Lot& first = position.lots.front();
        // Some values go out twice under different names, such as price, quantity and contract
        // name, so a change to one has to be made to its twin. The expiry loses its day: 20261216
        // becomes 202612.
        question.AddRow({{"ITEM_V", ++item},
                         {"TR003030", Left(question.account.id, 4)},
                         {"TR003040", Right(question.account.id, 7)},
                         {"TR003050", first.order->GetOrderNo()},
                         {"TR003080", first.date},
                         {"TR003090", contract.family},
                         {"TR003100", contract.expiry / 100},
                         {"TR003110", ToText(contract.strike)},
                         {"TR003120", GetLetter(position.side)},
                         {"TR003130", WriteAveragePrice(position)},
                         {"TR003170",
                          !isOption         ? "N"
                          : contract.isCall ? "C"
                                            : "P"},
                         {"TR003390", position.GetQuantity()},
                         {"TR003480", kCurrency},
                         {"TR003610", contract.multiplier},
                         {"BUYS_V", position.side == Side::Buy ? "买进" : "卖出"},
                         {"CM001050", contract.name},
                         {"CM001290", isOption ? "O" : "F"},
                         {"COMMNO1", contract.code},
                         {"CommName", contract.name},
                         {"PRICE", WriteAveragePrice(position)},
                         {"MPRICE", ToText(last)},
                         {"A", ToText(position.GetGain(last))},
                         {"B", position.GetQuantity()},
                         {"C", 0},
                         {"D", 0}});
    }
}

// A row for each asked trade that closed something, with one detail for each lot that it closed.
// Quantity, fee and tax cover the closed part alone, since one trade may close a position and open
// another with the rest.
void ListClosed(Question& question)
{
    for (const Trade* trade : question.GetAskedTrades()) {
        if (trade->closed.empty()) continue;
        // The node is kept because the details below hang from it. OffsetGain is the gain on
        // price, Gain the one after charges.
        const CXmlNode row = Put(AddContract(question, trade->leg->instrument, trade->leg->side),
                                 {{"TDate", trade->event.date},
                                  {"MatchTime", ToStamp(trade->event.time)},
                                  {"OID", trade->order->GetID()},
                                  {"OrderNo", trade->order->GetOrderNo()},
                                  {"TransNo", GetFillID(trade->event.number)},
                                  {"Offset", static_cast<int>(Offset::Close)},
                                  {"OffsetType", trade->order->reason},
                                  {"Qty", trade->CountClosed()},
                                  {"AvgPrice", ToText(trade->fill.price)},
                                  {"Fee", ToText(trade->GetClosedFee())},
                                  {"Tax", ToText(trade->GetClosedTax())},
                                  {"OffsetGain", ToText(trade->gain)},
                                  {"Gain", ToText(trade->GetNetGain())}});
        for (const Lot& lot : trade->closed) {
            // The lot was opened on the other side, so its letter is the opposite of the trade's.
            // Its fee and tax are its own, not those of the closing trade.
            AddDetail(row,
                      {{"OrgTDate", lot.date},
                       {"OrgTransNo", GetFillID(lot.fill)},
                       {"OrgOrderNo", lot.order->GetOrderNo()},
                       {"OrgBS", GetLetter(Opposite(trade->leg->side))},
                       {"OrgQty", lot.quantity},
                       {"OrgPrice", ToText(lot.price)},
                       {"OrgFee", ToText(lot.fee)},
                       {"OrgTax", ToText(lot.tax)},
                       {"OrgCurrency", kCurrency},
                       {"OrgSource", kSource}});
        }
    }
}

// F1 and F2 name the contract; then side, quantity, price, fee, tax, and what the account got.
void ListTrades(Question& question)
{
    // Opening and closing trades alike are listed, with the charges of the whole fill and not just
    // of a closed part.
    for (const Trade* trade : question.GetAskedTrades()) {
        question.AddRow({{"TDate", trade->event.date},
                         {"OrderNo", trade->order->GetOrderNo()},
                         {"Currency", kCurrency},
                         {"F1", trade->leg->instrument.code},
                         {"F2", trade->leg->instrument.name},
                         {"F3", GetLetter(trade->leg->side)},
                         {"F4", trade->event.quantity},
                         {"F5", ToText(trade->fill.price)},
                         {"F6", ToText(trade->fill.fee)},
                         {"F7", ToText(trade->fill.tax)},
                         {"F8", ToText(trade->net)}});
    }
}

// --- Money

using Figures = std::vector<std::pair<CString, CString>>;

// As people read it: "-1,234,567".
CString ToReadable(Money amount) { return GroupDigits(ToText(amount)); }

// Figures is a list of pairs and not a map, so the rows appear in the order in which the caller
// wrote them.
CString WriteTable(const CString& title, const Figures& figures)
{
    CString html = "<h3>" + title + "</h3><table cellpadding=\"3\">";
    for (const auto& [name, value] : figures)
        html += "<tr><td>" + name + "</td><td align=\"right\">" + value + "</td></tr>";
    return html + "</table>";
}

// What is not paid out: gains that are not yet realised.
Money GetWithdrawable(const Funds& funds)
{
    // Free money of 100,000 with a floating gain of 30,000 leaves 70,000. A floating loss adds
    // nothing back, and the result does not fall below 0.
    return std::max<Money>(funds.GetFree() - std::max<Money>(funds.floating, 0), 0);
}

// Explains how today's trades led from the earlier balance to the present one. The sums come from
// the trades and the rest from GetFunds, so the balance before them is found by subtraction.
void ShowEquity(Question& question)
{
    const Funds funds = GetFunds(question.account, question.prices);
    Money net = 0, gains = 0, fees = 0, taxes = 0;
    for (const Trade* trade : question.GetTodaysTrades()) {
        net += trade->net;
        // Only futures count here. What an option brings or costs is its premium, which shows up
        // in the premium line below; adding its gain too would count it twice.
        gains += trade->leg->instrument.product == Product::Future ? trade->gain : 0;
        fees += trade->fill.fee;
        taxes += trade->fill.tax;
    }
    // Net is gains and premiums less fees and taxes, so the premiums are what remains once the
    // others are undone: a net of 4,900 with gains of 5,000, fees of 60 and taxes of 40 leaves
    // 4,900 - 5,000 + 60 + 40 = 0.
    question.data.SetText(WriteTable(question.account.id + " 权益数",
                                     {{"前日余额", ToReadable(funds.money - net)},
                                      {"权利金收支", ToReadable(net - gains + fees + taxes)},
                                      {"期货平仓损益", ToReadable(gains)},
                                      {"手续费", ToReadable(fees)},
                                      {"期交税", ToReadable(taxes)},
                                      {"本日余额", ToReadable(funds.money)},
                                      {"期货浮动损益", ToReadable(funds.floating)},
                                      {"权益数", ToReadable(funds.GetEquity())},
                                      {"选择权市值", ToReadable(funds.optionValue)},
                                      {"权益总值", ToReadable(funds.GetEquity() + funds.optionValue)},
                                      {"原始保证金", ToReadable(funds.margin)},
                                      {"维持保证金", ToReadable(ToMaintenanceMargin(funds.margin))},
                                      {"委托保证金", ToReadable(funds.heldBack)},
                                      {"可动用保证金", ToReadable(funds.GetFree())}}));
}

// Answers three queries, for the amount and for the bank accounts, with the same single row.
void TellWithdrawable(Question& question)
{
    // The brackets in the account number matter: they join the dash to a string first, as two
    // plain character pointers cannot be added.
    question.AddRow({{"AID", question.account.id},
                     {"Amount", ToText(GetWithdrawable(GetFunds(question.account, question.prices)))},
                     {"Currency", kCurrency},
                     {"BankNo", kBank},
                     {"BankName", kBankName},
                     {"BankAccount", kBank + ("-" + question.account.id)}});
}

// The house pays nothing out, so the first deposit is all that there is.
void ListTransfers(Question& question)
{
    const Account& account = question.account;
    // The deposit is dated to the day the account was opened, so a question about other days gets
    // no rows. The hour is always written as 09:00:00.
    if (!question.IsAsked(account.opened)) return;
    question.AddRow({{"AID", account.id},
                     {"TDate", account.opened},
                     {"CreateTime", Format("%08d 090000", account.opened)},
                     {"WD", "入金"},
                     {"Amount", ToText(account.deposit)},
                     {"Currency", kCurrency},
                     {"BankNo", kBank},
                     {"BankName", kBankName},
                     {"BankAccount", kBank + ("-" + account.id)},
                     {"Status", "已入帐"},
                     {"CanModify", "N"}});
}

// Of each future, and of each family of options.
void ListMargins(Question& question)
{
    // Callers give the initial margin alone, and the maintenance margin is derived from it, so the
    // two stay in step.
    const auto add = [&question](const CString& code, const CString& name, Money margin) {
        question.AddRow({{"CommID", code},
                         {"CommName", name},
                         {"Deposit", ToText(margin)},
                         {"KeepDeposit", ToText(ToMaintenanceMargin(margin))}});
    };
    std::set<CString> families;
    for (const Instrument& contract : question.office.prices.ListContracts()) {
        if (contract.product == Product::Future) add(contract.code, contract.name, GetInitialMargin(contract));
        else if (families.insert(contract.family).second) add(contract.family, contract.family, kOptionRisk);
    }
}

// Of the family that one of the values names, or that of a contract.
void ShowPrivileges(Question& question)
{
    const std::vector<Instrument> contracts = question.office.prices.ListContracts();
    // The first contract in the list that fits wins. A value matches a family exactly, or the
    // beginning of a code if it has three characters or more; without that minimum an empty value
    // would fit every contract.
    const auto named = std::ranges::find_if(contracts, [&](const Instrument& one) {
        return std::ranges::any_of(question.values, [&](const CString& value) {
            return value == one.family || (value.size() >= 3 && one.code.starts_with(value));
        });
    });
    // The refusal goes to the parent of the data node, and nothing has been written to the data by
    // then.
    if (named == contracts.end()) return Refuse(question.data.GetParent(), kUnknownProduct);
    const Funds funds = GetFunds(question.account, question.prices);
    Figures figures{{"交易权限", "可买进、可卖出"}, {"可动用保证金", ToReadable(funds.GetFree())}};
    // An option gets the two general lines alone, since margin per contract is worked out here for
    // futures.
    if (named->product == Product::Future) {
        const Money margin = GetInitialMargin(*named);
        figures.emplace_back("每口原始保证金", ToReadable(margin));
        // Whole contracts: free money of 250,000 at a margin of 100,000 allows 2. If free money is
        // negative the answer is 0.
        figures.emplace_back("可新仓口数", std::to_string(std::max<Money>(funds.GetFree() / margin, 0)));
    }
    question.data.SetText(WriteTable(question.account.id + " " + named->family, figures));
}

// Ties the name of a query to its venue and the function that answers it. Several names share a
// function, so a change to one of those answers reaches all of its names.
constexpr Query kQueries[] = {
    {"efPosition", Venue::Futures, ListOpenInterest},
    {"efPositionSum", Venue::Futures, SumOpenInterest},
    {"efOptionsPositionQuery", Venue::Futures, ListClearingPositions},
    {"efClosedPosition", Venue::Futures, ListClosed},
    {"efTrans", Venue::Futures, ListTrades},
    {"efEquity", Venue::Futures, ShowEquity},
    {"efWithdrawAmount", Venue::Futures, TellWithdrawable},
    {"efWithdrawBankAccount", Venue::Futures, TellWithdrawable},
    {"efPayBankAccount", Venue::Futures, TellWithdrawable},
    {"efQueryWithdraw", Venue::Futures, ListTransfers},
    {"efQueryHisWithdraw", Venue::Futures, ListTransfers},
    {"efQueryMargin", Venue::Futures, ListMargins},
    {"efQueryPrivilege", Venue::Futures, ShowPrivileges},
};
} // namespace

// One row for each side of a contract, where SumOpenInterest has one for both. Orders and trades
// are counted by contract, so two rows of the same contract repeat them.
void ListOpenInterest(Question& question)
{
    const auto holdings = GetHoldings(question);
    // Not const, because the lookup below adds a margin of 0 for a contract that has none.
    std::map<CString, Money> margins = GetMargins(question.account, question.prices);
    for (const auto& [key, position] : question.account.positions) {
        const Instrument& contract = position.instrument;
        // GetHoldings must have an entry for each contract held; at() throws if one is absent.
        const Movements moved = holdings.at(contract.code).Get(Credit::Cash);
        const Money last = question.prices.GetLast(position);
        const int against = question.account.GetHeld(contract.code, Credit::Cash, Opposite(position.side));
        // Margin is shown on one side alone, or a sum over the rows would count it twice. A tie
        // goes to the bought side: with 3 against 3, 3 >= 3 holds for it and 3 >= 4 fails for the
        // sold one. With 5 sold against 3 bought, 5 >= 4 gives it to the sold side.
        const bool binds = position.GetQuantity() >= against + (position.side == Side::Sell ? 1 : 0);
        const CString margin = ToText(binds ? margins[contract.code] : 0); // the larger side has that of both
        Put(AddContract(question, contract, position.side),
            {{"TDate", position.lots.front().date},
             {"OrderNo", position.lots.front().order->GetOrderNo()},
             {"Symb", contract.code},
             {"Offset", static_cast<int>(Offset::New)},
             {"Qty", position.GetQuantity()},
             {"AvgPrice", WriteAveragePrice(position)},
             {"Cost", ToText(position.GetCost())},
             {"RefPrice", ToText(last)},
             {"CurPrice", ToText(last)},
             {"Gain", ToText(position.GetGain(last))},
             {"Deposit", margin},
             {"Deposit1", margin},
             {"BQty", moved.buyOrders},
             {"SQty", moved.sellOrders},
             {"BMQty", moved.bought},
             {"SMQty", moved.sold}});
    }
}

Queries GetFuturesQueries() { return kQueries; }
} // namespace brokerage
