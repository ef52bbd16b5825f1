/*
 * Plays a customer who sends requests through the trading plug-in to a brokerage with a made-up
 * market, and compares records, error codes and money with worked figures. The tests steer it
 * through shared state: the customer's data, the prices with their trades and opening, and the
 * clock, set before the request that is to see them. The sums rest on an account that starts with
 * 2,000,000 and a market that sells 2330 at 581 and buys it at 580, so a purchase at 570 stays
 * open unless a test adds a trade that reaches it.
 */
#include "Customer.h"

#include "LmProxy2/border/CAPlugin.h"
#include "authority/Authority.h"
#include "core/File.h"

#include <set>
#include <thread>

namespace
{
constexpr const char* kCertificates = "User/Certificates";

// The time of day is in milliseconds since midnight: 10:30 gives (10 * 60 + 30) * 60,000 =
// 37,800,000.
house::Time At(int hour, int minute, int date = 20261228) { return {date, (hour * 60 + minute) * 60'000}; }

class Brokerage : public CustomerTest
{
protected:
    // The order must come from an earlier answer, as its id is read from there. The price type
    // decides how the price is read: with "1" or "2" the tests pass "0" as the price and a daily
    // limit takes its place.
    Answer ChangePrice(const Answer& order, const CString& priceType, const CString& price) const
    {
        const CString id = Get(order, COrderRecord::OrderId);
        return Ask(2, 2, {"2", "", "0", "0", id, "", "2330", "1", "", "", "", "", "", priceType, price});
    }
    CString ListOrders(COrderRecord::Member member) const // as they came
    {
        return List(Ask(2, 3, {"", "", "", "", "1"}).items.records, member);
    }
    CString GetShares() const { return List(Ask(2, 6, {}).items.records, CStockPositionRecord::Cash); }
    // The quotes belong to the search, so the amount must be a whole value in the answer and not a
    // part of a longer number.
    bool HasMoney(const CString& amount) const { return Find(Ask(2, 41, {}).result, "'" + amount + "'") >= 0; }

    // What the brokerage says to the signature of an order, to that of a set of orders, and when it is only asked.
    CString Present(const DUDSignature& signature) const
    {
        CString result;
        DUDItemList items;
        plugin->Execute(
            2, 1, {customer}, signature, {{"", "1", "0", "1", "2330", "1", "0", "570"}}, {}, result, &items);
        const DUDParamRow row{"9A01-1", "", "1", "0", "1", "2330", "1", "0", "570"};
        const Answer set = AskForSets(1, {{.signature = signature, .rows = {row}, .accounts = {customer}}});
        plugin->Execute(1, 8, {customer}, signature, {}, {}, result, nullptr);
        return Join({items.errorCode, set.error, Find(result, "OK=\"1\"") >= 0 ? "signed" : "not signed"}, ",");
    }
};

// The limit of 585 is above the market, so the order fills at once at the better 581. 2,000,000
// less 1,162,000 and a fee of 0.1425 percent, 1,655.85, leaves 836,344.15.
TEST_F(Brokerage, FillsAnOrderAtTheMarketsPrice)
{
    const Answer order = Buy("2", "585");
    ASSERT_TRUE(order.isGood) << order.description;
    EXPECT_EQ(Get(order, COrderRecord::OrderNo), "A00001");
    EXPECT_EQ(Get(order, COrderRecord::Matched), "2000");
    EXPECT_EQ(Get(order, COrderRecord::AveragePrice), "581");
    EXPECT_EQ(Get(order, COrderRecord::StateText), "全部成交");

    const Answer fills = Ask(2, 4, {});
    ASSERT_EQ(fills.items.records.size(), 1u);
    EXPECT_EQ(fills.items.records[0]->Get(CMatchRecord::Amount), "1162000.00");
    EXPECT_NE(Ask(2, 41, {}).result.find("836344.15"), CString::npos); // what is left, after the brokerage's share
}

// The 30 shares cost 17,430 and a fee of 24.83775 that counts as 24.83, which makes 818,889.32 of
// 836,344.15. After the sale 1,030 shares are held. The offer at 600 stays open and ties up 1,000
// of them, so the 30 left do not cover another lot.
TEST_F(Brokerage, SellsWhatIsHeldAndNotOfferedAlready)
{
    Buy("2", "581");
    BuyShares(30, "581", "");
    EXPECT_EQ(GetShares(), "2030");
    const Answer sale = Sell("1", "575");
    EXPECT_EQ(Get(sale, COrderRecord::AveragePrice), "580");
    EXPECT_EQ(GetShares(), "1030");
    EXPECT_TRUE(HasMoney("1396322.82")); // 818,889.32 and 580,000, less a fee of 826.50 and a tax of 1,740

    EXPECT_TRUE(Sell("1", "600").isGood);
    EXPECT_EQ(Sell("1", "580").error, "E105");
}

TEST_F(Brokerage, RefusesWhatABrokerageRefuses)
{
    // 638.5 and 521 lie outside the day's limits, while 522 is accepted in other tests. 580.5 is
    // within them but is no valid price step. Four lots at 580 cost 2,320,000, more than the
    // account has.
    const struct {
        const char* lots;
        const char* price;
        const char* error;
    } kCases[] = {{"1", "638.5", "E101"},
                  {"1", "521", "E101"},
                  {"1", "580.5", "E102"},
                  {"0", "580", "E103"},
                  {"4294968", "580", "E103"}, // 704 shares more than 32 bits hold
                  {"4", "580", "E104"}};
    for (const auto& [lots, price, error] : kCases)
        EXPECT_EQ(Buy(lots, price).error, error) << price;
    EXPECT_EQ(Sell("1", "580").error, "E105");
    EXPECT_EQ(Ask(2, 1, {"", "0", "0", "", "2330", "1", "0", "580"}).error, "E107"); // no side is no sale
    EXPECT_EQ(Ask(2, 1, {"", "0", "0", "1", "9999", "1", "0", "580"}).error, "E003");

    EXPECT_TRUE(Buy("1", "570", "C1").isGood);
    const Answer twice = Buy("1", "570", "C1");
    EXPECT_EQ(twice.error + twice.description, "E106重複委託");
    prices.isOpen = false;
    EXPECT_EQ(Buy("1", "580").error, "E001");
    // The market is still closed here, so E000 instead of E001 shows that the password is checked
    // before the opening hours. It comes last because later requests would fail with it too.
    customer.password = "guess";
    EXPECT_EQ(Buy("1", "580").error, "E000");
}

// A signature vouches for the text that comes with it. The brokerage does not compare that text with the order.
TEST_F(Brokerage, ChecksASignatureAgainstItsTextInEitherCodePage)
{
    IssueCertificate(kCertificates, {.person = "A123456789", .issuer = "Brux", .password = "key"});
    const struct {
        CString codePage;
        const char* text;
        const char* forged;
    } kCases[] = {{"big5", "買進\r\n2330", "賣進\r\n2330"}, {"gb2312", "买进 <2330>", "卖进 <2330>"}};
    for (const auto& [codePage, text, forged] : kCases) {
        plugin->SetEncoding(codePage, codePage == "big5");
        Open();
        ICAPlugin* certificate = nullptr;
        GetCAPlugin(&certificate);
        certificate->SetEncoding(codePage);
        certificate->Init("");
        // The signature is put together in steps: SignData fills in the signed bytes, and the
        // serial, which tells the brokerage the certificate, is read from the plug-in afterwards.
        DUDSignature signature{.signedText = text, .signer = "A123456789", .caType = "2"};
        EXPECT_TRUE(certificate->SignData("A123456789", "key", "2|1", text, signature.signature));
        CAInfoData info{.command = CAInfoData::GetSerial};
        certificate->GetCertInfo(info);
        signature.serial = info.text1;
        certificate->Release();

        EXPECT_EQ(Present(signature), ",,signed") << codePage;
        // Just the text changes while the signed bytes and the serial stay, so the refusal can
        // come from nothing but the comparison of the two.
        signature.signedText = forged;
        EXPECT_EQ(Present(signature), "E007,E007,not signed") << codePage;
    }
    // Each code page leaves two orders, the single one and the one in a set. The forged ones and
    // the mere question add none.
    EXPECT_EQ(Ask(2, 3, {}).items.records.size(), 4u);
}

// The days count from today, so the last two certificates have run out or are not valid yet. The
// second person's id starts with the customer's own and is one digit longer: a comparison of the
// beginning alone would let it pass.
TEST_F(Brokerage, TakesOnlyTheCustomersOwnValidCertificate)
{
    const struct {
        const char* person;
        int firstDay, lastDay;
        const char* answer;
    } kCases[] = {{"A123456789", -1, 1, ",,signed"},
                  {"A1234567890", -1, 1, "E007,E007,signed"}, // the mere question names no customer
                  {"A123456789", -9, -2, "E007,E007,not signed"},
                  {"A123456789", 2, 9, "E007,E007,not signed"}};
    for (const auto& [person, firstDay, lastDay, answer] : kCases) {
        CString certificate, key;
        CertificateInfo info;
        MakeCertificate({person, "Brux", "key", firstDay, lastDay}, certificate, key);
        ReadCertificate(certificate, info);
        ReplaceFile(Format("%s/%s-%s.cer", kCertificates, person, info.serial), certificate);
        const DUDSignature signature{.signature = SignBytes(key, "key", "order", SignForm::Plain),
                                     .signedText = "order",
                                     .signer = "A123456789",
                                     .serial = info.serial};
        EXPECT_EQ(Present(signature), answer) << person << " from day " << firstDay;
    }
}

TEST_F(Brokerage, ChangesAndCancelsWhatIsOpen)
{
    const Answer order = Buy("3", "570");
    const CString id = Get(order, COrderRecord::OrderId);
    // Kind "1" takes lots away from the order, so 3 lots less 1 leave 2,000 shares. Kind "2" sets
    // a new price. Each change names the same id, which stays valid throughout.
    const auto change = [&](const char* kind, const char* quantity, const char* price) {
        return Ask(2, 2, {kind, "", "0", "0", id, "", "2330", "1", "", "", "", "", quantity, "0", price});
    };
    EXPECT_EQ(change("1", "4294968", "").error, "E103");
    EXPECT_EQ(Get(change("1", "1", ""), COrderRecord::Current), "2000");
    EXPECT_EQ(change("2", "", "580.5").error, "E102");
    EXPECT_TRUE(change("2", "", "581").isGood);

    const Answer orders = Ask(2, 4, {});
    ASSERT_EQ(orders.items.records.size(), 1u); // the new price was the market's
    EXPECT_EQ(orders.items.records[0]->Get(CMatchRecord::Matched), "2000");
    // The new price filled the order completely, and a finished order can no longer be reduced.
    EXPECT_EQ(change("1", "1", "").error, "E005");
}

// 3,800 shares at 581 would cost 2,207,800. At 525 they need 1,995,000 and a fee of 2,842.87,
// which fits into 2,000,000 but not into the 13,573.37 that are free beside the order, so its own
// hold must be released for the check. Type "2" then sets the lower limit, 522, and the refused
// change to 523 must leave that as it is.
TEST_F(Brokerage, ANewPriceIsCheckedAsANewOrderIs)
{
    const Answer order = BuyShares(3800, "522", "");
    EXPECT_EQ(ChangePrice(order, "0", "581").error, "E104");
    EXPECT_EQ(ChangePrice(order, "1", "0").error, "E104"); // the upper limit
    EXPECT_TRUE(ChangePrice(order, "0", "525").isGood);    // what the order itself holds back is there for it
    EXPECT_TRUE(ChangePrice(order, "2", "0").isGood);
    prices.isOpen = false;
    EXPECT_EQ(ChangePrice(order, "0", "523").error, "E001");

    Open();
    const Answer orders = Ask(2, 3, {});
    EXPECT_EQ(Get(orders, COrderRecord::PriceType) + " " + Get(orders, COrderRecord::Price), "2 522");
}

// 26 shares cost 13,572, which would fit without the fee of 19.34. 25 shares cost 13,050 and
// 18.59, and fit with it.
TEST_F(Brokerage, AnOpenPurchaseHoldsItsFeeBackToo)
{
    BuyShares(3800, "522", ""); // leaves 16,400, and 13,573.37 after its fee
    EXPECT_EQ(BuyShares(26, "522", "").error, "E104");
    EXPECT_TRUE(BuyShares(25, "522", "").isGood);
}

TEST_F(Brokerage, FillsWhatTheMarketReachedWhileNobodyAsked)
{
    // Prices are in hundredths, so 569'00 is 569. The trade at 560 comes before the orders and
    // must fill none of them, though it is below the 570 that one of them bids.
    prices.trades = {{560'00, At(9, 30)}, {569'00, At(10, 30)}, {591'00, At(10, 40)}, {550'00, At(13, 30)}};
    house::SetClock(At(10, 0), 0);
    Buy("1", "581");
    Buy("1", "570");
    Sell("1", "590");
    Buy("1", "555");

    house::SetClock(At(11, 0), 0);
    Open();
    EXPECT_EQ(ListOrders(COrderRecord::AveragePrice), "581,569,591,0");
    // A fill bears the time of the trade that made it and not that of the request which found it.
    // The purchase at 555 still shows when it was placed.
    EXPECT_EQ(ListOrders(COrderRecord::UpdateTime), "100000,103000,104000,100000");

    house::SetClock(At(13, 40), 0);
    prices.isOpen = false;
    // The last trade was at 13:30 and the market has closed since, yet the listing still brings
    // the fill at 550.
    EXPECT_EQ(ListOrders(COrderRecord::AveragePrice), "581,569,591,550");
}

// The next request may come on another day or, as the clock replays, earlier on the same one.
TEST_F(Brokerage, ADayIsTradedToItsEndBeforeItsOrdersAreOver)
{
    // The one trade reaches the purchase at 570 but not the one at 560. So each round adds 1,000
    // shares, and the other order ends with its day instead of staying in the list.
    prices.trades = {{569'00, At(13, 0)}};
    int shares = 0;
    for (const house::Time next : {At(9, 0), At(9, 0, 20261229)}) {
        house::SetClock(At(10, 0), 0);
        Buy("1", "570");
        Buy("1", "560");
        house::SetClock(next, 0);
        Open();
        EXPECT_EQ(GetShares(), std::to_string(shares += 1000));
        EXPECT_TRUE(Ask(2, 3, {}).items.records.empty());
    }
}

// A refused row must not shift the answers of those after it.
TEST_F(Brokerage, AnswersEachOfManyOrdersAndCancels)
{
    const auto order = [](const char* account, const char* price) {
        return DUDParamRow{account, "", "0", "0", "1", "2330", "1", "0", price};
    };
    // The refused rows keep their places with an error and an empty order number. They use up no
    // number either, so the third row gets A00001.
    const Answer orders = AskForRows(2, 10, {order("9A01-2", "570"), order("9A01-1", "580.5"), order("9A01-1", "570")});
    ASSERT_EQ(List(orders.items.records, CTradeRecord::ErrorCode), "E002,E102,");
    EXPECT_EQ(List(orders.items.records, COrderRecord::OrderNo), ",,A00001");

    const CString id = orders.items.records[2]->Get(COrderRecord::OrderId);
    const auto cancel = [](const char* account, const CString& orderId) {
        return DUDParamRow{account, "", "0", "0", orderId, "", "2330", "1"};
    };
    // The last two rows name the same order: the first of them cancels it and the second finds it
    // cancelled. This holds only if the rows are worked through in turn.
    const Answer cancels =
        AskForRows(2, 12, {cancel("9A01-2", id), cancel("9A01-1", "x"), cancel("9A01-1", id), cancel("9A01-1", id)});
    EXPECT_EQ(List(cancels.items.records, CTradeRecord::ErrorCode), "E002,E004,,E005");
    EXPECT_EQ(Get(Ask(2, 3, {}), COrderRecord::StateText), "已取消");
}

TEST_F(Brokerage, ServesTheStocksAmongOrdersAcrossMarkets)
{
    DUDAccountRecord futures = customer;
    futures.market = DUDAccountRecord::Futures;
    futures.blockId = "first";
    customer.blockId = "second";
    // The customer's own id for the order contains markup, a bar and quotes, and must come back
    // unchanged from the listing.
    const DUDParamRow row{"9A01-1", "", "0", "0", "1", "2330", "1", "0", "570", "", "<a|'b'>"};
    const DUDParamRow foreign{"9A01-2", "", "0", "0", "1", "2330", "1", "0", "570"};
    // Each set is answered in a block with the id of its account. The futures set is refused as a
    // whole row by row, without spoiling the stock set after it.
    const Answer orders =
        AskForSets(1, {{.rows = {row}, .accounts = {futures}}, {.rows = {foreign, row}, .accounts = {customer}}});
    ASSERT_TRUE(orders.isGood) << orders.error;
    const std::vector<DUDItemBlock>& blocks = orders.items.blocks;
    EXPECT_EQ(blocks.at(0).id + " " + blocks.at(1).id, "first second");
    EXPECT_EQ(List(blocks[0].records, CTradeRecord::ErrorCode), "E008");
    ASSERT_EQ(List(blocks[1].records, CTradeRecord::ErrorCode), "E002,");
    EXPECT_EQ(ListOrders(COrderRecord::CustomerId), "<a|'b'>");

    const DUDParamRow cancel{"9A01-1", "", "", "0", "0", blocks[1].records[1]->Get(COrderRecord::OrderId)};
    const Answer cancels = AskForSets(2, {{.rows = {cancel, cancel}, .accounts = {customer}}});
    EXPECT_EQ(List(cancels.items.blocks.at(0).records, CTradeRecord::ErrorCode), ",E005");

    // One row may also come without a set around it.
    EXPECT_NE(Find(Ask(6, 1, {"9A01-1", "", "0", "0", "1", "2330", "1", "0", "560"}).result, "A00002"), -1);
    EXPECT_EQ(ListOrders(COrderRecord::StateText), "已取消,委託成功");
}

TEST_F(Brokerage, ANewStartFindsItsBook)
{
    Buy("1", "585");
    // The tab and the line break must survive the journal, where a line stands for an event.
    // Orders and fills draw on one count: A00001, M00002, A00003, so the order after the new start
    // is the fourth.
    Buy("1", "570", "a\tb\nc");
    Open();
    EXPECT_EQ(Get(Buy("1", "560"), COrderRecord::OrderNo), "A00004"); // M00002 was the fill
    EXPECT_EQ(Ask(2, 4, {}).items.records.size(), 1u);
}

// Each thread must get the answers to its own orders, and the book all of them.
TEST_F(Brokerage, TwoThreadsPlaceOrdersAtOnce)
{
    constexpr int kOrders = 25;
    std::set<CString> numbers[2];
    const auto place = [&](int who) {
        for (int i = 0; i < kOrders; ++i) {
            const CString name = Format("%d-%d", who, i);
            const Answer order = BuyShares(i + 1, "570", name);
            EXPECT_TRUE(order.isGood) << order.description;
            EXPECT_EQ(Get(order, COrderRecord::CustomerId), name);
            numbers[who].insert(Get(order, COrderRecord::OrderNo));
        }
    };
    std::thread other(place, 1);
    place(0);
    other.join();
    // merge moves over what the first set lacks and leaves duplicates behind. An empty second set
    // therefore means that no order number was given to both threads.
    numbers[0].merge(numbers[1]);
    EXPECT_EQ(numbers[0].size(), 2u * kOrders);
    EXPECT_TRUE(numbers[1].empty());
}
} // namespace
