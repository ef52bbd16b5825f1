/*
 * Drives the signing plug-in through ICAPlugin and compares its answers, error texts and
 * signatures with what certificates issued on the spot should give. A test issues what it needs
 * into kCertificateFolder, asks or signs, and then reads the outcome through the fixture's
 * helpers. The plug-in remembers things between calls: the last error, a kept text and the
 * certificate whose serial it reports. So Error and Verifies have to follow the call they judge.
 */
#include "LmProxy2/border/CAPlugin.h"
#include "authority/Authority.h"
#include "caplugin/CAClient.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"

namespace
{
// The folder is constructed before the constructor's body fetches the plug-in, and destroyed after
// the destructor's body has released it. Keep folder_ declared as a member for that order to hold.
class CAPlugin : public testing::Test
{
protected:
    CAPlugin() { GetCAPlugin(&plugin_); }
    ~CAPlugin() override { EXPECT_EQ(plugin_->Release(), 0); }

    // Returns void because ASSERT_TRUE leaves a function with a bare return. A failure ends this
    // helper but not the test that called it.
    static void Issue(NewCertificate order)
    {
        order.issuer = "Brux憑證中心";
        ASSERT_TRUE(IssueCertificate(kCertificateFolder, order));
    }
    // Leaves two certificates in the folder that cannot sign: KEYLESS has lost its .p12 file, and
    // DAMAGED has one with senseless contents.
    static void IssueWithoutKeys()
    {
        // Issues first and lists afterwards, as the file name has a part after the hyphen that the
        // test does not know. With no match, at(0) throws instead of handing on a wrong path.
        const auto getKey = [](const CString& person) {
            Issue({.person = person, .password = "pw"});
            const CString folder = kCertificateFolder;
            return folder + "/" + ListFiles(folder + "/" + person + "-*.p12").at(0).name;
        };
        ASSERT_TRUE(DeleteFile(getKey("KEYLESS")) && ReplaceFile(getKey("DAMAGED"), "half of it"));
    }
    // Joins text and code with a blank, as in "(5013) -4" at the end of a wrong password's
    // message. Empty when the plug-in reports no error.
    CString Error()
    {
        CString text;
        int code = 0;
        return plugin_->GetLastError(text, code) ? text + " " + std::to_string(code) : "";
    }
    // The parameter is a copy that the plug-in fills in, so one structure carries question and
    // answer. It expects acceptance; refused commands are tried on GetCertInfo directly.
    CAInfoData Ask(CAInfoData data)
    {
        EXPECT_TRUE(plugin_->GetCertInfo(data));
        return data;
    }

    // The serial is asked without naming a person, so the plug-in must have settled on a
    // certificate before, here by signing.
    bool Verifies(const CString& text, const CString& signature)
    {
        const CString serial = Ask({.command = CAInfoData::GetSerial}).text1;
        return FindSigner(kCertificateFolder, serial, text, signature).has_value();
    }

