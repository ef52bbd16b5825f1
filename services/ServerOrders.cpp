/*
 * Takes what the data server pushes, obeys the orders in it and shows the texts. TakePush posts
 * the bytes to a window, whose OnPush reads them by kind: XML goes on to OnMessage and a handler
 * for its order, strategy and sensor pushes go to the alert engine. Begin opens this path and End
 * closes it. User settings keep the times of logouts and group changes and the keys of texts, by
 * which a repeat is recognized.
 */
#include "services/ServerOrders.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/RvProxy.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "edition/Language.h"
#include "kyUtil/ServerTime.h"
#include "resources/texts/Login.h"
#include "services/Front.h"
#include "services/MessageStore.h"
#include "services/MgrAlert.h"
#include "services/MgrKys.h"
#include "services/MgrRv.h"
#include "services/Pushes.h"

namespace
{
constexpr const char* kHouseSource = "ROZORA"; // of a message that names none

inline constexpr Message<void(MsgEvent kind, CString bytes)> WM_PUSHED{0x479};
HWND receiver; // changes only while the library has no callback

bool TakePush(MsgEvent kind, std::string_view bytes)
{
    // The bytes are copied into a string, because the message is handled after this call has
    // returned.
    PostMessage(receiver, WM_PUSHED(kind, CString(bytes)));
    return true;
}

CTime GetLoginTime() { return ReadServerTime(GetLoginInfo().serverTime); }

// An order holds once, and only for a login that is older. The setting keeps the time of the last one of its kind.
bool TakeIfNew(const CString& frameTime, const char* setting)
{
    CSettingsKey settings = GetUserSettings("Settings");
    const CTime time = ReadServerTime(frameTime);
    // Equal times are refused too, which stops a repeat: after a login at 09:00, an order of 09:30
    // passes and is stored, and the same one again is not later than the setting.
    if (time <= GetLoginTime() || time <= ReadServerTime(settings.GetText(setting))) return false;
    settings.Set(setting, frameTime);
    return true;
}

// False for one that was shown before. Those that are too old to be shown need not be remembered.
bool MarkAsRead(const ServerMessage& message, const CString& source, CTime now)
{
    constexpr const char* kRead = "RTMsgReaded";
    constexpr std::int64_t kFiveDays = 5 * 24 * 60 * 60;
    const std::int64_t oldest = now.GetTime() - kFiveDays;
    if (message.time.GetTime() < oldest) return false;

    CSettingsKey settings = GetUserSettings("Settings");
    std::vector<CString> keys = Split(settings.GetText(kRead), ";");
    // The time comes first because the pruning below reads it from the start of the key. A
    // semicolon in the source would split the key at the next reading, so it becomes a comma.
    const CString key = Format("%d %d %s", message.time.GetTime(), message.sequence, Replace(source, ";", ","));
    if (std::ranges::count(keys, key) > 0) return false;
    std::erase_if(keys, [oldest](const CString& each) { return ToInt64(each) < oldest; });
    keys.push_back(key);
    settings.Set(kRead, Join(keys, ";"));
    return true;
}

void RaiseSequence(const ServerMessage& message)
{
    CSettingsKey settings = GetUserSettings("Settings");
    const CString name = "RTMsg-" + message.source;
    // A negative number would turn into a huge unsigned one, so 0 is confirmed instead. The
    // setting of a named source only rises: with 12 stored, a 9 changes nothing.
    if (message.source.empty()) KYSMessageConfirm(static_cast<unsigned>(std::max(message.sequence, 0)));
    else if (settings.GetInt(name) < message.sequence) settings.Set(name, message.sequence);
}
} // namespace

CServerOrders::CServerOrders(CMgrKys& login, CMgrRv& data, CMgrAlert& alerts)
    : login_(login), data_(data), alerts_(alerts)
{
    On(WM_PUSHED, &CServerOrders::OnPush);
}

CServerOrders::~CServerOrders() { End(); }

// Each login has a window of its own, so that nothing that was pushed to one reaches the next.
void CServerOrders::Begin()
{
    Create({.parent = &data_, .style = WS_CHILD});
    // TakePush posts to this handle without testing it, so it is set before the callback.
    receiver = GetSafeHwnd();
    RvSetMsgEvent(TakePush);
}

void CServerOrders::End()
{
    if (!GetSafeHwnd()) return;
    RvSetMsgEvent(nullptr);
    loginDelay_.Stop();
    DestroyWindow();
}

void CServerOrders::OnPush(MsgEvent kind, CString bytes)
{
    IAlertEngine* const engine = alerts_.GetEngine();
    if (kind == MsgEvent::Xml) {
        if (const auto message = ReadServerMessage(bytes, GetAppRegionCode())) return OnMessage(*message);
    } else if (kind == MsgEvent::Text) {
        if (const auto message = ReadStrategyPush(bytes)) return engine ? engine->OnPush(*message) : void();
    } else if (kind == MsgEvent::Item) {
        if (const auto item = ReadSensorPush(bytes)) return engine ? engine->OnPush(*item) : void();
    }
    // Reached by what can't be read and by other kinds. What is read while there is no engine is
    // dropped without a warning.
    MainLog.Warn("A pushed message of kind %d and %d bytes can't be read", static_cast<int>(kind), bytes.size());
}

void CServerOrders::OnMessage(const ServerMessage& message)
{
    if (!IsForCustomer(message)) return;
    switch (message.order) {
    case ServerMessage::Order::ForceLogout: return OrderLogout(message);
    case ServerMessage::Order::LoginAgain: return OrderNewLogin(message.frameTime);
    case ServerMessage::Order::Text: return ShowText(message);
    case ServerMessage::Order::ChangeServerGroup:
        if (TakeIfNew(message.frameTime, "GroupServerFrameTime")) data_.ChangeServerGroup(message.serverGroup);
        return;
    }
}

// From 0 to one less than the spread: with 60,000 ms, a tick count of 123,456 gives 3,456. The
// lower bound of 1 avoids a division by zero and turns a spread of 0 into no delay.
int CServerOrders::GetDelay() const { return static_cast<int>(GetTickCount() % std::max(spread_, 1)); }

void CServerOrders::OrderLogout(const ServerMessage& order)
{
    if (TakeIfNew(order.frameTime, "ForceLogout"))
        login_.EndLoginLater(order.text.empty() ? CString(text::LoggedOutBySystem) : order.text, GetDelay());
}

void CServerOrders::OrderNewLogin(const CString& frameTime)
{
    // A login that is already waiting keeps its time, so repeated orders don't put it off.
    if (!GetSafeHwnd() || loginDelay_.IsRunning() || ReadServerTime(frameTime) < GetLoginTime()) return;
    const int delay = GetDelay();
    MainLog.Info("The data server wants a new login, which follows in %d ms", delay);
    loginDelay_.StartOnce(delay);
}

void CServerOrders::LoginAgain() { login_.DoReLogin(); }

void CServerOrders::ShowText(const ServerMessage& message)
{
    const CString source = message.source.empty() ? kHouseSource : message.source;
    if (!message.isUnicode || message.region != GetAppRegionCode()) return;
    if (!MarkAsRead(message, source, login_.GetServerTime())) return;
    // This gets the message as it came: with the source filled in, RaiseSequence would never
    // confirm one that names none.
    RaiseSequence(message);
    ServerMessage kept = message;
    kept.source = source;
    KeepMessage(kept);
    data_.GetFront().AddCommLog(Connection::Quotes, message.title);
    data_.GetFront().Tell(kept);
}
