#include "base/Placeholders.h"
#include "base/UserFolders.h"
#include "core/Library.h"
#include "program/Language.h"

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
    const CString stored = CollapsePlaceholders("page://" + GetUserPageFolder() + "\\a.kyp");
    SetUserName("v");
    EXPECT_EQ(ExpandPlaceholders(stored), "page://User\\v\\Page\\a.kyp");
    SetUserName("");
    EXPECT_EQ(GetRcFileName("[Kyro.RCFILE]\\HOME"), "HOME");
    EXPECT_EQ(GetRcFileName("x[Kyro.RCFILE]\\HOME"), "");
}
} // namespace
