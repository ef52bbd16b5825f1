/*
 * Parses fixed-width lines about orders and fills into report records, for stocks and for
 * contracts with one or two legs. GetMatchLine tells the kind of line and whether it is long
 * enough; the parse methods themselves do not check the length. Each of them begins with
 * ParseStart, directly or through the legs, because SetSide needs the event and SetSymbol the date
 * that it reads. A line with an unknown event code makes them return false.
 */
#include "trade/reports/match/MatchReportRec.h"

#include "LmProxy2/ContractTime.h"
#include "RvProxy/RvProxy.h"
#include "kyStock/StockKey.h"
#include "kyTrade/OrderUtil.h"
#include "kyUtil/ServerTime.h"
#include "resources/texts/Reports.h"
#include "resources/texts/TradeReports.h"

#include <cmath>

namespace
{
// Positions count from 0.
struct Field {
    std::size_t at;
    std::size_t width;
};

// The places of both kinds of line.
struct Form {
    Field event, account, orderNo, quantity, date, time, sequence;
};
constexpr Form kStock{{2, 2}, {4, 7}, {11, 5}, {33, 8}, {55, 8}, {63, 6}, {69, 8}};
constexpr Form kContract{{3, 2}, {5, 7}, {12, 5}, {63, 4}, {72, 8}, {80, 6}, {86, 8}};

constexpr Field kStockCode{19, 6}, kStockPrice{25, 8};
constexpr std::size_t kStockSession = 16, kStockCredit = 17, kStockSide = 18;
constexpr int kStockDecimals = 2;

struct LegForm {
    Field code;
    std::size_t side;
    Field price;
};
// The legs follow each other without a gap: the first price takes positions 32 to 41, and the
// second code starts at 42.
constexpr LegForm kLegs[] = {{{21, 10}, 31, {32, 10}}, {{42, 10}, 52, {53, 10}}};
constexpr std::size_t kWholeSide = 17, kPriceFlag = 18, kCondition = 19, kOffset = 20;
constexpr int kLegDecimals = 3;

// The first and last are where the sequence field ends: 69 + 8 = 77 for stocks and 86 + 8 = 94 for
// contracts. A new last field would have to raise them.
constexpr std::size_t kStockLength = 77, kEmergingLength = 128, kContractLength = 94;

CString Read(std::string_view line, Field field)
{
    // substr throws when the start lies beyond the end, so the start is capped; a field past the
    // end reads as empty.
    return Trim(CString(line.substr(std::min(field.at, line.size()), field.width)));
}
int ReadInt(std::string_view line, Field field) { return ToInt(Read(line, field)); }
// A position past the end reads like a blank column, so callers need one test for both.
char ReadChar(std::string_view line, std::size_t at) { return at < line.size() ? line[at] : ' '; }

// By the codes of the lines.
CMatchReportRec::Event ReadEvent(int code)
{
    // Two codes mean a new order. A code not listed gives None, on which ParseStart fails.
    switch (code) {
    case 1:
    case 2: return CMatchReportRec::Order;
    case 3: return CMatchReportRec::Change;
    case 4: return CMatchReportRec::Cancel;
    case 6: return CMatchReportRec::Reprice;
    case 88: return CMatchReportRec::Fill;
    default: return CMatchReportRec::None;
    }
}

CString GetCreditText(char credit)
{
    return credit == '0'   ? text::MatchCash
           : credit == '3' ? text::MatchMargin
           : credit == '4' ? text::MatchShort
                           : CString();
}

CString GetConditionText(std::string_view line)
{
    const char condition = ReadChar(line, kCondition), offset = ReadChar(line, kOffset);
    const CString word = condition == 'F'   ? text::Fok
                         : condition == 'I' ? text::Ioc
                         : condition == 'R' ? text::Rod
                                            : CString();
    // Without a known condition there is no bracket at all, even if the line has an offset.
    if (word.empty()) return {};
    const CString effect = offset == '0'   ? text::MatchNew
                           : offset == '1' ? text::MatchClose
                           : offset == '2' ? text::MatchDayTrade
                                           : CString();
    return "(" + effect + " " + word + ")";
}

// A price with implied decimals as the symbol has it.
int Rescale(int price, int decimals, const CStockAttr& symbol)
{
    // A price of 12345 with 2 implied decimals is multiplied by 10 for a symbol with 3 decimals
    // and becomes 123450.
    const double scale = std::pow(10.0, symbol.GetDecimalPt() - decimals);
    return COrderUtil::Double2Long(price * scale);
}
} // namespace

