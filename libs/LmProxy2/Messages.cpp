/*
 * Keeps the rows that servers push and posts a message to one window when they change. The
 * windows' thread opens connections and asks for keys; the source answers through the receiver,
 * from whatever thread, and both sides meet in the store under the gate. A key stays asked for
 * across connections: it can be added before one is open, and it outlives the end of one. An
 * answer for a connection that isn't open, or for a key that nobody asked for, is dropped. The
 * window fetches the rows themselves by number once its message arrives.
 */
#include "LmProxy2/Messages.h"

#include "KYLog/KYLog.h"
#include "LmProxy2/FieldText.h"
#include "LmProxy2/Inside.h"

#include <set>

namespace
{
using Topic = std::pair<CString, CString>; // id and key

// The source is never called under the gate: it may answer from inside.
struct Store {
    HWND window;
    // Those opened and not yet ended from this side. One that has failed or lost its line stays in
    // until LmMsgDisconnect.
    std::set<CString> connections;
    // A topic in the map has been asked for, also while its list is empty or its connection is
    // closed.
    std::map<Topic, std::vector<CString>> rows;
};
Store store;
std::mutex gate; // guards it
std::shared_ptr<IMessageSource> source;

class CReceiver final : public IMessageReceiver
{
public:
    void OnStatus(const CString& id, MsgStatus status) override
    {
        const std::scoped_lock guard(gate);
        if (store.connections.contains(id)) PostMessage(store.window, WM_MSGPOSTED({.id = id, .status = status}));
    }

    void OnRows(const CString& id, const CString& key, int first, const std::vector<CString>& rows) override
    {
        const std::scoped_lock guard(gate);
        std::vector<CString>* const known = FindRows(id, key);
        if (!known) return;
        // With 3 rows known, a first of 4 appends, and 5 would leave a gap.
        if (first < 1 || first > std::ssize(*known) + 1) {
            MainLog.Warn("Reports of %s begin at row %d of %d and are dropped", id, first, known->size());
            return;
        }
        LmMsgNotify notify{.id = id, .key = key};
        known->resize(std::max(known->size(), first - 1 + rows.size()));
        for (int number = first; const CString& row : rows) {
            // What differs is told as one span: when rows 3 to 5 arrive, and 3 and 5 differ but 4
            // doesn't, first is 3 and count is 3. A list that is sent again unchanged posts
            // nothing.
            if (std::exchange((*known)[number - 1], row) != row) {
                if (notify.first == 0) notify.first = number;
                notify.count = number - notify.first + 1;
            }
            ++number;
        }
        notify.kind = notify.count == 1 ? MsgKind::Row : MsgKind::Rows;
        if (notify.count > 0) PostMessage(store.window, WM_MSGPOSTED(std::move(notify)));
    }

    void OnReset(const CString& id, const CString& key) override
    {
        const std::scoped_lock guard(gate);
        std::vector<CString>* const known = FindRows(id, key);
        if (!known || known->empty()) return;
        known->clear();
        PostMessage(store.window, WM_MSGPOSTED({.kind = MsgKind::Reset, .id = id, .key = key}));
    }

    void OnInstance(const CString& id, const CString& key, const CString& text) override
    {
        TellText({.kind = MsgKind::Instance, .id = id, .key = key, .text = text});
    }

    void OnDynamicData(const CString& data) override
    {
        constexpr int kID = 3;
        constexpr int kKey = 4;
        // Without a readable header, id and key are empty. No topic is, as LmAddMsg refuses such
        // ones, so the text is dropped.
        FieldNumberMap header = ParseFieldHead(data).value_or(FieldNumberMap());
        TellText({.kind = MsgKind::Dynamic, .id = header[kID], .key = header[kKey], .text = data});
    }

    void OnReport(const CString& text) override
    {
        const std::scoped_lock guard(gate);
        if (!store.connections.empty()) PostMessage(store.window, WM_MSGREPORT(text));
    }

private:
    // The caller holds the gate, and may use the pointer no longer than that.
    static std::vector<CString>* FindRows(const CString& id, const CString& key)
    {
        const auto found = store.rows.find({id, key});
        return found != store.rows.end() && store.connections.contains(id) ? &found->second : nullptr;
    }

