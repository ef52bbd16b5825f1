/*
 * Checks what a customer is told, and what the brokerage's book holds, when the connection between
 * them fails. Most tests point the plug-in at a local server that spoils, loses or withholds
 * replies, place an order, and compare the error with the case. Where a request is to get through,
 * the server carries it to the real brokerage first. The book is then read over a restored
 * connection, since an error alone doesn't show whether the order arrived.
 */
#include "Client.h"

#include "core/Http.h"
#include "core/testing/AnswerServer.h"
#include "core/testing/LossyServer.h"

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <set>

namespace
{
// What happens on the way between a customer and his brokerage.
class Faults : public CustomerTest
{
protected:
    using Damage = std::optional<CString> (*)(const CString& body, const CString& headers);

    // Carries a request to the brokerage; gives its reply's headers and body.
    std::pair<CString, CString> Carry(const CString& request)
    {
        const auto head = request.find("\r\n\r\n");
        HttpRequest own{.address = brokerage->GetAddress(), .body = request.substr(head + 4), .post = true};
        const std::vector<CString> lines = Split(request.substr(0, head), "\r\n");
        own.address += Split(lines[0], " ")[1].substr(1);
        for (std::size_t i = 1; i < lines.size(); ++i) {
            const auto colon = lines[i].find(':');
            // Host and Content-Length belong to the connection that the plug-in made; the client
            // here makes its own. The 2 skips the colon and the space after it.
            if (!lines[i].starts_with("Host") && !lines[i].starts_with("Content-Length"))
                own.headers.Set(lines[i].substr(0, colon), lines[i].substr(colon + 2));
        }
        const HttpReply reply = CHttpClient().Send(own);
        CString headers;
        for (const auto& [name, value] : reply.headers) {
            // OkReply writes its own length for the body it is given, so the old one must not come
            // along. The other headers stay, because the plug-in needs them to decode the body.
            if (name != "Content-Length") headers += name + ": " + value + "\r\n";
        }
        return {headers, reply.body};
    }

