/*
 * Sends commands of groups 1 and 2 through Ask and looks at both directions: the endpoint and form
 * that went out, and the result or refusal that came back. The answers are handed on as XML or
 * character data, so the expected texts also fix the quotes, the order and what is dropped on the
 * way.
 */
#include "Asked.h"

namespace
{
TEST(Accounts, PagesAndNoticesComeAsTheServerWroteThem)
{
    // The second page is put together from two marked parts and an escaped middle to a]]>b, and is
    // then cut anew for the result. CA entries with a missing or empty Type fall away. An answer
    // without CA entries is refused, but one whose entries all fall away is not.
    const struct {
        int group;
        int subCommand;
        const char* answer;
        const char* info; // null: the answer is refused
    } kCases[] = {
        {1, 10, "&lt;b&gt;頁&lt;/b&gt;", "<Info><Data><![CDATA[<b>頁</b>]]></Data></Info>"},
        {1, 11, "<![CDATA[a]]>]]&gt;<![CDATA[b]]>", "<Info><Data><![CDATA[a]]]]><![CDATA[>b]]></Data></Info>"},
        {1, 8, "<Data OK='1'><M>a</M></Data>", "<Info><Data OK=\"1\"><M>a</M></Data></Info>"},
        {2, 21, "<Data>一</Data><Data/>", "<Info><Data>一</Data></Info>"},
        {2, 49, "", nullptr},
        {2, 20, "<Data Q='1'><Row/></Data>", "<Info><Data Q=\"1\"><Row/></Data></Info>"},
        {2, 20, "", nullptr},
        {2, 25, "<Data/>", "<Info><Data/></Info>"},
        {2, 25, "", nullptr},
        {1,
         9,
         "<Data><CA Type='1'/><CA Type=''/><CA Type='2' N='3'/></Data>",
         "<Info><Data><CA Type=\"1\"/><CA Type=\"2\" N=\"3\"/></Data></Info>"},
        {1, 9, "<Data><CA/></Data>", "<Info><Data></Data></Info>"},
        {1, 9, "<Data/>", nullptr},
    };
    for (const auto& [group, subCommand, answer, info] : kCases) {
        const Asked asked = Ask({.group = group, .subCommand = subCommand}, answer);
        EXPECT_EQ(asked.items.code, info ? 0 : 8200) << answer;
        const CString told = info ? asked.result : asked.items.description;
        EXPECT_NE(told.find(info ? info : "(E004)"), CString::npos) << told;
    }
}

// Their answers all look alike, so only the endpoint tells that the right one was fetched.
TEST(Accounts, EachPageAndNoticeHasItsEndpoint)
{
    const std::tuple<int, int, const char*> kCases[] = {
        {1, 8, "eCASignCheck.aspx"},
        {1, 9, "eCAStatusCheck.aspx"},
        {1, 10, "eAccountStatusHtm.aspx"},
        {1, 11, "eQueryAccountHtm.aspx"},
        {2, 20, "eQuota.aspx"},
        {2, 21, "eCaveator.aspx"},
        {2, 25, "eGainlist.aspx"},
        {2, 49, "eCaveatorGroup.aspx"},
    };
    // One answer serves all commands here; it holds a CA because command 9 of group 1 refuses an
    // answer without one.
    for (const auto& [group, subCommand, endpoint] : kCases)
        EXPECT_EQ(Ask({.group = group, .subCommand = subCommand}, "<Data><CA/></Data>").endpoint, endpoint);
}

TEST(Accounts, ASignatureCheckSendsTheSignatureAlone)
{
    const DUDSignature signature{
        .signature = "sig", .signedText = "text", .signer = "who", .caType = "2", .serial = "0a"};
    // The row x must not be sent. The whole form is compared, so one field too many fails as well.
    const Asked check = Ask({.group = 1, .subCommand = 8, .rows = {{"x"}}, .signature = signature}, "<Data/>");
    EXPECT_EQ(check.form, (std::map<CString, CString>{{"p0", "2"}, {"p1", "sig"}, {"p2", "text"}, {"p3", "0a"}}));

    const Asked other = Ask({.group = 1, .subCommand = 9, .signature = signature}, "<Data><CA/></Data>");
    EXPECT_EQ(other.form.at("ca0") + other.form.at("ca1") + other.form.at("ca5"), "2sigwho");
    EXPECT_FALSE(other.form.contains("ca4"));
}

TEST(Accounts, ContactsGoOutRowByRow)
{
    // The number of rows goes first, then the values of one row after the other.
    EXPECT_EQ(Ask({.group = 2, .subCommand = 51, .rows = {{"9A", "1"}, {"9A", "2"}}}, "").GetValues(), "2|9A|1|9A|2");
}
} // namespace
