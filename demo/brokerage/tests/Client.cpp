/*
 * Gives a test a brokerage with fixed prices and a customer who trades with it through the
 * plug-in. A call takes the account of the last login, turns a text row into plug-in parameters
 * and packs the outcome into an Answer, whose XML is then read by attribute. Prices come from a
 * constant table, which tests shift and supplement with prints under a mutex. The clock is set
 * first, then the brokerage opened, then the login made, on which accounts and signatures depend.
 */
#include "Client.h"

#include "LmProxy2/border/CAPlugin.h"

#include <cmath>

using namespace house;

namespace
{
constexpr int kExpiry = 20270120;

Instrument MakeWarrant(const char* code, bool isCall)
{
    return {.code = code,
            .name = "电权证",
            .product = Product::Warrant,
            .lotSize = 1000,
            .underlying = "TSE",
            .expiry = kExpiry,
            .strike = 23'000 * kDollar,
            .isCall = isCall,
            .ratio = 10'000};
}

Instrument MakePut(const char* code, int strike)
{
    return {code, "卖权", Product::Option, 1, 50, false, "TXO", "TSE", kExpiry, strike * kDollar, false};
}

struct Standing {
    Instrument instrument;
    LadderKind ladder;
    double bid, ask, step;
    int volume; // at each price
};
const Standing kStanding[] = {
    {{"2330", "晨曜电", Product::Stock, 1000}, LadderKind::TaiwanStock, 580, 581, 1, 3000},
    {{"7501", "初兴", Product::EmergingStock, 1000}, LadderKind::TaiwanStock, 30, 30.05, 0.05, 3000},
    {{"00005", "汇岭", Product::HongKongStock, 400}, LadderKind::HongKong, 60, 60.05, 0.05, 1200},
    {{"TXFN01", "台股期全01", Product::Future, 1, 200, false, "FITXN", "TSE", kExpiry},
     LadderKind::IndexFuture,
     23000,
     23001,
     1,
     3},
    {{"TXFN02", "台股期全02", Product::Future, 1, 200, false, "FITXN", "TSE", 20270217},
     LadderKind::IndexFuture,
     23050,
     23052,
     1,
     3},
    {{"C23000", "买23000", Product::Option, 1, 50, false, "TXO", "TSE", kExpiry, 23'000'000, true},
     LadderKind::Option,
     300,
     302,
     1,
     200},
    {{"C23200", "买23200", Product::Option, 1, 50, false, "TXO", "TSE", kExpiry, 23'200'000, true},
     LadderKind::Option,
     200,
     202,
     1,
     200},
    {MakePut("P19000", 19'000), LadderKind::Option, 4, 5, 1, 200},
    {MakePut("P19400", 19'400), LadderKind::Option, 8, 9, 1, 200},
    {MakePut("P19800", 19'800), LadderKind::Option, 20, 21, 1, 200},
    {MakePut("P19900", 19'900), LadderKind::Option, 24, 25, 1, 200},
    {MakeWarrant("030001", true), LadderKind::TaiwanWarrant, 0.8, 0.81, 0.01, 9000},
    {MakeWarrant("03001P", false), LadderKind::TaiwanWarrant, 0.02, 0.03, 0.01, 9000},
};

// Rounds instead of truncating: a price such as 30.05 has no exact double, and its product may
// fall just below the whole number.
Money ToMoney(double dollars) { return std::llround(dollars * kDollar); }

// Names are parted by spaces, and so are a row's values, in the order asked; rows are parted by
// commas. Names "a b" on two rows give "a1 b1,a2 b2".
CString ListAttributes(const CString& xml, const char* path, const CString& names)
{
    std::vector<CString> rows;
    for (const CXmlNode& row : ReadXml(xml).SelectNodes(path)) {
        std::vector<CString> values;
        for (const CString& name : Split(names, " "))
            values.push_back(row.GetAttribute(name));
        rows.push_back(Join(values, " "));
    }
    return Join(rows, ",");
}
} // namespace

std::optional<Quotation> StandingPrices::GetQuotation(const Pit& pit, Time now)
{
    const auto found = std::ranges::find(kStanding, pit.code, [](const Standing& one) { return one.instrument.code; });
    // The test for an unknown code must stay first, since it keeps found from being dereferenced
    // past the table. Warrants have no quotation in odd lots.
    if (found == std::end(kStanding) || (pit.isOddLots && found->instrument.product == Product::Warrant)) return {};
    const std::scoped_lock guard(gate_);
    const auto& [instrument, ladder, bid, ask, step, volume] = *found;
    // Looking up a code that was never moved adds a zero entry to moves_, so even this read
    // changes the map and needs the lock.
    const auto at = [&](double price) { return ToMoney(price) + moves_[pit.code]; };
    Quotation quotation{instrument, &Ladder::Of(ladder), ToMoney(bid), 0, 0, at(bid), 23'000 * kDollar};
    if (pit.code == "2330") std::tie(quotation.lowest, quotation.highest) = std::pair(ToMoney(522), ToMoney(638));
    // 9:00 is included and 13:30 is not. Outside these hours there is still a quotation, but
    // without bids and asks.
    if (now >= At(9, 0, pit.date) && now < At(13, 30, pit.date)) {
        // An unmoved 2330 gets bids at 580 and 579 and asks at 581 and 582, 3000 at each. Earlier
        // orders take nothing off these volumes.
        quotation.bids = {{at(bid), volume}, {at(bid - step), volume}};
        quotation.asks = {{at(ask), volume}, {at(ask + step), volume}};
    }
    return quotation;
}

std::vector<Print> StandingPrices::FindPrints(const Pit& pit, const PrintSearch& search)
{
    const std::scoped_lock guard(gate_);
    std::vector<Print> found;
    int wanted = search.volume;
    for (const auto& [code, print] : prints_) {
        const bool isInTime = print.time.date == pit.date && search.after < print.time && print.time <= search.until;
        if (wanted <= 0 || code != pit.code || !isInTime || print.price < search.lowest || print.price > search.highest)
            continue;
        found.push_back(print);
        // Prints are given whole, so a wanted volume of 5 is met by prints of 3 and 4, which make
        // 7. Prints of one code come in the order of the Trade calls, not by their time.
        wanted -= print.volume;
    }
    return found;
}

void StandingPrices::Trade(const CString& code, double price, int volume, Time time)
{
    const std::scoped_lock guard(gate_);
    prints_.emplace(code, Print{ToMoney(price), volume, time});
}

void StandingPrices::Move(const CString& code, double by)
{
    const std::scoped_lock guard(gate_);
    // Replaces an earlier move: 5 and then 3 leaves the prices 3 above the table, and 0 restores
    // them.
    moves_[code] = ToMoney(by);
}

CString Answer::List(const CString& fields) const { return ListAttributes(result, "//Record", fields); }
CString Answer::ListRows(const CString& attributes) const
{
    return ListAttributes(result, "//Info/Data/Row", attributes);
}

CustomerTest::CustomerTest()
{
    SetClock(At(10, 0), 0);
    GetTSObject(&plugin);
    plugin->SetEncoding("", true);
    plugin->SetMarketFlags(0xFF);
    Open();
    LogIn("second");
}

CustomerTest::~CustomerTest()
{
    // Members are destroyed only after this body, so without the reset the brokerage would still
    // be alive when the clock changes back.
    brokerage.reset();
    ResetClock();
}

void CustomerTest::Open()
{
    // Without this the new brokerage would be built on the same folder while the old one was still
    // alive.
    brokerage.reset();
    brokerage = std::make_unique<CBrokerage>("User/Brokerage", *market);
    plugin->Init("<TSInitData><HttpTimeout>60</HttpTimeout></TSInitData>"); // another test had its own
    ASSERT_TRUE(plugin->Init(brokerage->GetConfiguration()));
}

CXmlNode CustomerTest::LogIn(const CString& id, const CString& secret)
{
    // Both must be set before the request, because GetAccount puts them into the account that is
    // sent.
    user = id;
    password = secret;
    return login = ReadXml(AskByName(Stocks, "eLogin").result).SelectSingleNode("//Info/Data");
}

DUDAccountRecord CustomerTest::GetAccount(int group) const
{
    // Stocks and Issues share the account of kind 1; only Futures and HongKong have their own.
    const int kind = group == Futures ? 2 : group == HongKong ? 3 : 1;
    const CString id = login.SelectSingleNode(Format("Acc[@Kind=%d]", kind)).GetAttribute("ID", user);
    return {
        .blockId = id, .accountId = id, .userId = user, .password = password, .market = DUDAccountRecord::Market(kind)};
}

std::vector<DUDParamRow> CustomerTest::ToRows(const CString& rows)
{
    // Only a whole value is exchanged, in whatever column it stands: B becomes 1 while 2330 stays.
    // B and F may share a digit because their columns differ.
    const std::map<CString, CString> digits{{"B", "1"}, {"S", "2"}, {"R", "0"}, {"F", "1"}, {"I", "2"}};
    std::vector<DUDParamRow> all;
    for (const CString& row : Split(rows, ";")) {
        all.push_back(Split(row, ","));
        for (CString& value : all.back())
            value = digits.contains(value) ? digits.at(value) : value;
    }
    return all.empty() ? std::vector<DUDParamRow>(1) : all;
}

DUDSignature CustomerTest::Sign(int group, const CString& rows) const
{
    static std::mutex gate; // the certificate plug-in is for one thread
    const std::scoped_lock guard(gate);
    // The signed text keeps the rows as the test wrote them, so it says B where the row that Send
    // hands over says 1.
    DUDSignature signature{.signedText = GetAccount(group).accountId + "|" + rows};
    ICAPlugin* certificate = nullptr;
    GetCAPlugin(&certificate);
    certificate->SetEncoding("big5");
    certificate->Init("");
    const CString key = login.SelectSingleNode("CA").GetAttribute("Key");
    certificate->SignData(user, key, "2|1", signature.signedText, signature.signature);
    CAInfoData info{.command = CAInfoData::GetSerial};
    certificate->GetCertInfo(info);
    signature.serial = info.text1;
    certificate->Release();
    return signature;
}

Answer CustomerTest::Send(int group, int subCommand, const CString& rows, const DUDSignature& signature) const
{
    Answer answer;
    answer.isGood =
        DUDObject::Done ==
        plugin->Execute(
            group, subCommand, {GetAccount(group)}, signature, ToRows(rows), {}, answer.result, &answer.items);
    answer.error = answer.items.errorCode;
    return answer;
}

Answer CustomerTest::Ask(int group, int subCommand, const CString& rows) const
{
    return Send(group, subCommand, rows, {});
}

Answer CustomerTest::AskByName(int group, const CString& endpoint, const DUDParamRow& values) const
{
    Answer answer;
    answer.isGood =
        DUDObject::Done ==
        plugin->ExecuteMulti(6, 5, endpoint, {GetAccount(group)}, {values}, {}, answer.result, &answer.items);
    answer.error = answer.items.errorCode;
    return answer;
}

Answer CustomerTest::Buy(const CString& lots, const CString& price, const CString& customerId) const
{
    // Buy("1", "570", "first") sends ",0,0,B,2330,1,0,570,,first". A comma or semicolon in
    // customerId would split the row.
    return Send(Stocks, 1, ",0,0,B,2330," + lots + ",0," + price + (customerId.empty() ? "" : ",," + customerId));
}

CString CustomerTest::List(const TradeRecordList& records, int member)
{
    std::vector<CString> texts;
    for (const auto& record : records)
        texts.push_back(record->Get(member));
    return Join(texts, ",");
}