    CTestFolder folder_;
    ICAPlugin* plugin_ = nullptr;
};

TEST_F(CAPlugin, SignsWithTheCustomersOwnKey)
{
    Issue({.person = "A123456789", .password = "pw"});
    EXPECT_TRUE(plugin_->Init(""));
    CString signature;
    ASSERT_TRUE(plugin_->SignData("A123456789", "pw", "2|1", "buy 2330", signature)) << Error();
    EXPECT_TRUE(Verifies("buy 2330", signature));
    // One digit differs from the signed text, which must be enough to fail.
    EXPECT_FALSE(Verifies("buy 2331", signature));
    EXPECT_EQ(Error(), "");
    EXPECT_EQ(Ask({.command = CAInfoData::GetSerial}).text1.size(), 16u);

    // The lower-case name must find the same certificate, and the other form must be bound to its
    // text just as firmly.
    CString message;
    ASSERT_TRUE(plugin_->SignData("a123456789", "pw", "2", "buy 2330", message));
    EXPECT_GT(message.size(), signature.size()); // it carries text and certificate
    EXPECT_TRUE(Verifies("buy 2330", message));
    EXPECT_FALSE(Verifies("buy 2331", message));
}

TEST_F(CAPlugin, EveryReasonNotToSignHasItsText)
{
    // A marker: no refused call may touch the caller's signature, which the last line of the test
    // checks for all of them together.
    CString signature = "old";
    const auto sign = [&](const char* user, const char* password, const char* data = "x") {
        EXPECT_FALSE(plugin_->SignData(user, password, "2|1", data, signature));
        return Error();
    };
    plugin_->Init("");
    EXPECT_EQ(sign("NOBODY", "pw"), "找不到指定憑證(5010) -4");
    // Days count from today, so this one began nine days ago and ended two days ago.
    Issue({.person = "LATE", .password = "pw", .firstDay = -9, .lastDay = -2});
    EXPECT_EQ(sign("LATE", "pw"), "憑證已過期!請申請憑證或聯繫客服人員!(5011) -4");
    Issue({.person = "EARLY", .password = "pw", .firstDay = 2});
    EXPECT_EQ(sign("EARLY", "pw"), "尚未到達憑證啟用時間!憑證異常請聯繫客服人員!(5012) -4");
    Issue({.person = "GOOD", .password = "pw"});
    EXPECT_EQ(sign("GOOD", "wrong"), "憑證密碼錯誤!(5013) -4");
    EXPECT_EQ(sign("GOO", "pw"), "找不到指定憑證(5010) -4"); // somebody else, with a shorter name
    // A certificate without a usable key is reported like one that does not exist, not as a wrong
    // password.
    IssueWithoutKeys();
    EXPECT_EQ(sign("KEYLESS", "pw"), "找不到指定憑證(5010) -4");
    EXPECT_EQ(sign("DAMAGED", "pw"), "找不到指定憑證(5010) -4");
    // For empty arguments just the code is fixed; the wording before it is left open.
    EXPECT_TRUE(sign("", "pw").ends_with("-4"));
    EXPECT_TRUE(sign("GOOD", "").ends_with("-4"));
    EXPECT_TRUE(sign("GOOD", "pw", "").ends_with("-4"));
    EXPECT_EQ(signature, "old");
}

TEST_F(CAPlugin, DatesNeedNoPassword)
{
    // The value goes in as a number of days and comes back as the verdict.
    const auto expiry = [&](const char* subject, int days) {
        return Ask({.command = CAInfoData::CheckExpiry, .text1 = subject, .value = days}).value;
    };
    Issue({.person = "TEN", .password = "pw", .lastDay = 10});
    Issue({.person = "OLD", .password = "pw", .firstDay = -9, .lastDay = -2});
    Issue({.person = "NEXT", .password = "pw", .firstDay = 2});
    // With ten days left, a span of 14 gives the warning -1, and a span of 5 gives 1. An expired
    // one gives -2, and one that is missing or not yet valid gives 0.
    EXPECT_EQ(expiry("TEN", 14), -1);
    EXPECT_EQ(expiry("ten", 5), 1);
    EXPECT_EQ(expiry("OLD", 5), -2);
    EXPECT_EQ(expiry("NEXT", 5), 0);
    EXPECT_EQ(expiry("", 5), 0);
    IssueWithoutKeys();
    EXPECT_EQ(expiry("KEYLESS", 5), 0);
    EXPECT_EQ(expiry("DAMAGED", 5), 0) << "he learns it with his login, and not with his order";

    // TEN now has two certificates, ending in 10 and in 300 days. The search must answer with the
    // later end.
    Issue({.person = "TEN", .password = "pw", .lastDay = 300});
    const CAInfoData best = Ask({.command = CAInfoData::FindCertificate, .text1 = "TEN", .text2 = "x", .value = 1});
    EXPECT_EQ(best.value, 1);
    // 300 days are 25,920,000 seconds, which fits an int. The comparison takes the first ten
    // characters, the date without the time.
    const CTime end(CTime::GetCurrentTime().GetTime() + 300 * 24 * 60 * 60);
    EXPECT_EQ(best.text2.substr(0, 10), end.Format("%Y/%m/%d"));
    // Asked with 1, the search passes over an expired certificate; asked with 0, it finds the same
    // one.
    EXPECT_EQ(Ask({.command = CAInfoData::FindCertificate, .text1 = "OLD", .text2 = "x", .value = 1}).value, 0);
    EXPECT_EQ(Ask({.command = CAInfoData::FindCertificate, .text1 = "OLD", .text2 = "x", .value = 0}).value, 1);
    EXPECT_EQ(Ask({.command = CAInfoData::FindCertificate, .text1 = "TEN"}).value, 0);
}

TEST_F(CAPlugin, AnIdentityIsGoodWithAValidCertificateWhateverItsPassword)
{
    // The second text is "A1" and not the password "pw", and still the identity is accepted. The
    // first text then comes back as 16 characters, the length of a serial.
    Issue({.person = "A1", .password = "pw", .lastDay = 30});
    const CAInfoData good = Ask({.command = CAInfoData::CheckIdentity, .text1 = "A1", .text2 = "A1"});
    EXPECT_EQ(good.value, 1);
    EXPECT_EQ(good.text1.size(), 16u);
    const CAInfoData wrong = Ask({.command = CAInfoData::CheckIdentity, .text1 = "A", .text2 = "no"});
    EXPECT_EQ(wrong.value, 0);
    EXPECT_FALSE(wrong.text1.empty());
    EXPECT_EQ(wrong.text2, "no");
}

TEST_F(CAPlugin, ASearchIsEnoughToSignAfterwards)
{
    Issue({.person = "A1", .password = "pw"});
    CCAClient client; // that of the process may have been started by another test
    CString signature;
    // The certificate is already in the folder, so what is missing here is the search: the same
    // call succeeds after it.
    EXPECT_FALSE(client.SignText("A1", "pw", "2|1", "order", signature));
    EXPECT_TRUE(client.FindUserCertificate("A1", "pw", true));
    EXPECT_TRUE(client.SignText("A1", "pw", "2|1", "order", signature)) << client.GetErrorText();
}

TEST_F(CAPlugin, KeepsATextAndRefusesUnknownQuestions)
{
    Ask({.command = CAInfoData::RememberText, .text2 = "abc", .value = 1});
    EXPECT_EQ(Ask({.command = CAInfoData::RememberText}).text2, "abc");
    // A text that the caller brings along wins over the kept one.
    EXPECT_EQ(Ask({.command = CAInfoData::RememberText, .text2 = "own"}).text2, "own");
    for (const int command : {1, 2, 3, 8, -1}) {
        CAInfoData data{.command = command, .text1 = "a", .text2 = "b", .value = 7};
        EXPECT_FALSE(plugin_->GetCertInfo(data));
        // Joined into one string, the three fields show at once that a refused question left the
        // structure as it was.
        EXPECT_EQ(data.text1 + data.text2 + std::to_string(data.value), "ab7");
    }
    EXPECT_EQ(plugin_->ReservedCall(1, 2), 0);
    EXPECT_EQ(GetCAPlugin(nullptr), 0);
}

TEST_F(CAPlugin, SignsWhatItsSourceComposes)
{
    struct Source : ISignSource {
        explicit Source(CString composed) : text(std::move(composed)) {}
        // Covers three outcomes by its text: a composed text, false for an empty one, and an
        // exception that the plug-in has to turn into an error.
        bool ComposeSignText(std::string& target) override
        {
            if (text == "throw") throw std::runtime_error(text);
            target = text;
            return !text.empty();
        }
        CString text;
    };
    Issue({.person = "A1", .password = "pw"});
    plugin_->Init("");
    Source good("order"), bad(""), broken("throw");
    CString text, signature;
    EXPECT_TRUE(plugin_->GetStdSignString("A1", "pw", "2|1", &good, text, signature));
    EXPECT_TRUE(Verifies(text, signature));
    EXPECT_FALSE(plugin_->GetStdSignString("A1", "pw", "2|1", &bad, text, signature));
    EXPECT_TRUE(Error().ends_with("-1"));
    EXPECT_FALSE(plugin_->GetStdSignString("A1", "pw", "2|1", &broken, text, signature));
    EXPECT_EQ(Error(), "GetStdSignString error!! -4");
    EXPECT_FALSE(plugin_->GetStdSignString("A1", "pw", "2|1", nullptr, text, signature));
}
} // namespace
