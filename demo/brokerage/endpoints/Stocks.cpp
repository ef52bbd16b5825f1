// What an account for Taiwan stocks holds, owes and has gained, and what it may borrow or subscribe to.
#include "brokerage/endpoints/Holdings.h"
#include "brokerage/endpoints/Orders.h"
#include "clock/Calendar.h"
#include "exchange/Hours.h"

namespace brokerage
{
namespace
{
// Counted for one stock and one kind of credit in one account: ListCreditTerms takes off the lots
// already held.
constexpr int kLendableLots = 500;
constexpr int kCreditDays = 120; // until a loan is due

// Only margin purchases have a loan. Were the percentage 60, a purchase for 100,000 would have one
// of 60,000, and the customer would pay the other 40,000 himself.
Money GetLoan(Credit credit, Money amount) { return credit == Credit::Margin ? amount * kLoanPercent / 100 : 0; }
Money GetGuarantee(Credit credit, Money amount)
{
    // The deposit for a short sale, reckoned from what the sale brought and not from the present
    // price; 0 for cash and margin.
    return credit == Credit::Short ? amount * kGuaranteePercent / 100 : 0;
}

// What covers the loans, and the loans: money for margin purchases, stock for short sales.
struct Cover {
    Money worth = 0;
    Money owed = 0;

