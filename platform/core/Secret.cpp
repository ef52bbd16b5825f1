/*
 * Encrypts small secrets with AES-256-GCM and decrypts them again, with a key kept in a file of
 * its own. ProtectSecret and RevealSecret both get the key through GetKey, which reads that file
 * and has MakeKey create it if need be, and both set up the cipher with Start. The stored form is
 * nonce, tag and encrypted bytes in a row, so the two functions must agree on that layout.
 */
#include "core/Secret.h"

#include "core/Cipher.h"
#include "core/File.h"
#include "core/Log.h"

#include <fcntl.h>
#include <memory>
#include <mutex>
#include <openssl/evp.h>
#include <unistd.h>

namespace
{
constexpr const char* kKeyFile = "Settings\\Secret.key";
constexpr int kKeySize = 32;
constexpr int kNonceSize = 12;
constexpr int kTagSize = 16;

const unsigned char* ToBytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* ToBytes(CString& text) { return reinterpret_cast<unsigned char*>(text.data()); }

// Never readable by others, not even for a moment, and never two keys when two programs start at once.
void MakeKey(const CString& place)
{
    // The key is written under a name with the process id and only then linked to its real place,
    // so that place never shows half a key. When another program was first, link fails with
    // EEXIST, its key stays, and GetKey reads that one.
    const CString beside = place + "-" + std::to_string(::getpid());
    const int file = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return;
    const CString key = RandomBytes(kKeySize);
    const bool written = ::write(file, key.data(), key.size()) == kKeySize && ::fsync(file) == 0;
    ::close(file);
    if (written && ::link(beside.c_str(), place.c_str()) != 0 && errno != EEXIST) LogLine("The key file can't be made");
    ::unlink(beside.c_str());
}

CString GetKey()
{
    static std::mutex lock;
    const std::scoped_lock guard(lock);
    CString key;
    if (ReadFile(kKeyFile, key) && key.size() != kKeySize) KeepAside(kKeyFile);
    if (key.size() != kKeySize) {
        MakeKey(MakePath(kKeyFile));
        ReadFile(kKeyFile, key);
    }
    return key;
}

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

Context Start(std::string_view key, std::string_view nonce, bool encrypt)
{
    Context context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    EVP_CipherInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, ToBytes(key), ToBytes(nonce), encrypt);
    return context;
}
} // namespace

CString ProtectSecret(std::string_view secret)
{
    const CString key = GetKey();
    if (key.size() != kKeySize) return {};
    const CString nonce = RandomBytes(kNonceSize);
    const Context context = Start(key, nonce, true);
    CString encrypted(secret.size(), '\0');
    CString tag(kTagSize, '\0');
    int size = 0;
    EVP_CipherUpdate(context.get(), ToBytes(encrypted), &size, ToBytes(secret), static_cast<int>(secret.size()));
    EVP_CipherFinal_ex(context.get(), ToBytes(encrypted) + size, &size);
    EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, tag.data());
    // A secret of 5 bytes becomes 12 + 16 + 5 = 33. Even an empty one gives 28, so an empty answer
    // can't be mistaken for an empty secret.
    return nonce + tag + encrypted;
}

bool RevealSecret(std::string_view protectedBytes, CString& secret)
{
    const CString key = GetKey();
    if (key.size() != kKeySize || protectedBytes.size() < kNonceSize + kTagSize) return false;
    CString tag(protectedBytes.substr(kNonceSize, kTagSize));
    const std::string_view encrypted = protectedBytes.substr(kNonceSize + kTagSize);
    const Context context = Start(key, protectedBytes.substr(0, kNonceSize), false);
    CString text(encrypted.size(), '\0');
    int size = 0;
    EVP_CipherUpdate(context.get(), ToBytes(text), &size, ToBytes(encrypted), static_cast<int>(encrypted.size()));
    // The final step compares the tag, so it must be set before that. Until it has agreed, the
    // decrypted text proves nothing, and the caller's `secret` stays as it was.
    EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, tag.data());
    if (EVP_CipherFinal_ex(context.get(), ToBytes(text) + size, &size) != 1) return false;
    secret = std::move(text);
    return true;
}
