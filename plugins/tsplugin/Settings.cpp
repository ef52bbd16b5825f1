/*
 * Fills the settings from XML through two tables that pair an element's name with a member, so a
 * simple setting needs one more line in a table. What falls back on another setting is read after
 * the tables, when that one has its final value. The root's name is checked before anything is
 * written.
 */
#include "tsplugin/Settings.h"

#include "LmProxy2/border/TradePlugin.h"
#include "core/Xml.h"

#include <charconv>

namespace
{
struct TextKey {
    const char* name;
    CString TSSettings::*setting;
};
constexpr TextKey kTexts[] = {
    {"StockServer", &TSSettings::stockServer},
    {"HKStockServer", &TSSettings::hongKongServer},
    {"EncryptMethod", &TSSettings::encryptMethod},
    {"KYSEncryptMethod", &TSSettings::kysEncryptMethod},
    {"FieldKey", &TSSettings::fieldKey},
};

struct NumberKey {
    const char* name;
    int TSSettings::*setting;
};
constexpr NumberKey kNumbers[] = {
    {"StockTradeCheckPeriod", &TSSettings::stockCheckPeriod},
    {"HKStockTradeCheckPeriod", &TSSettings::hongKongCheckPeriod},
    {"StockPwdLevel", &TSSettings::stockPasswordLevel},
    {"FuturePwdLevel", &TSSettings::futurePasswordLevel},
    {"HKPwdLevel", &TSSettings::hongKongPasswordLevel},
    {"Encrypt", &TSSettings::encrypt},
    {"LogLevel", &TSSettings::logLevel},
    {"SocketOrder", &TSSettings::socketOrder},
    {"SocketEncrypt", &TSSettings::socketEncrypt},
    {"StockOrderExpireTime", &TSSettings::stockOrderExpireTime},
    {"FutureOrderExpireTime", &TSSettings::futureOrderExpireTime},
    {"StockResetTime", &TSSettings::stockResetTime},
    {"FutureResetTime", &TSSettings::futureResetTime},
    {"KYSEncrypt", &TSSettings::kysEncrypt},
};

// Reads whole numbers without a sign. "12a", "-5" and a number too large for an int leave the
// value alone and give false, as a missing element does. An empty element is different: it sets 0
// and gives true.
bool ReadNumber(const CXmlNode& root, const char* name, int& value)
{
    const CXmlNode element = root.SelectSingleNode(name);
    if (!element) return false;
    const CString text(element.GetText());
    int number = 0;
    const auto end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number);
    if (!text.empty() && (read.ptr != end || read.ec != std::errc() || text[0] == '-')) return false;
    value = number;
    return true;
}

void ReadTimeouts(const CXmlNode& root, const CString& kind, TSSettings::Timeouts& timeouts)
{
    ReadNumber(root, (kind + "Timeout").c_str(), timeouts.query);
    // A missing trade timeout takes the query timeout and not its own earlier value. With
    // HttpTimeout at 60 and nothing else, all three become 60.
    if (!ReadNumber(root, ("Trade" + kind + "Timeout").c_str(), timeouts.trade)) timeouts.trade = timeouts.query;
    if (!ReadNumber(root, ("MultiTrade" + kind + "Timeout").c_str(), timeouts.manyOrders))
        timeouts.manyOrders = timeouts.query;
}

// An element that is there but empty gives an empty text; just a missing one gives the fallback.
CString ReadText(const CXmlNode& root, const char* name, const CString& otherwise)
{
    const CXmlNode element = root.SelectSingleNode(name);
    return element ? CString(element.GetText()) : otherwise;
}
} // namespace

bool ReadSettings(const CString& xml, TSSettings& settings)
{
    const CXmlNode root = ParseXml(xml);
    if (root.GetName() != "TSInitData") return false;
    for (const auto& [name, setting] : kTexts)
        settings.*setting = ReadText(root, name, settings.*setting);
    for (const auto& [name, setting] : kNumbers)
        ReadNumber(root, name, settings.*setting);
    // Runs whether or not the text named these times, so a value kept from before is raised to the
    // minimum too.
    for (int* const time : {&settings.stockOrderExpireTime, &settings.futureOrderExpireTime})
        *time = std::max(*time, kLeastOrderExpireTime);
    // The fallback is the query server just read. A new StockServer alone therefore moves trading
    // as well.
    settings.stockTradeServer = ReadText(root, "StockServerForTrade", settings.stockServer);
    settings.hongKongTradeServer = ReadText(root, "HKStockServerForTrade", settings.hongKongServer);
    ReadTimeouts(root, "Http", settings.http);
    ReadTimeouts(root, "Socket", settings.socket);
    // The lines are replaced as a whole and keep their order. Without the element the old ones
    // stay; an empty element removes them.
    if (const CXmlNode keys = root.SelectSingleNode("KeyTexts")) {
        settings.keyTexts.clear();
        for (const CXmlNode& line : keys.GetChildren())
            settings.keyTexts.emplace_back(line.GetText());
    }
    return true;
}
