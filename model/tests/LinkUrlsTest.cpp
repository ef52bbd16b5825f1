/*
 * Tests the addresses built for three link kinds, one of them empty, and that a help address
 * parses back as help.
 */
#include "model/LinkUrls.h"

TEST(LinkUrls, WhatOpensOutsideGetsItsPlainSchemeBack)
{
    EXPECT_EQ(BuildLinkUrl(LinkKind::OHttps, "host/a"), "https://host/a");
    EXPECT_EQ(BuildLinkUrl(LinkKind::Page, "HOME", "2330.TW"), "page://HOME?2330.TW");
    EXPECT_EQ(BuildLinkUrl(LinkKind::Profile, "host/a"), "");

    CPageLink help;
    ASSERT_TRUE(help.Parse(BuildHelpUrl("host/a", "b")));
    EXPECT_EQ(help.GetQualifier(), "help");
}
