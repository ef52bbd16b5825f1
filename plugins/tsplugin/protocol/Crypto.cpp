#include "protocol/Crypto.h"

#include "core/Cipher.h"

#include <algorithm>
#include <charconv>

namespace
{
constexpr const char* kMethodHeader = "X-ZT-EncMethod";
constexpr const char* kKeyHeader = "X-ZT-EncKey";
constexpr const char* kMethod = "M1";

CString Reversed(CString text)
{
    std::ranges::reverse(text);
    return text;
}

// Sixteen letters out of the middle of the seed's own cipher text.
CString Stretch(const CString& seed)
{
    constexpr std::size_t kLength = 16;
    const CString first = Reversed(ToBase64(EncryptText(seed, seed)));
    const CString second = Reversed(ToBase64(EncryptText(seed, first)));
    return second.size() < kLength ? second : second.substr((second.size() - kLength) / 2, kLength);
}

bool ReadNumber(std::string_view text, int& number)
{
    return std::from_chars(text.data(), text.data() + text.size(), number).ec == std::errc() && number >= 0;
}
} // namespace

CString EncryptText(std::string_view passphrase, std::string_view text)
{
    return Rc4(Rc4Key40(passphrase), CString(text) + '\0');
}

DUDCrypto::DUDCrypto(std::vector<CString> keyTexts, CString fieldKey)
    : keyTexts_(std::move(keyTexts)), fieldKey_(std::move(fieldKey))
{
}

CString DUDCrypto::DeriveKeyText(int date, int timeIndex) const
{
    if (keyTexts_.size() != kKeyTexts) return {};
    const CString& line = keyTexts_[static_cast<std::size_t>(timeIndex) % kKeyTexts];
    return Stretch(Format("%08d-%d-%s", date, timeIndex, line));
}

CString DUDCrypto::ProtectField(std::string_view data, std::string_view keyPrefix) const
{
    if (data.empty() || fieldKey_.empty()) return {};
    return ToBase64(EncryptText(Stretch(CString(keyPrefix) + fieldKey_), data));
}

CString DUDCrypto::ReadField(std::string_view field, std::string_view keyPrefix) const
{
    CString bytes;
    if (!FromBase64(field, bytes) || bytes.empty()) return {};
    const CString text = Rc4(Rc4Key40(Stretch(CString(keyPrefix) + fieldKey_)), bytes);
    return text.substr(0, text.find('\0'));
}

std::optional<CString> DUDCrypto::Encrypt(std::string_view text, CTime now, HttpHeaders& headers) const
{
    const int timeIndex = now.GetMinute() + now.GetSecond();
    const CString key = DeriveKeyText(now.GetDate(), timeIndex);
    if (key.empty()) return std::nullopt;
    headers.Set(kMethodHeader, kMethod);
    headers.Set(kKeyHeader, Format("%d-%d", now.GetDate(), timeIndex));
    return EncryptText(key, text);
}

std::optional<CString> DUDCrypto::Decrypt(CString bytes, const HttpHeaders& headers) const
{
    const CString* method = headers.Find(kMethodHeader);
    if (!method || *method != kMethod) return bytes;

    const CString* id = headers.Find(kKeyHeader);
    const auto dash = id ? id->find('-') : CString::npos;
    int date = 0, timeIndex = 0;
    if (dash == CString::npos || !ReadNumber(std::string_view(*id).substr(0, dash), date) ||
        !ReadNumber(std::string_view(*id).substr(dash + 1), timeIndex))
        return std::nullopt;
    const CString key = DeriveKeyText(date, timeIndex);
    if (key.empty() || bytes.empty()) return std::nullopt;
    CString text = Rc4(Rc4Key40(key), bytes);
    text.resize(std::min(text.find('\0'), text.size()));
    return text;
}
