#include "alerts/store/StrategyStoreProvider.h"

#include "KYSProxy/KYSTypes.h"
#include "KyJSON/KyJSON.h"
#include "base/LoginValues.h"
#include "base/Placeholders.h"
#include "core/Cipher.h"
#include "core/IniFile.h"
#include "core/UrlText.h"

namespace
{
constexpr int kParts = 4;

// Of this installation: the program has none of its own.
CString GetSeed() { return Trim(CIniFile("ky.ini").GetString("StrategyStore", "Seed")); }
} // namespace

bool EncryptForStrategyStore(const CString& message, const CString& seed, CString& encrypted)
{
    if (seed.empty()) return false;
    encrypted = UrlEncode(ToBase64(Rc4(Sha256(seed), message)));
    return true;
}

CStrategyStoreProvider::CStrategyStoreProvider() : userKey_("__FwC__")
{
    CString encrypted;
    if (EncryptForStrategyStore(GetLoginValue(LoginValue::UserID), GetSeed(), encrypted)) userKey_ += encrypted;
}

bool CStrategyStoreProvider::SplitURLList()
{
    if (urlList_.empty() || storeBase_.empty()) return false;
    urls_ = Split(urlList_, ";");
    return true;
}

CString CStrategyStoreProvider::GetPageURL(int part, const char* prefix) const
{
    if (std::ssize(urls_) < kParts) return {};
    const CString address = Replace(urls_[static_cast<std::size_t>(part)], prefix, "");
    const CString known = Replace(address, "[Kyro.STRATEGYSTORE]", storeBase_);
    return ExpandPlaceholders(Replace(Replace(known, "{0}", token_), "[KY.STRATEGYTOKEN]", token_));
}

// The key for market data goes to the brokerage's own hosts alone.
CString CStrategyStoreProvider::GetTokenURL() const
{
    if (std::ssize(urls_) < kParts) return {};
    CString address = Replace(Replace(urls_[0], "[Kyro.STRATEGYSTORE]", storeBase_), "Token:", "");
    address = Replace(Replace(address, "{0}", "[Kyro.RvKEY]"), "{1}", userKey_);
    return ExpandPlaceholders(Replace(address, "{2}", "[KY.KyroAPPID]"));
}

bool CStrategyStoreProvider::TakeTokenAnswer(const CString& answer)
{
    Json::Value root;
    if (!Json::Reader().parse(answer, root) || !root.isObject()) return false;
    const Json::Value &success = root["Success"], &result = root["Result"];
    if (!success.isBool() || !success.asBool() || !result.isObject() || !result["token"].isString()) return false;
    token_ = result["token"].asString();
    if (result["home"].isString() && result["logout"].isString()) {
        home_ = result["home"].asString();
        logout_ = result["logout"].asString();
    }
    return true;
}