MatchLine GetMatchLine(std::string_view line)
{
    const int type = ReadInt(line, {0, 2});
    if (type == 11) return line.size() >= kContractLength ? MatchLine::Contract : MatchLine::TooShort;
    if (type != 10) return MatchLine::Other;
    const char session = ReadChar(line, kStockSession);
    // The session is checked before the length because the length needed depends on it: 128 for
    // '3', 77 for the others. A line that ends before the session column therefore counts as
    // Broken, not as TooShort.
    if (session < '0' || session > '3') return MatchLine::Broken;
    return line.size() >= (session == '3' ? kEmergingLength : kStockLength) ? MatchLine::Stock : MatchLine::TooShort;
}

bool HasSecondLeg(std::string_view line) { return ReadChar(line, kLegs[1].code.at) != ' '; }

bool CMatchReportRec::ParseStart(std::string_view source)
{
    // isContract must be right before this call, as it chooses the positions of all fields read
    // here.
    const Form& form = isContract ? kContract : kStock;
    date = ReadInt(source, form.date);
    time = ReadInt(source, form.time);
    moment = isContract ? ReadContractTime(date, time) : ReadServerTime(Format("%08d%06d", date, time));
    // The time is one number: 93005 gives 9, 30 and 5, shown as 09:30:05. For stocks a 0 leaves
    // the text unset, for contracts it is shown as 00:00:00.
    if (time != 0 || isContract) timeText = Format("%02d:%02d:%02d", time / 10000, time % 10000 / 100, time % 100);
    orderNo = Read(source, form.orderNo);
    // Reading it as a number and padding it gives accounts one form: "12345" becomes "0012345".
    account = Format("%07d", ReadInt(source, form.account));
    sequence = ReadInt(source, form.sequence);
    event = ReadEvent(ReadInt(source, form.event));
    return event != None;
}

void CMatchReportRec::SetSymbol(int exchange, std::string_view code)
{
    const CString id = RvGetZelkID(exchange, CString(code));
    // If no ID is found, the code from the line serves as the symbol, and the symbol in turn
    // stands in for a missing name.
    symbol = id.empty() ? CString(code) : id;
    const CStaticKey key(symbol);
    name = key.IsKnown() && !key.GetName().empty() ? key.GetName() : symbol;
    CStockKey quote; // of today, if somebody shows it
    // Limits apply to one trading day, so a quote of another day is not used and the report keeps
    // the limits it had.
    if (!quote.SetupCopy(symbol) || quote.GetTradingDate() != date) return;
    limitUp = std::max(quote.GetField(field::LimitUp), 0);
    limitDown = std::max(quote.GetField(field::LimitDown), 0);
}

void CMatchReportRec::SetSide(char letter)
{
    const bool isFill = event == Fill;
    // The same letter means done for a fill and intended for other events, so the event must have
    // been read. The value also picks the word below, whose order has to follow the enum of sides.
    side = letter == 'B' ? (isFill ? Bought : Buying) : letter == 'S' ? (isFill ? Sold : Selling) : NoSide;
    constexpr TextId kWords[] = {
        text::NoSide, text::MatchBought, text::MatchSold, text::MatchBuying, text::MatchSelling};
    sideText = kWords[side];
}

bool CMatchReportRec::ParseStock(std::string_view source)
{
    if (!ParseStart(source)) return false;
    SetSide(ReadChar(source, kStockSide));
    sideText += GetCreditText(ReadChar(source, kStockCredit));
    SetSymbol(0, Read(source, kStockCode));
    const CStaticKey key(symbol);
    price = Rescale(ReadInt(source, kStockPrice), kStockDecimals, key);
    // A price of 0 stands for an order at market. For an unknown symbol a nonzero price gets no
    // text here.
    if (price == 0) priceText = text::AtMarket;
    else if (key.IsKnown()) priceText = key.GetPriceString(price);
    quantity = ReadInt(source, kStock.quantity);
    // Sessions '2' and '3' count in shares, which the "@" in front of the quantity shows.
    const bool isInShares = ReadChar(source, kStockSession) >= '2';
    quantityText = (isInShares ? "@" : "") + COrderUtil::ConvertNumber(quantity);
    return true;
}

