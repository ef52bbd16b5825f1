/*
 * Measures the trading plugin at two points: turning a reply with 10,000 fills into records, and
 * sending an order. The first stands beside the mere parsing of the same big5 bytes, without any
 * network. The second stands beside a bare request through libcurl to the same local server, which
 * gives one short answer to everything, so that what the plugin adds becomes visible.
 */
#include "LmProxy2/border/TradePlugin.h"
#include "benchmarks/Comparison.h"
#include "core/CodePage.h"
#include "core/HttpServer.h"
#include "core/Xml.h"
#include "protocol/Crypto.h"
#include "protocol/Request.h"
#include "tsplugin/Factory.h"

#include <curl/curl.h>

namespace
{
constexpr int kRows = 10'000;

// A day of fills, one every second, as a server that sorts them sends it.
CString MakeFills()
{
    CString xml = "<?xml version='1.0' encoding='big5'?><Result ServerTime='20261228 133000'><Data>";
    for (int i = 0; i < kRows; ++i) {
        // Seconds of the day from 9:00:00 on. The last fill, i = 9,999, is at 11:46:39.
        const int second = 9 * 3600 + i;
        xml +=
            Format("<Row TDate='20261228' TT='0' StockID='2330' OT='0' Price='580.5' Qmatched='1000' OrderNo='A%05d' "
                   "Fee='827' Tax='0' AID='9A01-0012345' OID='20261228-A%05d' OMID='M%05d' StockName='晨曜電' "
                   "Source='5' CID='' ORDCOND='0' DAYTRD='N' BS='B' MatchTime='%02d%02d%02d000'/>",
                   i,
                   i,
                   i,
                   second / 3600,
                   second / 60 % 60,
                   second % 60);
    }
    return xml + "</Data></Result>";
}

void ReadFills(benchmark::State& state)
{
    const auto commands = CreateTSCommand(DUDObject::Securities, 2, 4);
    // The text names big5 as its encoding, so the bytes have to be converted to match. This is
    // done once, outside the timed loop.
    const CString bytes = ToCodePage(MakeFills(), "big5");
    for (auto _ : state) {
        DUDItemList items;
        DUDCall call({}, nullptr, &items);
        // Decoding is part of each round, as the baseline also begins with the bytes.
        const DUDRequest request{.command = commands.at(0), .reply = DecodeXml(bytes)};
        // A reply that is read only in part would look fast, so the number of records is checked
        // each time.
        if (!ParseReply(request, call) || items.records.size() != kRows) state.SkipWithError("no records");
    }
}

void ParseFills(benchmark::State& state)
{
    const CString bytes = ToCodePage(MakeFills(), "big5");
    for (auto _ : state)
        benchmark::DoNotOptimize(ReadXml(bytes));
}

const Comparison reading{"10,000 sorted fills become records", 3, ReadFills, ParseFills};

// Answers at once, whatever is asked.
CHttpServer& GetServer()
{
    // Static, so both sides ask the same server. It starts with the first call and lives until the
    // program ends.
    static CHttpServer server([](const WebRequest&) { return WebReply{.headers = {}, .body = "<Result/>"}; });
    return server;
}

CString MakeKeys()
{
    CString xml = "<FieldKey>field</FieldKey><KeyTexts>";
    // Makes exactly as many texts as DUDCrypto::kKeyTexts asks for, so this follows when that
    // number changes.
    for (std::size_t i = 0; i < DUDCrypto::kKeyTexts; ++i)
        xml += Format("<Text>key %d</Text>", i);
    return xml + "</KeyTexts>";
}

void SendThroughPlugin(benchmark::State& state)
{
    DUDObject* plugin = nullptr;
    GetTSObject(&plugin);
    // The market is chosen before Init hands over the server's address and the keys. All of this
    // happens once, so the loop times only the orders.
    plugin->SetMarketFlags(DUDObject::Securities);
    // With all that protects an order: the body is encrypted, and so are the fields of the account.
    plugin->Init("<TSInitData><StockServer>" + GetServer().GetAddress() + "</StockServer>" + MakeKeys() +
                 "</TSInitData>");
    const DUDAccountRecord account{.accountId = "9A01", .userId = "guest", .password = "secret"};
    CString result;
    for (auto _ : state) {
        DUDItemList items;
        const auto outcome =
            plugin->Execute(2, 1, {account}, {}, {{"", "0", "0", "1", "2330", "1", "0", "580"}}, {}, result, &items);
        if (outcome != DUDObject::Done) state.SkipWithError("no answer");
    }
}

// libcurl takes any return value other than the number of bytes offered as a failed write and ends
// the transfer. It passes 1 as the second argument, so the third is that number.
std::size_t TakeNothing(char*, std::size_t, std::size_t size, void*) { return size; }

void SendThroughLibrary(benchmark::State& state)
{
    const CString address = GetServer().GetAddress();
    for (auto _ : state) {
        // A new handle for each request also means a new connection, since an easy handle keeps
        // its connections only until its cleanup.
        CURL* const request = curl_easy_init();
        curl_easy_setopt(request, CURLOPT_URL, address.c_str());
        // Makes the request a POST. libcurl does not copy this text, so it must last until the
        // request is done, which a literal does.
        curl_easy_setopt(request, CURLOPT_POSTFIELDS, "p0=1");
        curl_easy_setopt(request, CURLOPT_WRITEFUNCTION, &TakeNothing);
        curl_easy_perform(request);
        curl_easy_cleanup(request);
    }
}

const Comparison sending{"Requests to the trading server", 2, SendThroughPlugin, SendThroughLibrary};
} // namespace
