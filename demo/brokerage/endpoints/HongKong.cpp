// What an account for Hong Kong stocks holds and has paid. It is kept in Hong Kong dollars.
#include "brokerage/endpoints/Holdings.h"

namespace brokerage
{
namespace
{
constexpr const char* kCurrency = "HKD";
// TellBalance converts with this rate and TellRate tells it, so the two answers agree.
constexpr Money kTaiwanDollars = 4'100; // for one of Hong Kong

// QtyInfo0 to 3 tell the day: purchases and sales ordered, purchases and sales filled.
void ListStocks(Question& question)
{
    // A stock that was only ordered today has a holding too, so it gets a row even while its held
    // quantity is 0.
    for (const auto& [code, holding] : GetHoldings(question)) {
        // Cash lots and odd lots come back as one sum here, so the quantities below are whole
        // totals: 2,000 in lots and 300 beside them are told as 2,300.
        const Movements moved = holding.Get(Credit::Cash);
        // Null when the account has no bought cash position in this stock, for instance when an
        // order has yet to fill. Cost and worth are then 0, and the row still tells the day's
        // orders.
        const Position* const position = question.account.FindPosition(code, Credit::Cash, Side::Buy);
        // Charges are part of the cost, so they lower the profit and raise the unit cost: 10,000
        // paid with 50 in charges and now worth 10,500 is a profit of 450.
        const Money cost = position ? position->GetCost() + position->GetCharges() : 0;
        const Money worth = position ? question.prices.GetLast(*position) * moved.held : 0;
        question.AddRow({{"Symbol", code},
                         {"StockID", code},
                         {"SymbolName", holding.instrument.name},
                         {"TT", 0},
                         {"Currency", kCurrency},
                         {"SettleCurrency", kCurrency},
                         {"CostQty", moved.GetYesterday()},
                         {"QtyInfo0", moved.buyOrders},
                         {"QtyInfo1", moved.sellOrders},
                         {"QtyInfo2", moved.bought},
                         {"QtyInfo3", moved.sold},
                         {"StopQty", 0},
                         {"Qty", moved.held},
                         {"CostAmount", ToText(cost)},
                         {"UnitCost", ToAverage(cost, moved.held)},
                         {"MarketPriceAmount", ToText(worth)},
                         {"LossProfit", ToText(worth - cost)},
                         {"Remnneration", ToPercent(worth - cost, cost)}});
    }
}

void ListTrades(Question& question)
{
    for (const Trade* trade : question.GetAskedTrades()) {
        // Fee is the sum of the two fields before it: a fee of 50 and a tax of 13 are told as 50,
        // 13 and 63. Net is taken ready-made from the trade and not worked out from Amount and Fee
        // here.
        question.AddRow({{"AID", question.account.id},
                         {"ExchangeID", "HK"},
                         {"TDate", trade->event.date},
                         {"AccDate", GetPayDate(trade->event.date)},
                         {"StockID", trade->leg->instrument.code},
                         {"StockName", trade->leg->instrument.name},
                         {"TT", 0},
                         {"BS", GetLetter(trade->leg->side)},
                         {"Qty", trade->event.quantity},
                         {"Price", ToText(trade->fill.price)},
                         {"Amount", ToText(trade->GetAmount())},
                         {"Fee1", ToText(trade->fill.fee)},
                         {"OtherFee", ToText(trade->fill.tax)},
                         {"Fee", ToText(trade->fill.fee + trade->fill.tax)},
                         {"Net", ToText(trade->net)},
                         {"Currency", kCurrency},
                         {"SettleCurrency", kCurrency},
                         {"Source", kSource}});
    }
}

void ListPayments(Question& question)
{
    // The sums are kept by trade date, and GetPayDate turns that into the day the money moves.
    // ListTrades tells the same day as AccDate, so the two lists can be matched.
    for (const auto& [date, net] : SumUnsettled(question))
        question.AddRow({{"TDate", GetPayDate(date)}, {"NetPay", ToText(net)}, {"Currency", kCurrency}});
}

void TellBalance(Question& question)
{
    const Funds funds = GetFunds(question.account, question.prices);
    Money payments = 0;
    // Only sums whose pay day is still to come count. The comparison is strict, so a sum due today
    // is left out of Payment, though ListPayments still lists it if it is among the unsettled
    // ones.
    for (const auto& [date, net] : SumUnsettled(question))
        payments += GetPayDate(date) > question.GetTime().date ? net : 0;
    // Balance and rate are both Money, so their plain product would carry the scale twice;
    // dividing by kDollar takes it out once.
    question.AddRow({{"AID", question.account.id},
                     {"Currency", kCurrency},
                     {"Balance", ToText(funds.money)},
                     {"BalanceTWD", ToText(funds.money / kDollar * kTaiwanDollars)},
                     {"BuyingPower", ToText(funds.GetFree())},
                     {"TradeBalance", ToText(funds.heldBack)},
                     {"Payment", ToText(payments)},
                     {"ConfirmDate", question.GetTime().date},
                     {"ConfirmTime", ToClock(question.GetTime())}});
}

void TellBanks(Question& question)
{
    // The same row for every account, except that the investor's bank account is made from the
    // account id.
    question.AddRow({{"BrokerBankID", "007"},
                     {"BrokerBankName", "示范银行"},
                     {"BrokerBankAcc", "007-H901-0000000"},
                     {"InvestBankID", "007"},
                     {"InvestBankName", "示范银行"},
                     {"InvestBankAcc", "007-" + question.account.id}});
}

// The house pays nothing out, so the first deposit is all that there is.
void ListTransfers(Question& question)
{
    // The opening day stands for the day of the deposit. If the question does not ask for that
    // day, the answer has no rows.
    if (!question.IsAsked(question.account.opened)) return;
    question.AddRow({{"rtn_code", 0},
                     {"msg", "已入帐"},
                     {"customer_id", question.account.id},
                     {"customer_name", question.office.customer.GetName()},
                     {"apply_date", question.account.opened},
                     {"currency", kCurrency},
                     {"amount", ToText(question.account.deposit)},
                     {"bank", "示范银行"},
                     {"action_type", "入金"}});
}

void TellRate(Question& question)
{
    // All three rate fields tell the one fixed rate, and the time is that of the question, not of
    // a change in the rate.
    question.AddRow({{"Currency", kCurrency},
                     {"CurrencyName", "港币"},
                     {"RATE", ToText(kTaiwanDollars)},
                     {"TEXRATE", ToText(kTaiwanDollars)},
                     {"CEXRATE", ToText(kTaiwanDollars)},
                     {"MDATE", question.GetTime().date},
                     {"MTIME", ToClock(question.GetTime())}});
}

// Each function takes only the question and adds its rows to it. ListTransfers answers two names,
// so a change to its row changes both answers.
constexpr Query kQueries[] = {
    {"eOTSPosition", Venue::HongKong, ListStocks},
    {"eHKTrans", Venue::HongKong, ListTrades},
    {"eHKPayMoney", Venue::HongKong, ListPayments},
    {"eHKBankBalance", Venue::HongKong, TellBalance},
    {"eHKBankID", Venue::HongKong, TellBanks},
    {"eHKIOCashQuery", Venue::HongKong, ListTransfers},
    {"eHKIOCashQueryHisDetail", Venue::HongKong, ListTransfers},
    {"eHKCurrencyRate", Venue::HongKong, TellRate},
};
} // namespace

Queries GetHongKongQueries() { return kQueries; }
} // namespace brokerage
