/*
 * Checks digests, RC4, the password hash and Base64 against fixed answers, and that decoding
 * undoes encoding.
 */
#include "core/Cipher.h"

namespace
{
// The examples that the standards themselves give.
TEST(Cipher, DigestsGiveTheKnownAnswers)
{
    EXPECT_EQ(ToHex(Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(ToHex(Sha1("abc")), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(ToHex(Md5("")), "d41d8cd98f00b204e9800998ecf8427e");
}

TEST(Cipher, Rc4GivesTheKnownAnswers)
{
    EXPECT_EQ(ToHex(Rc4("Key", "Plaintext")), "bbf316e8d940af0ad3");
    EXPECT_EQ(ToHex(Rc4("Wiki", "pedia")), "1021bf0420");
    // RC4 is its own inverse, so the same call with the same key decrypts.
    EXPECT_EQ(Rc4("Key", Rc4("Key", "下單")), "下單");
    // The first five bytes of the MD5 of "abc", filled up with zeros to 16.
    EXPECT_EQ(ToHex(Rc4Key40("abc")), "900150983c0000000000000000000000");
}

TEST(Cipher, PasswordsGiveTheKnownHash)
{
    EXPECT_EQ(ToHex(HashPassword("pleaseletmein", "SodiumChloride")),
              "7023bdcb3afd7348461c06cd81fd38ebfda8fbba904f8e3ea9b543f6545da1f2");
}

TEST(Cipher, Base64GoesThereAndBack)
{
    // One byte over a group of three gives two padding signs, two bytes give one, and a whole
    // group none.
    const std::pair<CString, CString> kCases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {CString("\0\xFF\x10", 3), "AP8Q"}};
    for (const auto& [bytes, text] : kCases) {
        EXPECT_EQ(ToBase64(bytes), text);
        CString back = "old";
        EXPECT_TRUE(FromBase64(text, back));
        EXPECT_EQ(back, bytes);
    }
    CString bytes = "kept";
    // Line breaks between and behind the groups are skipped.
    EXPECT_TRUE(FromBase64("Zm9v\r\nZm8=\n", bytes));
    EXPECT_EQ(bytes, "foofo");
    // Wrong padding, text after padding, a foreign sign and a cut group all fail, and leave the
    // output as it was.
    for (const char* broken : {"Zg=", "Z===", "Zg==Zg==", "Zm9*", "Zm9vZ"}) {
        EXPECT_FALSE(FromBase64(broken, bytes)) << broken;
        EXPECT_EQ(bytes, "foofo");
    }
}
} // namespace