    // On margin the stock at its present value covers the loan on its cost. In a short sale the
    // proceeds and the guarantee cover the stock that must be bought back at its present value.
    // With a loan of 60 percent, a margin cost of 100 and a value of 120 add 120 to worth and 60
    // to owed. Cash adds nothing to either.
    void Add(Credit credit, Money cost, Money value)
    {
        if (credit == Credit::Cash) return;
        worth += credit == Credit::Margin ? value : cost + GetGuarantee(credit, cost);
        owed += credit == Credit::Margin ? GetLoan(credit, cost) : value;
    }
    CString GetRatio() const { return ToPercent(worth, owed); }
};

// One lot goes through the same sums as the whole account in SumLoans, so the two ratios follow
// one rule. For cash both sides stay 0.
CString GetCoverRatio(Credit credit, Money cost, Money value)
{
    Cover cover;
    cover.Add(credit, cost, value);
    return cover.GetRatio();
}

// "S" for what was sold first.
CString GetPositionType(const Position& position)
{
    // A cash position on the selling side means stock that was sold before it was bought. Its
    // credit number would be that of a normal holding, hence the letter.
    const bool isMissing = position.credit == Credit::Cash && position.side == Side::Sell;
    return isMissing ? "S" : std::to_string(static_cast<int>(position.credit));
}

// --- Holdings

// By a further order of this side.
int CountClosable(const Account& account, const Instrument& stock, Credit credit, Side side)
{
    // Asks with a sample order that has just a credit type and one leg. The side is that of the
    // closing order: Sell for what was bought, Buy for what was sold short or sold first.
    return GetClosable(account, {.creditType = static_cast<int>(credit)}, {stock, side});
}

// A short sale counts as something held, and as sold.
void WriteQuantities(CXmlNode row, char suffix, const Movements& moved, int unit, int sign, int closable)
{
    // The suffix completes the attribute names, so '3' gives R_QTY3 and NETQTY3. A short holding
    // of 3,000 shares in lots of 1,000 with sign -1 gives NETQTY4 as -3 but SALEQTY4 as 3.
    const std::pair<const char*, int> quantities[] = {{"R_QTY", moved.GetYesterday() * sign},
                                                      {"I_ORDQTY", moved.buyOrders},
                                                      {"I_MATQTY", moved.bought},
                                                      {"O_ORDQTY", moved.sellOrders},
                                                      {"O_MATQTY", moved.sold},
                                                      {"NETQTY", moved.held * sign},
                                                      {"SALEQTY", moved.held}, // whatever is ordered
                                                      {"AORDQTY", closable}};
    // The division drops the rest: 2,500 shares in lots of 1,000 are written as 2.
    for (const auto& [name, quantity] : quantities)
        row.SetAttribute(name + CString(1, suffix), quantity / unit);
}

// The same in shares, as the report for several accounts has them.
void WriteGroup(CXmlNode row, int group, const Movements& moved, int sign)
{
    // The order differs from that of the attributes above: here both kinds of orders come before
    // both kinds of fills. The place in the array makes the number after Info, counted from 1.
    const int quantities[] = {moved.GetYesterday() * sign, moved.buyOrders, moved.sellOrders, moved.bought, moved.sold};
    for (int i = 0; i < std::ssize(quantities); ++i)
        row.SetAttribute(Format("Qty%dInfo%d", group, i + 1), quantities[i]);
}

void WriteAllQuantities(CXmlNode row, Holding holding, const Account& account)
{
    const int lot = holding.instrument.lotSize;
    const Movements cash = holding.Get(Credit::Cash);
    const auto closable = [&](Credit credit, Side side) {
        return CountClosable(account, holding.instrument, credit, side);
    };
    // In cash a stock can be held or sold first, so both closing sides are asked.
    const int own = closable(Credit::Cash, Side::Sell), missing = closable(Credit::Cash, Side::Buy);
    // Stock that was sold first is shown as a negative number: 2,000 missing shares are -2 lots.
    // Otherwise the lots that can be sold are written.
    WriteQuantities(row, '0', holding.lots[Credit::Cash], lot, 1, missing > 0 ? -missing : own);
    // The rest of the sellable shares that make no full lot: of 2,300 shares, 300 belong here and
    // the 2 lots to suffix 0. The Put below replaces two attributes that these calls have written,
    // so it has to come after them.
    WriteQuantities(row, '9', holding.oddLots, 1, 1, own % lot);
    // Odd lots that were bought may have made up a lot.
    Put(row, {{"R_QTY0", cash.GetYesterday() / lot}, {"R_QTY9", cash.GetYesterday() % lot}});
    // A margin purchase is closed by selling and a short sale by buying, which is why the sides
    // differ. The sign -1 makes the short holding negative.
    WriteQuantities(row, '3', holding.Get(Credit::Margin), lot, 1, closable(Credit::Margin, Side::Sell));
    WriteQuantities(row, '4', holding.Get(Credit::Short), lot, -1, closable(Credit::Short, Side::Buy));
    // Groups 0, 1 and 2 are cash, margin and short, in shares. The cash group joins regular and
    // odd lots, which the attributes above keep apart.
    WriteGroup(row, 0, cash, 1);
    WriteGroup(row, 1, holding.Get(Credit::Margin), 1);
    WriteGroup(row, 2, holding.Get(Credit::Short), -1);
}

void WriteWorth(Question& question, const Instrument& stock, CXmlNode row)
{
    const house::Quotation* const quotation = question.prices.Find(stock.code);
    // Without a quotation the price is 0, and the worth with it, while the cost is still the true
    // one.
    const Money last = quotation ? quotation->last : 0;
    Money worth = 0, cost = 0, gain = 0;
    // Of odd lots and a lot that was sold first, that one has the price.
    for (const auto& [key, position] : question.account.positions | std::views::reverse) {
        if (position.instrument.code != stock.code) continue;
        // Cash positions of both sides share suffix 0, so the one written last stays. That is why
        // the loop runs backwards through the positions.
        const int suffix = static_cast<int>(position.credit);
        // Charges make a purchase dearer and leave less of a sale: for an amount of 1,000 and
        // charges of 5 it is 1,005 when bought and 995 when sold.
        const Money paid = position.GetCost() + position.GetCharges() * SignOf(position.side);
        row.SetAttribute(Format("ORI_PRICE%d", suffix), WriteAveragePrice(position));
        row.SetAttribute(Format("AVG_PRICE%d", suffix), ToAverage(paid, position.GetQuantity()));
        worth += GetAmount(stock, last, position.GetQuantity());
        cost += paid;
        // The gain by price is taken before charges, which then lower it whichever side the
        // position has.
        gain += position.GetGain(last) - position.GetCharges();
    }
    Put(row,
        {{"RLPRICE", ToText(last)},
         {"RefPrice", ToText(last)},
         {"ASSET", ToText(worth)},
         {"ASSET_REAL", ToText(worth)},
         {"AMT", ToText(worth)},
         {"Cost", ToText(cost)},
         {"NETPL", ToText(gain)}});
}

// Since the day began whose prices the market shows, also after its end, or since it was bought on that day.
Money GetTodaysGain(const Question& question, const Position& position)
{
    // The date comes from the hours of the exchange, not from the desk, because it must match the
    // day whose reference price the quotation holds.
    const int today = house::Hours::Of(house::HoursKind::Taiwan).TradingDate(question.GetTime());
    const auto quotation = question.office.prices.GetQuotation(
        {question.account.venue, position.instrument.code, today}, question.GetTime());
    // Without a quotation for that day there is nothing to compare with, so the gain is 0.
    if (!quotation) return 0;
    Money gain = 0;
    for (const Lot& lot : position.lots) {
        // A lot from an earlier day starts at the day's reference price, one of today at its own.
        // With a reference of 100 and a last price of 103, 1,000 shares bought earlier gain 3,000;
        // bought today at 102 they gain 1,000. For a position on the selling side the sign turns.
        // Charges are not part of this figure.
        const Money start = lot.date < today ? quotation->reference : lot.price;
        gain += (quotation->last - start) * lot.quantity * SignOf(position.side);
    }
    return gain;
}

// One row for each position; a value that is given names the stock.
template <int filter>
void ListPositions(Question& question)
{
    // The template argument is the place of the stock code, which the two endpoints using this
    // have at 0 and at 1. An empty value lists every position.
    const CString wanted = At(question.values, filter);
    for (const auto& [key, position] : question.account.positions) {
        const Instrument& stock = position.instrument;
        if (!wanted.empty() && CompareNoCase(wanted, stock.code) != 0) continue;
        const Money last = question.prices.GetLast(position);
        // The same gain after charges goes into three attributes below, once as a percentage of
        // the cost.
        const Money gain = position.GetGain(last) - position.GetCharges();
        question.AddRow({{"STOCK", stock.code},
                         {"SNAME", stock.name},
                         {"OTYPE", GetPositionType(position)},
                         {"QUNIT", stock.lotSize},
                         {"QTY", position.GetQuantity()},
                         {"RQTY", position.GetQuantity()},
                         {"AORDQTY", CountClosable(question.account, stock, position.credit, Opposite(position.side))},
                         {"ORI_PRICE", WriteAveragePrice(position)},
                         {"RLPRICE", ToText(last)},
                         {"COST", ToText(position.GetCost())},
                         {"NETPL_TWD", ToText(gain)},
                         {"SF_PNL", ToText(gain)},
                         {"SF_PNLRate", ToPercent(gain, position.GetCost())},
                         {"SF_PNLByTradeDate", ToText(GetTodaysGain(question, position))}});
    }
}

// Writes one lot with its amounts and returns the row, so that ListLoans can add to it and replace
// some of it.
CXmlNode AddLot(Question& question, const Position& position, const Lot& lot)
{
    const Money last = question.prices.GetLast(position);
    // Cost is at the lot's own price, value at the last one. With a cost of 50,000, a value of
    // 52,000 and charges of 100, Benefit is 1,900 for a purchase and -2,100 for a sale.
    const Money cost = GetAmount(position.instrument, lot.price, lot.quantity);
    const Money value = GetAmount(position.instrument, last, lot.quantity);
    // The side decides whether the cost is written as Bcost or SCost, so a row has one of the two.
    // Loan and own money are filled on margin, proceeds and guarantee in a short sale; for cash
    // all four are 0.
    return question.AddRow(
        {{"TDate", lot.date},
         {"StockID", position.instrument.code},
         {"StockName", position.instrument.name},
         {"OrderNo", lot.order->GetOrderNo()},
         {"TT", static_cast<int>(lot.order->session)},
         {"OT", GetPositionType(position)},
         {"BS", GetLetter(position.side)},
         {"Qty", lot.quantity},
         {"avgCost", ToText(lot.price)},
         {"Price", ToText(last)},
         {"Amt", ToText(value)},
         {"Fee", ToText(lot.fee)},
         {"Tax", ToText(lot.tax)},
         {position.side == Side::Buy ? "Bcost" : "SCost", ToText(cost)},
         {"Benefit", ToText((value - cost) * SignOf(position.side) - lot.GetCharges())},
         {"Cramt", ToText(GetLoan(position.credit, cost))},
         {"CRSelfAmt", ToText(position.credit == Credit::Margin ? cost - GetLoan(position.credit, cost) : 0)},
         {"Dnamt", ToText(position.credit == Credit::Short ? cost : 0)},
         {"Gtamt", ToText(GetGuarantee(position.credit, cost))},
         {"Mrate", GetCoverRatio(position.credit, cost, value)}});
}

void ListLots(Question& question)
{
    for (const auto& [key, position] : question.account.positions) {
        for (const Lot& lot : position.lots)
            AddLot(question, position, lot);
    }
}

// Here the price is that of the trade.
void ListLoans(Question& question)
{
    for (const auto& [key, position] : question.account.positions) {
        for (const Lot& lot : position.lots) {
            // Cash lots owe nothing and are left out.
            if (position.credit == Credit::Cash) continue;
            const Money cost = lot.price * lot.quantity;
            const CXmlNode row = AddLot(question, position, lot);
            // On margin the loan is owed; for a short sale the amount it was sold for stands here.
            // Rent and UnRent are equal, as are the lot's quantity and UnQty, because a lot that
            // is still listed counts as wholly open.
            const CString owed = ToText(position.credit == Credit::Margin ? GetLoan(position.credit, cost) : cost);
            // The list is built before Put writes anything, so refPrice still gets the last price
            // that AddLot stored under Price, although Price is replaced by that of the trade in
            // the same call.
            Put(row,
                {{"Type", static_cast<int>(position.credit)},
                 {"refPrice", row.GetAttribute("Price")},
                 {"Price", ToText(lot.price)},
                 {"UnQty", lot.quantity},
                 {"Rent", owed},
                 {"UnRent", owed},
                 {"DepositValue", row.GetAttribute("Gtamt")},
                 {"Retio", row.GetAttribute("Mrate")},
                 {"SeqNo", GetFillID(lot.fill)},
                 {"PayDate", GetPayDate(lot.date)},
                 {"ExpireDate", AddTradingDays(lot.date, kCreditDays)}});
        }
    }
}

// The account's cover ratio, its loans, the worth of its short sales, their guarantees, and all that covers.
void SumLoans(Question& question)
{
    Cover cover;
    Money loans = 0, guarantees = 0;
    for (const auto& [key, position] : question.account.positions) {
        // Cash positions may stay in this loop, since Add, GetLoan and GetGuarantee each leave
        // them out of the sums.
        cover.Add(position.credit, position.GetCost(), question.prices.GetLast(position) * position.GetQuantity());
        loans += GetLoan(position.credit, position.GetCost());
        guarantees += GetGuarantee(position.credit, position.GetCost());
    }
    // What is owed holds the loans and the present value of the short sales together, so taking
    // the loans off leaves the latter: 160 owed with loans of 60 gives 100 in Info2. This holds as
    // long as Add and the loop above reckon the loan from the same cost.
    question.AddRow({{"Info0", cover.GetRatio()},
                     {"Info1", ToText(loans)},
                     {"Info2", ToText(cover.owed - loans)},
                     {"Info3", ToText(guarantees)},
                     {"Info4", ToText(cover.worth)}});
}

// --- Money

Money GetClosedAmount(const Trade& trade)
{
    // The part of the trade that closed earlier lots, at the trade's own price. A trade can close
    // less than its whole quantity, so this may be below its full amount.
    return GetAmount(trade.leg->instrument, trade.fill.price, trade.CountClosed());
}

// F1 is the amount, F2 the fee, F3 the tax, F4 the loan, F5 the guarantee.
CXmlNode AddTrade(Question& question, const Trade& trade)
{
    const Order& order = *trade.order;
    // What the closed lots amounted to when they were opened. It stays 0 for a trade that only
    // opens a position.
    Money opened = 0;
    for (const Lot& lot : trade.closed)
        opened += GetAmount(trade.leg->instrument, lot.price, lot.quantity);
    // The sign is that of the closing side, so the difference is taken from opening to closing. A
    // sale with 50,000 opened and 52,000 closed gives (50,000 - 52,000) * -1, a gain of 2,000.
    // Buying back for 50,000 what was sold for 52,000 gives 2,000 as well. If nothing was closed
    // both amounts are 0.
    const Money gain = (opened - GetClosedAmount(trade)) * SignOf(trade.leg->side);
    // A trade that opens borrows on its own amount. One that closes settles the loan or guarantee
    // reckoned when the lots were opened, so their amount is used.
    const Money onCredit = trade.closed.empty() ? trade.GetAmount() : opened;
    // The net amount is split by its sign: of InAmt and OutAmt at most one is above 0, and neither
    // is negative. Benefit takes off just the charges that belong to the closed part.
    return question.AddRow({{"AID", order.account},
                            {"TDate", trade.event.date},
                            {"TTime", ToClock(trade.event.time)},
                            {"PayDate", GetPayDate(trade.event.date)},
                            {"StockID", trade.leg->instrument.code},
                            {"StockName", trade.leg->instrument.name},
                            {"OrderNo", order.GetOrderNo()},
                            {"CID", order.customerId},
                            {"Source", kSource},
                            {"TT", static_cast<int>(order.session)},
                            {"OT", order.GetCreditCode()},
                            {"BS", GetLetter(trade.leg->side)},
                            {"Qty", trade.event.quantity},
                            {"Price", ToText(trade.fill.price)},
                            {"F1", ToText(trade.GetAmount())},
                            {"F2", ToText(trade.fill.fee)},
                            {"F3", ToText(trade.fill.tax)},
                            {"F4", ToText(GetLoan(order.GetCredit(), onCredit))},
                            {"F5", ToText(GetGuarantee(order.GetCredit(), onCredit))},
                            {"Net", ToText(trade.net)},
                            {"InAmt", ToText(std::max<Money>(trade.net, 0))},
                            {"OutAmt", ToText(std::max<Money>(-trade.net, 0))},
                            {"Cost", ToText(opened)},
                            {"Benefit", ToText(gain - trade.GetClosedFee() - trade.GetClosedTax())}});
}

void ListTrades(Question& question)
{
    for (const Trade* trade : question.GetAskedTrades())
        AddTrade(question, *trade);
}

void ListTodaysTrades(Question& question)
{
    // Grows from row to row, so TotalNet is the sum up to and including its own row: net amounts
    // of 100 and -30 show 100 and then 70. The last row has the total of the day.
    Money total = 0;
    for (const Trade* trade : question.GetTodaysTrades())
        Put(AddTrade(question, *trade), {{"TotalNet", ToText(total += trade->net)}});
}

void ListGains(Question& question)
{
    for (const Trade* trade : question.GetAskedTrades()) {
        // Trades that only opened something have no gain yet and are skipped.
        if (trade->closed.empty()) continue;
        const CXmlNode row = AddTrade(question, *trade);
        // Cost is read back from the row that AddTrade has just written, which saves adding up the
        // closed lots again.
        const CString opened = row.GetAttribute("Cost"), closed = ToText(GetClosedAmount(*trade));
        const bool isSale = trade->leg->side == Side::Sell;
        // Replaces the quantity of the trade by what it closed, so that quantity, charges and
        // amounts speak of the same shares. In a sale the opening was the purchase; when buying
        // back it was the sale, so the two amounts change places.
        Put(row,
            {{"Qty", trade->CountClosed()},
             {"Fee", ToText(trade->GetClosedFee())},
             {"Tax", ToText(trade->GetClosedTax())},
             {"Bcost", isSale ? opened : closed},
             {"Scost", isSale ? closed : opened},
             {"Custname", question.office.customer.GetName()}});
    }
}

void ListPayments(Question& question)
{
    // Days without trades have their row as well, with 0 to pay, since SumUnsettled enters them.
    for (const auto& [date, net] : SumUnsettled(question))
        question.AddRow({{"TDate", date}, {"PayDate", GetPayDate(date)}, {"NetPay", ToText(net)}});
}

void TellBalance(Question& question)
{
    question.AddRow({{"AID", question.account.id},
                     {"TDate", question.GetTime().date},
                     {"CreateTime", ToStamp(question.GetTime())},
                     {"Amount", ToText(question.account.money)},
                     {"Note", "已计入未交割款项"},
                     {"BankAccount", "007-" + question.account.id}});
}

void TellQuota(Question& question)
{
    const Funds funds = GetFunds(question.account, question.prices);
    // Used joins the margin with what is held back, and Available is what GetFree leaves.
    question.AddRow({{"AID", question.account.id},
                     {"Balance", ToText(funds.money)},
                     {"Used", ToText(funds.margin + funds.heldBack)},
                     {"Available", ToText(funds.GetFree())}});
}

// --- What the market allows

// Of the stocks that are named, or else of those that are held. The older question has no word for what is left, so its
// answer tells that as the quota.
template <bool hasRest>
void ListCreditTerms(Question& question)
{
    std::vector<CString> codes = Split(At(question.values, 0), ",");
    // Falls back to the account's holdings when no code was given; an account that holds nothing
    // then gets an empty answer.
    if (codes.empty()) {
        for (const auto& [code, holding] : GetHoldings(question))
            codes.push_back(code);
    }
    for (const CString& code : codes) {
        // Trimmed, so blanks after the commas do no harm. A code without a quotation is passed
        // over and gets no row.
        const house::Quotation* const quotation = question.prices.Find(Trim(code));
        if (!quotation) continue;
        const Instrument& stock = quotation->instrument;
        // The stock must allow credit, must not be halted, and the customer must have credit
        // himself. Every flag and quota in the row follows from this one value, so margin and
        // short sale are open or closed together.
        const bool allows = AllowsCredit(stock) && !quotation->isHalted && question.office.customer.HasCredit();
        const auto lotsLeft = [&](Credit credit) {
            const Side side = credit == Credit::Short ? Side::Sell : Side::Buy;
            // Short holdings are on the selling side and margin holdings on the buying side. With
            // 3,000 shares held in lots of 1,000, 3 of the 500 lots are used and 497 are left.
            const int used = question.account.GetHeld(stock.code, credit, side) / stock.lotSize;
            // Holding more than the limit gives 0 and no negative number.
            return allows ? std::max(kLendableLots - used, 0) : 0;
        };
        // With hasRest the quota is the full 500 and Qcurrent tells what is left; without it both
        // are what is left. If credit is not allowed, lotsLeft already gives 0 in either case.
        const auto quota = [&](Credit credit) { return hasRest && allows ? kLendableLots : lotsLeft(credit); };
        // DayTrade and its like say yes when allowed, while CRStas, DBStas, Stop1 and Stop2 say
        // yes when barred. Marge1 and Marge2 are the percentages as parts of a dollar.
        question.AddRow({{"StockID", stock.code},
                         {"StockName", stock.name},
                         {"TDate", question.GetTime().date},
                         {"DayTrade", allows ? "Y" : "N"},
                         {"DateTrade", allows ? "Y" : "N"},
                         {"MarkShortSell", allows},
                         {"CRStas", !allows},
                         {"CRDisp", allows ? "可融资" : "停资"},
                         {"Stop1", allows ? "N" : "Y"},
                         {"Qty1", quota(Credit::Margin)},
                         {"Qcurrent1", lotsLeft(Credit::Margin)},
                         {"Marge1", ToText(allows ? kLoanPercent * kDollar / 100 : 0)},
                         {"DBStas", !allows},
                         {"DBDisp", allows ? "可融券" : "停券"},
                         {"Stop2", allows ? "N" : "Y"},
                         {"Qty2", quota(Credit::Short)},
                         {"Qcurrent2", lotsLeft(Credit::Short)},
                         {"Marge2", ToText(allows ? kGuaranteePercent * kDollar / 100 : 0)}});
    }
}

void ListWarnings(Question& question)
{
    constexpr std::pair<const char*, const char*> kWarned[] = {{"2323", "暂停交易"}, {"1216", "延长撮合"}};
    for (const auto& [code, reason] : kWarned) {
        // The list of warnings is fixed, and one whose stock has no quotation is left out.
        if (const house::Quotation* const stock = question.prices.Find(code))
            question.AddRow({{"StockID", code}, {"StockName", stock->instrument.name}, {"Reason", reason}});
    }
}

// Each company takes subscriptions for three days, draws the lots on the fifth, and begins anew. Nobody wins.
struct Issue {
    const char* code;
    int price;
    int lots;
    int start; // of its days among those of trading

