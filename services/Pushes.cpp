/*
 * Turns pushed bytes into messages, strategy pushes and sensor pushes, and decides whether a
 * message concerns the customer. Each reader checks form or length first and returns nullopt when
 * it does not fit. For a server message, the root element's name selects the encoding, then the
 * fields are read; the test of application and target is a separate step for the caller.
 */
#include "services/Pushes.h"

#include "KYSProxy/KYSProxy.h"
#include "base/AppSettings.h"
#include "base/LoginInfo.h"
#include "core/CodePage.h"
#include "core/Xml.h"
#include "edition/Edition.h"
#include "kyUtil/ServerTime.h"
#include "services/ServiceUIDStore.h"

namespace
{
constexpr const char* kOldRoot = "Msg";
constexpr const char* kUnicodeRoot = "RTMsg2";

std::string_view UpToZero(std::string_view bytes) { return bytes.substr(0, bytes.find('\0')); }

std::uint32_t ReadLittleEndian(std::string_view bytes)
{
    std::uint32_t value = 0;
    // Goes from the last byte to the first, so the bytes 02 01 00 00 give 258. Without the
    // unsigned cast, a byte from 0x80 up could be sign-extended and spoil the higher bits.
    for (auto byte = bytes.rbegin(); byte != bytes.rend(); ++byte)
        value = value << 8 | static_cast<unsigned char>(*byte);
    return value;
}

CXmlNode ReadRoot(std::string_view bytes, const CString& region)
{
    // This first parse is there to learn the root's name, which decides how the bytes are
    // converted for the second one.
    const CXmlNode root = ReadXml(bytes);
    if (root.GetName() == kUnicodeRoot) return ParseXml(FromCodePage(bytes, "utf-8"));
    if (root.GetName() != kOldRoot) return {};
    // With an XML declaration the first parse stands, as the document names its own encoding.
    return bytes.starts_with("<?xml") ? root : ParseXml(FromCodePage(bytes, region == "TW" ? "big5" : "gb2312"));
}
} // namespace

bool ServerMessage::IsFor(std::string_view applicationID, const CString& user) const
{
    if (application != applicationID) return false;
    switch (targetKind) {
    case Target::Everybody: return true;
    case Target::User: return CompareNoCase(user, target) == 0;
    case Target::UsersBeginningWith: return MakeUpper(user).starts_with(MakeUpper(target));
    case Target::TradingUser: return IsTradeLogin() && MatchAnyServiceUID(target, WhichUsers::Owner);
    case Target::AnyTradingUser: return IsTradeLogin() && MatchAnyServiceUID(target, WhichUsers::All);
    }
    // Reached by a target number outside the enum, since ReadServerMessage casts it unchecked:
    // such a message is for nobody.
    return false;
}

bool IsForCustomer(const ServerMessage& message)
{
    CString user = GetLoginInfo().userName;
    KYSGetLoginInfo(LoginValue::UserID, user);
    return message.IsFor(kEdition.id, user);
}

std::optional<ServerMessage> ReadServerMessage(std::string_view bytes, const CString& region)
{
    const CXmlNode root = ReadRoot(UpToZero(bytes), region);
    if (!root) return std::nullopt;
    const auto read = [&root](const char* name) { return Trim(root.SelectSingleNode(name).GetText()); };
    // This becomes the region of the message, "TW" if absent; the parameter only picks the code
    // page for the older form.
    const CString language = Trim(root.GetAttribute("Lang"));
    return ServerMessage{
        .order = static_cast<ServerMessage::Order>(root.GetInt("Type")),
        .application = read("AppID"),
        .targetKind = static_cast<ServerMessage::Target>(root.SelectSingleNode("ID").GetInt("Type")),
        .target = read("ID"),
        .frameTime = read("FrameTime"),
        .serverGroup = read("ServerGroup"),
        .text = read("Text"),
        .isUnicode = root.GetName() == kUnicodeRoot,
        .region = language.empty() ? "TW" : language,
        .time = ReadServerTime(read("Date")),
        .source = read("SourceID"),
        .sequence = ToInt(read("SeqNo")),
        .title = read("Title"),
        .address = read("Url"),
    };
}

// Three digits, the length of what is skipped, that, and the text.
std::optional<StrategyPush> ReadStrategyPush(std::string_view bytes)
{
    constexpr std::size_t kKind = 3;
    constexpr std::size_t kLength = 4;
    if (bytes.size() < kKind + kLength) return std::nullopt;
    const std::string_view rest = bytes.substr(kKind + kLength);
    // The length is binary and may hold zero bytes, so only the text after the skipped part is cut
    // at a zero. With a length of 4, the text begins at byte 11: 3 + 4 + 4.
    const std::uint32_t skipped = ReadLittleEndian(bytes.substr(kKind, kLength));
    // Equal sizes pass and give an empty text; a larger length would make substr throw.
    if (skipped > rest.size()) return std::nullopt;
    return StrategyPush{ToInt(bytes.substr(0, kKind)), FromCodePage(UpToZero(rest.substr(skipped)), "utf-8")};
}

// Two digits, the sensor's id, and the text.
std::optional<SensorPush> ReadSensorPush(std::string_view bytes)
{
    constexpr std::size_t kKind = 2;
    constexpr std::size_t kSensor = 36;
    bytes = UpToZero(bytes);
    // At least 39 bytes are needed, so a sensor push without text is refused.
    if (bytes.size() <= kKind + kSensor) return std::nullopt;
    return SensorPush{.kind = ToInt(bytes.substr(0, kKind)),
                      .sensor = CString(bytes.substr(kKind, kSensor)),
                      .text = CString(bytes.substr(kKind + kSensor))};
}
