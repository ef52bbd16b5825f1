// How requests and replies are encrypted. Both sides derive the keys from texts that come with the deployment.
#pragma once

#include "core/Http.h"
#include "core/Time.h"

#include <optional>
#include <vector>

class DUDCrypto
{
public:
    static constexpr std::size_t kKeyTexts = 32;

    DUDCrypto() = default;
    DUDCrypto(std::vector<CString> keyTexts, CString fieldKey);

    // The key of one moment: its day, and a number out of minute and second. Empty without all key texts.
    CString DeriveKeyText(int date, int timeIndex) const;

    // A form field that only the server can read. Empty when there is nothing to protect, or no key.
    CString ProtectField(std::string_view data, std::string_view keyPrefix) const;
    CString ReadField(std::string_view field, std::string_view keyPrefix) const; // the server's side of it

    // Adds the headers that let the other side find the key. Nothing without a key.
    std::optional<CString> Encrypt(std::string_view text, CTime now, HttpHeaders& headers) const;

    // Bytes that no header calls encrypted are handed back as they are.
    std::optional<CString> Decrypt(CString bytes, const HttpHeaders& headers) const;

private:
    std::vector<CString> keyTexts_;
    CString fieldKey_;
};

// The cipher of all this: the text with its closing zero byte.
CString EncryptText(std::string_view passphrase, std::string_view text);