    static void TellText(LmMsgNotify notify)
    {
        const std::scoped_lock guard(gate);
        if (FindRows(notify.id, notify.key)) PostMessage(store.window, WM_MSGPOSTED(std::move(notify)));
    }
};
CReceiver receiver;

// The keys that have waited for it; none when it was open already.
std::vector<CString> Open(const CString& id)
{
    const std::scoped_lock guard(gate);
    std::vector<CString> keys;
    if (!store.connections.insert(id).second) return keys;
    for (const auto& [topic, rows] : store.rows)
        if (topic.first == id) keys.push_back(topic.second);
    return keys;
}
} // namespace

bool IsConnected(MsgStatus status) { return status == MsgStatus::Connected || status == MsgStatus::Reconnected; }

void LmSetMessageSource(std::shared_ptr<IMessageSource> newSource) { source = std::move(newSource); }

void LmMInit(HWND window)
{
    const std::scoped_lock guard(gate);
    store.window = window;
}

void LmMFini()
{
    std::unique_lock guard(gate);
    // The store is emptied before the source hears of it, so late answers find no connection and
    // no window.
    const Store ended = std::exchange(store, {});
    guard.unlock();
    for (const CString& id : ended.connections)
        if (source) source->Disconnect(id);
}

void LmMsgConnect(const MsgConnection& connection)
{
    // Open comes first, since the source may answer from inside Connect, and OnStatus drops what
    // isn't open.
    const std::vector<CString> keys = Open(connection.id);
    if (!source) return receiver.OnStatus(connection.id, MsgStatus::Failed);
    source->Connect(connection, receiver);
    for (const CString& key : keys)
        source->Subscribe(connection.id, key);
}

// The next connection under this id may be another customer's.
void LmMsgDisconnect(const CString& id)
{
    std::unique_lock guard(gate);
    const bool wasOpen = store.connections.erase(id) > 0;
    // The keys stay, so that the next LmMsgConnect subscribes them again. The rows go without a
    // Reset message.
    for (auto& [topic, rows] : store.rows)
        if (topic.first == id) rows.clear();
    guard.unlock();
    ForgetReportLine(id);
    if (wasOpen && source) source->Disconnect(id);
}

bool LmAddMsg(const CString& id, const CString& key)
{
    if (id.empty() || key.empty()) return false;
    std::unique_lock guard(gate);
    // Before the connection opens, the key just waits in the map until LmMsgConnect subscribes it.
    // One that is there already isn't subscribed twice.
    const bool isAsked = store.rows.try_emplace({id, key}).second && store.connections.contains(id);
    guard.unlock();
    if (isAsked && source) source->Subscribe(id, key);
    return true;
}

void LmRemoveMsg(const CString& id, const CString& key)
{
    std::unique_lock guard(gate);
    const bool wasAsked = store.rows.erase({id, key}) > 0 && store.connections.contains(id);
    guard.unlock();
    if (wasAsked && source) source->Unsubscribe(id, key);
}

int LmGetMsgSymbolCount(const CString& id, const CString& key)
{
    const std::scoped_lock guard(gate);
    const auto found = store.rows.find({id, key});
    return found != store.rows.end() ? static_cast<int>(found->second.size()) : 0;
}

std::vector<CString> LmGetMsgSymbolData(const CString& id, const CString& key, int first, int count)
{
    const std::scoped_lock guard(gate);
    const auto found = store.rows.find({id, key});
    // Of 5 rows, first 4 and count 2 pass, as 5 - 3 is 2, while count 3 gets nothing. Subtracting
    // instead of adding keeps a huge count from overflowing.
    if (found == store.rows.end() || first < 1 || count < 1 || count > std::ssize(found->second) - (first - 1))
        return {};
    const auto begin = found->second.begin() + (first - 1);
    return {begin, begin + count};
}
