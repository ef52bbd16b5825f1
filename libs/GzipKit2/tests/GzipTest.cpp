#include "GzipKit2/GzipKit2.h"

namespace
{
// "abc" as the usual command packs it.
const CString kAbc("\x1f\x8b\x08\0\0\0\0\0\0\x03\x4b\x4c\x4a\x06\0\xc2\x41\x24\x35\x03\0\0\0", 23);

TEST(Gzip, WhatWasPackedComesBack)
{
    CString text;
    EXPECT_TRUE(GzipKit2A(kAbc, text));
    EXPECT_EQ(text, "abc");
    const CString large(5'000'000, 'x');
    for (const CString& original : {CString(), CString("a\0b", 3), large}) {
        EXPECT_TRUE(GzipKit2A(A2Gzip(original), text));
        EXPECT_TRUE(text == original);
    }
}

TEST(Gzip, DamagedDataAndBombsAreRefused)
{
    CString text = "kept";
    CString wrongSum = kAbc;
    wrongSum[16] ^= 1;
    for (const CString& broken : {CString(), CString("abc"), kAbc.substr(0, 14), wrongSum}) {
        EXPECT_FALSE(GzipKit2A(broken, text));
    }
    EXPECT_FALSE(GzipKit2A(A2Gzip(CString((64 << 20) + 1, ' ')), text));
    EXPECT_EQ(text, "kept");
}
} // namespace