    // The names of the orders that the customer sees once the line is good again.
    std::multiset<CString> ListOrders()
    {
        // Points the plug-in back at the brokerage, so a caller that wants a faulty server again
        // must call SetServers anew. The multiset would show an order booked twice as two equal
        // names.
        plugin->Init(brokerage->GetConfiguration());
        const Answer orders = Ask(Stocks, 3);
        EXPECT_TRUE(orders.isGood) << orders.items.description;
        std::multiset<CString> names;
        for (const auto& order : orders.items.records)
            names.insert(order->Get(COrderRecord::CustomerId));
        return names;
    }
};

TEST_F(Faults, EachHasItsCodeAndNoOrderIsSentTwiceOrReportedFalsely)
{
    enum class Reaches { Never, Once };
    const struct {
        const char* fault;
        Reaches reaches; // the book
        Damage damage;
        const char* error;
    } kCases[] = {
        {"gone before the request arrived", Reaches::Never, nullptr, "(E001)網路錯誤：代碼=[12030]。"},
        {"gone before the reply",
         Reaches::Once,
         [](const CString&, const CString&) { return std::optional(CString()); },
         "(E001)網路錯誤：代碼=[12030]。"},
        {"gone during the reply",
         Reaches::Once,
         [](const CString& body, const CString& headers) {
             // The length is written for the full body before the cut, so of 100 bytes 50 arrive
             // and the client sees the connection end early.
             const CString reply = OkReply(body, headers);
             return std::optional(reply.substr(0, reply.size() - body.size() / 2));
         },
         "(E001)網路錯誤：代碼=[12030]。"},
        {"a wrong length",
         Reaches::Once,
         [](const CString& body, const CString& headers) {
             // Puts a 9 before the digits: a length of 120 becomes 9120, and the client waits for
             // bytes that never come.
             return std::optional(Replace(OkReply(body, headers), "Content-Length: ", "Content-Length: 9"));
         },
         "(E001)網路錯誤：代碼=[12030]。"},
        {"too short a length",
         Reaches::Once,
         [](const CString& body, const CString& headers) {
             // Here the length fits the shortened body, so the transfer itself succeeds and the
             // damage shows only on unpacking.
             return std::optional(OkReply(body.substr(0, body.size() - 9), headers));
         },
         "(E007)讀取資料錯誤：壓縮模組。 "},
        {"broken compression",
         Reaches::Once,
         [](const CString& body, const CString& headers) {
             CString broken = body;
             broken[broken.size() / 2] ^= 0x55;
             return std::optional(OkReply(broken, headers));
         },
         "(E007)讀取資料錯誤：壓縮模組。 "},
        {"an unknown key",
         Reaches::Once,
         [](const CString&, const CString&) {
             return std::optional(OkReply("x", "X-ZT-EncMethod: M1\r\nX-ZT-EncKey: 2026\r\n"));
         },
         "(E008)讀取資料錯誤：解密模組。 "},
        {"broken XML",
         Reaches::Once,
         [](const CString&, const CString&) { return std::optional(OkReply("<Result><Data><Row OrderNo='A1'")); },
         "(E003)處理錯誤：不正確的資料格式。"},
        {"another character set",
         Reaches::Once,
         [](const CString&, const CString&) {
             // The reply holds an order number and a success message, yet none of it may reach the
             // customer, as the check for an empty OrderNo below demands.
             return std::optional(OkReply("<?xml version='1.0' encoding='big5'?><Result><Data><Row OrderNo='A1' "
                                          "CodeMsg='委托成功，等待撮合'/></Data></Result>"));
         },
         "(E003)處理錯誤：不正確的資料格式。"},
        {"a page of somebody between",
         Reaches::Once,
         [](const CString&, const CString&) { return std::optional(OkReply("<html>log in first</html>")); },
         "(E004)處理錯誤：非預期的資料格式。"},
        {"an error of the server",
         Reaches::Once,
         [](const CString&, const CString&) {
             return std::optional(CString("HTTP/1.1 500 Oops\r\nContent-Length: 0\r\n\r\n"));
         },
         "(E002)伺服器回傳錯誤: HTTP狀態碼=[500]。"},
        {"silence",
         Reaches::Once,
         [](const CString&, const CString&) { return std::optional<CString>(); },
         "(E001)網路錯誤：代碼=[12002]。"},
    };
    // Grows from case to case, because all of them share one brokerage. Each comparison thus also
    // finds an earlier order that arrived late or twice.
    std::multiset<CString> inBook;
    for (const auto& [fault, reaches, damage, error] : kCases) {
        std::atomic<int> requests = 0;
        CAnswerServer line([&, harm = damage](const CString& request) -> std::optional<CString> {
            ++requests;
            // An empty reply closes the connection, while no value at all means silence. Without a
            // damage function the request is never carried on, which is the one difference between
            // the first two cases.
            if (!harm) return CString();
            const auto [headers, body] = Carry(request);
            return harm(body, headers);
        });
        plugin->Init(
            Replace(brokerage->GetConfiguration(), "</TSInitData>", "<HttpTimeout>1</HttpTimeout></TSInitData>"));
        // Must follow Init, which would set the servers back to the brokerage's own.
        plugin->SetServers(line.GetAddress(), "", "", "");
        // The name of the fault serves as customer ID, by which the order is found in the book. At
        // 570 it lies below the ask of 581 and so isn't filled.
        const Answer order = Buy("1", "570", fault);

        EXPECT_FALSE(order.isGood) << fault;
        EXPECT_EQ(order.items.description, error) << fault;
        EXPECT_EQ(order.error, "8200") << fault;
        EXPECT_EQ(List(order.items.records, COrderRecord::OrderNo), "") << fault;
        EXPECT_EQ(requests, 1) << fault;
        if (reaches == Reaches::Once) inBook.insert(fault);
        EXPECT_EQ(ListOrders(), inBook) << fault;
    }
}

TEST_F(Faults, AServerThatIsGoneOrShowsAnExpiredCertificateGetsNoOrder)
{
    const auto trusted = std::filesystem::temp_directory_path() / folder.GetPath() / "trusted.pem";
    const ServerCertificate expired = MakeServerCertificate(-9, -1);
    // Makes the certificate a trusted one, so that its dates are the only reason left to refuse
    // it. The temporary stream closes the file at the end of this statement, before anyone reads
    // it.
    std::ofstream(trusted) << expired.certificate;
    setenv("SSL_CERT_FILE", trusted.c_str(), 1);
    std::atomic<int> requests = 0;
    CString gone;
    {
        CAnswerServer server([&](const CString&) { return CString(); });
        // The address outlives its server, which ends with this block, so that later nobody
        // listens there.
        gone = server.GetAddress();
    }
    CAnswerServer server(
        [&](const CString&) {
            ++requests;
            return OkReply("<Result/>");
        },
        &expired);
    plugin->SetServers(server.GetAddress(), "", "", "");
    EXPECT_EQ(Buy("1", "570").items.description, "(E001)網路錯誤：代碼=[12037]。");
    // The refusal comes during the handshake, before the order is sent.
    EXPECT_EQ(requests, 0);
    unsetenv("SSL_CERT_FILE");

    plugin->SetServers(gone, "", "", "");
    EXPECT_EQ(Buy("1", "570").items.description, "(E001)網路錯誤：代碼=[12029]。");
    EXPECT_TRUE(ListOrders().empty());
}

// Who reads that his order may have arrived can't order anew.
TEST_F(Faults, AnOrderWithoutALineHasSurelyNotArrived)
{
    using enum CLossyServer::Loses;
    plugin->Init("<TSInitData><HttpTimeout>1</HttpTimeout></TSInitData>");
    // If everything is lost, no connection comes about and the order can't have arrived. If only
    // what is said is lost, the customer has a connection but no answer, and must be told that the
    // order may have arrived.
    for (const auto loses : {Everything, WhatIsSaid}) {
        const CLossyServer server(loses);
        plugin->SetServers(server.GetAddress(), "", "", "");
        EXPECT_EQ(Buy("1", "570").items.mayHaveArrived, loses == WhatIsSaid);
    }
}

TEST_F(Faults, TheHouseLosesWhatItIsToldToOnce)
{
    // The loss waits for the next order, so the query below neither suffers from it nor uses it
    // up. "first" is then lost before the book, "second" is booked though its reply is lost, and
    // "third" shows that the loss is over.
    brokerage->Lose(house::Loss::Request);
    EXPECT_TRUE(ListOrders().empty()); // a query is not meant
    EXPECT_FALSE(Buy("1", "570", "first").isGood);
    brokerage->Lose(house::Loss::Reply);
    EXPECT_FALSE(Buy("1", "570", "second").isGood);
    EXPECT_TRUE(Buy("1", "570", "third").isGood);
    EXPECT_EQ(ListOrders(), (std::multiset<CString>{"second", "third"}));
    // Unlike the two losses above, this one hits queries too.
    brokerage->Lose(house::Loss::Everything);
    EXPECT_FALSE(Ask(Stocks, 3).isGood);
}
} // namespace
