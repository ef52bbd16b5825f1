/*
 * Exercises the plugin object as its host sees it: resources, configuration, market switches,
 * requests, logs and timers. Most tests configure an object with Init and SetMarketFlags, run a
 * command and look at the code or the bytes that come out. Time is passed in as a function where
 * it matters, so the signing and the daily resets can be checked to the second. The log tests
 * write real files into a test folder and must close the log before they read it.
 */
#include "Asked.h"

#include "KYLog/KYLog.h"
#include "core/CodePage.h"
#include "core/File.h"
#include "core/Xml.h"
#include "core/testing/AnswerServer.h"
#include "core/testing/TestFolder.h"
#include "tsplugin/TSObject.h"

#include <stdexcept>

namespace
{
class Object : public testing::Test
{
protected:
    // The plugin comes through the pointer argument of the exported function. The true selects the
    // traditional script, as the layout test below shows, and tests that need the other one switch
    // it themselves.
    Object()
    {
        GetTSObject(&plugin_);
        plugin_->SetEncoding("", true);
    }

    DUDObject* plugin_ = nullptr;
};

// Menus and buckets lead to views by their places, which move whenever somebody adds one.
TEST_F(Object, EveryReferenceOfALayoutLeadsToAView)
{
    std::map<CString, std::vector<CXmlNode>> views; // by document
    const CXmlNode layout = ParseXml(*plugin_->GetTextResource(DUDObject::Layout));
    for (const CXmlNode& document : layout.SelectNodes("//GroupDoc")) {
        for (const CXmlNode& child : document.GetChildren())
            views[document.GetAttribute("ID")].push_back(child);
        // The declared count has to follow the children, so adding a view means changing ViewCount
        // too.
        EXPECT_EQ(document.GetInt("ViewCount"), std::ssize(views[document.GetAttribute("ID")]));
    }
    // A place is a document ID and a zero-based index, separated by a comma. An unknown document
    // gets an empty list from the map, so it ends in an empty node just like an index past the
    // end.
    const auto find = [&](const CString& place) {
        const auto parts = Split(place, ",");
        const auto& found = views[parts[0]];
        const int index = ToInt(parts[1]);
        return index < std::ssize(found) ? found[static_cast<std::size_t>(index)] : CXmlNode();
    };
    for (const CXmlNode& document : layout.SelectNodes("//GroupDoc[@OrderBucket]"))
        EXPECT_EQ(find(document.GetAttribute("OrderBucket")).GetAttribute("Class"), "CViewTradeFolder");
    for (const CXmlNode& item : layout.SelectNodes("//MenuItem[@Url]")) {
        CXmlNode view = find(item.GetAttribute("Url"));
        // Stops before the tab is looked up, since an empty node has no children to index.
        ASSERT_TRUE(view) << item.ToText();
        // Param picks a tab inside the view, and the menu text is then compared with the
        // description of the tab instead of the view.
        if (const auto tab = item.FindAttribute("Param"))
            view = view.GetChildren().at(static_cast<std::size_t>(ToInt(*tab)));
        const CString text = item.GetAttribute("Text");
        // These two entries are worded differently from the views they open, so for them only the
        // existence of the view is checked.
        const bool isNamedOtherwise = text == "庫存明細" || text == "資產列表";
        EXPECT_TRUE(isNamedOtherwise || view.GetAttribute("Description") == text) << text;
    }
}

TEST_F(Object, CarriesColoursPictureAndTexts)
{
    // The number is fixed here, so a colour added or removed in the resource has to be counted
    // again.
    EXPECT_EQ(ParseXml(*plugin_->GetTextResource(DUDObject::ColorSet)).GetChildren("color").size(), 46u);
    for (const int index : {DUDObject::TradeBook, DUDObject::ViewSets})
        EXPECT_EQ(ParseXml(*plugin_->GetTextResource(index)).GetName(), "ZTConfig");
    EXPECT_EQ(plugin_->GetTextResource(4), nullptr);
    // The hexadecimal escape ends at the P, which is no hexadecimal digit, so the text is the byte
    // 89 followed by the three letters that begin a PNG file.
    EXPECT_TRUE(plugin_->LoadLogoBitmap().starts_with("\x89PNG"));
    EXPECT_EQ(GetTSObject(nullptr), 0);
}

TEST_F(Object, LayoutsComeInTheScriptOfTheRegion)
{
    // Drops every byte with its high bit set and leaves ASCII: the markup, the identifiers and the
    // numbers. Both scripts must agree in these, or a place or class name would differ between
    // regions.
    const auto withoutChinese = [](CString text) {
        std::erase_if(text, [](char byte) { return byte & 0x80; });
        return text;
    };
    for (const int index : {DUDObject::Layout, DUDObject::TradeBook, DUDObject::ViewSets}) {
        plugin_->SetEncoding("", true);
        const CString traditional = *plugin_->GetTextResource(index);
        plugin_->SetEncoding("", false);
        const CString simplified = *plugin_->GetTextResource(index);
        EXPECT_TRUE(traditional.find("證券帳務") != CString::npos && simplified.find("证券帐务") != CString::npos);
        EXPECT_TRUE(withoutChinese(simplified) == withoutChinese(traditional)) << index;
        // The narrow form of the code page has no traditional characters.
        const CString narrow = ToCodePage(simplified, "euc-cn", Missing::XmlReference);
        EXPECT_EQ(Find(narrow, "&#"), -1) << Mid(narrow, Find(narrow, "&#"), 8);
    }
}

TEST_F(Object, ConfigurationKeepsWhatItDoesNotName)
{
    EXPECT_TRUE(plugin_->Init("<TSInitData><StockOrderExpireTime>50</StockOrderExpireTime>"
                              "<FutureOrderExpireTime>60</FutureOrderExpireTime></TSInitData>"));
    // The -1 counts as not given and leaves the 50 alone. The empty element does count as given
    // and replaces the 60, but the result is held at the least permitted time.
    EXPECT_TRUE(plugin_->Init("<TSInitData><StockOrderExpireTime>-1</StockOrderExpireTime>"
                              "<FutureOrderExpireTime/></TSInitData>"));
    EXPECT_EQ(plugin_->GetStockOrderExpireTime(), 50);
    EXPECT_EQ(plugin_->GetFutureOrderExpireTime(), kLeastOrderExpireTime); // or he would hear that it is lost at once
    for (const char* broken : {"", "<TSInitData>", "<Other/>"})
        EXPECT_FALSE(plugin_->Init(broken));
}

TEST_F(Object, RefusesCommandsOfMarketsThatAreOff)
{
    // The server address is no web address, so a command that passes the market check fails
    // without reaching a network. Code 8003 means refused, while 8200 means that the command got
    // as far as asking.
    const auto code = [&](int flags, int group, int subCommand) {
        plugin_->Init("<TSInitData><StockServer>nowhere:</StockServer><Encrypt>0</Encrypt></TSInitData>");
        plugin_->SetMarketFlags(flags);
        CString result;
        DUDItemList items;
        plugin_->Execute(group, subCommand, {}, {}, {}, {}, result, &items);
        return items.code;
    };
    EXPECT_EQ(code(DUDObject::Overseas, 2, 4), 8003);
    EXPECT_EQ(code(DUDObject::Securities, 2, 4), 8200); // known, but its server is not
    // Group 1 does not depend on the market flags, so it gets past the check with all of them off.
    EXPECT_EQ(code(0, 1, 8), 8200);
    // With all flags on, 8003 still meets an unknown command in a known group and an unknown
    // group.
    EXPECT_EQ(code(0xFF, 2, 16), 8003);
    EXPECT_EQ(code(0xFF, 9, 1), 8003);
    // After Release a command fails without touching the caller's result, and a null item list is
    // accepted.
    plugin_->Release();
    CString result = "kept";
    EXPECT_EQ(plugin_->Execute(2, 4, {}, {}, {}, {}, result, nullptr), DUDObject::Failed);
    EXPECT_EQ(result, "kept");
}

// Without a server the address is the endpoint alone, which must not be taken for a host and sent a password.
TEST_F(Object, OnlyWebAddressesAreAsked)
{
    for (const char* server : {"", "127.0.0.1:1/", "ftp://127.0.0.1:1/"}) {
        CTSObject object;
        // With the flags on, the failure cannot come from the market check and must come from the
        // address.
        object.SetMarketFlags(0xFF);
        object.Init(Format("<TSInitData><HKStockServer>%s</HKStockServer><Encrypt>0</Encrypt></TSInitData>", server));
        CString result;
        DUDItemList items;
        object.Execute(5, 1, {}, {}, {}, {}, result, &items);
        EXPECT_EQ(items.description, "(E001)網路錯誤：代碼=[0]。") << server;
    }
}

// Answers of an independent reckoning. The server knows a customer by the bytes of the code page that he declares.
TEST_F(Object, AccountFieldsAreThoseThatServersExpect)
{
    const auto write = [](bool isBig5, const std::vector<DUDAccountRecord>& accounts, const CString& tag) {
        // The clock stands at 09:31:00 and the offset of 45 is taken off, which gives the 09:30:15
        // seen in s2.
        CTSObject object([] { return CTime(2026, 12, 26, 9, 31, 0); });
        object.SetEncoding("", isBig5);
        object.Init("<TSInitData><FieldKey>field-key</FieldKey></TSInitData>");
        object.SetMarketFlags(0xFF);
        object.SetClockOffset(45);
        object.SetClientTag(tag);
        object.SetClientInfo({"a", "b"}, {"c"}, "old");
        // The second call adds to the first: the lists become a,b and c,d without repeating b,
        // while the last argument replaces the old one.
        object.SetClientInfo({"b"}, {"d"}, "x y");
        TSSocketRequest request;
        CString result;
        object.PrepareSocketRequest(2, 10, accounts, {}, {}, {}, request, result, nullptr);
        return request.bytes;
    };
    const DUDAccountRecord other{.accountId = "A0", .userId = "U0", .password = "other", .branch = "B0"};
    DUDAccountRecord customer{.accountId = "A1", .userId = "王A1", .password = "中文pw", .branch = "B1"};
    EXPECT_EQ(write(true, {customer}, ""),
              "u0=A1&u1=B1&u4=Tx6c8oKl2g%3D%3D&u5=a%2Cb&u6=5&u7=0&u8=c%2Cd&u9=x+y"
              "&s0=y%2F6n%2Fk4%3D&s1=2LwVnPN3gkzEowbHSzHl5FAIHc8%3D&s2=20261226093015&p0=0");
    customer.channel = "7";
    // With two accounts u0 lists both IDs, but u1 is the branch of the last one. A channel of its
    // own replaces the 5 in u6, and the tag replaces the 0 in u7. The other code page changes u4,
    // s0 and s1, because the user name and the password contain Chinese characters.
    EXPECT_EQ(write(false, {other, customer}, "T"),
              "u0=A0%2CA1&u1=B1&u4=PWr204Kl2g%3D%3D&u5=a%2Cb&u6=7&u7=T&u8=c%2Cd&u9=x+y"
              "&s0=ovan%2Fk4%3D&s1=qqtQsefdLoEDIQwo4lRXC9sCUIY%3D&s2=20261226093015&p0=0");
}

// Whoever reads the logs must not be able to trade.
TEST_F(Object, LogsKeepNoSecret)
{
    const CTestFolder folder;
    // The folder is relative, and with the highest level mask the log receives as much as it can,
    // which is the hardest case for hiding something.
    KYLogInit({.folder = "Log", .levels = 255});
    const DUDAccountRecord customer{.accountId = "A1", .userId = "U1", .password = "secret-1"};
    const DUDSignature signature{.signature = "secret-2", .signedText = "secret-3"};
    const Question questions[] = {
        {.group = 2, .subCommand = 1, .accounts = {customer}, .signature = signature},
        {.group = 6, .subCommand = 1, .accounts = {customer}, .orderSets = {{"0", {.signature = signature}}}},
        {.group = 6, .subCommand = 5, .rows = {{"U1", "secret-4"}}, .endpoint = "eLogin"},
        {.group = 6, .subCommand = 5, .rows = {{"secret-5"}}, .endpoint = "eChangePwd"},
    };
    for (const Question& question : questions)
        Ask(question, "<Data AuthKey='secret-6'/>");
    Ask({.group = 6, .subCommand = 5, .endpoint = "eChangPwdTrust"}, "<Data>https://brux/secret-7?key=secret-8</Data>");
    // Closes the log first, so that what was written is in the files when they are read.
    KYLogFini();

    CString logs;
    for (const FileInfo& file : ListFiles("Log/*.log")) {
        CString log;
        ReadFile("Log/" + file.name, log);
        logs += log;
    }
    // These two lines prove that the requests and the link were logged at all. Without them an
    // empty log would satisfy the search for secrets.
    EXPECT_NE(logs.find("eLogin.aspx?*"), CString::npos) << logs;
    EXPECT_NE(logs.find("<Data>https://brux/*</Data>"), CString::npos) << logs;
    for (const char* secret : {"secret-1", "secret-2", "secret-3", "secret-4", "secret-5", "secret-7", "secret-8"})
        EXPECT_EQ(logs.find(secret), CString::npos) << logs;
    // Three parts mean two occurrences. The same answer was given to four questions, so it must
    // have been hidden for the login and the change of password.
    EXPECT_EQ(Split(logs, "secret-6").size(), 3u); // in the answers to the orders alone
}

// Each report of a busy day has all its orders asked again.
TEST_F(Object, LogsKeepTheBeginningOfALongAnswer)
{
    const CTestFolder folder;
    KYLogInit({.folder = "Log", .levels = 255});
    CString rows;
    for (int row = 0; row < 20'000; ++row)
        rows += Format("<Row OrderNo='A%05d' Msg='已取消'/>", row);
    Ask({.group = 6, .subCommand = 5, .endpoint = "eQueryAll"}, "<Data>" + rows + "</Data>");
    KYLogFini();
    CString log;
    for (const FileInfo& file : ListFiles("Log/*.log"))
        ReadFile("Log/" + file.name, log);
    EXPECT_NE(log.find("OrderNo='A00010'"), CString::npos) << log.substr(0, 1000);
    // A row takes 39 bytes in UTF-8, which makes 780,000 for 20,000 rows, so the log has to stay
    // below 7,800 bytes.
    EXPECT_LT(log.size(), rows.size() / 100);
}

// Somebody else's sending: what he gets, and what he brings back.
TEST_F(Object, PreparesAnOrderForAnotherSender)
{
    plugin_->SetMarketFlags(0xFF);
    // Without socket encryption the bytes stay readable and can be compared as text.
    plugin_->Init("<TSInitData><SocketEncrypt>0</SocketEncrypt><SocketTimeout>7</SocketTimeout></TSInitData>");
    TSSocketRequest request;
    CString result;
    DUDItemList items;
    const std::vector<DUDParamRow> rows = {{"", "0", "0", "1", "2330"}};
    EXPECT_EQ(plugin_->PrepareSocketRequest(2, 1, {}, {}, rows, {}, request, result, &items), DUDObject::Done);
    EXPECT_EQ(request.apiName + " " + request.bytes, "eOrder p0=&p1=0&p2=0&p3=B&p4=2330");
    EXPECT_EQ(request.timeout, 7);
    // Command 2/4 is known to Execute but cannot be prepared for a socket.
    EXPECT_EQ(plugin_->PrepareSocketRequest(2, 4, {}, {}, rows, {}, request, result, nullptr), DUDObject::Failed);

    // The sender puts the reply into the same request object, in place of the bytes that he sent.
    // A reply cut off in the middle of a tag is a failure, not an empty result.
    request.headers = {};
    request.bytes = "<Result><Data><Row OrderNo='A1'/></Data></Result>";
    EXPECT_EQ(plugin_->ReadSocketReply(2, 1, request, result, &items), DUDObject::Done);
    EXPECT_EQ(items.records.at(0)->Get(COrderRecord::OrderNo), "A1");
    request.bytes = "<Result";
    EXPECT_EQ(plugin_->ReadSocketReply(2, 1, request, result, &items), DUDObject::Failed);
}

TEST_F(Object, AFailureWhileAnOrderIsWrittenBecomesItsResult)
{
    // Declared before the object that keeps a pointer to it, so it is destroyed after that object.
    struct : ILmLotSize {
        int GetLotSize(const std::string&) override { throw std::runtime_error("no lots"); }
    } lots;
    CTSObject object;
    object.Init("<TSInitData/>");
    object.SetMarketFlags(0xFF);
    object.SetLotSizeSource(&lots);
    const std::vector<DUDParamRow> rows = {{"", "0", "0", "1", "2330", "1"}};
    TSSocketRequest request;
    CString result;
    DUDItemList sent, prepared;
    // The exception must not leave the plugin. Both ways of sending turn it into code 8001 and
    // mark it as an error on the client's side.
    EXPECT_EQ(object.Execute(2, 1, {}, {}, rows, {}, result, &sent), DUDObject::Failed);
    EXPECT_EQ(object.PrepareSocketRequest(2, 1, {}, {}, rows, {}, request, result, &prepared), DUDObject::Failed);
    for (const DUDItemList* items : {&sent, &prepared}) {
        EXPECT_EQ(items->code, 8001);
        EXPECT_TRUE(items->clientError);
    }
}

TEST_F(Object, EachMarketIsResetOnceADayAtItsOwnTime)
{
    CTime now(2026, 12, 26, 3, 0, 0); // after the time of securities, before that of futures
    CTSObject object([&] { return now; });
    // Moves the clock and lists the groups that are due. Groups 2 and 4 are asked twice, so a
    // reset that was reported a second time would show as a repeated digit. Groups 1, 3, 5 and 6
    // must stay silent.
    const auto due = [&](int day, int hour, int minute, int second) {
        now = CTime(2026, 12, day, hour, minute, second);
        CString groups;
        for (const int group : {1, 3, 5, 6, 2, 4, 2, 4})
            groups += object.IsResetDue(group) ? std::to_string(group) : "";
        return groups;
    };
    object.Init("<TSInitData><FutureResetTime>530</FutureResetTime></TSInitData>");
    EXPECT_EQ(due(26, 5, 29, 59), "");
    EXPECT_EQ(due(26, 5, 30, 0), "4");
    EXPECT_EQ(due(27, 1, 59, 59), "");
    EXPECT_EQ(due(27, 4, 0, 0), "2");
    // Futures were last reset on the 26th and missed 05:30 on the 27th, because nobody asked after
    // it. They are therefore still due at 02:00 on the 28th.
    EXPECT_EQ(due(28, 2, 0, 0), "24"); // asking late has not moved the time
}

// Without it the brokerage's gate forgets the customer while he only watches.
TEST_F(Object, TheConnectionIsCheckedOnceInAPeriod)
{
    // Declared before the server, whose handler writes into it by reference.
    std::vector<CString> asked;
    CAnswerServer server([&](const CString& request) {
        asked.push_back(Split(request, " ")[1]);
        return OkReply("");
    });
    plugin_->Init(Format("<TSInitData><StockServer>%s</StockServer><HKStockServer>%s</HKStockServer>"
                         "<HKStockTradeCheckPeriod>600</HKStockTradeCheckPeriod></TSInitData>",
                         server.GetAddress(),
                         server.GetAddress()));
    // Only the first question for group 5 reaches the server: the second falls within the period,
    // group 2 has a server but no period configured, and group 1 has neither.
    for (const int group : {5, 5, 2, 1})
        plugin_->CheckConnection(group);
    EXPECT_EQ(asked, std::vector<CString>{"//check.aspx"});
}
} // namespace
