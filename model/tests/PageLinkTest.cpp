/*
 * Checks how the text of a link is split into kind, qualifier, path and query, and how it is put
 * together again. The second test takes one link through refused and accepted input in turn, so
 * its steps depend on each other.
 */
#include "model/PageLink.h"

namespace
{
TEST(PageLink, IsTakenApartAsItsUsersWriteIt)
{
    const struct {
        const char* text;
        LinkKind kind;
        const char* qualifier;
        const char* path;
        const char* query;
    } cases[] = {
        {"HTTP-F10://x", LinkKind::Profile, "", "x", ""},
        {"module://4?1,G00020?11", LinkKind::Module, "", "4", "1,G00020?11"},
        {"page://", LinkKind::Page, "", "", ""},
        {"page://[Kyro.RCFILE]\\自选 & <报价>", LinkKind::Page, "", "[Kyro.RCFILE]\\自选 & <报价>", ""},
        {"ohttp/help://a/b://c", LinkKind::OHttp, "help", "a/b://c", ""},
    };
    for (const auto& wanted : cases) {
        CPageLink link;
        ASSERT_TRUE(link.Parse(wanted.text)) << wanted.text;
        EXPECT_EQ(link.GetKind(), wanted.kind) << wanted.text;
        EXPECT_EQ(link.GetQualifier(), wanted.qualifier);
        EXPECT_EQ(link.GetUrlPath(), wanted.path);
        EXPECT_EQ(link.GetQuery(), wanted.query);
        EXPECT_EQ(link.GetUrl(), wanted.text);
    }
}

TEST(PageLink, WhatIsNoneLeavesTheFormerOne)
{
    CPageLink link;
    ASSERT_TRUE(link.Parse("page://A?b"));
    for (const char* text : {"", "page", "://x", "ftp://x", "/help://x", "ftp/help://x"})
        EXPECT_FALSE(link.Parse(text)) << text;
    EXPECT_FALSE(link.SetFromParts(LinkKind::OHttp, "x"));
    EXPECT_EQ(link.GetUrl(), "page://A?b");

    ASSERT_TRUE(link.SetFromParts(LinkKind::Module, "23", "1"));
    EXPECT_EQ(link.GetUrl(), "module://23?1");
    EXPECT_EQ(BuildLinkUrl(LinkKind::OHttps, "host/a"), "https://host/a");
    // A kind that can't be built from a path alone yields an empty text.
    EXPECT_EQ(BuildLinkUrl(LinkKind::Profile, "host/a"), "");
}
} // namespace
