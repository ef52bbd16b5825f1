/*
 * Checks the replacement of placeholders in paths and links, in both directions, and the limits on
 * it. The first test changes the user name between calls, because the results depend on the user
 * set at that moment. The second sets up a login with a known server and then checks which
 * addresses have the customer's data filled in.
 */
#include "base/Placeholders.h"
#include "KYSProxy/KYSProxy.h"
#include "base/UserFolders.h"
#include "core/Library.h"
#include "core/testing/TestFolder.h"
#include "edition/Language.h"

namespace
{
struct Expansion {
    const char* user;
    const char* text;
    const char* expanded;
};

TEST(Placeholders, TakeTheValuesOfTheCurrentUser)
{
    LoadLanguageLibrary(0);
    // An empty user takes a backslash away with the placeholder, so no double one is left. A plain
    // "\User\Page" gets the user's name inserted, but a path that already has it stays as it is.
    // The part after "|" is cut from the web link and kept in the page link.
    const Expansion cases[] = {
        {"u", "\\[Kyro.USER]\\Page\\a.kyp", "\\User\\u\\Page\\a.kyp"},
        {"", "\\[Kyro.USER]\\Page\\a.kyp", "\\User\\Page\\a.kyp"},
        {"u", "\\User\\Page\\a.kyp", "\\User\\u\\Page\\a.kyp"},
        {"u", "\\User\\u\\User\\a.kyp", "\\User\\u\\User\\a.kyp"},
        {"u", "\\[Kyro.USER]\\a.tmp", "\\[Kyro.USER]\\a.tmp"},
        {"", "[KY.KyroAPPID]-[KY.KyroAPPID]", "KYROBRUXAP-KYROBRUXAP"},
        {"", "[Kyro.SYMBOL] [Kyro.SYMBOLUNEXCH]", "2330.TW|x 2330"},
        {"", "[Kyro.DEFSYMBOL0] [Kyro.DEFSYMBOL1]", "2330.TW [Kyro.DEFSYMBOL1]"},
        {"", "ohttps://host/a|remark", "ohttps://host/a"},
        {"", "page://a|b", "page://a|b"},
    };
    for (const Expansion& each : cases) {
        SetUserName(each.user);
        EXPECT_EQ(ExpandPlaceholders(each.text, "2330.TW|x"), each.expanded) << each.text;
    }
    SetUserName("u");
    const CString path = GetProgramFolder() + "\\User\\u\\Page\\a.kyp";
    EXPECT_EQ(CollapsePlaceholders(path), "[Kyro.INSTALLFOLDER]\\[Kyro.USER]\\Page\\a.kyp");
    EXPECT_EQ(ExpandPlaceholders(CollapsePlaceholders(path)), path);
    // The link is collapsed while "u" is set and expanded under "v", so it must lead to the folder
    // of "v".
    const CString stored = CollapsePlaceholders("page://" + GetUserPageFolder() + "\\a.kyp");
    SetUserName("v");
    EXPECT_EQ(ExpandPlaceholders(stored), "page://User\\v\\Page\\a.kyp");
    SetUserName("");
    EXPECT_EQ(GetRcFileName("[Kyro.RCFILE]\\HOME"), "HOME");
    // The placeholder counts only at the very start; otherwise the result is empty.
    EXPECT_EQ(GetRcFileName("x[Kyro.RCFILE]\\HOME"), "");
}

// A link may come from anybody: with a page, a list of bookmarks, or the settings of a friend.
TEST(Placeholders, TellOnlyTheOwnServerWhoTheCustomerIs)
{
    const CTestFolder folder;
    LoadLanguageLibrary(0);
    KYSDefaultLogin("<Login><Data><HTMLServer>pages.example</HTMLServer></Data></Login>");
    KYSSetUserInfo(LoginValue::RealTimeKey, "key");
    KYSSetUserInfo(LoginValue::UserID, "A123");
    // True means that the address may learn the customer's data. Neither the prefix nor the name
    // alone decides: "http2" passes with the own host and fails with another, and the own host
    // fails on port 8443 or when it appears only in the path.
    const std::pair<CString, bool> places[] = {
        {"https://[Kyro.HTMLSERVER]/a", true},
        {"http-F10://Pages.example/a", true},
        {"http2://pages.example/a", true},
        {"ohttps/help://pages.example/a", true},
        {"module://7", true},
        {"http://pages.example/a", false},
        {"OHTTP://pages.example/a", false},
        {"https://pages.example:8443/a", false},
        {"https://other.example/pages.example/a", false},
        {"HTTP-F10://other.example/a", false},
        {"http2://other.example/a", false},
        {"ohttps/https://other.example/a", false},
        {"https@http://pages.example/a", false},
    };
    const CString asked = "?[Kyro.RvKEY]&[KY.USERID]&[Kyro.INSTALLFOLDER]&\\[Kyro.USER]\\";
    for (const auto& [place, learns] : places) {
        const CString link = ExpandPlaceholders(place + asked);
        EXPECT_EQ(Find(link, "?key&A123&" + GetProgramFolder()) >= 0, learns) << link;
        // A refused address keeps the whole tail as typed, even the user's folder.
        EXPECT_EQ(link.ends_with(asked), !learns) << link;
    }
    // The application and the symbol say nothing about the customer, so they are filled in for
    // another server too, while the key stays a placeholder.
    EXPECT_EQ(ExpandPlaceholders("ohttp://other.example/[KY.KyroAPPID]?[Kyro.SYMBOL]&[Kyro.RvKEY]|remark", "2330.TW"),
              "ohttp://other.example/KYROBRUXAP?2330.TW&[Kyro.RvKEY]");
    KYSDefaultLogin("<Data/>");
}
} // namespace