    // The day's place in the present round, from 0 to 4: with a start of 2, trading day 13 is at
    // (13 - 2) % 5 = 1. The number of the day must not be below start, or the result would be
    // negative.
    int GetPlace(int today) const { return (house::ToTradingDay(today) - start) % kDays; }
    bool IsOpen(int today) const { return GetPlace(today) <= kLastDay; }
    // Counts from today to another place of the same round, forwards or back: at place 1 the draw
    // at 4 is three trading days ahead, and the first day is one behind.
    int GetDay(int today, int place) const { return AddTradingDays(today, place - GetPlace(today)); }
    // The date of the draw is the same on each day of a round and new in the next one. An
    // application therefore lasts for its round and need not be removed for the customer to apply
    // again.
    CString GetMark(int today) const { return Format("%s-%d", code, GetDay(today, kDrawDay)); }

    // Places 0 to 2 take subscriptions, 3 waits and 4 draws. GetPlace gives no number above 4, so
    // kDrawDay has to stay below kDays.
    static constexpr int kDays = 5, kLastDay = 2, kDrawDay = 4;
};
// The starts are staggered so that on every trading day at least one of the two is open: the
// second at 0, 1 and 2 of the five-day cycle, the first at 2, 3 and 4.
constexpr Issue kIssues[] = {{"7502", 38, 1200, 2}, {"7511", 65, 850, 0}};

CString DescribeIssue(const Issue& issue, int today, bool hasApplied)
{
    // The open days are dealt with first, so the later lines speak of a closed list: whoever did
    // not apply is too late, and whoever did waits until the day of the draw and has then not won.
    if (issue.IsOpen(today)) return hasApplied ? "已申购" : "可申购";
    if (!hasApplied) return "已截止";
    return issue.GetPlace(today) < Issue::kDrawDay ? "待抽签" : "未中签";
}

void ListIssues(Question& question)
{
    // The trading day, reckoned as in Subscribe. The two must agree, or a mark set there would not
    // be found here.
    const int today = GetTradingDate(Venue::Taiwan, question.GetTime());
    for (const Issue& issue : kIssues) {
        const house::Quotation* const stock = question.prices.Find(issue.code);
        if (!stock) continue;
        const bool hasApplied = question.account.marks.contains(issue.GetMark(today)), isOpen = issue.IsOpen(today);
        // OID repeats the code of the issue, which is what Subscribe looks for among the values
        // when an application is to be cancelled. An issue can be ordered or cancelled while it is
        // open, never both at once.
        question.AddRow({{"StockID", issue.code},
                         {"StockName", stock->instrument.name},
                         {"StockType", "初次上柜"},
                         {"TDate", today},
                         {"OID", hasApplied ? issue.code : ""},
                         {"Status", hasApplied},
                         {"Msg", DescribeIssue(issue, today, hasApplied)},
                         {"CanOrder", isOpen && !hasApplied ? "Y" : "N"},
                         {"CanCancel", isOpen && hasApplied ? "Y" : "N"},
                         {"Price", issue.price},
                         {"Qty1", issue.lots * stock->instrument.lotSize},
                         {"Qty2", stock->instrument.lotSize},
                         {"Date1", issue.GetDay(today, 0)},
                         {"Date2", issue.GetDay(today, Issue::kLastDay)},
                         {"Date3", issue.GetDay(today, Issue::kDrawDay)},
                         {"Broker", "示范证券"}});
    }
}

// Several names share an answer. Where their values or columns differ, the template argument tells
// the function which form it serves.
constexpr Query kQueries[] = {
    {"eRtPositionEX1000", Venue::Taiwan, ListHoldings},
    {"eStockPosition", Venue::Taiwan, ListPositions<0>},
    {"eUnrelidPrfitLoss", Venue::Taiwan, ListPositions<1>},
    {"eUnGains", Venue::Taiwan, ListLots},
    {"ePositionlist", Venue::Taiwan, ListLoans},
    {"eCredit", Venue::Taiwan, SumLoans},
    {"eTrans", Venue::Taiwan, ListTrades},
    {"eRtTrans", Venue::Taiwan, ListTodaysTrades},
    {"eGains", Venue::Taiwan, ListGains},
    {"ePayMoney", Venue::Taiwan, ListPayments},
    {"eBankBalance", Venue::Taiwan, TellBalance},
    {"eQuota", Venue::Taiwan, TellQuota},
    {"eRtQuota", Venue::Taiwan, ListCreditTerms<true>},
    {"eQuotaTradition", Venue::Taiwan, ListCreditTerms<false>},
    {"eCaveator", Venue::Taiwan, ListWarnings},
    {"eCaveatorGroup", Venue::Taiwan, ListWarnings},
    {"eListUnderwriting", Venue::Taiwan, ListIssues},
    {"eQueryUnderwriting", Venue::Taiwan, ListIssues},
};
} // namespace

void ListHoldings(Question& question)
{
    for (const auto& [code, holding] : GetHoldings(question)) {
        const Instrument& stock = holding.instrument;
        const bool isEmerging = stock.product == Product::EmergingStock;
        const bool mayDayTrade = AllowsCredit(stock) && question.office.customer.HasCredit();
        // Code and name are written under two names each, for readers of either kind of report.
        // For MKTYPE the emerging board is tested first, so such a stock gets 4 even if it also
        // counts as over the counter.
        const CXmlNode row =
            question.AddRow({{"AID", question.account.id},
                             {"STOCK", code},
                             {"StockID", code},
                             {"SNAME", stock.name},
                             {"StockName", stock.name},
                             {"QUNIT", stock.lotSize},
                             {"TT", static_cast<int>(isEmerging ? Session::Emerging : Session::Regular)},
                             {"MKTYPE",
                              isEmerging               ? 4
                              : stock.isOverTheCounter ? 2
                                                       : 1},
                             {"DTCHECK0", mayDayTrade ? "Y" : "N"},
                             {"CURRENCY", GetCurrency(Venue::Taiwan)}});
        // Fills in the quantities and then the prices and worth, on the row already added to the
        // reply.
        WriteAllQuantities(row, holding, question.account);
        WriteWorth(question, stock, row);
    }
}

Refusal Subscribe(Office& office, const Account& account, const Row& values, bool isWanted)
{
    // Any value of the request may hold the code, whatever its place. If several issues are named,
    // the first in kIssues is taken.
    const auto issue =
        std::ranges::find_if(kIssues, [&](const Issue& one) { return std::ranges::count(values, one.code) > 0; });
    if (account.venue != Venue::Taiwan) return kUnknownAccount;
    if (issue == std::end(kIssues)) return kUnknownProduct;
    const int today = GetTradingDate(Venue::Taiwan, office.desk.GetTime());
    const CString mark = issue->GetMark(today);
    // Asked before the mark, so after the last day an application can be neither made nor
    // withdrawn.
    if (!issue->IsOpen(today)) return kClosed;
    // One comparison covers both directions: applying with the mark already set is refused as done
    // twice, and cancelling without a mark as an unknown order.
    if (account.marks.contains(mark) == isWanted) return isWanted ? kTwice : kUnknownOrder;
    // Sets the mark when the issue is wanted and takes it away when not. The mark is all that is
    // kept of an application; no money is moved here.
    return office.book.SetMark(account, mark, isWanted) ? Refusal() : kBookFailed;
}

Queries GetStockQueries() { return kQueries; }
} // namespace brokerage
