/*
 * Fixes the key texts, protected fields and encrypted bodies that a crypto object makes from 32
 * key lines and an identifier. Encrypt leaves the name of its key in a header and Decrypt looks it
 * up there, so a round trip needs the same headers as well as the same lines.
 */
#include "protocol/Crypto.h"
#include "core/Cipher.h"

namespace
{
DUDCrypto MakeCrypto()
{
    std::vector<CString> lines;
    for (int i = 0; i < 32; ++i)
        lines.push_back(Format("line number %d of the key texts", i));
    return {lines, "0f1e2d3c-4b5a-6978-8796-a5b4c3d2e1f0"};
}

// Answers of an independent reckoning: servers that stand must be able to read us.
TEST(Crypto, KeysAndProtectedFieldsAreThoseThatServersDerive)
{
    const DUDCrypto crypto = MakeCrypto();
    EXPECT_EQ(crypto.DeriveKeyText(20261226, 40), "WVXMZMaSqjYOYdG7");
    EXPECT_EQ(crypto.DeriveKeyText(20261226, 8), "7KJfnyfQl2DMuS+y");
    EXPECT_EQ(crypto.ProtectField("secret", ""), "ViI7V/+zeg==");
    EXPECT_EQ(crypto.ProtectField("A123", "20261226093015"), "Lw41/Fg=");
    // An empty field stays empty, and without key lines a filled one gives an empty text too.
    EXPECT_EQ(crypto.ProtectField("", ""), "");
    EXPECT_EQ(DUDCrypto().ProtectField("secret", ""), "");
}

TEST(Crypto, ABodyIsEncryptedWithTheKeyOfItsMinute)
{
    HttpHeaders headers;
    const auto bytes = MakeCrypto().Encrypt("u0=1&Enc=M1", CTime(2026, 12, 26, 9, 30, 15), headers);
    ASSERT_TRUE(bytes);
    EXPECT_EQ(ToHex(*bytes), "be6483c90e4b03d44b209f86");
    EXPECT_EQ(*headers.Find("X-ZT-EncKey"), "20261226-45");
    EXPECT_EQ(MakeCrypto().Decrypt(*bytes, headers), "u0=1&Enc=M1");
    EXPECT_FALSE(DUDCrypto().Encrypt("u0=1", CTime(), headers));
}

TEST(Crypto, OnlyAReplyThatSaysSoIsDecrypted)
{
    // A key header alone changes nothing: the text comes back as it is. Once the method is named
    // too, a key that is not two plain numbers around a dash makes Decrypt fail.
    const DUDCrypto crypto = MakeCrypto();
    HttpHeaders headers;
    headers.Set("X-ZT-EncKey", "20261226-45");
    EXPECT_EQ(crypto.Decrypt("<Result/>", headers), "<Result/>");
    headers.Set("X-ZT-EncMethod", "M1");
    for (const char* key : {"20261226", "-5-3", "x-3", "20261226-"}) {
        headers.Set("X-ZT-EncKey", key);
        EXPECT_FALSE(crypto.Decrypt("<Result/>", headers)) << key;
    }
}
} // namespace