bool CMatchReportRec::ParseFutOptLeg(std::string_view source, int leg)
{
    // Both must be set before ParseStart, which reads a contract line by other positions than a
    // stock line.
    isContract = true;
    isSecondLeg = leg == 1;
    if (!ParseStart(source)) return false;
    const LegForm& form = kLegs[leg];
    SetSide(ReadChar(source, form.side));
    sideText += GetConditionText(source);
    SetSymbol(0, Read(source, form.code));
    // For anything but a fill the second leg gets no quantity and no price.
    if (isSecondLeg && event != Fill) return true;
    quantity = ReadInt(source, kContract.quantity);
    quantityText = COrderUtil::ConvertNumber(quantity);
    const int stored = ReadInt(source, form.price);
    const CStaticKey key(symbol);
    // Prices come in thousandths. For an unknown symbol the number stays unscaled and just the
    // text is converted: 12500 is formatted as 12.5.
    price = key.IsKnown() ? Rescale(stored, kLegDecimals, key) : stored;
    if (stored != 0)
        priceText = key.IsKnown() ? key.GetPriceString(price) : CTradeFormatUtil::FormatPrice(stored * 0.001);
    else if (ReadChar(source, kPriceFlag) != ' ') priceText = text::AtMarket;
    return true;
}

// Bought and sold legs make the difference of their prices, legs of one side their sum.
bool CMatchReportRec::ParseFutOptSpread(std::string_view source)
{
    CMatchReportRec legs[2];
    double prices[2] = {};
    CString names[2];
    for (const int leg : {0, 1}) {
        // Each leg is parsed as if it stood alone. If one fails, the spread fails before this
        // record has been changed.
        if (!legs[leg].ParseFutOptLeg(source, leg)) return false;
        const char letter = ReadChar(source, kLegs[leg].side);
        names[leg] = legs[leg].name + CString(letter == 'B' ? text::MatchBuys : text::MatchSells);
        prices[leg] = ReadInt(source, kLegs[leg].price) * 0.001;
    }
    *this = legs[0];
    // The first leg served as the base for date, account, event and quantity, but its symbol and
    // limits do not hold for the pair. Without a symbol and with limits of 0 the report is not
    // taken for one at its limit.
    symbol.clear();
    limitUp = limitDown = 0;
    name = names[0] + "/" + names[1];
    SetSide(ReadChar(source, kWholeSide));
    sideText += GetConditionText(source);
    // Other events keep the price text copied from the first leg.
    if (event != Fill) return true;
    const bool areOnOneSide = legs[0].side == legs[1].side;
    // Legs at 100 and 103 give 3 when one is bought and the other sold, and 203 when both are on
    // one side. The difference is the second minus the first, so it can be negative.
    priceText = CTradeFormatUtil::FormatPrice(areOnOneSide ? prices[0] + prices[1] : prices[1] - prices[0]);
    return true;
}

CString CMatchReportRec::BuildDuplicateKey() const
{
    // Fills are told apart by their sequence number, so two fills of equal size and price stay
    // two. Other events with the same quantity and price under one order give the same key.
    const CString start = Join({messageID, account, orderNo, symbol}, " ");
    return event == Fill ? Format("%s %d", start, sequence)
                         : Format("%s %d %d %d", start, static_cast<int>(event), quantity, price);
}

CString CMatchReportRec::GetEventText() const
{
    // Indexed by the event, so the words must keep the order of the enum.
    constexpr TextId kWords[] = {text::NoSide,
                                 text::MatchOrdered,
                                 text::MatchFilled,
                                 text::MatchCancelled,
                                 text::MatchChanged,
                                 text::MatchRepriced};
    return kWords[event];
}

bool CMatchReportRec::IsAtLimit(bool up) const
{
    const int limit = up ? limitUp : limitDown;
    // An unknown limit is 0, and so is the price of a market order; without the first test the two
    // would match.
    return price != 0 && price == limit;
}
