/*
 * Fetches a table over HTTP as a spreadsheet would and compares the reply to the byte. It then
 * checks that a changed or shortened address is refused, and that the same request has the same
 * key and path after a restart.
 */
#include "kyDDE/QuoteLink.h"
#include "core/Http.h"
#include "core/testing/TestFolder.h"
#include "ui/Wait.h"

namespace
{
const CSettingsKey kSettings(SettingsRoot::User, "App\\Settings");

CString Read(const CString& symbol, int field)
{
    if (symbol.empty()) return field == 2 ? "商品" : "成交價";
    return field == 2 ? "\"" + symbol + "\"" : symbol == "2330.TW" ? "-5.5" : "=1+1";
}

// Sent from another thread, because the server has its tables answered on this one, which would
// otherwise wait for itself.
HttpReply Fetch(const CString& address)
{
    HttpReply reply;
    const CWorkerThread client([&](const CEvent&) { reply = CHttpClient().Send({.address = address}); });
    client.GetEnded().Wait();
    return reply;
}

TEST(QuoteLink, ServesTablesToThoseWhoKnowTheAddress)
{
    const CTestFolder folder;
    InitDDEServer(Read, kSettings);
    const CString address = GetQuoteTableAddress({"2330.TW", "2317.TW"}, {2, 48});
    // The quotes around an id are doubled within the cell. "-5.5" stays a number, while "=1+1"
    // gets an apostrophe.
    EXPECT_EQ(Fetch(address).body,
              "\"商品\",\"成交價\"\r\n\"\"\"2330.TW\"\"\",\"-5.5\"\r\n\"\"\"2317.TW\"\"\",\"'=1+1\"\r\n");
    const int key = Find(address, "/", 8) + 1;
    EXPECT_EQ(Fetch(Left(address, key) + "x" + Mid(address, key + 1)).status, 404);
    EXPECT_EQ(Fetch(Left(address, key)).status, 404);
    FiniDDEServer();

    InitDDEServer(Read, kSettings);
    const CString next = GetQuoteTableAddress({"2330.TW", "2317.TW"}, {2, 48});
    EXPECT_EQ(Mid(next, Find(next, "/", 8)), Mid(address, key - 1));
    FiniDDEServer();
}
} // namespace
