/*
 * Holds the command table to two rules: a command number has at most one signed entry, and each
 * command in kWays reaches its own server with the fields that belong to it. For the second, a
 * CTSObject sends real requests to a CAnswerServer, whose handler leaves the path and the decoded
 * form in two variables that the checks read after a send. What is expected stands in kWays, so a
 * further command is covered by adding a row there.
 */
#include "commands/Commands.h"
#include "core/testing/AnswerServer.h"
#include "tsplugin/TSObject.h"

#include <gtest/gtest.h>

#include <map>

namespace
{
// All entries of a number are sent, so an order that two subjects list would be placed twice.
TEST(Commands, AnOrderIsSentOnce)
{
    // The key is the number alone, across all entry lists, so two subjects that list the same
    // number add to one count.
    std::map<std::pair<int, int>, int> orders;
    for (const auto& entries : GetCommandEntries()) {
        for (const auto& [group, subCommand, command] : entries)
            orders[{group, subCommand}] += command->Has(DUDCommand::Signed);
    }
    // Numbers without a signed entry stay in the map with 0, hence at most one and not exactly
    // one.
    for (const auto& [number, count] : orders)
        EXPECT_LE(count, 1) << number.first << "/" << number.second;
}

// How the request of a command travels.
struct Way {
    int group;
    int subCommand;
    // Becomes the whole path: "trade/eOrder" is expected as "/trade/eOrder.aspx". The part before
    // the slash tells the servers apart.
    const char* target;   // server and endpoint
    const char* level;    // the setting that rules its password
    // One digit for each level tried: "01" means that field u4 is sent at 0 and 1 but not at 2,
    // and "" that it is sent at none of them.
    const char* password; // the levels at which it carries one
    bool isSigned;
    bool takesManyAccounts;
    int timeout; // for another sender, who gets only what goes to a trade server
};
constexpr const char *kStock = "StockPwdLevel", *kFuture = "FuturePwdLevel", *kHongKong = "HKPwdLevel";
// 20 and 30 must stay equal to TradeSocketTimeout and MultiTradeSocketTimeout in the configuration
// of the test below.
constexpr int kNone = 0, kTrade = 20, kMulti = 30;
// The columns do not follow from each other, so copy no row blindly: 4/10 takes many accounts and
// the longer timeout, while 5/10 takes one account and the plain one. Some numbers share an
// endpoint, such as 4/2 and 4/49.
constexpr Way kWays[] = {
    {1, 8, "query/eCASignCheck", kStock, "", false, false, kNone}, // has a form of its own
    {1, 9, "query/eCAStatusCheck", kStock, "1", true, false, kNone},

    {2, 1, "trade/eOrder", kStock, "01", true, false, kTrade},
    {2, 2, "trade/eModifyOrder", kStock, "01", true, false, kTrade},
    {2, 10, "trade/eMultiOrder", kStock, "01", true, true, kMulti},
    {2, 12, "trade/eMultiCancelOrder", kStock, "01", true, true, kMulti},
    {2, 27, "query/eIavg", kStock, "1", false, false, kNone},
    {2, 28, "trade/eIOrderSet", kStock, "01", true, false, kTrade},
    {2, 31, "trade/eIExecute", kStock, "01", true, false, kTrade},
    {2, 32, "trade/eIOrderCancel", kStock, "01", true, false, kTrade},
    {2, 35, "trade/eIOrderMultiCancel", kStock, "01", true, true, kTrade},
    {2, 54, "trade/eSAOrderSet", kStock, "01", true, false, kTrade},
    {2, 55, "trade/eSAOrderCancel", kStock, "01", true, false, kTrade},
    {2, 56, "trade/eSAOrderMultiCancel", kStock, "01", true, true, kTrade},

    {3, 1, "query/eQueryUnderwriting", kStock, "1", false, false, kNone},
    {3, 2, "trade/eCancelUnderwriting", kStock, "01", true, false, kTrade},
    {3, 3, "trade/eOrderUnderwriting", kStock, "01", true, false, kTrade},
    {3, 4, "query/eListUnderwriting", kStock, "1", false, false, kNone},

    {4, 1, "trade/efOrder", kFuture, "01", true, false, kTrade},
    {4, 2, "trade/efModifyOrder", kFuture, "01", true, false, kTrade},
    {4, 8, "query/efEquity", kFuture, "1", false, false, kNone},
    {4, 10, "trade/efMultiOrder", kFuture, "01", true, true, kMulti},
    {4, 11, "trade/efMultiCancelOrder", kFuture, "01", true, true, kMulti},
    {4, 13, "query/efWithdrawApply", kFuture, "01", true, false, kNone},
    {4, 14, "query/efWithdrawCancel", kFuture, "01", true, false, kNone},
    {4, 32, "trade/efIOrderSet", kFuture, "01", true, false, kTrade},
    {4, 33, "query/efIQuery", kFuture, "1", false, true, kNone},
    {4, 38, "trade/eIExecute", kFuture, "01", true, false, kTrade},
    {4, 39, "trade/eIOrderCancel", kFuture, "01", true, false, kTrade},
    {4, 40, "trade/eIOrderMultiCancel", kFuture, "01", true, true, kTrade},
    {4, 49, "trade/efModifyOrder", kFuture, "01", true, false, kTrade},
    {4, 52, "trade/efNetOPtas", kFuture, "01", true, false, kTrade},

    {5, 1, "hk-trade/eHKOrder", kHongKong, "01", true, false, kTrade},
    {5, 2, "hk-trade/eHKModifyOrder", kHongKong, "01", true, false, kTrade},
    {5, 10, "hk-trade/eHKMultiOrder", kHongKong, "01", true, false, kTrade},
    {5, 11, "hk-trade/eHKMultiCancelOrder", kHongKong, "01", true, false, kTrade},
    {5, 14, "hk-query/eHKBankID", kHongKong, "1", false, false, kNone},
    {5, 15, "hk-trade/eHKIOCashAction", kHongKong, "1", true, false, kTrade},
    {5, 16, "hk-trade/eHKIOCashAction", kHongKong, "1", true, false, kTrade},
    {5, 17, "hk-trade/eHKIOCashQueryHisDetail", kHongKong, "1", false, false, kTrade},
    {5, 18, "hk-trade/eHKIOCashQuery", kHongKong, "1", false, false, kTrade},
    {5, 23, "hk-trade/eHKCancelPreDelete", kHongKong, "01", true, false, kTrade},
    {5, 28, "hk-query/eHKBankBalance", kHongKong, "1", false, true, kNone},
    {5, 30, "hk-trade/eHKUNHoldAmount", kHongKong, "1", true, false, kTrade},

    // Their signatures travel inside the order sets.
    {6, 1, "trade/eXMultiOrder", kStock, "01", false, true, kMulti},
    {6, 2, "trade/eXMultiCancelOrder", kStock, "01", false, true, kMulti},
    {6, 3, "hk-trade/eXMultiOrder", kHongKong, "01", false, true, kTrade},
    {6, 4, "hk-trade/eXMultiCancelOrder", kHongKong, "01", false, true, kTrade},
    {6, 7, "trade/eWStkModifyOrder", kStock, "01", false, true, kMulti},
    {6, 8, "trade/eXMultiModifyOrder", kStock, "01", false, true, kMulti},
};

// A brokerage refuses an order that comes to the wrong server, or without signature, password or account.
TEST(Commands, EachGoesToItsServerWithWhatThatAsksFor)
{
    // Declared before the server, whose handler writes to both, so that they outlive it.
    CString target;
    std::map<CString, CString> form;
    // The second word of the request line is the path. The form starts behind the blank line,
    // whose four characters are skipped.
    const CAnswerServer server([&](const CString& request) {
        target = Split(request, " ")[1];
        form = ReadForm(request.substr(request.find("\r\n\r\n") + 4), "big5");
        return OkReply("<Result/>");
    });
    // All four servers are the same address with a different first path segment, so the path alone
    // shows which one was chosen. Futures have no server setting here and are expected on the
    // stock servers. Only "@" is filled in now; send fills in the level setting for each request.
    const CString configuration = Replace(R"(<TSInitData><Encrypt>0</Encrypt>
        <StockServer>@query/</StockServer><StockServerForTrade>@trade/</StockServerForTrade>
        <HKStockServer>@hk-query/</HKStockServer><HKStockServerForTrade>@hk-trade/</HKStockServerForTrade>
        <TradeSocketTimeout>20</TradeSocketTimeout><MultiTradeSocketTimeout>30</MultiTradeSocketTimeout>
        <%s>%d</%s></TSInitData>)",
                                          "@",
                                          server.GetAddress());
    for (const Way& way : kWays) {
        SCOPED_TRACE(Format("%d/%d", way.group, way.subCommand));
        CTSObject object;
        object.SetMarketFlags(0xFF);
        CString result;
        const auto send = [&](int level, const std::vector<DUDAccountRecord>& accounts) {
            // Without this, a request that never left would pass with the path of the one before.
            // The form needs no clearing, since a missing request already fails on the path.
            target.clear();
            object.Init(Format(configuration, way.level, level, way.level));
            // Group 6 has an entry point of its own. The others are given a signature every time,
            // so whether ca1 appears depends on the command and not on the caller.
            if (way.group == 6) object.ExecuteMulti(6, way.subCommand, {}, accounts, {}, {}, result, nullptr);
            else object.Execute(way.group, way.subCommand, accounts, {.signature = "S"}, {}, {}, result, nullptr);
            EXPECT_EQ(target, Format("/%s.aspx", way.target));
        };
        CString password;
        for (const int level : {0, 1, 2}) {
            send(level, {{.accountId = "A1"}});
            if (form.contains("u4")) password += std::to_string(level);
        }
        EXPECT_EQ(password, way.password);
        // The form is still that of the last round, at level 2.
        EXPECT_EQ(form.contains("ca1"), way.isSigned);
        send(0, {{.accountId = "A1"}, {.accountId = "A2"}});
        // A missing u0 reads as empty here, so a command for one account must not list the two.
        EXPECT_EQ(form["u0"], way.takesManyAccounts ? "A1,A2" : "");

        TSSocketRequest prepared;
        // Nothing is sent here. The object still has the configuration from the last send, which
        // is where 20 and 30 come from.
        object.PrepareSocketRequest(way.group, way.subCommand, {}, {}, {}, {}, prepared, result, nullptr);
        EXPECT_EQ(prepared.timeout, way.timeout);
    }
}
} // namespace
