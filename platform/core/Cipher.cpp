/*
 * Wraps OpenSSL's digests, password hash and random bytes, and does RC4, hexadecimal and base64
 * reading by hand. Results are returned as strings that may hold zero bytes. Where OpenSSL reports
 * a failure of a digest, a password hash or random bytes, an exception is thrown, so no half-made
 * value gets out; FromBase64 answers false instead.
 */
#include "core/Cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <array>
#include <numeric>
#include <stdexcept>
#include <utility>

namespace
{
CString Digest(const EVP_MD* kind, std::string_view bytes)
{
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
    unsigned int length = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest.data(), &length, kind, nullptr))
        throw std::runtime_error("the cipher library knows no such digest");
    // The array has room for the longest digest; only the bytes in use are returned.
    return CString(reinterpret_cast<const char*>(digest.data()), length);
}

constexpr std::string_view kBase64Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
} // namespace

CString Md5(std::string_view bytes) { return Digest(EVP_md5(), bytes); }
CString Sha1(std::string_view bytes) { return Digest(EVP_sha1(), bytes); }
CString Sha256(std::string_view bytes) { return Digest(EVP_sha256(), bytes); }

// By hand, because the cipher library only offers it with a provider that is not installed everywhere.
CString Rc4(std::string_view key, std::string_view bytes)
{
    // An empty key would make the key index below divide by zero.
    if (key.empty()) return {};
    std::array<std::uint8_t, 256> state;
    std::iota(state.begin(), state.end(), std::uint8_t{0});
    std::uint8_t j = 0;
    for (std::size_t i = 0; i < state.size(); ++i) {
        // Sums wrap at 256 by the cast to one byte, as the cipher demands. A short key is repeated
        // over all 256 places.
        j = static_cast<std::uint8_t>(j + state[i] + static_cast<std::uint8_t>(key[i % key.size()]));
        std::swap(state[i], state[j]);
    }

    CString result(bytes);
    std::uint8_t i = 0;
    j = 0;
    for (char& byte : result) {
        // The index is raised before use, so the first byte takes place 1; after 255 it wraps to
        // 0.
        j = static_cast<std::uint8_t>(j + state[++i]);
        std::swap(state[i], state[j]);
        byte = static_cast<char>(byte ^ state[static_cast<std::uint8_t>(state[i] + state[j])]);
    }
    return result;
}

// The eleven zeros count as key bytes: the five bytes alone would give another cipher stream.
CString Rc4Key40(std::string_view passphrase) { return Md5(passphrase).substr(0, 5) + CString(11, '\0'); }

CString HashPassword(std::string_view password, std::string_view salt)
{
    constexpr std::uint64_t kRounds = 16384;
    constexpr std::uint64_t kBlockSize = 8;
    // The work needs about 128 * 16384 * 8 bytes, which is 16 MiB. The limit must stay above that,
    // or the call fails. Changing rounds or block size changes every hash.
    constexpr std::uint64_t kMemory = 32 << 20;
    CString hash(32, '\0');
    if (EVP_PBE_scrypt(password.data(),
                       password.size(),
                       reinterpret_cast<const unsigned char*>(salt.data()),
                       salt.size(),
                       kRounds,
                       kBlockSize,
                       1,
                       kMemory,
                       reinterpret_cast<unsigned char*>(hash.data()),
                       hash.size()) != 1)
        throw std::runtime_error("a password can't be hashed");
    return hash;
}

CString RandomBytes(int count)
{
    CString bytes(static_cast<std::size_t>(count), '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), count) != 1)
        throw std::runtime_error("no random bytes");
    return bytes;
}

CString ToHex(std::string_view bytes)
{
    constexpr std::string_view kDigits = "0123456789abcdef";
    CString text;
    text.reserve(2 * bytes.size());
    for (const char byte : bytes) {
        // The cast comes before the shift, since a char may be negative: 0xE5 gives 'e' and then
        // '5'.
        text += kDigits[static_cast<std::uint8_t>(byte) >> 4];
        text += kDigits[byte & 15];
    }
    return text;
}

CString ToBase64(std::string_view bytes)
{
    // Each started group of three bytes takes four letters: 4 bytes give (4 + 2) / 3 * 4 = 8.
    // EVP_EncodeBlock also writes a closing zero, which falls on the string's own terminator.
    CString text((bytes.size() + 2) / 3 * 4, '=');
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                    reinterpret_cast<const unsigned char*>(bytes.data()),
                    static_cast<int>(bytes.size()));
    return text;
}

bool FromBase64(std::string_view text, CString& bytes)
{
    CString result;
    unsigned int bits = 0;
    int letters = 0, padding = 0;
    for (const char letter : text) {
        if (letter == ' ' || letter == '\r' || letter == '\n' || letter == '\t') continue;
        const auto value = letter == '=' ? 0 : kBase64Letters.find(letter);
        if (value == std::string_view::npos || (padding > 0 && letter != '=')) return false;
        padding += letter == '=';
        // Four letters of 6 bits make three bytes. "TWE=" gives 'M', 'a' and a zero byte, and the
        // one padding sign takes that last byte off again below. Older bits move out at the top.
        bits = bits << 6 | static_cast<unsigned int>(value);
        if (++letters % 4 == 0) {
            for (const int shift : {16, 8, 0})
                result += static_cast<char>(bits >> shift & 0xFF);
        }
    }
    // The caller's bytes are only replaced once the whole text has proved good.
    if (letters % 4 != 0 || padding > 2) return false;
    result.erase(result.size() - static_cast<std::size_t>(padding));
    bytes = std::move(result);
    return true;
}
