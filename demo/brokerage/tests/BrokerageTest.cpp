#include "Customer.h"

#include "LmProxy2/border/CAPlugin.h"
#include "authority/Authority.h"

#include <set>
#include <thread>

namespace
{
class Brokerage : public CustomerTest
{
};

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

TEST_F(Brokerage, RefusesWhatABrokerageRefuses)
{
    const struct {
        const char* lots;
        const char* price;
        const char* error;
    } kCases[] = {{"1", "638.5", "E101"},
                  {"1", "521", "E101"},
                  {"1", "580.5", "E102"},
                  {"0", "580", "E103"},
                  {"4", "580", "E104"}};
    for (const auto& [lots, price, error] : kCases)
        EXPECT_EQ(Buy(lots, price).error, error) << price;
    EXPECT_EQ(Ask(2, 1, {"", "0", "0", "2", "2330", "1", "0", "580"}).error, "E105");
    EXPECT_EQ(Ask(2, 1, {"", "0", "0", "1", "9999", "1", "0", "580"}).error, "E003");

    EXPECT_TRUE(Buy("1", "570", "C1").isGood);
    const Answer twice = Buy("1", "570", "C1");
    EXPECT_EQ(twice.error + twice.description, "E106重複委託");
    prices.isOpen = false;
    EXPECT_EQ(Buy("1", "580").error, "E001");
    customer.password = "guess";
    EXPECT_EQ(Buy("1", "580").error, "E000");
}

// The customer's certificate is his word for the very order that he signed.
TEST_F(Brokerage, TakesNoOrderWithAForeignSignature)
{
    IssueCertificate("User/Certificates", {.person = "A123456789", .issuer = "Brux", .password = "key"});
    ICAPlugin* certificate = nullptr;
    GetCAPlugin(&certificate);
    certificate->Init("");
    DUDSignature signature{.signedText = "買進 2330", .signer = "A123456789", .caType = "2"};
    ASSERT_TRUE(certificate->SignData("A123456789", "key", "2|1", signature.signedText, signature.signature));
    CAInfoData info{.command = CAInfoData::GetSerial};
    certificate->GetCertInfo(info);
    signature.serial = info.text1;
    certificate->Release();

    const auto order = [&] {
        CString result;
        DUDItemList items;
        plugin->Execute(
            2, 1, {customer}, signature, {{"", "0", "0", "1", "2330", "1", "0", "570"}}, {}, result, &items);
        plugin->Execute(1, 8, {customer}, signature, {}, {}, result, nullptr);
        return items.errorCode + (result.find("OK=\"1\"") != CString::npos ? " signed" : " not signed");
    };
    EXPECT_EQ(order(), " signed");
    signature.signedText = "買進 2331";
    EXPECT_EQ(order(), "E007 not signed");
}

TEST_F(Brokerage, ChangesAndCancelsWhatIsOpen)
{
    const Answer order = Buy("3", "570");
    const CString id = Get(order, COrderRecord::OrderId);
    const auto change = [&](const char* kind, const char* quantity, const char* price) {
        return Ask(2, 2, {kind, "", "0", "0", id, "", "2330", "1", "", "", "", "", quantity, "0", price});
    };
    EXPECT_EQ(Get(change("1", "1", ""), COrderRecord::Current), "2000");
    EXPECT_EQ(change("2", "", "580.5").error, "E102");
    EXPECT_TRUE(change("2", "", "581").isGood);

    const Answer orders = Ask(2, 4, {});
    ASSERT_EQ(orders.items.records.size(), 1u); // the new price was the market's
    EXPECT_EQ(orders.items.records[0]->Get(CMatchRecord::Matched), "2000");
    EXPECT_EQ(change("1", "1", "").error, "E005");
}

TEST_F(Brokerage, ANewStartFindsItsBook)
{
    Buy("1", "585");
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
    numbers[0].merge(numbers[1]);
    EXPECT_EQ(numbers[0].size(), 2u * kOrders);
    EXPECT_TRUE(numbers[1].empty());
}
} // namespace
